#pragma once
#include "platform/data/Row.h"

class Printer;
struct ResultadoVerificacao;

// Texts of a row of ERRO_PENDENCIA or ERRO_IMPORTA, for the list and the report.
QString TipoPendencia(const Row &pendencia);                // "Erro" or "Aviso"
QString FichaPendencia(const Row &pendencia);               // "Crédito - Informações do DARF"
// Where in its ficha the issue lies, by the columns that its format names: "Linha: 03", "Cofins  2172-01  03/2020"
QString LocalPendencia(const Row &pendencia);
// What the check tells of the row beside its message, its value in a line of its own
QString ComplementoPendencia(const Row &pendencia);

enum OrigemPendencias { PendenciasVerificacao, PendenciasImportacao };
// Prints the issues of the last verification of the open document, or of the last import into the open ficha.
void Imprime_Relatorio_Pendencias(
    Printer &printer, const ResultadoVerificacao &resultado, OrigemPendencias origem = PendenciasVerificacao);
