#pragma once
#include "ColumnNames.h"
#include "Row.h"

#include <QHash>
#include <QStringList>
#include <functional>
#include <memory>
#include <span>
#include <stdexcept>
#include <unordered_map>

struct sqlite3;

// A failed operation on the database, with the text that the user gets.
class DatabaseError : public std::runtime_error {
public:
    DatabaseError(const QString &text, int code = 0) : std::runtime_error(text.toStdString()), m_code(code) {}
    QString text() const { return QString::fromStdString(what()); }
    int code() const { return m_code; }     // SQLite's own number (its primary result code), 0 when there is none

private:
    int m_code;
};

struct Column {
    QByteArray name;
    enum Kind { Text, Integer, Double, Currency, Boolean } kind;
    int size;           // greatest number of characters of a text, 0 for any
    QVariant initial;   // what a new row holds
};

struct Table {
    QList<Column> columns;
    ColumnNames names;      // their places in "columns"
};

// The letters and digits that searches compare, without accents: "1150-03 - Câmbio" is "115003cambio". Also a function
// of SQL, for lists that are searched and sorted.
QString searchKey(const QString &text);

// One SQLite file. Errors are thrown as DatabaseError.
//
// Statements are prepared once and kept, so that a look-up in a loop costs a few microseconds: write the same text
// with "?" for each value. Only names and conditions written in the program may be joined into the text.
class Database {
public:
    Database();
    ~Database();
    Database(const Database &) = delete;

    enum Access { ReadWrite, ReadOnly };
    // The file is created when it does not exist, and nobody else can open it until it is closed. Opened ReadOnly it
    // must exist and stays as it is, for a look at a file that came from elsewhere.
    void open(const QString &path, Access access = ReadWrite);
    void close();
    bool isOpen() const { return m_handle != nullptr; }
    const QString &path() const { return m_path; }

    // Runs one statement; returns the number of rows that it changed.
    int execute(const QString &sql, const QVariantList &values = {});
    // First column of the first row; an invalid value when there is no row.
    QVariant value(const QString &sql, const QVariantList &values = {});
    qint64 lastInsertId();
    // Rows written so far, without those of transactions that were rolled back and those written as Notes.
    qint64 written() const;

    // Columns of a table in their order, read once. An unknown table gives an error.
    std::shared_ptr<const Table> table(const QString &name);
    const QList<Column> &columns(const QString &name) { return table(name)->columns; }
    bool hasTable(const QString &name);
    // Called all the time while databases work, so that a window can show that the program does. Inside a statement it
    // must not use a database itself; between two it may.
    inline static std::function<void(bool inStatement)> working;

    // After a table was created, changed or dropped.
    void forgetSchema();

    // Numbers the rows with these keys in their column N, from "first" on; rows that bear their number stay untouched.
    void number(const QString &table, std::span<const qint64> keys, int first = 1);

    // For rows that contradict one another
    [[noreturn]] void reportDamage();
    // Whether an error has told of damage since the file was opened; still known when it is closed.
    bool foundDamage() const { return m_damaged; }
    // What is wrong with the file, one fault a line; empty when it is sound.
    QString faults();
    // Writes a compact copy into a new file.
    void copyTo(const QString &path);

private:
    friend class Query;
    friend class Transaction;
    friend class Notes;
    struct Statement;
    // Idle statements by their text. A running one is taken out with its node, so that a look-up allocates nothing.
    using Statements = std::unordered_multimap<QString, std::unique_ptr<Statement>>;
    Statements::node_type start(const QString &sql, const QVariantList &values);
    void keep(Statements::node_type statement);
    [[noreturn]] void fail();               // with the last error of SQLite
    [[noreturn]] void fail(int code);

    sqlite3 *m_handle = nullptr;
    QString m_path;
    QHash<QString, std::shared_ptr<const Table>> m_tables;
    Statements m_idle;
    int m_depth = 0;                        // of transactions
    qint64 m_disregarded = 0;               // rows that written() leaves out
    bool m_damaged = false;
};

// The database of the program, open from start to end.
extern Database gBancoDados;

// The rows of a SELECT, read forward: for (Query row(sql, values); row.next();) ...
class Query : public Row {
public:
    explicit Query(const QString &sql, const QVariantList &values = {}, Database &database = gBancoDados);
    ~Query() override;
    Query(Query &&) noexcept;

    bool next();
    QVariant value(QByteArrayView column) const override;
    bool has(QByteArrayView column) const override;
    // By place, for layouts that count columns.
    QVariant value(int column) const;
    int columnCount() const;
    QByteArray columnName(int column) const;

private:
    int place(QByteArrayView column) const;
    Database *m_database;
    Database::Statements::node_type m_statement;
};

// Everything until commit() is stored together or not at all. Transactions nest: the outermost decides.
class Transaction {
public:
    explicit Transaction(Database &database = gBancoDados);
    ~Transaction();
    Transaction(const Transaction &) = delete;
    void commit();

private:
    Database &m_database;
    int m_depth;
    qint64 m_written;
    bool m_done = false;
};

// What is written while one lives are notes of the program, not changes by the user.
class Notes {
public:
    explicit Notes(Database &database = gBancoDados) : m_database(database), m_written(database.written()) {}
    ~Notes() { m_database.m_disregarded += m_database.written() - m_written; }
    Notes(const Notes &) = delete;

private:
    Database &m_database;
    qint64 m_written;
};
