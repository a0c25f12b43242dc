#include "support/LeitorEntrega.h"
#include "support/Uso.h"

#include "app/MDIZUNKELTA.h"
#include "app/programa.h"
#include "document/NovaKelta.h"
#include "framework/mensagens.h"
#include "program/program.h"
#include "recording/documento_gravado.h"
#include "recording/forms/frmConfirma_Gerar.h"
#include "verification/forms/frmVerifica.h"

// A taxpayer's way from an empty program to the file that is delivered, through the real windows.
class TestRoad : public QObject {
    Q_OBJECT
    Banco m_banco;
    FocusGuard m_guard;

    // Runs a menu command and serves the dialog that it opens, once that waits for the user.
    template <class Dialog>
    static void executa(MDIZUNKELTA &janela, const char *comando, const std::function<void(Dialog &)> &serve)
    {
        QTimer user;
        bool served = false;
        connect(&user, &QTimer::timeout, &user, [&] {
            auto *dialog = dynamic_cast<Dialog *>(QApplication::activeModalWidget());
            if (served || !dialog)
                return;
            dialog->activateWindow();
            if (!dialog->isActiveWindow() || !dialog->focusWidget()
                || dialog->focusWidget() != QApplication::focusWidget())
                return;
            served = true;
            serve(*dialog);
        });
        user.start(10);
        janela.findChild<QAction *>(QLatin1String(comando))->trigger();
        QVERIFY2(served, comando);
    }
    static Uso ficha(MDIZUNKELTA &janela, const char *codigo)
    {
        if (!janela.AbreFicha(QString::fromLatin1(codigo)))
            qFatal("ficha %s does not open", codigo);
        return Uso(*janela.formAberto());
    }
    // Types each text where the focus is and goes on with Enter.
    static void segue(const QStringList &textos)
    {
        for (const QString &texto : textos) {
            QTest::keyClicks(QApplication::focusWidget(), texto);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        }
    }
    static void debito(MDIZUNKELTA &janela, const char *codigo, const QString &receita, const QString &valor)
    {
        Uso form = ficha(janela, codigo);
        form.clica(u"cmdIncluir"_s);
        auto *codes = qobject_cast<QComboBox *>(form.campo(u"cboCo_Receita"_s).editor());
        form.escolhe(u"cboCo_Receita"_s, codes->itemText(codes->findText(receita, Qt::MatchStartsWith)))
            .escolhe(u"cboIn_Ano_Apuracao"_s, u"2021"_s)
            .escolhe(u"cboIn_Mes_Apuracao"_s, u"Fevereiro"_s)
            .digita(u"TDBMDa_Vencimento_Imposto"_s, u"25032021"_s)
            .digita(u"TDBNVa_Principal_Debito"_s, valor)
            .clica(u"cmdOk"_s);
    }

private slots:
    void fromTheMenuToTheDeliveryFile()
    {
        gCaminho = m_banco.pasta();
        MDIZUNKELTA janela({Formas(), Comandos(), AoAbrirDocumento});
        janela.resize(1240, 800);
        janela.show();
        QVERIFY(QTest::qWaitForWindowActive(&janela));

        MessageBox::setNextAnswer(MessageBox::Ok);      // the document is created
        executa<frmNovaKelta>(janela, "mnuNova_Decla", [](frmNovaKelta &) {
            segue({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"decl"_s, u"pagamento"_s,
                   u"n"_s, u""_s, u""_s, u""_s, u""_s, u"darf comum"_s, u"2089"_s, u"irpj"_s, u"15032019"_s});
        });
        QCOMPARE(gFicha, u"001"_s);
        QCOMPARE(MessageBox::waitingAnswers(), 0);

        ficha(janela, "001").digita(u"TDBTNo_TitularPF"_s, u"Padaria Modelo Ltda"_s)
            .escolhe(u"cboCo_Alegacao_Inconstitucionalidade"_s, u"Não"_s);
        ficha(janela, "003A")
            .digita(u"TDBTNo_Representante"_s, u"Maria da Silva"_s)
            .digita(u"TDBMNu_CPF_Representante"_s, u"52998224725"_s)
            .digita(u"TDBTNo_Responsavel"_s, u"Rui Costa"_s)
            .digita(u"TDBMNu_CPF_Responsavel"_s, u"11144477735"_s);
        ficha(janela, "025").digita(u"TDBNVa_Credito_Inicial"_s, u"15000"_s).digita(u"TDBNVa_Credito"_s, u"12345,67"_s);
        ficha(janela, "026A").clica(u"cmdIncluir"_s).digita(u"TDBMDa_Periodo_Apuracao"_s, u"28022019"_s)
            .digita(u"TDBMNu_CPF_CNPJ_Pagamento"_s, u"000181"_s).digita(u"TDBMDa_Vencimento"_s, u"15032019"_s)
            .digita(u"TDBNVa_Principal"_s, u"15000"_s).clica(u"cmdOk"_s);
        debito(janela, "055", u"2362"_s, u"3000"_s);
        debito(janela, "063", u"2172"_s, u"2000"_s);
        QCOMPARE(ficha(janela, "025").texto(u"TDBNVa_Saldo_Credito_Original"_s), u"7.728,44"_s);

        // The order of the two debits is still open. Its issue leads to the ficha where it is mended.
        executa<frmVerifica>(janela, "mnuVerif_Pend",
                             [](frmVerifica &list) { QTest::keyClick(list.focusWidget(), Qt::Key_Return); });
        QTRY_COMPARE(gFicha, u"094"_s);
        Uso(*janela.formAberto()).clica(u"cmdOrdenar"_s).clica(u"cmdIncluirTodos"_s).clica(u"cmdOk"_s);
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::Ok);
        janela.findChild<QAction *>(u"mnuVerif_Pend"_s)->trigger();
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0801150"_s)));

        for (int box = 0; box < 2; ++box)
            MessageBox::setNextAnswer(MessageBox::Ok);
        executa<frmConfirma_Gerar>(janela, "GravarDocumentoAberto", [](frmConfirma_Gerar &form) {
            QTest::keyClick(form.focusWidget(), Qt::Key_Return);
        });
        QCOMPARE(MessageBox::waitingAnswers(), 0);
        const QList<DocumentoGravado> gravados = ListaDocumentosGravados(gCaminho + u"/Documentos Gravados"_s, false);
        QCOMPARE(gravados.size(), 1);
        const ArquivoLido arquivo = LeArquivoEntrega(gravados.first().arquivo);
        QCOMPARE(arquivo.faltas, QStringList());
        QCOMPARE(arquivo.comId("R54").size(), 2);
    }
};

QTEST_MAIN(TestRoad)
#include "test_road.moc"
