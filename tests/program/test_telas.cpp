#include "support/Banco.h"

#include "app/MDIZUNKELTA.h"
#include "framework/forms/FichaForm.h"
#include "platform/data/Database.h"
#include "platform/forms/Grid.h"
#include "platform/forms/Style.h"
#include "program/program.h"

// Every form in the smallest window that the program promises to fit.
class TestTelas : public QObject {
    Q_OBJECT
    Banco m_banco;

private slots:
    void initTestCase() { applyStyle(*qApp); }      // its font decides what fits

    void everyFichaHasItsForm()
    {
        QStringList named, known;
        for (Query row(u"SELECT DISTINCT Nome_Form_No FROM DIC_FICHAS WHERE Nome_Form_No <> ''"_s); row.next();)
            named.append(row.text("Nome_Form_No"));
        for (const FormaPorNome &form : Formas())
            known.append(QString::fromLatin1(form.nome));
        named.sort();
        known.sort();
        QCOMPARE(known, named);
    }

    void smallWindow_data()
    {
        QTest::addColumn<QString>("contribuinte");
        QTest::addColumn<QString>("documento");
        QTest::newRow("company") << u"01"_s << u"11222333000181"_s;
        QTest::newRow("person") << u"02"_s << u"11144477735"_s;
    }
    void smallWindow()
    {
        QFETCH(QString, contribuinte);
        QFETCH(QString, documento);
        const qint64 id = NovoDocumento({{u"Co_Tipo_Contribuinte"_s, contribuinte}, {u"Nu_CPF_CNPJ"_s, documento}});
        MDIZUNKELTA window({Formas(), Comandos()});
        window.resize(800, 560);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        window.ExibeDocumentoAberto(id);
        int forms = 0;
        for (const BotaoNavegacao &button : CarregaDadosTreeView())
            for (const ItemNavegacao &item : button.itens) {
                if (item.ficha.startsWith(u'T') || !window.AbreFicha(item) || !window.formAberto())
                    continue;
                ++forms;
                QApplication::processEvents();
                const FichaForm &form = *window.formAberto();
                const QWidget &view = *form.parentWidget();
                QVERIFY2(form.width() <= view.width(), qPrintable(item.forma));
                for (const Field *field : form.findChildren<Field *>()) {
                    if (!field->isVisible())
                        continue;
                    for (const QWidget *part = field; part != &form; part = part->parentWidget())
                        QVERIFY2(part->parentWidget()->rect().contains(part->geometry()),
                                 qPrintable(item.forma + u' ' + field->objectName()));
                    if (!field->isEditable())
                        continue;
                    field->editor()->setFocus();
                    QCOMPARE(field->editor()->visibleRegion().boundingRect(), field->editor()->rect());
                }
            }
        QVERIFY(forms > 5);
        QCOMPARE(window.width(), 800);
    }

    // A ficha opens at its top, also where its list stands far below; who comes back to the list sees it whole.
    void listWithTheFocusIsSeen()
    {
        const qint64 id = DocumentoComFicha(u"014"_s);
        Insere(u"IPI_RESSARCIMENTO_CP_PERIODO"_s, {{u"Id_Declaracao"_s, id}, {u"N"_s, 1}});
        MDIZUNKELTA window({Formas(), Comandos()});
        window.resize(911, 512);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        window.ExibeDocumentoAberto(id, u"014"_s);
        const auto *list = window.findChild<Grid *>();
        QVERIFY(list && list->view()->hasFocus());
        const auto *title = window.formAberto()->findChild<QLabel *>(u"lblTituloForm"_s);
        QCOMPARE(title->visibleRegion().boundingRect(), title->rect());
        window.formAberto()->findChild<QPushButton *>(u"cmdIncluir"_s)->setFocus();
        list->view()->setFocus();
        QCOMPARE(list->visibleRegion().boundingRect(), list->rect());
    }
};

QTEST_MAIN(TestTelas)
#include "test_telas.moc"
