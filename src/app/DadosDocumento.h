#pragma once
#include "framework/registros.h"

#include <QWidget>

class QLabel;

// What tells the user which document is being worked on.
class DadosDocumento : public QWidget {
    Q_OBJECT
public:
    explicit DadosDocumento(QWidget *parent);
    void mostra(const TipoDeclaracao &documento);

private:
    QList<QLabel *> m_valores;
};
