/*
 * Checks the negative balance credit of two taxes, IRPJ (credit type 02) and CSLL (type 03). Two
 * tests drive the forms as a user would, one imports a fixed-width line, and the others write rows
 * straight into the tables, run VerificaFicha and compare the codes it leaves in ERRO_PENDENCIA.
 * The database and the current ficha are global state, so a test first makes its Banco or Caminho,
 * then the document, then its rows, and only then verifies.
 */
#include "document/NovoDocumentoValido.h"
#include "support/Caminho.h"

#include "entry/GradeDetalhe.h"
#include "framework/dicionario.h"
#include "import/importacao.h"
#include "verification/verificacao.h"

// Joins the pending codes with spaces. An empty table gives SQL NULL, which becomes an empty
// string, so comparing with QString() means that nothing is pending. There is no ORDER BY: codes
// come in the order the rows are read, which is why an expected text can be "0300038 0300035"
// rather than sorted.
static QString issues()
{
    return gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM ERRO_PENDENCIA"_s).toString();
}

// Qt Test runs each private slot as a test, except that a slot ending in _data fills the table for
// the test of the same name. QFETCH finds a column by its text name and exact type, so a change to
// addColumn must be made in the matching test as well.
class TestSaldoNegativo : public QObject {
    Q_OBJECT

private slots:
    // A year's balance of IRPJ, made up by withholdings, a payment and an estimate, from the menu to the file
    void irpjRoad()
    {
        // The answers carry no field names, so only their position tells them apart; the empty
        // strings hold the places of questions left blank and keep the later answers aligned.
        Caminho road;
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"decl"_s,
                   u"saldo negativo"_s, u"n"_s, u""_s, u""_s, u""_s, u""_s, u"lucro real"_s, u"anual"_s,
                   u"2021"_s, u"01012020"_s, u"31122020"_s});
        // First part of the balance: 6000 withheld. With the payment of 3000 and the estimate of
        // 1000 entered next it makes up the 10000 typed into ficha 027.
        road.ficha("029").clica(u"cmdIncluir"_s)
            .escolhe(u"cboCo_Receita"_s, u"1708 - IRRF - Remuneração de Serviços Prestados por Pessoa Jurídica"_s)
            .digita(u"tdbmNu_CNPJ_FontePagadora"_s, u"33000167000101"_s).digita(u"TDBNVa_Imposto"_s, u"6000"_s)
            .clica(u"cmdOk"_s);
        road.ficha("030").clica(u"cmdIncluir"_s).escolhe(u"cboCo_Tipo_Pagamento"_s, u"Estimativa Mensal"_s)
            .digita(u"TDBMDa_Periodo_Apuracao"_s, u"31012020"_s).digita(u"TDBMNu_CNPJ_Pagamento"_s, u"000181"_s)
            .digita(u"TDBMCo_Receita"_s, u"2362"_s).digita(u"TDBMDa_Vencimento"_s, u"28022020"_s)
            .digita(u"TDBNVa_Principal"_s, u"3000"_s).digita(u"TDBMDa_Arrecadacao"_s, u"28022020"_s)
            .digita(u"TDBNVa_Utilizado_Periodo"_s, u"3000"_s).clica(u"cmdOk"_s);
        // The number in Nu_Kelta is emptied and a process number typed instead, so this estimate
        // is identified by its process. It was offset with the annual balance of 2019, whose
        // exercise is 2020.
        road.ficha("031").clica(u"cmdIncluir"_s).escolhe(u"cboIn_Mes_Apuracao"_s, u"Março"_s)
            .digita(u"TDBMDa_Vencimento"_s, u"30042020"_s).digita(u"TDBMNu_Kelta"_s, QString())
            .digita(u"TDBMNu_Processo"_s, u"10166123456201926"_s)
            .digita(u"TDBNVa_Estimativa_Compensada"_s, u"1000"_s)
            .escolhe(u"cboCo_Forma_Apuracao_Anterior"_s, u"Anual"_s).escolhe(u"cboIn_Exercicio_Anterior"_s, u"2020"_s)
            .digita(u"TDBMDa_Inicial_Anterior"_s, u"01012019"_s).digita(u"TDBMDa_Final_Anterior"_s, u"31122019"_s)
            .clica(u"cmdOk"_s);
        // Reads back two texts that were not typed as such: the month is stored together with the
        // year 2020, which was not entered on this form, and the two dates of the earlier period
        // are joined into one description.
        Query offset(u"SELECT * FROM SALDO_NEGATIVO_ESTIMATIVAS_PERIODOS_ANTERIORES"_s);
        QVERIFY(offset.next());
        QCOMPARE(offset.text("No_MesAno_Apuracao"), u"Março / 2020"_s);
        QCOMPARE(offset.text("No_Periodo"), u"01/01/2019 a 31/12/2019"_s);
        road.ficha("027").digita(u"TDBNVa_Saldo_Negativo"_s, u"10000"_s).digita(u"TDBNVa_Credito"_s, u"10000"_s);
        road.debito("055", u"2362"_s, u"3000"_s);
        // One issue stays pending although the debit of 3000 is well below the credit of 10000. It
        // does not stop the file from being written, as the next steps read that file.
        QCOMPARE(road.pendencias(), QStringList(u"0270050"_s));
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        // A record id is R and the last two digits of its ficha. The credit itself and one row in
        // each of three lists make 1 + 1 + 1 + 1 = 4 records.
        QCOMPARE(file.comId("R27").size() + file.comId("R29").size() + file.comId("R30").size()
                     + file.comId("R31").size(), 4);
    }

    // Books often name a variation of the revenue that the table lacks; its own is stored.
    void unknownVariation_data()
    {
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("receita");
        // The tag is not just a label: the test takes the ficha from it. The revenue has six
        // digits, four of the code and two of the variation that should be stored, so 170806 is
        // 1708 with 06.
        QTest::newRow("029") << u"02"_s << u"170806"_s;
        QTest::newRow("036") << u"03"_s << u"595207"_s;
    }
    void unknownVariation()
    {
        QFETCH(QString, credito);
        QFETCH(QString, receita);
        const Banco banco;
        gFicha = QString::fromLatin1(QTest::currentDataTag());
        NovoDocumento({{u"Co_Tipo_Credito"_s, credito}},
                      {{u"Da_Inicial"_s, u"01012020"_s}, {u"Da_Final"_s, u"31122020"_s}});
        QFile file(banco.pasta() + u"/linhas.txt"_s);
        QVERIFY(file.open(QIODevice::WriteOnly));
        // The columns have fixed widths, so a changed length shifts everything after it. For ficha
        // 029 the line starts with R29, and after the source's CNPJ come 1708 and the variation
        // 99, which is the one the table lacks. The last 14 digits are the amount. No line break
        // follows, and the line must still be counted.
        file.write('R' + gFicha.mid(1).toLatin1() + "11222333000181              " "0101202031122020" "44555666000181"
                   + receita.left(4).toLatin1() + "99" "0" "00000000012345");
        // Closing flushes what QFile has buffered; without it the importer, which opens the file
        // by name, could find it empty.
        file.close();
        const ListaAberta list{.regras = RegrasDaFicha(gFicha)};
        QCOMPARE(LerDisquete(list, file.fileName(), [](int, int) { return true; }).gravadas, 1);
        Query row(u"SELECT * FROM SALDO_NEGATIVO_IRRF"_s);
        QVERIFY(row.next());
        // The 99 of the file has given way to the table's own variation, for instance 06, and the
        // combined column holds the full 170806.
        QCOMPARE(row.text("Co_Variacao"), receita.last(2));
        QCOMPARE(row.text("Co_Recvar"), receita);
        QVERIFY(row.text("No_Receita").startsWith(receita.left(4) + u" - "_s));
    }

    // A period that ends in the month of the declaration has no rate yet, and debits are offset at par.
    void offsetWithoutSelic_data()
    {
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("debitos");
        QTest::addColumn<QString>("codigos");
        // The credit is 1000 in every row. Debits of 1001 exceed it by exactly 1.00 and bring no
        // 0270030, while one cent more does, so these two rows pin the edge of the tolerance. The
        // code ending in 50 is expected in all three.
        QTest::newRow("IRPJ") << u"02"_s << u"027"_s << u"1001"_s << u"0270050"_s;
        QTest::newRow("IRPJ, more") << u"02"_s << u"027"_s << u"1001.01"_s << u"0270030 0270050"_s;
        QTest::newRow("CSLL, more") << u"03"_s << u"034"_s << u"5000"_s << u"0340030 0340050"_s;
    }
    void offsetWithoutSelic()
    {
        QFETCH(QString, credito);
        QFETCH(QString, ficha);
        QFETCH(QString, debitos);
        Banco banco;
        // The joined QString is a temporary that lives until the end of the full expression, so
        // the pointer from qPrintable stays valid during the call to Valores. Keeping that pointer
        // in a variable would leave it dangling.
        const qint64 id = NovoDocumento({{u"Co_Tipo_Credito"_s, credito}}, Valores(qPrintable(
            u"Da_Final=31032021, Va_Saldo_Negativo=1000, Va_Credito=1000, Va_Credito_Atualizado=1000, "
            "Va_Pedido_ou_Utilizado="_s + debitos)));
        // One withholding of 1000 equals the negative balance, so the parts and the total agree
        // and only the debits differ between the rows.
        Insere(u"SALDO_NEGATIVO_IRRF"_s, id, "Va_Imposto=1000");
        VerificaFicha(ficha);
        QTEST(issues(), "codigos");
    }

    // Each row describes one stored line of a list and the exact codes that verification must give
    // for it. An empty text expects no issue at all, so a line has to be valid in everything but
    // the point it tests.
    void stored_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("tabela");
        QTest::addColumn<QString>("linha");
        QTest::addColumn<QString>("codigos");
        QTest::addColumn<QByteArray>("credito");        // what is not of the whole year 2020
        const auto withheld = [](const char *name, const char *ficha, const char *row, const char *codes) {
            QTest::newRow(name) << QString::fromLatin1(ficha) << u"SALDO_NEGATIVO_IRRF"_s << QString::fromLatin1(row)
                                << QString::fromLatin1(codes) << QByteArray();
        };
        // The first two rows differ both in revenue and in amount: 1708 with zero brings two
        // codes, 8045 with 1 brings none.
        withheld("own source", "029", "Co_Receita=1708, Nu_CNPJ_FontePagadora=11222333000181, Va_Imposto=0",
                 "0290045 0290050");
        withheld("own source, exempt", "029",
                 "Co_Receita=8045, Nu_CNPJ_FontePagadora=11222333000181, Va_Imposto=1", "");
        withheld("own source, CSLL", "036", "Co_Receita=8045, Nu_CNPJ_FontePagadora=11222333000181, Va_Imposto=0",
                 "0360055");
        // The common columns come first and the row's own last, because a repeated name must take
        // the later value: "other year" gives Da_Periodo_Apuracao again as 31012019 over the
        // 31012020 written here. Credit columns go separately, since they change the document and
        // not the payment.
        const auto paid = [](const char *name, const char *ficha, const char *row, const char *codes,
                             const char *credit = "") {
            QTest::newRow(name) << QString::fromLatin1(ficha) << u"SALDO_NEGATIVO_PAGAMENTOS"_s
                << u"Da_Periodo_Apuracao=31012020, Co_Receita=2362, Da_Vencimento=28022020, Va_Total_Darf=9, "
                   "Va_Utilizado_Periodo=9, Va_Principal=9, Da_Arrecadacao=01012021, "_s + QString::fromLatin1(row)
                << QString::fromLatin1(codes) << QByteArray(credit);
        };
        paid("estimate", "030", "Co_Tipo_Pagamento=01", "");
        paid("other year", "030", "Co_Tipo_Pagamento=03, Da_Periodo_Apuracao=31012019", "0300038 0300035");
        paid("other year, CSLL", "037", "Co_Tipo_Pagamento=01, Da_Periodo_Apuracao=31012019", "0370038 0370035");
        // Only the start is replaced, so the credit runs from 01/10/2020 to 31/12/2020. A payment
        // for 31/12/2020 fits; one for 30/09/2020 is a day too early and brings 0370038; one for
        // 31/12/2019 also misses the year and adds 0370035.
        const char *quarter = "Co_Forma_Apuracao=02, In_Ano_Apuracao=2020, Da_Inicial=01102020";
        paid("quarter, CSLL", "037", "Co_Tipo_Pagamento=03, Co_Receita=6012, Da_Periodo_Apuracao=31122020",
             "", quarter);
        paid("other quarter, CSLL", "037", "Co_Tipo_Pagamento=03, Co_Receita=6012, Da_Periodo_Apuracao=30092020",
             "0370038", quarter);
        paid("quarter of another year, CSLL", "037", "Co_Tipo_Pagamento=03, Co_Receita=6012, "
             "Da_Periodo_Apuracao=31122019", "0370038 0370035", quarter);
        // Revenue 2362 is refused for CSLL, whereas the next two rows show that 4110 and 4059 are
        // accepted for the tax they are tried with. Revenue 0019 is known only because the test
        // inserts it into TRIBUTO, and it passes in 037 but not in 030.
        paid("other tax, CSLL", "037", "Co_Tipo_Pagamento=03, Co_Receita=2362, Da_Periodo_Apuracao=31122020",
             "0370060", quarter);
        paid("of both taxes, CSLL", "037", "Co_Tipo_Pagamento=03, Co_Receita=4110", "");
        paid("of both taxes, IRPJ", "030", "Co_Tipo_Pagamento=03, Co_Receita=4059", "");
        paid("added by the user, CSLL", "037", "Co_Tipo_Pagamento=01, Co_Receita=0019", "");
        paid("added by the user, of the other tax", "030", "Co_Tipo_Pagamento=03, Co_Receita=0019", "0300060");
        paid("estimate offset", "030", "Co_Tipo_Pagamento=04, In_Mes_PA_Estimativa_Compensada=11, "
             "In_Ano_PA_Estimativa_Compensada=2002", "0300128 0300175");
        // The amount used is 9, so a principal of 8.99 is enough to bring the code: a single cent
        // is not tolerated here.
        paid("used more", "030", "Co_Tipo_Pagamento=01, Va_Principal=8.99", "0300150");
        // The credit is shortened to January 2020, with the start kept from the defaults, and the
        // offset estimate is of month 02, after the credit's period has ended.
        paid("estimate after a month's credit", "030", "Co_Tipo_Pagamento=04, In_Mes_PA_Estimativa_Compensada=02, "
             "Da_Periodo_Apuracao=31012019", "0300129 0300175", "Co_Forma_Apuracao=03, Da_Final=31012020");
        // Works like the helper for payments: an estimate of March 2020 as the base, with the
        // row's columns last so that they can replace it, as "month of another year" does with
        // In_Ano_Apuracao.
        const auto offset = [](const char *name, const char *row, const char *codes) {
            QTest::newRow(name) << u"031"_s << u"SALDO_NEGATIVO_ESTIMATIVAS_PERIODOS_ANTERIORES"_s
                << u"In_Mes_Apuracao=03, In_Ano_Apuracao=2020, Da_Vencimento=30042020, Va_Estimativa_Compensada=1, "
                   "Nu_Processo=10166123456201926, Nu_CNPJ_Estabelecimento=11222333000181, "_s
                       + QString::fromLatin1(row)
                << QString::fromLatin1(codes) << QByteArray();
        };
        offset("annual", "Co_Forma_Apuracao_Anterior=01, In_Exercicio_Anterior=2020, Da_Inicial_Anterior=01012019, "
               "Da_Final_Anterior=31122019", "");
        offset("month of another year", "In_Ano_Apuracao=2019", "0310020");
        // Same as the valid annual row except for the end, 30/06/2019 instead of 31/12/2019, so
        // the code comes from the incomplete year alone.
        offset("part of the year before", "Co_Forma_Apuracao_Anterior=01, In_Exercicio_Anterior=2020, "
               "Da_Inicial_Anterior=01012019, Da_Final_Anterior=30062019", "0310169");
        offset("same month", "Co_Forma_Apuracao_Anterior=02, In_Trimestre_Apuracao_Anterior=01, "
               "In_Ano_Apuracao_Anterior=2020, Da_Inicial_Anterior=01012020, Da_Final_Anterior=31032020", "0310170");
        // From 30/03/2015 to the end of March 2020, the month of the estimate, is five years and
        // one day.
        offset("five years", "Co_Forma_Apuracao_Anterior=02, In_Trimestre_Apuracao_Anterior=01, "
               "In_Ano_Apuracao_Anterior=2015, Da_Inicial_Anterior=01012015, Da_Final_Anterior=30032015", "0310175");
    }
    void stored()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, tabela);
        QFETCH(QString, linha);
        QFETCH(QByteArray, credito);
        Banco banco;
        // Only 036 and 037 are treated as CSLL. A row for another CSLL ficha would get credit type
        // 02 unless it is added here.
        const QString credit = ficha == u"036" || ficha == u"037" ? u"03"_s : u"02"_s;
        // The row's credit columns are appended last so that they override the year 2020. When
        // they are empty the text ends in a comma and a space, which Valores has to accept.
        const qint64 id = NovoDocumento({{u"Co_Tipo_Credito"_s, credit}}, Valores(
            "Co_Forma_Apuracao=01, Da_Inicial=01012020, Da_Final=31122020, In_Exercicio=2021, " + credito));
        // Adds revenue 0019, variation 01, to the table before verifying. It is there for every
        // row, though just the two "added by the user" rows use it.
        Insere(u"TRIBUTO"_s, Valores("Co_Receita=001901, In_Grupo_Tributo=08, In_VSC=1"));
        Insere(tabela, id, qPrintable(linha));
        VerificaFicha(ficha);
        QTEST(issues(), "codigos");
    }

    // Two rows that are alike but for one column, and then in that one too
    void twice_data()
    {
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("linha");
        QTest::addColumn<QByteArrayList>("diferenca");
        QTest::addColumn<QString>("codigo");
        const auto row = [](const char *ficha, const char *credit, const QString &columns, const QByteArrayList &other,
                            const char *code) {
            QTest::newRow(ficha) << QString::fromLatin1(credit) << columns << other << QString::fromLatin1(code);
        };
        // These texts build on each other: the payment ends in "Co_Receita=" for the row to
        // complete, and the earlier balance starts with the estimate. None of them may hold a
        // conflicting value for the column that tells two rows apart unless that column is written
        // over later, as the month is.
        const QString payment = u"Co_Tipo_Pagamento=01, Da_Periodo_Apuracao=31012020, Da_Vencimento=28022020, "
            "Va_Total_Darf=9, Va_Utilizado_Periodo=9, Va_Principal=9, Co_Receita="_s,
            estimate = u"In_Mes_Apuracao=03, In_Ano_Apuracao=2020, Da_Vencimento=30042020, "_s,
            earlier = estimate + u"Va_Estimativa_Compensada=1, Nu_CNPJ_Estabelecimento=11222333000181, "
                "Co_Forma_Apuracao_Anterior=02, In_Trimestre_Apuracao_Anterior=01, In_Ano_Apuracao_Anterior=2019, "
                "Da_Final_Anterior=31032019, Nu_Processo=10166123456201926"_s,
            process = u"Nu_Processo=10166123456201926"_s;
        // Each pair sets one column to two values. For payments it is the day of collection, for
        // earlier balances the start of the period, for the other lists the month.
        const QByteArrayList dates = {"Da_Arrecadacao=28022020", "Da_Arrecadacao=27022020"},
            starts = {"Da_Inicial_Anterior=01012019", "Da_Inicial_Anterior=02012019"},
            months = {"In_Mes_Apuracao=03", "In_Mes_Apuracao=04"};
        row("030", "02", payment + u"2362"_s, dates, "0300180");
        row("037", "03", payment + u"2484"_s, dates, "0370180");
        row("031", "02", earlier, starts, "0310177");
        row("038", "03", earlier, starts, "0380177");
        row("032", "02", estimate + process + u", Va_Estimativa_Parcelada=1"_s, months, "0320080");
        row("039", "03", estimate + process + u", Va_Estimativa_Parcelada=1"_s, months, "0390080");
        row("033", "02", estimate + process + u", Va_Estimativa_Compensada=1"_s, months, "0330080");
        row("040", "03", estimate + process + u", Va_Estimativa_Compensada=1"_s, months, "0400080");
        row("161", "02", estimate + process + u", Va_Debito_Compensado=1"_s, months, "1610080");
    }
    void twice()
    {
        QFETCH(QString, credito);
        QFETCH(QString, linha);
        QFETCH(QByteArrayList, diferenca);
        QFETCH(QString, codigo);
        // The tag again serves as the ficha, and through RetornaTabelaFicha it also picks the
        // table to fill.
        const QString ficha = QString::fromLatin1(QTest::currentDataTag());
        Banco banco;
        const qint64 id = NovoDocumento({{u"Co_Tipo_Credito"_s, credito}}, Valores(
            "Co_Forma_Apuracao=01, Da_Inicial=01012020, Da_Final=31122020, In_Exercicio=2021"));
        // Inserting one map into another replaces the keys they share, so the differing column
        // must go in after the common ones: In_Mes_Apuracao=04 then takes the place of the 03 in
        // the estimate.
        const auto insert = [&](const QByteArray &column) {
            QVariantMap row = Valores(linha.toLatin1());
            row.insert(Valores(column));
            row[u"Id_Declaracao"_s] = id;
            Insere(RetornaTabelaFicha(ficha), row);
        };
        insert(diferenca[0]);
        insert(diferenca[1]);
        VerificaFicha(ficha);
        // Two rows that differ in one column must bring nothing. This also proves that
        // ERRO_PENDENCIA is empty before the second verification, so nothing has to be deleted in
        // between.
        QCOMPARE(issues(), QString());
        insert(diferenca[1]);
        VerificaFicha(ficha);
        // The third row repeats the second, and the code is expected twice, once for each row of
        // the equal pair; the first row stays without an issue.
        QCOMPARE(issues(), codigo + u' ' + codigo);
    }

    // A declaration and its correction settled one estimate.
    void correctedDeclaration_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("valor");
        QTest::addColumn<QString>("codigo");
        QTest::newRow("earlier balance") << u"031"_s << u"Va_Estimativa_Compensada"_s << u"0310178"_s;
        QTest::newRow("other taxes") << u"033"_s << u"Va_Estimativa_Compensada"_s << u"0330090"_s;
        QTest::newRow("variable income") << u"161"_s << u"Va_Debito_Compensado"_s << u"1610090"_s;
    }
    void correctedDeclaration()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, valor);
        QFETCH(QString, codigo);
        // The first row is always of kind 3 with 4000. A second one of kind 7 with the same amount
        // is warned of; one cent more, or kind 3 again, is not. A new Banco in each pass keeps the
        // rows of one case out of the next.
        for (const auto &[kind, amount, warned] :
             {std::tuple{7, 4000.0, true}, {7, 4000.01, false}, {3, 4000.0, false}}) {
            Banco banco;
            const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=02"), Valores(
                "Co_Forma_Apuracao=01, Da_Inicial=01012020, Da_Final=31122020, In_Exercicio=2021"));
            QVariantMap row = Valores("In_Mes_Apuracao=03, In_Ano_Apuracao=2020, Da_Vencimento=30042020");
            // Only ficha 031 gets the columns of an earlier balance. They describe a complete
            // annual period, since the comparison at the end is exact and a further code would
            // fail it.
            if (ficha == u"031")
                row.insert(Valores("Nu_CNPJ_Estabelecimento=11222333000181, Co_Forma_Apuracao_Anterior=01, "
                                   "In_Exercicio_Anterior=2020, Da_Inicial_Anterior=01012019, "
                                   "Da_Final_Anterior=31122019"));
            // The map is captured by reference and reused: the second call overwrites the same
            // keys, so nothing of the first row remains but the common columns. The parameters
            // kind and amount hide the loop's variables of the same names.
            const auto insert = [&](const QString &day, int kind, double amount) {
                row.insert({{u"Id_Declaracao"_s, id}, {valor, amount},
                            {u"Nu_Kelta"_s, NumeroDocumentoEntregue(u"11222333000181"_s, day, kind, 4)}});
                Insere(RetornaTabelaFicha(ficha), row);
            };
            insert(u"300420"_s, 3, 4000);
            insert(u"150520"_s, kind, amount);
            VerificaFicha(ficha);
            // The pair brings a single code, unlike equal rows in the test before, where each of
            // the two is reported.
            QCOMPARE(issues(), warned ? codigo : QString());
        }
    }

    // One estimate in two lists. A process holds those of several months, and one month may have several processes.
    void twoLists_data()
    {
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("linha");
        QTest::addColumn<QString>("outra");
        QTest::addColumn<QString>("linhaDaOutra");
        QTest::addColumn<QString>("codigo");
        const auto row = [](const char *name, const char *credit, const char *first, const char *columns,
                            const char *second, const char *others, const char *code) {
            QTest::newRow(name) << QString::fromLatin1(credit) << QString::fromLatin1(first)
                << QString::fromLatin1(columns) << QString::fromLatin1(second) << QString::fromLatin1(others)
                << QString::fromLatin1(code);
        };
        // Both rows of a case start from the same month, March 2020, so sharing one of these
        // numbers is what makes them the same estimate.
        const char *kelta = "Nu_Kelta=123456789030042013030005", *process = "Nu_Processo=10166123456201926";
        row("declaration", "02", "031", kelta, "033", kelta, "0310185");
        // The CSLL lists 038 and 040 expect the same code as the IRPJ ones, so here the first
        // three digits do not tell which ficha was verified.
        row("declaration, CSLL", "03", "038", kelta, "040", kelta, "0310185");
        // The two numbers differ only in their tenth digit, 0 against 1, and that is enough for
        // two separate declarations.
        row("two declarations", "02", "031", kelta, "033", "Nu_Kelta=123456789130042013030005", "");
        row("declaration that also offset variable income", "02", "033", kelta, "161", kelta, "");
        row("process", "02", "031", process, "032", process, "0310187");
        row("process, CSLL", "03", "039", process, "040", process, "0310187");
        // The process is the same, but the second row replaces the default month 03 with 04, so
        // these are two estimates.
        row("two months of a process", "02", "032", process, "033",
            "Nu_Processo=10166123456201926, In_Mes_Apuracao=04", "");
        row("two processes", "02", "032", process, "033", "Nu_Processo=10720123456201560", "");
    }
    void twoLists()
    {
        QFETCH(QString, credito);
        QFETCH(QString, codigo);
        Banco banco;
        const qint64 id = NovoDocumento({{u"Co_Tipo_Credito"_s, credito}}, Valores(
            "Co_Forma_Apuracao=01, Da_Inicial=01012020, Da_Final=31122020, In_Exercicio=2021"));
        const auto insert = [&](const QString &ficha, const QString &columns) {
            QVariantMap row = Valores("In_Mes_Apuracao=03, In_Ano_Apuracao=2020, Da_Vencimento=30042020");
            row.insert(Valores(qPrintable(columns)));
            row[u"Id_Declaracao"_s] = id;
            Insere(RetornaTabelaFicha(ficha), row);
        };
        QFETCH(QString, ficha);
        QFETCH(QString, linha);
        QFETCH(QString, outra);
        QFETCH(QString, linhaDaOutra);
        insert(ficha, linha);
        insert(outra, linhaDaOutra);
        // The repetition must be found from either list, whichever of the two is verified.
        for (const QString &judged : {ficha, outra}) {
            // Codes left by the first list would otherwise still be there for the second and could
            // hide that it found nothing.
            gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
            VerificaFicha(judged);
            const QString found = issues();
            // The rows fill few columns and may bring other codes, so only these two are looked
            // for. Each must be present exactly when it is the expected one; an empty expectation
            // requires both to be absent.
            for (const char *code : {"0310185", "0310187"})
                QCOMPARE(found.contains(QLatin1String(code)), codigo == QLatin1String(code));
        }
    }

    // What the combo offers follows from the check box, and the estimate's month from the kind of payment.
    void choicesFollow()
    {
        // The credit covers the year 2002, which is the year the last check expects to see in the
        // label.
        Banco banco;
        NovoDocumento(Valores("Co_Tipo_Credito=02"),
                      Valores("Co_Forma_Apuracao=01, Da_Inicial=01012002, Da_Final=31122002, Co_Forma_Tributacao=01"));
        Uso withheld = Uso::abre(u"029"_s);
        withheld.clica(u"cmdIncluir"_s);
        // The cast gives null for an editor that is not a QComboBox, and the result is used at
        // once, so only combo fields may be passed.
        const auto offered = [](Uso &form, const char *field) {
            return qobject_cast<QComboBox *>(form.campo(QLatin1String(field)).editor())->count();
        };
        const int others = offered(withheld, "cboCo_Receita");
        // A space toggles the check box as from the keyboard. The list must then shrink without
        // becoming empty, which proves that it was filtered and not merely cleared.
        withheld.tecla(u"chkIn_Orgao_Publico"_s, u" "_s);
        QVERIFY(offered(withheld, "cboCo_Receita") > 0 && offered(withheld, "cboCo_Receita") < others);

        Uso paid = Uso::abre(u"030"_s);
        paid.clica(u"cmdIncluir"_s);
        // The month is hidden before a kind is chosen, so its appearance below can be put down to
        // that choice.
        QVERIFY(!paid.campo(u"cboIn_Mes_PA_Estimativa_Compensada"_s).isVisible());
        paid.escolhe(u"cboCo_Tipo_Pagamento"_s, u"Pagamento Usado para Compensar Estimativa"_s);
        QVERIFY(paid.campo(u"cboIn_Mes_PA_Estimativa_Compensada"_s).isVisible());
        QCOMPARE(paid.texto(u"lblIn_Ano_PA_Estimativa_Compensada"_s), u"2002"_s);
    }
};

// The moc output is included after this because a class with Q_OBJECT declared in a source file
// needs its generated code in the same translation unit.
QTEST_MAIN(TestSaldoNegativo)
#include "test_saldo_negativo.moc"
