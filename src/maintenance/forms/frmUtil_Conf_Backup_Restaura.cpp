#include "frmUtil_Conf_Backup_Restaura.h"

#include "app/DadosDocumento.h"
#include "framework/mensagens.h"
#include "platform/forms/LongJob.h"

frmUtil_Conf_Backup_Restaura::frmUtil_Conf_Backup_Restaura(const QString &titulo, Execucao execucao, QWidget *parent)
    : Dialogo(parent->windowTitle(), parent)
{
    auto *Frame1 = new QGroupBox(titulo, this);
    Frame1->setObjectName(u"Frame1"_s);
    auto *frame = new QVBoxLayout(Frame1);
    m_dados = new DadosDocumento(Frame1);
    ProgressBar1 = new QProgressBar(Frame1);
    ProgressBar1->setObjectName(u"ProgressBar1"_s);
    frame->addWidget(m_dados);
    frame->addWidget(ProgressBar1);
    m_conteudo->addWidget(Frame1);
    cmdCancelar = botao("cmdCancelar", u"&Cancelar"_s, [] {});
    setMinimumWidth(820);
    setCursor(Qt::WaitCursor);
    QTimer::singleShot(200, this, [this, execucao = std::move(execucao)] { executa(execucao); });
}

void frmUtil_Conf_Backup_Restaura::executa(const Execucao &execucao)
{
    std::unique_ptr<LongJob> job;
    const Andamento andamento = {
        [&](const TipoDeclaracao &documento) {
            m_dados->mostra(documento);
            job.reset();
            job = std::make_unique<LongJob>(ProgressBar1, cmdCancelar);
        },
        [&](int percentual) { return job->reach(percentual); }};
    bool segue = false;
    Executa([&] { segue = execucao(andamento); });
    job.reset();
    done(segue ? Accepted : Rejected);
}
