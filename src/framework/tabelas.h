#pragma once
#include <span>
#include <vector>

// What the families of credits hand to the engines below them, which know no ficha: rows of a type, one table for each
// type. src/program hands them over once, before anything else runs.
template <class Linha> inline std::vector<const Linha *> gTabela;
template <class Linha> void Registra(std::span<const Linha> linhas)
{
    for (const Linha &linha : linhas)
        gTabela<Linha>.push_back(&linha);
}
