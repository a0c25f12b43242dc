/*
 * Checks Money, which counts in ten-thousandths in a qint64: reading and showing text, the way
 * through a double, rounding and percentages. The slots share no state and need no application
 * object. Expected values are given in units where the digits below a cent matter, and in cents
 * elsewhere.
 */
#include "platform/data/Money.h"

#include <QtTest>

class TestMoney : public QObject {
    Q_OBJECT
private slots:
    void texts()
    {
        // One is 10000 units, so "1.234,56" gives 12345600. "0,005" keeps its 50 units and is
        // rounded only when shown; -49 units show as zero without a sign. A second comma is passed
        // over.
        struct { const char *text; qint64 units; const char *shown; } cases[] = {
            {"1.234,56", 12345600, "1.234,56"}, {"1234,5", 12345000, "1.234,50"},
            {"-1.000.000", -10000000000, "-1.000.000,00"},
            {"0,005", 50, "0,01"}, {"-0,0049", -49, "0,00"}, {"-123,45", -1234500, "-123,45"}, {"", 0, "0,00"},
            {"x", 0, "0,00"}, {"1,5,6", 15600, "1,56"},
            {"999.999.999.999,99", 9999999999999900, "999.999.999.999,99"}};
        for (const auto &c : cases) {
            QCOMPARE(Money::fromText(QLatin1String(c.text)).units(), c.units);
            QCOMPARE(Money::fromText(QLatin1String(c.text)).toString(), QLatin1String(c.shown));
        }
        // Too long a number stays beyond what fields and files take.
        for (int digits = 13; digits < 30; ++digits)
            QVERIFY(Money::fromText(QString(digits, u'9')) > MaxMoney);
    }

    // The database keeps amounts as binary fractions.
    void everyCentSurvivesADouble()
    {
        for (qint64 cents : {1ll, 10ll, 115ll, 99'999'999'999'999ll, 99'999'999'999'998ll, 9'007'199'254'741ll, -435ll})
            for (qint64 next = cents; next < cents + 100 && next <= 99'999'999'999'999; ++next)
                QCOMPARE(Money::fromDouble(Money::fromCents(next).toDouble()), Money::fromCents(next));
        // As plain doubles 0.1 + 0.2 differs from 0.3; in whole units it is 1000 + 2000 = 3000.
        QCOMPARE(Money::fromDouble(0.1) + Money::fromDouble(0.2), Money::fromDouble(0.3));
    }

    void halvesGoAwayFromZero()
    {
        // A cent is 100 units, so 150 is one and a half and goes to 2, while 149 goes to 1.
        const std::pair<qint64, qint64> cases[] = {{149, 1}, {150, 2}, {-149, -1}, {-150, -2}, {99, 1}, {49, 0}};
        for (const auto &[units, cents] : cases)
            QCOMPARE(Money::fromUnits(units).rounded(), Money::fromCents(cents));
        const auto times = [](qint64 units, qint64 a, qint64 b) {
            return Money::fromUnits(units).timesRatio(a, b).units();
        };
        QCOMPARE(times(1, 1, 2), 1);
        QCOMPARE(times(-1, 1, 2), -1);
        QCOMPARE(times(1, 1, 3), 0);
        QCOMPARE(times(-2, 1, 3), -1);
        // The sign may come from the divisor: 5 / -2 = -2,5 goes to -3.
        QCOMPARE(times(5, 1, -2), -3);
    }

    void percentages()
    {
        const Money amount = Money::fromCents(100000), rate = Money::fromText(u"7,35"_s);
        QCOMPARE(amount.percent(rate), Money::fromCents(7350));
        QCOMPARE(amount.plusPercent(rate), Money::fromCents(107350));
        QCOMPARE(amount.plusPercent(rate).withoutPercent(rate), amount);
        QCOMPARE(MaxMoney.percent(Money::fromCents(10000)), MaxMoney);      // no overflow in between
        // Rounding must happen once: by way of four decimals this would be 4632,8250 and then
        // 4632,83.
        QCOMPARE(Money::fromCents(694889).percent(Money::fromCents(6667)), Money::fromCents(463282));   // 4632,824963
        // Taking off -100 percent would divide by 100 - 100 = 0.
        QVERIFY_THROWS_EXCEPTION(std::domain_error, amount.withoutPercent(Money::fromCents(-10000)));
    }
};

QTEST_APPLESS_MAIN(TestMoney)
#include "test_money.moc"
