/*
 * Converts amounts between doubles, text and whole ten-thousandths, and does the arithmetic that
 * needs rounding. Text output passes through rounded() and toEdit() before toString() adds the
 * dots. timesRatio() keeps four decimals.
 */
#include "Money.h"

#include <cmath>
#include <stdexcept>

Money Money::fromDouble(double value)
{
    // Beyond this a double no longer holds ten-thousandths; cents it still does. What is far beyond any amount leaves
    // room for sums.
    if (std::abs(value) >= 1e11)
        return fromCents(std::llround(std::clamp(value, -9e13, 9e13) * 100));
    return Money(std::llround(value * 10000));
}

Money Money::fromText(const QString &text)
{
    qint64 units = 0;
    int decimals = -1;
    bool negative = false;
    // Dots and other characters are skipped. At most 14 digits count before the comma and four
    // after it, so the result stays below 10^18 and fits.
    for (QChar c : text) {
        if (c == u'-')
            negative = true;
        else if (c == u',')
            decimals = std::max(decimals, 0);
        else if (c >= u'0' && c <= u'9' && decimals < 4 && (decimals >= 0 || units < 10'000'000'000'000)) {
            units = units * 10 + (c.unicode() - u'0');
            if (decimals >= 0)
                ++decimals;
        }
    }
    for (int i = std::max(decimals, 0); i < 4; ++i)
        units *= 10;
    return Money(negative ? -units : units);
}

QString Money::toEdit() const
{
    const qint64 cents = rounded().m_units / 100;
    return u"%1%2,%3"_s.arg(cents < 0 ? u"-"_s : QString()).arg(std::abs(cents) / 100)
        .arg(std::abs(cents) % 100, 2, 10, QLatin1Char('0'));
}

QString Money::toString() const
{
    QString text = toEdit();
    // Starts three digits before the comma and stops short of the sign: "-1234,56" gets its dot at
    // 2.
    for (qsizetype i = text.size() - 6; i > (m_units < 0 ? 1 : 0); i -= 3)
        text.insert(i, u'.');
    return text;
}

Money Money::rounded() const
{
    const qint64 rest = m_units % 100;
    return Money(m_units - rest + (rest >= 50 ? 100 : rest <= -50 ? -100 : 0));
}

Money Money::timesRatio(qint64 a, qint64 b) const
{
    if (b == 0)
        throw std::domain_error("Divisão por zero");
    const __int128 product = __int128(m_units) * a;
    // Division truncates, so half the divisor is added away from zero: -5 times 1/2 is (-5 - 1) /
    // 2 = -3.
    const __int128 half = (product < 0) == (b < 0) ? b / 2 : -(b / 2);
    return Money(qint64((product + half) / b));
}
