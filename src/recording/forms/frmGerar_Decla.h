#pragma once
#include "frmConfirma_Gerar.h"

class ListaDocumentos;

// Chooses the documents to record for delivery.
class frmGerar_Decla : public Dialogo {
    Q_OBJECT
public:
    explicit frmGerar_Decla(QWidget *parent);
    const PendenciaEscolhida &pendencia() const { return m_pendencia; }

private:
    void mudaSelecao();
    void marcaTodos();
    void grava();
    ListaDocumentos *grdVNC;
    QPushButton *cmdOk, *cmdCancelar;
    PendenciaEscolhida m_pendencia;
};
