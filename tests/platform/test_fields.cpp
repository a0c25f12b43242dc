#include "platform/forms/Fields.h"

#include <QtTest>

// "<" is Backspace, ">" Delete, "[" Home, "]" End, "{" and "}" are the arrows.
static void type(QWidget *editor, const QString &keys)
{
    static const QHash<QChar, Qt::Key> special{{u'<', Qt::Key_Backspace}, {u'>', Qt::Key_Delete}, {u'[', Qt::Key_Home},
                                               {u']', Qt::Key_End}, {u'{', Qt::Key_Left}, {u'}', Qt::Key_Right}};
    for (QChar key : keys)
        if (special.contains(key))
            QTest::keyClick(editor, special[key]);
        else
            QTest::keyClick(editor, key.toLatin1());
}

class TestFields : public QObject {
    Q_OBJECT
private slots:
    void masks_data()
    {
        QTest::addColumn<QString>("mask");
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("keys");
        QTest::addColumn<QString>("shown");
        QTest::addColumn<QString>("value");
        const QString cnpj = uR"(99\.999\.999\/9999\-99)"_s, date = uR"(99\/99\/9999)"_s;
        const QString branch = uR"(\1\1\.\2\2\2\.\3\3\3\/9999\-99)"_s;
        const QString process = uR"(99999\.999999\/99\-99;99999\.999999\/9999\-99)"_s;
        QTest::newRow("literals appear") << cnpj << "" << "112" << "11.2" << "112";
        QTest::newRow("next literal at once") << cnpj << "" << "11222" << "11.222." << "11222";
        QTest::newRow("only digits") << date << "" << "3a1-1/2" << "31/12/" << "3112";
        QTest::newRow("full") << date << "" << "311220201" << "31/12/2020" << "31122020";
        QTest::newRow("Backspace passes over literals") << date << "" << "3112<<" << "31/" << "31";
        QTest::newRow("Delete passes over literals") << date << "31122020" << "[}}>" << "31/22/020" << "3122020";
        QTest::newRow("typed over what is selected") << date << "31122020" << "01" << "01/" << "01";
        QTest::newRow("typed over when full") << date << "31122020" << "]{{{{19" << "31/12/1920" << "31121920";
        QTest::newRow("fixed root") << branch << "" << "000191" << "11.222.333/0001-91" << "000191";
        QTest::newRow("root stays") << branch << "0001" << "]<<<<<" << "11.222.333/" << "";
        QTest::newRow("whole number in a fixed root") << branch << "11222333000191" << "]<" << "11.222.333/0001-9" << "00019";
        QTest::newRow("any character") << uR"(99&&\/9)"_s << "" << "12Ab3" << "12Ab/3" << "12Ab3";
        QTest::newRow("several masks") << process << "" << "12345678901234567" << "12345678901234567" << "12345678901234567";
    }
    void masks()
    {
        QFETCH(QString, mask);
        QFETCH(QString, before);
        QFETCH(QString, keys);
        MaskField field(u"Campo"_s, mask);
        field.setValue(before);
        field.show();
        field.setFocus();
        QVERIFY(QTest::qWaitForWindowActive(&field));
        type(field.editor(), keys);
        QTEST(static_cast<QLineEdit *>(field.editor())->text(), "shown");
        QTEST(field.value().toString(), "value");
    }
};

QTEST_MAIN(TestFields)
#include "test_fields.moc"
