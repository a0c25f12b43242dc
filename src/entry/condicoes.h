#pragma once
#include "framework/identificadores.h"
#include "framework/registros.h"
#include "framework/regras.h"

// Conditions that the rules of several fichas share, beside those of framework/regras.h.

// Names; the blanks inside count for those of beneficiaries only.
enum BrancosDoNome { SemBrancos, ComBrancos };
template <Coluna c, BrancosDoNome brancos> QString Nome(const Row &row)
{
    return brancos == ComBrancos ? row.text(c.nome) : RetiraCaracter(row.text(c.nome), u' ');
}
template <Coluna c, BrancosDoNome brancos> bool NomeCurto(const Row &row)
{
    const qsizetype size = Nome<c, brancos>(row).size();
    return size == 1 || size == 2;
}
template <Coluna c, BrancosDoNome brancos> bool NomeSoNumeros(const Row &row)
{
    const ClasseTexto classe = ClassificaTexto(Nome<c, brancos>(row));
    return !NomeCurto<c, brancos>(row) && (classe == SoNumeros || classe == NumeroNegativo);
}
template <Coluna c, BrancosDoNome brancos = SemBrancos>
constexpr std::array<Regra, 3> RegrasNome(const char *vazio, const char *curto, const char *soNumeros)
{
    return {{{vazio, Vazio<c>, c.nome},
             {curto, NomeCurto<c, brancos>, c.nome},
             {soNumeros, NomeSoNumeros<c, brancos>, c.nome}}};
}

template <Coluna c> bool ProcessoInvalido(const Row &row) { return NumeroProcessoInvalido(row.text(c.nome)); }
template <Coluna c> bool CnpjInvalido(const Row &row) { return !ValidaCNPJ(row.text(c.nome)); }
template <Coluna c> bool DepoisDaCriacao(const Row &row)
{
    return Posterior(row.text(c.nome), gDeclaracao.Da_Criacao_Declaracao);
}

// Rules on what may stand together in a declaration came with new versions of the program. A document that rectifies an
// older one is not held to them.
inline bool VigenteDesde(const QString &data)
{
    return !gDeclaracao.retificadora() || !Anterior(gDeclaracao.dataRetificado(), data);
}

// Others speak for a person under 18, as a rule. Only a new document can tell who.
inline bool MenorSemRepresentante(const QString &nascimento)
{
    const QString &today = gDeclaracao.Da_Criacao_Declaracao;       // which has no distance to itself
    return gDeclaracao.Co_Tipo_Contribuinte == "02" && !gDeclaracao.cancelamento()
        && gCredito.In_Situacao_Especial_Titular != "1"
        && (today == nascimento || ComparaPrazoAnos(today, nascimento, 18) == MenosQueOPrazo);
}

// Whether a payment is older than the five years before the document, or before the one that it rectifies.
inline bool MaisDeCincoAnos(const QString &arrecadacao)
{
    const QString date = gDeclaracao.dataReferencia();
    if (gDeclaracao.retificadora())
        return ComparaPrazoAnos(date, arrecadacao, 5) == MaisQueOPrazo;
    // Five years before 29 February it is the 28th.
    return Anterior(arrecadacao, QDate::fromString(date, u"ddMMyyyy"_s).addYears(-5).toString(u"ddMMyyyy"_s));
}
