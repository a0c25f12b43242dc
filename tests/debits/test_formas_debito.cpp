#include "debits/DebitoForm.h"
#include "framework/consultas.h"
#include "framework/mensagens.h"
#include "support/Uso.h"
#include "verification/debitos.h"

#include <QAbstractButton>
#include <QComboBox>

// Enters debits through the form of each tax group, with keys and clicks.
class TestFormasDebito : public QObject {
    Q_OBJECT
    Banco m_banco;

    static Uso abre(const QString &grupo, const QString &ficha)
    {
        gGrupoTributo = grupo;
        return Uso::abre<DebitoForm>(ficha);
    }
    // Steps parted by ";", each "field=text": typed, chosen by the beginning of the entry, or a click on a check box.
    static void preenche(Uso &uso, const QString &passos)
    {
        for (const QString &step : passos.split(u"; "_s)) {
            const QString name = step.section(u'=', 0, 0), text = step.section(u'=', 1);
            Field &field = uso.campo(name);
            QVERIFY2(field.isEditable() && field.isVisible(), qPrintable(name));
            if (auto *combo = qobject_cast<QComboBox *>(field.editor()))
                uso.escolhe(name, combo->itemText(combo->findText(text, Qt::MatchStartsWith)));
            else if (qobject_cast<QAbstractButton *>(field.editor()))
                QTest::mouseClick(field.editor(), Qt::LeftButton);
            else
                uso.digita(name, text);
        }
    }
    static QVariantMap ultimo()
    {
        Query row(u"SELECT * FROM DEBITO WHERE Id_Declaracao = ? ORDER BY Id_Debito DESC"_s,
                  {gDeclaracao.Id_Declaracao});
        QVariantMap columns;
        if (row.next())
            for (int i = 0; i < row.columnCount(); ++i)
                columns[QString::fromLatin1(row.columnName(i))] = row.value(i);
        return columns;
    }

private slots:
    void enters_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("steps");
        QTest::addColumn<QString>("stored");        // columns in the same form
        const QString january = u"; cboIn_Ano_Apuracao=2020; cboIn_Mes_Apuracao=Janeiro"_s;
        const QString due = u"; TDBMDa_Vencimento_Imposto=28022020"_s;
        const QString amounts = u"; TDBNVa_Principal_Debito=1000,50; TDBNVa_Multa_Debito=100"_s
                                + u"; TDBNVa_Juros_Debito=10,05"_s;
        const QString total = u"Va_Total_Debito=1110.55; "_s;
        const QString notice = u"; TDBMDa_Ciencia_AI_NL=10022020; TDBMDa_Vencimento_AI_NL=11032020"_s;

        QTest::newRow("02") << u"055"_s << u"cboCo_Receita=2362"_s + january + due + amounts
            << total + u"No_Pa=Jan. / 2020; In_Dia_Apuracao=00; In_Trimestre_Apuracao=0; Nu_CNPJ=11222333000181"_s;
        QTest::newRow("08") << u"061"_s
            << u"cboCo_Receita=2372; cboIn_Ano_Apuracao=2019; cboIn_Trimestre_Apuracao=4"_s + due
                + u"; ChkIn_Debito_Sucedida; tdbmNu_CNPJ=99888777000100; chkIn_Controle_Processo"_s
                + u"; TDBMNu_Processo=10830720012202097"_s + amounts
            << total + u"No_Pa=4º Trim. / 2019; In_Mes_Apuracao=00; Nu_CNPJ=99888777000100"_s
                + u"; Nu_Processo=10830720012202097"_s;
        QTest::newRow("01") << u"054"_s
            << u"cboCo_Receita=0211; cboIn_Ano_Apuracao=2019; TDBMDa_Vencimento_Imposto=30062020"_s + amounts
            << total + u"No_Pa=2019; Nu_CNPJ=11144477735"_s;
        QTest::newRow("06") << u"059"_s
            << u"TDBMNu_Imovel=12345679; cboCo_Receita=1070; cboIn_Ano_Apuracao=2019"_s + due + amounts
            << total + u"Nu_Imovel=12345679"_s;
        QTest::newRow("07") << u"060"_s << u"cboCo_Receita=6106; cboIn_Ano_Apuracao=2007; cboIn_Mes_Apuracao=Junho"_s
                + u"; TDBMDa_Vencimento_Imposto=20072007; TDBNVa_Receita_Acumulada=250000"_s
                + u"; TDBNVa_Percentual=5,47"_s + amounts
            << total + u"Va_Receita_Acumulada=250000; Va_Percentual=5.47"_s;
        QTest::newRow("15") << u"066"_s << u"tdbmNu_CNPJ=000262; cboCo_Receita=1068"_s + january + due + amounts
            << total + u"Nu_CNPJ=11222333000262"_s;
        QTest::newRow("18") << u"104"_s
            << u"TDBMCo_Unidade=12345679; TDBMCo_Reg_Exportacao=201234567001; cboCo_Receita=0107"_s
                + january + u"; cboIn_Dia_Apuracao=05"_s + due + amounts
            << total + u"No_Pa=5º Dia / Janeiro / 2020; Co_Unidade=12345679; Co_Reg_Exportacao=201234567001"_s;
        QTest::newRow("22") << u"137"_s
            << u"cboCo_Receita=2985-06"_s + january + u"; TDBMNu_Matricula_CEI=123456789068"_s + due + amounts
            << total + u"Nu_Matricula_CEI=123456789068"_s;
        QTest::newRow("23") << u"138"_s << u"cboCo_Receita=6147"_s + january + due + amounts
            << total + u"No_Pa=Jan. / 2020; Co_Receita=614700"_s;
        QTest::newRow("13") << u"092"_s << u"TDBMNu_Processo=10830720012202097"_s + notice
                + u"; cboCo_Receita=7051; TDBMNu_Imovel=12345679"_s + january + u"; cboIn_Dia_Apuracao=05"_s + due
                + u"; TDBNVa_Principal_Debito=2000; TDBNVa_Multa_Debito=1500; TDBNVa_Principal_Compensado=1000,50"_s
                + u"; TDBNVa_Multa_Compensado=100; TDBNVa_Juros_Compensado=10,05"_s
            << u"Va_Total_Compensado=1110.55; Va_Total_Debito=0; Nu_Imovel=12345679; Nu_AI_NL="_s;
        QTest::newRow("14") << u"093"_s
            << u"TDBNu_AI_NL=1234567890123456789"_s + notice + u"; cboCo_Receita=0381"_s + january
                + u"; cboIn_Dia_Apuracao=05; chkIn_Controle_Processo; TDBMNu_Processo=10830720012202097"_s
                + u"; TDBNVa_Principal_Debito=2000; TDBNVa_Principal_Compensado=1000,50"_s
                + u"; TDBNVa_Juros_Compensado=10,05"_s
            << u"Va_Total_Compensado=1010.55; Nu_AI_NL=1234567890123456789; Nu_Processo=10830720012202097"_s;
    }
    void enters()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, steps);
        QFETCH(QString, stored);
        const bool person = ficha == u"054";
        NovoDocumento({{u"Co_Tipo_Contribuinte"_s, person ? u"02"_s : u"01"_s},
                       {u"Nu_CPF_CNPJ"_s, person ? u"11144477735"_s : u"11222333000181"_s}});
        Uso uso = abre(QString::fromLatin1(QTest::currentDataTag()), ficha);
        uso.clica(u"cmdIncluir"_s);
        preenche(uso, steps);
        uso.clica(u"cmdOk"_s);
        const QVariantMap debit = ultimo();
        QCOMPARE(debit[u"Nu_Ordenacao_Debito"_s].toInt(), 1);
        for (const QString &column : stored.split(u"; "_s)) {
            const QString name = column.section(u'=', 0, 0);
            QCOMPARE(name + u'=' + debit[name].toString(), column);
        }

        // What the form accepts, the verification accepts.
        Verifica_Debitos();
        QCOMPARE(RetornaCampo(u"ERRO_PENDENCIA"_s, u"Nu_Mensagem || ' ' || No_Mensagem"_s), QString());

        // Only the amounts of a stored debit can be changed, and its place and period stay.
        uso.clica(u"cmdAlterar"_s);
        const bool assessment = debit[u"Va_Total_Debito"_s].toDouble() == 0;
        const QString amount = assessment ? u"TDBNVa_Principal_Compensado"_s : u"TDBNVa_Principal_Debito"_s;
        QCOMPARE(uso.foco(), amount);
        for (const char *key : {"tdbmNu_CNPJ", "cboCo_Receita", "cboIn_Ano_Apuracao", "chkIn_Controle_Processo"})
            QVERIFY(!uso.campo(QString::fromLatin1(key)).isEditable());
        uso.digita(amount, u"1000,51"_s);
        uso.clica(u"cmdOk"_s);
        for (auto column = debit.cbegin(); column != debit.cend(); ++column)
            if (!column.key().startsWith(u"Va_Principal") && !column.key().startsWith(u"Va_Total"))
                QCOMPARE(ultimo()[column.key()], *column);
        const QString total = amount.sliced(4).replace(u"Principal"_s, u"Total"_s);
        QCOMPARE(ultimo()[total].toDouble(), debit[total].toDouble() + 0.01);
    }

    // A code that changed with the years: the one of today comes first, and who needs the other learns of it.
    void yearOfAnotherCode()
    {
        NovoDocumento({{u"Da_Transmissao_Declaracao"_s, u"15032025"_s}});
        Uso uso = abre(u"06"_s, u"059"_s);
        uso.clica(u"cmdIncluir"_s).digita(u"TDBMNu_Imovel"_s, u"12345679"_s).digita(u"cboCo_Receita"_s, u"1070"_s);
        QVERIFY(uso.texto(u"cboCo_Receita"_s).startsWith(u"1070-02"));
        for (int box = 0; box < 2; ++box)
            MessageBox::setNextAnswer(MessageBox::Ok);
        uso.digita(u"cboIn_Ano_Apuracao"_s, u"2019"_s);
        QVERIFY(MessageBox::takeShown().value(0).contains(u"não está na lista"_s));
        uso.clica(u"cmdOk"_s);
        QCOMPARE(MessageBox::takeShown().value(0), u"Informe por completo o Período de Apuração do débito. "
                 "O código 1070-02 vale desde 2022, o 1070-01 vale de 1997 a 2021."_s);
    }

    // A person is offered no fine of companies, but every code that was added to the table.
    void codesOfPersons()
    {
        Insere(u"TRIBUTO"_s, Valores("Co_Receita=700000, In_Grupo_Tributo=14, In_PJ_PF=1, In_VSC=1"));
        NovoDocumento({{u"Co_Tipo_Contribuinte"_s, u"02"_s}, {u"Nu_CPF_CNPJ"_s, u"11144477735"_s}});
        Uso uso = abre(u"14"_s, u"093"_s);
        const auto *codes = qobject_cast<QComboBox *>(uso.campo(u"cboCo_Receita"_s).editor());
        QVERIFY(codes->findText(u"7000"_s, Qt::MatchStartsWith) >= 0);
        QCOMPARE(codes->findText(u"4406"_s, Qt::MatchStartsWith), -1);
        gBancoDados.execute(u"DELETE FROM TRIBUTO WHERE In_VSC = '1'"_s);
    }

    // With the tick goes the number that was begun for it.
    void boxTickedByMistake()
    {
        NovoDocumento();
        Uso uso = abre(u"02"_s, u"055"_s);
        uso.clica(u"cmdIncluir"_s).digita(u"cboCo_Receita"_s, u"2362"_s);
        for (const auto &[box, number] : {std::pair(u"chkIn_Controle_Processo"_s, u"TDBMNu_Processo"_s),
                                          {u"ChkIn_Debito_Sucedida"_s, u"tdbmNu_CNPJ"_s}}) {
            const QString before = uso.texto(number);
            const auto click = [&] {
                const Field &field = uso.campo(box);
                QTest::mouseClick(field.window()->windowHandle(), Qt::LeftButton, {},
                                  field.mapTo(&uso.janela(), field.rect().center()));
            };
            click();
            uso.tecla(number, u"123"_s);
            click();
            QVERIFY(!uso.campo(box).value().toBool());
            QCOMPARE(uso.texto(number), before);
            uso.marca(box).tecla(number, u"12"_s);
            QTest::keyClick(uso.campo(number).editor(), Qt::Key_Backtab, Qt::ShiftModifier);
            QCOMPARE(uso.foco(), box);
            uso.marca(box);
            QCOMPARE(uso.texto(number), before);
        }
    }

    void wrongDueDate()
    {
        for (const auto &[grupo, ficha, codigo] : {std::tuple(u"02"_s, u"055"_s, u"0005010"_s),
                                                   {u"18"_s, u"104"_s, u"0010250"_s}}) {
            NovoDocumento();
            Uso uso = abre(grupo, ficha);
            uso.clica(u"cmdIncluir"_s);
            MessageBox::takeShown();
            MessageBox::setNextAnswer(MessageBox::Ok);
            uso.digita(u"TDBMDa_Vencimento_Imposto"_s, u"31022020"_s);
            QCOMPARE(MessageBox::takeShown(), QStringList{TextoMensagem(codigo)});
        }
    }

    void refusedOkKeepsTheDebit()
    {
        NovoDocumento();
        Uso uso = abre(u"02"_s, u"055"_s);
        QCOMPARE(uso.foco(), u"cmdIncluir"_s);
        uso.clica(u"cmdIncluir"_s);
        preenche(uso, u"cboCo_Receita=2362; cboIn_Ano_Apuracao=2020; TDBNVa_Principal_Debito=100"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        uso.clica(u"cmdOk"_s);
        QCOMPARE(uso.foco(), u"cboIn_Mes_Apuracao"_s);
        preenche(uso, u"cboIn_Mes_Apuracao=Janeiro; TDBMDa_Vencimento_Imposto=28022020"_s);

        // The credit cannot be written: nothing is stored and nothing typed is lost.
        gBancoDados.execute(u"CREATE TRIGGER falha BEFORE UPDATE ON INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR "
                            "BEGIN SELECT RAISE(ABORT, 'disco cheio'); END"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        uso.clica(u"cmdOk"_s);
        gBancoDados.execute(u"DROP TRIGGER falha"_s);
        QVERIFY(ultimo().isEmpty());
        uso.clica(u"cmdOk"_s);
        QCOMPARE(ultimo()[u"Va_Total_Debito"_s].toDouble(), 100.0);
        QCOMPARE(ultimo()[u"Nu_Ordenacao_Debito"_s].toDouble(), 1.0);

        // Deleting the last debit leaves an empty list.
        MessageBox::setNextAnswer(MessageBox::No);
        uso.clica(u"cmdExcluir"_s);
        QVERIFY(!ultimo().isEmpty());
        MessageBox::setNextAnswer(MessageBox::Yes);
        uso.clica(u"cmdExcluir"_s);
        QVERIFY(ultimo().isEmpty());
        QCOMPARE(uso.texto(u"lblPeriodicidade"_s), QString());
        QCOMPARE(uso.foco(), u"cmdIncluir"_s);
    }

    void revenueDecidesThePeriod()
    {
        NovoDocumento();
        Uso uso = abre(u"22"_s, u"137"_s);
        uso.clica(u"cmdIncluir"_s);
        preenche(uso, u"cboCo_Receita=2985-06; cboIn_Ano_Apuracao=2015; cboIn_Mes_Apuracao=Novembro"_s);
        QVERIFY(!uso.campo(u"TDBMNu_Matricula_CEI"_s).isEditable());
        preenche(uso, u"cboIn_Mes_Apuracao=Dezembro; TDBMNu_Matricula_CEI=123456789068"_s);
        // Another code wants another period, and no registration.
        preenche(uso, u"cboCo_Receita=2985-01"_s);
        QCOMPARE(uso.texto(u"TDBMNu_Matricula_CEI"_s), QString());
        QCOMPARE(uso.texto(u"cboIn_Ano_Apuracao"_s), QString());
        QVERIFY(!uso.campo(u"cboIn_Mes_Apuracao"_s).isEditable());
        uso.clica(u"cmdCancelar"_s);
        QVERIFY(ultimo().isEmpty());
    }

    void refusedNumberStays()
    {
        NovoDocumento();
        Uso uso = abre(u"02"_s, u"055"_s);
        uso.clica(u"cmdIncluir"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        uso.digita(u"tdbmNu_CNPJ"_s, u"11222333000199"_s);
        QCOMPARE(uso.foco(), u"tdbmNu_CNPJ"_s);
        QCOMPARE(uso.texto(u"tdbmNu_CNPJ"_s), u"11.222.333/0001-99"_s);
        uso.digita(u"tdbmNu_CNPJ"_s, u"11222333000181"_s);
        QVERIFY(uso.foco() != u"tdbmNu_CNPJ"_s);
    }

    void secondDebitOfAnAssessment()
    {
        NovoDocumento();
        Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"In_Grupo_Tributo"_s, u"13"_s},
                             {u"Nu_AI_NL"_s, u"1234567890123456789"_s}, {u"Da_Ciencia_AI_NL"_s, u"10022020"_s},
                             {u"Da_Vencimento_AI_NL"_s, u"11032020"_s}});
        Uso uso = abre(u"13"_s, u"092"_s);
        uso.clica(u"cmdIncluir"_s);
        preenche(uso, u"chkIn_Controle_Processo"_s);
        QVERIFY(!uso.campo(u"TDBMDa_Ciencia_AI_NL"_s).isEditable());
        // Also after a slip in its number
        preenche(uso, u"TDBMNu_AI_NL=1234567890123456780; TDBMNu_AI_NL=1234567890123456789"_s);
        QCOMPARE(uso.texto(u"TDBMDa_Vencimento_AI_NL"_s), u"11/03/2020"_s);
        QCOMPARE(uso.foco(), u"TDBMDa_Ciencia_AI_NL"_s);
        QVERIFY(uso.campo(u"cboCo_Receita"_s).isEditable());
    }

    void totalAboveTheLimit()
    {
        NovoDocumento();
        Uso uso = abre(u"02"_s, u"055"_s);
        uso.clica(u"cmdIncluir"_s);
        uso.digita(u"TDBNVa_Principal_Debito"_s, u"999999999999,99"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        uso.digita(u"TDBNVa_Multa_Debito"_s, u"0,01"_s);
        QCOMPARE(uso.foco(), u"TDBNVa_Multa_Debito"_s);
        QCOMPARE(uso.texto(u"TDBNVa_Total_Debito"_s), u"999.999.999.999,99"_s);
    }
};

QTEST_MAIN(TestFormasDebito)
#include "test_formas_debito.moc"
