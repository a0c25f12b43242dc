#pragma once
#include "platform/data/Row.h"

#include <functional>

// What a row of a table holds beside what is typed or imported. The names of the columns tell it:
//   Da_X_Inv             the date Da_X as YYYYMMDD
//   No_MesAno_X          In_Mes_X and In_Ano_X as "Março/2010", and with _Inv as "201003"
//   No_TrimestreAno_X    In_Trimestre_X and In_Ano_X as "1º Trimestre/2010", and with _Inv as "20101"
void DerivaColunas(const QString &tabela, const Row &linha,
                   const std::function<void(const QByteArray &coluna, const QString &texto)> &grava);
