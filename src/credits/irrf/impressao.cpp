/*
 * Lays out the printed pages for the tax withheld. Constant tables pair a label with a column and,
 * where needed, with a function that formats the value or a condition that decides whether the
 * line appears. The last table gives the header lines to forms 041 and 043, and the statement
 * lines with their total to 042 and 044.
 */
#include "irrf.h"

#include "framework/consultas.h"
#include "framework/registros.h"
#include "printing/processo_anterior.h"

namespace {

bool juros(const Row &) { return gDeclaracao.Co_Tipo_Credito == "06"; }
// Being the negation of juros, it holds for whatever type is not 06, so one of the two is true for
// a document. The type comes from gDeclaracao; the row merely fits the signature of a condition.
bool cooperativas(const Row &row) { return !juros(row); }
constexpr auto atualizado = Todas<cooperativas, DeclaracaoCompensacao>;

QString receita(const QString &codigo)
{
    return RetornaCampo(u"CB_RECEITA_IRRF"_s, u"No_Receita"_s, u"Co_Receita = ?"_s, {codigo});
}

// Va_Pedido_ou_Utilizado stands here three times, under conditions that exclude one another:
// cooperatives in a compensation, interest in a compensation, and a document that is no
// compensation. Keep them exclusive, or the amount prints twice.
constexpr LinhaImpressa credito[] = {
    {"Forma de Tributação do Lucro: ", {"Co_Forma_Tributacao", RetornaFormaTributacaoImpressao}, juros},
    {"Forma de Apuração: ", {"Co_Forma_Apuracao", RetornaFormaApuracaoImpressao},
     Todas<juros, Um<"Co_Forma_Apuracao", "01 02">>},
    ADireita("Trimestre: ",
             [](const Row &row) { return QString(row.text("In_Trimestre_Apuracao") + u"º Trimestre"_s); },
             Um<"Co_Forma_Apuracao", "02">),
    {"Ano-Calendário: ", "In_Ano_Apuracao"},
    {"Código da Receita/Denominação: ", {"Co_Receita", receita}},
    {""},
    {"Valor Original do Crédito Inicial", "Va_Credito_Inicial"},
    {"Valor Original do Crédito da Sucessora", "Va_Credito_Sucedida", Cisao},
    {"Crédito Original na Data de Transmissão", "Va_Credito"},
    {"Selic Acumulada", "Va_Selic_Acumulada", atualizado},
    {"Crédito Atualizado", "Va_Credito_Atualizado", atualizado},
    {"Total dos Débitos desta KELTA", "Va_Pedido_ou_Utilizado", atualizado},
    {"Total do Crédito Original Utilizado nesta KELTA", "Va_Total_Credito_Orig_Utilizado", atualizado},
    {"Saldo do Crédito Original", "Va_Saldo_Credito_Original", atualizado},
    {"Valor Utilizado nesta Declaração de Compensação", "Va_Pedido_ou_Utilizado", Todas<juros, DeclaracaoCompensacao>},
    {"Valor do Pedido de Restituição", "Va_Pedido_ou_Utilizado", Nao<DeclaracaoCompensacao>},
};
constexpr LinhaImpressa demonstrativo[] = {
    {"Mês: ", {"In_Mes_Apuracao", RetornaNomeMesImpressao}},
    {"CNPJ da Fonte Pagadora: ", "Nu_CNPJ_FontePagadora"},
    {"Valor do IR Retido", "Va_IRRF"},
};
constexpr TotalImpresso total[] = {{"Total", "Va_IRRF"}};

constexpr FichaImpressa fichas[] = {
    {.fichas = "041 043", .abertura = ProcessoAnterior, .linhas = credito},
    {.fichas = "042 044", .linhas = demonstrativo, .totais = total},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoIRRF = fichas;
