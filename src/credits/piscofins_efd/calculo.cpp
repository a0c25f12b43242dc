#include "piscofins_efd.h"

#include "framework/registros.h"
#include "platform/data/Recordset.h"

namespace {

Money soma(FichaEFD ficha, const char *column, const Row &balance, const QString &month = {},
           decltype(UsadoPelaSucessora) *sum = SomaCampoTabela)
{
    QString condition = u"Id_Sequencia_PAI = ?"_s;
    QVariantList values = {balance.integer("Id_Sequencia_PAI")};
    if (!month.isEmpty()) {
        condition += u" AND In_Mes_Apuracao = ?"_s;
        values.append(month);
    }
    return sum(TabelaEFD(ficha), QString::fromLatin1(column), condition, values);
}

// Shares are rounded for each month, so that the amounts shown add up.
void calculaMes(Recordset &balance, int month, Money share)
{
    const QByteArray end = "_Mes" + QByteArray::number(month);
    const QString code = MesDoPeriodo(month);
    const Money assessed = soma(BaseLegal, "Va_Credito" + end, balance);
    const Money deducted = soma(Deducoes, "Va_Deducao", balance, code);
    const Money offset = soma(Compensacoes, "Va_Compensado", balance, code);
    const Money left = assessed - deducted - offset;
    const Money used = soma(Deducoes, "Va_Deducao", balance, code, UsadoPelaSucessora)
        + soma(Compensacoes, "Va_Compensado", balance, code, UsadoPelaSucessora);
    const Money transferred = ParteDaSucessora(left, used, share);
    balance.setValue("Va_Credito" + end, assessed);
    balance.setValue("Va_Parcela_Credito_Deducao" + end, deducted);
    balance.setValue("Va_Parcela_Credito_Compensacao" + end, offset);
    balance.setValue("Va_Saldo_Passivel" + end, left);
    balance.setValue("Va_Percentual_Evento" + end, share);
    balance.setValue("Va_Saldo_Passivel_Evento" + end, transferred);
    if (UtilizadoCalculado())
        balance.setValue("Va_Credito_Utilizado" + end, gCredito.deCisao() ? transferred : left);
}

void calculaSaldos()
{
    gBancoDados.execute(
        u"INSERT INTO %1 (Id_Declaracao, Id_Sequencia_PAI) SELECT Id_Declaracao, Id_Sequencia FROM %2 AS A "
        "WHERE Id_Declaracao = ? AND NOT EXISTS (SELECT 1 FROM %1 WHERE Id_Sequencia_PAI = A.Id_Sequencia)"_s
            .arg(TabelaEFD(SaldoCredito), TabelaEFD(CreditoApurado)), {gDeclaracao.Id_Declaracao});
    Recordset balance({TabelaEFD(SaldoCredito), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}, {}});
    for (bool more = balance.first(); more; more = balance.next()) {
        const Money share = Money::fromDouble(
            RetornaCampo(TabelaEFD(CreditoApurado), u"Va_Percentual_Transferido"_s, u"Id_Sequencia = ?"_s,
                         {balance.integer("Id_Sequencia_PAI")}).toDouble());
        balance.edit();
        const int months = int(MesesDoPeriodo().size());
        for (int month = 1; month <= months; ++month)
            calculaMes(balance, month, share);
        for (const QByteArray line : {"Va_Credito", "Va_Parcela_Credito_Deducao", "Va_Parcela_Credito_Compensacao",
                                      "Va_Saldo_Passivel", "Va_Saldo_Passivel_Evento", "Va_Credito_Utilizado"})
            balance.setValue(line + "_Total",
                balance.money(line + "_Mes1") + balance.money(line + "_Mes2") + balance.money(line + "_Mes3"));
        balance.setValue("Va_Percentual_Evento_Total", share);
        balance.update();
    }
}

// Each assessed credit shows the totals of its balance, and so does the consolidation, in the order of the codes.
void calculaTotais()
{
    const auto run = [](QString sql) {
        sql.replace(u"%1"_s, TabelaEFD(CreditoApurado)).replace(u"%2"_s, TabelaEFD(SaldoCredito))
            .replace(u"%3"_s, TabelaEFD(Consolidacao));
        gBancoDados.execute(sql, {gDeclaracao.Id_Declaracao});
    };
    run(u"UPDATE %1 SET Va_Total_Credito = S.Va_Credito_Total, Va_Total_Deducao = S.Va_Parcela_Credito_Deducao_Total, "
        "Va_Total_Compensacao = S.Va_Parcela_Credito_Compensacao_Total, Va_Saldo_Credito = S.Va_Saldo_Passivel_Total, "
        "Va_Total_Utilizado = S.Va_Credito_Utilizado_Total "
        "FROM %2 AS S WHERE S.Id_Sequencia_PAI = %1.Id_Sequencia AND %1.Id_Declaracao = ?"_s);
    run(u"DELETE FROM %3 WHERE Id_Declaracao = ?1 "
        "AND Co_Credito_Apurado NOT IN (SELECT Co_Credito_Apurado FROM %1 WHERE Id_Declaracao = ?1)"_s);
    run(u"INSERT INTO %3 (Id_Declaracao, Co_Tipo_Credito, Co_Credito_Apurado) "
        "SELECT DISTINCT Id_Declaracao, Co_Tipo_Credito, Co_Credito_Apurado FROM %1 WHERE Id_Declaracao = ?1 "
        "AND Co_Credito_Apurado NOT IN (SELECT Co_Credito_Apurado FROM %3 WHERE Id_Declaracao = ?1)"_s);
    run(u"UPDATE %3 SET N = S.N, Va_Total_Credito = S.Va_Credito_Total, "
        "Va_Total_Deducao = S.Va_Parcela_Credito_Deducao_Total, "
        "Va_Total_KELTA_Anterior = S.Va_Parcela_Credito_Compensacao_Total, "
        "Va_Total_Saldo_Credito = S.Va_Saldo_Passivel_Total, Va_Total_Saldo_Cisao = S.Va_Saldo_Passivel_Evento_Total, "
        "Va_Total_Credito_Utilizado = S.Va_Credito_Utilizado_Total "
        "FROM (SELECT A.Co_Credito_Apurado AS Codigo, row_number() OVER (ORDER BY A.Co_Credito_Apurado) AS N, B.* "
        "FROM %1 AS A JOIN %2 AS B ON B.Id_Sequencia_PAI = A.Id_Sequencia WHERE A.Id_Declaracao = ?1) AS S "
        "WHERE %3.Id_Declaracao = ?1 AND %3.Co_Credito_Apurado = S.Codigo"_s);
}

void calculaCredito()
{
    const auto total = [](const char *column) {
        return std::max(Money(), SomaCampoTabela(TabelaEFD(Consolidacao), QString::fromLatin1(column),
                                                 u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}));
    };
    Recordset credit({TabelaEFD(CreditoEFD), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}, {}});
    if (credit.isEmpty())
        return;
    const Money transferred = total("Va_Total_Saldo_Cisao");
    credit.edit();
    credit.setValue("Va_Credito", total("Va_Total_Credito"));
    credit.setValue("Va_Credito_Sucessora", transferred);
    if (gDeclaracao.declaracaoCompensacao()) {
        credit.setValue("Va_Credito_Data_Transmissao",
                        gCredito.deCisao() ? transferred : total("Va_Total_Saldo_Credito"));
    } else {
        const Money refund = gCredito.deCisao() ? transferred : total("Va_Total_Credito_Utilizado");
        credit.setValue("Va_Credito_Passivel_Ressarcimento", refund);
        credit.setValue("Va_Pedido_Ressarcimento", refund);
    }
    credit.update();
}

} // namespace

void RecalculaTotaisCreditoApurado()
{
    if (!CreditoCalculado())
        return;
    Transaction transaction;
    calculaSaldos();
    calculaTotais();
    calculaCredito();
    transaction.commit();
}
