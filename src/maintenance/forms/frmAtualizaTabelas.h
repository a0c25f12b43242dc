#pragma once
#include "framework/forms/Dialogo.h"

class EscolheArquivo;

// Chooses the tables file and updates the reference tables from it.
class frmAtualizaTabelas : public Dialogo {
    Q_OBJECT
public:
    explicit frmAtualizaTabelas(QWidget *parent);

private:
    void atualiza();
    EscolheArquivo *m_origem;
};
