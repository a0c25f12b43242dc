#include "support/Caminho.h"

#include "framework/dicionario.h"

// Credits of PIS/Pasep and Cofins from the digital bookkeeping
class TestPisCofinsEFD : public QObject {
    Q_OBJECT
    static void refund(const char *credito = "")
    {
        NovoDocumento(Valores("Co_Tipo_Documento=01, Co_Tipo_Credito=18, Nu_Perfil=11180"),
                      Valores(("Co_Tipo_Credito=18, Co_Forma_Tributacao=01, Co_Periodo_Credito=01, In_Trimestre=4, "
                               "In_Ano=2020, In_Suspensao_PISPASEPCOFINS=0, In_Exportacao_Periodo=1"
                               + QByteArray(credito)).constData()));
    }
    static void assess(Uso form, const QString &codigo, const QString &percentual = {})
    {
        form.clica(u"cmdIncluir"_s);
        auto *codes = qobject_cast<QComboBox *>(form.campo(u"cboCo_Credito_Apurado"_s).editor());
        form.escolhe(u"cboCo_Credito_Apurado"_s, codes->itemText(codes->findText(codigo, Qt::MatchStartsWith)));
        if (!percentual.isEmpty())
            form.digita(u"TDBPerTransferido"_s, percentual);
        form.clica(u"cmdOk"_s);
    }
    static void detail(Uso form, const QStringList &months)
    {
        form.clica(u"cmdIncluir"_s);
        auto *bases = qobject_cast<QComboBox *>(form.campo(u"cboCo_Base_Legal_Credito"_s).editor());
        form.escolhe(u"cboCo_Base_Legal_Credito"_s, bases->itemText(0));
        for (int i = 0; i < months.size(); ++i)
            form.digita(u"TDBNVa_Credito_Mes(%1)"_s.arg(i + 1), months[i]);
        form.clica(u"cmdOk"_s);
    }
    // Amounts of the credit's row, or of another table of the document
    static QString amounts(const char *colunas, const char *ficha)
    {
        QStringList texts;
        Query row(u"SELECT * FROM %1 WHERE Id_Declaracao = ? ORDER BY rowid"_s
                      .arg(DicionarioFicha(QString::fromLatin1(ficha)).No_Tabela), {gDeclaracao.Id_Declaracao});
        while (row.next())
            for (const QByteArray &column : QByteArray(colunas).split(' '))
                texts.append(row.money(column).toString());
        return texts.join(u' ');
    }

private slots:
    void road_data()
    {
        // What is typed in the new-document dialog, the first ficha of the credit, a code and the months of its period
        QTest::addColumn<QString>("dialogo");
        QTest::addColumn<int>("ficha");
        QTest::addColumn<QString>("credito");
        QTest::addColumn<int>("meses");
        const auto row = [](const char *name, const char *dialog, int ficha, const char *code, int months) {
            QTest::newRow(name) << u"pessoa j|11222333000181|15032021|demais pessoas|"_s + QString::fromUtf8(dialog)
                                << ficha << QString::fromLatin1(code) << months;
        };
        row("18, refund", "pedido de ress|pis/pasep não-cumulativo a partir de 2014 - exc|n|||lucro real|4|2020| ",
            171, "301", 3);
        row("19, declaration", "decl|cofins não-cumulativa a partir de 2014 - exc|n|||||lucro real|m|1|f|2021| ",
            178, "301", 1);
        row("22", "decl|pis/pasep não-cumulativo a partir de 2014 - emb|n||||lucro real|4|2020| ", 185, "205", 3);
        row("23", "decl|cofins não-cumulativa a partir de 2014 - emb|n||||lucro real|4|2020| ", 192, "205", 3);
    }
    void road()
    {
        QFETCH(QString, dialogo);
        QFETCH(int, ficha);
        QFETCH(QString, credito);
        QFETCH(int, meses);
        Caminho road;
        road.cria(dialogo.split(u'|'));
        const auto open = [&](int offset) { return road.ficha(QByteArray::number(ficha + offset).constData()); };
        open(0).escolhe(u"cboIn_Suspensao_PISPASEPCOFINS"_s, u"Não"_s)
            .escolhe(ficha < 185 ? u"cboIn_Exportacao_Periodo"_s : u"cboIn_Pessoa_Juridica_Comercial"_s, u"Sim"_s);
        assess(open(2), credito);
        detail(open(3), QStringList(meses, u"1000,10"_s));
        Uso deduction = open(4).clica(u"cmdIncluir"_s);
        if (meses > 1)
            deduction.escolhe(u"cboIn_Mes_Apuracao"_s, u"Outubro"_s);
        deduction.escolhe(u"cboIn_Mes_Utilizacao"_s, meses > 1 ? u"Novembro"_s : u"Fevereiro"_s)
            .escolhe(u"cboIn_Ano_Utilizacao"_s, meses > 1 ? u"2020"_s : u"2021"_s)
            .digita(u"TDBNVa_Deducao"_s, u"200,10"_s).clica(u"cmdOk"_s);
        Uso compensation = open(5).clica(u"cmdIncluir"_s);
        if (meses > 1)
            compensation.escolhe(u"cboIn_Mes_Apuracao"_s, u"Outubro"_s);
        compensation.digita(u"TDBMNu_Processo"_s, u"10166123456201926"_s).digita(u"TDBNVa_Compensado"_s, u"300"_s)
            .clica(u"cmdOk"_s);
        if (gDeclaracao.declaracaoCompensacao()) {
            open(6).digita(u"TDBNCreditoUtilizado(1)"_s, u"450"_s);
            road.debito("055", u"2362"_s, u"450"_s);
        }
        QCOMPARE(road.pendencias().join(u' '), QString());
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
        for (int offset = 0; offset < 7; ++offset)
            QCOMPARE(file.comId("S" + QByteArray::number(ficha + offset - 100)).size(), 1);
    }
    void everyRowCountsUpToTheCredit()
    {
        Banco database;
        refund();
        assess(Uso::abre(u"173"_s), u"302"_s);
        assess(Uso::abre(u"173"_s), u"301"_s);
        detail(Uso::abre(u"174"_s), {u"100"_s, u"200,10"_s, u"300"_s});
        QCOMPARE(amounts("Va_Credito Va_Pedido_Ressarcimento", "171"), u"600,10 600,10"_s);

        Uso uses = Uso::abre(u"175"_s);
        uses.clica(u"cmdIncluir"_s).escolhe(u"cboIn_Mes_Apuracao"_s, u"Novembro"_s)
            .escolhe(u"cboIn_Mes_Utilizacao"_s, u"Outubro"_s).escolhe(u"cboIn_Ano_Utilizacao"_s, u"2020"_s)
            .digita(u"TDBNVa_Deducao"_s, u"50,10"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);      // used before it was assessed
        uses.clica(u"cmdOk"_s);
        QCOMPARE(uses.foco(), u"cboIn_Mes_Apuracao"_s);
        uses.escolhe(u"cboIn_Mes_Utilizacao"_s, u"Dezembro"_s).clica(u"cmdOk"_s);
        QCOMPARE(amounts("Va_Saldo_Passivel_Mes2 Va_Credito_Utilizado_Total", "177"), u"0,00 0,00 150,00 550,00"_s);
        QCOMPARE(amounts("N Va_Total_Deducao Va_Total_Saldo_Credito", "172"), u"2,00 0,00 0,00 1,00 50,10 550,00"_s);
        QCOMPARE(amounts("Va_Credito Va_Pedido_Ressarcimento", "171"), u"600,10 550,00"_s);

        MessageBox::setNextAnswer(MessageBox::Yes);
        uses.clica(u"cmdExcluir"_s);
        QCOMPARE(amounts("Va_Pedido_Ressarcimento", "171"), u"600,10"_s);
        Uso credits = Uso::abre(u"173"_s);
        MessageBox::setNextAnswer(MessageBox::Yes);
        credits.clica(u"cmdExcluir"_s);
        QCOMPARE(amounts("Va_Credito Va_Pedido_Ressarcimento", "171"), u"0,00 0,00"_s);
    }
};

QTEST_MAIN(TestPisCofinsEFD)
#include "test_piscofins_efd.moc"
