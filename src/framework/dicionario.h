#pragma once
#include "platform/data/Money.h"

#include <QHash>
#include <QString>

// What the program knows of a ficha, read once at the start.
struct TipoFichaDicionario {
    QString Nu_Ficha, Nu_Ficha_Pai, No_Descricao, No_Descricao_Impressao, No_Pasta, No_Tabela, Nome_Form_No;
    int Nu_Pasta = 0, Nu_Pri_Cpo_Layout = 0, Nu_Tamanho_Registro = 0;
    bool In_Numerada = false;   // whether the records of its rows bear a number
    QString No_Ordem;           // columns by which they are sorted
};

void CarregaDicionarioFichas();
// An unknown code is a fault of the program and gives an error, for another ficha's table would be written otherwise.
const TipoFichaDicionario &DicionarioFicha(const QString &ficha);
inline const QString &RetornaTabelaFicha(const QString &ficha) { return DicionarioFicha(ficha).No_Tabela; }
// The ficha to whose rows those of this one belong, empty for most; the fichas whose rows belong to those of this one
inline const QString &FichaAcima(const QString &ficha) { return DicionarioFicha(ficha).Nu_Ficha_Pai; }
QStringList FichasAbaixo(const QString &ficha);
// The one whose record the rows of a ficha have: the fichas of the debits share that of "099".
QString FichaDoRegistro(const QString &ficha);
// The greatest amount that the record of a ficha holds in a column, so that what can be typed can be recorded.
Money MaiorValor(const QString &ficha, const char *coluna);
// Table whose rows those of a table belong to by Id_Sequencia_PAI, as its foreign key says; empty: only the document's.
QString RetornaTabelaPai(const QString &tabela);
// Title of the open ficha; the second codes of a list ("174C") bear the title of the first.
QString RetornaTituloFicha();
// Title of the import window of the open ficha
QString RetornaTituloImportacao();
