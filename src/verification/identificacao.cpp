/*
 * Checks the identification ficha of the open document: Selic rates, name, transmission date, the
 * document it rectifies or cancels, birth date, bank account and share. Each subject is a
 * constexpr chain of rules, which GravaFalhas tries in order on the single row and stores as
 * issues. Most conditions read the globals gDeclaracao and gCredito rather than the row, so both
 * must be loaded before. The order within a chain matters, since later rules rely on what earlier
 * ones have refused. The outcome of the chain for a rectified document also decides whether the
 * period of the credit is checked.
 */
#include "fichas.h"

#include "entry/condicoes.h"
#include "entry/selic.h"
#include "framework/consultas.h"
#include "framework/identificadores.h"
#include "identificacao.h"

namespace {

const QString &number() { return gDeclaracao.Nu_KELTA_Retificado; }

bool noSelicRate() { return !MesesSemSelic().isEmpty(); }
QStringList monthsWithoutRate(const Row &) { return {MesesSemSelic()}; }

bool notAsked() { return gDeclaracao.acaoJudicial() || gDeclaracao.cancelamento(); }
// Encerra ends the chain without an issue, so lawsuits and cancellations are not asked for the
// allegation.
constexpr Regra inconstitucionalidade[] = {
    Encerra(Se<notAsked>),
    {"0010430", SemCodigo<"Co_Alegacao_Inconstitucionalidade">, "Co_Alegacao_Inconstitucionalidade"},
    {"0010440", Um<"Co_Alegacao_Inconstitucionalidade", "02">, "Co_Alegacao_Inconstitucionalidade"},
};

constexpr Regra selic[] = {{"0010425", Se<noSelicRate>, SemCampo, MessageBox::Error, monthsWithoutRate}};
// Companies and persons share the column of the name; the message codes are what differs.
constexpr auto nomeEmpresarial = RegrasNome<"No_Nome_Empresarial">("0010010", "0010020", "0010030");
constexpr auto nomePessoa = RegrasNome<"No_Nome_Empresarial">("0010040", "0010050", "0010060");

bool sentBeforeCreation(const Row &row)
{
    // Both dates must be usable here, which the two rules before this one in the chain see to.
    return Anterior(row.text("Da_Transmissao_Declaracao"), gDeclaracao.Da_Criacao_Declaracao);
}
constexpr Regra transmissao[] = {
    {"0010100", Vazio<"Da_Transmissao_Declaracao">, "Da_Transmissao_Declaracao"},
    {"0010110", DataInvalida<"Da_Transmissao_Declaracao">, "Da_Transmissao_Declaracao"},
    {"0010120", sentBeforeCreation, "Da_Transmissao_Declaracao"},
};

// The document to which a rectifying document or a cancellation refers, by the parts of its number
bool wrongNumber() { return NumeroDocumentoInvalido(number()) != NumeroAceito; }
bool ofCancellation() { return EspecieNumeroDocumento(number()) == 8; }
// Kind 8 is also above 4. The chain for cancellations therefore asks for kind 8 first, to give it
// a message of its own.
bool ofRectifying() { return EspecieNumeroDocumento(number()) > 4; }
bool otherKind() { return EspecieNumeroDocumento(number()) != gDeclaracao.Co_Tipo_Documento.numero(); }
bool otherCredit()
{
    // The two characters from index 18 hold the credit type, raised by 50 for a lawsuit: type 08
    // is expected as 58 there, and as 8 otherwise.
    return number().mid(18, 2).toInt() != gDeclaracao.Co_Tipo_Credito.numero() + (gDeclaracao.acaoJudicial() ? 50 : 0);
}
bool otherTaxpayerType() { return number().mid(16, 1).toInt() != gDeclaracao.Co_Tipo_Contribuinte.numero(); }
bool laterThanTransmission() { return Posterior(gDeclaracao.dataRetificado(), gDeclaracao.Da_Transmissao_Declaracao); }
bool givenTo(const QString &cpfCnpj)
{
    // The check digits are tested together with a taxpayer's number, so a number that passes for
    // one taxpayer is taken as given to him.
    return ConfereDVNumeroDocumento(number(), gDeclaracao.Co_Tipo_Contribuinte, cpfCnpj) == DocumentoValido;
}

bool residualTooEarly()
{
    // The first day itself is still too early: a rectified document of 01/04/2007 is refused, one
    // of 02/04/2007 is not.
    return gDeclaracao.In_IPI_Residual == "1" && gDeclaracao.Co_Tipo_Credito == "01"
        && !Posterior(gDeclaracao.dataRetificado(), u"01042007"_s);
}
QStringList firstResidual(const Row &) { return {u"01/04/2007"_s}; }

// The companies to which the declarant has succeeded may have sent the document that is cancelled.
QStringList succeeded()
{
    QStringList companies;
    // Ficha 125 may have several events; those with condition 01 count here.
    for (Query event = LinhasDaFicha(u"125"_s); event.next();)
        if (event.text("Co_Condicao_Declarante") == u"01")
            companies.append(event.text("Nu_CNPJ_Sucedida"));
    return companies;
}
// This rule and the next two share out the cases where the number does not fit the declarant:
// several companies, exactly one, or none.
bool severalSuccessions() { return !givenTo(gDeclaracao.Nu_CPF_CNPJ) && succeeded().size() > 1; }
bool ofNeither()
{
    const QStringList companies = succeeded();
    // Looking at the first company is enough, because the chain has already stopped at
    // severalSuccessions when there are more. The test for an empty list must stay in front of
    // first().
    return !companies.isEmpty() && !givenTo(companies.first()) && !givenTo(gDeclaracao.Nu_CPF_CNPJ);
}
bool ofOther() { return succeeded().isEmpty() && !givenTo(gDeclaracao.Nu_CPF_CNPJ); }

// The empty and the malformed number are refused first, since the rules below cut the number at
// fixed positions.
constexpr Regra documentoCancelado[] = {
    {"0010175", Vazio<"Nu_KELTA_Retificado">, retificado},
    {"0010183", Se<wrongNumber>, retificado},
    {"0010195", Se<ofCancellation>, retificado},
    {"0010205", Se<ofRectifying>, retificado},
    {"0010215", Se<otherCredit>, retificado},
    {"0010239", Se<otherTaxpayerType>, retificado},
    {"0010225", Se<laterThanTransmission>, retificado},
    {"0010237", Se<residualTooEarly>, retificado, MessageBox::Error, firstResidual},
    {"0010280", Se<severalSuccessions>, retificado},
    {"0010241", Se<ofNeither>, retificado},
    {"0010235", Se<ofOther>, retificado},
};

// The first and last numbers of the credit are compared only when it was informed in another
// document. A document cannot rectify itself through the history of its own credit.
bool isFirstOfCredit() { return gCredito.emOutroDocumento() && gCredito.Nu_KElta_Inicial == number(); }
bool isLastOfCredit() { return gCredito.emOutroDocumento() && gCredito.Nu_Ultima_KElta == number(); }
bool ofOtherOwner()
{
    // Besides the declarant, a succeeded company is accepted as owner, but only when the credit is
    // marked as coming from it.
    return !givenTo(gDeclaracao.Nu_CPF_CNPJ)
        && !(gCredito.deSucedida() && givenTo(gCredito.Nu_CNPJ_Sucedida));
}
bool firstIsLater()
{
    // The date is taken out of the number itself. The same day is accepted, since Posterior asks
    // for a later one.
    return gCredito.emOutroDocumento()
        && Posterior(DataNumeroDocumento(gCredito.Nu_KElta_Inicial), gDeclaracao.dataRetificado());
}
bool lastIsLater()
{
    return gCredito.emOutroDocumento()
        && Posterior(DataNumeroDocumento(gCredito.Nu_Ultima_KElta), gDeclaracao.dataRetificado());
}
// As for cancellations, presence and form of the number come first. A rectifying kind is refused
// before the kinds are compared, so it gets the more exact message.
constexpr Regra documentoRetificado[] = {
    {"0010170", Vazio<"Nu_KELTA_Retificado">, retificado},
    {"0010180", Se<wrongNumber>, retificado},
    {"0010185", Se<isFirstOfCredit>, retificado},
    {"0010187", Se<isLastOfCredit>, retificado},
    {"0010200", Se<ofRectifying>, retificado},
    {"0010190", Se<otherKind>, retificado},
    {"0010210", Se<otherCredit>, retificado},
    {"0010220", Se<laterThanTransmission>, retificado},
    {"0010230", Se<ofOtherOwner>, retificado},
    {"0010232", Se<firstIsLater>, retificado},
    {"0010234", Se<lastIsLater>, retificado},
    {"0010238", Se<otherTaxpayerType>, retificado},
};

bool underage(const Row &row) { return MenorSemRepresentante(row.text("Da_Nascimento")); }
bool incompleteBirth(const Row &row) { return row.text("Da_Nascimento").size() != 8; }
// Each rule prepares the next: there is a text, it has eight characters, it is a date, it is not
// after the creation. The age is judged last, on a date that has passed all of these.
constexpr Regra nascimento[] = {
    {"0010070", Vazio<"Da_Nascimento">, "Da_Nascimento"},
    {"0010110", incompleteBirth, "Da_Nascimento"},
    {"0010080", DataInvalida<"Da_Nascimento">, "Da_Nascimento"},
    {"0010090", DepoisDaCriacao<"Da_Nascimento">, "Da_Nascimento"},
    {"0010095", underage, "Da_Nascimento"},
};

// Money goes to the holder of the credit unless the document compensates debits or names others who get all of it.
bool otherPayment(const Row &row)
{
    // True ends the account chain. Document types 02 and 04 go on to the account, as does a
    // company's pedidoRessarcimento; a person with type 03 stops here. Even then the flag for a
    // special situation, read from the declaration for companies and from the credit for persons,
    // ends the chain.
    const bool company = gDeclaracao.pessoaJuridica();
    if (!Um<"Co_Tipo_Documento", "02 04">(row) && !(company && gDeclaracao.pedidoRessarcimento()))
        return true;
    return (company ? gDeclaracao.In_PJ_Liquidacao_Voluntaria : gCredito.In_Situacao_Especial_Titular) == "1";
}
// The account of public bodies, which is at no bank
bool publicAccount(const Row &row) { return row.text("In_Tipo_Conta") == u"3"; }
bool publicAccountOfPerson(const Row &row) { return publicAccount(row) && !gDeclaracao.pessoaJuridica(); }
// Type 3 is refused for a person, while for a company it ends the chain before the bank fields.
// Prossegue lets a missing account type, bank and agency be reported in one run. A missing account
// number stops the chain, so its check digit is not reported as well.
constexpr Regra conta[] = {
    Encerra(otherPayment),
    {"0010135", publicAccountOfPerson, "In_Tipo_Conta"},
    Encerra(publicAccount),
    {"0010131", Vazio<"In_Tipo_Conta">, "In_Tipo_Conta", Prossegue},
    {"0010130", SemCodigo<"Nu_Banco_Titular">, "Nu_Banco_Titular", Prossegue},
    {"0010140", SemCodigo<"Nu_Agencia_Titular">, "Nu_Agencia_Titular", Prossegue},
    {"0010150", SemCodigo<"Nu_CC_Titular">, "Nu_CC_Titular"},
    {"0010160", Vazio<"NU_DV_CC_TITULAR">, "NU_DV_CC_TITULAR"},
};

// The holder whom others represent gets nothing himself.
bool noShareOfHolder(const Row &row)
{
    // A share of zero is an issue only if others are named as beneficiaries and the holder is not
    // in the special situation.
    return Um<"Co_Tipo_Documento", "02 04">(row) && gCredito.In_Outros_Beneficiarios == "1"
        && gCredito.In_Situacao_Especial_Titular != "1" && row.number("Va_Percentual_Cabivel") == 0;
}
constexpr Regra percentual[] = {{"0010285", noShareOfHolder, "Va_Percentual_Cabivel"}};

} // namespace

void Verifica_Ficha_Identificacao(const QString &ficha)
{
    Query declaracao = LinhasDaFicha(ficha);
    // A query stands before its first row, so this step is needed before a rule can read a column.
    declaracao.next();
    const Pendencia place{.botao = u"01"_s, .ficha = ficha};
    // True means that the chain refused the row; the branch for rectifying documents below depends
    // on it.
    const auto check = [&](Regras regras) { return GravaFalhas(regras, declaracao, place); };
    const bool company = gDeclaracao.pessoaJuridica();
    check(selic);
    check(inconstitucionalidade);
    check(company ? nomeEmpresarial : nomePessoa);
    check(transmissao);
    // A cancellation gets no check of the period. A rectifying document gets it only if its number
    // was accepted, because the period rules may test that number again; an original goes there
    // directly.
    if (gDeclaracao.cancelamento())
        check(documentoCancelado);
    else if (!gDeclaracao.retificadora() || !check(documentoRetificado))
        Verifica_Periodo_Credito(declaracao, place);
    // This runs even when the number above was refused, as it stands outside the branches.
    Verifica_Prescricao(declaracao, place);
    if (!company)
        check(nascimento);
    check(conta);
    if (!company)
        check(percentual);
}
