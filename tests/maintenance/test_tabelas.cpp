/*
 * Tests the import of a tables file into the program's database and the dialog in which users keep
 * their own revenue codes. Before each test, init() makes a fresh Banco and points gCaminho at its
 * folder. The import tests build a file with novoArquivo(), hand it to LerBancos(), and then look
 * at the text returned or the error thrown, at the rows and at whether the file is still there.
 * Message boxes take their answers from a queue, so an answer is set before the action that opens
 * the box.
 */
#include "Retrato.h"

#include "app/programa.h"
#include "framework/consultas.h"
#include "maintenance/atualizacao_tabelas.h"
#include "maintenance/codigos_receita.h"
#include "maintenance/forms/frmUtil_ManutCodigo.h"
#include "platform/forms/Grid.h"
#include "support/Uso.h"

#include <QListWidget>

class TestTabelas : public QObject {
    Q_OBJECT
    std::unique_ptr<Banco> m_banco;

    // Follows m_banco and not gCaminho, so months() can move the program's folder and still reach
    // the file where it was.
    QString arquivo() const { return m_banco->pasta() + u'/' + ArquivoTabelas; }
    // The tables file that comes with the program, then changed.
    void novoArquivo(const QStringList &mudancas)
    {
        // QFile::copy does not overwrite, and refused() comes here again while the file of the
        // case before is still in place.
        QFile::remove(arquivo());
        QVERIFY(QFile::copy(QFileInfo(BancoVazio()).dir().filePath(ArquivoTabelas), arquivo()));
        Database tabelas;
        tabelas.open(arquivo());
        for (const QString &mudanca : mudancas)
            tabelas.execute(mudanca);
    }

private slots:
    void init()
    {
        // The old Banco goes before the new one is built; the assignment alone would have both
        // alive for a moment.
        m_banco.reset();
        m_banco = std::make_unique<Banco>();
        gCaminho = m_banco->pasta();
    }
    // An answer left over means that a box the test expected was never shown.
    void cleanup() { QCOMPARE(MessageBox::waitingAnswers(), 0); }

    void update()
    {
        // Two codes of the user: 999501 stays his own, while 999401 also comes in the new file as
        // an official one.
        Insere(u"TRIBUTO"_s, Valores("Co_Receita=999501, In_Grupo_Tributo=02, In_VSC=1, No_Receita=Minha"));
        Insere(u"TRIBUTO"_s, Valores("Co_Receita=999401, In_Grupo_Tributo=02, In_VSC=1, No_Receita=Agora oficial"));
        // Only CB_UF and TRIBUTO_GRUPO become newer. ZZ comes and AC goes, so CB_UF has 27 rows
        // before and after although one row is new.
        novoArquivo({u"UPDATE HEADER_TABELAS SET Versao_Tabela = 900, Data_Versao = '09/02/2021' "
                     "WHERE Nome_Tabela IN ('CB_UF', 'TRIBUTO_GRUPO')"_s,
                     u"UPDATE HEADER SET VersaoTabelasVNC = 900, DataTabelasVNC = '10/02/2021'"_s,
                     u"INSERT INTO HEADER_TABELAS SELECT 'DECLARACAO', 999, '', 0"_s,
                     u"INSERT INTO CB_UF (Co_UF) VALUES ('ZZ')"_s, u"DELETE FROM CB_UF WHERE Co_UF = 'AC'"_s,
                     u"UPDATE TRIBUTO SET No_Receita = 'Outro nome' WHERE Co_Receita = '208901'"_s,
                     u"INSERT INTO TRIBUTO (Co_Receita, No_Receita, In_VSC) VALUES ('999401', 'Oficial', '2')"_s});
        // Only the record of the user's choice is stored here. TRIBUTO itself is not touched, so
        // the 'A' found there later has to be put in by the import.
        Insere(u"PERIODICIDADE_ALTERADA"_s, Valores("Co_Receita=019001, In_Periodicidade=A"));
        // Counted with both own codes in the table. The official 999401 replaces the user's row
        // instead of joining it, so the number must be the same afterwards.
        const int receitas = gBancoDados.value(u"SELECT count(*) FROM TRIBUTO"_s).toInt();
        const QString fim = LerBancos(arquivo());
        QVERIFY2(fim.startsWith(u"Tabelas atualizadas com sucesso.\n\nUF: 27 linhas (antes 27), 1 nova ou alterada\n"),
                 qPrintable(fim));
        QVERIFY2(fim.contains(u"\n1 código que você incluiu continua na tabela.\n") && fim.contains(u": 9994-01. "),
                 qPrintable(fim));
        // A plain merge would give 2 here: rows that the file no longer has are removed.
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM CB_UF WHERE Co_UF IN ('ZZ', 'AC')"_s).toInt(), 1);
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM TRIBUTO"_s).toInt(), receitas);
        QCOMPARE(Retrato::linhas(u"SELECT No_Receita FROM TRIBUTO WHERE Co_Receita LIKE '99_401' "
                                 "OR Co_Receita LIKE '99_501' ORDER BY Co_Receita"_s, {}, gBancoDados),
                 QStringList({u"Oficial"_s, u"Minha"_s}));
        QVERIFY(ExisteRegistro(u"TRIBUTO"_s, u"Co_Receita = '019001' AND In_Periodicidade = 'A'"_s));
        // TRIBUTO was not raised to 900 in the file, yet it ends with the version and date of
        // TRIBUTO_GRUPO.
        QCOMPARE(Retrato::linhas(u"SELECT Nome_Tabela, Data_Versao FROM HEADER_TABELAS WHERE Versao_Tabela = 900"_s, {},
                                 gBancoDados),
                 QStringList({u"CB_UF|09/02/2021"_s, u"TRIBUTO|09/02/2021"_s, u"TRIBUTO_GRUPO|09/02/2021"_s}));
        QCOMPARE(Retrato::linhas(u"SELECT * FROM HEADER"_s, {}, gBancoDados),
                 QStringList(u"ZUNKELTA69690|900|10/02/2021|0"_s));
        // The file lay in the program's own folder and is removed after the import; months() has
        // the opposite case.
        QVERIFY(!QFile::exists(arquivo()));
        Database copia;
        // The backup shows the state before the import, in which 999401 still has the user's name.
        copia.open(gCaminho + u"/BKP_ZUNKELTA69.db"_s, Database::ReadOnly);
        QCOMPARE(copia.value(u"SELECT count(*) FROM TRIBUTO WHERE No_Receita = 'Agora oficial'"_s).toInt(), 1);
    }

    // A program of some months ago gets the present tables, from a stick that serves other computers as well.
    void months()
    {
        // Ages the installed database: the rates after 202607 go, all versions fall to 380, and a
        // month that is far ahead is added.
        for (const char *sql : {"DELETE FROM CB_TAXA_SELIC WHERE In_AnoMes > 202607",
                "INSERT INTO CB_TAXA_SELIC VALUES (209901, 1)", "UPDATE HEADER_TABELAS SET Versao_Tabela = 380",
                "UPDATE HEADER SET VersaoTabelasZunkElta = 380"})
            gBancoDados.execute(QString::fromLatin1(sql));
        novoArquivo({});
        // From here on the file lies outside the program's folder, so it must outlive the import.
        gCaminho += u"/programa"_s;
        QVERIFY(QDir().mkdir(gCaminho));
        const QString fim = LerBancos(arquivo());
        // One sentence, an empty line and one table make two line breaks. Any other table reported
        // would add a third, though every version was lowered.
        QVERIFY2(fim.contains(u"\nTAXA SELIC: ") && fim.count(u'\n') == 2, qPrintable(fim));
        QVERIFY(ExisteRegistro(u"CB_TAXA_SELIC"_s, u"In_AnoMes = 202610"_s));
        // The added month survives, whereas update() expects CB_UF to lose the row that its file
        // lacks.
        QVERIFY(ExisteRegistro(u"CB_TAXA_SELIC"_s, u"In_AnoMes = 209901"_s));
        QCOMPARE(LerBancos(arquivo()), u"Não existem atualizações. "_s);
        QVERIFY(QFile::exists(arquivo()));
    }

    void refused()
    {
        // Each change to the file is paired with the beginning of the answer; an empty one stands
        // for an exception.
        const std::pair<const char *, const char *> casos[] = {
            {"DELETE FROM HEADER", "Não existem atualizações. "},
            {"UPDATE HEADER SET Versao = 'ZUNKELTA70700'", "O arquivo de tabelas não é compatível"},
            {"UPDATE HEADER SET data = '09/01/2021'", "O arquivo de tabelas não é compatível"},
            {"UPDATE HEADER SET VersaoTabelasVNC = VersaoTabelasVNC - 1", "A versão do arquivo de tabelas é anterior"},
            {"DROP TABLE CB_PAIS", ""}};
        const QString antes = Retrato::banco();
        for (const auto &[mudanca, motivo] : casos) {
            // Two tables are made newer in each case, so there would be something to import if the
            // case's own change did not prevent it.
            novoArquivo({QString::fromUtf8(mudanca), u"UPDATE HEADER_TABELAS SET Versao_Tabela = 900 "
                                                      "WHERE Nome_Tabela IN ('CB_UF', 'CB_PAIS')"_s});
            if (*motivo)
                QVERIFY(LerBancos(arquivo()).startsWith(QString::fromUtf8(motivo)));
            else        // the change of other tables is undone
                QVERIFY_THROWS_EXCEPTION(DatabaseError, LerBancos(arquivo()));
            QCOMPARE(Retrato::banco(), antes);
            QVERIFY(QFile::exists(arquivo()));
        }
    }

    // It is the file that is told damaged, in words that do not frighten for the documents.
    void damaged()
    {
        novoArquivo({});
        // The beginning of the file stays and the rest is cut off.
        QVERIFY(QFile::resize(arquivo(), 30000));
        try {
            LerBancos(arquivo());
            QFAIL("accepted");
        } catch (const DatabaseError &error) {
            QVERIFY(error.text().startsWith(u"O arquivo de tabelas está danificado"));
        }
    }

    // The user's own codes, entered by keyboard.
    void codes()
    {
        const qint64 id = NovoDocumento();
        // The dialog shows a box while it opens. The answer must wait before the constructor runs,
        // and the test goes on only when it has been used.
        MessageBox::setNextAnswer(MessageBox::Ok);
        frmUtil_ManutCodigo dialogo(nullptr);
        dialogo.show();
        Uso janela(dialogo);
        QTRY_COMPARE(MessageBox::waitingAnswers(), 0);
        auto *grupos = dialogo.findChild<QListWidget *>(u"trvGrTrib"_s);
        auto *grade = dialogo.findChild<Grid *>(u"TDBGTabCoReceita"_s);
        QCOMPARE(grupos->count(), 23);
        QCOMPARE(grupos->item(6)->text(), u"Imposto de Exportação"_s);
        // The second entry is group 02, as the row saved below shows.
        grupos->setCurrentRow(1);

        janela.clica(u"cmdIncluir"_s);
        QCOMPARE(janela.foco(), u"tdbmCoRec"_s);
        // Wrong check digit; in the table for good; in another group
        const std::pair<const char *, const char *> recusados[] = {{"1234", "O código de receita é inválido"},
            {"0026", "e não pode ser incluído"}, {"0190", "em outro grupo"}};
        for (const auto &[codigo, motivo] : recusados) {
            // Empties the list of shown boxes, so that the text checked below belongs to this code
            // alone.
            MessageBox::takeShown();
            MessageBox::setNextAnswer(MessageBox::Ok);
            janela.digita(u"tdbmCoRec"_s, QString::fromLatin1(codigo));
            QVERIFY2(MessageBox::takeShown().join(QString()).contains(QString::fromUtf8(motivo)), codigo);
            QCOMPARE(janela.foco(), u"tdbmCoRec"_s);
        }
        QCOMPARE(ErroCodigoReceita(u"1234"_s, {}, u"20"_s), QString());     // of a GPS, without a check digit
        janela.digita(u"tdbmCoRec"_s, u"9995"_s);
        // The variation "1" is answered with a box and "01" is taken; with 9995 it makes the
        // stored code 999501.
        MessageBox::setNextAnswer(MessageBox::Ok);
        janela.digita(u"TDBMVar"_s, u"1"_s);
        janela.digita(u"TDBMVar"_s, u"01"_s).escolhe(u"cmbPeriodicidade"_s, u"Mensal"_s);
        // A name of digits and a space is refused, so the name is entered a second time.
        MessageBox::setNextAnswer(MessageBox::Ok);
        janela.digita(u"TDBTNoCodRec"_s, u"1 23"_s);
        janela.digita(u"TDBTNoCodRec"_s, u"Receita minha"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        janela.clica(u"cmdOk"_s);
        QCOMPARE(Retrato::linhas(u"SELECT * FROM TRIBUTO WHERE In_VSC = '1'"_s, {}, gBancoDados),
                 QStringList(u"999501|02|IRPJ|Receita minha|M||1|1|1"_s));
        QCOMPARE(grade->cellText(grade->view()->currentIndex().row(), 0), u"9995"_s);
        QVERIFY(ExisteReceitaTributo(u"9995"_s));       // a payment of it may be claimed

        // Altered, then kept because a document uses it, then deleted
        janela.clica(u"cmdAlterar"_s).digita(u"TDBTNoCodRec"_s, u"Outra"_s);
        MessageBox::setNextAnswer(MessageBox::Yes);
        janela.clica(u"cmdOk"_s);
        QCOMPARE(gBancoDados.value(u"SELECT No_Receita FROM TRIBUTO WHERE In_VSC = '1'"_s).toString(), u"Outra"_s);
        // While this row uses the code, deleting ends in a box with Ok. Once the row is gone, the
        // same button asks, and Yes deletes.
        const qint64 uso = Insere(u"PAGAMENTO_INDEVIDO_DARF_SIMPLES"_s, id, "Co_Receita=9995");
        MessageBox::setNextAnswer(MessageBox::Ok);
        janela.clica(u"cmdExcluir"_s);
        gBancoDados.execute(u"DELETE FROM PAGAMENTO_INDEVIDO_DARF_SIMPLES WHERE rowid = ?"_s, {uso});
        MessageBox::setNextAnswer(MessageBox::Yes);
        janela.clica(u"cmdExcluir"_s);
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM TRIBUTO WHERE In_VSC = '1'"_s).toInt(), 0);

        // Of a code that the program brings only the periodicity can be altered; debits that have it are counted.
        Insere(u"DEBITO"_s, id, "In_Grupo_Tributo=02, Co_Receita=208901, In_Periodicidade=T");
        int linha = 0;
        // The search has no other end than a match, so the group selected above must contain 2089.
        while (grade->cellText(linha, 0) != u"2089")
            ++linha;
        grade->view()->selectRow(linha);
        janela.clica(u"cmdAlterar"_s).escolhe(u"cmbPeriodicidade"_s, u"Anual"_s);
        MessageBox::setNextAnswer(MessageBox::Yes);
        janela.clica(u"cmdOk"_s);
        QVERIFY(MessageBox::takeShown().join(QString()).contains(u"ficarão com erro: 1 (documentos: 1)."));
        QCOMPARE(Retrato::linhas(u"SELECT * FROM PERIODICIDADE_ALTERADA"_s, {}, gBancoDados),
                 QStringList(u"208901|A"_s));
    }
};

QTEST_MAIN(TestTabelas)
#include "test_tabelas.moc"
