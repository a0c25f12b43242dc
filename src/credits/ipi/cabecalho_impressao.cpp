/*
 * Lays out the printed pages of the normal credit (010) and the residual one (101) as tables of
 * label, column and condition. Both pages begin with the same lines on the establishment and its
 * assessment and then go on with their own amounts. The conditions follow the choices of the entry
 * form: kind of taxpayer, earlier use, split, kind of document and quarter. Only
 * ImpressaoCreditoIPI is visible outside, and CabecalhoIPI takes it up.
 */
#include "cabecalho.h"

#include "entry/condicoes.h"
#include "printing/processo_anterior.h"

namespace {

constexpr auto pedido = Se<&TipoDeclaracao::pedidoRessarcimento>, contribuinte = Se<ContribuinteIPI>;
constexpr auto matriz = Nao<contribuinte>;
// Together with matriz these divide the credits into three groups without overlap: a taxpayer
// before an earlier use, a taxpayer after one, and a head office that pays no IPI. The lines of
// amounts rely on this to print one label per amount.
constexpr auto dosLivros = Todas<contribuinte, Nao<UsoAnterior>>, informado = Todas<contribuinte, UsoAnterior>;

// How the tax was assessed is told where the document holds the books.
bool quarterIn(int from, int to) { return TrimestreCreditoIPI() >= from && TrimestreCreditoIPI() <= to; }
// The three tests must all hold, and an earlier process number in the row is enough to drop the
// lines on the assessment.
template <int from, int to> bool Apuracao(const Row &row)
{
    return contribuinte(row) && row.text("Nu_ProcAdm_Anterior").isEmpty() && quarterIn(from, to);
}
// Both ends belong to the range. ate20043 includes em2004, so the lines for 2004 come in addition
// to the general older ones, and 20044 starts the newer set. The upper end 99994 is the last
// quarter of a four-digit year.
constexpr auto ate20043 = Apuracao<0, 20043>, em2004 = Apuracao<20041, 20043>, desde20044 = Apuracao<20044, 99994>;
constexpr auto microempresa = Marcado<"In_IPI_MeEPP">;
// Turns one stored choice into a yes or no for each option. With "2" in the column, the line for
// "1" prints NÃO and the line for "2" prints SIM; an empty column gives NÃO on both.
template <Coluna coluna, Coluna codigo> QString Escolhida(const Row &row)
{
    return row.text(coluna.nome) == QLatin1String(codigo.nome) ? u"SIM"_s : u"NÃO"_s;
}
QString quarter(const Row &row) { return row.text("In_Trimestre_Apuracao") + u"° Trimestre"_s; }

// The same label serves two lines, one for each of the columns that hold the choice. Their
// quarters do not overlap, so it prints at most once.
constexpr char decendial[] = "Apuração Decendial do IPI no Trimestre-Calendário do Crédito: ";

// The lines print in this order. The months depend on the microempresa mark as well as on the
// quarter, since they mean nothing without it. The empty label at the end sets the amounts apart.
constexpr LinhaImpressa credito[] = {
    {"CNPJ do Estabelecimento Detentor do Crédito: ", "Nu_CNPJ_Estabelecimento"},
    {"Trimestre-Calendário: ", quarter},
    ADireita("Ano: ", "In_Ano_Apuracao"),
    {"Estabelecimento tinha condição de Matriz perante o CNPJ no P.A. do Crédito: ", "In_EhMatriz"},
    {"Matriz Contribuinte do IPI no Trimestre-Calendário do Crédito: ", "In_Matriz_IPI"},
    {"Empresa não Optante pelo Simples no Trimestre-Calendário do Crédito: ", "In_Optante_Simples"},
    {"O Contribuinte não está Litigando em Processo Judicial ou Administrativo sobre Matéria "
     "que possa Alterar o Valor a ser Ressarcido: ", "In_Litigando"},
    {decendial, Escolhida<"In_IPI_Dec_Mensal", "1">, desde20044},
    {"Apuração Mensal do IPI no Trimestre-Calendário do Crédito: ", Escolhida<"In_IPI_Dec_Mensal", "2">, desde20044},
    {"Microempresa ou EPP desenquadrada no Trimestre-Calendário: ", "In_IPI_MeEPP", desde20044},
    {"Mês de Desenquadramento: ", {"In_Mes_Desenquadramento", RetornaNomeMesImpressao},
     Todas<desde20044, microempresa>},
    {decendial, Escolhida<"In_IPI_Dec_Quinz", "1">, em2004},
    {"Apuração Quinzenal do IPI no Trimestre-Calendário do Crédito: ", Escolhida<"In_IPI_Dec_Quinz", "2">, em2004},
    {"Microempresa ou EPP: ", "In_IPI_MeEPP", ate20043},
    {"Último Mês com Apuração Mensal: ", {"In_Mes_Apuracao_IPI", RetornaNomeMesImpressao},
     Todas<ate20043, microempresa>},
    {""},
};

constexpr char passivel[] = "Valor Passível de Ressarcimento", aposCisao[] = "Valor Disponível do Crédito Após Cisão";
// Va_Credito appears under several labels, but their conditions exclude one another, so it prints
// at most once. From the books it stands before the balance in a request and after it in a
// declaration, and it prints only after a split. Where it was used before, it prints with or
// without one.
constexpr LinhaImpressa valores[] = {
    {"Saldo Credor RAIPI Ajustado", "Va_SC", dosLivros},
    {"Saldo Credor de IPI Passível de Ressarcimento", "Va_LC", dosLivros},
    {"Menor Saldo Credor Ajustado", "Va_MSC", dosLivros},
    {aposCisao, "Va_Credito", Todas<dosLivros, pedido, Cisao>},
    {passivel, "Va_Saldo", dosLivros},
    {aposCisao, "Va_Credito", Todas<dosLivros, Nao<pedido>, Cisao>},

    {"Valor Passível de Ressarcimento Apurado no Documento Inicial", "Va_Saldo", informado},
    {"Valor Disponível do Crédito Após Cisão/Utilização Anterior", "Va_Credito", Todas<informado, Cisao>},
    {"Valor Disponível do Crédito Após Utilização Anterior", "Va_Credito", Todas<informado, Nao<Cisao>>},

    {"Crédito Presumido do IPI no Trimestre", "Va_Saldo", matriz},
    {"Crédito Presumido do IPI Após Cisão", "Va_Credito", Todas<matriz, Nao<UsoAnterior>, Cisao>},
    {"Crédito Presumido do IPI Após Cisão/Compensações/Pedidos Anteriores", "Va_Credito",
     Todas<matriz, UsoAnterior, Cisao>},
    {"Crédito Presumido do IPI Após Compensações/Pedidos Anteriores", "Va_Credito",
     Todas<matriz, UsoAnterior, Nao<Cisao>>},

    {"Valor do Pedido de Ressarcimento", "Va_Pedido_ou_Utilizado", pedido},
    {"Valor Utilizado nesta Declaração de Compensação", "Va_Pedido_ou_Utilizado", Nao<pedido>},
    {"Saldo a ser Ressarcido/Utilizado em Futuras Compensações", "Va_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes",
     Nao<pedido>},
};

// Strictly above zero, as in the note of the entry form, so a residual of zero prints no reminder.
bool asksForMore(const Row &row) { return row.money("Va_Resid_Pedido_Ressarcimento_Residual") > Money(); }
// The last two entries have no column: they are a blank line and a sentence, and they appear
// together or not at all.
constexpr LinhaImpressa residuais[] = {
    {"Valor do Crédito Apurado", "Va_Resid_Credito_Apurado"},
    {"Valor do Crédito após Cisão", "Va_Resid_Credito_Apurado_Apos_Cisao"},
    {"ZUN com Estorno de Créditos", "Va_Resid_Pedidos_Ressarcimento_Transmitidos"},
    {"KELTA com Estorno de Créditos", "Va_Resid_Declaracoes_Compensacao_Transmitidas"},
    {"Utilização com Débitos de IPI", "Va_Resid_Utilizacao_com_Debitos_IPI"},
    {"ZUN (Residual)", "Va_Resid_Pedido_Ressarcimento_Residual"},
    {"Valor Total dos ZUN", "Va_Resid_Total_Pedidos_Ressarcimento"},
    {"KELTA sem Estorno de Créditos", "Va_Resid_Kelta_Vinculadas_Zun_Nao_Ressarcidos"},
    {"Saldo do Crédito", "Va_Resid_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes"},
    {"", {}, asksForMore},
    {"O valor do Pedido de Ressarcimento (Residual) deverá ser estornado no Livro RAIPI na data "
     "de transmissão desse documento.", {}, asksForMore},
};

// The codes must match those of the checks in CabecalhoIPI. The opening and the first block are
// shared, so a change to credito shows on both pages.
constexpr FichaImpressa fichas[] = {
    {.fichas = "010", .abertura = ProcessoAnterior, .linhas = credito, .depois = valores},
    {.fichas = "101", .abertura = ProcessoAnterior, .linhas = credito, .depois = residuais},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoCreditoIPI = fichas;
