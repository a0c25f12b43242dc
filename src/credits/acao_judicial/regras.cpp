/*
 * Holds what the rows of these fichas must fulfil, as tables of rules that pair codes, a condition
 * that is true when something is wrong, and the column to point at. The first three digits of a
 * code tell its ficha. The rules are cut into small groups because a failed rule keeps the later
 * ones of its group from being judged, unless it is marked Prossegue. The table at the end assigns
 * the groups to fichas, so how they are joined there decides which issues can appear together.
 */
#include "acao_judicial.h"

#include "credits/condicoes_credito.h"
#include "framework/consultas.h"

namespace {

// ---- Header ----

template <Coluna c> constexpr auto depoisDaTransmissao =
    [](const Row &row) { return Posterior(row.text(c.nome), gDeclaracao.Da_Transmissao_Declaracao); };
template <Coluna a, Coluna b> bool depoisDe(const Row &row) { return Posterior(row.text(a.nome), row.text(b.nome)); }
// The comparison is strict: asking for exactly the whole credit is accepted.
constexpr auto pedeMais = Maior<"Va_Pedido_ou_Utilizado", "Va_Credito">;
bool utilizaMais(const Row &row) { return gDeclaracao.declaracaoCompensacao() && pedeMais(row); }
bool ressarcimento(const Row &) { return gDeclaracao.pedidoRessarcimento(); }

// Credits of a period (004 to 009, 045, 135, 167 to 170); the last five share their messages.
constexpr auto credito = std::to_array<Regra>({
    {"1350010|0041310|0050010|0060010|0070010|0080010|0090010|0450010", Zerado<"Va_Credito">, "Va_Credito"},
});
// An empty date stops the group before its validity is judged, so one missing date gives one
// issue.
constexpr auto inicio = std::to_array<Regra>({
    {"1350020|0041320|0050020|0060020|0070020|0080020|0090020|0450020", Vazio<"Da_Periodo_Inicial">,
     "Da_Periodo_Inicial"},
    {"1350030|0041330|0050030|0060030|0070030|0080030|0090030|0450030", DataInvalida<"Da_Periodo_Inicial">,
     "Da_Periodo_Inicial"},
});
// Apart from the group of the first day, so that in the older fichas both dates can be reported at
// once.
constexpr auto fim = std::to_array<Regra>({
    {"1350040|0041340|0050040|0060040|0070040|0080040|0090040|0450040", Vazio<"Da_Periodo_Final">, "Da_Periodo_Final"},
    {"1350050|0041350|0050050|0060050|0070050|0080050|0090050|0450050", DataInvalida<"Da_Periodo_Final">,
     "Da_Periodo_Final"},
});
// Two separate faults of a period: it starts after its end, or it ends after the transmission of
// the declaration.
constexpr auto ordem = std::to_array<Regra>({
    {"1350060|0041360|0050060|0060060|0070060|0080060|0090060|0450060",
     depoisDe<"Da_Periodo_Inicial", "Da_Periodo_Final">, "Da_Periodo_Inicial"},
    {"1350065|0041365|0050065|0060065|0070065|0080065|0090065|0450065", depoisDaTransmissao<"Da_Periodo_Final">,
     "Da_Periodo_Final"},
});
// The first rule concerns a compensation, the other two a ressarcimento. With a credit of 500,00,
// a use of 500,01 fails the first; a request of 0,00 fails the second and one of 500,01 the third.
// For a restituição none of them applies.
constexpr auto valor = std::to_array<Regra>({
    {"1350080|0041380|0050080|0060080|0070080|0080080|0090080|0450080", utilizaMais, "Va_Credito"},
    {"1350100|0041400|0050100|0060100|0070100|0080100|0090100|0450100",
     Todas<ressarcimento, Zerado<"Va_Pedido_ou_Utilizado">>, "Va_Pedido_ou_Utilizado"},
    {"1350110|0041410|0050110|0060110|0070110|0080110|0090110|0450110", Todas<ressarcimento, pedeMais>,
     "Va_Pedido_ou_Utilizado"},
});
// A period that ends in the future keeps the amounts of the older fichas from being judged.
constexpr auto ordemValor = Junta(ordem, valor);
// Fichas 135 and 167 to 170 judge the period as one chain: a missing first day hides what is wrong
// with the last. Their amounts stay in a group apart and are judged in any case.
constexpr auto periodo = Junta(inicio, fim, ordem);

// Credits with an initial amount: undue payment (046), negative balance (047, 049), IRRF (051, 052), others (053)
constexpr Regra grupo[] = {{"0460020", SemCodigo<"In_Grupo_Tributo">, "In_Grupo_Tributo"}};
constexpr Regra descricao[] = {{"0530050", Vazio<"Ds_Descricao">, "Ds_Descricao"}};
// Only these three fichas have both a period and an initial amount, as types 4 to 6 do in
// CreditoAcaoJudicial.
constexpr Regra primeiroDia[] = {
    {"0460040|0510050|0520050", Vazio<"Da_Periodo_Inicial">, "Da_Periodo_Inicial"},
    {"0460050|0510060|0520060", DataInvalida<"Da_Periodo_Inicial">, "Da_Periodo_Inicial"},
};
constexpr auto ultimoDia = std::to_array<Regra>({
    {"0460060|0510070|0520070", Vazio<"Da_Periodo_Final">, "Da_Periodo_Final"},
    {"0460070|0510080|0520080", DataInvalida<"Da_Periodo_Final">, "Da_Periodo_Final"},
});
constexpr auto entrega = std::to_array<Regra>({
    {"0460085|0510090|0520090", depoisDaTransmissao<"Da_Periodo_Final">, "Da_Periodo_Final"},
});
// Kept apart from the delivery rule because the order differs: 046 looks at the reversed period
// first, 051 and 052 at the delivery.
constexpr auto inverso = std::to_array<Regra>({
    {"0460080|0510100|0520100", depoisDe<"Da_Periodo_Inicial", "Da_Periodo_Final">, "Da_Periodo_Inicial"},
});
// For 051 and 052 the three are one chain, so a missing last day ends it, whereas 046 takes them
// as separate groups.
constexpr auto ultimoDiaIRRF = Junta(ultimoDia, entrega, inverso);

// A succession without an event gives nothing to compare.
bool semReferencia(const Row &row) { return gCredito.deSucedida() && Vazio<"Co_Evento_Sucedida">(row); }
bool tipo(const char *creditos) { return Contem(creditos, gDeclaracao.Co_Tipo_Credito); }
// True for a declarant who is not a legal entity, with a credit of type 04 or 07. It selects
// between the rules on the initial amount below.
bool pessoa(const Row &) { return !gDeclaracao.pessoaJuridica() && tipo("04 07"); }
// Compares the credit with its initial amount. In a cisão the limit is the successor's share:
// 33,33 % of 1.000,00 is taken as 33,335 %, so 333,35 passes and 333,36 does not. Otherwise the
// limit is the initial amount itself. Code 0460120 stands in two rules, but pessoa and its
// negation keep them from both being raised. The rules marked Prossegue let the last one, on the
// amount used, still be judged.
constexpr Regra inicial[] = {
    {"0470090|0490090|0510120|0520120|0460090|0530090", Zerado<"Va_Credito_Inicial">, "Va_Credito_Inicial"},
    {"0470100|0490100|0510130|0520130|0460100|0530100", Zerado<"Va_Credito">, "Va_Credito"},
    {"0460120|0530150", Todas<pessoa, Maior<"Va_Credito", "Va_Credito_Inicial">>, "Va_Credito"},
    {"0470115|0490115|0510140|0520140|0460115|0530140",
     Todas<Nao<pessoa>, AcimaDaParte<"Va_Credito_Inicial", "Va_Credito">>, "Va_Credito", Prossegue},
    {"0470120|0490120|0510150|0520150|0460120|0530150",
     Todas<Nao<Alguma<pessoa, semReferencia>>, AcimaDoInicial<"Va_Credito_Inicial">>, "Va_Credito", Prossegue},
    {"0470040|0490040|0510040|0520040|0460038|0530040",
     Todas<Nao<semReferencia>, InteiroMasUsado<"Va_Credito_Inicial">>, "Va_Credito", Prossegue},
    {"0470020|0490020|0510020|0520020|0460125|0530020", utilizaMais, "Va_Credito"},
};

// ---- Periods of a negative balance (048, 050) ----

constexpr auto anual = Um<"Co_Forma_Apuracao", "01">, trimestral = Um<"Co_Forma_Apuracao", "02">;
constexpr auto mensal = Um<"Co_Forma_Apuracao", "03">, outra = Um<"Co_Forma_Apuracao", "04">;
// Compares the derived No_Periodo, so two rows are equal when their periods read the same.
bool repetido(const Row &row) { return ExisteOutraLinha(u"ACAO_JUDICIAL_SALDO_NEGATIVO"_s, row, {"No_Periodo"}); }
// Each form of period is asked only for its own fields: a quarter without a year gives 0480040 in
// ficha 048, while missing days are no issue there. A repeated period is judged here while typing;
// in the verification Verifica_Ficha_Acao_Judicial_Saldo_Negativo raises the same code once for
// the whole ficha.
constexpr Regra periodos[] = {
    {"0480010|0500010", SemCodigo<"Co_Forma_Apuracao">, "Co_Forma_Apuracao"},
    {"0480020|0500020", Todas<anual, SemCodigo<"In_Exercicio">>, "In_Exercicio"},
    {"0480030|0500030", Todas<trimestral, SemCodigo<"In_Trimestre_Apuracao">>, "In_Trimestre_Apuracao"},
    {"0480050|0500050", Todas<mensal, SemCodigo<"In_Mes_Apuracao">>, "In_Mes_Apuracao"},
    {"0480040|0500040", Todas<Alguma<trimestral, mensal>, SemCodigo<"In_Ano_Apuracao">>, "In_Ano_Apuracao"},
    {"0480060|0500060", Todas<outra, Vazio<"Da_Inicial">>, "Da_Inicial"},
    AoVerificar({"0480070|0500070", Todas<outra, DataInvalida<"Da_Inicial">>, "Da_Inicial"}),
    {"0480080|0500080", Todas<outra, Vazio<"Da_Final">>, "Da_Final"},
    AoVerificar({"0480090|0500090", Todas<outra, DataInvalida<"Da_Final">>, "Da_Final"}),
    {"0480100|0500100", Todas<outra, depoisDaTransmissao<"Da_Final">>, "Da_Final"},
    {"0480110|0500110", Todas<outra, depoisDe<"Da_Inicial", "Da_Final">>, "Da_Final"},
    AoDigitar({"0480120|0500120", repetido, "Co_Forma_Apuracao"}),
};

// A ficha may stand in several entries, and each entry is a chain of its own. Joining two entries
// would let a failure in the first silence the second; splitting one would bring up issues that
// now wait for an earlier one to be solved.
constexpr RegrasFicha regras[] = {
    {"004 005 006 007 008 009 045 135 167 168 169 170", credito},
    {"004 005 006 007 008 009 045", inicio}, {"004 005 006 007 008 009 045", fim},
    {"004 005 006 007 008 009 045", ordemValor},
    {"135 167 168 169 170", periodo}, {"135 167 168 169 170", valor},
    {"046", grupo}, {"053", descricao}, {"046 051 052", primeiroDia},
    {"046", ultimoDia}, {"046", inverso}, {"046", entrega}, {"051 052", ultimoDiaIRRF},
    {"046 047 049 051 052 053", inicial},
    {"048 050", periodos},
};

} // namespace

// The span only points to the table above, which lasts as long as the program because it is
// static.
extern const std::span<const RegrasFicha> RegrasAcaoJudicial = regras;
