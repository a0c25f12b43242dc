#include "debits/credito_utilizado.h"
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
        const qint64 debit = Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {QString::fromLatin1(column), total}});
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
    static QVariant documento(const char *column)
    {
        return gBancoDados.value(u"SELECT %1 FROM DECLARACAO WHERE Id_Declaracao = ?"_s.arg(QLatin1String(column)), {gDeclaracao.Id_Declaracao});
    }
    static double credito(const char *column)
    {
        return gBancoDados.value(u"SELECT %1 FROM %2 WHERE Id_Declaracao = ?"_s.arg(QLatin1String(column),
            RetornaTabelaCredito(gDeclaracao.Co_Tipo_Credito, gDeclaracao.Co_Oriundo_Acao_Judicial)), {gDeclaracao.Id_Declaracao}).toDouble();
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

        // Altering keeps the place and the order once fixed; deleting and adding undo the order, and no place is given twice.
        gBancoDados.execute(u"UPDATE DECLARACAO SET In_Compensacao = '1'"_s);
        gBancoDados.execute(u"UPDATE DEBITO SET Va_Total_Debito = 20.20 WHERE Id_Debito = ?"_s, {second});
        DebitoAlterado();
        QCOMPARE(credito("Va_Pedido_ou_Utilizado"), 30.20);
        QCOMPARE(ordem(second), 2.0);
        QCOMPARE(documento("In_Compensacao").toString(), u"1"_s);
        exclui(second);
        QCOMPARE(credito("Va_Pedido_ou_Utilizado"), 10.0);
        QCOMPARE(documento("In_Compensacao").toString(), u"0"_s);
        gBancoDados.execute(u"UPDATE DECLARACAO SET In_Compensacao = '1'"_s);
        QCOMPARE(ordem(inclui(5)), 3.0);
        QCOMPARE(documento("In_Compensacao").toString(), u"0"_s);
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
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM DEBITO WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}).toInt(), 1);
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

    void creditUsed_data()
    {
        using Columns = QVariantMap;
        QTest::addColumn<Columns>("document");
        QTest::addColumn<Columns>("credit");
        QTest::addColumn<Columns>("expected");
        const auto row = [](const char *name, const char *type, Columns credit, Columns expected, Columns document = {}) {
            document.insert(u"Co_Tipo_Credito"_s, QString::fromLatin1(type));
            QTest::newRow(name) << document << credit << expected;
        };
        // The document has debits of 500 and of 50.
        const Columns rate = {{u"Va_Credito"_s, 1000}, {u"Va_Selic_Acumulada"_s, 10}, {u"Va_Credito_Atualizado"_s, 7}};
        const Columns part = {{u"Va_Pedido_ou_Utilizado"_s, 550}, {u"Va_Total_Credito_Orig_Utilizado"_s, 500}, {u"Va_Saldo_Credito_Original"_s, 500}};
        const auto with = [](Columns columns, const Columns &more) { columns.insert(more); return columns; };

        row("lawsuit", "02", {{u"Va_Credito"_s, 1000}}, {{u"Va_Pedido_ou_Utilizado"_s, 550}}, {{u"Co_Oriundo_Acao_Judicial"_s, u"01"_s}});
        row("IPI, used before", "01", {{u"Va_Credito"_s, 1000}, {u"Va_Saldo"_s, 600}, {u"In_Outra_KElta"_s, 1}},
            {{u"Va_Pedido_ou_Utilizado"_s, 550}, {u"Va_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes"_s, 450}});
        row("IPI, first", "01", {{u"Va_Credito"_s, 1000}, {u"Va_Saldo"_s, 600}}, {{u"Va_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes"_s, 50}});
        row("period until 1997 keeps the typed rate", "02", with(rate, {{u"Da_Final"_s, u"31121997"_s}}),
            with(part, {{u"Va_Selic_Acumulada"_s, 10}, {u"Va_Credito_Atualizado"_s, 7}}));
        // March 2021 itself counts as 1 %.
        row("period of the month before", "03", with(rate, {{u"Da_Final"_s, u"28022021"_s}}),
            {{u"Va_Selic_Acumulada"_s, 1}, {u"Va_Credito_Atualizado"_s, 1010}, {u"Va_Total_Credito_Orig_Utilizado"_s, 544.55},
             {u"Va_Saldo_Credito_Original"_s, 455.45}});
        row("payment of the month before", "04", with(rate, {{u"Da_Arrecadacao"_s, u"28022021"_s}}),
            {{u"Va_Selic_Acumulada"_s, 1}, {u"Va_Credito_Atualizado"_s, 1010}, {u"Va_Saldo_Credito_Original"_s, 455.45}});
        row("payment informed before", "04", with(rate, {{u"Da_Arrecadacao"_s, u"28022021"_s}, {u"In_ProcAdm_Anterior"_s, 1}}),
            with(part, {{u"Va_Credito_Atualizado"_s, 7}}));
        row("cooperatives", "05", with(rate, {{u"In_Ano_Apuracao"_s, u"1997"_s}}), part);
        row("interest on own capital", "06", rate, {{u"Va_Pedido_ou_Utilizado"_s, 550}, {u"Va_Saldo_Credito_Original"_s, 0}});
        row("PIS/PASEP", "08", {{u"Va_Credito_Data_Transmissao"_s, 1000}}, {{u"Va_Utilizado"_s, 550}, {u"Va_Saldo_Credito"_s, 450}});
        row("debits above the credit", "23", {{u"Va_Credito_Data_Transmissao"_s, 549.99}}, {{u"Va_Utilizado"_s, 550}, {u"Va_Saldo_Credito"_s, 0}});
        row("retention informed before", "15", with(rate, {{u"In_ProcAdm_Anterior"_s, 1}}), with(part, {{u"Va_Credito_Atualizado"_s, 1100}}));
        row("social security", "16", rate, {{u"Va_Pedido_ou_Utilizado_PJ"_s, 550}, {u"Va_Credito_Atualizado"_s, 1100},
                                            {u"Va_Total_Credito_Orig_Utilizado"_s, 500}, {u"Va_Saldo_Credito_Original"_s, 500}});
        row("import declaration", "20", rate, {{u"Va_Total_Debitos"_s, 550}, {u"Va_Credito_Atualizado"_s, 7}, {u"Va_Saldo_Credito_Original"_s, 500}});
        row("request", "02", with(rate, {{u"Va_Pedido_ou_Utilizado"_s, 110}}), {{u"Va_Pedido_ou_Utilizado"_s, 110},
            {u"Va_Total_Credito_Orig_Utilizado"_s, 100}, {u"Va_Saldo_Credito_Original"_s, 0}}, {{u"Co_Tipo_Documento"_s, u"02"_s}});
    }

    void creditUsed()
    {
        QFETCH(QVariantMap, document);
        QFETCH(QVariantMap, credit);
        QFETCH(QVariantMap, expected);
        const qint64 id = NovoDocumento(document, credit);
        Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, id}, {u"In_Grupo_Tributo"_s, u"02"_s}, {u"Va_Total_Debito"_s, 500}});
        Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, id}, {u"In_Grupo_Tributo"_s, u"13"_s}, {u"Va_Total_Compensado"_s, 50}});
        AtualizaCreditoUtilizado();
        for (auto it = expected.cbegin(); it != expected.cend(); ++it)
            QVERIFY2(qFuzzyCompare(1 + credito(it.key().toLatin1()), 1 + it->toDouble()),
                     qPrintable(u"%1 = %2"_s.arg(it.key()).arg(credito(it.key().toLatin1()))));
    }
};

QTEST_MAIN(TestDebitos)
#include "test_debitos.moc"
