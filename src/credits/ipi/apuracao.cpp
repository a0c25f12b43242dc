/*
 * Works out the amounts of the IPI books by period and the quarter to which a credit belongs.
 * RecalculaQuadroDemonstrativoIPI walks the entry periods in time order, fills each from the lines
 * of the book, hands its credits to the exit period of the same date and takes the balance on to
 * the next. Which operation codes count depends on the quarter, written as one number such as
 * 20043, which also picks the code table. Declaration and credit are read from gDeclaracao and
 * gCredito, so both must be set before a call.
 */
#include "ipi.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/periodos.h"
#include "framework/registros.h"
#include "framework/texto.h"

namespace {

// Leaves the last digit free for the quarter: "2004" gives 20040. Text that is not a number gives
// 0.
int year(const QString &number) { return number.toInt() * 10; }

// Operations whose credit may be asked back
constexpr char tresDigitos[] = "111 113 121 131 171 175 177 193 195 196 211 213 221 231 271 275 277 293 295 296 311 ";
// Each list ends in a space because the lists are joined end to end and a code is looked up with a
// space on both sides. Without it the last code of one list would run into the first of the next,
// and neither would be found.
constexpr char quatroDigitos[] =
    "1101 1111 1116 1120 1122 1124 1125 1151 1201 1208 1401 1408 1410 1414 1901 1902 1903 1904 1910 1911 1917 1924 "
    "1925 2101 2111 2116 2120 2122 2124 2125 2151 2201 2208 2401 2408 2410 2414 2901 2902 2903 2904 2910 2911 2917 "
    "2924 2925 3101 ";
constexpr char combustiveis[] = "1651 1653 1658 1660 1661 1662 2651 2653 2658 2660 2661 2662 3651 3653 ";
constexpr char desde2007[] =
    "111 113 121 171 175 193 211 213 221 271 275 293 311 1101 1111 1116 1120 1122 1124 1125 1151 1401 1408 1901 1902 "
    "1903 1910 1911 1917 1924 1925 2101 2111 2116 2120 2122 2124 2125 2151 2401 2408 2901 2902 2903 2910 2911 2917 "
    "2924 2925 3101 1651 1658 2651 2658 3651 ";

// From 20071 one list holds for books and invoices alike, so that test comes first. Before it,
// invoices get the three older lists together, while the book gets the codes of its time: three
// digits up to 20024, four digits in 2003, and the fuels as well from 20041 to 20064.
QString operations(int quarter, bool invoices)
{
    if (quarter >= 20071)
        return QLatin1String(desde2007);
    const QString four = QLatin1String(quatroDigitos), fuels = QLatin1String(combustiveis);
    if (invoices)
        return QLatin1String(tresDigitos) + four + fuels;
    return quarter <= 20024 ? QString(QLatin1String(tresDigitos)) : quarter <= 20034 ? four : four + fuels;
}

// ---- The summaries of the books ----

struct Operacoes {
    const char *coluna, *valor;
    const char *de3, *ate3, *de4, *ate4;            // codes of three and of four digits
};
// Both bounds belong to the range, as BETWEEN includes them. The bounds of three and of four
// digits are never mixed within one sum.
constexpr Operacoes mercados[] = {
    {"Va_Entradas_Mercado_Nacional", "Va_IPI_Creditado", "111", "299", "1101", "2949"},
    {"Va_Entradas_Mercado_Externo", "Va_IPI_Creditado", "311", "399", "3101", "3949"},
    {"Va_Saidas_Mercado_Nacional", "Va_IPI_Debitado", "511", "699", "5101", "6949"},
};

// The sorting by year, month and ten-day period matters: the balance is carried from one row to
// the next in this order.
Recordset summary(const char *table)
{
    return Recordset({QLatin1String(table), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao},
                      u"In_Ano, In_Mes, In_Decendio"_s});
}

// The columns of the row tell which book it sums: a row with Va_Saidas_Mercado_Nacional reads the
// exits, another the entries. The recordset must already be in edit, as the sums are set on it but
// not saved here.
void sumOperations(Recordset &period)
{
    const bool three = CFOPDeTresDigitos(), exits = period.has("Va_Saidas_Mercado_Nacional");
    const QString book = exits ? u"IPI_LIVRO_SAIDAS"_s : u"IPI_LIVRO_ENTRADAS"_s,
        ofPeriod = u"Id_Declaracao = ? AND In_Ano = ? AND In_Mes = ? AND In_Decendio = ?"_s;
    const QVariantList values = {gDeclaracao.Id_Declaracao, period.text("In_Ano"), period.text("In_Mes"),
                                 period.text("In_Decendio")};
    // A period counts as one with movement until the user says otherwise, or lines are imported.
    if (period.text("Co_Movimento_Periodo") != u"01" || ExisteRegistro(book, ofPeriod, values))
        period.setValue("Co_Movimento_Periodo", u"02"_s);
    // A market whose column the row lacks is passed over, so one table serves both books. The two
    // code bounds go after the four period values, in the order of the question marks.
    for (const Operacoes &o : mercados)
        if (period.has(o.coluna))
            period.setValue(o.coluna, SomaCampoTabela(book, QLatin1String(o.valor),
                ofPeriod + u" AND Co_CFOP BETWEEN ? AND ?"_s,
                values + QVariantList{QLatin1String(three ? o.de3 : o.de4), QLatin1String(three ? o.ate3 : o.ate4)}));
}

} // namespace

QString IdentificacaoCreditoIPI()
{
    const TipoCreditoIPI &ipi = gCredito.IPI;
    return u"%1   %2º Trimestre/%3"_s.arg(RetornaCnpjDeclarante(true), ipi.In_Trimestre_Apuracao, ipi.In_Ano_Apuracao);
}

QString MontaTextoPeriodoIPI(const Row &linha) { return MontaTextoPeriodoIPI(linha, {}); }

// The suffix fim picks another set of period columns in the same row, such as In_Ano followed by
// the suffix. The last digit of the book period tells its kind: 0 is a whole month, 1 to 3 a
// ten-day period, and higher digits a fortnight, so that 5 prints as "2ª Quinzena". The clamp
// keeps the month index between 0 and 13.
QString MontaTextoPeriodoIPI(const Row &linha, const QByteArray &fim)
{
    const QString year = linha.text("In_Ano" + fim), month = linha.text("In_Mes" + fim);
    const int part = PeriodoLivroIPI(year, month, linha.text("In_Decendio" + fim)).right(1).toInt();
    const QString name = gMeses[std::clamp(month.toInt(), 0, 13)].trimmed() + u" / "_s + year;
    return part == 0 ? name : part > 3 ? u"%1ª Quinzena de %2"_s.arg(part - 3).arg(name)
        : u"%1º Decêndio de %2"_s.arg(part).arg(name);
}

// Year 2004 and quarter 3 give 20043. Such numbers grow with time, so quarters can be compared
// with < and >= across years.
int TrimestreCreditoIPI()
{
    return year(gCredito.IPI.In_Ano_Apuracao) + gCredito.IPI.In_Trimestre_Apuracao.numero();
}

// The date is written day, month, year without separators: "01042007" yields 2007 from its fifth
// character on, hence 20070, to which the quarter is added.
int TrimestreDaData(const QString &data) { return year(data.mid(4)) + TrimestreDoPeriodo(data).toInt(); }

// Each row gives the last quarter for which its table holds, and the first match wins, so the rows
// must stay in rising order. 20081 passes 20074 and stops at 20092, which gives CB_CFOP_2008.
// Quarters after 20102 use CB_CFOP.
QString TabelaCFOP(int anoTrimestre)
{
    static constexpr struct { int ate; const char *tabela; } tabelas[] = {
        {20024, "CB_CFOP_3"}, {20034, "CB_CFOP_4"}, {20044, "CB_CFOP_2004"}, {20054, "CB_CFOP_2005"},
        {20074, "CB_CFOP_2006"}, {20092, "CB_CFOP_2008"}, {20102, "CB_CFOP_2009"}};
    for (const auto &t : tabelas)
        if (anoTrimestre <= t.ate)
            return QLatin1String(t.tabela);
    return u"CB_CFOP"_s;
}

// A sum equal to MaxMoney is still within the limit.
bool SomaAcimaDoLimite(const QString &ficha, const char *coluna)
{
    return SomaCampoTabela(RetornaTabelaFicha(ficha), QLatin1String(coluna), u"Id_Declaracao = ?"_s,
                           {gDeclaracao.Id_Declaracao}) > MaxMoney;
}

// Expects a row already in edit with its sums and carried balance set, since the calculated
// columns are derived from them. The callback writes the results into the same row, so the caller
// can read them afterwards.
void GravaPeriodoIPI(Recordset &periodo)
{
    CalculaValores(periodo.source().table, periodo,
                   [&](const QByteArray &column, Money amount) { periodo.setValue(column, amount); });
    periodo.update();
}

// The balance runs through both boards: the credits of a period go to its exits, and what remains
// there opens the next entry period. Changing one early period therefore changes those after it,
// which is why the whole chain is computed again.
void RecalculaQuadroDemonstrativoIPI()
{
    Transaction transaction;
    Recordset credits = summary("IPI_QUADRO_DEMONSTRATIVO_ENTRADAS");
    Recordset debits = summary("IPI_QUADRO_DEMONSTRATIVO_SAIDAS");
    Money carried;
    for (bool more = credits.first(); more; more = credits.next()) {
        credits.edit();
        sumOperations(credits);
        // The balance before the first period is typed.
        if (credits.position() > 0)
            credits.setValue("Va_Credor", carried);
        // The row has to be calculated before its Va_Total_Creditos is copied to the exits below.
        GravaPeriodoIPI(credits);
        // Cleared before the search, so that a period without a row of exits hands on zero instead
        // of the balance of an older period.
        carried = {};
        const int same = debits.find(u"In_Ano = ? AND In_Mes = ? AND In_Decendio = ?"_s,
            {credits.text("In_Ano"), credits.text("In_Mes"), credits.text("In_Decendio")});
        if (!debits.move(same))
            continue;
        debits.edit();
        sumOperations(debits);
        debits.setValue("Va_Total_Creditos", credits.money("Va_Total_Creditos"));
        GravaPeriodoIPI(debits);
        // A debit is paid, not carried.
        carried = debits.money("Va_Saldo_Credor");
    }
    transaction.commit();
}

// Adds the credits of the entry book to those of invoices booked late. The latter are matched by
// the period in which they were booked, through the columns that end in _Escrituracao.
Money SomaCreditosEntradasIPI(const Row &periodo)
{
    const int quarter = TrimestreCreditoIPI();
    // The list gets a space in front and the code one on each side, so only whole codes match: 111
    // is not found inside 1111. The list is bound last because its question mark stands last in
    // the condition.
    const auto sum = [&](const char *table, const char *amount, const char *end, bool invoices) {
        return SomaCampoTabela(QLatin1String(table), QLatin1String(amount),
            u"Id_Declaracao = ? AND In_Ano%1 = ? AND In_Mes%1 = ? AND In_Decendio%1 = ? "
            "AND instr(?, ' ' || Co_CFOP || ' ')"_s.arg(QLatin1String(end)),
            {gDeclaracao.Id_Declaracao, periodo.text("In_Ano"), periodo.text("In_Mes"), periodo.text("In_Decendio"),
             u' ' + operations(quarter, invoices)});
    };
    return sum("IPI_LIVRO_ENTRADAS", "Va_IPI_Creditado", "", false)
        + sum("IPI_NF_EXTEMPORANEOS", "Va_RAIPI", "_Escrituracao", true);
}

// Gives the amounts asked back, added up under the period to which they belong. With doPeriodo
// false the first table is left out.
QMap<QString, Money> RessarcimentosIPI(bool doPeriodo)
{
    static constexpr struct { const char *tabela, *colunas; } lists[] = {
        {"IPI_RESSARCIMENTO_CREDITOS",
         "In_Ano_Ressarcimento, In_Mes_Ressarcimento, In_Trimestre_Ressarcimento, Va_Ressarcimento"},
        {"IPI_RESSARCIMENTO_APOS_PERIODO",
         "In_Ano_Apos_Ressarcimento, In_Mes_Apos_Ressarcimento, In_Trimestre_Apos_Ressarcimento, "
         "Va_Apos_Ressarcimento"},
        {"IPI_RESSARCIMENTO_TRANSMITIDOS_PA_CORRENTE",
         "In_Ano_Periodo_Ressarcimento, In_Mes_Periodo_Ressarcimento, In_Trimestre_Periodo_Ressarcimento, "
         "Va_Ressarcimento"}};
    // Entries of the same period add to one sum, whichever table they come from. The queries read
    // by position, so each column list must keep the order year, month, quarter, amount.
    QMap<QString, Money> sums;
    for (const auto &list : std::span(lists).subspan(doPeriodo ? 0 : 1))
        for (Query row(u"SELECT %1 FROM %2 WHERE Id_Declaracao = ?"_s
                           .arg(QLatin1String(list.colunas), QLatin1String(list.tabela)),
                       {gDeclaracao.Id_Declaracao}); row.next();) {
            // Until 1998 the credit was asked back by months.
            const QString ano = row.value(0).toString();
            // A later credit is filed under the last month of its quarter: quarter 2 of 2003
            // counts under June 2003.
            const QString month = ano.toInt() <= 1998 ? row.value(1).toString()
                                                      : UltimoMesTrimestre(row.value(2).toString());
            sums[ClassificaPeriodo(ano + month + u'0')] += Money::fromDouble(row.value(3).toDouble());
        }
    return sums;
}
