#pragma once
#include <QChar>
#include <QtGlobal>

// The key to use instead, 0 for one that input fields do not take: pasting and F2 to F12, except Alt+F4.
int FiltraTeclaEspecial(int tecla, Qt::KeyboardModifiers modificadores);

// The character to type, maybe a plain one in its place, or Null when it is refused. The kinds are those of Characters
// (Fields.h); decimal separators and the minus sign go with numbers only. A point becomes a comma.
QChar FiltraCaracterDigitado(QChar caracter, int tipo, bool decimais = false, bool sinal = false);
