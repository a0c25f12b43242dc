#include "datas.h"

#include "texto.h"

#include <QDate>

const QString gMeses[14] = {u"Dezembro"_s, u"Janeiro"_s, u"Fevereiro"_s, u"Março"_s, u"Abril"_s, u"Maio"_s,
                            u"Junho"_s, u"Julho"_s, u"Agosto"_s, u"Setembro"_s, u"Outubro"_s, u"Novembro"_s,
                            u"Dezembro"_s, u"Janeiro"_s};

namespace {

struct Parts { int day, month, year; };

// What both comparisons ask of their dates: not empty, of one length, in a known form.
bool comparable(const QString &a, const QString &b, int tipo, int formato)
{
    return !a.isEmpty() && !b.isEmpty() && a.trimmed().size() == b.trimmed().size() && (tipo == 6 || tipo == 8)
        && (formato == 0 || formato == 1);
}

Parts parts(const QString &date, int tipo, int formato)
{
    const int gap = formato;
    return {date.mid(0, 2).toInt(), date.mid(2 + gap, 2).toInt(), date.mid(4 + 2 * gap, tipo - 4).toInt()};
}

QString nextQuarterMonth(const QString &trimestre, const QString &ano, int offset)
{
    const int quarter = trimestre.toInt() % 4;
    return QString::number(ano.toInt() + (quarter == 0)) + DoisDigitos(quarter * 3 + offset);
}

} // namespace

QString Hoje() { return QDate::currentDate().toString(u"ddMMyyyy"_s); }

int RetornaUltimoDiaMes(const QString &mes, const QString &ano)
{
    static constexpr int days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    const int month = mes.toInt();
    if (month < 1 || month > 12)
        return 31;
    const int year = ano.toInt() + (ano.size() == 2 ? 2000 : 0);
    return month == 2 && QDate::isLeapYear(year) ? 29 : days[month - 1];
}

bool ValidaData(const QString &data)
{
    if (!SoDigitos(data) || (data.size() != 6 && data.size() != 8) || data.mid(4) == u"0000")
        return false;
    const int day = data.left(2).toInt(), month = data.mid(2, 2).toInt();
    return month >= 1 && month <= 12 && day >= 1 && day <= RetornaUltimoDiaMes(data.mid(2, 2), data.mid(4));
}

OrdemDatas ComparaDatas(const QString &primeira, const QString &segunda, int tipo, int formato)
{
    if (!comparable(primeira, segunda, tipo, formato))
        return SemOrdem;
    const auto number = [&](const QString &date) {
        const Parts p = parts(date, tipo, formato);
        return p.year * 10000 + p.month * 100 + p.day;
    };
    const int a = number(primeira), b = number(segunda);
    return a == b ? DatasIguais : a > b ? PrimeiraPosterior : PrimeiraAnterior;
}

PrazoAnos ComparaPrazoAnos(const QString &primeira, const QString &segunda, int anos, int tipo, int formato)
{
    if (!comparable(primeira, segunda, tipo, formato))
        return SemPrazo;
    const Parts a = parts(primeira, tipo, formato), b = parts(segunda, tipo, formato);
    const int distance = (a.year - b.year - anos) * 10000 + (a.month - b.month) * 100 + a.day - b.day;
    if (distance == 0 || primeira == segunda)
        return ExatamenteOPrazo;
    return distance > 0 ? MaisQueOPrazo : MenosQueOPrazo;
}

QString InverteData(const QString &data, int modo)
{
    if (data.isEmpty())
        return {};
    return modo == 0 ? data.right(4) + data.mid(2, 2) + data.left(2)
        : modo == 1 ? data.right(2) + data.mid(4, 2) + data.left(4) : QString();
}

QString SomaDiasData(const QString &data, int dias)
{
    return QDate::fromString(data, u"ddMMyyyy"_s).addDays(dias).toString(u"ddMMyyyy"_s);
}

QString TrimestreDoMes(const QString &mes) { return QString::number((mes.toInt() + 2) / 3); }
QString TrimestreDoPeriodo(const QString &data) { return TrimestreDoMes(data.mid(2, 2)); }
QString PrimeiroMesTrimestre(const QString &trimestre) { return DoisDigitos(trimestre.toInt() * 3 - 2); }
QString UltimoMesTrimestre(const QString &trimestre) { return DoisDigitos(trimestre.toInt() * 3); }

QString UltimoDiaTrimestre(const QString &trimestre)
{
    const int quarter = trimestre.toInt();
    return quarter == 1 || quarter == 4 ? u"31"_s : quarter == 2 || quarter == 3 ? u"30"_s : u"01"_s;
}

QString UltimoMesTrimestreAnterior(const QString &anoTrimestre)
{
    const int year = anoTrimestre.left(4).toInt(), quarter = anoTrimestre.mid(4, 1).toInt();
    return quarter == 1 ? QString::number(year - 1) + u"12"_s : QString::number(year) + DoisDigitos((quarter - 1) * 3);
}

QString PrimeiroMesTrimestreSeguinte(const QString &trimestre, const QString &ano)
{
    return nextQuarterMonth(trimestre, ano, 1);
}

QString SegundoMesTrimestreSeguinte(const QString &trimestre, const QString &ano)
{
    return nextQuarterMonth(trimestre, ano, 2);
}

int SomaMesesAnoMes(int anoMes, int meses)
{
    const int months = anoMes / 100 * 12 + anoMes % 100 - 1 + meses;
    return months / 12 * 100 + months % 12 + 1;
}
