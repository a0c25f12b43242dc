#pragma once
#include "credits/FamiliaCredito.h"

// The credit of an undue or excessive payment: its header (025) and the list of its collection documents, which has a
// ficha for each model (026A to 026D).

TipoCabecalho CreditoPagamentoIndevido();
ListaDetalhe ListaDARF();

extern const std::span<const RegrasFicha> RegrasPagamentoIndevido;
extern const std::span<const FichaImpressa> ImpressaoPagamentoIndevido;
// Revenue codes of which a payment cannot be offset
extern const Regras ReceitasNaoCompensaveis;

void Verifica_Ficha_Credito_Pagamento_Indevido(const QString &ficha);
void Verifica_Ficha_DARF_IRPF_Pagamento_Indevido(const QString &ficha);
