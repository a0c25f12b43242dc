#pragma once
#include <functional>

// Checks every debit of the open document. The function is told how many of a hundred are done.
void Verifica_Debitos(const std::function<void(int)> &progresso = {});
