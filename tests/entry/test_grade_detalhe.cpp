/*
 * Operates detail lists the way a user does and checks the grid, the focus, the messages and the
 * rows behind them. Each test of a list first creates a document, describes a small list and opens
 * it; buttons and fields are then addressed by the names of their controls. The open ficha, the
 * chosen parent row and the import function are globals that must be set before the step that uses
 * them. The tests of derived columns need no window and work on a new record of each table.
 */
#include "support/Uso.h"

#include "app/navegacao.h"
#include "entry/GradeDetalhe.h"
#include "entry/colunas_derivadas.h"
#include "framework/mensagens.h"

// What the detail lists have in common, on a list of each kind.
class TestGradeDetalhe : public QObject {
    Q_OBJECT
    Banco m_banco;

    // The ficha is set before the list is created, because the constructor receives only the
    // description of the list.
    static Uso abre(const QString &ficha, const ListaDetalhe &lista)
    {
        gFicha = ficha;
        return Uso(new GradeDetalhe(lista));
    }
    // A list with what the first test needs: two key fields, a total, one rule and a limit of two
    // rows.
    static ListaDetalhe contribuicoes()
    {
        // Static, so that the rules outlast the call whose result is built from them. The rule
        // applies when the number is empty.
        static constexpr Regra rules[] = {{"1170040", Vazio<"Nu_CNPJ_CEI">, "Nu_CNPJ_CEI"}};
        // The fields of the key group are closed in an alteration, while the amount stays open.
        // The mask has two forms separated by a semicolon, one of 14 digits and one of 12.
        return {.paineis = {{"fraFonte", "", {
                    Campo{"cboIn_Mes_Competencia", Combo, "In_Mes_Competencia", "Mês", "", "CB_MESCOMPETENCIA"}
                        .emGrupo(Grupo::Chave),
                    Campo{"TDBMNu_CNPJ_CEI", Mascara, "Nu_CNPJ_CEI", "CNPJ/CEI/CPF",
                          "99\\.999\\.999\\/9999\\-99;99\\.999\\.99999\\/99"}.emGrupo(Grupo::Chave),
                    {"TDBNVa_Contribuicao", Valor, "Va_Contribuicao_Descontada", "Contribuição"}}}},
                .totais = {"Va_Contribuicao_Descontada"},
                .colunas = {{"Nu_CNPJ_CEI"}, {"In_Ano_Mes_Competencia", u"Competência"_s},
                            {"Va_Contribuicao_Descontada"}},
                .limite = 2, .altera = true, .primeiro = "Nu_CNPJ_CEI", .alteravel = "Va_Contribuicao_Descontada",
                .regras = {rules}};
    }

private slots:
    void keysStayClosedInAnAlteration()
    {
        NovoDocumento(Valores("Co_Tipo_Credito=16"));
        Uso list = abre(u"117"_s, contribuicoes());
        auto &form = list.janela<GradeDetalhe>();
        list.clica(u"cmdIncluir"_s);
        // The answer is queued before the click, because the message opens during it. Nothing has
        // been typed yet, so the rule of the empty number refuses the row.
        MessageBox::setNextAnswer(MessageBox::Ok);
        list.clica(u"cmdOk"_s);
        QCOMPARE(MessageBox::takeShown(), QStringList{TextoMensagem(u"1170040"_s)});
        // Twelve digits take the second form of the mask, as the grid shows below.
        list.digita(u"TDBMNu_CNPJ_CEI"_s, u"123456789068"_s).escolhe(u"cboIn_Mes_Competencia"_s, u"03"_s)
            .digita(u"TDBNVa_Contribuicao"_s, u"999999999999,98"_s).clica(u"cmdOk"_s);
        // Column 0 has the number of the row, so the first column described is 1 and the amount is
        // 3.
        QCOMPARE(form.grade().cellText(0, 1), u"12.345.67890/68"_s);
        QCOMPARE(form.grade().footer(3), u"999.999.999.999,98"_s);

        list.clica(u"cmdAlterar"_s);
        QVERIFY(!list.campo(u"TDBMNu_CNPJ_CEI"_s).isEditable());
        // One cent more brings the total to the highest amount that is accepted.
        list.digita(u"TDBNVa_Contribuicao"_s, u"999999999999,99"_s).clica(u"cmdOk"_s);
        QCOMPARE(form.estado(), FichaForm::Grade);

        // The greatest total is reached, and then the limit of rows.
        list.clica(u"cmdIncluir"_s).digita(u"TDBMNu_CNPJ_CEI"_s, u"11222333000181"_s)
            .digita(u"TDBNVa_Contribuicao"_s, u"0,01"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        list.clica(u"cmdOk"_s);
        QCOMPARE(list.foco(), u"TDBNVa_Contribuicao"_s);
        // With zero the total stays as it is and the second row is accepted, which fills the list.
        list.digita(u"TDBNVa_Contribuicao"_s, u"0"_s).clica(u"cmdOk"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        list.clica(u"cmdIncluir"_s);
        QVERIFY(MessageBox::takeShown().last().contains(u"limite de 2 linhas"));
        // The third row is refused before its entry opens, so the grid is still what is shown.
        QCOMPARE(form.estado(), FichaForm::Grade);
    }

    void childrenOfARow()
    {
        NovoDocumento(Valores("Co_Tipo_Credito=17"));
        const auto invoice = [](const char *number) {
            return Insere(u"REINTEGRA_EXP_DIRETA_NF"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao},
                                                         {u"Nu_NotaFiscal"_s, QString::fromLatin1(number)}});
        };
        // Two parents, of which the one not chosen gets a child. A list that forgot to filter by
        // parent would show it.
        const qint64 other = invoice("1"), parent = invoice("2");
        Insere(u"REINTEGRA_EXP_DIRETA_DSE"_s,
               {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"Id_Sequencia_Pai"_s, other}});
        // The row chosen in ficha 129 is the parent of what ficha 131 lists, and must be set
        // before that one opens.
        gLinhasEscolhidas[u"129"_s] = parent;
        Uso list = abre(u"131"_s, {
            .paineis = {{"fraDSE", "", {{"TDBMNu_Decl_Exp", Mascara, "Nu_Decl_Exp", "Número", "9999999999\\/9"}}}},
            .pai = {{"fraNF", "Nota Fiscal", {{"TDBMNu_NotaFiscal", Mascara, "Nu_NotaFiscal", "Nº", "999999999"}}}},
            .primeiro = "Nu_Decl_Exp"});
        QCOMPARE(list.texto(u"TDBMNu_NotaFiscal"_s), u"2"_s);
        QCOMPARE(list.foco(), u"cmdIncluir"_s);
        list.clica(u"cmdIncluir"_s);
        QVERIFY(!list.campo(u"TDBMNu_NotaFiscal"_s).isEditable());
        list.digita(u"TDBMNu_Decl_Exp"_s, u"21092345670"_s).clica(u"cmdOk"_s);
        // The numbering starts at 1 for each parent, although the table already has a row of the
        // other.
        QCOMPARE(RetornaCampo(u"REINTEGRA_EXP_DIRETA_DSE"_s, u"N"_s, u"Id_Sequencia_Pai = ?"_s, {parent}), u"1"_s);
    }

    // An import reads into the open part of a ficha; totals that no amount can hold take it back.
    void importIntoTheOpenPart()
    {
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=02"));
        QVariantMap part;
        int refused = 0;
        // Takes the place of the import and refers to local variables, so it must be taken away
        // again before the test ends.
        gImportaFicha = [&](const ListaAberta &list, QWidget *) {
            part = list.parte;
            // The first amount is just within the limit, the second takes the total one cent
            // beyond it, so only the second recalculation refuses.
            for (const char *amount : {"999999999999.99", "0.01"}) {
                Insere(u"SALDO_NEGATIVO_IRRF"_s, id,
                       QByteArray("Co_Tipo_Credito=02, Co_Receita=1708, Va_Imposto=") + amount);
                try {
                    list.recalcula();
                } catch (const MensagemDeRecusa &) {
                    ++refused;
                }
            }
        };
        Uso list = abre(u"029"_s, {.paineis = {{"", "", {{"TDBNVa_Imposto", Valor, "Va_Imposto", "Valor"}}}},
                                   .totais = {"Va_Imposto"}, .fixas = Valores("Co_Receita=1708")});
        list.clica(u"cmdImportar"_s);
        // Without this the global would keep references to variables that no longer exist.
        gImportaFicha = nullptr;
        QCOMPARE(part, Valores("Co_Receita=1708"));
        QCOMPARE(refused, 1);
        // Both rows are in the grid, since the refusal was caught inside the import and nothing
        // was undone.
        QCOMPARE(list.janela<GradeDetalhe>().grade().cellText(1, 0), u"2"_s);
    }

    // The lists below a row open for the one that was entered last.
    void theNewRowStaysWhereListsFollow()
    {
        NovoDocumento(Valores("Co_Tipo_Credito=17"));
        Uso list = abre(u"129"_s, {
            .paineis = {{"fraNF", "", {{"TDBMNu_NotaFiscal", Mascara, "Nu_NotaFiscal", "Nº", "999999999"}}}},
            .primeiro = "Nu_NotaFiscal", .regras = {{}}});
        // The second number is smaller than the first, so a list that jumped to the highest number
        // would show 5 instead of 3.
        for (const QString &number : {u"5"_s, u"3"_s}) {
            list.clica(u"cmdIncluir"_s).digita(u"TDBMNu_NotaFiscal"_s, number).clica(u"cmdOk"_s);
            QCOMPARE(list.texto(u"TDBMNu_NotaFiscal"_s), number);
        }
    }

    void derivedColumns_data()
    {
        QTest::addColumn<QVariantMap>("typed");
        QTest::addColumn<QVariantMap>("derived");
        const QVariantMap march = Valores("In_Mes_Apuracao=03, In_Ano_Apuracao=2010");
        // The name of each row is the table that derivedColumns works on. The same month is
        // written with spaces around the slash here and without them in the next table.
        QTest::newRow("SALDO_NEGATIVO_ESTIMATIVAS_PARCELADAS") << march
            << Valores("No_MesAno_Apuracao=Março / 2010, No_MesAno_Apuracao_Inv=201003");
        QTest::newRow("PISPASEP_COFINS_COMPENSA_NAOCUMULATIVO_EXPORTACAO") << march
            << Valores("No_MesAno_Apuracao=Março/2010");
        // The inverse form has the year first, 2010 and then quarter 2, which sorts by time.
        QTest::newRow("PISPASEP_COFINS_COMPENSACOES_EMBALAGENS")
            << Valores("In_Trimestre_Apuracao=2, In_Ano_Apuracao=2010")
            << Valores("No_TrimestreAno_Apuracao=2º Trimestre/2010, No_TrimestreAno_Apuracao_Inv=20102");
        // The due date of the compensation is empty because its month and year are not typed.
        QTest::newRow("REEMBOLSO_COMPENSACOES")
            << Valores("In_Mes_Competencia_Credito=05, In_Ano_Competencia_Credito=2019")
            << Valores("In_Ano_Mes_Competencia_Credito=201905, Da_Vencimento_Competencia_Credito=20062019, "
                       "Da_Vencimento_Competencia_Compensacao=");
        QTest::newRow("PAGAMENTO_INDEVIDO_DARF") << Valores("Da_Periodo_Apuracao=31122018")
            << Valores("Da_PA_Inv=20181231, Da_Vencimento_Inv=");
    }
    void derivedColumns()
    {
        QFETCH(QVariantMap, typed);
        QFETCH(QVariantMap, derived);
        const QString table = QString::fromLatin1(QTest::currentDataTag());
        Recordset row({table, u"0"_s, {}, {}});
        row.addNew();
        for (auto column = typed.cbegin(); column != typed.cend(); ++column)
            row.setValue(column.key().toLatin1(), *column);
        QVariantMap found;
        // Only the expected columns are collected, so a row needn't list all that a table derives.
        // One that is expected but not reported is missing from the map and fails the comparison.
        DerivaColunas(table, row, [&](const QByteArray &column, const QString &text) {
            if (derived.contains(QString::fromLatin1(column)))
                found[QString::fromLatin1(column)] = text;
        });
        QCOMPARE(found, derived);
    }

    // A derived column whose sources are missing would end the Ok of its ficha with an error.
    void everyTableHasWhatItsColumnsComeFrom()
    {
        // There is no comparison: the test passes if no table throws.
        for (Query ficha(u"SELECT DISTINCT No_Tabela FROM DIC_FICHAS WHERE No_Tabela <> ''"_s); ficha.next();) {
            const QString table = ficha.text("No_Tabela");
            Recordset row({table, u"0"_s, {}, {}});
            row.addNew();
            // Writing each result back also shows that the derived column itself exists in the
            // table.
            DerivaColunas(table, row,
                          [&](const QByteArray &column, const QString &) { row.setValue(column, QString()); });
        }
    }
};

QTEST_MAIN(TestGradeDetalhe)
#include "test_grade_detalhe.moc"
