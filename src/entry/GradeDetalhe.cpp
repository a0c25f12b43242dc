#include "GradeDetalhe.h"

#include "app/navegacao.h"
#include "colunas_derivadas.h"
#include "credito_utilizado.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "limite_valores.h"
#include "platform/forms/FocusGuard.h"

#include <QPushButton>
#include <QVBoxLayout>

std::function<void(const ListaAberta &, QWidget *)> gImportaFicha;

GradeDetalhe::GradeDetalhe(const ListaDetalhe &lista, QWidget *parent) : FichaForm(parent), m_lista(lista)
{
    m_digitadoEm = m_lista.digitadoEm;
    mostraTitulo(m_lista.complemento);
    if (!m_lista.identificacao.isEmpty())
        m_conteudo->addWidget(new QLabel(m_lista.identificacao, this));
    if (m_lista.regras.empty())
        m_lista.regras = RegrasDaFicha(gFicha);
    if (m_lista.origem == ListaDetalhe::Calculada)
        AtualizaCreditoUtilizado();
    for (const char *text : m_lista.avisos)
        monta({{.nome = "", .aviso = QString::fromUtf8(text)}});
    const QString table = RetornaTabelaFicha(gFicha);
    if (gBancoDados.table(table)->names.find("Co_Tipo_Credito") >= 0)
        m_lista.fixas[u"Co_Tipo_Credito"_s] = gDeclaracao.Co_Tipo_Credito.texto();
    if (const QString &parent = FichaAcima(gFicha); !parent.isEmpty()) {
        const qint64 key = gLinhasEscolhidas[parent];
        m_lista.fixas[u"Id_Sequencia_Pai"_s] = key;
        m_pai.setSource({RetornaTabelaFicha(parent), u"Id_Sequencia = ?"_s, {key}, {}});
        for (Painel &panel : m_lista.pai)
            panel.fecha();
        monta(m_lista.pai, m_pai);
    }
    QStringList conditions;
    for (const QString &column : m_lista.fixas.keys())
        conditions.append(column + u" = ?"_s);
    liga(LinhasDoDocumento(table, QString::fromLatin1(m_lista.ordem), conditions.join(u" AND "_s),
                           m_lista.fixas.values()));
    renumera();
    if (const int chosen = m_dados.rows().positionOf(gLinhasEscolhidas.value(gFicha)); chosen >= 0)
        m_dados.moveTo(chosen);
    if (!m_lista.quadro.tabela.isEmpty()) {
        QStringList own;
        QVariantList values;
        for (auto column = m_lista.fixas.cbegin(); column != m_lista.fixas.cend(); ++column)
            if (gBancoDados.table(m_lista.quadro.tabela)->names.find(column.key().toLatin1()) >= 0) {
                own.append(column.key() + u" = ?"_s);
                values.append(*column);
            }
        m_quadro.setSource(LinhasDoDocumento(m_lista.quadro.tabela, {}, own.join(u" AND "_s), values));
        monta(m_lista.quadro.paineis, m_quadro);
    }

    monta({{.nome = "Picture3"}});
    std::vector<Painel> paineis = m_lista.paineis;
    for (Painel &painel : paineis)
        if (!*painel.dentro)
            painel.dentro = "Picture3";
    monta(paineis);

    montaBotoes();
    preencheColunas();
    m_grade = new Grid(this);
    m_grade->setObjectName(u"TDBGInfCred"_s);
    m_grade->setColumns(m_lista.colunas);
    m_grade->setData(&m_dados);
    m_conteudo->addWidget(m_grade, 1);

    connect(&m_dados, &DataControl::rowsChanged, this, [this] {
        Executa([this] { mostraTotais(); });
        mostraBotoes();
    });
    connect(&m_dados, &DataControl::rowChanged, this, [this] {
        if (estado() == Grade)
            Executa([this] { mostra(); });
    });
    // By a double click only: whoever types row after row presses Enter once too often.
    connect(m_grade->view(), &QAbstractItemView::doubleClicked, this, [this] {
        if (m_alterar && m_alterar->isEnabled())
            m_alterar->click();
    });
    for (const auto &[field, reaction] : m_lista.aoDigitar)
        aoDigitar(QString::fromLatin1(field), [this, reaction = reaction] { reaction(*this); });
    edita(false);
    mostraTotais();
    mostraBotoes();
}

void GradeDetalhe::montaBotoes()
{
    QList<QPushButton *> buttons;
    if (m_lista.origem == ListaDetalhe::Digitada)
        buttons.append(m_incluir = botao("cmdIncluir", u"&Incluir"_s, [this] { incluir(); }));
    if (m_lista.altera)
        buttons.append(m_alterar = botao("cmdAlterar", u"A&lterar"_s, [this] { alterar(); }));
    if (m_lista.origem != ListaDetalhe::Calculada)
        buttons.append(m_excluir = botao("cmdExcluir", u"E&xcluir"_s, [this] { excluir(); }));
    if (gImportaFicha && ExisteRegistro(u"DIC_FICHAS_IMPORTACAO"_s, u"Nu_Ficha = ?"_s, {gFicha}))
        buttons.append(m_importar = botao("cmdImportar", u"Im&portar"_s, [this] { importar(); }));
    m_navega = barra("panInclAltExc", buttons);
    m_ok = botao("cmdOk", u"&Ok"_s, [this] { ok(); });
    m_confirma = barra("pancmdOkCancel", {m_ok, botao("cmdCancelar", u"&Cancelar"_s, [this] { cancelar(); })});
}

void GradeDetalhe::preencheColunas()
{
    QList<GridColumn> &columns = m_lista.colunas;
    const bool ofFields = columns.isEmpty();
    for (const Painel &panel : m_lista.paineis)
        for (const Campo &field : panel.campos) {
            const QString title = QString::fromUtf8(field.naGrade ? field.naGrade : field.rotulo);
            if (!*field.coluna || (ofFields && title.isEmpty()))
                continue;
            if (ofFields)
                columns.append({field.coluna, title});
            for (GridColumn &column : columns)
                if (column.column == field.coluna) {
                    if (column.title.isEmpty())
                        column.title = title;
                    if (!column.format)
                        column.format = celula(field);
                    column.number |= field.tipo == Valor;
                    column.whole |= field.tipo == Mascara;      // compared digit by digit
                }
        }
    for (GridColumn &column : columns) {
        if (column.column.startsWith("In_Ano_Mes_"))
            column.format = [](const QVariant &value) {
                const QString month = value.toString();
                return month.isEmpty() ? month : month.mid(4) + u'/' + month.left(4);
            };
        // Computed amounts that no field shows
        if (column.column.startsWith("Va_") && !column.format) {
            column.format = [](const QVariant &value) { return Money::fromDouble(value.toDouble()).toString(); };
            column.number = true;
        }
    }
    if (m_dados.rows().has("N"))
        columns.prepend({"N", u"Ordem"_s, {}, true});
}

bool GradeDetalhe::guarda()
{
    return estado() == Grade && FichaForm::guarda();
}

void GradeDetalhe::comeca()
{
    mostra();
    if (!m_dados.rows().isEmpty())
        m_grade->view()->setFocus();
    else
        focaBotao();
}

void GradeDetalhe::focaBotao()
{
    for (QPushButton *button : m_navega->findChildren<QPushButton *>())
        if (button->isEnabled())
            return button->setFocus();
}

void GradeDetalhe::mostra()
{
    gLinhasEscolhidas[gFicha] = m_dados.rows().key();
    mostraLinha();
}

void GradeDetalhe::vaiPara(qint64 linha, const QString &campo)
{
    if (campo == QLatin1String(NovaLinha.nome))
        return focaBotao();
    const Entrada *entry = acha(campo);
    if (!entry || entry->dados != &m_dados || m_dados.rows().positionOf(linha) < 0)
        return FichaForm::vaiPara(linha, campo);
    FichaForm::vaiPara(linha, {});
    // A key is not altered: who got it wrong deletes the row and enters it anew.
    if (entry->campo.grupo != Grupo::Chave && m_alterar && m_alterar->isEnabled()) {
        m_alterar->click();
        FichaForm::vaiPara(0, campo);
    }
}

QList<Money> GradeDetalhe::somaTotais() const
{
    QStringList columns;
    for (const QByteArray &column : m_lista.totais)
        columns.append(QString::fromLatin1(column));
    const Recordset::Source &source = m_dados.rows().source();
    return columns.isEmpty() ? QList<Money>() : SomaCamposTabela(source.table, columns, source.where, source.values);
}

void GradeDetalhe::mostraTotais()
{
    m_totais = somaTotais();
    const int rows = m_dados.rows().count();
    for (int i = 0; i < m_lista.colunas.size(); ++i) {
        const QByteArray &column = m_lista.colunas[i].column;
        if (column == m_lista.contada)
            m_grade->setFooter(i, rows > 0 ? QString::number(rows) : QString());
        const qsizetype at = m_lista.totais.indexOf(column);
        if (at < 0)
            continue;
        const Money total = m_totais[at];
        const auto &format = m_lista.colunas[i].format;
        m_grade->setFooter(i, total.isZero() && !(m_lista.totalZero && rows > 0) ? QString()
                               : format ? format(total.toDouble()) : total.toString());
    }
}

void GradeDetalhe::mostraBotoes()
{
    const bool rows = !m_dados.rows().isEmpty();
    for (QPushButton *button : {m_excluir, m_alterar})
        if (button)
            button->setEnabled(rows);
    // A list of one row takes no second one; the others tell their limit when it is reached.
    if (m_incluir)
        m_incluir->setEnabled((m_lista.limite > 1 || !rows) && aberta());
    if (m_importar)
        m_importar->setEnabled(aberta());
}

bool GradeDetalhe::tenta(const std::function<void()> &mudanca)
{
    try {
        mudanca();
        return true;
    } catch (const MensagemDeRecusa &refusal) {
        // Some only tell that there is nothing to enter.
        const bool informs =
            RetornaCampo(u"CB_MENSAGENS"_s, u"In_Mensagem"_s, u"Co_Mensagem = ?"_s, {refusal.codigo}) == u"1";
        MostraMensagem(refusal.codigo, informs ? MessageBox::Information : MessageBox::Error, refusal.valores);
        if (!refusal.campo.isEmpty())
            foca(refusal.campo);
        return false;
    }
}

bool GradeDetalhe::aceita()
{
    return std::ranges::all_of(m_lista.regras, [this](Regras rules) { return passa(rules, m_dados.rows()); });
}

void GradeDetalhe::armazena()
{
    if (m_quadro.rows().editing() == Recordset::NoEdit)
        return;
    if (!passa(m_lista.quadro.regras, m_quadro.rows())
        || !tenta([this] { m_quadro.update([this] { recalcula(); }); })) {
        m_quadro.cancelUpdate();
        return;
    }
    if (m_lista.quadro.tabela == RetornaTabelaCredito())
        CarregaRegistroCredito(m_quadro.rows());
    edita(false);
    mostra();
    mostraBotoes();
}

void GradeDetalhe::recalcula()
{
    if (m_lista.recalcula)
        m_lista.recalcula();
    AtualizaCreditoUtilizado();
}

void GradeDetalhe::renumera()
{
    if (m_dados.rows().has("N"))
        m_dados.renumber();
}

// Imported lines may have come into parts of the list that are not open, each of which counts its own rows.
void GradeDetalhe::renumeraPartes()
{
    const Recordset::Source &source = m_dados.rows().source();
    gBancoDados.execute(u"UPDATE %1 SET N = linha FROM (SELECT rowid AS chave, row_number() OVER (PARTITION BY %2 "
                        "ORDER BY %3) AS linha FROM %1 WHERE Id_Declaracao = ?) "
                        "WHERE %1.rowid = chave AND N <> linha"_s
                            .arg(source.table, QStringList(m_lista.fixas.keys()).join(u", "),
                                 source.order.isEmpty() ? u"rowid"_s : source.order + u", rowid"_s),
                        {gDeclaracao.Id_Declaracao});
}

// The limit is that of the delivery file: for all rows of the document, whatever row they belong to.
void GradeDetalhe::exigeEspaco() const
{
    const QString table = m_dados.rows().source().table;
    const int rows = FichaAcima(gFicha).isEmpty() ? m_dados.rows().count()
        : gBancoDados.value(u"SELECT count(*) FROM %1 WHERE Id_Declaracao = ?"_s.arg(table),
                            {gDeclaracao.Id_Declaracao}).toInt();
    if (rows < m_lista.limite) {
        if (m_lista.antesDeIncluir)
            m_lista.antesDeIncluir();
        return;
    }
    throw MensagemDeRecusa(
        CodigoDaFicha("0005520|0110009|0120009|0130009|0140009|0150009|0160009|0170009|0180009|0190009|0200009|0210009|"
                      "0290009|0360009|0420009|0440009|1070009|1080009|1090009|1130009|1280009|1290009|1300009|1310009|"
                      "1320009|1330009|1340009|1390009|1400009", gFicha),
        {}, {QLocale(u"pt_BR"_s).toString(m_lista.limite)});
}

// A total greater than an amount can be is refused with the row that leads there.
bool GradeDetalhe::cabeNosTotais()
{
    const Recordset &row = m_dados.rows();
    for (int i = 0; i < m_totais.size(); ++i) {
        const QByteArray &column = m_lista.totais[i];
        Money total = m_totais[i] + row.money(column);
        if (estado() == Alterar)
            total -= Money::fromDouble(row.valueAt(row.position(), column).toDouble());
        if (total > MaxMoney) {
            MostraMensagem(u"0005500"_s);
            foca(QString::fromLatin1(column));
            return false;
        }
    }
    return true;
}

void GradeDetalhe::edita(bool editando)
{
    m_navega->setVisible(!editando && m_navega->findChild<QPushButton *>());
    m_confirma->setVisible(editando);
    m_grade->setEnabled(!editando);
    m_ok->setDefault(editando);
    abreGrupo(Grupo::Linha, editando);
    abreGrupo(Grupo::Chave, estado() == Incluir);
    abreGrupo(Grupo::Quadro, !editando && aberta());
    abreGrupo(Grupo::Sempre, !editando);
}

void GradeDetalhe::incluir()
{
    if (!tenta([this] { exigeEspaco(); }))
        return;
    mudaEstado(Incluir);
    m_dados.addNew();
    m_dados.setValue("Id_Declaracao", gDeclaracao.Id_Declaracao);
    for (auto column = m_lista.fixas.cbegin(); column != m_lista.fixas.cend(); ++column)
        m_dados.setValue(column.key().toLatin1(), *column);
    if (m_dados.rows().has("N"))
        m_dados.setValue("N", m_dados.rows().count() + 1);
    edita(true);
    prepara();
    aplica(Comeca);
    foca(QString::fromLatin1(m_lista.primeiro));
}

void GradeDetalhe::alterar()
{
    mudaEstado(Alterar);
    m_dados.edit();
    edita(true);
    prepara();
    aplica();
    foca(QString::fromLatin1(m_lista.alteravel));
}

void GradeDetalhe::ok()
{
    if (estado() == Grade || !FocusGuard::commit())
        return;
    // The rules see the row as it will be stored.
    const Recordset &row = m_dados.rows();
    DerivaColunas(row.source().table, row, [this](const QByteArray &column, const QString &text) {
        m_dados.setValue(column, text);
    });
    // Some tables hold the chosen text beside its code.
    for (const Field *field : campos()) {
        const QByteArray name = "No_" + field->column().mid(3);
        if (qobject_cast<const ComboField *>(field) && row.has(name))
            m_dados.setValue(name, field->text());
    }
    deriva();
    if (!aceita() || !cabeNosTotais())
        return;
    const auto store = [this] {
        const LimiteValores limit;
        m_dados.update([&] {
            renumera();
            recalcula();
            limit.exige();
        });
    };
    const int position = row.position();
    if (!tenta(store))
        return;
    // The new row stays current: whoever sees a slip now can alter or delete it, and the lists below show its rows.
    const int stored = row.positionOf(row.lastModified());
    m_dados.moveTo(stored >= 0 ? stored : position);
    m_quadro.reread();
    mudaEstado(Grade);
    edita(false);
    mostra();
    m_grade->view()->setFocus();
}

void GradeDetalhe::cancelar()
{
    m_dados.cancelUpdate();
    mudaEstado(Grade);
    edita(false);
    comeca();
}

bool GradeDetalhe::temLinhasAbaixo() const
{
    return std::ranges::any_of(FichasAbaixo(gFicha), [this](const QString &ficha) {
        return ExisteRegistro(RetornaTabelaFicha(ficha), u"Id_Declaracao = ? AND Id_Sequencia_PAI = ?"_s,
                              {gDeclaracao.Id_Declaracao, m_dados.rows().key()});
    });
}

void GradeDetalhe::excluir()
{
    const auto remove = [this] {
        m_dados.remove([this] {
            renumera();
            recalcula();
        });
    };
    if (MostraMensagem(temLinhasAbaixo() ? u"0001466"_s : u"0001465"_s, MessageBox::QuestionYesNo) == MessageBox::Yes
        && tenta(remove))
        m_quadro.reread();
    comeca();
}

void GradeDetalhe::importar()
{
    if (!tenta([this] { exigeEspaco(); }))
        return;
    const LimiteValores limit;
    ListaAberta list{m_lista.regras, m_lista.fixas, m_lista.identificacao, [&] {
        if (std::ranges::any_of(somaTotais(), [](Money total) { return total > MaxMoney; }))
            throw MensagemDeRecusa(u"0005500"_s);
        recalcula();
        limit.exige();
    }};
    // A line finds its parent row itself, and the type of the credit tells no part.
    for (const char *column : {"Id_Sequencia_Pai", "Co_Tipo_Credito"})
        list.parte.remove(QLatin1String(column));
    gImportaFicha(list, window());
    if (!list.parte.isEmpty())
        renumeraPartes();
    m_dados.refresh();
    renumera();
    m_quadro.reread();
}
