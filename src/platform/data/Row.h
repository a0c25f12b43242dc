#pragma once
#include "Money.h"

#include <QByteArrayView>
#include <QVariant>

// A record read by column name, wherever it comes from: a query, the edit buffer of a form, a line of an import file.
// Rules and prints see rows only through this. Names are ASCII and compared without case; asking for a column that
// the row does not have is a fault of the program and ends the operation with an error.
class Row {
public:
    virtual ~Row() = default;
    virtual QVariant value(QByteArrayView column) const = 0;
    virtual bool has(QByteArrayView column) const = 0;

    // Trimmed on both sides; an empty text for Null.
    QString text(QByteArrayView column) const { return value(column).toString().trimmed(); }
    Money money(QByteArrayView column) const { return Money::fromDouble(value(column).toDouble()); }
    double number(QByteArrayView column) const { return value(column).toDouble(); }
    qint64 integer(QByteArrayView column) const { return value(column).toLongLong(); }
    // Yes/no columns hold 0 or 1; what older files or text fields hold ("1", -1) counts as well.
    bool flag(QByteArrayView column) const { return value(column).toInt() != 0; }
};
