#pragma once
#include <QString>
#include <compare>

// An amount of money, kept as a whole number of ten-thousandths so that sums are exact.
class Money {
public:
    constexpr Money() = default;
    static constexpr Money fromUnits(qint64 tenThousandths) { return Money(tenThousandths); }
    static constexpr Money fromCents(qint64 cents) { return Money(cents * 100); }
    static Money fromDouble(double value);
    // Reads "1.234,56" and "1234,56"; a text that is no number gives 0.
    static Money fromText(const QString &text);

    constexpr qint64 units() const { return m_units; }
    double toDouble() const { return double(m_units) / 10000; }
    // "1.234,56", rounded to cents
    QString toString() const;
    // "1234,56", as it is typed
    QString toEdit() const;

    // Halves are rounded away from zero.
    Money rounded() const;
    // This amount times a / b, to the nearest ten-thousandth, without overflow in between.
    Money timesRatio(qint64 a, qint64 b) const;
    // this * (percent / 100 + 1) and its inverse; the percentage is itself a Money of up to four decimals
    Money plusPercent(Money percent) const { return timesRatio(1000000 + percent.m_units, 1000000); }
    Money withoutPercent(Money percent) const { return timesRatio(1000000, 1000000 + percent.m_units); }
    // A share of this amount, rounded to cents once: 0,004996 is nothing, not first 0,0050 and then a cent.
    Money percent(Money percent) const { return fromCents(timesRatio(percent.m_units, 100000000).m_units); }

    constexpr bool isZero() const { return m_units == 0; }
    constexpr auto operator<=>(const Money &) const = default;
    constexpr Money operator-() const { return Money(-m_units); }
    constexpr Money operator+(Money o) const { return Money(m_units + o.m_units); }
    constexpr Money operator-(Money o) const { return Money(m_units - o.m_units); }
    constexpr Money &operator+=(Money o) { m_units += o.m_units; return *this; }
    constexpr Money &operator-=(Money o) { m_units -= o.m_units; return *this; }

private:
    explicit constexpr Money(qint64 units) : m_units(units) {}
    qint64 m_units = 0;
};

// The largest amount that a field, a table and the delivery file take: 999.999.999.999,99.
inline constexpr Money MaxMoney = Money::fromCents(99'999'999'999'999);
// Below zero the delivery file has room for a digit less.
inline constexpr Money MinMoney = -Money::fromCents(9'999'999'999'999);
// A computed amount that has no room becomes 0.
constexpr Money ZeroOutOfRange(Money amount, Money least = {})
{
    return amount < least || amount > MaxMoney ? Money() : amount;
}
