#include "platform/forms/Fields.h"
#include "platform/forms/FocusGuard.h"
#include "platform/forms/MessageBox.h"

#include <QtTest>

// A date that must be of 2020, a closed field, another field and two buttons.
struct Form : QDialog {
    MaskField date{u"Data"_s, uR"(99\/99\/9999)"_s, this};
    NumberField closed{u"Total"_s, 2, MaxMoney, this};
    ComboField type{u"Tipo"_s, this};
    QPushButton ok{u"&Ok"_s, this}, cancel{u"&Cancelar"_s, this};
    QShortcut away{Qt::Key_F6, this, [this] { cancel.setFocus(); }};
    int asked = 0;

    Form(Qt::WindowType kind = Qt::Window)
    {
        setWindowFlags(kind);
        auto *column = new QVBoxLayout(this);
        for (QWidget *widget : std::initializer_list<QWidget *>{&date, &closed, &type, &ok, &cancel})
            column->addWidget(widget);
        closed.setEditable(false);
        type.setOptions({{u"1"_s, u"Um"_s}, {u"2"_s, u"Dois"_s}});
        date.leaving = [this] {
            ++asked;
            return date.text().endsWith(u"2020"_s);
        };
        show();
        date.setFocus();
        if (!QTest::qWaitForWindowActive(this))
            qFatal("the window does not get the focus");
    }
    void click(QWidget &widget)
    {
        QTest::mouseClick(windowHandle(), Qt::LeftButton, {}, widget.mapTo(this, widget.rect().center()));
    }
    void types(const char *keys) { QTest::keyClicks(date.editor(), QString::fromLatin1(keys)); }
};

class TestFocusGuard : public QObject {
    Q_OBJECT
    FocusGuard m_guard;
private slots:
    void refusedFieldKeepsTheFocus_data()
    {
        QTest::addColumn<std::function<void(Form &)>>("leave");
        const auto key = [](Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
            return std::function([=](Form &form) { QTest::keyClick(form.date.editor(), key, modifiers); });
        };
        QTest::newRow("Tab") << key(Qt::Key_Tab);
        QTest::newRow("Backtab") << key(Qt::Key_Backtab, Qt::ShiftModifier);
        QTest::newRow("Enter") << key(Qt::Key_Return);
        QTest::newRow("Enter of the keypad") << key(Qt::Key_Enter, Qt::KeypadModifier);
        QTest::newRow("letter of a button") << key(Qt::Key_O, Qt::AltModifier);
        QTest::newRow("key of the window") << key(Qt::Key_F6);
        QTest::newRow("click on a field") << std::function([](Form &form) { form.click(form.type); });
        QTest::newRow("click on a button") << std::function([](Form &form) { form.click(form.ok); });
    }
    void refusedFieldKeepsTheFocus()
    {
        QFETCH(std::function<void(Form &)>, leave);
        Form form;
        QSignalSpy pressed(&form.ok, &QPushButton::clicked);
        form.types("31122019");
        leave(form);
        QCOMPARE(form.asked, 1);
        QCOMPARE(FocusGuard::focusedField(), &form.date);
        QCOMPARE(static_cast<QLineEdit *>(form.date.editor())->selectedText(), u"31/12/2019"_s);
        QCOMPARE(pressed.size(), 0);
        form.date.setValue(u"31122020"_s);
        leave(form);
        QCOMPARE(form.asked, 2);
        QTRY_VERIFY(FocusGuard::focusedField() != &form.date || pressed.size() == 1);
    }
    void notAskedInVain()
    {
        Form form;
        QTest::keyClick(form.date.editor(), Qt::Key_Tab);
        QCOMPARE(FocusGuard::focusedField(), &form.type);       // the closed field is skipped
        QCOMPARE(form.asked, 0);                                // nothing was typed
        form.click(form.date);
        form.types("31122019");
        form.click(form.cancel);
        QCOMPARE(form.asked, 0);
        QVERIFY(form.cancel.hasFocus());
        form.date.setFocus();
        QVERIFY(!FocusGuard::commit());
        form.types("31122020");
        QVERIFY(FocusGuard::commit());
        QCOMPARE(static_cast<QLineEdit *>(form.date.editor())->selectedText(), u"31/12/2020"_s);
        QVERIFY(FocusGuard::commit());
        QCOMPARE(form.asked, 2);
    }
    void escapeTakesBackWhatIsTyped()
    {
        Form form(Qt::Dialog);
        form.types("31122020");
        QTest::keyClick(form.date.editor(), Qt::Key_Tab);
        form.click(form.date);
        form.types("0101");
        QTest::keyClick(form.date.editor(), Qt::Key_Escape);
        QCOMPARE(form.date.text(), u"31/12/2020"_s);
        QVERIFY(form.isVisible());
        form.types("311220200");        // the last digit is not shown
        QTest::keyClick(form.date.editor(), Qt::Key_Escape);
        QVERIFY(form.isVisible());
        QTest::keyClick(form.date.editor(), Qt::Key_Escape);
        QVERIFY(!form.isVisible());
    }
    // What is typed right after the letter of a button goes where the button leads.
    void buttonIsPressedAtOnce()
    {
        Form form;
        connect(&form.ok, &QPushButton::clicked, this, [&] { form.type.editor()->setFocus(); });
        QTest::keyClick(form.date.editor(), Qt::Key_O, Qt::AltModifier);
        QCOMPARE(FocusGuard::focusedField(), &form.type);
    }
    void letterOfNoButtonChangesNothing()
    {
        Form form;
        form.types("3112");
        QTest::keyClick(form.date.editor(), Qt::Key_1, Qt::AltModifier);
        QCOMPARE(form.date.text(), u"31/12/"_s);
        form.type.setValue(u"1"_s);
        form.type.editor()->setFocus();
        QTest::keyClick(form.type.editor(), Qt::Key_D, Qt::AltModifier);
        QCOMPARE(form.type.text(), u"Um"_s);
    }
    // A date opens the field behind it, which is clicked at once.
    void whatIsTypedOpensTheClickedField()
    {
        Form form;
        connect(&form.date, &Field::entered, this, [&] { form.closed.setEditable(true); });
        form.types("31122020");
        form.click(form.closed);
        QCOMPARE(FocusGuard::focusedField(), &form.closed);
    }
    // After a message the focus moves on before the window is active again.
    void messageOnTheWay()
    {
        Form form;
        QDialog message;
        form.closed.setEditable(true);
        form.closed.leaving = [&] {
            message.show();
            return QTest::qWaitForWindowActive(&message);
        };
        form.click(form.closed);
        QTest::keyClicks(form.closed.editor(), u"1500"_s);
        QTest::keyClick(form.closed.editor(), Qt::Key_Return);
        message.close();
        form.activateWindow();
        QTRY_COMPARE(FocusGuard::focusedField(), &form.type);
        QCOMPARE(form.closed.text(), u"1.500,00"_s);
    }
    // The first click closes it, and its command may show a message just then.
    void doubleClickInAMenu()
    {
        Form form;
        QMenu menu(&form);
        QSignalSpy chosen(menu.addAction(u"Gravar"_s), &QAction::triggered);
        menu.popup(form.pos());
        QVERIFY(QTest::qWaitForWindowExposed(&menu));
        for (int click = 0; click < 2; ++click)
            QTest::mouseClick(menu.windowHandle(), Qt::LeftButton, {}, menu.rect().center());
        QCOMPARE(chosen.size(), 1);
    }
    void checkLeadsElsewhere()
    {
        Form form;
        form.date.leaving = [&] {
            form.ok.setFocus();
            return true;
        };
        form.types("31122020");
        QTest::keyClick(form.date.editor(), Qt::Key_Return);
        QVERIFY(form.ok.hasFocus());
    }
    void defaultButtonOfADialog()
    {
        Form form(Qt::Dialog);
        form.ok.setDefault(true);
        form.type.setEditable(false);
        connect(&form.date, &Field::entered, this, [&] { form.type.setEditable(true); });
        QSignalSpy pressed(&form.ok, &QPushButton::clicked);
        form.types("31122020");
        QTest::keyClick(form.date.editor(), Qt::Key_Return);
        QCOMPARE(FocusGuard::focusedField(), &form.type);
        QCOMPARE(pressed.size(), 0);
        // From an open list Enter only takes the choice.
        auto *list = static_cast<QComboBox *>(form.type.editor());
        list->showPopup();
        QTest::keyClicks(list->view(), u"dois"_s);
        QTest::keyClick(list->view(), Qt::Key_Return);
        QCOMPARE(form.type.text(), u"Dois"_s);
        QCOMPARE(pressed.size(), 0);
        QVERIFY(form.ok.hasFocus());
        QTest::keyClick(&form.ok, Qt::Key_Return);
        QCOMPARE(pressed.size(), 1);
        form.type.editor()->setFocus();
        QTest::keyClick(form.type.editor(), Qt::Key_Return);
        QCOMPARE(pressed.size(), 2);
    }
    // The earlier choice must not pass for what was typed.
    void whatNoListHas()
    {
        Form form;
        form.type.setValue(u"1"_s);
        form.type.editor()->setFocus();
        QTest::keyClicks(form.type.editor(), u"tr"_s);
        QTest::qWait(1600);         // a pause ends a search
        MessageBox::setNextAnswer(MessageBox::Ok);
        QTest::keyClick(form.type.editor(), Qt::Key_Return);
        QCOMPARE(MessageBox::takeShown().size(), 1);
        QCOMPARE(FocusGuard::focusedField(), &form.type);
        QTest::keyClicks(form.type.editor(), u"do"_s);
        QTest::keyClick(form.type.editor(), Qt::Key_Tab);
        QVERIFY(form.ok.hasFocus());
        QCOMPARE(form.type.text(), u"Dois"_s);
        // Nor does the entry that stands out in the open list.
        auto *list = static_cast<QComboBox *>(form.type.editor());
        form.type.setValue(QVariant());
        list->setFocus();
        list->showPopup();
        QTest::keyClicks(list->view(), u"tr"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QTest::keyClick(list->view(), Qt::Key_Return);
        QCOMPARE(MessageBox::takeShown().size(), 1);
        QVERIFY(form.type.isEmpty());
    }
};

QTEST_MAIN(TestFocusGuard)
#include "test_focus_guard.moc"
