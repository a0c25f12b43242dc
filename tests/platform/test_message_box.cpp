#include "platform/forms/MessageBox.h"

#include <QtTest>

// Types into the box that is open, a key each so many milliseconds, until it closes.
static int type(const QString &keys, int pause)
{
    int typed = 0;
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, [&] {
        QWidget *box = QApplication::activeModalWidget();
        if (box && typed < keys.size())
            QTest::keyClick(box->windowHandle(), keys[typed++] == u'\n' ? Qt::Key_Return : Qt::Key_5);
        else if (box)
            static_cast<QDialog *>(box)->reject();
    });
    timer.start(pause);
    MessageBox::show(u"O CNPJ informado é inválido."_s, MessageBox::Error);
    return typed;
}

class TestMessageBox : public QObject {
    Q_OBJECT
private slots:
    void typedAhead()
    {
        QCOMPARE(type(u"\n25\n5\n\n"_s, 100), 7);      // all of it, and the box is still open
        QCOMPARE(type(u"\n\n\n"_s, 700), 1);
        QCOMPARE(type(u"5\n"_s, 700), 2);
    }
};

QTEST_MAIN(TestMessageBox)
#include "test_message_box.moc"
