#pragma once
#include "credits/FamiliaCredito.h"
#include "credits/piscofins_comum.h"

// The credits of PIS/Pasep and Cofins that come from the digital bookkeeping: 18 and 19 from exports, 22 and 23 from
// packaging. Each has seven fichas with consecutive numbers. The user lists the credits assessed in the period, one for
// each credit code, and below each its legal bases, deductions and earlier compensations; balances, the consolidation
// and the amounts of the credit follow from these rows.

enum FichaEFD { CreditoEFD, Consolidacao, CreditoApurado, BaseLegal, Deducoes, Compensacoes, SaldoCredito };
const char *NumeroFicha(FichaEFD ficha);            // of the open document's credit
QString TabelaEFD(FichaEFD ficha);

// Credits from packaging are of a quarter always, and their use is typed.
bool CreditoEmbalagens();
// Whether the amounts of the credit follow from the rows. One that was informed before has none.
bool CreditoCalculado();
// A refund asks for the whole balance.
bool UtilizadoCalculado();

// Code of an assessed credit, of its row or of one below it
QString CodigoApurado(const Row &linha);
QString NomeCreditoApurado(const QString &codigo);  // "301-Crédito vinculado ..."
bool CreditoPermiteDeducaoCompensacao(const QString &codigo);

// Names in the navigation the assessed credit whose lists are opened below it: that chosen last, at first the first
// one. Does nothing for a credit of another kind.
void MostraCreditoEscolhido();

// Brings all that follows from the rows up to date: the balance of each assessed credit, their consolidation and the
// credit itself. It stores nothing when an amount is greater than it can be.
void RecalculaTotaisCreditoApurado();

TipoCabecalho CabecalhoEFD();
ListaDetalhe ListaConsolidacao();
ListaDetalhe ListaCreditosApurados();
ListaDetalhe ListaBasesLegais();
ListaDetalhe ListaDeducoesEFD();
ListaDetalhe ListaCompensacoesEFD();
TipoCabecalho DemonstrativoSaldo();

extern const std::span<const RegrasFicha> RegrasPisCofinsEFD;
extern const std::span<const FichaImpressa> ImpressaoPisCofinsEFD;

void Verifica_Ficha_Consolidacao_Creditos_PISPASEP_Cofins(const QString &ficha);
void Verifica_Ficha_Credito_Apurado_PISPASEP_Cofins(const QString &ficha);
