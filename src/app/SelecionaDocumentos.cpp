#include "SelecionaDocumentos.h"

#include "ListaDocumentos.h"
#include "framework/registros.h"

SelecionaDocumentos::SelecionaDocumentos(const QString &titulo, const QString &instrucao,
                                         ListaDocumentos *lista, QWidget *parent)
    : Dialogo(titulo, parent), m_lista(lista)
{
    auto *label = new QLabel(instrucao, this);
    label->setObjectName(u"LblInformativo"_s);
    m_lista->setMultiSelection(true);
    m_conteudo->addWidget(label);
    m_conteudo->addWidget(m_lista, 1);
    cmdOk = botao("cmdOk", u"&Ok"_s, [this] {
        if (const QList<qint64> marcados = m_lista->selecionados(); !marcados.isEmpty())
            executa(marcados);
    });
    cmdTodas = botao("cmdTodas", u"&Todos"_s, [this] { marcaTodos(); });
    cmdCancelar = botao("cmdCancelar", u"&Cancelar"_s, [this] { reject(); });
    botaoAjuda();
    tamanho(1480, 520);

    connect(m_lista, &ListaDocumentos::selecaoMudou, this, &SelecionaDocumentos::mudaSelecao);
    // Enter marks a row first, when none is marked. The current cell stays in the column that typing searches.
    connect(m_lista, &Grid::activated, this, [this] {
        if (cmdOk->isEnabled())
            cmdOk->click();
        else
            m_lista->view()->selectionModel()->select(m_lista->view()->currentIndex(),
                                                      QItemSelectionModel::Select | QItemSelectionModel::Rows);
    });
    if (gDeclaracao.Id_Declaracao == 0)
        m_lista->view()->clearSelection();
    m_lista->setFocus();
    mudaSelecao();
}

bool SelecionaDocumentos::desmarca() const { return m_lista->selectedRows().size() == m_lista->count(); }

void SelecionaDocumentos::mudaSelecao()
{
    const bool alguma = !m_lista->selectedRows().isEmpty();
    cmdTodas->setEnabled(m_lista->count() > 0);
    cmdOk->setEnabled(alguma);
    (alguma ? cmdOk : cmdCancelar)->setDefault(true);
}

void SelecionaDocumentos::marcaTodos()
{
    if (desmarca())
        m_lista->view()->clearSelection();
    else
        m_lista->view()->selectAll();
    m_lista->setFocus();
}
