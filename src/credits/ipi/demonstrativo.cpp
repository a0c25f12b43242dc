#include "escrituracao.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "verification/pendencias.h"

// The balance of all books, period by period, less what was asked back before (103). Nothing is typed here.

namespace {

constexpr char tabela[] = "IPI_QUADRO_DEMONSTRATIVO_AJUSTE_SALDOS_RAIPI";

Query periodos(const char *livro)
{
    return Query(u"SELECT * FROM %1 WHERE Id_Declaracao = ? ORDER BY In_Ano, In_Mes, In_Decendio"_s
                     .arg(QLatin1String(livro)), {gDeclaracao.Id_Declaracao});
}
Money creditos(const Row &row)
{
    return row.money("Va_Entradas_Mercado_Nacional") + row.money("Va_Entradas_Mercado_Externo")
        + row.money("Va_Estorno_Debitos") + row.money("Va_Outros_Creditos");
}
Money debitos(const Row &row)
{
    return row.money("Va_Saidas_Mercado_Nacional") + row.money("Va_Estorno_Creditos") + row.money("Va_Outros_Debitos");
}

// What of a period's credits may be asked back
Money passiveis(const Row &periodo)
{
    Money sum = SomaCreditosEntradasIPI(periodo);
    if (Matriz())
        sum += periodo.money("Va_CP");
    const int quarter = TrimestreCreditoIPI();
    if (quarter < 20071)
        sum += periodo.money("Va_Estorno_Debitos");
    if (quarter > 20083)
        sum += SomaCampoTabela(u"IPI_NF_EXTEMPORANEOS"_s, u"Va_RAIPI"_s,
            u"Id_Declaracao = ? AND In_Ano_Escrituracao = ? AND In_Mes_Escrituracao = ? "
            "AND In_Decendio_Escrituracao = ? AND Co_Especie_Credito = '03'"_s,
            {gDeclaracao.Id_Declaracao, periodo.text("In_Ano"), periodo.text("In_Mes"), periodo.text("In_Decendio")});
    return sum;
}

// The rows in the order of time; each begins with the adjusted balance of the one before.
class Demonstrativo {
public:
    Demonstrativo() : m_rows({QLatin1String(tabela), u"0"_s, {}, {}}) {}

    void periodo(const QString &periodo, Money creditos, Money debitos, Money estornados)
    {
        const Money balance = m_saldo + creditos - debitos - estornados;
        m_saldo = std::max(balance, Money());
        m_rows.addNew();
        m_rows.setValue("Id_Declaracao", gDeclaracao.Id_Declaracao);
        m_rows.setValue("In_Ano_Periodo_Apuracao", periodo.left(4));
        m_rows.setValue("In_Mes_Periodo_Apuracao", periodo.mid(4, 2));
        m_rows.setValue("In_Decendio_Periodo_Apuracao", periodo.mid(6));
        m_rows.setValue("Va_Creditos_no_PA", creditos);
        m_rows.setValue("Va_Debitos_no_PA", debitos);
        m_rows.setValue("Va_Ressarcimentos_Estornados", estornados);
        m_rows.setValue("Va_Saldo_Ajustado_Devedor", std::max(-balance, Money()));
        m_rows.setValue("Va_Saldo_Ajustado_Credor", m_saldo);
    }
    // Of the quarter: how much of the balance may be asked back
    void passivel(Money doPeriodo)
    {
        const Money total = m_passivel + doPeriodo;
        m_rows.setValue("Va_Saldo_Anterior_Passivel_Ressarcimento", m_passivel);
        m_rows.setValue("Va_Creditos_Passiveis_PA", doPeriodo);
        m_rows.setValue("Va_Total_Creditos_Passiveis", total);
        m_passivel = std::min(m_saldo, total);
        m_rows.setValue("Va_Saldo_Credor_Passivel_Ressarcimento", m_passivel);
    }
    void grava() { m_rows.update(); }
    Money saldo() const { return m_saldo; }
    Money passivel() const { return m_passivel; }

private:
    Recordset m_rows;
    Money m_saldo, m_passivel;
};

// ---- Form ----

ListaDetalhe SaldoCredorAjustado()
{
    const auto balance = [](const char *name, const char *column, const char *label) {
        return Campo{name, Valor, column, label}.fechado();
    };
    const auto text = [](const QVariant &value) {
        return value.isNull() ? QString() : Money::fromDouble(value.toDouble()).toString();
    };
    const auto month = [](const QVariant &value) { return gMeses[std::clamp(value.toInt(), 0, 13)].trimmed(); };
    const auto part = [](const QVariant &value) {
        const int part = value.toInt();
        return part == 0 ? u"Mensal"_s : part > 3 ? u"%1ª Quinzena"_s.arg(part - 3) : u"%1º Decêndio"_s.arg(part);
    };
    ListaDetalhe list{
        .paineis = {},
        .colunas = {{"In_Ano_Periodo_Apuracao", u"Ano"_s}, {"In_Mes_Periodo_Apuracao", u"Mês"_s, month},
                    {"In_Decendio_Periodo_Apuracao", u"Período"_s, part}},
        .ordem = "In_Ano_Periodo_Apuracao, In_Mes_Periodo_Apuracao, In_Decendio_Periodo_Apuracao",
        .origem = ListaDetalhe::Calculada,
        .quadro = {.tabela = u"INF_CRED_IPI_RESSARCIMENTO"_s, .paineis = {{"fraSaldos", "", {
            balance("TDBNSC_RAIPI_AJ", "Va_SC", "Saldo Credor RAIPI Ajustado"),
            balance("TDBNSC_IPI_PASSIVEL", "Va_LC", "Saldo Credor de IPI Passível de Ressarcimento"),
            balance("TDBNMSC_AJ", "Va_MSC", "Menor Saldo Credor Ajustado")}}}}};
    for (const auto &[column, title] : {
             std::pair{"Va_Creditos_no_PA", "Créditos no PA"},
             {"Va_Debitos_no_PA", "Débitos no PA"},
             {"Va_Ressarcimentos_Estornados", "Ressarcimentos Estornados"},
             {"Va_Saldo_Ajustado_Devedor", "Saldo Ajustado (Devedor)"},
             {"Va_Saldo_Ajustado_Credor", "Saldo Ajustado (Credor)"},
             {"Va_Saldo_Anterior_Passivel_Ressarcimento", "Saldo Anterior Passível de Ressarcimento"},
             {"Va_Creditos_Passiveis_PA", "Créditos Passíveis do P.A."},
             {"Va_Total_Creditos_Passiveis", "Total Créditos Passíveis"},
             {"Va_Saldo_Credor_Passivel_Ressarcimento", "Saldo Credor Passível de Ressarcimento"}})
        list.colunas.append({column, QString::fromUtf8(title), text, true});
    return list;
}
constexpr FormaPorNome formas[] = {{"frmIPIDemonstrativoSaldoCredorAjustado", Lista<SaldoCredorAjustado>}};

// ---- Checks ----

bool ressarcidoDemais(const Row &row)
{
    return row.money("Va_Saldo_Credor_Periodo_Anterior") < row.money("Va_Somatorio_Fichas_Ressarcimento");
}
QStringList trimestreELivro(const Row &row)
{
    return {u"%1º Trimestre / %2"_s.arg(row.text("In_Trimestre_Apuracao"), row.text("In_Ano_Apuracao")),
            DescrevePeriodo(PeriodoLivroIPI(row.text("Nu_Primeiro_Ano_Livro"), row.text("Nu_Primeiro_Mes_Livro"),
                                            row.text("Nu_Primeiro_Dec_Livro")))};
}
constexpr Regra saldoAnterior[] = {
    {"1030010", ressarcidoDemais, "Va_Credor", MessageBox::Error, trimestreELivro},
};

void Verifica_Ficha_Saldo_Credor_Ajustado_IPI(const QString &ficha)
{
    if (Query row(u"SELECT * FROM INF_CRED_IPI_RESSARCIMENTO WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
        row.next())
        GravaFalhas(saldoAnterior, row, {.ficha = ficha, .fichaDoCampo = u"011"_s});
}
constexpr Verificacao verificacoes[] = {{"103", Verifica_Ficha_Saldo_Credor_Ajustado_IPI}};

// ---- Printed lines ----

QString nome(const Row &row)
{
    return DescrevePeriodo(row.text("In_Ano_Periodo_Apuracao") + row.text("In_Mes_Periodo_Apuracao")
                           + row.text("In_Decendio_Periodo_Apuracao"));
}
bool doTrimestre(const Row &row) { return !row.value("Va_Total_Creditos_Passiveis").isNull(); }
constexpr LinhaImpressa linhas[] = {
    Subtitulo(nome),
    {"Créditos no PA", "Va_Creditos_no_PA"},
    {"Débitos no PA", "Va_Debitos_no_PA"},
    {"Ressarcimentos Estornados", "Va_Ressarcimentos_Estornados"},
    {"Saldo Ajustado (Devedor)", "Va_Saldo_Ajustado_Devedor"},
    {"Saldo Ajustado (Credor)", "Va_Saldo_Ajustado_Credor"},
    {"Saldo Anterior Passível de Ressarcimento", "Va_Saldo_Anterior_Passivel_Ressarcimento", doTrimestre},
    {"Créditos Passíveis do PA", "Va_Creditos_Passiveis_PA", doTrimestre},
    {"Total Créditos Passíveis", "Va_Total_Creditos_Passiveis", doTrimestre},
    {"Saldo Credor Passível de Ressarcimento", "Va_Saldo_Credor_Passivel_Ressarcimento", doTrimestre},
};
constexpr FichaImpressa impressas[] = {
    {.fichas = "103", .linhas = linhas,
     .ordem = "In_Ano_Periodo_Apuracao, In_Mes_Periodo_Apuracao, In_Decendio_Periodo_Apuracao"},
};

} // namespace

void RecalculaDemonstrativoIPI(Recordset &credito)
{
    gBancoDados.execute(u"DELETE FROM %1 WHERE Id_Declaracao = ?"_s.arg(QLatin1String(tabela)),
                        {gDeclaracao.Id_Declaracao});
    Demonstrativo rows;
    QMap<QString, Money> refunds = RessarcimentosIPI(true);
    Money before, refunded;         // at the beginning, and what was asked back until the end of the first period
    bool first = true;
    Query exits = periodos("IPI_QUADRO_DEMONSTRATIVO_SAIDAS");
    for (Query entries = periodos("IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"); entries.next(); first = false) {
        const QString period = PeriodoDaLinha<"">(entries), end = ClassificaPeriodo(period);
        Money credits = creditos(entries), reversed = refunds.value(end);
        if (first) {
            before = entries.money("Va_Credor");
            credits += before;
            for (auto sum = refunds.cbegin(); sum != refunds.cend() && sum.key() <= end; ++sum)
                refunded += *sum;
            reversed = std::min(refunded, before);
        }
        rows.periodo(period, credits, exits.next() ? debitos(exits) : Money(), reversed);
        rows.passivel(passiveis(entries));
        rows.grava();
    }
    credito.setValue("Va_SC", rows.saldo());
    credito.setValue("Va_LC", rows.passivel());
    credito.setValue("Va_Saldo_Credor_Periodo_Anterior", before);
    credito.setValue("Va_Somatorio_Fichas_Ressarcimento", refunded);

    Money smallest = rows.saldo();
    first = true;
    refunds = RessarcimentosIPI(false);
    for (Query book = periodos("IPI_LIVRO_APOS_RESSARCIMENTO"); book.next(); first = false) {
        const QString period = PeriodoDaLinha<"">(book);
        rows.periodo(period, creditos(book), debitos(book), refunds.value(ClassificaPeriodo(period)));
        rows.grava();
        smallest = first ? rows.saldo() : std::min(smallest, rows.saldo());
    }
    credito.setValue("Va_MSC", smallest);
}

extern const FamiliaCredito DemonstrativoIPI{.formas = formas, .verificacoes = verificacoes, .impressas = impressas};
