#include "support/Banco.h"

#include "app/inicio.h"
#include "app/programa.h"
#include "framework/consultas.h"

#include <sys/fsuid.h>
#include <sys/wait.h>
#include <unistd.h>

// The start of the program in a folder of its own.
class TestInicio : public QObject {
    Q_OBJECT
    std::unique_ptr<QTemporaryDir> m_folder;
    PastaTomada m_lock;

    QString file(const char *name) const { return m_folder->filePath(QLatin1String(name)); }
    // The text that stops the start; empty when the program can start.
    QString start()
    {
        m_lock.reset();
        try {
            m_lock = Inicia(m_folder->path());
            return {};
        } catch (const Impedimento &impedimento) {
            return impedimento.texto();
        }
    }
    // Changes bytes of the closed database.
    void write(qint64 position, const QByteArray &bytes) const
    {
        gBancoDados.close();
        QFile banco(file("ZUNKELTA69.db"));
        QVERIFY(banco.open(QIODevice::ReadWrite) && banco.seek(position) && banco.write(bytes) == bytes.size());
    }

    // Overwrites the last page of a table or an index.
    void damage(const QString &table) const
    {
        const qint64 page = gBancoDados.value(u"SELECT max(pageno) FROM dbstat WHERE name = ? AND pagetype = 'leaf'"_s,
                                              {table}).toLongLong();
        QVERIFY(page > 0);
        write((page - 1) * 4096, QByteArray(4096, 'x'));
    }

private slots:
    void init()
    {
        MessageBox::takeShown();
        m_folder = std::make_unique<QTemporaryDir>();
        QFile::copy(BancoVazio(), file("ZUNKELTA69_vazio.db"));
        QCOMPARE(start(), QString());
    }
    void cleanup()
    {
        m_lock.reset();
        QVERIFY(!gBancoDados.isOpen());
        QCOMPARE(MessageBox::waitingAnswers(), 0);
        QVERIFY(QDir(m_folder->path(), u"NwZUNKELTA69*"_s).isEmpty());
    }

    void newUser()
    {
        QVERIFY(QFile::exists(file("Documentos Gravados")));
        QCOMPARE(gCaminho, m_folder->path());
    }

    void missingDatabase()
    {
        gBancoDados.close();
        QFile::remove(file("ZUNKELTA69.db"));
        MessageBox::setNextAnswer(MessageBox::No);
        start();
        QVERIFY(!QFile::exists(file("ZUNKELTA69.db")));
        MessageBox::setNextAnswer(MessageBox::Yes);
        QCOMPARE(start(), QString());
        QVERIFY(QDir(m_folder->path(), u"ZUNKELTA69_2*"_s).isEmpty());     // nothing to keep
        m_lock.reset();
        QFile::remove(file("ZUNKELTA69.db"));
        QFile::remove(file("ZUNKELTA69_vazio.db"));
        QVERIFY(start().startsWith(u"O banco de dados não foi encontrado"));
    }

    void secondInstance()
    {
        auto lock = std::move(m_lock);
        QVERIFY(start().startsWith(u"O ZUN/KELTA já está aberto."));
        // A crash frees the program, although its file stays.
        lock.reset();
        QVERIFY(QFile::exists(file("ZUNKELTA69.lock")));
        QCOMPARE(start(), QString());
    }

    void lockedDatabase()
    {
        gBancoDados.close();
        Database other;
        other.open(file("ZUNKELTA69.db"));
        Transaction transaction(other);
        QVERIFY(start().startsWith(u"O banco de dados está em uso por outro programa."));
        other.close();
    }

    void readOnlyDatabase()
    {
        gBancoDados.close();
        QFile::setPermissions(m_folder->path(), QFile::Permissions(0x7777));
        for (const char *name : {"ZUNKELTA69.db", "ZUNKELTA69.db-journal"})
            QFile::setPermissions(file(name), QFile::Permissions(0x4444));
        const int user = setfsuid(65534);       // root may write everywhere
        const auto restore = qScopeGuard([&] { setfsuid(user); });
        const QString text = start();
        QVERIFY2(text.contains(u"protegido contra gravação"), qPrintable(text));
        // The user frees the file that the message names.
        setfsuid(user);
        QFile::setPermissions(file("ZUNKELTA69.db"), QFile::Permissions(0x6666));
        setfsuid(65534);
        QCOMPARE(start(), QString());
        QVERIFY(NovoDocumento() > 0);
    }

    void foreignFile()
    {
        write(0, "This is a letter and not a database");
        QVERIFY(start().startsWith(u"O banco de dados está danificado e não pôde ser reparado."));
        QFile banco(file("ZUNKELTA69.db"));
        QVERIFY(banco.open(QIODevice::ReadOnly));
        QVERIFY(banco.read(100).startsWith("This is a letter"));

        QVERIFY(banco.remove());
        Database other;
        other.open(banco.fileName());
        other.execute(u"CREATE TABLE CLIENTES (Nome)"_s);
        other.close();
        QVERIFY(start().startsWith(u"O arquivo não é um banco de dados deste programa"));
    }

    // A disk that was full as the program was installed left a part of the empty database, or nothing of it.
    void shortInstallation()
    {
        NovoDocumento();
        m_lock.reset();
        for (const int size : {0, 1'000'000}) {
            QVERIFY(QFile::resize(file("ZUNKELTA69_vazio.db"), size));
            const QString text = start();
            QVERIFY2(text.contains(file("ZUNKELTA69_vazio.db")) && text.contains(u"instale o programa de novo"),
                     qPrintable(text));
        }
        QVERIFY(QFile::remove(file("ZUNKELTA69_vazio.db")) && QFile::copy(BancoVazio(), file("ZUNKELTA69_vazio.db")));
        QCOMPARE(start(), QString());
        QVERIFY(ExisteRegistro(u"DECLARACAO"_s, {}));
    }

    void otherVersion()
    {
        gBancoDados.execute(u"UPDATE HEADER SET Versao = 'ZUNKELTA70700'"_s);
        QCOMPARE(start(), u"O banco de dados não é o desta versão do programa."_s);
    }

    // A damaged page costs the rows on it, and of an index or a definition not even those.
    void damagedDatabase_data()
    {
        QTest::addColumn<QString>("table");
        QTest::addColumn<int>("lost");
        QTest::newRow("index") << u"DEBITO_1"_s << 0;
        QTest::newRow("definitions") << u"sqlite_schema"_s << 0;
        QTest::newRow("last numbers") << u"sqlite_sequence"_s << 0;
        QTest::newRow("rows") << u"DEBITO"_s << 100;
        QTest::newRow("documents") << u"DECLARACAO"_s << 1100;
    }
    void damagedDatabase()
    {
        QFETCH(QString, table);
        QFETCH(int, lost);
        Transaction transaction;
        const qint64 deleted = NovoDocumento();
        for (int i = 0; i < 50; ++i) {
            const qint64 id = NovoDocumento();
            for (int n = 0; n < 50; ++n)
                Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, id}, {u"No_Pa"_s, u"01/2020"_s}});
        }
        ApagaDocumentos(u"Id_Declaracao = ?"_s, {deleted});     // its rows are not lost ones
        transaction.commit();
        damage(table);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QCOMPARE(start(), QString());
        const int left = gBancoDados.value(u"SELECT count(*) FROM DEBITO"_s).toInt();
        QVERIFY2(left <= 2500 && left >= 2500 - lost && (left == 2500) == (lost == 0),
                 qPrintable(QString::number(left)));
        const QString shown = MessageBox::takeShown().first();
        QCOMPARE(shown.contains(u"Registros perdidos"), lost > 0);
        QCOMPARE(shown.contains(u"Não foi encontrada nenhuma perda"), lost == 0);
        const int documents = gBancoDados.value(u"SELECT count(*) FROM DECLARACAO"_s).toInt();
        QVERIFY2(documents == 50 || shown.contains(u"Documentos perdidos: pelo menos %1\n"_s.arg(50 - documents)),
                 qPrintable(shown));
        QCOMPARE(gBancoDados.faults(), QString());
        QCOMPARE(QDir(m_folder->path(), u"ZUNKELTA69_danificado_*.db"_s).count(), 1u);
    }

    // The program is killed when the repair is done and nobody has read what is lost.
    void unreadRepair()
    {
        NovoDocumento();
        damage(u"DECLARACAO"_s);
        m_lock.reset();
        const pid_t child = fork();
        if (child == 0) {       // a box without an answer ends it
            qInstallMessageHandler([](QtMsgType type, const QMessageLogContext &, const QString &) {
                if (type == QtFatalMsg)
                    _exit(0);
            });
            start();
            _exit(1);
        }
        int status = -1;
        QCOMPARE(waitpid(child, &status, 0), child);
        QCOMPARE(status, 0);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QCOMPARE(start(), QString());
        QVERIFY(MessageBox::takeShown().value(0).contains(u"Documentos perdidos: pelo menos 1\n"_s));
        QCOMPARE(start(), QString());
    }

    // Definitions that cannot be had back: nothing may look saved without the rows of their tables.
    void lostDefinitions()
    {
        gBancoDados.execute(u"PRAGMA user_version = 1"_s);      // of an earlier build
        damage(u"sqlite_schema"_s);
        QVERIFY(start().startsWith(u"O banco de dados está danificado e não pôde ser reparado."));
    }

    void indexWithoutRows()
    {
        const qint64 id = NovoDocumento();
        EscondeLinhas(u"DEBITO_1"_s, [&] { Insere(u"DEBITO"_s, id, "In_Grupo_Tributo=02"); });
        MessageBox::setNextAnswer(MessageBox::Ok);
        QCOMPARE(start(), QString());
        QVERIFY(ExisteRegistro(u"DEBITO"_s, u"Id_Declaracao = ?"_s, {id}));
    }

    // Earlier builds kept a log beside the database. It belongs to that file, also when the program was killed, and to
    // no other that takes its place, such as a copy from another computer.
    void logOfEarlierBuild()
    {
        gBancoDados.execute(u"PRAGMA journal_mode = WAL"_s);
        NovoDocumento(Valores("No_Nome_Empresarial=Padaria"));
        QVERIFY(QFile::copy(file("ZUNKELTA69.db"), file("killed")));
        QVERIFY(QFile::copy(file("ZUNKELTA69.db-wal"), file("killed-wal")));
        const auto put = [&](const char *from, const char *to) {
            m_lock.reset();
            QFile::remove(file(to));
            QVERIFY(QFile::copy(file(from), file(to)));
        };
        const auto names = [] {
            return gBancoDados.value(u"SELECT group_concat(No_Nome_Empresarial) FROM DECLARACAO"_s).toString();
        };
        put("killed", "ZUNKELTA69.db");
        put("killed-wal", "ZUNKELTA69.db-wal");
        QCOMPARE(start(), QString());
        QCOMPARE(names(), u"Padaria"_s);
        QVERIFY(!QFile::exists(file("ZUNKELTA69.db-wal")));

        NovoDocumento(Valores("No_Nome_Empresarial=Oficina"));
        QVERIFY(QFile::copy(file("ZUNKELTA69.db"), file("copy")));      // while the program is open
        put("copy", "ZUNKELTA69.db");
        put("killed-wal", "ZUNKELTA69.db-wal");
        QCOMPARE(start(), QString());
        QCOMPARE(names(), u"Padaria,Oficina"_s);
    }

    // The folder is copied in the middle of a write, and again over that copy after a new build was started and closed.
    // What undoes the unfinished write must not stay there.
    void folderCopiedTwice()
    {
        const auto copy = [&] {
            for (const char *name : {"ZUNKELTA69.db", "ZUNKELTA69.db-journal"})
                if (const QString to = file(name) + u".copy"_s; QFile::exists(file(name))) {
                    QFile::remove(to);
                    QVERIFY(QFile::copy(file(name), to));
                }
        };
        gBancoDados.execute(u"PRAGMA cache_size = 10"_s);       // changes reach the file early
        Transaction rows;
        for (int i = 0; i < 500; ++i)
            NovoDocumento();
        copy();
        rows.commit();
        gBancoDados.execute(u"PRAGMA user_version = 1"_s);
        m_lock.reset();
        QFile::remove(file("ZUNKELTA69.db-journal"));       // as earlier builds did
        QCOMPARE(start(), QString());
        m_lock.reset();
        copy();
        for (const char *name : {"ZUNKELTA69.db", "ZUNKELTA69.db-journal"}) {
            QFile::remove(file(name));
            QFile::rename(file(name) + u".copy"_s, file(name));
        }
        QCOMPARE(start(), QString());
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM DECLARACAO"_s), QVariant(500));
    }

    // A large file is checked only when the last run found damage, or when the folder or the file alone may have been
    // copied while that lasted.
    void largeDatabase()
    {
        const QString lock = file("ZUNKELTA69.lock");
        for (const char *copied : {"", "folder", "file"}) {
            gBancoDados.execute(u"CREATE TABLE enchimento AS SELECT zeroblob(64000000)"_s);
            const qint64 id = NovoDocumento();
            EscondeLinhas(u"DEBITO_1"_s, [&] { Insere(u"DEBITO"_s, id, "In_Grupo_Tributo=02"); });
            QCOMPARE(start(), QString());
            QVERIFY(MessageBox::takeShown().isEmpty());
            if (copied == "folder"_L1) {
                QVERIFY(QFile::copy(lock, lock + u".copy"_s));
                m_lock.reset();
                QVERIFY(QFile::remove(lock) && QFile::rename(lock + u".copy"_s, lock));
            } else if (copied == "file"_L1) {
                m_lock.reset();
                QVERIFY(QFile::remove(file("ZUNKELTA69.db-journal")));
            } else {
                QVERIFY_THROWS_EXCEPTION(DatabaseError, gBancoDados.reportDamage());
            }
            MessageBox::setNextAnswer(MessageBox::Ok);
            QCOMPARE(start(), QString());
            QVERIFY(MessageBox::takeShown().value(0).contains(u"foi reparado"));
        }
    }

    // Nobody checks a large file before a new build copies its rows.
    void largeDamagedDatabaseOfEarlierBuild()
    {
        gBancoDados.execute(u"CREATE TABLE enchimento AS SELECT zeroblob(64000000)"_s);
        const qint64 id = NovoDocumento();
        for (int n = 0; n < 100; ++n)
            Insere(u"DEBITO"_s, id, "No_Pa=01/2020");
        gBancoDados.execute(u"PRAGMA user_version = 1"_s);
        damage(u"DEBITO"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QCOMPARE(start(), QString());
        const QString shown = MessageBox::takeShown().value(0);
        QVERIFY2(shown.contains(u"Documentos salvos: 1\nRegistros perdidos"), qPrintable(shown));
        QVERIFY(ExisteRegistro(u"DEBITO"_s, {}));
        QCOMPARE(start(), QString());
    }

    void laterBuild()
    {
        NovoDocumento();
        // What the program works out itself may have other columns.
        gBancoDados.execute(u"ALTER TABLE ERRO_PENDENCIA RENAME COLUMN No_Pa TO No_Periodo"_s);
        gBancoDados.execute(u"PRAGMA user_version = 1"_s);
        QCOMPARE(start(), QString());
        gBancoDados.execute(u"ALTER TABLE DEBITO ADD COLUMN Nu_Novo TEXT(3)"_s);
        gBancoDados.execute(u"UPDATE DECLARACAO SET In_Operacao = 1"_s);
        gBancoDados.execute(u"PRAGMA user_version = 1"_s);
        m_lock.reset();
        const auto contents = [&] {
            QFile banco(file("ZUNKELTA69.db"));
            return banco.open(QIODevice::ReadOnly) ? banco.readAll() : QByteArray();
        };
        const QByteArray before = contents();
        QVERIFY(start().startsWith(u"Os seus documentos estão num banco de dados de uma versão mais nova"));
        QVERIFY(contents() == before);
    }

    // The definition of a table is readable and wrong. First there is no room for the repair.
    void damagedDefinition()
    {
        NovoDocumento();
        m_lock.reset();
        QFile banco(file("ZUNKELTA69.db"));
        QVERIFY(banco.open(QIODevice::ReadWrite));
        const qint64 place = banco.readAll().indexOf("no_uf TEXT");
        QVERIFY(place > 0 && banco.seek(place) && banco.write("x") == 1);
        banco.close();
        QVERIFY(QDir().mkdir(file("NwZUNKELTA69.db_antigo")));
        const QString refused = start();
        QVERIFY2(!refused.isEmpty() && !refused.contains(u"não pôde ser reparado"), qPrintable(refused));
        QVERIFY(QDir().rmdir(file("NwZUNKELTA69.db_antigo")));
        MessageBox::setNextAnswer(MessageBox::Ok);
        QCOMPARE(start(), QString());
        QVERIFY(MessageBox::takeShown().value(0).contains(u"Não foi encontrada nenhuma perda"));
        QVERIFY(ExisteRegistro(u"CB_UF"_s, u"Co_UF = 'SP'"_s) && ExisteRegistro(u"DECLARACAO"_s, {}));
    }

    // What the user has brought up to date stays until a build has later tables, with the versions of both. Months of
    // which the build knows nothing stay in any case, and an own revenue code that it has as well is told.
    void updatedTables()
    {
        for (const bool later : {true, false}) {
            gBancoDados.execute(u"UPDATE CB_UF SET Co_UF = 'XX' WHERE Co_UF = 'AC'"_s);
            gBancoDados.execute(u"DELETE FROM CB_MENSAGENS"_s);
            gBancoDados.execute(u"INSERT OR IGNORE INTO CB_TAXA_SELIC VALUES (209901, 1)"_s);
            gBancoDados.execute(u"UPDATE TRIBUTO SET In_VSC = '1' WHERE Co_Receita = '208901'"_s);
            gBancoDados.execute(u"UPDATE HEADER_TABELAS SET Versao_Tabela = ?"_s, {later ? 900 : 2});
            gBancoDados.execute(u"UPDATE HEADER SET VersaoTabelasZunkElta = ?"_s, {later ? 900 : 2});
            gBancoDados.execute(u"PRAGMA user_version = 1"_s);
            if (!later)
                MessageBox::setNextAnswer(MessageBox::Ok);
            QCOMPARE(start(), QString());
            QCOMPARE(ExisteRegistro(u"CB_UF"_s, u"Co_UF = 'XX'"_s), later);
            QCOMPARE(ExisteRegistro(u"TRIBUTO"_s, u"In_VSC = '1'"_s), later);
            QVERIFY(ExisteRegistro(u"CB_TAXA_SELIC"_s, u"In_AnoMes = 209901"_s));
            QVERIFY(ExisteRegistro(u"CB_MENSAGENS"_s, {}));
            QCOMPARE(ExisteRegistro(u"HEADER_TABELAS, HEADER"_s,
                                    u"Versao_Tabela = 900 AND VersaoTabelasZunkElta = 900"_s), later);
            QVERIFY(!ExisteRegistro(u"HEADER_TABELAS, HEADER"_s, u"Versao_Tabela <> VersaoTabelasZunkElta"_s));
        }
        QVERIFY(MessageBox::takeShown().value(0).contains(u": 2089-01. "));
    }

    // A database of the first builds: a column less, other texts, a revenue code of the user's, another periodicity.
    void earlierTables()
    {
        const qint64 id = NovoDocumento();
        gBancoDados.execute(u"DELETE FROM DECLARACAO"_s);
        NovoDocumento(Valores("No_Nome_Empresarial=Padaria"));
        gBancoDados.execute(u"ALTER TABLE DECLARACAO DROP COLUMN In_Refis"_s);
        gBancoDados.execute(u"DELETE FROM CB_MENSAGENS"_s);
        Insere(u"TRIBUTO"_s, Valores("Co_Receita=999901, In_VSC=1"));
        gBancoDados.execute(u"UPDATE TRIBUTO SET In_Periodicidade = 'A' WHERE Co_Receita = '019001'"_s);
        for (const char *later : {
                 "DROP TRIGGER DECLARACAO_EXCLUIDA", "DROP TABLE SEQUENCIAL_EXCLUIDO",
                 "DROP TABLE PERIODICIDADE_ALTERADA"})
            gBancoDados.execute(QString::fromLatin1(later));
        gBancoDados.execute(u"PRAGMA user_version = 1"_s);
        QCOMPARE(start(), QString());
        QCOMPARE(RetornaCampo(u"DECLARACAO"_s, u"No_Nome_Empresarial || In_Refis"_s), u"Padaria0"_s);
        QVERIFY(ExisteRegistro(u"CB_MENSAGENS"_s, u"Co_Mensagem = '0991001'"_s));
        QVERIFY(ExisteRegistro(u"TRIBUTO"_s, u"Co_Receita = '999901'"_s));
        QVERIFY(ExisteRegistro(u"TRIBUTO"_s, u"Co_Receita = '019001' AND In_Periodicidade = 'A'"_s));
        QCOMPARE(NovoDocumento(), id + 2);
        QVERIFY(QFile::exists(file("ZUNKELTA69_anterior.db")));
    }

    void unusedRoom()
    {
        gBancoDados.execute(u"CREATE TABLE enchimento (x)"_s);
        gBancoDados.execute(u"INSERT INTO enchimento VALUES (zeroblob(20000000))"_s);
        gBancoDados.execute(u"DROP TABLE enchimento"_s);
        gBancoDados.execute(u"UPDATE CB_UF SET Co_UF = 'XX' WHERE Co_UF = 'AC'"_s);
        gBancoDados.close();
        QVERIFY(QFileInfo(file("ZUNKELTA69.db")).size() > 20'000'000);
        QCOMPARE(start(), QString());
        QVERIFY(QFileInfo(file("ZUNKELTA69.db")).size() < 10'000'000);
        QVERIFY(ExisteRegistro(u"CB_UF"_s, u"Co_UF = 'XX'"_s));
    }

    // What an interrupted restore leaves of a document and its copy, as state and document named: "-" stands for none.
    void interruptedRestore_data()
    {
        QTest::addColumn<int>("documento");
        QTest::addColumn<int>("copia");
        QTest::addColumn<QString>("ficam");
        QTest::newRow("copy being written") << 999 << 1 << u"documento"_s;
        QTest::newRow("copy not yet marked") << 0 << 1 << u"documento"_s;
        QTest::newRow("copy complete") << 999 << 2 << u"copia"_s;
        QTest::newRow("document already deleted") << -1 << 2 << u"copia"_s;
        QTest::newRow("copy already deleted") << 999 << -1 << u"documento"_s;
        QTest::newRow("copy of an older state") << 999 << 7 << u"documento"_s;
        QTest::newRow("nothing under way") << 0 << 0 << u"copia documento"_s;
    }
    void interruptedRestore()
    {
        QFETCH(int, documento);
        QFETCH(int, copia);
        QFETCH(QString, ficam);
        const qint64 antigo = NovoDocumento(Valores("No_Nome_Empresarial=documento"));
        const qint64 novo = NovoDocumento(Valores("No_Nome_Empresarial=copia"));
        for (const auto &[id, estado, outro] : {std::tuple(antigo, documento, novo), std::tuple(novo, copia, antigo)})
            if (estado == -1)
                gBancoDados.execute(u"DELETE FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {id});
            else if (estado > 0)
                gBancoDados.execute(u"UPDATE DECLARACAO SET In_Operacao = ?, Id_Decla_Excluida = ? "
                                    "WHERE Id_Declaracao = ?"_s, {estado, outro, id});
        QCOMPARE(start(), QString());
        QStringList names;
        for (Query row(u"SELECT * FROM DECLARACAO WHERE In_Operacao = 0 AND Id_Decla_Excluida = 0 "
                       "ORDER BY No_Nome_Empresarial"_s); row.next();)
            names.append(row.text("No_Nome_Empresarial"));
        QCOMPARE(names.join(u' '), ficam);
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM DECLARACAO"_s).toInt(), names.size());
    }

    void interruptedTableUpdate()
    {
        for (const char *sql : {"CREATE TABLE newHEADER AS SELECT * FROM HEADER",
                "CREATE TABLE newHEADER_TABELAS AS SELECT * FROM HEADER_TABELAS",
                "UPDATE HEADER SET InProcessoAtualizacaoTabelas = 1",
                "CREATE TABLE newCB_UF AS SELECT * FROM CB_UF",
                "DELETE FROM CB_UF",
                "INSERT INTO CB_UF (co_uf) VALUES ('XX')",
                "UPDATE HEADER_TABELAS SET InProcessoAtualizacao = 1, Versao_Tabela = 7 WHERE Nome_Tabela = 'CB_UF'"})
            gBancoDados.execute(QString::fromLatin1(sql));
        QCOMPARE(start(), QString());
        QVERIFY(ExisteRegistro(u"CB_UF"_s, u"co_uf = 'SP'"_s));
        QVERIFY(!ExisteRegistro(u"CB_UF"_s, u"co_uf = 'XX'"_s));
        QVERIFY(!ExisteRegistro(u"HEADER_TABELAS"_s, u"InProcessoAtualizacao = 1 OR Versao_Tabela = 7"_s));
        QCOMPARE(RetornaCampo(u"HEADER"_s, u"InProcessoAtualizacaoTabelas"_s), u"0"_s);
        QVERIFY(!ExisteRegistro(u"sqlite_master"_s, u"name LIKE 'new%'"_s));
    }

    void regionalSettings()
    {
        VerificaAmbiente(QLocale(u"pt_BR"_s));
        try {
            VerificaAmbiente(QLocale(u"en_US"_s));
            QFAIL("started");
        } catch (const Impedimento &impedimento) {
            for (const char *group : {"Moeda", "Números", "Data"})
                QVERIFY(impedimento.texto().contains(QString::fromUtf8(group)));
        }
    }
};

QTEST_MAIN(TestInicio)
#include "test_inicio.moc"
