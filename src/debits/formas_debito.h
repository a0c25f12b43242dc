#pragma once
#include "entry/GradeDetalhe.h"

inline constexpr auto MascaraCnpj = "99\\.999\\.999\\/9999\\-99";

// The fields, the grid and the rules of the debit form of a tax group. Groups without a form of their own share one.
ListaDetalhe ListaDebito(const QString &grupo);
