#pragma once

// The amounts of a credit that follow from others.

// Brings the credit row of the open document up to date after any change of a debit, of the row or of a list that makes
// up the credit. Each amount follows from those before it:
//   1. what is asked for, or what the debits use;
//   2. the credit itself, where its family makes it up of other fichas;
//   3. its Selic rate, the updated credit and the balance left.
void AtualizaCreditoUtilizado();

// The second step, for documents of every kind but those of lawsuits: demonstratives made of other fichas, totals of
// lists and the credit that they leave.
struct RecalculoCredito {
    const char *tipos;              // "14 15"
    void (*recalcula)();
};
