#include "Compensacao.h"

#include "colunas_debito.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "ordem_compensacao.h"

Compensacao::Compensacao(QWidget *parent) : FichaForm(parent)
{
    mostraTitulo();
    DevolveTodosParaDebitos();
    montaLista(m_debitos, u"DÉBITOS INFORMADOS"_s, "TDBGWDebito", "Nu_Ordenacao_Debito");

    const auto button = [this](const char *name, const QString &text, const QString &tip, QStyle::StandardPixmap icon, auto handler) {
        QPushButton *made = botao(name, text, handler);
        made->setToolTip(tip);
        made->setIcon(style()->standardIcon(icon));
        return made;
    };
    m_inclui = {
        button("cmdIncluirSelecionados", u"&Incluir na ordem"_s, u"Move débitos selecionados para compensação"_s, QStyle::SP_ArrowDown,
               [this] { muda(m_debitos, [this] { IncluiNaOrdemCompensacao(m_debitos.marcados()); }); }),
        button("cmdIncluirTodos", u"Incluir &todos"_s, u"Move todos os débitos para compensação"_s, QStyle::SP_ArrowDown,
               [this] { muda(m_debitos, IncluiTodosNaOrdemCompensacao); })};
    m_retira = {
        button("cmdRetirarSelecionados", u"&Retirar da ordem"_s, u"Remove débitos selecionados para compensação"_s, QStyle::SP_ArrowUp,
               [this] { muda(m_ordem, [this] { DevolveParaDebitos(m_ordem.marcados()); }); }),
        button("cmdRetirarTodos", u"Retirar to&dos"_s, u"Remove todos os débitos para compensação"_s, QStyle::SP_ArrowUp,
               [this] { muda(m_ordem, DevolveTodosParaDebitos); })};
    m_troca = {button("cmdSubir", u"Su&bir"_s, u"Muda o débito de lugar (Alt+↑)"_s, QStyle::SP_ArrowUp, [this] { troca(-1); }),
               button("cmdDescer", u"De&scer"_s, u"Muda o débito de lugar (Alt+↓)"_s, QStyle::SP_ArrowDown, [this] { troca(1); })};
    m_ordenar = botao("cmdOrdenar", u"&Ordenar"_s, [this] { ordena(true); });
    m_situacao = new QLabel(this);
    for (QPushButton *button : m_inclui + m_retira + m_troca)
        m_ordenacao.append(button);
    barra(QList<QWidget *>{m_ordenar} + m_ordenacao + QList<QWidget *>{m_situacao});

    montaLista(m_ordem, u"ORDEM DE COMPENSAÇÃO DOS DÉBITOS"_s, "TDBGWCompensacao", "Nu_Ordem_Compensacao");
    m_ok = botao("cmdOk", u"&Ok"_s, [this] {
        GravaOrdemDebitos();
        ordena(false);
    });
    m_ordenacao += {m_ordem.moldura, barra({m_ok, botao("cmdCancelar", u"&Cancelar"_s, [this] { ordena(false); })})};

    connect(m_debitos.grade, &Grid::activated, m_inclui[0], &QPushButton::click);
    connect(m_ordem.grade, &Grid::activated, m_retira[0], &QPushButton::click);
    new QShortcut(Qt::ALT | Qt::Key_Up, this, m_troca[0], &QPushButton::click);
    new QShortcut(Qt::ALT | Qt::Key_Down, this, m_troca[1], &QPushButton::click);
    mostra();
}

void Compensacao::montaLista(Lista &lista, const QString &titulo, const char *nome, const char *ordem)
{
    lista.moldura = new QGroupBox(titulo, this);
    lista.grade = new Grid(lista.moldura);
    lista.grade->setObjectName(QString::fromLatin1(nome));
    lista.grade->setColumns(QList<GridColumn>{{ordem, u"Ordem"_s, {}, 5, true}}
        + ColunasDebitosCompensados({{"Va_Total", u"Total Compensado"_s, CelulaValor, 0, true}}));
    lista.dados.setSource(&lista == &m_debitos ? DebitosSemOrdem() : DebitosNaOrdem());
    lista.grade->setData(&lista.dados);
    (new QVBoxLayout(lista.moldura))->addWidget(lista.grade);
    m_conteudo->addWidget(lista.moldura, 1);
}

QWidget *Compensacao::barra(const QList<QWidget *> &controles)
{
    auto *bar = new QWidget(this);
    auto *row = new QHBoxLayout(bar);
    row->setContentsMargins({});
    for (QWidget *control : controles)
        row->addWidget(control);
    row->addStretch();
    m_conteudo->addWidget(bar);
    return bar;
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
    m_debitos.dados.refresh();
    m_ordem.dados.refresh();
    lista.dados.moveTo(std::min(first, lista.dados.rows().count() - 1));
    if (&lista == &m_debitos)
        m_ordem.dados.moveTo(m_ordem.dados.rows().count() - 1);
    mostra();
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
    mostra();
    comeca();
}

void Compensacao::mostra()
{
    const bool ordering = estado() != Grade;
    const int waiting = m_debitos.dados.rows().count(), placed = m_ordem.dados.rows().count();
    for (QWidget *part : m_ordenacao)
        part->setVisible(ordering);
    m_ordenar->setVisible(!ordering);
    m_ordenar->setEnabled(waiting > 0);
    for (QPushButton *button : m_inclui)
        button->setEnabled(waiting > 0);
    for (QPushButton *button : m_retira + m_troca)
        button->setEnabled(placed > 0);
    m_ok->setEnabled(waiting == 0);

    const bool fixed = waiting < 2 || RetornaCampo(u"DECLARACAO"_s, u"In_Compensacao"_s, u"Id_Declaracao = ?"_s,
                                                   {gDeclaracao.Id_Declaracao}) == u"1";
    m_situacao->setText(!ordering ? fixed ? QString() : u"A ordem de compensação ainda não foi fixada."_s
        : waiting == 0 ? u"Todos os débitos estão na ordem. Confirme com Ok."_s
        : (waiting == 1 ? u"Falta 1 débito."_s : u"Faltam %1 débitos."_s.arg(waiting)) + u" Enter inclui os marcados."_s);
}

void Compensacao::comeca()
{
    if (!m_debitos.dados.rows().isEmpty())
        m_debitos.grade->setFocus();
}
