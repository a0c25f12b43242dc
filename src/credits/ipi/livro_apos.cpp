#include "cabecalho.h"
#include "escrituracao.h"
#include "livros.h"

#include "entry/condicoes.h"
#include "verification/pendencias.h"

// The book after the quarter (021): a row for each period from the first term of the ressarcimento to the last.

namespace {

constexpr Coluna semFim = "";
constexpr char tabela[] = "IPI_LIVRO_APOS_RESSARCIMENTO";

// Balance at the end of the quarter's books
Money saldoDoTrimestre()
{
    return Money::fromDouble(gBancoDados.value(
        u"SELECT Va_Saldo_Credor FROM IPI_QUADRO_DEMONSTRATIVO_SAIDAS WHERE Id_Declaracao = ? "
        "ORDER BY In_Ano DESC, In_Mes DESC, In_Decendio DESC LIMIT 1"_s, {gDeclaracao.Id_Declaracao}).toDouble());
}

// ---- Fields ----

// Whether the book begins with a period. A month that is told whole counts as the part with which the terms begin.
bool primeiroDoLivro(const QString &periodo)
{
    const QString first = TermosRessarcimentoIPI().primeiro;
    const qsizetype size = periodo.endsWith(u'0') || first.endsWith(u'0') ? 6 : 7;
    return periodo.size() == 7 && periodo.left(size) == first.left(size);
}

// What a period takes from the one before it. Only a credit that was used before begins with a balance that this
// document cannot know.
bool saldoDigitado(const Row &row) { return gCredito.usadoAntes() && primeiroDoLivro(PeriodoDaLinha<semFim>(row)); }
QString saldoAnterior(const Row &row)
{
    const QString period = PeriodoDaLinha<semFim>(row);
    if (period.size() != 7 || saldoDigitado(row))
        return {};
    const QVariant before = gBancoDados.value(
        u"SELECT Va_Saldo_Credor FROM IPI_LIVRO_APOS_RESSARCIMENTO WHERE Id_Declaracao = ? "
        "AND In_Ano || In_Mes || In_Decendio < ? ORDER BY In_Ano DESC, In_Mes DESC, In_Decendio DESC LIMIT 1"_s,
        {gDeclaracao.Id_Declaracao, period});
    return before.isValid() ? before.toString()
        : gCredito.usadoAntes() ? QString() : QString::number(saldoDoTrimestre().toDouble(), 'f', 2);
}

constexpr auto semMovimento = Um<"Co_Movimento_Periodo", "01">;

// What a ressarcimento took from the books has a field of its own.
Falha debitoIncomum(const Field &campo, const FichaForm &)
{
    return {.codigo = campo.money().isZero() ? QString() : u"0210005"_s, .estilo = MessageBox::Information};
}

ListaDetalhe LivroAposRessarcimento()
{
    const auto amount = [](const char *name, const char *label) {
        return Campo{name, Valor, name + 4, label}.quando(Nao<semMovimento>);
    };
    const TermosIPI terms = TermosRessarcimentoIPI();
    return {
        .paineis = {
            {"fraPeriodo", "", {
                Campo{"cboIn_Ano", Combo, "In_Ano", "Ano"}.comOpcoes(AnosDosTermos),
                {"cboIn_Mes", Combo, "In_Mes", "Mês", "", "CB_PAMES"},
                Campo{"cboIn_Decendio", Combo, "In_Decendio", "Período"}.comOpcoes(PartesAposTrimestre),
                {"cboCo_Movimento_Periodo", Combo, "Co_Movimento_Periodo", "Existe Movimento no Período?", "",
                 "CB_SIM_NAO"}}},
            {"fraCreditos", "Demonstrativo de Créditos", {
                amount("TDBNVa_Entradas_Mercado_Nacional", "Por Entradas do Mercado Nacional"),
                amount("TDBNVa_Entradas_Mercado_Externo", "Por Entradas do Mercado Externo"),
                amount("TDBNVa_Estorno_Debitos", "Estorno de Débitos"),
                amount("TDBNVa_CP", "Crédito Presumido"), amount("TDBNVa_CE", "Créditos Extemporâneos"),
                amount("TDBNVa_Demais_Creditos", "Demais Créditos"),
                amount("TDBNVa_Outros_Creditos", "Outros Créditos").fechado(),
                amount("TDBNVa_Credor", "Saldo Credor do Período Anterior")
                    .quando(saldoDigitado).por(Textos<"In_Ano", "In_Mes", "In_Decendio">).comecaCom(saldoAnterior)}},
            {"fraDebitos", "Demonstrativo de Débitos", {
                amount("TDBNVa_Saidas_Mercado_Nacional", "Por Saídas para o Mercado Nacional"),
                amount("TDBNVa_Estorno_Creditos", "Estorno de Créditos").conferido(debitoIncomum),
                amount("TDBNVa_Ressarcimento_Credito", "Ressarcimentos de Créditos"),
                amount("TDBNVa_Outros_Debitos", "Outros Débitos").conferido(debitoIncomum)}},
            {"fraSaldo", "Apuração do Saldo", {
                amount("TDBNVa_Total_Debitos", "Débito Total").fechado(),
                amount("TDBNVa_Total_Creditos", "Crédito Total").fechado(),
                amount("TDBNVa_Saldo_Devedor", "Saldo Devedor").fechado(),
                amount("TDBNVa_Saldo_Credor", "Saldo Credor").fechado()}}},
        .colunas = {{"In_Ano"}, {"In_Mes"}, {"In_Decendio"}, {"Va_Total_Debitos"}, {"Va_Total_Creditos"},
                    {"Va_Saldo_Devedor"}, {"Va_Saldo_Credor"}},
        .ordem = "In_Ano, In_Mes, In_Decendio", .limite = 9999, .primeiro = "In_Ano",
        .identificacao = u"Termo Inicial : %1   Termo Final : %2"_s.arg(DescrevePeriodo(terms.primeiro),
                                                                      DescrevePeriodo(terms.ultimo)),
        .prepara = [](GradeDetalhe &form) { form.poe("Co_Movimento_Periodo", u"02"_s); }};
}
constexpr FormaPorNome formas[] = {{"frmIPILivroRegApur_AposRessarcimento", Lista<LivroAposRessarcimento>}};

// ---- Rules ----

bool antesDe1999(const QString &periodo) { return periodo < u"1999"; }

bool repetido(const Row &row)
{
    return ExisteOutraLinha(QLatin1String(tabela), row, {"In_Ano", "In_Mes", "In_Decendio"});
}
// A month is told whole or in parts.
bool misturado(const Row &row)
{
    return ExisteRegistro(QLatin1String(tabela), u"Id_Declaracao = ? AND In_Ano = ? AND In_Mes = ? "
        "AND Id_Sequencia <> ? AND (In_Decendio = '0') <> (? = '0')"_s,
        {gDeclaracao.Id_Declaracao, row.text("In_Ano"), row.text("In_Mes"), row.integer("Id_Sequencia"),
         row.text("In_Decendio")});
}

constexpr auto semValores = Todas<
    Zerado<"Va_Entradas_Mercado_Nacional">, Zerado<"Va_Entradas_Mercado_Externo">, Zerado<"Va_Estorno_Debitos">,
    Zerado<"Va_CP">, Zerado<"Va_CE">, Zerado<"Va_Demais_Creditos">, Zerado<"Va_Saidas_Mercado_Nacional">,
    Zerado<"Va_Estorno_Creditos">, Zerado<"Va_Ressarcimento_Credito">, Zerado<"Va_Outros_Debitos">>;

// In the first quarters of 2004 companies had a choice, told with the credit.
bool em2004() { return TrimestreCreditoIPI() >= 20041 && TrimestreCreditoIPI() <= 20043; }
bool pequena() { return gCredito.IPI.In_IPI_MeEPP == "1"; }
template <int apuracao> bool apurada() { return gCredito.IPI.In_IPI_Dec_Quinz.numero() == apuracao; }
constexpr auto decendio = Um<"In_Decendio", "1 2 3">, quinzena = Um<"In_Decendio", "4 5">;
bool deQuinzenas(const QString &periodo) { return periodo >= u"200404" && periodo < u"200410"; }

constexpr auto periodo = Junta(std::to_array<Regra>({
    {"0210010", SemPeriodo<semFim>, "In_Ano"},
    {"0210030|9000080", repetido, "In_Ano"},
    {"0210015|9021240", NoPeriodo<semFim, ForaDosTermos>, "In_Ano"},
    {"0210020", NoPeriodo<semFim, antesDe1999>, "In_Ano"},
    {"0210030|9021060", misturado, "In_Ano"},
    {"0210040|9021020", Todas<semMovimento, Nao<semValores>>, "Va_Entradas_Mercado_Nacional"},
    {"0210045|9021030", Todas<Nao<semMovimento>, semValores>, "Va_Entradas_Mercado_Nacional"},
}), PartesDoMes<semFim>, Quando(Importando, std::to_array<Regra>({
    {"9021210", Todas<Se<em2004>, Se<pequena>, Se<apurada<0>>, decendio>, "In_Decendio"},
    {"9021220", Todas<Se<em2004>, Nao<Se<pequena>>, Se<apurada<2>>, NoPeriodo<semFim, deQuinzenas>, decendio>,
     "In_Decendio"},
    {"9021230", Todas<Se<em2004>, Nao<Se<pequena>>, Se<apurada<1>>, quinzena>, "In_Decendio"},
})));
constexpr RegrasFicha regras[] = {{"021", periodo}};

// ---- Checks ----

bool outrosDebitos(const Row &row)
{
    return row.money("Va_Credor") > Money()
        && (row.money("Va_Outros_Debitos") > Money() || row.money("Va_Estorno_Creditos") > Money());
}
QStringList nomeDoPeriodo(const Row &row) { return {MontaTextoPeriodoIPI(row)}; }
constexpr Regra primeiro[] = {
    {"0210095", Todas<Se<&TipoCredito::emOutroDocumento>, Zerado<"Va_Credor">>, "Va_Credor", Prossegue, nomeDoPeriodo},
    {"0210100", outrosDebitos, "Va_Outros_Debitos"},
};

// The parts that a month has in the book, as "123"
QString partes(const QString &mes)
{
    QString parts;
    for (Query row(u"SELECT In_Decendio FROM IPI_LIVRO_APOS_RESSARCIMENTO WHERE Id_Declaracao = ? AND In_Ano = ? "
                   "AND In_Mes = ? ORDER BY In_Decendio"_s, {gDeclaracao.Id_Declaracao, mes.left(4), mes.mid(4)});
         row.next();)
        parts += row.text("In_Decendio");
    return parts;
}

// What a month that is over lacks, as a period code. It is told whole, by decêndios or by quinzenas; the first one from
// the part on with which the terms begin.
QString lacuna(const QString &mes, int primeira = 0)
{
    static constexpr const char *complete[] = {"0 123 45", "0 123", "0 23", "0 3", "0 45", "0 5"};
    const QString parts = partes(mes);
    if (Contem(complete[primeira], parts))
        return {};
    const bool halves = parts > u"3";
    for (int part = std::max(primeira, halves ? 4 : 1); part <= (halves ? 5 : 3) && !parts.isEmpty(); ++part)
        if (!parts.contains(QString::number(part)))
            return mes + QString::number(part);
    return mes + u'0';
}

// The message for the periods that the month of the reference date lacks, though they had ended by then
QString faltando(const TermosIPI &terms)
{
    const int last = terms.ultimo.right(1).toInt(), month = terms.ultimo.left(6).toInt();
    const int first = month == terms.primeiro.left(6).toInt() ? terms.primeiro.right(1).toInt() : last > 3 ? 4 : 1;
    const QString parts = partes(terms.ultimo.left(6));
    int missing = 0;
    for (int part = first; part <= last; ++part)
        missing += !parts.contains(QString::number(part));
    const bool rectifies = gDeclaracao.retificadora();
    if (missing == 0)
        return {};
    if (last > 3)
        return u"0210058"_s;
    if (last == 1)
        return rectifies ? u"0210057"_s : u"0210050"_s;
    if (missing == 2)
        return rectifies ? u"0210077"_s : u"0210070"_s;
    return !rectifies ? u"0210080"_s : parts.isEmpty() ? u"0210067"_s : u"0210087"_s;
}

// The issue of the first period that is missing between the terms; without a code when the book is complete
Pendencia periodoFaltando(const QString &ficha)
{
    const TermosIPI terms = TermosRessarcimentoIPI();
    const int from = terms.primeiro.left(6).toInt(), to = terms.ultimo.left(6).toInt();
    // The last term may end before its month.
    const bool partial = ClassificaPeriodo(terms.ultimo) < ClassificaPeriodo(terms.ultimo.left(6) + u'0');
    if (!LinhasDaFicha(ficha).next() && (from < to || !partial))
        return {.ficha = ficha, .codigo = u"0210048"_s};
    for (int month = from; month < to || (month == to && !partial); month = SomaMesesAnoMes(month, 1))
        if (const QString gap = lacuna(QString::number(month), month == from ? terms.primeiro.right(1).toInt() : 0);
            !gap.isEmpty())
            return {.ficha = ficha, .codigo = u"0210090"_s, .valores = {DescrevePeriodo(gap)}};
    return {.ficha = ficha, .codigo = partial ? faltando(terms) : QString()};
}

void verificaPeriodos(const QString &ficha)
{
    if (Query row = LinhasDaFicha(ficha, u"In_Ano, In_Mes, In_Decendio"_s); row.next()) {
        Pendencia place = LugarDaLinha(u"02"_s, ficha, row);
        place.local += u" - "_s + MontaTextoPeriodoIPI(row);
        GravaFalhas(primeiro, row, place);
    }
    VerificaLinhas(ficha);
    if (const Pendencia missing = periodoFaltando(ficha); !missing.codigo.isEmpty())
        GravaPendencia(missing, NovaLinha);
}

void Verifica_Ficha_Livro_Apos_Ressarcimento_IPI(const QString &ficha)
{
    if (!ExigeAposPeriodoIPI())
        return;
    // Since April 2007 the document that first told the credit has the whole book.
    if (!gCredito.emOutroDocumento() || !Posterior(DataNumeroDocumento(gCredito.Nu_KElta_Inicial), u"31032007"_s))
        verificaPeriodos(ficha);
    VerificaDetalhesLivroIPI(ficha);
}
constexpr Verificacao verificacoes[] = {{"021", Verifica_Ficha_Livro_Apos_Ressarcimento_IPI}};

// ---- Printed lines ----

QString nome(const Row &row) { return DescrevePeriodo(PeriodoDaLinha<semFim>(row)); }
constexpr LinhaImpressa linhas[] = {
    Subtitulo(nome),
    Subtitulo("DEMONSTRATIVO DE CRÉDITOS"),
    {"Por Entradas do Mercado Nacional", "Va_Entradas_Mercado_Nacional"},
    {"Por Entradas do Mercado Externo", "Va_Entradas_Mercado_Externo"},
    {"Estorno de Débitos", "Va_Estorno_Debitos"},
    {"Crédito Presumido", "Va_CP"},
    {"Créditos Extemporâneos", "Va_CE"},
    {"Demais Créditos", "Va_Demais_Creditos"},
    {"Outros Créditos", "Va_Outros_Creditos"},
    {"Saldo Credor do Período Anterior", "Va_Credor"},
};
constexpr FichaImpressa impressas[] = {
    {.fichas = "021", .linhas = linhas, .depois = DebitosLivroIPI, .ordem = "In_Ano, In_Mes, In_Decendio",
     .numerada = false},
};

} // namespace

void RecalculaSaldosLivroIPI()
{
    Transaction transaction;
    Recordset row({QLatin1String(tabela), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao},
                   u"In_Ano, In_Mes, In_Decendio"_s});
    Money carried = saldoDoTrimestre();
    for (bool more = row.first(); more; more = row.next()) {
        row.edit();
        if (row.position() > 0 || !gCredito.usadoAntes())
            row.setValue("Va_Credor", carried);
        GravaPeriodoIPI(row);
        // A debit is paid, not carried.
        carried = row.money("Va_Saldo_Credor");
    }
    transaction.commit();
}

extern const FamiliaCredito LivroAposIPI{.formas = formas, .regras = regras, .verificacoes = verificacoes,
                                         .impressas = impressas};
