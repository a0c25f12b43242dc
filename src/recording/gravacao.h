#pragma once
#include <QString>
#include <functional>

// The file name of the open document: taxpayer, kind, creation date and number.
QString NomeArquivoEntrega();

// Writes the open document as its delivery file. The file is complete or, after an exception (FalhaGravacao or
// DatabaseError), what was there before is still in its place. progresso gets percents.
void GravaArquivoEntrega(const QString &caminho, const std::function<void(int)> &progresso = {});
