#include "support/Banco.h"

#include "entry/selic.h"

// Expected percentages are added up by hand from the published monthly rates.
class TestSelic : public QObject {
    Q_OBJECT
    Banco m_banco;
private slots:
    void rate_data()
    {
        QTest::addColumn<QVariantMap>("document");
        QTest::addColumn<QVariantMap>("credit");
        QTest::addColumn<QString>("rate");
        const auto credit = [](const char *type) { return QVariantMap{{u"Co_Tipo_Credito"_s, QString::fromLatin1(type)}}; };
        const auto sent = [&](const char *type, const char *date) {
            QVariantMap map = credit(type);
            map[u"Da_Transmissao_Declaracao"_s] = QString::fromLatin1(date);
            return map;
        };
        const auto paid = [](const char *date) { return QVariantMap{{u"Da_Arrecadacao"_s, QString::fromLatin1(date)}}; };
        const auto competence = [](const char *month, const char *year) {
            return QVariantMap{{u"In_Mes_Competencia"_s, QString::fromLatin1(month)}, {u"In_Ano_Competencia"_s, QString::fromLatin1(year)}};
        };
        QTest::newRow("payment, 04/2019 to 02/2021") << credit("04") << paid("15032019") << u"8,29"_s;
        QTest::newRow("declared in the month after the payment") << credit("04") << paid("28022021") << u"1,00"_s;
        QTest::newRow("declared in the month of the payment") << credit("04") << paid("01032021") << u"0,00"_s;
        QTest::newRow("declared before the payment") << credit("04") << paid("01052021") << u"0,00"_s;
        QTest::newRow("paid on the last day without update") << credit("04") << paid("31121997") << u"0,00"_s;
        QTest::newRow("informed in a process") << credit("04") << QVariantMap{{u"Da_Arrecadacao"_s, u"15032019"_s}, {u"In_ProcAdm_Anterior"_s, 1}} << u"0,00"_s;
        QVariantMap rectifying = credit("04");
        rectifying.insert({{u"In_Retificadora"_s, 1}, {u"Nu_KELTA_Retificado"_s, u"000000000015011013040000"_s}});
        QTest::newRow("rectifies one of January 2010") << rectifying << paid("15102009") << u"2,39"_s;
        QTest::newRow("negative balance of 2018") << credit("02") << QVariantMap{{u"Da_Final"_s, u"31122018"_s}, {u"Co_Tipo_Credito"_s, u"02"_s}} << u"9,79"_s;
        QTest::newRow("cooperatives, next January") << sent("05", "10012009") << QVariantMap{{u"In_Ano_Apuracao"_s, u"2008"_s}} << u"1,00"_s;
        QTest::newRow("competence 05/2009 in June") << sent("14", "10062009") << competence("05", "2009") << u"0,00"_s;
        QTest::newRow("competence 05/2009 in August") << sent("14", "10082009") << competence("05", "2009") << u"1,79"_s;
        QTest::newRow("thirteenth salary of 2008 in March") << sent("15", "10032009") << competence("13", "2008") << u"2,91"_s;
        QTest::newRow("import declaration") << credit("20") << QVariantMap{} << u"0,00"_s;
    }
    void rate()
    {
        QFETCH(QVariantMap, document);
        QFETCH(QVariantMap, credit);
        NovoDocumento(document, credit);
        QTEST(CalculaSelicAcumulada().toString(), "rate");
    }

    void onlyOnePaymentOfSocialSecurityIsUpdated()
    {
        const qint64 id = NovoDocumento({{u"Co_Tipo_Credito"_s, u"16"_s}, {u"Da_Transmissao_Declaracao"_s, u"10122009"_s}});
        const QVariantMap payment = {{u"Id_Declaracao"_s, id}, {u"Da_Arrecadacao"_s, u"20102009"_s}};
        Insere(u"CONTRIB_PREV_GPS"_s, payment);
        QCOMPARE(CalculaSelicAcumulada().toString(), u"1,66"_s);
        Insere(u"CONTRIB_PREV_GPS"_s, payment);
        QCOMPARE(CalculaSelicAcumulada().toString(), u"0,00"_s);
    }

    void amounts()
    {
        const auto amounts = [](const char *credit, const char *rate, const char *debits) {
            const auto money = [](const char *text) { return Money::fromText(QString::fromLatin1(text)); };
            const CreditoAtualizado c = CalculaCreditoAtualizado(money(credit), money(rate), money(debits));
            return QStringList{c.atualizado.toString(), c.utilizado.toString(), c.saldo.toString()}.join(u' ');
        };
        QCOMPARE(amounts("1000,00", "10,00", "550,00"), u"1.100,00 500,00 500,00"_s);
        QCOMPARE(amounts("12345,67", "8,29", "5000,00"), u"13.369,13 4.617,23 7.728,44"_s);
        QCOMPARE(amounts("100,00", "10,00", "550,00"), u"110,00 500,00 0,00"_s);

        NovoDocumento();
        GravaCreditoAtualizado(Money::fromCents(100000), Money::fromCents(1000), Money::fromCents(55000));
        QCOMPARE(gBancoDados.value(u"SELECT Va_Saldo_Credito_Original FROM INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR "
                                   "WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}).toDouble(), 500.0);
    }
};

QTEST_MAIN(TestSelic)
#include "test_selic.moc"
