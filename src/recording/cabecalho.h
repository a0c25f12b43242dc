#pragma once
#include <QByteArray>
#include <QString>

// First line of the delivery file of the open document: who and what it is, with a summary of its credit, payments and
// debits. numeroControle is the running hash after the records.
QByteArray MontaCabecalho(const QByteArray &numeroControle);

// Whether the credit of a compensation declaration is of social security.
bool Eh_Kelta_Previdenciaria();

// The program code of a header tells the kind of document.
QString TipoDocumentoDoPrograma(const QString &codigoPrograma);
