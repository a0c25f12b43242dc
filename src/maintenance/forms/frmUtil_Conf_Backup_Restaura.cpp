#include "frmUtil_Conf_Backup_Restaura.h"

#include "app/DadosDocumento.h"
#include "framework/mensagens.h"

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
    botao("cmdCancelar", u"&Cancelar"_s, [this] { reject(); });
    setMinimumWidth(620);
    setCursor(Qt::WaitCursor);
    QTimer::singleShot(200, this, [this, execucao = std::move(execucao)] { executa(execucao); });
}

void frmUtil_Conf_Backup_Restaura::executa(const Execucao &execucao)
{
    const Andamento andamento = {
        [this](const TipoDeclaracao &documento) {
            m_cancelado = false;
            m_dados->mostra(documento);
            ProgressBar1->setValue(0);
        },
        [this](int percentual) { return progresso(percentual); }};
    bool segue = false;
    Executa([&] { segue = execucao(andamento); });
    done(segue ? Accepted : Rejected);
}

bool frmUtil_Conf_Backup_Restaura::progresso(int percentual)
{
    constexpr int pausa = 40;       // often enough for the eye and for the button
    ProgressBar1->setValue(percentual);
    if (!m_mostrado.isValid() || m_mostrado.elapsed() > pausa) {
        QCoreApplication::processEvents();
        m_mostrado.start();
    }
    return !m_cancelado;
}
