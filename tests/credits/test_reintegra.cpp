/*
 * Tests the Reintegra credit from typing to the written file, along with the checks and the import
 * of its goods, invoices and export documents. The two road tests work through the menu and the
 * forms with Caminho. The tests with data rows instead store records straight in a Banco, verify
 * or import a single ficha, and compare the message codes that end up in ERRO_PENDENCIA or
 * ERRO_IMPORTA. The helpers build keys, numbers and requests that agree with each other, so that a
 * case shows little beyond its own message. A Banco must be alive before pedido() stores anything,
 * and the program's globals carry the current document and ficha between the calls.
 */
#include "document/NovoDocumentoValido.h"
#include "support/Caminho.h"

#include "entry/GradeDetalhe.h"
#include "import/importacao.h"
#include "verification/verificacao.h"

#include <QClipboard>

namespace {

// Both have 14 digits, which the fixed offsets in daChave() rely on. empresa issues the invoices
// unless a case says otherwise; outra is the exporter that buys, a stranger or the succeeded
// company, depending on the case.
const QByteArray empresa = "11222333000181", outra = "33000167000101";

// Access key of an invoice: month and year of its emission, issuer, model, number and random code
QByteArray chave(const QByteArray &anoMes, int numero, const QByteArray &emitente = empresa, const char *modelo = "55",
                 const char *codigo = "12345678")
{
    // These are the 43 digits before the check digit: 2 + 4 of year and month + 14 of the issuer +
    // 2 of the model + 3 of the series + 9 of the number + 1 + 8 of the code. A numero of more
    // than nine digits would not be cut and would make the key too long.
    const QByteArray digits = "35" + anoMes + emitente + modelo + "001"
        + QByteArray::number(numero).rightJustified(9, '0') + '1' + codigo;
    return digits + QByteArray::number(CalculaDVModulo11(QLatin1String(digits), 44, 9));
}
// The columns that the form fills from it
QByteArray daChave(const QByteArray &chave)
{
    // The offsets follow the order in chave(): year and month at 2, issuer at 6, model at 20,
    // series at 22, number at 25. As every column is cut from the key, a row never contradicts its
    // own key; chave("1912", 43) gives Da_Emissao=1912 and Nu_NotaFiscal=000000043.
    return "Nu_Chave_Acesso_NF=" + chave + ", Da_Emissao=" + chave.mid(2, 4) + ", Nu_CNPJ_Emitente=" + chave.mid(6, 14)
        + ", Nu_Serie=" + chave.mid(22, 3) + ", Nu_NotaFiscal=" + chave.mid(25, 9);
}

// A number of an export document with its check digit
QByteArray completa(const QByteArray &digits, bool (*valida)(const QString &))
{
    // Tries the ten digits in turn and keeps the first that the program's own validation accepts,
    // so the tests need no second copy of the check digit rule.
    for (char last = '0'; last <= '9'; ++last)
        if (valida(QLatin1String(digits + last)))
            return digits + last;
    // A prefix that the validation refuses with every digit ends the whole program. For the
    // constants below, that happens before the first test runs.
    qFatal("%s has no check digit", digits.constData());
}
const QByteArray due = completa("20BR000000042", ValidaNumeroDUE);
const QByteArray de = completa("2201234567", ValidaDeclaracaoExportacao);
const QByteArray registro = "201234567001";

// A request of the first quarter of 2020, or with other columns in the row of its credit
qint64 pedido(const char *credito = "")
{
    // These defaults make the request for January to March 2020, the quarter that the months in
    // the invoice cases are measured against.
    QVariantMap row = Valores("In_Ano=2020, In_Trimestre=1, In_Perc_Nacional_Custo=1, "
                              "In_Perc_Nacional_Industrializacao=1");
    // Columns given by the caller replace the defaults of the same name, and the others stay.
    // "In_Ano=2015" alone therefore means the first quarter of 2015.
    row.insert(Valores(credito));
    return NovoDocumento(Valores("Co_Tipo_Documento=01, Co_Tipo_Credito=17, Nu_Perfil=11170"), row);
}

QString codigos(const char *tabela = "ERRO_PENDENCIA")
{
    // A code appears once for each row that has it, so a message on two lines is expected twice.
    // An empty table gives NULL, which becomes an empty string: that is how a case without
    // messages compares. The table's name is put into the text because SQL cannot bind it as a
    // value.
    return gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM %1"_s.arg(QLatin1String(tabela))).toString();
}

} // namespace

// Qt Test runs each private slot as a test, and a slot ending in _data supplies the rows for its
// namesake. QFETCH and QTEST find a column by its name in quotes, so renaming one means changing
// both slots.
class TestReintegra : public QObject {
    Q_OBJECT

private slots:
    // Two goods, one of them worth less than a cent, a direct export and a sale to an exporter with their documents,
    // from the menu to the file
    void requestRoad()
    {
        Caminho road;
        road.cria({u"pessoa j"_s, empresa, u"15032021"_s, u"demais pessoas"_s, u"pedido de ress"_s, u"reintegra"_s,
                   u"n"_s, u""_s, u""_s, u"1"_s, u"2020"_s, u" "_s});
        // The invoice comes before its document on ficha 139, because a document's row points to
        // its invoice through Id_Sequencia_PAI. The base of 50000 is less than the total of 60000,
        // which is allowed.
        road.ficha("129").clica(u"cmdIncluir"_s).digita(u"TDBMNu_Chave_Acesso_NF"_s, chave("2002", 42))
            .digita(u"TDBNVa_Total_NF"_s, u"60000"_s).digita(u"TDBNVa_BC_Reintegra"_s, u"50000"_s).clica(u"cmdOk"_s);
        // Typed in lower case on purpose: the road must still end without pending messages.
        road.ficha("139").clica(u"cmdIncluir"_s).digita(u"TDBMNu_Decl_Unica_Exp"_s, due.toLower()).clica(u"cmdOk"_s);
        // December 2019 is the month before the quarter, and an invoice of that month still
        // counts.
        road.ficha("132").clica(u"cmdIncluir"_s).digita(u"TDBMNu_Chave_Acesso_NF"_s, chave("1912", 43))
            .digita(u"tdbmNu_CNPJ_ECE"_s, outra).digita(u"TDBNVa_Total_NF_ECE"_s, u"20000"_s)
            .digita(u"TDBNVa_BC_ECE"_s, u"20000"_s).clica(u"cmdOk"_s);
        road.ficha("133").clica(u"cmdIncluir"_s).digita(u"TDBMNu_Reg_Exp"_s, registro)
            .digita(u"TDBMNu_Decl_Exp"_s, de).clica(u"cmdOk"_s);
        // The bases of the goods add up to those of the invoices: 69990.01 + 9.99 = 70000 = 50000
        // + 20000. At 0.1% the first good yields 69.99; the second would yield 0.00999, less than
        // a cent, so its credit is left untyped. Changing one amount means changing its
        // counterparts too.
        road.ficha("128").clica(u"cmdIncluir"_s).digita(u"TDBMCo_NCM"_s, u"02011000"_s)
            .digita(u"TDBNVa_BC_Reintegra"_s, u"69990,01"_s).digita(u"TDBNVa_Reintegra"_s, u"69,99"_s).clica(u"cmdOk"_s)
            .clica(u"cmdIncluir"_s).digita(u"TDBMCo_NCM"_s, u"02012010"_s)
            .digita(u"TDBNVa_BC_Reintegra"_s, u"9,99"_s).clica(u"cmdOk"_s)
            .tecla(u"chkIn_Perc_Nacional_Custo"_s, QString())
            .tecla(u"chk_In_Perc_Nacional_Industrializacao"_s, QString());
        QCOMPARE(road.ficha("128").janela<GradeDetalhe>().grade().footer(1), u"2"_s);       // the number of goods
        QCOMPARE(road.ficha("127").texto(u"TDBNVa_Pedido_Ressarcimento"_s), u"69,99"_s);
        QCOMPARE(road.pendencias().join(u", "_s), QString());
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        for (const char *line : {"S27", "S29", "S32", "S33", "S39"})
            QCOMPARE(file.comId(line).size(), 1);
        // One record for each of the two goods; the other records checked above occur once.
        QCOMPARE(file.comId("S28").size(), 2);
    }

    // The credit that was asked for before is used. Debits may exceed it until the document is verified.
    void compensationRoad()
    {
        Caminho road;
        road.cria({u"pessoa j"_s, empresa, u"15032021"_s, u"demais pessoas"_s, u"decl"_s, u"reintegra"_s, u"n"_s, u""_s,
                   u""_s, u" "_s, NumeroDocumentoEntregue(empresa, u"150720"_s, 1, 17), u""_s, u""_s, u"1"_s, u"2020"_s,
                   u" "_s});
        road.ficha("127").digita(u"TDBNVa_Credito"_s, u"1000"_s).digita(u"TDBNVa_Credito_Data_Transmissao"_s, u"900"_s);
        road.debito("055", u"2362"_s, u"1200"_s);
        // The balance starts from the credit at the date of transmission, not from the original
        // credit: 900 - 1200 = -300. With 1000 it would have been -200.
        QCOMPARE(road.ficha("127").texto(u"TDBNVa_Saldo_Credito"_s), u"-300,00"_s);
        QCOMPARE(road.pendencias().join(u", "_s), u"1270040"_s);
        // Raising the credit to 1200 covers the debit exactly, 1200 - 1200 = 0, and the file can
        // then be written.
        road.ficha("127").digita(u"TDBNVa_Credito"_s, u"1200"_s)
            .digita(u"TDBNVa_Credito_Data_Transmissao"_s, u"1200"_s);
        QCOMPARE(road.grava().comId("S27").size(), 1);
    }

    // An access key fills what it tells, from the clipboard too, and stands once the invoice is stored.
    void accessKey()
    {
        Banco banco;
        pedido();
        Uso form = Uso::abre(u"129"_s);
        form.clica(u"cmdIncluir"_s);
        // Goes through the real clipboard and Ctrl+V, since pasting reaches the editor by another
        // way than typed digits. It returns the invoice number, a field that is filled only as a
        // consequence of the key.
        const auto paste = [&](const QString &text) {
            QApplication::clipboard()->setText(text);
            QTest::keyClick(form.campo(u"TDBMNu_Chave_Acesso_NF"_s).editor(), Qt::Key_V, Qt::ControlModifier);
            return form.texto(u"TDBMNu_NotaFiscal"_s);
        };
        // A text that is no access key must leave the number empty, even though 42 could pass for
        // an invoice number.
        QCOMPARE(paste(u"42"_s), QString());
        QCOMPARE(paste(chave("2003", 42)), u"000000042"_s);
        QCOMPARE(form.texto(u"lblDa_Emissao"_s), u"Mar/2020"_s);
        form.digita(u"TDBNVa_Total_NF"_s, u"10"_s).digita(u"TDBNVa_BC_Reintegra"_s, u"10"_s).clica(u"cmdOk"_s)
            .clica(u"cmdAlterar"_s);
        // The key is locked once the row is stored, so the focus goes to the first field that can
        // still be changed.
        QVERIFY(!form.campo(u"TDBMNu_Chave_Acesso_NF"_s).isEditable());
        QCOMPARE(form.foco(), u"TDBNVa_Total_NF"_s);

        // Its export documents go with it.
        Insere(u"REINTEGRA_EXP_DIRETA_DUE"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao},
                                               {u"Id_Sequencia_PAI"_s, gLinhasEscolhidas[u"129"_s]}});
        // The answer has to be set before the click on cmdExcluir, which asks for confirmation.
        // cmdCancelar first leaves the change begun above.
        MessageBox::setNextAnswer(MessageBox::Yes);
        form.clica(u"cmdCancelar"_s).clica(u"cmdExcluir"_s);
        QVERIFY(!ExisteRegistro(u"REINTEGRA_EXP_DIRETA_DUE"_s, u"1"_s));
    }

    void goods_data()
    {
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("bem");
        QTest::addColumn<QString>("codigos");
        const auto good = [](const char *name, const char *credit, const char *row, const char *codes) {
            QTest::newRow(name) << QString::fromLatin1(credit) << QString::fromLatin1(row)
                                << QString::fromLatin1(codes);
        };
        // Since August 2025 small companies have a rate of their own.
        good("everybody's rate", "In_Ano=2025, In_Trimestre=4", "Co_NCM=02011000, Va_BC_Reintegra=200000, "
             "Va_Reintegra=200", "1280080 1280090");
        // The credit is 3% of the base, 6000 of 200000, against 0.1% in the row before. It brings
        // 1280130 and not 1280070, the code for a credit above the highest rate.
        good("more than that", "In_Ano=2025, In_Trimestre=4", "Co_NCM=02011000, Va_BC_Reintegra=200000, "
             "Va_Reintegra=6000", "1280080 1280090 1280130");
        // The rate fell from 3% to 1% within the quarter.
        good("highest rate", "In_Ano=2015", "Co_NCM=02011000, Va_BC_Reintegra=1000, Va_Reintegra=30",
             "1280080 1280090 1280140");
        // One cent over 3% of 1000 is enough to add 1280070; exactly 30.00 in the row before does
        // not.
        good("above it", "In_Ano=2015", "Co_NCM=02011000, Va_BC_Reintegra=1000, Va_Reintegra=30.01",
             "1280080 1280070 1280090 1280140");
        // Even a credit of zero gets 1280030 here. In_Perc_Nacional is set because pedido() fills
        // only the two later declarations, and without it a message about the declaration could
        // join in.
        good("no rate yet", "In_Ano=2011, In_Perc_Nacional=1", "Co_NCM=02011000, Va_BC_Reintegra=1, Va_Reintegra=0",
             "1280080 1280030");
        // Neither this row nor the next has goods, hence 1280000 in both. They stand on either
        // side of a change: in the third quarter of 2014 the two declarations from pedido() do not
        // suffice and 1280100 comes, while in the fourth it takes setting one of them to 0 to get
        // 1280120.
        good("one declaration", "In_Ano=2014, In_Trimestre=3", "", "1280000 1280100");
        good("two declarations", "In_Ano=2014, In_Trimestre=4, In_Perc_Nacional_Industrializacao=0", "",
             "1280000 1280120");
    }
    void goods()
    {
        QFETCH(QString, credito);
        QFETCH(QString, bem);
        Banco banco;
        const qint64 id = pedido(qPrintable(credito));
        // No row at all is a case of its own, not a good with empty columns.
        if (!bem.isEmpty())
            Insere(u"REINTEGRA_BENS_EXP"_s, id, qPrintable(bem));
        VerificaFicha(u"128"_s);
        // The expected text is compared by its column name; fetching it into a variable called
        // codigos would hide the function.
        QTEST(codigos(), "codigos");
    }

    void invoices_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QByteArray>("chave");
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("outros");
        QTest::addColumn<QString>("codigos");
        const char *succeeded = "In_Credito_Sucedida=1, Nu_CNPJ_Sucedida=33000167000101, Da_Evento_Sucedida=15022020";
        const auto invoice = [](const char *name, const char *ficha, const QByteArray &key, const char *credit,
                                const char *more, const char *codes) {
            QTest::newRow(name) << QString::fromLatin1(ficha) << key << QString::fromLatin1(credit)
                                << QString::fromLatin1(more) << QString::fromLatin1(codes);
        };
        // None of these invoices gets an export document, and 1290130 or 1320150 is in every
        // expectation; what remains is the message of the case. For the first quarter of 2020,
        // December passes while November and April get 1290070.
        invoice("month before", "129", chave("1912", 1), "", "", "1290130");
        invoice("two months before", "129", chave("1911", 1), "", "", "1290070 1290130");
        invoice("month after", "129", chave("2004", 1), "", "", "1290070 1290130");
        invoice("of another company", "129", chave("2001", 1, outra), "", "", "1290150 1290130");
        // The succession is dated 15 February 2020. The other company's invoice of February is
        // accepted, and the one of March gets 1290120.
        invoice("of the succeeded company", "129", chave("2002", 1, outra), succeeded, "", "1290130");
        invoice("after the succession", "129", chave("2003", 1, outra), succeeded, "", "1290120 1290130");
        // Two departures in one row: model 65 instead of 55, and a total of 9.99 under the base of
        // 10. Hence two codes besides 1290130.
        invoice("not electronic", "129", chave("2001", 1, empresa, "65"), "", "Va_Total_NF=9.99",
                "1290100 1290130 1290140");
        invoice("sale", "132", chave("2001", 1), "", "Nu_CNPJ_ECE=33000167000101", "1320150");
        invoice("sale to itself", "132", chave("2001", 1), "", "Nu_CNPJ_ECE=11222333000181", "1320140 1320150");
        invoice("sale to nobody", "132", chave("2001", 1), "", "", "1320075 1320150");
    }
    void invoices()
    {
        QFETCH(QString, ficha);
        QFETCH(QByteArray, chave);
        QFETCH(QString, credito);
        QFETCH(QString, outros);
        Banco banco;
        const qint64 id = pedido(qPrintable(credito));
        const bool direct = ficha == u"129";
        const QByteArray amounts = direct ? "Va_Total_NF=10, Va_BC_Reintegra=10" : "Va_Total_NF_ECE=10, Va_BC_ECE=10";
        QVariantMap row = Valores(daChave(chave) + ", " + amounts);
        // Inserted last so that a case can replace an amount, as Va_Total_NF=9.99 does with the 10
        // above.
        row.insert(Valores(qPrintable(outros)));
        row[u"Id_Declaracao"_s] = id;
        Insere(direct ? u"REINTEGRA_EXP_DIRETA_NF"_s : u"REINTEGRA_VENDA_EXP_NF"_s, row);
        VerificaFicha(ficha);
        QTEST(codigos(), "codigos");
    }

    // An invoice has another access key once it was refused, and counts in one quarter only.
    void claimedTwice_data()
    {
        QTest::addColumn<QString>("outroCredito");      // where it stands, too
        QTest::addColumn<QByteArray>("outraNota");
        QTest::addColumn<QString>("direta");
        QTest::addColumn<QString>("venda");
        // Same month, issuer, series and number as the first invoice, but another random code, so
        // the whole key differs. Comparing keys alone would not find the repetition.
        const QByteArray again = chave("1912", 1, empresa, "55", "87654321");
        // December 2019 lies inside the fourth quarter and is also the month accepted before the
        // first quarter of 2020, so one invoice can be claimed in both. The same year alone keeps
        // the first quarter, which makes a second request for the same period; that one brings no
        // message about repetition.
        const QString own, before = u"In_Ano=2019, In_Trimestre=4"_s, same = u"In_Ano=2020"_s;
        QTest::newRow("same list") << own << again << u"1290110 1290130 1290110 1290130"_s
                                   << u"1320110 1320150 1320110 1320150"_s;
        QTest::newRow("other number") << own << chave("1912", 2) << u"1290130 1290130"_s << u"1320150 1320150"_s;
        QTest::newRow("quarter before") << before << again << u"1290130 1290160"_s << u"1320150 1320160"_s;
        QTest::newRow("earlier request of the quarter") << same << again << u"1290130"_s << u"1320150"_s;
    }
    void claimedTwice()
    {
        QFETCH(QString, outroCredito);
        QFETCH(QByteArray, outraNota);
        QFETCH(QString, direta);
        QFETCH(QString, venda);
        for (const bool direct : {true, false}) {
            // Declared inside the loop so that the rows and messages of the first table do not
            // reach the check of the second.
            Banco banco;
            const QString table = direct ? u"REINTEGRA_EXP_DIRETA_NF"_s : u"REINTEGRA_VENDA_EXP_NF"_s;
            const QByteArray amounts = direct
                ? ", Va_Total_NF=10, Va_BC_Reintegra=10"
                : ", Va_Total_NF_ECE=10, Va_BC_ECE=10, Nu_CNPJ_ECE=33000167000101";
            // The order matters: the other request is created first, so that id is the latest
            // document when the ficha is verified. Without another request, other is 0 and both
            // invoices go into id, which is why "same list" expects its codes twice.
            const qint64 other = outroCredito.isEmpty() ? 0 : pedido(qPrintable(outroCredito)), id = pedido();
            Insere(table, id, daChave(chave("1912", 1)) + amounts);
            Insere(table, other ? other : id, daChave(outraNota) + amounts);
            VerificaFicha(direct ? u"129"_s : u"132"_s);
            QCOMPARE(codigos(), direct ? direta : venda);
        }
    }

    void documents_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("tabela");
        // The first character of a line picks the invoice, 1 or 2, and the columns begin after the
        // space.
        QTest::addColumn<QStringList>("linhas");        // the invoice of each, and its numbers
        QTest::addColumn<QString>("codigos");
        const auto numbers = [](const QByteArray &number, const QByteArray &declaration) {
            return QString::fromLatin1("Nu_Reg_Exp=" + number + ", Nu_Decl_Exp=" + declaration);
        };
        const auto unique = [](const QByteArray &number) { return QString::fromLatin1("Nu_Decl_Unica_Exp=" + number); };
        const QByteArray other = completa("2201234999", ValidaDeclaracaoExportacao);
        // Returns the row unfinished, so that each case can append its list of lines and its
        // codes, in the order of the columns.
        const auto table = [](const char *name, const char *ficha, const char *tabela) -> QTestData & {
            return QTest::newRow(name) << QString::fromLatin1(ficha) << QString::fromLatin1(tabela);
        };
        table("two invoices, one register", "130", "REINTEGRA_EXP_DIRETA_DE")
            << QStringList{u"1 "_s + numbers(registro, de), u"2 "_s + numbers(registro, de)} << QString();
        table("twice", "130", "REINTEGRA_EXP_DIRETA_DE")
            << QStringList{u"1 "_s + numbers(registro, de), u"1 "_s + numbers(registro, de)} << u"1300050 1300050"_s;
        // Two invoices may share a register, as in the first case, but not with different
        // declarations. Both rows are reported, not just the second.
        table("two declarations of a register", "130", "REINTEGRA_EXP_DIRETA_DE")
            << QStringList{u"1 "_s + numbers(registro, de), u"2 "_s + numbers(registro, other)} << u"1300055 1300055"_s;
        table("both wrong", "130", "REINTEGRA_EXP_DIRETA_DE")
            << QStringList{u"1 "_s + numbers("", "1")} << u"1300010 1300110"_s;
        table("year before", "139", "REINTEGRA_EXP_DIRETA_DUE")
            << QStringList{u"1 "_s + unique(completa("19BR000000042", ValidaNumeroDUE))} << QString();
        table("year after the document", "139", "REINTEGRA_EXP_DIRETA_DUE")
            << QStringList{u"1 "_s + unique(completa("22BR000000042", ValidaNumeroDUE))} << u"1390210"_s;
        // Written out in full because completa() would end the program if the validation refused
        // this prefix with all ten digits.
        table("other country", "139", "REINTEGRA_EXP_DIRETA_DUE")
            << QStringList{u"1 "_s + unique("20US0000000421")} << u"1390220"_s;
    }
    void documents()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, tabela);
        QFETCH(QStringList, linhas);
        Banco banco;
        const qint64 id = pedido();
        // Two invoices of January 2020 with little else filled in; only the ficha of the documents
        // is verified, so their gaps bring no messages. Insere() returns the number by which a
        // document refers to its invoice.
        const qint64 invoices[] = {Insere(u"REINTEGRA_EXP_DIRETA_NF"_s, id, "Da_Emissao=2001"),
                                   Insere(u"REINTEGRA_EXP_DIRETA_NF"_s, id, "Da_Emissao=2001")};
        for (const QString &line : linhas) {
            QVariantMap row = Valores(qPrintable(line.mid(2)));
            row[u"Id_Declaracao"_s] = id;
            // Turns the leading 1 or 2 into index 0 or 1. A case with another digit would read
            // outside the array.
            row[u"Id_Sequencia_PAI"_s] = invoices[line[0].digitValue() - 1];
            Insere(tabela, row);
        }
        VerificaFicha(ficha);
        QTEST(codigos(), "codigos");
    }

    // Lines of invoices and of their documents, which find them by the access key
    void imported_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QByteArray>("linha");
        QTest::addColumn<QString>("codigos");
        // Number and month are always taken from the key, whereas issuer and series come
        // separately, so that a case can make them contradict it.
        const auto invoice = [](const QByteArray &key, const QByteArray &issuer = empresa, const char *series = "001",
                                const char *base = "00000000001000") {
            return "S29" + empresa + QByteArray(14, ' ') + '0' + key + issuer + series + key.mid(25, 9) + key.mid(2, 4)
                + "00000000" + QByteArray(14, ' ') + "00000000001000" + base;
        };
        // Must be the same key that imported() stores before reading the file, or the cases
        // "stored", "wrong number" and "register" lose their invoice.
        const QByteArray stored = chave("2001", 1);
        const auto document = [](const char *type, const QByteArray &key, const QByteArray &numbers) {
            return type + empresa + QByteArray(14, ' ') + '0' + key + empresa + "001" + key.mid(25, 9) + key.mid(2, 4)
                + "00000000" + numbers;
        };
        // Takes the place of the 12 characters of the register, which only the S30 lines carry;
        // the number of an S39 line follows it.
        const QByteArray blank(12, ' ');
        QTest::newRow("invoice") << u"129"_s << invoice(chave("2001", 2)) << QString();
        QTest::newRow("stored") << u"129"_s << invoice(stored) << u"9000160"_s;
        QTest::newRow("issuer and series") << u"129"_s << invoice(chave("2001", 2), outra, "002")
            << u"9129020 9000240"_s;
        // The key starts at 32, after 3 characters of type, 14 of the company, 14 blanks and one
        // 0. Replacing it in the finished line leaves the fields that were cut from it unchanged.
        QTest::newRow("zeros") << u"129"_s << invoice(stored).replace(32, 44, QByteArray(44, '0')) << u"9000220"_s;
        QTest::newRow("period") << u"129"_s << invoice(chave("2004", 2)) << u"9000120"_s;
        // The base is 1001 against a total of 1000, the smallest possible excess.
        QTest::newRow("base above the total") << u"129"_s
            << invoice(chave("2001", 2), empresa, "001", "00000000001001") << u"9000150"_s;
        QTest::newRow("declaration") << u"139"_s << document("S39", stored, blank + due) << QString();
        QTest::newRow("no invoice") << u"139"_s << document("S39", chave("2001", 2), blank + due) << u"9139020"_s;
        QTest::newRow("wrong number") << u"130"_s << document("S30", stored, registro + "22012345671") << u"9000200"_s;
        QTest::newRow("register") << u"130"_s << document("S30", stored, registro + de) << QString();
    }
    void imported()
    {
        QFETCH(QString, ficha);
        QFETCH(QByteArray, linha);
        Banco banco;
        Insere(u"REINTEGRA_EXP_DIRETA_NF"_s, pedido(), daChave(chave("2001", 1)));
        QFile file(banco.pasta() + u"/linhas.txt"_s);
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(linha);
        // Closing writes out what is still buffered before LerDisquete() opens the file by its
        // name.
        file.close();
        gFicha = ficha;
        if (ficha == u"129")
            MessageBox::setNextAnswer(MessageBox::Yes);         // the stored invoice stays
        const ListaAberta list{.regras = RegrasDaFicha(ficha)};
        const ResultadoImportacao result = LerDisquete(list, file.fileName(), [](int, int) { return true; });
        QTEST(codigos("ERRO_IMPORTA"), "codigos");
        // The file has a single line: it is either stored, with no message and a count of 1, or
        // refused, with a message and a count of 0.
        QCOMPARE(result.gravadas, int(codigos("ERRO_IMPORTA").isEmpty()));
    }
};

// Creates the QApplication that the forms and the clipboard need. The moc file is included below
// because a class with Q_OBJECT is defined in this .cpp and not in a header.
QTEST_MAIN(TestReintegra)
#include "test_reintegra.moc"
