#pragma once
#include "framework/regras.h"

// What a row of a collection document must hold before it is stored (fichas 026A to 026D).
extern const Regras CriticaDARF, CriticaDARFSimples, CriticaDARFIRPF, CriticaDARFNumerado;
// The last of them: revenue codes of which a payment cannot be offset.
extern const Regras ReceitasNaoCompensaveis;
// What the verification finds in a stored row. It does not ask again what was confirmed while the row was entered.
extern const Regras VerificacaoDARF, VerificacaoDARFSimples, VerificacaoDARFIRPF, VerificacaoDARFNumerado;
