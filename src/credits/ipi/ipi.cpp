#include "ipi.h"

namespace {

// The credit is checked last, against what the checks of the others have found.
constexpr const FamiliaCredito *partes[] = {&DerivadasIPI, &LivrosIPI, &ExportacoesIPI, &MatrizIPI, &CabecalhoIPI};
constexpr RecalculoCredito recalculos[] = {{"01", RecalculaCreditoIPI}};

} // namespace

extern const FamiliaCredito IPI{.formas = {}, .recalculos = recalculos, .partes = partes};
