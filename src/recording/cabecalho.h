#pragma once
#include <QString>

class ArquivoEntrega;

// Writes the first line of the delivery file of the open document: who and what it is, with a summary of its credit,
// payments and debits. It bears the running hash of the records, which must stand in the file before.
void GravarHeader(ArquivoEntrega &arquivo);

// Whether the credit of a compensation declaration is of social security.
bool Eh_Kelta_Previdenciaria();

// The program code of a header tells the kind of document.
QString TipoDocumentoDoPrograma(const QString &codigoPrograma);
