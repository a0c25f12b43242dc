#pragma once
#include "framework/consultas.h"

// The period of assessment of a debit: its revenue code decides the periodicity, the periodicity which parts the
// period has, and both what may be chosen for each part. Entering, checking and importing read the same tables.

// Periodicity of a revenue code in a tax group: "M" monthly, "T" quarterly ... Empty when the group has no such code.
QString RetornaPeriodicidade(const QString &grupo, const QString &receita);

// Every period has a year; these are its other parts. A part that it does not have holds "0" or "00".
struct PartesPeriodo {
    bool trimestre = false;     // or another part of the year: two, three, four or six months
    bool mes = false;
    bool dia = false;           // or a week, fortnight or ten days
};
PartesPeriodo PartesDoPeriodo(const QString &periodicidade);

// Years in which a revenue code could fall due, up to the transmission of the open document.
struct FaixaAnos {
    int primeiro, ultimo;
    bool operator==(const FaixaAnos &) const = default;
};
FaixaAnos AnosDaReceita(const QString &grupo, const QString &receita);
// A sentence that tells the years of a code that not every year has, and those of its other variants:
// " O código 1070-02 vale desde 2022, o 1070-01 vale de 1997 a 2021."
QString AnosDasVariantes(const QString &grupo, const QString &receita);

// The choices for each part of a period
QList<Opcao> OpcoesAno(const QString &grupo, const QString &receita);
QList<Opcao> OpcoesTrimestre(const QString &periodicidade);
QList<Opcao> OpcoesMes(const QString &grupo, const QString &periodicidade, const QString &ano);
QList<Opcao> OpcoesDia(const QString &periodicidade, const QString &ano, const QString &mes);

// The period as it is shown and printed: "Jan. / 2004", "5º Dia / Janeiro / 2004", "1º Trim. / 2004"
QString MontaDescricaoPeriodo(const Row &debito);
