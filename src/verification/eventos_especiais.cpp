#include "fichas.h"

#include "condicoes.h"
#include "framework/consultas.h"
#include "framework/periodos.h"
#include "pendencias.h"

namespace {

void store(const QString &codigo, const QString &local = {}, const QString &cnpj = {})
{
    GravaPendencia({.botao = u"01"_s, .ficha = u"125"_s, .codigo = codigo, .local = local, .formato = u"01"_s,
                    .valores = {FormataCpfCnpj(cnpj)}});
}

// An issue of one debit among the others, or of all together
void storeDebit(const QString &codigo, const Row *debit = nullptr)
{
    Pendencia issue{.botao = u"04"_s, .ficha = u"095"_s, .codigo = codigo};
    if (debit) {
        issue.grupo = debit->text("In_Grupo_Tributo");
        issue.receita = debit->text("Co_Receita");
        issue.local = debit->text("No_Pa");
        issue.cnpj = debit->text("Nu_CNPJ");
        issue.formato = u"04"_s;
    }
    GravaPendencia(issue);
}

bool hasDebit(const QString &condicao)
{
    return ExisteRegistro(u"DEBITO"_s, u"Id_Declaracao = ? AND "_s + condicao, {gDeclaracao.Id_Declaracao});
}

// The succeeded companies of the events and those of the debits must be the same, by the root of their numbers.
void checkSuccession()
{
    const QString debits = u"FROM DEBITO WHERE Id_Declaracao = ? AND In_Debito_Sucedida"_s;
    const QString events = u"FROM DADOS_EVENTOS_ESPECIAIS WHERE Id_Declaracao = ? AND Co_Condicao_Declarante = '01'"_s;
    for (Query event(u"SELECT Nu_CNPJ_Sucedida %1 AND substr(Nu_CNPJ_Sucedida, 1, 8) NOT IN (SELECT substr(Nu_CNPJ, 1, 8) %2) ORDER BY N"_s
                     .arg(events, debits), {gDeclaracao.Id_Declaracao, gDeclaracao.Id_Declaracao}); event.next();)
        store(u"1250220"_s, {}, event.text("Nu_CNPJ_Sucedida"));
    for (Query debit(u"SELECT Nu_CNPJ, No_Pa %1 AND substr(Nu_CNPJ, 1, 8) NOT IN (SELECT substr(Nu_CNPJ_Sucedida, 1, 8) %2) "
                     "ORDER BY Nu_Ordenacao_Debito"_s.arg(debits, events), {gDeclaracao.Id_Declaracao, gDeclaracao.Id_Declaracao}); debit.next();)
        store(u"1250230"_s, debit.text("No_Pa"), debit.text("Nu_CNPJ"));
}

void checkCompanies()
{
    if (!VigenteDesde(DesdeUmaSucedida) || !hasDebit(u"In_Debito_Sucedida"_s))
        return;
    if (hasDebit(u"NOT In_Debito_Sucedida"_s))
        storeDebit(u"0950010"_s);
    else if (Query first(u"SELECT *, (SELECT count(DISTINCT substr(Nu_CNPJ, 1, 8)) FROM DEBITO WHERE Id_Declaracao = ?) AS Nu_Empresas "
                         "FROM DEBITO WHERE Id_Declaracao = ? ORDER BY Nu_Ordenacao_Debito LIMIT 1"_s, {gDeclaracao.Id_Declaracao, gDeclaracao.Id_Declaracao});
             first.next() && first.integer("Nu_Empresas") > 1)
        storeDebit(u"0950020"_s, &first);
}

// The periods of assessment for which a revenue code exists; a code that is not listed is not limited.
struct Vigencia {
    QString inicio, fim;        // DD/MM/YYYY, empty: open
    bool contem(const QString &dia) const
    {
        return ComparaDatas(dia, inicio, 8, 1) != PrimeiraAnterior && ComparaDatas(dia, fim, 8, 1) != PrimeiraPosterior;
    }
};

void checkPeriods()
{
    QHash<QString, QList<Vigencia>> periods;
    for (Query row(u"SELECT * FROM VALIDA_DEBITO_VIGENCIA_CR_PPA"_s); row.next();)
        periods[row.text("co_receita")].append({row.text("VIPPA"), row.text("VFPPA")});
    for (Query debit(u"SELECT *, (SELECT Da_Evento FROM DADOS_EVENTOS_ESPECIAIS e WHERE e.Id_Declaracao = d.Id_Declaracao "
                     "AND substr(Nu_CNPJ_Sucedida, 1, 8) = substr(Nu_CNPJ, 1, 8) ORDER BY N LIMIT 1) AS Da_Evento FROM DEBITO d "
                     "WHERE Id_Declaracao = ? AND (In_Debito_Sucedida OR Co_Receita IN (SELECT co_receita FROM VALIDA_DEBITO_VIGENCIA_CR_PPA)) "
                     "ORDER BY Nu_Ordenacao_Debito"_s, {gDeclaracao.Id_Declaracao}); debit.next();) {
        const QString kind = debit.text("In_Periodicidade");
        const QString day = MontaDataPeriodoApuracao(kind, debit.text("In_Ano_Apuracao"),
            debit.text(kind == u"T" ? "In_Trimestre_Apuracao" : "In_Mes_Apuracao"), debit.text("In_Dia_Apuracao"));
        const auto valid = periods.value(debit.text("Co_Receita"));
        if (!valid.isEmpty() && std::none_of(valid.begin(), valid.end(), [&](const Vigencia &v) { return v.contem(day); }))
            storeDebit(u"0950030"_s, &debit);
        if (debit.flag("In_Debito_Sucedida") && !Contem<"In_Grupo_Tributo", "13 14">(debit)
            && ComparaDatas(day, FormataData(debit.text("Da_Evento")), 8, 1) == PrimeiraPosterior)
            storeDebit(u"0950040"_s, &debit);
    }
}

void checkAssessments()
{
    const bool assessment = VigenteDesde(DesdeUmLancamento) && hasDebit(u"In_Grupo_Tributo = '13'"_s);
    const bool fine = VigenteDesde(DesdeUmaMulta) && hasDebit(u"In_Grupo_Tributo = '14'"_s);
    if (!assessment && !fine)
        return;
    Query other(u"SELECT * FROM DEBITO WHERE Id_Declaracao = ? AND In_Grupo_Tributo NOT IN ('13', '14') ORDER BY Nu_Ordenacao_Debito LIMIT 1"_s,
                {gDeclaracao.Id_Declaracao});
    if (!other.next())
        return;
    if (assessment)
        storeDebit(u"0950050"_s, &other);
    if (fine)
        storeDebit(u"0950060"_s, &other);
}

// The contribution on gross revenue (group 22) is offset apart, and against credits of its own kind.
void checkContribution()
{
    const bool contribution = hasDebit(u"In_Grupo_Tributo = '22'"_s), others = hasDebit(u"In_Grupo_Tributo <> '22'"_s);
    if (!contribution && !others)
        return;
    const QString &credit = gDeclaracao.Co_Tipo_Credito;
    const bool payment = credit == u"04", process = gCredito.In_ProcAdm_Anterior == "1";
    const bool ofContribution = credit == u"14" || credit == u"15" || credit == u"16"
        || (payment && !process && gCredito.Pagamento.In_Grupo_Tributo == "22");
    if (contribution && others)
        storeDebit(u"0950070"_s);
    else if (payment && process)
        storeDebit(contribution ? u"0950100"_s : u"0950110"_s);
    else if (others && ofContribution)
        storeDebit(u"0950080"_s);
    else if (contribution && !ofContribution)
        storeDebit(payment ? u"0950090"_s : u"0950120"_s);
}

} // namespace

void Verifica_Ficha_Eventos_Especiais(const QString &)
{
    if (!gDeclaracao.declaracaoCompensacao())
        return;
    const int events = gBancoDados.value(u"SELECT count(*) FROM DADOS_EVENTOS_ESPECIAIS WHERE Id_Declaracao = ?"_s,
                                         {gDeclaracao.Id_Declaracao}).toInt();
    const int successions = gBancoDados.value(u"SELECT count(*) FROM DADOS_EVENTOS_ESPECIAIS WHERE Id_Declaracao = ? "
                                              "AND Co_Condicao_Declarante = '01'"_s, {gDeclaracao.Id_Declaracao}).toInt();
    if (!hasDebit(u"In_Debito_Sucedida"_s)) {
        if (successions > 0)
            store(u"1250210"_s);
    } else if (successions == 0)
        store(events == 0 ? u"1250170"_s : u"1250180"_s);
    else if (successions > 1 && VigenteDesde(DesdeUmaSucedida))
        store(u"1250190"_s);
    else
        checkSuccession();
}

void Verifica_Eventos_Especiais_Debitos()
{
    if (!gDeclaracao.declaracaoCompensacao())
        return;
    checkCompanies();
    checkPeriods();
    checkAssessments();
    checkContribution();
}
