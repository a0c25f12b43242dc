#include "support/Uso.h"

#include "credits/piscofins_comum.h"
#include "entry/credito_utilizado.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "verification/verificacao.h"

#include <QLabel>

// What a company may claim of another's credit after a split, in all families
class TestCisao : public QObject {
    Q_OBJECT
    // A credit of which a part was taken over on 15/11/2020
    static qint64 document(const char *declaracao, const QByteArray &credito, const char *percentual = "40")
    {
        return NovoDocumento(Valores(declaracao), Valores("In_Credito_Sucedida=1, Co_Evento_Sucedida=05, "
            "Nu_CNPJ_Sucedida=33000167000101, Da_Evento_Sucedida=15112020, Va_Percentual_Sucedida="
            + QByteArray(percentual) + ", " + credito));
    }

private slots:
    void noMoreThanTheShare_data()
    {
        // Where the whole credit and the share are typed, and the issue of too great a share
        QTest::addColumn<QByteArray>("declaracao");
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QByteArray>("credito");
        QTest::addColumn<QByteArray>("parte");
        QTest::addColumn<QString>("codigo");
        const auto row = [](const char *document, const char *ficha, const char *credit, const char *share,
                            const char *code) {
            QTest::addRow("%s %s", ficha, code) << QByteArray(document) << QString::fromLatin1(ficha)
                                                << QByteArray(credit) << QByteArray(share) << QString::fromLatin1(code);
        };
        const char used[] = "In_ProcAdm_Anterior=1, Va_Saldo=1000", first[] = "Va_Saldo=1000, In_EhMatriz=1",
            efd[] = "In_ProcAdm_Anterior=1, Co_Periodo_Credito=01, Va_Credito=1000";
        row("Co_Tipo_Credito=01", "010", used, "Va_Credito", "0100195");
        row("Co_Tipo_Credito=01", "010", "In_ProcAdm_Anterior=1, Va_Saldo=1000, In_EhMatriz=1", "Va_Credito",
            "0100095");
        row("Co_Tipo_Credito=01, Co_Tipo_Documento=01", "010", first, "Va_Credito", "0100135");
        row("Co_Tipo_Credito=01, Co_Tipo_Documento=01, In_IPI_Residual=1", "101", "Va_Resid_Credito_Apurado=1000, "
            "Va_Resid_Pedidos_Ressarcimento_Transmitidos=1", "Va_Resid_Credito_Apurado_Apos_Cisao", "1010080");
        row("Co_Tipo_Credito=02", "027", "In_ProcAdm_Anterior=1, Va_Saldo_Negativo=1000", "Va_Credito", "0270015");
        row("Co_Tipo_Credito=08", "069", "In_ProcAdm_Anterior=1, Va_Credito=1000", "Va_Credito_Data_Transmissao",
            "0690030");
        row("Co_Tipo_Credito=17", "127", "In_ProcAdm_Anterior=1, Va_Credito=1000", "Va_Credito_Data_Transmissao",
            "1270030");
        row("Co_Tipo_Credito=14", "105", "In_ProcAdm_Anterior=1, Va_Credito_Passivel_Reembolso=1000, Va_Credito=1",
            "Va_Credito_Passivel_Reembolso_Sucessora", "1050050");
        row("Co_Tipo_Credito=15", "111", "In_ProcAdm_Anterior=1, Va_Credito_Passivel_Restituicao=1000, Va_Credito=1",
            "Va_Credito_Passivel_Restituicao_Sucessora", "1110050");
        row("Co_Tipo_Credito=16", "115", "In_ProcAdm_Anterior=1, Va_Orig_Cred_Inicial=1000, Va_Credito=1",
            "Va_Orig_Cred_Sucessora", "1150350");
        row("Co_Tipo_Credito=18", "171", efd, "Va_Credito_Sucessora", "1710080");
        row("Co_Tipo_Credito=23", "192", efd, "Va_Credito_Sucessora", "1710080");
    }
    void noMoreThanTheShare()
    {
        QFETCH(QByteArray, declaracao);
        QFETCH(QString, ficha);
        QFETCH(QByteArray, credito);
        QFETCH(QByteArray, parte);
        QFETCH(QString, codigo);
        Banco database;
        // A third has no percentage of its own.
        for (const auto &[percentage, amount, tooMuch] :
             {std::tuple("40", "400.00", false), {"40", "400.01", true}, {"33.33", "333.33", false},
              {"33.33", "333.40", true}}) {
            document(declaracao, credito + ", " + parte + '=' + amount, percentage);
            gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
            VerificaFicha(ficha);
            QCOMPARE(ExisteRegistro(u"ERRO_PENDENCIA"_s, u"Nu_Mensagem = ?"_s, {codigo}), tooMuch);
        }
    }

    // All of a third was typed again, though a part of it was used.
    void wholeShareAgain()
    {
        Banco database;
        for (const auto &[amount, whole] : {std::pair("333.33", true), {"333.20", false}}) {
            document("Co_Tipo_Credito=02", "In_ProcAdm_Anterior=1, Co_Natureza_Processo=03, Va_Saldo_Negativo=1000, "
                     "Va_Credito="_ba + amount, "33.33");
            gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
            VerificaFicha(u"027"_s);
            QCOMPARE(ExisteRegistro(u"ERRO_PENDENCIA"_s, u"Nu_Mensagem = '0270040'"_s), whole);
        }
    }

    // The share is one of what the succeeded company left; the successor's own use comes off after it.
    void ownUseComesOffTheShare_data()
    {
        QTest::addColumn<QByteArray>("declaracao");
        QTest::addColumn<QStringList>("creditos");      // fichas and rows that make up 2.000,00
        QTest::addColumn<QString>("uso");               // the same of 400,00 that were used
        QTest::addColumn<int>("pedido");
        const auto row = [](const char *name, const char *document, const QStringList &credits, const QString &use,
                            int claim) {
            QTest::newRow(name) << QByteArray(document) << credits << use << claim;
        };
        const char efd[] = "Co_Tipo_Credito=18, Co_Tipo_Documento=01",
            older[] = "Co_Tipo_Credito=08, Co_Tipo_Documento=01",
            domestic[] = "Co_Tipo_Credito=10, Co_Tipo_Documento=01";
        const QStringList assessed = {
                              u"173 Co_Tipo_Credito=18, Co_Credito_Apurado=30101, Va_Percentual_Transferido=40"_s,
                              u"174 Co_Base_Legal_Credito=001, Va_Credito_Mes1=2000"_s},
                          months = {u"070 Va_Credito_Mes1=2000"_s},
                          domesticMonths = {u"080 Va_Credito_Mes1=2000"_s};
        const QString month = u"In_Mes_Apuracao=10, In_Ano_Apuracao=2020, "_s,
                      deduction = month + u"Va_Deducao=400, In_Ano_Utilizacao=2020, In_Mes_Utilizacao="_s,
                      offset = month + u"Va_Compensado=400, "_s;
        row("deducted until the split", efd, assessed, u"175 "_s + deduction + u"11"_s, 640);
        row("deducted since", efd, assessed, u"175 "_s + deduction + u"12"_s, 400);
        row("own declaration", efd, assessed, u"176 "_s + offset + u"Nu_KELTA=123456789015122013181030"_s, 400);
        row("process of the year", efd, assessed, u"176 "_s + offset + u"Nu_Processo=10166123456202026"_s, 640);
        row("later process", efd, assessed, u"176 "_s + offset + u"Nu_Processo=10166123456202126"_s, 400);
        row("until 2013, deducted since", older, months, u"072 "_s + deduction + u"12"_s, 400);
        row("own declaration, until 2013", older, months, u"073 "_s + offset + u"Nu_KELTA=123456789015122013081086"_s,
            400);
        row("the other company's", older, months, u"073 "_s + offset + u"Nu_KELTA=123456789015122013089575"_s, 640);
        row("domestic market, later process", domestic, domesticMonths,
            u"082 Va_Compensado=400, Nu_Processo=10166123456202126"_s, 400);
    }
    void ownUseComesOffTheShare()
    {
        QFETCH(QByteArray, declaracao);
        QFETCH(QStringList, creditos);
        QFETCH(QString, uso);
        QFETCH(int, pedido);
        Banco database;
        const qint64 id = document(declaracao, "Co_Periodo_Credito=01, In_Trimestre=4, In_Ano=2020");
        qint64 parent = 0;
        for (const QString &line : creditos + QStringList{uso}) {
            QVariantMap row = Valores(line.mid(4).toUtf8().constData());
            row[u"Id_Declaracao"_s] = id;
            if (parent)
                row[u"Id_Sequencia_PAI"_s] = parent;
            const qint64 key = Insere(DicionarioFicha(line.left(3)).No_Tabela, row);
            if (line.startsWith(u"173"))
                parent = key;
        }
        AtualizaCreditoUtilizado();
        QCOMPARE(SomaCampoTabela(RetornaTabelaCredito(), u"Va_Pedido_Ressarcimento"_s, u"Id_Declaracao = ?"_s, {id}),
                 Money::fromCents(pedido * 100));
    }

    // Whose use counts is told where it is typed, and below the months.
    void whichUseIsEntered()
    {
        Banco database;
        for (const auto &[ficha, credit] : {std::pair{u"070"_s, "08"}, {u"072"_s, "08"}, {u"073"_s, "08"},
                                            {u"082"_s, "10"}, {u"096"_s, "13"}})
            for (const bool split : {false, true}) {
                const QByteArray type = "Co_Tipo_Documento=01, Co_Tipo_Credito="_ba + credit;
                const char period[] = "In_Trimestre=4, In_Ano=2012";
                split ? document(type, period) : NovoDocumento(Valores(type), Valores(period));
                const Uso form = Uso::abre(ficha);
                QCOMPARE(std::ranges::any_of(form.janela().findChildren<QLabel *>(), [](const QLabel *label) {
                    return label->text().contains(u"só o que a própria sucessora utilizou"_s);
                }), split);
            }
    }

    // Nothing is left to claim, and the credit tells why.
    void moreThanTheShareWasUsed()
    {
        Banco database;
        for (const auto &[used, more] : {std::pair("400", false), {"400.01", true}}) {
            const qint64 id = document("Co_Tipo_Credito=08, Co_Tipo_Documento=01", "In_Trimestre=3, In_Ano=2020");
            Insere(DicionarioFicha(u"070"_s).No_Tabela, id, "Va_Credito_Mes1=1000");
            Insere(DicionarioFicha(u"072"_s).No_Tabela, id, "In_Mes_Apuracao=07, In_Ano_Apuracao=2020, "
                   "In_Mes_Utilizacao=12, In_Ano_Utilizacao=2020, Va_Deducao="_ba + used);
            AtualizaCreditoUtilizado();
            gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
            VerificaFicha(u"069"_s);
            QCOMPARE(ExisteRegistro(u"ERRO_PENDENCIA"_s, u"Nu_Mensagem = '0690070'"_s), more);
        }
    }

    // Whoever got a third of 1.000,00 may have used 333,33, though 33,33 % are less.
    void aThirdWasUsed()
    {
        const auto left = [](int used) {
            return ParteDaSucessora(Money::fromCents(100000 - used), Money::fromCents(used), Money::fromCents(3333));
        };
        QCOMPARE(left(33320), Money::fromCents(10));
        QCOMPARE(left(33333), Money());
        QCOMPARE(left(33340), Money::fromCents(-10));
    }
};

QTEST_MAIN(TestCisao)
#include "test_cisao.moc"
