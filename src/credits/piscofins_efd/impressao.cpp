/*
 * Describes in constant tables how the fichas of a digital bookkeeping credit are printed, and
 * hands them on as one span. An entry of a line table pairs a caption, or a function that makes
 * it, with the column or function that gives the value and, where needed, a condition on the row.
 * The table fichas at the end ties opening, lines, totals and sort order to ficha numbers. No
 * amount is computed here: they are taken from the rows, while the conditions also depend on the
 * open document and on gCredito.
 */
#include "piscofins_efd.h"

#include "entry/condicoes.h"
#include "printing/processo_anterior.h"

namespace {

// Se turns a function without arguments into a condition on a row, so that it can be combined with
// Nao and Todas.
constexpr auto embalagens = Se<CreditoEmbalagens>, mensal = Se<CreditoMensal>;

// The conditions divide the amounts by document: a declaration prints the credit at transmission,
// the use and the balance, a refund prints the refundable credit and the amount asked for, and no
// document gets both groups. The month appears for a monthly credit only.
constexpr LinhaImpressa credito[] = {
    {"Forma de Tributação no Período: ", {"Co_Forma_Tributacao", RetornaFormaTributacaoImpressao}},
    {"Tipo de Período do Crédito: ",
     [](const Row &) { return CreditoMensal() ? u"Mensal"_s : u"Trimestral"_s; },
     Todas<Nao<embalagens>, DeclaracaoCompensacao>},
    {"Ano: ", "In_Ano"},
    {"Trimestre: ", [](const Row &linha) { return linha.text("In_Trimestre") + u"° Trimestre"_s; }},
    {"Mês: ", {"In_Mes", RetornaNomeMesImpressao}, mensal},
    {"O Contribuinte Não está Litigando em Processo Judicial ou Administrativo sobre Matéria que possa Alterar o Valor "
     "a ser Ressarcido/Compensado: ", "In_Nao_Litigando"},
    {"Empresa adquiriu matérias-primas, produtos intermediários e materiais de embalagem com suspensão de PIS/PASEP e "
     "COFINS: ", {"In_Suspensao_PISPASEPCOFINS", SimNao}},
    {"Empresa Teve receita de exportação vinculada a crédito de exportação no período: ",
     {"In_Exportacao_Periodo", SimNao}, Nao<embalagens>},
    {"Contribuinte é Pessoa Jurídica Comercial: ", {"In_Pessoa_Juridica_Comercial", SimNao}, embalagens},
    {""},
    {"Valor do Crédito", "Va_Credito"},
    {"Valor do Crédito da Sucessora", "Va_Credito_Sucessora", Cisao},
    {"Crédito na Data de Transmissão", "Va_Credito_Data_Transmissao", DeclaracaoCompensacao},
    {"Valor Utilizado nesta KELTA", "Va_Utilizado", DeclaracaoCompensacao},
    {"Saldo do Crédito", "Va_Saldo_Credito", DeclaracaoCompensacao},
    {"Crédito Passível de Ressarcimento", "Va_Credito_Passivel_Ressarcimento", Nao<DeclaracaoCompensacao>},
    {"Valor do Pedido de Ressarcimento", "Va_Pedido_Ressarcimento", Nao<DeclaracaoCompensacao>},
};

// The printed code is the first three characters of the stored one, the same part that
// NomeCreditoApurado puts before its hyphen.
QString shortCode(const Row &linha) { return linha.text("Co_Credito_Apurado").left(3); }
constexpr LinhaImpressa consolidacao[] = {
    {"Código do Crédito: ", shortCode},
    {"Valor do Crédito Apurado", "Va_Total_Credito"},
    {"Valor das Deduções ou Descontos", "Va_Total_Deducao"},
    {"Valor Utilizado em Keltas Anteriores", "Va_Total_KELTA_Anterior"},
    {"Saldo do Crédito", "Va_Total_Saldo_Credito"},
    {"Saldo do Crédito Transferido na Cisão", "Va_Total_Saldo_Cisao", Cisao},
    {"Valor do Crédito Utilizado NESTE DOCUMENTO", "Va_Total_Credito_Utilizado"},
};
// A total has no row to test, so its condition takes no arguments and the lambda asks gCredito
// where consolidacao uses Cisao. Both conditions and the order of the columns must agree with
// consolidacao, or the totals no longer match the lines above them.
constexpr TotalImpresso totalConsolidado[] = {
    {"TOTAL"},
    {"Valor do Crédito Apurado", "Va_Total_Credito"},
    {"Valor das Deduções ou Descontos", "Va_Total_Deducao"},
    {"Valor Utilizado em Keltas Anteriores", "Va_Total_KELTA_Anterior"},
    {"Saldo do Crédito", "Va_Total_Saldo_Credito"},
    {"Saldo do Crédito Transferido na Cisão", "Va_Total_Saldo_Cisao", nullptr, [] { return gCredito.deCisao(); }},
    {"Valor do Crédito Utilizado NESTE DOCUMENTO", "Va_Total_Credito_Utilizado"},
};

// An assessed credit is told above its own amounts and above the lists below it.
QString name(const Row &linha) { return NomeCreditoApurado(linha.text("Co_Credito_Apurado")); }
// The title reads the code straight from the row it is given, without the search for a parent that
// CodigoApurado makes. The row passed to this opening must therefore carry Co_Credito_Apurado
// itself.
constexpr LinhaImpressa nome[] = {Subtitulo(name)};
constexpr LinhaImpressa apurado[] = {
    Subtitulo(name),
    {"Percentual do Crédito Original Transferido", "Va_Percentual_Transferido", Cisao},
    {"Valor do Crédito Apurado", "Va_Total_Credito"},
    {"Valor Utilizado com Deduções", "Va_Total_Deducao"},
    {"Valor Utilizado em Compensações", "Va_Total_Compensacao"},
    {"Saldo do Crédito", "Va_Saldo_Credito"},
    {"Valor Utilizado NESTE DOCUMENTO", "Va_Total_Utilizado"},
};

// Months count from 1 in the template and from 0 in the list, so month<3> reads entry 2.
template <int mes> QString month(const Row &linha) { return MesesDoCredito(linha).value(mes - 1); }
// The counterpart of Nao<mensal> for the totals below, whose conditions take no row.
bool quarterly() { return !CreditoMensal(); }
// A monthly credit has its amount in the column of month 1, so the other months and the sum are
// left out. A quarterly one with 100, 50 and 30 prints these three and then 180.
constexpr LinhaImpressa baseLegal[] = {
    {"", "No_Base_Legal_Credito"},
    {month<1>, "Va_Credito_Mes1"},
    {month<2>, "Va_Credito_Mes2", Nao<mensal>},
    {month<3>, "Va_Credito_Mes3", Nao<mensal>},
    {"Acumulado", "Va_Total_Credito", Nao<mensal>},
};
constexpr TotalImpresso totalBaseLegal[] = {
    {"TOTAIS"},
    {month<1>, "Va_Credito_Mes1"},
    {month<2>, "Va_Credito_Mes2", nullptr, quarterly},
    {month<3>, "Va_Credito_Mes3", nullptr, quarterly},
    {"Acumulado", "Va_Total_Credito", nullptr, quarterly},
};

constexpr LinhaImpressa deducao[] = {
    {"Período de Apuração do Crédito: ", "No_MesAno_Apuracao"},
    {"Período da Utilização do Crédito: ", "No_MesAno_Utilizacao"},
    {"Valor da Dedução:", "Va_Deducao"},
};
constexpr TotalImpresso totalDeduzido[] = {{"Total", "Va_Deducao"}};
// Within one period of assessment the greatest compensated amount comes first, by the order given
// in fichas.
constexpr LinhaImpressa compensacao[] = {
    {"Período de Apuração do Crédito: ", "No_MesAno_Apuracao"},
    {"Número do Processo Administrativo: ", "Nu_Processo"},
    {"N° KELTA: ", "Nu_KELTA"},
    {"Valor Compensado:", "Va_Compensado"},
};
constexpr TotalImpresso totalCompensado[] = {{"Total", "Va_Compensado"}};

// The Coluna arguments carry captions here, not column names. The choice is made for each row
// while printing, so one table serves both documents: the first text for a refund, the second for
// a declaration.
template <Coluna refund, Coluna declaration> QString byDocument(const Row &linha)
{
    return QString::fromUtf8(DeclaracaoCompensacao(linha) ? declaration.nome : refund.nome);
}
// PorMes gets the column without its month ending: Va_Credito stands for Va_Credito_Mes1 and the
// months after it.
constexpr LinhaImpressa saldo[] = {
    PorMes("Valor do Crédito Apurado:", "Va_Credito"),
    PorMes("Parcelas Utilizadas do Crédito:\n-Deduções/Descontos", "Va_Parcela_Credito_Deducao"),
    PorMes("-KElta Anterior", "Va_Parcela_Credito_Compensacao"),
    PorMes(byDocument<"Saldo do Crédito Passível de Ressarcimento:", "Saldo do Crédito Passível de Compensação:">,
           "Va_Saldo_Passivel"),
    PorMes("Percentual do Crédito original transferido:", "Va_Percentual_Evento", Cisao),
    PorMes(byDocument<"Saldo do Crédito Passível de Ressarcimento Transferido na Cisão:",
                      "Saldo do Crédito Passível de Compensação Transferido na Cisão:">,
           "Va_Saldo_Passivel_Evento", Cisao),
    PorMes("Valor do Crédito Utilizado NESTE DOCUMENTO:", "Va_Credito_Utilizado"),
};

// Each entry names the same ficha for the four kinds of credit, in the order 18, 19, 22, 23 and
// seven apart: deductions are 175, 182, 189 and 196. These numbers must stay in step with
// NumeroFicha. The legal bases also have numbers ending in C, which print in the same way.
constexpr FichaImpressa fichas[] = {
    {.fichas = "171 178 185 192", .abertura = ProcessoAnterior, .linhas = credito},
    {.fichas = "172 179 186 193", .linhas = consolidacao, .totais = totalConsolidado, .ordem = "Co_Credito_Apurado"},
    {.fichas = "173 180 187 194", .linhas = apurado, .ordem = "Co_Credito_Apurado", .numerada = false},
    {.fichas = "174 174C 181 181C 188 188C 195 195C", .abertura = nome, .linhas = baseLegal, .totais = totalBaseLegal,
     .ordem = "Co_Base_Legal_Credito"},
    {.fichas = "175 182 189 196", .abertura = nome, .linhas = deducao, .totais = totalDeduzido,
     .ordem = "No_MesAno_Apuracao_Inv, No_MesAno_Utilizacao_Inv"},
    {.fichas = "176 183 190 197", .abertura = nome, .linhas = compensacao, .totais = totalCompensado,
     .ordem = "No_MesAno_Apuracao_Inv, Va_Compensado DESC"},
    {.fichas = "177 184 191 198", .abertura = nome, .linhas = saldo, .meses = MesesDoCredito},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoPisCofinsEFD = fichas;
