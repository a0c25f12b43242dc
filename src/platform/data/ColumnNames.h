#pragma once
#include <QByteArray>
#include <QByteArrayView>
#include <vector>

// Finds the place of a column by its name without case, in a few nanoseconds.
class ColumnNames {
public:
    ColumnNames() = default;
    explicit ColumnNames(const QByteArrayList &names);
    int find(QByteArrayView name) const;        // -1 when there is none
    int count() const { return int(m_names.size()); }
    const QByteArray &name(int place) const { return m_names[place]; }

private:
    static size_t hash(QByteArrayView name);
    QByteArrayList m_names;
    std::vector<int> m_slots;       // open addressing, a power of two
};
