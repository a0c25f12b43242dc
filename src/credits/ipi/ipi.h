#pragma once
#include "credits/FamiliaCredito.h"

// The IPI credit (types 01 and, for what is left of an old one, 99). A company shows by its assessment books which
// credit it has: what came in and went out by operation (CFOP), period by period, each carrying its balance into the
// next.
//
// Each group of fichas has a file of its own and hands over a FamiliaCredito; ipi.cpp joins them.
//   cabecalho      the credit (010, 101)
//   livros         the books of the quarter (011, 012)
//   exportacoes    lists that come from files (017 to 020)
//   matriz         presumed credit of a head office (024)
//   notas          invoices of entries (013, 015)
//   presumidos     presumed credits, in the quarter and after it (014, 022)
//   ressarcimentos what was asked back before (016, 023, 102)
//   livro_apos     the book after the quarter (021)
//   demonstrativo  the balance of all books, less what was asked back (103)
//   escrituracao   what the lists share whose rows were entered in a book
//   derivadas      columns that follow from others, of all fichas
//   apuracao       what the groups share: periods, operations, balances
extern const FamiliaCredito CabecalhoIPI, LivrosIPI, ExportacoesIPI, MatrizIPI, DerivadasIPI, NotasIPI, PresumidosIPI,
    EstornosIPI, LivroAposIPI, DemonstrativoIPI;

// Whose credit it is, and of which quarter: "11.222.333/0001-81   3º Trimestre/2006". It stands above each list.
QString IdentificacaoCreditoIPI();

// ---- Periods (see also framework/periodos.h) ----

// The place of an issue, "2º Decêndio de Março / 2006": of a row with In_Ano, In_Mes and In_Decendio as in the books.
QString MontaTextoPeriodoIPI(const Row &linha);
// The same columns as they are named in other fichas: In_Ano_Escrituracao with fim "_Escrituracao".
QString MontaTextoPeriodoIPI(const Row &linha, const QByteArray &fim);

// ---- Operations ----

// Year and quarter as a number: 20063
int TrimestreCreditoIPI();
int TrimestreDaData(const QString &data);
// The code table of a quarter. Codes have three digits until 2002; names repeat, so an operation is known by its code.
QString TabelaCFOP(int anoTrimestre);
inline QString TabelaCFOP() { return TabelaCFOP(TrimestreCreditoIPI()); }
inline bool CFOPDeTresDigitos() { return TrimestreCreditoIPI() <= 20024; }
// Since July 2009 a code must have been valid in the period, told by its first and last day YYYYMMDD.
bool CFOPForaDaVigencia(const QString &cfop, const QString &inicio, const QString &fim);

// ---- Whether the books (011, 012) are filled, so that others can be compared with them ----

bool PeriodoSemLancamentoIPI(const QString &ficha);         // some period with movement has nothing
bool LivroNaoPreenchidoIPI(const QString &ficha);           // none has anything, though each had movement

// ---- Balances ----

// Brings all that follows from the books and lists up to date, in the order in which one counts on the other, up to the
// amounts of the credit's row. It is part of whatever transaction stores a row; AtualizaCreditoUtilizado() runs it too.
void RecalculaCreditoIPI();
// Its first step: the totals of the books 011 and 012 and the balance that each period takes from the one before.
void RecalculaQuadroDemonstrativoIPI();
// Then the same in the book after the quarter (021).
void RecalculaSaldosLivroIPI();
// Then the balances of all periods (103), the last and the smallest of which go to the credit's row.
void RecalculaDemonstrativoIPI(Recordset &credito);
// Credits of a period (a row of a book's summary) that may be asked back: by the operations that give the right to it.
Money SomaCreditosEntradasIPI(const Row &periodo);
// Whether an amount of a ficha adds up to more than an amount can be
bool SomaAcimaDoLimite(const QString &ficha, const char *coluna);
// Stores a period of a book with the amounts that follow from its others.
void GravaPeriodoIPI(Recordset &periodo);
// What was asked back (023, 102 and, if wanted, 016) by the last day YYYYMMDD of the quarter or month that it is of.
QMap<QString, Money> RessarcimentosIPI(bool doPeriodo);
