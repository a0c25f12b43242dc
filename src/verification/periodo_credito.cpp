/*
 * Compares the reference date of the document with the period, payment or judgement from which its
 * credit comes. Small conditions read gDeclaracao and gCredito, are gathered into chains of rules
 * by credit type, and the table creditos tells which chains apply to a lawsuit or not and to a
 * rectifying or an original document. Verifica_Periodo_Credito walks that table and stores the
 * failures at the place it is given. For a rectifying document the caller has already accepted the
 * rectified number. Dates are texts of the form DDMMYYYY, so day, month and year are cut out and
 * joined by position.
 */
#include "identificacao.h"

#include "entry/condicoes.h"
#include "framework/consultas.h"
#include "framework/identificadores.h"

namespace {

constexpr int Error = MessageBox::Error;
QString date() { return gDeclaracao.dataReferencia(); }
// The year is the last four characters: 01042007 gives 2007.
int year() { return date().right(4).toInt(); }
bool declaration() { return gDeclaracao.declaracaoCompensacao(); }
bool refund() { return gDeclaracao.pedidoRestituicao(); }
int firstKind() { return EspecieNumeroDocumento(gCredito.Nu_KElta_Inicial); }
// The number of days depends on the year too: February 2008 gives 29022008.
QString lastDay(const QString &month, const QString &year) { return DiasDoMes(year, month) + month + year; }
QString endOfQuarter(const QString &quarter, const QString &year) { return lastDay(UltimoMesTrimestre(quarter), year); }

// Credits from a lawsuit
bool beforeJudgement() { return Anterior(date(), gCredito.AcaoJudicial.Da_Transito_Julgado); }
bool processOfLaterYear()
{
    const QString &process = gCredito.AcaoJudicial.Nu_Processo_Habilitacao;
    // The year is read from index 11 of a process number of 17 characters; other lengths are not
    // judged. A number with 2010 there fails when the reference date lies in 2009.
    return process.size() == 17 && process.mid(11, 4).toInt() > year();
}
constexpr Regra transito[] = {{"0001085", Se<beforeJudgement>, retificado}};
constexpr Regra habilitacao[] = {{"0010311", Se<processOfLaterYear>, retificado}};

// What was not informed before has newer credit types for PIS/PASEP and Cofins.
template <Coluna tipo> QStringList creditName(const Row &)
{
    // The template argument is a credit type here, not a column; the message names the type that
    // should be chosen.
    return {RetornaDescricaoTipoCredito(QString::fromLatin1(tipo.nome))};
}
// A credit that was used before may keep its old type. For the rest, Sempre refuses it without a
// further condition.
constexpr Regra jaUsado = Encerra(UsoAnterior);
constexpr Regra pis[] = {jaUsado, {"0010321", Sempre, SemCampo, Error, creditName<"18">}};
constexpr Regra cofins[] = {jaUsado, {"0010322", Sempre, SemCampo, Error, creditName<"19">}};
constexpr Regra pisEmbalagens[] = {jaUsado, {"0010323", Sempre, SemCampo, Error, creditName<"22">}};
constexpr Regra cofinsEmbalagens[] = {jaUsado, {"0010324", Sempre, SemCampo, Error, creditName<"23">}};

// IPI. Since a day in 2007 the credit is first requested and then used.
const QString requestFirst = u"01042007"_s;
// The day itself counts: 01/04/2007 is already under the new order, 31/03/2007 is not.
bool sinceRequestFirst() { return !Anterior(date(), requestFirst); }
// A head office that does not pay the tax is not concerned.
bool noTaxpayer() { return gCredito.IPI.In_EhMatriz == "1" && gCredito.IPI.In_Matriz_IPI != "1"; }
bool residual() { return gDeclaracao.In_IPI_Residual == "1"; }
bool rectifiesUnrequested() { return declaration() && sinceRequestFirst() && !gCredito.usadoAntes(); }
// A credit never used before has been refused by the rule in front, so this one is left with those
// used before but not in another document.
bool rectifiesAfterProcess() { return declaration() && sinceRequestFirst() && !gCredito.emOutroDocumento(); }
bool rectifiesAfterUse() { return !declaration() && sinceRequestFirst() && firstKind() == 3; }
// Residual credits are left out, since they have the rule on residualTooEarly instead; the two
// cannot both hold.
bool requestsAgain() { return !declaration() && !residual() && sinceRequestFirst() && gCredito.usadoAntes(); }
bool residualTooEarly() { return !declaration() && residual() && !sinceRequestFirst(); }
bool withinQuarter()
{
    // The last day of the quarter is still within it. For the first quarter of 2007, 31/03/2007 is
    // refused and 01/04/2007 passes.
    const OrdemDatas order = ComparaDatas(
        date(), endOfQuarter(gCredito.IPI.In_Trimestre_Apuracao, gCredito.IPI.In_Ano_Apuracao));
    return order == PrimeiraAnterior || order == DatasIguais;
}
QStringList sinceWhen(const Row &) { return {FormataData(requestFirst)}; }
QStringList sinceWhenAndDate(const Row &) { return {FormataData(requestFirst), FormataData(date())}; }
QStringList untilWhenAndDate(const Row &)
{
    // The order follows the marks of the message: the first day, the day before it (31/03/2007),
    // the first day again, and the reference date.
    return {FormataData(requestFirst), FormataData(SomaDiasData(requestFirst, -1)), FormataData(requestFirst),
        FormataData(date())};
}
constexpr Regra ipiRetificado[] = {
    Encerra(Se<noTaxpayer>),
    Encerra(Se<residual>),
    {"0010318", Se<rectifiesUnrequested>, retificado, Error, untilWhenAndDate},
    {"0010319", Se<rectifiesAfterProcess>, retificado, Error, sinceWhenAndDate},
    {"0010315", Se<rectifiesAfterUse>, retificado, Error, sinceWhenAndDate},
};
// Residual credits must not end this chain, as they do the one above, because its last rule is
// about them.
constexpr Regra ipiPedidoRetificado[] = {
    Encerra(Se<noTaxpayer>),
    {"0010316", Se<requestsAgain>, retificado, Error, sinceWhen},
    {"0010317", Se<residualTooEarly>, retificado, Error, sinceWhen},
};
constexpr Regra ipiTrimestre[] = {{"0010236", Se<withinQuarter>, retificado}};

bool unrequested() { return declaration() && !gCredito.usadoAntes(); }
bool usesProcess() { return declaration() && gCredito.emProcesso(); }
bool requestsProcess() { return !declaration() && gCredito.emProcesso(); }
bool requestsUsed() { return !declaration() && gCredito.emOutroDocumento(); }
bool firstIsNoRequest() { return declaration() && firstKind() != 1; }
bool firstTooEarly() { return declaration() && Anterior(DataNumeroDocumento(gCredito.Nu_KElta_Inicial), requestFirst); }
// Unlike the chains for rectifying documents, these rules do not look at the reference date. Use
// and process are settled before the kind and date of the first document are read from its number.
constexpr Regra ipiOriginal[] = {
    Encerra(Se<noTaxpayer>),
    Encerra(Se<residual>),
    {"0010390", Se<unrequested>, SemCampo, Error, sinceWhen},
    {"0010340", Se<usesProcess>, SemCampo, Error, sinceWhen},
    {"0010350", Se<requestsProcess>, SemCampo, Error, sinceWhen},
    {"0010360", Se<requestsUsed>, SemCampo, Error, sinceWhen},
    {"0010370", Se<firstIsNoRequest>, SemCampo, Error, sinceWhen},
    {"0010380", Se<firstTooEarly>, SemCampo, Error, sinceWhen},
};

bool oldResidual()
{
    // The day comes from the reference date, so month and year decide. A reference date of
    // 15/05/2012 and the first quarter of 2007 give 15/03/2007, more than five years back. The
    // local name hides the function endOfQuarter.
    const QString endOfQuarter = date().left(2) + UltimoMesTrimestre(gCredito.IPI.In_Trimestre_Apuracao)
        + gCredito.IPI.In_Ano_Apuracao;
    // The table is read last, so the query runs only for residual credits that are old enough to
    // matter.
    return residual() && !residualTooEarly() && ComparaPrazoAnos(date(), endOfQuarter, 5) == MaisQueOPrazo
        && ExisteRegistro(u"INF_CRED_IPI_RESSARCIMENTO"_s,
            u"Id_Declaracao = ? AND Va_Resid_Pedido_Ressarcimento_Residual > 0"_s, {gDeclaracao.Id_Declaracao});
}
constexpr Regra ipiResidual[] = {{"0010300", Se<oldResidual>, SemCampo}};

// Negative balance
bool beforeEndOfPeriod() { return Anterior(date(), gCredito.SaldoNegativo.Da_Final); }
constexpr Regra saldoNegativo[] = {{"0010290", Se<beforeEndOfPeriod>, retificado}};

// Undue payment. The quotas of a person's income tax are checked one by one.
bool inProcessOrQuotas() { return gCredito.emProcesso() || gCredito.Pagamento.Co_Tipo_Darf == "03"; }
bool beforePayment() { return Anterior(date(), gCredito.Pagamento.Da_Arrecadacao); }
bool paidLongAgo() { return ComparaPrazoAnos(date(), gCredito.Pagamento.Da_Arrecadacao, 5) == MaisQueOPrazo; }
// A refund is bound by the five years in any case; a declaration only when the credit was not
// informed in another document.
bool claimedTooLate() { return paidLongAgo() && (refund() || (declaration() && !gCredito.emOutroDocumento())); }
// This takes the opposite case, a credit informed elsewhere, and only if the first document was of
// kind 3. Together with claimedTooLate it never reports the same declaration twice.
bool usedTooLate() { return paidLongAgo() && declaration() && gCredito.emOutroDocumento() && firstKind() == 3; }
// The limit is strict: 31/12/2010 is still exempt, 01/01/2011 is not. Originals use the condition
// without this limit.
bool usedTooLateSince2011() { return usedTooLate() && Posterior(date(), u"31122010"_s); }
constexpr Regra pagamentoRetificado[] = {
    Encerra(Se<inProcessOrQuotas>),
    {"0010287", Se<beforePayment>, retificado},
    {"0010124", Se<claimedTooLate>, retificado},
    {"0010126", Se<usedTooLateSince2011>, retificado},
};
constexpr Regra pagamentoOriginal[] = {
    Encerra(Se<inProcessOrQuotas>),
    {"0010125", Se<claimedTooLate>, SemCampo},
    {"0010126", Se<usedTooLate>, SemCampo},
};

// Income tax withheld. Its year must be over, except for a declaration that adds no Selic rate.
int creditYear() { return gCredito.IRRF.In_Ano_Apuracao.numero(); }
// A year equal to that of the reference date has begun and passes here, while refundTooEarly and
// rateTooEarly refuse it. For a refund with a date in 2009, credit year 2010 meets this rule and
// 2009 the later one.
bool yearNotBegun() { return creditYear() > year(); }
bool yearNotBegunYearly() { return gCredito.IRRF.Co_Forma_Apuracao == "01" && yearNotBegun(); }
bool quarterNotBegun()
{
    const TipoCreditoIRRF &irrf = gCredito.IRRF;
    // The first day of the quarter passes: for the second quarter of 2009, 31/03/2009 is refused
    // and 01/04/2009 is not.
    return irrf.Co_Forma_Apuracao == "02"
        && Anterior(date(), u"01"_s + PrimeiroMesTrimestre(irrf.In_Trimestre_Apuracao) + irrf.In_Ano_Apuracao);
}
bool refundTooEarly() { return refund() && creditYear() >= year(); }
bool rateTooEarly()
{
    // One row with a Selic rate other than zero is enough. The comparison of years comes first and
    // spares the query.
    return declaration() && creditYear() >= year()
        && ExisteRegistro(u"INF_CRED_IRRF_JUROS_COOPERATIVAS"_s, u"Id_Declaracao = ? AND Va_Selic_Acumulada <> 0"_s,
            {gDeclaracao.Id_Declaracao});
}
bool ofSucceeded()
{
    // A succeeded company's credit is refused in an original. In a rectifying document it passes
    // if the rectified number is valid for that company, which means that it was the sender.
    return gCredito.deSucedida()
        && (!gDeclaracao.retificadora()
            || ConfereDVNumeroDocumento(
                   gDeclaracao.Nu_KELTA_Retificado, gDeclaracao.Co_Tipo_Contribuinte, gCredito.Nu_CNPJ_Sucedida)
                != DocumentoValido);
}
constexpr Regra cooperativasRetificado[] = {
    {"0010293", Se<yearNotBegun>, retificado},
    {"0010296", Se<refundTooEarly>, retificado},
    {"0010298", Se<rateTooEarly>, retificado},
};
constexpr Regra jurosRetificado[] = {
    {"0010293", Se<yearNotBegunYearly>, retificado},
    {"0010294", Se<quarterNotBegun>, retificado},
};
constexpr Regra irrfOriginal[] = {
    {"0010167", Se<refundTooEarly>, "Da_Transmissao_Declaracao"},
    {"0010169", Se<rateTooEarly>, "Da_Transmissao_Declaracao"},
};
constexpr Regra jurosSucedida[] = {{"0010450", Se<ofSucceeded>, SemCampo}};

// PIS/PASEP and Cofins, of a quarter or of one of its months
bool monthly() { return gCredito.PISPASEPCofins.Co_Periodo_Credito == "02"; }
bool withinPeriod()
{
    const TipoCreditoPISPASEPCofins &credit = gCredito.PISPASEPCofins;
    // A monthly credit ends with its month and the others with their quarter; the last day still
    // counts as within.
    return !Posterior(
        date(), monthly() ? lastDay(credit.In_Mes, credit.In_Ano) : endOfQuarter(credit.In_Trimestre, credit.In_Ano));
}
bool ofEarlierQuarter()
{
    const TipoCreditoPISPASEPCofins &credit = gCredito.PISPASEPCofins;
    // The texts are compared as year followed by quarter, so the year outweighs the quarter. This
    // holds as long as both sides have the same width. A month of the first quarter of 2007 is
    // earlier than a date in May 2007.
    return monthly() && credit.In_Ano + credit.In_Trimestre < date().right(4) + TrimestreDoPeriodo(date());
}
constexpr Regra exportacaoRetificado[] = {
    {"0010297", Se<withinPeriod>, retificado},
    {"0010299", Se<ofEarlierQuarter>, retificado},
};
constexpr Regra mercadoInternoRetificado[] = {{"0010295", Se<withinPeriod>, retificado}};
constexpr Regra mensalOriginal[] = {{"0010123", Se<ofEarlierQuarter>, SemCampo}};

// Credits of a month, as YYYYMM. Month 13 is the thirteenth salary, due at the end of the year.
int competence()
{
    // A generic lambda, because the three credits are of different types that share these two
    // fields. March 2010 becomes 201003 and the thirteenth salary of 2009 becomes 200913.
    const auto month = [](const auto &credit) {
        return credit.In_Ano_Competencia.numero() * 100 + credit.In_Mes_Competencia.numero();
    };
    return gDeclaracao.Co_Tipo_Credito == "14" ? month(gCredito.Reembolso)
        : gDeclaracao.Co_Tipo_Credito == "15"  ? month(gCredito.Retencao)
                                               : month(gCredito.Previdenciario);
}
bool thirteenth() { return competence() % 100 == 13; }
// Checks the month part alone: 200900 and 200914 have no valid month, 200913 has one.
bool noCompetence() { return competence() % 100 < 1 || competence() % 100 > 13; }
// A person's contributions have no month in common.
bool ofPerson()
{
    return gDeclaracao.Co_Tipo_Credito == "16" && gDeclaracao.Co_Tipo_Contribuinte == "02" && noCompetence();
}
// The inverted date starts with year and month, so 15/03/2010 becomes 201003 and is still within
// March 2010. Month 13 is left to withinYear, as no calendar month reaches it.
bool withinMonth() { return !thirteenth() && InverteData(date()).left(6).toInt() <= competence(); }
// For 200913 the limit is 31/12/2009, and that day itself is still too early.
bool withinYear() { return thirteenth() && !Posterior(date(), u"3112%1"_s.arg(competence() / 100)); }
// The month must be known to be valid before the last two rules calculate with it. Persons with
// type 16 and no common month leave earlier, so they do not get the message about it.
constexpr Regra competenciaRetificado[] = {
    Encerra(Se<&TipoCredito::emProcesso>),
    Encerra(Se<ofPerson>),
    {"0009030", Se<noCompetence>, SemCampo},
    {"0010410", Se<withinMonth>, retificado},
    {"0010420", Se<withinYear>, retificado},
};
constexpr Regra competenciaOriginal[] = {
    Encerra(Se<&TipoCredito::emProcesso>),
    {"0009030", Se<noCompetence>, SemCampo},
};

bool withinReintegra()
{
    // The last day of the quarter is refused too; the credit can be claimed from the next day on.
    return !Posterior(date(), endOfQuarter(gCredito.Reintegra.In_Trimestre, gCredito.Reintegra.In_Ano));
}
constexpr Regra reintegra[] = {{"0010292", Se<withinReintegra>, retificado}};

// The chains of rules that a credit gets, by its type; none named: every type.
struct RegrasCredito {
    // Both flags must equal those of the document, so a chain meant for originals and rectifying
    // documents needs two rows.
    bool acaoJudicial, retificadora;
    // Codes of two digits, separated by blanks.
    const char *tipos;
    Regras regras;
};
// Several rows may fit one document, and each of their chains then stores its own failure: a
// rectifying document of type 06 gets two. A type without a fitting row, such as 02 in an
// original, gets no check from this table.
constexpr RegrasCredito creditos[] = {
    {true, true, "", transito},
    {true, true, "", habilitacao},
    {true, false, "08 10", pis},
    {true, false, "09 11", cofins},
    {true, false, "12", pisEmbalagens},
    {true, false, "13", cofinsEmbalagens},

    {false, true, "01", ipiRetificado},
    {false, true, "01", ipiPedidoRetificado},
    {false, true, "01", ipiTrimestre},
    {false, true, "02 03", saldoNegativo},
    {false, true, "04", pagamentoRetificado},
    {false, true, "05", cooperativasRetificado},
    {false, true, "06", jurosRetificado},
    {false, true, "06", jurosSucedida},
    {false, true, "08 09 18 19", exportacaoRetificado},
    {false, true, "10 11 12 13 22 23", mercadoInternoRetificado},
    {false, true, "14 15 16", competenciaRetificado},
    {false, true, "17", reintegra},

    {false, false, "01", ipiOriginal},
    {false, false, "04", pagamentoOriginal},
    {false, false, "05 06", irrfOriginal},
    {false, false, "06", jurosSucedida},
    {false, false, "08 09 18 19", mensalOriginal},
    {false, false, "14 15", competenciaOriginal},
};

} // namespace

void Verifica_Periodo_Credito(const Row &declaracao, const Pendencia &lugar)
{
    // The result of GravaFalhas is not used, so a refusal in one chain does not stop the rows that
    // follow.
    for (const RegrasCredito &credito : creditos)
        if (credito.acaoJudicial == gDeclaracao.acaoJudicial() && credito.retificadora == gDeclaracao.retificadora()
            && (!*credito.tipos || Contem(credito.tipos, gDeclaracao.Co_Tipo_Credito)))
            GravaFalhas(credito.regras, declaracao, lugar);
    // This chain stands outside the table because its issue belongs to ficha 101 and not to the
    // caller's place. It serves originals and rectifying documents alike.
    if (gDeclaracao.Co_Tipo_Credito == "01" && !gDeclaracao.acaoJudicial())
        GravaFalhas(ipiResidual, declaracao, {.botao = u"02"_s, .ficha = u"101"_s});
}
