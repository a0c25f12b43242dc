#pragma once
#include "credits/FamiliaCredito.h"
#include "verification/pendencias.h"

// Income tax withheld at source: of cooperatives (041, 042) and on interest on equity (043, 044). Each credit has a
// header and a statement of what was withheld, by source and month.

TipoCabecalho CreditoIRRFCooperativas();
TipoCabecalho CreditoIRRFJuros();
ListaDetalhe ListaDemonstrativoIRRF();

extern const std::span<const RegrasFicha> RegrasIRRF;
extern const std::span<const FichaImpressa> ImpressaoIRRF;
