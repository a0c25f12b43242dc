/*
 * Checks how the navigation tree follows from the current document, and how PreparaFicha() readies
 * a ficha: it sets the global variables the ficha works with, or returns the text that tells why
 * it cannot open. The functions take no document as an argument, so each test first creates one
 * with NovoDocumento(), whose values decide which buttons and fichas appear.
 */
#include "support/Banco.h"

#include "app/navegacao.h"
#include "framework/dicionario.h"

class TestNavegacao : public QObject {
    Q_OBJECT
    Banco m_banco;

    // Builds the tree anew on each call and so sees rows inserted since the last one. Of several
    // entries with the same ficha it returns the first, and a default item if there is none.
    static ItemNavegacao item(const QString &ficha)
    {
        for (const BotaoNavegacao &botao : CarregaDadosTreeView())
            for (const ItemNavegacao &item : botao.itens)
                if (item.ficha == ficha)
                    return item;
        return {};
    }

private slots:
    void profiles_data()
    {
        QTest::addColumn<QString>("perfil");
        QTest::addColumn<QString>("botoes");
        QTest::addColumn<QString>("fichas");
        QTest::newRow("company, undue payment") << u"12041"_s << u"Cadastro Crédito"_s << u"001 003A 025 026A"_s;
        QTest::newRow("cancellation, person") << u"28000"_s << u"Cadastro"_s << u"001"_s;
        QTest::newRow("person's compensation") << u"23044"_s << u"Cadastro Crédito Débito Compensação Demonstrativo"_s
            << u"001 025 026D 054 056 059 104 092 093 126 094 095"_s;
        // The book after the period is offered only while there is such a period.
        QTest::newRow("IPI without terms") << u"11015"_s << u"Cadastro Crédito"_s << u"001 003A 010 102"_s;
    }
    // The joined strings make the order of buttons and fichas part of the check.
    void profiles()
    {
        QFETCH(QString, perfil);
        QFETCH(QString, botoes);
        QFETCH(QString, fichas);
        NovoDocumento({{u"Nu_Perfil"_s, perfil}});
        QStringList names;
        for (const BotaoNavegacao &botao : CarregaDadosTreeView())
            names.append(botao.nome);
        QCOMPARE(names.join(u' '), botoes);
        QCOMPARE(FichasDocumento().join(u' '), fichas);
    }

    void bookPeriods()
    {
        const qint64 id = NovoDocumento(Valores("Nu_Perfil=11010, Co_Tipo_Credito=01"),
            Valores("In_Ano_Apuracao=2004, In_Trimestre_Apuracao=1, In_IPI_Dec_Quinz=2"));
        // Inserted in reverse on purpose: the first entry must still be period 1. PreparaFicha()
        // then splits it into year 2004, month 03 and period 1, which join to "2004031".
        for (const char *decendio : {"2", "1"})
            Insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, {{u"Id_Declaracao"_s, id}, {u"In_Ano"_s, u"2004"_s},
                {u"In_Mes"_s, u"03"_s}, {u"In_Decendio"_s, QString::fromLatin1(decendio)}});
        const ItemNavegacao periodo = item(u"011"_s);
        QCOMPARE(periodo.texto, u"1ª Quinzena/Março/2004"_s);
        QCOMPARE(periodo.pai, u"T011"_s);
        QCOMPARE(PreparaFicha(periodo), QString());
        QCOMPARE(gAnoLivroIPI + gMesLivroIPI + gDecendioLivroIPI, u"2004031"_s);
        // Two periods share ficha 011, yet the list of fichas names it once.
        QCOMPARE(FichasDocumento().count(u"011"_s), 1);
        QVERIFY(FichasDocumento().contains(u"021"_s));
    }

    void parentRow()
    {
        const qint64 id = NovoDocumento(Valores("Nu_Perfil=11170, Co_Tipo_Credito=17"));
        QCOMPARE(PreparaFicha(item(u"130"_s)), u"Nenhuma Nota Fiscal Incluída"_s);
        QVERIFY(PreparaFicha(item(u"134"_s)).startsWith(u"Para fins de apuração"));
        const QString invoices = RetornaTabelaFicha(u"129"_s);
        // The row with N=2 comes first into the table, but the one with N=1 must be chosen as the
        // parent row.
        Insere(invoices, {{u"Id_Declaracao"_s, id}, {u"N"_s, 2}});
        const qint64 first = Insere(invoices, {{u"Id_Declaracao"_s, id}, {u"N"_s, 1}});
        QCOMPARE(PreparaFicha(item(u"130"_s)), QString());
        QCOMPARE(gLinhasEscolhidas[u"129"_s], first);
        QCOMPARE(gFicha, u"130"_s);

        // A list without a text of its own
        gBancoDados.execute(u"UPDATE DIC_FICHAS SET Nu_Ficha_Pai = '128' WHERE Nu_Ficha = '131'"_s);
        // The dictionary is held in memory, so the UPDATE has no effect until it is loaded again.
        // Ficha 131 now depends on 128, which has no rows here.
        CarregaDicionarioFichas();
        QVERIFY(PreparaFicha(item(u"131"_s)).startsWith(u"Nenhuma Linha Incluída em"));
    }

    void taxGroup()
    {
        NovoDocumento();
        // The returned text does not matter here, just the tax group set on the way.
        PreparaFicha(item(u"092"_s));
        QCOMPARE(gGrupoTributo, u"13"_s);
    }
};

QTEST_MAIN(TestNavegacao)
#include "test_navegacao.moc"
