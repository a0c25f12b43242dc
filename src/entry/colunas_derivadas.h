#pragma once
#include "platform/data/Row.h"

#include <functional>

// What a row of a ficha holds beside what is typed or imported. Most follows from the names of its columns: a date or a
// period in the order of time (Da_X_Inv, No_MesAno_X_Inv, In_Ano_Mes_X), a period as it is shown (No_MesAno_X), the day
// on which the contribution of a competence was due.
void DerivaColunas(const QString &tabela, const Row &linha,
                   const std::function<void(const QByteArray &coluna, const QString &texto)> &grava);

// A column that one table derives in a way of its own, before the others and in the order of the rows.
struct ColunaDerivada {
    const char *tabela, *coluna;
    QString (*texto)(const Row &linha);
};
