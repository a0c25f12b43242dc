#pragma once
#include "entry/condicoes.h"
#include "entry/selic.h"

// What the checks of many credits ask. "inicial" names the column of the amount from which the credit comes.

template <Coluna inicial, Coluna atual = "Va_Credito"> bool AcimaDoInicial(const Row &credito)
{
    return !gCredito.deCisao() && credito.money(inicial.nome) < credito.money(atual.nome);
}
// The most that a percentage of an amount can be, in whole cents. It has two decimals: who got a third tells 33,33 %.
inline Money MaiorParte(Money inteiro, Money percentual)
{
    const bool exato = percentual.units() % 10000 == 0;
    return inteiro.percent(percentual + Money::fromUnits(exato ? 0 : 50));
}
inline bool MaisQueAParte(Money inteiro, Money parte)
{
    return gCredito.deCisao() && MaiorParte(inteiro, Money::fromDouble(gCredito.Va_Percentual_Sucedida)) < parte;
}
template <Coluna inteiro, Coluna parte> bool AcimaDaParte(const Row &credito)
{
    return MaisQueAParte(credito.money(inteiro.nome), credito.money(parte.nome));
}
// A credit that was used before cannot be whole.
template <Coluna inicial, Coluna atual = "Va_Credito"> bool InteiroMasUsado(const Row &credito)
{
    const Money whole = credito.money(inicial.nome), now = credito.money(atual.nome),
                share = Money::fromDouble(gCredito.deCisao() ? gCredito.Va_Percentual_Sucedida : 100);
    return gCredito.compensadoAntes() && !now.isZero() && whole.percent(share) <= now
        && now <= MaiorParte(whole, share);
}

// More than the updated credit, by an amount that no rounding explains
template <Coluna utilizado> bool AcimaDoAtualizado(const Row &credito)
{
    return gDeclaracao.declaracaoCompensacao()
        && credito.money("Va_Credito_Atualizado") + Money::fromCents(100) < credito.money(utilizado.nome);
}

// The rate of an updated credit, computed or typed. Only a typed one can be missing: that of a credit whose period
// ended in the month of the declaration is 0.
inline constexpr auto SemSelic =
    Todas<DeclaracaoCompensacao, Nao<Se<SelicCalculada>>, Zerado<"Va_Selic_Acumulada">>;
inline bool SelicAcimaDaMaxima(const Row &credito)
{
    return gDeclaracao.declaracaoCompensacao() && SelicMaxima() < credito.money("Va_Selic_Acumulada");
}
inline constexpr Regra SelicExcessiva{
    "0250090", SelicAcimaDaMaxima, "Va_Selic_Acumulada", Prossegue,
    [](const Row &) { return QStringList{SelicMaxima().toString() + u'%'}; }};

// Two columns of a row against each other
template <Coluna maior, Coluna menor> bool Maior(const Row &row)
{
    return row.money(maior.nome) > row.money(menor.nome);
}
template <Coluna a, Coluna b> bool Antes(const Row &row) { return Anterior(row.text(a.nome), row.text(b.nome)); }
// No DARF is issued for less.
template <Coluna c> bool MenosDeDezReais(const Row &row) { return row.money(c.nome) < Money::fromCents(1000); }
