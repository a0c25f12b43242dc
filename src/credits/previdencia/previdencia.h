#pragma once
#include "credits/FamiliaCredito.h"
#include "framework/consultas.h"
#include "framework/registros.h"

// The credits of social security, each of one competence, a month of payroll or the thirteenth salary: family allowance
// and maternity pay to be reimbursed (14), retentions at source (15) and contributions paid unduly (16).

struct Quantia {
    const char *coluna, *rotulo;
};
// What the three have in common bears other names in each.
struct CreditoDeCompetencia {
    const char *tipo, *compensacoes;    // table of what was offset with the credit before
    // Once informed in an earlier document or process, the credit begins with the amount that was found there; until
    // then it is what its lists leave.
    Quantia inicial, disponivel;
    Quantia daSucessora, compensadoNaSucessora;         // the share after a split, and what was offset of it
    Quantia pedido;                                     // asked for; in a compensation what the debits take
};
inline constexpr CreditoDeCompetencia Reembolso{
    "14", "REEMBOLSO_COMPENSACOES",
    {"Va_Credito_Passivel_Reembolso", "Valor Passível de Reembolso Apurado no Documento Inicial"},
    {"Va_Credito_Passivel_Reembolso", "Crédito Passível de Reembolso"},
    {"Va_Credito_Passivel_Reembolso_Sucessora", "Crédito Passível de Reembolso da sucessora"},
    {"Va_Compensacao_Competencia_Posterior_Sucessora", "Compensações em Competências Posteriores na sucessora"},
    {"Va_Pedido_ou_Utilizado", "Valor do Pedido de Reembolso"}};
inline constexpr CreditoDeCompetencia Retencao{
    "15", "CRED_RETENCAO_COMPENSACOES",
    {"Va_Credito_Passivel_Restituicao", "Crédito Passível de Restituição Apurado no Documento Inicial"},
    {"Va_Credito_Passivel_Restituicao", "Crédito Passível de Restituição"},
    {"Va_Credito_Passivel_Restituicao_Sucessora", "Crédito Passível de Restituição da sucessora"},
    {"Va_Compensacao_Competencia_Posterior_Sucessora", "Compensações em Competências Posteriores na sucessora"},
    {"Va_Pedido_ou_Utilizado", "Valor do Pedido de Restituição"}};
inline constexpr CreditoDeCompetencia Contribuicao{
    "16", "CONTRIB_PREV_COMPENSACOES",
    {"Va_Orig_Cred_Inicial", "Valor Disponível para Restituição Apurado no Documento Inicial"},
    {"Va_Orig_Cred_Disp_Restituicao", "Valor Original do Crédito Disponível para Restituição"},
    {"Va_Orig_Cred_Sucessora", "Valor Original do Crédito da sucessora"},
    {"Va_Orig_Cred_Utilizado_Comp_Sucessora", "Valor Original do Crédito Utilizado em Compensações na sucessora"},
    {"Va_Pedido_ou_Utilizado_PJ", "Valor do Pedido de Restituição"}};
inline constexpr char SucessoraAposUso[] = "Crédito Original da Sucessora após Utilização Anterior";

const CreditoDeCompetencia &CreditoAberto();
TipoCreditoCompetencia CompetenciaDoCredito();          // its holder and its competence
inline bool PedidoDePessoa() { return gDeclaracao.Co_Tipo_Contribuinte == "02"; }
// A person with employers shows what they withheld instead of payment slips.
QString CategoriaDoSegurado();
inline bool SemGPS(const QString &categoria) { return Contem("01 05", categoria); }

// Brings the credit row of the open document up to date with its lists. False when an amount is outside the limits; it
// counts as zero then.
bool CalculaCreditoDeCompetencia();

// Makes the demonstrative of a reimbursement or of retentions anew from their lists. The result is the credit.
Money MontaDetalhamento();
// Who opens the demonstrative or the header sees the credit without the rows that are gone. What was typed for them
// does not come back later.
void EsqueceDigitadoSemLista();

inline constexpr char MascaraNIT[] = "999\\.99999\\.99\\-9";
inline constexpr char MascaraCnpjCei[] = "99\\.999\\.99999\\/99;99\\.999\\.999\\/9999\\-99";

Campo MesCompetencia(const char *coluna = "In_Mes_Competencia");
Campo AnoCompetencia(const char *coluna = "In_Ano_Competencia");
void PoeCompetencia(FichaForm &form);                   // that of the credit, into a new row
// The number under which the contributions of a credit were paid
QString IdentificadorDoCredito();

// The list in which a reimbursement or the retentions are entered
QString FichaDosValores();

// What identifies the credit, as the new-document dialog stored it, and the amounts of a company
std::vector<Painel> OrigemDoCredito();
std::vector<Painel> ValoresDaEmpresa(const char *painel);

TipoCabecalho CreditoPorLista();                        // of a reimbursement, or of retentions
TipoCabecalho CreditoContribuicaoPrevidenciaria();
ListaDetalhe ListaDetalhamento();
ListaDetalhe ListaSalarioFamilia();
ListaDetalhe ListaFilhosEquiparados();
ListaDetalhe ListaSalarioMaternidade();
ListaDetalhe ListaRetencaoFonte();
ListaDetalhe ListaGPS();
ListaDetalhe ListaContribuicoesDescontadas();
ListaDetalhe ListaCompensacoesAnteriores();
extern const Regras RegrasSalarioFamilia, RegrasFilhos, RegrasSalarioMaternidade, RegrasRetencaoFonte, RegrasGPS,
    RegrasDescontadas, PrazoDescontadas, RegrasCompensacoes, RegrasCompensacoesRetencao;
extern const std::span<const FichaImpressa> ImpressaoPrevidencia;

// The parts of a header's check that the three have in common. The first tells whether an amount is missing.
bool VerificaCreditoInformadoAntes(const QString &ficha, const Row &credito);
void VerificaUtilizacao(const QString &ficha, const Row &credito);
void Verifica_Ficha_Credito(const QString &ficha);
void Verifica_Ficha_Detalhamento(const QString &ficha);
void Verifica_Ficha_Salario_Familia(const QString &ficha);
void Verifica_Ficha_Credito_Contribuicao_Previdenciaria(const QString &ficha);
void Verifica_Ficha_GPS_Contribuicao_Previdenciaria(const QString &ficha);
void Verifica_Ficha_Contribuicoes_Descontadas(const QString &ficha);
