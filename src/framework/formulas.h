#pragma once
#include "platform/data/Row.h"

#include <functional>

// Amounts that follow from others in the same row: sums and balances. One table tells them for rows that are typed,
// imported and recalculated.
struct Formula {
    const char *tabelas, *coluna;
    const char *parcelas;           // added up; one with "-" before it is taken away
    bool saldo = false;             // a balance that is never negative
    bool (*quando)(const Row &) = nullptr;      // holds only for such rows
};

// Whether an amount of a row counts in another.
bool EntraEmFormula(const QString &tabela, const QByteArray &coluna);
// The first amount that is typed for one that is computed; empty when it is not.
QByteArray PrimeiraParcela(const QString &tabela, const QByteArray &coluna);
// Hands over each computed amount, in the order of the table: "linha" must show what was handed over, for later ones
// may count it. False when one is greater than an amount can be.
bool CalculaValores(const QString &tabela, const Row &linha,
                    const std::function<void(const QByteArray &coluna, Money valor)> &grava);
