#pragma once
#include "entry/GradeDetalhe.h"

// The debits of a tax group, gGrupoTributo, entered one at a time. What differs between the groups are their fields
// and rules (formas_debito.h); a field opens when the debit typed so far can have it.
class DebitoForm : public GradeDetalhe {
public:
    explicit DebitoForm(QWidget *parent = nullptr);

protected:
    void deriva() override;
    void recalcula() override;
    void mostraLinha() override;

private:
    const QString m_grupo;
};
