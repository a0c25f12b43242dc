#pragma once
#include <QString>
#include <functional>

// The check of some fichas, in the order in which a document is verified. A ficha of the credit that no row names is
// not built yet, and counts as an error: nobody knows whether it is right.
struct Verificacao {
    const char *fichas;             // "027 034"; each is checked when the document has it
    void (*verifica)(const QString &ficha) = nullptr;   // null: each row by the rules of the ficha (framework/regras.h)
    const char *semLinhas = "";     // message when a list has no rows
};
inline void SemVerificacao(const QString &) {}          // for a ficha that another one's check covers

// Runs the checks of one ficha of the open document and stores its issues. False when it has none.
bool VerificaFicha(const QString &ficha);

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
[[nodiscard]] ResultadoVerificacao VerificaPendencias(const std::function<void(int)> &progresso = {});
