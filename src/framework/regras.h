#pragma once
#include "datas.h"
#include "platform/data/Row.h"
#include "platform/forms/MessageBox.h"
#include "texto.h"

#include <QStringList>
#include <span>

// Checks are lists of rules in order: the first whose condition holds decides. A rule sees a row, wherever that comes
// from, and the shared records; it shows and stores nothing. What its code means is up to the reader of the list: a
// box and the focus while a row is entered, an issue in the verification, a refused line in an import.
struct Regra {
    // Message code; four digits follow those of the ficha, whose twins share the list. Empty: the row passes and the
    // rules after this one are not tried.
    const char *codigo;
    bool (*falha)(const Row &);
    // Control that gets the focus, by the column it edits or by its own name.
    const char *campo = "";
    // MessageBox::Error and Prossegue refuse the row; after Prossegue the verification still tries the next rules. A
    // milder style tells or asks, and goes on with the next rule unless cancelled.
    int estilo = MessageBox::Error;
    // Values for the marks of the message text.
    QStringList (*valores)(const Row &) = nullptr;
    // Finds the code itself, where a table or a validator tells it and "codigo" is but one of several.
    QString (*codigoAchado)(const Row &) = nullptr;
};
using Regras = std::span<const Regra>;
constexpr int Prossegue = MessageBox::Warning;

// The code of a rule that the row breaks.
inline QString CodigoDaFalha(const Regra &regra, const Row &row)
{
    return regra.codigoAchado ? regra.codigoAchado(row) : QString::fromUtf8(regra.codigo);
}

// The first rule that the row breaks, from a place of the list on; null when it passes.
inline const Regra *PrimeiraFalha(Regras regras, const Row &row, size_t from = 0)
{
    for (size_t i = from; i < regras.size(); ++i)
        if (regras[i].falha(row))
            return *regras[i].codigo ? &regras[i] : nullptr;
    return nullptr;
}

// Shows the messages of the rules that a row of the open ficha breaks, until one refuses it: an error, or a question
// not answered with Yes or OK. Null when the row passes.
const Regra *RegraQueRecusa(Regras regras, const Row &row);

// Conditions joined: Todas<Marcado<"In_Litigando">, Nao<Vazio<"Nu_Processo">>>
template <auto... condicoes> bool Todas(const Row &row) { return (condicoes(row) && ...); }
template <auto... condicoes> bool Alguma(const Row &row) { return (condicoes(row) || ...); }
template <auto condicao> bool Nao(const Row &row) { return !condicao(row); }
inline bool Sempre(const Row &) { return true; }

// Conditions on one column, named in the rule: Vazio<"Nu_Imovel">
template <size_t N> struct Coluna {
    char nome[N];
    constexpr Coluna(const char (&texto)[N]) { std::copy_n(texto, N, nome); }
};
template <Coluna c> bool Vazio(const Row &row) { return row.text(c.nome).isEmpty(); }
// For codes and parts of a period, of which "00" says that there is none
template <Coluna c> bool SemCodigo(const Row &row) { return Vazio<c>(row) || SoZeros(row.text(c.nome)); }
// Whether the column holds one of the codes: Um<"Co_Tipo_Documento", "02 04">
template <Coluna c, Coluna codigos> bool Um(const Row &row)
{
    return Contem(codigos.nome, row.text(c.nome));
}
template <Coluna c> bool Marcado(const Row &row) { return row.flag(c.nome); }
template <Coluna c> bool Zerado(const Row &row) { return row.money(c.nome).isZero(); }
// An empty date is invalid too.
template <Coluna c> bool DataInvalida(const Row &row)
{
    const QString data = row.text(c.nome);
    return data.size() != 8 || !ValidaData(data);
}
