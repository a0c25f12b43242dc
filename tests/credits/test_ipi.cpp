#include "support/Uso.h"

#include "entry/credito_utilizado.h"
#include "entry/GradeDetalhe.h"
#include "framework/mensagens.h"
#include "import/importacao.h"
#include "verification/verificacao.h"

// A ressarcimento of the second quarter of 2006, assessed by months, with its books.
static void novoCredito(const char *documento = "Co_Tipo_Documento=01", const char *credito = "In_IPI_Dec_Mensal=2")
{
    QVariantMap credit = Valores("Nu_CNPJ_Estabelecimento=11222333000181, In_Ano_Apuracao=2006, "
        "In_Trimestre_Apuracao=2, Nu_Primeiro_Ano_Livro=2006, Nu_Primeiro_Mes_Livro=04, Nu_Primeiro_Dec_Livro=0");
    credit.insert(Valores(credito));
    QVariantMap document = Valores("Co_Tipo_Credito=01, Nu_Perfil=11010");
    document.insert(Valores(documento));
    const qint64 id = NovoDocumento(document, credit);
    for (const char *month : {"In_Ano=2006, In_Mes=04", "In_Ano=2006, In_Mes=05", "In_Ano=2006, In_Mes=06"}) {
        Insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, id, month);
        Insere(u"IPI_QUADRO_DEMONSTRATIVO_SAIDAS"_s, id, month);
    }
    gAnoLivroIPI = u"2006"_s;
    gMesLivroIPI = u"04"_s;
    gDecendioLivroIPI = u"0"_s;
}

// The values of columns in the rows of the document, as "60|0 0|90"
static QString stored(const char *table, const char *columns, const char *order = "1")
{
    QStringList rows;
    for (Query row(u"SELECT %1 FROM %2 WHERE Id_Declaracao = ? ORDER BY %3"_s
                       .arg(QLatin1String(columns), QLatin1String(table), QLatin1String(order)),
                   {gDeclaracao.Id_Declaracao}); row.next();) {
        QStringList values;
        for (int i = 0; i < row.columnCount(); ++i)
            values.append(row.value(i).toString());
        rows.append(values.join(u'|'));
    }
    return rows.join(u' ');
}

class TestIPI : public QObject {
    Q_OBJECT
    Banco m_banco;

    // A line of the books, with the period as YYYYMM and its part
    static QByteArray bookLine(const char *type, const char *period, const char *code, int cents)
    {
        const QByteArray amount = QByteArray::number(cents).rightJustified(14, '0');
        return type + QByteArray("11222333000181") + QByteArray(14, ' ') + "11222333000181" + period + code + amount
            + amount + QByteArray(28, '0') + "\r\n";
    }
    ResultadoImportacao importa(const QByteArray &texto, const ListaAberta &lista)
    {
        QFile file(m_banco.pasta() + u"/lista.txt"_s);
        if (!file.open(QIODevice::WriteOnly) || file.write(texto) != texto.size())
            qFatal("the file cannot be written");
        file.close();
        return LerDisquete(lista, file.fileName(), [](int, int) { return true; });
    }
    ResultadoImportacao importa(const QString &ficha, const QByteArray &texto, const QVariantMap &parte = {})
    {
        gFicha = ficha;
        return importa(texto,
                       {.regras = RegrasDaFicha(ficha), .parte = parte, .recalcula = AtualizaCreditoUtilizado});
    }

private slots:
    void balancesAreCarried()
    {
        novoCredito();
        gBancoDados.execute(u"UPDATE IPI_QUADRO_DEMONSTRATIVO_ENTRADAS SET Va_Credor = 7 WHERE In_Mes = '04'"_s);
        const qint64 id = gDeclaracao.Id_Declaracao;
        for (const char *line : {"In_Ano=2006, In_Mes=04, Co_CFOP=1101, Va_IPI_Creditado=60",
                                 "In_Ano=2006, In_Mes=04, Co_CFOP=3101, Va_IPI_Creditado=33",
                                 "In_Ano=2006, In_Mes=05, Co_CFOP=2949, Va_IPI_Creditado=50",
                                 "In_Ano=2006, In_Mes=06, Co_CFOP=1101, Va_IPI_Creditado=10"})
            Insere(u"IPI_LIVRO_ENTRADAS"_s, id, line);
        for (const char *line : {"In_Ano=2006, In_Mes=04, Co_CFOP=5101, Va_IPI_Debitado=40",
                                 "In_Ano=2006, In_Mes=05, Co_CFOP=6101, Va_IPI_Debitado=200",
                                 "In_Ano=2006, In_Mes=06, Co_CFOP=7101, Va_IPI_Debitado=5"})
            Insere(u"IPI_LIVRO_SAIDAS"_s, id, line);
        AtualizaCreditoUtilizado();
        QCOMPARE(stored("IPI_QUADRO_DEMONSTRATIVO_ENTRADAS", "Va_Credor, Va_Total_Creditos", "In_Mes"),
                 u"7|100 60|110 0|10"_s);
        QCOMPARE(stored("IPI_QUADRO_DEMONSTRATIVO_SAIDAS", "Va_Saldo_Credor, Va_Saldo_Devedor", "In_Mes"),
                 u"60|0 0|90 10|0"_s);
    }

    void aBookIsEntered()
    {
        novoCredito();
        AtualizaCreditoUtilizado();         // as when the document opens
        Uso form = Uso::abre(u"011"_s);
        QCOMPARE(form.texto(u"cboCo_Movimento_Periodo"_s), u"Sim"_s);
        const auto line = [&](const QString &code, const QString &base, const QString &tax) {
            form.clica(u"cmdIncluir"_s).digita(u"TDBMCo_CFOP"_s, code).digita(u"TDBNVa_Base_Calculo"_s, base)
                .digita(u"TDBNVa_IPI_Creditado"_s, tax);
        };
        line(u"1101"_s, u"1000"_s, u"100"_s);
        form.clica(u"cmdOk"_s);
        QCOMPARE(form.texto(u"TDBNVa_Total_Creditos"_s), u"100,00"_s);

        // The same operation again, an unknown one, a base without tax
        line(u"1101"_s, u"5"_s, u"5"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.clica(u"cmdOk"_s);
        QVERIFY(MessageBox::takeShown().value(0).contains(u"mesmo período"_s));
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.digita(u"TDBMCo_CFOP"_s, u"5101"_s);
        QCOMPARE(form.foco(), u"TDBMCo_CFOP"_s);
        form.digita(u"TDBMCo_CFOP"_s, u"3101"_s).digita(u"TDBNVa_IPI_Creditado"_s, u"0"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.clica(u"cmdOk"_s);
        QCOMPARE(form.foco(), u"TDBNVa_IPI_Creditado"_s);
        form.digita(u"TDBNVa_IPI_Creditado"_s, u"11"_s).clica(u"cmdOk"_s);
        QCOMPARE(form.texto(u"TDBNVa_Entradas_Mercado_Externo"_s), u"11,00"_s);

        // Only the first period has a typed balance before it.
        form.digita(u"TDBNVa_Credor"_s, u"9"_s).digita(u"TDBNVa_CP"_s, u"3"_s)
            .digita(u"TDBNVa_Estorno_Debitos"_s, u"2"_s);
        QCOMPARE(form.texto(u"TDBNVa_Total_Creditos"_s), u"125,00"_s);

        // Amounts follow each other by the keys alone; what makes the total too great is told once and not taken.
        MessageBox::takeShown();
        form.tecla(u"TDBNVa_Estorno_Debitos"_s, u"4"_s);
        const auto goOn = [&](const QString &amount) {
            QTest::keyClick(qApp->focusWidget(), Qt::Key_Return);
            QTest::keyClicks(qApp->focusWidget(), amount);
            return form.foco();
        };
        QCOMPARE(goOn(u"3"_s), u"TDBNVa_CP"_s);
        QCOMPARE(goOn(u"5"_s), u"TDBNVa_CE"_s);
        QCOMPARE(goOn(u"999999999999,99"_s), u"TDBNVa_Demais_Creditos"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QCOMPARE(goOn(u"1"_s), u"TDBNVa_Demais_Creditos"_s);
        QCOMPARE(MessageBox::takeShown().size(), 1);
        QCOMPARE(goOn(u""_s), u"TDBNVa_Credor"_s);
        QCOMPARE(form.texto(u"TDBNVa_Total_Creditos"_s), u"133,00"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.escolhe(u"cboCo_Movimento_Periodo"_s, u"Não"_s);
        QVERIFY(form.janela<FichaForm>().guarda());
        QVERIFY(MessageBox::takeShown().value(0).contains(u"enquanto houver linhas"_s));
        QCOMPARE(form.texto(u"cboCo_Movimento_Periodo"_s), u"Sim"_s);
        gMesLivroIPI = u"05"_s;
        Uso next = Uso::abre(u"011"_s);
        QVERIFY(!next.campo(u"TDBNVa_Credor"_s).isEditable());
        QCOMPARE(next.texto(u"TDBNVa_Credor"_s), u"133,00"_s);
        next.escolhe(u"cboCo_Movimento_Periodo"_s, u"Não"_s);
        QVERIFY(next.janela<FichaForm>().guarda());
        QVERIFY(!next.janela().findChild<QPushButton *>(u"cmdIncluir"_s)->isEnabled());
    }

    void booksAreChecked_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("summary");       // of April
        QTest::addColumn<QString>("lines");
        QTest::addColumn<QString>("codes");
        const auto row = [](const char *name, const char *ficha, const char *summary, const char *lines,
                            const char *codes) {
            QTest::newRow(name) << QString::fromLatin1(ficha) << QString::fromLatin1(summary)
                                << QString::fromLatin1(lines) << QString::fromLatin1(codes);
        };
        row("nothing told", "011", "", "", "0110051");
        row("a month without movement", "011", "Co_Movimento_Periodo='01'", "", "0110052 0110052");
        row("amounts without their lists", "011", "Va_CP=5, Va_CE=6",
            "In_Mes=05, Co_CFOP=1101, Va_Outras=1; In_Mes=06, Co_CFOP=1101, Va_Outras=1", "0110055 0110065");
        row("wrong lines", "011", "",
            "Co_CFOP=1101; Co_CFOP=5101, Va_Outras=1; Va_Outras=1; In_Mes=05, Co_CFOP=1101, Va_Base_Calculo=1; "
            "In_Mes=06, Co_CFOP=1910, Va_IPI_Creditado=1", "0110010 0110040 0110020 0110050 0110053");
        row("no balance at the end", "012", "Va_Ressarcimento_Credito=1",
            "In_Mes=05, Co_CFOP=6360, Va_Outras=1; In_Mes=06, Co_CFOP=7101, Va_IPI_Debitado=1",
            "0110020 0120070 0120055 0120080 0120150");
    }
    void booksAreChecked()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, summary);
        QFETCH(QString, lines);
        novoCredito();
        AtualizaCreditoUtilizado();
        const bool exits = ficha == u"012";
        if (!summary.isEmpty())
            gBancoDados.execute(u"UPDATE IPI_QUADRO_DEMONSTRATIVO_%1 SET %2 WHERE In_Mes = '04'"_s
                                    .arg(exits ? u"SAIDAS"_s : u"ENTRADAS"_s, summary));
        for (const QString &line : lines.split(u"; "_s, Qt::SkipEmptyParts)) {
            QVariantMap row = Valores("In_Ano=2006, In_Mes=04");
            row.insert(Valores(qPrintable(line)));
            row.insert({{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"N"_s, row.value(u"Co_CFOP"_s).toInt()}});
            Insere(exits ? u"IPI_LIVRO_SAIDAS"_s : u"IPI_LIVRO_ENTRADAS"_s, row);
        }
        gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
        VerificaFicha(ficha);
        QTEST(stored("ERRO_PENDENCIA", "Nu_Mensagem", "rowid"), "codes");
    }

    void aBookIsImported()
    {
        novoCredito();
        AtualizaCreditoUtilizado();
        const QVariantMap april = Valores("In_Ano=2006, In_Mes=04, In_Decendio=0");
        gBancoDados.execute(u"UPDATE IPI_QUADRO_DEMONSTRATIVO_ENTRADAS SET Co_Movimento_Periodo = '01'"_s);
        const ResultadoImportacao result = importa(u"011"_s, bookLine("R11", "2006040", "1101", 100)
            + bookLine("R11", "2006040", "3101", 200) + bookLine("R11", "2006040", "1101", 300)
            + bookLine("R11", "2006040", "5101", 400) + bookLine("R11", "2006040", "1102", 0)
            + bookLine("R11", "2006050", "1101", 500) + bookLine("R11", "2006070", "1101", 600), april);
        QCOMPARE(result.gravadas, 2);
        QCOMPARE(result.outraParte, 1);
        QCOMPARE(gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM ERRO_IMPORTA"_s).toString(),
                 u"9000080 9011050 9011030 9011270"_s);
        QCOMPARE(stored("IPI_QUADRO_DEMONSTRATIVO_ENTRADAS", "Co_Movimento_Periodo, Va_Total_Creditos", "In_Mes"),
                 u"02|3 01|3 01|3"_s);

        // Exits may be of other decêndios of the month, but there are none.
        const QByteArray exits = bookLine("R12", "2006040", "5101", 50) + bookLine("R12", "2006041", "5101", 50);
        QCOMPARE(importa(u"012"_s, exits, april).gravadas, 1);
        QCOMPARE(gBancoDados.value(u"SELECT Nu_Mensagem FROM ERRO_IMPORTA"_s).toString(), u"9012210"_s);
    }

    // A file of exits takes the place of the decêndios that it brings, and each counts its own lines.
    void exitsOfAMonthAreReplaced()
    {
        novoCredito("", "In_IPI_Dec_Mensal=1");
        gBancoDados.execute(u"UPDATE IPI_QUADRO_DEMONSTRATIVO_ENTRADAS SET In_Decendio = substr(In_Mes, 2) - 3, "
                            "In_Mes = '04'"_s);
        for (const char *line : {"In_Decendio=1, Co_CFOP=5101", "In_Decendio=2, Co_CFOP=5101",
                                 "In_Decendio=2, Co_CFOP=5102", "In_Decendio=3, Co_CFOP=5103"})
            Insere(u"IPI_LIVRO_SAIDAS"_s, gDeclaracao.Id_Declaracao, QByteArray("In_Ano=2006, In_Mes=04, ") + line);
        gDecendioLivroIPI = u"1"_s;
        gImportaFicha = [this](const ListaAberta &list, QWidget *) {
            importa(bookLine("R12", "2006042", "5105", 50) + bookLine("R12", "2006042", "5104", 50)
                    + bookLine("R12", "2006041", "5106", 50) + bookLine("R12", "2006053", "5106", 50), list);
        };
        Uso form = Uso::abre(u"012"_s);
        for (int answer : {MessageBox::No, MessageBox::Yes})
            MessageBox::setNextAnswer(answer);
        form.clica(u"cmdImportar"_s);
        gImportaFicha = nullptr;
        MessageBox::takeShown();
        QCOMPARE(stored("IPI_LIVRO_SAIDAS", "In_Decendio, N, Co_CFOP", "1, 2"),
                 u"1|1|5106 2|1|5104 2|2|5105 3|1|5103"_s);
    }

    // One field of a line of 017 with its value, and the message that it gives
    void exportsAreImported_data()
    {
        QTest::addColumn<int>("field");
        QTest::addColumn<QByteArray>("text");
        QTest::addColumn<QString>("code");
        QTest::newRow("accepted") << 5 << QByteArray("1234,56") << QString();
        QTest::newRow("CNPJ") << 0 << QByteArray("11222333000180") << u"0170050"_s;
        QTest::newRow("other company") << 0 << QByteArray("44555666000181") << u"0170060"_s;
        QTest::newRow("last month") << 1 << QByteArray("201903") << QString();
        QTest::newRow("open quarter") << 1 << QByteArray("201904") << u"0170120"_s;
        QTest::newRow("1999") << 1 << QByteArray("199904") << u"0170110"_s;
        QTest::newRow("series") << 3 << QByteArray("A-1") << u"0170155"_s;
        QTest::newRow("no such day") << 4 << QByteArray("30/02/2008") << u"0170160"_s;
        QTest::newRow("day of the open quarter") << 4 << QByteArray("01/04/2019") << u"0170170"_s;
        QTest::newRow("no cents") << 5 << QByteArray("100") << u"0170190"_s;
        QTest::newRow("empty") << 5 << QByteArray(" ") << u"0170040"_s;
        QTest::newRow("one field more") << 6 << QByteArray("123456789012;") << u"0170030"_s;
    }
    void exportsAreImported()
    {
        QFETCH(int, field);
        QFETCH(QByteArray, text);
        QFETCH(QString, code);
        // Verified with a clock that was behind
        novoCredito("Co_Tipo_Documento=01, Da_Criacao_Declaracao=15052019, Da_Verificacao_Declaracao=15052015");
        const QByteArray line = "11222333000181;201901;123;1;31/03/2019;1234.56;123456789012";
        QByteArrayList fields = line.split(';');
        fields[field] = text;
        if (!code.isEmpty())
            MessageBox::setNextAnswer(MessageBox::Ok);
        const bool accepted = importa(u"017"_s, line + "\r\n" + fields.join(';') + "\r\n").gravadas == 2;
        QCOMPARE(accepted, code.isEmpty());
        const QString shown = MessageBox::takeShown().join(u' ');
        QCOMPARE(shown.section(u"\n\n"_s, 0, 0),
                 code.isEmpty() ? QString() : TextoMensagem(code, {u"Registro Nº 2"_s, u"8"_s}));
        QCOMPARE(shown.contains(u"\nPreenchimento: "), !code.isEmpty() && code != u"0170030");
        QCOMPARE(stored("IPI_NF_SAIDA_EXP_DIRETA", "Da_Emissao_Inv, Va_Total"),
                 accepted ? u"20190331|1234.56 20190331|1234.56"_s : QString());
    }

    // Exports are cleared in any currency, up to amounts that stay right to the cent.
    void greatClearances()
    {
        novoCredito("Co_Tipo_Documento=01, Da_Verificacao_Declaracao=15052019");
        const QByteArray line = "11222333000181;200000000001;201901;X;249;20000000001;31/01/2019;";
        QCOMPARE(importa(u"018"_s, line + "9999999999999.99;220").gravadas, 1);
        QCOMPARE(gBancoDados.value(u"SELECT Va_Despacho FROM IPI_EXPORTACOES_DIRETAS"_s).toDouble(), 9999999999999.99);
        for (int answer : {int(MessageBox::Yes), int(MessageBox::Ok)})
            MessageBox::setNextAnswer(answer);
        QCOMPARE(importa(u"018"_s, line + "123456789012345.67;220").gravadas, 0);
        QVERIFY(MessageBox::takeShown().last().startsWith(TextoMensagem(u"0180210"_s, {u"Registro Nº 1"_s})));
    }

    // New countries and currencies don't wait for the next tables.
    void unknownCountryAndCurrency()
    {
        novoCredito("Co_Tipo_Documento=01, Da_Verificacao_Declaracao=15052019");
        QCOMPARE(importa(u"018"_s, "11222333000181;200000000001;201901;X;777;20000000001;31/01/2019;9.99;777").gravadas,
                 1);
        QCOMPARE(stored("IPI_EXPORTACOES_DIRETAS", "No_Pais, No_Moeda"), u"777 - |777 - "_s);
    }

    // What follows from books that give 800 and debits of 300: "Va_Saldo|request or use|balance"
    void creditFollowsTheBooks_data()
    {
        QTest::addColumn<QString>("document");
        QTest::addColumn<QString>("credit");
        QTest::addColumn<QString>("amounts");
        const auto row = [](const char *name, const char *document, const char *credit, const char *amounts) {
            QTest::newRow(name) << QString::fromLatin1(document) << QString::fromLatin1(credit)
                                << QString::fromLatin1(amounts);
        };
        row("request", "Co_Tipo_Documento=01", "", "800|800|0");
        row("request after a split", "Co_Tipo_Documento=01",
            "In_Credito_Sucedida=1, Co_Evento_Sucedida=01, Va_Credito=500", "800|500|0");
        row("rectifies a typed request", "Co_Tipo_Documento=01, In_Retificadora=1, "
            "Nu_KELTA_Retificado=000000000031030711010000", "Va_Pedido_ou_Utilizado=3", "800|3|0");
        row("rectifies a computed request", "Co_Tipo_Documento=01, In_Retificadora=1, "
            "Nu_KELTA_Retificado=000000000001040711010000", "Va_Pedido_ou_Utilizado=3", "800|800|0");
        row("compensation", "Co_Tipo_Documento=03", "", "800|300|500");
        row("used before", "Co_Tipo_Documento=03", "In_Outra_KElta=1, Va_Saldo=900, Va_Credito=400", "900|300|100");
        row("used up", "Co_Tipo_Documento=03", "In_Outra_KElta=1, Va_Saldo=900, Va_Credito=200", "900|300|0");
        row("presumed credit", "Co_Tipo_Documento=01", "In_EhMatriz=1, Va_Saldo=77, Va_Pedido_ou_Utilizado=5",
            "77|5|0");
    }
    void creditFollowsTheBooks()
    {
        QFETCH(QString, document);
        QFETCH(QString, credit);
        novoCredito(qPrintable(document), qPrintable(u"In_IPI_Dec_Mensal=2, "_s + credit));
        Insere(u"IPI_LIVRO_ENTRADAS"_s, gDeclaracao.Id_Declaracao,
               "In_Ano=2006, In_Mes=05, Co_CFOP=1101, Va_IPI_Creditado=800");
        Insere(u"DEBITO"_s, gDeclaracao.Id_Declaracao, "In_Grupo_Tributo=02, Va_Total_Debito=300");
        AtualizaCreditoUtilizado();
        QTEST(stored("INF_CRED_IPI_RESSARCIMENTO", "Va_Saldo, Va_Pedido_ou_Utilizado, "
                     "Va_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes"), "amounts");
    }

    void creditIsChecked_data()
    {
        QTest::addColumn<QString>("document");
        QTest::addColumn<QString>("credit");
        QTest::addColumn<QString>("codes");
        const auto row = [](const char *name, const char *document, const char *credit, const char *codes) {
            QTest::newRow(name) << QString::fromLatin1(document) << QString::fromLatin1(credit)
                                << QString::fromLatin1(codes);
        };
        const char request[] = "Co_Tipo_Documento=01", compensation[] = "Co_Tipo_Documento=03",
            old[] = "Co_Tipo_Documento=01, In_Retificadora=1, Nu_KELTA_Retificado=000000000015030711010000",
            residual[] = "Co_Tipo_Documento=01, In_IPI_Residual=1, Nu_Perfil=11015";
        row("nothing asked", request, "In_IPI_Dec_Mensal=2", "0100052");
        row("asked", request, "Va_Pedido_ou_Utilizado=100", "0100005");
        row("split", request, "In_Credito_Sucedida=1, Co_Evento_Sucedida=01, Va_Pedido_ou_Utilizado=100",
            "0100050 0100005");
        row("old request", old, "Va_Pedido_ou_Utilizado=100, Va_Saldo=99", "0100070");
        row("more used than there is", compensation, "Va_Pedido_ou_Utilizado=100, Va_Saldo=99", "0100140");
        row("used before", compensation, "In_Outra_KElta=1, Va_Pedido_ou_Utilizado=10, Va_Credito=9, Va_Saldo=8",
            "0100170 0100110");
        // 1.000,00 of the quarter, of which 400,00 went to the successor and left the later books
        const QByteArray split = "In_Credito_Sucedida=1, Co_Evento_Sucedida=05, Va_Percentual_Sucedida=40, "
                                 "Va_SC=1000, Va_LC=1100, Va_Saldo=600, Va_Credito=";
        row("successor", compensation, split + "400", "");
        row("successor, more than its share", compensation, split + "400.01", "0100195");
        row("successor, more than is left", compensation, split + "600.01", "0100130");
        row("successor, used before", compensation, split + "400, In_Outra_KElta=1", "0100195");
        row("successor, used before, more than is left", compensation, split + "600.01, In_Outra_KElta=1", "0100090");
        row("head office without IPI", compensation,
            "In_EhMatriz=1, In_Outra_KElta=1, In_Credito_Sucedida=1, Co_Evento_Sucedida=05, Va_Pedido_ou_Utilizado=10",
            "0100015 0100035 0100145 0100165");
        row("as much as its months leave", request, "In_EhMatriz=1, Va_Saldo=18, Va_Pedido_ou_Utilizado=18", "");
        row("given to a branch", request, "In_EhMatriz=1, Va_Saldo=30, Va_Pedido_ou_Utilizado=30", "0100018");
        row("more than its months", request, "In_EhMatriz=1, Va_Saldo=30.01, Va_Pedido_ou_Utilizado=30", "0100017");
        row("residual, nothing told", residual, "Va_Resid_Pedido_Ressarcimento_Residual=1", "1010010 1010040");
        row("residual, all used", residual, "Va_Resid_Credito_Apurado=10, Va_Resid_Utilizacao_com_Debitos_IPI=4, "
            "Va_Resid_Declaracoes_Compensacao_Transmitidas=6", "1010020");
        row("residual", residual, "Va_Resid_Credito_Apurado=1000, Va_Resid_Utilizacao_com_Debitos_IPI=200, "
            "Va_Resid_Declaracoes_Compensacao_Transmitidas=300, Va_Resid_Pedidos_Ressarcimento_Transmitidos=400, "
            "Va_Resid_Kelta_Vinculadas_Zun_Nao_Ressarcidos=100", "");
    }
    void creditIsChecked()
    {
        QFETCH(QString, document);
        QFETCH(QString, credit);
        novoCredito(qPrintable(document), qPrintable(credit));
        // Books that are complete, so that they can be compared with
        for (const char *month : {"In_Ano=2006, In_Mes=04", "In_Ano=2006, In_Mes=05", "In_Ano=2006, In_Mes=06"}) {
            Insere(u"IPI_LIVRO_ENTRADAS"_s, gDeclaracao.Id_Declaracao, month);
            Insere(u"IPI_LIVRO_SAIDAS"_s, gDeclaracao.Id_Declaracao, month);
        }
        Insere(u"IPI_CP_MATRIZ"_s, gDeclaracao.Id_Declaracao, "VA_CPA_Mes1=5, VA_CPA_Mes2=10, VA_CPA_Mes3=15");
        for (const char *given : {"Ano_Mes_Trimestre=200606, Va_Transferencia=12",
                                  "Ano_Mes_Trimestre=200607, Va_Transferencia=9"})
            Insere(u"IPI_NF_SAIDA_TRANSF_CREDITO"_s, gDeclaracao.Id_Declaracao, given);
        gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
        VerificaFicha(gDeclaracao.In_IPI_Residual == "1" ? u"101"_s : u"010"_s);
        QTEST(stored("ERRO_PENDENCIA", "Nu_Mensagem", "rowid"), "codes");
    }

    void residualCreditIsComputed()
    {
        novoCredito("Co_Tipo_Documento=01, In_IPI_Residual=1", "In_IPI_Dec_Mensal=2");
        Uso form = Uso::abre(u"101"_s);
        form.digita(u"TDBNVa_Resid_Credito_Apurado"_s, u"1000"_s)
            .digita(u"TDBNVa_Resid_Pedidos_Ressarcimento_Transmitidos"_s, u"100"_s)
            .digita(u"TDBNVa_Resid_Declaracoes_Compensacao_Transmitidas"_s, u"200"_s)
            .digita(u"TDBNVa_Resid_Utilizacao_com_Debitos_IPI"_s, u"50"_s)
            .digita(u"TDBNVa_Resid_Kelta_Vinculadas_Zun_Nao_Ressarcidos"_s, u"300"_s);
        QCOMPARE(form.texto(u"TDBNVa_Resid_Pedido_Ressarcimento_Residual"_s), u"650,00"_s);
        QCOMPARE(form.texto(u"TDBNVa_Resid_Total_Pedidos_Ressarcimento"_s), u"750,00"_s);
        QCOMPARE(form.texto(u"TDBNVa_Resid_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes"_s), u"450,00"_s);
    }

    void presumedCreditOfAHeadOffice()
    {
        novoCredito("Co_Tipo_Documento=01", "In_EhMatriz=1");
        const qint64 id = gDeclaracao.Id_Declaracao;
        // This document has no row of the ficha yet: the form makes it.
        Uso::abre(u"024"_s).digita(u"TDBMNu_Ordem_Mes1"_s, u"15"_s).digita(u"TDBNVA_CPA_Mes2"_s, u"1000"_s)
            .digita(u"TDBNVA_CPA_Mes3"_s, u"5"_s);
        Insere(u"IPI_NF_VENDA_EXPORTADORA"_s, id, "Ano_Mes_Trimestre=200606");
        gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
        VerificaFicha(u"024"_s);
        QCOMPARE(stored("ERRO_PENDENCIA", "Nu_Mensagem", "rowid"), u"0240010 0240007 0240180"_s);
        QCOMPARE(stored("ERRO_PENDENCIA", "No_Pa", "rowid"), u"1° Mês  2º Mês do Trimestre"_s);
    }
};

QTEST_MAIN(TestIPI)
#include "test_ipi.moc"
