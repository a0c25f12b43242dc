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

struct TrabalhoImpresso {
    QString nome;           // tells the user what it prints; a file gets it as its name
    std::function<void(Printer &)> imprime;
};

// Prints jobs one after the other on the printer that the user chooses, or all of them into one PDF file, while a
// window shows how far they are and offers to give them up. A job that draws nothing is left out. One that ends in an
// error says so on paper and is named to the user; the others are printed all the same.
void Imprime(const QString &titulo, const std::vector<TrabalhoImpresso> &trabalhos);
