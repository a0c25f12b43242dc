#include "support/Caminho.h"

#include "app/MDIZUNKELTA.h"
#include "framework/mensagens.h"
#include "platform/system/Printer.h"
#include "verification/forms/frmVerifica.h"

// A taxpayer's way from an empty program to the file that is delivered, through the real windows.
class TestRoad : public QObject {
    Q_OBJECT

private slots:
    void fromTheMenuToTheDeliveryFile()
    {
        Caminho road;
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"decl"_s, u"pagamento"_s,
                   u"n"_s, u""_s, u""_s, u""_s, u""_s, u"darf comum"_s, u"15032019"_s, u"2089"_s, u"irpj"_s});
        road.ficha("025").digita(u"TDBNVa_Credito_Inicial"_s, u"15000"_s).digita(u"TDBNVa_Credito"_s, u"12345,67"_s);
        road.ficha("026A").clica(u"cmdIncluir"_s).digita(u"TDBMDa_Periodo_Apuracao"_s, u"28022019"_s)
            .digita(u"TDBMNu_CPF_CNPJ_Pagamento"_s, u"000181"_s).digita(u"TDBMDa_Vencimento"_s, u"15032019"_s)
            .digita(u"TDBNVa_Principal"_s, u"15000"_s).clica(u"cmdOk"_s);
        road.debito("055", u"2362"_s, u"3000"_s);
        road.debito("063", u"2172"_s, u"2000"_s);
        QCOMPARE(road.ficha("025").texto(u"TDBNVa_Saldo_Credito_Original"_s), u"7.728,44"_s);

        // The order of the two debits is still open. Its issue leads to the ficha where it is mended.
        road.executa<frmVerifica>("mnuVerif_Pend", [](frmVerifica &list) {
            QTest::keyClick(list.focusWidget(), Qt::Key_Return);
        });
        QTRY_COMPARE(gFicha, u"094"_s);
        Uso(*road.janela().formAberto()).clica(u"cmdOrdenar"_s).clica(u"cmdIncluirTodos"_s).clica(u"cmdOk"_s);
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::Ok);
        road.janela().findChild<QAction *>(u"mnuVerif_Pend"_s)->trigger();
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0801150"_s)));

        const ArquivoLido arquivo = road.grava();
        QCOMPARE(arquivo.faltas, QStringList());
        QCOMPARE(arquivo.comId("R54").size(), 2);

        if (!Printer::names().isEmpty())
            QSKIP("prints on paper");
        QTemporaryDir folder;
        QStringList printed;
        QScopedValueRollback transcript(Printer::transcript, &printed);
        for (int box = 0; box < 2; ++box)
            MessageBox::setNextAnswer(MessageBox::Ok);
        MessageBox::setNextFile(folder.filePath(u"documento.pdf"_s));
        road.janela().findChild<QAction *>(u"ImprimirDocumentoAberto"_s)->trigger();
        QVERIFY(printed.contains(u"7.728,44"_s) && printed.contains(u"DÉBITO Cofins"_s));
        QCOMPARE(printed.mid(printed.indexOf(u"TOTAL"_s), 2).value(1), u"5.000,00"_s);
    }

    // A person offsets an export tax against a payment that was too high.
    void person()
    {
        Caminho road;
        road.cria({u"pessoa f"_s, u"11144477735"_s, u"15032021"_s, u"decl"_s, u"pagamento"_s, u"n"_s, u""_s, u""_s,
                   u""_s, u"darf comum"_s, u"15032019"_s, u"4600"_s, u"irpf"_s});
        road.ficha("001").digita(u"TDBTNo_TitularPF"_s, u"Ana Lima"_s).digita(u"TDBDataNascimento"_s, u"10051970"_s)
            .escolhe(u"cboCo_Alegacao_Inconstitucionalidade"_s, u"Não"_s);
        road.ficha("025").digita(u"TDBNVa_Credito_Inicial"_s, u"1000"_s).digita(u"TDBNVa_Credito"_s, u"500"_s);
        road.ficha("026A").clica(u"cmdIncluir"_s).digita(u"TDBMDa_Periodo_Apuracao"_s, u"28022019"_s)
            .digita(u"TDBMDa_Vencimento"_s, u"15032019"_s).digita(u"TDBNVa_Principal"_s, u"1000"_s).clica(u"cmdOk"_s);
        road.ficha("104").clica(u"cmdIncluir"_s).digita(u"TDBMCo_Unidade"_s, u"12345679"_s)
            .digita(u"TDBMCo_Reg_Exportacao"_s, u"201234567001"_s).digita(u"cboCo_Receita"_s, u"0107"_s)
            .escolhe(u"cboIn_Ano_Apuracao"_s, u"2021"_s).escolhe(u"cboIn_Mes_Apuracao"_s, u"Fevereiro"_s)
            .digita(u"cboIn_Dia_Apuracao"_s, u"05"_s).digita(u"TDBMDa_Vencimento_Imposto"_s, u"25032021"_s)
            .digita(u"TDBNVa_Principal_Debito"_s, u"300"_s).clica(u"cmdOk"_s);
        const ArquivoLido arquivo = road.grava();
        QCOMPARE(arquivo.faltas, QStringList());
        QCOMPARE(arquivo.comId("R54").size(), 1);
    }

    // One of two heirs asks for his half of a refund.
    void heir()
    {
        Caminho road;
        refund(road, u"esp"_s);
        road.ficha("003B").digita(u"TDBMDa_Data1"_s, u"10012020"_s).digita(u"TDBMDa_Data2"_s, u"10012021"_s);
        Uso heirs = beneficiary(road, u"50"_s);
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::Ok);
        heirs.clica(u"cmdOk"_s);        // the dead woman's own account
        QVERIFY(MessageBox::takeShown().value(0).contains(u"cada herdeiro"));
        heirs.digita(u"TDBMNu_CPF_CNPJ"_s, u"52998224725"_s).digita(u"TDBTNo_Beneficiario"_s, u"Rui Lima"_s)
            .clica(u"cmdOk"_s);
        QCOMPARE(road.pendencias().join(u", "_s), u"0031165"_s);
        const QString person = u"Co_Tipo_Contribuinte = '02'"_s;
        QVERIFY(ExisteRegistro(u"DADOS_BANCARIOS"_s, person));
        // Rows that were typed before lack it.
        gBancoDados.execute(u"UPDATE DADOS_BANCARIOS SET Co_Tipo_Contribuinte = '' WHERE "_s + person);
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        QCOMPARE(ArquivoLido::campo(file.comId("R02").value(0), 40, 2), "02");
    }

    // Whom another represents is paid into the own account.
    void represented()
    {
        Caminho road;
        refund(road, u"menor"_s);
        beneficiary(road, u"100"_s).clica(u"cmdOk"_s);
        QCOMPARE(road.pendencias(), QStringList());
        QCOMPARE(road.grava().faltas, QStringList());
    }

private:
    // What Ana Lima has overpaid, and who speaks for her
    static void refund(Caminho &road, const QString &situacao)
    {
        road.cria({u"pessoa f"_s, u"11144477735"_s, u"15032021"_s, u"pedido de rest"_s, u"pagamento"_s, u"n"_s, u""_s,
                   u" "_s, situacao, u""_s, u"darf comum"_s, u"15032019"_s, u"4600"_s, u"irpf"_s});
        road.ficha("001").digita(u"TDBTNo_TitularPF"_s, u"Ana Lima"_s).digita(u"TDBDataNascimento"_s, u"10051970"_s)
            .escolhe(u"cboCo_Alegacao_Inconstitucionalidade"_s, u"Não"_s);
        road.ficha("003B").digita(u"TDBTNo_Representante"_s, u"Rui Lima"_s)
            .digita(u"TDBMNu_CPF_Responsavel"_s, u"52998224725"_s);
        road.ficha("025").digita(u"TDBNVa_Credito_Inicial"_s, u"1000"_s).digita(u"TDBNVa_Credito"_s, u"500"_s);
        road.ficha("026A").clica(u"cmdIncluir"_s).digita(u"TDBMDa_Periodo_Apuracao"_s, u"28022019"_s)
            .digita(u"TDBMDa_Vencimento"_s, u"15032019"_s).digita(u"TDBNVa_Principal"_s, u"1000"_s).clica(u"cmdOk"_s);
    }
    // Her own account, typed but not yet taken
    static Uso beneficiary(Caminho &road, const QString &percentual)
    {
        Uso form = road.ficha("002B");
        return form.clica(u"cmdIncluir"_s).digita(u"TDBMNu_CPF_CNPJ"_s, u"11144477735"_s)
            .digita(u"TDBTNo_Beneficiario"_s, u"Ana Lima"_s).digita(u"TDBDT_NascimentoPF"_s, u"10051970"_s)
            .escolhe(u"cboIn_Tipo_Conta"_s, u"Conta Corrente"_s).digita(u"TDBMNu_Banco_Titular"_s, u"001"_s)
            .digita(u"TDBMNu_Agencia_Titular"_s, u"1234"_s).digita(u"TDBMNu_CC_Titular"_s, u"567"_s)
            .digita(u"TDBTNu_DV_CC_Titular"_s, u"8"_s).digita(u"TDBPerCabivel"_s, percentual);
    }
};

QTEST_MAIN(TestRoad)
#include "test_road.moc"
