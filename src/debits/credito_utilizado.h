#pragma once
#include "platform/data/Money.h"

// What the debits of a compensation declaration take of its credit.

// Sum of the open document's debits, each by its own total: that of the debit, or the compensated one of an assessment.
Money SomaDebitosDocumento();

// Brings the credit row of the open document up to date with its debits: the amount that they use and, by the type of
// the credit, its Selic rate, the updated credit and the balance left. Call it after any change of a debit.
void AtualizaCreditoUtilizado();

// Balance of an IPI credit for later declarations.
void CalculaSaldoRessarcimentoIPI();
