#include "pagamento_indevido.h"

namespace {

constexpr FormaPorNome formas[] = {
    {"frmInfCredPagamentoIndevido", Cabecalho<CreditoPagamentoIndevido>},
    {"frmPagamentoIndevidoDARF", Lista<ListaDARF>},
    {"frmPagamentoIndevidoDARFSimples", Lista<ListaDARF>},
    {"frmPagamentoIndevidoDARF_IRPF", Lista<ListaDARF>},
    {"frmPagamentoIndevidoDARFNumerado", Lista<ListaDARF>},
};
constexpr Verificacao verificacoes[] = {
    {"025", Verifica_Ficha_Credito_Pagamento_Indevido},
    {"026A 026D", nullptr, "0261175"},
    {"026B", nullptr, "0262075"},
    {"026C", Verifica_Ficha_DARF_IRPF_Pagamento_Indevido},
};
constexpr Formula formulas[] = {
    {"PAGAMENTO_INDEVIDO_DARF PAGAMENTO_INDEVIDO_DARF_SIMPLES PAGAMENTO_INDEVIDO_DARF_IRPF", "Va_Total",
     "Va_Principal Va_Multa Va_Juros"},
    {"PAGAMENTO_INDEVIDO_DARF_NUMERADO", "Va_Total", "Va_Total_Darf"},
};

} // namespace

extern const FamiliaCredito PagamentoIndevido{
    .formas = formas, .regras = RegrasPagamentoIndevido, .verificacoes = verificacoes, .formulas = formulas,
    .impressas = ImpressaoPagamentoIndevido};
