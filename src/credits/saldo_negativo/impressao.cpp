#include "saldo_negativo.h"

#include "framework/consultas.h"
#include "framework/registros.h"
#include "printing/processo_anterior.h"

namespace {

QString trimestre(const Row &row)
{
    return row.text("In_Trimestre_Apuracao") + u"° Trimestre / "_s + row.text("In_Ano_Apuracao");
}

constexpr LinhaImpressa credito[] = {
    {"Forma de Tributação do Lucro: ", {"Co_Forma_Tributacao", RetornaFormaTributacaoImpressao}},
    {"Forma de Apuração: ", {"Co_Forma_Apuracao", RetornaFormaApuracaoImpressao}},
    ADireita("Exercício: ", "In_Exercicio", Um<"Co_Forma_Apuracao", "01">),
    ADireita("Período de Apuração: ", trimestre, Um<"Co_Forma_Apuracao", "02">),
    {"Data Inicial do Período: ", "Da_Inicial"},
    ADireita("Data Final do Período: ", "Da_Final"),
    {""},
    {"Valor do Saldo Negativo", "Va_Saldo_Negativo"},
    {"Valor Original do Crédito da Sucessora", "Va_Credito_Sucedida", Cisao},
    {"Crédito Original na Data da Transmissão", "Va_Credito"},
    {"Selic Acumulada", "Va_Selic_Acumulada", DeclaracaoCompensacao},
    {"Crédito Atualizado", "Va_Credito_Atualizado", DeclaracaoCompensacao},
    {"Total dos débitos desta KELTA", "Va_Pedido_ou_Utilizado", DeclaracaoCompensacao},
    {"Total do Crédito Original Utilizado nesta KELTA", "Va_Total_Credito_Orig_Utilizado", DeclaracaoCompensacao},
    {"Saldo do Crédito Original", "Va_Saldo_Credito_Original", DeclaracaoCompensacao},
    {"Valor do Pedido de Restituição", "Va_Pedido_ou_Utilizado", Nao<DeclaracaoCompensacao>},
};
constexpr LinhaImpressa exterior[] = {{"IR Pago no Exterior", "Va_IR_Pago_Exterior"}};

constexpr LinhaImpressa retencao[] = {
    {"CNPJ da Fonte Pagadora: ", "Nu_CNPJ_FontePagadora"},
    {"Código da Receita: ", ReceitaRetida<"No_Receita">},
    {"Retenção efetuada por Órgão / Entidade da Administração Pública: ", "In_Orgao_Publico"},
    {"Valor", "Va_Imposto"},
};
constexpr TotalImpresso totalRetido[] = {{"Total", "Va_Imposto"}};

QString mesEstimativa(const Row &row)
{
    QStringList parts = {RetornaNomeMesImpressao(row.text("In_Mes_PA_Estimativa_Compensada")),
                         row.text("In_Ano_PA_Estimativa_Compensada")};
    parts.removeAll(QString());
    return parts.join(u" / ");
}
bool deEstimativa(const Row &row)
{
    return row.text("Co_Tipo_Pagamento") == u"04" && gCredito.SaldoNegativo.Co_Forma_Apuracao != "02";
}
constexpr LinhaImpressa pagamento[] = {
    {"Tipo de Pagamento: ", "No_Tipo_Pagamento"},
    {"Período de Apuração da Estimativa Compensada: ", mesEstimativa, deEstimativa},
    {"Período de Apuração: ", "Da_Periodo_Apuracao"},
    {"CNPJ: ", "Nu_CNPJ_Pagamento"},
    {"Código da Receita: ", "Co_Receita"},
    {"Número de Referência: ", "Nu_Referencia"},
    {"Data de Vencimento: ", "Da_Vencimento"},
    {"Valor do Principal", "Va_Principal"},
    {"Valor da Multa", "Va_Multa"},
    {"Valor dos Juros", "Va_Juros"},
    {"Valor Total do DARF", "Va_Total_Darf"},
    {"Data de Arrecadação: ", "Da_Arrecadacao"},
    {"Valor Utilizado para Compor o Saldo Negativo do Período", "Va_Utilizado_Periodo"},
};

constexpr LinhaImpressa anterior[] = {
    {"Período de Apuração da Estimativa Compensada: ", "No_MesAno_Apuracao"},
    {"Data de Vencimento: ", "Da_Vencimento"},
    {"Número do Processo Administrativo: ", "Nu_Processo"},
    {"Número da KELTA: ", "Nu_Kelta"},
    {"Valor da Estimativa Compensado", "Va_Estimativa_Compensada"},
    Subtitulo("Período de Apuração do Saldo de Período Anterior"),
    {"CNPJ do Detentor do Saldo Negativo: ", "Nu_CNPJ_Estabelecimento"},
    {"Forma de Apuração: ", {"Co_Forma_Apuracao_Anterior", RetornaFormaApuracaoImpressao}},
    {"Exercício/Trimestre/Mês/Período: ", "No_Periodo"},
};
constexpr LinhaImpressa parcelada[] = {
    {"Período de Apuração da Estimativa Parcelada: ", "No_MesAno_Apuracao"},
    {"Data de Vencimento: ", "Da_Vencimento"},
    {"Número do Processo Administrativo: ", "Nu_Processo"},
    {"Valor da Estimativa Parcelada", "Va_Estimativa_Parcelada"},
};
constexpr LinhaImpressa rendaVariavel[] = {
    {"Período de Apuração do Débito Compensado: ", "No_MesAno_Apuracao"},
    {"Data de Vencimento: ", "Da_Vencimento"},
    {"Número do Processo Administrativo: ", "Nu_Processo"},
    {"Número da KELTA: ", "Nu_Kelta"},
    {"Valor do IR de Renda Variável Compensado", "Va_Debito_Compensado"},
};
constexpr TotalImpresso totalVariavel[] = {{"Total", "Va_Debito_Compensado"}};

constexpr FichaImpressa fichas[] = {
    {.fichas = "027 034", .abertura = ProcessoAnterior, .linhas = credito},
    {.fichas = "028 035", .junto = "027 034", .linhas = exterior, .continua = true,
     .titulo = [] { return u"IR Pago no Exterior"_s; }, .quando = Nao<UsoAnterior>},
    {.fichas = "029 036", .linhas = retencao, .totais = totalRetido},
    {.fichas = "030 037", .linhas = pagamento},
    {.fichas = "031 038", .linhas = anterior},
    {.fichas = "032 039", .linhas = parcelada},
    // As an estimate of an earlier period, up to its amount
    {.fichas = "033 040", .linhas = std::span(anterior).first<5>()},
    {.fichas = "161", .linhas = rendaVariavel, .totais = totalVariavel},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoSaldoNegativo = fichas;
