#pragma once
#include "framework/forms/Dialogo.h"

class ListaDocumentos;

// Chooses the documents to record for delivery.
class frmGerar_Decla : public Dialogo {
    Q_OBJECT
public:
    explicit frmGerar_Decla(QWidget *parent);

private:
    void mudaSelecao();
    void marcaTodos();
    void grava();
    ListaDocumentos *grdVNC;
    QPushButton *cmdOk, *cmdCancelar;
};
