#include "program.h"

#include "framework/tabelas.h"
#include "printing/fichas_impressas.h"

extern const std::span<const FichaImpressa> ImpressaoIdentificacao, ImpressaoPagamentoIndevido, ImpressaoDebitos;

void LigaImpressao()
{
    Registra(ImpressaoIdentificacao);
    Registra(ImpressaoPagamentoIndevido);
    Registra(ImpressaoDebitos);
}
