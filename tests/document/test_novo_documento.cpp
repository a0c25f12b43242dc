#include "NovoDocumentoValido.h"
#include "framework/mensagens.h"
#include "support/Banco.h"

class TestNovoDocumento : public QObject {
    Q_OBJECT
    Banco m_banco;

    QStringList m_shown;

    // Accepts whatever is asked.
    template <class Action> auto aceitando(Action action)
    {
        for (int i = 0; i < 10; ++i)
            MessageBox::setNextAnswer(MessageBox::Ok);
        const auto result = action();
        m_shown = MessageBox::takeShown();
        while (MessageBox::waitingAnswers())
            MessageBox::show({}, 0);
        MessageBox::takeShown();
        return result;
    }

    // What the frame of the credit can add to a valid document: an assessment, a payment, a period.
    static QList<QVariantMap> detalhes(const TipoNovoDocumento &d)
    {
        const int tipo = d.Co_Tipo_Credito.numero();
        QList<QVariantMap> result;
        if (d.Co_Oriundo_Acao_Judicial == "01" || d.cancelamento())
            result = {{}};
        else if (tipo == 4) {
            const QString numerado = ComDigitos(u"0701171200000000"_s, 1, [](const QString &n) { return ConfereDVModulo11(n, 17, 9); });
            result = {{{u"Co_Tipo_Darf"_s, u"01"_s}}, {{u"Co_Tipo_Darf"_s, u"04"_s}, {u"Nu_Darf_Numerado"_s, numerado}},
                      {{u"Co_Tipo_Darf"_s, u"02"_s}, {u"Co_Receita"_s, u"6106"_s}, {u"In_Grupo_Tributo"_s, u"07"_s}}};
            if (d.Co_Tipo_Contribuinte != "01")
                result.append({{u"Co_Tipo_Darf"_s, u"03"_s}, {u"Co_Receita"_s, u"0211"_s}, {u"In_Grupo_Tributo"_s, u"01"_s}, {u"In_Exercicio"_s, 2018}});
        } else if (tipo == 1)
            result = {{}, {{u"In_EhMatriz"_s, 1}, {u"In_Matriz_IPI"_s, 1}}, {{u"In_EhMatriz"_s, 1}}};
        else if (d.Co_Tipo_Documento == "03" && (tipo == 8 || tipo == 9 || tipo == 18 || tipo == 19))
            result = {{{u"Co_Periodo_Credito"_s, u"01"_s}}, {{u"Co_Periodo_Credito"_s, u"02"_s}, {u"In_Mes"_s, u"05"_s}}};
        else
            result = {{}};
        return result;
    }

    // The credit may have been informed before: in a process, in another document, or in both.
    static void informa(TipoNovoDocumento &d, bool processo, bool documento)
    {
        const int tipo = d.Co_Tipo_Credito.numero();
        const bool compensacao = d.Co_Tipo_Documento == "03", pis = tipo >= 8 && tipo <= 23 && (tipo < 14 || tipo > 17);
        const bool trimestral = d.PISPASEPCofins.Co_Periodo_Credito == "01" || tipo == 10 || tipo == 11;
        if (processo)
            InformaProcesso(d, compensacao && trimestral ? u"01"_s : u"04"_s);
        if (documento)
            InformaDocumento(d, tipo == 1 || tipo == 99 ? u"150307"_s : tipo == 4 ? u"150813"_s : tipo >= 14 && tipo <= 16 ? u"150215"_s
                             : tipo >= 8 && tipo <= 17 ? u"150813"_s : u"150819"_s, compensacao && (trimestral || tipo == 17 || !pis) && tipo != 4 ? 1 : 3);
    }

    // The valid document of the current case with its inputs.
    static TipoNovoDocumento comInputs()
    {
        QFETCH(QStringList, document);
        QFETCH(QVariantMap, inputs);
        TipoNovoDocumento d = NovoDocumentoValido(document[0], document[1], document[2], document[3]);
        if (inputs.contains(u"processo"_s))
            InformaProcesso(d, inputs[u"processo"_s].toString());
        if (const QString documento = inputs[u"documento"_s].toString(); !documento.isEmpty())
            InformaDocumento(d, documento.left(6), documento.right(1).toInt());
        if (inputs.contains(u"sucedida"_s)) {
            d.In_Credito_Sucedida = "1";
            d.Nu_CNPJ_Sucedida = inputs[u"sucedida"_s].toString();
            d.Co_Evento_Sucedida = "01";
            d.Da_Evento_Sucedida = "10012020";
            d.Va_Percentual_Sucedida = 100;
        }
        for (auto field = inputs.cbegin(); field != inputs.cend(); ++field)
            d.atribui(field.key().toLatin1(), field.value());
        return d;
    }

private slots:
    // Whatever the rules accept has a profile and opens, and each profile is reached.
    void everyDocument()
    {
        QSet<QString> reached;
        for (const QString &contribuinte : {u"01"_s, u"02"_s, u"03"_s})
            for (const QString &tipo : {u"01"_s, u"02"_s, u"03"_s, u"04"_s, u"08"_s})
                for (const Opcao &credito : OpcoesTipoCredito(tipo, contribuinte))
                    for (const Opcao &origem : OpcoesOrigem(NovoDocumentoValido(contribuinte, tipo, credito.codigo)))
                        everyCase(NovoDocumentoValido(contribuinte, tipo, credito.codigo, origem.codigo), reached);
        QStringList missing;
        for (Query perfil(u"SELECT Nu_Perfil, No_Perfil FROM PERFIS"_s); perfil.next();)
            if (!reached.contains(perfil.text("Nu_Perfil")))
                missing.append(perfil.text("Nu_Perfil") + u' ' + perfil.text("No_Perfil"));
        QCOMPARE(missing, QStringList());
    }

    void rules_data()
    {
        QTest::addColumn<QStringList>("document");      // taxpayer, kind, credit, origin
        QTest::addColumn<QVariantMap>("inputs");        // changed; "processo" its nature, "documento" its date and kind
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("field");
        struct Case { const char *name, *document; QVariantMap inputs; const char *code, *field; };
        const QString outraEmpresa = ComDigitos(u"998887770001"_s, 2, ValidaCNPJ);
        const Case cases[] = {
            {"too early", "01 03 04 02", {{u"Da_Criacao_Declaracao"_s, u"31032017"_s}}, "0000030", "Da_Criacao_Declaracao"},
            {"too late", "01 03 04 02", {{u"Da_Criacao_Declaracao"_s, u"01012031"_s}}, "0000040", "Da_Criacao_Declaracao"},
            {"no taxpayer", "01 03 04 02", {{u"Nu_CPF_CNPJ"_s, u""_s}}, "0000040", "Nu_CPF_CNPJ"},
            {"a company with a CPF", "01 03 04 02", {{u"Nu_CPF_CNPJ"_s, u"52998224725"_s}}, "0000380", "Nu_CPF_CNPJ"},
            {"qualification of the credit", "01 03 12 02", {{u"Co_Qualificacao"_s, u"06"_s}}, "0000060", "Co_Qualificacao"},
            {"cancellation", "01 08 12 02", {{u"Co_Qualificacao"_s, u"10"_s}}, "", ""},

            {"process without nature", "01 03 02 02", {{u"processo"_s, u"00"_s}}, "0000120", "Co_Natureza_Processo"},
            {"request after a request", "01 02 02 02", {{u"processo"_s, u"05"_s}}, "0000130", "Co_Natureza_Processo"},
            {"the same for a person", "02 02 04 02", {{u"processo"_s, u"05"_s}}, "", ""},
            {"number without its box", "01 03 02 02", {{u"Nu_ProcAdm_Anterior"_s, u"1"_s}}, "0999999", "In_ProcAdm_Anterior"},
            {"first document of the same day", "01 03 02 02", {{u"documento"_s, u"150321 3"_s}}, "", ""},
            {"first document of the next day", "01 03 02 02", {{u"documento"_s, u"160321 3"_s}}, "0000160", "Nu_KElta_Inicial"},
            {"rectifying first document", "01 03 02 02", {{u"documento"_s, u"150320 7"_s}}, "0000155", "Nu_KElta_Inicial"},
            {"first document of another credit", "01 03 02 02", {{u"documento"_s, u"150320 3"_s}, {u"Co_Tipo_Credito"_s, u"03"_s}}, "0000162", "Nu_KElta_Inicial"},
            {"last document only for companies", "02 03 04 02", {{u"documento"_s, u"150813 3"_s}, {u"Nu_Ultima_KElta"_s, u"1"_s}}, "0999999", "Nu_Ultima_KElta"},
            {"IPI without last document", "01 03 01 02", {{u"documento"_s, u"150307 1"_s}, {u"Nu_Ultima_KElta"_s, u""_s}}, "0000267", "Nu_Ultima_KElta"},

            {"successor of itself", "01 03 02 02", {{u"sucedida"_s, u"11222333000262"_s}}, "0000320", "Nu_CNPJ_Sucedida"},
            {"split of nothing", "01 03 02 02", {{u"sucedida"_s, outraEmpresa}, {u"Va_Percentual_Sucedida"_s, 0}}, "0000370", "Va_Percentual_Sucedida"},
            {"split of more than all", "01 03 02 02", {{u"sucedida"_s, outraEmpresa}, {u"Va_Percentual_Sucedida"_s, 100.01}}, "0005055", "Va_Percentual_Sucedida"},
            {"split of all", "01 03 02 02", {{u"sucedida"_s, outraEmpresa}}, "", ""},
            {"third party is the taxpayer", "02 03 07 01", {{u"In_Credito_Terceiros"_s, 1}, {u"Nu_CNPJ_Terceiros"_s, u"52998224725"_s}}, "0000895", "Nu_CNPJ_Terceiros"},
            {"third party of the same company", "01 03 07 01", {{u"In_Credito_Terceiros"_s, 1}, {u"Nu_CNPJ_Terceiros"_s, u"11222333000262"_s}}, "0000400", "Nu_CNPJ_Terceiros"},
            {"beneficiaries without order", "02 02 04 02", {{u"In_Outros_Beneficiarios"_s, 1}}, "0001310", "Da_Alvara_Judicial"},

            {"lawsuit under way", "01 03 04 01", {{u"In_Julgado"_s, 0}, {u"Da_Transito_Julgado"_s, u""_s}}, "0000900", "In_Julgado"},
            {"old enabling process, new number", "01 03 04 01", {{u"Nu_Processo_Habilitacao"_s, ComDigitos(u"101661234562010"_s, 2, [](QString n) { return !NumeroProcessoInvalido(n); })}}, "0001050", "Nu_Processo"},
            {"new enabling process, old number", "01 03 04 01", {{u"Nu_Processo"_s, u"200134000123456"_s}}, "0001060", "Nu_Processo"},
            {"withdrawal before the judgment", "01 03 04 01", {{u"Co_Tipo_Acao"_s, u"02"_s}, {u"In_Desistencia_Execucao"_s, 1}, {u"Da_Homologacao_Pedido"_s, u"09052019"_s}}, "0000980", "Da_Homologacao_Pedido"},
            {"withdrawal on the day", "01 03 04 01", {{u"Co_Tipo_Acao"_s, u"02"_s}, {u"In_Desistencia_Execucao"_s, 1}, {u"Da_Homologacao_Pedido"_s, u"10052019"_s}}, "", ""},

            {"IPI quarter not over", "01 01 01 02", {{u"In_Ano_Apuracao"_s, 2021}, {u"In_Trimestre_Apuracao"_s, 1}}, "0000450", "In_Trimestre_Apuracao"},
            {"small company without month", "01 01 01 02", {{u"In_Ano_Apuracao"_s, 2003}, {u"In_IPI_MeEPP"_s, 1}}, "0000480", "In_Mes_Apuracao_IPI"},
            {"small company, month of another quarter", "01 01 01 02", {{u"In_IPI_MeEPP"_s, 1}, {u"In_Mes_Desenquadramento"_s, u"07"_s}}, "0000485", "In_Mes_Desenquadramento"},
            {"small company after 2007", "01 01 01 02", {{u"In_Ano_Apuracao"_s, 2008}, {u"In_IPI_MeEPP"_s, 1}}, "0000482", "In_IPI_MeEPP"},
            {"ten-day assessment, last quarter", "01 01 01 02", {{u"In_Ano_Apuracao"_s, 2009}, {u"In_IPI_Dec_Mensal"_s, 1}}, "", ""},
            {"ten-day assessment after it", "01 01 01 02", {{u"In_Ano_Apuracao"_s, 2009}, {u"In_Trimestre_Apuracao"_s, 3}, {u"In_IPI_Dec_Mensal"_s, 1}}, "0000491", "In_IPI_Dec_Mensal"},
            {"residual IPI first informed", "01 01 99 02", {}, "0000500", "In_Outra_KElta"},
            {"IPI of 2007 used before it was asked for", "01 03 01 02", {{u"In_Ano_Apuracao"_s, 2007}}, "0000508", "In_Outra_KElta"},

            {"year ends in June", "01 03 02 02", {{u"Da_Final"_s, u"30062018"_s}}, "0000699", "Da_Final"},
            {"year before the exercise's", "01 03 02 02", {{u"In_Exercicio"_s, 2020}}, "0000703", "Da_Final"},
            {"quarter and dates", "01 03 03 02", {{u"Co_Forma_Apuracao"_s, u"02"_s}, {u"In_Exercicio"_s, u""_s}, {u"In_Ano_Apuracao"_s, 2018}, {u"In_Trimestre_Apuracao"_s, 1}}, "0000698", "Da_Final"},

            {"revenue code not of a credit", "01 03 04 02", {{u"Co_Receita"_s, u"0190"_s}}, "0000812", "Co_Receita"},
            {"unknown revenue code", "01 03 04 02", {{u"Co_Receita"_s, u"9999"_s}}, "0000813", "Co_Receita"},
            {"paid lately, informed before", "01 03 04 02", {{u"documento"_s, u"150319 2"_s}}, "0000828", "In_Outra_KElta"},
            {"paid long ago, declared in 2011", "01 03 04 02", {{u"Da_Arrecadacao"_s, u"15032009"_s}, {u"documento"_s, u"150311 3"_s}}, "0000833", "Da_Arrecadacao"},

            {"quarterly export first informed", "01 03 08 02", {{u"Co_Periodo_Credito"_s, u"01"_s}}, "0006938", "In_ProcAdm_Anterior"},
            {"export of 2014", "01 01 08 02", {{u"In_Ano"_s, 2014}}, "0006936", "In_Ano"},
            {"domestic market too early", "01 01 10 02", {{u"In_Ano"_s, 2004}}, "0007942", "In_Ano"},
            {"packaging too early", "01 03 13 02", {{u"In_Ano"_s, 2005}, {u"In_Trimestre"_s, 1}}, "0008770", "In_Ano"},
            {"month not over", "01 03 18 02", {{u"Co_Periodo_Credito"_s, u"02"_s}, {u"In_Ano"_s, 2021}, {u"In_Trimestre"_s, 1}, {u"In_Mes"_s, u"03"_s}}, "0006975", "In_Mes"},
            {"month of another quarter", "01 03 18 02", {{u"Co_Periodo_Credito"_s, u"02"_s}, {u"In_Mes"_s, u"07"_s}}, "0006970", "In_Mes"},
            {"monthly, informed before", "01 03 19 02", {{u"Co_Periodo_Credito"_s, u"02"_s}, {u"In_Mes"_s, u"05"_s}, {u"documento"_s, u"150819 3"_s}}, "0006973", "In_Trimestre"},
            {"packaging informed before", "01 03 22 02", {{u"documento"_s, u"150819 3"_s}}, "0006974", "In_Outra_KElta"},
            {"Reintegra too early", "01 01 17 02", {{u"In_Ano"_s, 2011}}, "0009220", "In_Ano"},
            {"Reintegra used before it was asked for", "01 03 17 02", {}, "0009280", "In_Outra_KElta"},
            {"import without process", "01 03 20 02", {}, "0009286", "In_ProcAdm_Anterior"},

            {"branch of another company", "01 03 15 02", {{u"Nu_CNPJ_CEI_Det_Cred"_s, u"000182"_s}}, "0009020", "Nu_CNPJ_CEI_Det_Cred"},
            {"thirteenth salary of the year", "01 04 14 02", {{u"In_Mes_Competencia"_s, 13}, {u"In_Ano_Competencia"_s, 2021}}, "0009040", "In_Mes_Competencia"},
            {"thirteenth salary of the year before", "01 04 14 02", {{u"In_Mes_Competencia"_s, 13}, {u"In_Ano_Competencia"_s, 2020}}, "", ""},
            {"worker's number of one digit", "02 02 16 02", {{u"Nu_CNPJ_CEI_Det_Cred"_s, ComDigitos(u"1111111111"_s, 1, ValidaNIT)}}, "0009116", "Nu_CNPJ_CEI_Det_Cred"},
            {"CEI registration", "02 02 16 02", {{u"In_Rec_Efetuado_Matricula_CEI"_s, 1}, {u"Nu_Matricula_CEI"_s, u"123"_s}}, "0009080", "Nu_Matricula_CEI"},
        };
        for (const Case &c : cases)
            QTest::newRow(c.name) << QString::fromLatin1(c.document).split(u' ') << c.inputs << QString::fromLatin1(c.code) << QString::fromLatin1(c.field);
    }
    void rules()
    {
        const TipoNovoDocumento d = comInputs();
        const std::optional<Recusa> refused = aceitando([&] { return Critica_Novo_Documento(d); });
        QTEST(refused ? refused->codigo : QString(), "code");
        QTEST(refused ? refused->campo : QString(), "field");
    }

    void timeLimit_data()
    {
        QTest::addColumn<QStringList>("document");
        QTest::addColumn<QVariantMap>("inputs");
        QTest::addColumn<QString>("code");
        struct Case { const char *name, *document; QVariantMap inputs; const char *code; };
        const QVariantMap quarter = {{u"Co_Periodo_Credito"_s, u"01"_s}}, lawsuit = {{u"Da_Transito_Julgado"_s, u"10052015"_s}};
        const auto with = [](QVariantMap inputs, const char *field, const QVariant &value) {
            inputs.insert(QString::fromLatin1(field), value);
            return inputs;
        };
        const Case cases[] = {
            {"last day", "01 02 02 02", {{u"Da_Criacao_Declaracao"_s, u"31122023"_s}}, ""},
            {"a day later", "01 02 02 02", {{u"Da_Criacao_Declaracao"_s, u"01012024"_s}}, "0000991"},
            {"payment", "01 02 05 02", {{u"Da_Criacao_Declaracao"_s, u"01012024"_s}}, "0000991"},
            {"asked for in time", "01 03 08 02", with(quarter, "documento", u"300618 1"_s), ""},
            {"asked for too late", "01 03 08 02", with(quarter, "documento", u"010718 1"_s), "0000990"},
            {"declared before", "01 03 05 02", {{u"Da_Criacao_Declaracao"_s, u"01012024"_s}, {u"documento"_s, u"150819 3"_s}}, "0000992"},
            {"packaging declared before", "01 03 12 02", {{u"documento"_s, u"150813 3"_s}}, "0000991"},
            {"lawsuit", "01 03 04 01", lawsuit, "0000994"},
            {"lawsuit withdrawn", "01 03 04 01", {{u"Da_Transito_Julgado"_s, u"10052014"_s}, {u"Co_Tipo_Acao"_s, u"02"_s}, {u"In_Desistencia_Execucao"_s, 1},
                {u"Da_Homologacao_Pedido"_s, u"10052015"_s}}, "0000995"},
        };
        for (const Case &c : cases)
            QTest::newRow(c.name) << QString::fromLatin1(c.document).split(u' ') << c.inputs << QString::fromLatin1(c.code);
    }
    void timeLimit()
    {
        QFETCH(QString, code);
        const TipoNovoDocumento d = comInputs();
        aceitando([&] { return Critica_Novo_Documento(d).has_value(); });
        QCOMPARE(m_shown, code.isEmpty() ? QStringList() : QStringList(TextoMensagem(code)));
    }

    // The assessment book has the periods in which the IPI of the quarter was assessed.
    void book_data()
    {
        QTest::addColumn<QVariantMap>("inputs");
        QTest::addColumn<QString>("periods");
        QTest::newRow("ten days") << QVariantMap{{u"In_Ano_Apuracao"_s, 2003}} << u"041 042 043 051 052 053 061 062 063"_s;
        QTest::newRow("fortnights") << QVariantMap{{u"In_Ano_Apuracao"_s, 2004}, {u"In_IPI_Dec_Quinz"_s, 2}} << u"041 042 051 052 061 062"_s;
        QTest::newRow("months") << QVariantMap{{u"In_IPI_Dec_Mensal"_s, 2}} << u"040 050 060"_s;
        QTest::newRow("small company until May") << QVariantMap{{u"In_IPI_Dec_Mensal"_s, 1}, {u"In_IPI_MeEPP"_s, 1}, {u"In_Mes_Desenquadramento"_s, u"05"_s}}
                                                 << u"040 050 061 062 063"_s;
    }
    void book()
    {
        QFETCH(QVariantMap, inputs);
        TipoNovoDocumento d = NovoDocumentoValido(u"01"_s, u"01"_s, u"01"_s);
        for (auto field = inputs.cbegin(); field != inputs.cend(); ++field)
            d.atribui(field.key().toLatin1(), field.value());
        const qint64 id = aceitando([&] { return Confirma_Novo_Documento(d).idDeclaracao; });
        QVERIFY2(id, qPrintable(m_shown.last()));
        for (const char *table : {"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS", "IPI_QUADRO_DEMONSTRATIVO_SAIDAS"})
            QTEST(gBancoDados.value(u"SELECT group_concat(In_Mes || In_Decendio, ' ') FROM %1 WHERE Id_Declaracao = ?"_s
                                    .arg(QLatin1String(table)), {id}).toString(), "periods");
        CarregaDocumento(id);
        QCOMPARE(gCredito.IPI.Nu_CNPJ_Estabelecimento.texto(), u"11222333000181"_s);
        QCOMPARE(gCredito.IPI.Nu_Primeiro_Mes_Livro.texto(), u"04"_s);
    }

    void fromEarlierDocument()
    {
        TipoNovoDocumento d = NovoDocumentoValido(u"02"_s, u"02"_s, u"16"_s);
        d.Nu_CPF_CNPJ = "11144477735";
        const qint64 first = aceitando([&] { return Confirma_Novo_Documento(d).idDeclaracao; });
        gBancoDados.execute(u"UPDATE DECLARACAO SET No_Nome_Empresarial = 'Maria', In_Tipo_Conta = '1', Nu_Banco_Titular = '001' WHERE Id_Declaracao = ?"_s, {first});
        gBancoDados.execute(u"UPDATE REPRESENTANTE_PF SET No_Representante = 'José' WHERE Id_Declaracao = ?"_s, {first});
        Insere(u"CONTRIB_PREV_CONTRIBUICOES_DESCONTADAS"_s, {{u"Id_Declaracao"_s, first}, {u"In_Ano_Mes_Competencia"_s, u"201405"_s}, {u"Va_Remuneracao_Recebida"_s, 1000}});

        d.Previdenciario.In_Mes_Competencia = "06";
        for (int answer : {MessageBox::Yes, MessageBox::Ok, MessageBox::Yes, MessageBox::Ok})
            MessageBox::setNextAnswer(answer);
        const qint64 second = Confirma_Novo_Documento(d).idDeclaracao;
        QVERIFY(CarregaDocumento(second));
        QCOMPARE(gDeclaracao.No_Nome_Empresarial.texto(), u"Maria"_s);
        QCOMPARE(gDeclaracao.Nu_Sequencial.texto(), u"002"_s);
        QCOMPARE(RetornaCampo(u"DECLARACAO"_s, u"Nu_Banco_Titular"_s, u"Id_Declaracao = ?"_s, {second}), u"001"_s);
        QCOMPARE(RetornaCampo(u"REPRESENTANTE_PF"_s, u"No_Representante"_s, u"Id_Declaracao = ?"_s, {second}), u"José"_s);
        // What is copied belongs to the new credit.
        QCOMPARE(RetornaCampo(u"CONTRIB_PREV_CONTRIBUICOES_DESCONTADAS"_s, u"In_Ano_Mes_Competencia || Da_Vencimento_Competencia"_s,
                              u"Id_Declaracao = ? AND Va_Remuneracao_Recebida = 1000"_s, {second}), u"20140618072014"_s);
    }

    void allOrNothing()
    {
        const QString count = u"SELECT count(*) FROM DECLARACAO"_s;
        const int before = gBancoDados.value(count).toInt();
        gBancoDados.execute(u"CREATE TRIGGER full BEFORE INSERT ON RESPONSAVEL_PJ BEGIN SELECT RAISE(ABORT, 'full'); END"_s);
        QVERIFY_THROWS_EXCEPTION(DatabaseError, Grava_Novo_Documento(NovoDocumentoValido(u"01"_s, u"01"_s, u"08"_s)));
        gBancoDados.execute(u"DROP TRIGGER full"_s);
        QCOMPARE(gBancoDados.value(count).toInt(), before);
    }

private:
    void everyCase(const TipoNovoDocumento &valid, QSet<QString> &reached)
    {
        const QStringList document = {valid.Co_Tipo_Contribuinte, valid.Co_Tipo_Documento, valid.Co_Tipo_Credito, valid.Co_Oriundo_Acao_Judicial};
        const bool pessoa = valid.Co_Tipo_Contribuinte == "02" && !valid.cancelamento(), empresa = valid.Co_Tipo_Contribuinte == "01";
        for (const QVariantMap &fields : detalhes(valid))
            for (int flags = 0; flags < (pessoa && valid.Co_Tipo_Documento == "02" ? 16 : 8); ++flags) {
                TipoNovoDocumento d = valid;
                for (auto field = fields.cbegin(); field != fields.cend(); ++field)
                    d.atribui(field.key().toLatin1(), field.value());
                if (!d.cancelamento())
                    informa(d, flags & 1, flags & 2);
                if (flags & 4 && pessoa) {
                    d.In_Situacao_Especial_Titular = "1";
                    d.Co_Evento_Titular_Credito = "01";
                } else if (flags & 4 && empresa)
                    d.In_PJ_Liquidacao_Voluntaria = "1";
                if (flags & 8) {
                    d.In_Outros_Beneficiarios = "1";
                    d.Da_Alvara_Judicial = "10032021";
                }
                const qint64 id = aceitando([&] { return Confirma_Novo_Documento(d).idDeclaracao; });
                QVERIFY2(id || m_shown.last() != TextoMensagem(u"0001041"_s), qPrintable((document + m_shown).join(u' ')));
                if (!id)
                    continue;
                QVERIFY(CarregaDocumento(id));
                QVERIFY(ExisteRegistro(RetornaTabelaCredito(d.Co_Tipo_Credito, d.Co_Oriundo_Acao_Judicial), u"Id_Declaracao = ?"_s, {id}));
                reached.insert(gDeclaracao.Nu_Perfil);
            }
    }
};

QTEST_MAIN(TestNovoDocumento)
#include "test_novo_documento.moc"
