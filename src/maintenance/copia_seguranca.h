#pragma once
#include "andamento.h"
#include "formato_copia.h"

// Writing of backup files.

// Where backups go, and are looked for, unless the user says otherwise.
QString PastaInicialCopias();
// The folder of a taxpayer's backups below the one that the user has chosen.
QString PastaCopias(const QString &destino, const QString &cpfCnpj);
// The name of a new file in that folder, whose files are numbered one after another.
QString Nome_Arquivo_Copia(const TipoDeclaracao &documento, const QString &pasta);
// The file of the folder that holds the same document already; empty when none does.
QString Procura_Copia_Existente(const TipoDeclaracao &documento, const QString &pasta);

// Writes the document beside the file, reads it back and only then takes the file's place. False when it was given up;
// what does not succeed is thrown as FalhaCopia or DatabaseError. An earlier file then is as it was.
bool Grava_Copia_Seguranca(qint64 idDeclaracao, const QString &arquivo, const Andamento &andamento = {});

// Backs up one document after another, asks before it replaces a file and tells how it ended. False: the user, or a
// full disk, has ended the run.
bool GravaCopias(const QList<qint64> &documentos, const QString &destino, const Andamento &andamento);

// Does the work for one document of a run, again when the drive was not ready and the user wants to. After another
// failure it tells why, and asks whether to go on when there are more documents. False ends the run.
bool Tenta(const std::function<void()> &trabalho, bool ultimo);
