#pragma once
#include "ipi.h"

// The books of entries and exits (011, 012): lines by operation, and a summary of each period.

extern const std::span<const RegrasFicha> RegrasLivrosIPI;
// What a line of an import file must hold whatever period it is of
extern const Regras LinhasDoCreditoIPI;
// What the summary of a period must hold while it is typed
extern const Regras ResumoEntradasIPI, ResumoSaidasIPI;
extern const std::span<const FichaImpressa> ImpressaoLivrosIPI;

void Verifica_Ficha_Livro_IPI(const QString &ficha);
// Amounts of a book whose parts are told in lists of their own, against those (011, 012, 021)
void VerificaDetalhesLivroIPI(const QString &ficha);

// What the books of the quarter and the one after it (012, 021) print below their credits
inline constexpr LinhaImpressa DebitosLivroIPI[] = {
    Subtitulo("DEMONSTRATIVO DE DÉBITOS"),
    {"Por Saídas para o Mercado Nacional", "Va_Saidas_Mercado_Nacional"},
    {"Estorno de Créditos", "Va_Estorno_Creditos"},
    {"Ressarcimentos de Créditos", "Va_Ressarcimento_Credito"},
    {"Outros Débitos", "Va_Outros_Debitos"},
    Subtitulo("APURAÇÃO DO SALDO"),
    {"Débito Total", "Va_Total_Debitos"},
    {"Crédito Total", "Va_Total_Creditos"},
    {"Saldo Devedor", "Va_Saldo_Devedor"},
    {"Saldo Credor", "Va_Saldo_Credor"},
};
