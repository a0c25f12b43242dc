#include "previdencia.h"

namespace {

constexpr FormaPorNome formas[] = {
    {"frmInfCredContribuicaoPrevidenciaria", Cabecalho<CreditoContribuicaoPrevidenciaria>},
    {"frmContribuicaoPrevidenciariaGPS", Lista<ListaGPS>},
    {"frmContribuicaoPrevidenciariaDescontadas", Lista<ListaContribuicoesDescontadas>},
    {"frmContribuicaoPrevidenciariaCompensacoes", Lista<ListaCompensacoesAnteriores>},
};
constexpr Verificacao verificacoes[] = {
    {"115", Verifica_Ficha_Credito_Contribuicao_Previdenciaria},
    {"116", Verifica_Ficha_GPS_Contribuicao_Previdenciaria},
    {"117", Verifica_Ficha_Contribuicoes_Descontadas},
    {"118", nullptr, "1180000"},
};
constexpr Formula formulas[] = {{"CONTRIB_PREV_GPS", "Va_Total_GPS", "Va_INSS Va_Outras_Entidades Va_ATM_Multa_Juros"}};
constexpr RecalculoCredito recalculos[] = {{"16", [] { CalculaCreditoDeCompetencia(); }}};

const RegrasFicha regras[] = {
    {"116", RegrasGPS},
    {"117", RegrasDescontadas},
    {"117", PrazoDescontadas},
    {"118", RegrasCompensacoes},
};

} // namespace

extern const FamiliaCredito Previdencia{
    .formas = formas, .regras = regras, .verificacoes = verificacoes, .formulas = formulas,
    .impressas = ImpressaoPrevidencia, .recalculos = recalculos};
