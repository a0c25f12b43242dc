#include "frmImprimir_Decla.h"

#include "app/ListaDocumentos.h"
#include "app/navegacao.h"
#include "framework/dicionario.h"
#include "framework/registros.h"
#include "printing/documento_impresso.h"

#include <QListWidget>

namespace {

QStringList folders(qint64 documento)
{
    const SalvaRegistrosGlobais records;
    QStringList result;
    if (CarregaDocumento(documento))
        for (const QString &ficha : FichasDocumento())
            // The order of compensation is not printed.
            if (const QString folder = DicionarioFicha(ficha).No_Pasta.toUpper();
                ficha != u"094" && !folder.isEmpty() && !result.contains(folder))
                result.append(folder);
    return result;
}

} // namespace

frmImprimir_Decla::frmImprimir_Decla(QWidget *parent)
    : Dialogo(u"Imprimir Documento"_s, parent), grdImpressao(new ListaDocumentos(this)),
      chkdeclaracaoCompleta(new QCheckBox(u"&Documento completo"_s, this)),
      lblAviso(new QLabel(u"Para imprimir partes do documento selecionado, desmarcar o item \"Documento Completo\" "
                          "e, a seguir, selecionar as pastas desejadas."_s, this)),
      grdPastas(new QListWidget(this))
{
    setObjectName(u"frmImprimir_Decla"_s);
    grdImpressao->setObjectName(u"grdImpressao"_s);
    grdImpressao->setMultiSelection(true);
    chkdeclaracaoCompleta->setObjectName(u"chkdeclaracaoCompleta"_s);
    lblAviso->setWordWrap(true);
    grdPastas->setObjectName(u"grdPastas"_s);
    grdPastas->setSelectionMode(QAbstractItemView::MultiSelection);
    grdPastas->setMaximumHeight(5 * fontMetrics().height() + 20);
    m_conteudo->addWidget(new QLabel(u"Selecionar os documentos a serem impressos:"_s, this));
    m_conteudo->addWidget(grdImpressao, 1);
    m_conteudo->addWidget(chkdeclaracaoCompleta);
    m_conteudo->addWidget(lblAviso);
    m_conteudo->addWidget(grdPastas);
    cmdOk = botao("cmdOk", u"&Ok"_s, [this] { imprime(); });
    cmdOk->setDefault(true);
    cmdTodas = botao("cmdTodas", u"&Todos"_s, [this] { marcaTodos(); });
    cmdTodas->setAutoDefault(false);
    botao("cmdCancelar", u"&Cancelar"_s, [this] { reject(); })->setAutoDefault(false);
    botaoAjuda();
    tamanho(1480, 560);

    connect(grdImpressao, &ListaDocumentos::selecaoMudou, this, &frmImprimir_Decla::AjustaDocumentoCompleto);
    connect(grdImpressao, &Grid::activated, cmdOk, &QPushButton::click);
    connect(chkdeclaracaoCompleta, &QCheckBox::toggled, this, &frmImprimir_Decla::CarregaPastasDocumento);
    connect(grdPastas, &QListWidget::itemSelectionChanged, this,
            [this] { cmdOk->setEnabled(!grdPastas->selectedItems().isEmpty()); });
    AjustaDocumentoCompleto();
    grdImpressao->setFocus();
}

// Another choice of documents begins with whole ones; only one alone can be printed in part.
void frmImprimir_Decla::AjustaDocumentoCompleto()
{
    chkdeclaracaoCompleta->setChecked(true);
    CarregaPastasDocumento();
    const qsizetype marked = grdImpressao->selecionados().size();
    chkdeclaracaoCompleta->setEnabled(marked == 1);
    cmdOk->setEnabled(marked > 0);
}

void frmImprimir_Decla::CarregaPastasDocumento()
{
    const bool whole = chkdeclaracaoCompleta->isChecked();
    grdPastas->setVisible(!whole);
    lblAviso->setVisible(whole);
    grdPastas->clear();
    if (!whole)
        grdPastas->addItems(folders(grdImpressao->selecionados().constFirst()));
    cmdOk->setEnabled(whole);
}

void frmImprimir_Decla::marcaTodos()
{
    if (grdImpressao->selecionados().size() == grdImpressao->count())
        grdImpressao->view()->clearSelection();
    else
        grdImpressao->view()->selectAll();
    grdImpressao->setFocus();
}

void frmImprimir_Decla::imprime()
{
    QStringList chosen;
    for (int i = 0; i < grdPastas->count(); ++i)
        if (grdPastas->item(i)->isSelected())
            chosen.append(grdPastas->item(i)->text());
    ImprimeDocumentos(grdImpressao->selecionados(), chosen);
}
