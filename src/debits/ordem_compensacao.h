#pragma once
#include "platform/data/Recordset.h"

// The order in which the debits of the open document are offset against its credit. While the user builds it, a debit
// either has a place in the new order or waits for one. Only GravaOrdemDebitos() changes the document.

Recordset::Source DebitosSemOrdem();        // as they were ordered before; those taken back come last
Recordset::Source DebitosNaOrdem();

void IncluiNaOrdemCompensacao(const QList<qint64> &debitos);
void IncluiTodosNaOrdemCompensacao();
void DevolveParaDebitos(const QList<qint64> &debitos);
void DevolveTodosParaDebitos();             // an order begins like this, too
// Changes places with the debit before it (-1) or after it (1).
void TrocaNaOrdem(qint64 debito, int passo);

// Every debit of the document must have its place.
void GravaOrdemDebitos();
