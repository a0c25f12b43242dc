#include "framework/periodos.h"
#include "framework/registros.h"

#include <QtTest>

class TestPeriodos : public QObject {
    Q_OBJECT
private slots:
    void contributionDueDate_data()
    {
        QTest::addColumn<QString>("month");
        QTest::addColumn<QString>("year");
        QTest::addColumn<QString>("due");
        QTest::newRow("2nd") << "12" << "2006" << "02012007";
        QTest::newRow("2nd, Saturday") << "08" << "2006" << "04092006";
        QTest::newRow("2nd, Sunday") << "06" << "2006" << "03072006";
        QTest::newRow("10th") << "01" << "2007" << "12022007";
        QTest::newRow("10th, Sunday") << "05" << "2007" << "11062007";
        QTest::newRow("20th") << "10" << "2008" << "20112008";
        QTest::newRow("20th, Saturday") << "05" << "2009" << "19062009";
        QTest::newRow("20th, Sunday") << "08" << "2009" << "18092009";
        QTest::newRow("thirteenth salary, Sunday") << "13" << "2009" << "18122009";
        QTest::newRow("no month") << "" << "2009" << "";
        QTest::newRow("no competence") << "00" << "0000" << "";
    }
    void contributionDueDate()
    {
        QFETCH(QString, month);
        QFETCH(QString, year);
        QTEST(Calcula_Vencimento_Contribuicao(month, year), "due");
    }

    // Quarter of the credit, its assessment ("q1": In_IPI_Dec_Quinz, "m2": In_IPI_Dec_Mensal), last use, transmission
    void termsOfRessarcimento_data()
    {
        QTest::addColumn<QString>("credit");
        QTest::addColumn<QString>("lastUse");
        QTest::addColumn<QString>("sent");
        QTest::addColumn<QString>("terms");
        const auto row = [](const char *name, const char *credit, const char *lastUse, const char *sent,
                            const char *terms) {
            QTest::newRow(name) << QString::fromLatin1(credit) << QString::fromLatin1(lastUse)
                                << QString::fromLatin1(sent) << QString::fromLatin1(terms);
        };
        row("months", "20052m2", "", "15102006", "2005070 2006090");
        row("decêndios", "20052m1", "", "15102006", "2005071 2006101");
        row("before 2004", "20033", "", "10012004", "2003101 2003123");
        row("last quarter of 2003", "20034", "", "20102004", "2004014 2004095");
        row("quinzenas", "20041q2", "", "16072004", "2004044 2004074");
        row("decêndios of 2004", "20041q1", "", "10102004", "2004041 2004093");
        row("no period between", "20101m2", "", "30042010", "2010040 2010030");
        row("decêndios ended in April 2009", "20084m1", "", "15052009", "2009011 2009043");
        row("months since May 2009", "20084m1", "", "05072009", "2009011 2009060");
        row("used before 2004", "20032", "201203", "31102004", "2003122 2004095");
        row("used since", "20054m2", "150321", "10062021", "2021030 2021050");
        row("first quarter of 2004", "20041q1", "150304", "10062004", "2004014 2004053");
    }
    void termsOfRessarcimento()
    {
        QFETCH(QString, credit);
        QFETCH(QString, lastUse);
        QFETCH(QString, sent);
        gCredito = {};
        gCredito.IPI.In_Ano_Apuracao = credit.left(4);
        gCredito.IPI.In_Trimestre_Apuracao = credit.mid(4, 1);
        (credit.mid(5, 1) == u"q" ? gCredito.IPI.In_IPI_Dec_Quinz : gCredito.IPI.In_IPI_Dec_Mensal) = credit.mid(6);
        gCredito.In_Outra_KElta = lastUse.isEmpty() ? "0" : "1";
        gCredito.Nu_Ultima_KElta = QString(10, u'0') + lastUse;
        const TermosIPI terms = TermosRessarcimentoIPI(sent);
        QTEST(terms.primeiro + u' ' + terms.ultimo, "terms");
        QCOMPARE(terms.abertos(), terms.primeiro <= terms.ultimo);
    }
};

QTEST_GUILESS_MAIN(TestPeriodos)
#include "test_periodos.moc"
