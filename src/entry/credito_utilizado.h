#pragma once

// What the debits of a compensation declaration take of its credit.

// Brings the credit row of the open document up to date with its debits: the amount that they use and, by the type of
// the credit, its Selic rate, the updated credit and the balance left. Call it after any change of a debit.
void AtualizaCreditoUtilizado();

// What a family of credits has to bring up to date beside that, or in its place: demonstratives made of other fichas,
// totals of lists. It runs last in AtualizaCreditoUtilizado(), for documents of every kind but those of lawsuits, and
// in its transaction.
struct RecalculoCredito {
    const char *tipos;              // "14 15"
    void (*recalcula)();
};
