#pragma once
#include "entry/GradeDetalhe.h"
#include "framework/formulas.h"

// The fields, the grid and the rules of the debit form of a tax group. Groups without a form of their own share one.
ListaDetalhe ListaDebito(const QString &grupo);

extern const Formula FormulasDebito[2];
