#pragma once
#include <functional>

// What a finished verification has found. A verification that could not finish throws: there is no result that looks
// like a document without errors.
struct ResultadoVerificacao {
    int erros = 0;
    int avisos = 0;
    // Only such a document may be recorded for delivery.
    bool podeGravar() const { return erros == 0; }
};

// Runs every check of the open document, which is loaded anew, and stores the issues in ERRO_PENDENCIA in place of
// those of the last run. The function is told how far it has come, from 0 to 100, and may let the windows live.
//
// A ficha of the document for which the program has no check yet is an error too: nobody knows whether it is right.
[[nodiscard]] ResultadoVerificacao VerificaPendencias(const std::function<void(int)> &progresso = {});
