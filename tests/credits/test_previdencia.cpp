#include "support/Caminho.h"

#include "../document/NovoDocumentoValido.h"
#include "app/navegacao.h"
#include "entry/credito_utilizado.h"
#include "entry/GradeDetalhe.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "import/importacao.h"
#include "recording/gravacao.h"
#include "verification/verificacao.h"

#include <QClipboard>

// The credits of social security, each of one month.
class TestPrevidencia : public QObject {
    Q_OBJECT
    std::unique_ptr<Banco> m_banco;

    static qint64 cria(const QString &contribuinte, const QString &documento, const QString &credito,
                       const QString &campos = {})
    {
        TipoNovoDocumento input = NovoDocumentoValido(contribuinte, documento, credito);
        Altera(input, u"In_Mes_Competencia=05 In_Ano_Competencia=2019 "_s + campos);
        const qint64 id = Grava_Novo_Documento(input);
        const bool company = contribuinte == u"01";
        gBancoDados.execute(u"UPDATE DECLARACAO SET No_Nome_Empresarial = 'Padaria Modelo', Da_Nascimento = ?, "
                            "Co_Alegacao_Inconstitucionalidade = '01', In_Tipo_Conta = '1', Nu_Banco_Titular = '001', "
                            "Nu_Agencia_Titular = '1234', Nu_CC_Titular = '56789', NU_DV_CC_TITULAR = '0', "
                            "In_Compensacao = '1'"_s, {company ? QString() : u"10051970"_s});
        if (company)
            gBancoDados.execute(u"UPDATE RESPONSAVEL_PJ SET No_Representante = 'Ana Lima', "
                                "Nu_CPF_Representante = '11144477735', No_Responsavel = 'Rui Costa', "
                                "Nu_CPF_Responsavel = '11144477735'"_s);
        CarregaDocumento(id);
        return id;
    }

    // Types into the fields of a form, told as "Co_Pagamento=2100, Va_INSS=1000".
    static void digita(Uso &form, const char *campos)
    {
        for (const QString &field : QString::fromUtf8(campos).split(u", "_s, Qt::SkipEmptyParts)) {
            const QString text = field.section(u'=', 1);
            const Field &control = form.janela<FichaForm>().campo(field.section(u'=', 0, 0));
            if (qobject_cast<QComboBox *>(control.editor()))
                form.escolhe(control.objectName(), text);
            else
                form.digita(control.objectName(), text);
        }
    }
    // Fills in fichas, told by their number and fields; "+" adds a row, "~" alters one.
    static void preenche(const QList<QByteArrayList> &fichas, const std::function<Uso(const char *)> &abre)
    {
        for (const QByteArrayList &ficha : fichas) {
            const bool header = QChar::isDigit(ficha[0][0]);
            Uso form = abre(ficha[0].sliced(!header));
            if (!header)
                form.clica(ficha[0][0] == '+' ? u"cmdIncluir"_s : u"cmdAlterar"_s);
            digita(form, ficha[1]);
            if (ficha[0] == "+117")
                MessageBox::setNextAnswer(MessageBox::Ok);      // keep the proof
            if (header)
                QVERIFY(form.janela<FichaForm>().guarda());
            else
                form.clica(u"cmdOk"_s);
            QCOMPARE(MessageBox::takeShown().size(), ficha[0] == "+117");
        }
    }
    static QStringList pendencias(const QString &tipos = u"2 3"_s)
    {
        QStringList issues;
        for (Query row(u"SELECT * FROM ERRO_PENDENCIA"_s); row.next();)
            if (tipos.contains(row.text("In_Mensagem")))
                issues.append(row.text("Nu_Mensagem") + u' ' + row.text("No_Mensagem"));
        return issues;
    }
    static Money doCredito(const char *coluna)
    {
        return SomaCampoTabela(RetornaTabelaCredito(), QString::fromLatin1(coluna), u"Id_Declaracao = ?"_s,
                               {gDeclaracao.Id_Declaracao});
    }

private slots:
    void init() { m_banco = std::make_unique<Banco>(); }
    void cleanup() { m_banco.reset(); }

    // From a new document to the delivery file
    void everyKindOfDocument_data()
    {
        QTest::addColumn<QString>("contribuinte");
        QTest::addColumn<QString>("documento");
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QList<QByteArrayList>>("fichas");
        const auto linha = [](const char *contribuinte, const char *documento, const char *credito,
                              const QList<QByteArrayList> &fichas) {
            QTest::addRow("%s %s %s", credito, documento, contribuinte)
                << QString::fromLatin1(contribuinte) << QString::fromLatin1(documento) << QString::fromLatin1(credito)
                << fichas;
        };
        const QByteArrayList slip = {"+116", "Co_Pagamento=2100, In_Competencia=052019, Da_Arrecadacao=19062019, "
                                             "Va_INSS=1000, Va_ATM_Multa_Juros=0,50"};
        const QByteArrayList offset = {"+118", "Va_Credito_Original_Compensado=200, In_Mes_Competencia_Compensacao=08, "
            "In_Ano_Competencia_Compensacao=2019, Nu_CNPJ_CEI_Utilizou_Credito_Comp=11222333000181, "
            "Va_Credito_Atual_Informado_GFIP=210"};
        const auto offsetBy = [](const char *user) {
            return QByteArray("Nu_CNPJ_CEI_Detentor_Credito=11222333000181, Va_Credito_Original_Compensado=20, "
                              "In_Mes_Competencia_Compensacao=08, In_Ano_Competencia_Compensacao=2019, ")
                + user + "=11222333000181, Va_Credito_Atual_Informado_GFIP=21";
        };
        const QList<QByteArrayList> retained = {
            {"+113", "Co_Receita=2631 - Contribuição Retida sobre Nota Fiscal da Prestadora de Serviço - CNPJ, "
                     "Nu_Nota_Fiscal_Fatura=123, Nu_Serie_Subserie=1, Da_Emissao=15052019, "
                     "Nu_CNPJ_Tomador=11444777000161, Va_Bruto=10000, Va_Retido=1100"},
            {"+114", offsetBy("Nu_CNPJ_CEI_Utilizou_Cred_Comp")},
            {"~112", "Va_Compensacao_Propria_Competencia=100"}};
        linha("01", "02", "15", retained);
        linha("01", "03", "15", retained);
        const char *insured = "Nu_PIS_PASEP=12345678900, No_Segurado=Jose da Silva, Va_Remuneracao=900, "
                              "Nu_Quantidade_Quotas=1, Va_Salario_Familia=46,54";
        const QByteArrayList child = {"+108", "No_Filho_Equiparado=Maria da Silva, Da_Nascimento=10052015"};
        const char *mother = "Nu_PIS_PASEP=12345678900, No_Segurada=Ana da Silva, Co_Motivo_Afastamento=Parto, "
            "Da_Parto=10052019, Da_Afastamento=02052019, Da_Retorno=29082019, Va_Remuneracao=900, "
            "Va_Salario_Maternidade=900";
        const QByteArray holder = "Nu_CNPJ_CEI=11222333000181, ";
        const QList<QByteArrayList> reimbursed = {
            {"+107", holder + insured}, child, {"+109", holder + mother},
            {"+110", offsetBy("Nu_CNPJ_CEI_Utilizou_Credito_Comp")}, {"~106", "Va_Deducao_Competencia=100"}};
        linha("01", "04", "14", reimbursed);
        linha("01", "03", "14", reimbursed);
        linha("03", "04", "14", {
            {"+107", insured}, child, {"+109", mother},
            {"+110", "Va_Credito_Original_Compensado=20, In_Mes_Competencia_Compensacao=08, "
                     "In_Ano_Competencia_Compensacao=2019, Va_Credito_Atual_Informado_GFIP=21"},
            {"~106", "Va_Deducao_Competencia=100"}});
        linha("01", "02", "16", {slip, offset, {"115", "Va_Orig_Cred_Inicial=1000"}});
        linha("01", "03", "16", {slip, offset, {"115", "Va_Orig_Cred_Inicial=1000, Va_Selic_Acumulada=5"}});
        linha("02", "02", "16", {
            {"115", "Co_Categoria_Segurado=Contribuinte Individual, "
                    "Co_Justificativa_Pedido=Recolhimento em Duplicidade, Va_Pedido_Restituicao_PF=80"},
            {"+116", "Co_Pagamento=1007, In_Competencia=052019, Da_Arrecadacao=17062019, Va_INSS=100"},
            {"+117", "In_Mes_Competencia=05, In_Ano_Competencia=2019, Nu_CNPJ_CEI=11222333000181, "
                     "No_Empresa_Equiparado=Padaria Modelo, Va_Remuneracao_Recebida=2000, "
                     "Va_Contribuicao_Descontada=220"}});
        linha("03", "02", "16", {
            {"+116", "Co_Pagamento=2208, In_Competencia=052019, Da_Arrecadacao=19062019, Va_INSS=1000"},
            {"+118", "Va_Credito_Original_Compensado=200, In_Mes_Competencia_Compensacao=08, "
                     "In_Ano_Competencia_Compensacao=2019, Va_Credito_Atual_Informado_GFIP=210"},
            {"115", "Va_Orig_Cred_Inicial=1000"}});
    }
    void everyKindOfDocument()
    {
        QFETCH(QString, contribuinte);
        QFETCH(QString, documento);
        QFETCH(QString, credito);
        QFETCH(QList<QByteArrayList>, fichas);
        if (credito == u"14" && documento == u"03") {       // through the real windows
            m_banco.reset();
            Caminho road;
            road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"decl"_s,
                       u"reemb"_s, u""_s, u""_s, u""_s,
                       u""_s, u"000181"_s, u"05"_s, u"2019"_s});
            MessageBox::takeShown();
            preenche(fichas, [&](const char *ficha) { return road.ficha(ficha); });
            road.debito("137", u"2991"_s, u"300"_s);
            QCOMPARE(road.grava().faltas, QStringList());
            return;
        }
        const qint64 id = cria(contribuinte, documento, credito);
        preenche(fichas, [](const char *ficha) { return Uso::abre(QString::fromLatin1(ficha)); });
        if (documento == u"03")
            Insere(u"DEBITO"_s, id, "In_Grupo_Tributo=22, Co_Receita=299101, In_Periodicidade=M, No_Pa=02/2021, "
                                    "In_Mes_Apuracao=02, In_Ano_Apuracao=2021, Da_Vencimento_Imposto=19032021, "
                                    "Nu_CNPJ=11222333000181, Va_Principal_Debito=300, Va_Total_Debito=300, "
                                    "Nu_Ordenacao_Debito=1");
        const ResultadoVerificacao result = VerificaPendencias();
        QCOMPARE(pendencias().join(u'\n'), QString());
        QVERIFY(result.podeGravar());

        const QString file = m_banco->pasta() + u'/' + NomeArquivoEntrega();
        GravaArquivoEntrega(file);
        const ArquivoLido read = LeArquivoEntrega(file);
        QCOMPARE(read.faltas, QStringList());
        for (const QString &ficha : FichasDocumento()) {
            if (DicionarioFicha(ficha).Nu_Pasta != 2)
                continue;
            const QByteArrayList records = read.comId('S' + ficha.mid(1).toLatin1());
            Query row(u"SELECT * FROM %1 WHERE Id_Declaracao = ?"_s.arg(RetornaTabelaFicha(ficha)), {id});
            QVERIFY(row.next() && !records.isEmpty());
            QCOMPARE(ComparaRegistro(records.first(), ficha, row), QString());
        }
    }

    // Codes that the user has added: one of them has the digits of another tax, and one is of another tax only.
    void addedPaymentCodes()
    {
        cria(u"01"_s, u"02"_s, u"16"_s);
        for (const char *code : {"Co_Receita=700000, In_Grupo_Tributo=20, In_VSC=1",
                                 "Co_Receita=208999, In_Grupo_Tributo=20, In_VSC=1",
                                 "Co_Receita=999501, In_Grupo_Tributo=02, In_VSC=1"})
            Insere(u"TRIBUTO"_s, Valores(code));
        Uso slip = Uso::abre(u"116"_s);
        slip.clica(u"cmdIncluir"_s).digita(u"TDBMCo_Pagamento"_s, u"7000"_s).digita(u"TDBMCo_Pagamento"_s, u"2089"_s);
        QCOMPARE(MessageBox::takeShown(), QStringList());
        MessageBox::setNextAnswer(MessageBox::Ok);
        slip.digita(u"TDBMCo_Pagamento"_s, u"9995"_s);
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"1160060"_s)));
    }

    // Domestic employers have had another document since October 2015.
    void slipOfADomesticEmployer()
    {
        const qint64 id = cria(u"02"_s, u"02"_s, u"16"_s);
        for (const auto &[slip, asked] : {std::pair("Co_Pagamento=1600, In_Competencia=092015", false),
                                          std::pair("Co_Pagamento=1600, In_Competencia=102015", true),
                                          std::pair("Co_Pagamento=1007, In_Competencia=102015", false)}) {
            gBancoDados.execute(u"DELETE FROM CONTRIB_PREV_GPS"_s);
            gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
            Insere(u"CONTRIB_PREV_GPS"_s, id, slip);
            VerificaFicha(u"116"_s);
            QVERIFY2(ExisteRegistro(u"ERRO_PENDENCIA"_s, u"Nu_Mensagem = '1160195'"_s) == asked, slip);
        }
    }

    // What was typed into a demonstrative stays when it is made anew.
    void typedIntoADemonstrative()
    {
        const qint64 id = cria(u"01"_s, u"02"_s, u"15"_s);
        const auto retained = [&](const char *row) {
            return Insere(u"CRED_RETENCAO_CONTRIB_RET_FONTE"_s, id, row);
        };
        retained("Nu_CNPJ_CEI_Retencao=123456789068, In_Ano_Competencia=2019, In_Mes_Competencia=05, Va_Retido=50");
        const qint64 first =
            retained("Nu_CNPJ_CEI_Retencao=11222333000181, In_Ano_Competencia=2019, In_Mes_Competencia=05, "
                     "Va_Retido=100");
        Uso form = Uso::abre(u"112"_s);
        form.clica(u"cmdAlterar"_s).digita(u"TDBNVa_Compensacao_Propria_Competencia"_s, u"30"_s).clica(u"cmdOk"_s);
        QCOMPARE(doCredito("Va_Credito"), Money::fromCents(12000));
        retained("Nu_CNPJ_CEI_Retencao=11222333000181, In_Ano_Competencia=2019, In_Mes_Competencia=05, Va_Retido=7");
        AtualizaCreditoUtilizado();
        QCOMPARE(doCredito("Va_Pedido_ou_Utilizado"), Money::fromCents(12700));

        // Rows that are imported anew, or included again, are gone for a while. Who opens the credit then sees that.
        const char *again = "Nu_CNPJ_CEI_Retencao=11222333000181, In_Ano_Competencia=2019, In_Mes_Competencia=05, "
                            "Va_Retido=100";
        for (const auto &[opened, credit] : {std::pair(false, 12000), std::pair(true, 15000)}) {
            gBancoDados.execute(u"DELETE FROM CRED_RETENCAO_CONTRIB_RET_FONTE WHERE Id_Sequencia >= ?"_s, {first});
            AtualizaCreditoUtilizado();
            QCOMPARE(doCredito("Va_Credito"), Money::fromCents(5000));
            if (opened)
                Uso::abre(u"111"_s);
            retained(again);
            AtualizaCreditoUtilizado();
            QCOMPARE(doCredito("Va_Credito"), Money::fromCents(credit));
        }
    }

    void stored_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("linha");
        QTest::addColumn<QString>("codigos");
        const auto linha = [](const char *name, const char *ficha, const QByteArray &row, const char *codes) {
            QTest::newRow(name) << QString::fromLatin1(ficha) << QString::fromLatin1(row) << QString::fromLatin1(codes);
        };
        linha("share of no table yet", "107", "In_Ano_Competencia=2027, Nu_PIS_PASEP=12345678900, No_Segurado=JOSE, "
              "Va_Remuneracao=900, Nu_Quantidade_Quotas=1, Va_Salario_Familia=60", "1070140 1070155");
        linha("14 in the month", "108", "Da_Nascimento=01052005", "");
        linha("14 the month before", "108", "Da_Nascimento=30042005", "1080070");
        linha("14 and invalid", "108", "Da_Nascimento=30042005, In_Depend_Valido=1", "1080060");
        linha("not born yet", "108", "Da_Nascimento=01062019", "1080050");
        linha("no date", "108", "Da_Nascimento=31022015", "1080010");
        const char *allowance = "No_Segurado=ANA, Va_Remuneracao=900, Nu_Quantidade_Quotas=1, "
                                "Va_Salario_Familia=46.54, Nu_PIS_PASEP=";
        linha("limit of the remuneration", "107", QByteArray(allowance) + "12345678900", "1070140");
        linha("remuneration above it in 109", "107", QByteArray(allowance) + "12056412545", "1070140 1070170");
        const char *leave = "Nu_PIS_PASEP=12345678900, No_Segurada=ANA, Va_Remuneracao=9, Va_Salario_Maternidade=9, "
                            "Da_Parto=10052019, Da_Afastamento=02052019, Co_Motivo_Afastamento=";
        const auto maternity = [&](const char *name, const QByteArray &rest, const char *codes) {
            linha(name, "109", leave + rest, codes);
        };
        maternity("120 days", "01, Da_Retorno=29082019", "");
        maternity("121 days", "01, Da_Retorno=30082019", "1090210");
        maternity("149 days", "01, Da_Retorno=27092019", "1090200");
        linha("149 days, some in hospital", "109", QByteArray(leave).replace("052019", "052020")
              + "01, Da_Retorno=27092020, In_Ano_Competencia=2020", "1090210");
        maternity("15 days", "05, Da_Retorno=16052019", "1090250");
        maternity("paid more", "05, Da_Retorno=15052019, Va_Salario_Maternidade=9.01", "1090270");
        maternity("paid for 14 days", "05, Da_Retorno=15052019, Va_Salario_Maternidade=4.20", "");
        maternity("paid for more days", "05, Da_Retorno=15052019, Va_Salario_Maternidade=4.50", "1090275");
        const char *thirteenth = "In_Mes_Competencia=13, Da_Retorno=29082019, Va_Salario_Maternidade=";
        maternity("share of the thirteenth salary", QByteArray("01, ") + thirteenth + "3", "");
        maternity("whole thirteenth salary", QByteArray("01, ") + thirteenth + "9", "1090275");
        linha("used up", "106", "Va_Salario_Familia=10, Va_Credito_Apurado=-1, Va_Deducao_Competencia=11", "1060050");
        linha("nothing used", "106", "Va_Salario_Familia=10, Va_Credito_Apurado=10", "1060070");
        linha("nothing paid", "106", "Va_Credito_Apurado=-1, Va_Deducao_Competencia=1", "1060030");
    }
    void stored()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, linha);
        const QByteArray year = Valores(qPrintable(linha)).value(u"In_Ano_Competencia"_s, u"2019"_s).toByteArray();
        const QByteArray month = Valores(qPrintable(linha)).value(u"In_Mes_Competencia"_s, u"05"_s).toByteArray();
        const qint64 id = cria(u"01"_s, u"04"_s, u"14"_s, u"In_Ano_Competencia=%1 In_Mes_Competencia=%2"_s
                                                              .arg(QLatin1String(year), QLatin1String(month)));
        const QByteArray common =
            "In_Ano_Competencia=" + year + ", In_Mes_Competencia=" + month + ", Nu_CNPJ_CEI=11222333000181, ";
        const qint64 parent = ficha == u"108" ? Insere(u"REEMBOLSO_SALARIO_FAMILIA"_s, id, common) : 0;
        QByteArray row = common + linha.toUtf8();
        if (ficha == u"108")
            row += ", No_Filho_Equiparado=MARIA, Id_Sequencia_PAI=" + QByteArray::number(parent);
        if (ficha == u"107")
            for (const char *mother : {"Nu_PIS_PASEP=12345678900, Va_Remuneracao=1364.43",
                                       "Nu_PIS_PASEP=12056412545, Va_Remuneracao=1364.44"})
                Insere(u"REEMBOLSO_SALARIO_MATERNIDADE"_s, id, mother);
        if (ficha == u"106")        // the credit is not all used
            Insere(RetornaTabelaFicha(ficha), id, "Va_Salario_Familia=99, Va_Credito_Apurado=90, "
                   "Va_Deducao_Competencia=5, Va_Compensacao_Competencia_Posterior_Sucessora=4");
        Insere(RetornaTabelaFicha(ficha), id, row);
        VerificaFicha(ficha);
        QTEST(gBancoDados.value(u"SELECT ifnull(group_concat(Nu_Mensagem, ' '), '') FROM ERRO_PENDENCIA"_s).toString(),
              "codigos");
    }

    void imported_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QByteArray>("linha");          // after the document and the competence
        QTest::addColumn<QString>("codigos");
        const auto linha = [](const char *name, const char *ficha, const QByteArray &line, const char *codes) {
            QTest::newRow(name) << QString::fromLatin1(ficha) << line << QString::fromLatin1(codes);
        };
        const auto name = [](const char *text) { return QByteArray(text).leftJustified(60); };
        const QByteArray insured = "11222333000181" "12345678900", holder = "11222333000181";
        linha("family allowance", "107", insured + name("JOSE") + "00000000090000" "01" "00000000004654", "");
        linha("more than the share", "107", insured + name("JOSE") + "00000000090000" "01" "00000000004655", "9107132");
        linha("other establishment", "107", "11444777000161" "12345678900" + name("JOSE")
              + "00000000090000" "01" "00000000004654", "9107140");
        linha("child", "108", "11222333000181" "12056412547" + name("MARIA") + "10052015" "0", "");
        linha("child with three letters", "108", "11222333000181" "12056412547" + name("ANA") + "10052015" "0", "");
        linha("child of nobody", "108", insured + name("MARIA") + "10052015" "0", "9108020");
        linha("maternity pay", "109", insured + name("ANA") + "01" "02052019" "29082019" "00000000090000"
              "00000000090000" "10052019", "");
        linha("birth before the leave", "109", insured + name("ANA") + "01" "02052019" "29082019" "00000000090000"
              "00000000090000" "01052019", "9109170");
        linha("retention", "113", "02631" "11444777000161" "000000123" "1  " "15052019" + holder
              + "00000001000000" "00000000110000", "");
        linha("retention typed before", "113", "02631" "11444777000161" "000004501" "u  " "15052019" + holder
              + "00000001000000" "00000000110000", "9113090");
        linha("of a public body", "113", "12631" "11444777000161" "000000123" "1  " "15052019" + holder
              + "00000001000000" "00000000110000", "9113160");
        linha("of the company itself", "113", "02631" "11222333000262" "000000123" "1  " "15052019" + holder
              + "00000001000000" "00000000110000", "9113130");
    }
    void imported()
    {
        QFETCH(QString, ficha);
        QFETCH(QByteArray, linha);
        QFETCH(QString, codigos);
        const qint64 id = cria(u"01"_s, u"03"_s, ficha == u"113" ? u"15"_s : u"14"_s);
        Insere(u"REEMBOLSO_SALARIO_FAMILIA"_s, id, "In_Ano_Competencia=2019, In_Mes_Competencia=05, "
                                                   "Nu_CNPJ_CEI=11222333000181, Nu_PIS_PASEP=12056412547");
        Insere(u"CRED_RETENCAO_CONTRIB_RET_FONTE"_s, id, "Nu_Nota_Fiscal_Fatura=4501, Nu_Serie_Subserie=u");
        gFicha = ficha;
        QFile file(m_banco->pasta() + u"/dados.TXT"_s);
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write("S" + ficha.mid(1).toLatin1() + "01" "11222333000181" "201905" + linha + "\r\n");
        file.close();
        const bool full = ficha == u"107" || ficha == u"113";       // the row that is there is asked about
        if (full)
            MessageBox::setNextAnswer(MessageBox::Yes);
        const ListaAberta list{.regras = RegrasDaFicha(ficha)};
        const ResultadoImportacao result = LerDisquete(list, file.fileName(), [](int, int) { return true; });
        MessageBox::takeShown();
        QCOMPARE(gBancoDados.value(u"SELECT ifnull(group_concat(Nu_Mensagem, ' '), '') FROM ERRO_IMPORTA"_s).toString(),
                 codigos);
        QCOMPARE(result.gravadas, codigos.isEmpty());
    }

    void countedTwice_data()
    {
        // A row, what makes another one beside it right, and what makes it the same
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QByteArray>("linha");
        QTest::addColumn<QByteArray>("outra");
        QTest::addColumn<QByteArray>("mesma");
        QTest::addColumn<QString>("codigo");
        const auto row = [](const char *name, const char *ficha, const QByteArray &line, const char *other,
                            const char *same, const QByteArray &code) {
            QTest::newRow(name) << QString::fromLatin1(ficha) << line << QByteArray(other) << QByteArray(same)
                                << QString::fromLatin1(code);
        };
        const char month[] = "In_Ano_Competencia=2019, In_Mes_Competencia=05, ";
        const QByteArray invoice = month + QByteArray("Nu_Nota_Fiscal_Fatura=123, Nu_Serie_Subserie=1, "
            "Da_Emissao=15052019, Nu_CNPJ_Tomador=11444777000161, Co_Receita=2631, "
            "Nu_CNPJ_CEI_Retencao=11222333000181, Va_Bruto=100, Va_Retido=11");
        row("series with zeros", "113", invoice, "Nu_Serie_Subserie=002, Va_Bruto=101", "Nu_Serie_Subserie=001",
            "1130170");
        row("only series", "113", invoice, "Nu_Serie_Subserie=U, Va_Bruto=101", "Nu_Serie_Subserie=U", "1130175");
        row("no series", "113", invoice, "Nu_Serie_Subserie=, Da_Emissao=16052019", "Nu_Serie_Subserie=", "1130175");
        const QByteArray leave = month + QByteArray("Nu_CNPJ_CEI=11222333000181, Nu_PIS_PASEP=12345678900, "
            "No_Segurada=ANA, Co_Motivo_Afastamento=05, Da_Afastamento=01052019, Da_Retorno=10052019, "
            "Va_Remuneracao=900, Va_Salario_Maternidade=270");
        row("days of a leave", "109", leave, "Co_Motivo_Afastamento=02, Da_Afastamento=11052019, Da_Retorno=20052019",
            "Co_Motivo_Afastamento=02, Da_Afastamento=10052019, Da_Retorno=20052019", "1090185");
        row("child", "108", month + QByteArray("No_Filho_Equiparado=MARIA, Da_Nascimento=10052015"),
            "No_Filho_Equiparado=JOANA", "No_Filho_Equiparado=Maria", "1080080");
        for (const auto &[ficha, user] : {std::pair("110", "Nu_CNPJ_CEI_Utilizou_Credito_Comp"),
                                          {"114", "Nu_CNPJ_CEI_Utilizou_Cred_Comp"},
                                          {"118", "Nu_CNPJ_CEI_Utilizou_Credito_Comp"}})
            row(ficha, ficha, QByteArray("Nu_CNPJ_CEI_Detentor_Credito=11222333000181, In_Mes_Competencia_Credito=05, "
                "In_Ano_Competencia_Credito=2019, In_Mes_Competencia_Compensacao=08, "
                "In_Ano_Competencia_Compensacao=2019, Va_Credito_Original_Compensado=10, "
                "Va_Credito_Atual_Informado_GFIP=11, ") + user + "=11222333000262",
                "In_Mes_Competencia_Compensacao=09", "Va_Credito_Atual_Informado_GFIP=12", ficha + QByteArray("0210"));
    }
    void countedTwice()
    {
        QFETCH(QString, ficha);
        QFETCH(QByteArray, linha);
        QFETCH(QByteArray, outra);
        QFETCH(QByteArray, mesma);
        QFETCH(QString, codigo);
        const qint64 id = cria(u"01"_s, u"03"_s, ficha == u"118" ? u"16"_s : ficha > u"112" ? u"15"_s : u"14"_s);
        QVariantMap row = Valores(linha);
        row[u"Id_Declaracao"_s] = id;
        if (ficha == u"108")
            row[u"Id_Sequencia_PAI"_s] = Insere(u"REEMBOLSO_SALARIO_FAMILIA"_s, id, "No_Segurado=RUI");
        const QString table = RetornaTabelaFicha(ficha);
        Insere(table, row);
        for (const auto &[changes, issues] : {std::pair(outra, QString()), {mesma, codigo}}) {
            QVariantMap other = row;
            other.insert(Valores(changes));
            const qint64 key = Insere(table, other);
            VerificaFicha(ficha);
            QCOMPARE(gBancoDados.value(u"SELECT ifnull(group_concat(DISTINCT Nu_Mensagem), '') FROM ERRO_PENDENCIA"_s)
                         .toString(), issues);
            gBancoDados.execute(u"DELETE FROM %1 WHERE Id_Sequencia = ?"_s.arg(table), {key});
        }
    }

    // An amount that leaves the limits below is still more than there is.
    void moreUsedThanAColumnHolds()
    {
        for (const auto &[document, credit, ficha, list, row, code] :
             {std::tuple(u"04"_s, u"14"_s, u"106"_s, u"REEMBOLSO_SALARIO_FAMILIA"_s,
                         "Va_Salario_Familia=90, Nu_CNPJ_CEI=", u"1060010"_s),
              {u"02"_s, u"15"_s, u"112"_s, u"CRED_RETENCAO_CONTRIB_RET_FONTE"_s,
               "Va_Retido=90, Nu_CNPJ_CEI_Retencao=", u"1120040"_s}}) {
            const qint64 id = cria(u"01"_s, document, credit);
            const QByteArray month = ", In_Ano_Competencia=2019, In_Mes_Competencia=05";
            for (const char *holder : {"11222333000181", "123456789068"})
                Insere(list, id, row + (holder + month));
            Insere(u"DETALHAMENTO_DIGITADO"_s, id, "Va_Digitado=1e11, Nu_CNPJ_CEI=123456789068" + month);
            AtualizaCreditoUtilizado();
            gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
            VerificaFicha(ficha);
            QVERIFY(ExisteRegistro(u"ERRO_PENDENCIA"_s, u"Nu_Mensagem = ?"_s, {code}));
        }
    }

    // Who declares the credit of a succeeded company may have been its customer.
    void successorAsCustomer()
    {
        const qint64 id = cria(u"01"_s, u"03"_s, u"15"_s, u"In_Credito_Sucedida=1 Co_Evento_Sucedida=01 "
            "Nu_CNPJ_Sucedida=11444777000161 Da_Evento_Sucedida=15082019"_s);
        Insere(u"CRED_RETENCAO_CONTRIB_RET_FONTE"_s, id, "Co_Receita=2631, Nu_CNPJ_CEI_Retencao=11222333000181, "
               "In_Ano_Competencia=2019, In_Mes_Competencia=05, Nu_Nota_Fiscal_Fatura=1, Da_Emissao=15052019, "
               "Nu_CNPJ_Tomador=11222333000181, Va_Bruto=100, Va_Retido=11");
        VerificaFicha(u"113"_s);
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM ERRO_PENDENCIA"_s).toInt(), 0);
    }

    // Debits use what the lists don't give; both are told.
    void debitsWithoutReimbursement()
    {
        Insere(u"DEBITO"_s, cria(u"01"_s, u"03"_s, u"14"_s), "Va_Total_Debito=300");
        AtualizaCreditoUtilizado();
        VerificaFicha(u"105"_s);
        QCOMPARE(gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM ERRO_PENDENCIA"_s).toString(),
                 u"1050110 1050100"_s);
    }

    void mistypedNumbers()
    {
        cria(u"01"_s, u"04"_s, u"14"_s);
        for (const auto &[field, number, code] : {std::tuple(u"Nu_CNPJ_CEI"_s, u"11144477735"_s, u"1070010"_s),
                                                  {u"Nu_PIS_PASEP"_s, u"12345678901"_s, u"1070040"_s}}) {
            Uso form = Uso::abre(u"107"_s);
            form.clica(u"cmdIncluir"_s);
            MessageBox::setNextAnswer(MessageBox::Ok);
            form.digita(form.janela<FichaForm>().campo(field).objectName(), number);
            QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(code)));
        }
    }

    void compensationsOfASuccession_data()
    {
        QTest::addColumn<QString>("evento");
        QTest::addColumn<QString>("compensacao");       // month and year, "*" when the successor did it
        QTest::addColumn<QString>("codigo");
        QTest::newRow("predecessor, month of the event") << u"15082019"_s << u"082019"_s << QString();
        QTest::newRow("predecessor, later") << u"15082019"_s << u"092019"_s << u"1180190"_s;
        QTest::newRow("successor, month of the event") << u"15082019"_s << u"082019*"_s << QString();
        QTest::newRow("successor, event at its end") << u"31082019"_s << u"082019*"_s << u"1180180"_s;
        QTest::newRow("successor, 13th salary of the year") << u"31082019"_s << u"132019*"_s << QString();
        QTest::newRow("successor, 13th salary at its end") << u"31122019"_s << u"132019*"_s << u"1180180"_s;
        QTest::newRow("before the credit") << u"15082019"_s << u"042019"_s << u"1180080"_s;
        QTest::newRow("after the document") << u"15082019"_s << u"042021*"_s << u"1180150"_s;
    }
    void compensationsOfASuccession()
    {
        QFETCH(QString, evento);
        QFETCH(QString, compensacao);
        QFETCH(QString, codigo);
        cria(u"01"_s, u"03"_s, u"16"_s, u"In_Credito_Sucedida=1 Co_Evento_Sucedida=01 Nu_CNPJ_Sucedida=11444777000161 "
                                        "Nu_CNPJ_CEI_Det_Cred=11444777000161 Da_Evento_Sucedida="_s + evento);
        const bool bySuccessor = compensacao.endsWith(u'*');
        Recordset row({u"CONTRIB_PREV_COMPENSACOES"_s, u"0"_s, {}, {}});
        row.addNew();
        const QVariantMap values = Valores("Nu_CNPJ_CEI_Detentor_Credito=11444777000161, "
            "In_Mes_Competencia_Credito=05, In_Ano_Competencia_Credito=2019, Va_Credito_Original_Compensado=10, "
            "Va_Credito_Atual_Informado_GFIP=11");
        for (auto column = values.cbegin(); column != values.cend(); ++column)
            row.setValue(column.key().toLatin1(), *column);
        row.setValue("In_Mes_Competencia_Compensacao", compensacao.left(2));
        row.setValue("In_Ano_Competencia_Compensacao", compensacao.mid(2, 4));
        row.setValue("In_Compensacao_Sucessora", bySuccessor);
        row.setValue("Nu_CNPJ_CEI_Utilizou_Credito_Comp", bySuccessor ? u"11222333000181"_s : u"11444777000161"_s);
        const Regra *failure = PrimeiraFalha(RegrasDaFicha(u"118"_s).front(), row);
        QCOMPARE(failure ? CodigoDaFalha(*failure, row, u"118"_s) : QString(), codigo);
    }

    // The successor has its share, less what it offset itself.
    void creditAfterASplit()
    {
        const qint64 id = cria(u"01"_s, u"02"_s, u"16"_s, u"In_Credito_Sucedida=1 Co_Evento_Sucedida=05 "
            "Nu_CNPJ_Sucedida=11444777000161 Da_Evento_Sucedida=15082019 Va_Percentual_Sucedida=40"_s);
        for (int i = 0; i < 2; ++i)
            Insere(u"CONTRIB_PREV_COMPENSACOES"_s, id,
                   i ? "Va_Credito_Original_Compensado=100, In_Compensacao_Sucessora=1"
                     : "Va_Credito_Original_Compensado=200");
        Uso form = Uso::abre(u"115"_s);
        form.digita(u"TDBNVa_Orig_Cred_Inicial"_s, u"1000"_s);
        QCOMPARE(form.texto(u"TDBNVa_Orig_Cred_Disp_Restituicao"_s), u"800,00"_s);
        QCOMPARE(form.texto(u"TDBNVa_Orig_Cred_Sucessora"_s), u"320,00"_s);
        QCOMPARE(form.texto(u"TDBNVa_Credito"_s), u"220,00"_s);
        QCOMPARE(doCredito("Va_Pedido_ou_Utilizado_PJ"), Money::fromCents(22000));

        // The demonstrative of retentions comes to the same as their header.
        const qint64 other = cria(u"01"_s, u"02"_s, u"15"_s, u"In_Credito_Sucedida=1 Co_Evento_Sucedida=05 "
            "Nu_CNPJ_Sucedida=11444777000161 Da_Evento_Sucedida=15082019 Va_Percentual_Sucedida=40"_s);
        Insere(u"CRED_RETENCAO_CONTRIB_RET_FONTE"_s, other, "Nu_CNPJ_CEI_Retencao=11444777000161, "
               "In_Ano_Competencia=2019, In_Mes_Competencia=05, Va_Retido=1000");
        Insere(u"CRED_RETENCAO_COMPENSACOES"_s, other, "Nu_CNPJ_CEI_Detentor_Credito=11444777000161, "
               "In_Ano_Competencia_Credito=2019, In_Mes_Competencia_Credito=05, Va_Credito_Original_Compensado=150, "
               "In_Compensacao_Sucessora=1");
        AtualizaCreditoUtilizado();
        QCOMPARE(doCredito("Va_Credito"), Money::fromCents(25000));
        QCOMPARE(SomaCampoTabela(u"CRED_RETENCAO_DET"_s, u"Va_Dif_Credito_Apurado"_s), Money::fromCents(25000));
    }

    // Who paid twice, or above the limit, owed a part of it.
    void claimOfEverything_data()
    {
        QTest::addColumn<QString>("justificativa");
        QTest::addColumn<double>("pedido");
        QTest::addColumn<bool>("avisa");
        QTest::newRow("paid twice") << u"03"_s << 1328.39 << true;
        QTest::newRow("above the limit") << u"04"_s << 1328.39 << true;
        QTest::newRow("a part") << u"04"_s << 500. << false;
        QTest::newRow("nothing was due") << u"05"_s << 1328.39 << false;
    }
    void claimOfEverything()
    {
        QFETCH(QString, justificativa);
        QFETCH(double, pedido);
        const qint64 id = cria(u"02"_s, u"02"_s, u"16"_s);
        for (const char *slip : {"Da_Arrecadacao_Inv=20190617, Va_Total_GPS=828.39",
                                 "Da_Arrecadacao_Inv=20190617, Va_Total_GPS=500"})
            Insere(u"CONTRIB_PREV_GPS"_s, id, slip);
        gBancoDados.execute(u"UPDATE %1 SET Co_Categoria_Segurado = '03', Co_Justificativa_Pedido = ?, "
                            "Va_Pedido_Restituicao_PF = ?"_s.arg(RetornaTabelaCredito()), {justificativa, pedido});
        VerificaFicha(u"115"_s);
        QTEST(ExisteRegistro(u"ERRO_PENDENCIA"_s, u"Nu_Mensagem = '1150175'"_s), "avisa");
    }

    // The number of who withheld a contribution may come from the clipboard, as a whole.
    void pastedNumber()
    {
        cria(u"02"_s, u"02"_s, u"16"_s);
        Uso form = Uso::abre(u"117"_s);
        form.clica(u"cmdIncluir"_s);
        const Field &number = form.janela<FichaForm>().campo(u"Nu_CNPJ_CEI"_s);
        for (const QString &text : {u"11222333000181"_s, u"1122233300018"_s}) {
            QApplication::clipboard()->setText(text);
            QTest::keyClick(number.editor(), Qt::Key_V, Qt::ControlModifier);
            QCOMPARE(number.value().toString(), u"11222333000181"_s);
        }
    }

    // The correction of a document claims no slip that was paid after it.
    void paidSinceTheRectifiedDocument()
    {
        for (const auto &[credit, tooMuch] : {std::pair{900, false}, {2700, true}}) {
            const qint64 id = NovoDocumento(
                {{u"Co_Tipo_Credito"_s, u"16"_s}, {u"In_Retificadora"_s, 1},
                 {u"Nu_KELTA_Retificado"_s, NumeroDocumentoEntregue(u"11222333000181"_s, u"100820"_s, 3, 16)}},
                {{u"Va_Orig_Cred_Inicial"_s, credit}});
            Insere(u"CONTRIB_PREV_GPS"_s, id, "Da_Arrecadacao_Inv=20200810, Va_Total_GPS=900");
            Insere(u"CONTRIB_PREV_GPS"_s, id, "Da_Arrecadacao_Inv=20200811, Va_Total_GPS=1800");
            gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
            VerificaFicha(u"115"_s);
            QCOMPARE(ExisteRegistro(u"ERRO_PENDENCIA"_s, u"Nu_Mensagem = '1150210'"_s), tooMuch);
        }
    }

    // Persons with employers have no payment slips: neither is added nor are there any when the category changes.
    void slipsByCategory()
    {
        const qint64 id = cria(u"02"_s, u"02"_s, u"16"_s);
        const auto choose = [](const QString &category) {
            Uso form = Uso::abre(u"115"_s);
            form.escolhe(u"cboCo_Categoria_Segurado"_s, category);
            form.janela<FichaForm>().guarda();
            return form.texto(u"cboCo_Categoria_Segurado"_s);
        };
        QCOMPARE(choose(u"Empregado"_s), u"Empregado"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        Uso slips = Uso::abre(u"116"_s);
        slips.clica(u"cmdIncluir"_s);
        QCOMPARE(slips.janela<FichaForm>().estado(), FichaForm::Grade);
        QCOMPARE(choose(u"Facultativo"_s), u"Facultativo"_s);
        Insere(u"CONTRIB_PREV_GPS"_s, id, "N=1");
        MessageBox::setNextAnswer(MessageBox::Ok);
        QCOMPARE(choose(u"Empregado"_s), u"Facultativo"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QCOMPARE(Uso::abre(u"115"_s).escolhe(u"cboCo_Categoria_Segurado"_s, u"Contribuinte Individual"_s)
                     .escolhe(u"cboCo_Categoria_Segurado"_s, u"Empregado"_s).texto(u"cboCo_Categoria_Segurado"_s),
                 u"Contribuinte Individual"_s);
        MessageBox::takeShown();
    }
};

QTEST_MAIN(TestPrevidencia)
#include "test_previdencia.moc"
