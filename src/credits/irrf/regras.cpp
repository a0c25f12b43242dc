/*
 * Checks the credit of tax withheld and its statement through tables of rules, which join message
 * codes, a condition that is true when something is wrong, and the column concerned. Where a rule
 * has two codes, the first is for the cooperatives and the second for interest. Statement lines
 * have one set of rules for typing and verifying and another for importing. The conditions read
 * gCredito and gDeclaracao besides the row, and the last table assigns the sets to forms.
 */
#include "irrf.h"

#include "credits/condicoes_credito.h"
#include "framework/consultas.h"

namespace {

constexpr int NaoImportando = Digitando | Verificando;
const QString demonstrativo = u"IRRF_DEMONSTRATIVO_JUROS_COOPERATIVAS"_s;

// ---- Header ----

bool cooperativas() { return gDeclaracao.Co_Tipo_Credito == "05"; }
// Compares the sum of the statement with the initial credit: 900 withheld against a credit of
// 1,000 is an error, 1,000 against 1,000 is not. A credit that was used before is exempt.
bool retidoMenos(const Row &row)
{
    return !gCredito.usadoAntes()
        && SomaCampoTabela(demonstrativo, u"Va_IRRF"_s, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao})
            < row.money("Va_Credito_Inicial");
}
constexpr Regra credito[] = {
    {"0410010|0430010", Zerado<"Va_Credito_Inicial">, "Va_Credito_Inicial"},
    {"0410020|0430020", Zerado<"Va_Credito">, "Va_Credito"},
    {"0410023|0430023", AcimaDaParte<"Va_Credito_Inicial", "Va_Credito">, "Va_Credito"},
    {"0410025|0430025", AcimaDoInicial<"Va_Credito_Inicial">, "Va_Credito"},
    {"0410040|0430040", InteiroMasUsado<"Va_Credito_Inicial">, "Va_Credito"},
    {"0410015|0430015", retidoMenos, "Va_Credito_Inicial"},
};

// The credit of cooperatives is updated by the Selic rate, that of interest is not.
bool acimaDoCredito(const Row &row)
{
    return !cooperativas() && gDeclaracao.declaracaoCompensacao()
        && row.money("Va_Credito") < row.money("Va_Pedido_ou_Utilizado");
}
constexpr Regra uso[] = {
    {"0410050", Todas<Se<cooperativas>, AcimaDoAtualizado<"Va_Pedido_ou_Utilizado">>, "Va_Credito", Prossegue},
    {"0430030", acimaDoCredito, "Va_Credito", Prossegue},
};
constexpr Regra selic[] = {SelicExcessiva};

// ---- Statement ----

constexpr const char *fonte = "Nu_CNPJ_FontePagadora", *mes = "In_Mes_Apuracao";

bool fonteInvalida(const Row &row) { return !ValidaCPF_CNPJ(row.text(fonte)); }
template <bool sucedida> bool fontePropria(const Row &row)
{
    // The first 8 digits of a CNPJ are common to the establishments of a company, so a branch
    // counts as the company itself. The template parameter splits the case in two, so a line gets
    // one of the two codes, not both.
    return gCredito.deSucedida() == sucedida && row.text(fonte).left(8) == RaizCnpjCredito();
}
bool repetida(const Row &row) { return ExisteOutraLinha(demonstrativo, row, {fonte, mes}); }
constexpr auto linha = Quando(NaoImportando, std::to_array<Regra>({
    {"0420010|0440010", Vazio<"Nu_CNPJ_FontePagadora">, fonte},
    {"0420020|0440020", fonteInvalida, fonte},
    {"0420035|0440035", fontePropria<true>, fonte},
    {"0420030|0440030", fontePropria<false>, fonte},
    {"0420040|0440040", SemCodigo<"In_Mes_Apuracao">, mes},
    {"0420050|0440050", Zerado<"Va_IRRF">, "Va_IRRF"},
    {"0420060|0440060", repetida, fonte},
}));

// Nothing can have been withheld after the document was delivered, or the one that it rectifies.
template <bool retificadora> bool mesFuturo(const Row &row)
{
    const QString date = gDeclaracao.dataReferencia();
    // The date is text in the order day, month, year: 15032024 gives year 2024 and month 03. For a
    // credit of 2024, month 04 is then an error and 03 is not. Comparing as text needs months of
    // two digits.
    return gDeclaracao.retificadora() == retificadora && date.right(4) == gCredito.IRRF.In_Ano_Apuracao.texto()
        && row.text(mes) > date.mid(2, 2);
}
constexpr Regra entrega[] = {
    AoVerificar({"0420110|0440110", mesFuturo<false>, mes}),
    AoVerificar({"0420120|0440120", mesFuturo<true>, mes}),
};

// A negative amount takes back one that was imported.
template <auto condicao> bool retida(const Row &row) { return row.money("Va_IRRF") > Money() && condicao(row); }
bool outroTrimestre(const Row &row)
{
    return gCredito.IRRF.Co_Forma_Apuracao == "02"
        && TrimestreDoMes(row.text(mes)) != gCredito.IRRF.In_Trimestre_Apuracao.texto();
}
// A repeated source and month is reported with an amount of 200 but passes with -200, since a
// reversal has to name the same source and month as the line it takes back.
constexpr Regra importada[] = {
    AoImportar({"9042040|9044040", Zerado<"Va_IRRF">, "Va_IRRF"}),
    AoImportar({"9000080", retida<repetida>, fonte, Prossegue}),
    AoImportar({"9042020|9044020", retida<fontePropria<false>>, fonte, Prossegue}),
    AoImportar({"9042030|9044030", retida<fontePropria<true>>, fonte, Prossegue}),
};
// For form 044 alone, as the header of cooperatives has no quarter. With quarter 1, month 05 is an
// error.
constexpr Regra importadaTrimestral[] = {AoImportar({"9044050", retida<outroTrimestre>, mes})};

constexpr RegrasFicha regras[] = {
    {"041 043", credito}, {"041 043", uso}, {"041", selic}, {"042 044", linha}, {"042 044", entrega},
    {"042 044", importada}, {"044", importadaTrimestral},
};

} // namespace

extern const std::span<const RegrasFicha> RegrasIRRF = regras;
