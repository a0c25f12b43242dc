#pragma once
#include "andamento.h"
#include "formato_copia.h"

// Restore of backup files of all versions since 6.0.

// A file that the list of a folder leaves out, and why.
struct CopiaRecusada {
    QString arquivo, motivo;
};
// The backups in the folders of taxpayers (8 digits) below a folder.
QList<CopiaSeguranca> ListaCopiasSeguranca(const QString &pasta, QList<CopiaRecusada> &recusadas);

// Puts the document of a file into the database, in the place of the one with the key "substituida" (0: of none), whole
// or not at all. False when it was given up; what does not succeed is thrown as FalhaCopia or DatabaseError.
bool Restaura_Copia_Seguranca(const QString &arquivo, qint64 substituida, const Andamento &andamento = {});

// Restores one file after another, asks before it replaces a document and tells how it ended. False: the user has ended
// the run.
bool RestauraCopias(const QList<CopiaSeguranca> &copias, const Andamento &andamento);
