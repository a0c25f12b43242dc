#pragma once
#include "framework/regras.h"

// What a row of a collection document must hold before it is stored (fichas 026A to 026D).
extern const Regras CriticaDARF, CriticaDARFSimples, CriticaDARFIRPF, CriticaDARFNumerado;
