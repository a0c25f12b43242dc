#include "support/Uso.h"

#include "entry/GradeDetalhe.h"
#include "entry/credito_utilizado.h"
#include "framework/consultas.h"
#include "verification/verificacao.h"

static QVariant stored(const char *column, const char *table)
{
    return gBancoDados.value(
        u"SELECT %1 FROM %2 WHERE Id_Declaracao = ?"_s.arg(QLatin1String(column), QLatin1String(table)),
        {gDeclaracao.Id_Declaracao});
}

class TestPagamentoIndevido : public QObject {
    Q_OBJECT
    Banco m_banco;
private slots:
    void headerFollowsEachFigure()
    {
        NovoDocumento();        // paid in 03/2019, declared in 03/2021: 8,29 %
        gBancoDados.execute(
            u"INSERT INTO DEBITO (Id_Declaracao, In_Grupo_Tributo, Va_Total_Debito) VALUES (?, '02', 5000)"_s,
            {gDeclaracao.Id_Declaracao});
        Uso form = Uso::abre(u"025"_s);
        QVERIFY(!form.campo(u"TDBNVa_Selic_Acumulada"_s).isEditable());
        form.digita(u"TDBNVa_Credito_Inicial"_s, u"15000,00"_s).digita(u"TDBNVa_Credito"_s, u"12345.67"_s);
        QCOMPARE(form.foco(), u"TDBNVa_Credito_Inicial"_s);
        QCOMPARE(form.texto(u"TDBNVa_Credito_Atualizado"_s), u"13.369,13"_s);
        QCOMPARE(form.texto(u"TDBNVa_Saldo_Credito_Original"_s), u"7.728,44"_s);
        QVERIFY(form.janela<FichaForm>().guarda());
        QCOMPARE(stored("Va_Saldo_Credito_Original", "INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR").toDouble(), 7728.44);
    }

    void oldPaymentTakesATypedRate()
    {
        NovoDocumento({}, Valores("Da_Arrecadacao=31121997"));
        Uso form = Uso::abre(u"025"_s);
        form.digita(u"TDBNVa_Credito"_s, u"1000"_s).digita(u"TDBNVa_Selic_Acumulada"_s, u"10"_s);
        QCOMPARE(form.texto(u"TDBNVa_Credito_Atualizado"_s), u"1.100,00"_s);
    }

    void refundEqualsTheCredit()
    {
        NovoDocumento(Valores("Co_Tipo_Documento=02"),
                      Valores("In_Credito_Sucedida=1, Co_Evento_Sucedida=05, Va_Percentual_Sucedida=33.33"));
        Uso form = Uso::abre(u"025"_s);
        form.digita(u"TDBNVa_Credito_Inicial"_s, u"0,05"_s).digita(u"TDBNVa_Credito"_s, u"1000"_s);
        QCOMPARE(form.texto(u"TDBNVa_Credito_Sucedida"_s), u"0,02"_s);
        QCOMPARE(form.texto(u"TDBNVa_Pedido_Restituicao"_s), u"1.000,00"_s);
    }

    void oneCommonDarf()
    {
        NovoDocumento();
        Uso form = Uso::abre(u"026A"_s);
        QCOMPARE(form.foco(), u"cmdIncluir"_s);
        form.clica(u"cmdIncluir"_s);
        QCOMPARE(form.foco(), u"TDBMDa_Periodo_Apuracao"_s);
        QCOMPARE(form.janela<FichaForm>().estado(), FichaForm::Incluir);

        // The root of the CNPJ stands; a wrong one is refused and keeps the focus.
        form.digita(u"TDBMDa_Periodo_Apuracao"_s, u"31122018"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.digita(u"TDBMNu_CPF_CNPJ_Pagamento"_s, u"000182"_s);
        QVERIFY(MessageBox::takeShown().value(0).contains(u"CNPJ"_s));
        QCOMPARE(form.foco(), u"TDBMNu_CPF_CNPJ_Pagamento"_s);
        form.digita(u"TDBMNu_CPF_CNPJ_Pagamento"_s, u"000181"_s);
        QCOMPARE(form.texto(u"TDBMNu_CPF_CNPJ_Pagamento"_s), u"11.222.333/0001-81"_s);

        // Ok without an amount keeps everything on the screen.
        form.digita(u"TDBMDa_Vencimento"_s, u"31122099"_s);       // may lie after the transmission
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.clica(u"cmdOk"_s);
        QCOMPARE(form.foco(), u"TDBNVa_Principal"_s);
        QCOMPARE(form.texto(u"TDBMDa_Vencimento"_s), u"31/12/2099"_s);

        form.digita(u"TDBMDa_Vencimento"_s, u"31012019"_s);
        form.digita(u"TDBNVa_Principal"_s, u"1000,10"_s).digita(u"TDBNVa_Multa"_s, u"0,90"_s).clica(u"cmdOk"_s);
        QCOMPARE(form.janela<FichaForm>().estado(), FichaForm::Grade);
        QCOMPARE(stored("Va_Total", "PAGAMENTO_INDEVIDO_DARF").toDouble(), 1001.0);
        QCOMPARE(stored("Nu_CPF_CNPJ_Pagamento", "PAGAMENTO_INDEVIDO_DARF").toString(), u"11222333000181"_s);
        QCOMPARE(stored("Da_PA_Inv", "PAGAMENTO_INDEVIDO_DARF").toString(), u"20181231"_s);
        QVERIFY(!form.janela().findChild<QPushButton *>(u"cmdIncluir"_s)->isEnabled());

        MessageBox::setNextAnswer(MessageBox::No);
        form.clica(u"cmdExcluir"_s);
        QVERIFY(stored("N", "PAGAMENTO_INDEVIDO_DARF").isValid());
        MessageBox::setNextAnswer(MessageBox::Yes);
        form.clica(u"cmdExcluir"_s);
        QVERIFY(!stored("N", "PAGAMENTO_INDEVIDO_DARF").isValid());
        QCOMPARE(form.foco(), u"cmdIncluir"_s);
    }

    void quotasOfAPerson()
    {
        NovoDocumento(Valores("Co_Tipo_Contribuinte=02, Nu_CPF_CNPJ=52998224725"),
                      Valores("Co_Tipo_Darf=03, In_Exercicio=2019, In_Grupo_Tributo=01, Co_Receita=0211"));
        Uso form = Uso::abre(u"026C"_s);
        for (const auto &month : {u"0430"_s, u"0531"_s, u"0531"_s}) {
            MessageBox::setNextAnswer(MessageBox::Cancel);      // asked only of a payment that is there already
            form.clica(u"cmdIncluir"_s);
            QCOMPARE(form.texto(u"TDBMNu_CPF_CNPJ_Pagamento"_s), u"529.982.247-25"_s);
            const QString due = month.right(2) + month.left(2) + u"2019"_s;
            form.digita(u"TDBMDa_Periodo_Apuracao"_s, u"31122018"_s).digita(u"TDBMDa_Vencimento"_s, due)
                .digita(u"TDBMDa_Arrecadacao"_s, due).digita(u"TDBNVa_Principal"_s, u"500,50"_s).clica(u"cmdOk"_s);
        }
        auto &list = form.janela<GradeDetalhe>();
        QVERIFY(MessageBox::takeShown().constLast().contains(u"pago duas vezes"_s));
        form.clica(u"cmdCancelar"_s);
        QCOMPARE(list.dados().rows().count(), 2);
        QVERIFY(list.grade().footer(9).contains(u"1.001,00"_s) || list.grade().footer(10).contains(u"1.001,00"_s));
    }

    // Who types the whole payment into the next document again learns it from all of them together.
    void usedTwice()
    {
        // Columns of each document and, behind "|", of its credit; each uses 10.000,00 of 15.000,00 paid.
        const QString request = u"Co_Tipo_Documento=02"_s, next = u"Da_Transmissao_Declaracao=16032021"_s,
                      number = u"Nu_KELTA_Retificado=123456789015032113040000, "_s,
                      correction = number + u"In_Retificadora=1"_s, cancellation = number + u"Co_Tipo_Documento=08"_s,
                      requested = u"123456789015032112040000"_s, offset = next + u"|Nu_KElta_Inicial="_s + requested,
                      correctedRequest = request + u", In_Retificadora=1, Nu_KELTA_Retificado="_s + requested;
        const struct { const char *what; QStringList documents; bool twice; } cases[] = {
            {"declarations", {u""_s, next}, true},
            {"declaration that is continued", {u""_s, next + u"|Nu_KElta_Inicial=123456789015032113040000"_s}, true},
            {"request and declaration", {request, next}, true},
            {"request that is offset", {request, offset}, false},
            {"request sent three days later", {request, next + u"|Nu_KElta_Inicial=123456789018032112040000"_s}, false},
            {"corrected request that is offset", {request, correctedRequest, offset}, false},
            {"other payments", {u""_s, next + u"|Da_Arrecadacao=16032019"_s}, false},
            {"other taxpayers", {u""_s, next + u", Nu_CPF_CNPJ=11444777000161"_s}, false},
            {"two corrections", {u""_s, correction, correction}, false},
            {"correction and declaration", {u""_s, correction, next}, true},
            {"correction of one of two declarations of a day", {u""_s, u""_s, correction}, true},
            {"correction of the next declaration", {u"Da_Transmissao_Declaracao=10032021"_s, correction}, true},
            {"correction of one sent three days later, with another payment's",
             {u""_s, next + u"|Da_Arrecadacao=16032019"_s,
              u"Nu_KELTA_Retificado=123456789018032113040000, In_Retificadora=1"_s}, false},
            {"after a cancellation", {u""_s, cancellation, next}, false},
            {"after a cancellation, beside a draft without a date",
             {u""_s, u"Da_Transmissao_Declaracao=|Da_Arrecadacao=16032019"_s,
              u"Nu_KELTA_Retificado=123456789018032113040000, Co_Tipo_Documento=08"_s,
              u"Da_Transmissao_Declaracao=20032021"_s}, false},
            {"after another payment's correction and its cancellation",
             {u"|Da_Arrecadacao=16032019"_s, correction + u"|Da_Arrecadacao=16032019"_s, u""_s, cancellation, next},
             true},
            {"after that of another payment", {u"Da_Transmissao_Declaracao=13032021"_s, u"|Da_Arrecadacao=16032019"_s,
                                               cancellation, next}, true},
        };
        for (const auto &c : cases) {
            gBancoDados.execute(u"DELETE FROM DECLARACAO"_s);
            for (const QString &document : c.documents) {
                QVariantMap credit = Valores("Va_Credito_Inicial=15000, Va_Credito=15000");
                credit.insert(Valores(document.section(u'|', 1).toLatin1()));
                const qint64 id = NovoDocumento(Valores(document.section(u'|', 0, 0).toLatin1()), credit);
                Insere(u"DEBITO"_s, id, "In_Grupo_Tributo=02, Va_Total_Debito=10829");
                AtualizaCreditoUtilizado();
            }
            VerificaFicha(u"025"_s);
            QVERIFY2(ExisteRegistro(u"ERRO_PENDENCIA"_s, u"Nu_Mensagem = '0250045'"_s) == c.twice, c.what);
            gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
        }
    }

    void aRowThatCannotBeStoredStaysOnTheScreen()
    {
        NovoDocumento({}, Valores("Co_Tipo_Darf=04, Nu_Darf_Numerado=07011901512345670"));
        Uso form = Uso::abre(u"026D"_s);
        form.clica(u"cmdIncluir"_s)
            .digita(u"TDBMDa_Vencimento"_s, u"31012019"_s)
            .digita(u"TDBNVa_Total_Darf"_s, u"100"_s);
        gBancoDados.execute(u"CREATE TEMP TRIGGER broken BEFORE INSERT ON PAGAMENTO_INDEVIDO_DARF_NUMERADO "
                            "BEGIN SELECT RAISE(ABORT, 'disco cheio'); END"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.clica(u"cmdOk"_s);
        QCOMPARE(form.texto(u"TDBNVa_Total_Darf"_s), u"100,00"_s);
        gBancoDados.execute(u"DROP TRIGGER broken"_s);
        form.clica(u"cmdOk"_s);
        QCOMPARE(stored("Va_Total", "PAGAMENTO_INDEVIDO_DARF_NUMERADO").toDouble(), 100.0);
    }
};

QTEST_MAIN(TestPagamentoIndevido)
#include "test_pagamento_indevido.moc"
