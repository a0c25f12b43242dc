#pragma once
#include "framework/registros.h"

// Whether a file is a delivery file of this program, whole and unchanged since it was recorded. Those of earlier
// versions count where only their receipts are wanted.
bool ValidaArquivoGravado(const QString &arquivo, bool versoesAnteriores);

// Whether the transmission program has left a receipt beside a delivery file. Only its text tells whether it is of this
// file (recibo_entrega.h).
bool TemRecibo(const QString &arquivo);

// What the first line of a delivery file tells.
struct DocumentoGravado {
    QString arquivo;            // full path
    TipoDeclaracao documento;
    QString hash;               // another one for each document and for each change of it
};
DocumentoGravado LeCabecalhoDocumentoGravado(const QString &arquivo);

// Whether a delivery file has its receipt, or the transmission program has taken it: then the receipt may come later.
bool FoiEntregue(const QString &arquivo);
void AnotaEntrega(const DocumentoGravado &gravado);

// The valid delivery files of a folder, or of the "Documentos Gravados" in it, and of their folders for one document
// each, the earliest transmission date first.
QList<DocumentoGravado> ListaDocumentosGravados(const QString &pasta, bool versoesAnteriores);
