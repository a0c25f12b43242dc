#include "support/Banco.h"

#include "verification/fichas.h"
#include "verification/pendencias.h"

using Colunas = QVariantMap;

// Each case alters a document without issues and tells the messages that the change brings.
class TestVerificacao : public QObject {
    Q_OBJECT
    Banco m_banco;

    // Codes of the issues stored since the last call, in their order
    static QString issues()
    {
        QStringList codes;
        for (Query row(u"SELECT Nu_Mensagem FROM ERRO_PENDENCIA ORDER BY In_Seq"_s); row.next();)
            codes.append(row.text("Nu_Mensagem"));
        gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
        return codes.join(u' ');
    }

    // Of an earlier document, with its check digits
    static QString number(const QString &date, const QString &kind, const QString &owner = u"11222333000181"_s);

private slots:
    void identificacao_data()
    {
        QTest::addColumn<Colunas>("declaracao");
        QTest::addColumn<Colunas>("credito");
        QTest::addColumn<QString>("mensagens");

        QTest::newRow("clean") << Colunas{} << Colunas{} << u""_s;
        QTest::newRow("name of digits") << Colunas{{u"No_Nome_Empresarial"_s, u"12 34"_s}} << Colunas{} << u"0010030"_s;
        QTest::newRow("short name") << Colunas{{u"No_Nome_Empresarial"_s, u"A B"_s}} << Colunas{} << u"0010020"_s;
    }
    void identificacao()
    {
        QFETCH(Colunas, declaracao);
        QFETCH(Colunas, credito);
        NovoDocumento(declaracao, credito);
        Verifica_Ficha_Identificacao(u"001"_s);
        QTEST(issues(), "mensagens");
    }
};

QTEST_MAIN(TestVerificacao)
#include "test_verificacao.moc"
