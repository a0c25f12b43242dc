#pragma once

// What the debits of a compensation declaration take of its credit.

// Brings the credit row of the open document up to date with its debits: the amount that they use and, by the type of
// the credit, its Selic rate, the updated credit and the balance left. Call it after any change of a debit.
void AtualizaCreditoUtilizado();

// Balance of an IPI credit for later declarations.
void CalculaSaldoRessarcimentoIPI();
