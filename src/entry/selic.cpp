#include "selic.h"

#include "framework/consultas.h"
#include "framework/datas.h"
#include "framework/registros.h"
#include "framework/texto.h"

namespace {

int yearMonth(const QString &date) { return InverteData(date).left(6).toInt(); }

int referenceMonth() { return yearMonth(gDeclaracao.dataReferencia()); }

// The month after a payment or the end of a period; 0 when that was before 1998.
int monthAfter(const QString &date)
{
    return Posterior(date, u"31121997"_s) ? SomaMesesAnoMes(yearMonth(date), 1) : 0;
}

int monthAfterCompetence(const TipoCreditoCompetencia &credit)
{
    const int year = credit.In_Ano_Competencia.numero(), month = credit.In_Mes_Competencia.numero();
    return month == 13 ? (year + 1) * 100 + 1 : SomaMesesAnoMes(year * 100 + month, 2);
}

// Collection date of the only payment of the social-security credit.
QString RetornaPrimeiraArrecadacaoGPS()
{
    Query payments(u"SELECT min(Da_Arrecadacao), count(*) FROM CONTRIB_PREV_GPS WHERE Id_Declaracao = ?"_s,
                   {gDeclaracao.Id_Declaracao});
    return payments.next() && payments.value(1) == 1 ? payments.value(0).toString() : QString();
}

// First month whose rate counts; 0 when the credit is not updated.
int firstMonth()
{
    const bool informed = gCredito.emProcesso();
    switch (gDeclaracao.Co_Tipo_Credito.numero()) {
    case 2: case 3: return monthAfter(gCredito.SaldoNegativo.Da_Final);
    case 4: return informed ? 0 : monthAfter(gCredito.Pagamento.Da_Arrecadacao);
    case 5: {
        const int year = gCredito.IRRF.In_Ano_Apuracao.numero();
        return year > 1997 ? (year + 1) * 100 + 1 : 0;
    }
    case 14: return informed ? 0 : monthAfterCompetence(gCredito.Reembolso);
    case 15: return informed ? 0 : monthAfterCompetence(gCredito.Retencao);
    case 16: return informed || gCredito.emOutroDocumento() ? 0 : monthAfter(RetornaPrimeiraArrecadacaoGPS());
    default: return 0;
    }
}

// The month of the credit's first payment, else of its competence; 0 when neither is told
int originMonth()
{
    const int type = gDeclaracao.Co_Tipo_Credito.numero();
    if (type == 4 && !gCredito.Pagamento.Da_Arrecadacao.vazio())
        return yearMonth(gCredito.Pagamento.Da_Arrecadacao);
    if (type == 4 || type == 16) {
        const QString payments = type == 4 ? u"PAGAMENTO_INDEVIDO_DARF_IRPF"_s : u"CONTRIB_PREV_GPS"_s;
        const int first = gBancoDados.value(
            u"SELECT min(substr(Da_Arrecadacao, 5) || substr(Da_Arrecadacao, 3, 2)) FROM %1 "
            "WHERE Id_Declaracao = ? AND Da_Arrecadacao <> ''"_s.arg(payments), {gDeclaracao.Id_Declaracao}).toInt();
        if (first != 0)
            return first;
    }
    const auto competence = [](const auto &credit) {
        return credit.In_Ano_Competencia.numero() * 100 + std::min(credit.In_Mes_Competencia.numero(), 12);
    };
    return type == 14 ? competence(gCredito.Reembolso)
        : type == 15  ? competence(gCredito.Retencao)
        : type == 16  ? competence(gCredito.Previdenciario)
                      : 0;
}

int lastRate() { return gBancoDados.value(u"SELECT max(In_AnoMes) FROM CB_TAXA_SELIC"_s).toInt(); }

// The first month whose rate counts and that of the declaration, which no longer does; both 0 without an update.
std::pair<int, int> updatedMonths()
{
    if (!gDeclaracao.declaracaoCompensacao() || gDeclaracao.acaoJudicial())
        return {};
    const int from = firstMonth(), reference = referenceMonth();
    return from == 0 || reference < from ? std::pair(0, 0) : std::pair(from, reference);
}

} // namespace

bool SelicCalculada() { return gDeclaracao.Co_Tipo_Credito != "16" && firstMonth() != 0; }

Money CalculaSelicAcumulada()
{
    const auto [from, reference] = updatedMonths();
    if (from == 0)
        return {};
    // The month of the declaration itself counts as 1 %.
    const Money one = Money::fromCents(100);
    if (reference == from)
        return one;
    const Money rates = SomaCampoTabela(u"CB_TAXA_SELIC"_s, u"Va_Tx_Selic"_s, u"In_AnoMes BETWEEN ? AND ?"_s,
                                        {from, SomaMesesAnoMes(reference, -1)});
    return rates.isZero() ? Money() : one + rates;
}

Money SelicDesde(int anoMes)
{
    const int last = SomaMesesAnoMes(referenceMonth(), -1);
    const auto months = [](int yearMonth) { return yearMonth / 100 * 12 + yearMonth % 100; };
    const int missing = std::max(0, months(last) - std::max(months(lastRate()), months(anoMes) - 1));
    // The highest takes all rates to find. Each late debit comes here, and the latest rate is seldom missing.
    const double highest = missing == 0 ? 0
        : gBancoDados.value(u"SELECT max(Va_Tx_Selic) FROM CB_TAXA_SELIC"_s).toDouble();
    return Money::fromCents(100) + Money::fromDouble(highest).timesRatio(missing, 1)
        + SomaCampoTabela(u"CB_TAXA_SELIC"_s, u"Va_Tx_Selic"_s, u"In_AnoMes BETWEEN ? AND ?"_s, {anoMes, last});
}

Money SelicMaxima()
{
    const int from = firstMonth();
    return from > referenceMonth() ? Money() : SelicDesde(from != 0 ? from : std::max(originMonth(), 199601));
}

QString MesesSemSelic()
{
    const auto [from, reference] = updatedMonths();
    const int first = std::max(from, SomaMesesAnoMes(lastRate(), 1)), last = SomaMesesAnoMes(reference, -1);
    if (from == 0 || first > last)
        return {};
    const auto name = [](int month) { return DoisDigitos(month % 100) + u'/' + QString::number(month / 100); };
    return first == last ? u"o mês "_s + name(last) : u"os meses "_s + name(first) + u" a "_s + name(last);
}

bool RelogioAtrasado() { return QDate::currentDate().toString(u"yyyyMM"_s).toInt() < lastRate(); }

CreditoAtualizado CalculaCreditoAtualizado(Money credito, Money selic, Money debitos)
{
    const Money used = ZeroOutOfRange(debitos.withoutPercent(selic).rounded());
    return {ZeroOutOfRange(credito.plusPercent(selic).rounded()), used, ZeroOutOfRange((credito - used).rounded())};
}
