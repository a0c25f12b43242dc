#pragma once
#include "framework/registros.h"

#include <functional>

// The file name of a document: taxpayer, kind, whether it rectifies, creation date and number.
QString NomeArquivoEntrega(const TipoDeclaracao &documento = gDeclaracao);

// Writes the open document as its delivery file. The file is complete or, after an exception (FalhaGravacao or
// DatabaseError), what was there before is still in its place. progresso gets percents.
void GravaArquivoEntrega(const QString &caminho, const std::function<void(int)> &progresso = {});
