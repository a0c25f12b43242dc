#include "support/Banco.h"

#include "app/MDIZUNKELTA.h"
#include "platform/system/Printer.h"
#include "program/program.h"
#include "verification/forms/frmVerifica.h"
#include "verification/pendencias.h"

#include <QLineEdit>
#include <QPushButton>
#include <QTableView>

class TestFrmVerifica : public QObject {
    Q_OBJECT
    Banco m_banco;

private slots:
    // Everything by the keyboard: typing searches, the arrows move, Enter opens the ficha; printing needs no printer.
    void keyboard()
    {
        NovoDocumento();
        GravaPendencia({.ficha = u"025"_s, .codigo = u"0250005"_s});
        GravaPendencia({.ficha = u"026A"_s, .codigo = u"0261010"_s, .local = u"Linha: 01"_s, .formato = u"01"_s});
        GravaPendencia({.ficha = u"026A"_s, .codigo = u"0261010"_s, .local = u"Linha: 02"_s, .formato = u"01"_s});
        frmVerifica window({3, 0});
        window.show();
        auto *grid = window.findChild<QTableView *>(u"TDBGrid1"_s);
        auto *search = window.findChild<QLineEdit *>(u"txtProcura"_s);
        QCOMPARE(grid->model()->rowCount(), 3);
        QTest::keyClicks(search, u"LINHA"_s);
        QCOMPARE(grid->model()->rowCount(), 2);
        QTest::keyClick(search, Qt::Key_Down);
        QVERIFY(grid->currentIndex().siblingAtColumn(0).data().toString().contains(u"Linha: 02"_s));

        if (Printer::names().isEmpty()) {
            const QString file = m_banco.pasta() + u"/list.pdf"_s;
            MessageBox::setNextAnswer(MessageBox::Ok);
            MessageBox::setNextFile(file);
            window.findChild<QPushButton *>(u"CmdImprimir"_s)->click();
            QVERIFY(QFileInfo(file).size() > 1000);
            MessageBox::takeShown();
        }
        QTest::keyClick(search, Qt::Key_Return);
        QCOMPARE(window.result(), int(QDialog::Accepted));
        QCOMPARE(window.ficha(), u"026A"_s);
    }

    // From the menu to the ficha of an issue
    void command()
    {
        const qint64 id = NovoDocumento();
        MDIZUNKELTA window({Formas(), Comandos(), AoAbrirDocumento});
        window.ExibeDocumentoAberto(id);
        QTimer user;
        connect(&user, &QTimer::timeout, this, [&] {
            auto *list = qobject_cast<frmVerifica *>(QApplication::activeModalWidget());
            if (!list)
                return;
            user.stop();
            QTest::keyClicks(list->focusWidget(), u"Inclua o DARF"_s);
            QTest::keyClick(list->focusWidget(), Qt::Key_Return);
        });
        user.start(10);
        window.findChild<QAction *>(u"mnuVerif_Pend"_s)->trigger();
        QTRY_COMPARE(gFicha, u"026A"_s);
    }
};

QTEST_MAIN(TestFrmVerifica)
#include "test_frmVerifica.moc"
