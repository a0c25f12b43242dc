#include "framework/texto.h"

#include <QtTest>

class TestTexto : public QObject {
    Q_OBJECT
private slots:
    void classes()
    {
        const std::pair<const char *, ClasseTexto> cases[] = {
            {"", TextoVazio}, {"-", TextoVazio}, {"  ", SoBrancos}, {"0123", SoNumeros}, {"-12", NumeroNegativo},
            {"1-2", OutroTexto}, {"Rua A", SoLetras}, {"Rua 12", LetrasENumeros}, {"1 2", LetrasENumeros},
            {"São", OutroTexto}};
        for (const auto &[text, expected] : cases)
            QCOMPARE(ClassificaTexto(QString::fromUtf8(text)), expected);
    }

    void masks()
    {
        const std::pair<QString, const char *> cases[] = {
            {FormataCpfCnpj(u" 11144477735 "_s), "111.444.777-35"},
            {FormataCpfCnpj(u"11222333000181"_s), "11.222.333/0001-81"},
            {FormataCpfCnpjCei(u"115830024985"_s), "11.583.00249/85"}, {FormataCpfCnpjCei(u"123"_s), "123"},
            {FormataData(u"31122020"_s), "31/12/2020"}, {FormataData(u"00000000"_s), ""},
            {FormataProcesso(u"108350012349568"_s), "10835.001234/95-68"},
            {FormataProcesso(u"10835001234201508"_s), "10835.001234/2015-08"},
            {FormataNumeroDocumento(u"123456789015032113041060"_s), "12345.67890.150321.1.3.04-1060"},
            {FormataMascara(u"123"_s, u"@\\@@@-@"_s), " @12-3"}};
        for (const auto &[text, expected] : cases)
            QCOMPARE(text, QLatin1String(expected));
    }

    void replacesInARange()
    {
        QCOMPARE(ProcuraTextoIntervalo(u"banana"_s, u"an"_s, u"oN"_s), u"boNoNo"_s);
        QCOMPARE(ProcuraTextoIntervalo(u"banana"_s, u"a"_s, u"o"_s, 3, 4), u"banona"_s);
    }

    void charactersOfTheDeliveryFile()
    {
        QString text = u"1º Ofício & 2ª Padaria São João (ÿ)"_s;
        QVERIFY(TestaCaracterValido(text));
        QCOMPARE(text, u"1O OFICIO & 2A PADARIA SAO JOAO (Y)"_s);
        for (const char *refused : {"a*b", "a%b", "a\"b", "[a", "a\\b", "a|b"}) {
            text = QLatin1String(refused);
            QVERIFY2(!TestaCaracterValido(text), refused);
        }
        QVERIFY(TestaCaracterImportacao(u"Não é só A/1; Ção - ÿ"_s));
        for (QChar refused : u"\t#%*[]{ºÅåø€"_s)
            QVERIFY2(!TestaCaracterImportacao(refused), qPrintable(refused));
    }

    void numbers()
    {
        struct { const char *text; int decimals; bool valid; } cases[] = {
            {" 1234.56 ", 2, true}, {"0,00", 2, true}, {"-1,50", 2, true}, {"1,5", 2, false}, {"1", 2, false},
            {"12", 2, false}, {",50", 2, false},
            {"1.234,56", 2, false}, {"5-1,00", 2, false}, {"12", 0, true}, {"1,0", 0, false},
            {"1234567890123456", 0, false},
            {"1a", 0, false}, {"-", 0, false}, {"", 0, false}};
        for (const auto &c : cases) {
            QString text = QLatin1String(c.text);
            QVERIFY2(ValidaNumeroTexto(text, c.decimals, false) == c.valid, c.text);
        }
        QString negative = u"-1,50"_s;
        QVERIFY(!ValidaNumeroTexto(negative, 2, true));
    }
};

QTEST_APPLESS_MAIN(TestTexto)
#include "test_texto.moc"
