/*
 * Checks the special events of a company, such as a merger, against the debits that the document
 * declares, and the debits against one another. There are two entry points: one for the ficha of
 * events, one for the debits, which runs only for compensation declarations. Both read the rows
 * afresh through events() and debits() and share no state but the open document. Companies are
 * matched by the root of their CNPJ, so that any establishment of a company stands for it.
 */
#include "fichas.h"

#include "debits/periodos_debito.h"
#include "entry/condicoes.h"
#include "framework/periodos.h"
#include "pendencias.h"

namespace {

// Since when the debits of a succeeded company, assessed debits, assessed fines and the contribution on gross revenue
// are declared apart
const QString oneCompany = u"01012011"_s, assessmentsApart = u"01022014"_s, finesApart = u"01012014"_s,
              contributionApart = u"05012015"_s;

// The first 8 digits name the company, the rest its establishment and the check digits:
// 12345678000195 gives 12345678.
QString root(const QString &cnpj) { return cnpj.left(8); }

struct Evento {
    QString sucedida, data;     // CNPJ, DD/MM/YYYY
};
// With onlyAsSuccessor just the rows of condition "01" are returned, otherwise all of them.
QList<Evento> events(bool onlyAsSuccessor)
{
    QList<Evento> result;
    for (Query row = LinhasDaFicha(u"125"_s, u"N"_s); row.next();)
        if (!onlyAsSuccessor || row.text("Co_Condicao_Declarante") == u"01")
            result.append({row.text("Nu_CNPJ_Sucedida"), FormataData(row.text("Da_Evento"))});
    return result;
}

// The condition is put into the SQL as it is, so it must be text of this code and not user input.
// One that contains OR needs its own parentheses, or the OR would let in debits of other
// documents.
Query debits(const QString &condition)
{
    return Query(u"SELECT * FROM DEBITO WHERE Id_Declaracao = ? AND %1 ORDER BY Nu_Ordenacao_Debito"_s.arg(condition),
        {gDeclaracao.Id_Declaracao});
}
bool hasDebit(const QString &condition) { return debits(condition).next(); }
const QString ofSucceeded = u"In_Debito_Sucedida"_s;

void store(const QString &codigo, Destino campo, const QString &local = {}, const QString &cnpj = {}, qint64 linha = 0)
{
    GravaPendencia({.botao = u"01"_s, .ficha = u"125"_s, .codigo = codigo, .local = local, .formato = u"01"_s,
        .valores = {FormataCpfCnpj(cnpj)}, .linha = linha}, campo);
}

// An issue of one debit among the others, or of all together. It is mended where the debit was entered.
enum Alcance { DeUm, DeTodos };
void storeDebit(const QString &codigo, const Row &debit, Destino campo = SemCampo, Alcance alcance = DeUm,
                const QStringList &valores = {})
{
    const QString group = debit.text("In_Grupo_Tributo");
    Pendencia issue{.botao = u"04"_s, .ficha = u"095"_s, .codigo = codigo, .valores = valores,
                    .linha = debit.integer("Id_Debito"), .fichaDoCampo = FichaDoGrupo(group)};
    // With DeTodos the fields that describe one debit stay empty, though the line still leads to
    // the debit that was passed.
    if (alcance == DeUm) {
        issue.grupo = group;
        issue.receita = debit.text("Co_Receita");
        issue.local = debit.text("No_Pa");
        issue.cnpj = debit.text("Nu_CNPJ");
        issue.formato = u"04"_s;
    }
    GravaPendencia(issue, campo);
}

// Roots of the succeeded companies that the debits name
QSet<QString> owingCompanies()
{
    QSet<QString> result;
    for (Query debit = debits(ofSucceeded); debit.next();)
        result.insert(root(debit.text("Nu_CNPJ")));
    return result;
}

// The companies of the events and those of the debits must be the same.
void checkSuccession(const QList<Evento> &successions)
{
    // Compares both ways. With events of A and B and debits of B and C, A gives 1250220 as an
    // event without debits and each debit of C gives 1250230.
    const QSet<QString> owing = owingCompanies();
    QSet<QString> succeeded;
    for (const Evento &event : successions)
        succeeded.insert(root(event.sucedida));
    for (const Evento &event : successions)
        if (!owing.contains(root(event.sucedida)))
            store(u"1250220"_s, SemCampo, {}, event.sucedida);
    // True when every root among the debits has an event, which spares the second pass.
    if (succeeded.contains(owing))
        return;
    for (Query debit = debits(ofSucceeded); debit.next();)
        if (!succeeded.contains(root(debit.text("Nu_CNPJ"))))
            store(u"1250230"_s, NovaLinha, debit.text("No_Pa"), debit.text("Nu_CNPJ"));
}

// The debits of one succeeded company stand alone.
void checkCompanies()
{
    // The call of next() also moves the query to the debit that the issue further down needs. The
    // number of companies is looked at only when no debit of the declarant's own is mixed in.
    Query first = debits(ofSucceeded);
    if (!VigenteDesde(oneCompany) || !first.next())
        return;
    if (Query own = debits(u"NOT In_Debito_Sucedida"_s); own.next())
        storeDebit(u"0950010"_s, own, SemCampo, DeTodos);
    else if (owingCompanies().size() > 1)
        storeDebit(u"0950020"_s, first);
}

// The periods of assessment for which a revenue code exists; a code that is not listed is not limited.
struct Vigencia {
    QString inicio, fim;        // DD/MM/YYYY, empty: open
    bool contem(const QString &dia) const
    {
        // Both end days belong to the period, for only a day before the start or after the end is
        // refused.
        return ComparaDatas(dia, inicio, 8, 1) != PrimeiraAnterior && ComparaDatas(dia, fim, 8, 1) != PrimeiraPosterior;
    }
};

void checkPeriods()
{
    // A code may have several periods; a debit passes when its day lies in one of them.
    QHash<QString, QList<Vigencia>> periods;
    for (Query row(u"SELECT * FROM VALIDA_DEBITO_VIGENCIA_CR_PPA"_s); row.next();)
        periods[row.text("co_receita")].append({row.text("VIPPA"), row.text("VFPPA")});
    // Where a company has several events, the first one read gives the date.
    QHash<QString, QString> successions;
    for (const Evento &event : events(false))
        if (!successions.contains(root(event.sucedida)))
            successions[root(event.sucedida)] = event.data;
    const QString limited = u"Co_Receita IN (SELECT co_receita FROM VALIDA_DEBITO_VIGENCIA_CR_PPA)"_s;
    // No other debits need reading: a code that is not listed has no limit, and the test against
    // the event concerns succeeded companies only. The parentheses keep the OR within the
    // condition on the document.
    for (Query debit = debits(u"(%1 OR %2)"_s.arg(ofSucceeded, limited)); debit.next();) {
        const QString kind = debit.text("In_Periodicidade");
        const QString day = MontaDataPeriodoApuracao(kind, debit.text("In_Ano_Apuracao"),
            debit.text(kind == u"T" ? "In_Trimestre_Apuracao" : "In_Mes_Apuracao"), debit.text("In_Dia_Apuracao"));
        const auto valid = periods.value(debit.text("Co_Receita"));
        if (!valid.isEmpty() && std::ranges::none_of(valid, [&](const Vigencia &v) { return v.contem(day); }))
            storeDebit(u"0950030"_s, debit, "Co_Receita", DeUm,
                       {AnosDasVariantes(debit.text("In_Grupo_Tributo"), debit.text("Co_Receita"))});
        // The debits of a succeeded company may not be of a period after its event. Groups 13 and
        // 14, the assessed ones, are exempt.
        const QString event = successions.value(root(debit.text("Nu_CNPJ")));
        if (debit.flag("In_Debito_Sucedida") && !Um<"In_Grupo_Tributo", "13 14">(debit)
            && ComparaDatas(day, event, 8, 1) == PrimeiraPosterior)
            storeDebit(u"0950040"_s, debit, "In_Ano_Apuracao");
    }
}

void checkAssessments()
{
    const bool assessment = VigenteDesde(assessmentsApart) && hasDebit(u"In_Grupo_Tributo = '13'"_s);
    const bool fine = VigenteDesde(finesApart) && hasDebit(u"In_Grupo_Tributo = '14'"_s);
    // The first debit outside both groups stands for the mixture. Groups 13 and 14 together,
    // without a third, raise no issue here.
    Query other = debits(u"In_Grupo_Tributo NOT IN ('13', '14')"_s);
    if ((!assessment && !fine) || !other.next())
        return;
    if (assessment)
        storeDebit(u"0950050"_s, other);
    // Not an alternative to the test above: a document with both groups gets both issues on the
    // same debit.
    if (fine)
        storeDebit(u"0950060"_s, other);
}

// The contribution on gross revenue (group 22) is offset apart, and against credits of its own kind.
void checkContribution()
{
    Query own = debits(u"In_Grupo_Tributo = '22'"_s), other = debits(u"In_Grupo_Tributo <> '22'"_s);
    // Both queries are moved to their first row whatever the other gives, since the issue below
    // names a debit from one of them.
    const bool contribution = own.next(), others = other.next();
    if (!contribution && !others)
        return;
    const QString &credit = gDeclaracao.Co_Tipo_Credito;
    const bool payment = credit == u"04", process = gCredito.emProcesso();
    // Neither a process nor the number of a DARF tells which tax was paid.
    const bool unknownTax = process || gCredito.Pagamento.Co_Tipo_Darf == "04";
    // True for credit types 14 to 16, or for a payment outside a process whose own group is 22.
    const bool ofContribution = Contem("14 15 16", credit)
        || (payment && !process && gCredito.Pagamento.In_Grupo_Tributo == "22");
    const auto issue = [&](const QString &code) {
        storeDebit(code, contribution ? own : other, SemCampo, DeTodos);
    };
    // The order counts, as only the first case that fits is stored. Debits of group 22 beside
    // others give 0950070 whatever the credit is. Group 22 alone against credit "04", outside a
    // process and with a DARF whose type is not "04" and whose group is not 22, passes the first
    // four cases and ends in 0950090; credit "02" would end in 0950120.
    if (contribution && others)
        issue(u"0950070"_s);
    else if (contribution && payment && unknownTax)
        issue(u"0950100"_s);
    else if (others && payment && process && gDeclaracao.pessoaJuridica() && !gDeclaracao.acaoJudicial())
        issue(u"0950110"_s);
    else if (others && ofContribution && VigenteDesde(contributionApart))
        issue(u"0950080"_s);
    else if (contribution && !ofContribution)
        issue(payment ? u"0950090"_s : u"0950120"_s);
}

// A company that was incorporated, merged or split up whole is no more. Its successor claims what it had.
void checkExtinct()
{
    // Each row that fits gives its own issue, which carries the row's id so that it leads back
    // there.
    for (Query row = LinhasDaFicha(u"125"_s, u"N"_s); row.next();)
        if (Um<"Co_Condicao_Declarante", "02">(row) && Um<"Co_Tipo_Evento", "01 02 03">(row)
            && Posterior(gDeclaracao.dataReferencia(), row.text("Da_Evento")))
            store(u"1250240"_s, "Co_Tipo_Evento", u"Linha: "_s + DoisDigitos(int(row.integer("N"))), {},
                  row.integer("Id_Sequencia"));
}

} // namespace

void Verifica_Ficha_Eventos_Especiais(const QString &)
{
    // Runs for documents of every kind except cancellations, while the rest of this function is
    // for compensation declarations alone.
    if (!gDeclaracao.cancelamento())
        checkExtinct();
    if (!gDeclaracao.declaracaoCompensacao())
        return;
    // Events in which the declarant is not the successor are left out here. They matter below only
    // to tell a document without events (1250170) from one whose events do not fit (1250180).
    const QList<Evento> successions = events(true);
    if (!hasDebit(ofSucceeded)) {
        if (!successions.isEmpty())
            store(u"1250210"_s, SemCampo);
    } else if (successions.isEmpty())
        store(events(false).isEmpty() ? u"1250170"_s : u"1250180"_s, NovaLinha);
    else if (successions.size() > 1 && VigenteDesde(oneCompany))
        store(u"1250190"_s, SemCampo);
    else
        checkSuccession(successions);
}

void Verifica_Eventos_Especiais_Debitos()
{
    if (!gDeclaracao.declaracaoCompensacao())
        return;
    // None of these four stops the others, so one debit may collect issues from several of them.
    checkCompanies();
    checkPeriods();
    checkAssessments();
    checkContribution();
}
