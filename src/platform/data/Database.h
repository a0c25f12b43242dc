#pragma once
#include "Row.h"

#include <QSqlDatabase>
#include <QStringList>
#include <memory>
#include <stdexcept>
#include <unordered_map>

class QSqlQuery;

// A failed operation on the database, with the text that the user gets.
class DatabaseError : public std::runtime_error {
public:
    DatabaseError(const QString &text, int code = 0) : std::runtime_error(text.toStdString()), m_code(code) {}
    QString text() const { return QString::fromStdString(what()); }
    int code() const { return m_code; }     // SQLite's own number, 0 when there is none

private:
    int m_code;
};

struct Column {
    QByteArray name;
    enum Kind { Text, Integer, Double, Currency, Boolean } kind;
    int size;           // greatest number of characters of a text, 0 for any
    QVariant initial;   // what a new row holds
};

// One SQLite file. Errors are thrown as DatabaseError.
//
// Statements are prepared once and kept, so that a look-up in a loop costs a few microseconds: write the same text
// with "?" for each value. Only names and conditions written in the program may be joined into the text.
class Database {
public:
    Database();
    ~Database();
    Database(const Database &) = delete;

    void open(const QString &path);
    void close();
    bool isOpen() const;
    QString path() const { return m_path; }

    // Runs one statement; returns the number of rows that it changed.
    int execute(const QString &sql, const QVariantList &values = {});
    // First column of the first row; an invalid value when there is no row.
    QVariant value(const QString &sql, const QVariantList &values = {});
    qint64 lastInsertId();

    // Columns of a table in their order, read once. An unknown table gives an error.
    const QList<Column> &columns(const QString &table);
    bool hasTable(const QString &table);
    // After a table was created, changed or dropped.
    void forgetSchema();

    QSqlDatabase connection() const { return QSqlDatabase::database(m_name, false); }

private:
    friend class Query;
    friend class Transaction;
    struct Statement;
    std::unique_ptr<Statement> take(const QString &sql);
    void keep(std::unique_ptr<Statement> statement);

    QString m_name, m_path;
    QHash<QString, QList<Column>> m_columns;
    std::unordered_multimap<QString, std::unique_ptr<Statement>> m_idle;
    int m_depth = 0;                        // of transactions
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
    Database *m_database;
    std::unique_ptr<Database::Statement> m_statement;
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
    bool m_done = false;
};
