#include "NovoDocumentoValido.h"
#include "document/NovaKelta.h"
#include "framework/mensagens.h"
#include "platform/forms/Fields.h"
#include "platform/forms/FocusGuard.h"
#include "support/Banco.h"

class TestNovaKelta : public QObject {
    Q_OBJECT
    Banco m_banco;
    FocusGuard m_guard;

    // Types each text where the focus is and goes on with Enter; "" leaves a field as it is.
    static void digita(const QStringList &texts)
    {
        for (const QString &text : texts) {
            QTest::keyClicks(QApplication::focusWidget(), text);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        }
    }
    static QString foco()
    {
        Field *field = FocusGuard::focusedField();
        return field ? field->objectName() : QApplication::focusWidget()->objectName();
    }
    static Field &campo(const frmNovaKelta &dialog, const char *name)
    {
        return *dialog.findChild<Field *>(QLatin1String(name));
    }
    // A company's declaration about a payment, up to the frame of the credit.
    static void abre(frmNovaKelta &dialog, const QStringList &more =
        {u"decl"_s, u"pagamento"_s, u"n"_s, u""_s, u""_s, u""_s, u""_s})
    {
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        digita(QStringList{u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s} + more);
    }

private slots:
    void init() { gBancoDados.execute(u"DELETE FROM DECLARACAO"_s); }

    void keyboardOnly()
    {
        frmNovaKelta dialog;
        abre(dialog);
        QCOMPARE(foco(), u"cboCo_Tipo_Darf"_s);
        // A refused payment date gets the focus back, with all that was typed.
        MessageBox::setNextAnswer(MessageBox::Ok);
        digita({u"darf comum"_s, u"16032021"_s, u"2089"_s, u"irpj"_s});
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0000826"_s)));
        QCOMPARE(foco(), u"TDBMDa_Arrecadacao"_s);
        QCOMPARE(campo(dialog, "TDBMCo_Receita").text(), u"2089"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        digita({u"15032019"_s, u""_s, u""_s});
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0001040"_s)));
        QVERIFY(CarregaDocumento(dialog.idDeclaracao()));
        QCOMPARE(gDeclaracao.Nu_Perfil.texto(), u"13041"_s);
        QCOMPARE(gCredito.Pagamento.Da_Arrecadacao.texto(), u"15032019"_s);
        QVERIFY(!dialog.isVisible());
    }

    // A head office that pays IPI tells how it assessed it, unless there was one way only.
    void headOffice()
    {
        const auto ipi = [](frmNovaKelta &dialog, const QString &year) {
            abre(dialog, {u"pedido de ressarcimento"_s, u"ressarcimento de ipi"_s, u"n"_s, u""_s, u""_s, u""_s, u""_s,
                          u"000181"_s, u"2"_s, year, u" "_s, u" "_s, u" "_s, u" "_s});
        };
        frmNovaKelta recent, dialog;
        ipi(recent, u"2019"_s);
        QCOMPARE(campo(recent, "OptIn_IPI_Dec_Mens").text(), u"Mensal"_s);
        ipi(dialog, u"2008"_s);
        QVERIFY(campo(dialog, "OptIn_IPI_Dec_Mens").isEmpty());
        QCOMPARE(foco(), u"OptIn_IPI_Dec_Mens"_s);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Right);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
        MessageBox::setNextAnswer(MessageBox::Yes);     // older than five years
        MessageBox::setNextAnswer(MessageBox::Ok);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QCOMPARE(MessageBox::takeShown().last(), TextoMensagem(u"0001040"_s));
        QVERIFY(CarregaDocumento(dialog.idDeclaracao()));
        QCOMPARE(gCredito.IPI.In_IPI_Dec_Mensal.texto(), u"2"_s);
    }

    void theSameChoiceAgain()
    {
        frmNovaKelta dialog;
        abre(dialog, {u"decl"_s, u"ressarcimento"_s});
        campo(dialog, "cboCo_Tipo_Documento").editor()->setFocus();
        digita({u"pedido de resti"_s});
        QVERIFY(campo(dialog, "cboCo_Tipo_Credito").isEmpty());
        campo(dialog, "cboCo_Tipo_Documento").editor()->setFocus();
        digita({u"decl"_s, u"ressarcimento"_s, u"n"_s});
        QVERIFY(dialog.findChild<QPushButton *>(u"cmdOk"_s)->isEnabled());
    }

    void enterReachesWhatIsMissing()
    {
        frmNovaKelta dialog;
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        digita({u"pessoa f"_s, u""_s, u""_s, u"decl"_s, u"pagamento"_s, u"n"_s});
        QCOMPARE(foco(), u"TDBMNu_CPF_CNPJ"_s);
    }

    void tabReachesTheButtons()
    {
        frmNovaKelta dialog;
        abre(dialog);
        for (const char *name : {"cmdOk", "cmdCancelar", "cmdAjuda", "cboCo_Tipo_Contribuinte"}) {
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
            QCOMPARE(foco(), QLatin1String(name));
        }
    }

    void whatDoesNotApplyIsEmptied()
    {
        frmNovaKelta dialog;
        abre(dialog);
        digita({u"darf comum"_s, u"15032019"_s, u"2089"_s});
        // A corrected taxpayer leaves the credit as it is.
        Field &taxpayer = campo(dialog, "TDBMNu_CPF_CNPJ");
        taxpayer.editor()->setFocus();
        taxpayer.selectAll();
        digita({u"11444777000161"_s});
        QCOMPARE(campo(dialog, "TDBMCo_Receita").text(), u"2089"_s);
        // Another payment slip has no revenue code, and its date in the same place.
        const Field &date = campo(dialog, "TDBMDa_Arrecadacao");
        dialog.grab();
        const QPoint place = date.mapTo(&dialog, QPoint());
        campo(dialog, "cboCo_Tipo_Darf").editor()->setFocus();
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_End);
        dialog.grab();
        QCOMPARE(date.mapTo(&dialog, QPoint()), place);
        QVERIFY(!campo(dialog, "TDBMCo_Receita").isVisible());
        QVERIFY(campo(dialog, "TDBMCo_Receita").isEmpty());
    }

    void anotherAssessmentHasAnotherPeriod()
    {
        frmNovaKelta dialog;
        abre(dialog, {u"decl"_s, u"saldo negativo"_s, u"n"_s, u""_s, u""_s, u""_s, u""_s, u"lucro real"_s, u"anual"_s,
                      u"2020"_s, u"01012019"_s});
        Field &period = campo(dialog, "TDBMDa_Inicial(0)"), &assessment = campo(dialog, "cboCo_Forma_Apuracao(0)");
        QVERIFY(!period.isEmpty());
        dialog.resize(1180, 700);
        dialog.grab();
        const QPoint places[] = {period.mapTo(&dialog, QPoint()), assessment.mapTo(&dialog, QPoint())};
        assessment.editor()->setFocus();
        digita({u"trimestral"_s});
        QVERIFY(period.isEmpty());
        dialog.grab();
        QCOMPARE(period.mapTo(&dialog, QPoint()), places[0]);
        QCOMPARE(assessment.mapTo(&dialog, QPoint()), places[1]);
        assessment.editor()->setFocus();
        digita({u"anual"_s});
        QCOMPARE(period.text(), u"01/01/2019"_s);
    }

    void anotherCreditBeginsAnew()
    {
        frmNovaKelta dialog;
        abre(dialog, {u"decl"_s, u"ressarcimento"_s, u"n"_s, u""_s, u""_s, u""_s, u""_s, u"000181"_s, u"2"_s,
                      u"2019"_s});
        campo(dialog, "cboCo_Tipo_Credito").editor()->setFocus();
        MessageBox::setNextAnswer(MessageBox::Ok);
        digita({u"pagamento"_s, u""_s, u""_s, u""_s, u""_s, u""_s, u"darf comum"_s, u"15032019"_s,
                u"2089"_s, u"irpj"_s});
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0001040"_s)));
        QVERIFY(dialog.idDeclaracao());
    }

    void wrongNumberKeepsTheFocus()
    {
        frmNovaKelta dialog;
        abre(dialog, {u"decl"_s, u"pagamento"_s, u"n"_s, u""_s});
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
        MessageBox::setNextAnswer(MessageBox::Ok);
        digita({u""_s});
        digita({u"10166123456200900"_s});
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0000110"_s)));
        QCOMPARE(foco(), u"TDBMNu_ProcAdm_Anterior"_s);
        QVERIFY(!campo(dialog, "TDBMNu_ProcAdm_Anterior").isEmpty());
    }

    // The number that persons now have in place of the CEI is longer.
    void caepf()
    {
        frmNovaKelta dialog;
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        QTest::keyClicks(QApplication::focusWidget(), u"pessoa f"_s);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
        MessageBox::setNextAnswer(MessageBox::Ok);
        digita({u""_s, u"11144477735"_s, u"15032021"_s, u"pedido de rest"_s, u"11144477700112"_s});
        QVERIFY(MessageBox::takeShown().value(0).contains(u"CAEPF"));
    }

    // Until what they follow from is answered, lists offer all that there is.
    void listsBeforeAnyAnswer()
    {
        frmNovaKelta dialog;
        dialog.show();
        for (const QComboBox *list : dialog.findChildren<QComboBox *>())
            if (list->isVisible())
                QVERIFY2(list->count() > 0, qPrintable(list->parentWidget()->objectName()));
    }

    // What a passing choice has no use for is there again afterwards.
    void answersStay()
    {
        const QString earlier = NumeroDocumentoEntregue(u"11222333000181"_s, u"150307"_s, 1, 1);
        frmNovaKelta dialog;
        abre(dialog, {u"pedido de ress"_s, u"ressarcimento de ipi"_s, u"n"_s, u""_s, u""_s, u" "_s, earlier, earlier,
                      u" "_s, u"11444777000161"_s, u"fus"_s, u"10012020"_s, u"11222333000181"_s, u"2"_s, u"2005"_s,
                      u" "_s, u" "_s, u""_s, u""_s, u" "_s});
        QTest::keyClicks(QApplication::focusWidget(), u"maio"_s);
        const auto shown = [&] {
            QStringList all;
            for (const Field *field : dialog.findChildren<Field *>())
                if (field->isVisible())
                    all.append(field->objectName() + u'=' + field->text());
            return all;
        };
        const QStringList before = shown();
        QVERIFY(before.contains(u"cboIn_Mes_Apuracao_IPI(2)=Maio"_s));
        struct Pass { const char *field, *away, *back; };
        static constexpr Pass passes[] = {
            {"cboCo_Tipo_Documento", "pedido de reemb", "pedido de ress"},
            {"cboCo_Tipo_Contribuinte", "pessoa f", "pessoa j"},
            {"cboIn_Ano_Apuracao(2)", "2010", "2005"},
            {"TDBMDa_Criacao_Declaracao", "15032004", "15032021"},
            {"chkIn_Credito_Sucedida", " ", " "},
        };
        for (const Pass &pass : passes) {
            for (const char *text : {pass.away, pass.back}) {
                campo(dialog, pass.field).editor()->setFocus();
                campo(dialog, pass.field).selectAll();
                const QStringList last = shown();
                digita({QString::fromLatin1(text)});
                QVERIFY2(shown() != last, pass.field);
            }
            QCOMPARE(shown(), before);
        }
    }

    // What a choice brings leaves everything else in its place.
    void nothingMoves_data()
    {
        QTest::addColumn<QStringList>("header");
        QTest::newRow("IPI") << QStringList{u"decl"_s, u"ressarcimento"_s, u"n"_s};
        QTest::newRow("negative balance") << QStringList{u"decl"_s, u"saldo negativo"_s, u"n"_s};
        QTest::newRow("by quarter or month") << QStringList{u"decl"_s, u"cofins n"_s, u"n"_s};
        QTest::newRow("lawsuit") << QStringList{u"decl"_s, u"reintegra"_s, u"s"_s};
    }
    void nothingMoves()
    {
        QFETCH(QStringList, header);
        frmNovaKelta dialog;
        abre(dialog, header);
        const auto places = [&] {
            dialog.grab();
            QMap<QString, QPoint> all;
            for (const Field *field : dialog.findChildren<Field *>())
                if (field->isVisible())
                    all[field->objectName()] = field->editor()->mapTo(&dialog, QPoint());
            return all;
        };
        dialog.resize(1180, 700);
        for (Field *field : dialog.findChildren<Field *>()) {
            const bool box = qobject_cast<QCheckBox *>(field->editor());
            if (!field->isVisible() || !field->isEditable() || (!box && !qobject_cast<QComboBox *>(field->editor()))
                || (dialog.findChild<QWidget *>(u"fraDocumento"_s)->isAncestorOf(field)
                    && field->objectName() != u"cboCo_Tipo_Contribuinte"))
                continue;
            field->editor()->setFocus();
            for (Qt::Key key : {Qt::Key_End, Qt::Key_Home, Qt::Key_Space}) {
                if (box != (key == Qt::Key_Space))
                    continue;
                const QMap<QString, QPoint> before = places();
                QTest::keyClick(field->editor(), key);
                const QMap<QString, QPoint> after = places();
                for (auto place = before.begin(); place != before.end(); ++place)
                    QVERIFY2(after.value(place.key(), *place) == *place, qPrintable(field->objectName() + place.key()));
            }
        }
    }

    // The number of an establishment begins with the taxpayer's root, unless another company held the credit.
    void holder()
    {
        frmNovaKelta dialog;
        abre(dialog, {u"pedido de reembolso"_s, u""_s, u""_s, u""_s});
        Field &holder = campo(dialog, "TDBMNu_CNPJ_CEI_Det_Cred(0)");
        holder.editor()->setFocus();
        digita({u"000181"_s});
        QCOMPARE(holder.text(), u"11.222.333/0001-81"_s);
        campo(dialog, "chkIn_Credito_Sucedida").editor()->setFocus();
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
        digita({u""_s, u"11444777000161"_s});
        QCOMPARE(holder.text(), u"11.444.777/0001-61"_s);
        QVERIFY(!holder.isEditable());
        campo(dialog, "chkIn_Credito_Sucedida").editor()->setFocus();
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
        QCOMPARE(holder.text(), u"11.222.333/0001-81"_s);
        QVERIFY(holder.isEditable());
        // What was typed stays when the taxpayer's number is corrected.
        const QPoint place = holder.mapTo(&dialog, QPoint());
        campo(dialog, "TDBMNu_CPF_CNPJ").editor()->setFocus();
        digita({u"11444777000161"_s});
        QCOMPARE(holder.text(), u"11.444.777/0001-81"_s);
        // Nothing moves when a choice brings more fields.
        campo(dialog, "chkIn_Credito_Sucedida").editor()->setFocus();
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
        QTRY_VERIFY(campo(dialog, "TDBMDa_Evento_Sucedida").isVisible());
        dialog.grab();
        QCOMPARE(holder.mapTo(&dialog, QPoint()), place);
    }
};

QTEST_MAIN(TestNovaKelta)
#include "test_nova_kelta.moc"
