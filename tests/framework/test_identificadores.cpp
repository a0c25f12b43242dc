/*
 * Checks the validation of document, taxpayer, process and invoice numbers. One table-driven test
 * covers the check digits: the data slot lists good numbers for each validator, and the test
 * derives the bad ones from them, so a new validator needs just one row. The other slots cover
 * what a yes or no cannot express, such as which fault is reported, who owns a number or how an
 * empty one is treated. Some validators also depend on a global declaration, which is set before
 * they are called.
 */
#include "support/Banco.h"

#include "framework/identificadores.h"

using Valida = bool (*)(const QString &);

// The numbers were computed apart from the program, from the published rules.
class TestIdentificadores : public QObject {
    Q_OBJECT
    Banco m_banco;
private slots:
    void checkDigits_data()
    {
        QTest::addColumn<Valida>("valida");
        QTest::addColumn<QStringList>("valid");
        QTest::addColumn<QStringList>("refused");       // though their check digits are right
        // Every validator has to fit one signature that returns true for a good number. Functions
        // that report invalid numbers, or return one of several results, are therefore wrapped in
        // a lambda that turns the answer round.
        const auto row = [](const char *name, Valida valida, const QStringList &valid, const QStringList &refused) {
            QTest::newRow(name) << valida << valid << refused;
        };
        row("CPF", ValidaCPF, {"11144477735", " 52998224725", "00000000191"}, {"", "00000000000"});
        row("CNPJ", ValidaCNPJ, {"11222333000181", "00000000000191", "11222333000262"}, {"", "11222333000009"});
        row("CPF or CNPJ", ValidaCPF_CNPJ, {"11144477735", "11222333000181"}, {"", "115830024985"});
        row("CEI", ValidaCEI, {"115830024985", "123456789068"}, {"123456789010", "003456789065"});
        row("NIT", ValidaNIT, {"12056125899", "12000000080"}, {"01234567897", "00000000000"});
        row("benefit", ValidaNumeroBeneficio, {"1234567897"}, {"0000000000"});
        // An empty number is refused here but accepted by the check of eight digits, which is why
        // the next row does not list it.
        row("5 digits", [](const QString &n) { return !DV5DigitosInvalido(n); }, {"12343"}, {""});
        row("8 digits", [](const QString &n) { return !DV8DigitosInvalido(n); }, {"12345679", "00000019"},
            {"00000000"});
        row("process", [](const QString &n) { return !NumeroProcessoInvalido(n); },
            {"108350012349568", "10835001234201508", "00108350012349568"}, {"0", "10835001234956"});
        row("process of 17", [](const QString &n) { return !ProcessoAdministrativoInvalido(n); },
            {"10835001234201508"}, {"108350012349568"});
        row("lawsuit", [](const QString &n) { return ConfereProcessoJudicial(n) == ProcessoValido; },
            {"00012340620154036100"}, {""});
        // The refused keys have a right last digit but wrong contents: month 13, month 00, and a
        // CNPJ ending in 80 instead of 81.
        row("NF-e key", [](const QString &n) { return !ChaveAcessoNFeInvalida(n); },
            {"35210311222333000181550010000001231123456782"},
            {"35211311222333000181550010000001231123456785", "35210011222333000181550010000001231123456781",
             "35210311222333000180550010000001231123456780"});
        row("export", ValidaDeclaracaoExportacao, {"21012345670", "20000000019"}, {"11012345670"});
        row("simplified export", ValidaDeclaracaoSimplificada, {"21092345670", "21112345671"}, {});
        row("DU-E", ValidaNumeroDUE, {"21BR0001234569", "21BR0000000050", "21BR0000000130"}, {"21CR0001234569"});
        row("receipt", [](const QString &n) { return !ReciboHexadecimalInvalido(n); },
            {"0123456789abcdef0123456789ABCDEF012345673"}, {"", "G123456789ABCDEF0123456789ABCDEF012345673"});
        row("document", [](const QString &n) { return NumeroDocumentoInvalido(n) == NumeroAceito; },
            {"123456789015032113041060"},
            {"", "123456789031022113041036", "123456789015032153041002", "123456789015032110041027",
            "123456789015032113071059"});
    }

    void checkDigits()
    {
        QFETCH(Valida, valida);
        QFETCH(QStringList, valid);
        QFETCH(QStringList, refused);
        for (const QString &number : valid) {
            QVERIFY2(valida(number), qPrintable(number));
            // Each good number yields twelve bad ones: one character short, one too long, an X at
            // the end, and the nine other final digits. 11144477735 gives 1114447773,
            // 111444777350, 1114447773X and so on. A number fits the valid list only if none of
            // these happens to be valid too, which matters where a validator takes more than one
            // length.
            refused.append({number.chopped(1), number + u'0', number.chopped(1) + u'X'});
            for (char digit = '0'; digit <= '9'; ++digit)
                if (number.back() != QLatin1Char(digit))
                    refused.append(number.chopped(1) + QLatin1Char(digit));
        }
        // Runs after the loop above, so it covers the derived numbers together with those listed
        // in the row.
        for (const QString &number : refused)
            QVERIFY2(!valida(number), qPrintable(number));
    }

    // For these validators an empty field is no error, so whether it must be filled has to be
    // checked elsewhere. CPF and CNPJ behave differently and refuse it in the table above.
    void emptyIsAccepted()
    {
        QString empty;
        QVERIFY(ValidaCEI(empty) && ValidaNIT(empty) && ValidaNumeroBeneficio(u" "_s) && !DV8DigitosInvalido(empty)
                && !NumeroProcessoInvalido(empty) && !ProcessoAdministrativoInvalido(empty));
    }

    // Each kind of failure has its own result. The first number has 19 digits instead of 20. The
    // second differs from the valid one of the table in a single digit, 5 for 4. The third has 0
    // where that one has 4, right after the year, and is refused for this and not for its check
    // digits.
    void lawsuit()
    {
        QCOMPARE(ConfereProcessoJudicial(u"0001234062015403610"_s), ProcessoIncompleto);
        QCOMPARE(ConfereProcessoJudicial(u"00012350620154036100"_s), DigitosErrados);
        QCOMPARE(ConfereProcessoJudicial(u"00012346620150026100"_s), SegmentoRecusado);
    }

    // One of three weightings is enough.
    void revenueCode()
    {
        for (const char *code : {"0190", "2089", "0507", "5856"})
            QVERIFY2(ValidaDVCodigoReceita(QLatin1String(code)), code);
        // The length must be exactly four digits; a blank does not replace a leading zero.
        for (const char *code : {"0192", "1234", "019", "01900", " 190"})
            QVERIFY2(!ValidaDVCodigoReceita(QLatin1String(code)), code);
    }

    // A number can be well formed and still belong to someone else. The second owner counts only
    // when the flag before it is 1: the same company is accepted with 1 and ignored with 0.
    void ownerOfADocument()
    {
        const QString company = u"11222333000181"_s, person = u"11144477735"_s, number = u"123456789015032113041060"_s;
        QCOMPARE(NumeroDocumentoInvalido(number, u"01"_s, company), NumeroAceito);
        QCOMPARE(NumeroDocumentoInvalido(u"123456789015032123040709"_s, u"02"_s, person), NumeroAceito);
        QCOMPARE(NumeroDocumentoInvalido(number, u"01"_s, u"99888777000100"_s), NumeroDeOutro);
        QCOMPARE(NumeroDocumentoInvalido(number, u"01"_s, u"99888777000100"_s, u"1"_s, company), NumeroAceito);
        QCOMPARE(NumeroDocumentoInvalido(number, u"01"_s, u"99888777000100"_s, u"0"_s, company), NumeroDeOutro);
    }

    // An empty text means no fault, and each fault has its own message code. The limit of
    // 01/01/2010 is inclusive, as the same number is refused for the day before. The numbers
    // starting with 0717 and 0999 get codes other than 0000818, so it is not their last digit that
    // rejects them.
    void numberedDarf()
    {
        const auto fault = [](const char *number, const char *paid) {
            return MensagemErroDarfNumerado(QLatin1String(number), QLatin1String(paid));
        };
        QCOMPARE(fault("07012109876543217", "01012010"), QString());
        QCOMPARE(fault("07012109876543217", "31122009"), u"0000837"_s);
        QCOMPARE(fault("07172109876543218", "01012010"), u"0000836"_s);
        QCOMPARE(fault("09992109876543211", "01012010"), u"0000819"_s);
        QCOMPARE(fault("07012109876543210", "01012010"), u"0000818"_s);
        QCOMPARE(fault(" ", "01012010"), u"0000817"_s);
    }

    void exportRegistry()
    {
        // The validator reads this date from the global record: for a declaration of 2021, a
        // number starting with 21 passes and one starting with 22 does not.
        gDeclaracao.Da_Transmissao_Declaracao = "15032021";
        for (const char *number : {"110000000001", "211234567890"})
            QVERIFY2(ValidaRegistroExportacao(QLatin1String(number)), number);
        // Besides the year, these cover a prefix of 10 where 11 is accepted, one digit repeated
        // throughout, an ending of three zeros, and a number of eleven digits instead of twelve.
        for (const char *number : {"100000000001", "221234567890", "111111111111", "211234567000", "21123456789"})
            QVERIFY2(!ValidaRegistroExportacao(QLatin1String(number)), number);
    }

    // Ten equal digits pass the check digit, so they are caught separately, and the other two
    // arguments decide on the message. With "Nova" there is one even for DC; without it only MC
    // gets one. The last number breaks the repetition with a 2 and gives none.
    void repeatedNit()
    {
        const QString repeated = u"11111111116"_s;
        QCOMPARE(Mensagem_NIT_Repetido(repeated, u"Nova"_s, u"DC"_s), u"0009116"_s);
        QCOMPARE(Mensagem_NIT_Repetido(repeated, {}, u"MC"_s), u"1070025"_s);
        QCOMPARE(Mensagem_NIT_Repetido(repeated, {}, u"DC"_s), QString());
        QCOMPARE(Mensagem_NIT_Repetido(u"11111111211"_s, {}, u"MC"_s), QString());
    }
};

QTEST_MAIN(TestIdentificadores)
#include "test_identificadores.moc"
