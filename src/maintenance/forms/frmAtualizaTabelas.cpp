#include "frmAtualizaTabelas.h"

#include "app/programa.h"
#include "framework/forms/EscolheArquivo.h"
#include "framework/mensagens.h"
#include "maintenance/atualizacao_tabelas.h"
#include "platform/forms/LongJob.h"

frmAtualizaTabelas::frmAtualizaTabelas(QWidget *parent)
    : Dialogo(u"Atualizar Tabelas"_s, parent)
{
    // The place for a tables file that the user has fetched
    const QString pasta = gCaminho + u"/VNC_ZUNKELTA_Tabelas"_s;
    QDir().mkpath(pasta);
    m_origem = new EscolheArquivo(u"*.db"_s, pasta, this, ArquivoTabelas);
    auto *text = new QLabel(u"Selecione o arquivo de tabelas, %1, que você recebe de quem lhe forneceu o programa. Se "
                            "ele não aparece abaixo, escolha a unidade e a pasta em que está. Uma versão mais nova do "
                            "programa também traz tabelas mais novas."_s.arg(ArquivoTabelas), this);
    text->setWordWrap(true);
    m_conteudo->addWidget(text);
    m_conteudo->addWidget(m_origem, 1);
    QPushButton *ok = botao("cmdOk", u"&Ok"_s, [this] { atualiza(); });
    m_origem->aciona(ok, botao("cmdCancelar", u"&Cancelar"_s, [this] { reject(); }));
    botaoAjuda();
    tamanho(720, 420);
}

void frmAtualizaTabelas::atualiza()
{
    const QFileInfo file(m_origem->arquivo());
    if (file.fileName().compare(ArquivoTabelas, Qt::CaseInsensitive) != 0 || !file.isFile()) {
        MostraMensagem(u"0990069"_s);
        return;
    }
    QString fim;
    Executa([&] {
        const LongJob job(windowTitle(), u"Atualizando as tabelas... Aguarde"_s);
        fim = LerBancos(file.filePath());
    });
    if (!fim.isEmpty())
        MessageBox::show(fim, MessageBox::Information);
    accept();
}
