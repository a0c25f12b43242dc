/*
 * Describes in constant tables how a document's debits are printed: a line has a label, a column
 * or function that gives its value and, where needed, a condition on the row. The small predicates
 * at the top are those conditions; they look at the tax group, the revenue code or the length of a
 * number and decide which lines a debit gets. One table serves the full listing of debits. Ficha
 * 095 instead opens with a summary of the credit, then lists the offset debits in a shorter form
 * and adds them up. Only ImpressaoDebitos leaves the unit.
 */
#include "resumo_credito.h"

#include "framework/dicionario.h"
#include "framework/texto.h"
#include "printing/consultas_impressao.h"
#include "printing/fichas_impressas.h"

// The printed debits of a document, and the summary of what they use of its credit.

namespace {

using Linha = const Row &;

// Groups are text with a leading zero, but of<>() compares them as numbers, so "06" fits of<6>. An
// empty group becomes 0, which none of the tables names.
QString group(Linha linha) { return linha.text("In_Grupo_Tributo"); }
// Whether the debit is of one of these tax groups: 13 an ex-officio assessment, 14 its fine and interest.
template <int... grupos> bool of(Linha linha) { return ((group(linha).toInt() == grupos) || ...); }
// An empty group passes this test, since 0 is none of the groups named; such a debit gets the
// lines of the ordinary groups.
template <int... grupos> bool notOf(Linha linha) { return !of<grupos...>(linha); }
// Tells a CNPJ (14 digits) from a CPF (11) by length alone, so the column must hold the number
// without its mask. Group 15 is left out because its line "CNPJ da Incorporação" prints the same
// column.
template <int digitos> bool payer(Linha linha) { return notOf<15>(linha) && linha.text("Nu_CNPJ").size() == digitos; }
bool inProcess(Linha linha) { return linha.flag("In_Controle_Processo"); }
bool withProperty(Linha linha)
{
    // Only the first four digits of the code count, so 5300-01 and 5300-02 both bring the line of
    // the property, whatever their group.
    return of<6>(linha) || Contem("5300 7036 7049 7051", linha.text("Co_Receita").left(4));
}
bool withCei(Linha linha) { return of<22>(linha) && !linha.text("Nu_Matricula_CEI").isEmpty(); }

QString revenue(Linha linha)
{
    // The mask puts the hyphen after the fourth digit: 530001 is printed as 5300-01, then a space
    // and the name of the revenue.
    const QString code = linha.text("Co_Receita");
    return FormataMascara(code, u"@@@@-@@"_s) + u' ' + RetornaNomeReceitaImpressao(code);
}

// These are plain character pointers, not QStrings, so that the constexpr tables below can hold
// them.
constexpr const char *mascaraImovel = "@@@@@@@-@";
constexpr const char *mascaraUnidade = "@@.@.@@.@@@", *mascaraRegistro = "@@/@@@@@@@-@@@";

// Some columns stand here more than once, under conditions that exclude each other:
// Da_Vencimento_Imposto has one label for group 13 and another for groups other than 13 and 14.
// Whoever changes one condition must look at its counterpart, or a line is lost or doubled. Of the
// debit's own amounts group 13 prints principal and fine, group 14 only the principal; both then
// get the block of offset amounts, in which group 14 has no fine.
constexpr LinhaImpressa debito[] = {
    Subtitulo("DÉBITO ", {"In_Grupo_Tributo", RetornaGrupoTributoImpressao}),
    {"Débito de Sucedida: ", "In_Debito_Sucedida", payer<14>},
    ADireita("CNPJ: ", "Nu_CNPJ"),
    {"CPF: ", "Nu_CNPJ", payer<11>},
    {"CNPJ da Incorporação: ", "Nu_CNPJ", of<15>},
    {"Matrícula CEI: ", {"Nu_Matricula_CEI", FormataCpfCnpjCei}, withCei},
    {"Grupo de Tributo: ", {"In_Grupo_Tributo", RetornaNomeGrupoTributoImpressao}},
    {"Código da Receita/Denominação: ", revenue},
    {"Código da Unidade: ", {"Co_Unidade", mascaraUnidade}, of<18>},
    ADireita("Registro de Exportação: ", {"Co_Reg_Exportacao", mascaraRegistro}),
    {"Número do Imóvel: ", {"Nu_Imovel", mascaraImovel}, withProperty},
    {"Débito Controlado em Processo: ", "In_Controle_Processo", of<13>},
    {"Número do Processo: ", "Nu_Processo", [](Linha linha) { return of<13>(linha) && inProcess(linha); }},
    {"Notificação de Lançamento: ", "Nu_AI_NL", [](Linha linha) { return of<13>(linha) && !inProcess(linha); }},
    {"Número do Auto de Infração/Notificação de Lançamento: ", "Nu_AI_NL", of<14>},
    {"Ciência do Auto de Infração/Notificação de Lançamento: ", "Da_Ciencia_AI_NL", of<13, 14>},
    {"Vencimento Auto de Infração/Notificação de Lançamento: ", "Da_Vencimento_AI_NL", of<13, 14>},
    {"Período de Apuração: ", "No_Pa"},
    ADireita("Periodicidade: ", {"In_Periodicidade", RetornaPeriodicidadeImpressao}),
    {"Data do Vencimento do Tributo: ", "Da_Vencimento_Imposto", of<13>},
    {"Data de Vencimento do Tributo/Quota: ", "Da_Vencimento_Imposto", notOf<13, 14>},
    {"Débito Controlado em Processo: ", "In_Controle_Processo", notOf<13>},
    ADireita("Número do Processo: ", "Nu_Processo", inProcess),
    {"Receita Bruta Acumulada", "Va_Receita_Acumulada", of<7>},
    {"Percentual", "Va_Percentual", of<7>},
    {""},
    {"Principal", "Va_Principal_Debito"},
    {"Multa", "Va_Multa_Debito", notOf<14>},
    {"Juros", "Va_Juros_Debito", notOf<13, 14>},
    {"Total", "Va_Total_Debito", notOf<13, 14>},
    {"", {}, of<13, 14>},
    {"Valores Compensados:", {}, of<13, 14>},
    {"Principal", "Va_Principal_Compensado", of<13, 14>},
    {"Multa", "Va_Multa_Compensado", of<13>},
    {"Juros", "Va_Juros_Compensado", of<13, 14>},
    {"Total", "Va_Total_Compensado", of<13, 14>},
};

// ---- Summary ----

QString yesOrNo(bool sim) { return sim ? u"SIM"_s : u"NÃO"_s; }

// These lines take nothing from the row they are given. Each function asks ResumeCredito() when it
// is called, so the constant table itself holds no data of the credit.
constexpr LinhaImpressa resumo[] = {
    Subtitulo("CRÉDITO"),
    {[](Linha) {
         // The label follows from the length: 14 digits give CNPJ, 12 give CEI, and everything
         // else is called CPF. Blanks around the number are cut first, as they would falsify the
         // count.
         const qsizetype digits = ResumeCredito().detentor.trimmed().size();
         return (digits == 14 ? u"CNPJ"_s : digits == 12 ? u"CEI"_s : u"CPF"_s) + u" Detentor do Crédito: "_s;
     },
     [](Linha) { return FormataCpfCnpjCei(ResumeCredito().detentor); },
     [](Linha) { return !ResumeCredito().detentor.isEmpty(); }},
    {"Tipo de Crédito: ", [](Linha) { return ResumeCredito().tipo; }},
    {[](Linha) { return ResumeCredito().legendaPeriodo + u": "_s; }, [](Linha) { return ResumeCredito().periodo; },
     [](Linha) { return !ResumeCredito().periodo.isEmpty(); }},
    {"Ação Judicial: ", [](Linha) { return yesOrNo(ResumeCredito().acaoJudicial); }},
    {"Informado em Processo Administrativo Anterior: ",
     [](Linha) { return yesOrNo(ResumeCredito().processoAnterior); }},
    {"Informado em ZUN/KELTA Anterior: ", [](Linha) { return yesOrNo(ResumeCredito().documentoAnterior); }},
    {[](Linha) { return ResumeCredito().legendaValor; }, [](Linha) { return ResumeCredito().valor.toString(); }},
};

// The length of Nu_CNPJ is tested directly here, not through payer<>(), because this table has no
// line of its own for group 15, whose number must appear under the general label. Groups 13 and 14
// show the offset amounts, the others the amounts of the debit, under the same four labels. Group
// 14 also takes its due date from another column than the rest.
constexpr LinhaImpressa compensado[] = {
    {"CNPJ Detentor do Débito: ", "Nu_CNPJ", [](Linha linha) { return linha.text("Nu_CNPJ").size() == 14; }},
    {"CPF Detentor do Débito: ", "Nu_CNPJ", [](Linha linha) { return linha.text("Nu_CNPJ").size() == 11; }},
    {"Grupo de Tributo: ", {"In_Grupo_Tributo", RetornaGrupoTributoImpressao}},
    {"Código da Receita: ", revenue},
    {"Código da Unidade: ", {"Co_Unidade", mascaraUnidade}, of<18>},
    {"Registro de Exportação: ", {"Co_Reg_Exportacao", mascaraRegistro}, of<18>},
    {"Número do Imóvel: ", {"Nu_Imovel", mascaraImovel}, withProperty},
    {"Matrícula CEI: ", {"Nu_Matricula_CEI", FormataCpfCnpjCei}, withCei},
    {"Período de Apuração/Exercício/Ano-Calendário: ", "No_Pa"},
    {"Data de Vencimento: ", "Da_Vencimento_AI_NL", of<14>},
    {"Data de Vencimento: ", "Da_Vencimento_Imposto", notOf<14>},
    {"Número do AI/NL: ", "Nu_AI_NL", of<13, 14>},
    {"Número do Processo: ", "Nu_Processo"},
    {"Principal", "Va_Principal_Debito", notOf<13, 14>},
    {"Multa", "Va_Multa_Debito", notOf<13, 14>},
    {"Juros", "Va_Juros_Debito", notOf<13, 14>},
    {"Total", "Va_Total_Debito", notOf<13, 14>},
    {"Principal", "Va_Principal_Compensado", of<13, 14>},
    {"Multa", "Va_Multa_Compensado", of<13>},
    {"Juros", "Va_Juros_Compensado", of<13, 14>},
    {"Total", "Va_Total_Compensado", of<13, 14>},
};
// A debit has only one of the two, as its group wants.
constexpr TotalImpresso total[] = {{.rotulo = "TOTAL", .parcela = [](Linha linha) {
    // Adding both columns replaces a test of the group: a debit with 150.00 in one and nothing in
    // the other contributes 150.00. If both were filled, it would count twice.
    return linha.money("Va_Total_Debito") + linha.money("Va_Total_Compensado");
}}};

// Both entries sort by Nu_Ordenacao_Debito, the column GravaOrdemDebitos() fills, so the debits
// are printed in the order in which they are offset.
constexpr FichaImpressa fichas[] = {
    // Every ficha of debits prints all debits, each under a title of its own.
    {.fichas = "054 055 056 057 058 059 060 061 062 063 064 065 066 067 068 092 093 104 126 137 138",
     .linhas = debito, .ordem = "Nu_Ordenacao_Debito", .titulo = [] { return DicionarioFicha(u"055"_s).No_Pasta; }},
    {.fichas = "095", .abertura = resumo, .subtitulo = "DÉBITOS COMPENSADOS", .linhas = compensado,
     .totais = total, .ordem = "Nu_Ordenacao_Debito"},
};

} // namespace

// A const at namespace scope is by default visible only in its own unit, hence the extern. The
// span merely points to the table, which lives as long as the program.
extern const std::span<const FichaImpressa> ImpressaoDebitos = fichas;
