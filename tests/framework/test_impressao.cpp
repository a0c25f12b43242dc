#include "framework/impressao.h"

#include "support/Banco.h"

class TestImpressao : public QObject {
    Q_OBJECT
    Banco m_banco;

private slots:
    void quebraTexto_data()
    {
        QTest::addColumn<QString>("texto");
        QTest::addColumn<QStringList>("linhas");
        QTest::newRow("fits") << u" cinco letras "_s << QStringList{u"cinco letras"_s};
        QTest::newRow("at the last blank") << u"cinco letras mais"_s << QStringList{u"cinco letras"_s, u"mais"_s};
        QTest::newRow("long word") << u"inconstitucionalidade"_s << QStringList{u"inconstitucio"_s, u"nalidade"_s};
        QTest::newRow("forced") << u"um##dois"_s << QStringList{u"um"_s, u"dois"_s};
    }
    void quebraTexto()
    {
        QFETCH(QString, texto);
        QTEST(QuebraTexto(texto, 13), "linhas");
    }

    // A job that breaks off must not leave a file that looks like a finished one.
    void arquivo()
    {
        const QString file = m_banco.pasta() + u"/job.pdf"_s;
        const auto job = [&](bool finish) {
            Printer printer(u"job"_s, file);
            printer.print(u"text"_s);
            QVERIFY(printer.x == 0 && printer.y > 0.5);
            printer.newPage();
            QCOMPARE(printer.y, 0);
            if (finish)
                printer.finish();
        };
        job(false);
        QVERIFY(!QFile::exists(file));
        job(true);
        QVERIFY(QFile::exists(file));
    }
};

QTEST_MAIN(TestImpressao)
#include "test_impressao.moc"
