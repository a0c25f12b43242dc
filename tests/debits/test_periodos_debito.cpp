#include "debits/campos_debito.h"
#include "debits/periodos_debito.h"
#include "platform/data/Recordset.h"
#include "support/Banco.h"

// Which periods a debit may have and how they read.
class TestPeriodosDebito : public QObject {
    Q_OBJECT
    Banco m_banco;

    static Recordset debito(const QVariantMap &columns)
    {
        Recordset row({u"DEBITO"_s, u"0"_s, {}, {}});
        row.addNew();
        for (auto it = columns.cbegin(); it != columns.cend(); ++it)
            row.setValue(it.key().toLatin1(), *it);
        return row;
    }

private slots:
    void initTestCase() { NovoDocumento(); }        // sent in 2021

    void years_data()
    {
        QTest::addColumn<QString>("group");
        QTest::addColumn<QString>("code");
        QTest::addColumn<int>("first");
        QTest::addColumn<int>("last");
        QTest::newRow("IRPJ") << u"02"_s << u"208901"_s << 1990 << 2021;
        QTest::newRow("IRRF, closed code") << u"03"_s << u"442400"_s << 1990 << 1998;
        QTest::newRow("IRRF, recent code") << u"03"_s << u"384200"_s << 2005 << 2021;
        QTest::newRow("ITR, code of the group") << u"06"_s << u"107001"_s << 1997 << 2021;
        QTest::newRow("contribution on gross revenue, until 2015") << u"22"_s << u"298504"_s << 2011 << 2015;
        QTest::newRow("withheld from 2011 on") << u"03"_s << u"369901"_s << 2011 << 2021;
        QTest::newRow("ITR, no code yet") << u"06"_s << QString() << 1991 << 2021;
        QTest::newRow("Simples") << u"07"_s << u"610601"_s << 1997 << 2007;
        QTest::newRow("begins before its group") << u"09"_s << u"388500"_s << 1990 << 1995;
        QTest::newRow("any other group") << u"20"_s << u"110001"_s << 1960 << 2030;
    }
    void years()
    {
        QFETCH(QString, group);
        QFETCH(QString, code);
        QFETCH(int, first);
        QFETCH(int, last);
        const QList<Opcao> years = OpcoesAno(group, code);
        QCOMPARE(years.first().codigo.toInt(), last);
        QCOMPARE(years.last().codigo.toInt(), first);
    }

    void choices()
    {
        QCOMPARE(OpcoesMes(u"07"_s, u"M"_s, u"2007"_s).last().texto, u"Junho"_s);
        QCOMPARE(OpcoesMes(u"07"_s, u"M"_s, u"2006"_s).last().texto, u"Dezembro"_s);
        QCOMPARE(OpcoesDia(u"D"_s, u"2008"_s, u"02"_s).size(), 29);
        QCOMPARE(OpcoesDia(u"F"_s, u"2009"_s, u"02"_s).size(), 28);
        QCOMPARE(OpcoesDia(u"X"_s, u"2009"_s, u"02"_s).size(), 3);
        QCOMPARE(OpcoesTrimestre(u"E"_s).size(), 2);
    }

    void labels_data()
    {
        QTest::addColumn<QString>("label");
        QTest::newRow("A") << u"2004"_s;
        QTest::newRow("T") << u"1º Trim. / 2004"_s;
        QTest::newRow("B") << u"1º Bim. / 2004"_s;
        QTest::newRow("U") << u"1º Quad. / 2004"_s;
        QTest::newRow("E") << u"1º Sem. / 2004"_s;
        QTest::newRow("M") << u"Jan. / 2004"_s;
        QTest::newRow("D") << u"5º Dia / Janeiro / 2004"_s;
        QTest::newRow("F") << u"5º Dia / Janeiro / 2004"_s;
        QTest::newRow("S") << u"5ª Sem. / Janeiro / 2004"_s;
        QTest::newRow("X") << u"5º Dec. / Janeiro / 2004"_s;
        QTest::newRow("Q") << u"5ª Quin. / Janeiro / 2004"_s;
    }
    void labels()
    {
        QFETCH(QString, label);
        const QString periodicity = QString::fromLatin1(QTest::currentDataTag());
        const Recordset row = debito({{u"In_Periodicidade"_s, periodicity}, {u"In_Ano_Apuracao"_s, u"2004"_s},
                                      {u"In_Trimestre_Apuracao"_s, u"1"_s}, {u"In_Mes_Apuracao"_s, u"01"_s},
                                      {u"In_Dia_Apuracao"_s, u"05"_s}});
        QCOMPARE(MontaDescricaoPeriodo(row), label);
    }

    void cei_data()
    {
        QTest::addColumn<QString>("period");        // year, quarter and month
        QTest::addColumn<int>("expected");
        QTest::newRow("298506") << u"2015 0 12"_s << int(Obrigatorio);
        QTest::newRow("298506 a month before") << u"2015 0 11"_s << int(Ausente);
        QTest::newRow("298507 in the quarter of the first month") << u"2015 4 00"_s << int(Obrigatorio);
        QTest::newRow("298507 a quarter before") << u"2015 3 00"_s << int(Ausente);
        QTest::newRow("298501") << u"2016 0 01"_s << int(Ausente);
    }
    void cei()
    {
        QFETCH(QString, period);
        const QStringList parts = period.split(u' ');
        const QString code = QString::fromLatin1(QTest::currentDataTag()).left(6);
        const Recordset row = debito({{u"In_Grupo_Tributo"_s, u"22"_s}, {u"Co_Receita"_s, code},
                                      {u"In_Ano_Apuracao"_s, parts[0]}, {u"In_Trimestre_Apuracao"_s, parts[1]},
                                      {u"In_Mes_Apuracao"_s, parts[2]}});
        QTEST(int(ExigeMatriculaCEI(row)), "expected");
    }
};

QTEST_MAIN(TestPeriodosDebito)
#include "test_periodos_debito.moc"
