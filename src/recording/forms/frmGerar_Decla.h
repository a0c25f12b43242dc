#pragma once
#include "app/SelecionaDocumentos.h"
#include "frmConfirma_Gerar.h"

// Chooses the documents to record for delivery.
class frmGerar_Decla : public SelecionaDocumentos {
    Q_OBJECT
public:
    explicit frmGerar_Decla(QWidget *parent);
    const LugarNoDocumento &pendencia() const { return m_pendencia; }

private:
    void executa(const QList<qint64> &marcados) override;
    bool desmarca() const override;
    LugarNoDocumento m_pendencia;
};
