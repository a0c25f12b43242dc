#pragma once
#include "framework/registros.h"
#include "recibo_entrega.h"
#include "verification/verificacao.h"

#include <QString>
#include <optional>

// Where the open document is recorded: on a removable volume or, when that is empty, in a folder of its own below
// "Documentos Gravados" of the program. A delivered file is never replaced, for its receipt is of no use without it,
// and neither is that of another document with the same name: the next recording gets another folder.
QString ArquivoDestino(const QString &volume);
// Whether a file of this very document that was delivered lies there.
bool JaEntregue();
// The receipt there of what the open document rectifies: of itself, as it was delivered before, under whatever number;
// else of the document whose number it gives.
std::optional<ReciboEntrega> ReciboDoRetificado();
// The files there of a document that were never delivered, as far as this computer knows.
QStringList GravadosSemEntrega(const TipoDeclaracao &documento);

enum class FimGravacao {
    Gravado,
    NaoGravado,         // the user knows why
    OutraUnidade,       // the user wants to choose another volume for the same document
};

// Records the open document after its verification: asks before it replaces a file, tells what the user must know about
// the kind of document, and shows how it ended. progresso gets percents.
FimGravacao GravarDisqueteVNC(const ResultadoVerificacao &verificacao, const QString &volume,
                              const std::function<void(int)> &progresso = {});
