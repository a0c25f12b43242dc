#include "frmImportar.h"

#include "FrmErroImportacao.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/forms/EscolheArquivo.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "import/ArquivoTexto.h"
#include "import/campos.h"
#include "platform/forms/LongJob.h"
#include "platform/system/Drives.h"

#include <QTextBrowser>

namespace {

// How the file must be written, to be read or copied for whoever makes it
class LayoutArquivo : public Dialogo {
public:
    explicit LayoutArquivo(QWidget *parent) : Dialogo(u"Layout do Arquivo de Importação"_s, parent)
    {
        auto *page = new QTextBrowser(this);
        page->setHtml(DescreveLayoutImportacao(gFicha));
        m_conteudo->addWidget(page);
        botao("cmdFechar", u"&Fechar"_s, [this] { accept(); });
        tamanho(1000, 640);
    }
};

} // namespace

frmImportar::frmImportar(const ListaAberta &lista, QWidget *parent)
    : Dialogo(RetornaTituloImportacao(), parent), m_lista(lista),
      Label1(new QLabel(u"Selecionar a origem dos dados:"_s, this)), Frame1(new QGroupBox(u"Origem"_s, this))
{
    m_origem = new EscolheArquivo(u"*.TXT"_s, DocumentsFolder(), Frame1);
    auto *origin = new QVBoxLayout(Frame1);
    origin->addWidget(m_origem);
    m_conteudo->addWidget(Label1);
    m_conteudo->addWidget(Frame1, 1);
    m_conteudo->addWidget(fraDeclaracao = montaAndamento());
    m_conteudo->addStretch();

    cmdOk = botao("cmdOk", u"&Ok"_s, [this] { importa(); });
    cmdCancelar = botao("cmdCancelar", u"&Cancelar"_s, [this] { reject(); });
    cmdAjuda = botaoAjuda([this] { LayoutArquivo(this).exec(); });
    tamanho(720, 460);
    m_origem->aciona(cmdOk, cmdCancelar);
}

QWidget *frmImportar::montaAndamento()
{
    auto *panel = new QWidget(this);
    panel->setObjectName(u"fraDeclaracao"_s);
    const auto label = [panel](const char *name, const QString &text) {
        auto *label = new QLabel(text, panel);
        label->setObjectName(QLatin1String(name));
        label->setTextFormat(Qt::PlainText);
        label->setWordWrap(true);
        return label;
    };
    const TipoDeclaracao &d = gDeclaracao;
    const QString title = RetornaCampo(u"DIC_FICHAS_IMPORTACAO"_s, u"No_Andamento"_s, u"Nu_Ficha = ?"_s, {gFicha});
    QLabel *what = label("Label3", title);
    QFont bold = what->font();
    bold.setBold(true);
    what->setFont(bold);
    ProgressBar1 = new QProgressBar(panel);
    ProgressBar1->setObjectName(u"ProgressBar1"_s);
    lblRegistro = label("lblRegistro", {});
    QWidget *const lines[] = {what, label("lblNome", d.No_Nome_Empresarial),
        label("lblCGC", FormataCpfCnpj(d.Nu_CPF_CNPJ)),
        label("lblTipo", d.retificadora() ? u"Retificadora"_s : u"Original"_s), ProgressBar1, lblRegistro};
    auto *layout = new QVBoxLayout(panel);
    layout->setContentsMargins(0, 0, 0, 0);
    for (QWidget *line : lines)
        layout->addWidget(line);
    panel->hide();
    return panel;
}

// The chosen file; empty when it cannot be one, which has been told.
QString frmImportar::arquivo() const
{
    const QString file = m_origem->arquivo();
    if (m_origem->nome().contains(QRegularExpression(u"[?*]"_s)) || !QFileInfo(file).isFile())
        MostraMensagem(u"0990069"_s);
    else if (!file.endsWith(u".TXT"_s, Qt::CaseInsensitive))
        MostraMensagem(u"9000040"_s);
    else
        return file;
    return {};
}

void frmImportar::importa()
{
    const QString file = arquivo();
    if (file.isEmpty())
        return;
    Label1->setText(u"Importando Arquivo"_s);
    Frame1->hide();
    fraDeclaracao->show();
    cmdOk->setEnabled(false);
    cmdAjuda->setEnabled(false);
    layout()->activate();
    resize(width(), minimumSizeHint().height());
    ResultadoImportacao result;
    Executa([&] { result = le(file); });
    if (result.erros + result.avisos > 0)
        FrmErroImportacao(result, this).exec();
    else if (const QString summary = ResumoImportacao(result); !summary.isEmpty()
             && (result.gravadas + result.repetidas > 0 || result.fim == ResultadoImportacao::Cancelada))
        MessageBox::show(summary, MessageBox::Information);
    accept();
}

// A file that cannot be read to its end may lie on a drive that is not ready: the user may try once more.
ResultadoImportacao frmImportar::le(const QString &arquivo)
{
    LongJob job(ProgressBar1, cmdCancelar);
    const auto progress = [&](int line, int lines) {
        lblRegistro->setText(u"Registro Nº: %1     Quantidade Total de Registros: %2"_s.arg(line).arg(lines));
        return job.reach(100.0 * line / std::max(lines, 1));
    };
    for (;;)
        try {
            return LerDisquete(m_lista, arquivo, progress);
        } catch (const ErroArquivo &) {
            if (MostraMensagem(u"0801110"_s, MessageBox::ErrorRetryCancel) != MessageBox::Retry)
                return {};
        }
}
