#include "regras_beneficiario.h"

#include "condicoes.h"
#include "framework/consultas.h"
#include "framework/identificadores.h"

namespace {

constexpr const char *numero = "Nu_CPFCNPJ_Beneficiario", *nascido = "Da_Nascimento_Beneficiario";

bool wrongCnpj(const Row &row) { return !ValidaCNPJ(row.text(numero)); }
bool wrongCpf(const Row &row) { return !ValidaCPF(row.text(numero)); }
bool ofDeclarant(const Row &row) { return row.text(numero).left(8) == gDeclaracao.Nu_CPF_CNPJ.left(8); }
bool specialHolder() { return gCredito.In_Situacao_Especial_Titular == "1"; }
bool deadHolder() { return specialHolder() && gCredito.Co_Evento_Titular_Credito == "01"; }
// Ficha 001 has the holder's account, but not while somebody speaks for him: then it stands here, if he lives.
bool declarant(const Row &row)
{
    return row.text(numero) == gDeclaracao.Nu_CPF_CNPJ.texto() && (!specialHolder() || deadHolder());
}
// Companies are told apart by the root of their number. A walk over all rows counts them itself, as Nu_Iguais.
bool repeated(const Row &row)
{
    if (row.has("Nu_Iguais"))
        return row.integer("Nu_Iguais") > 1;
    const bool company = row.text("Co_Tipo_Contribuinte") == u"01";
    const int size = company ? 8 : 14;
    return ExisteRegistro(u"DADOS_BANCARIOS"_s,
        u"Id_Declaracao = ? AND Id_Sequencia <> ? AND (Co_Tipo_Contribuinte = '01') = ? "
        "AND substr(Nu_CPFCNPJ_Beneficiario, 1, ?) = ?"_s,
        {gDeclaracao.Id_Declaracao, row.integer("Id_Sequencia"), company, size, row.text(numero).left(size)});
}

QStringList quemRecebe(const Row &)
{
    return {deadHolder() ? u"Informe a conta de cada herdeiro ou do cônjuge. Se o documento foi criado com o CPF de um "
                           "deles, crie-o de novo com o do falecido."_s
                         : u"A conta dele é a da ficha Dados Iniciais."_s};
}

// A company that is liquidated hands its credit to companies and persons, a person only to persons.
constexpr Regra empresa[] = {
    {"0030010", Vazio<"Nu_CPFCNPJ_Beneficiario">, numero},
    {"0030020", wrongCnpj, numero},
    {"0030030", ofDeclarant, numero},
    {"0030040", repeated, numero},
};
constexpr Regra semCpf[] = {{"0030120", Vazio<"Nu_CPFCNPJ_Beneficiario">, numero}};
constexpr Regra pessoa[] = {{"0030130", wrongCpf, numero}, {"0030140", repeated, numero}};
constexpr Regra outraPessoa[] = {
    {"0031010", Vazio<"Nu_CPFCNPJ_Beneficiario">, numero},
    {"0031020", wrongCpf, numero},
    {"0031030", declarant, numero, MessageBox::Error, quemRecebe},
    {"0031040", repeated, numero},
};

constexpr auto nome = RegrasNome<"No_Beneficiario", ComBrancos>("0030050", "0030060", "0030070");
constexpr auto nomePessoa = RegrasNome<"No_Beneficiario", ComBrancos>("0030150", "0030160", "0030170");
constexpr auto outroNome = RegrasNome<"No_Beneficiario", ComBrancos>("0031050", "0031060", "0031070");

constexpr std::array<Regra, 3> birth(const char *missing, const char *wrong, const char *late)
{
    return {{{missing, Vazio<"Da_Nascimento_Beneficiario">, nascido},
             {wrong, DataInvalida<"Da_Nascimento_Beneficiario">, nascido},
             {late, DepoisDaCriacao<"Da_Nascimento_Beneficiario">, nascido}}};
}
constexpr auto nascimento = birth("0030180", "0030190", "0030200");
constexpr auto outroNascimento = birth("0031080", "0031090", "0031100");

bool unknownAccount(const Row &row)
{
    return !ExisteRegistro(u"CB_TIPO_CONTA"_s, u"Co_Conta = ?"_s, {row.text("In_Tipo_Conta")});
}
// Money of public bodies needs no account at a bank.
template <auto condition> constexpr auto atBank = Todas<Nao<Um<"In_Tipo_Conta", "3">>, condition>;
template <Coluna c, int size> bool notOfSize(const Row &row) { return row.text(c.nome).size() != size; }
bool noShare(const Row &row) { return row.number("Va_Percentual_Cabivel") <= 0; }
bool shareAbove100(const Row &row) { return row.number("Va_Percentual_Cabivel") > 100; }

using Codigos = const char *const[9];
constexpr std::array<Regra, 9> account(Codigos &codes)
{
    return {{
        {codes[0], unknownAccount, "In_Tipo_Conta", Prossegue},
        {codes[1], atBank<SemCodigo<"Nu_Banco_Beneficiario">>, "Nu_Banco_Beneficiario"},
        {codes[2], atBank<notOfSize<"Nu_Banco_Beneficiario", 3>>, "Nu_Banco_Beneficiario"},
        {codes[3], atBank<SemCodigo<"Nu_Agencia_Beneficiario">>, "Nu_Agencia_Beneficiario"},
        {codes[4], atBank<notOfSize<"Nu_Agencia_Beneficiario", 4>>, "Nu_Agencia_Beneficiario"},
        {codes[5], atBank<SemCodigo<"Nu_CC_Beneficiario">>, "Nu_CC_Beneficiario"},
        {codes[6], atBank<Vazio<"Nu_DV_CC_Beneficiario">>, "Nu_DV_CC_Beneficiario"},
        {codes[7], noShare, "Va_Percentual_Cabivel"},
        {codes[8], shareAbove100, "Va_Percentual_Cabivel"},
    }};
}
constexpr auto conta = account(
    {"0030205", "0030080", "0030085", "0030090", "0030095", "0030100", "0030105", "0030110", "0030115"});
constexpr auto contaPessoa = account(
    {"0030205", "0030210", "0030215", "0030220", "0030225", "0030230", "0030235", "0030240", "0030250"});
constexpr auto outraConta = account(
    {"0031105", "0031110", "0031115", "0031120", "0031125", "0031130", "0031135", "0031140", "0031150"});

constexpr Regra contaPublica[] = {{"0030207", Um<"In_Tipo_Conta", "3">, "In_Tipo_Conta", MessageBox::Information}};

constexpr Regras daEmpresa[] = {empresa, nome, conta};
constexpr Regras daPessoa[][6] = {{semCpf, pessoa, nomePessoa, nascimento, contaPessoa, contaPublica},
                                  {{}, pessoa, nome, nascimento, conta, contaPublica}};
constexpr Regras deOutraPessoa[][5] = {{outraPessoa, outroNome, nascimento, outraConta, contaPublica},
                                       {outraPessoa, outroNome, outroNascimento, outraConta, contaPublica}};

} // namespace

std::span<const Regras> RegrasBeneficiario(const QString &ficha, const Row &row, Momento momento)
{
    if (ficha == u"002B")
        return deOutraPessoa[momento == Verificando];
    if (row.text("Co_Tipo_Contribuinte") == u"01")
        return daEmpresa;
    return daPessoa[momento == Verificando];
}
