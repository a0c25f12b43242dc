/*
 * Prints stored documents to a PDF file by the ways a user has: the dialog, the current ficha and
 * a list of documents. Message boxes take their answers and the file name from queues filled
 * beforehand, so no test waits for a user; what was told is read back with takeShown(). The second
 * half covers jobs that go wrong, by a folder that does not exist, an error in one document, a
 * full disk or Escape, and checks which file and which message remain.
 */
#include "app/ListaDocumentos.h"
#include "framework/mensagens.h"
#include "framework/tabelas.h"
#include "printing/documento_impresso.h"
#include "printing/forms/frmImprimir_Decla.h"
#include "program/program.h"
#include "support/Banco.h"

#include <QListWidget>
#include <csignal>
#include <sys/resource.h>

class TestImprimir : public QObject {
    Q_OBJECT
    Banco m_banco;

    // What comes out. One box tells that there is no printer, the other how it ended.
    QStringList imprime(const std::function<void()> &trabalho)
    {
        QStringList texts;
        // Collects the printed texts in the list until the function returns, whichever way the job
        // ends.
        QScopedValueRollback transcript(Printer::transcript, &texts);
        for (int box = 0; box < 2; ++box)
            MessageBox::setNextAnswer(MessageBox::Ok);
        MessageBox::setNextFile(m_banco.pasta() + u"/job.pdf"_s);
        trabalho();
        return texts;
    }

private slots:
    void initTestCase()
    {
        // With a printer installed the jobs would not go to a file. Skipping here skips every test
        // of the class.
        if (!Printer::names().isEmpty())
            QSKIP("prints on paper");
    }
    // Each test counts and selects documents, so none may be left from the one before.
    void init() { gBancoDados.execute(u"DELETE FROM DECLARACAO"_s); }

    void dialogo()
    {
        for (const char *name : {"No_Nome_Empresarial=Mercado Azul", "No_Nome_Empresarial=Padaria Central"})
            Insere(u"DEBITO"_s, NovoDocumento(Valores(name)), "In_Grupo_Tributo=02, Co_Receita=236201");
        frmImprimir_Decla dialog;
        dialog.show();
        auto *documents = dialog.findChild<ListaDocumentos *>(u"grdImpressao"_s);
        auto *whole = dialog.findChild<QCheckBox *>(u"chkdeclaracaoCompleta"_s);
        auto *folders = dialog.findChild<QListWidget *>(u"grdPastas"_s);
        auto *ok = dialog.findChild<QPushButton *>(u"cmdOk"_s);
        documents->view()->clearSelection();
        // Without a selected document there is nothing to print or to choose.
        QVERIFY(!ok->isEnabled() && !whole->isEnabled());

        dialog.findChild<QPushButton *>(u"cmdTodas"_s)->click();
        // Several documents can only be printed whole, so the box is checked and cannot be
        // changed.
        QVERIFY(ok->isEnabled() && !whole->isEnabled() && whole->isChecked());
        QStringList texts = imprime([&] { ok->click(); });
        // Each document begins again at page 1 and has its own closing line, though both go into
        // one job.
        QCOMPARE(texts.count(u"Página 1"_s), 2);
        QCOMPARE(texts.count(u" *****  FIM  DE  IMPRESSÃO  *****"_s), 2);
        QVERIFY(texts.indexOf(u"Nome Empresarial: Mercado Azul"_s)
                < texts.indexOf(u"Nome Empresarial: Padaria Central"_s));

        documents->view()->selectRow(1);
        // For a single document the box can be cleared. This shows the folders, and Ok waits until
        // one is chosen.
        whole->click();
        QVERIFY(folders->isVisible() && !ok->isEnabled());
        QCOMPARE(folders->count(), 4);
        folders->item(2)->setSelected(true);
        texts = imprime([&] { ok->click(); });
        QVERIFY(texts.contains(u"DÉBITO IRPJ"_s));
        // Only the chosen folder is printed: neither the initial data nor the totals come along.
        QVERIFY(!texts.contains(u"Dados Iniciais"_s) && !texts.contains(u"TOTAL"_s));
        // Another document brings back the choice of the whole one and hides the folders.
        documents->view()->selectRow(0);
        QVERIFY(whole->isChecked() && folders->isHidden() && ok->isEnabled());
    }

    void fichaCorrente()
    {
        NovoDocumento();
        gFicha = u"003A"_s;
        QVERIFY(imprime(ImprimeFichaCorrente).contains(u"Nome Empresarial: Padaria Modelo Ltda"_s));
        QCOMPARE(MessageBox::takeShown().last(), TextoMensagem(u"0991026"_s, {m_banco.pasta() + u"/job.pdf"_s}));
        gFicha = u"026A"_s;
        // Removes the file of the job above; otherwise the last check would find that one.
        QFile::remove(m_banco.pasta() + u"/job.pdf"_s);
        // This document has nothing to print in 026A, so the user gets a message and no empty file
        // is made.
        QVERIFY(imprime(ImprimeFichaCorrente).isEmpty());
        QCOMPARE(MessageBox::takeShown().last(), TextoMensagem(u"0991020"_s));
        QVERIFY(!QFile::exists(m_banco.pasta() + u"/job.pdf"_s));
    }

    // An error is told, and what was there before stays.
    void erro()
    {
        NovoDocumento();
        // Drops the messages told so far.
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::Ok);
        MessageBox::setNextAnswer(MessageBox::Ok);
        // The folder "none" does not exist, so the file cannot be created.
        const QString file = m_banco.pasta() + u"/none/job.pdf"_s;
        MessageBox::setNextFile(file);
        ImprimeDocumentos({gDeclaracao.Id_Declaracao});
        QCOMPARE(MessageBox::takeShown().last(), TextoMensagem(u"0991021"_s, {file}));
    }

    // The others are printed all the same, and what is left of it does not look whole.
    void erroEmUmDocumento()
    {
        // Fails in the midst of printing, and for one of the two documents only. It is static
        // because the table below keeps a pointer to the layout, which points to these lines.
        static constexpr LinhaImpressa broken[] = {{"", [](const Row &) {
            return gDeclaracao.No_Nome_Empresarial == "Mercado Azul" ? throw std::runtime_error("Sem leitura.")
                                                                      : QString();
        }}};
        static constexpr FichaImpressa ficha = {.fichas = "125", .linhas = broken};
        gTabela<FichaImpressa>.push_back(&ficha);
        // A failed check returns early from the test; the guard still takes the layout out, so
        // that later tests do not print it.
        const auto restore = qScopeGuard([] { gTabela<FichaImpressa>.pop_back(); });
        QList<qint64> documents;
        for (const char *name : {"No_Nome_Empresarial=Mercado Azul", "No_Nome_Empresarial=Padaria Central"}) {
            documents.append(NovoDocumento(Valores(name)));
            // Gives each document a row to print with the layout above.
            Insere(u"DADOS_EVENTOS_ESPECIAIS"_s, documents.last(), "N=1");
        }
        MessageBox::takeShown();
        const QStringList texts = imprime([&] { ImprimeDocumentos(documents); });
        const qsizetype incomplete = texts.indexOf(u" *****  IMPRESSÃO  INCOMPLETA  *****"_s);
        // The mark must come before the second document begins, which shows that it closes the
        // first and that the job went on.
        QVERIFY(incomplete > 0 && incomplete < texts.indexOf(u"Nome Empresarial: Padaria Central"_s));
        QCOMPARE(texts.count(u" *****  FIM  DE  IMPRESSÃO  *****"_s), 1);
        const QString told = MessageBox::takeShown().last();
        // The message tells both which document failed and why.
        QVERIFY(told.contains(u"Mercado Azul"_s) && told.endsWith(u"Sem leitura."_s));
    }

    // A disk that is full ends a job at once, not after its last page.
    void discoCheio()
    {
        const QString file = m_banco.pasta() + u"/full.pdf"_s;
        rlimit limit;
        getrlimit(RLIMIT_FSIZE, &limit);
        // By default this signal ends the process when a file grows past the limit. Ignored, it
        // lets the write fail with an error that the printer can report.
        const auto before = std::signal(SIGXFSZ, SIG_IGN);
        // The limit holds for every file that the process writes, so it must be lifted even when a
        // check below returns early.
        const auto restore = qScopeGuard([&] {
            setrlimit(RLIMIT_FSIZE, &limit);
            std::signal(SIGXFSZ, before);
        });
        // Only the soft limit is lowered, to 20000 bytes; with the hard one untouched the process
        // may raise it again.
        const rlimit full = {20000, limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        int pages = 0;
        QVERIFY_THROWS_EXCEPTION(PrinterError, {
            Printer printer(u"job"_s, file);
            for (; pages < 1000; ++pages, printer.newPage())
                printer.print(QString::number(pages));
        });
        // The loop would go on to 1000 pages, so stopping before 500 shows that the error comes up
        // while pages are still being written.
        QVERIFY(pages < 500);
        // The part already written must not stay behind as if it were a document.
        QVERIFY(!QFile::exists(file));
    }

    void cancelar()
    {
        const qint64 id = NovoDocumento();
        // Makes the job long enough for the key to arrive while it runs.
        for (int i = 0; i < 50; ++i)
            Insere(u"DEBITO"_s, id, "In_Grupo_Tributo=02, Co_Receita=236201");
        // With an interval of 0 it fires whenever events are handled. Until a modal window is open
        // there is nothing to press and it tries again.
        QTimer press;
        connect(&press, &QTimer::timeout, this, [] {
            if (QWidget *window = qApp->activeModalWidget())
                QTest::keyClick(window, Qt::Key_Escape);
        });
        press.start(0);
        QFile::remove(m_banco.pasta() + u"/job.pdf"_s);
        // The same document twice: no closing line at all shows that Escape ends the whole job and
        // not just the first of them.
        const QStringList texts = imprime([&] { ImprimeDocumentos({id, id}); });
        QVERIFY(!texts.contains(u" *****  FIM  DE  IMPRESSÃO  *****"_s));
        QVERIFY(!QFile::exists(m_banco.pasta() + u"/job.pdf"_s));
        // Of the two answers that imprime() lays ready only the first is used, as no box tells of
        // an end.
        QCOMPARE(MessageBox::waitingAnswers(), 1);      // nothing was saved
        // The document that was open before the job is still the current one.
        QCOMPARE(gDeclaracao.Id_Declaracao, id);
    }
};

QTEST_MAIN(TestImprimir)
#include "test_imprimir.moc"
