#include "Database.h"

#include "ColumnNames.h"

#include <QSqlError>
#include <QSqlQuery>
#include <QSqlRecord>

Database gBancoDados;

struct Database::Statement {
    QString sql;
    QSqlQuery query;
    ColumnNames names;
};

namespace {

[[noreturn]] void fail(const QSqlError &error)
{
    throw DatabaseError(error.databaseText().isEmpty() ? error.text() : error.databaseText(),
                        error.nativeErrorCode().toInt());
}

Column::Kind kind(const QString &type)
{
    return type.startsWith(u"TEXT") ? Column::Text : type == u"MOEDA" ? Column::Currency
        : type == u"BOOLEAN" ? Column::Boolean : type == u"DOUBLE" ? Column::Double : Column::Integer;
}

// Columns of text hold no Null: a text that was never set is an empty one.
void bind(QSqlQuery &query, const QVariantList &values)
{
    for (int i = 0; i < values.size(); ++i) {
        const bool unset = values[i].typeId() == QMetaType::QString && values[i].toString().isNull();
        query.bindValue(i, unset ? QVariant(u""_s) : values[i]);
    }
}

} // namespace

Database::Database()
{
    static int count = 0;
    m_name = u"database%1"_s.arg(++count);
}

Database::~Database() = default;

void Database::open(const QString &path)
{
    close();
    QSqlDatabase connection = QSqlDatabase::addDatabase(u"QSQLITE"_s, m_name);
    connection.setDatabaseName(path);
    connection.setConnectOptions(u"QSQLITE_BUSY_TIMEOUT=1000"_s);
    if (!connection.open()) {
        const QSqlError error = connection.lastError();
        connection = {};
        QSqlDatabase::removeDatabase(m_name);
        fail(error);
    }
    m_path = path;
    try {
        // One process uses the file: holding its lock spares a file access for each look-up.
        execute(u"PRAGMA locking_mode = EXCLUSIVE"_s);
        execute(u"PRAGMA journal_mode = WAL"_s);
        execute(u"PRAGMA foreign_keys = ON"_s);
        execute(u"PRAGMA cache_size = -16000"_s);
    } catch (...) {
        close();
        throw;
    }
}

void Database::close()
{
    m_idle.clear();
    m_columns.clear();
    m_depth = 0;
    m_path.clear();
    if (QSqlDatabase::contains(m_name)) {
        connection().close();
        QSqlDatabase::removeDatabase(m_name);
    }
}

bool Database::isOpen() const
{
    return QSqlDatabase::contains(m_name) && connection().isOpen();
}

std::unique_ptr<Database::Statement> Database::take(const QString &sql)
{
    if (auto idle = m_idle.extract(sql))
        return std::move(idle.mapped());
    if (!isOpen())
        throw DatabaseError(u"O banco de dados está fechado."_s);
    auto statement = std::make_unique<Statement>(Statement{sql, QSqlQuery(connection()), {}});
    statement->query.setForwardOnly(true);
    if (!statement->query.prepare(sql))
        fail(statement->query.lastError());
    return statement;
}

void Database::keep(std::unique_ptr<Statement> statement)
{
    if (!isOpen() || m_idle.size() > 500)
        return;
    statement->query.finish();
    const QString sql = statement->sql;
    m_idle.emplace(sql, std::move(statement));
}

int Database::execute(const QString &sql, const QVariantList &values)
{
    auto statement = take(sql);
    bind(statement->query, values);
    if (!statement->query.exec())
        fail(statement->query.lastError());
    const int changed = statement->query.numRowsAffected();
    keep(std::move(statement));
    return changed;
}

QVariant Database::value(const QString &sql, const QVariantList &values)
{
    Query query(sql, values, *this);
    return query.next() ? query.value(0) : QVariant();
}

qint64 Database::lastInsertId()
{
    return value(u"SELECT last_insert_rowid()"_s).toLongLong();
}

const QList<Column> &Database::columns(const QString &table)
{
    const QString key = table.toUpper();
    auto found = m_columns.find(key);
    if (found == m_columns.end()) {
        QList<Column> columns;
        for (Query row(u"SELECT name, type, dflt_value FROM pragma_table_info(?)"_s, {table}, *this); row.next();) {
            const QString type = row.text("type"), initial = row.text("dflt_value");
            const bool quoted = initial.startsWith(u'\'');
            columns.append({row.text("name").toLatin1(), kind(type), type.section(u'(', 1).chopped(type.contains(u'(')).toInt(),
                            initial.isEmpty() ? QVariant() : quoted ? QVariant(initial.sliced(1).chopped(1)) : QVariant(initial.toDouble())});
        }
        if (columns.isEmpty())
            throw DatabaseError(u"A tabela \"%1\" não existe."_s.arg(table));
        found = m_columns.insert(key, columns);
    }
    return *found;
}

bool Database::hasTable(const QString &table)
{
    return value(u"SELECT 1 FROM sqlite_master WHERE name = ? COLLATE NOCASE"_s, {table}).isValid();
}

void Database::forgetSchema()
{
    m_columns.clear();
    m_idle.clear();
}

Query::Query(const QString &sql, const QVariantList &values, Database &database)
    : m_database(&database), m_statement(database.take(sql))
{
    QSqlQuery &query = m_statement->query;
    bind(query, values);
    if (!query.exec())
        fail(query.lastError());
    if (m_statement->names.count() == 0) {
        const QSqlRecord record = query.record();
        QByteArrayList names;
        for (int i = 0; i < record.count(); ++i)
            names.append(record.fieldName(i).toLatin1());
        m_statement->names = ColumnNames(names);
    }
}

Query::Query(Query &&) noexcept = default;

Query::~Query()
{
    if (m_statement)
        m_database->keep(std::move(m_statement));
}

bool Query::next()
{
    if (m_statement->query.next())
        return true;
    if (m_statement->query.lastError().isValid())
        fail(m_statement->query.lastError());
    return false;
}

QVariant Query::value(QByteArrayView column) const
{
    const int place = m_statement->names.find(column);
    if (place < 0)
        throw DatabaseError(u"A consulta não tem a coluna \"%1\"."_s.arg(QString::fromLatin1(column)));
    return m_statement->query.value(place);
}

bool Query::has(QByteArrayView column) const { return m_statement->names.find(column) >= 0; }
QVariant Query::value(int column) const { return m_statement->query.value(column); }
int Query::columnCount() const { return m_statement->names.count(); }
QByteArray Query::columnName(int column) const { return m_statement->names.name(column); }

Transaction::Transaction(Database &database) : m_database(database), m_depth(database.m_depth)
{
    database.execute(m_depth == 0 ? u"BEGIN IMMEDIATE"_s : u"SAVEPOINT level%1"_s.arg(m_depth));
    ++database.m_depth;
}

void Transaction::commit()
{
    m_database.execute(m_depth == 0 ? u"COMMIT"_s : u"RELEASE level%1"_s.arg(m_depth));
    --m_database.m_depth;
    m_done = true;
}

Transaction::~Transaction()
{
    if (m_done || !m_database.isOpen())
        return;
    try {
        m_database.execute(m_depth == 0 ? u"ROLLBACK"_s : u"ROLLBACK TO level%1"_s.arg(m_depth));
        if (m_depth > 0)
            m_database.execute(u"RELEASE level%1"_s.arg(m_depth));
    } catch (const DatabaseError &) {
        // SQLite has already rolled back, as it does after a full disk.
    }
    --m_database.m_depth;
}
