/*
 * Works out which periods a debit may have and how its period is written. The periodicity of a
 * revenue code decides whether a quarter, a month or a day is asked for, and AnosDaReceita() gives
 * the range of years, on which both the choice of years and the explanation of a code's variants
 * rest. The option functions turn these rules into filters on lookup tables. The upper limit of
 * the years can depend on the open document, so gDeclaracao must be loaded first.
 */
#include "periodos_debito.h"

#include "framework/datas.h"
#include "framework/registros.h"
#include "framework/texto.h"

namespace {

// The first row that fits decides, of an empty list any group. Without a last year it is that of the document's
// transmission.
struct Anos { const char *grupos; int primeiro, ultimo = 0; };
// The row with the empty list must stay last: it catches the groups not named above, so the search
// in AnosDaReceita() always finds a row and needs no check.
constexpr Anos anos[] = {
    {"01 02 03 05 08 13 14 16 17 21 23", 1990},
    {"04", 1993},
    {"06 09 18", 1991},
    {"07", 1997, 2007},
    {"10", 1992},
    {"11", 1997},
    {"12", 2001},
    {"15", 2004},
    {"22", 2011},
    {"", 0, 9999},
};

// What stands in a label for each part of a period; the name of a month or of a part of the year is cut.
struct Rotulo { const char *periodicidades, *parte; int letras; };
// With 0 letters the label has a numbered part and the full name of the month; otherwise the name
// is cut to that many letters.
constexpr Rotulo rotulos[] = {
    {"D F", "º Dia", 0}, {"S", "ª Sem.", 0}, {"X", "º Dec.", 0}, {"Q", "ª Quin.", 0},
    {"M", "", 3}, {"T U", "", 7}, {"B E", "", 6},
};

} // namespace

QString RetornaPeriodicidade(const QString &grupo, const QString &receita)
{
    return RetornaCampo(u"TRIBUTO"_s, u"In_Periodicidade"_s, u"In_Grupo_Tributo = ? AND Co_Receita = ?"_s,
                        {grupo, receita});
}

PartesPeriodo PartesDoPeriodo(const QString &periodicidade)
{
    // Yearly or unknown periodicity needs no more than the year. T, B, U and E share the one field
    // trimestre; what remains has a month, and D, F, S, Q and X also a day.
    if (periodicidade.isEmpty() || periodicidade == u"A")
        return {};
    if (Contem("T B U E", periodicidade))
        return {.trimestre = true};
    return {.mes = true, .dia = Contem("D F S Q X", periodicidade)};
}

FaixaAnos AnosDaReceita(const QString &grupo, const QString &receita)
{
    const auto row = std::find_if(std::begin(anos), std::end(anos),
                                  [&](const Anos &a) { return !*a.grupos || Contem(a.grupos, grupo); });
    // A document without a date of transmission has no upper limit.
    const int transmission = gDeclaracao.Da_Transmissao_Declaracao.mid(4).toInt();
    // A last year fixed in the table goes before the year of transmission, so group 07 ends in
    // 2007 whatever the document's date.
    const int last = row->ultimo ? row->ultimo : transmission ? transmission : 9999;
    // Many codes came and went with a law.
    Query valid(u"SELECT min(substr(VIPPA, 7)) AS inicio, max(iif(VFPPA = '', '9999', substr(VFPPA, 7))) AS fim "
                "FROM VALIDA_DEBITO_VIGENCIA_CR_PPA WHERE co_receita = ?"_s, {receita});
    // An aggregate without GROUP BY yields one row even if no code matches, so the result of
    // next() can be ignored.
    valid.next();
    const int begin = int(valid.integer("inicio")), end = int(valid.integer("fim"));
    // The code's first year replaces that of the group, but its last year can only lower the
    // limit. With a group range of 1990 to 2010, a code valid from 1995 to 2003 gives 1995 to
    // 2003, one without an end 1995 to 2010.
    return {begin ? begin : row->primeiro, end ? std::min(last, end) : last};
}

QString AnosDasVariantes(const QString &grupo, const QString &receita)
{
    // The empty code stands for the group as a whole. If the code has the same range, there is
    // nothing to explain.
    const FaixaAnos all = AnosDaReceita(grupo, {}), own = AnosDaReceita(grupo, receita);
    if (own == all)
        return {};
    QStringList years;
    // Variants share the first four digits. The comparison in ORDER BY is 0 for the chosen code,
    // which therefore comes first.
    for (Query variant(u"SELECT Co_Receita FROM TRIBUTO WHERE In_Grupo_Tributo = ?1 "
                       "AND substr(Co_Receita, 1, 4) = substr(?2, 1, 4) ORDER BY Co_Receita <> ?2, Co_Receita"_s,
                       {grupo, receita}); variant.next();) {
        const QString code = variant.text("Co_Receita");
        const FaixaAnos range = AnosDaReceita(grupo, code);
        // A variant with the same years as the chosen code would tell the user nothing new and is
        // skipped.
        if (code == receita || range != own)
            years.append(FormataMascara(code, u"@@@@-@@"_s) + (range.ultimo == all.ultimo
                ? u" vale desde %1"_s.arg(range.primeiro)
                : u" vale de %1 a %2"_s.arg(range.primeiro).arg(range.ultimo)));
    }
    return u" O código %1."_s.arg(years.join(u", o "_s));
}

QList<Opcao> OpcoesAno(const QString &grupo, const QString &receita)
{
    const FaixaAnos range = AnosDaReceita(grupo, receita);
    return OpcoesCombo(u"CB_ANO"_s, u"CAST(Co_Ano AS INTEGER) BETWEEN ? AND ?"_s, {range.primeiro, range.ultimo});
}

QList<Opcao> OpcoesTrimestre(const QString &periodicidade)
{
    return OpcoesCombo(u"CB_PERIODO"_s, u"In_Periodicidade = ?"_s, {periodicidade});
}

QList<Opcao> OpcoesMes(const QString &grupo, const QString &periodicidade, const QString &ano)
{
    // The Simples Federal ended in June 2007.
    const bool half = grupo == u"07" && periodicidade == u"M" && ano == u"2007";
    // Comparing as text works because months have two digits.
    return OpcoesCombo(u"CB_PAMES"_s, half ? u"In_Mes < '07'"_s : QString());
}

QList<Opcao> OpcoesDia(const QString &periodicidade, const QString &ano, const QString &mes)
{
    // F uses the day rows of D. The limit keeps 30 February out of the list.
    return OpcoesCombo(u"CB_PADIA"_s, u"In_PAdia = ? AND Co_PADia <= ?"_s,
                       {periodicidade == u"F" ? u"D"_s : periodicidade, DiasDoMes(ano, mes)});
}

QString MontaDescricaoPeriodo(const Row &debito)
{
    const QString periodicity = debito.text("In_Periodicidade"), year = debito.text("In_Ano_Apuracao");
    if (periodicity == u"A")
        return year;
    const auto row = std::find_if(std::begin(rotulos), std::end(rotulos),
                                  [&](const Rotulo &r) { return Contem(r.periodicidades, periodicity); });
    // An empty periodicity gets no text, whatever the search made of it.
    if (row == std::end(rotulos) || periodicity.isEmpty())
        return {};
    const QString name = PartesDoPeriodo(periodicity).trimestre
        ? RetornaCampo(u"CB_PERIODO"_s, u"No_Periodo"_s, u"In_Periodicidade = ? AND In_Periodo = ?"_s,
                       {periodicity, debito.text("In_Trimestre_Apuracao")})
        : RetornaCampo(u"CB_PAMES"_s, u"No_NoMes"_s, u"In_Mes = ?"_s, {debito.text("In_Mes_Apuracao")});
    // Cut to three letters, Janeiro gives "Jan. / 2010".
    if (row->letras)
        return u"%1. / %2"_s.arg(name.left(row->letras), year);
    const int part = debito.text("In_Dia_Apuracao").toInt();
    // Part 2 of periodicity S gives "2ª Sem. / Janeiro / 2010". The last three values are filled
    // in together, so a percent sign in a name cannot be taken for a placeholder.
    return u"%1%2 / %3 / %4"_s.arg(part).arg(QString::fromUtf8(row->parte), name, year);
}
