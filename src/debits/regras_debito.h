#pragma once
#include "framework/regras.h"
#include "platform/data/Database.h"

// The checks of a debit, by its tax group, on a row with the columns of DEBITO. The form and the verification share the
// conditions, so that the one does not refuse what the other has accepted; each has its own order and messages.

// Checks before a form stores the row. A row without key is a new debit.
Regras RegrasDebito(const QString &grupo);

// Checks of a stored debit, which want the rows of this query: those of the open document, each with In_Receita_Valida
// (whether the table of revenue codes has its code, for its group and periodicity) and the columns that compare it with
// other rows.
Regras RegrasVerificacaoDebito(const QString &grupo);
Query DebitosParaVerificar();
