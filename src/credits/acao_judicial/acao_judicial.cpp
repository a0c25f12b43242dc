/*
 * Puts together the tables that the engines read for these fichas; their fields, rules and printed
 * lines are defined in the folder's other sources. The text that periodo derives for No_Periodo is
 * shown in the list, printed, and compared by both checks for repeated periods, so a change in its
 * wording reaches all of them.
 */
#include "acao_judicial.h"

#include "framework/consultas.h"
#include "framework/registros.h"
#include "verification/pendencias.h"

namespace {

constexpr FormaPorNome formas[] = {
    {"frmInfCredAcaoJudicial", Cabecalho<CreditoAcaoJudicial>},
    {"frmAcaoJudicialSaldoNegativo", Lista<ListaPeriodosAcaoJudicial>},
};
constexpr Verificacao verificacoes[] = {
    {"004 005 006 007 008 009 045 046 047 049 051 052 053 135 167 168 169 170", VerificaCabecalho},
    {"048 050", Verifica_Ficha_Acao_Judicial_Saldo_Negativo},
};

// The period of a row, which no other row may repeat
QString periodo(const Row &row)
{
    const QString year = u" / "_s + row.text("In_Ano_Apuracao");
    switch (row.integer("Co_Forma_Apuracao")) {
    case 1: return row.text("In_Exercicio");
    case 2: return row.text("In_Trimestre_Apuracao").right(1) + u"º Trimestre"_s + year;
    // The clamp keeps the index from 1 to 12, so a month stored as 0 reads entry 1 and not one
    // outside that range.
    case 3: return gMeses[std::clamp(int(row.integer("In_Mes_Apuracao")), 1, 12)].trimmed() + year;
    case 4: return FormataData(row.text("Da_Inicial")) + u" a "_s + FormataData(row.text("Da_Final"));
    }
    // A row without one of the four forms has an empty period, which the count of repeated ones
    // below skips.
    return {};
}
constexpr ColunaDerivada derivadas[] = {{"ACAO_JUDICIAL_SALDO_NEGATIVO", "No_Periodo", periodo}};

} // namespace

void Verifica_Ficha_Acao_Judicial_Saldo_Negativo(const QString &ficha)
{
    VerificaLinhas(ficha, CodigoDaFicha("0480130|0500130", ficha));
    // Three rows of which two share a period give 3 - 2 = 1. However many repeat, a single issue
    // is stored, at the row with the highest N.
    const QString repeated = u"SELECT count(*) - count(DISTINCT No_Periodo) FROM ACAO_JUDICIAL_SALDO_NEGATIVO "
        "WHERE Id_Declaracao = ? AND No_Periodo <> ''"_s;
    if (gBancoDados.value(repeated, {gDeclaracao.Id_Declaracao}).toInt() == 0)
        return;
    Query last = LinhasDaFicha(ficha, u"N DESC"_s);
    last.next();
    Pendencia place = LugarDaLinha(u"02"_s, ficha, last);
    place.codigo = CodigoDaFicha("0480120|0500120", ficha);
    GravaPendencia(place, "Co_Forma_Apuracao");
}

// Without extern a const at namespace level would be visible in this source alone.
extern const FamiliaCredito AcaoJudicial{
    .formas = formas, .regras = RegrasAcaoJudicial, .verificacoes = verificacoes, .derivadas = derivadas,
    .impressas = ImpressaoAcaoJudicial};
