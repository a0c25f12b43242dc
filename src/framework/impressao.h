#pragma once
#include "platform/system/Printer.h"

#include <QStringList>

// What the printed pages of the program have in common. Text stands between equal margins.

inline constexpr double Margem = 4;

// Moves down so many lines, or ends the open line when there are none, and goes to a column.
void AvancaLinha(Printer &printer, double linhas, double coluna = Margem);
// Prints so that the text ends at the right margin, and ends the line.
void ImprimeDireita(Printer &printer, const QString &texto);
// A line across the page at the current height
void ImprimeRegua(Printer &printer);

// Prints in the middle between the margins, and ends the line.
void ImprimeCentro(Printer &printer, const QString &texto);

// The lines at the top of every printed page, with what it is at the right, and a rule below them
void ImprimeTimbre(Printer &printer, const QString &titulo = u"PEDIDO ZUN E"_s,
                   const QString &documento = u"DECLARAÇÃO KELTA"_s);

// Lines of at most so many characters, broken at blanks and at "##". A word that is longer is cut.
QStringList QuebraTexto(const QString &texto, int largura);
// Prints these lines, each from the column on; the first stands on the current line. Returns their number.
int ImprimeTextoQuebrado(Printer &printer, int largura, const QString &texto, double coluna);

// Prints jobs one after the other on the printer that the user chooses, or all of them into one PDF file, while a
// window shows how far they are and offers to give them up. Each job gets its number, from 0; one that draws nothing is
// left out. False when nothing was printed; the user knows why.
bool Imprime(const QString &titulo, int trabalhos, const std::function<void(Printer &, int)> &trabalho);
inline bool Imprime(const QString &titulo, const std::function<void(Printer &)> &trabalho)
{
    return Imprime(titulo, 1, [&](Printer &printer, int) { trabalho(printer); });
}
