#pragma once
#include "platform/data/Recordset.h"

// The debits of the open document. What follows when one is stored or deleted belongs into the same transaction: its
// place in the order of offsetting, the document's counter and order flag, and the credit that the debits use.
//
//     data.update([] { DebitoIncluido(id); });

void DebitoIncluido(qint64 idDebito);       // takes the last place in the order, which is no longer fixed
void DebitoAlterado();
void DebitoExcluido();

// Whether the document's debits stay within the greatest amount with one more debit of this total, or with this total
// in place of that of a stored debit.
bool SomaDebitosDeclaracao(Money total, qint64 idDebito = 0);
