#pragma once
#include "app/SelecionaDocumentos.h"

class EscolhePasta;

// Chooses the documents to back up, and where to.
class frmUtil_Backup : public SelecionaDocumentos {
    Q_OBJECT
public:
    explicit frmUtil_Backup(QWidget *parent);

private:
    void executa(const QList<qint64> &marcados) override;
    EscolhePasta *m_destino;
};
