#pragma once
#include "platform/forms/Grid.h"

// How lists show columns of DEBITO and DEBITO_COMPENSADO. An unknown one is a fault of the program.
QList<GridColumn> ColunasDebito(const QByteArrayList &colunas);

// Columns of the lists of all debits of the open document, which read DEBITO_COMPENSADO: the debit, its amounts, and
// what it belongs to. What no debit has, such as a property or a CEI registration, gets no column.
QList<GridColumn> ColunasDebitosCompensados(const QList<GridColumn> &valores);

QString CelulaValor(const QVariant &valor);
