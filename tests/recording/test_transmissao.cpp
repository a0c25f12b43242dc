#include "support/Banco.h"

#include "app/programa.h"
#include "platform/forms/FocusGuard.h"
#include "platform/forms/Grid.h"
#include "recording/destino.h"
#include "recording/forms/frmMostraDocGravado.h"
#include "recording/gravacao.h"
#include "recording/transmissao.h"

class TestTransmissao : public QObject {
    Q_OBJECT
    QTemporaryDir m_folder;
    QWidget m_window;

    void install(const QString &name, const QByteArray &bytes = {})
    {
        const QString target = m_folder.filePath(name);
        QFile::remove(target);
        if (bytes.isEmpty()) {
            QVERIFY(QFile::copy(QStringLiteral(CLOSED_LIBRARY), target));
        } else {
            QFile file(target);
            QVERIFY(file.open(QIODevice::WriteOnly) && file.write(bytes) > 0);
        }
    }

private slots:
    void initTestCase()
    {
        MessageBox::takeShown();
        QStandardPaths::setTestModeEnabled(true);
        gCaminho = m_folder.path();
    }

    // Without the transmission program the user learns where to get it.
    void notInstalled()
    {
        const QString settings = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
        QVERIFY(QDir().mkpath(settings));
        QFile::remove(settings + u"/kav-tra.ini"_s);
        QString caption;
        FocusGuard guard;
        QTimer::singleShot(0, [&] {
            QWidget *dialog = QApplication::activeModalWidget();
            caption = dialog->windowTitle();
            QVERIFY(QTest::qWaitForWindowActive(dialog));
            QTest::keyClick(dialog->focusWidget(), Qt::Key_O, Qt::ShiftModifier);
        });
        QVERIFY(!Transmite_Documento(u"/x.dec"_s, &m_window, false, {}));
        QCOMPARE(caption, u"Transmitir via Internet"_s);

        QFile file(settings + u"/kav-tra.ini"_s);
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write("[Kav-tra]\nPath=" + m_folder.path().toUtf8() + "\nVersao=2.1\n");
        QCOMPARE(BibliotecaTransmissao(), QString());       // its folder lacks the library
    }

    void answers_data()
    {
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QList<int>>("pressed");
        QTest::addColumn<bool>("taken");
        QTest::addColumn<QString>("last");

        QTest::newRow("taken") << "0"_ba << QList<int>{1} << true << u"/ação.dec|1|janela"_s;
        QTest::newRow("refused") << "149"_ba << QList<int>{1} << false << u"/ação.dec|1|janela"_s;
        QTest::newRow("delivered before, rectify") << "490"_ba << QList<int>{MessageBox::Yes, 1} << false
            << u"Grave um documento retificador e faça a transmissão"_s;
        QTest::newRow("delivered before") << "4901"_ba << QList<int>{MessageBox::No, 1} << false
            << u"ERRO! O DOCUMENTO NÃO FOI TRANSMITIDO. Já foi entregue documento original para este contribuinte."_s;
    }
    void answers()
    {
        QFETCH(QByteArray, answer);
        QFETCH(QList<int>, pressed);
        install(u"TRAVEN21.so"_s);
        qputenv("TRAVEN_ANSWER", answer);
        for (int button : pressed)
            MessageBox::setNextAnswer(button);
        QTEST(Transmite_Documento(u"/ação.dec"_s, &m_window, true, u"Padaria"_s), "taken");
        const QStringList shown = MessageBox::takeShown();
        QCOMPARE(shown.size(), pressed.size());
        QFETCH(QString, last);
        QCOMPARE(shown.last(), last + u"\n\nPadaria"_s);
    }

    // Nothing is sent twice, or as it was before a change, unless the user wants it.
    void window()
    {
        const Banco banco;
        install(u"TRAVEN21.so"_s);
        qputenv("TRAVEN_ANSWER", "0");
        const QString hoje = QDate::currentDate().toString(u"ddMMyyyy"_s);
        const auto grava = [](const QString &numero, const QString &transmissao) {
            NovoDocumento({{u"Nu_Sequencial"_s, numero}, {u"Da_Transmissao_Declaracao"_s, transmissao}});
            const QString arquivo = ArquivoDestino({});
            QVERIFY(QDir().mkpath(QFileInfo(arquivo).path()));
            GravaArquivoEntrega(arquivo);
        };
        grava(u"001"_s, hoje);
        grava(u"002"_s, hoje);
        const QString recibo = ArquivoDestino({}).chopped(3) + u"REC"_s;
        QVERIFY(QFile::copy(ArquivoDestino({}), recibo));
        grava(u"003"_s, hoje);
        const QString pasta = gCaminho + u"/Documentos Gravados/"_s;
        QVERIFY(QFile::copy(ArquivoDestino({}), pasta + QFileInfo(ArquivoDestino({})).fileName()));

        frmMostraDocGravado form(frmMostraDocGravado::Transmissao, nullptr);
        form.show();
        const auto *grid = form.findChild<Grid *>(u"Grid"_s);
        auto *todas = form.findChild<QPushButton *>(u"cmdTodas"_s);
        const auto transmitidas = [&] {
            QStringList textos;
            for (int row = 0; row < grid->view()->model()->rowCount(); ++row)
                textos.append(grid->cellText(row, 5));
            return textos.join(u", "_s);
        };
        const auto envia = [&](const QList<int> &respostas) {
            MessageBox::takeShown();
            for (const int resposta : respostas)
                MessageBox::setNextAnswer(resposta);
            form.findChild<QPushButton *>(u"cmdOk"_s)->click();
            return MessageBox::takeShown();
        };
        QCOMPARE(transmitidas(), u"NÃO, NÃO, Não conferida, NÃO"_s);
        todas->click();
        QCOMPARE(grid->selectedRows(), QList<int>({0, 1, 3}));

        // Two documents were altered or deleted since, and the day of another has passed.
        gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Alteracao = '99991231000000' WHERE Nu_Sequencial = '001'"_s);
        gBancoDados.execute(u"DELETE FROM DECLARACAO WHERE Nu_Sequencial = '003'"_s);
        grava(u"004"_s, u"15032021"_s);
        QVERIFY(form.lista(pasta));
        todas->click();
        const QString pergunta = envia({MessageBox::OnEnter}).value(0);
        QVERIFY2(pergunta.contains(QRegularExpression(
            u"^Alterados ou excluídos .*:\n.* nº 003 .*\n.* nº 001 .*\n.* nº 003 .*\n\n"
             "Gravados com uma data .*:\n.* nº 004 .*\n\n"_s)),
            qPrintable(pergunta));

        QCOMPARE(envia({MessageBox::Yes, MessageBox::Ok, MessageBox::Ok, MessageBox::Ok}).size(), 4);
        QCOMPARE(grid->selectedRows(), QList<int>());
        QVERIFY(!todas->isEnabled());
        // The receipts are still to come.
        QVERIFY(form.lista(pasta));
        QCOMPARE(transmitidas(), u"SIM, SIM, SIM, Não conferida, SIM"_s);
        grid->view()->selectAll();
        QVERIFY(envia({MessageBox::OnEnter}).value(0).startsWith(u"Já transmitidos:\n"_s));
    }

    // A batch names its receipt as it likes. Beside other files that is none of the document.
    void receiptOfAnyName()
    {
        const Banco banco;
        NovoDocumento();
        const QString name = NomeArquivoEntrega();
        for (const auto &[folder, sent] : {std::pair{u"/stick/"_s, u"NÃO"_s},
                                           {u'/' + name.chopped(4) + u'/', u"Não conferida"_s}}) {
            const QString path = banco.pasta() + folder;
            QVERIFY(QDir().mkpath(path));
            GravaArquivoEntrega(path + name);
            QVERIFY(QFile::copy(path + name, path + u"0001.BIN"_s));
            frmMostraDocGravado form(frmMostraDocGravado::Transmissao, nullptr);
            QVERIFY(form.lista(path));
            QCOMPARE(form.findChild<Grid *>(u"Grid"_s)->cellText(0, 5), sent);
        }
    }

    // Who reads that his document was sent takes the stick out, and then answers. It is sent all the same.
    void stickTakenOut()
    {
        const Banco banco;
        install(u"TRAVEN21.so"_s);
        qputenv("TRAVEN_ANSWER", "0");
        qputenv("TRAVEN_REMOVES", "1");
        const auto stays = qScopeGuard([] { qunsetenv("TRAVEN_REMOVES"); });
        NovoDocumento({{u"Da_Transmissao_Declaracao"_s, QDate::currentDate().toString(u"ddMMyyyy"_s)}});
        const QString stick = banco.pasta() + u"/stick/"_s, file = stick + NomeArquivoEntrega();
        QVERIFY(QDir().mkpath(stick));
        GravaArquivoEntrega(file);
        QVERIFY(QFile::copy(file, file + u".copy"_s));

        frmMostraDocGravado form(frmMostraDocGravado::Transmissao, nullptr);
        QVERIFY(form.lista(stick));
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.findChild<QPushButton *>(u"cmdOk"_s)->click();
        QCOMPARE(MessageBox::takeShown().size(), 1);
        QVERIFY(!QFile::exists(file) && QFile::rename(file + u".copy"_s, file));
        QVERIFY(form.lista(stick));
        QCOMPARE(form.findChild<Grid *>(u"Grid"_s)->cellText(0, 5), u"SIM"_s);
    }

    // A library that cannot be loaded is named, and its document not taken for sent.
    void damaged()
    {
        QTemporaryDir other;
        const QString settings = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
        QSettings(settings + u"/kav-tra.ini"_s, QSettings::IniFormat).setValue(u"Kav-tra/Path"_s, other.path());
        QFile file(other.filePath(u"TRAVEN21.so"_s));
        QVERIFY(file.open(QIODevice::WriteOnly) && file.write("no library") > 0);
        file.close();
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(!Transmite_Documento(u"/x.dec"_s, &m_window, false, {}));
        QVERIFY(MessageBox::takeShown().value(0).contains(file.fileName()));
    }

    void receipt()
    {
        const auto check = [](const QString &number) {
            return Confere_Autenticacao_VA5(number, u"11222333000181  "_s, u"0000000042"_s, {2021, 3, 5}, {9, 7, 1});
        };
        QVERIFY(!check(u"1234567890"_s).has_value());
        install(u"KORVAL32.so"_s);
        QVERIFY(check(u"1234567890"_s) == true);
        QVERIFY(check(u"1234567891"_s) == false);
    }
};

QTEST_MAIN(TestTransmissao)
#include "test_transmissao.moc"
