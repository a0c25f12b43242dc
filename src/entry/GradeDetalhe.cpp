#include "GradeDetalhe.h"

#include "framework/datas.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "platform/forms/FocusGuard.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

GradeDetalhe::GradeDetalhe(const ListaDetalhe &lista, QWidget *parent) : FichaForm(parent), m_lista(lista)
{
    if (m_lista.colunas.isEmpty())
        for (const Painel &panel : m_lista.paineis)
            for (const Campo &field : panel.campos) {
                const char *title = field.naGrade ? field.naGrade : field.rotulo;
                if (*field.coluna && *title)
                    m_lista.colunas.append({field.coluna, QString::fromUtf8(title), celula(field), 0, field.tipo == Valor});
            }
    mostraTitulo();
    for (const char *text : m_lista.avisos) {
        auto *note = new QLabel(QString::fromUtf8(text), this);
        note->setWordWrap(true);
        note->setProperty("note", true);
        m_conteudo->addWidget(note);
    }
    if (m_lista.porCredito)
        m_lista.fixas[u"Co_Tipo_Credito"_s] = gDeclaracao.Co_Tipo_Credito.texto();
    QStringList conditions;
    for (const QString &column : m_lista.fixas.keys())
        conditions.append(column + u" = ?"_s);
    liga(LinhasDoDocumento(RetornaTabelaFicha(gFicha), QString::fromLatin1(m_lista.ordem), conditions.join(u" AND "_s),
                           m_lista.fixas.values()));
    if (daCredito.rows().has("N"))
        m_lista.colunas.prepend({"N", u"Ordem"_s, {}, 6, true});
    renumera();

    monta({{.nome = "Picture3"}});
    std::vector<Painel> paineis = m_lista.paineis;
    for (Painel &painel : paineis)
        if (!*painel.dentro)
            painel.dentro = "Picture3";
    monta(paineis);

    m_navega = new QWidget(this);
    m_navega->setObjectName(u"panInclAltExc"_s);
    m_confirma = new QWidget(this);
    m_confirma->setObjectName(u"pancmdOkCancel"_s);
    auto *navega = new QHBoxLayout(m_navega), *confirma = new QHBoxLayout(m_confirma);
    navega->addWidget(m_incluir = botao("cmdIncluir", u"&Incluir"_s, [this] { incluir(); }));
    if (m_lista.altera)
        navega->addWidget(m_alterar = botao("cmdAlterar", u"A&lterar"_s, [this] { alterar(); }));
    navega->addWidget(m_excluir = botao("cmdExcluir", u"E&xcluir"_s, [this] { excluir(); }));
    if (m_lista.importa)
        navega->addWidget(m_importar = botao("cmdImportar", u"Im&portar"_s, [this] {
            if (!cabeMais())
                return;
            importa();
            daCredito.refresh();
            renumera();
        }));
    confirma->addWidget(m_ok = botao("cmdOk", u"&Ok"_s, [this] { ok(); }));
    confirma->addWidget(botao("cmdCancelar", u"&Cancelar"_s, [this] { cancelar(); }));
    for (QHBoxLayout *row : {navega, confirma}) {
        row->setContentsMargins(0, 0, 0, 0);
        row->addStretch();
        m_conteudo->addWidget(row->parentWidget());
    }

    m_grade = new Grid(this);
    m_grade->setObjectName(u"TDBGInfCred"_s);
    m_grade->setColumns(m_lista.colunas);
    m_grade->setData(&daCredito);
    m_conteudo->addWidget(m_grade, 1);

    connect(&daCredito, &DataControl::rowsChanged, this, [this] { Executa([this] { mostraTotais(); mostraBotoes(); }); });
    connect(&daCredito, &DataControl::rowChanged, this, [this] {
        if (estado() == Grade)
            Executa([this] { mostraLinha(); });
    });
    connect(m_grade, &Grid::activated, this, [this] {
        if (m_alterar && m_alterar->isEnabled())
            m_alterar->click();
    });
    edita(false);
    mostraTotais();
    mostraBotoes();
}

bool GradeDetalhe::guarda()
{
    return estado() == Grade;
}

void GradeDetalhe::comeca()
{
    mostraLinha();
    if (daCredito.rows().isEmpty())
        m_incluir->setFocus();
    else
        m_grade->view()->setFocus();
}

void GradeDetalhe::mostraTotais()
{
    const Recordset::Source &source = daCredito.rows().source();
    for (int i = 0; i < m_lista.colunas.size(); ++i) {
        const QByteArray &column = m_lista.colunas[i].column;
        if (!m_lista.totais.contains(column))
            continue;
        const Money total = SomaCampoTabela(source.table, QString::fromLatin1(column), source.where, source.values);
        m_grade->setFooter(i, total.isZero() ? QString() : total.toString());
        if (i > 0 && !m_lista.totais.contains(m_lista.colunas[i - 1].column))
            m_grade->setFooter(i - 1, u"TOTAL"_s);
    }
}

void GradeDetalhe::mostraBotoes()
{
    const bool rows = !daCredito.rows().isEmpty();
    m_excluir->setEnabled(rows);
    if (m_alterar)
        m_alterar->setEnabled(rows);
    // A list of one row takes no second one; the others tell their limit when it is reached.
    m_incluir->setEnabled(m_lista.limite > 1 || !rows);
}

void GradeDetalhe::renumera()
{
    if (daCredito.rows().has("N"))
        daCredito.renumber();
}

bool GradeDetalhe::cabeMais()
{
    if (daCredito.rows().count() < m_lista.limite)
        return true;
    if (m_lista.avisaLimite)
        MostraMensagem(gFicha + u"0009"_s);
    return false;
}

void GradeDetalhe::edita(bool editando)
{
    m_navega->setVisible(!editando);
    m_confirma->setVisible(editando);
    m_grade->setEnabled(!editando);
    m_ok->setDefault(editando);
    abreGrupo(u"CPO1"_s, editando);
    abreGrupo(u"CPO4"_s, editando && estado() == Incluir);
}

void GradeDetalhe::incluir()
{
    if (!cabeMais() || !podeIncluir())
        return;
    mudaEstado(Incluir);
    daCredito.addNew();
    daCredito.setValue("Id_Declaracao", gDeclaracao.Id_Declaracao);
    for (auto column = m_lista.fixas.cbegin(); column != m_lista.fixas.cend(); ++column)
        daCredito.setValue(column.key().toLatin1(), *column);
    if (daCredito.rows().has("N"))
        daCredito.setValue("N", daCredito.rows().count() + 1);
    edita(true);
    prepara();
    foca(QString::fromLatin1(m_lista.primeiro));
}

void GradeDetalhe::alterar()
{
    mudaEstado(Alterar);
    daCredito.edit();
    edita(true);
    prepara();
    foca(QString::fromLatin1(m_lista.alteravel));
}

void GradeDetalhe::ok()
{
    if (estado() == Grade || !FocusGuard::commit() || !aceita())
        return;
    deriva();
    daCredito.update([this] {
        renumera();
        recalcula();
    });
    mudaEstado(Grade);
    edita(false);
    mostraLinha();
    m_grade->view()->setFocus();
}

void GradeDetalhe::cancelar()
{
    daCredito.cancelUpdate();
    mudaEstado(Grade);
    edita(false);
    comeca();
}

void GradeDetalhe::excluir()
{
    if (MostraMensagem(u"0001465"_s, MessageBox::QuestionYesNo) == MessageBox::Yes)
        daCredito.remove([this] {
            renumera();
            recalcula();
        });
    comeca();
}

void GradeDetalhe::inverte(const char *data, const char *invertida)
{
    daCredito.setValue(invertida, InverteData(daCredito.value(data).toString()));
}
