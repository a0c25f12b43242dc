/*
 * Runs Recordset, DataControl, Query, Transaction and Database against real SQLite files. Before
 * each test init() opens a new file with two parents in PAI and the rows d, b and c of parent 1 in
 * LINHA; cleanup() closes it. The tests change rows through the class in question and then read
 * the table with names(), so that what was stored is compared and not what the object remembers.
 * Refusals reach the checks as numbers through errorOf().
 */
#include "platform/data/DataControl.h"

#include <QtTest>

// Errors by their SQLite number
enum { Busy = 5, Full = 13, Constraint = 19, NotADatabase = 26 };

class TestRecordset : public QObject {
    Q_OBJECT
    QTemporaryDir m_folder;
    // The program's global database, because the DataControl below is given none and must meet the
    // same rows.
    Database &m_database = gBancoDados;
    // Table, condition, values for its question marks, and order. By name the rows of init() stand
    // as b, c, d at positions 0, 1, 2.
    const Recordset::Source m_byName = {u"LINHA"_s, u"Id_Pai = ?"_s, {1}, u"No_Nome"_s};

    // Gives -1 when nothing is thrown, so a check for >= 0 accepts any DatabaseError while a
    // comparison asks for a certain one. Other exceptions pass through.
    template <class Action> int errorOf(Action &&action)
    {
        try {
            action();
        } catch (const DatabaseError &error) {
            return error.code();
        }
        return -1;
    }

    // The rows of parent 1 alone. The order goes into the SQL as it stands; by default it is N,
    // which shows what renumber() has stored.
    QString names(const QString &order = u"N"_s)
    {
        QStringList names;
        for (Query row(u"SELECT No_Nome FROM LINHA WHERE Id_Pai = 1 ORDER BY "_s + order, {}, m_database); row.next();)
            names.append(row.text("No_Nome"));
        return names.join(u' ');
    }

    int add(const char *name, int parent = 1)
    {
        return m_database.execute(u"INSERT INTO LINHA (Id_Pai, No_Nome) VALUES (?, ?)"_s,
                                  {parent, QLatin1String(name)});
    }

private slots:
    void init()
    {
        // A file for each test function, so that no rows are left over from the test before.
        m_database.open(m_folder.filePath(u"%1.db"_s.arg(QLatin1String(QTest::currentTestFunction()))));
        m_database.execute(u"PRAGMA synchronous = OFF"_s);
        m_database.execute(u"CREATE TABLE PAI (Id INTEGER PRIMARY KEY)"_s);
        // SQLite itself does not enforce the 6 in TEXT(6); aRefusedEditGoesOn expects the refusal
        // from update(). UNIQUE holds across both parents, and the default 'novo' is what addNew()
        // must show.
        m_database.execute(u"CREATE TABLE LINHA (Id_Pai INTEGER NOT NULL REFERENCES PAI ON DELETE CASCADE, "
                           "Id INTEGER PRIMARY KEY, No_Nome TEXT(6) NOT NULL DEFAULT 'novo' UNIQUE, "
                           "Va_Total MOEDA NOT NULL DEFAULT 0, N INTEGER NOT NULL DEFAULT 0)"_s);
        m_database.execute(u"INSERT INTO PAI VALUES (1), (2)"_s);
        // Not in the order of the names, so that a list sorted by name differs from one in the
        // order of insertion.
        for (const char *name : {"d", "b", "c"})
            add(name);
    }

    void cleanup() { m_database.close(); }

    void rowsAddedAlteredAndRemoved()
    {
        Recordset rows(m_byName, m_database);
        QCOMPARE(rows.text("No_Nome"), u"b"_s);
        rows.addNew();
        // The default comes from the table before anything is stored, and the column is found
        // whatever the case of its name.
        QCOMPARE(rows.text("no_nome"), u"novo"_s);
        rows.setValue("Id_Pai", 1);
        rows.setValue("No_Nome", u"a"_s);
        rows.setValue("Va_Total", MaxMoney);
        rows.update();
        QCOMPARE(rows.text("No_Nome"), u"b"_s);        // the current row stays
        // Until now the new row stood outside the order. arrange() sorts it in and makes the row
        // stored last the current one, hence key() equals lastModified().
        rows.arrange();
        QVERIFY(rows.key() == rows.lastModified() && rows.money("Va_Total") == MaxMoney);
        rows.edit();
        rows.setValue("No_Nome", u"e"_s);
        QCOMPARE(rows.text("No_Nome"), u"e"_s);
        rows.next();                                    // drops the edit
        QCOMPARE(rows.valueAt(0, "No_Nome"), u"a"_s);
        rows.last();
        rows.remove();
        // The removed row d was the last, so the one before it becomes current.
        QCOMPARE(rows.text("No_Nome"), u"c"_s);
        QCOMPARE(names(u"No_Nome"_s), u"a b c"_s);
        // A step past the end returns false and leaves no current row; values are null then.
        QVERIFY(!rows.next() && !rows.atRow() && rows.value("No_Nome").isNull());
    }

    void aStoredRowTakesItsPlace()
    {
        const auto keys = [](const Recordset &rows) {
            QList<qint64> keys;
            for (int i = 0; i < rows.count(); ++i)
                keys.append(rows.keyAt(i));
            return keys;
        };
        // The OR makes the condition hold only as a whole: joined to a further term by AND without
        // parentheses, it would mean something else.
        Recordset rows({u"LINHA"_s, u"Id_Pai = ? OR Id_Pai = 0"_s, {1}, u"Va_Total DESC"_s}, m_database);
        const struct {
            int position;
            // In turn a row rises to the top, a second ties with it, one of the two falls back,
            // one changes a column outside the order, and one leaves the condition, so that 2 of 3
            // remain.
            const char *column;
            int value;
        } changes[] = {{2, "Va_Total", 5}, {1, "Va_Total", 5}, {1, "Va_Total", 0}, {0, "N", 7}, {1, "Id_Pai", 2}};
        for (const auto &change : changes) {
            rows.move(change.position);
            rows.edit();
            rows.setValue(change.column, change.value);
            rows.update();
            rows.arrange();
            // A recordset opened anew from the same source gives the order that arrange() must
            // reach, ties included.
            QCOMPARE(keys(rows), keys(Recordset(rows.source(), m_database)));
        }
        QCOMPARE(rows.count(), 2);
    }

    void aRefusedEditGoesOn()
    {
        Recordset rows(m_byName, m_database);
        rows.edit();
        rows.setValue("Va_Total", Money::fromCents(5));
        rows.setValue("No_Nome", u"d"_s);
        // The name d is taken. The edit stays open after the error, so the next setValue() needs
        // no new edit().
        QCOMPARE(errorOf([&] { rows.update(); }), Constraint);
        rows.setValue("No_Nome", u"muito longo"_s);
        try {
            rows.update();
            QFAIL("a text longer than its column was stored");
        } catch (const DatabaseError &error) {
            // The message names the column without its prefix: No_Nome becomes "Nome".
            QCOMPARE(error.text(), u"O campo \"Nome\" aceita no máximo 6 caracteres."_s);
        }
        QVERIFY(rows.editing() == Recordset::Altering && rows.money("Va_Total") == Money::fromCents(5));
        rows.setValue("No_Nome", u"a"_s);
        rows.update();
        QCOMPARE(names(u"No_Nome"_s), u"a c d"_s);

        rows.edit();
        rows.setValue("No_Nome", u"x"_s);
        // The row vanishes under the open edit. An update that meets no row must be an error, or
        // the user would believe it stored.
        m_database.execute(u"DELETE FROM LINHA WHERE No_Nome = 'a'"_s);
        QVERIFY(errorOf([&] { rows.update(); }) >= 0);
        // Deleting the parents takes their rows along by ON DELETE CASCADE, which works only while
        // foreign keys are enforced on the connection.
        m_database.execute(u"DELETE FROM PAI"_s);
        QCOMPARE(names(), QString());
        QCOMPARE(errorOf([&] { add("x", 3); }), Constraint);
    }

    // What cannot be stored keeps the window at its row, with all that was typed.
    void controlStaysAtARefusedRow()
    {
        DataControl control;
        control.setSource(m_byName);
        QSignalSpy moved(&control, &DataControl::rowChanged);
        // No edit() is needed here: setting a value through the control begins the edit.
        control.setValue("No_Nome", u"d"_s);
        // Both moveTo() and refresh() store the open edit first, and its refusal stops them before
        // the row changes or rowChanged is sent.
        QCOMPARE(errorOf([&] { control.moveTo(1); }), Constraint);
        QCOMPARE(errorOf([&] { control.refresh(); }), Constraint);
        QVERIFY(moved.isEmpty() && control.rows().position() == 0 && control.value("No_Nome") == u"d"_s);
        control.setValue("No_Nome", u"a"_s);
        control.moveTo(1);
        QCOMPARE(moved.count(), 1);
        QCOMPARE(names(u"No_Nome"_s), u"a c d"_s);
    }

    // A statement that is still open is not disturbed by the same text run inside its loop.
    void nestedQueries()
    {
        const QString sql = u"SELECT No_Nome FROM LINHA WHERE No_Nome >= ? ORDER BY No_Nome"_s;
        QString pairs;
        for (Query outer(sql, {u"b"_s}, m_database); outer.next();)
            for (Query inner(sql, {outer.value(0)}, m_database); inner.next();)
                pairs += outer.text("No_Nome") + inner.text("No_Nome") + u' ';
        QCOMPARE(pairs, u"bb bc bd cc cd dd "_s);
        QVERIFY(errorOf([&] { Query(sql, {}, m_database); }) >= 0);         // no value is left from the last time
        // A text with two statements is refused whole: the rows are still there below.
        QVERIFY(errorOf([&] { m_database.execute(u"DELETE FROM LINHA; DELETE FROM PAI"_s); }) >= 0);
        QCOMPARE(names(u"No_Nome"_s), u"b c d"_s);
    }

    void nestedTransactions()
    {
        {
            Transaction outer(m_database);
            add("e");
            {
                // Goes out of scope without commit(), which undoes f but leaves e of the outer
                // transaction.
                Transaction inner(m_database);
                add("f");
            }
            {
                Transaction inner(m_database);
                add("g");
                inner.commit();
            }
            // A refused statement undoes just itself; the outer transaction can still be
            // committed.
            QCOMPARE(errorOf([&] { add("g"); }), Constraint);
            outer.commit();
        }
        QCOMPARE(names(u"No_Nome"_s), u"b c d e g"_s);
        {
            Transaction outer(m_database);
            // An inner commit() is final only with the outer one. The outer is never committed
            // here, so h is lost.
            Transaction inner(m_database);
            add("h");
            inner.commit();
        }
        QCOMPARE(names(u"No_Nome"_s), u"b c d e g"_s);
    }

    // SQLite undoes the whole transaction, and what the program goes on to do in it must not be stored by itself.
    void fullDisk()
    {
        // A low limit on pages stands in for a full disk; the loop below inserts until SQLite
        // reports Full.
        m_database.execute(u"PRAGMA max_page_count = 20"_s);
        {
            Transaction outer(m_database);
            add("e");
            const int error = errorOf([&] {
                Transaction inner(m_database);
                for (int i = 0; i < 100000; ++i)
                    m_database.execute(u"INSERT INTO PAI VALUES (?)"_s, {i + 10});
            });
            QCOMPARE(error, Full);
            // With the transaction gone SQLite would store this insert at once by itself, so it
            // must fail until the outer object is destroyed.
            QVERIFY(errorOf([&] { add("f"); }) >= 0);
            QVERIFY(errorOf([&] { outer.commit(); }) >= 0);
        }
        QCOMPARE(names(u"No_Nome"_s), u"b c d"_s);
        m_database.execute(u"PRAGMA max_page_count = 2000"_s);
        add("e");
        QCOMPARE(names(u"No_Nome"_s), u"b c d e"_s);
    }

    void numbers()
    {
        // A row of the other parent, which must keep its N of 0 while the rows of parent 1 are
        // numbered.
        add("z", 2);
        Recordset(m_byName, m_database).renumber();
        QCOMPARE(names(), u"b c d"_s);
        add("a");
        add("e");
        m_database.execute(u"DELETE FROM LINHA WHERE No_Nome = 'c'"_s);
        Recordset(m_byName, m_database).renumber();
        // The new rows a and e had N = 0 and c left a gap; numbering follows the order of the
        // recordset and begins at 1.
        QCOMPARE(names(), u"a b d e"_s);
        const QString all = u"SELECT group_concat(N) FROM (SELECT N FROM LINHA ORDER BY Id_Pai, N)"_s;
        QCOMPARE(m_database.value(all).toString(), u"1,2,3,4,0"_s);
        Recordset rows({u"LINHA"_s, u"Id_Pai = 1"_s, {}, u"No_Nome DESC"_s}, m_database);
        rows.renumber();
        QCOMPARE(names(), u"e d b a"_s);
        // A row that changes its place shifts others.
        rows.edit();
        // The current row is e, the first in descending order. As c it belongs after d, so both
        // get new numbers.
        rows.setValue("No_Nome", u"c"_s);
        rows.update();
        rows.arrange();
        rows.renumber();
        QCOMPARE(names(), u"d c b a"_s);
    }

    void files()
    {
        Database other;
        QCOMPARE(errorOf([&] { other.open(m_database.path()); }), Busy);
        const QString copy = m_folder.filePath(u"copy.db"_s);
        m_database.copyTo(copy);
        other.open(copy, Database::ReadOnly);
        QCOMPARE(other.value(u"SELECT count(*) FROM LINHA"_s).toInt(), 3);
        QVERIFY(errorOf([&] { other.execute(u"DELETE FROM LINHA"_s); }) >= 0);
        QCOMPARE(other.faults(), QString());
        other.open(copy);
        // Without enforcement the parents go and their three rows stay behind; faults() must then
        // name LINHA once for each.
        other.execute(u"PRAGMA foreign_keys = OFF"_s);
        other.execute(u"DELETE FROM PAI"_s);
        QCOMPARE(other.faults().count(u"LINHA"), 3);
        other.close();
        QFile file(copy);
        // Overwrites the beginning of the file, where SQLite looks for its signature.
        QVERIFY(file.open(QFile::ReadWrite) && file.write("no database") > 0);
        file.close();
        QCOMPARE(errorOf([&] { other.open(copy); }), NotADatabase);
        QVERIFY(!other.isOpen());
    }
};

QTEST_APPLESS_MAIN(TestRecordset)
#include "test_recordset.moc"
