#pragma once
#include "framework/forms/Dialogo.h"

class QListWidget;

// The revenue codes by tax group. The user can add codes, alter and delete these, and change the period of some others.
class frmUtil_ManutCodigo : public Dialogo {
    Q_OBJECT
public:
    explicit frmUtil_ManutCodigo(QWidget *parent);
    // While a code is edited Esc gives that up and leaves the window open.
    void reject() override;

protected:
    void showEvent(QShowEvent *event) override;

private:
    class Codigos;
    QListWidget *trvGrTrib;
    Codigos *m_codigos;
};
