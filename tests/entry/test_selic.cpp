/*
 * Checks the accumulated Selic rate and the amounts that follow from it, against a test database
 * that one Banco member keeps open for the whole class. NovoDocumento stores a document and its
 * credit, and the functions under test take no document argument: they work on the one created
 * last. Several slots delete or renumber rows of CB_TAXA_SELIC to imitate months whose rate is not
 * known, so what a slot leaves in that table matters to those declared after it. The rate table
 * itself is tested by data rows, while the remaining slots build their own situation.
 */
#include "support/Banco.h"

#include "entry/credito_utilizado.h"
#include "entry/selic.h"
#include "verification/verificacao.h"

// Expected percentages are added up by hand from the published monthly rates.
class TestSelic : public QObject {
    Q_OBJECT
    Banco m_banco;
private slots:
    // The rate is the sum of the months between the payment and the declaration, plus 1,00 for the
    // month of the declaration itself. With the default document of March 2021, a payment in
    // February has no month in between and gives exactly 1,00.
    void rate_data()
    {
        QTest::addColumn<QString>("document");
        QTest::addColumn<QString>("credit");
        QTest::addColumn<QString>("rate");
        // Cases differ in where counting starts. The negative balance closed on 31/12/2018 gives
        // 9,79 against 8,29 for the payment of March 2019, and the 1,50 between them belongs to
        // January to March 2019. A rectifying document stops at the date inside the number it
        // rectifies, 150110 after the first ten digits, not at its own date. Competence 05/2009
        // gives nothing in June, so the 1,79 in August is 0,79 for July plus 1,00.
        static constexpr struct { const char *name, *document, *credit, *rate; } cases[] = {
            {"payment, 04/2019 to 02/2021", "04", "Da_Arrecadacao=15032019", "8,29"},
            {"declared in the month after the payment", "04", "Da_Arrecadacao=28022021", "1,00"},
            {"declared in the month of the payment", "04", "Da_Arrecadacao=01032021", "0,00"},
            {"declared before the payment", "04", "Da_Arrecadacao=01052021", "0,00"},
            {"paid on the last day without update", "04", "Da_Arrecadacao=31121997", "0,00"},
            {"informed in a process", "04", "Da_Arrecadacao=15032019, In_ProcAdm_Anterior=1", "0,00"},
            {"rectifies one of January 2010", "04, In_Retificadora=1, Nu_KELTA_Retificado=000000000015011013040000",
             "Da_Arrecadacao=15102009", "2,39"},
            {"negative balance of 2018", "02", "Da_Final=31122018, Co_Tipo_Credito=02", "9,79"},
            {"cooperatives, next January", "05, Da_Transmissao_Declaracao=10012009", "In_Ano_Apuracao=2008", "1,00"},
            {"competence 05/2009 in June", "14, Da_Transmissao_Declaracao=10062009",
             "In_Mes_Competencia=05, In_Ano_Competencia=2009", "0,00"},
            {"competence 05/2009 in August", "14, Da_Transmissao_Declaracao=10082009",
             "In_Mes_Competencia=05, In_Ano_Competencia=2009", "1,79"},
            {"thirteenth salary of 2008 in March", "15, Da_Transmissao_Declaracao=10032009",
             "In_Mes_Competencia=13, In_Ano_Competencia=2008", "2,91"},
            {"import declaration", "20", "", "0,00"},
        };
        // The document column starts with the bare credit type, since its field name is put in
        // front here; further fields may follow after a comma.
        for (const auto &c : cases)
            QTest::newRow(c.name) << u"Co_Tipo_Credito="_s + QLatin1String(c.document) << QString::fromLatin1(c.credit)
                                  << QString::fromLatin1(c.rate);
    }
    void rate()
    {
        QFETCH(QString, document);
        QFETCH(QString, credit);
        NovoDocumento(Valores(document.toLatin1()), Valores(credit.toLatin1()));
        QTEST(CalculaSelicAcumulada().toString(), "rate");
    }

    void monthsWithoutRate()
    {
        // Held until the slot ends: limitBeforeTheLastRateIsKnown counts on the rates that are
        // removed here.
        const Transaction undone;
        gBancoDados.execute(u"DELETE FROM CB_TAXA_SELIC WHERE In_AnoMes > 202010"_s);
        // The month of the declaration needs no published rate, so March 2021 is never reported.
        // The payment of January lacks only February, in the singular, and the payment of February
        // lacks nothing.
        for (const auto &[payment, missing] : {std::pair("15032019", u"os meses 11/2020 a 02/2021"_s),
                                               std::pair("15012021", u"o mês 02/2021"_s),
                                               std::pair("15022021", u""_s)}) {
            NovoDocumento({}, {{u"Da_Arrecadacao"_s, QString::fromLatin1(payment)}});
            QCOMPARE(MesesSemSelic(), missing);
        }
        QVERIFY(!RelogioAtrasado());
        // A rate for a month in the year 9999 lies ahead of any real clock, and that alone turns
        // the answer to true.
        gBancoDados.execute(u"UPDATE CB_TAXA_SELIC SET In_AnoMes = 999901 WHERE In_AnoMes = 202010"_s);
        QVERIFY(RelogioAtrasado());
    }

    void onlyOnePaymentOfSocialSecurityIsUpdated()
    {
        // Paid in October and declared in December 2009, the single payment gets 0,66 for November
        // plus 1,00. A second payment brings the rate to zero even with the same date, so it is
        // the number of payments that decides, not a conflict between dates.
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=16, Da_Transmissao_Declaracao=10122009"));
        Insere(u"CONTRIB_PREV_GPS"_s, id, "Da_Arrecadacao=20102009");
        QCOMPARE(CalculaSelicAcumulada().toString(), u"1,66"_s);
        Insere(u"CONTRIB_PREV_GPS"_s, id, "Da_Arrecadacao=20102009");
        QCOMPARE(CalculaSelicAcumulada().toString(), u"0,00"_s);
    }

    // Debits are paid with the updated credit, so they are divided by the same factor to find how
    // much of the original credit they use: 550,00 / 1,10 = 500,00. In the last case the used
    // amount exceeds the credit of 100,00 and is still reported whole, while the balance stops at
    // zero.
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
    }

    // What was verified, and maybe delivered, is no more what the document shows.
    void newRatesAreAChange()
    {
        const Transaction undone;
        // The flag is read only after AtualizaCreditoUtilizado has run, because that call compares
        // the current rates with what was verified.
        const auto changed = [] {
            AtualizaCreditoUtilizado();
            return gBancoDados.value(u"SELECT In_Alterado FROM VERIFICACAO"_s).toBool();
        };
        NovoDocumento({}, Valores("Va_Credito=1000"));
        // The row is renumbered instead of deleted, so that the same rate can be put back below.
        // VerificaPendencias must run while February 2021 is absent, or its return would change
        // nothing.
        gBancoDados.execute(u"UPDATE CB_TAXA_SELIC SET In_AnoMes = 999901 WHERE In_AnoMes = 202102"_s);
        (void)VerificaPendencias();
        QVERIFY(!changed());
        gBancoDados.execute(u"UPDATE CB_TAXA_SELIC SET In_AnoMes = 202102 WHERE In_AnoMes = 999901"_s);
        QVERIFY(changed());
    }

    // A month that is not published yet counts as the highest ever, so that no right rate is refused.
    void limitBeforeTheLastRateIsKnown()
    {
        NovoDocumento(Valores("Co_Tipo_Credito=20"));
        QCOMPARE(SelicMaxima().toString(), u"344,11"_s);
        // February's own rate gives way to the highest one: 348,24 - 344,11 = 4,13. The payment of
        // January 2021 below shows that highest rate as 5,26 - 1,00 = 4,26, which leaves 0,13 for
        // February. No Transaction surrounds this deletion, so a slot added after this one would
        // find the month gone.
        gBancoDados.execute(u"DELETE FROM CB_TAXA_SELIC WHERE In_AnoMes > 202101"_s);
        QCOMPARE(SelicMaxima().toString(), u"348,24"_s);
        // Also the rate of a single payment, which is typed
        Insere(u"CONTRIB_PREV_GPS"_s, NovoDocumento(Valores("Co_Tipo_Credito=16")), "Da_Arrecadacao=20012021");
        QCOMPARE(SelicMaxima().toString(), u"5,26"_s);
    }
};

QTEST_MAIN(TestSelic)
#include "test_selic.moc"
