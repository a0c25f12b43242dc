#include "previdencia.h"

namespace {

constexpr FormaPorNome formas[] = {
    {"frmInfCredReembolso", Cabecalho<CreditoPorLista>},
    {"frmReembolsoDetalhamento", Lista<ListaDetalhamento>},
    {"frmReembolsoSalarioFamilia", Lista<ListaSalarioFamilia>},
    {"frmReembolsoFilhosEquiparados", Lista<ListaFilhosEquiparados>},
    {"frmReembolsoSalarioMaternidade", Lista<ListaSalarioMaternidade>},
    {"frmReembolsoCompensacoes", Lista<ListaCompensacoesAnteriores>},
    {"frmInfCredRetencao", Cabecalho<CreditoPorLista>},
    {"frmRetencaoDetalhamento", Lista<ListaDetalhamento>},
    {"frmRetencaoContribuicaoRetidaFonte", Lista<ListaRetencaoFonte>},
    {"frmRetencaoCompensacoes", Lista<ListaCompensacoesAnteriores>},
    {"frmInfCredContribuicaoPrevidenciaria", Cabecalho<CreditoContribuicaoPrevidenciaria>},
    {"frmContribuicaoPrevidenciariaGPS", Lista<ListaGPS>},
    {"frmContribuicaoPrevidenciariaDescontadas", Lista<ListaContribuicoesDescontadas>},
    {"frmContribuicaoPrevidenciariaCompensacoes", Lista<ListaCompensacoesAnteriores>},
};
constexpr Verificacao verificacoes[] = {
    {"105 111", Verifica_Ficha_Credito},
    {"106 112", Verifica_Ficha_Detalhamento},
    {"107", Verifica_Ficha_Salario_Familia},
    {"108"},
    {"109", nullptr, "1090000"},
    {"110", nullptr, "1100000"},
    {"113", nullptr, "1130000"},
    {"114", nullptr, "1140000"},
    {"115", Verifica_Ficha_Credito_Contribuicao_Previdenciaria},
    {"116", Verifica_Ficha_GPS_Contribuicao_Previdenciaria},
    {"117", Verifica_Ficha_Contribuicoes_Descontadas},
    {"118", nullptr, "1180000"},
};
constexpr Formula formulas[] = {{"CONTRIB_PREV_GPS", "Va_Total_GPS", "Va_INSS Va_Outras_Entidades Va_ATM_Multa_Juros"}};
const Importacao importacoes[] = {{"108", "In_Ano_Competencia In_Mes_Competencia Nu_CNPJ_CEI Nu_PIS_PASEP"}};
// An import brings the code alone.
constexpr ColunaDerivada derivadas[] = {{"CRED_RETENCAO_CONTRIB_RET_FONTE", "No_Receita", [](const Row &linha) {
    return RetornaCampo(u"CB_RECEITA_CONT_RETIDA"_s, u"No_Receita"_s, u"Co_Receita = ?"_s, {linha.text("Co_Receita")});
}}};
constexpr RecalculoCredito recalculos[] = {{"14 15 16", [] { CalculaCreditoDeCompetencia(); }}};

const RegrasFicha regras[] = {
    {"107", RegrasSalarioFamilia},
    {"108", RegrasFilhos},
    {"109", RegrasSalarioMaternidade},
    {"110 118", RegrasCompensacoes},
    {"113", RegrasRetencaoFonte},
    {"114", RegrasCompensacoesRetencao},
    {"116", RegrasGPS},
    {"117", RegrasDescontadas},
    {"117", PrazoDescontadas},
};

} // namespace

extern const FamiliaCredito Previdencia{
    .formas = formas, .regras = regras, .verificacoes = verificacoes, .formulas = formulas, .derivadas = derivadas,
    .impressas = ImpressaoPrevidencia, .importacoes = importacoes, .recalculos = recalculos};
