#include "support/Banco.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/regras.h"
#include "platform/data/Recordset.h"

// What every list of rules must hold, whatever it asks.
class TestRegras : public QObject {
    Q_OBJECT
    Banco m_banco;

private slots:
    void everyRule_data()
    {
        QTest::addColumn<QString>("ficha");
        for (const RegrasFicha *rules : gTabela<RegrasFicha>)
            for (const QString &ficha : QString::fromLatin1(rules->fichas).split(u' '))
                QTest::addRow("%s %p", qPrintable(ficha), static_cast<const void *>(rules)) << ficha;
    }
    void everyRule()
    {
        QFETCH(QString, ficha);
        DocumentoComFicha(ficha);
        gFicha = ficha;
        Recordset row({RetornaTabelaFicha(ficha), u"0"_s, {}, {}});
        row.addNew();
        for (Regras rules : RegrasDaFicha(ficha))
            for (const Regra &rule : rules) {
                rule.falha(row);        // runs on an empty row
                const QString code = *rule.codigo ? CodigoDaFalha(rule, row, ficha) : QString();
                QVERIFY2(code.isEmpty() || ExisteRegistro(u"CB_MENSAGENS"_s, u"Co_Mensagem = ?"_s, {code}),
                         qPrintable(code));
                if (*rule.codigo && rule.valores)
                    rule.valores(row);
                // What a row lacks may be entered in a ficha below it.
                const auto known = [&](const QByteArray &field) {
                    return row.has(field) || std::ranges::any_of(FichasAbaixo(ficha), [&](const QString &below) {
                        return gBancoDados.table(RetornaTabelaFicha(below))->names.find(field) >= 0;
                    });
                };
                const char *field = rule.campo.nome;
                QVERIFY2(!*field || std::ranges::any_of(QByteArray(field).split(' '), known), field);
            }
    }
};

QTEST_MAIN(TestRegras)
#include "test_regras.moc"
