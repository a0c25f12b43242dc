#pragma once
#include <QStringList>

// The checks of the fichas, called with the code of the ficha when the open document has it. Each reads the document
// and stores the issues that it finds; a ficha that is no part of the document is not its concern.

void Verifica_Ficha_Identificacao(const QString &ficha);                // 001
void Verifica_Ficha_Beneficiarios_Liquidacao(const QString &ficha);     // 002A
void Verifica_Ficha_Outros_Beneficiarios(const QString &ficha);         // 002B
void Verifica_Ficha_Representante(const QString &ficha);                // 003A
void Verifica_Ficha_Representante_PF(const QString &ficha);             // 003B
void Verifica_Ficha_Eventos_Especiais(const QString &ficha);            // 125

// The debits of the document against its special events and against one another
void Verifica_Eventos_Especiais_Debitos();
// Lists with more rows than the delivery file can number
void Verifica_Quantidades(const QStringList &fichas);
// Amounts that it has no room for: totals and balances, and what documents from elsewhere bring
void Verifica_Valores(const QStringList &fichas);
