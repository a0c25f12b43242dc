/*
 * Wraps one SQLite connection, its prepared statements and its transactions. start() takes a
 * statement from the idle ones or prepares it, and binds the values; execute() or a Query steps
 * it, and keep() puts it back for the next use of the same SQL. Errors of SQLite become a
 * DatabaseError with a text for the user. Transactions nest by the shared m_depth, which start()
 * also uses to notice that SQLite has rolled back by itself. Queries must therefore end, and
 * transactions close, in the reverse order of their beginning.
 */
#include "Database.h"

#include <sqlite3.h>

Database gBancoDados;

struct Database::Statement {
    sqlite3_stmt *handle = nullptr;
    ColumnNames names;
    // Rules ask each row for the same columns many times, mostly by literals, which stand at one place in memory.
    std::array<short, 256> places = {};
    struct Value {
        // The step at which the value was read; it holds only while this equals the row of the
        // statement.
        qint64 row = 0;
        QVariant value;
    };
    std::vector<Value> values;      // those of the current row that were asked for by name
    // Counts the steps and is not set back when the statement is used again, so values of an
    // earlier run cannot pass for current ones.
    qint64 row = 0;
    ~Statement() { sqlite3_finalize(handle); }
};

namespace {

void bind(sqlite3_stmt *statement, int place, const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
    case QMetaType::Nullptr:
        sqlite3_bind_null(statement, place);
        break;
    case QMetaType::Bool:
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::LongLong:
    case QMetaType::ULongLong:
        sqlite3_bind_int64(statement, place, value.toLongLong());
        break;
    case QMetaType::Double:
    case QMetaType::Float:
        sqlite3_bind_double(statement, place, value.toDouble());
        break;
    default:
        const QByteArray text = value.toString().toUtf8();
        // SQLITE_TRANSIENT makes SQLite copy the text, which is gone at the end of this block,
        // before the statement runs.
        sqlite3_bind_text(statement, place, text.constData(), int(text.size()), SQLITE_TRANSIENT);
    }
}

QVariant columnValue(sqlite3_stmt *statement, int place)
{
    switch (sqlite3_column_type(statement, place)) {
    case SQLITE_NULL:
        return {};
    case SQLITE_INTEGER:
        return qlonglong(sqlite3_column_int64(statement, place));
    case SQLITE_FLOAT:
        return sqlite3_column_double(statement, place);
    default:
        // The text is fetched before its length, so that the length is that of the UTF-8 form.
        const auto *text = reinterpret_cast<const char *>(sqlite3_column_text(statement, place));
        return QString::fromUtf8(text, sqlite3_column_bytes(statement, place));
    }
}

// The numbers of rows, in the order of their keys
using Numbers = std::vector<std::pair<qint64, int>>;

// The SQL function numero(numbers, key): Null for a row that gets none.
void numberOfRow(sqlite3_context *context, int, sqlite3_value **arguments)
{
    // SQLite hands out the pointer only under the same type name with which number() bound it.
    const auto &numbers = *static_cast<const Numbers *>(sqlite3_value_pointer(arguments[0], "numbers"));
    const qint64 key = sqlite3_value_int64(arguments[1]);
    const auto row = std::ranges::lower_bound(numbers, key, {}, &Numbers::value_type::first);
    // Without a result the function returns Null. A comparison with Null is not true, so number()
    // leaves such a row alone.
    if (row != numbers.end() && row->first == key)
        sqlite3_result_int(context, row->second);
}

void searchKeyOfText(sqlite3_context *context, int, sqlite3_value **arguments)
{
    const auto *text = reinterpret_cast<const char *>(sqlite3_value_text(arguments[0]));
    // A Null argument gives an empty text, not Null.
    const QByteArray key = searchKey(QString::fromUtf8(text)).toUtf8();
    sqlite3_result_text(context, key.constData(), int(key.size()), SQLITE_TRANSIENT);
}

// SQLite calls this after so many steps of its programs, some milliseconds.
constexpr int stepsBetweenCalls = 100'000;
bool worked = false;
int work(void *)
{
    worked = true;
    if (Database::working)
        Database::working(true);
    // Any other value would make SQLite interrupt the statement.
    return 0;
}

void tellWork()
{
    // The end is told only if work() told a beginning, and only when the next statement or step
    // starts.
    if (std::exchange(worked, false) && Database::working)
        Database::working(false);
}

// Whether a log lies beside the file that is not its own, as where the file was copied over another one. SQLite would
// lay it over this file, which tells in its header that it has no log.
bool hasForeignLog(const QString &path)
{
    QFile file(path);
    constexpr int mode = 18;
    // Reads bytes 0 to 18 and looks at the last: SQLite keeps 1 there for a file with a rollback
    // journal and 2 for one with a log.
    return QFile::exists(path + u"-wal"_s) && file.open(QIODevice::ReadOnly) && file.read(mode + 1).endsWith('\1');
}

Column::Kind kind(const QString &type)
{
    // A text type carries its width, as in TEXT(14), so only its beginning is compared. A type not
    // named here counts as Integer.
    return type.startsWith(u"TEXT") ? Column::Text : type == u"MOEDA" ? Column::Currency
        : type == u"BOOLEAN" ? Column::Boolean : type == u"DOUBLE" ? Column::Double : Column::Integer;
}

} // namespace

QString searchKey(const QString &text)
{
    // The decomposed form splits "ã" into "a" and a mark, which is then removed along with blanks
    // and punctuation: "São João 2" becomes "saojoao2".
    QString key = text.normalized(QString::NormalizationForm_D).toLower();
    key.removeIf([](QChar c) { return !c.isLetterOrNumber(); });
    return key;
}

Database::Database() = default;

Database::~Database()
{
    close();
}

void Database::fail()
{
    // Read at once, as the next call to SQLite would overwrite it.
    const int code = sqlite3_errcode(m_handle);
    if (code == SQLITE_ERROR)       // a fault of the program
        qWarning("SQLite: %s", sqlite3_errmsg(m_handle));
    fail(code);
}

void Database::fail(int code)
{
    // Stays set until the next open(). A damaged file that was opened only for reading, such as
    // one being examined, does not count.
    m_damaged = m_damaged || (code == SQLITE_CORRUPT && !sqlite3_db_readonly(m_handle, "main"));
    const char *text = code == SQLITE_FULL ? "Não há espaço no disco para gravar os dados."
        : code == SQLITE_BUSY ? "O banco de dados está em uso por outro programa."
        : code == SQLITE_CORRUPT || code == SQLITE_NOTADB ? "O arquivo do banco de dados está danificado."
        : code == SQLITE_READONLY || code == SQLITE_PERM ? "O arquivo do banco de dados não pode ser gravado."
        : code == SQLITE_CANTOPEN ? "O arquivo do banco de dados não pode ser aberto."
        : code == SQLITE_IOERR ? "Houve um erro de leitura ou gravação no disco."
        : code == SQLITE_CONSTRAINT ? "O banco de dados não aceita este registro." : nullptr;
    throw DatabaseError(text ? QString::fromUtf8(text) : u"Erro %1 no banco de dados."_s.arg(code), code);
}

void Database::open(const QString &path, Access access)
{
    // Clears m_path too, so the new path is set only afterwards.
    close();
    m_damaged = false;
    m_path = path;
    // Must happen before SQLite opens the file, since it would then take the log into account.
    if (access == ReadWrite && hasForeignLog(path) && !QFile::remove(path + u"-wal"_s))
        fail(SQLITE_READONLY);
    const int flags = access == ReadOnly ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
    try {
        // NOMUTEX leaves out SQLite's own locking, so two threads must not use the connection at
        // once.
        if (sqlite3_open_v2(path.toUtf8().constData(), &m_handle, flags | SQLITE_OPEN_NOMUTEX, nullptr) != SQLITE_OK)
            fail();
        // Waits up to 300 milliseconds for a lock of another program before SQLITE_BUSY is
        // reported.
        sqlite3_busy_timeout(m_handle, 300);
        sqlite3_progress_handler(m_handle, stepsBetweenCalls, work, nullptr);
        if (access == ReadWrite) {
            // One process uses the file: holding its lock spares a file access for each look-up.
            execute(u"PRAGMA locking_mode = EXCLUSIVE"_s);
            // The file alone is whole whenever nothing is being written: people copy it. Earlier builds kept a log. An
            // empty journal lies beside it, and takes the place of one that an earlier copy of the folder has left.
            execute(u"PRAGMA journal_size_limit = 0"_s);        // also after an interrupted write was undone
            execute(u"PRAGMA journal_mode = TRUNCATE"_s);
            // SQLite creates it only with the first write, and could write nothing by one that was copied read-only.
            if (QFile journal(path + u"-journal"_s); !journal.open(QIODevice::Append) && journal.size() == 0)
                journal.remove();
            execute(u"PRAGMA foreign_keys = ON"_s);
            // Known only to connections that may write; SQL with numero or searchkey fails on one
            // opened for reading.
            sqlite3_create_function(m_handle, "numero", 2, SQLITE_UTF8, nullptr, numberOfRow, nullptr, nullptr);
            sqlite3_create_function(m_handle, "searchkey", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr,
                                    searchKeyOfText, nullptr, nullptr);
        }
        // A negative size is in KiB, so this is about 64 MB, not a number of pages.
        execute(u"PRAGMA cache_size = -64000"_s);
    } catch (...) {
        // SQLite usually gives a handle even when opening fails, and it has to be released as
        // well.
        close();
        throw;
    }
}

void Database::close()
{
    // The idle statements must go before the connection. One still held by a Query does not
    // matter: sqlite3_close_v2 puts off the real end until it is finalized.
    m_idle.clear();
    m_tables.clear();
    m_depth = 0;
    sqlite3_close_v2(m_handle);
    m_handle = nullptr;
    m_path.clear();
}

Database::Statements::node_type Database::start(const QString &sql, const QVariantList &values)
{
    if (!m_handle)
        throw DatabaseError(u"O banco de dados está fechado."_s);
    // SQLite itself rolls back after some errors, such as a full disk. What follows must not be stored on its own.
    if (m_depth > 0 && sqlite3_get_autocommit(m_handle))
        throw DatabaseError(u"A operação foi desfeita por causa de um erro do banco de dados."_s);
    // The statement leaves the idle ones while it is in use, so a nested query with the same SQL
    // gets its own and does not disturb the rows of the outer one.
    auto node = m_idle.extract(sql);
    if (!node) {
        auto statement = std::make_unique<Statement>();
        const QByteArray text = sql.toUtf8();
        const char *rest = nullptr;
        // The length includes the final zero, which spares SQLite a copy of the text.
        if (sqlite3_prepare_v3(m_handle, text.constData(), int(text.size()) + 1, SQLITE_PREPARE_PERSISTENT,
                               &statement->handle, &rest) != SQLITE_OK)
            fail();
        // SQLite prepares only the first command and points to what follows; anything there would
        // be silently left out.
        if (*rest)
            throw DatabaseError(u"Mais de um comando em \"%1\"."_s.arg(sql));
        // A node can only be taken out of a container, so a new statement passes through one that
        // holds nothing else.
        Statements one;
        one.emplace(sql, std::move(statement));
        node = one.extract(one.begin());
    }
    sqlite3_stmt *handle = node.mapped()->handle;
    // The values of the last use stay bound after a reset, so a missing one would go unnoticed
    // without this check.
    if (sqlite3_bind_parameter_count(handle) != values.size())
        throw DatabaseError(u"%1 valores para \"%2\"."_s.arg(values.size()).arg(sql));
    for (int i = 0; i < values.size(); ++i)
        bind(handle, i + 1, values[i]);
    return node;
}

void Database::keep(Statements::node_type statement)
{
    sqlite3_stmt *handle = statement.mapped()->handle;
    sqlite3_reset(handle);
    // A statement of a connection closed meanwhile, or one beyond 500, is not kept and is
    // finalized with its node.
    if (sqlite3_db_handle(handle) == m_handle && m_idle.size() < 500)
        m_idle.insert(std::move(statement));
}

int Database::execute(const QString &sql, const QVariantList &values)
{
    tellWork();
    auto statement = start(sql, values);
    int result;
    do
        result = sqlite3_step(statement.mapped()->handle);
    while (result == SQLITE_ROW);
    const int changed = sqlite3_changes(m_handle);
    keep(std::move(statement));
    if (result != SQLITE_DONE)
        fail();
    return changed;
}

QVariant Database::value(const QString &sql, const QVariantList &values)
{
    Query query(sql, values, *this);
    // An invalid result means that there was no row or that its first column was Null.
    return query.next() ? query.value(0) : QVariant();
}

qint64 Database::lastInsertId()
{
    return sqlite3_last_insert_rowid(m_handle);
}

qint64 Database::written() const
{
    // SQLite's count does not go down on a rollback, so the changes that were undone are
    // subtracted.
    return sqlite3_total_changes64(m_handle) - m_disregarded;
}

std::shared_ptr<const Table> Database::table(const QString &name)
{
    // The entry stays empty when reading the columns fails, so the next call tries again.
    std::shared_ptr<const Table> &known = m_tables[name.toUpper()];
    if (!known) {
        auto table = std::make_shared<Table>();
        QByteArrayList names;
        for (Query row(u"SELECT name, type, dflt_value FROM pragma_table_info(?)"_s, {name}, *this); row.next();) {
            const QString type = row.text("type"), initial = row.text("dflt_value");
            // A default in quotes is a text without them, '01' giving 01; none at all gives an
            // invalid value, and the rest are numbers.
            const QVariant value = initial.startsWith(u'\'') ? QVariant(initial.sliced(1).chopped(1))
                : initial.isEmpty() ? QVariant() : QVariant(initial.toDouble());
            names.append(row.text("name").toLatin1());
            // The width is what stands in the parentheses: TEXT(14) gives 14, and a type without
            // them gives 0.
            table->columns.append({names.last(), kind(type), type.section(u'(', 1).chopped(type.contains(u'(')).toInt(),
                                   value});
        }
        if (names.isEmpty())
            throw DatabaseError(u"A tabela \"%1\" não existe."_s.arg(name));
        table->names = ColumnNames(names);
        known = table;
    }
    return known;
}

bool Database::hasTable(const QString &name)
{
    return value(u"SELECT 1 FROM sqlite_master WHERE name = ? COLLATE NOCASE"_s, {name}).isValid();
}

void Database::forgetSchema()
{
    // Needed after a change of the tables: the descriptions and the column names kept with
    // statements would be out of date. Callers that still hold a description keep the old one.
    m_tables.clear();
    m_idle.clear();
}

// Gives the rows consecutive numbers in the order of keys. With the keys 30, 10, 20 and first 1,
// row 30 gets 1, row 10 gets 2 and row 20 gets 3. Rows between the lowest and highest key that are
// not listed keep their N, and rows that already have the right one are not written.
void Database::number(const QString &table, std::span<const qint64> keys, int first)
{
    if (keys.empty())
        return;
    Numbers numbers;
    for (qint64 key : keys)
        numbers.emplace_back(key, first++);
    // By key, as the binary search in numberOfRow() requires.
    std::ranges::sort(numbers);
    // A window function would say the same without help from here, but takes four times as long.
    auto statement = start(u"UPDATE "_s + table + u" SET N = numero(?1, rowid) "
                           "WHERE rowid BETWEEN ?2 AND ?3 AND N <> numero(?1, rowid)"_s,
                           {QVariant(), numbers.front().first, numbers.back().first});
    // Takes the place of the Null that start() bound. The statement is not given to keep(), so it
    // is finalized before numbers goes, and no idle statement is left with a pointer to it.
    sqlite3_bind_pointer(statement.mapped()->handle, 1, &numbers, "numbers", nullptr);
    if (sqlite3_step(statement.mapped()->handle) != SQLITE_DONE)
        fail();
}

void Database::reportDamage() { fail(SQLITE_CORRUPT); }

QString Database::faults()
{
    QStringList faults;
    for (Query row(u"PRAGMA integrity_check"_s, {}, *this); row.next();)
        faults.append(row.value(0).toString());
    for (Query row(u"PRAGMA foreign_key_check"_s, {}, *this); row.next();)
        faults.append(u"%1: o registro %2 não tem o seu em %3"_s
                      .arg(row.text("table"), row.text("rowid"), row.text("parent")));
    // integrity_check answers "ok" when it finds nothing, so an empty result means no faults.
    faults.removeAll(u"ok"_s);
    return faults.join(u'\n');
}

void Database::copyTo(const QString &path)
{
    // SQLite refuses this inside a transaction, or when the target exists and is not empty.
    execute(u"VACUUM INTO ?"_s, {path});
}

Query::Query(const QString &sql, const QVariantList &values, Database &database)
    : m_database(&database), m_statement(database.start(sql, values))
{
}

Query::Query(Query &&) noexcept = default;

Query::~Query()
{
    // A Query that was moved from has no statement left to give back.
    if (m_statement)
        m_database->keep(std::move(m_statement));
}

bool Query::next()
{
    tellWork();
    // Counted before the step, so that values remembered from the former row no longer match.
    // After a false result next() must not be called again, as SQLite would begin anew with the
    // first row.
    ++m_statement.mapped()->row;
    const int result = sqlite3_step(m_statement.mapped()->handle);
    if (result != SQLITE_ROW && result != SQLITE_DONE)
        m_database->fail();
    return result == SQLITE_ROW;
}

int Query::place(QByteArrayView column) const
{
    Database::Statement &statement = *m_statement.mapped();
    ColumnNames &names = statement.names;
    // Done at the first look-up by name; the names stay with the statement when it is used again.
    if (names.count() == 0) {
        QByteArrayList list;
        for (int i = 0; i < columnCount(); ++i)
            list.append(columnName(i));
        names = ColumnNames(list);
        statement.values.resize(list.size());
    }
    // The address of the name picks one of 256 remembered places. Two names can share one, so the
    // name there is compared before the place is believed; otherwise the hash search decides and
    // its result is remembered.
    short &known = statement.places[(quintptr(column.data()) >> 3) % statement.places.size()];
    if (names.count() > known && names.name(known) == column)
        return known;
    const int found = names.find(column);
    if (found >= 0)
        known = short(found);
    return found;
}

QVariant Query::value(QByteArrayView column) const
{
    const int at = place(column);
    if (at < 0)
        throw DatabaseError(u"A consulta não tem a coluna \"%1\"."_s.arg(QString::fromLatin1(column)));
    Database::Statement::Value &known = m_statement.mapped()->values[at];
    // Each column is converted at most once for a row, however often it is asked for by name.
    if (known.row != m_statement.mapped()->row)
        known = {m_statement.mapped()->row, value(at)};
    return known.value;
}

bool Query::has(QByteArrayView column) const { return place(column) >= 0; }
QVariant Query::value(int column) const { return columnValue(m_statement.mapped()->handle, column); }
int Query::columnCount() const { return sqlite3_column_count(m_statement.mapped()->handle); }
QByteArray Query::columnName(int column) const { return sqlite3_column_name(m_statement.mapped()->handle, column); }

Transaction::Transaction(Database &database)
    : m_database(database), m_depth(database.m_depth), m_written(database.written())
{
    // The outermost level takes the write lock at once instead of failing at its first write;
    // inner ones are savepoints, the first being level1. The depth rises only when this has
    // succeeded.
    database.execute(m_depth == 0 ? u"BEGIN IMMEDIATE"_s : u"SAVEPOINT level%1"_s.arg(m_depth));
    ++database.m_depth;
}

void Transaction::commit()
{
    // If this throws, m_done stays false and the destructor rolls back.
    m_database.execute(m_depth == 0 ? u"COMMIT"_s : u"RELEASE level%1"_s.arg(m_depth));
    --m_database.m_depth;
    m_done = true;
}

Transaction::~Transaction()
{
    // The depth is also 0 when the database was closed meanwhile, and then there is nothing to
    // undo.
    if (m_done || m_database.m_depth == 0)
        return;
    try {
        m_database.execute(m_depth == 0 ? u"ROLLBACK"_s : u"ROLLBACK TO level%1"_s.arg(m_depth));
        // ROLLBACK TO undoes the changes but leaves the savepoint open, so it is released too.
        if (m_depth > 0)
            m_database.execute(u"RELEASE level%1"_s.arg(m_depth));
    } catch (const DatabaseError &) {
        // SQLite has already rolled back.
    }
    // Brings written() back to its value at the beginning: with 10 then and 14 now, 4 are
    // disregarded.
    m_database.m_disregarded += m_database.written() - m_written;
    --m_database.m_depth;
}
