/*
 * Describes the entry forms for the tax withheld as data: the functions return panels whose fields
 * tie a control to a column, a label and a kind of input. The two headers share the year and
 * revenue code fields, and one list serves as the statement of both credits. What is returned
 * depends on gCredito, gDeclaracao and gFicha at the moment of the call, so these must be set
 * before.
 */
#include "irrf.h"

#include "framework/forms/criticas.h"
#include "framework/registros.h"

namespace {

const Campo ano = {"cboIn_Ano_Apuracao", Combo, "In_Ano_Apuracao", "Ano-Calendário", "", "CB_ANO"};
const Campo receita =
    Campo{"cboCo_Receita", Combo, "Co_Receita", "Código da Receita / Denominação", "", "CB_RECEITA_IRRF"}
        .comLargura(84);

Campo fechado(const char *nome, const char *coluna, const char *rotulo)
{
    return Campo{nome, Valor, coluna, rotulo}.fechado();
}

// A quarterly credit has only the months of its quarter.
QList<Opcao> meses()
{
    // The quarter is read when the function is called. With Co_Forma_Apuracao 02 and quarter 2 on
    // form 044, the query keeps the rows of CB_PAMES where In_Trimestre is 2; otherwise the whole
    // table is offered.
    const TipoCreditoIRRF &credit = gCredito.IRRF;
    return gFicha == u"044" && credit.Co_Forma_Apuracao == "02"
        ? OpcoesCombo(u"CB_PAMES"_s, u"In_Trimestre = ?"_s, {credit.In_Trimestre_Apuracao.texto()})
        : OpcoesCombo(u"CB_PAMES"_s);
}

} // namespace

TipoCabecalho CreditoIRRFCooperativas()
{
    return CabecalhoCreditoOriginal({
        .painel = "PicSaldoIRRFCooperativas", .campo = "TDBNVa_Credito_Inicial", .coluna = "Va_Credito_Inicial",
        .rotulo = "Valor Original do Crédito Inicial"}, {{"fraPeriodo", "", {ano, receita}}});
}

TipoCabecalho CreditoIRRFJuros()
{
    Painel amounts = {"PicSaldoIRRFJuros", "Valores do Crédito", {
        {"TDBNVa_Credito_Inicial", Valor, "Va_Credito_Inicial", "Valor Original do Crédito Inicial"}}};
    // The panel grows step by step so that this field falls between the initial credit and the
    // credit at transmission.
    if (gCredito.deCisao())
        amounts.campos.push_back(fechado("TDBNVa_Credito_Sucedida", "Va_Credito_Sucedida",
                                         "Valor Original do Crédito da Sucessora"));
    amounts.campos.push_back({"TDBNVa_Credito", Valor, "Va_Credito", "Crédito Original na Data da Transmissão"});
    // One column holds the amount for both kinds of document; the label tells whether it was used
    // or claimed.
    amounts.campos.push_back(fechado("TDBNVa_Pedido_ou_Utilizado", "Va_Pedido_ou_Utilizado",
        gDeclaracao.declaracaoCompensacao() ? "Valor Utilizado nesta Declaração de Compensação"
                                            : "Valor do Pedido de Restituição"));
    return {.origem = {{"fraPeriodo", "Período de Apuração", {
                {"cboCo_Forma_Tributacao", Combo, "Co_Forma_Tributacao", "Forma de Tributação do Lucro", "",
                 "CB_FORMA_TRIBUTACAO"},
                {"cboCo_Forma_Apuracao", Combo, "Co_Forma_Apuracao", "Forma de Apuração", "", "CB_FORMA_APURACAO"},
                {"cboIn_Trimestre_Apuracao", Combo, "In_Trimestre_Apuracao", "Trimestre", "", "CB_TRIMESTRE"},
                ano, receita}}},
            .valores = {amounts}};
}

ListaDetalhe ListaDemonstrativoIRRF()
{
    // Sorted by source, then month: the pair that may not repeat within a statement.
    return {.paineis = {{"fraDemonstrativo", "", {
                Campo{"tdbmNu_CNPJ_FontePagadora", Mascara, "Nu_CNPJ_FontePagadora", "CNPJ da Fonte Pagadora",
                      MascaraCNPJ}.conferido(DoValor<Critica_CNPJ>),
                Campo{"CboIn_Mes_Apuracao", Combo, "In_Mes_Apuracao", "Mês"}.comOpcoes(meses),
                {"TDBNVa_ValorImposto", Valor, "Va_IRRF", "Valor do IR Retido"}}}},
            .totais = {"Va_IRRF"},
            .ordem = "Nu_CNPJ_FontePagadora, In_Mes_Apuracao",
            .limite = 99999,
            .primeiro = "Nu_CNPJ_FontePagadora"};
}
