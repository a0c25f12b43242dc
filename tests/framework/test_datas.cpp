/*
 * Checks the calculations with dates and tax periods, which are passed around as text: day, month
 * and year in digits, or year, month and a final digit for the part of the month. No database is
 * opened and no application object is created. Most slots are plain tables of input and expected
 * text; only the IPI slot goes through a global record, gCredito, which it fills before each call.
 */
#include "framework/datas.h"
#include "framework/periodos.h"
#include "framework/registros.h"

#include <QtTest>

class TestDatas : public QObject {
    Q_OBJECT
private slots:
    void validDates()
    {
        // Years may have two or four digits, so 290220 is a leap day just as 29022020 is. 2000 is
        // a leap year because it divides by 400; 1900 in the next list is not.
        for (const char *date : {"29022020", "28022021", "31122030", "010199", "290220", "29022000"})
            QVERIFY2(ValidaData(QLatin1String(date)), date);
        // Blanks and slashes are refused even where the length fits: " 1012021" has eight
        // characters and "01/01/21" too.
        for (const char *date : {"", "29022021", "29021900", "290221", "31042021", "00012021", "01002021", "01132021",
            "01010000",
                                 "0101021", "01/01/21", " 1012021"})
            QVERIFY2(!ValidaData(QLatin1String(date)), date);
        QCOMPARE(DiasDoMes(u"2020"_s, u"02"_s), u"29"_s);
        QCOMPARE(DiasDoMes(u"2021"_s, u"11"_s), u"30"_s);
    }

    // Day 00 stands for a whole month and sorts before its first day. The answer SemOrdem is
    // separate from the other three, so a caller can tell that a date was missing or that the two
    // had different lengths.
    void order()
    {
        QCOMPARE(ComparaDatas(u"01022021"_s, u"31012021"_s), PrimeiraPosterior);
        QCOMPARE(ComparaDatas(u"31122020"_s, u"01012021"_s), PrimeiraAnterior);
        QCOMPARE(ComparaDatas(u"00022021"_s, u"01022021"_s), PrimeiraAnterior);      // a whole month
        QCOMPARE(ComparaDatas(u"150321"_s, u"150321"_s, 6), DatasIguais);
        // With these last two arguments dates with slashes can be compared: 2 January comes before
        // 1 February, although its text would sort after it.
        QCOMPARE(ComparaDatas(u"02/01/2021"_s, u"01/02/2021"_s, 8, 1), PrimeiraAnterior);
        for (const auto &[a, b] : {std::pair("", "01012021"), {"01012021", ""}, {"010121", "01012021"}})
            QCOMPARE(ComparaDatas(QLatin1String(a), QLatin1String(b)), SemOrdem);
    }

    // The later date comes first, and the term is counted by calendar and not in days. From
    // 16/03/2016 to 15/03/2021 one day is missing, from 15/03/2016 it is exact, and from
    // 14/03/2016 it is exceeded. The same date twice also gives ExatamenteOPrazo, and a missing
    // date gives SemPrazo.
    void years()
    {
        const auto term = [](const char *first, const char *second) {
            return ComparaPrazoAnos(QLatin1String(first), QLatin1String(second), 5);
        };
        QCOMPARE(term("15032021", "16032016"), MenosQueOPrazo);
        QCOMPARE(term("15032021", "15032016"), ExatamenteOPrazo);
        QCOMPARE(term("15032021", "14032016"), MaisQueOPrazo);
        QCOMPARE(term("01032021", "28022016"), MaisQueOPrazo);
        QCOMPARE(term("31012021", "01022016"), MenosQueOPrazo);
        QCOMPARE(term("15032021", "15032021"), ExatamenteOPrazo);
        QCOMPARE(term("15032021", ""), SemPrazo);
    }

    void conversions()
    {
        // InverteData turns the year to the front by default and to the back with 1 as second
        // argument. The quarter functions have to cross the turn of the year: the one before 20211
        // ends in 202012, the one after the fourth of 2020 starts in 202101.
        const std::pair<QString, const char *> cases[] = {
            {InverteData(u"31122020"_s), "20201231"}, {InverteData(u"20201231"_s, 1), "31122020"},
            {InverteData({}), ""},
            {SomaDiasData(u"28022020"_s, 1), "29022020"}, {SomaDiasData(u"01012021"_s, -1), "31122020"},
            {TrimestreDoMes(u"03"_s), "1"}, {TrimestreDoMes(u"10"_s), "4"}, {TrimestreDoPeriodo(u"01062021"_s), "2"},
            {PrimeiroMesTrimestre(u"4"_s), "10"}, {UltimoMesTrimestre(u"1"_s), "03"},
            {UltimoDiaTrimestre(u"2"_s), "30"},
            {UltimoMesTrimestreAnterior(u"20211"_s), "202012"}, {UltimoMesTrimestreAnterior(u"20213"_s), "202106"},
            {PrimeiroMesTrimestreSeguinte(u"4"_s, u"2020"_s), "202101"},
            {SegundoMesTrimestreSeguinte(u"1"_s, u"2020"_s), "202005"}};
        for (const auto &[text, expected] : cases)
            QCOMPARE(text, QLatin1String(expected));
        QCOMPARE(SomaMesesAnoMes(200911, 3), 201002);
        // Year and month are packed in one number, so plain subtraction would not do: twelve
        // months back from 201001 is 200901, and one more is 200812.
        QCOMPARE(SomaMesesAnoMes(201001, -13), 200812);
    }

    void periods()
    {
        // The last digit of a period means the whole month for 0, a third of it for 1 to 3 and a
        // half for 4 or 5; 2004026 is therefore refused with an empty text. In
        // MontaDataPeriodoApuracao the month argument holds the quarter for kind T, so 3 gives
        // July. Weeks start on Sunday and the first may begin in the month before: 01/03/2021 is a
        // Monday, so its week starts on 28/02.
        const std::pair<QString, const char *> cases[] = {
            {PeriodoDecendioDaData(u"10032004"_s), "2004031"}, {PeriodoDecendioDaData(u"31032004"_s), "2004033"},
            {PeriodoQuinzenaDaData(u"15032004"_s), "2004034"}, {PeriodoQuinzenaDaData(u"16032004"_s), "2004035"},
            {UltimoDiaDecendio(u"2004"_s, u"02"_s, u"3"_s), "29"},
            {UltimoDiaQuinzena(u"2004"_s, u"02"_s, u"5"_s), "29"},
            {UltimoDiaQuinzena(u"2004"_s, u"02"_s, u"1"_s), "15"},
            {ClassificaPeriodo(u"2004020"_s), "20040229"}, {ClassificaPeriodo(u"2004022"_s, 1), "20022004"},
            {ClassificaPeriodo(u"2004024"_s), "20040215"}, {ClassificaPeriodo(u"2004026"_s), ""},
            {ClassificaPeriodo({}), ""},
            {MontaDataPeriodoApuracao(u"M"_s, u"2021"_s, u"05"_s, {}), "01/05/2021"},
            {MontaDataPeriodoApuracao(u"Q"_s, u"2021"_s, u"05"_s, u"02"_s), "16/05/2021"},
            {MontaDataPeriodoApuracao(u"X"_s, u"2021"_s, u"05"_s, u"03"_s), "21/05/2021"},
            {MontaDataPeriodoApuracao(u"X"_s, u"2021"_s, u"05"_s, u"04"_s), ""},
            {MontaDataPeriodoApuracao(u"D"_s, u"2021"_s, u"05"_s, u"09"_s), "09/05/2021"},
            {MontaDataPeriodoApuracao(u"A"_s, u"2021"_s, {}, {}), "01/01/2021"},
            {MontaDataPeriodoApuracao(u"T"_s, u"2021"_s, u"3"_s, {}), "01/07/2021"},
            {MontaDataPeriodoApuracao(u"S"_s, u"2021"_s, u"03"_s, u"01"_s), "28/02/2021"},      // a Sunday
            {MontaDataPeriodoApuracao(u"S"_s, u"2021"_s, u"08"_s, u"02"_s), "08/08/2021"},      // after one on the 1st
            {MontaDataPeriodoApuracao(u"Z"_s, u"2021"_s, u"05"_s, {}), ""}};
        for (const auto &[text, expected] : cases)
            QCOMPARE(text, QLatin1String(expected));
        QCOMPARE(DescrevePeriodo(u"2004031"_s), u"1º Decêndio/Março/2004"_s);
        QCOMPARE(DescrevePeriodo(u"2004125"_s), u"2ª Quinzena/Dezembro/2004"_s);
        QCOMPARE(DescrevePeriodo(u"2004010"_s), u"Janeiro/2004"_s);
    }

    // The law changed the periods of the IPI twice, and with them the column that tells the kind.
    void periodsOfTheIPI()
    {
        // Sets all four fields on each call, so no row depends on the one before.
        const auto kind = [](const char *year, const char *quarter, const char *half, const char *monthly) {
            gCredito.IPI.In_Ano_Apuracao = year;
            gCredito.IPI.In_Trimestre_Apuracao = quarter;
            gCredito.IPI.In_IPI_Dec_Quinz = half;
            gCredito.IPI.In_IPI_Dec_Mensal = monthly;
            return RetornaPeriodicidadeIPI();
        };
        QCOMPARE(kind("2003", "4", "2", "2"), 0);
        // Columns 2 and 1 give 2 in the third quarter of 2004 and 1 in the fourth, which shows the
        // answer moving from In_IPI_Dec_Quinz to In_IPI_Dec_Mensal. The rows for 2003 and 2008
        // expect a value found in neither column, since there the date alone decides.
        QCOMPARE(kind("2004", "3", "2", "1"), 2);
        QCOMPARE(kind("2004", "3", "0", "1"), 0);
        QCOMPARE(kind("2004", "4", "2", "1"), 1);
        QCOMPARE(kind("2008", "1", "1", "2"), 3);
    }
};

QTEST_APPLESS_MAIN(TestDatas)
#include "test_datas.moc"
