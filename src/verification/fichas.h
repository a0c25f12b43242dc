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

void Verifica_Ficha_Credito_Pagamento_Indevido(const QString &ficha);   // 025
void Verifica_Ficha_DARF_Pagamento_Indevido(const QString &ficha);              // 026A
void Verifica_Ficha_DARF_Simples_Pagamento_Indevido(const QString &ficha);      // 026B
void Verifica_Ficha_DARF_IRPF_Pagamento_Indevido(const QString &ficha);         // 026C
void Verifica_Ficha_DARF_Numerado_Pagamento_Indevido(const QString &ficha);     // 026D

// The debits of the document against its special events and against one another
void Verifica_Eventos_Especiais_Debitos();
// Lists with more rows than the delivery file can number
void Verifica_Quantidades(const QStringList &fichas);
