/*
 * Keeps a list of rowids in memory and turns navigation, look-ups and edits into single SQL
 * statements on them. The constructor fills m_keys, and row() fetches contents by key into the
 * cache m_rows, which has to be dropped wherever stored rows change. addNew() or edit() fills
 * m_buffer, setValue() marks columns in m_changed, and update() writes just those. A new key goes
 * to the end of the list until arrange() sorts it in.
 */
#include "Recordset.h"

namespace {

QString selectKeys(const Recordset::Source &source, const QString &condition = {})
{
    // The parentheses keep an OR inside one condition from swallowing the other. The values of
    // source.where come first when binding.
    QStringList conditions;
    for (const QString &one : {source.where, condition})
        if (!one.isEmpty())
            conditions.append(u'(' + one + u')');
    // Rows that are equal in the order follow each other as they were added.
    return u"SELECT rowid FROM "_s + source.table
        + (conditions.isEmpty() ? QString() : u" WHERE "_s + conditions.join(u" AND "))
        + u" ORDER BY "_s + (source.order.isEmpty() ? u"rowid"_s : source.order + u", rowid"_s);
}

// "Nu_CPF_CNPJ" as "CPF CNPJ"
QString words(const QByteArray &column)
{
    return QString::fromLatin1(column.size() > 3 && column[2] == '_' ? column.sliced(3) : column).replace(u'_', u' ');
}

} // namespace

Recordset::Recordset(Source source, Database &database)
    : m_database(&database), m_source(std::move(source)), m_table(database.table(m_source.table))
{
    for (Query row(selectKeys(m_source), m_source.values, *m_database); row.next();)
        m_keys.push_back(row.value(0).toLongLong());
    m_position = m_keys.empty() ? -1 : 0;
}

void Recordset::arrange()
{
    // The key must be out of the list before the binary search, which needs the remaining keys in
    // order.
    std::erase(m_keys, m_lastModified);
    const QString itself = selectKeys(m_source, u"rowid = ?"_s);
    if (m_database->value(itself, m_source.values + QVariantList{m_lastModified}).isNull())
        return;
    // The database compares two rows at a time, as only it knows what the order means.
    const QString first = selectKeys({m_source.table, u"rowid IN (?, ?)"_s, {}, m_source.order}) + u" LIMIT 1"_s;
    // Asks for the first of the two rows in the source's order; rowid breaks ties, so the answer
    // is definite. A hundred thousand rows take about 17 such queries.
    const auto precedes = [&](qint64 one, qint64 other) {
        return m_database->value(first, {one, other}).toLongLong() == one;
    };
    m_keys.insert(std::ranges::lower_bound(m_keys, m_lastModified, precedes), m_lastModified);
}

void Recordset::renumber()
{
    // Rows before the first difference already bear their number. If the row at position 5 of ten
    // moves to 2, first is 2 and end becomes 6, so four rows get the numbers 3 to 6. After an
    // insertion or removal the whole tail has shifted.
    const size_t first = std::ranges::mismatch(m_keys, m_numbered).in1 - m_keys.begin();
    size_t end = m_keys.size();
    if (end == m_numbered.size())       // a row that has moved shifts only those between
        while (end > first && m_keys[end - 1] == m_numbered[end - 1])
            --end;
    m_database->number(m_source.table, std::span(m_keys).subspan(first, end - first), int(first) + 1);
    // Remembered only after number() has succeeded; the cached rows still hold the old N.
    m_numbered = m_keys;
    m_rows.clear();
}

bool Recordset::move(int position)
{
    cancelUpdate();
    // Both ends stay reachable, so that next() after the last row gives count() and false.
    m_position = std::clamp(position, -1, count());
    return atRow();
}

qint64 Recordset::key() const
{
    return atRow() ? m_keys[m_position] : 0;
}

int Recordset::positionOf(qint64 key) const
{
    const auto found = std::find(m_keys.begin(), m_keys.end(), key);
    return found == m_keys.end() ? -1 : int(found - m_keys.begin());
}

int Recordset::find(const QString &condition, const QVariantList &values) const
{
    // A row that the database finds but whose key is not in m_keys also gives -1.
    const QVariant key = m_database->value(selectKeys(m_source, condition) + u" LIMIT 1"_s, m_source.values + values);
    return key.isNull() ? -1 : positionOf(key.toLongLong());
}

int Recordset::place(QByteArrayView column) const
{
    const int at = m_table ? m_table->names.find(column) : -1;
    if (at < 0)
        throw DatabaseError(u"A tabela %1 não tem a coluna \"%2\"."_s.arg(m_source.table, QString::fromLatin1(column)));
    return at;
}

bool Recordset::has(QByteArrayView column) const
{
    return m_table && m_table->names.find(column) >= 0;
}

// The reference holds only until m_rows changes, which the next call may cause; callers copy from
// it at once.
const QVariantList &Recordset::row(qint64 key) const
{
    auto found = m_rows.constFind(key);
    if (found == m_rows.cend()) {
        if (m_rows.size() > 500)
            m_rows.clear();
        QVariantList values;
        Query row(u"SELECT * FROM "_s + m_source.table + u" WHERE rowid = ?"_s, {key}, *m_database);
        row.next();
        for (int i = 0; i < row.columnCount(); ++i)
            values.append(row.value(i));
        found = m_rows.insert(key, values);
    }
    return *found;
}

QVariant Recordset::value(QByteArrayView column) const
{
    // Looked up first, so an unknown column is an error even without a current row.
    const int at = place(column);
    return m_editing != NoEdit ? m_buffer[at] : atRow() ? row(m_keys[m_position])[at] : QVariant();
}

QVariant Recordset::valueAt(int position, QByteArrayView column) const
{
    // Reads the stored row even during an edit; position must lie between 0 and count() - 1.
    return row(m_keys[position])[place(column)];
}

void Recordset::addNew()
{
    m_buffer.clear();
    for (const Column &column : m_table->columns)
        m_buffer.append(column.initial);
    // Initial values show in the buffer but are not written unless set; columns left out of the
    // INSERT get the table's own defaults.
    m_changed.assign(m_buffer.size(), false);
    m_editing = Adding;
}

void Recordset::edit()
{
    if (!atRow())
        throw DatabaseError(u"Não há registro corrente."_s);
    m_buffer = row(m_keys[m_position]);
    m_changed.assign(m_buffer.size(), false);
    m_editing = Altering;
}

void Recordset::cancelUpdate()
{
    m_editing = NoEdit;
}

void Recordset::setValue(QByteArrayView column, const QVariant &value)
{
    if (m_editing == NoEdit)
        throw DatabaseError(u"O registro não está em edição."_s);
    const int at = place(column);
    // A bool is kept as 0 or 1.
    m_buffer[at] = value.typeId() == QMetaType::Bool ? QVariant(value.toInt()) : value;
    m_changed[at] = true;
}

void Recordset::update()
{
    if (m_editing == NoEdit)
        throw DatabaseError(u"O registro não está em edição."_s);
    QStringList names, marks;
    QVariantList values;
    // Lengths are checked for changed columns only, before any SQL runs.
    for (int i = 0; i < m_buffer.size(); ++i) {
        const Column &column = m_table->columns[i];
        if (!m_changed[i])
            continue;
        if (column.size > 0 && m_buffer[i].toString().size() > column.size)
            throw DatabaseError(u"O campo \"%1\" aceita no máximo %2 caracteres."_s
                                .arg(words(column.name)).arg(column.size));
        names.append(QString::fromLatin1(column.name));
        marks.append(u"?"_s);
        values.append(m_buffer[i]);
    }
    if (m_editing == Adding) {
        // SQL has no INSERT with an empty column list, hence DEFAULT VALUES.
        m_database->execute(names.isEmpty() ? u"INSERT INTO %1 DEFAULT VALUES"_s.arg(m_source.table)
            : u"INSERT INTO %1 (%2) VALUES (%3)"_s.arg(m_source.table, names.join(u", "), marks.join(u", ")), values);
        m_lastModified = m_database->lastInsertId();
        // m_position stays, so the new row is not current; lastModified() leads to it.
        m_keys.push_back(m_lastModified);
    } else {
        const qint64 key = m_keys[m_position];
        // Two columns A and B give "SET A = ?, B = ? WHERE rowid = ?", so the key is bound last.
        // Without changes nothing is executed.
        if (!names.isEmpty() && m_database->execute(u"UPDATE %1 SET %2 = ? WHERE rowid = ?"_s
                .arg(m_source.table, names.join(u" = ?, ")), values + QVariantList{key}) == 0)
            throw DatabaseError(u"O registro não existe mais."_s);
        m_lastModified = key;
        m_rows.remove(key);
    }
    m_editing = NoEdit;
}

void Recordset::remove()
{
    if (!atRow())
        throw DatabaseError(u"Não há registro corrente."_s);
    // Deleting comes first, so that an error leaves keys, cache and edit as they were.
    m_database->execute(u"DELETE FROM "_s + m_source.table + u" WHERE rowid = ?"_s, {m_keys[m_position]});
    cancelUpdate();
    m_rows.remove(m_keys[m_position]);
    m_keys.erase(m_keys.begin() + m_position);
    // Removing the last of three rows makes position 1 current; removing the only row gives -1.
    m_position = std::min(m_position, count() - 1);
}
