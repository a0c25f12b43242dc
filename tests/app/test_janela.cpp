/*
 * Drives the main window MDIZUNKELTA from outside, by menu actions, keys and widgets found by
 * object name, and checks what then stands in gDeclaracao, gFicha and the database. The window
 * takes its forms and commands from two tables given here, so a test sets through a static
 * variable which document a command opens. Before each test init() leaves one document in
 * DECLARACAO and builds a new window; cleanup() destroys it. A message box takes its answer from a
 * queue, so a test has to set the answer before the step that brings up the box.
 */
#include "support/Banco.h"

#include "app/MDIZUNKELTA.h"
#include "framework/forms/FichaForm.h"
#include "platform/forms/FocusGuard.h"

#include <QPushButton>

// A form with one field, which refuses the value "recusa", and the two buttons of a row being included.
class Form : public FichaForm {
public:
    explicit Form(QWidget *parent) : FichaForm(parent)
    {
        liga(LinhasDoDocumento(u"DECLARACAO"_s));
        mostraTitulo();
        // Leaving the field runs refuse(). An accepted value goes to the column that name() reads
        // back.
        monta({{"Picture1", "", {{.nome = "TDBTNome", .tipo = Livre, .coluna = "No_Nome_Empresarial", .rotulo = "Nome",
                                  .formato = "40", .aoSair = refuse}}}});
        m_conteudo->addWidget(botao("cmdIncluir", u"&Incluir"_s, [this] { mudaEstado(Incluir); }));
        m_conteudo->addWidget(botao("cmdCancelar", u"&Cancelar"_s, [this] { mudaEstado(Grade); }));
    }
    static FichaForm *create(QWidget *parent) { return new Form(parent); }

private:
    // An empty result accepts the value; a message code holds the user in the field. Any text
    // other than "recusa" passes, the empty one included.
    static Falha refuse(const Field &field, const FichaForm &)
    {
        return {field.text() == u"recusa" ? u"0010010"_s : QString()};
    }
};

// One form serves all four names, so type() finds TDBTNome in whichever of these fichas is open.
static constexpr FormaPorNome forms[] = {
    {"frmDadIniciais", Form::create}, {"frmInfCredReintegra", Form::create}, {"frmReintegra_BE", Form::create},
    {"frmReintegra_DE", Form::create},
};

static qint64 opened, found;        // what the first command opens, and which document the third one finds open
// The third value tells what happens to the open document after the command, the fourth when the
// action is enabled. With Reabre the returned id is opened, and 0 keeps the present document if it
// still exists. An entry without a function leaves its action disabled.
static constexpr Comando commands[] = {
    {"mnuAbrir_Decla", [](QWidget *) { return opened; }, Comando::Reabre, Comando::Documentos},
    {"mnuExcluir_Decla", [](QWidget *) -> qint64 {
        gBancoDados.execute(u"DELETE FROM DECLARACAO"_s);
        return 0;
    }, Comando::Reabre, Comando::Documentos},
    {"mnuVerif_Pend", [](QWidget *) -> qint64 {
        // Has to be read before LimpaRegistrosGlobais() below empties gDeclaracao. The window must
        // load the record again afterwards, and so picks up the new date.
        found = gDeclaracao.Id_Declaracao;
        gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Verificacao_Declaracao = '31122020'"_s);
        LimpaRegistrosGlobais();
        return 0;
    }, Comando::Mantem, Comando::DocumentoAberto},
    {"mnuTrans_Internet", [](QWidget *) -> qint64 { return 0; }, Comando::Fecha},
    {"mnuNova_Decla"},
};

class TestJanela : public QObject {
    Q_OBJECT
    Banco m_banco;
    FocusGuard m_guard;
    std::unique_ptr<MDIZUNKELTA> m_window;
    qint64 m_document = 0;

    // Searches all levels below the window and gives null if no child has this name and type.
    // Callers other than note() use the result directly, so names must match exactly.
    template <class T = QWidget> T *find(const char *name) const
    {
        return m_window->findChild<T *>(QString::fromLatin1(name));
    }
    QAction *action(const char *name) const { return find<QAction>(name); }
    QString note() const { return find<QLabel>("lblAviso") ? find<QLabel>("lblAviso")->text() : QString(); }
    // Reads the database, not the field or gDeclaracao, and so proves that a value was stored.
    static QString name(qint64 id)
    {
        return RetornaCampo(u"DECLARACAO"_s, u"No_Nome_Empresarial"_s, u"Id_Declaracao = ?"_s, {id});
    }
    // Replaces the old text, because the selection is overwritten by the first key. The field
    // keeps the focus and nothing is stored yet: a Tab, a command, vaiPara() or close() has to
    // follow.
    void type(const QString &text) const
    {
        auto *edit = qobject_cast<QLineEdit *>(m_window->formAberto()->campo(u"TDBTNome"_s).editor());
        edit->setFocus();
        edit->selectAll();
        QTest::keyClicks(edit, text);
    }

private slots:
    void init()
    {
        gBancoDados.execute(u"DELETE FROM DECLARACAO"_s);
        m_document = NovoDocumento(Valores("Nu_Perfil=11170, Co_Tipo_Credito=17"));
        // The window must start without an open document, though one exists in the table.
        LimpaRegistrosGlobais();
        m_window = std::make_unique<MDIZUNKELTA>(Programa{forms, commands});
        m_window->show();
        // In an inactive window setFocus() gives no widget the keyboard focus, and the tests
        // depend on entering and leaving fields.
        QVERIFY(QTest::qWaitForWindowActive(m_window.get()));
    }
    void cleanup()
    {
        m_window.reset();
        // An answer left over means that an expected box never came; it would go to a box of the
        // next test.
        QCOMPARE(MessageBox::waitingAnswers(), 0);
    }

    void menusFollowTheDocuments()
    {
        QVERIFY(!action("mnuNova_Decla")->isEnabled());     // has no command yet
        QVERIFY(action("mnuAbrir_Decla")->isEnabled());
        QVERIFY(!action("mnuVerif_Pend")->isEnabled());
        opened = m_document;
        action("mnuAbrir_Decla")->trigger();
        QCOMPARE(gDeclaracao.Id_Declaracao, m_document);
        QVERIFY(action("mnuVerif_Pend")->isEnabled());
        // The command returns 0, but its document is gone, so the window has to close it instead
        // of keeping it.
        action("mnuExcluir_Decla")->trigger();
        QCOMPARE(gDeclaracao.Id_Declaracao, 0);
        QVERIFY(!action("mnuVerif_Pend")->isEnabled() && !action("mnuAbrir_Decla")->isEnabled());
        QTest::keyClick(m_window.get(), Qt::Key_F6);
        QVERIFY(!find("picTreeView")->isAncestorOf(m_window->focusWidget()));
    }

    void commandsAndTheOpenDocument()
    {
        const qint64 other = NovoDocumento();
        m_window->ExibeDocumentoAberto({m_document});
        type(u"Nova Padaria"_s);
        action("mnuVerif_Pend")->trigger();
        QCOMPARE(found, m_document);
        QCOMPARE(gDeclaracao.Id_Declaracao, m_document);    // the command has loaded nothing for good
        QCOMPARE(gDeclaracao.Da_Verificacao_Declaracao.texto(), u"31122020"_s);
        QCOMPARE(name(m_document), u"Nova Padaria"_s);      // stored before the command
        // Ficha 127 tells the next two cases apart: staying in the document keeps 127, opening
        // another one starts at 001.
        QVERIFY(m_window->vaiPara({gDeclaracao.Id_Declaracao, u"127"_s}));
        opened = 0;
        action("mnuAbrir_Decla")->trigger();                // nothing chosen: the same document at the same ficha
        QCOMPARE(gDeclaracao.Id_Declaracao, m_document);
        QCOMPARE(gFicha, u"127"_s);
        opened = other;
        action("mnuAbrir_Decla")->trigger();
        QCOMPARE(gDeclaracao.Id_Declaracao, other);
        QCOMPARE(gFicha, u"001"_s);
        action("mnuTrans_Internet")->trigger();
        QCOMPARE(gDeclaracao.Id_Declaracao, 0);
    }

    void fichas()
    {
        m_window->ExibeDocumentoAberto({m_document});
        QCOMPARE(gFicha, u"001"_s);
        QVERIFY(m_window->formAberto());
        QTest::keyClick(m_window.get(), Qt::Key_2, Qt::ControlModifier);    // the button "Crédito"
        auto *tree = find<QTreeWidget>("tvwFichas1");
        QVERIFY(tree->isVisible() && tree->selectedItems().isEmpty());
        // Finds the entry by the start of its text at any depth, and opens it with Return as a
        // user would.
        const auto choose = [&](const QString &text) {
            tree->setCurrentItem(tree->findItems(text, Qt::MatchStartsWith | Qt::MatchRecursive).value(0));
            QTest::keyClick(tree, Qt::Key_Return);
        };
        choose(u"Bens Exportados"_s);
        QCOMPARE(gFicha, u"128"_s);
        QVERIFY(m_window->formAberto());
        choose(u"Declaração de Exportação - DE"_s);
        QCOMPARE(note(), u"Nenhuma Nota Fiscal Incluída"_s);
        // Ficha 130 can be reached without an invoice: vaiPara() succeeds and the window shows the
        // note in place of a form. With no field to enter, the focus belongs in the tree.
        QVERIFY(m_window->vaiPara({m_document, u"001"_s}) && m_window->vaiPara({m_document, u"130"_s}));
        QVERIFY(find("picTreeView")->isAncestorOf(m_window->focusWidget()));
        Insere(u"REINTEGRA_EXP_DIRETA_NF"_s, {{u"Id_Declaracao"_s, m_document}});
        choose(u"Declaração de Exportação - DE"_s);
        QVERIFY(m_window->formAberto());
    }

    // Enter behind the last field leaves the focus beside it. Opened again, the page must not give it back.
    void closedFichaKeepsNoFocus()
    {
        m_window->ExibeDocumentoAberto({m_document});
        find("Picture1")->setFocus();
        // Makes sure that there is a remembered focus to lose; otherwise the last check would
        // prove nothing.
        QVERIFY(find<QSplitter>("")->focusWidget());
        action("mnuFechar_Decla")->trigger();
        QVERIFY(!find<QSplitter>("")->focusWidget());
    }

    void headerTellsTheVerification()
    {
        // The result alone does not count as a verification while the document has no date. Once
        // mnuVerif_Pend sets 31122020, the header joins both: 2 gives the plural "erros", 1 the
        // singular "aviso".
        Insere(u"VERIFICACAO"_s, m_document, "Nu_Erros=2, Nu_Avisos=1");
        m_window->ExibeDocumentoAberto({m_document});
        const auto *state = find<QLabel>("lblVerificacao");
        QVERIFY(state->text().contains(u"ainda não verificadas"));
        action("mnuVerif_Pend")->trigger();
        QCOMPARE(state->text(), u"2 erros e 1 aviso na verificação de 31/12/2020"_s);
        type(u"Outra Padaria"_s);
        QTest::keyClick(m_window->focusWidget(), Qt::Key_Tab);
        // The change is reported through the event loop, so the label may follow the Tab with a
        // delay.
        QTRY_VERIFY(state->text().startsWith(u"Alterado depois"));
        // Opening again reads the record from the database, which shows that the mark of the
        // change was stored.
        m_window->ExibeDocumentoAberto({m_document});
        QVERIFY(state->text().startsWith(u"Alterado depois"));
        QVERIFY(!gDeclaracao.Da_Alteracao.vazio());

        // What follows the first change of a ficha counts, too.
        type(u"Padaria Nova"_s);
        QTest::keyClick(m_window->focusWidget(), Qt::Key_Tab);
        // Wait until this change is stored; a late one would set Da_Alteracao again after the
        // UPDATE and hide a missing mark for the next change.
        QTRY_COMPARE(name(m_document), u"Padaria Nova"_s);
        gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Alteracao = ''"_s);
        type(u"Padaria Velha"_s);
        action("mnuVerif_Pend")->trigger();
        QVERIFY(!gDeclaracao.Da_Alteracao.vazio());

        // A restored document brings no result.
        gBancoDados.execute(u"DELETE FROM VERIFICACAO"_s);
        m_window->ExibeDocumentoAberto({m_document});
        QVERIFY(state->text().startsWith(u"Última verificação"));
        type(u"Mais uma Padaria"_s);
        QTest::keyClick(m_window->focusWidget(), Qt::Key_Tab);
        QTRY_VERIFY(state->text().startsWith(u"Alterado depois"));
    }

    void helpTellsWhatTheFieldTakes()
    {
        m_window->ExibeDocumentoAberto({m_document});
        type(u"Padaria"_s);
        // Drops the messages shown so far, so that value(0) below is the help text.
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::Ok);
        action("mnuAjuda_Ficha")->trigger();
        QVERIFY(MessageBox::takeShown().value(0).contains(u"não se pode colar"_s));
    }

    void refusedValueKeepsTheFicha()
    {
        m_window->ExibeDocumentoAberto({m_document});
        type(u"recusa"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        // The refusal uses up the answer set above, and vaiPara() reports false with the ficha
        // unchanged.
        QVERIFY(!m_window->vaiPara({gDeclaracao.Id_Declaracao, u"127"_s}));
        QCOMPARE(gFicha, u"001"_s);
        QTest::keyClick(m_window->focusWidget(), Qt::Key_Escape);       // gives it up
        QVERIFY(m_window->vaiPara({gDeclaracao.Id_Declaracao, u"127"_s}));
        QVERIFY(name(m_document) != u"recusa");
    }

    void editingKeepsTheWindow()
    {
        m_window->ExibeDocumentoAberto({m_document});
        QTest::mouseClick(find("cmdIncluir"), Qt::LeftButton);
        QVERIFY(!find("picTreeView")->isEnabled());
        QVERIFY(!action("mnuAbrir_Decla")->isEnabled());
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::Ok);
        // close() returns false when the window ignores the close event, as it must during an
        // inclusion.
        QVERIFY(!m_window->close());
        QVERIFY(MessageBox::takeShown().value(0).startsWith(u"Termine a inclusão"));
        QTest::keyClick(find("cmdIncluir"), Qt::Key_Escape);
        QVERIFY(find("picTreeView")->isEnabled());
        type(u"Última Padaria"_s);
        // No field was left before this, so closing itself has to store the typed name.
        QVERIFY(m_window->close());
        QCOMPARE(name(m_document), u"Última Padaria"_s);
    }
};

QTEST_MAIN(TestJanela)
#include "test_janela.moc"
