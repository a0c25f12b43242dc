#pragma once
#include <QString>

// What the program knows of itself.
extern QString gCaminho;        // program folder, without a slash at its end: the database, "Documentos Gravados"

inline const QString gVersaoPrograma = QStringLiteral("690");
inline const QString gVersaoBanco = QStringLiteral("ZUNKELTA69690");    // what HEADER.Versao must hold
inline const QString gDataVersao = QStringLiteral("08/01/2021");        // of this release
// Bounds of the creation date of a new document
inline const QString gDataMinima = QStringLiteral("01042017"), gDataMaxima = QStringLiteral("31122030");
