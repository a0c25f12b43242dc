#include "periodos.h"

#include "datas.h"
#include "identificadores.h"
#include "registros.h"
#include "texto.h"

#include <QDate>

namespace {

int tenDays(const QString &data) { return std::min((data.left(2).toInt() - 1) / 10 + 1, 3); }
int halfMonth(const QString &data) { return data.left(2).toInt() <= 15 ? 1 : 2; }
QString yearMonth(const QString &data) { return data.mid(4, 4) + data.mid(2, 2); }

// First day of each sub-period of a month; nothing for one that the periodicity does not have.
QString firstDay(const QString &periodicidade, int part)
{
    if (periodicidade == u"Q")
        return part == 1 ? u"01"_s : part == 2 ? u"16"_s : QString();
    return part >= 1 && part <= 3 ? DoisDigitos(part * 10 - 9) : QString();
}

// First day of a debit's period as the number YYYYMMDD, with day 00 for periods of whole months; 0 when its columns
// name none.
int debitPeriod(const Row &debito)
{
    const QString kind = debito.text("In_Periodicidade");
    const int year = debito.text("In_Ano_Apuracao").toInt() * 10000;
    const int month = debito.text("In_Mes_Apuracao").toInt() * 100;
    const int day = debito.text("In_Dia_Apuracao").toInt();
    if (kind == u"A")
        return year + 100;
    if (kind == u"D" || kind == u"F")
        return year + month + day;
    if (kind == u"M" || kind == u"S")
        return year + month;
    if (kind == u"Q" || kind == u"X") {
        const QString first = firstDay(kind, day);
        return first.isEmpty() ? 0 : year + month + first.toInt();
    }
    const int quarter = debito.text("In_Trimestre_Apuracao").toInt();
    return kind == u"T" && quarter >= 1 && quarter <= 4 ? year + (quarter * 3 - 2) * 100 : 0;
}

// The period of IPI assessment that holds a day. Decêndios gave way to quinzenas in 2004 and to months in October of
// that year; who kept them did so until April 2009.
QString periodoIPI(const QDate &day, bool decendial)
{
    const QString date = day.toString(u"ddMMyyyy"_s);
    const int month = day.year() * 100 + day.month();
    if (month < 200401 || (decendial && month < 200905))
        return PeriodoDecendioDaData(date);
    return month < 200410 ? PeriodoQuinzenaDaData(date) : yearMonth(date) + u'0';
}

QDate diaDe(const QString &data) { return QDate::fromString(data, u"ddMMyyyy"_s); }

} // namespace

QString PeriodoDecendioDaData(const QString &data) { return yearMonth(data) + QString::number(tenDays(data)); }
QString PeriodoQuinzenaDaData(const QString &data) { return yearMonth(data) + QString::number(halfMonth(data) + 3); }

QString UltimoDiaDecendio(const QString &ano, const QString &mes, const QString &decendio)
{
    return decendio == u"1" ? u"10"_s : decendio == u"2" ? u"20"_s : QString::number(RetornaUltimoDiaMes(mes, ano));
}

QString UltimoDiaQuinzena(const QString &ano, const QString &mes, const QString &quinzena)
{
    return quinzena == u"1" || quinzena == u"4" ? u"15"_s : QString::number(RetornaUltimoDiaMes(mes, ano));
}

QString ClassificaPeriodo(const QString &periodo, int modo)
{
    const QString year = periodo.left(4), month = periodo.mid(4, 2), part = periodo.mid(6, 1);
    if (periodo.size() != 7 || part < u"0" || part > u"5")
        return {};
    const QString day = part == u"0" ? QString::number(RetornaUltimoDiaMes(month, year))
        : part <= u"3" ? UltimoDiaDecendio(year, month, part) : UltimoDiaQuinzena(year, month, part);
    return modo == 1 ? day + month + year : year + month + day;
}

QString InicioPeriodo(const QString &periodo)
{
    static constexpr const char *days[] = {"01", "01", "11", "21", "01", "16"};
    const int part = periodo.mid(6, 1).toInt();
    return periodo.size() == 7 && part <= 5 ? periodo.left(6) + QLatin1String(days[part]) : QString();
}

QString DescrevePeriodo(const QString &periodo)
{
    const int month = periodo.mid(4, 2).toInt(), part = periodo.mid(6, 1).toInt();
    const QString name = gMeses[std::clamp(month, 0, 13)] + u'/' + periodo.left(4);
    return part == 0 ? name : part <= 3 ? u"%1º Decêndio/%2"_s.arg(part).arg(name)
        : u"%1ª Quinzena/%2"_s.arg(part - 3).arg(name);
}

QString Calcula_Vencimento_Contribuicao(const QString &mes, const QString &ano)
{
    const int month = mes.toInt(), year = ano.toInt(), competence = year * 100 + month;
    const bool thirteenth = month == 13;
    const int day = thirteenth || competence >= 200810 ? 20 : competence <= 200612 ? 2 : 10;
    const QDate due = thirteenth ? QDate(year, 12, day) : QDate(year, month, day).addMonths(1);
    // From a weekend the 20th moves back to the Friday, the other days go on to the Monday.
    const int weekend = std::max(due.dayOfWeek() - 5, 0);
    return due.addDays(day == 20 ? -weekend : weekend ? 3 - weekend : 0).toString(u"ddMMyyyy"_s);
}

int RetornaPeriodicidadeIPI()
{
    const TipoCreditoIPI &ipi = gCredito.IPI;
    const int year = ipi.In_Ano_Apuracao.numero();
    if (year < 2004)
        return 0;
    if (year == 2004 && ipi.In_Trimestre_Apuracao.numero() < 4)
        return ipi.In_IPI_Dec_Quinz == "2" ? 2 : ipi.In_IPI_Dec_Quinz == "1" ? 1 : 0;
    return ipi.In_IPI_Dec_Mensal == "2" ? 3 : ipi.In_IPI_Dec_Mensal == "1" ? 1 : 0;
}

QString PeriodoLivroIPI(const QString &ano, const QString &mes, const QString &parte)
{
    const int part = parte.toInt();
    // The book after the quarter may have decêndios again.
    const bool quinzena = RetornaPeriodicidadeIPI() == 2 && (part == 1 || part == 2)
        && ano == gCredito.IPI.In_Ano_Apuracao && TrimestreDoMes(mes) == gCredito.IPI.In_Trimestre_Apuracao;
    return ano + mes + QString::number(quinzena ? part + 3 : part);
}

TermosIPI TermosRessarcimentoIPI(const QString &transmissao)
{
    const TipoCreditoIPI &ipi = gCredito.IPI;
    const bool decendial = RetornaPeriodicidadeIPI() == 1;
    const QDate from = gCredito.emOutroDocumento() ? diaDe(DataNumeroDocumento(gCredito.Nu_Ultima_KElta))
        : QDate(ipi.In_Ano_Apuracao.numero(), ipi.In_Trimestre_Apuracao.numero() * 3, 1).addMonths(1);
    const QDate sent = diaDe(transmissao);
    if (gDeclaracao.cancelamento() || !from.isValid() || !sent.isValid())
        return {};
    // In the first quarter of 2004 all begin with its first quinzena.
    const bool quinzenas = from.year() == 2004 && from.month() <= 3;
    const QDate current = QDate::fromString(InicioPeriodo(periodoIPI(sent, decendial)), u"yyyyMMdd"_s);
    return {quinzenas ? u"2004014"_s : periodoIPI(from, decendial), periodoIPI(current.addDays(-1), decendial)};
}

TermosIPI TermosRessarcimentoIPI()
{
    const bool rectified = gDeclaracao.retificadora() && !gDeclaracao.Nu_KELTA_Retificado.vazio();
    return TermosRessarcimentoIPI(rectified ? gDeclaracao.dataRetificado()
                                            : gDeclaracao.Da_Transmissao_Declaracao.texto());
}

QString MontaDataPeriodoApuracao(const QString &periodicidade, const QString &ano, const QString &mesOuTrimestre,
                                 const QString &diaOuSubperiodo)
{
    QString day = u"01"_s, month = mesOuTrimestre;
    if (periodicidade == u"A")
        month = u"01"_s;
    else if (periodicidade == u"T")
        month = PrimeiroMesTrimestre(mesOuTrimestre);
    else if (periodicidade == u"Q" || periodicidade == u"X")
        day = firstDay(periodicidade, diaOuSubperiodo.toInt());
    else if (periodicidade == u"D" || periodicidade == u"F")
        day = diaOuSubperiodo;
    else if (periodicidade == u"S") {
        // The first week begins on the Sunday on or before the first day of the month.
        const QDate first(ano.toInt(), mesOuTrimestre.toInt(), 1);
        return first.addDays(-(first.dayOfWeek() % 7) + (diaOuSubperiodo.toInt() - 1) * 7).toString(u"dd/MM/yyyy"_s);
    } else if (periodicidade != u"M")
        return {};
    return day.isEmpty() ? QString() : day + u'/' + month + u'/' + ano;
}

bool ValidaVencimentoPeriodicidade(const QString &data, const Row &debito)
{
    const int date = data.toInt();      // ddMMyyyy
    return date % 10000 * 10000 + date / 10000 % 100 * 100 + date / 1000000 >= debitPeriod(debito);
}
