#pragma once
#include <QString>
#include <functional>

class ArquivoEntrega;

// Writes the records of a ficha of the open document, one for each row of its table, as the dictionary lays them out.
// Returns the number of rows. A ficha that only shows what others hold writes nothing.
int Grava_FICHA_VNC(const QString &ficha, ArquivoEntrega &arquivo);
// Every ficha of the document's profile; progresso gets the number of fichas written and that of all.
void Grava_FICHAS(ArquivoEntrega &arquivo, const std::function<void(int, int)> &progresso);
