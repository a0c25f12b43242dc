#include "support/Uso.h"

#include "app/MDIZUNKELTA.h"
#include "credits/FamiliaCredito.h"
#include "framework/dicionario.h"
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

    // What the family of a credit must hand over for each of its fichas
    void everyFichaIsWhole()
    {
        QSet<QString> forms, used;
        for (const FormaPorNome &form : Formas())
            forms.insert(QString::fromLatin1(form.nome));
        constexpr const char *computed = "103 106 112 172 179 186 193";     // from other fichas
        QStringList missing;
        for (Query row(u"SELECT DISTINCT Nu_Ficha FROM CB_PERFIL_FICHAS ORDER BY 1"_s); row.next();) {
            const TipoFichaDicionario &ficha = DicionarioFicha(row.text("Nu_Ficha"));
            const auto demand = [&](bool there, const char *what) {
                if (!there)
                    missing.append(u"%1 (%2): %3"_s.arg(ficha.Nu_Ficha, ficha.No_Descricao, QString::fromUtf8(what)));
            };
            const auto in = [&](const auto &table) {
                return std::ranges::any_of(table,
                                           [&](const auto *line) { return Contem(line->fichas, ficha.Nu_Ficha); });
            };
            used.insert(ficha.Nome_Form_No);
            demand(forms.contains(ficha.Nome_Form_No), "give its form a line in the \"formas\" of its family");
            if (ficha.Nu_Pasta != 2)
                continue;
            demand(in(gTabela<Verificacao>), "give it a line in the \"verificacoes\" of its family");
            demand(in(gTabela<FichaImpressa>), "give it a line in the \"impressas\" of its family");
            demand(!ficha.In_Numerada || in(gTabela<RegrasFicha>) || Contem(computed, ficha.Nu_Ficha),
                   "give it a line in the \"regras\" of its family");
        }
        for (const QString &form : forms - used)
            missing.append(form + u": no ficha of a document has this form"_s);
        QVERIFY2(missing.isEmpty(), qPrintable(missing.join(u'\n')));
    }

    // A column of a list that is delivered, but that no form shows, would always be empty.
    void everyColumnIsShown()
    {
        constexpr const char *computed = "026D 103 106 112 172 173 177 179 180 184 186 187 191 193 194 198",
            // Chosen together with another column, or for the whole list
            *others = "In_Ano In_Mes In_Decendio In_DCTF_CP In_Ano_Competencia In_Mes_Competencia In_Obrigada_NFS "
                      "Da_Emissao Da_Emissao_Captacao Nu_CNPJ_CEI Co_Pais Co_Moeda Co_Receita Co_Variacao";
        for (Query row(u"SELECT DISTINCT Nu_Ficha FROM CB_PERFIL_FICHAS JOIN DIC_FICHAS USING (Nu_Ficha) "
                       "WHERE Nu_Pasta = 2 AND In_Numerada"_s); row.next();) {
            const QString ficha = row.text("Nu_Ficha");
            if (Contem(computed, ficha))
                continue;
            DocumentoComFicha(ficha);
            const Uso window = Uso::abre(ficha);
            for (Query field(u"SELECT No_Campo FROM DIC_LINHAS WHERE Nu_Ficha = ? AND No_Campo <> ''"_s, {ficha});
                 field.next();) {
                const QString column = field.text("No_Campo");
                const auto shows = [&](const Field *shown) {
                    return !column.compare(QLatin1String(shown->column()), Qt::CaseInsensitive);
                };
                QVERIFY2(Contem(others, column) || std::ranges::any_of(window.janela<FichaForm>().campos(), shows),
                         qPrintable(ficha + u": give "_s + column + u" a field in its form"_s));
            }
        }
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
        window.ExibeDocumentoAberto({id});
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

    // "Incluir" opens the fields that an empty list shows: none comes or goes.
    void aNewRowHasTheFieldsOfItsList()
    {
        const qint64 id = NovoDocumento();
        MDIZUNKELTA window({Formas(), Comandos()});
        window.show();
        window.ExibeDocumentoAberto({id});
        int lists = 0;
        for (const QString &ficha : FichasDocumento()) {
            QVERIFY(window.vaiPara({id, ficha}));
            auto *add = window.formAberto()->findChild<QPushButton *>(u"cmdIncluir"_s);
            if (!add)
                continue;
            ++lists;
            const auto shown = [&] {
                QStringList names;
                for (const Field *field : window.formAberto()->campos())
                    if (!field->isHidden())
                        names.append(field->objectName());
                return names;
            };
            const QStringList before = shown();
            add->click();
            QCOMPARE(shown(), before);
            window.formAberto()->findChild<QPushButton *>(u"cmdCancelar"_s)->click();
        }
        QVERIFY(lists > 15);
    }

    // The rows of this list have a period, though it stands once in the navigation.
    void placeInAPeriod()
    {
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=01, Nu_Perfil=13010"), Valores("In_Ano_Apuracao=2020, "
            "In_Trimestre_Apuracao=3, Nu_Primeiro_Ano_Livro=2020, Nu_Primeiro_Mes_Livro=07"));
        MDIZUNKELTA window({Formas(), Comandos()});
        window.show();
        window.ExibeDocumentoAberto({id});
        QVERIFY(window.vaiPara({id, u"021"_s, u"2020100"_s}));
        QCOMPARE(gFicha, u"021"_s);
    }

    // After a command the next row is stored where the last one was.
    void theSameRowsComeBack()
    {
        static constexpr Comando nothing[] = {
            {"mnuAbrir_Decla", [](QWidget *) -> qint64 { return 0; }, Comando::Reabre, Comando::Documentos}};
        MDIZUNKELTA window({Formas(), nothing});
        const auto comeBack = [&] { window.findChild<QAction *>(u"mnuAbrir_Decla"_s)->trigger(); };

        qint64 id = NovoDocumento(Valores("Co_Tipo_Documento=01, Co_Tipo_Credito=01, Nu_Perfil=11010"),
                                  Valores("In_IPI_Dec_Mensal=2, In_Ano_Apuracao=2006, In_Trimestre_Apuracao=2"));
        for (const char *month : {"In_Ano=2006, In_Mes=04", "In_Ano=2006, In_Mes=05"})
            Insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, id, month);
        window.ExibeDocumentoAberto({id, u"011"_s, u"2006050"_s});
        QCOMPARE(gMesLivroIPI, u"05"_s);
        comeBack();
        QCOMPARE(gMesLivroIPI, u"05"_s);

        id = NovoDocumento(Valores("Co_Tipo_Documento=03, Co_Tipo_Credito=14, Nu_Perfil=13140"));
        Insere(RetornaTabelaFicha(u"107"_s), id, "N=1, Nu_PIS_PASEP=12345678919");
        const qint64 second = Insere(RetornaTabelaFicha(u"107"_s), id, "N=2, Nu_PIS_PASEP=12056412547");
        window.ExibeDocumentoAberto({id, u"107"_s});
        window.formAberto()->vaiPara(second, {});
        comeBack();
        QCOMPARE(window.formAberto()->dados().rows().key(), second);
        QVERIFY(window.vaiPara({id, u"108"_s}));
        comeBack();
        QCOMPARE(window.formAberto()->dados().rows().source().values.last().toLongLong(), second);
    }

    // What would be typed there is neither verified nor delivered.
    void aLostFichaDoesNotOpen()
    {
        const qint64 id = NovoDocumento(
            Valores("Co_Tipo_Documento=01, Co_Tipo_Credito=01, Nu_Perfil=11010, Da_Transmissao_Declaracao=15122020"),
            Valores("In_IPI_Dec_Mensal=2, In_Ano_Apuracao=2020, In_Trimestre_Apuracao=2"));
        MDIZUNKELTA window({Formas(), Comandos()});
        window.ExibeDocumentoAberto({id});
        gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Transmissao_Declaracao = '02072020'"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(!window.vaiPara({id, u"023"_s}));
        QCOMPARE(MessageBox::takeShown().size(), 1);
        QCOMPARE(gFicha, u"001"_s);
        QVERIFY(window.formAberto());
    }

    // A ficha opens at its top, also where its list stands far below; who comes back to the list sees it whole.
    void listWithTheFocusIsSeen()
    {
        const qint64 id = DocumentoComFicha(u"014"_s);
        MDIZUNKELTA window({Formas(), Comandos()});
        window.resize(911, 512);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        const auto opensAtItsTop = [&] {
            window.ExibeDocumentoAberto({id, u"014"_s});
            const auto *title = window.formAberto()->findChild<QLabel *>(u"lblTituloForm"_s);
            return title->visibleRegion().boundingRect() == title->rect();
        };
        QVERIFY(opensAtItsTop());
        QVERIFY(window.formAberto()->findChild<QPushButton *>(u"cmdIncluir"_s)->hasFocus());
        Insere(u"IPI_RESSARCIMENTO_CP_PERIODO"_s, {{u"Id_Declaracao"_s, id}, {u"N"_s, 1}});
        QVERIFY(opensAtItsTop());
        const auto *list = window.formAberto()->findChild<Grid *>();
        QVERIFY(list && list->view()->hasFocus());
        window.formAberto()->findChild<QPushButton *>(u"cmdIncluir"_s)->setFocus();
        list->view()->setFocus();
        QCOMPARE(list->visibleRegion().boundingRect(), list->rect());
    }

    // The months of the IPI book ask something above a list that small screens do not reach.
    void focusIsSeenWhereAFichaOpens()
    {
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Documento=01, Co_Tipo_Credito=01, Nu_Perfil=11010"),
                                        Valores("In_IPI_Dec_Mensal=2, In_Ano_Apuracao=2006, In_Trimestre_Apuracao=2"));
        Insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, id, "In_Ano=2006, In_Mes=04");
        MDIZUNKELTA window({Formas(), Comandos()});
        window.resize(911, 512);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        window.ExibeDocumentoAberto({id, u"011"_s, u"2006040"_s});
        QCOMPARE(gMesLivroIPI, u"04"_s);
        QVERIFY(!window.focusWidget()->visibleRegion().isEmpty());
    }
};

QTEST_MAIN(TestTelas)
#include "test_telas.moc"
