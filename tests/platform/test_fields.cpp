/*
 * Drives the input fields by simulated keys and checks what they show, what value they give and
 * when they let the user leave. The _data methods hold the rows and the method of the same name
 * runs once for each. Keys go to field.editor() through one of the two type() helpers; leave()
 * then tells whether the entry is accepted, and giveUp() takes it back. A refused entry opens a
 * message box, whose answer must be queued before leave() is called. The later tests bind fields
 * to a DataControl and check that only the user's typing, and not a new mask or list, starts a
 * change of the row.
 */
#include "platform/forms/Fields.h"
#include "platform/forms/FlowLayout.h"
#include "support/Banco.h"

#include <QClipboard>

// "<" is Backspace, ">" Delete, "[" Home, "]" End, "^" Shift, "{" and "}" are the arrows.
static void type(QWidget *editor, const QString &keys)
{
    // These signs cannot be typed as text through this helper. Shift is pressed alone and does not
    // modify the key after it.
    static const QHash<QChar, Qt::Key> special{{u'<', Qt::Key_Backspace}, {u'>', Qt::Key_Delete}, {u'[', Qt::Key_Home},
                                               {u']', Qt::Key_End}, {u'{', Qt::Key_Left}, {u'}', Qt::Key_Right},
                                               {u'^', Qt::Key_Shift}};
    for (QChar key : keys)
        if (special.contains(key))
            QTest::keyClick(editor, special[key]);
        else
            QTest::keyClick(editor, key.toLatin1());
}

// Letters that no key of QTest has
static void type(const Field &field, const QString &text)
{
    for (QChar c : text) {
        // The key code is 0 and only the text carries the letter. No sign has a special meaning
        // here, so "[" arrives as itself.
        QKeyEvent press(QEvent::KeyPress, 0, Qt::NoModifier, c);
        QCoreApplication::sendEvent(field.editor(), &press);
    }
}

class TestFields : public QObject {
    Q_OBJECT
    Banco m_banco;
private slots:
    void masks_data()
    {
        QTest::addColumn<QString>("mask");
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("keys");
        QTest::addColumn<QString>("shown");
        QTest::addColumn<QString>("value");
        // In a mask 9 takes a digit and a backslash makes the next character a literal.
        const QString cnpj = uR"(99\.999\.999\/9999\-99)"_s, date = uR"(99\/99\/9999)"_s;
        // The root is made of literal digits, which nevertheless count in the value as soon as
        // something follows them.
        const QString branch = uR"(\1\1\.\2\2\2\.\3\3\3\/9999\-99)"_s;
        // A semicolon separates masks for numbers of different length, here 15 and 17 digits.
        const QString process = uR"(99999\.999999\/99\-99;99999\.999999\/9999\-99)"_s;
        QTest::newRow("literals appear") << cnpj << "" << "112" << "11.2" << "112";
        QTest::newRow("next literal at once") << cnpj << "" << "11222" << "11.222." << "11222";
        // The letter and the hyphen are dropped, and the slash after 12 appears by itself.
        QTest::newRow("only digits") << date << "" << "3a1-12" << "31/12/" << "3112";
        // A separator typed early fills its group with zeros: "1/" becomes "01/".
        QTest::newRow("day and month of one digit") << date << "" << "1/4/2021" << "01/04/2021" << "01042021";
        QTest::newRow("day and month with points") << date << "" << "1.4.2021" << "01/04/2021" << "01042021";
        // The same filling for four places: the hyphen after "/1" makes it "/0001-".
        QTest::newRow("separators typed, too") << cnpj << "" << "11.222.333/1-81" << "11.222.333/0001-81"
            << "11222333000181";
        QTest::newRow("full") << date << "" << "311220201" << "31/12/2020" << "31122020";
        // The digit that did not fit is remembered though not shown, so Backspace takes back that
        // one and leaves the year whole.
        QTest::newRow("one digit too many taken back") << date << "" << "311220201<" << "31/12/2020" << "31122020";
        // From "31/12/" the first Backspace removes the 2 and the second the 1, without stopping
        // at the slash.
        QTest::newRow("Backspace passes over literals") << date << "" << "3112<<" << "31/" << "31";
        // The cursor stands before the first slash. Delete removes the 1 behind it and the digits
        // left, 3122020, move up through the mask.
        QTest::newRow("Delete passes over literals") << date << "31122020" << "[}}>" << "31/22/020" << "3122020";
        // Getting the focus selects the whole text, so in rows with a value the first digit
        // replaces it unless a key moves the cursor first.
        QTest::newRow("typed over what is selected") << date << "31122020" << "01" << "01/" << "01";
        // Four places from the end, 19 overwrites the first 20 of 2020 instead of being refused
        // for lack of room.
        QTest::newRow("typed over when full") << date << "31122020" << "]{{{{19" << "31/12/1920" << "31121920";
        // A refused key must not delete the selection.
        QTest::newRow("refused over a selection") << date << "31122020" << "a" << "31/12/2020" << "31122020";
        QTest::newRow("typed over a fixed root") << branch << "000191" << "10" << "11.222.333/10" << "1122233310";
        QTest::newRow("fixed root") << branch << "" << "000191" << "11.222.333/0001-91" << "11222333000191";
        // Who types the fixed digits again means the whole number; the root is not put in front a
        // second time.
        QTest::newRow("fixed root typed again") << branch << "000191" << "11222333000272" << "11.222.333/0002-72"
            << "11222333000272";
        // Four digits can be removed and the fifth Backspace finds only the root. A root alone
        // gives an empty value.
        QTest::newRow("root stays") << branch << "0001" << "]<<<<<" << "11.222.333/" << "";
        QTest::newRow("whole number in a fixed root") << branch << "11222333000191" << "]<" << "11.222.333/0001-9"
            << "1122233300019";
        // A stored number of another root is shown as it is, not forced under the root of the
        // mask.
        QTest::newRow("whole number of another root") << branch << "44555666000181" << "" << "44.555.666/0001-81"
            << "44555666000181";
        // Typing over it brings back the root that the mask prescribes.
        QTest::newRow("typed over another root") << branch << "44555666000181" << "0001" << "11.222.333/0001-"
            << "112223330001";
        QTest::newRow("any character") << uR"(99&&\/9)"_s << "" << "12Ab3" << "12Ab/3" << "12Ab3";
        // While typing, the length is not yet known, so the digits stay without separators.
        QTest::newRow("several masks") << process << "" << "12345678901234567" << "12345678901234567"
            << "12345678901234567";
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
        // The selection made on focus needs an active window.
        QVERIFY(QTest::qWaitForWindowActive(&field));
        type(field.editor(), keys);
        QTEST(static_cast<QLineEdit *>(field.editor())->text(), "shown");
        QTEST(field.value().toString(), "value");
    }
    void masksByLength()
    {
        MaskField field(u"Processo"_s, uR"(99999\.999999\/99\-99;99999\.999999\/9999\-99)"_s);
        field.setValue(u"123456789012345"_s);
        QCOMPARE(field.text(), u"12345.678901/23-45"_s);
        field.setValue(u"12345678901234567"_s);
        QCOMPARE(field.text(), u"12345.678901/2345-67"_s);
        // 16 digits fit neither the mask of 15 nor that of 17, so they are shown bare.
        field.setValue(u"1234567890123456"_s);
        QCOMPARE(field.text(), u"1234567890123456"_s);
    }
    // What does not fit is told; only zeros in front don't count.
    void completeNumbers_data()
    {
        QTest::addColumn<QString>("mask");
        QTest::addColumn<QString>("keys");
        QTest::addColumn<QString>("value");
        QTest::addColumn<bool>("accepted");
        // Eleven digits for ten places: the zero in front is dropped and the last digit moves in.
        QTest::newRow("zeros in front") << u"9999999999"_s << u"01300012345"_s << u"1300012345"_s << true;
        QTest::newRow("too long") << u"9999999999"_s << u"13000123456"_s << u"1300012345"_s << false;
        // In a date the zero in front belongs to the day, so the ninth digit counts as one too
        // many.
        QTest::newRow("too long a date") << uR"(99\/99\/9999)"_s << u"010420211"_s << u"01042021"_s << false;
        // The places of a 0 mask are filled with zeros on leaving, but only if something was
        // typed.
        QTest::newRow("zeros left out") << u"0000"_s << u"12"_s << u"0012"_s << true;
        QTest::newRow("with its check digit") << u"0000"_s << u"0278-3"_s << u"0278"_s << false;
        QTest::newRow("nothing typed") << u"0000"_s << QString() << QString() << true;
    }
    void completeNumbers()
    {
        QFETCH(QString, mask);
        QFETCH(QString, keys);
        QFETCH(bool, accepted);
        MaskField field(u"Conta"_s, mask);
        type(field.editor(), keys);
        for (int time = 0; time < 2; ++time) {          // Enter once more does not accept it
            if (!accepted)
                MessageBox::setNextAnswer(MessageBox::Ok);
            // The digit that did not fit must stay remembered after the message; otherwise the
            // second Enter would accept the cut number.
            QCOMPARE(field.leave(), accepted);
            QTEST(field.value().toString(), "value");
        }
        QCOMPARE(MessageBox::waitingAnswers(), 0);
    }
    void numbers_data()
    {
        QTest::addColumn<int>("decimals");
        QTest::addColumn<double>("before");
        QTest::addColumn<QString>("keys");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("shown");
        QTest::addColumn<double>("value");
        // "typed" is the text while the field has the focus, "shown" the text after leaving it,
        // with points between thousands and all decimals.
        QTest::newRow("point for comma") << 2 << 0. << "1234.5" << "1234,5" << "1.234,50" << 1234.5;
        QTest::newRow("points between thousands") << 2 << 0. << "1.234.567,89" << "1234567,89" << "1.234.567,89"
            << 1234567.89;
        // After "1,234" the 4 is a third decimal and is not shown. The second comma reveals
        // thousands, and the 4 has to come back.
        QTest::newRow("commas between thousands") << 2 << 0. << "1,234,567.89" << "1234567,89" << "1.234.567,89"
            << 1234567.89;
        // No group of thousands follows a lone zero, so the point is a comma and the 5 is dropped.
        QTest::newRow("no thousands") << 2 << 0. << "0.125" << "0,12" << "0,12" << 0.12;
        // Four digits stand before the point, which therefore cannot separate thousands.
        QTest::newRow("too many digits for a group") << 2 << 0. << "1234.567" << "1234,56" << "1.234,56" << 1234.56;
        // The 0,00 of an empty amount disappears at the first digit, wherever the cursor stands.
        QTest::newRow("a zero gives way") << 2 << 0. << "]1500" << "1500" << "1.500,00" << 1500.;
        QTest::newRow("a zero gives way amid") << 2 << 0. << "[}}1.500" << "1500" << "1.500,00" << 1500.;
        QTest::newRow("a typed zero stays") << 2 << 0. << "0.005" << "0,00" << "0,00" << 0.;
        QTest::newRow("no sign, no letter") << 2 << 0. << "-1e2 3" << "123" << "123,00" << 123.;
        QTest::newRow("one comma") << 2 << 0. << "1,,5," << "1,5" << "1,50" << 1.5;
        // A comma typed in front of the comma only steps over it. Delete then removes the 3 and
        // the 5 takes its place.
        QTest::newRow("comma before the comma") << 2 << 12.34 << "[}},>5" << "12,54" << "12,54" << 12.54;
        // Behind the comma digits overwrite, as both decimals are already there.
        QTest::newRow("decimals typed over") << 2 << 12.34 << "[}}}56" << "12,56" << "12,56" << 12.56;
        // A comma with three digits stays a comma, whereas "1.500" is read as thousands.
        QTest::newRow("no third decimal") << 2 << 0. << "1,234" << "1,23" << "1,23" << 1.23;
        QTest::newRow("point taken back") << 2 << 0. << "15.<000,00" << "15000,00" << "15.000,00" << 15000.;
        // After the 1 a comma would leave five decimals, so it is refused and only the 7 goes in.
        QTest::newRow("comma before too many digits") << 2 << 0. << "123456[},7" << "1723456" << "1.723.456,00"
            << 1723456.;
        // Zeros beyond the decimals allowed do not change the amount and may be typed; the 5 in
        // the next row would change it.
        QTest::newRow("whole number") << 0 << 0. << "2.113,00" << "2113,00" << "2.113" << 2113.;
        QTest::newRow("not whole") << 0 << 0. << "12.5" << "12," << "12" << 12.;
        QTest::newRow("one decimal") << 1 << 0. << "1.55" << "1,5" << "1,5" << 1.5;
        QTest::newRow("zeros beyond one decimal") << 1 << 0. << "2.113,00" << "2113,00" << "2.113,0" << 2113.;
        QTest::newRow("a digit that did not fit taken back") << 2 << 0. << "12,345<" << "12,34" << "12,34" << 12.34;
        QTest::newRow("thousands before one decimal") << 1 << 0. << "1.500" << "1500" << "1.500,0" << 1500.;
        QTest::newRow("greatest amount") << 2 << 0. << "999999999999,999" << "999999999999,99" << "999.999.999.999,99"
            << 999999999999.99;
        QTest::newRow("emptied") << 2 << 5. << "<" << "" << "0,00" << 0.;
        // Leaving without typing does not round the value to the two decimals shown: four are
        // kept.
        QTest::newRow("only looked at") << 2 << 0.12345 << "" << "0,12" << "0,12" << 0.1235;
    }
    void numbers()
    {
        QFETCH(int, decimals);
        QFETCH(double, before);
        QFETCH(QString, keys);
        QWidget window;
        NumberField field(u"Valor"_s, decimals, MaxMoney, &window);
        QLineEdit next(&window);
        field.setValue(before);
        window.show();
        field.setFocus();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        type(field.editor(), keys);
        QTEST(field.text(), "typed");
        // Moving the focus to the second editor is what makes the field format its text.
        next.setFocus();
        QTEST(field.text(), "shown");
        QTEST(field.value().toDouble(), "value");
    }
    // A digit that does not fit is told, for it changes the amount: who types "1,234" may mean a thousand.
    void numbersTooLong_data()
    {
        QTest::addColumn<QString>("keys");
        QTest::addColumn<bool>("accepted");
        QTest::newRow("third decimal") << u"1,234"_s << false;
        // A refused key must not clear the memory of the digit that was dropped.
        QTest::newRow("third decimal, then a key that is refused") << u"1,234[,"_s << false;
        QTest::newRow("commas between thousands") << u"1,234.56"_s << true;
        // The surplus comma changes no amount, so nothing is told.
        QTest::newRow("a comma too many") << u"12,34,"_s << true;
        QTest::newRow("four digits in a group") << u"1.2345"_s << false;
        QTest::newRow("above the maximum") << u"5000,00"_s << false;
        QTest::newRow("typed anew") << u"5000[>>>50"_s << true;
    }
    void numbersTooLong()
    {
        QFETCH(QString, keys);
        QFETCH(bool, accepted);
        // Keys that begin with 5 get a maximum of 999,99, so 5000,00 is too much; the others get
        // the general maximum.
        NumberField field(u"Percentual"_s, 2, keys.startsWith(u'5') ? Money::fromCents(99999) : MaxMoney);
        type(field.editor(), keys);
        for (int time = 0; time < 2; ++time) {          // Enter once more does not accept it
            if (!accepted)
                MessageBox::setNextAnswer(MessageBox::Ok);
            QCOMPARE(field.leave(), accepted);
        }
        QCOMPARE(MessageBox::waitingAnswers(), 0);
    }
    void combos_data()
    {
        QTest::addColumn<QString>("keys");
        QTest::addColumn<QString>("value");
        QTest::newRow("several letters") << "mar" << "03";
        // Shift arrives as a key of its own between the letters and must not end the search.
        QTest::newRow("capital letters") << "^M^A^R" << "03";
        QTest::newRow("accents left out") << "agua" << "08";
        QTest::newRow("what fits nothing") << "maxr" << "00";
        // The second m is no part of a word but goes on to the next entry with that letter, from
        // Março to Maio.
        QTest::newRow("the same letter again") << "mm" << "05";
        QTest::newRow("emptied") << "mar<" << "00";
        // Found by the label 1150-03 without its hyphen. 115002 begins alike, so the last digit
        // decides.
        QTest::newRow("code without its hyphen") << "115003" << "115003";
        QTest::newRow("code with its hyphen") << "1150-03" << "115003";
        QTest::newRow("unknown code") << "115009" << "00";
        // The number 2 is preferred to 20 and 2024, which merely begin with it.
        QTest::newRow("one digit of two") << "2" << "02";
        QTest::newRow("two digits") << "20" << "20";
        // No entry begins with 24, so it is taken as the end of 2024.
        QTest::newRow("two digits of a year") << "24" << "2024";
        // Março has no digit in its label; the code 03 is what matches.
        QTest::newRow("number of a month") << "3" << "03";
        QTest::newRow("number of a month with its zero") << "05" << "05";
    }
    void combos()
    {
        QFETCH(QString, keys);
        ComboField field(u"Mês"_s);
        field.setEmptyCode(u"00"_s);
        field.setOptions({{u"01"_s, u"Janeiro"_s}, {u"03"_s, u"Março"_s}, {u"05"_s, u"Maio"_s}, {u"08"_s, u"Água"_s},
                          {u"115002"_s, u"1150-02 - Câmbio"_s}, {u"115003"_s, u"1150-03 - Seguro"_s},
                          {u"20"_s, u"20"_s}, {u"02"_s, u"02"_s}, {u"2024"_s, u"2024"_s}});
        QSignalSpy edited(&field, &Field::edited);
        type(field.editor(), keys);
        QTEST(field.value().toString(), "value");
        // Even keys that lead to no entry count as an edit by the user.
        QVERIFY(!edited.isEmpty());
        // An open list follows the same rules, and Tab takes what it leads to.
        auto *combo = static_cast<QComboBox *>(field.editor());
        field.setValue(u"00"_s);
        field.show();
        combo->showPopup();
        type(combo->view(), keys);
        QTest::keyClick(combo->view(), Qt::Key_Tab);
        QVERIFY(!combo->view()->isVisible());
        QTEST(field.value().toString(), "value");
        // The wheel over a closed list must not change the choice unnoticed.
        QWheelEvent wheel({5, 5}, {5, 5}, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(field.editor(), &wheel);
        QTEST(field.value().toString(), "value");
    }
    void choiceIsCompleteWhenTheSearchEnds()
    {
        QWidget window;
        ComboField field(u"Tipo"_s, &window);
        field.setOptions({{u"1"_s, u"Empregado"_s}, {u"2"_s, u"Empregado Doméstico"_s}, {u"3"_s, u"Titular"_s}});
        field.setValue(u"3"_s);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        field.setFocus();
        QStringList entered;
        // Collects the values at each entered signal, to show that a search reports its result
        // only at the end.
        connect(&field, &Field::entered, this, [&] { entered.append(field.value().toString()); });
        type(field.editor(), u"x"_s);
        QCOMPARE(field.value().toString(), u"3"_s);
        // "empregado" leads to an entry for a moment; the x makes it fail, and the value before
        // the search returns.
        type(field.editor(), u"empregadox"_s);          // no entry: neither the first that began so
        QCOMPARE(field.value().toString(), u"3"_s);
        // After a failed search there is nothing to give up.
        QVERIFY(!field.giveUp());
        type(field.editor(), u"<empregado"_s);
        QVERIFY(field.giveUp());
        QCOMPARE(field.value().toString(), u"3"_s);
        type(field.editor(), u"empregado d"_s);
        QCOMPARE(field.text(), u"Empregado Doméstico"_s);
        QCOMPARE(entered, QStringList());
        // Exactly one signal, with the final choice: the plain Empregado passed on the way is not
        // reported. An arrow key below reports at once.
        QTRY_COMPARE(entered, QStringList{u"2"_s});
        QTest::keyClick(field.editor(), Qt::Key_Up);
        QCOMPARE(entered.last(), u"1"_s);
        field.setValue(u"2"_s);
        type(field.editor(), u"empregado"_s);           // whole, though the present one begins so, too
        QCOMPARE(field.text(), u"Empregado"_s);
    }
    void listOpenedAmidACode()
    {
        ComboField field(u"Ano"_s);
        field.setOptions({{u"1999"_s, u"1999"_s}, {u"2019"_s, u"2019"_s}, {u"2021"_s, u"2021"_s}});
        field.show();
        auto *combo = static_cast<QComboBox *>(field.editor());
        // "20" is typed before the list opens. "19" continues it to 2019 and does not start anew,
        // which would suit 1999; the whole year typed again leads there, too.
        for (const QString &rest : {u"19"_s, u"2019"_s}) {
            field.setValue(u"2021"_s);
            type(combo, u"20"_s);
            combo->showPopup();
            type(combo->view(), rest);
            QTest::keyClick(combo->view(), Qt::Key_Tab);
            QCOMPARE(field.value().toString(), u"2019"_s);
            field.selectAll();
        }
    }
    void arrowsChooseAnOption()
    {
        OptionsField field(u"Tipo"_s, {{u"1"_s, u"Decendial"_s}, {u"2"_s, u"Mensal"_s}});
        field.show();
        QVERIFY(QTest::qWaitForWindowActive(&field));
        field.setFocus();
        QTest::keyClick(field.editor(), Qt::Key_Right);
        QCOMPARE(field.value().toString(), u"2"_s);
        QTest::keyClick(field.editor(), Qt::Key_Left);
        QCOMPARE(field.value().toString(), u"1"_s);
    }
    void characters_data()
    {
        QTest::addColumn<Characters>("allowed");
        QTest::addColumn<QString>("taken");
        // The space passes in each of these rows, even among digits.
        QTest::newRow("any") << Characters::Any << u"Çã o*[1]-.@_ß"_s;
        QTest::newRow("digits") << Characters::Digits << u" 1"_s;
        QTest::newRow("free text") << Characters::FreeText << u"Çã o1-.@"_s;
        // Letters with accents are dropped here, not turned into plain ones.
        QTest::newRow("letters and digits") << Characters::LettersAndDigits << u" o1"_s;
    }
    void characters()
    {
        QFETCH(Characters, allowed);
        TextField field(u"Texto"_s, 40, allowed);
        type(field, u"Çã o*[1]-.@_ß"_s);
        QTEST(field.value().toString(), "taken");
    }
    // A text is neither cut nor changed behind the user's back.
    void textsThatDoNotFit_data()
    {
        QTest::addColumn<Characters>("allowed");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("told");
        QTest::newRow("long name") << Characters::FreeText << u"Padaria São João"_s << u"12 caracteres"_s;
        QTest::newRow("long e-mail") << Characters::Email << u"joao@ab.com.br"_s << u"12 caracteres"_s;
        // This one is short enough for the 12 places; it is refused for the plus sign, which the
        // message names.
        QTest::newRow("sign in an e-mail") << Characters::Email << u"j+z@ab.com"_s << u"\"+\""_s;
    }
    void textsThatDoNotFit()
    {
        QFETCH(Characters, allowed);
        QFETCH(QString, typed);
        QFETCH(QString, told);
        TextField field(u"Texto"_s, 12, allowed);
        type(field, typed);
        for (int time = 0; time < 2; ++time) {          // Enter once more does not accept it
            MessageBox::setNextAnswer(MessageBox::Ok);
            QVERIFY(!field.leave());
            QVERIFY(MessageBox::takeShown().last().contains(told));
        }
        // Giving up drops the remembered text, so the field can be left without a message.
        QVERIFY(field.giveUp());
        QVERIFY(field.leave());
    }
    void plainLettersInNames()
    {
        TextField field(u"Nome"_s, 40);
        // The tilde, the curved apostrophe and the raised o become plain characters, the lone
        // accent is dropped, and the Á stays.
        type(field, u"Muñoz D’Ávila 1º ´"_s);
        QCOMPARE(field.value().toString(), u"Munoz D'Ávila 1o "_s);
    }
    void firstClickSelectsAll()
    {
        QWidget window;
        TextField other(u"Outro"_s, 10, Characters::Any, &window), field(u"Nome"_s, 40, Characters::Any, &window);
        field.setValue(u"Padaria"_s);
        // Another field has the focus first, so that the click is what brings it here.
        other.setFocus();
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        const auto *edit = static_cast<QLineEdit *>(field.editor());
        QTest::mouseClick(field.editor(), Qt::LeftButton, {}, {20, 10});
        QCOMPARE(edit->selectedText(), u"Padaria"_s);
        // With the focus already there, a click only sets the cursor.
        QTest::mouseClick(field.editor(), Qt::LeftButton, {}, {20, 10});
        QCOMPARE(edit->selectedText(), QString());
        other.setFocus();
        field.setFocus();
        QCOMPARE(edit->selectedText(), u"Padaria"_s);
    }
    void clipboard()
    {
        TextField field(u"Chave"_s, 4, Characters::Digits);
        QGuiApplication::clipboard()->setText(u"1 2/3-4\n"_s);
        QTest::keyClick(field.editor(), Qt::Key_V, Qt::ControlModifier);
        QTest::keyClick(field.editor(), Qt::Key_Insert, Qt::ShiftModifier);
        // Without a paste function neither shortcut inserts anything.
        QCOMPARE(field.text(), QString());
        // The clipboard has eight characters, so the size of 4 shows that the function receives
        // the digits alone.
        field.setPaste([](const QString &text) { return text.size() == 4 ? text : QString(); });
        QTest::keyClick(field.editor(), Qt::Key_V, Qt::ControlModifier);
        QCOMPARE(field.text(), u"1234"_s);
    }
    void boundField()
    {
        const qint64 id = NovoDocumento();
        DataControl data;
        data.setSource({u"SALDO_NEGATIVO_IRRF"_s, u"Id_Declaracao = ?"_s, {id}, {}});
        NumberField value(u"Imposto"_s), same(u"Imposto"_s);
        value.bind(&data, "Va_Imposto");
        // The column is found whatever the case of its name, so both fields show the same one.
        same.bind(&data, "va_imposto");
        type(value.editor(), u"5"_s);
        QCOMPARE(data.rows().editing(), Recordset::NoEdit);     // there is no row

        data.addNew();
        data.setValue("Id_Declaracao", id);
        // The spies start after the row is added, so only what follows is counted.
        QSignalSpy changed(&value, &Field::changed), edited(&value, &Field::edited);
        value.selectAll();
        type(value.editor(), u"7"_s);
        QCOMPARE(data.value("Va_Imposto").toDouble(), 7.);
        QCOMPARE(same.text(), u"7,00"_s);
        data.setValue("Va_Imposto", Money::fromCents(250));
        QCOMPARE(value.text(), u"2,50"_s);
        // Refreshing stores the pending row: after the next one is cancelled, its 2,50 is there
        // again.
        data.refresh();
        data.addNew();
        QCOMPARE(value.text(), u"0,00"_s);
        data.cancelUpdate();
        QCOMPARE(value.text(), u"2,50"_s);
        // Only the typed 7 is an edit. The four changes are the 7, the 2,50 set from outside, the
        // 0,00 of the new row and the 2,50 after cancelling.
        QCOMPARE(edited.size(), 1);
        QCOMPARE(changed.size(), 4);
    }
    void maskChanges()
    {
        const qint64 id = NovoDocumento();
        Insere(u"SALDO_NEGATIVO_IRRF"_s, {{u"Id_Declaracao"_s, id}, {u"Nu_CNPJ_FontePagadora"_s, u"11222333000181"_s}});
        DataControl data;
        data.setSource({u"SALDO_NEGATIVO_IRRF"_s, u"Id_Declaracao = ?"_s, {id}, {}});
        const QString whole = uR"(99\.999\.999\/9999\-99)"_s;
        MaskField cnpj(u"CNPJ"_s, whole);
        cnpj.bind(&data, "Nu_CNPJ_FontePagadora");
        // The stored number already has this root, so the new mask must neither double it nor
        // start an edit of the row.
        cnpj.setMask(uR"(\1\1\.\2\2\2\.\3\3\3\/9999\-99)"_s);
        QCOMPARE(cnpj.value().toString(), u"11222333000181"_s);
        QCOMPARE(data.rows().editing(), Recordset::NoEdit);
        cnpj.setMask(whole);
        QCOMPARE(cnpj.text(), u"11.222.333/0001-81"_s);

        MaskField branch(u"Estabelecimento"_s, uR"(\1\1\.\2\2\2\.\3\3\3\/9999\-99)"_s);
        branch.setValue(u"0002"_s);
        // Only the four digits typed behind the root move over; the root itself comes from the new
        // mask.
        branch.setMask(uR"(\4\4\.\5\5\5\.\6\6\6\/9999\-99)"_s);
        QCOMPARE(branch.text(), u"44.555.666/0002-"_s);
    }
    void optionsChange()
    {
        const qint64 id = NovoDocumento();
        Insere(u"SALDO_NEGATIVO_IRRF"_s, {{u"Id_Declaracao"_s, id}, {u"Co_Receita"_s, u"1708"_s}});
        DataControl data;
        data.setSource({u"SALDO_NEGATIVO_IRRF"_s, u"Id_Declaracao = ?"_s, {id}, {}});
        ComboField code(u"Receita"_s);
        code.bind(&data, "Co_Receita");
        code.setOptions({{u"3426"_s, u"Renda fixa"_s}});
        QVERIFY(code.isEmpty());
        QCOMPARE(data.value("Co_Receita").toString(), u"1708"_s);       // nobody has changed the row
        // The row kept its code, so the field finds it again when the list offers it.
        code.setOptions({{u"3426"_s, u"Renda fixa"_s}, {u"1708"_s, u"Serviços"_s}});
        QCOMPARE(code.text(), u"Serviços"_s);
        // With the row in edit, losing the option does empty the column, unlike above.
        data.edit();
        code.setOptions({{u"3426"_s, u"Renda fixa"_s}});
        QCOMPARE(data.value("Co_Receita").toString(), QString());       // what is stored is what is shown
    }
    void longDeclarationWraps()
    {
        const QString declaration = u"O contribuinte não está litigando em processo judicial ou administrativo sobre "
                                    "matéria que possa alterar o valor"_s;
        QWidget form;
        auto *flow = new FlowLayout(&form);
        auto *field = new CheckField(declaration, &form);
        flow->addWidget(field);
        form.show();
        for (int width : {1500, 500, 300}) {
            form.resize(width, 300);
            // Lets the layout run, as the text is wrapped for the new width.
            QApplication::processEvents();
            const auto &box = static_cast<QCheckBox &>(*field->editor());
            const QSize text = box.fontMetrics().size(0, box.text());
            QVERIFY(form.rect().contains(field->geometry()));
            // The text must be narrower than the box, for the check mark needs room, too.
            QVERIFY(text.width() < box.width() && text.height() <= box.height());
            // Line breaks are put into the text of the box only where it is too narrow; label()
            // still gives the sentence without them.
            QCOMPARE(box.text().contains(u'\n'), width < 1500);
            QCOMPARE(field->label(), declaration);
        }
    }
};

QTEST_MAIN(TestFields)
#include "test_fields.moc"
