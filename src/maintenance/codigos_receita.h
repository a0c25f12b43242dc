#pragma once
#include <QString>

// Where documents hold revenue codes: whole, or their first four digits.
struct UsoReceita {
    const char *tabela, *coluna;
    int digitos;
};
inline constexpr UsoReceita UsosReceita[] = {
    {"DEBITO", "Co_Receita", 6}, {"SALDO_NEGATIVO_PAGAMENTOS", "Co_Receita", 4},
    {"PAGAMENTO_INDEVIDO_DARF", "Co_Receita", 4}, {"PAGAMENTO_INDEVIDO_DARF_IRPF", "Co_Receita", 4},
    {"PAGAMENTO_INDEVIDO_DARF_SIMPLES", "Co_Receita", 4}, {"CONTRIB_PREV_GPS", "Co_Pagamento", 4}};

// Whether a document holds the code.
bool ReceitaEmUso(const QString &receita);

// What a new periodicity of a code does to the debits that have the one before, of all taxpayers; empty when none has.
QString EfeitoNovaPeriodicidade(const QString &receita, const QString &grupo, const QString &anterior);

// Why the user cannot add a revenue code of four digits with this variation to a tax group: a message code, or nothing.
// While the variation is empty only the rest is checked.
QString ErroCodigoReceita(const QString &codigo, const QString &variacao, const QString &grupo);
// The same for a code that nobody can offset.
QString ErroNaoCompensavel(const QString &codigo, const QString &grupo);
QString ErroDenominacao(const QString &denominacao);
