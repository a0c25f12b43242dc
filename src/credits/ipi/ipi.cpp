#include "ipi.h"

namespace {

// The credit is checked last, against what the checks of the others have found.
constexpr const FamiliaCredito *partes[] = {
    &DerivadasIPI, &LivrosIPI, &NotasIPI, &PresumidosIPI, &EstornosIPI, &ExportacoesIPI, &LivroAposIPI, &MatrizIPI,
    &DemonstrativoIPI, &CabecalhoIPI};
constexpr RecalculoCredito recalculos[] = {{"01", RecalculaCreditoIPI}};

} // namespace

extern const FamiliaCredito IPI{.formas = {}, .recalculos = recalculos, .partes = partes};
