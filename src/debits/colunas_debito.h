#pragma once
#include "platform/forms/Grid.h"

// Columns of the lists of all debits of the open document, which read DEBITO_COMPENSADO. What no debit has, such as a
// property or a CEI registration, gets no column.
QList<GridColumn> ColunasOrdemCompensacao();
QList<GridColumn> ColunasDemonstrativo();
