#include "program.h"

#include "framework/tabelas.h"
#include "printing/fichas_impressas.h"

extern const std::span<const FichaImpressa> ImpressaoPagamentoIndevido;

void LigaImpressao()
{
    Registra(ImpressaoPagamentoIndevido);
}
