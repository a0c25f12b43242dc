#include "regras_debito.h"

#include "campos_debito.h"
#include "debitos.h"
#include "entry/selic.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/identificadores.h"
#include "framework/periodos.h"
#include "framework/registros.h"
#include "periodos_debito.h"

#include <deque>

namespace {

// Debits that agree in these columns are one debit informed twice. An index has them, in the order of the verification.
const QString order = u"In_Grupo_Tributo, Nu_Imovel, Nu_CNPJ, Co_Receita, In_Ano_Apuracao, In_Trimestre_Apuracao, "
    "In_Mes_Apuracao, In_Dia_Apuracao"_s;
const QString key = order + u", In_Periodicidade, Da_Vencimento_Multa, Nu_Processo, Nu_AI_NL, Co_Reg_Exportacao, "
    "Nu_Matricula_CEI, Da_Vencimento_Imposto"_s;

// A list of groups; with "-" in front all groups but these.
bool among(const char *groups, const QString &group)
{
    const bool others = *groups == '-';
    return !*groups || Contem(groups + others, group) != others;
}
bool ofGroup(const Row &d, const char *groups) { return among(groups, d.text("In_Grupo_Tributo")); }
bool assessed(const Row &d) { return ofGroup(d, "13 14"); }
bool controlled(const Row &d) { return d.flag("In_Controle_Processo"); }
// A debit of group 13 that a process controls has no number of a notice.
bool byNotice(const Row &d) { return !ofGroup(d, "13") || !controlled(d); }
QString revenue(const Row &d) { return d.text("Co_Receita").left(4); }

// Who owes the debit
bool company() { return gDeclaracao.pessoaJuridica(); }
template <bool pessoaJuridica> bool noNumber(const Row &d)
{
    return company() == pessoaJuridica && Vazio<"Nu_CNPJ">(d);
}
template <bool pessoaJuridica> bool wrongNumber(const Row &d)
{
    return company() == pessoaJuridica && !(company() ? ValidaCNPJ : ValidaCPF)(d.text("Nu_CNPJ"));
}
bool ownRoot(const Row &d) { return d.text("Nu_CNPJ").left(8) == gDeclaracao.Nu_CPF_CNPJ.left(8); }
bool succeededIsOwn(const Row &d) { return company() && d.flag("In_Debito_Sucedida") && ownRoot(d); }
bool foreignRoot(const Row &d)
{
    // A person may owe for the property, the export or the fine of another.
    return (company() || !ofGroup(d, "01 06 13 14 18")) && !d.flag("In_Debito_Sucedida") && !ownRoot(d);
}
bool declarantsNumber(const Row &d) { return d.text("Nu_CNPJ") == gDeclaracao.Nu_CPF_CNPJ.texto(); }

// What the debit belongs to
Exigencia property(const Row &d) { return ExigeImovel(d.text("In_Grupo_Tributo"), d.text("Co_Receita")); }
bool noProperty(const Row &d) { return property(d) == Obrigatorio && Vazio<"Nu_Imovel">(d); }
bool wrongProperty(const Row &d) { return property(d) != Ausente && DV8DigitosInvalido(d.text("Nu_Imovel")); }
bool wrongUnit(const Row &d) { return DV8DigitosInvalido(d.text("Co_Unidade")); }
bool wrongExport(const Row &d) { return d.text("Co_Reg_Exportacao").size() != 12 || SemCodigo<"Co_Reg_Exportacao">(d); }
bool noCEI(const Row &d) { return ExigeMatriculaCEI(d) == Obrigatorio && Vazio<"Nu_Matricula_CEI">(d); }
bool needlessCEI(const Row &d)
{
    return ofGroup(d, "22") && ExigeMatriculaCEI(d) == Ausente && !Vazio<"Nu_Matricula_CEI">(d);
}
bool repeatedCEI(const Row &d)
{
    const QString cei = d.text("Nu_Matricula_CEI");
    return ofGroup(d, "22") && cei.size() == 12 && cei.left(10).count(cei[0]) == 10;
}
bool wrongCEI(const Row &d) { return ofGroup(d, "22") && !ValidaCEI(d.text("Nu_Matricula_CEI")); }

// The period
PartesPeriodo parts(const Row &d) { return PartesDoPeriodo(d.text("In_Periodicidade")); }
bool noQuarter(const Row &d) { return parts(d).trimestre && SemCodigo<"In_Trimestre_Apuracao">(d); }
bool noMonth(const Row &d) { return parts(d).mes && SemCodigo<"In_Mes_Apuracao">(d); }
bool noDay(const Row &d) { return parts(d).dia && SemCodigo<"In_Dia_Apuracao">(d); }
bool PeriodoApuracaoIncompleto(const Row &d)
{
    return SemCodigo<"In_Ano_Apuracao">(d) || noQuarter(d) || noMonth(d) || noDay(d);
}
QStringList yearsOfCode(const Row &d)
{
    if (!SemCodigo<"In_Ano_Apuracao">(d))
        return {};
    return {AnosDasVariantes(d.text("In_Grupo_Tributo"), d.text("Co_Receita"))};
}
bool needlessMonth(const Row &d)
{
    return d.text("In_Periodicidade") == u"A" && !(SemCodigo<"In_Mes_Apuracao">(d) && SemCodigo<"In_Dia_Apuracao">(d));
}
// Weeks end on Saturday.
bool QuintaSemanaInexistente(const Row &d)
{
    if (!ofGroup(d, "03 05") || d.text("In_Periodicidade") != u"S" || d.text("In_Dia_Apuracao") != u"05")
        return false;
    const QDate first(d.text("In_Ano_Apuracao").toInt(), d.text("In_Mes_Apuracao").toInt(), 1);
    return first.addDays(6 - first.dayOfWeek() % 7 + 28).month() != first.month();
}
QStringList nextMonth(const Row &d) { return {gMeses[std::clamp(d.text("In_Mes_Apuracao").toInt(), 0, 12) + 1]}; }
bool beginsAfterDocument(const Row &d)
{
    const QString date = gDeclaracao.dataReferencia();
    return date.size() == 8 && !ValidaVencimentoPeriodicidade(date, d);
}
bool rectifies(const Row &) { return gDeclaracao.retificadora(); }
bool yearAfterDocument(const Row &d)
{
    const QString date = gDeclaracao.dataReferencia();
    return date.size() == 8 && d.text("In_Ano_Apuracao") > date.right(4);
}
template <bool retificadora> bool periodAfter(const Row &d)
{
    // Of a stored debit of a person the year alone counts.
    return gDeclaracao.retificadora() == retificadora
        && (ofGroup(d, "01") ? yearAfterDocument(d) : beginsAfterDocument(d));
}

// Dates
template <Coluna c> bool beforePeriod(const Row &d) { return !ValidaVencimentoPeriodicidade(d.text(c.nome), d); }
constexpr auto noDueDate = Vazio<"Da_Vencimento_Imposto">, wrongDueDate = DataInvalida<"Da_Vencimento_Imposto">,
    dueBeforePeriod = beforePeriod<"Da_Vencimento_Imposto">;
bool noticeDueTooSoon(const Row &d)
{
    return ComparaDatas(d.text("Da_Vencimento_AI_NL"), d.text("Da_Ciencia_AI_NL")) != PrimeiraPosterior;
}
// The debits of one process or notice have its dates.
template <Coluna c> bool otherDate(const Row &d)
{
    if (ofGroup(d, "13") && byNotice(d))
        return false;
    const QString same = ofGroup(d, "13") ? u"Nu_Processo"_s : u"Nu_AI_NL"_s;
    const QString date = RetornaCampo(u"DEBITO"_s, QString::fromLatin1(c.nome),
        u"Id_Declaracao = ? AND In_Grupo_Tributo = ? AND Id_Debito <> ? AND %1 = ?"_s.arg(same),
        {gDeclaracao.Id_Declaracao, d.text("In_Grupo_Tributo"), d.integer("Id_Debito"), d.text(same.toLatin1())});
    return !date.isEmpty() && date != d.text(c.nome);
}
bool dueAfter1995(const Row &d)
{
    return ofGroup(d, "09") && revenue(d) == u"3885" && d.text("Da_Vencimento_Imposto").right(4) > u"1995";
}

// Notice and process
bool noNotice(const Row &d) { return byNotice(d) && Vazio<"Nu_AI_NL">(d); }
bool wrongNotice(const Row &d) { return byNotice(d) && d.text("Nu_AI_NL").size() != 19; }
bool noProcess(const Row &d) { return controlled(d) && Vazio<"Nu_Processo">(d); }
bool wrongProcess(const Row &d) { return controlled(d) && NumeroProcessoInvalido(d.text("Nu_Processo")); }
bool refusedProcess(const Row &d) { return controlled(d) && d.text("Nu_Processo").mid(5, 1) == u"9"; }

// Amounts. Of an assessed debit the part that is offset counts.
Money total(const Row &d) { return d.money(assessed(d) ? "Va_Total_Compensado" : "Va_Total_Debito"); }
// Whether an amount is zero, by its columns for an assessed debit and for others
template <Coluna compensado, Coluna devido> bool none(const Row &d)
{
    return assessed(d) ? Zerado<compensado>(d) : Zerado<devido>(d);
}
constexpr auto noTotal = none<"Va_Total_Compensado", "Va_Total_Debito">,
    noPrincipal = none<"Va_Principal_Compensado", "Va_Principal_Debito">,
    noFine = none<"Va_Multa_Compensado", "Va_Multa_Debito">,
    noInterest = none<"Va_Juros_Compensado", "Va_Juros_Debito">;
bool offsetsMorePrincipal(const Row &d) { return d.money("Va_Principal_Compensado") > d.money("Va_Principal_Debito"); }
bool offsetsMoreFine(const Row &d) { return d.money("Va_Multa_Compensado") > d.money("Va_Multa_Debito"); }
bool overdueWithoutCharges(const Row &d)
{
    const QString due = d.text(ofGroup(d, "14") ? "Da_Vencimento_AI_NL" : "Da_Vencimento_Imposto");
    return Anterior(due, gDeclaracao.dataReferencia()) && noFine(d) && noInterest(d);
}

bool exceedsLimit(const Row &d) { return !SomaDebitosDeclaracao(total(d), d.integer("Id_Debito")); }

// Fines for late returns may be equal.
bool mayRepeat(const Row &d) { return revenue(d) == u"1345" || revenue(d) == u"6808"; }
bool repeatsStored(const Row &d)
{
    if (d.integer("Id_Debito") != 0 || mayRepeat(d))
        return false;
    QVariantList values = {gDeclaracao.Id_Declaracao};
    for (const QString &column : key.split(u", "_s))
        values.append(d.text(column.toLatin1()));
    return ExisteRegistro(u"DEBITO"_s,
        u"Id_Declaracao = ? AND (%1) = (?%2)"_s.arg(key, u", ?"_s.repeated(values.size() - 2)), values);
}
bool repeated(const Row &d) { return d.flag("In_Repetido") && !mayRepeat(d) && !noPrincipal(d); }

// What the credit may be offset against
bool creditOf(const char *type) { return gDeclaracao.Co_Tipo_Credito == type && !gDeclaracao.acaoJudicial(); }
bool ofInterest(const Row &d) { return revenue(d) == u"5706" || revenue(d) == u"9453"; }
bool notOfInterest(const Row &d) { return creditOf("06") && !ofInterest(d); }
bool otherPeriodThanInterest(const Row &d)
{
    const TipoCreditoIRRF &credit = gCredito.IRRF;
    if (!creditOf("06") || !ofInterest(d))
        return false;
    const QString kind = d.text("In_Periodicidade");
    const QString quarter = kind == u"T" ? d.text("In_Trimestre_Apuracao") : TrimestreDoMes(d.text("In_Mes_Apuracao"));
    return credit.In_Ano_Apuracao != d.text("In_Ano_Apuracao")
        || (credit.In_Trimestre_Apuracao.numero() != 0 && kind != u"A" && credit.In_Trimestre_Apuracao != quarter);
}
bool interestTooLate(const Row &d)
{
    const TipoCreditoIRRF &credit = gCredito.IRRF;
    if (!creditOf("06") || !ofInterest(d) || otherPeriodThanInterest(d))
        return false;
    const QString quarter = credit.In_Trimestre_Apuracao.numero() != 0 ? credit.In_Trimestre_Apuracao.texto() : u"4"_s;
    const QString last = SegundoMesTrimestreSeguinte(quarter, credit.In_Ano_Apuracao) + u"01"_s;
    return InverteData(gDeclaracao.dataReferencia()) > last;
}
bool notOfCooperatives(const Row &d)
{
    return creditOf("05") && gDeclaracao.dataReferencia().right(4).toInt() <= gCredito.IRRF.In_Ano_Apuracao.numero()
        && revenue(d) != u"0588" && revenue(d) != u"3280";
}

// The contribution on gross revenue is offset only against credits that are no younger. Months as YYYYMM
bool youngerCredit(const Row &d, const QString &month)
{
    return ofGroup(d, "22") && !gCredito.emProcesso()
        && month.toInt() > (d.text("In_Ano_Apuracao") + d.text("In_Mes_Apuracao")).toInt();
}
bool paidLater(const Row &d)
{
    return gDeclaracao.Co_Tipo_Credito == "04"
        && youngerCredit(d, InverteData(gCredito.Pagamento.Da_Arrecadacao).left(6));
}
bool slipsPaidLater(const Row &d)
{
    return gDeclaracao.Co_Tipo_Credito == "16" && !gCredito.emOutroDocumento()
        && youngerCredit(d, d.text("Da_Primeira_GPS").left(6));
}
bool ofLaterMonth(const Row &d)
{
    const QString &type = gDeclaracao.Co_Tipo_Credito;
    const auto later = [&](const auto &credit) {
        // The thirteenth salary belongs to December.
        const QString month = credit.In_Mes_Competencia == "13" ? u"12"_s : credit.In_Mes_Competencia.texto();
        return youngerCredit(d, credit.In_Ano_Competencia.texto() + month);
    };
    return type == u"14" ? later(gCredito.Reembolso) : type == u"15" ? later(gCredito.Retencao)
        : type == u"16" && later(gCredito.Previdenciario);
}
bool ofOtherOrigins(const Row &d) { return revenue(d) == u"3391"; }
bool rectifiesBeforeContribution(const Row &d)
{
    return ofGroup(d, "22") && gDeclaracao.retificadora() && Anterior(gDeclaracao.dataRetificado(), u"05012015"_s);
}

// ---- Slips of debits that no notice assessed ----

// How many months the period has
int months(const Row &d)
{
    const QString kind = d.text("In_Periodicidade");
    return parts(d).mes ? 1 : kind == u"B" ? 2 : kind == u"T" ? 3 : kind == u"U" ? 4 : kind == u"E" ? 6 : 12;
}
// The last of them, as YYYYMM
int lastMonth(const Row &d)
{
    const int part = parts(d).mes ? d.text("In_Mes_Apuracao").toInt()
        : parts(d).trimestre ? d.text("In_Trimestre_Apuracao").toInt() : 1;
    return d.text("In_Ano_Apuracao").toInt() * 100 + part * months(d);
}
QString dueDate(const Row &d) { return d.text("Da_Vencimento_Imposto"); }
int dueMonth(const Row &d) { return InverteData(dueDate(d)).left(6).toInt(); }

// The highest fine for a late payment. A process may hold what was assessed, with a higher one.
Money highestFine(const Row &d) { return Money::fromCents(d.text("In_Ano_Apuracao") > u"1996" ? 2000 : 3000); }
bool fineTooHigh(const Row &d)
{
    return !controlled(d) && d.money("Va_Multa_Debito") > d.money("Va_Principal_Debito").percent(highestFine(d));
}
QStringList fineLimit(const Row &d) { return {highestFine(d).toString()}; }
bool fineBeforeDue(const Row &d)
{
    return !controlled(d) && !noFine(d) && !Anterior(dueDate(d), gDeclaracao.dataReferencia());
}

// Interest counts from the month after the due date. What may be paid in quotas bears it after the first of them, so
// many months after the period.
int firstMonthOfInterest(const Row &d)
{
    static constexpr struct {
        const char *grupos;
        int meses;
    } quotas[] = {{"01", 5}, {"02 08", 2}, {"06", -2}};
    int first = SomaMesesAnoMes(dueMonth(d), 1);
    for (const auto &quota : quotas)
        if (ofGroup(d, quota.grupos) && !parts(d).mes)
            first = std::min(first, SomaMesesAnoMes(lastMonth(d), quota.meses));
    return first;
}
Money highestInterest(const Row &d) { return SelicDesde(firstMonthOfInterest(d)); }
bool interestTooHigh(const Row &d)
{
    return !controlled(d) && !noInterest(d) && firstMonthOfInterest(d) >= 199501
        && d.money("Va_Juros_Debito") > d.money("Va_Principal_Debito").percent(highestInterest(d));
}
QStringList interestLimit(const Row &d) { return {highestInterest(d).toString()}; }

// The tax that the payment of the credit was for. Each establishment owes its own, and so does each rural property.
bool paidByCredit(const Row &d)
{
    const TipoCreditoPagamento &payment = gCredito.Pagamento;
    if (!creditOf("04") || payment.Co_Receita != revenue(d))
        return false;
    return ExisteRegistro(RetornaTabelaFicha(payment.Co_Tipo_Darf == "03" ? u"026C"_s : u"026A"_s),
        u"Id_Declaracao = ? AND Co_Receita = ? AND Da_Vencimento = ? AND Nu_CPF_CNPJ_Pagamento = ? "
        "AND ? IN ('', Nu_Referencia) "
        "AND CAST(substr(Da_Periodo_Apuracao, 5) || substr(Da_Periodo_Apuracao, 3, 2) AS INTEGER) BETWEEN ? AND ?"_s,
        {gDeclaracao.Id_Declaracao, revenue(d), dueDate(d), d.text("Nu_CNPJ"), d.text("Nu_Imovel"),
         lastMonth(d) - months(d) + 1, lastMonth(d)});
}
bool otherDueDate(const Row &d) { return d.flag("In_Outro_Vencimento"); }
// The last quota of what persons owe for 2019 was due in January 2021.
bool dueMuchLater(const Row &d)
{
    return dueMonth(d) > SomaMesesAnoMes(lastMonth(d), d.text("In_Periodicidade") == u"A" ? 13 : 12);
}

// These taxes fall due when their period is over, but for a company that ceased or had a special event in it. Payments
// in advance of a person's yearly tax (0246) are due in its year.
bool dueInPeriod(const Row &d)
{
    return ofGroup(d, "01 02 08 09 10") && !parts(d).dia && revenue(d) != u"0246" && dueMonth(d) <= lastMonth(d)
        && gDeclaracao.In_PJ_Liquidacao_Voluntaria != "1"
        && !ExisteRegistro(RetornaTabelaFicha(u"125"_s), u"Id_Declaracao = ? AND substr(Da_Evento, 5) = ?"_s,
                           {gDeclaracao.Id_Declaracao, d.text("In_Ano_Apuracao")});
}

constexpr Regra slips[] = {
    {"0950160", fineTooHigh, "Va_Multa_Debito", Prossegue, fineLimit},
    {"0950165", fineBeforeDue, "Va_Multa_Debito", Prossegue},
    {"0950170", interestTooHigh, "Va_Juros_Debito", Prossegue, interestLimit},
    {"0950180", paidByCredit, "Co_Receita", Prossegue},
    {"0950185", otherDueDate, "Da_Vencimento_Imposto", Prossegue},
    {"0950190", dueMuchLater, "Da_Vencimento_Imposto", Prossegue},
    {"0950195", dueInPeriod, "In_Ano_Apuracao", Prossegue},
};

struct RegraFormulario {
    const char *grupos;
    Regra regra;
};
constexpr RegraFormulario formulario[] = {
    {"13", {"0920175", noNotice, "Nu_AI_NL"}},
    {"13", {"0920182", wrongNotice, "Nu_AI_NL"}},
    {"13", {"0920170", noProcess, "TDBMNu_Processo"}},
    {"13", {"0920180", wrongProcess, "TDBMNu_Processo"}},
    {"13", {"0920185", refusedProcess, "TDBMNu_Processo"}},
    {"13", {"0920510", Vazio<"Da_Ciencia_AI_NL">, "Da_Ciencia_AI_NL"}},
    {"13", {"0920160", DataInvalida<"Da_Ciencia_AI_NL">, "Da_Ciencia_AI_NL"}},
    {"13", {"0920520", Vazio<"Da_Vencimento_AI_NL">, "Da_Vencimento_AI_NL"}},
    {"13", {"0920160", DataInvalida<"Da_Vencimento_AI_NL">, "Da_Vencimento_AI_NL"}},
    {"13", {"0920530", noticeDueTooSoon, "Da_Ciencia_AI_NL"}},
    {"14", {"0930050", noNotice, "Nu_AI_NL"}},
    {"14", {"0930055", wrongNotice, "Nu_AI_NL"}},
    {"14", {"0930080", Vazio<"Da_Ciencia_AI_NL">, "Da_Ciencia_AI_NL"}},
    {"14", {"0930180", DataInvalida<"Da_Ciencia_AI_NL">, "Da_Ciencia_AI_NL"}},
    {"14", {"0930120", Vazio<"Da_Vencimento_AI_NL">, "Da_Vencimento_AI_NL"}},
    {"14", {"0930180", DataInvalida<"Da_Vencimento_AI_NL">, "Da_Vencimento_AI_NL"}},
    {"13 14", {"0920090", noProperty, "Nu_Imovel"}},

    {"", {"0920010", noNumber<true>, "Nu_CNPJ"}},
    {"", {"0005060", noNumber<false>, "Nu_CNPJ"}},
    {"", {"0920020", wrongNumber<true>, "Nu_CNPJ"}},
    {"", {"0030120", wrongNumber<false>, "Nu_CNPJ"}},
    {"-15", {"0550050", succeededIsOwn, "Nu_CNPJ"}},
    {"-15", {"0550060", foreignRoot, "Nu_CNPJ"}},
    {"06", {"0590050", noProperty, "Nu_Imovel"}},
    {"18", {"1040050", Vazio<"Co_Unidade">, "Co_Unidade"}},
    {"18", {"1040065", Vazio<"Co_Reg_Exportacao">, "Co_Reg_Exportacao"}},
    {"", {"0550070", SemCodigo<"Co_Receita">, "Co_Receita"}},

    {"-06 18", {"0550090", SemCodigo<"In_Ano_Apuracao">, "In_Ano_Apuracao", MessageBox::Error, yearsOfCode}},
    {"06 18", {"0590110", SemCodigo<"In_Ano_Apuracao">, "In_Ano_Apuracao", MessageBox::Error, yearsOfCode}},
    {"", {"0550090", noMonth, "In_Mes_Apuracao"}},
    {"", {"0550090", noQuarter, "In_Trimestre_Apuracao"}},
    {"", {"0550090", noDay, "In_Dia_Apuracao"}},
    {"", {"0550095", needlessMonth, "In_Ano_Apuracao"}},
    {"", {"0550105", Todas<Nao<rectifies>, beginsAfterDocument>, "In_Ano_Apuracao"}},
    {"", {"0550200", Todas<rectifies, beginsAfterDocument>, "In_Ano_Apuracao"}},
    {"01", {"0540040", yearAfterDocument, "In_Ano_Apuracao"}},
    {"03 05", {"0550100", QuintaSemanaInexistente, "In_Mes_Apuracao", MessageBox::Error, nextMonth}},

    {"06", {"0590060", wrongProperty, "Nu_Imovel"}},
    {"06", {"0590130", noProcess, "TDBMNu_Processo"}},
    {"06", {"0590150", noDueDate, "Da_Vencimento_Imposto"}},
    {"06", {"0590160", wrongDueDate, "Da_Vencimento_Imposto"}},
    {"06", {"0590180", noTotal, "Va_Principal_Debito"}},
    {"06", {"0590260", noPrincipal, "Va_Principal_Debito"}},

    {"18", {"1040060", wrongUnit, "Co_Unidade"}},
    {"18", {"1040066", wrongExport, "Co_Reg_Exportacao"}},
    {"18", {"1040130", noProcess, "TDBMNu_Processo"}},
    {"18", {"1040150", noDueDate, "Da_Vencimento_Imposto"}},
    {"18", {"1040160", wrongDueDate, "Da_Vencimento_Imposto"}},
    {"18", {"1040180", noTotal, "Va_Principal_Debito"}},
    {"18", {"1040260", noPrincipal, "Va_Principal_Debito"}},

    {"13 14", {"0920610", offsetsMorePrincipal, "Va_Principal_Compensado"}},
    {"13", {"0920615", offsetsMoreFine, "Va_Multa_Compensado"}},
    {"13", {"0920145", beforePeriod<"Da_Ciencia_AI_NL">, "In_Ano_Apuracao"}},
    {"13", {"0920148", beforePeriod<"Da_Vencimento_AI_NL">, "In_Ano_Apuracao"}},
    {"13", {"0920150", noDueDate, "Da_Vencimento_Imposto"}},
    {"13", {"0920160", wrongDueDate, "Da_Vencimento_Imposto"}},
    {"13", {"0920165", dueBeforePeriod, "Da_Vencimento_Imposto"}},
    {"13", {"0920100", wrongProperty, "Nu_Imovel"}},
    {"13", {"0920285", otherDate<"Da_Ciencia_AI_NL">, "Da_Ciencia_AI_NL"}},
    {"13", {"0920288", otherDate<"Da_Vencimento_AI_NL">, "Da_Vencimento_AI_NL"}},

    {"14", {"0930100", wrongProperty, "Nu_Imovel"}},
    {"14", {"0930130", noticeDueTooSoon, "Da_Ciencia_AI_NL"}},
    {"14", {"0930145", beforePeriod<"Da_Ciencia_AI_NL">, "Da_Ciencia_AI_NL"}},
    {"14", {"0930148", beforePeriod<"Da_Vencimento_AI_NL">, "Da_Vencimento_AI_NL"}},
    {"14", {"0930235", otherDate<"Da_Ciencia_AI_NL">, "Da_Ciencia_AI_NL"}},
    {"14", {"0930238", otherDate<"Da_Vencimento_AI_NL">, "Da_Vencimento_AI_NL"}},

    {"22", {"0009090", noCEI, "Nu_Matricula_CEI"}},
    {"22", {"9999999", needlessCEI, "Nu_Matricula_CEI"}},
    {"22", {"0009095", repeatedCEI, "Nu_Matricula_CEI"}},
    {"22", {"0009080", wrongCEI, "Nu_Matricula_CEI"}},

    {"", {"0930150", noProcess, "TDBMNu_Processo"}},
    {"", {"0930160", wrongProcess, "TDBMNu_Processo"}},
    {"", {"0930165", refusedProcess, "TDBMNu_Processo"}},
    {"-13 14", {"0550130", noDueDate, "Da_Vencimento_Imposto"}},
    {"-13 14", {"0550140", wrongDueDate, "Da_Vencimento_Imposto"}},
    {"-13 14 15", {"0550145", dueBeforePeriod, "Da_Vencimento_Imposto"}},
    {"15", {"0660145", dueBeforePeriod, "Da_Vencimento_Imposto"}},
    {"09", {"0550147", dueAfter1995, "Da_Vencimento_Imposto"}},

    {"07", {"0600147", Zerado<"Va_Receita_Acumulada">, "Va_Receita_Acumulada"}},
    {"07", {"0600148", Zerado<"Va_Percentual">, "Va_Percentual"}},
    {"07", {"0600210", noPrincipal, "Va_Principal_Debito"}},
    {"13 14", {"0920550", Zerado<"Va_Principal_Debito">, "Va_Principal_Debito"}},
    {"13", {"0920560", Zerado<"Va_Multa_Debito">, "Va_Multa_Debito"}},
    {"13 14", {"0920240", noTotal, "Va_Principal_Compensado"}},
    {"13", {"0920710", noPrincipal, "Va_Principal_Compensado", MessageBox::Information}},
    {"14", {"0930290", noPrincipal, "Va_Principal_Compensado"}},
    {"-13 14", {"0550210", noPrincipal, "Va_Principal_Debito"}},
    {"-13 14", {"0540090", noTotal, "Va_Principal_Debito"}},

    {"15", {"0660177", declarantsNumber, "Nu_CNPJ"}},
    {"22", {"0550220", rectifiesBeforeContribution, "Co_Receita"}},
    {"22", {"0550230", paidLater, "In_Mes_Apuracao"}},
    {"22", {"0550240", ofLaterMonth, "In_Mes_Apuracao"}},
    {"13", {"0920280", repeatsStored, "Co_Receita"}},
    {"14", {"0930230", repeatsStored, "Co_Receita"}},
    {"-13 14", {"0540110", repeatsStored, "Co_Receita"}},
    {"13 14", {"0005500", exceedsLimit, "Va_Principal_Compensado"}},
    {"-13 14", {"0005500", exceedsLimit, "Va_Principal_Debito"}},
};

// The kinds of debits that the verification tells apart, by the ficha whose digits begin their messages
struct Tipo {
    const char *ficha, *grupos;
};
constexpr Tipo tipos[] = {
    {"055", "02 03 04 05 08 09 10 11 12 16 17 21 22 23"},
    {"054", "01"}, {"059", "06"}, {"060", "07"}, {"092", "13"}, {"093", "14"}, {"066", "15"}, {"104", "18"},
};

// Of an assessment the part that is offset
constexpr const char *principal = "Va_Principal_Compensado Va_Principal_Debito";

// A rule counts for the kinds of which it has a code. Some conditions stand more than once, for kinds that try them in
// another order.
constexpr Regra verificacao[] = {
    {"055:CPF ausente|054:CPF ausente", noNumber<false>, "Nu_CNPJ"},
    {"055:CPF inválido|054:CPF inválido", wrongNumber<false>, "Nu_CNPJ"},
    {"0550010|0590010|0600010|0920010|0930010|0660010|1040010", noNumber<true>, "Nu_CNPJ"},
    {"0550020|0590020|0600020|0920020|0930020|0660020|1040020", wrongNumber<true>, "Nu_CNPJ"},
    {"0550050|0590030|0600050|0920030|0930030|1040030", succeededIsOwn, "Nu_CNPJ"},
    {"0550060|0590040|0600060|0920040|0930040|1040040", foreignRoot, "Nu_CNPJ"},
    {"0590050|0920090|0930090", noProperty, "Nu_Imovel"},
    {"0590060|0920100|0930100", wrongProperty, "Nu_Imovel"},
    {"1040050", Vazio<"Co_Unidade">, "Co_Unidade"},
    {"1040060", wrongUnit, "Co_Unidade"},
    {"1040065", Vazio<"Co_Reg_Exportacao">, "Co_Reg_Exportacao"},
    {"0550070|0540010|0590070|0600070|0920050|0930060|0660070|1040070", SemCodigo<"Co_Receita">, "Co_Receita"},
    {"0550090|0540030|0590110|0600090|0920110|0930110|0660090|1040110", PeriodoApuracaoIncompleto, "In_Ano_Apuracao",
     MessageBox::Error, yearsOfCode},
    {"055:0009090", noCEI, "Nu_Matricula_CEI"},
    {"055:9999999", needlessCEI, "Nu_Matricula_CEI"},
    {"055:0009095", repeatedCEI, "Nu_Matricula_CEI"},
    {"055:0009080", wrongCEI, "Nu_Matricula_CEI"},
    {"0550100", QuintaSemanaInexistente, "In_Mes_Apuracao", MessageBox::Error, nextMonth},
    {"0590130|1040130", noProcess, "TDBMNu_Processo"},
    {"0550130|0540070|0590150|0600130|0920150|0660130|1040150", noDueDate, "Da_Vencimento_Imposto"},
    {"0550140|0540080|0600140|0920160|0660140", wrongDueDate, "Da_Vencimento_Imposto"},
    {"0590160|1040160", wrongDueDate, "Da_Vencimento_Imposto", Prossegue},
    {"0920530", noticeDueTooSoon, "Da_Ciencia_AI_NL"},
    {"0550145|0540085|0590170|0600145|0920165|0660145", dueBeforePeriod, "Da_Vencimento_Imposto"},
    {"0550147", dueAfter1995, "Da_Vencimento_Imposto"},
    {"0600147", Zerado<"Va_Receita_Acumulada">, "Va_Receita_Acumulada"},
    {"0600148", Zerado<"Va_Percentual">, "Va_Percentual"},
    {"0920170|0930150", noProcess, "TDBMNu_Processo"},
    {"0920180|0930160", wrongProcess, "TDBMNu_Processo"},
    {"0920185|0930165", refusedProcess, "TDBMNu_Processo"},
    {"0550150|0540090|0590180|0600150|0920240|0930200|0660150|1040180", noTotal, principal},
    {"0550210|0540140|0590260|0600210|0930290|0660210|1040260", noPrincipal, principal},
    {"092:0920610|093:0920610", offsetsMorePrincipal, "Va_Principal_Compensado"},
    {"0920615", offsetsMoreFine, "Va_Multa_Compensado"},
    {"1040170", dueBeforePeriod, "Da_Vencimento_Imposto"},
    {"0550110|0540050|0600110|0660110", noProcess, "TDBMNu_Processo"},
    {"0550120|0540060|0590140|0600120|0660120|1040140", wrongProcess, "TDBMNu_Processo"},
    {"0550125|0540105|0590145|0600125|0660125|1040145", refusedProcess, "TDBMNu_Processo"},
    {"0550170|0540110|0590210|0600170|0920280|0930230|0660170|1040210", repeated, "Co_Receita"},
    {"0660177", declarantsNumber, "Nu_CNPJ", Prossegue},
    {"0550230", paidLater, "In_Mes_Apuracao", Prossegue},
    {"0550240", ofLaterMonth, "In_Mes_Apuracao", Prossegue},
    {"0550250", slipsPaidLater, "In_Mes_Apuracao", Prossegue},
    {"0930280", ofOtherOrigins, "Co_Receita", Prossegue},
    {"0550105|0540040|0590120|0600105|0920140|0930140|0660105|1040120", periodAfter<false>, "In_Ano_Apuracao"},
    {"0550200|0540130|0590250|0600200|0920320|0930270|0660200|1040250", periodAfter<true>, "In_Ano_Apuracao"},
    {"0550175|0540120|0590220|0600175|0920290|0930240|0660175|1040220", overdueWithoutCharges,
     "Va_Juros_Compensado Da_Vencimento_Imposto", Prossegue},
    {"0550190|0590240|0600190|0920310|0930260|0660190|1040240", notOfInterest, "Co_Receita", Prossegue},
    {"0550196", otherPeriodThanInterest, "In_Ano_Apuracao", Prossegue},
    {"0550195", interestTooLate, "Co_Receita", Prossegue},
    {"0550180|0590230|0600180|0920300|0930250|0660180|1040230", notOfCooperatives, "Co_Receita", Prossegue},
    {"0550220", rectifiesBeforeContribution, "Co_Receita", Prossegue},
};

std::vector<Regra> formRules(const QString &grupo)
{
    std::vector<Regra> rules;
    for (const RegraFormulario &r : formulario)
        if (among(r.grupos, grupo))
            rules.push_back(r.regra);
    return rules;
}

std::vector<Regra> verificationRules(const QString &grupo)
{
    static std::deque<QByteArray> codes;        // keeps the texts to which the rules point
    std::vector<Regra> rules;
    for (const Tipo &kind : tipos)
        for (Regra rule : verificacao)
            for (const QByteArray &code : QByteArray(rule.codigo).split('|'))
                if (among(kind.grupos, grupo) && code.startsWith(kind.ficha)) {
                    rule.codigo = codes.emplace_back(code.mid(code.indexOf(':') + 1)).constData();
                    rules.push_back(rule);
                }
    if (!among("13 14", grupo))
        rules.insert(rules.end(), std::begin(slips), std::end(slips));
    return rules;
}

// The list of a group, made once.
using Listas = QHash<QString, std::vector<Regra>>;
Regras listed(Listas &lists, const QString &grupo, std::vector<Regra> (*make)(const QString &))
{
    auto list = lists.find(grupo);
    if (list == lists.end())
        list = lists.insert(grupo, make(grupo));
    return *list;
}

} // namespace

Regras RegrasDebito(const QString &grupo)
{
    static Listas lists;
    return listed(lists, grupo, formRules);
}

Regras RegrasVerificacaoDebito(const QString &grupo)
{
    static Listas lists;
    return listed(lists, grupo, verificationRules);
}

Query DebitosParaVerificar()
{
    // Whether another debit agrees in these columns. The index finds it, also by its due date, which stands last in it.
    const auto another = [](const QString &columns, const QString &condition) {
        const QString its = u"o."_s + QString(columns).replace(u", "_s, u", o."_s);
        return u"EXISTS (SELECT 1 FROM DEBITO o WHERE o.Id_Declaracao = d.Id_Declaracao AND (%1) = (%2) AND %3)"_s
            .arg(its, QString(its).replace(u"o."_s, u"d."_s), condition);
    };
    return Query(u"SELECT *, %1 AS In_Repetido, In_Periodicidade = 'M' AND %2 AS In_Outro_Vencimento, "
        "EXISTS (SELECT 1 FROM TRIBUTO t WHERE t.Co_Receita = d.Co_Receita AND t.In_Grupo_Tributo = d.In_Grupo_Tributo "
        "AND t.In_Periodicidade = d.In_Periodicidade) AS In_Receita_Valida, "
        "(SELECT min(Da_Arrecadacao_Inv) FROM CONTRIB_PREV_GPS WHERE Id_Declaracao = ? AND Da_Arrecadacao_Inv <> '') "
        "AS Da_Primeira_GPS FROM DEBITO d WHERE Id_Declaracao = ? "
        "ORDER BY %3"_s.arg(another(key, u"o.Id_Debito <> d.Id_Debito"_s),
                            another(QString(key).remove(u", Da_Vencimento_Imposto"_s),
                                    u"o.Da_Vencimento_Imposto < d.Da_Vencimento_Imposto"_s), order),
        {gDeclaracao.Id_Declaracao, gDeclaracao.Id_Declaracao});
}
