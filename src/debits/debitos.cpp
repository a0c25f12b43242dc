#include "debitos.h"

#include "entry/credito_utilizado.h"
#include "framework/consultas.h"
#include "framework/registros.h"

void DebitoIncluido(qint64 idDebito)
{
    gBancoDados.execute(u"UPDATE DECLARACAO SET In_Compensacao = '0', "
                        "Nu_Ordem_Entrada_Debito = Nu_Ordem_Entrada_Debito + 1 WHERE Id_Declaracao = ?"_s,
                        {gDeclaracao.Id_Declaracao});
    gBancoDados.execute(u"UPDATE DEBITO SET Nu_Ordenacao_Debito = (SELECT Nu_Ordem_Entrada_Debito FROM DECLARACAO "
                        "WHERE Id_Declaracao = DEBITO.Id_Declaracao) WHERE Id_Debito = ?"_s, {idDebito});
    AtualizaCreditoUtilizado();
}

void DebitoAlterado() { AtualizaCreditoUtilizado(); }

void DebitoExcluido()
{
    gBancoDados.execute(u"UPDATE DECLARACAO SET In_Compensacao = '0' WHERE Id_Declaracao = ?"_s,
                        {gDeclaracao.Id_Declaracao});
    AtualizaCreditoUtilizado();
}

bool SomaDebitosDeclaracao(Money total, qint64 idDebito)
{
    if (!gDeclaracao.declaracaoCompensacao())
        return true;
    const Money others = SomaCampoTabela(u"DEBITO"_s, u"Va_Total_Debito + Va_Total_Compensado"_s,
                                         u"Id_Declaracao = ? AND Id_Debito <> ?"_s,
                                         {gDeclaracao.Id_Declaracao, idDebito});
    return others + total <= MaxMoney;
}
