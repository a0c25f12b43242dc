#pragma once
#include "credits/FamiliaCredito.h"

// Any credit won in a lawsuit. Its header is one row whatever the kind of the credit, shown under a ficha for each kind
// (004 to 009, 045 to 047, 049, 051 to 053, 135, 167 to 170); a negative balance also lists its periods (048, 050).

TipoCabecalho CreditoAcaoJudicial();
ListaDetalhe ListaPeriodosAcaoJudicial();

extern const std::span<const RegrasFicha> RegrasAcaoJudicial;
extern const std::span<const FichaImpressa> ImpressaoAcaoJudicial;

void Verifica_Ficha_Acao_Judicial_Saldo_Negativo(const QString &ficha);
