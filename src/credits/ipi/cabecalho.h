#pragma once
#include "framework/registros.h"
#include "ipi.h"

// The credit's own row (010, 101): what follows from it depends on who has the credit and what has become of it.

// A head office that pays no IPI has no books, but may have a presumed credit.
inline bool ContribuinteIPI() { return gCredito.IPI.In_EhMatriz != "1" || gCredito.IPI.In_Matriz_IPI == "1"; }
inline Money CreditoResidual(const Row &credito)
{
    return credito.money(gCredito.deCisao() ? "Va_Resid_Credito_Apurado_Apos_Cisao" : "Va_Resid_Credito_Apurado");
}
// Until April 2007 the amount of a request was typed, and so it stays in the documents that rectify those.
bool RetificaAntesDeAbril2007();

void Verifica_Ficha_Credito_IPI(const QString &ficha);
void Verifica_Ficha_Credito_Residual_IPI(const QString &ficha);

extern const std::span<const FichaImpressa> ImpressaoCreditoIPI;
