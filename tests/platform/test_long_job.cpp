#include "platform/data/Database.h"
#include "platform/forms/LongJob.h"

#include <QtTest>

class TestLongJob : public QObject {
    Q_OBJECT

private slots:
    // Whatever window is meant: nothing can be started, altered or closed until the job has ended.
    void onlyGivingUpHasAnEffect()
    {
        QPushButton other(u"Outro trabalho"_s);
        QSignalSpy started(&other, &QPushButton::clicked);
        other.show();
        for (const LongJob::Ending ending : {LongJob::RunsToItsEnd, LongJob::CanBeGivenUp}) {
            LongJob job(u"Trabalho"_s, u"Trabalhando"_s, ending);
            QWidget *window = QApplication::activeModalWidget();
            QVERIFY(window);
            for (QWidget *pressed : {static_cast<QWidget *>(&other), window}) {
                QTest::keyClick(pressed, Qt::Key_Return);
                QTest::keyClick(pressed, Qt::Key_Space);
                QTest::mouseClick(pressed, Qt::LeftButton);
            }
            QVERIFY(job.reach(10));
            // A question of the job is answered as always.
            QDialog question(window);
            QTimer::singleShot(0, &question, [&] { QTest::keyClick(&question, Qt::Key_Escape); });
            question.exec();
            QVERIFY(job.reach(20));
            QTest::keyClick(window, Qt::Key_Escape);
            QVERIFY(window->isVisible());
            QCOMPARE(job.reach(30), ending == LongJob::RunsToItsEnd);
        }
        QVERIFY(started.isEmpty());
        QTest::mouseClick(&other, Qt::LeftButton);
        QCOMPARE(started.count(), 1);
    }

    void theBarMovesDuringOneStatement()
    {
        Database database;
        database.open(u":memory:"_s);
        QProgressBar bar;
        bar.show();
        const LongJob job(&bar);
        QSignalSpy moved(&bar, &QProgressBar::valueChanged);
        database.execute(u"WITH RECURSIVE c(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM c WHERE i < 3000000) "
                         "SELECT max(i) FROM c"_s);
        QVERIFY(moved.count() > 1);
    }
};

QTEST_MAIN(TestLongJob)
#include "test_long_job.moc"
