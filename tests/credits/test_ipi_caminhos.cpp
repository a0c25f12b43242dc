/*
 * Drives the program as a user would, through Caminho: the answers given to cria open a document,
 * ficha goes to a form, digita and escolhe fill its fields, and grava writes the delivery file and
 * gives back what was read from it. Each path ends with the same two checks: the message codes
 * that pendencias still lists, and faltas, which must be empty. The two are compared apart because
 * a code may remain while faltas is empty.
 */
#include "document/NovoDocumentoValido.h"
#include "support/Caminho.h"

#include "import/importacao.h"

// IPI credits without books, from the menu to the delivery file
class TestIPICaminhos : public QObject {
    Q_OBJECT

    // Exports come from files only.
    static void importa(const QByteArray &linhas)
    {
        // The import rules are looked up by the global gFicha, not by an argument, so the ficha
        // that the lines belong to must be the current one before the call.
        QTemporaryDir folder;
        QFile file(folder.filePath(u"lista.txt"_s));
        QVERIFY(file.open(QIODevice::WriteOnly) && file.write(linhas) == linhas.size());
        file.close();
        const auto go = [](int, int) { return true; };
        // Each line must end in a line feed, since their count is the number of rows expected to
        // be recorded. A failed check returns from this helper only; the test that called it goes
        // on and is still reported as failed.
        QCOMPARE(LerDisquete({.regras = RegrasDaFicha(gFicha)}, file.fileName(), go).gravadas, linhas.count('\n'));
    }
    // The account fields belong to ficha 001, and the helper leaves the path there, so the caller
    // has to go to its next ficha itself.
    static void conta(Caminho &road)
    {
        road.ficha("001").escolhe(u"cboCo_Alegacao_Inconstitucionalidade"_s, u"Não"_s)
            .escolhe(u"cboIn_Tipo_Conta"_s, u"Conta Corrente"_s).digita(u"TDBMNu_Banco_Titular"_s, u"001"_s)
            .digita(u"TDBMNu_Agencia_Titular"_s, u"1234"_s).digita(u"TDBMNu_CC_Titular"_s, u"56789"_s)
            .digita(u"TDBTNu_DV_CC_Titular"_s, u"1"_s);
    }

private slots:
    // A head office that pays no IPI asks for its presumed credit of exports.
    void headOffice()
    {
        Caminho road;
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"pedido de ress"_s,
                   u"ressarcimento de ipi"_s, u"n"_s, u""_s, u""_s, u""_s, u""_s, u"000181"_s, u"4"_s, u"2020"_s,
                   u" "_s, u" "_s, u" "_s, u""_s});
        conta(road);
        road.ficha("017");
        importa("11222333000181;202010;123;1;31/10/2020;1234,56;123456789012\n");
        road.ficha("018");
        importa("11222333000181;123456789012;202010;Acme Trading;249;12345678901;30/10/2020;1234,56;220\n");
        road.ficha("024").escolhe(u"cboCo_Houve_Entrega_DCP"_s, u"Sim"_s).digita(u"TDBMNu_Ordem_Mes1"_s, u"15"_s)
            .digita(u"TDBMNu_Pagina_Mes1"_s, u"3"_s).digita(u"TDBNVA_CPA_Mes1"_s, u"500"_s);
        // 450 is asked for out of a balance of 500, so the request stays within the credit.
        road.ficha("010").digita(u"TDBNVa_Saldo(0)"_s, u"500"_s).digita(u"TDBNVa_Pedido_ou_Utilizado(0)"_s, u"450"_s);
        QCOMPARE(road.pendencias(), QStringList());
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        // The ids follow the numbers of the fichas here, as R17 for 017, and the single line
        // imported into 017 and into 018 must come out as a single record.
        for (const char *record : {"R10", "R17", "R18", "R24"})
            QCOMPARE(file.comId(record).size(), 1);
    }
    // The rest of the presumed credit, once asked for, is used against a debit.
    void usedAfterTheRequest()
    {
        Caminho road;
        // The day in the number, 01/02/21, lies before the document's own of 15/03/2021. The same
        // number answers two questions of cria in a row.
        const QString earlier = NumeroDocumentoEntregue(u"11222333000181"_s, u"010221"_s, 1, 1);
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"decl"_s,
                   u"ressarcimento de ipi"_s, u"n"_s, u""_s, u""_s, u" "_s, earlier, earlier, u""_s, u"000181"_s,
                   u"4"_s, u"2020"_s, u" "_s, u" "_s, u" "_s, u""_s});
        road.ficha("010").digita(u"TDBNVa_Saldo(0)"_s, u"500"_s).digita(u"TDBNVa_Credito"_s, u"450"_s);
        road.debito("055", u"2362"_s, u"300"_s);
        // This amount is not typed: it follows from the debit of 300, which is within the 450 of
        // credit entered above.
        QCOMPARE(road.ficha("010").texto(u"TDBNVa_Pedido_ou_Utilizado(1)"_s), u"300,00"_s);
        QCOMPARE(road.pendencias(), QStringList());
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        QCOMPARE(file.comId("R54").size(), 1);
    }

    // The credit of an incorporated company's branch, which is given as the succeeded company, too
    void branchOfSucceeded()
    {
        Caminho road;
        // The branch is used twice in the answers, once for the succeeded company and once for the
        // establishment that holds the credit.
        const QString branch = u"99888777000282"_s, earlier = NumeroDocumentoEntregue(branch, u"010221"_s, 1, 1);
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"decl"_s,
                   u"ressarcimento de ipi"_s, u"n"_s, u""_s, u""_s, u" "_s, earlier, earlier, u" "_s, branch, u"inc"_s,
                   u"10022021"_s, branch, u"4"_s, u"2020"_s, u" "_s, u" "_s, u""_s, u"→"_s});
        road.ficha("010").digita(u"TDBNVa_Saldo(1)"_s, u"500"_s).digita(u"TDBNVa_Credito"_s, u"450"_s);
        road.debito("055", u"2362"_s, u"300"_s);
        QCOMPARE(road.pendencias(), QStringList(u"1020160"_s));       // no other request, which is asked about
        QCOMPARE(road.grava().faltas, QStringList());
    }

    // A residual request is corrected, also where a declaration was the first to inform the credit.
    void residualRectified()
    {
        Caminho road;
        const QString earlier = NumeroDocumentoEntregue(u"11222333000181"_s, u"100307"_s, 3, 1);
        // The answer has to be set beforehand, because the question comes up while the steps below
        // are running.
        MessageBox::setNextAnswer(MessageBox::Yes);         // what is corrected was in time
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"pedido de ress"_s,
                   u"ressarcimento de ipi (r"_s, u"n"_s, u""_s, u""_s, u" "_s, earlier, earlier, u""_s, u"000181"_s,
                   u"4"_s, u"2006"_s, u" "_s, u" "_s, u""_s, u"→"_s, u""_s});
        conta(road);
        // The request being corrected is of 10/03/11, while the declaration that first informed
        // the credit is of 10/03/07; the two numbers must not be mixed up.
        road.ficha("001").marca(u"chkIn_Retificadora"_s)
            .digita(u"TDBMNu_Kelta_Retificado(0)"_s, NumeroDocumentoEntregue(u"11222333000181"_s, u"100311"_s, 1, 1));
        road.ficha("101").digita(u"TDBNVa_Resid_Credito_Apurado"_s, u"1000"_s)
            .digita(u"TDBNVa_Resid_Pedidos_Ressarcimento_Transmitidos"_s, u"400"_s);
        QCOMPARE(road.pendencias(), QStringList(u"1010010"_s));
        QCOMPARE(road.grava().faltas, QStringList());
    }

    // What is left of a credit that a process holds
    void residual()
    {
        Caminho road;
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"pedido de ress"_s,
                   u"ressarcimento de ipi (r"_s, u"n"_s, u""_s, u" "_s, u"10166123456201926"_s, u"pedido de ress"_s,
                   u""_s, u""_s, u"000181"_s, u"4"_s, u"2019"_s, u" "_s, u" "_s, u""_s});
        conta(road);
        road.ficha("101").digita(u"TDBNVa_Resid_Credito_Apurado"_s, u"1000"_s)
            .digita(u"TDBNVa_Resid_Pedidos_Ressarcimento_Transmitidos"_s, u"400"_s);
        QCOMPARE(road.pendencias(), QStringList(u"1010010"_s));       // the request must leave the books
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        QCOMPARE(file.comId("S01").size(), 1);
    }
};

QTEST_MAIN(TestIPICaminhos)
#include "test_ipi_caminhos.moc"
