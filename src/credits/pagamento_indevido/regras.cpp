#include "pagamento_indevido.h"

#include "credits/condicoes_credito.h"
#include "framework/consultas.h"
#include "framework/identificadores.h"

namespace {

constexpr auto vencimentoAntesDoPeriodo = Antes<"Da_Vencimento", "Da_Periodo_Apuracao">;
constexpr auto arrecadacaoAntesDoPeriodo = Antes<"Da_Arrecadacao", "Da_Periodo_Apuracao">;
constexpr auto arrecadacaoAntesDoVencimento = Antes<"Da_Arrecadacao", "Da_Vencimento">;

constexpr auto periodoFuturo = DepoisDaCriacao<"Da_Periodo_Apuracao">;
bool semCnpj(const Row &row) { return gDeclaracao.pessoaJuridica() && row.text("Nu_CPF_CNPJ_Pagamento").isEmpty(); }

// A company types only the establishment and the check digits.
bool cnpjInvalido(const Row &row)
{
    const QString cnpj = row.text("Nu_CPF_CNPJ_Pagamento");
    return gDeclaracao.pessoaJuridica() && !cnpj.isEmpty() && !ValidaCNPJ(RaizCnpjCredito() + cnpj.right(6));
}

template <Coluna receita> bool SemReferencia(const Row &row)
{
    return row.text("Co_Receita") == QLatin1String(receita.nome) && row.text("Nu_Referencia").isEmpty();
}

constexpr auto comReferencia = Um<"Co_Receita", "1070 2050 4028 5300">;
bool referenciaInvalida(const Row &row)
{
    const auto invalida = row.text("Co_Receita") == u"4028" ? DV5DigitosInvalido : DV8DigitosInvalido;
    return comReferencia(row) && invalida(row.text("Nu_Referencia"));
}

// The yearly tax of a person has no period that ends with the year: it is due in quotas.
bool quotaNoFimDoAno(const Row &row)
{
    return row.text("Da_Periodo_Apuracao").startsWith(u"3112") && row.text("Co_Receita") == u"0211"
        && gDeclaracao.Co_Tipo_Contribuinte == "02" && gCredito.Pagamento.In_Grupo_Tributo == "01";
}

// Since then Simples Nacional is paid in a DAS, which is claimed elsewhere.
bool depoisDoSimplesFederal(const Row &row)
{
    return row.text("Co_Receita") == u"6106" && Posterior(row.text("Da_Periodo_Apuracao"), u"30062007"_s);
}

template <Coluna c> bool ZeradoNoSimples(const Row &row) { return row.text("Co_Receita") != u"7659" && Zerado<c>(row); }

bool periodoDeOutroExercicio(const Row &row)
{
    return RetornaGrupoTributo(gCredito.Pagamento.In_Grupo_Tributo) == u"IRPF"
        && row.text("Da_Periodo_Apuracao").mid(4, 4).toInt() != gCredito.Pagamento.In_Exercicio.numero() - 1;
}

// Some payments cannot be offset, in documents since 2009.
bool compensacaoDesde2009(const Row &)
{
    return gDeclaracao.declaracaoCompensacao() && !gDeclaracao.acaoJudicial() && !gCredito.emProcesso()
        && (!gDeclaracao.retificadora() || Posterior(gDeclaracao.dataRetificado(), u"01012009"_s));
}
template <Coluna receitas> constexpr auto naoCompensavel = Todas<Um<"Co_Receita", receitas>, compensacaoDesde2009>;

constexpr auto receitas = std::to_array<Regra>({
    {"0250050", naoCompensavel<"9113 9126">, "Co_Receita"},
    {"0250060", naoCompensavel<"7042 7093 7114 7122 7288">, "Co_Receita"},
    {"0250070", naoCompensavel<"0830 0842 1927 1919">, "Co_Receita"},
    {"0250075", naoCompensavel<"1136 1165 1194 1204 1210 1233 1240">, "Co_Receita"},
});

// What was confirmed while the row was entered is not asked again.
constexpr auto comum = Junta(std::to_array<Regra>({
    {"0261010", Vazio<"Da_Periodo_Apuracao">, "Da_Periodo_Apuracao"},
    AoVerificar({"0261020", DataInvalida<"Da_Periodo_Apuracao">, "Da_Periodo_Apuracao"}),
    {"0261030", periodoFuturo, "Da_Periodo_Apuracao"},
    {"0261040", semCnpj, "Nu_CPF_CNPJ_Pagamento", Prossegue},
    {"0261050", cnpjInvalido, "Nu_CPF_CNPJ_Pagamento", Prossegue},
    {"0261060", Vazio<"Co_Receita">, "Co_Receita"},
    {"0261090", SemReferencia<"1070">, "Nu_Referencia"},
    {"0261110", SemReferencia<"2050">, "Nu_Referencia"},
    {"0261120", SemReferencia<"4028">, "Nu_Referencia"},
    {"0261125", SemReferencia<"5300">, "Nu_Referencia"},
    {"0261100", referenciaInvalida, "Nu_Referencia"},
    AoVerificar(Encerra(comReferencia)),
    {"0261105", quotaNoFimDoAno, "Da_Vencimento"},
    {"0261130", Vazio<"Da_Vencimento">, "Da_Vencimento"},
    AoVerificar({"0261140", DataInvalida<"Da_Vencimento">, "Da_Vencimento"}),
    {"0261160", Zerado<"Va_Total">, "Va_Total"},
    AoDigitar({"0261150", vencimentoAntesDoPeriodo, "Da_Vencimento", Confirma}),
    AoDigitar({"0261155", arrecadacaoAntesDoPeriodo, "Da_Periodo_Apuracao", Confirma}),
    AoDigitar({"0261157", arrecadacaoAntesDoVencimento, "Da_Vencimento", Confirma}),
    AoDigitar({"0261165", MenosDeDezReais<"Va_Total">, "Va_Total", Confirma}),
    AoVerificar({"0261180", Todas<DeclaracaoCompensacao, Um<"Co_Receita", "7042 7093 7114 7122">>, "Co_Receita"}),
}), AoDigitar(receitas));

constexpr Regra simples[] = {
    {"0262010", Vazio<"Da_Periodo_Apuracao">, "Da_Periodo_Apuracao"},
    AoVerificar({"0262020", DataInvalida<"Da_Periodo_Apuracao">, "Da_Periodo_Apuracao"}),
    {"0262030", periodoFuturo, "Da_Periodo_Apuracao"},
    AoDigitar({"0261040", semCnpj, "Nu_CPF_CNPJ_Pagamento"}),
    AoDigitar({"0261050", cnpjInvalido, "Nu_CPF_CNPJ_Pagamento"}),
    {"0262038", Vazio<"Co_Receita">, "Co_Receita"},
    {"0262040", ZeradoNoSimples<"Va_Receita_Bruta">, "Va_Receita_Bruta"},
    {"0262050", ZeradoNoSimples<"Va_Percentual">, "Va_Percentual"},
    {"0262060", Zerado<"Va_Total">, "Va_Total"},
    {"0262032", depoisDoSimplesFederal, "Da_Periodo_Apuracao", Confirma},
    AoDigitar({"0262035", arrecadacaoAntesDoPeriodo, "Da_Periodo_Apuracao", Confirma}),
    AoDigitar({"0262065", MenosDeDezReais<"Va_Total">, "Va_Total", Confirma}),
};

// A tax may have been paid twice on one day.
bool pagamentoIgual(const Row &row)
{
    return ExisteOutraLinha(u"PAGAMENTO_INDEVIDO_DARF_IRPF"_s, row,
        {"Da_Arrecadacao", "Va_Total", "Co_Receita", "Da_Periodo_Apuracao", "Nu_Referencia", "Da_Vencimento"});
}
constexpr Regra irpf[] = {
    {"0263010", Vazio<"Da_Periodo_Apuracao">, "Da_Periodo_Apuracao"},
    AoVerificar({"0263020", DataInvalida<"Da_Periodo_Apuracao">, "Da_Periodo_Apuracao"}),
    {"0263030", periodoFuturo, "Da_Periodo_Apuracao"},
    {"0263035", periodoDeOutroExercicio, "Da_Periodo_Apuracao"},
    {"0263040", Vazio<"Co_Receita">, "Co_Receita"},
    {"0263070", Vazio<"Da_Vencimento">, "Da_Vencimento"},
    AoVerificar({"0263080", DataInvalida<"Da_Vencimento">, "Da_Vencimento"}),
    {"0263100", Zerado<"Va_Total">, "Va_Total"},
    AoDigitar({"0263105", MenosDeDezReais<"Va_Total">, "Va_Total", Confirma}),
    {"0263110", Vazio<"Da_Arrecadacao">, "Da_Arrecadacao"},
    AoVerificar({"0263120", DataInvalida<"Da_Arrecadacao">, "Da_Arrecadacao"}),
    AoDigitar({"0263130", arrecadacaoAntesDoPeriodo, "Da_Arrecadacao", Confirma}),
    AoDigitar({"0263140", arrecadacaoAntesDoVencimento, "Da_Arrecadacao", Confirma}),
    AoDigitar({"0263090", vencimentoAntesDoPeriodo, "Da_Vencimento", Confirma}),
    {"0263143", pagamentoIgual, "Da_Arrecadacao", Confirma},
};
// The quotas of a person's income tax
bool pagoDepois(const Row &row)
{
    return !gDeclaracao.retificadora() && gCredito.Pagamento.In_Grupo_Tributo == "01"
        && Posterior(row.text("Da_Arrecadacao"), gDeclaracao.dataReferencia());
}
constexpr Regra arrecadacao[] = {AoVerificar({"0263155", pagoDepois, "Da_Arrecadacao"})};

// A document has one credit, and its payments are found by their code.
bool outraReceita(const Row &row)
{
    const QString &revenue = gCredito.Pagamento.Co_Receita;
    return !revenue.isEmpty() && !row.text("Co_Receita").isEmpty() && row.text("Co_Receita") != revenue;
}
constexpr Regra receita[] = {
    {"0261190", outraReceita, "Co_Receita", Confirma,
     [](const Row &) { return QStringList{gCredito.Pagamento.Co_Receita}; }}};

template <bool retificadora> bool emitidoDepois(const Row &row)
{
    return gDeclaracao.retificadora() == retificadora
        && DarfNumeradoDepoisDe(row.text("Nu_Darf_Numerado"), gDeclaracao.dataReferencia());
}
constexpr Regra numerado[] = {
    AoDigitar({"0261130", Vazio<"Da_Vencimento">, "Da_Vencimento"}),
    AoDigitar({"0261160", Zerado<"Va_Total_Darf">, "Va_Total_Darf"}),
    AoDigitar({"0261157", arrecadacaoAntesDoVencimento, "Da_Vencimento", Confirma}),
    AoDigitar({"0261165", MenosDeDezReais<"Va_Total_Darf">, "Va_Total_Darf", Confirma}),
    AoVerificar({"0263185", emitidoDepois<false>, "Nu_Darf_Numerado"}),
    AoVerificar({"0263190", emitidoDepois<true>, "Nu_Darf_Numerado"}),
};

constexpr RegrasFicha regras[] = {
    {"026A", comum}, {"026B", simples}, {"026C", irpf}, {"026C", arrecadacao}, {"026D", numerado},
    {"026A 026B 026C", receita}};

} // namespace

const Regras ReceitasNaoCompensaveis = receitas;
extern const std::span<const RegrasFicha> RegrasPagamentoIndevido = regras;
