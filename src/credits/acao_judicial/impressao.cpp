/*
 * Lays out on paper the header of the credit and its list of periods, as tables of lines with a
 * label, a column and, where needed, a condition. Some conditions look at the row and others at
 * the type of credit in gDeclaracao, so a line can drop out although its column is filled. Codes
 * are turned into names by a lookup in their tables while printing.
 */
#include "acao_judicial.h"

#include "framework/consultas.h"
#include "framework/registros.h"
#include "printing/processo_anterior.h"

namespace {

// Turns a list of credit types into a condition with the signature that the lines need. The row is
// ignored, as the type belongs to the declaration.
template <Coluna tipos> bool doTipo(const Row &) { return Contem(tipos.nome, gDeclaracao.Co_Tipo_Credito); }
constexpr auto pagoOuRetido = doTipo<"04 05 06">;
// These are the types to which CreditoAcaoJudicial gives an initial amount; a change there must be
// made here too.
constexpr auto comInicial = doTipo<"02 03 04 05 06 07">;

QString tipoAcao(const QString &codigo)
{
    return RetornaCampo(u"CB_TIPO_ACAO"_s, u"No_Tipo_Acao"_s, u"Co_Tipo_Acao = ?"_s, {codigo});
}
QString formaCompensacao(const QString &codigo)
{
    return RetornaCampo(u"CB_FORMA_COMPENSACAO"_s, u"No_Forma_Compensacao"_s, u"Co_Forma_Compensacao = ?"_s, {codigo});
}
QString desistencia(const QString &codigo)
{
    return RetornaCampo(u"CB_REPETICAO_INDEBITO"_s, u"No_Repeticao_Indebito"_s, u"Co_Repeticao_Indebito = ?"_s,
                        {codigo});
}
QString terceiro(const Row &row)
{
    const QString number = row.text("Nu_CNPJ_Terceiros");
    // A number of 11 characters is a CPF and one of 14 a CNPJ. Any other length, an empty number
    // included, gets the label that names both.
    return (number.size() == 11 ? u"CPF: "_s : number.size() == 14 ? u"CNPJ: "_s : u"CPF/CNPJ: "_s)
        + FormataCpfCnpjCei(number);
}
// The label of the last amount depends on the type of document, so that line takes a function in
// place of a text.
QString pedido(const Row &) { return RotuloValorDocumento(gDeclaracao.Co_Tipo_Documento); }

// Lines print in this order. Several columns appear twice under conditions that exclude each
// other, so that only one label comes out: Da_Homologacao_Pedido is a homologation when
// In_Desistencia_Execucao is "1" and a renunciation otherwise, and the dates change their wording
// between types 04 to 06 and those without an initial amount.
constexpr LinhaImpressa credito[] = {
    {"Crédito de Terceiros: ", "In_Credito_Terceiros"},
    ADireita("", terceiro),
    {"Transitou em Julgado: ", "In_Julgado"},
    ADireita("Data do Trânsito em Julgado: ", "Da_Transito_Julgado"),
    {"Tipo de Ação: ", {"Co_Tipo_Acao", tipoAcao}},
    {"Forma de Compensação Segundo o Teor da Decisão: ", {"Co_Forma_Compensacao", formaCompensacao},
     Um<"Co_Tipo_Acao", "01">},
    {"Desistência ou Renúncia à Execução: ", {"In_Desistencia_Execucao", desistencia}, Um<"Co_Tipo_Acao", "02">},
    {"Data da Homologação da Desistência: ", "Da_Homologacao_Pedido",
     Todas<Um<"Co_Tipo_Acao", "02">, Um<"In_Desistencia_Execucao", "1">>},
    {"Data da Renúncia: ", "Da_Homologacao_Pedido",
     Todas<Um<"Co_Tipo_Acao", "02">, Nao<Um<"In_Desistencia_Execucao", "1">>>},
    {"Número do Processo Judicial: ", {"Nu_Processo", ""}},
    {"Seção Judiciária: ", "Nu_Secao"},
    ADireita("Vara: ", "Nu_Vara"),
    {"Número do Processo de Habilitação do Crédito: ", "Nu_Processo_Habilitacao"},
    {""},
    {"Descrição do Tipo de Crédito: ", "Ds_Descricao", doTipo<"07">},
    {"Grupo de Tributo: ", {"In_Grupo_Tributo", RetornaGrupoTributoImpressao}, doTipo<"04">},
    {"Data do Período Inicial: ", "Da_Periodo_Inicial", pagoOuRetido},
    {"Data do Período Final: ", "Da_Periodo_Final", pagoOuRetido},
    {"Data do Período de Apuração Inicial: ", "Da_Periodo_Inicial", Nao<comInicial>},
    {"Data do Período de Apuração Final: ", "Da_Periodo_Final", Nao<comInicial>},
    {"Valor Atualizado do Crédito Inicial", "Va_Credito_Inicial", comInicial},
    {"Valor Atualizado do Crédito da Sucessora", "Va_Credito_Sucedida", Todas<comInicial, Cisao>},
    {"Crédito Atualizado na Data da Transmissão", "Va_Credito"},
    {pedido, "Va_Pedido_ou_Utilizado"},
};

// No_Periodo is printed as stored, so the fields behind it need no lines of their own.
constexpr LinhaImpressa periodo[] = {
    {"Forma de Apuração: ", {"Co_Forma_Apuracao", RetornaFormaApuracaoImpressao}},
    ADireita("Período de Apuração: ", "No_Periodo"),
};

// The first list of fichas is the same as that of VerificaCabecalho in the family's checks; a new
// kind of credit has to be added to both.
constexpr FichaImpressa fichas[] = {
    {.fichas = "004 005 006 007 008 009 045 046 047 049 051 052 053 135 167 168 169 170", .abertura = ProcessoAnterior,
     .linhas = credito},
    {.fichas = "048 050", .linhas = periodo, .continua = true},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoAcaoJudicial = fichas;
