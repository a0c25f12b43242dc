#include "fichas.h"

#include "entry/condicoes.h"
#include "framework/consultas.h"
#include "framework/identificadores.h"
#include "pendencias.h"

namespace {

template <Coluna c> bool wrongCpf(const Row &row) { return !Vazio<c>(row) && !ValidaCPF(row.text(c.nome)); }
template <Coluna c> constexpr std::array<Regra, 2> cpf(const char *missing, const char *wrong)
{
    return {{{missing, Vazio<c>, c.nome}, {wrong, wrongCpf<c>, c.nome}}};
}

template <Coluna ddd, Coluna number> bool noAreaCode(const Row &row) { return Vazio<ddd>(row) && !Vazio<number>(row); }
template <Coluna ddd> bool shortAreaCode(const Row &row) { return row.text(ddd.nome).size() == 1; }
template <Coluna ddd, Coluna number> bool noNumber(const Row &row)
{
    return row.text(ddd.nome).size() > 1 && Vazio<number>(row);
}
template <Coluna number> bool wrongNumber(const Row &row)
{
    const QString text = row.text(number.nome);
    return !text.isEmpty() && (text.size() < 6 || text.size() > 9 || !SoDigitos(text));
}
template <Coluna ddd, Coluna number> constexpr std::array<Regra, 4> phone(
    const char *missingCode, const char *shortCode, const char *missing, const char *wrong)
{
    return {{{missingCode, noAreaCode<ddd, number>, ddd.nome, Prossegue},
        {shortCode, shortAreaCode<ddd>, ddd.nome, Prossegue},
        {missing, noNumber<ddd, number>, number.nome},
        {wrong, wrongNumber<number>, number.nome}}};
}

template <Coluna c> bool wrongEmail(const Row &row)
{
    const QString address = row.text(c.nome);
    return !address.isEmpty() && (address.size() < 5 || !address.contains(u'@') || !address.contains(u'.'));
}

bool noStateOfRegistration(const Row &row)
{
    return !Vazio<"Nu_CRC_Responsavel">(row) && row.text("Co_UF_CRC_Responsavel").size() != 2;
}
bool noRegistration(const Row &row) { return Vazio<"Nu_CRC_Responsavel">(row) && !Vazio<"Co_UF_CRC_Responsavel">(row); }
bool unknownState(const Row &row)
{
    return !Vazio<"Nu_CRC_Responsavel">(row) && !noStateOfRegistration(row)
        && !ExisteUF(row.text("Co_UF_CRC_Responsavel"));
}

constexpr auto nomeRepresentante = RegrasNome<"No_Representante">("0040010", "0040020", "0040030");
constexpr auto cpfRepresentante = cpf<"Nu_CPF_Representante">("0040040", "0040050");
constexpr auto telefoneRepresentante = phone<"Nu_DDD_Telefone_Representante", "Nu_Telefone_Representante">(
    "0040070", "0040080", "0040090", "0040100");
constexpr auto faxRepresentante = phone<"Nu_DDD_Fax_Representante", "Nu_Fax_Representante">(
    "0040110", "0040130", "0040140", "0040120");
constexpr Regra emailRepresentante[] = {{"0040150", wrongEmail<"No_Email_Representante">, "No_Email_Representante"}};
constexpr auto nomeResponsavel = RegrasNome<"No_Responsavel">("0040160", "0040170", "0040180");
constexpr auto cpfResponsavel = cpf<"Nu_CPF_Responsavel">("0040200", "0040190");
constexpr Regra crcResponsavel[] = {
    {"0040210", noStateOfRegistration, "Co_UF_CRC_Responsavel"},
    {"0040220", noRegistration, "Nu_CRC_Responsavel"},
    {"0999992", unknownState, "Co_UF_CRC_Responsavel"},
};
constexpr auto telefoneResponsavel = phone<"Nu_DDD_Telefone_Responsavel", "Nu_Telefone_Responsavel">(
    "0040230", "0040240", "0040250", "0040260");
constexpr auto faxResponsavel = phone<"Nu_DDD_Fax_Responsavel", "Nu_Fax_Responsavel">(
    "0040270", "0040290", "0040300", "0040280");
constexpr Regra emailResponsavel[] = {{"0040310", wrongEmail<"No_Email_Responsavel">, "No_Email_Responsavel"}};
constexpr Regras pessoaJuridica[] = {
    nomeRepresentante, cpfRepresentante, telefoneRepresentante, faxRepresentante, emailRepresentante,
    nomeResponsavel, cpfResponsavel, crcResponsavel, telefoneResponsavel, faxResponsavel, emailResponsavel};

// Who speaks for a person, by what happened to that person
bool holder(const Row &row)
{
    return !Vazio<"Nu_CPF_Responsavel">(row) && row.text("Nu_CPF_Responsavel") == gDeclaracao.Nu_CPF_CNPJ.texto();
}
constexpr std::array<Regra, 3> representative(const char *missing, const char *ofHolder)
{
    const auto [empty, wrong] = cpf<"Nu_CPF_Responsavel">(missing, "0005060");
    return {empty, wrong, Regra{ofHolder, holder, "Nu_CPF_Responsavel"}};
}
bool beforeBirth(const Row &row)
{
    return Anterior(row.text("Da_Data1"), RetornaCampo(u"DECLARACAO"_s, u"Da_Nascimento"_s, u"Id_Declaracao = ?"_s,
                                                       {gDeclaracao.Id_Declaracao}));
}
bool beforeDeath(const Row &row) { return Anterior(row.text("Da_Data2"), row.text("Da_Data1")); }
// A document that is corrected keeps its day of creation, though more has happened since.
bool notYet(const Row &row)
{
    return Posterior(row.text("Da_Data2"), gDeclaracao.retificadora() ? gDeclaracao.Da_Transmissao_Declaracao
                                                                      : gDeclaracao.Da_Criacao_Declaracao);
}
bool withCertificate(const Row &row) { return row.flag("In_Certidao_Emitida"); }
bool withoutCertificate(const Row &row) { return !withCertificate(row); }

constexpr auto nomeEspolio = RegrasNome<"No_Representante">("0041010", "0041020", "0041030");
constexpr auto cpfEspolio = representative("0041040", "0041050");
constexpr Regra obito[] = {
    {"0041060", Vazio<"Da_Data1">, "Da_Data1"},
    {"0005010", DataInvalida<"Da_Data1">, "Da_Data1"},
    {"0041070", DepoisDaCriacao<"Da_Data1">, "Da_Data1"},
    {"0041075", beforeBirth, "Da_Data1"},
};
// An estate that has not been shared yet offsets its own taxes.
QStringList openInventory(const Row &)
{
    return {gDeclaracao.declaracaoCompensacao() ? u" Se o inventário ainda não terminou, crie o documento com o CPF do "
                                                  "falecido, sem a Situação Especial."_s : QString()};
}
constexpr Regra partilha[] = {
    {"0041080", Vazio<"Da_Data2">, "Da_Data2", MessageBox::Error, openInventory},
    {"0005010", DataInvalida<"Da_Data2">, "Da_Data2"},
    {"0041090", notYet, "Da_Data2", Prossegue},
    {"0041100", beforeDeath, "Da_Data2"},
};
constexpr auto nomeIncapaz = RegrasNome<"No_Representante">("0041110", "0041120", "0041130");
constexpr auto cpfIncapaz = representative("0041140", "0041150");
constexpr auto nomeSaida = RegrasNome<"No_Representante">("0041160", "0041170", "0041180");
constexpr auto cpfSaida = representative("0041190", "0041200");
constexpr Regra certidao[] = {
    Encerra(withoutCertificate),
    {"0041210", Vazio<"Da_Data2">, "Da_Data2"},
    {"0005010", DataInvalida<"Da_Data2">, "Da_Data2"},
    {"0041220", notYet, "Da_Data2"},
};
constexpr Regra saida[] = {
    Encerra(withCertificate),
    {"0041230", Vazio<"Da_Data2">, "Da_Data2"},
    {"0005010", DataInvalida<"Da_Data2">, "Da_Data2"},
    {"0041240", notYet, "Da_Data2"},
};
constexpr auto nomeOutro = RegrasNome<"No_Representante">("0041250", "0041260", "0041270");
constexpr auto cpfOutro = representative("0041280", "0041290");
const std::vector<Regras> eventos[] = {{nomeEspolio, cpfEspolio, obito, partilha}, {nomeIncapaz, cpfIncapaz},
    {nomeSaida, cpfSaida, certidao, saida}, {nomeOutro, cpfOutro}};

void check(const QString &ficha, std::span<const Regras> chains)
{
    for (Query row = LinhasDaFicha(ficha); row.next();)
        for (Regras chain : chains)
            GravaFalhas(chain, row, {.botao = u"01"_s, .ficha = ficha});
}

} // namespace

void Verifica_Ficha_Representante(const QString &ficha) { check(ficha, pessoaJuridica); }

void Verifica_Ficha_Representante_PF(const QString &ficha)
{
    const int event = gCredito.Co_Evento_Titular_Credito.numero();
    if (event >= 1 && event <= 4)
        check(ficha, eventos[event - 1]);
}
