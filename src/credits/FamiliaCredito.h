#pragma once
#include "CabecalhoCredito.h"
#include "app/comandos.h"
#include "entry/credito_utilizado.h"
#include "entry/GradeDetalhe.h"
#include "entry/colunas_derivadas.h"
#include "framework/formulas.h"
#include "import/importacao.h"
#include "printing/fichas_impressas.h"
#include "verification/verificacao.h"

// All that the program needs to know of a family of credits. Its folder holds the tables; src/program/familias.cpp
// lists the families, and everything else finds a ficha through the engines.
struct FamiliaCredito {
    std::span<const FormaPorNome> formas;               // the forms of the fichas, by name
    std::span<const RegrasFicha> regras = {};           // what their rows must hold
    std::span<const Verificacao> verificacoes = {};     // their checks, in the order of the list of issues
    std::span<const Formula> formulas = {};             // amounts that are computed from others in a row
    std::span<const ColunaDerivada> derivadas = {};     // other columns that follow from typed or imported ones
    std::span<const FichaImpressa> impressas = {};      // what they look like on paper
    std::span<const Importacao> importacoes = {};       // what an import must know of them beside their layout
    std::span<const RecalculoCredito> recalculos = {};  // what follows from a change of the debits, or in other fichas
    // Of a large family, its groups of fichas in files of their own: they are handed over in this order.
    std::span<const FamiliaCredito *const> partes = {};
};

// For the table of forms: a ficha that is a list, or one row, and no class of its own.
template <ListaDetalhe (*lista)()> FichaForm *Lista(QWidget *parent) { return new GradeDetalhe(lista(), parent); }
template <TipoCabecalho (*linha)()> FichaForm *Cabecalho(QWidget *parent)
{
    return new CabecalhoCredito(linha(), parent);
}
