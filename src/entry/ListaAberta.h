#pragma once
#include "framework/regras.h"

#include <QVariantMap>
#include <functional>

// What an import must know of the list into which it reads.
struct ListaAberta {
    std::vector<Regras> regras;                 // a row is stored when it passes them
    // Columns that all rows of the list share, where the ficha has other parts that are not open; how the part is named
    QVariantMap parte = {};
    QString nomeDaParte = {};
    std::function<void()> recalcula = [] {};    // inside the transaction that stores the rows
};
