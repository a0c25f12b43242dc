#include "support/Caminho.h"

#include "framework/mensagens.h"
#include "verification/verificacao.h"

static QString issues()
{
    return gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM ERRO_PENDENCIA"_s).toString();
}

class TestAcaoJudicial : public QObject {
    Q_OBJECT

private slots:
    // A negative balance that a lawsuit gave back, with its periods
    void road()
    {
        Caminho road;
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"decl"_s,
                   u"saldo negativo"_s, u"s"_s, u""_s, u""_s, u""_s, u""_s, u""_s, u"10166123456201926"_s,
                   u"12345679020114013400"_s, u"DF"_s, u"02"_s, u" "_s, u"10052019"_s, u"a"_s,
                   u"com quaisquer"_s});
        Uso list = road.ficha("048");
        list.clica(u"cmdIncluir"_s).escolhe(u"cboCo_Forma_Apuracao"_s, u"Anual"_s)
            .escolhe(u"cboIn_Exercicio"_s, u"2010"_s).clica(u"cmdOk"_s);
        list.clica(u"cmdIncluir"_s).escolhe(u"cboCo_Forma_Apuracao"_s, u"Trimestral"_s)
            .escolhe(u"CboIn_Trimestre_Apuracao"_s, u"2º Trimestre"_s).escolhe(u"cboIn_Ano_Apuracao"_s, u"2011"_s)
            .clica(u"cmdOk"_s);
        road.ficha("047").digita(u"TDBNVa_Credito_Inicial"_s, u"5000"_s).digita(u"TDBNVa_Credito"_s, u"5000"_s);
        road.debito("055", u"2362"_s, u"3000"_s);
        QCOMPARE(road.ficha("047").texto(u"TDBNVa_Pedido_ou_Utilizado"_s), u"3.000,00"_s);
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        QCOMPARE(file.comId("R47").size() + file.comId("R48").size(), 3);
    }

    void header_data()
    {
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("linha");
        QTest::addColumn<QString>("codigos");
        QTest::addColumn<QString>("contribuinte");
        const auto row = [](const char *name, const char *credit, const char *ficha, const char *columns,
                            const char *codes, const char *taxpayer = "01") {
            QTest::newRow(name) << QString::fromLatin1(credit) << QString::fromLatin1(ficha)
                                << QString::fromLatin1(columns) << QString::fromLatin1(codes)
                                << QString::fromLatin1(taxpayer);
        };
        constexpr auto future = "Da_Periodo_Inicial=01012021, Da_Periodo_Final=31122021, Va_Credito=1, "
                                "Va_Pedido_ou_Utilizado=2";
        row("period ends later, 004", "08", "004", future, "0041365");
        row("period ends later, 168", "18", "168", future, "1350065 1350080");
        row("no dates, 006", "10", "006", "Va_Credito=0", "0060010 0060020 0060040");
        row("no dates, 135", "17", "135", "Va_Credito=0", "1350010 1350020");
        row("IRRF", "05", "051", "Da_Periodo_Inicial=01042021, Da_Periodo_Final=31032021, Va_Credito_Inicial=1, "
            "Va_Credito=2", "0510090 0510150");
        row("share of a split", "04", "046", "In_Grupo_Tributo=02, Da_Periodo_Inicial=01012010, "
            "Da_Periodo_Final=31012010, Va_Credito_Inicial=9, Va_Credito=5, Va_Credito_Sucedida=4.99, "
            "In_Credito_Sucedida=1, Co_Evento_Sucedida=05, Va_Pedido_ou_Utilizado=6", "0460115 0460125");
        row("used before and whole", "07", "053", "Ds_Descricao=x, Va_Credito_Inicial=5, Va_Credito=5, "
            "In_ProcAdm_Anterior=1, Co_Natureza_Processo=03", "0530040");
        row("used before and now more than all, person", "04", "046", "In_Grupo_Tributo=01, "
            "Da_Periodo_Inicial=01012010, Da_Periodo_Final=31012010, Va_Credito_Inicial=5, Va_Credito=4, "
            "Va_Pedido_ou_Utilizado=5, In_Outra_KElta=1", "0460125", "02");
        row("used before, not told where", "07", "053", "Ds_Descricao=x, Va_Credito_Inicial=5, Va_Credito=5, "
            "In_Outra_KElta=1", "0530040");
    }
    void header()
    {
        QFETCH(QString, credito);
        QFETCH(QString, ficha);
        QFETCH(QString, linha);
        QFETCH(QString, contribuinte);
        Banco banco;
        NovoDocumento({{u"Co_Tipo_Credito"_s, credito}, {u"Co_Tipo_Contribuinte"_s, contribuinte},
                       {u"Co_Oriundo_Acao_Judicial"_s, u"01"_s}},
                      Valores(qPrintable(linha)));
        VerificaFicha(ficha);
        QTEST(issues(), "codigos");
    }

    // A first day after the last one is refused and not stored.
    void periodInOrder()
    {
        Banco banco;
        NovoDocumento(Valores("Co_Tipo_Credito=04, Co_Oriundo_Acao_Judicial=01"));
        Uso header = Uso::abre(u"046"_s);
        header.digita(u"TDBMDa_Inicial"_s, u"01052005"_s).digita(u"TDBMDa_Final"_s, u"31052005"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        header.digita(u"TDBMDa_Inicial"_s, u"01062005"_s);
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0460080"_s)));
        QCOMPARE(gBancoDados.value(u"SELECT Da_Periodo_Inicial FROM INF_CRED_ACAO_JUDICIAL"_s).toString(),
                 u"01052005"_s);
    }
};

QTEST_MAIN(TestAcaoJudicial)
#include "test_acao_judicial.moc"
