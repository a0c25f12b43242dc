#pragma once
#include "platform/data/Money.h"

// The update of a credit by the accumulated Selic rate, in a compensation declaration.

// Whether the program knows the rate of the open document's credit; otherwise it is typed.
bool SelicCalculada();
// Accumulated rate in percent of the open document's credit, up to the month before the declaration's. 0 where no
// update applies: other documents, credits from a lawsuit, credits already informed in a process, payments until 1997.
Money CalculaSelicAcumulada();
// The greatest rate that the credit can have: from the first month that counts or, where the document doesn't tell it,
// from its first payment, its competence or the first month with a rate for tax credits.
Money SelicMaxima();
// All monthly rates from a month YYYYMM to that before the declaration's, whose own month counts as 1 %. One that the
// table lacks may be as high as any.
Money SelicDesde(int anoMes);
// The months that count for it and have no rate yet, as "os meses 11/2026 a 01/2027"; empty when it is complete.
QString MesesSemSelic();
// Whether the computer's clock shows a day before the last month that has a rate.
bool RelogioAtrasado();

// What follows from a credit, its rate and the debits offset against it. Amounts are rounded to cents; one that is
// negative or above the greatest amount becomes 0.
struct CreditoAtualizado {
    Money atualizado;       // the credit with the rate
    Money utilizado;        // the part of the original credit that the debits take
    Money saldo;            // what is left of the original credit
};
CreditoAtualizado CalculaCreditoAtualizado(Money credito, Money selic, Money debitos);
