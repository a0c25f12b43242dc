#pragma once
#include "entry/GradeDetalhe.h"

// What the non-cumulative credits of PIS/Pasep and Cofins have in common: those of the layout until 2013 (credits 08 to
// 13) and those from the digital bookkeeping (18, 19, 22 and 23).

// A credit belongs to a quarter, or in some compensation declarations to one month.
bool CreditoMensal();
// The months of its period: the first is 1, and "07" for the third quarter
QString MesDoPeriodo(int ordem);
QList<Opcao> MesesDoPeriodo();
QString MesEAno(const QString &mes);                // "Julho/2021", of the credit's year
// First and last day, DDMMYYYY
QString RetornaInicioPeriodoCredito();
QString RetornaFimPeriodoCredito();

// The tables of fields hold texts of the program. One that is put together while it runs is kept for them.
const char *TextoGuardado(const std::string &texto);

// A table of amounts: a column for each month of the period and their total, a line for each kind of amount.
struct LinhaMensal {
    const char *campo, *coluna, *rotulo;            // "Va_Credito" stands for Va_Credito_Mes1 and so on
    bool digitada = false;                          // its months; the total never is
    const char *formato = "";
};
Painel TabelaMensal(const char *nome, const std::vector<LinhaMensal> &linhas);

// What the header of a credit tells: its period and its amounts. These are typed where no other ficha tells them, and
// so may be the share of a succeeded company's credit.
Painel PeriodoDoCredito();
Painel ValoresDoCredito(bool digitados, bool parteDigitada = false);

// What was used of the credit before: deducted from the contribution of later months, or compensated in earlier
// declarations and processes.
ListaDetalhe ListaDeducoes();
ListaDetalhe ListaCompensacoes();
extern const Regras RegrasDeducao, RegrasCompensacao;
// After a split the successor has its share of what the succeeded company left, less what it has used of it itself. The
// list tells that in the rows that meet the condition; other use counts as the succeeded company's.
Money UsadoPelaSucessora(const QString &tabela, const QString &coluna, const QString &condicao,
                         const QVariantList &valores);
Money ParteDaSucessora(Money saldo, Money usado, Money percentual);
// Which use a successor enters: above the lists and, with what it does to the credit, below the amounts.
std::vector<const char *> AvisosDaCisao();
QString NotaDaCisao(const Row &);
// Whether the month in which a deduction was used ends after the document's transmission.
bool UtilizadaDepoisDaTransmissao(const Row &deducao);
