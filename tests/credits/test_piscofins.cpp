#include "support/Caminho.h"

#include "verification/verificacao.h"

namespace {

constexpr char exportacao[] = "INF_CRED_PISPASEP_COFINS_NAOCUMULATIVO_EXPORTACAO",
               mesesExportacao[] = "PISPASEP_COFINS_DET_NAOCUMULATIVO_EXPORTACAO",
               embalagens[] = "INF_CRED_PISPASEP_COFINS_EMBALAGENS",
               mesesEmbalagens[] = "PISPASEP_COFINS_DET_EMBALAGENS";

// Amounts of the one row that a document has in a table
QString amounts(const char *table, const char *columns)
{
    Query row(u"SELECT * FROM %1 WHERE Id_Declaracao = ?"_s.arg(QLatin1String(table)), {gDeclaracao.Id_Declaracao});
    QStringList found;
    for (const QByteArray &column : row.next() ? QByteArray(columns).split(' ') : QList<QByteArray>())
        found.append(row.money(column).toString());
    return found.join(u' ');
}

QString issues()
{
    return gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM ERRO_PENDENCIA"_s).toString();
}

// A new document of a company, with what is asked of its credit. It is sent in 2018, the credits are of 2013.
void cria(Caminho &road, const QString &document, const QString &credit, const QStringList &answers)
{
    road.cria(QStringList{u"pessoa j"_s, u"11222333000181"_s, u"15032018"_s, u"demais pessoas"_s, document, credit,
                          u"n"_s, u""_s} + answers);
}
// A request informs its credit for the first time; a declaration is asked where it was informed before.
const QStringList request = {u""_s, u"lucro real"_s}, declaration = {u""_s, u""_s, u""_s, u"lucro real"_s};

Uso deducao(Caminho &road, const char *ficha, const char *month, const char *used, const char *amount)
{
    return road.ficha(ficha).clica(u"cmdIncluir"_s).escolhe(u"cboIn_Mes_Apuracao"_s, QString::fromUtf8(month))
        .escolhe(u"cboIn_Mes_Utilizacao"_s, QString::fromUtf8(used)).escolhe(u"cboIn_Ano_Utilizacao"_s, u"2013"_s)
        .digita(u"TDBNVa_Deducao"_s, QLatin1String(amount)).clica(u"cmdOk"_s);
}
void entrega(Caminho &road, const QStringList &warnings, const QStringList &records)
{
    QCOMPARE(road.pendencias().join(u' '), warnings.join(u' '));
    const ArquivoLido file = road.grava();
    QCOMPARE(file.faltas, QStringList());
    for (const QString &record : records)
        QVERIFY2(!file.comId(record.toLatin1()).isEmpty(), qPrintable(record));
}

constexpr char recibo[] = "11111111111111115011118111", outroRecibo[] = "22222222222222220222227222";

} // namespace

class TestPisCofins : public QObject {
    Q_OBJECT

private slots:
    // Whoever enters or deletes a row, the months and the credit follow.
    void requestOfAQuarter()
    {
        Caminho road;
        cria(road, u"pedido de ress"_s, u"pis/pasep não-cumulativo - exp"_s,
             request + QStringList{u"4"_s, u"2013"_s, u" "_s, u" "_s, u""_s});
        road.ficha("070").digita(u"TDBNCredito(1)"_s, u"1000"_s).digita(u"TDBNCredito(2)"_s, u"2000"_s)
            .digita(u"TDBNCredito(3)"_s, u"500"_s);
        deducao(road, "072", "Novembro", "Dezembro", "150");
        road.ficha("073").clica(u"cmdIncluir"_s).escolhe(u"cboIn_Mes_Apuracao"_s, u"Dezembro"_s)
            .digita(u"TDBMNu_Processo"_s, u"108350012349568"_s).digita(u"TDBNVa_Compensado"_s, u"100"_s)
            .clica(u"cmdOk"_s);
        QCOMPARE(amounts(mesesExportacao, "Va_Parcela_Credito_Deducao_Mes2 Va_Parcela_Credito_Compensacao_Mes3 "
                         "Va_Saldo_Passiveis_Ressarcimento_Total"), u"150,00 100,00 3.250,00"_s);
        MessageBox::setNextAnswer(MessageBox::Yes);
        road.ficha("072").clica(u"cmdExcluir"_s);
        QCOMPARE(amounts(exportacao, "Va_Credito Va_Pedido_Ressarcimento"), u"3.500,00 3.400,00"_s);
        deducao(road, "072", "Novembro", "Dezembro", "150");

        road.ficha("069").escolhe(u"cboIn_Obrigada_Trimestre_EFD"_s, u"Sim"_s);
        entrega(road, {}, {u"R69"_s, u"R70"_s, u"R72"_s, u"R73"_s});
    }

    void requestWithReceipts()
    {
        Caminho road;
        cria(road, u"pedido de ress"_s, u"cofins não-cumulativa - mer"_s,
             request + QStringList{u"2"_s, u"2013"_s, u" "_s, u""_s});
        road.ficha("084").digita(u"TDBNCredito(1)"_s, u"1000"_s).digita(u"TDBNCredito(3)"_s, u"500"_s);
        deducao(road, "085", "Junho", "Junho", "50");
        Uso used = road.ficha("086");
        used.clica(u"cmdIncluir"_s);
        QCOMPARE(used.texto(u"CboIn_Trimestre_Apuracao"_s), u"2º Trimestre"_s);
        QVERIFY(!used.campo(u"CboIn_Trimestre_Apuracao"_s).isEditable());
        QVERIFY(!used.campo(u"CboIn_Ano_Apuracao"_s).isEditable());
        used.digita(u"TDBMNu_Processo"_s, u"10166123456201926"_s).digita(u"TDBNVa_Compensado"_s, u"450"_s)
            .clica(u"cmdOk"_s);

        Uso receipts = road.ficha("124");
        receipts.clica(u"cmdIncluir"_s).digita(u"TDBMNu_Estabelecimento"_s, u"000181"_s)
            .digita(u"TDBMNu_Recibo_1"_s, QLatin1String(recibo)).clica(u"cmdOk"_s);
        QCOMPARE(road.pendencias().join(u' '), u"1240105"_s);
        road.ficha("083").escolhe(u"cboIn_Obrigada_Trimestre_EFD"_s, u"Não"_s);
        QCOMPARE(road.pendencias().join(u' '), u"1240140 1240150 1240210"_s);
        receipts = road.ficha("124");
        receipts.clica(u"cmdIncluir"_s).digita(u"TDBMNu_Estabelecimento"_s, u"000262"_s)
            .digita(u"TDBMNu_Recibo_3"_s, QLatin1String(outroRecibo)).clica(u"cmdOk"_s)
            .marca(u"chkIn_PJ_Cientificada_EFD"_s);
        QCOMPARE(receipts.foco(), u"chkIn_PJ_Cientificada_EFD"_s);      // not "Incluir", which the next key would press
        entrega(road, {u"1240210"_s}, {u"R83"_s, u"R84"_s, u"R85"_s, u"R86"_s, u"S24"_s});
    }

    void declarationOfAMonth()
    {
        Caminho road;
        MessageBox::setNextAnswer(MessageBox::Ok);      // the month is of an earlier quarter
        cria(road, u"decl"_s, u"cofins não-cumulativa - exp"_s,
             declaration + QStringList{u"mensal"_s, u"4"_s, u"2013"_s, u"outubro"_s, u" "_s, u" "_s, u""_s});
        road.ficha("076").digita(u"TDBNCredito(1)"_s, u"1000"_s);
        Uso list = road.ficha("077");
        list.clica(u"cmdIncluir"_s).escolhe(u"cboIn_Mes_Utilizacao"_s, u"Outubro"_s)
            .escolhe(u"cboIn_Ano_Utilizacao"_s, u"2013"_s).digita(u"TDBNVa_Deducao"_s, u"100"_s).clica(u"cmdOk"_s);
        road.debito("055", u"2362"_s, u"300"_s);
        QCOMPARE(amounts(exportacao, "Va_Credito Va_Credito_Data_Transmissao Va_Utilizado Va_Saldo_Credito"),
                 u"1.000,00 900,00 300,00 600,00"_s);
        entrega(road, {u"0010123"_s, u"0780110"_s}, {u"R74"_s, u"R76"_s, u"R77"_s});
    }

    // The amounts of a credit that was informed before are typed.
    void declarationOfAKnownCredit()
    {
        Caminho road;
        cria(road, u"decl"_s, u"pis/pasep não-cumulativo - mer"_s,
             {u" "_s, u"10166123456201926"_s, u"pedido de ress"_s, u""_s, u""_s, u"lucro real"_s, u"4"_s,
              u"2013"_s, u" "_s, u""_s});
        road.ficha("079").digita(u"TDBNVa_Credito"_s, u"1000"_s)
            .digita(u"TDBNVa_Credito_Data_Transmissao"_s, u"800"_s);
        road.debito("055", u"2362"_s, u"300"_s);
        QCOMPARE(road.ficha("079").texto(u"TDBNVa_Saldo_Credito"_s), u"500,00"_s);
        entrega(road, {}, {u"R79"_s});
    }

    void packaging()
    {
        Caminho road;
        cria(road, u"decl"_s, u"pis/pasep emb"_s, declaration + QStringList{u"4"_s, u"2013"_s, u" "_s, u" "_s});
        for (const char *month : {"Outubro", "Dezembro"})
            road.ficha("089").clica(u"cmdIncluir"_s).escolhe(u"CboIn_Produto"_s, u"Lata para Cerveja"_s)
                .escolhe(u"CboIn_Mes_Aquisicao"_s, QLatin1String(month))
                .digita(u"tdbmNu_CNPJ_Fornecedor"_s, u"33000167000101"_s).digita(u"TDBNVa_Quantidade"_s, u"12,5"_s)
                .digita(u"TDBNVa_Credito"_s, u"500"_s).clica(u"cmdOk"_s);
        road.ficha("088").digita(u"TDBNDeducao(1)"_s, u"200"_s);
        road.ficha("090").clica(u"cmdIncluir"_s).digita(u"TDBMNu_Processo"_s, u"10166123456201926"_s)
            .digita(u"TDBNVa_Compensado"_s, u"50"_s).clica(u"cmdOk"_s);
        road.debito("055", u"2362"_s, u"300"_s);
        QCOMPARE(amounts(mesesEmbalagens, "Va_Credito_Mes3 Va_Credito_Total Va_Saldo_Passiveis_Ressarcimento_Total"),
                 u"500,00 1.000,00 750,00"_s);
        QCOMPARE(amounts(embalagens, "Va_Credito_Data_Transmissao Va_Saldo_Credito"), u"750,00 450,00"_s);
        entrega(road, {}, {u"R87"_s, u"R88"_s, u"R89"_s, u"R90"_s});
    }

    // A company that took over a part of another has that part of the credit.
    void shareOfASuccessor()
    {
        Banco banco;
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=10, Co_Tipo_Documento=01"),
            Valores("In_Trimestre=3, In_Ano=2013, In_Credito_Sucedida=1, Co_Evento_Sucedida=05, "
                    "Nu_CNPJ_Sucedida=33000167000101, Va_Percentual_Sucedida=40"));
        Insere(u"PISPASEP_COFINS_DET_NAOCUMULATIVO_MERC_INTERNO"_s, id, "Co_Tipo_Credito=10");
        Insere(u"PISPASEPCOFINS_COMPENSA_NAOCUMULATIVO_MERC_INTERNO"_s, id, "Va_Compensado=500, Co_Tipo_Credito=10");
        Uso::abre(u"080"_s).digita(u"TDBNCredito(2)"_s, u"1500,05"_s);
        const char table[] = "INF_CRED_PISPASEP_COFINS_NAOCUMULATIVOMERC_INTERNO";
        QCOMPARE(amounts(table, "Va_Credito Va_Credito_Sucessora Va_Pedido_Ressarcimento"),
                 u"1.500,05 600,02 400,02"_s);
    }

    // Cofins on exports began in February 2004: the first month of the quarter is closed, but not that of a credit of
    // February alone.
    void creditOfFebruary2004()
    {
        Banco banco;
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=09, Co_Tipo_Documento=03"),
            Valores("In_Trimestre=1, In_Ano=2004, Co_Periodo_Credito=02, In_Mes=02"));
        Insere(QLatin1String(mesesExportacao), id, "Co_Tipo_Credito=09");
        // The only open field keeps the focus.
        Uso::abre(u"076"_s).digita(u"TDBNCredito(1)"_s, u"1000"_s).digita(u"TDBNCredito(1)"_s, u"1500"_s);
        QCOMPARE(amounts(mesesExportacao, "Va_Credito_Mes1"), u"1.500,00"_s);

        // A quarter without credit is mended in its second month.
        const qint64 quarter = NovoDocumento(Valores("Co_Tipo_Credito=09, Co_Tipo_Documento=01"),
                                             Valores("In_Trimestre=1, In_Ano=2004"));
        Insere(QLatin1String(mesesExportacao), quarter, "Co_Tipo_Credito=09");
        VerificaFicha(u"075"_s);
        const Uso form = Uso::abre(u"075"_s);
        form.janela<FichaForm>().vaiPara(0, RetornaCampo(u"ERRO_PENDENCIA"_s, u"No_Campo"_s, u"1"_s));
        QCOMPARE(form.foco(), u"TDBNCredito(2)"_s);
    }

    void aTotalTooGreatKeepsTheFocus()
    {
        Banco banco;
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=08, Co_Tipo_Documento=01"),
                                        Valores("In_Trimestre=2, In_Ano=2010"));
        Insere(QLatin1String(mesesExportacao), id, "Co_Tipo_Credito=08");
        Uso form = Uso::abre(u"070"_s);
        form.digita(u"TDBNCredito(1)"_s, u"999999999999,99"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.digita(u"TDBNCredito(2)"_s, u"1"_s);
        QCOMPARE(form.foco(), u"TDBNCredito(2)"_s);
        QCOMPARE(form.texto(u"TDBNCredito(2)"_s), u"0,00"_s);
    }

    void stored_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("tabela");
        QTest::addColumn<QString>("linha");
        QTest::addColumn<QString>("codigos");
        const auto add = [](const char *name, const char *ficha, const char *credit, const char *table,
                            const QByteArray &row, const char *codes) {
            QTest::newRow(name) << QString::fromLatin1(ficha) << QString::fromLatin1(credit)
                                << QString::fromLatin1(table) << QString::fromLatin1(row) << QString::fromLatin1(codes);
        };
        const char deductions[] = "PISPASEP_COFINS_DEDUCOES_NAOCUMULATIVO_EXPORTACAO",
                   offsets[] = "PISPASEP_COFINS_COMPENSACOES_EMBALAGENS",
                   purchases[] = "PISPASEP_COFINS_AQUISICOES_EMBALAGENS_DIREITO_CRED";
        add("no deduction", "085", "11", "", "", "0851220");
        add("too early, used ahead", "077", "09", deductions, "In_Mes_Apuracao=01, In_Ano_Apuracao=2004, "
            "In_Mes_Utilizacao=04, In_Ano_Utilizacao=2021, Va_Deducao=1", "0770015 0770110");
        const char used[] = "PISPASEP_COFINS_COMPENSA_NAOCUMULATIVO_EXPORTACAO",
                   december[] = "In_Mes_Apuracao=12, In_Ano_Apuracao=2013, Va_Compensado=1, Nu_KELTA=";
        add("used after its quarter", "078", "09", used, december + "123456789031011413091033"_ba, "");
        add("used before its end", "078", "09", used, december + "123456789031121313091060"_ba, "0780085");
        add("no process", "090", "12", offsets, "In_Trimestre_Apuracao=4, In_Ano_Apuracao=2013, Va_Compensado=1",
            "0901120");
        add("use of another quarter", "098", "13", offsets, "In_Trimestre_Apuracao=3, In_Ano_Apuracao=2013, "
            "Va_Compensado=1, Nu_Processo=10166123456201926", "0980060");
        add("use of the quarter", "098", "13", offsets, "In_Trimestre_Apuracao=4, In_Ano_Apuracao=2013, "
            "Va_Compensado=1, Nu_Processo=10166123456201926", "");
        add("own supplier", "097", "13", purchases, "Co_Produto=01, In_Mes_Aquisicao=10, Va_Quantidade=1, "
            "Va_Credito=1, Nu_CNPJ_Fornecedor=11222333000181", "0970060");
        add("one month uses too much", "070", "08", mesesExportacao, "Va_Credito_Mes1=900, Va_Credito_Mes2=100, "
            "Va_Parcela_Credito_Deducao_Mes2=70, Va_Parcela_Credito_Compensacao_Mes2=31, Va_Credito_Total=1000, "
            "Va_Saldo_Passiveis_Ressarcimento_Total=899", "0700110");
        add("nothing left", "080", "10", "PISPASEP_COFINS_DET_NAOCUMULATIVO_MERC_INTERNO", "Va_Credito_Total=1",
            "0801405");
        add("nothing left or deducted", "096", "13", mesesEmbalagens, "Va_Credito_Total=1", "0960130 0960100");
    }
    void stored()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, credito);
        QFETCH(QString, tabela);
        QFETCH(QString, linha);
        Banco banco;
        const QString document = credito > u"11" ? u"03"_s : u"01"_s;
        const qint64 id = NovoDocumento({{u"Co_Tipo_Credito"_s, credito}, {u"Co_Tipo_Documento"_s, document}},
                                        Valores("In_Trimestre=4, In_Ano=2013"));
        if (!tabela.isEmpty())
            Insere(tabela, id, qPrintable(linha));
        VerificaFicha(ficha);
        QTEST(issues(), "codigos");
    }

    void receipts_data()
    {
        QTest::addColumn<QStringList>("recibos");
        QTest::addColumn<QString>("codigo");
        const QString one = QLatin1String(recibo), other = QLatin1String(outroRecibo);
        QTest::newRow("none") << QStringList{u""_s, u""_s, u""_s} << u"1190050"_s;
        QTest::newRow("second only") << QStringList{u""_s, one, u""_s} << QString();
        QTest::newRow("second missing") << QStringList{one, u""_s, other} << u"1190090"_s;
        QTest::newRow("twice") << QStringList{one, u""_s, one} << u"1190085"_s;
        QTest::newRow("known in another month") << QStringList{QString(39, u'0') + u"19"_s, u""_s, u""_s}
                                                << u"1190085"_s;
        QTest::newRow("check digit") << QStringList{QString(39, u'0') + u"18"_s, u""_s, u""_s} << u"1190030"_s;
        QTest::newRow("zeros") << QStringList{QString(26, u'0'), u""_s, u""_s} << u"1190030"_s;
        QTest::newRow("digits 17 and 18") << QStringList{u"11111111111111115111118111"_s, u""_s, u""_s} << u"1190160"_s;
    }
    void receipts()
    {
        QFETCH(QStringList, recibos);
        Banco banco;
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=08, Co_Tipo_Documento=01"),
                                        Valores("In_Trimestre=1, In_Ano=2009"));
        Insere(u"PISPASEP_COFINS_EFD_ZUN_EXPORTACAO"_s, id, "Nu_CNPJ_Estabelecimento=11222333000181, "
               "Co_Tipo_Credito=08, Nu_Recibo_2=00000000000000000000000000000000000000019");
        gFicha = u"119"_s;
        Recordset row({u"PISPASEP_COFINS_EFD_ZUN_EXPORTACAO"_s, u"0"_s, {}, {}});
        row.addNew();
        row.setValue("Nu_CNPJ_Estabelecimento", u"11222333000181"_s);
        for (int i = 0; i < 3; ++i)
            row.setValue("Nu_Recibo_" + QByteArray::number(i + 1), recibos[i]);
        QString found;
        for (Regras rules : RegrasDaFicha(gFicha))
            if (const Regra *failure = PrimeiraFalha(rules, row))
                found = CodigoDaFalha(*failure, row, gFicha);
        QTEST(found, "codigo");
    }

    // Each answer about the bookkeeping opens the next question, and takes the answers below it back.
    void questions()
    {
        Banco banco;
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=08, Co_Tipo_Documento=01"),
                                        Valores("In_Trimestre=2, In_Ano=2011"));
        Insere(QLatin1String(mesesExportacao), id, "Co_Tipo_Credito=08");
        Uso form = Uso::abre(u"069"_s);
        QVERIFY(!form.campo(u"chkIn_SPED_EFD"_s).isEditable());
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.marca(u"chkIn_Obrigada_EFD"_s).marca(u"chkIn_Houve_Entrega_EFD"_s).marca(u"chkIn_SPED_EFD"_s);
        QCOMPARE(MessageBox::takeShown().size(), 1);
        form.escolhe(u"cboIn_Obrigada_Trimestre_EFD"_s, u"Sim"_s);
        QVERIFY(form.janela<FichaForm>().guarda());
        QCOMPARE(gCredito.PISPASEPCofins.In_Obrigada_Trimestre_EFD.texto(), u"1"_s);
        QCOMPARE(gCredito.PISPASEPCofins.In_Obrigada_EFD + gCredito.PISPASEPCofins.In_Houve_Entrega_EFD
                     + gCredito.PISPASEPCofins.In_SPED_EFD, u"000"_s);
        QVERIFY(!form.campo(u"chkIn_Obrigada_EFD"_s).isEditable());
    }
};

QTEST_MAIN(TestPisCofins)
#include "test_piscofins.moc"
