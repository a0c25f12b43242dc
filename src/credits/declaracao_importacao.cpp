/*
 * Describes the one ficha of this credit as constant tables: the entry header, the rules for its
 * amounts, the header check and the printed lines. The tables are local to the file, and
 * DeclaracaoImportacao gathers them into the one name that is visible outside. The ficha code 152
 * ties rules, check and printing together, so it has to stay the same in the three tables.
 */
#include "FamiliaCredito.h"

#include "condicoes_credito.h"
#include "printing/processo_anterior.h"
#include "verification/pendencias.h"

// The tax of an import declaration that was cancelled or rectified: one ficha (152) holds all of the credit.

namespace {

// The debits have a column of their own.
TipoCabecalho credito()
{
    return CabecalhoCreditoOriginal({
        .painel = "PicPagamento", .campo = "TDBNVa_Credito_Inicial", .coluna = "Va_Credito_Inicial",
        .rotulo = "Valor Original do Crédito Inicial", .colunaDebitos = "Va_Total_Debitos"}, {});
}

// For taxpayer type "03" the && stops before the row is read, so a zero Selic passes there without
// a message; for other types a zero is told.
bool semSelic(const Row &row)
{
    return gDeclaracao.Co_Tipo_Contribuinte != "03" && Zerado<"Va_Selic_Acumulada">(row);
}
constexpr Regra valores[] = {
    Encerra(Nao<DeclaracaoCompensacao>),
    SelicExcessiva,
    {"1520010", Zerado<"Va_Credito_Inicial">, "Va_Credito_Inicial"},
    {"1520020", Zerado<"Va_Credito">, "Va_Credito"},
    {"1520030", Maior<"Va_Credito", "Va_Credito_Inicial">, "Va_Credito"},
    {"1520040", AcimaDoAtualizado<"Va_Total_Debitos">, "Va_Credito"},
    {"1520050", AcimaDaParte<"Va_Credito_Inicial", "Va_Credito">, "Va_Credito"},
    {"1520070", InteiroMasUsado<"Va_Credito_Inicial">, "Va_Credito", Prossegue},
    {"1520060", semSelic, "Va_Selic_Acumulada"},
};

// Va_Credito_Sucedida has Cisao as its condition, while the other lines stand without one.
constexpr LinhaImpressa linhas[] = {
    {"Valor Original do Crédito Inicial", "Va_Credito_Inicial"},
    {"Valor Original do Crédito da Sucessora", "Va_Credito_Sucedida", Cisao},
    {"Crédito Original na Data da Transmissão", "Va_Credito"},
    {"Selic Acumulada", "Va_Selic_Acumulada"},
    {"Crédito Atualizado", "Va_Credito_Atualizado"},
    {"Total dos débitos desta KELTA", "Va_Total_Debitos"},
    {"Total do Crédito Original Utilizado nesta KELTA", "Va_Total_Credito_Orig_Utilizado"},
    {"Saldo do Crédito Original", "Va_Saldo_Credito_Original"},
};

constexpr FormaPorNome formas[] = {{"frmInfCredDICancelRetif", Cabecalho<credito>}};
constexpr RegrasFicha regras[] = {{"152", valores}};
constexpr Verificacao verificacoes[] = {{"152", VerificaCabecalho}};
constexpr FichaImpressa impressas[] = {{.fichas = "152", .abertura = ProcessoAnterior, .linhas = linhas}};

} // namespace

extern const FamiliaCredito DeclaracaoImportacao{
    .formas = formas, .regras = regras, .verificacoes = verificacoes, .impressas = impressas};
