/*
 * Exercises withheld-tax and import-declaration credits at two levels. The road tests create a
 * document, fill in its forms, enter a debit, check the remaining balance and then read the saved
 * file for gaps and record counts. The other tests build the document straight from field values,
 * then either open forms or run the check on one form and compare the issue codes left in
 * ERRO_PENDENCIA.
 */
#include "support/Caminho.h"

#include "verification/verificacao.h"

static QString issues()
{
    // With no issues group_concat yields NULL, which becomes an empty string and so equals the
    // QString() of a clean row. Codes follow the order in which rows are read, and repeats are
    // kept.
    return gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM ERRO_PENDENCIA"_s).toString();
}

// Income tax withheld at source, and the tax of import declarations: small credits from the menu to the file
class TestIRRF : public QObject {
    Q_OBJECT

private slots:
    void cooperativeRoad()
    {
        Caminho road;
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"cooperativa de t"_s, u"decl"_s,
                   u"irrf de c"_s, u"n"_s, u""_s, u""_s, u""_s, u""_s, u"2020"_s});
        Uso list = road.ficha("042");
        // The payer is the same both times, so the months must differ: a repeated payer and month
        // raises 0420060, as the statement rows show.
        for (const QString &month : {u"Março"_s, u"Abril"_s})
            list.clica(u"cmdIncluir"_s).digita(u"tdbmNu_CNPJ_FontePagadora"_s, u"33000167000101"_s)
                .escolhe(u"CboIn_Mes_Apuracao"_s, month).digita(u"TDBNVa_ValorImposto"_s, u"2500"_s).clica(u"cmdOk"_s);
        // 5000 equals the two statement entries of 2500 each.
        road.ficha("041").digita(u"TDBNVa_Credito_Inicial"_s, u"5000"_s).digita(u"TDBNVa_Credito"_s, u"5000"_s);
        road.debito("055", u"2362"_s, u"3000"_s);
        // The debit of 3000 takes only 2.962,09 of original credit (5.000,00 - 2.037,91), because
        // the credit is updated by about 1.28% before use: 3000 / 1.0128.
        QCOMPARE(road.ficha("041").texto(u"TDBNVa_Saldo_Credito_Original"_s), u"2.037,91"_s);
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        // Three fits one header and two statement entries; the sum does not check how they are
        // split.
        QCOMPARE(file.comId("R41").size() + file.comId("R42").size(), 3);
    }

    void importDeclarationRoad()
    {
        Caminho road;
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"decl"_s,
                   u"declara"_s, u""_s, u" "_s, u"10166123456200954"_s, u"pedido de rest"_s, u""_s});
        road.ficha("152").digita(u"TDBNVa_Credito_Inicial"_s, u"600"_s).digita(u"TDBNVa_Credito"_s, u"600"_s)
            .digita(u"TDBNVa_Selic_Acumulada"_s, u"20"_s);
        road.debito("055", u"2362"_s, u"240"_s);
        // Opened again after the debit, since the balance depends on it. 600 plus 20% gives
        // 720,00; the debit of 240 uses 240 / 1.20 = 200 of original credit, leaving 400,00.
        Uso credit = road.ficha("152");
        QCOMPARE(credit.texto(u"TDBNVa_Credito_Atualizado"_s), u"720,00"_s);
        QCOMPARE(credit.texto(u"TDBNVa_Saldo_Credito_Original"_s), u"400,00"_s);
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        QCOMPARE(file.comId("S52").size(), 1);
    }

    // Interest on equity: no Selic, and the amount used is that of the debits.
    void interest()
    {
        Banco banco;
        NovoDocumento(Valores("Co_Tipo_Credito=06, Co_Tipo_Documento=02"), Valores(
            "In_Ano_Apuracao=2021, Co_Forma_Apuracao=02, In_Trimestre_Apuracao=1"));
        Uso header = Uso::abre(u"043"_s);
        header.digita(u"TDBNVa_Credito"_s, u"900"_s);
        QCOMPARE(header.texto(u"TDBNVa_Pedido_ou_Utilizado"_s), u"900,00"_s);
        Uso list = Uso::abre(u"044"_s);
        // The first quarter limits the month choices to its three months.
        QCOMPARE(qobject_cast<QComboBox *>(list.campo(u"CboIn_Mes_Apuracao"_s).editor())->count(), 3);
    }

    // Qt Test runs statement() once per row here, and QFETCH and QTEST find the columns by these
    // names.
    void statement_data()
    {
        QTest::addColumn<QString>("linha");
        QTest::addColumn<QString>("codigos");
        QTest::newRow("month of the document") << u"Nu_CNPJ_FontePagadora=33000167000101, In_Mes_Apuracao=03"_s
                                               << QString();
        QTest::newRow("later month") << u"Nu_CNPJ_FontePagadora=33000167000101, In_Mes_Apuracao=04"_s << u"0420110"_s;
        // April alone already gives 0420110, so 0420030 is what this payer adds.
        QTest::newRow("own source") << u"Nu_CNPJ_FontePagadora=11222333000181, In_Mes_Apuracao=04"_s
                                    << u"0420030 0420110"_s;
        // Same payer and month as the entry statement() inserts first, and the code is expected
        // twice.
        QTest::newRow("repeated") << u"Nu_CNPJ_FontePagadora=45997418000153, In_Mes_Apuracao=01"_s
                                  << u"0420060 0420060"_s;
    }
    void statement()
    {
        QFETCH(QString, linha);
        Banco banco;
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=05"), Valores("In_Ano_Apuracao=2021"));
        const QString table = u"IRRF_DEMONSTRATIVO_JUROS_COOPERATIVAS"_s;
        Insere(table, id, "Nu_CNPJ_FontePagadora=45997418000153, In_Mes_Apuracao=01, Va_IRRF=1");
        // The temporary string behind qPrintable lives only until this call ends, so the pointer
        // must not be stored.
        Insere(table, id, qPrintable(linha + u", Va_IRRF=1"_s));
        VerificaFicha(u"042"_s);
        QTEST(issues(), "codigos");
    }
};

// The moc include below is needed because the Q_OBJECT class is defined in a source file.
QTEST_MAIN(TestIRRF)
#include "test_irrf.moc"
