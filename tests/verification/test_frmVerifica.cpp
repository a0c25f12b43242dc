/*
 * Tests the list of issues alone, together with the main window, and from the menu command. The
 * tests store rows that cause known issues, pick one by typing into the search box and pressing
 * Enter, and then check where that leads through the global state and the focused widget. The main
 * window takes the place that the list returns, so list and navigation are tested as a pair. Each
 * test makes its own documents in the database that the class holds.
 */
#include "support/Uso.h"

#include "app/MDIZUNKELTA.h"
#include "framework/dicionario.h"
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
        GravaPendencia({.ficha = u"025"_s, .codigo = u"0250005"_s}, SemCampo);
        GravaPendencia({.ficha = u"026A"_s, .codigo = u"0261010"_s, .local = u"Linha: 01"_s, .formato = u"01"_s},
                       SemCampo);
        GravaPendencia({.ficha = u"026A"_s, .codigo = u"0261010"_s, .local = u"Linha: 02"_s, .formato = u"01"_s},
                       SemCampo);
        // No verification runs here: the list shows the three issues stored above.
        frmVerifica window({3, 0});
        window.show();
        auto *grid = window.findChild<QTableView *>(u"TDBGrid1"_s);
        auto *search = window.findChild<QLineEdit *>(u"txtProcura"_s);
        QCOMPARE(grid->model()->rowCount(), 3);
        // Typed without the accent, it must still match all three rows.
        QTest::keyClicks(search, u"credito"_s);         // "Crédito"
        QCOMPARE(grid->model()->rowCount(), 3);
        search->clear();
        // Case is ignored as well; the two issues with a "Linha" remain.
        QTest::keyClicks(search, u"LINHA"_s);
        QCOMPARE(grid->model()->rowCount(), 2);
        // The key goes to the search box but must move the list, from the first remaining row to
        // the second.
        QTest::keyClick(search, Qt::Key_Down);
        QVERIFY(grid->currentIndex().siblingAtColumn(0).data().toString().contains(u"Linha: 02"_s));

        if (Printer::names().isEmpty()) {
            const QString file = m_banco.pasta() + u"/list.pdf"_s;
            // The answers and the file name must be ready before the click, since nobody could
            // serve the dialogs once they are open.
            for (int box = 0; box < 2; ++box)
                MessageBox::setNextAnswer(MessageBox::Ok);
            MessageBox::setNextFile(file);
            window.findChild<QPushButton *>(u"CmdImprimir"_s)->click();
            QVERIFY(QFileInfo(file).size() > 1000);
            MessageBox::takeShown();
        }
        QTest::keyClick(search, Qt::Key_Return);
        QCOMPARE(window.result(), int(QDialog::Accepted));
        QCOMPARE(window.lugar().ficha, u"026A"_s);
    }

    // An issue leads to its own row: of a list, of a list below another, of a month's book
    void leadsToTheRow()
    {
        MDIZUNKELTA window({Formas(), Comandos(), AoAbrirDocumento});
        window.show();
        // Verifies the current document afresh, picks the issue as a user would and goes to its
        // place. The document is opened again first, so that the previous case leaves nothing on
        // screen.
        const auto open = [&](const QString &issue) {
            window.ExibeDocumentoAberto({gDeclaracao.Id_Declaracao});
            frmVerifica list(VerificaPendencias());
            list.show();
            QTest::keyClicks(list.findChild<QLineEdit *>(u"txtProcura"_s), issue);
            QTest::keyClick(list.focusWidget(), Qt::Key_Return);
            window.vaiPara(list.lugar());
        };
        // Only the second debit has a principal of 0. Positions count from 0, so it is found at 1,
        // and the form must not simply stay on its first row.
        qint64 id = NovoDocumento(Valores("Co_Alegacao_Inconstitucionalidade=00"));
        for (const char *amount : {"10", "0"})
            Insere(u"DEBITO"_s, id, QByteArray("In_Grupo_Tributo=02, Co_Receita=236201, In_Periodicidade=M, "
                "In_Mes_Apuracao=01, In_Ano_Apuracao=2021, Da_Vencimento_Imposto=26022021, Nu_CNPJ=11222333000181, "
                "Va_Total_Debito=10, Va_Principal_Debito=") + amount);
        open(u"0550210"_s);
        QCOMPARE(window.formAberto()->estado(), FichaForm::Alterar);
        QCOMPARE(window.formAberto()->dados().rows().position(), 1);
        // The focus lies in the editor inside the field, hence the test for an ancestor.
        QVERIFY(window.formAberto()->campo(u"Va_Principal_Debito"_s).isAncestorOf(window.focusWidget()));

        open(u"0010430"_s);
        const Field &answer = window.formAberto()->campo(u"Co_Alegacao_Inconstitucionalidade"_s);
        QVERIFY(answer.isAncestorOf(window.focusWidget()));

        // The row of ficha 181 hangs on the second credit of ficha 180. Going there must also
        // choose that parent, which a default to the first row would miss.
        id = NovoDocumento(Valores("Co_Tipo_Credito=19, Nu_Perfil=13198"),
                           Valores("Co_Periodo_Credito=02, In_Trimestre=1, In_Mes=02, In_Ano=2021"));
        const QString credits = RetornaTabelaFicha(u"180"_s);
        Insere(credits, id, "N=1, Co_Credito_Apurado=30101");
        const qint64 second = Insere(credits, id, "N=2, Co_Credito_Apurado=30201");
        Insere(RetornaTabelaFicha(u"181"_s), {{u"Id_Declaracao"_s, id}, {u"Id_Sequencia_PAI"_s, second}});
        open(u"1740010"_s);
        QCOMPARE(gFicha, u"181"_s);
        QCOMPARE(gLinhasEscolhidas[u"180"_s], second);

        // April comes first, but the book has its row in May, so the month has to be taken from
        // the issue.
        id = NovoDocumento(Valores("Co_Tipo_Documento=01, Co_Tipo_Credito=01, Nu_Perfil=11010"),
                           Valores("In_IPI_Dec_Mensal=2, In_Ano_Apuracao=2006, In_Trimestre_Apuracao=2"));
        for (const char *month : {"In_Ano=2006, In_Mes=04", "In_Ano=2006, In_Mes=05"})
            Insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, id, month);
        Insere(u"IPI_LIVRO_ENTRADAS"_s, id, "In_Ano=2006, In_Mes=05, Co_CFOP=1101, N=1");
        open(u"Linha: 01 - Maio"_s);
        QCOMPARE(gMesLivroIPI, u"05"_s);
    }

    // From the menu to the ficha of an issue
    void command()
    {
        const qint64 id = NovoDocumento();
        MDIZUNKELTA window({Formas(), Comandos(), AoAbrirDocumento});
        window.ExibeDocumentoAberto({id});
        // The list is modal and holds up whoever opened it. A timer still fires in its event loop
        // and can play the user; until the list is there, it just tries again.
        QTimer user;
        connect(&user, &QTimer::timeout, this, [&] {
            auto *list = qobject_cast<frmVerifica *>(QApplication::activeModalWidget());
            if (!list)
                return;
            // Stopped before the keys, so that a further tick cannot type into the list a second
            // time.
            user.stop();
            QTest::keyClicks(list->focusWidget(), u"Inclua o DARF"_s);
            QTest::keyClick(list->focusWidget(), Qt::Key_Return);
        });
        const auto choose = [&] {
            // Started before the command, which may not return until the list has closed.
            user.start(10);
            window.findChild<QAction *>(u"mnuVerif_Pend"_s)->trigger();
        };
        // Whoever was quicker has a question open by then: the ficha that asks it must stay.
        const QString first = gFicha;
        choose();
        QDialog question;
        // Keeps the question open for 50 ms, long enough for a postponed change of ficha to have
        // its chance, and then closes it.
        QTimer::singleShot(50, &question, &QDialog::reject);
        question.exec();
        QCOMPARE(gFicha, first);
        choose();
        // With no question in the way the change goes through, but possibly only after trigger()
        // has returned, hence the repeated comparison.
        QTRY_COMPARE(gFicha, u"026A"_s);
    }
};

// Supplies main and runs the private slots in the order of their declaration. The moc file has to
// be included below because the Q_OBJECT class is declared in a source file.
QTEST_MAIN(TestFrmVerifica)
#include "test_frmVerifica.moc"
