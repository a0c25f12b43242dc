#include "framework/periodos.h"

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
};

QTEST_GUILESS_MAIN(TestPeriodos)
#include "test_periodos.moc"
