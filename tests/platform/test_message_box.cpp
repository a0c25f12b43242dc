#include "platform/forms/MessageBox.h"

#include <QDialogButtonBox>
#include <QProxyStyle>
#include <QtTest>

// Types into the box that is open, a key each so many milliseconds, until it closes.
static int type(const QString &keys, int pause, int style = MessageBox::Error)
{
    int typed = 0;
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, [&] {
        QWidget *box = QApplication::activeModalWidget();
        if (box && typed < keys.size()) {
            const QChar key = keys[typed++];
            QTest::keyClick(box->windowHandle(), key == u'\n' ? Qt::Key_Return : Qt::Key(key.unicode()));
        } else if (box) {
            static_cast<QDialog *>(box)->reject();
        }
    });
    timer.start(pause);
    MessageBox::show(u"Desistir do que foi digitado?"_s, style);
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
        // A letter answers, except where that cannot be undone.
        QCOMPARE(type(u"SI"_s, 700, MessageBox::QuestionYesNo), 1);
        QCOMPARE(type(u"SI"_s, 700, MessageBox::QuestionYesNo | MessageBox::SecondDefault), 2);
    }

    // Enter gives the first answer, or the one that a box names, also where the desktop puts the last button first.
    void defaultAnswer()
    {
        struct Desktop : QProxyStyle {
            int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                          QStyleHintReturn *answer) const override
            {
                return hint == SH_DialogButtonLayout ? int(QDialogButtonBox::GnomeLayout)
                                                     : QProxyStyle::styleHint(hint, option, widget, answer);
            }
        };
        qApp->setStyle(new Desktop);
        for (const auto &[style, answer] :
             {std::pair(MessageBox::QuestionYesNo + 0, MessageBox::Yes),
              std::pair(MessageBox::QuestionYesNo | MessageBox::SecondDefault, MessageBox::No)}) {
            QTimer::singleShot(700, this, [] {
                QTest::keyClick(QApplication::activeModalWidget()->windowHandle(), Qt::Key_Return);
            });
            QCOMPARE(MessageBox::show(u"Criar o documento?"_s, style), int(answer));
        }
    }

    void theFirstAnswerHolds()
    {
        QTimer::singleShot(700, this, [] {
            QWindow *box = QApplication::activeModalWidget()->windowHandle();
            QTest::keyClick(box, Qt::Key_Escape);
            QTest::keyClick(box, Qt::Key_Return);
        });
        QCOMPARE(MessageBox::show(u"Excluir a linha?"_s, MessageBox::QuestionYesNo), int(MessageBox::No));
    }

    // What is pressed behind a box comes too early until its answer has had effect.
    void pressedBehind()
    {
        QPushButton behind(u"Fechar"_s);
        int pressed = 0;
        connect(&behind, &QPushButton::pressed, this, [&] { ++pressed; });
        behind.show();
        QVERIFY(QTest::qWaitForWindowExposed(&behind));
        const auto press = [&] { QTest::mouseClick(behind.windowHandle(), Qt::LeftButton); };
        QTimer::singleShot(100, this, [&] {
            QApplication::activeModalWidget()->findChild<QPushButton *>()->click();
            press();
        });
        MessageBox::show(u"Data inválida"_s, MessageBox::Error);
        QCOMPARE(pressed, 0);
        press();
        QCOMPARE(pressed, 1);
    }

    // A file gets its type, whatever is typed, and is not replaced unasked.
    void saveFile()
    {
        const QTemporaryDir folder;
        const QString typed = folder.filePath(u"S.A"_s), file = typed + u".pdf"_s;
        QVERIFY(QFile(file).open(QIODevice::WriteOnly));
        QString offered;
        int questions = 0;
        QTimer timer;
        connect(&timer, &QTimer::timeout, this, [&] {
            auto *window = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            if (auto *name = window ? window->findChild<QLineEdit *>(u"fileNameEdit"_s) : nullptr) {
                if (offered.isEmpty())
                    offered = name->text();
                name->setText(typed);
                QTest::keyClick(name, Qt::Key_Return);
            } else if (window) {        // refused once, then allowed
                window->findChildren<QPushButton *>()[questions++ == 0 ? 1 : 0]->click();
            }
        });
        timer.start(50);
        QCOMPARE(MessageBox::saveFile(u"Salvar"_s, u"A/B: 15/03/2021"_s, u"pdf"_s), file);
        QCOMPARE(questions, 2);
        QCOMPARE(offered, u"A-B- 15-03-2021.pdf"_s);
    }
};

QTEST_MAIN(TestMessageBox)
#include "test_message_box.moc"
