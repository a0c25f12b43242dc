#pragma once
#include "Database.h"

// Some rows of one table in an order, with a current row that can be edited.
//
// It holds the key of each row and reads a row when it is asked for, so that a list of hundreds of thousands opens at
// once. Changes go to an edit buffer first; update() stores them. Positions count from 0; before the first row the
// position is -1, past the last it is count().
class Recordset : public Row {
public:
    struct Source {
        QString table;
        QString where;              // with "?" for each value; empty for all rows
        QVariantList values;
        QString order;              // columns, empty for the order of insertion
    };
    enum Editing { NoEdit, Adding, Altering };

    explicit Recordset(Database &database = gBancoDados) : m_database(&database) {}
    // Reads the keys; the first row becomes current.
    explicit Recordset(Source source, Database &database = gBancoDados);

    const Source &source() const { return m_source; }
    // Puts the row stored last where the order has it, or leaves it out when it is none of these any more.
    void arrange();
    // Reads the rows again as they are asked for, after they were changed beside this recordset.
    void reread() { m_rows.clear(); }

    // Writes 1, 2, 3 ... into the column N of the rows, in their order; after the first time only where
    // they have changed.
    void renumber();

    int count() const { return int(m_keys.size()); }
    bool isEmpty() const { return m_keys.empty(); }
    int position() const { return m_position; }
    bool atRow() const { return m_position >= 0 && m_position < count(); }
    bool move(int position);        // false when there is no row there
    bool first() { return move(0); }
    bool last() { return move(count() - 1); }
    bool next() { return move(m_position + 1); }
    qint64 key() const;             // of the current row, 0 when there is none
    qint64 keyAt(int position) const { return m_keys[position]; }
    int positionOf(qint64 key) const;       // -1 when no row has it
    // Position of the first row that meets a condition of its columns, found by the database; -1 when there is none.
    int find(const QString &condition, const QVariantList &values = {}) const;
    // Key of the row stored last by update().
    qint64 lastModified() const { return m_lastModified; }

    Editing editing() const { return m_editing; }
    void addNew();
    void edit();
    void cancelUpdate();
    // When it fails, the edit goes on with its values.
    void update();
    // Deletes the current row; the next one becomes current, or the last when there is no next.
    void remove();

    QVariant value(QByteArrayView column) const override;       // of the edit buffer while editing
    bool has(QByteArrayView column) const override;
    void setValue(QByteArrayView column, const QVariant &value);
    void setValue(QByteArrayView column, Money value) { setValue(column, QVariant(value.toDouble())); }
    // Of any row, without moving.
    QVariant valueAt(int position, QByteArrayView column) const;

private:
    int place(QByteArrayView column) const;
    const QVariantList &row(qint64 key) const;

    Database *m_database;
    Source m_source;
    std::shared_ptr<const Table> m_table;
    std::vector<qint64> m_keys;
    std::vector<qint64> m_numbered;     // as they were numbered last
    int m_position = -1;
    Editing m_editing = NoEdit;
    QVariantList m_buffer;
    std::vector<bool> m_changed;
    qint64 m_lastModified = 0;
    mutable QHash<qint64, QVariantList> m_rows;     // those read lately
};
