#pragma once
#include "framework/forms/Dialogo.h"
#include "maintenance/andamento.h"

class DadosDocumento;

// Shows the document that is being copied or restored while the run goes on. "Cancelar" gives that document up.
class frmUtil_Conf_Backup_Restaura : public Dialogo {
    Q_OBJECT
public:
    // The run begins when the window is on the screen. It returns false when the user has ended it: exec() is then 0.
    using Execucao = std::function<bool(const Andamento &)>;
    frmUtil_Conf_Backup_Restaura(const QString &titulo, Execucao execucao, QWidget *parent);
    void reject() override {}           // it closes when the run has ended

private:
    void executa(const Execucao &execucao);
    DadosDocumento *m_dados;
    QProgressBar *ProgressBar1;
    QPushButton *cmdCancelar;
};
