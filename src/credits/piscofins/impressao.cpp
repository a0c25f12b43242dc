#include "piscofins.h"

#include "entry/condicoes.h"
#include "printing/processo_anterior.h"

namespace {

constexpr auto Exportacao = Um<"Co_Tipo_Credito", "08 09">, Embalagens = Um<"Co_Tipo_Credito", "12 13">;
QString periodicidade(const Row &) { return CreditoMensal() ? u"Mensal"_s : u"Trimestral"_s; }
QString trimestre(const Row &row) { return row.text("In_Trimestre") + u"° Trimestre"_s; }

constexpr auto arquivosDigitais = Se<InformaArquivosDigitais>;
bool contribuicoes(const Row &row)
{
    return arquivosDigitais(row) && TrimestreDoCredito() >= PrimeiroTrimestreEFDContribuicoes;
}
// The answers to the questions that were open
bool fiscal(const Row &row)
{
    return arquivosDigitais(row) && (!contribuicoes(row) || Um<"In_Obrigada_Trimestre_EFD", "0">(row));
}
bool obrigada(const Row &row) { return fiscal(row) && row.flag("In_Obrigada_EFD"); }
bool entregue(const Row &row) { return obrigada(row) && row.flag("In_Houve_Entrega_EFD"); }

constexpr LinhaImpressa credito[] = {
    {"Forma de Tributação no Período: ", {"Co_Forma_Tributacao", RetornaFormaTributacaoImpressao}},
    {"Tipo do Período do Crédito: ", periodicidade, Todas<DeclaracaoCompensacao, Exportacao>},
    {"Ano: ", "In_Ano"},
    {"Trimestre: ", trimestre},
    {"Mês: ", {"In_Mes", RetornaNomeMesImpressao}, Se<CreditoMensal>},
    {"Empresa teve receita de exportação vinculada a crédito de exportação no período: ", "In_Exportacao_Periodo",
     Exportacao},
    {"Empresa adquiriu matérias-primas, produtos intermediários e materiais de embalagem com suspensão de PIS/PASEP e "
     "COFINS: ", "In_Suspensao_PISPASEPCOFINS", Nao<Um<"Co_Tipo_Credito", "12 13">>},
    {"Contribuinte é Pessoa Jurídica Comercial: ", "In_Pessoa_Juridica_Comercial", Embalagens},
    {"O Contribuinte não está Litigando em Processo Judicial ou Administrativo sobre Matéria que possa Alterar o Valor "
     "a ser Ressarcido/Compensado: ", "In_Nao_Litigando", Nao<Um<"Co_Tipo_Credito", "12 13">>},
    {"O Contribuinte não está Litigando em Processo Judicial ou Administrativo sobre Matéria que possa Alterar o Valor "
     "a ser Compensado: ", "In_Nao_Litigando", Embalagens},
    {""},
    {"Valor do Crédito", "Va_Credito"},
    {"Valor do Crédito da Sucessora", "Va_Credito_Sucessora", Cisao},
    {"Crédito na Data da Transmissão", "Va_Credito_Data_Transmissao", DeclaracaoCompensacao},
    {"Valor Utilizado nesta KELTA", "Va_Utilizado", DeclaracaoCompensacao},
    {"Saldo do Crédito", "Va_Saldo_Credito", DeclaracaoCompensacao},
    {"Crédito Passível de Ressarcimento", "Va_Credito_Passivel_Ressarcimento", Nao<DeclaracaoCompensacao>},
    {"Valor do Pedido de Ressarcimento", "Va_Pedido_Ressarcimento", Nao<DeclaracaoCompensacao>},
    Subtitulo("Arquivos Digitais", {}, arquivosDigitais),
    {"PJ optante ou obrigada a adotar EFD-Contribuições no trimestre de apuração do crédito? ",
     {"In_Obrigada_Trimestre_EFD", SimNao}, contribuicoes},
    {"PJ com estabelecimento obrigado à apresentação de EFD (SPED Fiscal)? ", "In_Obrigada_EFD", fiscal},
    {"Houve entrega de arquivos de Escrituração Fiscal Digital (EFD) em relação a todos os estabelecimentos obrigados "
     "para todos os meses do período do crédito? ", "In_Houve_Entrega_EFD", obrigada},
    {"Fica a pessoa jurídica cientificada que eventuais inconsistências nas informações prestadas pelo SPED ou a "
     "inexistência de documento fiscal que lastreie a EFD, IMPLICARÁ o indeferimento do pedido ou a não homologação da "
     "compensação, total ou parcial, independentemente de outras repercussões tributárias ou penais. ", "In_SPED_EFD",
     entregue},
};

template <Coluna linha> QString rotulo(const Row &) { return RotuloDaLinha(linha.nome); }
constexpr LinhaImpressa meses[] = {
    PorMes(rotulo<"Va_Credito">, "Va_Credito"),
    PorMes(rotulo<"Va_Parcela_Credito_Deducao">, "Va_Parcela_Credito_Deducao"),
    PorMes(rotulo<"Va_Parcela_Credito_Compensacao">, "Va_Parcela_Credito_Compensacao", Exportacao),
    PorTrimestre(rotulo<"Va_Parcela_Credito_Compensacao">, "Va_Parcela_Credito_Compensacao", Nao<Exportacao>),
    PorTrimestre(rotulo<"Va_Saldo_Passiveis_Ressarcimento">, "Va_Saldo_Passiveis_Ressarcimento"),
};

constexpr LinhaImpressa deducao[] = {
    {"Período de Apuração do Crédito: ", "No_MesAno_Apuracao"},
    {"Período de Utilização do Crédito: ", "No_MesAno_Utilizacao"},
    {"Valor do Crédito", "Va_Deducao"},
};
constexpr TotalImpresso totalDeduzido[] = {{"Total", "Va_Deducao"}};

constexpr LinhaImpressa compensacao[] = {
    {"Período de Apuração do Crédito: ", "No_MesAno_Apuracao"},
    {"Número do Processo Administrativo: ", "Nu_Processo"},
    {"Nº KELTA: ", "Nu_KELTA"},
    {"Valor Compensado", "Va_Compensado"},
};
constexpr LinhaImpressa compensacaoTrimestral[] = {
    {"Período de Apuração do Crédito: ", "No_TrimestreAno_Apuracao"},
    {"Número do Processo Administrativo: ", "Nu_Processo"},
    {"Valor Compensado", "Va_Compensado"},
};
constexpr TotalImpresso totalCompensado[] = {{"Total", "Va_Compensado"}};

constexpr LinhaImpressa aquisicao[] = {
    {"Produto: ", "No_Produto"},
    {"Mês de Aquisição: ", {"In_Mes_Aquisicao", RetornaNomeMesImpressao}},
    {"CNPJ do Fornecedor: ", "Nu_CNPJ_Fornecedor"},
    {"Quantidade: ", {"Va_Quantidade", FormataQuantidade}},
    {"Unidade de Medida: ", "No_Unidade_Medida"},
    {"Valor do Crédito", "Va_Credito"},
};
constexpr TotalImpresso totalAdquirido[] = {{"Total", "Va_Credito"}};

constexpr LinhaImpressa relacao[] = {
    {"Relação de arquivos gerados no formato da IN VSC 86/2001, com operações não especificadas na Escrituração Fiscal "
     "Digital (SPED) ou de estabelecimentos não obrigados à Escrituração Fiscal Digital (SPED) ou de estabelecimentos "
     "que optaram pela EFD."},
};
template <int mes> QString mesDoRecibo(const Row &)
{
    return CreditoMensal() ? u"Número do Recibo"_s : u"Número do Recibo-"_s + MesesDoPeriodo()[mes - 1].texto;
}
constexpr LinhaImpressa recibos[] = {
    {"CNPJ do Estabelecimento: ", "Nu_CNPJ_Estabelecimento"},
    {mesDoRecibo<1>, "Nu_Recibo_1"},
    {mesDoRecibo<2>, "Nu_Recibo_2", Nao<DeclaracaoCompensacao>},
    {mesDoRecibo<3>, "Nu_Recibo_3", Nao<DeclaracaoCompensacao>},
};
constexpr LinhaImpressa ciencia[] = {
    {"Fica a pessoa jurídica cientificada que a falta de apresentação do(s) arquivo(s) digital(is) relacionando as "
     "operações fiscais geradoras de créditos IMPLICARÁ no indeferimento do pedido ou não homologação da compensação, "
     "total ou parcial: ", "In_PJ_Cientificada_EFD"},
};

constexpr FichaImpressa fichas[] = {
    {.fichas = "069 074 079 083 087 091", .abertura = ProcessoAnterior, .linhas = credito},
    {.fichas = "070 071 075 076 080 084 088 096", .linhas = meses, .meses = MesesDoCredito},
    {.fichas = "072 077 081 085", .linhas = deducao, .totais = totalDeduzido},
    {.fichas = "089 097", .linhas = aquisicao, .totais = totalAdquirido},
    {.fichas = "073 078", .linhas = compensacao, .totais = totalCompensado},
    {.fichas = "082 086 090 098", .linhas = compensacaoTrimestral, .totais = totalCompensado},
    {.fichas = "119 120 121 122 123 124", .abertura = relacao, .linhas = recibos, .fecho = ciencia},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoPisCofins = fichas;
