/*
 * Gathers the forms, rules, checks and printed pages for the tax withheld into one family object,
 * with form names leading to the functions that describe them.
 */
#include "irrf.h"

namespace {

constexpr FormaPorNome formas[] = {
    {"frmInfCredIRRFCooperativas", Cabecalho<CreditoIRRFCooperativas>},
    {"frmInfCredIRRFJuros", Cabecalho<CreditoIRRFJuros>},
    {"frmIRRFDemonstrativo", Lista<ListaDemonstrativoIRRF>},
};
constexpr Verificacao verificacoes[] = {
    {"041 043", VerificaCabecalho},
    {"042", nullptr, "0420130"},
    {"044", nullptr, "0440130"},
};

} // namespace

extern const FamiliaCredito CreditoIRRF{
    .formas = formas, .regras = RegrasIRRF, .verificacoes = verificacoes, .impressas = ImpressaoIRRF};
