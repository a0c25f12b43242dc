#include "support/Caminho.h"

#include "app/MDIZUNKELTA.h"
#include "document/NovaKelta.h"

// People type row after row from paper, without looking up. One key or click too many changes nothing that is stored.
class TestCareless : public QObject {
    Q_OBJECT
    std::unique_ptr<Caminho> m_road;

    // Letters and digits are typed where the focus is, "/" is Enter. In brackets stand other keys, and a button that is
    // clicked twice.
    static void type(const QString &keys)
    {
        static const QRegularExpression parts(u"\\[(.+?)\\]|(.)"_s);
        for (auto part = parts.globalMatch(keys); part.hasNext();) {
            const QRegularExpressionMatch match = part.next();
            QWidget *focus = QApplication::focusWidget();
            const QString key = match.captured(1);
            const QChar letter = key.isEmpty() ? match.captured(2)[0] : QChar();
            if (letter == u'/') {
                QTest::keyClick(focus, Qt::Key_Return);
            } else if (key.isEmpty()) {
                QTest::keyClick(focus, letter.toLatin1());
            } else if (key == u"Yes" || key == u"No") {
                MessageBox::setNextAnswer(key == u"Yes" ? MessageBox::Yes : MessageBox::No);
            } else if (key == u"Alt") {
                QTest::keyClick(focus, Qt::Key_Alt);
            } else if (key.startsWith(u"cmd")) {
                QWindow *window = focus->window()->windowHandle();
                auto *button = focus->window()->findChild<QAbstractButton *>(key);
                const QPoint place = button->mapTo(button->window(), button->rect().center());
                QTest::mouseDClick(window, Qt::LeftButton, {}, place);
            } else {
                const QKeyCombination typed = QKeySequence(key)[0];
                QTest::keyClick(focus, typed.key(), typed.keyboardModifiers());
            }

        }
    }
    static QStringList rows(const QString &table)
    {
        QStringList rows;
        for (Query row(u"SELECT * FROM "_s + table); row.next();) {
            QStringList values;
            for (const Column &column : gBancoDados.columns(table))
                if (!column.name.startsWith("Id_") && column.name != "Nu_Ordenacao_Debito")
                    values.append(row.text(column.name));
            rows.append(values.join(u'|'));
        }
        return rows;
    }

private slots:
    void initTestCase()
    {
        m_road = std::make_unique<Caminho>();
        m_road->cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"decl"_s, u"pagamento"_s,
                      u"n"_s, u""_s, u""_s, u""_s, u""_s, u"darf comum"_s, u"15032019"_s, u"2089"_s, u"irpj"_s});
    }
    void cleanupTestCase() { m_road.reset(); }

    void changesNothing_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("table");
        QTest::addColumn<QString>("meant");
        QTest::addColumn<QString>("typed");
        const QString payment = u"[Alt+I]28022019/000181///15032019/"_s;
        const auto ofPayment = [&](const char *name, const QString &meant, const QString &typed) {
            QTest::newRow(name) << u"026A"_s << u"PAGAMENTO_INDEVIDO_DARF"_s << payment + meant << payment + typed;
        };
        const QString amounts = u"1500/20/30/"_s;
        ofPayment("amount on the button Ok", amounts + u"/"_s, u"1500/20//30/[Shift+Tab]30//"_s);
        ofPayment("text on the button Ok", amounts + u"/"_s, amounts + u"um dois//"_s);
        ofPayment("Esc for a list", amounts + u"/"_s, amounts + u"[No][Escape]/"_s);
        ofPayment("Alt", amounts + u"/"_s, u"1500/[Alt]20/30//"_s);
        ofPayment("letter of a closed menu", amounts + u"/"_s, u"1500/[Alt+D]20/30//"_s);
        ofPayment("double click on Ok", amounts + u"[cmdOk]"_s, amounts + u"[cmdOk][cmdOk]"_s);

        const QString debit = u"[Alt+I]2362/2021/fev/25032021////3000////"_s;
        QTest::newRow("Enter and an amount on the list") << u"055"_s << u"DEBITO"_s << debit << debit + u"/4000/"_s;
        QTest::newRow("open list") << u"055"_s << u"DEBITO"_s << debit
            << u"[Alt+I][Alt+Down]2362/[Alt+Down]2021/[Alt+Down]2/"_s + debit.section(u'/', 3);
        QTest::newRow("total after the last amount") << u"025"_s << u"INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR"_s
            << u"500/400/"_s << u"500/400/900//"_s;
    }
    void changesNothing()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, table);
        const auto stored = [&](const QString &keys) {
            if (keys.startsWith(u"[Alt+I]"_s))
                gBancoDados.execute(u"DELETE FROM "_s + table);
            m_road->janela().ExibeDocumentoAberto({gDeclaracao.Id_Declaracao, ficha});
            type(keys);
            return rows(table);
        };
        QFETCH(QString, meant);
        QFETCH(QString, typed);
        const QStringList wanted = stored(meant);
        QCOMPARE(stored(typed), wanted);
        QVERIFY(!wanted.isEmpty());
        QCOMPARE(MessageBox::waitingAnswers(), 0);
    }

    // While an answer is missing, neither Enter nor a look for the way out gives up the others. Afterwards the user is
    // where he was, also where there is nothing to do yet.
    void newDocument()
    {
        gBancoDados.execute(u"DELETE FROM DEBITO"_s);
        m_road->janela().ExibeDocumentoAberto({gDeclaracao.Id_Declaracao, u"094"_s});
        m_road->executa<frmNovaKelta>("mnuNova_Decla", [](frmNovaKelta &dialog) {
            type(u"pessoa j/11222333000181////////////"_s);
            QVERIFY(dialog.isVisible());
            type(u"[No][Escape]"_s);
            MessageBox::setNextAnswer(MessageBox::No);
            dialog.close();
            QVERIFY(dialog.isVisible());
            type(u"[Yes][Escape]"_s);
        });
        QCOMPARE(MessageBox::waitingAnswers(), 0);
        QCOMPARE(gFicha, u"094"_s);
    }
};

QTEST_MAIN(TestCareless)
#include "test_careless.moc"
