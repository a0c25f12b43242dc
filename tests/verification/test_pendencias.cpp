#include "support/Banco.h"

#include "verification/pendencias.h"
#include "verification/relatorio_pendencias.h"

class TestPendencias : public QObject {
    Q_OBJECT
    Banco m_banco;

private slots:
    void init()
    {
        NovoDocumento();
        gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
    }

    void derivedColumns_data()
    {
        QTest::addColumn<Pendencia>("pendencia");
        QTest::addColumn<QString>("coluna");
        QTest::addColumn<QString>("esperado");

        const Pendencia debito{
            .botao = u"03"_s, .ficha = {}, .codigo = u"0950030"_s, .grupo = u"18"_s, .cnpj = u"11222333000181"_s};
        QTest::newRow("ficha of the group") << debito << u"Nu_Ficha"_s << u"104"_s;
        QTest::newRow("establishment") << debito << u"Nu_CNPJ_Estabelecimento"_s << u"000181"_s;
        QTest::newRow("type") << Pendencia{.ficha = u"025"_s, .codigo = u"0250030"_s} << u"In_Mensagem"_s << u"1"_s;
        QTest::newRow("unknown code") << Pendencia{.ficha = u"025"_s, .codigo = u"0259999"_s} << u"In_Mensagem"_s
                                      << u"2"_s;
        QTest::newRow("values")
            << Pendencia{.botao = u"01"_s, .ficha = u"125"_s, .codigo = u"1250220"_s, .valores = {u"X"_s}}
            << u"No_Mensagem"_s
            << u"A sucedida de CNPJ X, informada nos eventos especiais, não tem débito neste documento."_s;
    }
    void derivedColumns()
    {
        QFETCH(Pendencia, pendencia);
        QFETCH(QString, coluna);
        QFETCH(QString, esperado);
        GravaPendencia(pendencia, SemCampo);
        QCOMPARE(gBancoDados.value(u"SELECT %1 FROM ERRO_PENDENCIA"_s.arg(coluna)).toString(), esperado);
    }

    // The format tells which columns show the place.
    void place_data()
    {
        QTest::addColumn<QString>("formato");
        QTest::addColumn<QString>("local");
        QTest::newRow("row") << u"01"_s << u"03/2021"_s;
        QTest::newRow("debit of an establishment")
            << u"06"_s << u"Cofins  2172-01  03/2021  Estabelecimento: 11.222.333/0001-81"_s;
        QTest::newRow("debit of a property") << u"13"_s << u"2172-01  03/2021  1234567-8"_s;
        QTest::newRow("order of the debits") << u"94"_s << u""_s;
    }
    void place()
    {
        QFETCH(QString, formato);
        GravaPendencia({.botao = u"03"_s,
            .codigo = u"0550070"_s,
            .grupo = u"10"_s,
            .receita = u"217201"_s,
            .local = u"03/2021"_s,
            .imovel = u"12345678"_s,
            .cnpj = u"11222333000181"_s,
            .formato = formato}, SemCampo);
        Query row(u"SELECT * FROM ERRO_PENDENCIA"_s);
        QVERIFY(row.next());
        QTEST(LocalPendencia(row), "local");
    }
};

QTEST_MAIN(TestPendencias)
#include "test_pendencias.moc"
