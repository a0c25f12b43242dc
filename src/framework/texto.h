#pragma once
#include <QStringList>

enum ClasseTexto {
    TextoVazio = 0, SoNumeros = 1, LetrasENumeros = 2, SoLetras = 3, OutroTexto = 4, SoBrancos = 5, NumeroNegativo = 6
};
ClasseTexto ClassificaTexto(const QString &texto);
bool SoDigitos(const QString &texto);
// "0000": filled and made of zeros only
bool SoZeros(const QString &texto);
// Whether a list of codes parted by blanks holds the code.
bool Contem(const char *codigos, const QString &codigo);
QString DoisDigitos(int numero);                            // "07"
QString RetiraCaracter(QString texto, QChar caracter);
// Replaces, between two positions from 1 (both 0: everywhere), each character found in "procura" by the one at the
// same place of "troca".
QString ProcuraTextoIntervalo(QString texto, const QString &procura, const QString &troca, int inicio = 0, int fim = 0);

// For a message, which has no room for a long list: so many lines, and how many more there are
QString PrimeirasLinhas(const QStringList &linhas, int maximo);

// Puts the text into a display mask: "@" takes one character, "\" the next character as it is. Filled from the right.
QString FormataMascara(const QString &texto, const QString &mascara);
QString FormataCpfCnpj(const QString &numero, const QString &tipoContribuinte = {});
QString FormataCpfCnpjCei(const QString &numero);           // 11, 12 or 14 digits; others as they are
QString FormataData(const QString &data);                   // "31/12/2020"; nothing for an empty or zero date
QString FormataProcesso(const QString &numero);             // 15 or 17 digits
QString FormataNumeroDocumento(const QString &numero);      // 24 digits
QString FormataReciboEscrituracao(const QString &numero);   // 26 or 41 characters

// Whether the delivery file takes the text. Accented letters become plain and small letters capital first.
bool TestaCaracterValido(QString &texto);
// Whether an import file may hold the text.
bool TestaCaracterImportacao(const QString &texto);

// Whether a text is a number with exactly so many decimals; trims it and turns "." into ",".
bool ValidaNumeroTexto(QString &texto, int decimais, bool recusaNegativo);
