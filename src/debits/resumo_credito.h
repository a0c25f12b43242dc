#pragma once
#include "platform/data/Money.h"

// What the summary of a compensation declaration tells of the credit of the open document, on the screen and in print.
struct ResumoCredito {
    QString detentor;                   // CPF, CNPJ or CEI; empty when none is known
    QString tipo;
    QString legendaPeriodo, periodo;
    bool acaoJudicial, processoAnterior, documentoAnterior;
    QString legendaValor;
    Money valor;                        // that the debits use
};
ResumoCredito ResumeCredito();
