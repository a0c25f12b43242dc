#pragma once
#include "app/SelecionaDocumentos.h"
#include "maintenance/restauracao.h"

class EscolhePasta;

// Lists the backups found below a folder and restores those that are marked.
class frmUtil_Restaurar : public SelecionaDocumentos {
    Q_OBJECT
public:
    explicit frmUtil_Restaurar(QWidget *parent);

private:
    void executa(const QList<qint64> &marcados) override;
    void lista();
    EscolhePasta *m_origem;
    QLabel *m_aviso;
    QList<CopiaSeguranca> m_copias;
};
