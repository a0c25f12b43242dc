#pragma once
#include "framework/registros.h"

#include <functional>

// Who follows a long operation: a window, or a test.
struct Andamento {
    // Another document has its turn.
    std::function<void(const TipoDeclaracao &)> documento = {};
    // How far it is, in percent. False gives the document up and leaves everything as it was.
    std::function<bool(int)> progresso = {};

    bool segue(int percentual) const { return !progresso || progresso(percentual); }
};
