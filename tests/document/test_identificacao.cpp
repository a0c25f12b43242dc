#include "support/Uso.h"

#include "document/Identificacao.h"
#include "framework/consultas.h"
#include "framework/mensagens.h"

class TestIdentificacao : public QObject {
    Q_OBJECT
    Banco m_banco;

    static bool shows(const Uso &form, const char *panel)
    {
        return form.janela().findChild<QWidget *>(QLatin1String(panel));
    }
    static QVariantMap document(const char *taxpayer, const char *type, const QVariantMap &more = {})
    {
        QVariantMap row = {{u"Co_Tipo_Contribuinte"_s, QLatin1String(taxpayer)},
                           {u"Co_Tipo_Documento"_s, QLatin1String(type)}};
        row.insert(more);
        return row;
    }
    // Confirms a row that is refused; the message that tells why.
    static QString refused(Uso &form)
    {
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.clica(u"cmdOk"_s);
        return MessageBox::takeShown().join(u'\n');
    }

private slots:
    void accountIsAskedWhereItIsPaid_data()
    {
        QTest::addColumn<QVariantMap>("row");
        QTest::addColumn<QVariantMap>("credit");
        QTest::addColumn<bool>("asked");
        QTest::newRow("company's refund") << document("01", "02") << QVariantMap() << true;
        QTest::newRow("liquidated company")
            << document("01", "02", Valores("In_PJ_Liquidacao_Voluntaria=1")) << QVariantMap() << false;
        QTest::newRow("compensation") << document("01", "03") << QVariantMap() << false;
        QTest::newRow("person's refund") << document("02", "02") << QVariantMap() << true;
        QTest::newRow("represented person")
            << document("02", "02") << Valores("In_Situacao_Especial_Titular=1") << false;
    }
    void accountIsAskedWhereItIsPaid()
    {
        QFETCH(QVariantMap, row);
        QFETCH(QVariantMap, credit);
        QFETCH(bool, asked);
        NovoDocumento(row, credit);
        QCOMPARE(shows(Uso::abre<frmDadIniciais>(u"001"_s), "FraBancarios"), asked);
    }

    void anEarlierTransmissionLeavesNoRowBehind()
    {
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=01, Da_Transmissao_Declaracao=15052021"),
                                        Valores("In_Ano_Apuracao=2020, In_Trimestre_Apuracao=4, In_IPI_Dec_Mensal=2"));
        Insere(u"IPI_LIVRO_APOS_RESSARCIMENTO"_s, id, "In_Ano=2021, In_Mes=03");
        Uso form = Uso::abre<frmDadIniciais>(u"001"_s);
        form.digita(u"TDBMDa_Transmissao_Declaracao"_s, u"10042021"_s);
        QVERIFY(form.janela<FichaForm>().guarda());
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.digita(u"TDBMDa_Transmissao_Declaracao"_s, u"20032021"_s);
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0005016"_s, {u"Fevereiro/2021"_s})));
        QCOMPARE(form.foco(), u"TDBMDa_Transmissao_Declaracao"_s);
    }

    // Also a year so long ago that it would only be asked about elsewhere
    void transmissionBeforeTheCreation()
    {
        NovoDocumento();
        Uso form = Uso::abre<frmDadIniciais>(u"001"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.digita(u"TDBMDa_Transmissao_Declaracao"_s, u"10051940"_s);
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0010120"_s)));
    }

    void onlyARectifyingDocumentNamesAnother()
    {
        NovoDocumento();
        Uso form = Uso::abre<frmDadIniciais>(u"001"_s);
        const QString number = u"TDBMNu_Kelta_Retificado(0)"_s;
        QVERIFY(!form.campo(number).isEditable());
        QTest::keyClick(form.campo(u"chkIn_Retificadora"_s).editor(), Qt::Key_Space);
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.digita(number, u"123456789012345678901234"_s);
        QCOMPARE(MessageBox::takeShown().size(), 1);
        QTest::keyClick(form.campo(number).editor(), Qt::Key_Delete);
        QVERIFY(form.janela<FichaForm>().guarda());
        QCOMPARE(gDeclaracao.In_Retificadora.texto(), u"1"_s);

        // Who unticks the box need not correct the number first.
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.digita(number, u"123456789012345678901234"_s);
        QWidget *box = form.campo(u"chkIn_Retificadora"_s).editor();
        QTest::mouseClick(box->window()->windowHandle(), Qt::LeftButton, {},
                          box->mapTo(box->window(), QPoint(8, box->height() / 2)));
        QVERIFY(!form.campo(number).isEditable() && form.campo(number).isEmpty());
        QCOMPARE(MessageBox::takeShown().size(), 1);
    }

    void theNameIsToldWhileItIsTyped()
    {
        NovoDocumento();
        Uso form = Uso::abre<frmDadIniciais>(u"001"_s);
        QString told;
        connect(&form.janela<FichaForm>(), &FichaForm::documentoMudou, this,
                [&] { told = gDeclaracao.No_Nome_Empresarial; });
        form.tecla(u"TDBTNo_TitularPF"_s, u"Bar"_s);
        QCOMPARE(told, u"Bar"_s);
    }

    void beneficiaries()
    {
        NovoDocumento(document("01", "02", Valores("In_PJ_Liquidacao_Voluntaria=1")));
        Uso form = Uso::abre<ListaBeneficiarios>(u"002A"_s);
        const auto type = [&](const char *cnpj, const char *bank) {
            form.clica(u"cmdIncluir"_s)
                .digita(u"TDBMNu_CPF_CNPJ"_s, QLatin1String(cnpj)).digita(u"TDBTNo_Beneficiario"_s, u"Outra Empresa"_s)
                .escolhe(u"cboIn_Tipo_Conta"_s, u"Conta Corrente"_s)
                .digita(u"TDBMNu_Banco_Titular"_s, QLatin1String(bank)).digita(u"TDBMNu_Agencia_Titular"_s, u"1234"_s)
                .tecla(u"TDBMNu_CC_Titular"_s, u"567-"_s);
            QTest::keyClicks(QApplication::focusWidget(), u"X"_s);      // the hyphen leads to the check digit
            form.digita(u"TDBPerCabivel"_s, u"60"_s);
        };
        type("33000167000101", "000");
        QCOMPARE(refused(form), TextoMensagem(u"0030080"_s));
        form.digita(u"TDBMNu_Banco_Titular"_s, u"1"_s).clica(u"cmdOk"_s);
        const DataControl &data = form.janela<GradeDetalhe>().dados();
        QCOMPARE(data.value("Nu_Banco_Beneficiario").toString() + u' ' + data.value("Nu_CC_Beneficiario").toString()
                 + u' ' + data.value("Nu_DV_CC_Beneficiario").toString(), u"001 567 X"_s);
        // Another establishment of a company that is listed already
        type("33000167000292", "001");
        QCOMPARE(refused(form), TextoMensagem(u"0030040"_s));
        QCOMPARE(form.foco(), u"TDBMNu_CPF_CNPJ"_s);
        form.escolhe(u"cboCo_Tipo_Contribuinte"_s, u"Pessoa Física"_s);
        QCOMPARE(refused(form), TextoMensagem(u"0030120"_s));
        form.clica(u"cmdCancelar"_s);
        QVERIFY(!ExisteRegistro(u"DADOS_BANCARIOS"_s, u"Nu_CPFCNPJ_Beneficiario = '33000167000292'"_s));
    }
};

QTEST_MAIN(TestIdentificacao)
#include "test_identificacao.moc"
