#include "debits/formas_debito.h"
#include "debits/regras_debito.h"
#include "framework/consultas.h"
#include "platform/data/Recordset.h"
#include "support/Banco.h"
#include "verification/debitos.h"

// What the form of a debit says to a row, and what the verification says once the row is stored.
class TestRegrasDebito : public QObject {
    Q_OBJECT
    Banco m_banco;

    // "In_Mes_Apuracao=12 Nu_CNPJ="
    static QVariantMap columns(const QString &text)
    {
        QVariantMap map;
        for (const QString &pair : text.split(u' ', Qt::SkipEmptyParts))
            map[pair.section(u'=', 0, 0)] = pair.section(u'=', 1);
        return map;
    }
    // A debit of the group without fault, in the document of NovoDocumento.
    static QVariantMap debit(const QString &group)
    {
        static const QHash<QString, QString> groups = {
            {u"01"_s, u"Co_Receita=019001 In_Periodicidade=M In_Mes_Apuracao=02 Nu_CNPJ=52998224725"_s},
            {u"02"_s, u"Co_Receita=022001 In_Periodicidade=T In_Ano_Apuracao=2020 In_Trimestre_Apuracao=4"_s},
            {u"03"_s, u"Co_Receita=058806 In_Periodicidade=M In_Mes_Apuracao=02"_s},
            {u"05"_s, u"Co_Receita=115002 In_Periodicidade=M In_Mes_Apuracao=02"_s},
            {u"06"_s, u"Co_Receita=107001 In_Periodicidade=A Nu_Imovel=12345679"_s},
            {u"07"_s, u"Co_Receita=610601 In_Periodicidade=M In_Mes_Apuracao=06 In_Ano_Apuracao=2007 "
                       "Va_Receita_Acumulada=5000 Va_Percentual=3 Da_Vencimento_Imposto=20072007 Va_Multa_Debito=1"_s},
            {u"09"_s, u"Co_Receita=388500 In_Periodicidade=M In_Mes_Apuracao=11 In_Ano_Apuracao=1995 "
                       "Da_Vencimento_Imposto=15121995 Va_Multa_Debito=1"_s},
            {u"13"_s, u"Co_Receita=014800 In_Periodicidade=F In_Mes_Apuracao=02 In_Dia_Apuracao=05 "
                       "In_Controle_Processo=1 Nu_Processo=10720123456201560 Da_Ciencia_AI_NL=01032021 "
                       "Da_Vencimento_AI_NL=31032021 Va_Multa_Debito=75 Va_Principal_Compensado=100 "
                       "Va_Total_Compensado=100 Va_Total_Debito=0"_s},
            {u"14"_s, u"Co_Receita=038100 In_Periodicidade=F In_Mes_Apuracao=02 In_Dia_Apuracao=05 "
                       "Nu_AI_NL=1234567890123456789 Da_Ciencia_AI_NL=01032021 Da_Vencimento_AI_NL=31032021 "
                       "Da_Vencimento_Imposto= Va_Principal_Compensado=100 Va_Total_Compensado=100 "
                       "Va_Total_Debito=0"_s},
            {u"15"_s, u"Co_Receita=106801 In_Periodicidade=M In_Mes_Apuracao=02 Nu_CNPJ=11222333000262"_s},
            {u"18"_s, u"Co_Receita=010700 In_Periodicidade=D In_Mes_Apuracao=02 In_Dia_Apuracao=05 Co_Unidade=12345679 "
                       "Co_Reg_Exportacao=210012345001"_s},
            {u"22"_s, u"Co_Receita=298501 In_Periodicidade=M In_Mes_Apuracao=02"_s},
        };
        QVariantMap row = columns(u"In_Ano_Apuracao=2021 Nu_CNPJ=11222333000181 Da_Vencimento_Imposto=31032021 "
                                  "Va_Principal_Debito=100 Va_Total_Debito=100"_s);
        row.insert(columns(groups[group]));
        row[u"In_Grupo_Tributo"_s] = group;
        return row;
    }
    static QString formSays(const QVariantMap &values)
    {
        Recordset row({u"DEBITO"_s, u"0"_s, {}, {}});
        row.addNew();
        for (auto value = values.begin(); value != values.end(); ++value)
            row.setValue(value.key().toLatin1(), *value);
        const Regra *failure = PrimeiraFalha(RegrasDebito(values[u"In_Grupo_Tributo"_s].toString()), row);
        return failure ? QString::fromLatin1(failure->codigo) : QString();
    }
    static QString issues()
    {
        gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
        Verifica_Debitos();
        return gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM "
                                 "(SELECT Nu_Mensagem FROM ERRO_PENDENCIA ORDER BY In_Seq)"_s).toString();
    }
    static void texts(std::initializer_list<const char *> columns)
    {
        for (const char *column : columns)
            QTest::addColumn<QString>(column);
    }
    template <class... Texts> static void row(const char *name, Texts... texts)
    {
        (QTest::newRow(name) << ... << QString::fromUtf8(texts));
    }
    static void store(QVariantMap debit)
    {
        debit[u"Id_Declaracao"_s] = gDeclaracao.Id_Declaracao;
        Insere(u"DEBITO"_s, debit);
    }

private slots:
    // The way from an issue to the field that mends it
    void everyRuleNamesAField()
    {
        NovoDocumento();
        QStringList groups;
        QSet<QString> fields;
        for (Query row(u"SELECT In_Grupo_Tributo FROM TRIBUTO_GRUPO"_s); row.next();) {
            groups.append(row.text("In_Grupo_Tributo"));
            for (const Painel &panel : ListaDebito(groups.last()).paineis)
                for (const Campo &field : panel.campos)
                    fields << QString::fromLatin1(field.nome) << QString::fromLatin1(field.coluna);
        }
        for (const QString &group : groups)
            for (Regras rules : {RegrasDebito(group), RegrasVerificacaoDebito(group)})
                for (const Regra &rule : rules)
                    for (const QString &field : QString::fromLatin1(rule.campo.nome).split(u' '))
                        QVERIFY2(fields.contains(field), qPrintable(u"%1: no form of a debit has the field %2"_s
                                                                        .arg(QLatin1String(rule.codigo), field)));
    }

    void oneDebit_data()
    {
        // The second is the group, and what is changed in its debit without fault.
        texts({"documento", "debito", "formulario", "pendencias"});
        const char *person = "Co_Tipo_Contribuinte=02 Nu_CPF_CNPJ=52998224725";
        const char *rectifying = "In_Retificadora=1 Nu_KELTA_Retificado=123456789031012113040000";

        for (const char *group : {"02", "03", "06", "07", "09", "13", "14", "15", "18", "22"})
            row(group, "", group, "", "");
        row("01", person, "01", "", "");

        row("no CNPJ", "", "02 Nu_CNPJ=", "0920010", "0550010");
        row("wrong CNPJ", "", "07 Nu_CNPJ=11222333000182", "0920020", "0600020");
        row("wrong CPF", person, "01 Nu_CNPJ=52998224726", "0030120", "CPF inválido");
        row("succeeded company is the declarant", "", "03 In_Debito_Sucedida=1", "0550050", "0550050");
        row("other company", "", "18 Nu_CNPJ=11444777000161", "0550060", "1040040");
        row("succeeded company", "", "18 Nu_CNPJ=11444777000161 In_Debito_Sucedida=1", "", "");
        row("fine of another person", person, "14 Nu_CNPJ=52998224725", "", "");
        row("RET under the declarant's own number", "", "15 Nu_CNPJ=11222333000181", "0660177", "0660177");

        row("no revenue code", "", "02 Co_Receita=000000", "0550070", "0550070");
        row("unknown revenue code", "", "02 Co_Receita=999999", "", "0950150");
        row("no year", "", "18 In_Ano_Apuracao=0000", "0590110", "1040110");
        row("no quarter", "", "02 In_Trimestre_Apuracao=0", "0550090", "0550090");
        row("no day", "", "13 In_Dia_Apuracao=00", "0550090", "0920110");
        row("month of a year", "", "06 In_Mes_Apuracao=02", "0550095", "");
        row("period after the document", "",
            "02 In_Ano_Apuracao=2021 In_Trimestre_Apuracao=2 Da_Vencimento_Imposto=30062021", "0550105", "0550105");
        row("period after the rectified document", rectifying, "03", "0550200", "0550200");
        row("person's month after the document", person,
            "01 In_Mes_Apuracao=04 Da_Vencimento_Imposto=30062021", "0550105", "");
        row("person's year after the document", person,
            "01 In_Ano_Apuracao=2022 Da_Vencimento_Imposto=30062022", "0550105", "0540040");

        row("no property", "", "06 Nu_Imovel=", "0590050", "0590050");
        row("wrong property", "", "06 Nu_Imovel=12345678", "0590060", "0590060");
        row("assessed property tax", "", "13 Co_Receita=705100", "0920090", "0920090");
        row("late return of a property", "", "14 Co_Receita=530000", "0920090", "0930090");
        row("interest without property", "", "14 Co_Receita=703600", "", "");
        row("wrong unit", "", "18 Co_Unidade=00000000", "1040060", "1040060");
        row("no export", "", "18 Co_Reg_Exportacao=", "1040065", "1040065");

        row("no due date", "", "15 Da_Vencimento_Imposto=", "0550130", "0660130");
        row("wrong due date", "", "07 Da_Vencimento_Imposto=31022021", "0550140", "0600140");
        row("short due date", "", "02 Da_Vencimento_Imposto=3103021", "0550140", "0550140");
        row("due before the period, RET", "", "15 Da_Vencimento_Imposto=31012021", "0660145", "0660145");
        row("due before the period, export", "", "18 Da_Vencimento_Imposto=04022021", "0550145", "1040170");
        row("wrong date and nothing due", "", "06 Da_Vencimento_Imposto=31022021 Va_Total_Debito=0",
            "0590160", "0590160 0590180");
        row("PIS due after 1995", "", "09 Da_Vencimento_Imposto=15011996", "0550147", "0550147");
        row("notice due when received", "", "13 Da_Vencimento_AI_NL=01032021", "0920530", "0920530");

        row("no process", "", "22 In_Controle_Processo=1", "0930150", "0550110");
        row("wrong process", "", "06 In_Controle_Processo=1 Nu_Processo=10720123456201561", "0930160", "0590140");
        row("refused process", "", "02 In_Controle_Processo=1 Nu_Processo=10720912345201521", "0930165", "0550125");
        row("refused process, assessment", "", "13 Nu_Processo=10720912345201521", "0920185", "0920185");
        row("process not asked for", "", "02 Nu_Processo=1", "", "");
        row("short notice", "", "13 In_Controle_Processo=0 Nu_Processo= Nu_AI_NL=123456789012345678", "0920182", "");

        row("no principal", "", "07 Va_Principal_Debito=0", "0600210", "0600210");
        row("no total", "", "03 Va_Total_Debito=0", "0540090", "0550150");
        row("charges of an assessment alone", "", "13 Va_Principal_Compensado=0", "0920710", "");
        row("offsets more than was assessed", "", "13 Va_Principal_Compensado=100.01", "0920610", "0920610");
        row("more fine than was assessed", "", "13 Va_Multa_Compensado=75.01", "0920615", "0920615");
        row("offsets more than the fine", "", "14 Va_Principal_Compensado=100.01", "0920610", "0920610");
        row("fine without principal", "", "14 Va_Principal_Compensado=0", "0930290", "0930290");
        row("no accumulated revenue", "", "07 Va_Receita_Acumulada=0 Va_Percentual=0", "0600147", "0600147");

        row("CEI of a building", "", "22 Co_Receita=298506 Nu_Matricula_CEI=512345678076", "", "");
        row("no CEI", "", "22 Co_Receita=298506 In_Ano_Apuracao=2015 In_Mes_Apuracao=12", "0009090", "0009090");
        row("CEI too early", "",
            "22 Co_Receita=298506 In_Ano_Apuracao=2015 In_Mes_Apuracao=11 Nu_Matricula_CEI=512345678076",
            "9999999", "9999999");
        row("short CEI", "", "22 Co_Receita=298507 Nu_Matricula_CEI=51234567807", "0009080", "0009080");
        row("repeated CEI", "", "22 Co_Receita=298507 Nu_Matricula_CEI=111111111160", "0009095", "0009095");

        row("overdue", "", "02 Da_Vencimento_Imposto=31012021", "", "0550175");
        row("overdue with a cent of fine", "", "02 Da_Vencimento_Imposto=31012021 Va_Multa_Debito=0.01", "", "");
        row("overdue fine", "", "14 Da_Vencimento_AI_NL=10032021", "", "0930240");
        row("highest fine", "", "02 Da_Vencimento_Imposto=31012021 Va_Multa_Debito=20", "", "");
        row("higher fine", "", "02 Da_Vencimento_Imposto=31012021 Va_Multa_Debito=20.01", "", "0950160");
        row("highest fine until 1996", "", "09 Va_Multa_Debito=30", "", "");
        row("fine in a process", "", "02 Da_Vencimento_Imposto=31012021 Va_Multa_Debito=75 In_Controle_Processo=1 "
            "Nu_Processo=10720123456201560", "", "");
        row("fine before the due date", "", "02 Da_Vencimento_Imposto=15032021 Va_Multa_Debito=0.33", "", "0950165");
        const QByteArray estimate = "02 Co_Receita=236201 In_Periodicidade=M In_Trimestre_Apuracao=0 "
            "In_Mes_Apuracao=12 Da_Vencimento_Imposto=29012021 Va_Juros_Debito=";
        row("interest", "", (estimate + "1.13").constData(), "", "");
        row("more interest", "", (estimate + "1.14").constData(), "", "0950170");
        row("third quota in time", "", "02 Va_Juros_Debito=1.13", "", "");
        row("due after a year", "", "03 Da_Vencimento_Imposto=28022022", "", "");
        row("due later", "", "03 Da_Vencimento_Imposto=31032022", "", "0950190");
        row("last quota for 2019", person, "01 Co_Receita=021100 In_Periodicidade=A In_Mes_Apuracao=00 "
            "In_Ano_Apuracao=2019 Da_Vencimento_Imposto=29012021 Va_Multa_Debito=1", "", "");
        row("month of the due date", "", "02 In_Ano_Apuracao=2021 In_Trimestre_Apuracao=1", "", "0950195");
        // Of the codes that users add some are paid every two, four or six months.
        Insere(u"TRIBUTO"_s, Valores("Co_Receita=001901, In_Grupo_Tributo=02, In_Periodicidade=B, In_VSC=1"));
        row("after two months", "", "02 Co_Receita=001901 In_Periodicidade=B In_Trimestre_Apuracao=5 "
            "Da_Vencimento_Imposto=30112020 Va_Multa_Debito=1", "", "");
        row("within them", "", "02 Co_Receita=001901 In_Periodicidade=B In_Trimestre_Apuracao=5 "
            "Da_Vencimento_Imposto=30102020 Va_Multa_Debito=1", "", "0950195");
        row("quarter in which the company ceased", "In_PJ_Liquidacao_Voluntaria=1",
            "02 In_Ano_Apuracao=2021 In_Trimestre_Apuracao=1", "", "");
        row("exercise of a person's tax", person, "01 Co_Receita=021100 In_Periodicidade=A In_Mes_Apuracao=00 "
            "Da_Vencimento_Imposto=31052021", "", "0950195");
        row("payment in advance of it", person, "01 Co_Receita=024600 In_Mes_Apuracao=03", "", "");
        row("code 3391", "", "14 Co_Receita=339100 Da_Vencimento_AI_NL=10032021", "", "0930280 0930240");
    }
    void oneDebit()
    {
        QFETCH(QString, documento);
        QFETCH(QString, debito);
        QFETCH(QString, formulario);
        QFETCH(QString, pendencias);
        NovoDocumento(columns(documento));
        QVariantMap values = debit(debito.left(2));
        values.insert(columns(debito.mid(2)));
        QCOMPARE(formSays(values), formulario);
        store(values);
        QCOMPARE(issues(), pendencias);
    }

    void againstCredit_data()
    {
        texts({"documento", "credito", "debito", "pendencias"});
        const char *interest = "Co_Tipo_Credito=06 Da_Transmissao_Declaracao=01022015";
        const char *late = "Co_Tipo_Credito=06 Da_Transmissao_Declaracao=02022015";
        const char *quarter = "In_Ano_Apuracao=2014 In_Trimestre_Apuracao=4";
        const char *december =
            "03 Co_Receita=570602 In_Periodicidade=X In_Ano_Apuracao=2014 In_Mes_Apuracao=12 In_Dia_Apuracao=03 "
            "Da_Vencimento_Imposto=06022015";
        row("interest, last day", interest, quarter, december, "");
        row("interest, too late", late, quarter, december, "0550195");
        row("interest, other quarter", late, quarter,
            "03 Co_Receita=570602 In_Periodicidade=X In_Ano_Apuracao=2014 In_Mes_Apuracao=09 In_Dia_Apuracao=03 "
            "Da_Vencimento_Imposto=06022015",
            "0550196");
        row("interest, of a year", late, "In_Ano_Apuracao=2014 In_Trimestre_Apuracao=0", december, "0550195");
        row("interest, other tax", "Co_Tipo_Credito=06", "In_Ano_Apuracao=2021", "18", "1040240");
        row("cooperative, own year", "Co_Tipo_Credito=05", "In_Ano_Apuracao=2021", "02", "0550180");
        row("cooperative, own tax", "Co_Tipo_Credito=05", "In_Ano_Apuracao=2021", "03", "");
        row("cooperative, next year", "Co_Tipo_Credito=05", "In_Ano_Apuracao=2020", "02", "");

        row("tax that the payment was for", "", "Co_Receita=2089",
            "02 Co_Receita=208901 Da_Vencimento_Imposto=31032021", "0950180");
        row("another quota of it", "", "Co_Receita=2089", "02 Co_Receita=208901 Da_Vencimento_Imposto=30042021", "");
        row("that of another establishment", "", "Co_Receita=2089",
            "02 Co_Receita=208901 Da_Vencimento_Imposto=31032021 Nu_CNPJ=11222333000262", "");
        row("rural property of the payment", "", "Co_Receita=1070", "06", "0950180");
        row("another rural property", "", "Co_Receita=1070", "06 Nu_Imovel=76543218", "");
        row("quarter with a special event", "", "",
            "02 In_Ano_Apuracao=2018 In_Trimestre_Apuracao=1 Da_Vencimento_Imposto=28022018 Va_Multa_Debito=1", "");

        const char *february = "22 Da_Vencimento_Imposto=31032021";
        row("paid in the month of the contribution", "", "Da_Arrecadacao=28022021", february, "");
        row("paid later", "", "Da_Arrecadacao=01032021", february, "0550230");
        row("paid later, informed before", "", "Da_Arrecadacao=01032021 In_ProcAdm_Anterior=1", february, "");
        row("thirteenth salary", "Co_Tipo_Credito=14", "In_Mes_Competencia=13 In_Ano_Competencia=2020",
            "22 In_Ano_Apuracao=2020 In_Mes_Apuracao=11", "0550240");
        row("thirteenth salary, December", "Co_Tipo_Credito=14", "In_Mes_Competencia=13 In_Ano_Competencia=2020",
            "22 In_Ano_Apuracao=2020 In_Mes_Apuracao=12", "");
        row("slip paid later", "Co_Tipo_Credito=16", "In_Mes_Competencia=01 In_Ano_Competencia=2021", february,
            "0550250");
    }
    void againstCredit()
    {
        QFETCH(QString, documento);
        QFETCH(QString, credito);
        QFETCH(QString, debito);
        QFETCH(QString, pendencias);
        NovoDocumento(columns(documento), columns(credito));
        Insere(u"CONTRIB_PREV_GPS"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao},
                                         {u"Da_Arrecadacao_Inv"_s, u"20210301"_s}});
        Insere(u"PAGAMENTO_INDEVIDO_DARF"_s, gDeclaracao.Id_Declaracao,
               "Co_Receita=2089, Da_Periodo_Apuracao=31122020, Da_Vencimento=31032021, "
               "Nu_CPF_CNPJ_Pagamento=11222333000181");
        Insere(u"PAGAMENTO_INDEVIDO_DARF"_s, gDeclaracao.Id_Declaracao,
               "Co_Receita=1070, Da_Periodo_Apuracao=01012021, Da_Vencimento=31032021, Nu_Referencia=12345679, "
               "Nu_CPF_CNPJ_Pagamento=11222333000181");
        Insere(u"DADOS_EVENTOS_ESPECIAIS"_s, gDeclaracao.Id_Declaracao, "Da_Evento=10012018");
        QVariantMap values = debit(debito.left(2));
        values.insert(columns(debito.mid(2)));
        store(values);
        QCOMPARE(issues(), pendencias);
    }

    // A debit informed twice is refused by the form and found by the verification, by the same columns.
    void repeated_data()
    {
        texts({"primeiro", "segundo", "formulario", "pendencias"});
        row("equal", "02", "02 Va_Principal_Debito=7", "0540110", "0550170 0550170");
        row("other due date", "02", "02 Da_Vencimento_Imposto=30042021", "", "");
        row("month with two due dates", "03", "03 Da_Vencimento_Imposto=30042021", "", "0950185");
        row("other process", "02", "02 In_Controle_Processo=1 Nu_Processo=10720123456201560", "", "");
        row("one property", "06", "06", "0540110", "0590210 0590210");
        row("two properties", "06", "06 Nu_Imovel=76543218", "", "");
        row("two exports", "18", "18 Co_Reg_Exportacao=210012345002", "", "");
        row("late returns", "14 Co_Receita=134500", "14 Co_Receita=134500", "", "");
        row("two dates of one process", "13", "13 Co_Receita=024400 Da_Ciencia_AI_NL=02032021", "0920285", "");
        row("two dates of one notice", "14", "14 Co_Receita=004100 Da_Vencimento_AI_NL=30032021", "0930238", "");
        row("two processes", "13", "13 Nu_Processo=10720765432201582", "", "0920730");
        row("process and notice", "13",
            "13 Co_Receita=024400 In_Controle_Processo=0 Nu_Processo= Nu_AI_NL=1234567890123456789", "", "");
        row("two notices", "14", "14 Nu_AI_NL=1234567890123456780", "", "0930300");
    }
    void repeated()
    {
        QFETCH(QString, primeiro);
        QFETCH(QString, segundo);
        QFETCH(QString, formulario);
        QFETCH(QString, pendencias);
        NovoDocumento(Valores("In_Compensacao=1"));
        QVariantMap values = debit(primeiro.left(2));
        values.insert(columns(primeiro.mid(2)));
        store(values);
        values = debit(segundo.left(2));
        values.insert(columns(segundo.mid(2)));
        QCOMPARE(formSays(values), formulario);
        store(values);
        QCOMPARE(issues(), pendencias);
    }

    // What the form lets pass is not refused later, whichever column of a debit is changed.
    void acceptedStaysAccepted()
    {
        const QStringList values = {u""_s, u"0"_s, u"00"_s, u"1"_s, u"0000"_s, u"99999999"_s, u"01011990"_s,
                                    u"31122025"_s, u"10720912345201521"_s};
        const QByteArrayList chosen = {"Id_Debito", "Id_Declaracao", "In_Grupo_Tributo", "Co_Receita",
                                       "In_Periodicidade"};
        for (const char *group : {"02", "03", "06", "07", "09", "13", "14", "15", "18", "22"})
            for (const Column &column : gBancoDados.columns(u"DEBITO"_s))
                for (const QString &value : values) {
                    if (chosen.contains(column.name) || (column.size && value.size() > column.size))
                        continue;
                    NovoDocumento();
                    QVariantMap row = debit(QString::fromLatin1(group));
                    const QString name = QString::fromLatin1(column.name);
                    row[name] = column.kind == Column::Text ? QVariant(value) : std::min(value.toDouble(), 1e8);
                    if (!formSays(row).isEmpty())
                        continue;
                    store(row);
                    const QString found = issues();
                    QVERIFY2(!ExisteRegistro(u"ERRO_PENDENCIA"_s, u"In_Mensagem IN ('2', '3')"_s),
                             qPrintable(u"%1 %2=%3: %4"_s.arg(QLatin1String(group), name, value, found)));
                }
    }

    void wholeDocument()
    {
        NovoDocumento(Valores("Co_Tipo_Documento=02"));
        QCOMPARE(issues(), u""_s);
        NovoDocumento();
        QCOMPARE(issues(), u"0940005"_s);
        QVariantMap values = debit(u"02"_s);
        values[u"Va_Total_Debito"_s] = 999'999'999'999.98;
        store(values);
        QCOMPARE(issues(), u""_s);
        values = debit(u"13"_s);
        values[u"Va_Total_Compensado"_s] = 0.01;
        store(values);
        QCOMPARE(issues(), u"0940010"_s);
        values[u"Co_Receita"_s] = u"024400"_s;
        store(values);
        QCOMPARE(issues(), u"0940010 0005500"_s);
    }
};

QTEST_MAIN(TestRegrasDebito)
#include "test_regras_debito.moc"
