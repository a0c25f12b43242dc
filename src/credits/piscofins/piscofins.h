#pragma once
#include "credits/FamiliaCredito.h"
#include "credits/piscofins_comum.h"

// The non-cumulative credits of PIS/Pasep and Cofins until 2013: 08 and 09 from exports (fichas 069 to 078), 10 and 11
// from the domestic market (079 to 086), 12 and 13 from packaging (087 to 098). PIS/Pasep and Cofins are twins. A table
// of months tells how each credit was assessed and used; lists feed it, and the amounts of the credit follow from it.

// The row of the months. A credit that was informed before has none, and the amounts of its header are typed.
Recordset MesesDoCreditoApurado();
bool CreditoDetalhado();
// Brings the months and the header up to date with the rows of the lists. It refuses amounts that are too great.
void RecalculaInfCredPISCofins();
// Whether a successor has used more than its share of the credit itself, so that nothing is left to it
bool SucessoraUsouDemais(const Row &credito);

// What a line of the months stands for, by its first column: the delivery file names it as the law does.
QString RotuloDaLinha(const char *coluna);

// Whether the document tells of its digital bookkeeping, and the quarter as a number: 20112 is the second of 2011.
bool InformaArquivosDigitais();
int TrimestreDoCredito();
// Since then there is a bookkeeping of the contributions, which makes that of the goods needless.
inline constexpr int PrimeiroTrimestreEFDContribuicoes = 20112;
// What is wrong with the number of a receipt of the bookkeeping: the codes of its message in the fichas; empty: nothing
const char *ErroDoRecibo(const QString &recibo);

QString FormataQuantidade(const QString &quantidade);       // "12,5"

TipoCabecalho CreditoPisCofins();
TipoCabecalho DetalhamentoCredito();
ListaDetalhe DeducoesPisCofins();
ListaDetalhe CompensacoesTrimestrais();
ListaDetalhe AquisicoesEmbalagens();
ListaDetalhe RecibosEscrituracao();

extern const std::span<const RegrasFicha> RegrasPisCofins;
extern const std::span<const Verificacao> VerificacoesPisCofins;
extern const std::span<const FichaImpressa> ImpressaoPisCofins;
