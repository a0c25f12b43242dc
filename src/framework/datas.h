#pragma once
#include <QString>

// Dates are texts DDMMYYYY (or DDMMYY: years below 20 are 20YY, the others 19YY), and months and quarters texts of
// digits, as the tables hold them.

bool ValidaData(const QString &data);
QString Hoje();

enum OrdemDatas { SemOrdem = -1, DatasIguais = 0, PrimeiraPosterior = 1, PrimeiraAnterior = 2 };
// Compares DDMMYYYY (tipo 8) or DDMMYY (6), or with formato 1 DD/MM/YYYY, without validating them. Dates of unequal
// length, or an empty one, have no order: a rule that asks for an order then does not hold.
OrdemDatas ComparaDatas(const QString &primeira, const QString &segunda, int tipo = 8, int formato = 0);
inline bool Posterior(const QString &data, const QString &aOutra)
{
    return ComparaDatas(data, aOutra) == PrimeiraPosterior;
}
inline bool Anterior(const QString &data, const QString &aOutra)
{
    return ComparaDatas(data, aOutra) == PrimeiraAnterior;
}
// How long the second date lies before the first, against a number of years.
enum PrazoAnos { SemPrazo = -1, MenosQueOPrazo = 0, ExatamenteOPrazo = 1, MaisQueOPrazo = 2 };
PrazoAnos ComparaPrazoAnos(const QString &primeira, const QString &segunda, int anos, int tipo = 8, int formato = 0);

QString InverteData(const QString &data, int modo = 0);     // 0: DDMMYYYY to YYYYMMDD, 1: back
QString SomaDiasData(const QString &data, int dias);

int RetornaUltimoDiaMes(const QString &mes, const QString &ano);
inline QString DiasDoMes(const QString &ano, const QString &mes)
{
    return QString::number(RetornaUltimoDiaMes(mes, ano));
}

// Quarters "1" to "4"; months are given and returned as two digits.
QString TrimestreDoMes(const QString &mes);
QString TrimestreDoPeriodo(const QString &data);            // of the month in characters 3 and 4
QString PrimeiroMesTrimestre(const QString &trimestre);
QString UltimoMesTrimestre(const QString &trimestre);
QString UltimoDiaTrimestre(const QString &trimestre);
// YYYYMM of the month that the name tells
QString UltimoMesTrimestreAnterior(const QString &anoTrimestre);        // YYYYQ
QString PrimeiroMesTrimestreSeguinte(const QString &trimestre, const QString &ano);
QString SegundoMesTrimestreSeguinte(const QString &trimestre, const QString &ano);
int SomaMesesAnoMes(int anoMes, int meses);                 // 200911, 3: 201002

extern const QString gMeses[14];        // 1 to 12 "Janeiro" to "Dezembro"; 0 is December and 13 January
