#include "credito_utilizado.h"

#include "entry/selic.h"
#include "framework/consultas.h"
#include "framework/datas.h"
#include "framework/registros.h"
#include "framework/tabelas.h"
#include "framework/texto.h"
#include "platform/data/Recordset.h"

namespace {

bool after1997(const QString &date) { return Posterior(date, u"31121997"_s); }

// When the program computes the accumulated rate; otherwise the row keeps what was typed.
bool periodAfter1997() { return after1997(gCredito.SaldoNegativo.Da_Final); }
bool paymentAfter1997() { return !gCredito.emProcesso() && after1997(gCredito.Pagamento.Da_Arrecadacao); }
bool yearAfter1997() { return gCredito.IRRF.In_Ano_Apuracao.numero() > 1997; }
bool notInformedBefore() { return !gCredito.emProcesso(); }

enum Saldo {
    SemSaldo,
    SaldoTransmissao,   // of the credit at the date of transmission
    SaldoOriginal       // of the original credit, of which the debits take their part without the Selic rate
};
enum Atualizado { Nunca, ComSelic, Sempre };

struct Credito {
    const char *tipos;
    const char *utilizado;                  // column of the amount that the debits use
    Saldo saldo = SemSaldo;
    bool (*calculaSelic)() = nullptr;
    Atualizado atualizado = Nunca;          // when the updated credit is stored: never, with a new rate, or always
    bool outrosDocumentos = false;          // whether a request also gets its part of the original credit
};
constexpr Credito creditos[] = {
    {"01", "Va_Pedido_ou_Utilizado"},
    {"02 03", "Va_Pedido_ou_Utilizado", SaldoOriginal, periodAfter1997, ComSelic, true},
    {"04", "Va_Pedido_ou_Utilizado", SaldoOriginal, paymentAfter1997, ComSelic},
    {"05", "Va_Pedido_ou_Utilizado", SaldoOriginal, yearAfter1997, ComSelic},
    {"06", "Va_Pedido_ou_Utilizado"},
    {"08 09 10 11 12 13 18 19 22 23", "Va_Utilizado", SaldoTransmissao},
    {"14 15", "Va_Pedido_ou_Utilizado", SaldoOriginal, notInformedBefore, Sempre},
    {"16", "Va_Pedido_ou_Utilizado_PJ", SaldoOriginal, nullptr, Sempre},
    {"17", "Va_Utilizado"},
    {"20", "Va_Total_Debitos", SaldoOriginal, nullptr, Nunca, true},
};
constexpr Credito acaoJudicial = {"", "Va_Pedido_ou_Utilizado"};

const Credito *openCredit()
{
    if (gDeclaracao.acaoJudicial())
        return &acaoJudicial;
    const QString &type = gDeclaracao.Co_Tipo_Credito;
    const auto row = std::find_if(std::begin(creditos), std::end(creditos),
        [&](const Credito &c) { return Contem(c.tipos, type); });
    return row == std::end(creditos) ? nullptr : row;
}

// Each debit counts by its own total: that of the debit, or the compensated one of an assessment.
Money debits()
{
    return SomaCampoTabela(u"DEBITO"_s, u"Va_Total_Debito + Va_Total_Compensado"_s, u"Id_Declaracao = ?"_s,
                           {gDeclaracao.Id_Declaracao});
}

} // namespace

static void updateRow()
{
    const Credito *credit = openCredit();
    const bool compensation = gDeclaracao.declaracaoCompensacao();
    if (!credit || (!compensation && !credit->outrosDocumentos))
        return;
    Recordset row({RetornaTabelaCredito(), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}, {}});
    if (row.isEmpty())
        return;
    row.edit();
    if (compensation)
        row.setValue(credit->utilizado, ZeroOutOfRange(debits()));
    const Money used = row.money(credit->utilizado);
    if (credit->saldo == SaldoTransmissao)
        row.setValue("Va_Saldo_Credito", ZeroOutOfRange(row.money("Va_Credito_Data_Transmissao") - used));
    if (credit->saldo == SaldoOriginal) {
        const bool newRate = compensation && credit->calculaSelic && credit->calculaSelic();
        if (newRate)
            row.setValue("Va_Selic_Acumulada", CalculaSelicAcumulada());
        const CreditoAtualizado amounts =
            CalculaCreditoAtualizado(row.money("Va_Credito"), row.money("Va_Selic_Acumulada"), used);
        row.setValue("Va_Total_Credito_Orig_Utilizado", amounts.utilizado);
        if (compensation)
            row.setValue("Va_Saldo_Credito_Original", amounts.saldo);
        if (compensation && (credit->atualizado == Sempre || (credit->atualizado == ComSelic && newRate)))
            row.setValue("Va_Credito_Atualizado", amounts.atualizado);
    }
    row.update();
}

void AtualizaCreditoUtilizado()
{
    Transaction transaction;
    updateRow();
    if (!gDeclaracao.acaoJudicial())
        for (const RecalculoCredito *credit : gTabela<RecalculoCredito>)
            if (Contem(credit->tipos, gDeclaracao.Co_Tipo_Credito))
                credit->recalcula();
    transaction.commit();
}
