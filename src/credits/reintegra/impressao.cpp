#include "framework/registros.h"
#include "printing/processo_anterior.h"
#include "reintegra.h"

namespace {

constexpr LinhaImpressa credito[] = {
    {"Ano: ", "In_Ano"},
    {"Trimestre: ", [](const Row &row) { return QString(row.text("In_Trimestre") + u"° Trimestre"_s); }},
    {"O Contribuinte Não está Litigando em Processo Judicial ou Administrativo sobre Matéria que possa Alterar o Valor "
     "a ser Ressarcido/Compensado: ", "In_Nao_Litigando"},
    {""},
    {"Valor do Crédito", "Va_Credito"},
    {"Valor do Crédito da Sucessora", "Va_Credito_Sucessora", Cisao},
    {"Crédito na Data da Transmissão", "Va_Credito_Data_Transmissao", DeclaracaoCompensacao},
    {"Valor Utilizado nesta KELTA", "Va_Utilizado", DeclaracaoCompensacao},
    {"Saldo do Crédito", "Va_Saldo_Credito", DeclaracaoCompensacao},
    {"Valor do Pedido de Ressarcimento", "Va_Pedido_Ressarcimento", Nao<DeclaracaoCompensacao>},
};

// ---- Exported goods ----

constexpr ColunaImpressa bens[] = {
    {"Ordem", "N"},
    {"Código NCM", {"Co_NCM", "@@@@.@@.@@"}},
    {"Base de Cálculo Reintegra", "Va_BC_Reintegra"},
    {"Valor Reintegra", "Va_Reintegra"},
};
constexpr TotalImpresso totalBens[] = {
    {"Total Base de Cálculo Reintegra", "Va_BC_Reintegra"},
    {"Total do Valor Reintegra", "Va_Reintegra"},
};

bool duasDeclaracoes(const Row &) { return DuasDeclaracoes(); }
bool umaDeclaracao(const Row &) { return !DuasDeclaracoes(); }

template <auto &ficha> QString quantidade(const Row &) { return QString::number(ContaNotas(QLatin1String(ficha))); }
template <auto &ficha, ValorNota valor> QString soma(const Row &)
{
    return SomaNotas(valor, QLatin1String(ficha)).toString();
}
constexpr char direta[] = "129", venda[] = "132", ambas[] = "";
template <auto &ficha> constexpr LinhaImpressa quantas = {"Quantidade de Notas Fiscais", quantidade<ficha>};
template <auto &ficha> constexpr LinhaImpressa base = {"Total Base de Cálculo do Reintegra", soma<ficha, BaseDaNota>};
template <auto &ficha> constexpr LinhaImpressa total = {"Valor Total das Notas Fiscais", soma<ficha, TotalDaNota>};

constexpr LinhaImpressa declaracoesENotas[] = {
    {"DECLARO que, para TODOS os bens manufaturados identificados pela NCM nesta ficha, o custo total dos insumos "
     "importados NÃO ultrapassa o limite percentual do preço de exportação definido na legislação: ",
     "In_Perc_Nacional", umaDeclaracao},
    {"DECLARO que, para TODOS os bens identificados pela NCM nesta ficha, o custo total dos insumos importados NÃO "
     "ultrapassa o limite percentual do preço de exportação definido na legislação: ",
     "In_Perc_Nacional_Custo", duasDeclaracoes},
    {""},
    {"DECLARO que, para TODOS os bens identificados pela NCM nesta ficha, ocorreu a industrialização no País, assim "
     "considerada a ocorrência OBRIGATÓRIA de operação de transformação, beneficiamento, montagem, renovação ou "
     "recondicionamento: ", "In_Perc_Nacional_Industrializacao", duasDeclaracoes},
    Subtitulo("NF Exportação Direta - Reintegra"), quantas<direta>, base<direta>, total<direta>,
    Subtitulo("NF Venda a Comercial Exportadora - Reintegra"), quantas<venda>, base<venda>, total<venda>,
    Subtitulo("TOTAL"), quantas<ambas>, base<ambas>, total<ambas>,
};

// ---- Invoices and their export documents ----

constexpr ValorImpresso chave = {"Nu_Chave_Acesso_NF", "@@-@@@@-@@.@@@.@@@/@@@@-@@-@@-@@@.@@@.@@@.@@@.@@@.@@@.@@@-@"};
constexpr LinhaImpressa notaDireta[] = {
    {"Chave de Acesso da NFe: ", chave},
    {"CNPJ do Estabelecimento Emitente: ", "Nu_CNPJ_Emitente"},
    {"Mês/Ano da Emissão: ", "Da_Emissao_Ext"},
    {"Série/Subsérie: ", "Nu_Serie"},
    ADireita("Número da Nota Fiscal: ", "Nu_NotaFiscal"),
    {"Valor Total NF", "Va_Total_NF"},
    {"Valor Base Cálculo Reintegra", "Va_BC_Reintegra"},
};
constexpr LinhaImpressa notaVenda[] = {
    {"Chave de Acesso da NFe: ", chave},
    {"CNPJ do Estabelecimento Emitente: ", "Nu_CNPJ_Emitente"},
    {"Mês/Ano da Emissão: ", "Da_Emissao_Ext"},
    {"Série/Subsérie: ", "Nu_Serie"},
    ADireita("Número da Nota Fiscal: ", "Nu_NotaFiscal"),
    {"CNPJ da Empresa Comercial Exportadora: ", "Nu_CNPJ_ECE"},
    {"Valor Total NF", "Va_Total_NF_ECE"},
    {"Valor Base Cálculo Reintegra", "Va_BC_ECE"},
};
template <Coluna total, Coluna base> constexpr TotalImpresso totalNotas[] = {
    {"Total do Valor Total NF", total.nome},
    {"Total do Valor Base Cálculo Reintegra", base.nome},
};

// The invoice of the documents, where their ficha is printed alone
constexpr LinhaImpressa nota[] = {
    Subtitulo("Dados da Nota Fiscal"),
    {"Chave de Acesso da Nota Fiscal: ", chave},
    {"Mês/Ano da Emissão: ", "Da_Emissao_Ext"},
    {"CNPJ do Estabelecimento Emitente: ", "Nu_CNPJ_Emitente"},
    {"Série/Subsérie: ", "Nu_Serie"},
    ADireita("Número da Nota Fiscal: ", "Nu_NotaFiscal"),
    {""},
};

constexpr const char *declaracao = "@@@@@@@@@@/@";
constexpr ColunaImpressa de[] = {
    {"Ordem", "N"},
    {"Número do Registro de Exportação", {"Nu_Reg_Exp", "@@/@@@@@@@-@@@"}},
    {"Número da Declaração de Exportação", {"Nu_Decl_Exp", declaracao}},
};
constexpr ColunaImpressa dse[] = {
    {"Ordem", "N"}, {"Número da Declaração Simplificada de Exportação", {"Nu_Decl_Exp", declaracao}}};
constexpr ColunaImpressa due[] = {
    {"Ordem", "N"}, {"Número da Declaração Única de Exportação", {"Nu_Decl_Unica_Exp", "@@@@@@@@@@@@@/@"}}};

constexpr const char *ordemNotas = "Nu_CNPJ_Emitente, Da_Emissao, Nu_Serie, Nu_NotaFiscal";
constexpr FichaImpressa fichas[] = {
    {.fichas = "127", .abertura = UsoAnteriorInformado, .linhas = credito},
    {.fichas = "128", .colunas = bens, .totais = totalBens, .fecho = declaracoesENotas, .ordem = "Co_NCM"},
    {.fichas = "129", .linhas = notaDireta, .totais = totalNotas<"Va_Total_NF", "Va_BC_Reintegra">,
     .ordem = ordemNotas},
    {.fichas = "130", .abertura = nota, .colunas = de, .ordem = "Nu_Reg_Exp, Nu_Decl_Exp"},
    {.fichas = "131", .abertura = nota, .colunas = dse, .ordem = "Nu_Decl_Exp"},
    {.fichas = "139", .abertura = nota, .colunas = due, .ordem = "Nu_Decl_Unica_Exp"},
    {.fichas = "132", .linhas = notaVenda, .totais = totalNotas<"Va_Total_NF_ECE", "Va_BC_ECE">, .ordem = ordemNotas},
    {.fichas = "133", .abertura = nota, .colunas = de, .ordem = "Nu_Reg_Exp, Nu_Decl_Exp"},
    {.fichas = "134", .abertura = nota, .colunas = dse, .ordem = "Nu_Decl_Exp"},
    {.fichas = "140", .abertura = nota, .colunas = due, .ordem = "Nu_Decl_Unica_Exp"},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoReintegra = fichas;
