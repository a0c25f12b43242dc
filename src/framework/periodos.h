#pragma once
#include "platform/data/Row.h"

// Periods of assessment. A period code is YYYYMM and one digit: 0 the month, 1 to 3 its decêndios, 4 and 5 its
// quinzenas.

QString PeriodoDecendioDaData(const QString &data);
QString PeriodoQuinzenaDaData(const QString &data);
QString UltimoDiaDecendio(const QString &ano, const QString &mes, const QString &decendio);
QString UltimoDiaQuinzena(const QString &ano, const QString &mes, const QString &quinzena);    // "1"/"4" or "2"/"5"
// Last day of the period as YYYYMMDD, with modo 1 as DDMMYYYY; nothing for a text that is no period code.
QString ClassificaPeriodo(const QString &periodo, int modo = 0);
QString InicioPeriodo(const QString &periodo);              // its first day as YYYYMMDD
QString DescrevePeriodo(const QString &periodo);            // "1º Decêndio/Março/2004", "Março/2004"

// Due date DDMMYYYY of the social-security contribution of a competence, month "13" being the thirteenth salary;
// nothing when the month or the year is missing.
QString Calcula_Vencimento_Contribuicao(const QString &mes, const QString &ano);

// Kind of the periods of the open IPI credit: 0 unknown, 1 decêndio, 2 quinzena, 3 month.
int RetornaPeriodicidadeIPI();
// The period code of a period in an IPI book. There the quinzenas are 1 and 2, and so are they wherever another ficha
// names a period of these books; everywhere else they are 4 and 5.
QString PeriodoLivroIPI(const QString &ano, const QString &mes, const QString &parte);

// The terms of an IPI ressarcimento, as period codes: the first and the last period between the quarter of the open
// document's credit, or its last use, and the transmission. What the books hold of them is told in fichas of their own.
struct TermosIPI {
    QString primeiro, ultimo;
    bool abertos() const { return !ultimo.isEmpty() && primeiro <= ultimo; }
};
// With another day of transmission than the document's; one that rectifies counts from that of the rectified document.
TermosIPI TermosRessarcimentoIPI(const QString &transmissao);
TermosIPI TermosRessarcimentoIPI();

// First day DD/MM/YYYY of a period of assessment by its periodicity; nothing when the parts name no period.
QString MontaDataPeriodoApuracao(const QString &periodicidade, const QString &ano, const QString &mesOuTrimestre,
                                 const QString &diaOuSubperiodo);
// Whether a date is not before the period of assessment of a debit. A debit without a period accepts any date.
bool ValidaVencimentoPeriodicidade(const QString &data, const Row &debito);
