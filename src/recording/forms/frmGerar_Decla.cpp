#include "frmGerar_Decla.h"

#include "frmConfirma_Gerar.h"

#include "app/ListaDocumentos.h"
#include "framework/registros.h"

frmGerar_Decla::frmGerar_Decla(QWidget *parent)
    : Dialogo(u"Gravar Documento para Entrega à VNC"_s, parent), grdVNC(new ListaDocumentos(this))
{
    auto *label = new QLabel(u"Selecionar os documentos a serem gravados:"_s, this);
    grdVNC->setMultiSelection(true);
    grdVNC->setObjectName(u"grdVNC"_s);
    m_conteudo->addWidget(label);
    m_conteudo->addWidget(grdVNC);
    cmdOk = botao("cmdOk", u"&Ok"_s, [this] { grava(); });
    botao("cmdTodas", u"&Todos"_s, [this] { marcaTodos(); });
    cmdCancelar = botao("cmdCancelar", u"&Cancelar"_s, [this] { reject(); });
    botaoAjuda(8030);
    tamanho(1290, 520);

    connect(grdVNC, &ListaDocumentos::selecaoMudou, this, &frmGerar_Decla::mudaSelecao);
    connect(grdVNC, &Grid::activated, cmdOk, &QPushButton::click);
    if (gDeclaracao.Id_Declaracao == 0)
        grdVNC->view()->clearSelection();
    grdVNC->setFocus();
    mudaSelecao();
}

void frmGerar_Decla::mudaSelecao()
{
    const bool alguma = !grdVNC->selectedRows().isEmpty();
    cmdOk->setEnabled(alguma);
    (alguma ? cmdOk : cmdCancelar)->setDefault(true);
}

void frmGerar_Decla::marcaTodos()
{
    if (grdVNC->selectedRows().size() >= 2)
        grdVNC->view()->clearSelection();
    else
        grdVNC->view()->selectAll();
    grdVNC->setFocus();
}

void frmGerar_Decla::grava()
{
    const QList<qint64> documentos = grdVNC->selecionados();
    if (documentos.isEmpty())
        return;
    frmConfirma_Gerar recording(documentos, this);
    recording.exec();
    m_pendencia = recording.pendencia();
    if (m_pendencia.documento)
        accept();
    grdVNC->view()->clearSelection();
}
