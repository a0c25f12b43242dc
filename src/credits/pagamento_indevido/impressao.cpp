/*
 * Lays out the printed pages of a credit from an undue payment, using constant tables of labels,
 * columns, formatters and conditions. Which header lines appear depends on the model of the
 * payment document and on whether the document is a compensation. Forms 026A and 026C share one
 * table of payment lines, while 026B and 026D have their own. The last table ties the lines to
 * their forms and sets the sort order.
 */
#include "framework/registros.h"
#include "printing/processo_anterior.h"

namespace {

bool numbered(const Row &linha) { return linha.text("Co_Tipo_Darf") == u"04"; }
// Whatever is neither 00 nor 04 counts as common, an empty model too.
bool common(const Row &linha) { return linha.text("Co_Tipo_Darf") != u"00" && !numbered(linha); }
// For a taxpayer of type 02, model 03 prints the year in place of the collection date; for another
// type the same model prints the date.
bool byYear(const Row &linha)
{
    return gDeclaracao.Co_Tipo_Contribuinte == "02" && linha.text("Co_Tipo_Darf") == u"03";
}

// Has the same groups as the entry mask: 12345678901234567 becomes 12.34.56789.0123456-7.
constexpr const char *mascaraDarf = "@@.@@.@@@@@.@@@@@@@-@";

// Model 04 prints document number and date; model 02 prints date, revenue code and tax group.
// Va_Pedido_ou_Utilizado has two labels under opposite conditions, so it appears once.
constexpr LinhaImpressa credito[] = {
    {"Modelo Documento de Arrecadação: ", {"Co_Tipo_Darf", RetornaTipoDarfImpressao},
     [](const Row &linha) { return linha.text("Co_Tipo_Darf") != u"00"; }},
    {"Exercício: ", "In_Exercicio", byYear},
    {"Número do Documento de Arrecadação: ", {"Nu_Darf_Numerado", mascaraDarf}, numbered},
    {"Data de Arrecadação: ", "Da_Arrecadacao",
     [](const Row &linha) { return numbered(linha) || (common(linha) && !byYear(linha)); }},
    {"Código da Receita: ", "Co_Receita", common},
    {"Grupo de Tributo: ", {"In_Grupo_Tributo", RetornaGrupoTributoImpressao}, common},
    {""},
    {"Valor Original do Crédito Inicial", "Va_Credito_Inicial"},
    {"Valor Original do Crédito da Sucessora", "Va_Credito_Sucedida", Cisao},
    {"Crédito Original na Data da Transmissão", "Va_Credito"},
    {"Valor do Pedido de Restituição", "Va_Pedido_ou_Utilizado", Nao<DeclaracaoCompensacao>},
    {"Selic Acumulada", "Va_Selic_Acumulada", DeclaracaoCompensacao},
    {"Crédito Atualizado", "Va_Credito_Atualizado", DeclaracaoCompensacao},
    {"Total dos débitos deste Documento", "Va_Pedido_ou_Utilizado", DeclaracaoCompensacao},
    {"Total do Crédito Original Utilizado neste Documento", "Va_Total_Credito_Orig_Utilizado", DeclaracaoCompensacao},
    {"Saldo do Crédito Original", "Va_Saldo_Credito_Original", DeclaracaoCompensacao},
};

// The length tells the kind of number: 14 digits for a CNPJ, 11 for a CPF. This needs numbers
// stored without punctuation; with another length neither line prints.
bool company(const Row &linha) { return linha.text("Nu_CPF_CNPJ_Pagamento").size() == 14; }
bool person(const Row &linha) { return linha.text("Nu_CPF_CNPJ_Pagamento").size() == 11; }

constexpr LinhaImpressa darf[] = {
    {"Período de Apuração: ", "Da_Periodo_Apuracao"},
    {"CNPJ: ", "Nu_CPF_CNPJ_Pagamento", company},
    {"CPF: ", "Nu_CPF_CNPJ_Pagamento", person},
    {"Código da Receita: ", "Co_Receita"},
    {"Nº de Referência: ", "Nu_Referencia"},
    {"Data de Vencimento: ", "Da_Vencimento"},
    {"Valor do Principal", "Va_Principal"},
    {"Valor da Multa", "Va_Multa"},
    {"Valor dos Juros", "Va_Juros"},
    {"Valor Total do DARF", "Va_Total"},
    {"Data de Arrecadação: ", "Da_Arrecadacao"},
};
constexpr LinhaImpressa darfSimples[] = {
    {"Período de Apuração: ", "Da_Periodo_Apuracao"},
    {"CNPJ: ", "Nu_CPF_CNPJ_Pagamento", company},
    {"CPF: ", "Nu_CPF_CNPJ_Pagamento", person},
    {"Código da Receita: ", "Co_Receita"},
    {"Valor da Receita Bruta Acumulada", "Va_Receita_Bruta"},
    {"Percentual", "Va_Percentual"},
    {"Valor do Principal", "Va_Principal"},
    {"Valor da Multa", "Va_Multa"},
    {"Valor dos Juros", "Va_Juros"},
    {"Valor Total do DARF", "Va_Total"},
    {"Data da Arrecadação: ", "Da_Arrecadacao"},
};
constexpr LinhaImpressa darfNumerado[] = {
    {"Número do Documento de Arrecadação: ", {"Nu_Darf_Numerado", mascaraDarf}},
    {"Data de Vencimento: ", "Da_Vencimento"},
    {"Data de Arrecadação: ", "Da_Arrecadacao"},
    {"Valor Total do DARF", "Va_Total_DARF"},
};

constexpr const char *ordem = "Da_Arrecadacao_Inv, Nu_CPF_CNPJ_Pagamento, Co_Receita";

// The title of 026A is a function because the table is constant while the tax group is known at
// run time, so the group is read when the title is asked for.
constexpr FichaImpressa fichas[] = {
    {.fichas = "025", .abertura = ProcessoAnterior, .linhas = credito},
    {.fichas = "026A", .linhas = darf, .ordem = ordem,
     .titulo = [] { return QString(u"Darf "_s + gCredito.Pagamento.Co_Grupo_Tributo); }},
    {.fichas = "026C", .linhas = darf, .ordem = ordem},
    {.fichas = "026B", .linhas = darfSimples, .ordem = ordem},
    {.fichas = "026D", .linhas = darfNumerado, .ordem = "Da_Arrecadacao_Inv, Nu_Darf_Numerado"},
};

} // namespace

// A const object at namespace scope is private to its file unless declared extern, so other files
// could not link to it without that word.
extern const std::span<const FichaImpressa> ImpressaoPagamentoIndevido = fichas;
