#include "credito_utilizado.h"

#include "entry/selic.h"
#include "framework/consultas.h"
#include "framework/registros.h"
#include "framework/tabelas.h"
#include "framework/texto.h"
#include "platform/data/Recordset.h"

namespace {

enum Saldo {
    SemSaldo,
    SaldoTransmissao,   // of the credit at the date of transmission
    SaldoOriginal       // of the original credit, of which the debits take their part without the Selic rate
};

struct Credito {
    const char *tipos;
    const char *utilizado;                  // column of what the debits use, or of what is asked for
    Saldo saldo = SemSaldo;
    const char *inicial = "";               // column of the whole credit, where it is typed and not made up of lists
    bool outrosDocumentos = false;          // whether a request also gets its part of the original credit
};
constexpr Credito creditos[] = {
    {"01", "Va_Pedido_ou_Utilizado"},
    {"02 03", "Va_Pedido_ou_Utilizado", SaldoOriginal, "Va_Saldo_Negativo", true},
    {"04 05", "Va_Pedido_ou_Utilizado", SaldoOriginal, "Va_Credito_Inicial"},
    {"06", "Va_Pedido_ou_Utilizado", SemSaldo, "Va_Credito_Inicial"},
    {"08 09 10 11 12 13 18 19 22 23", "Va_Utilizado", SaldoTransmissao},
    {"14 15", "Va_Pedido_ou_Utilizado", SaldoOriginal},
    {"16", "Va_Pedido_ou_Utilizado_PJ", SaldoOriginal},
    {"17", "Va_Utilizado"},
    {"20", "Va_Total_Debitos", SaldoOriginal, "Va_Credito_Inicial"},
};
constexpr Credito acaoJudicial = {"", "Va_Pedido_ou_Utilizado", SemSaldo, "Va_Credito_Inicial"};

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

// What a successor has of the typed credit, and what the debits use; a refund asks for all of the credit.
void use(Recordset &row, const Credito &credit)
{
    if (*credit.inicial && gCredito.deSucedida())
        row.setValue("Va_Credito_Sucedida", row.money(credit.inicial).percent(row.money("Va_Percentual_Sucedida")));
    if (gDeclaracao.declaracaoCompensacao())
        row.setValue(credit.utilizado, ZeroOutOfRange(debits()));
    else if (*credit.inicial && gDeclaracao.pedidoRestituicao())
        row.setValue(credit.utilizado, row.money("Va_Credito"));
}

// What that leaves of the credit
void balance(Recordset &row, const Credito &credit)
{
    const bool compensation = gDeclaracao.declaracaoCompensacao();
    if (!compensation && !credit.outrosDocumentos)
        return;
    const Money used = row.money(credit.utilizado);
    if (credit.saldo == SaldoTransmissao)
        row.setValue("Va_Saldo_Credito", ZeroOutOfRange(row.money("Va_Credito_Data_Transmissao") - used));
    if (credit.saldo != SaldoOriginal)
        return;
    if (compensation && SelicCalculada())
        row.setValue("Va_Selic_Acumulada", CalculaSelicAcumulada());
    const CreditoAtualizado amounts =
        CalculaCreditoAtualizado(row.money("Va_Credito"), row.money("Va_Selic_Acumulada"), used);
    row.setValue("Va_Total_Credito_Orig_Utilizado", amounts.utilizado);
    if (compensation) {
        row.setValue("Va_Credito_Atualizado", amounts.atualizado);
        row.setValue("Va_Saldo_Credito_Original", amounts.saldo);
    }
}

QVariantList creditRow()
{
    QVariantList values;
    const QString table = RetornaTabelaCredito();
    if (table.isEmpty())
        return values;
    Query row(u"SELECT * FROM %1 WHERE Id_Declaracao = ?"_s.arg(table), {gDeclaracao.Id_Declaracao});
    for (int i = 0, n = row.next() ? row.columnCount() : 0; i < n; ++i)
        values.append(row.value(i));
    return values;
}

void update(void (*part)(Recordset &, const Credito &))
{
    const Credito *credit = openCredit();
    if (!credit)
        return;
    Recordset row({RetornaTabelaCredito(), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}, {}});
    if (row.isEmpty())
        return;
    row.edit();
    part(row, *credit);
    row.update();
}

} // namespace

void AtualizaCreditoUtilizado()
{
    Transaction transaction;
    const QVariantList before = creditRow();
    update(use);
    if (!gDeclaracao.acaoJudicial())
        for (const RecalculoCredito *credit : gTabela<RecalculoCredito>)
            if (Contem(credit->tipos, gDeclaracao.Co_Tipo_Credito))
                credit->recalcula();
    update(balance);
    // New Selic rates change what was verified, and delivered, too.
    if (creditRow() != before)
        AnotaAlteracao();
    transaction.commit();
}
