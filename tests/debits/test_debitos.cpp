#include "entry/credito_utilizado.h"
#include "debits/debitos.h"
#include "framework/consultas.h"
#include "support/Banco.h"

// Storing, altering and deleting debits, and what that changes in the document and its credit.
class TestDebitos : public QObject {
    Q_OBJECT
    Banco m_banco;

    static qint64 inclui(double total, const char *column = "Va_Total_Debito")
    {
        Transaction transaction;
        const qint64 debit = Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao},
                                                  {QString::fromLatin1(column), total}});
        DebitoIncluido(debit);
        transaction.commit();
        return debit;
    }
    static void exclui(qint64 debit)
    {
        Transaction transaction;
        gBancoDados.execute(u"DELETE FROM DEBITO WHERE Id_Debito = ?"_s, {debit});
        DebitoExcluido();
        transaction.commit();
    }
    static QString documento(const char *column, const QString &tabela = u"DECLARACAO"_s)
    {
        return RetornaCampo(tabela, QString::fromLatin1(column), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    }
    static double credito(const char *column)
    {
        const QString tabela = RetornaTabelaCredito(gDeclaracao.Co_Tipo_Credito, gDeclaracao.Co_Oriundo_Acao_Judicial);
        return documento(column, tabela).toDouble();
    }
    static double ordem(qint64 debito)
    {
        return gBancoDados.value(u"SELECT Nu_Ordenacao_Debito FROM DEBITO WHERE Id_Debito = ?"_s, {debito}).toDouble();
    }

private slots:
    void order()
    {
        NovoDocumento();
        QCOMPARE(ordem(inclui(10)), 1.0);
        const qint64 second = inclui(20.10);
        QCOMPARE(ordem(second), 2.0);
        QCOMPARE(credito("Va_Pedido_ou_Utilizado"), 30.10);

        // Altering keeps the order once fixed; deleting and adding undo it, and no place is given twice.
        gBancoDados.execute(u"UPDATE DECLARACAO SET In_Compensacao = '1'"_s);
        gBancoDados.execute(u"UPDATE DEBITO SET Va_Total_Debito = 20.20 WHERE Id_Debito = ?"_s, {second});
        DebitoAlterado();
        QCOMPARE(credito("Va_Pedido_ou_Utilizado"), 30.20);
        QCOMPARE(ordem(second), 2.0);
        QCOMPARE(documento("In_Compensacao"), u"1"_s);
        exclui(second);
        QCOMPARE(credito("Va_Pedido_ou_Utilizado"), 10.0);
        QCOMPARE(documento("In_Compensacao"), u"0"_s);
        gBancoDados.execute(u"UPDATE DECLARACAO SET In_Compensacao = '1'"_s);
        QCOMPARE(ordem(inclui(5)), 3.0);
        QCOMPARE(documento("In_Compensacao"), u"0"_s);
        QCOMPARE(documento("Nu_Ordem_Entrada_Debito").toDouble(), 3.0);
    }

    void allOrNothing()
    {
        NovoDocumento();
        const qint64 debit = inclui(10);
        gBancoDados.execute(u"CREATE TRIGGER falha BEFORE UPDATE ON INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR "
                            "BEGIN SELECT RAISE(ABORT, 'disco cheio'); END"_s);
        QVERIFY_THROWS_EXCEPTION(DatabaseError, inclui(20));
        QVERIFY_THROWS_EXCEPTION(DatabaseError, exclui(debit));
        gBancoDados.execute(u"DROP TRIGGER falha"_s);
        QCOMPARE(documento("count(*)", u"DEBITO"_s), u"1"_s);
        QCOMPARE(documento("Nu_Ordem_Entrada_Debito").toDouble(), 1.0);
        QCOMPARE(ordem(inclui(30)), 2.0);
        QCOMPARE(credito("Va_Pedido_ou_Utilizado"), 40.0);
    }

    // Assessments count by their compensated total.
    void limit()
    {
        NovoDocumento();
        const qint64 assessment = inclui(999'999'999'000.00, "Va_Total_Compensado");
        inclui(999.98);
        QVERIFY(SomaDebitosDeclaracao(Money::fromCents(1)));
        QVERIFY(!SomaDebitosDeclaracao(Money::fromCents(2)));
        QVERIFY(SomaDebitosDeclaracao(Money::fromCents(99'999'999'900'001), assessment));
        QVERIFY(!SomaDebitosDeclaracao(Money::fromCents(99'999'999'900'002), assessment));
    }

    // The document has debits of 500 and of 50. Columns are "name=value" parted by blanks.
    void creditUsed_data()
    {
        QTest::addColumn<QString>("document");
        QTest::addColumn<QString>("credit");
        QTest::addColumn<QString>("expected");
        const auto row = [](const char *name, const QString &document, const QString &credit, const QString &expected) {
            QTest::newRow(name) << u"Co_Tipo_Credito="_s + document << credit << expected;
        };
        const QString rate = u"Va_Credito=1000 Va_Selic_Acumulada=10 "_s;
        const QString part = u"Va_Total_Credito_Orig_Utilizado=500 Va_Saldo_Credito_Original=500 "_s;
        const QString used = u"Va_Pedido_ou_Utilizado=550 "_s;

        row("lawsuit", u"02 Co_Oriundo_Acao_Judicial=01"_s, u"Va_Credito=1000"_s, used);
        row("IPI, used before", u"01"_s, u"Va_Credito=1000 Va_Saldo=600 In_Outra_KElta=1"_s,
            used + u"Va_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes=450"_s);
        row("period until 1997 keeps the typed rate", u"02"_s, rate + u"Da_Final=31121997"_s,
            used + part + u"Va_Selic_Acumulada=10 Va_Credito_Atualizado=1100"_s);
        // March 2021 itself counts as 1 %.
        const QString onePercent = u"Va_Selic_Acumulada=1 Va_Credito_Atualizado=1010 "
                                   "Va_Total_Credito_Orig_Utilizado=544.55 Va_Saldo_Credito_Original=455.45"_s;
        row("period of the month before", u"03"_s, rate + u"Da_Final=28022021"_s, onePercent);
        row("payment of the month before", u"04"_s, rate + u"Da_Arrecadacao=28022021"_s, onePercent);
        row("payment informed before", u"04"_s, rate + u"Da_Arrecadacao=28022021 In_ProcAdm_Anterior=1"_s,
            part + u"Va_Credito_Atualizado=1100"_s);
        row("cooperatives", u"05"_s, rate + u"In_Ano_Apuracao=1997"_s, used + part);
        row("interest on own capital", u"06"_s, rate, used + u"Va_Saldo_Credito_Original=0"_s);
        row("PIS/PASEP", u"08"_s, u"Va_Credito_Data_Transmissao=1000"_s, u"Va_Utilizado=550 Va_Saldo_Credito=450"_s);
        row("debits above the credit", u"23"_s, u"Va_Credito_Data_Transmissao=549.99"_s,
            u"Va_Utilizado=550 Va_Saldo_Credito=0"_s);
        row("retention informed before", u"15"_s, rate + u"In_ProcAdm_Anterior=1"_s,
            used + part + u"Va_Credito_Atualizado=1100"_s);
        row("social security informed before", u"16"_s, rate + u"In_ProcAdm_Anterior=1"_s,
            part + u"Va_Pedido_ou_Utilizado_PJ=550 Va_Credito_Atualizado=1100"_s);
        row("import declaration", u"20"_s, rate, part + u"Va_Total_Debitos=550 Va_Credito_Atualizado=1100"_s);
        row("refund of all of a company's share", u"02 Co_Tipo_Documento=02"_s,
            u"Va_Saldo_Negativo=2000 Va_Credito=1000 In_Credito_Sucedida=1 Va_Percentual_Sucedida=60"_s,
            u"Va_Credito_Sucedida=1200 Va_Pedido_ou_Utilizado=1000 Va_Total_Credito_Orig_Utilizado=1000 "
            "Va_Saldo_Credito_Original=0"_s);
    }

    void creditUsed()
    {
        QFETCH(QString, document);
        QFETCH(QString, credit);
        QFETCH(QString, expected);
        NovoDocumento(colunas(document), colunas(credit));
        for (const char *total : {"Va_Total_Debito=500", "Va_Total_Compensado=50"}) {
            QVariantMap debit = colunas(QString::fromLatin1(total));
            debit[u"Id_Declaracao"_s] = gDeclaracao.Id_Declaracao;
            Insere(u"DEBITO"_s, debit);
        }
        AtualizaCreditoUtilizado();
        const QVariantMap columns = colunas(expected);
        for (auto column = columns.cbegin(); column != columns.cend(); ++column)
            QCOMPARE(column.key() + u'=' + QString::number(credito(column.key().toLatin1())),
                     column.key() + u'=' + column->toString());
    }

private:
    static QVariantMap colunas(const QString &texto)
    {
        QVariantMap columns;
        for (const QString &column : texto.split(u' ', Qt::SkipEmptyParts))
            columns[column.section(u'=', 0, 0)] = column.section(u'=', 1);
        return columns;
    }
};

QTEST_MAIN(TestDebitos)
#include "test_debitos.moc"
