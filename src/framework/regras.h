#pragma once
#include "datas.h"
#include "platform/data/Row.h"
#include "platform/forms/MessageBox.h"
#include "registros.h"
#include "tabelas.h"
#include "texto.h"

#include <QStringList>

// When a rule is asked: of a row that is typed, of a stored one, of a line of an import file.
enum Momento { Digitando = 1, Verificando = 2, Importando = 4 };

// Control that mends what a rule finds, by the column it edits or by its own name. No rule can leave it out; one that
// has none says SemCampo. Of several names parted by blanks, for fichas that share the rule, that of the ficha counts.
struct Destino {
    const char *nome = "";
    explicit Destino() = default;
    constexpr Destino(const char *nome) : nome(nome) {}
};
inline constexpr Destino SemCampo = "";
inline constexpr Destino NovaLinha = "cmdIncluir";      // a row is missing

// Checks are lists of rules in order: the first whose condition holds decides. A rule sees a row, wherever that comes
// from, and the shared records; it shows and stores nothing. What its code means is up to the reader of the list: a
// box and the focus while a row is entered, an issue in the verification, a refused line in an import.
struct Regra {
    // Message code. Fichas that share the list have each its own, parted by "|": "0300020|0370020". That which begins
    // with the ficha counts, or names it ("055:0009090"), else the first.
    const char *codigo;
    bool (*falha)(const Row &);
    Destino campo;                  // gets the focus; an import tells its value
    // MessageBox::Error and Prossegue refuse the row; after Prossegue the verification still tries the next rules. A
    // milder style tells or asks, and goes on with the next rule unless cancelled.
    int estilo = MessageBox::Error;
    // Values for the marks of the message text.
    QStringList (*valores)(const Row &) = nullptr;
    // Finds the code itself, where a table or a validator tells it and "codigo" is but one of several.
    QString (*codigoAchado)(const Row &) = nullptr;
    // Where the issue is, when that is not the place of the row.
    QString (*lugar)(const Row &) = nullptr;
    int momentos = Digitando | Verificando | Importando;
};
// Ends the list for a row to which the condition applies: it passes, and the rules below are not tried.
constexpr Regra Encerra(bool (*condicao)(const Row &)) { return {"", condicao, SemCampo}; }
// A rule counts everywhere; these mark the few that don't.
constexpr Regra Quando(int momentos, Regra regra) { regra.momentos = momentos; return regra; }
constexpr Regra AoDigitar(Regra regra) { return Quando(Digitando, regra); }
constexpr Regra AoVerificar(Regra regra) { return Quando(Verificando, regra); }
constexpr Regra AoImportar(Regra regra) { return Quando(Importando, regra); }
// The same for all rules of a list: AoDigitar(std::to_array<Regra>({...}))
template <size_t n> constexpr std::array<Regra, n> Quando(int momentos, std::array<Regra, n> regras)
{
    for (Regra &regra : regras)
        regra.momentos &= momentos;
    return regras;
}
template <size_t n> constexpr auto AoDigitar(const std::array<Regra, n> &regras) { return Quando(Digitando, regras); }
template <size_t n> constexpr auto AoVerificar(const std::array<Regra, n> &regras)
{
    return Quando(Verificando, regras);
}
constexpr int Prossegue = MessageBox::Warning;
constexpr int Confirma = MessageBox::InformationOkCancel;       // asks whoever types a row; the verification warns

// A list of rules. Most say no more than the first thing that is wrong with a row.
struct Regras : std::span<const Regra> {
    using span::span;
    bool todas = false;     // the verification and an import tell everything that is wrong, as if all were Prossegue
};
constexpr Regras TentaTodas(Regras regras) { regras.todas = true; return regras; }

// The rules that the rows of some fichas must pass, whoever asks: their form, the verification and an import. A ficha
// with several such lists is judged by each of them.
struct RegrasFicha {
    const char *fichas;             // "029 036"
    Regras regras;
};
std::vector<Regras> RegrasDaFicha(const QString &ficha);

// One list made of several, for fichas that have some rules in common: each is a std::to_array<Regra>({...}).
template <size_t... n> constexpr auto Junta(const std::array<Regra, n> &...listas)
{
    std::array<Regra, (n + ...)> todas;
    auto *destino = todas.data();
    ((destino = std::copy(listas.begin(), listas.end(), destino)), ...);
    return todas;
}

// The one of several codes that is the ficha's
QString CodigoDaFicha(const char *codigos, const QString &ficha);
// The code of a rule that a row of the ficha breaks.
QString CodigoDaFalha(const Regra &regra, const Row &row, const QString &ficha);

// The first rule that the row breaks, from a place of the list on; null when it passes.
inline const Regra *PrimeiraFalha(Regras regras, const Row &row, size_t from = 0, Momento momento = Digitando)
{
    for (size_t i = from; i < regras.size(); ++i)
        if (regras[i].momentos & momento && regras[i].falha(row))
            return *regras[i].codigo ? &regras[i] : nullptr;
    return nullptr;
}

// Hands over each rule that a stored or imported row breaks, up to the first that refuses it. True when one did.
template <class Visitor> bool CadaFalha(Regras regras, const Row &row, Momento momento, Visitor &&visita)
{
    bool refused = false;
    for (const Regra *failure = PrimeiraFalha(regras, row, 0, momento); failure;
         failure = PrimeiraFalha(regras, row, size_t(failure - regras.data()) + 1, momento)) {
        visita(*failure);
        refused |= failure->estilo == MessageBox::Error;
        if (refused && !regras.todas)
            break;
    }
    return refused;
}

// Shows the messages of the rules that a row of the open ficha breaks, until one refuses it: an error, or a question
// not answered with Yes or OK. Null when the row passes.
const Regra *RegraQueRecusa(Regras regras, const Row &row);

// Conditions joined: Todas<Marcado<"In_Litigando">, Nao<Vazio<"Nu_Processo">>>
template <auto... condicoes> bool Todas(const Row &row) { return (condicoes(row) && ...); }
template <auto... condicoes> bool Alguma(const Row &row) { return (condicoes(row) || ...); }
template <auto condicao> bool Nao(const Row &row) { return !condicao(row); }
inline bool Sempre(const Row &) { return true; }

// A condition on the shared records alone: a function, or what a record tells of itself, Se<&TipoCredito::usadoAntes>
template <bool (*condicao)()> bool Se(const Row &) { return condicao(); }
template <bool (TipoCredito::*condicao)() const> bool Se(const Row &) { return (gCredito.*condicao)(); }
template <bool (TipoDeclaracao::*condicao)() const> bool Se(const Row &) { return (gDeclaracao.*condicao)(); }
inline constexpr auto DeclaracaoCompensacao = Se<&TipoDeclaracao::declaracaoCompensacao>;
inline constexpr auto PessoaJuridica = Se<&TipoDeclaracao::pessoaJuridica>,
                      PessoaFisica = Nao<PessoaJuridica>;       // or whoever else is no company
inline constexpr auto UsoAnterior = Se<&TipoCredito::usadoAntes>, Cisao = Se<&TipoCredito::deCisao>;

// Conditions on one column, named in the rule: Vazio<"Nu_Imovel">
template <size_t N> struct Coluna {
    char nome[N];
    constexpr Coluna(const char (&texto)[N]) { std::copy_n(texto, N, nome); }
};
template <Coluna... c> QString Textos(const Row &row) { return (row.text(c.nome) + ...); }
template <Coluna valor> QString Fixo(const Row &) { return QString::fromLatin1(valor.nome); }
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
