#include "document/NovoDocumentoValido.h"
#include "support/Caminho.h"

#include "app/MDIZUNKELTA.h"
#include "app/navegacao.h"
#include "credits/piscofins_efd/piscofins_efd.h"
#include "entry/GradeDetalhe.h"
#include "entry/credito_utilizado.h"
#include "framework/dicionario.h"
#include "verification/verificacao.h"

// Credits of PIS/Pasep and Cofins from the digital bookkeeping
class TestPisCofinsEFD : public QObject {
    Q_OBJECT
    // A refund of credit 18 for the last quarter of 2020, or a declaration: of 19 for 02/2021, of 22 for that quarter
    static void document(const QString &credito, const char *colunas = "")
    {
        const bool monthly = credito == u"19";
        QVariantMap credit = Valores(monthly ? "Co_Periodo_Credito=02, In_Trimestre=1, In_Mes=02, In_Ano=2021"
                                             : "Co_Periodo_Credito=01, In_Trimestre=4, In_Ano=2020");
        credit.insert(Valores("Co_Forma_Tributacao=01, In_Suspensao_PISPASEPCOFINS=0, In_Exportacao_Periodo=1, "
                              "In_Pessoa_Juridica_Comercial=1"));
        credit.insert(Valores(colunas));
        credit[u"Co_Tipo_Credito"_s] = credito;
        NovoDocumento({{u"Co_Tipo_Credito"_s, credito}, {u"Co_Tipo_Documento"_s, credito == u"18" ? u"01"_s : u"03"_s},
                       {u"Nu_Perfil"_s, credito == u"18" ? u"11180"_s : monthly ? u"13198"_s : u"13220"_s}}, credit);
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
        row("19, declaration", "decl|cofins não-cumulativa a partir de 2014 - exc|n|||||lucro real|m|1|2021|f| ",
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
            compensation.escolhe(u"cboIn_Mes_Apuracao"_s, u"Dezembro"_s);
        if (CreditoEmbalagens())        // a declaration has used it after its quarter
            compensation.digita(u"TDBMNu_Kelta"_s, ficha == 185 ? u"123456789010022113221048"_s
                                                                : u"123456789010022113231000"_s);
        else
            compensation.digita(u"TDBMNu_Processo"_s, u"10166123456201926"_s);
        compensation.digita(u"TDBNVa_Compensado"_s, u"300"_s).clica(u"cmdOk"_s);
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
    // A credit that a process holds has no list: its amounts are typed.
    void roadOfAKnownCredit()
    {
        Caminho road;
        road.cria(u"pessoa j|11222333000181|15032021|demais pessoas|decl|"
                  "pis/pasep não-cumulativo a partir de 2014 - emb|n|| |10166123456201926|declaração||"
                  "lucro real|4|2020| "_s.split(u'|'));
        Uso credit = road.ficha("185")
            .escolhe(u"cboIn_Pessoa_Juridica_Comercial"_s, u"Sim"_s)
            .escolhe(u"cboIn_Suspensao_PISPASEPCOFINS"_s, u"Não"_s)
            .digita(u"TDBNVa_Credito"_s, u"1000"_s).digita(u"TDBNVa_Credito_Data_Transmissao"_s, u"800"_s);
        road.debito("055", u"2362"_s, u"450"_s);
        QCOMPARE(amounts("Va_Credito Va_Saldo_Credito", "185"), u"1.000,00 350,00"_s);
        QCOMPARE(road.grava().comId("S85").size(), 1);
        // The warning that it can't be whole hides no error.
        road.ficha("185").digita(u"TDBNVa_Credito"_s, u"400"_s).digita(u"TDBNVa_Credito_Data_Transmissao"_s, u"400"_s);
        QCOMPARE(road.pendencias(), QStringList({u"1790360"_s, u"1790340"_s}));
    }

    void everyRowCountsUpToTheCredit()
    {
        Banco database;
        document(u"18"_s);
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

    // The navigation names the credit whose lists are opened, also in a document that was just opened.
    void theCreditWorkedOnStays()
    {
        Caminho road;
        MDIZUNKELTA &window = road.janela();
        document(u"18"_s);
        for (const char *credit : {"Co_Tipo_Credito=18, Co_Credito_Apurado=30101",
                                   "Co_Tipo_Credito=18, Co_Credito_Apurado=30201"})
            Insere(TabelaEFD(CreditoApurado), gDeclaracao.Id_Declaracao, credit);
        const auto named = [&](const QString &code) {
            const QList<QTreeWidget *> trees = window.findChildren<QTreeWidget *>();
            return std::ranges::any_of(trees, [&](const QTreeWidget *tree) {
                return !tree->findItems(code, Qt::MatchStartsWith | Qt::MatchRecursive).isEmpty();
            });
        };
        window.ExibeDocumentoAberto({gDeclaracao.Id_Declaracao});
        QVERIFY(named(u"301-"_s));
        window.vaiPara({gDeclaracao.Id_Declaracao, u"173"_s});
        QTest::keyClick(window.focusWidget(), Qt::Key_Down);
        window.vaiPara({gDeclaracao.Id_Declaracao, u"171"_s});
        window.vaiPara({gDeclaracao.Id_Declaracao, u"173"_s});
        QVERIFY(named(u"302-"_s));
    }

    void aMonthWithoutCreditShowsZero()
    {
        Banco database;
        document(u"18"_s);
        assess(Uso::abre(u"173"_s), u"301"_s);
        detail(Uso::abre(u"174"_s), {u"10"_s, u"0"_s, u"10"_s});
        QCOMPARE(Uso::abre(u"174"_s).janela<GradeDetalhe>().grade().footer(3), u"0,00"_s);
    }

    // A third of each month's balance is transferred; the request is the sum of what the months show.
    void sharesAreRoundedByMonth()
    {
        Banco database;
        document(u"18"_s, "In_Credito_Sucedida=1, Co_Evento_Sucedida=05, Da_Evento_Sucedida=15122020");
        assess(Uso::abre(u"173"_s), u"301"_s, u"33,33"_s);
        detail(Uso::abre(u"174"_s), {u"10"_s, u"10"_s, u"10"_s});
        QCOMPARE(amounts("Va_Credito Va_Credito_Sucessora Va_Pedido_Ressarcimento", "171"), u"30,00 9,99 9,99"_s);
        QCOMPARE(amounts("Va_Saldo_Passivel_Evento_Mes3 Va_Credito_Utilizado_Total", "177"), u"3,33 9,99"_s);
    }

    void verification_data()
    {
        // A document, the rows of its fichas, each below the credit assessed before it, and the issues
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QByteArray>("colunas");
        QTest::addColumn<QStringList>("linhas");
        QTest::addColumn<QString>("pendencias");
        const auto row = [](const char *name, const char *credit, const QStringList &rows, const char *issues,
                            const char *columns = "") {
            QTest::newRow(name) << QString::fromLatin1(credit) << QByteArray(columns) << rows
                                << QString::fromLatin1(issues);
        };
        const QString month = u"In_Mes_Apuracao=02, In_Ano_Apuracao=2021, "_s,
                      credit = u"180 Co_Credito_Apurado=30101"_s,
                      detail = u"181 Co_Base_Legal_Credito=001, Va_Credito_Mes1=100, Va_Total_Credito=100"_s,
                      deduction = u"182 "_s + month + u"Va_Deducao=1, In_Ano_Utilizacao=2021, In_Mes_Utilizacao="_s,
                      offset = u"183 "_s + month + u"Va_Compensado=1, "_s,
                      process = offset + u"Nu_Processo=10166123456201926"_s;
        row("nothing assessed", "19", {}, "179:1720010 180:1730040");
        row("no detail", "19", {credit, u"180 Co_Credito_Apurado=30201"_s},
            "179:1720010 182:1750010 183:1760010 184:1770020 182:1750010 183:1760010 184:1770020 181:1730040");
        row("complete", "19", {credit, detail, deduction + u"02"_s, process}, "");
        row("repeated code", "19", {credit, detail, credit, detail}, "180:1730030 180:1730030");
        row("declaration of the same credit", "19",
            {credit, detail, deduction + u"02"_s, offset + u"Nu_KELTA=123456789015032113191038"_s}, "");
        for (const auto &[name, number] : {std::pair("declaration of the month itself", u"123456789028022113191007"_s),
                                           {"declaration of the next day", u"123456789016032113191009"_s}})
            row(name, "19", {credit, detail, deduction + u"02"_s, offset + u"Nu_KELTA="_s + number}, "183:0730085");
        const QString use = u"190 In_Ano_Apuracao=2020, Va_Compensado=1, Nu_KELTA=123456789010022113221048, "
                             "In_Mes_Apuracao="_s;
        const QStringList packed = {u"187 Co_Credito_Apurado=20501"_s, u"188 Co_Base_Legal_Credito=003, "
            "Va_Credito_Mes1=10, Va_Credito_Mes3=10, Va_Total_Credito=20"_s, use + u"10"_s};
        row("declaration that used two months", "22",
            packed + QStringList{use + u"12, No_MesAno_Apuracao_Inv=202012"_s}, "189:1750010");
        row("declaration twice for a month", "22", packed + QStringList{use + u"10"_s},
            "189:1750010 190:0730060 190:0730060");
        row("not admitted", "19", {u"180 Co_Credito_Apurado=20101"_s, detail, deduction + u"02"_s, process},
            "180:1730050");
        row("deducted after the transmission", "19", {credit, detail, deduction + u"03"_s, process}, "182:1750005");
        row("declaration of another credit", "19",
            {credit, detail, deduction + u"02"_s, offset + u"Nu_KELTA=123456789015032113041060"_s}, "183:0730080");
        row("more than the balance", "19",
            {credit, detail, deduction + u"02"_s, process, u"184 Va_Credito_Utilizado_Mes1=98.01"_s},
            "179:1720020 184:1770030");
        row("more than nothing", "19", {credit, detail, u"182 "_s + month + u"Va_Deducao=100, In_Ano_Utilizacao=2021, "
             "In_Mes_Utilizacao=02"_s, u"184 Va_Credito_Utilizado_Mes1=1"_s},
            "179:1720010 183:1760010 184:1770020 184:1770030");
        const QStringList packaging =
            {u"187 Co_Credito_Apurado=20501"_s,
             u"188 Co_Base_Legal_Credito=003, Va_Credito_Mes1=10, Va_Credito_Mes3=100, Va_Total_Credito=110"_s,
             u"189 In_Mes_Apuracao=10, In_Ano_Apuracao=2020, In_Mes_Utilizacao=10, In_Ano_Utilizacao=2020, "
             "Va_Deducao=11"_s,
             u"191 Va_Credito_Utilizado_Mes2=1"_s};
        const char more[] = "186:1720020 190:1760010 191:1770040 191:1770055 191:1770055";
        row("more than a month's balance", "22", packaging, more);
        row("the same of a merged company", "22", packaging, more,
            "In_Credito_Sucedida=1, Co_Evento_Sucedida=03, Da_Evento_Sucedida=15012021");
        row("after the succession", "18",
            {u"173 Co_Credito_Apurado=30101, Va_Percentual_Transferido=100"_s,
             u"174 Co_Base_Legal_Credito=001, Va_Credito_Mes1=10, Va_Credito_Mes2=10, Va_Credito_Mes3=10, "
             "Va_Total_Credito=30"_s}, "174:1740065 175:1750010 176:1760010",
            "In_Credito_Sucedida=1, Co_Evento_Sucedida=05, Da_Evento_Sucedida=15112020, Va_Percentual_Sucedida=100");
        row("before its legal basis", "18",
            {u"173 Co_Credito_Apurado=10201"_s,
             u"174 Co_Base_Legal_Credito=010, Va_Credito_Mes2=10, Va_Credito_Mes3=10, Va_Total_Credito=20"_s},
            "174:1740060 175:1750010 176:1760010", "In_Trimestre=1, In_Ano=2015");
        row("before its legal basis and after the succession", "18",
            {u"173 Co_Credito_Apurado=10201, Va_Percentual_Transferido=100"_s,
             u"174 Co_Base_Legal_Credito=010, Va_Credito_Mes1=10, Va_Credito_Mes3=10, Va_Total_Credito=20"_s},
            "173:1730027 174:1740060 174:1740065 175:1750010 176:1760010",
            "In_Trimestre=1, In_Ano=2015, In_Credito_Sucedida=1, Co_Evento_Sucedida=01, Da_Evento_Sucedida=15012015, "
            "Va_Percentual_Sucedida=99.99");
    }
    void verification()
    {
        QFETCH(QString, credito);
        QFETCH(QByteArray, colunas);
        QFETCH(QStringList, linhas);
        Banco database;
        document(credito, colunas.constData());
        qint64 parent = 0;
        for (const QString &line : linhas) {
            const QString ficha = line.left(3);
            QVariantMap row = Valores(line.mid(4).toUtf8().constData());
            row[u"Id_Declaracao"_s] = gDeclaracao.Id_Declaracao;
            const bool child = !row.contains(u"Co_Credito_Apurado"_s);
            if (child)
                row[u"Id_Sequencia_PAI"_s] = parent;
            const qint64 key = Insere(DicionarioFicha(ficha).No_Tabela, row);
            parent = child ? parent : key;
        }
        AtualizaCreditoUtilizado();
        QStringList found;
        for (const QString &ficha : FichasDocumento())
            if (DicionarioFicha(ficha).Nu_Pasta == 2)
                VerificaFicha(ficha);
        for (Query row(u"SELECT Nu_Ficha || ':' || Nu_Mensagem FROM ERRO_PENDENCIA ORDER BY rowid"_s); row.next();)
            found.append(row.value(0).toString());
        QTEST(found.join(u' '), "pendencias");
    }

    // A document that rectifies one of 15/03/2021 tells the use until then. What was corrected since still counts.
    void useBeforeTheRectifiedDocument_data()
    {
        QTest::addColumn<QStringList>("declaracoes");       // day and kind
        QTest::addColumn<QString>("codigos");
        QTest::newRow("earlier") << QStringList{u"120321 3"_s} << QString();
        QTest::newRow("the rectified one") << QStringList{u"150321 3"_s} << u"0780085"_s;
        QTest::newRow("later") << QStringList{u"180321 3"_s} << u"0780085"_s;
        QTest::newRow("corrected since") << QStringList{u"180321 7"_s} << u"0780087"_s;
        QTest::newRow("earlier, and its correction") << QStringList{u"100321 3"_s, u"120321 7"_s} << u"0780095"_s;
    }
    void useBeforeTheRectifiedDocument()
    {
        QFETCH(QStringList, declaracoes);
        const Banco database;
        const auto number = [](const QString &declaration) {
            return NumeroDocumentoEntregue(u"11222333000181"_s, declaration.left(6), declaration.right(1).toInt(), 9);
        };
        NovoDocumento({{u"Co_Tipo_Credito"_s, u"09"_s}, {u"In_Retificadora"_s, 1},
                       {u"Nu_KELTA_Retificado"_s, number(u"150321 3"_s)},
                       {u"Da_Transmissao_Declaracao"_s, u"15042021"_s}},
                      Valores("Co_Periodo_Credito=02, In_Trimestre=1, In_Mes=02, In_Ano=2021"));
        for (const QString &declaration : declaracoes) {
            QVariantMap row = Valores("In_Mes_Apuracao=02, In_Ano_Apuracao=2021, Va_Compensado=1");
            row.insert({{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"Nu_KELTA"_s, number(declaration)}});
            Insere(DicionarioFicha(u"078"_s).No_Tabela, row);
        }
        VerificaFicha(u"078"_s);
        QTEST(gBancoDados.value(u"SELECT ifnull(group_concat(Nu_Mensagem, ' '), '') FROM ERRO_PENDENCIA"_s).toString(),
              "codigos");
    }
};

QTEST_MAIN(TestPisCofinsEFD)
#include "test_piscofins_efd.moc"
