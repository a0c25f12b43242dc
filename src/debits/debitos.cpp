#include "debitos.h"

#include "credito_utilizado.h"
#include "framework/consultas.h"
#include "framework/registros.h"

namespace {

// Copies the columns that the row has, but the keys.
void copy(const Row &from, Recordset &to)
{
    for (const Column &column : gBancoDados.columns(u"DEBITO"_s))
        if (column.name != "Id_Debito" && column.name != "Id_Declaracao" && from.has(column.name))
            to.setValue(column.name, from.value(column.name));
}

Recordset stored(qint64 idDebito)
{
    return Recordset({u"DEBITO"_s, u"Id_Debito = ? AND Id_Declaracao = ?"_s, {idDebito, gDeclaracao.Id_Declaracao}, {}});
}

} // namespace

qint64 GravaNovoDebito(const Row &dados)
{
    Transaction transaction;
    gBancoDados.execute(u"UPDATE DECLARACAO SET Nu_Ordem_Entrada_Debito = Nu_Ordem_Entrada_Debito + 1, In_Compensacao = '0' "
                        "WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    const double order = gBancoDados.value(u"SELECT Nu_Ordem_Entrada_Debito FROM DECLARACAO WHERE Id_Declaracao = ?"_s,
                                           {gDeclaracao.Id_Declaracao}).toDouble();
    Recordset debit = stored(0);
    debit.addNew();
    copy(dados, debit);
    debit.setValue("Id_Declaracao", gDeclaracao.Id_Declaracao);
    debit.setValue("Nu_Ordenacao_Debito", order);
    debit.update();
    AtualizaCreditoUtilizado();
    transaction.commit();
    gDeclaracao.Nu_Ordem_Entrada_Debito = order;
    return debit.lastModified();
}

void GravaDebito(qint64 idDebito, const Row &dados)
{
    Transaction transaction;
    Recordset debit = stored(idDebito);
    debit.edit();
    const QVariant order = debit.value("Nu_Ordenacao_Debito");
    copy(dados, debit);
    debit.setValue("Nu_Ordenacao_Debito", order);
    debit.update();
    AtualizaCreditoUtilizado();
    transaction.commit();
}

void ApagaDebito(qint64 idDebito)
{
    Transaction transaction;
    Recordset debit = stored(idDebito);
    debit.remove();
    gBancoDados.execute(u"UPDATE DECLARACAO SET In_Compensacao = '0' WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    AtualizaCreditoUtilizado();
    transaction.commit();
}

bool SomaDebitosDeclaracao(Money total, qint64 idDebito)
{
    if (!gDeclaracao.declaracaoCompensacao())
        return true;
    Money before;
    if (idDebito != 0)
        before = SomaCampoTabela(u"DEBITO"_s, u"Va_Total_Debito + Va_Total_Compensado"_s, u"Id_Debito = ?"_s, {idDebito});
    return SomaDebitosDocumento() - before + total <= MaxMoney;
}

Recordset::Source DebitosDoGrupo(const QString &grupo)
{
    return {u"DEBITO"_s, u"Id_Declaracao = ? AND In_Grupo_Tributo = ?"_s, {gDeclaracao.Id_Declaracao, grupo},
            u"Nu_CNPJ, Co_Receita, In_Ano_Apuracao, In_Trimestre_Apuracao, In_Mes_Apuracao, In_Dia_Apuracao"_s};
}
