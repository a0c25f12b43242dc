#include "Compensacao.h"

#include "colunas_debito.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "ordem_compensacao.h"
#include "platform/forms/FlowLayout.h"

namespace {

void addRow(QVBoxLayout *column, const QList<QWidget *> &controls)
{
    auto *row = new FlowLayout;
    row->setSpacing(6);
    for (QWidget *control : controls)
        row->addWidget(control);
    column->addLayout(row);
}

} // namespace

Compensacao::Compensacao(QWidget *parent) : FichaForm(parent)
{
    mostraTitulo();
    DevolveTodosParaDebitos();
    montaLista(m_debitos, DebitosSemOrdem(), u"DÉBITOS INFORMADOS"_s, "TDBGWDebito");

    m_ordenar = botao("cmdOrdenar", u"&Ordenar"_s, [this] { ordena(true); });
    m_inclui = {
        seta("cmdIncluirSelecionados", u"&Incluir na ordem"_s, u"Move débitos selecionados para compensação"_s, Desce,
             [this] { muda(m_debitos, [this] { IncluiNaOrdemCompensacao(m_debitos.marcados()); }); }),
        seta("cmdIncluirTodos", u"Incluir &todos"_s, u"Move todos os débitos para compensação"_s, Desce,
             [this] { muda(m_debitos, IncluiTodosNaOrdemCompensacao); })};
    m_retira = {
        seta("cmdRetirarSelecionados", u"&Retirar da ordem"_s, u"Remove débitos selecionados para compensação"_s, Sobe,
             [this] { muda(m_ordem, [this] { DevolveParaDebitos(m_ordem.marcados()); }); }),
        seta("cmdRetirarTodos", u"R&etirar todos"_s, u"Remove todos os débitos para compensação"_s, Sobe,
             [this] { muda(m_ordem, DevolveTodosParaDebitos); })};
    m_troca = {seta("cmdSubir", u"Su&bir"_s, u"Muda o débito de lugar (Alt+↑)"_s, Sobe, [this] { troca(-1); }),
               seta("cmdDescer", u"De&scer"_s, u"Muda o débito de lugar (Alt+↓)"_s, Desce, [this] { troca(1); })};
    m_situacao = new QLabel(this);
    m_conteudo->addWidget(m_situacao);
    addRow(m_conteudo, {m_ordenar, m_inclui[0], m_inclui[1], m_retira[0], m_retira[1], m_troca[0], m_troca[1]});

    montaLista(m_ordem, DebitosNaOrdem(), u"ORDEM DE COMPENSAÇÃO DOS DÉBITOS"_s, "TDBGWCompensacao");
    m_ok = botao("cmdOk", u"&Ok"_s, [this] {
        GravaOrdemDebitos();
        ordena(false);
    });
    m_cancelar = botao("cmdCancelar", u"&Cancelar"_s, [this] { ordena(false); });
    addRow(m_conteudo, {m_ok, m_cancelar});

    connect(m_debitos.grade, &Grid::activated, m_inclui[0], &QPushButton::click);
    connect(m_ordem.grade, &Grid::activated, m_retira[0], &QPushButton::click);
    new QShortcut(Qt::ALT | Qt::Key_Up, this, m_troca[0], &QPushButton::click);
    new QShortcut(Qt::ALT | Qt::Key_Down, this, m_troca[1], &QPushButton::click);
    AtualizaBotoesCompensacao();
}

void Compensacao::montaLista(Lista &lista, const Recordset::Source &fonte, const QString &titulo, const char *nome)
{
    lista.moldura = new QGroupBox(titulo, this);
    lista.grade = new Grid(lista.moldura);
    lista.grade->setObjectName(QString::fromLatin1(nome));
    const char *place = &lista == &m_ordem ? "Nu_Ordem_Compensacao" : "Nu_Ordenacao_Debito";
    lista.grade->setColumns(QList<GridColumn>{{place, u"Ordem"_s, {}, true}} + ColunasOrdemCompensacao());
    lista.dados.setSource(fonte);
    lista.grade->setData(&lista.dados);
    (new QVBoxLayout(lista.moldura))->addWidget(lista.grade);
    m_conteudo->addWidget(lista.moldura, 1);
}

QPushButton *Compensacao::seta(const char *nome, const QString &texto, const QString &dica, Sentido sentido,
                               std::function<void()> handler)
{
    QPushButton *button = botao(nome, texto, std::move(handler));
    button->setToolTip(dica);
    button->setIcon(style()->standardIcon(sentido == Desce ? QStyle::SP_ArrowDown : QStyle::SP_ArrowUp));
    return button;
}

QList<qint64> Compensacao::Lista::marcados() const
{
    QList<qint64> keys;
    for (int row : grade->selectedRows())
        keys.append(dados.rows().keyAt(row));
    return keys;
}

void Compensacao::muda(Lista &lista, const std::function<void()> &mudanca)
{
    const QList<int> marked = lista.grade->selectedRows();
    const int first = marked.isEmpty() ? 0 : *std::min_element(marked.begin(), marked.end());
    mudanca();
    m_digitado = true;
    m_debitos.dados.refresh();
    m_ordem.dados.refresh();
    lista.dados.moveTo(std::min(first, lista.dados.rows().count() - 1));
    if (&lista == &m_debitos)
        m_ordem.dados.moveTo(m_ordem.dados.rows().count() - 1);
    AtualizaBotoesCompensacao();
    const Lista &next = lista.dados.rows().isEmpty() ? m_debitos : lista;
    if (next.dados.rows().isEmpty())
        m_ok->setFocus();
    else
        next.grade->setFocus();
}

void Compensacao::troca(int passo)
{
    const Recordset &rows = m_ordem.dados.rows();
    const int place = rows.position() + passo;
    TrocaNaOrdem(rows.key(), passo);
    m_ordem.dados.refresh();
    m_ordem.dados.moveTo(std::clamp(place, 0, rows.count() - 1));
}

void Compensacao::ordena(bool ordenando)
{
    DevolveTodosParaDebitos();
    mudaEstado(ordenando ? Incluir : Grade);
    for (Lista *list : {&m_debitos, &m_ordem}) {
        list->dados.refresh();
        list->grade->setMultiSelection(ordenando);
    }
    AtualizaBotoesCompensacao();
    comeca();
}

void Compensacao::AtualizaBotoesCompensacao()
{
    const bool ordering = estado() != Grade;
    const int waiting = m_debitos.dados.rows().count(), placed = m_ordem.dados.rows().count();
    for (QPushButton *button : m_inclui + m_retira + m_troca + QList{m_ok, m_cancelar})
        button->setVisible(ordering);
    m_ordem.moldura->setVisible(ordering);
    m_ordenar->setVisible(!ordering);
    m_ordenar->setEnabled(waiting > 0);
    for (QPushButton *button : m_inclui)
        button->setEnabled(ordering && waiting > 0);        // Enter in the list presses it, hidden or not
    for (QPushButton *button : m_retira + m_troca)
        button->setEnabled(placed > 0);
    m_ok->setEnabled(waiting == 0);

    QString text;
    if (ordering)
        text = waiting == 0 ? u"Todos os débitos estão na ordem. Confirme com Ok."_s
            : waiting == 1 ? u"Falta 1 débito. Enter o inclui."_s
            : u"Faltam %1 débitos. Enter inclui os marcados."_s.arg(waiting);
    else if (waiting > 1 && ExisteRegistro(u"DECLARACAO"_s, u"Id_Declaracao = ? AND In_Compensacao = '0'"_s,
                                           {gDeclaracao.Id_Declaracao}))
        text = u"A ordem de compensação ainda não foi fixada."_s;
    m_situacao->setText(text);
    m_situacao->setVisible(!text.isEmpty());
}

void Compensacao::comeca()
{
    if (!m_debitos.dados.rows().isEmpty())
        m_debitos.grade->setFocus();
}
