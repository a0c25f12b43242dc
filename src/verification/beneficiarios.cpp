#include "fichas.h"

#include "condicoes.h"
#include "framework/consultas.h"
#include "framework/identificadores.h"
#include "pendencias.h"

namespace {

bool wrongCnpj(const Row &row) { return !ValidaCNPJ(row.text("Nu_CPFCNPJ_Beneficiario")); }
bool wrongCpf(const Row &row) { return !ValidaCPF(row.text("Nu_CPFCNPJ_Beneficiario")); }
bool ofDeclarant(const Row &row)
{
    return row.text("Nu_CPFCNPJ_Beneficiario").left(8) == gDeclaracao.Nu_CPF_CNPJ.left(8);
}
bool declarant(const Row &row) { return row.text("Nu_CPFCNPJ_Beneficiario") == gDeclaracao.Nu_CPF_CNPJ.texto(); }
bool repeated(const Row &row) { return row.integer("Nu_Iguais") > 1; }

// A company that is liquidated hands its credit to companies and persons, a person only to persons.
constexpr Regra empresa[] = {
    {"0030010", Vazio<"Nu_CPFCNPJ_Beneficiario">},
    {"0030020", wrongCnpj},
    {"0030030", ofDeclarant},
    {"0030040", repeated},
};
constexpr Regra pessoa[] = {{"0030130", wrongCpf}, {"0030140", repeated}};
constexpr Regra outraPessoa[] = {
    {"0031010", Vazio<"Nu_CPFCNPJ_Beneficiario">},
    {"0031020", wrongCpf},
    {"0031030", declarant},
    {"0031040", repeated},
};

constexpr auto nome = RegrasNome<"No_Beneficiario">("0030050", "0030060", "0030070");
constexpr auto outroNome = RegrasNome<"No_Beneficiario">("0031050", "0031060", "0031070");

using Codigos = const char *const[9];
constexpr std::array<Regra, 3> birth(const char *missing, const char *wrong, const char *late)
{
    return {{{missing, Vazio<"Da_Nascimento_Beneficiario">}, {wrong, DataInvalida<"Da_Nascimento_Beneficiario">},
             {late, DepoisDaCriacao<"Da_Nascimento_Beneficiario">}}};
}
constexpr auto nascimento = birth("0030180", "0030190", "0030200");
constexpr auto outroNascimento = birth("0031080", "0031090", "0031100");

bool unknownAccount(const Row &row)
{
    return !ExisteRegistro(u"CB_TIPO_CONTA"_s, u"Co_Conta = ?"_s, {row.text("In_Tipo_Conta")});
}
// Money of public bodies needs no account at a bank.
template <bool (*condicao)(const Row &)> bool atBank(const Row &row)
{
    return row.text("In_Tipo_Conta") != u"3" && condicao(row);
}
template <Coluna c, int size> bool notOfSize(const Row &row) { return row.text(c.nome).size() != size; }
bool noShare(const Row &row) { return row.number("Va_Percentual_Cabivel") <= 0; }
bool shareAbove100(const Row &row) { return row.number("Va_Percentual_Cabivel") > 100; }
constexpr std::array<Regra, 9> account(Codigos &codes)
{
    return {{
        {codes[0], unknownAccount, "", Prossegue},
        {codes[1], atBank<Vazio<"Nu_Banco_Beneficiario">>},
        {codes[2], atBank<notOfSize<"Nu_Banco_Beneficiario", 3>>},
        {codes[3], atBank<Vazio<"Nu_Agencia_Beneficiario">>},
        {codes[4], atBank<notOfSize<"Nu_Agencia_Beneficiario", 4>>},
        {codes[5], atBank<Vazio<"Nu_CC_Beneficiario">>},
        {codes[6], atBank<Vazio<"Nu_DV_CC_Beneficiario">>},
        {codes[7], noShare},
        {codes[8], shareAbove100},
    }};
}
constexpr auto conta = account(
    {"0030205", "0030080", "0030085", "0030090", "0030095", "0030100", "0030105", "0030110", "0030115"});
constexpr auto outraConta = account(
    {"0031105", "0031110", "0031115", "0031120", "0031125", "0031130", "0031135", "0031140", "0031150"});

using Cadeias = std::span<const Regras>;
constexpr Regras empresaLiquidacao[] = {empresa, nome, conta}, pessoaLiquidacao[] = {pessoa, nome, nascimento, conta};
constexpr Regras outros[] = {outraPessoa, outroNome, outroNascimento, outraConta};

// Checks each row up to its first failure; returns the sum of the shares, nothing when there is no row.
std::optional<Money> checkRows(const QString &ficha, Cadeias companies, Cadeias persons)
{
    std::optional<Money> sum;
    // Companies are told apart by the root of their number.
    for (Query row(u"SELECT *, count(*) OVER (PARTITION BY Co_Tipo_Contribuinte = '01', "
                   "substr(Nu_CPFCNPJ_Beneficiario, 1, iif(Co_Tipo_Contribuinte = '01', 8, 14))) AS Nu_Iguais "
                   "FROM DADOS_BANCARIOS WHERE Id_Declaracao = ? ORDER BY N"_s,
             {gDeclaracao.Id_Declaracao});
         row.next();) {
        sum = sum.value_or(Money()) + row.money("Va_Percentual_Cabivel");
        for (Regras chain : row.text("Co_Tipo_Contribuinte") == u"01" ? companies : persons)
            if (GravaFalhas(chain, row, LugarDaLinha(u"01"_s, ficha, row)))
                break;
    }
    return sum;
}

constexpr Money whole = Money::fromCents(100'00);

void storeSum(const QString &ficha, const QString &codigo, Money sum = {})
{
    GravaPendencia({.botao = u"01"_s, .ficha = ficha, .codigo = codigo, .valores = {sum.toString()}});
}

} // namespace

void Verifica_Ficha_Beneficiarios_Liquidacao(const QString &ficha)
{
    const auto sum = checkRows(ficha, empresaLiquidacao, pessoaLiquidacao);
    if (!sum)
        storeSum(ficha, u"0030255"_s);
    else if (*sum != whole)
        storeSum(ficha, *sum < whole ? u"0030260"_s : u"0030270"_s, *sum);
}

void Verifica_Ficha_Outros_Beneficiarios(const QString &ficha)
{
    const auto sum = checkRows(ficha, outros, outros);
    if (!sum)
        storeSum(ficha, u"0031155"_s);
    else if (*sum > whole)
        storeSum(ficha, u"0031160"_s, *sum);
    if (gCredito.In_Outros_Beneficiarios != "1")
        return;
    // The holder keeps a part.
    const Money total = sum.value_or(Money())
        + SomaCampoTabela(
            u"DECLARACAO"_s, u"Va_Percentual_Cabivel"_s, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    if (total != whole)
        storeSum(ficha, total < whole ? u"0031170"_s : u"0031180"_s, total);
}
