/*
 * Describes as data which fields these fichas show: one header, whose panels depend on the type of
 * the credit and of the document, and one list of periods. The panels are chosen while a
 * description is built, from gDeclaracao and gCredito, so both must already hold the open document
 * at that moment. The checks and option lists are handed over as functions and run later, reading
 * the globals again.
 */
#include "acao_judicial.h"

#include "framework/forms/criticas.h"
#include "framework/identificadores.h"
#include "framework/registros.h"

namespace {

// A reference and not a copy: each description is built from what the credit holds at that time.
const TipoCreditoAcaoJudicial &acao = gCredito.AcaoJudicial;

// Three layouts, parted by semicolons, for numbers of 20, 15 and 10 digits.
constexpr char mascaraJudicial[] =
    "9999999\\-99\\.9999\\.9\\.99\\.9999;9999\\.99\\.99\\.999999\\-9;99\\.9999999\\-9";

// What the new-document dialog asked about the lawsuit, by its kind
std::vector<Painel> processo()
{
    Painel action = {"Picture2", "Ação Judicial", {
        {"TDBMNu_Processo_Habilitacao", Mascara, "Nu_Processo_Habilitacao",
         "Número do Processo de Habilitação do Crédito", MascaraProcesso},
        {"TDBMNu_Processo", Mascara, "Nu_Processo", "Número do Processo Judicial", mascaraJudicial},
        Campo{"TDBMNu_Secao", Livre, "Nu_Secao", "Seção Judiciária"}.comLargura(20),
        {"TDBMNu_Vara", Mascara, "Nu_Vara", "Vara", "99"},
        {"chkIn_Julgado", Marca, "In_Julgado", "Transitou em Julgado"}}};
    // Only a stored "0" leaves the date out; an empty answer still shows it.
    if (acao.In_Julgado != "0")
        action.campos.push_back({"TDBMDa_Transito_Julgado", Data, "Da_Transito_Julgado",
                                 "Data do Trânsito em Julgado"});
    action.campos.push_back({"cboCo_Tipo_Acao", Combo, "Co_Tipo_Acao", "Tipo de Ação Judicial", "", "CB_TIPO_ACAO"});
    // Type "01" asks for the form of compensation. Every other value, an empty one too, asks about
    // the withdrawal and its date.
    if (acao.Co_Tipo_Acao == "01") {
        action.campos.push_back({"cboCo_Forma_Compensacao", Combo, "Co_Forma_Compensacao",
                                 "Forma de Compensação Segundo o Teor da Decisão", "", "CB_FORMA_COMPENSACAO"});
    } else {
        action.campos.push_back({"cboIn_Desistencia_Execucao", Combo, "In_Desistencia_Execucao",
                                 "Desistência ou Renúncia à Execução", "", "CB_REPETICAO_INDEBITO"});
        // One column serves two dates: the label follows In_Desistencia_Execucao, and the printed
        // ficha tells them apart by the same value "1".
        action.campos.push_back({"TDBMDa_Homologacao_Pedido", Data, "Da_Homologacao_Pedido",
                                 acao.In_Desistencia_Execucao == "1" ? "Data da Homologação da Desistência"
                                                                     : "Data da Renúncia"});
    }
    // The panel is copied here, so a field pushed to action after this line would not be shown.
    std::vector<Painel> panels = {action};
    if (gCredito.deTerceiros())
        panels.push_back({"FraIn_Credito_Terceiros", "Crédito de Terceiros", {
            {"TDBMNu_CNPJ_Terceiros", Mascara, "Nu_CNPJ_Terceiros",
             gCredito.Nu_CNPJ_Terceiros.texto().size() == 11 ? "CPF" : "CNPJ",
             "99\\.999\\.999\\/9999\\-99;999\\.999\\.999\\-99"}}});
    return panels;
}

// Gives Critica_Periodo the code that the ficha's rules use for a period that starts after its
// end. Fichas 046, 051 and 052 have their own; the others with dates take that of 045.
Falha periodo(const Field &campo, const FichaForm &form)
{
    return Critica_Periodo(campo, form, "TDBMDa_Inicial", "TDBMDa_Final",
                           gFicha == u"046" ? u"0460080"_s : gFicha == u"051" ? u"0510100"_s
                               : gFicha == u"052" ? u"0520100"_s : u"0450060"_s);
}

// Tax groups of which a company, or a person, pays more than is due
QList<Opcao> grupos()
{
    // The codes are compared as text, which gives the order of the numbers only because each has
    // two digits, with a leading zero.
    return OpcoesCombo(u"TRIBUTO_GRUPO"_s, gDeclaracao.pessoaJuridica()
        ? u"In_Grupo_Tributo BETWEEN '02' AND '21' AND In_Grupo_Tributo NOT IN ('18', '19', '20')"_s
        : u"In_Grupo_Tributo IN ('01', '06', '13', '14')"_s);
}

} // namespace

// Builds the header from the type of the credit, which decides on dates and initial amount
// independently. Type 8 gets the dates alone, type 2 the initial amount alone, type 5 both. The
// parts of TipoCabecalho that are not set keep their defaults, so the row is the credit row of the
// document and typing triggers no reaction.
TipoCabecalho CreditoAcaoJudicial()
{
    const int type = gDeclaracao.Co_Tipo_Credito.numero();
    // Types 1 and 8 upwards are credits of a period, without an initial amount. Types 4 to 6 have
    // dates as well as an initial amount, which leaves 2, 3 and 7 without dates.
    const bool ofPeriod = type == 1 || type > 7, dated = ofPeriod || (type > 3 && type < 7);
    Painel amounts = {"PicCreditos", "Valores do Crédito"};
    if (dated) {
        const bool shortName = type == 5 || type == 6;
        amounts.campos = {
            Campo{"TDBMDa_Inicial", Data, "Da_Periodo_Inicial",
                  shortName ? "Data Inicial do Período" : "Data do Período de Apuração Inicial"}.conferido(periodo),
            Campo{"TDBMDa_Final", Data, "Da_Periodo_Final",
                  shortName ? "Data Final do Período" : "Data do Período de Apuração Final"}.conferido(periodo)};
    }
    if (type == 4)
        amounts.campos.push_back(Campo{"cboIn_Grupo_Tributo", Combo, "In_Grupo_Tributo", "Grupo de Tributo"}
                                     .comOpcoes(grupos));
    if (type == 7)
        amounts.campos.push_back({"txtDescricao", Livre, "Ds_Descricao", "Descrição do Tipo de Crédito"});
    if (!ofPeriod) {
        amounts.campos.push_back({"TDBNVa_Credito_Inicial", Valor, "Va_Credito_Inicial",
                                  "Valor Atualizado do Crédito Inicial"});
        // The successor's share is only shown, closed to typing, and only where the credit comes
        // from a cisão. The printed ficha puts the same two conditions on its line.
        if (gCredito.deCisao())
            amounts.campos.push_back(Campo{"TDBNVa_Credito_Sucedida", Valor, "Va_Credito_Sucedida",
                                           "Valor Atualizado do Crédito da Sucessora"}.fechado());
    }
    amounts.campos.push_back({"TDBNVa_Credito", Valor, "Va_Credito", "Crédito Atualizado na Data da Transmissão"});
    // What is asked for follows from the credit or from the debits, but for a ressarcimento.
    const QString kind = gDeclaracao.Co_Tipo_Documento;
    // Any type of document other than "02" and "03" falls to the last label and, below, to an
    // amount that is typed.
    const Campo amount = {"TDBNVa_Pedido_ou_Utilizado", Valor, "Va_Pedido_ou_Utilizado",
                          kind == u"02"   ? "Valor do Pedido de Restituição"
                          : kind == u"03" ? "Valor Utilizado nesta Declaração de Compensação"
                                          : "Valor do Pedido de Ressarcimento"};
    amounts.campos.push_back(kind == u"02" || kind == u"03" ? amount.fechado() : amount);
    return {.origem = processo(), .valores = {amounts}};
}

namespace {

// A period is told by its exercise, by a quarter or a month and the year, or by its days.
constexpr Coluna forma = "Co_Forma_Apuracao";
// Each condition is true for one form of period, but porAno for two: a quarter and a month both
// need the year beside them.
constexpr auto porExercicio = Um<forma, "01">, porTrimestre = Um<forma, "02">, porMes = Um<forma, "03">,
    porDias = Um<forma, "04">, porAno = Alguma<porTrimestre, porMes>;

QList<Opcao> anos()
{
    // The creation date holds its year from the fifth character on: "15032012" gives "2012", the
    // last year offered.
    return OpcoesCombo(u"CB_ANO"_s, u"Co_Ano BETWEEN '1993' AND ?"_s, {gDeclaracao.Da_Criacao_Declaracao.mid(4)});
}

// The list serves fichas 048 and 050, so the code is picked by the one that is open.
Falha dia(const Field &campo, const FichaForm &form)
{
    return Critica_Periodo(campo, form, "TDBMDa_Inicial", "TDBMDa_Final",
                           CodigoDaFicha("0480110|0500110", gFicha));
}

} // namespace

// Describes the list of periods, where the form of the period decides which other fields apply: a
// month asks for In_Mes_Apuracao and In_Ano_Apuracao, a period told by days for its two dates. The
// grid shows No_Periodo, which is not typed but derived from these fields, so that every form fits
// one column. Rows are sorted by form first, then by the fields of the period.
ListaDetalhe ListaPeriodosAcaoJudicial()
{
    return {.paineis = {{"Frame1", "Período de Apuração", {
                {"cboCo_Forma_Apuracao", Combo, "Co_Forma_Apuracao", "Forma de Apuração", "", "CB_FORMA_APURACAO"},
                Campo{"cboIn_Exercicio", Combo, "In_Exercicio", "Exercício"}.comOpcoes(anos).somente(porExercicio),
                Campo{"CboIn_Trimestre_Apuracao", Combo, "In_Trimestre_Apuracao", "Trimestre", "", "CB_TRIMESTRE"}
                    .somente(porTrimestre),
                Campo{"cboIn_Mes_Apuracao", Combo, "In_Mes_Apuracao", "Mês", "", "CB_PAMES"}.somente(porMes),
                Campo{"cboIn_Ano_Apuracao", Combo, "In_Ano_Apuracao", "Ano-Calendário"}.comOpcoes(anos)
                    .somente(porAno),
                Campo{"TDBMDa_Inicial", Data, "Da_Inicial", "Data Inicial do Período"}.conferido(dia)
                    .somente(porDias),
                Campo{"TDBMDa_Final", Data, "Da_Final", "Data Final do Período"}.conferido(dia).somente(porDias)}}},
            .colunas = {{"Co_Forma_Apuracao"}, {"No_Periodo", u"Período de Apuração"_s}},
            .ordem = "Co_Forma_Apuracao, In_Exercicio, In_Ano_Apuracao, In_Trimestre_Apuracao, In_Mes_Apuracao, "
                     "Da_Inicial_Inv",
            .primeiro = "Co_Forma_Apuracao"};
}
