#pragma once
#include "platform/data/Recordset.h"

// The debits of the open document. A debit, its place in the order of offsetting, the document's counter and order
// flag, and the credit that the debits use change together or not at all.

// Stores a new debit, last in the order, with the columns that the row has; returns its key.
qint64 GravaNovoDebito(const Row &dados);
// Stores changed values; the place in the order and the order flag stay.
void GravaDebito(qint64 idDebito, const Row &dados);
void ApagaDebito(qint64 idDebito);

// Whether the document's debits stay within the greatest amount with one more debit of this total, or with this total
// in place of that of a stored debit.
bool SomaDebitosDeclaracao(Money total, qint64 idDebito = 0);

// The debits of a tax group as the forms list them.
Recordset::Source DebitosDoGrupo(const QString &grupo);
