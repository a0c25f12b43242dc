/*
 * Hashes the names once into a table of places; building and searching both begin at the slot of
 * the hash and go on to the next until the name or a free slot ends the walk.
 */
#include "ColumnNames.h"

ColumnNames::ColumnNames(const QByteArrayList &names) : m_names(names)
{
    // At least half the slots stay free, so every search ends: 5 names get 16.
    size_t size = 4;
    while (size < size_t(names.size()) * 2)
        size *= 2;
    m_slots.assign(size, -1);
    for (int i = 0; i < names.size(); ++i) {
        size_t slot = hash(names[i]) & (size - 1);
        while (m_slots[slot] >= 0)
            slot = (slot + 1) & (size - 1);
        m_slots[slot] = i;
    }
}

size_t ColumnNames::hash(QByteArrayView name)
{
    size_t value = 14695981039346656037u;
    for (char c : name)
        value = (value ^ size_t(c | 0x20)) * 1099511628211u;     // "|" folds the case of ASCII letters
    return value ^ (value >> 32);
}

int ColumnNames::find(QByteArrayView name) const
{
    if (m_slots.empty())
        return -1;
    for (size_t slot = hash(name);; ++slot) {
        const int place = m_slots[slot & (m_slots.size() - 1)];
        if (place < 0 || m_names[place].compare(name, Qt::CaseInsensitive) == 0)
            return place;
    }
}
