#pragma once
#include "platform/data/Row.h"

#include <QStringList>
#include <concepts>
#include <span>

// What a ficha looks like on paper, as tables. The print of one ficha and that of a whole document read the same ones.
//
// To print the fichas of a credit, write src/credits/<family>/impressao.cpp with
//
//     constexpr LinhaImpressa retencao[] = {                      // what one row prints
//         {"CNPJ da Fonte Pagadora: ", "Nu_CNPJ_FontePagadora"},
//         {"Mês: ", {"In_Mes", RetornaNomeMesImpressao}},
//         {"Data de Emissão: ", "Da_Emissao"},
//         ADireita("Série: ", "Nu_Serie"),
//         {"Valor", "Va_Imposto"},
//     };
//     constexpr TotalImpresso total[] = {{"Total", "Va_Imposto"}};
//     constexpr FichaImpressa fichas[] = {
//         {.fichas = "027 034", .abertura = ProcessoAnterior, .linhas = credito},
//         {.fichas = "029 036", .linhas = retencao, .totais = total},
//     };
//     extern const std::span<const FichaImpressa> ImpressaoSaldoNegativo = fichas;
//
// and name that list in the FamiliaCredito of the folder. All the rest is done here: pages with their headings, rows
// that are not cut in two, long texts in several lines, amounts in one column, progress and Cancel.
//
// The functions in the tables see the row that is printed, and the document and its credit in gDeclaracao and gCredito.
// consultas_impressao.h has those that many fichas need, processo_anterior.h the lines that every credit has.

using CondicaoImpressa = bool (*)(const Row &);
template <class F> concept TextoDaLinha = std::convertible_to<F, QString (*)(const Row &)>;

// A fixed text, or what a function makes of the row.
struct RotuloImpresso {
    const char *texto = "";
    QString (*funcao)(const Row &) = nullptr;

    constexpr RotuloImpresso(const char *texto) : texto(texto) {}
    template <TextoDaLinha F> constexpr RotuloImpresso(F funcao) : funcao(funcao) {}
};

// A column of the row, written as its name tells (framework/colunas.h; percentages with their sign), through a function
// of its text or under a mask; or what a function makes of the row.
struct ValorImpresso {
    const char *coluna = "", *mascara = "";
    QString (*formato)(const QString &) = nullptr;
    QString (*funcao)(const Row &) = nullptr;

    constexpr ValorImpresso() = default;
    constexpr ValorImpresso(const char *coluna, const char *mascara = "") : coluna(coluna), mascara(mascara) {}
    constexpr ValorImpresso(const char *coluna, QString (*formato)(const QString &)) : coluna(coluna), formato(formato)
    {
    }
    template <TextoDaLinha F> constexpr ValorImpresso(F funcao) : funcao(funcao) {}
};

// One line of what a row prints: label, value, and the rows that have it.
//
// The value follows a label that ends in a blank ("CNPJ: "); after any other it stands at the right margin ("Valor").
// Text that is too long goes on below. An empty line, {""}, leaves some room.
struct LinhaImpressa {
    // See the functions below.
    enum Forma { Comum, Direita, Titulo, Mensal, Trimestral };

    RotuloImpresso rotulo;
    ValorImpresso valor;
    CondicaoImpressa quando;
    Forma forma;

    constexpr LinhaImpressa(RotuloImpresso rotulo, ValorImpresso valor = {}, CondicaoImpressa quando = nullptr,
                            Forma forma = Comum)
        : rotulo(rotulo), valor(valor), quando(quando), forma(forma)
    {
    }
};

// At the right margin of the line before, label and value; left out where that line is.
constexpr LinhaImpressa ADireita(RotuloImpresso rotulo, ValorImpresso valor = {}, CondicaoImpressa quando = nullptr)
{
    return {rotulo, valor, quando, LinhaImpressa::Direita};
}
// Bold, with some room above
constexpr LinhaImpressa Subtitulo(RotuloImpresso rotulo, ValorImpresso valor = {}, CondicaoImpressa quando = nullptr)
{
    return {rotulo, valor, quando, LinhaImpressa::Titulo};
}
// An amount for each of the ficha's "meses": PorMes("Parcela", "Va_Parcela") prints Va_Parcela_Mes1, Va_Parcela_Mes2
// and so on to Va_Parcela_Total. Labels may be long: they take several lines beside the amounts.
constexpr LinhaImpressa PorMes(RotuloImpresso rotulo, const char *coluna, CondicaoImpressa quando = nullptr)
{
    return {rotulo, coluna, quando, LinhaImpressa::Mensal};
}
// The same of what only the whole quarter has: its months stay blank.
constexpr LinhaImpressa PorTrimestre(RotuloImpresso rotulo, const char *coluna, CondicaoImpressa quando = nullptr)
{
    return {rotulo, coluna, quando, LinhaImpressa::Trimestral};
}

// A column of rows that are printed as a table, one line each.
struct ColunaImpressa {
    const char *titulo;
    ValorImpresso valor;        // amounts stand at the right of their column
    int largura = 0;            // in characters, where that is more than the title takes
};

// A sum over the rows, below them.
struct TotalImpresso {
    RotuloImpresso rotulo;                          // a function sees the credit's row
    const char *coluna = "";                        // none: a heading above other totals
    CondicaoImpressa linhas = nullptr;              // the rows that count
    bool (*quando)() = nullptr;                     // whether the total is printed
    Money (*parcela)(const Row &) = nullptr;        // what a row adds, where that is no column
};

// Rows that belong to those of another ficha are printed below theirs; the ficha alone prints those of the row that the
// user has chosen.
struct FichaImpressa {
    // The fichas that print like this, parted by blanks. A document that has several of them prints them once.
    const char *fichas;
    // Other fichas that print it as well when they are printed alone
    const char *junto = "";

    // Before the first row and after the last with its totals. They see the credit's row; in a ficha whose rows belong
    // to those of another, the row above.
    std::span<const LinhaImpressa> abertura = {};
    const char *subtitulo = "";                     // above the rows, on each page
    // What each row prints, in lines or in the columns of a table.
    std::span<const LinhaImpressa> linhas = {};
    std::span<const ColunaImpressa> colunas = {};
    // Printed once more for each row, after what "detalhe" prints
    std::span<const LinhaImpressa> depois = {};
    std::span<const TotalImpresso> totais = {};
    std::span<const LinhaImpressa> fecho = {};

    const char *ordem = "";                         // of the rows, as in ORDER BY; empty: by their number
    bool numerada = true;                           // rows with a column N begin with their number
    bool continua = false;                          // below the ficha before, where that leaves room
    QString (*titulo)() = nullptr;                  // where that is not the one of the dictionary
    QStringList (*meses)(const Row &) = nullptr;    // headings of the amounts of PorMes()
    CondicaoImpressa quando = nullptr;              // asked of the credit's row
    const char *tabela = "";                        // ficha whose table holds the rows, where it has a code of its own

    // Rows of another table that are a part of each row, as the lines of a book are of its period. They have no ficha
    // of their own; "ligacao" names the columns that both tables share.
    const FichaImpressa *detalhe = nullptr;
    const char *ligacao = "";
};
