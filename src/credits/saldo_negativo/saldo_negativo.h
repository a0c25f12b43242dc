#pragma once
#include "credits/FamiliaCredito.h"

// The credit of a negative balance of IRPJ (027 to 033 and 161) or of CSLL (034 to 040), whose fichas are twins: their
// header, the tax paid abroad that stands in the same row, and the lists of what made up the balance.

TipoCabecalho CreditoSaldoNegativo();
TipoCabecalho IRPagoExterior();
ListaDetalhe ListaRetencoes();
ListaDetalhe ListaPagamentos();
ListaDetalhe ListaEstimativasAnteriores();
ListaDetalhe ListaEstimativasParceladas();
ListaDetalhe ListaEstimativasOutrosTributos();
ListaDetalhe ListaRendaVariavel();

// What the table of withheld revenues says of a row's. An import may name a variation that the table lacks.
template <Coluna coluna> QString ReceitaRetida(const Row &row)
{
    // An import asks this several times for each line: the least takes no sorting.
    static const QString sql = u"SELECT %1, min(Co_Variacao <> ?) FROM CB_RECEITA_IRRF_SALDO_NEGATIVO "
                               "WHERE Co_Receita = ?"_s.arg(QLatin1String(coluna.nome));
    return gBancoDados.value(sql, {row.text("Co_Variacao"), row.text("Co_Receita")}).toString();
}

extern const std::span<const RegrasFicha> RegrasSaldoNegativo;
extern const std::span<const Importacao> ImportacaoSaldoNegativo;
extern const std::span<const FichaImpressa> ImpressaoSaldoNegativo;

void Verifica_Ficha_Credito_Saldo_Negativo(const QString &ficha);
void Verifica_Ficha_Pago_Exterior(const QString &ficha);
