#pragma once
#include "ipi.h"

// Invoices of exports and of transferred credit (017 to 020). These lists come from files; here they are read, and rows
// deleted.

extern const std::span<const RegrasFicha> RegrasExportacoesIPI;
