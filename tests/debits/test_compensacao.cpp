#include "debits/Compensacao.h"
#include "debits/Demonstrativo.h"
#include "debits/debitos.h"
#include "debits/ordem_compensacao.h"
#include "support/Banco.h"

// The order in which debits are offset, built with the keyboard, and the summary that follows it.
class TestCompensacao : public QObject {
    Q_OBJECT
    Banco m_banco;

    static void includes(const QString &periodo, const QVariantMap &colunas = Valores("Va_Total_Debito=10"))
    {
        QVariantMap debit = {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"In_Grupo_Tributo"_s, u"02"_s},
                             {u"No_Pa"_s, periodo}};
        debit.insert(colunas);
        DebitoIncluido(Insere(u"DEBITO"_s, debit));
    }
    // "A1 C2 B3", and whether the order is fixed
    static QString stored()
    {
        return gBancoDados.value(u"SELECT group_concat(No_Pa || CAST(Nu_Ordenacao_Debito AS INTEGER), ' ') || ' ' || "
            "(SELECT In_Compensacao FROM DECLARACAO d WHERE d.Id_Declaracao = o.Id_Declaracao) "
            "FROM (SELECT * FROM DEBITO WHERE Id_Declaracao = ? ORDER BY Nu_Ordenacao_Debito) o"_s,
            {gDeclaracao.Id_Declaracao}).toString();
    }
    static QString listed(const Recordset::Source &source)
    {
        QString text;
        for (Recordset row(source); row.atRow(); row.next())
            text += row.text("No_Pa");
        return text;
    }
    static void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {})
    {
        QTest::keyClick(QApplication::focusWidget(), key, modifiers);
    }

private slots:
    void init()
    {
        NovoDocumento();
        for (const char *name : {"A", "B", "C"})
            includes(QString::fromLatin1(name));
        gFicha = u"094"_s;
    }

    void keyboard()
    {
        Compensacao form;
        form.show();
        form.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&form));
        QSignalSpy navigation(&form, &FichaForm::navegacao);
        const auto click = [&](const char *name) { form.findChild<QPushButton *>(QString::fromLatin1(name))->click(); };
        auto *ok = form.findChild<QPushButton *>(u"cmdOk"_s);

        // While the debits are browsed, Enter does nothing.
        form.comeca();
        press(Qt::Key_Return);
        QCOMPARE(listed(DebitosSemOrdem()), u"ABC"_s);

        click("cmdOrdenar");
        QCOMPARE(navigation.takeFirst().first().toBool(), false);
        press(Qt::Key_Return);
        press(Qt::Key_Down);
        press(Qt::Key_Return);
        QCOMPARE(listed(DebitosNaOrdem()), u"AC"_s);
        QVERIFY(!ok->isEnabled());
        press(Qt::Key_Return);
        QCOMPARE(QApplication::focusWidget(), ok);
        QCOMPARE(stored(), u"A1 B2 C3 0"_s);
        ok->click();
        QCOMPARE(stored(), u"A1 C2 B3 1"_s);
        QCOMPARE(navigation.takeFirst().first().toBool(), true);

        // What is given up changes nothing.
        const qint64 written = gBancoDados.written();
        click("cmdOrdenar");
        press(Qt::Key_Down);
        press(Qt::Key_Return);
        click("cmdIncluirTodos");
        QCOMPARE(listed(DebitosNaOrdem()), u"CAB"_s);
        press(Qt::Key_Up, Qt::AltModifier);
        QCOMPARE(listed(DebitosNaOrdem()), u"CBA"_s);
        click("cmdCancelar");
        QCOMPARE(gBancoDados.written(), written);
        QCOMPARE(stored(), u"A1 C2 B3 1"_s);
        QCOMPARE(listed(DebitosSemOrdem()), u"ACB"_s);

        includes(u"D"_s);
        QCOMPARE(listed(DebitosSemOrdem()), u"ACBD"_s);
        QVERIFY(stored().endsWith(u" 0"));
    }

    // In a small window the buttons take two rows.
    void smallWindow()
    {
        Compensacao form;
        form.show();
        form.findChild<QPushButton *>(u"cmdOrdenar"_s)->click();
        form.resize(560, form.height());
        QCOMPARE(form.width(), 560);
        QApplication::processEvents();
        for (const QPushButton *button : form.findChildren<QPushButton *>())
            QVERIFY2(button->isHidden() || form.rect().contains(button->geometry()), qPrintable(button->text()));
    }

    void takenBack()
    {
        IncluiTodosNaOrdemCompensacao();
        const Recordset order(DebitosNaOrdem());
        DevolveParaDebitos({order.keyAt(1), order.keyAt(0)});
        QCOMPARE(listed(DebitosNaOrdem()), u"C"_s);
        QCOMPARE(Recordset(DebitosNaOrdem()).integer("Nu_Ordem_Compensacao"), 1);
        QCOMPARE(listed(DebitosSemOrdem()), u"BA"_s);
        IncluiTodosNaOrdemCompensacao();
        GravaOrdemDebitos();
        QCOMPARE(stored(), u"C1 B2 A3 1"_s);
    }

    void storedTogether()
    {
        gBancoDados.execute(u"CREATE TRIGGER fault BEFORE UPDATE ON DECLARACAO "
                            "BEGIN SELECT raise(ABORT, 'disk'); END"_s);
        const auto repair = qScopeGuard([] { gBancoDados.execute(u"DROP TRIGGER fault"_s); });
        IncluiNaOrdemCompensacao({Recordset(DebitosSemOrdem()).keyAt(2)});
        IncluiTodosNaOrdemCompensacao();
        QVERIFY_THROWS_EXCEPTION(DatabaseError, GravaOrdemDebitos());
        QCOMPARE(stored(), u"A1 B2 C3 0"_s);
        QCOMPARE(listed(DebitosNaOrdem()), u"CAB"_s);
    }

    void summary()
    {
        includes(u"D"_s, Valores("In_Grupo_Tributo=13, Va_Principal_Debito=900, Va_Principal_Compensado=7.5, "
                                 "Va_Total_Compensado=7.5, Nu_Processo=10720123456201560"));
        gFicha = u"095"_s;
        gDeclaracao.Da_Transmissao_Declaracao = "31032019";     // in the month of the payment, without an update
        Demonstrativo form;
        const auto *grid = form.findChild<Grid *>(u"TDBGDebito"_s);
        QCOMPARE(grid->cellText(3, 5), u"10720.123456/2015-60"_s);
        QCOMPARE(grid->cellText(3, 6), u"7,50"_s);
        QCOMPARE(form.findChild<QLabel *>(u"lblTotal"_s)->text(), u"TOTAL: 37,50"_s);
        QCOMPARE(form.campo(u"valor"_s).label(), u"Total do Crédito Original Utilizado neste Documento"_s);
        QCOMPARE(form.campo(u"valor"_s).text(), u"37,50"_s);
        QCOMPARE(form.campo(u"periodo"_s).text(), u"15/03/2019"_s);
    }
};

QTEST_MAIN(TestCompensacao)
#include "test_compensacao.moc"
