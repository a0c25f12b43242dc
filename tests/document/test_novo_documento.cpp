/*
 * Creates new documents from a valid one and checks what is accepted, what is refused and what the
 * database holds afterwards. One test combines taxpayer, kind, credit and origin as the option
 * lists offer them, and saves the variants to see which profiles they reach. The table-driven
 * tests start from a valid document too, change a few fields and compare the refusal, the message
 * or the saved rows. Questions are answered from a queue filled before the action runs, and the
 * texts shown are kept in a member for the checks. The globals gDeclaracao and gCredito are read
 * only after CarregaDocumento has loaded the saved document.
 */
#include "NovoDocumentoValido.h"
#include "framework/mensagens.h"
#include "support/Banco.h"

// The database is a member and so lasts for all the tests of the class. A test that counts
// documents or expects a certain sequential number has to allow for those that the other tests
// saved.
class TestNovoDocumento : public QObject {
    Q_OBJECT
    Banco m_banco;
    // Texts of the messages of the last action in the order they appeared, so that last() is the
    // final one. Each call of aceitando replaces them, therefore they must be checked before the
    // next call.
    QStringList m_shown;

    // Accepts whatever is asked.
    template <class Action> auto aceitando(Action action)
    {
        // Ten answers are queued because the number of questions differs from document to
        // document. An action that asks more than ten times would run out of them.
        for (int i = 0; i < 10; ++i)
            MessageBox::setNextAnswer(MessageBox::Ok);
        // The answers must be in the queue before this call, as the boxes open while the action
        // runs.
        const auto result = action();
        m_shown = MessageBox::takeShown();
        // Answers that nobody used would be given to the questions of the next action. Empty boxes
        // use them up, and this comes after the texts were taken so that the empty ones don't end
        // up in m_shown.
        while (MessageBox::waitingAnswers())
            MessageBox::show({}, 0);
        // Throws away the texts of the empty boxes, which the next takeShown would otherwise
        // return.
        MessageBox::takeShown();
        return result;
    }

    // What the frame of the credit can add to a valid document: an assessment, a payment, a period.
    static QStringList detalhes(const TipoNovoDocumento &d)
    {
        // The branches go from the general to the particular: origin 01 and cancellations leave
        // before the credit is looked at, so the payments below are tried only for the other
        // origin.
        const int tipo = d.Co_Tipo_Credito.numero();
        // One entry is needed even where nothing varies: everyCase loops over this list, and an
        // empty one would leave the document untested.
        if (d.Co_Oriundo_Acao_Judicial == "01" || d.cancelamento())
            return {u""_s};
        // Each entry is a set of fields for Altera, separated by spaces. Taxpayer 01 has no
        // variant with code 0211, so its fourth entry repeats the first and the unchanged document
        // is simply tried twice.
        if (tipo == 4)
            return {u""_s, u"Co_Tipo_Darf=02 Co_Receita=6106 In_Grupo_Tributo=07"_s,
                    u"Co_Tipo_Darf=04 Nu_Darf_Numerado=07011712000000008"_s,
                    d.Co_Tipo_Contribuinte == "01" ? u""_s
                        : u"Co_Tipo_Darf=03 Co_Receita=0211 In_Grupo_Tributo=01 In_Exercicio=2018"_s};
        // The assessment by the head office for the IPI, the head office alone, and neither of the
        // two.
        if (tipo == 1)
            return {u""_s, u"In_EhMatriz=1 In_Matriz_IPI=1"_s, u"In_EhMatriz=1"_s};
        // There is no entry without a period here, so these declarations are tried as 01 and as 02
        // with its month. The period also decides in informa whether an earlier request is needed.
        if (d.Co_Tipo_Documento == "03" && (tipo == 8 || tipo == 9 || tipo == 18 || tipo == 19))
            return {u"Co_Periodo_Credito=01"_s, u"Co_Periodo_Credito=02 In_Mes=05"_s};
        return {u""_s};
    }

    // The credit may have been informed before: in a process, in another document, or in both.
    static void informa(TipoNovoDocumento &d, bool processo, bool documento)
    {
        // Credits that a declaration can only use after a request, or the documents of which lie in a certain time
        const int tipo = d.Co_Tipo_Credito.numero();
        // A declaration of credit 8 with period 01 counts as one that needs a request, with period
        // 02 it doesn't. The period must therefore be in the document before this function is
        // called.
        const bool pedido = d.Co_Tipo_Documento == "03"
            && (tipo == 10 || tipo == 11 || tipo == 17 || d.PISPASEPCofins.Co_Periodo_Credito == "01");
        // Credit 17 needs a request among the documents, but its process keeps nature 04 like that
        // of the credits without a request.
        if (processo)
            InformaProcesso(d, pedido && tipo != 17 ? u"01"_s : u"04"_s);
        // The dates are day, month and year with two digits each, and the first condition that
        // fits wins. Credit 15 gets 150215 although it also lies between 4 and 17; credit 8 gets
        // 150813; credits 2, 5 and 18 fall through to 150819. The last argument is the kind of the
        // earlier document: 1 where a request is needed, otherwise 3.
        if (documento)
            InformaDocumento(d, tipo == 1 || tipo == 99 ? u"150307"_s : tipo >= 14 && tipo <= 16 ? u"150215"_s
                             : tipo >= 4 && tipo <= 17 && tipo != 5 ? u"150813"_s : u"150819"_s, pedido ? 1 : 3);
    }

    // Creates each variant of a document that the rules accept.
    void everyCase(const TipoNovoDocumento &valid, QSet<QString> &reached)
    {
        // Both are taken from the valid document, which the variants below don't change in these
        // two fields.
        const bool pessoa = valid.Co_Tipo_Contribuinte == "02", restituicao = valid.Co_Tipo_Documento == "02";
        // The bits of flags are independent choices: 1 an earlier process, 2 an earlier document,
        // 4 a special situation, 8 other beneficiaries. Bit 8 is reached only in a restitution of
        // a person, which has 16 combinations instead of 8; a cancellation has one. Credit 4 of a
        // person with origin 02 thus gives 4 details by 16 flags, 64 attempts.
        for (const QString &fields : detalhes(valid))
            for (int flags = 0; flags < (valid.cancelamento() ? 1 : pessoa && restituicao ? 16 : 8); ++flags) {
                // Each attempt starts from a fresh copy, otherwise the fields of one combination
                // would remain in the next.
                TipoNovoDocumento d = valid;
                Altera(d, fields);
                // The details come first because informa reads the period that they may have set.
                // A cancellation is left without earlier process or document.
                if (!d.cancelamento())
                    informa(d, flags & 1, flags & 2);
                // The same bit stands for different fields: a person has an event of the holder,
                // the other taxpayers a voluntary liquidation.
                if (flags & 4)
                    Altera(d, pessoa ? u"In_Situacao_Especial_Titular=1 Co_Evento_Titular_Credito=01"_s
                                     : u"In_PJ_Liquidacao_Voluntaria=1"_s);
                // The date goes with the box, since beneficiaries without it are refused, as the
                // case "beneficiaries without order" in rules_data shows.
                if (flags & 8)
                    Altera(d, u"In_Outros_Beneficiarios=1 Da_Alvara_Judicial=10032021"_s);
                // The id is zero when the document was refused. The lambda returns only the id,
                // which is enough to tell the two outcomes apart.
                const qint64 id = aceitando([&] { return Confirma_Novo_Documento(d).idDeclaracao; });
                // A refusal is no failure here, as some combinations go against the rules. It
                // fails only if the last message is 0001041. Reading last() also requires that a
                // refusal has shown at least one message.
                QVERIFY(id || m_shown.last() != TextoMensagem(u"0001041"_s));
                if (!id)
                    continue;
                // Loading fills gDeclaracao, which is read below, and shows that what was saved
                // can be opened.
                QVERIFY(CarregaDocumento(id));
                // The table of the credit depends on its type and its origin, and must have a row
                // of the new document.
                QVERIFY(ExisteRegistro(RetornaTabelaCredito(d.Co_Tipo_Credito, d.Co_Oriundo_Acao_Judicial),
                                       u"Id_Declaracao = ?"_s, {id}));
                // A set, since many variants lead to the same profile.
                reached.insert(gDeclaracao.Nu_Perfil);
            }
    }

    // One row of a test table. The document is four codes separated by spaces, the inputs are
    // pairs of name and value, also separated by spaces, so a value can't contain one. An empty
    // code stands for a document that is accepted or that brings no message.
    struct Case { const char *name, *document, *inputs, *code, *field; };

    // Used by two tables of cases, so that currentCase finds the same column names in both.
    static void columns(std::span<const Case> cases)
    {
        QTest::addColumn<QString>("document");      // taxpayer, kind, credit, origin
        QTest::addColumn<QString>("inputs");        // changed; "processo" its nature, "documento" its date and kind
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("field");
        // The name tells which case failed and can be given on the command line to run that case
        // alone.
        for (const Case &c : cases)
            QTest::newRow(c.name) << QString::fromLatin1(c.document) << QString::fromLatin1(c.inputs)
                                  << QString::fromLatin1(c.code) << QString::fromLatin1(c.field);
    }
    // Builds the document of the current row. It works only inside a running test function, where
    // QFETCH has a row to read from.
    static TipoNovoDocumento currentCase()
    {
        QFETCH(QString, document);
        QFETCH(QString, inputs);
        // "01 03 04 02" gives taxpayer 01, kind 03, credit 04 and origin 02. The four parts are
        // indexed without a check, so a row must have them all.
        const QStringList part = document.split(u' ');
        TipoNovoDocumento d = NovoDocumentoValido(part[0], part[1], part[2], part[3]);
        // The inputs are applied from left to right and a later one wins. "sucedida=99888777000100
        // Va_Percentual_Sucedida=100.01" first sets the percentage to 100 and then to 100.01; the
        // other way round the case would test nothing.
        for (const QString &input : inputs.split(u' ')) {
            // The value is everything after the first equals sign, and is empty in "Nu_CPF_CNPJ=",
            // which is how a row clears a field.
            const QString name = input.section(u'=', 0, 0), value = input.section(u'=', 1);
            // Four names are shorthands, anything else is a field for Altera. "documento=150319/2"
            // is a date of six digits and the kind in the last one.
            // "ultimo=150420/3/2/11222333000181" is date, kind, credit and the number of the
            // company. "sucedida" fills the whole succession, so that a row needs to spell out
            // only what it changes in it.
            if (name == u"processo")
                InformaProcesso(d, value);
            else if (name == u"documento")
                InformaDocumento(d, value.left(6), value.right(1).toInt());
            else if (name == u"ultimo")         // date, kind and credit
                d.Nu_Ultima_KElta = NumeroDocumentoEntregue(value.section(u'/', 3), value.left(6),
                                                            value.section(u'/', 1, 1).toInt(),
                                                            value.section(u'/', 2, 2).toInt());
            else if (name == u"sucedida")
                Altera(d, u"In_Credito_Sucedida=1 Co_Evento_Sucedida=01 Da_Evento_Sucedida=10012020 "
                          "Va_Percentual_Sucedida=100 Nu_CNPJ_Sucedida="_s + value);
            else
                Altera(d, input);
        }
        return d;
    }

private slots:
    // Whatever the rules accept has a profile and opens, and each profile is reached.
    void everyDocument()
    {
        // Collected over all the combinations, because a single document reaches only its own
        // profile.
        QSet<QString> reached;
        // The credits and origins come from the functions that offer them, so a new option is
        // tested without a change here. The origins are asked for with a document that has no
        // origin given yet, and then the document is built again with each of them.
        for (const QString &contribuinte : {u"01"_s, u"02"_s, u"03"_s})
            for (const QString &tipo : {u"01"_s, u"02"_s, u"03"_s, u"04"_s, u"08"_s})
                for (const Opcao &credito : OpcoesTipoCredito(tipo, contribuinte))
                    for (const Opcao &origem : OpcoesOrigem(NovoDocumentoValido(contribuinte, tipo, credito.codigo)))
                        everyCase(NovoDocumentoValido(contribuinte, tipo, credito.codigo, origem.codigo), reached);
        // Looks from the table towards the documents: a profile that no accepted document reaches
        // counts as an error.
        QStringList missing;
        for (Query perfil(u"SELECT Nu_Perfil FROM PERFIS"_s); perfil.next();)
            if (!reached.contains(perfil.text("Nu_Perfil")))
                missing.append(perfil.text("Nu_Perfil"));
        QCOMPARE(missing, QStringList());
    }

    // Each row is a valid document with a small change and names the code and the field of the
    // expected refusal. Rows with two empty strings must be accepted; many of them stand next to a
    // refused one to mark the exact limit.
    void rules_data()
    {
        // The valid documents are dated 15 March 2021, on which several limits rest. A first
        // document of 150321 is accepted and one of 160321 refused; the first quarter of 2021 and
        // the month of March are not over; the thirteenth salary of 2021 is refused and that of
        // 2020 accepted. Similarly a withdrawal of 09052019 is refused and one of 10052019
        // accepted. Whoever changes the date or the defaults of the valid document must go through
        // these rows again.
        static constexpr Case cases[] = {
            {"too early", "01 03 04 02", "Da_Criacao_Declaracao=31032017", "0000030", "Da_Criacao_Declaracao"},
            {"too late", "01 03 04 02", "Da_Criacao_Declaracao=01012031", "0000040", "Da_Criacao_Declaracao"},
            {"no taxpayer", "01 03 04 02", "Nu_CPF_CNPJ=", "0000040", "Nu_CPF_CNPJ"},
            {"a company with a CPF", "01 03 04 02", "Nu_CPF_CNPJ=52998224725", "0000380", "Nu_CPF_CNPJ"},
            {"qualification of the credit", "01 03 12 02", "Co_Qualificacao=06", "0000060", "Co_Qualificacao"},
            {"cancellation", "01 08 12 02", "Co_Qualificacao=10", "", ""},

            {"process without nature", "01 03 02 02", "processo=00", "0000120", "Co_Natureza_Processo"},
            {"request after a request", "01 02 02 02", "processo=05", "0000130", "Co_Natureza_Processo"},
            {"the same for a person", "02 02 04 02", "processo=05", "", ""},
            {"number without its box", "01 03 02 02", "Nu_ProcAdm_Anterior=1", "0999999", "In_ProcAdm_Anterior"},
            {"first document of the same day", "01 03 02 02", "documento=150321/3", "", ""},
            {"first document of the next day", "01 03 02 02", "documento=160321/3", "0000160", "Nu_KElta_Inicial"},
            {"rectifying first document", "01 03 02 02", "documento=150320/7", "0000155", "Nu_KElta_Inicial"},
            {"first document of another credit", "01 03 02 02",
                "documento=150320/3 Co_Tipo_Credito=03", "0000162", "Nu_KElta_Inicial"},
            {"last document only for companies", "02 03 04 02",
                "documento=150813/3 Nu_Ultima_KElta=1", "0999999", "Nu_Ultima_KElta"},
            {"last document", "01 03 02 02", "documento=150320/3 ultimo=150321/3/2/11222333000181", "", ""},
            {"last document of another company", "01 03 02 02",
                "documento=150320/3 ultimo=150420/3/2/99888777000100", "0000273", "Nu_Ultima_KElta"},
            {"last document of another credit", "01 03 02 02",
                "documento=150320/3 ultimo=150420/3/3/11222333000181", "0000272", "Nu_Ultima_KElta"},
            {"last document before the first", "01 03 02 02",
                "documento=150320/3 ultimo=140320/3/2/11222333000181", "0000280", "Nu_KElta_Inicial"},
            {"last document after this one", "01 03 02 02",
                "documento=150320/3 ultimo=160321/3/2/11222333000181", "0000285", "Nu_Ultima_KElta"},
            {"negative balance informed before it was one", "01 03 02 02",
                "documento=301218/3", "0000685", "Da_Final"},
            {"IPI without last document", "01 03 01 02",
                "documento=150307/1 Nu_Ultima_KElta=", "0000267", "Nu_Ultima_KElta"},

            {"successor of itself", "01 03 02 02", "sucedida=11222333000262", "0000320", "Nu_CNPJ_Sucedida"},
            {"split of nothing", "01 03 02 02",
                "sucedida=99888777000100 Va_Percentual_Sucedida=0", "0000370", "Va_Percentual_Sucedida"},
            {"split of more than all", "01 03 02 02",
                "sucedida=99888777000100 Va_Percentual_Sucedida=100.01", "0005055", "Va_Percentual_Sucedida"},
            {"split of all", "01 03 02 02", "sucedida=99888777000100", "", ""},
            {"IPI of a branch of the succeeded company", "01 01 01 02",
                "sucedida=99888777000100 Nu_CNPJ_Estabelecimento=99888777000282", "0000426", "Nu_CNPJ_Sucedida"},
            {"IPI of a branch that is told as succeeded", "01 01 01 02",
                "sucedida=99888777000282 Nu_CNPJ_Estabelecimento=99888777000282", "", ""},
            {"IPI of a third company", "01 01 01 02",
                "sucedida=99888777000100 Nu_CNPJ_Estabelecimento=33444555000181", "0000425",
                "Nu_CNPJ_Estabelecimento"},
            {"third party is the taxpayer", "02 03 07 01",
                "In_Credito_Terceiros=1 Nu_CNPJ_Terceiros=52998224725", "0000895", "Nu_CNPJ_Terceiros"},
            {"third party of the same company", "01 03 07 01",
                "In_Credito_Terceiros=1 Nu_CNPJ_Terceiros=11222333000262", "0000400", "Nu_CNPJ_Terceiros"},
            {"beneficiaries without order", "02 02 04 02",
                "In_Outros_Beneficiarios=1", "0001310", "Da_Alvara_Judicial"},

            {"lawsuit under way", "01 03 04 01", "In_Julgado=0 Da_Transito_Julgado=", "0000900", "In_Julgado"},
            {"old enabling process, new number", "01 03 04 01",
                "Nu_Processo_Habilitacao=10166123456201098", "0001050", "Nu_Processo"},
            {"new enabling process, old number", "01 03 04 01",
                "Nu_Processo=200134000123456", "0001060", "Nu_Processo"},
            {"enabling process as the earlier one", "01 03 04 01",
                "processo=04 Nu_ProcAdm_Anterior=10166123456201926", "0001039", "In_ProcAdm_Anterior"},
            {"lawsuit asked for before", "01 03 04 01", "processo=04", "", ""},
            {"withdrawal before the judgment", "01 03 04 01",
                "Co_Tipo_Acao=02 In_Desistencia_Execucao=1 Da_Homologacao_Pedido=09052019",
                "0000980", "Da_Homologacao_Pedido"},
            {"withdrawal on the day", "01 03 04 01",
                "Co_Tipo_Acao=02 In_Desistencia_Execucao=1 Da_Homologacao_Pedido=10052019", "", ""},

            {"IPI quarter not over", "01 01 01 02",
                "In_Ano_Apuracao=2021 In_Trimestre_Apuracao=1", "0000450", "In_Trimestre_Apuracao"},
            {"small company without month", "01 01 01 02",
                "In_Ano_Apuracao=2003 In_IPI_MeEPP=1", "0000480", "In_Mes_Apuracao_IPI"},
            {"small company, month of another quarter", "01 01 01 02",
                "In_IPI_MeEPP=1 In_Mes_Desenquadramento=07", "0000485", "In_Mes_Desenquadramento"},
            {"small company after 2007", "01 01 01 02",
                "In_Ano_Apuracao=2008 In_IPI_MeEPP=1", "0000482", "In_IPI_MeEPP"},
            {"ten-day assessment, last quarter", "01 01 01 02", "In_Ano_Apuracao=2009 In_IPI_Dec_Mensal=1", "", ""},
            {"ten-day assessment after it", "01 01 01 02",
                "In_Ano_Apuracao=2009 In_Trimestre_Apuracao=3 In_IPI_Dec_Mensal=1", "0000491", "In_IPI_Dec_Mensal"},
            {"residual IPI first informed", "01 01 99 02", "", "0000500", "In_Outra_KElta"},
            {"IPI of 2007 used before it was asked for", "01 03 01 02",
                "In_Ano_Apuracao=2007", "0000508", "In_Outra_KElta"},

            {"year ends in June", "01 03 02 02", "Da_Final=30062018", "0000699", "Da_Final"},
            {"year before the exercise's", "01 03 02 02", "In_Exercicio=2020", "0000703", "Da_Final"},
            {"exercise after the succession", "01 03 02 02",
                "sucedida=99888777000100 In_Exercicio=2021", "0000701", "In_Exercicio"},
            {"quarter and dates", "01 03 03 02",
                "Co_Forma_Apuracao=02 In_Exercicio= In_Ano_Apuracao=2018 In_Trimestre_Apuracao=1",
                "0000698", "Da_Final"},

            {"revenue code not of a credit", "01 03 04 02", "Co_Receita=0190", "0000812", "Co_Receita"},
            {"quotas of another tax", "02 02 04 02",
                "Co_Tipo_Darf=03 Co_Receita=4600 In_Grupo_Tributo=01 In_Exercicio=2019", "0000814", "Co_Receita"},
            {"quotas", "02 02 04 02", "Co_Tipo_Darf=03 Co_Receita=0211 In_Grupo_Tributo=01 In_Exercicio=2019", "", ""},
            {"unknown revenue code", "01 03 04 02", "Co_Receita=9999", "0000813", "Co_Receita"},
            {"paid lately, informed before", "01 03 04 02", "documento=150319/2", "0000828", "In_Outra_KElta"},
            {"paid long ago, declared in 2011", "01 03 04 02",
                "Da_Arrecadacao=15032009 documento=150311/3", "0000833", "Da_Arrecadacao"},

            {"quarterly export first informed", "01 03 08 02",
                "Co_Periodo_Credito=01", "0006938", "In_ProcAdm_Anterior"},
            {"quarterly export, restitution before", "01 03 08 02",
                "Co_Periodo_Credito=01 processo=02", "0006942", "Co_Natureza_Processo"},
            {"export of 2014", "01 01 08 02", "In_Ano=2014", "0006936", "In_Ano"},
            {"domestic market too early", "01 01 10 02", "In_Ano=2004", "0007942", "In_Ano"},
            {"packaging too early", "01 03 13 02", "In_Ano=2005 In_Trimestre=1", "0008770", "In_Ano"},
            {"month not over", "01 03 18 02",
                "Co_Periodo_Credito=02 In_Ano=2021 In_Trimestre=1 In_Mes=03", "0006975", "In_Mes"},
            {"month of another quarter", "01 03 18 02", "Co_Periodo_Credito=02 In_Mes=07", "0006970", "In_Mes"},
            {"monthly, informed before", "01 03 19 02",
                "Co_Periodo_Credito=02 In_Mes=05 documento=150819/3", "0006973", "In_Outra_KElta"},
            {"packaging informed before", "01 03 22 02", "documento=150819/3", "0006974", "In_Outra_KElta"},
            {"Reintegra too early", "01 01 17 02", "In_Ano=2011", "0009220", "In_Ano"},
            {"Reintegra used before it was asked for", "01 03 17 02", "", "0009280", "In_Outra_KElta"},
            {"import without process", "01 03 20 02", "", "0009286", "In_ProcAdm_Anterior"},

            {"branch of another company", "01 03 15 02",
                "Nu_CNPJ_CEI_Det_Cred=11222333000182", "0009020", "Nu_CNPJ_CEI_Det_Cred"},
            {"retention declared after March 2015", "01 03 15 02",
                "documento=150415/3", "0009053", "In_Outra_KElta"},
            {"reimbursement without month", "01 04 14 02", "In_Mes_Competencia=", "0009030", "In_Mes_Competencia"},
            {"thirteenth salary of the year", "01 04 14 02",
                "In_Mes_Competencia=13 In_Ano_Competencia=2021", "0009040", "In_Mes_Competencia"},
            {"thirteenth salary of the year before", "01 04 14 02",
                "In_Mes_Competencia=13 In_Ano_Competencia=2020", "", ""},
            {"worker's number of one digit", "02 02 16 02",
                "Nu_CNPJ_CEI_Det_Cred=11111111116", "0009116", "Nu_CNPJ_CEI_Det_Cred"},
            {"CPF as worker's number", "02 02 16 02",
                "Nu_CPF_CNPJ=38123456760 Nu_CNPJ_CEI_Det_Cred=38123456760", "0009110", "Nu_CNPJ_CEI_Det_Cred"},
            {"another worker's number", "02 02 16 02", "Nu_CNPJ_CEI_Det_Cred=38123456760", "", ""},
            {"CEI registration", "02 02 16 02",
                "In_Rec_Efetuado_Matricula_CEI=1 Nu_Matricula_CEI=123", "0009080", "Nu_Matricula_CEI"},
        };
        columns(cases);
    }
    // Asks the rules alone, so nothing is saved and the order of the rows doesn't matter.
    void rules()
    {
        const TipoNovoDocumento d = currentCase();
        // The rules may ask questions before they decide, and these are answered with Ok; a
        // refusal comes back as a value with code and field.
        const std::optional<Recusa> refused = aceitando([&] { return Critica_Novo_Documento(d); });
        // A document without refusal gives two empty strings, the same as the row of an accepted
        // case.
        QTEST(refused ? refused->codigo : QString(), "code");
        // The field is compared as well, since the right code at the wrong field would send the
        // user to the wrong place.
        QTEST(refused ? refused->campo : QString(), "field");
    }

    // Cases of the time limit, in pairs around the last day where possible: a document created on
    // 31122023 brings no message, on 01012024 it brings 0000991. For a credit asked for before,
    // the date of the request counts: 300618 is in time and 010718 too late.
    void timeLimit_data()
    {
        // The last column stays empty because timeLimit doesn't read it; it is there only since
        // the columns are shared with the rules.
        static constexpr Case cases[] = {
            {"last day", "01 02 02 02", "Da_Criacao_Declaracao=31122023", "", ""},
            {"a day later", "01 02 02 02", "Da_Criacao_Declaracao=01012024", "0000991", ""},
            {"asked for in time", "01 03 08 02", "Co_Periodo_Credito=01 documento=300618/1", "", ""},
            {"asked for too late", "01 03 08 02", "Co_Periodo_Credito=01 documento=010718/1", "0000990", ""},
            {"declared before", "01 03 05 02", "Da_Criacao_Declaracao=01012024 documento=150819/3", "0000992", ""},
            {"packaging declared before", "01 03 12 02", "documento=150813/3", "0000991", ""},
            {"lawsuit", "01 03 04 01", "Da_Transito_Julgado=10052015", "0000994", ""},
            {"lawsuit that ended after its enabling process", "01 03 04 01",
                "Da_Transito_Julgado=02012020", "0000935", ""},
            {"lawsuit withdrawn", "01 03 04 01",
                "Da_Transito_Julgado=10052014 Co_Tipo_Acao=02 In_Desistencia_Execucao=1 Da_Homologacao_Pedido=10052015",
                "0000995", ""},
        };
        columns(cases);
    }
    void timeLimit()
    {
        QFETCH(QString, code);
        const TipoNovoDocumento d = currentCase();
        // The returned value is dropped on purpose: what counts here is the message, whether or
        // not the document is refused afterwards.
        aceitando([&] { return Critica_Novo_Documento(d).has_value(); });
        // The whole list is compared, so that a second message fails the test as much as a missing
        // one.
        QCOMPARE(m_shown, code.isEmpty() ? QStringList() : QStringList(TextoMensagem(code)));
    }

    // The last question tells who corrects a document that its use is no earlier one: that can't be changed later.
    void usedBefore()
    {
        // The same document without and with an earlier one, so that the text is shown to depend
        // on that alone.
        for (const bool before : {false, true}) {
            TipoNovoDocumento d = NovoDocumentoValido(u"01"_s, u"03"_s, u"02"_s);
            // Same company, kind and credit as the document, and an earlier date, 15 January 2020,
            // so that the rules accept it.
            const QString number = NumeroDocumentoEntregue(u"11222333000181"_s, u"150120"_s, 3, 2);
            // The marker %1 occurs twice and arg replaces both: one document is the first and also
            // the last.
            if (before)
                Altera(d, u"In_Outra_KElta=1 Nu_KElta_Inicial=%1 Nu_Ultima_KElta=%1"_s.arg(number));
            QVERIFY(aceitando([&] { return Confirma_Novo_Documento(d).idDeclaracao; }));
            // Compared with the flag instead of verified, which also demands that the text is
            // absent when nothing was informed.
            QCOMPARE(m_shown.last().contains(TextoMensagem(u"0001046"_s)), before);
        }
    }

    // The assessment book has the periods in which the IPI of the quarter was assessed.
    void book_data()
    {
        QTest::addColumn<QString>("inputs");
        // Each period is the month in two digits and a digit for the part of the month, 0 being
        // the whole month. "041 042 043" is April in three parts of ten days, "050" is May
        // undivided.
        QTest::addColumn<QString>("periods");
        QTest::newRow("ten days") << u"In_Ano_Apuracao=2003"_s << u"041 042 043 051 052 053 061 062 063"_s;
        // Fortnights give two parts a month, so no period ends in 3.
        QTest::newRow("fortnights") << u"In_Ano_Apuracao=2004 In_IPI_Dec_Quinz=2"_s << u"041 042 051 052 061 062"_s;
        QTest::newRow("months") << u"In_IPI_Dec_Mensal=2"_s << u"040 050 060"_s;
        // Within one quarter the division changes: April 2009 still has three parts, May and June
        // are whole.
        QTest::newRow("ten days, which ended in April") << u"In_Ano_Apuracao=2009 In_IPI_Dec_Mensal=1"_s
                                                        << u"041 042 043 050 060"_s;
        // The month given is the last one as a small company: April and May are whole, and June
        // returns to ten days.
        QTest::newRow("small company until May") << u"In_IPI_Dec_Mensal=1 In_IPI_MeEPP=1 In_Mes_Desenquadramento=05"_s
                                                 << u"040 050 061 062 063"_s;
    }
    void book()
    {
        QFETCH(QString, inputs);
        TipoNovoDocumento d = NovoDocumentoValido(u"01"_s, u"01"_s, u"01"_s);
        Altera(d, inputs);
        const qint64 id = aceitando([&] { return Confirma_Novo_Documento(d).idDeclaracao; });
        // Entries and outputs have the same periods. The rows are joined into one text, so that a
        // missing, additional or displaced period shows up in a single comparison.
        for (const char *table : {"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS", "IPI_QUADRO_DEMONSTRATIVO_SAIDAS"})
            QTEST(RetornaCampo(QString::fromLatin1(table), u"group_concat(In_Mes || In_Decendio, ' ')"_s,
                               u"Id_Declaracao = ?"_s, {id}), "periods");
        // The checks below read gCredito, which must first be filled with the saved credit.
        QVERIFY(CarregaDocumento(id));
        QCOMPARE(gCredito.IPI.Nu_CNPJ_Estabelecimento.texto(), u"11222333000181"_s);
        // The first month of the book is that of the quarter, the same 04 with which the expected
        // periods begin.
        QCOMPARE(gCredito.IPI.Nu_Primeiro_Mes_Livro.texto(), u"04"_s);
    }

    // What the header of the credit asks is answered there, and not "Não" from the beginning.
    void openQuestions_data()
    {
        // A question left open reads as an empty answer, while "0" is an answer already given.
        QTest::addColumn<QString>("credit");
        QTest::addColumn<QString>("inputs");
        QTest::addColumn<QString>("columns");
        QTest::addColumn<QString>("answers");
        // The first two rows ask for the same column and differ in credit and period: open for
        // credit 08 in 2011, but "0" for credit 11 in the first quarter of that year.
        const QString contribuicoes = u"In_Obrigada_Trimestre_EFD"_s;
        QTest::newRow("bookkeeping of the contributions") << u"08"_s << u"In_Ano=2011"_s << contribuicoes << u""_s;
        QTest::newRow("before it") << u"11"_s << u"In_Ano=2011 In_Trimestre=1"_s << contribuicoes << u"0"_s;
        // Two columns are joined in SQL, so that one row of the table checks both questions.
        QTest::newRow("since 2014") << u"18"_s << u""_s << u"In_Suspensao_PISPASEPCOFINS || In_Exportacao_Periodo"_s
                                    << u""_s;
    }
    void openQuestions()
    {
        QFETCH(QString, credit);
        QFETCH(QString, inputs);
        QFETCH(QString, columns);
        TipoNovoDocumento d = NovoDocumentoValido(u"01"_s, u"01"_s, credit);
        Altera(d, inputs);
        // Saved directly, without the rules and their questions, hence no answers are queued.
        const qint64 id = Grava_Novo_Documento(d);
        QTEST(RetornaCampo(RetornaTabelaCredito(credit, u"02"_s), columns, u"Id_Declaracao = ?"_s, {id}), "answers");
    }

    // Typed into a field for 17 digits, a number of 15 has two zeros before it.
    void oldProcessNumber()
    {
        TipoNovoDocumento d = NovoDocumentoValido(u"01"_s, u"01"_s, u"01"_s);
        // Fills in the process as a whole; its number is then replaced in the loop.
        InformaProcesso(d, u"01"_s);
        // Seventeen digits with two zeros in front and the plain fifteen must both be loaded as
        // the fifteen. Each pass saves a document of its own.
        for (const QString &number : {u"00108350012349568"_s, u"108350012349568"_s}) {
            d.Nu_ProcAdm_Anterior = number;
            QVERIFY(CarregaDocumento(Grava_Novo_Documento(d)));
            QCOMPARE(gCredito.Nu_ProcAdm_Anterior.texto(), u"108350012349568"_s);
        }
    }

    // Only what can have been delivered is cancelled.
    void cancellation_data()
    {
        // Here the document is only taxpayer and credit, not the four codes of the other tables:
        // the kind is always 08 and the origin is what is looked for.
        QTest::addColumn<QString>("document");
        QTest::addColumn<QString>("origins");
        QTest::newRow("other credits") << u"01 07"_s << u"01"_s;
        QTest::newRow("import declaration") << u"01 20"_s << u"02"_s;
        QTest::newRow("payment of a person") << u"02 04"_s << u"01 02"_s;
        QTest::newRow("residual IPI") << u"01 99"_s << u"01 02"_s;
    }
    void cancellation()
    {
        QFETCH(QString, document);
        QStringList origins;
        // Only the offered origins are asked for and nothing is saved. Their order counts too, as
        // they are joined and compared as one text.
        for (const Opcao &origem : OpcoesOrigem(NovoDocumentoValido(document.left(2), u"08"_s, document.right(2))))
            origins.append(origem.codigo);
        QTEST(origins.join(u' '), "origins");
    }

    // Follows one taxpayer through four documents: the second takes over name, representative and
    // contributions of the first, the third takes the bank account but no representative, and the
    // fourth shows which number follows a deleted one. The steps build on each other and can't be
    // reordered.
    void fromEarlierDocument()
    {
        TipoNovoDocumento d = NovoDocumentoValido(u"02"_s, u"02"_s, u"16"_s);
        // A CPF of its own, since documents of the same person saved by other tests would count as
        // earlier ones and shift the sequential numbers checked below.
        d.Nu_CPF_CNPJ = "11144477735";
        Altera(d, u"In_Situacao_Especial_Titular=1 Co_Evento_Titular_Credito=02"_s);
        const qint64 first = aceitando([&] { return Confirma_Novo_Documento(d).idDeclaracao; });
        // The name and the representative are written straight into the database, so that the
        // values found later can only come from this document.
        gBancoDados.execute(u"UPDATE DECLARACAO SET No_Nome_Empresarial = 'Maria' "
                            "WHERE Id_Declaracao = ?"_s, {first});
        gBancoDados.execute(u"UPDATE REPRESENTANTE_PF SET No_Representante = 'José' WHERE Id_Declaracao = ?"_s,
                            {first});
        // The contribution has no period and no due date, so those found in the copy must have
        // been set while copying.
        Insere(u"CONTRIB_PREV_CONTRIBUICOES_DESCONTADAS"_s, {{u"Id_Declaracao"_s, first}});

        // Another month than that of the first document, to tell the period of the new credit from
        // the old one.
        d.Previdenciario.In_Mes_Competencia = "06";
        // Saves d as it is at the time of the call, since it is captured by reference, and returns
        // a function that reads from the new document. Unlike aceitando it answers Yes twice, to
        // agree to the copy. The order of the four answers is fixed: one question more or fewer
        // would shift them.
        const auto copies = [&] {
            for (int answer : {MessageBox::Yes, MessageBox::Ok, MessageBox::Yes, MessageBox::Ok})
                MessageBox::setNextAnswer(answer);
            const qint64 id = Confirma_Novo_Documento(d).idDeclaracao;
            m_shown = MessageBox::takeShown();
            // The id is captured by value because it is gone when the outer lambda returns.
            return [id](const char *table, const char *expression) {
                return RetornaCampo(QString::fromLatin1(table), QString::fromLatin1(expression),
                                    u"Id_Declaracao = ?"_s, {id});
            };
        };
        const auto second = copies();
        QVERIFY(m_shown.last().contains(u"o nome, a data de nascimento e o representante"));
        // "Maria" from the first document and 002 as the number of the second, joined in one
        // query.
        QCOMPARE(second("DECLARACAO", "No_Nome_Empresarial || Nu_Sequencial"), u"Maria002"_s);
        QCOMPARE(second("REPRESENTANTE_PF", "No_Representante"), u"José"_s);
        // What is copied belongs to the new credit.
        QCOMPARE(second("CONTRIB_PREV_CONTRIBUICOES_DESCONTADAS",
                        "In_Ano_Mes_Competencia || Da_Vencimento_Competencia"), u"20140618072014"_s);

        // Who represents nobody any more does not come over, and the newest account where one is asked for.
        Altera(d, u"In_Situacao_Especial_Titular=0 Co_Evento_Titular_Credito=00"_s);
        // Both documents get an account made of 10 and their number, 10001 and 10002. Finding
        // 10002 in the third therefore proves that the newest was taken.
        gBancoDados.execute(u"UPDATE DECLARACAO SET In_Tipo_Conta = '1', Nu_CC_Titular = '10' || Nu_Sequencial "
                            "WHERE Nu_CPF_CNPJ = '11144477735'"_s);
        const auto third = copies();
        // The message lists only what was copied: the account has joined the list and the
        // representative has left it.
        QVERIFY(m_shown.last().contains(u"o nome, a data de nascimento e a conta bancária 10002-"));
        QVERIFY(m_shown.last().contains(u"informada em 15/03/2021"));
        QCOMPARE(third("DECLARACAO", "Nu_CC_Titular"), u"10002"_s);
        // Where the table has no row for the document, the text read is empty.
        QCOMPARE(third("REPRESENTANTE_PF", "No_Representante"), QString());

        // Files of a deleted document may exist, so that nobody else gets its number.
        gBancoDados.execute(u"DELETE FROM DECLARACAO WHERE Nu_CPF_CNPJ = '11144477735' AND Nu_Sequencial = '003'"_s);
        // Counting on from the highest number still in the table would give 003 again. The 004
        // expected here requires that the number of the deleted document is remembered.
        QVERIFY(CarregaDocumento(Grava_Novo_Documento(d)));
        QCOMPARE(gDeclaracao.Nu_Sequencial.texto(), u"004"_s);
    }

    // A save that fails partway must leave no document behind.
    void allOrNothing()
    {
        const QString count = u"SELECT count(*) FROM DECLARACAO"_s;
        // Compared with the count from before, not with zero, as other tests have saved documents
        // in the same database.
        const int before = gBancoDados.value(count).toInt();
        // Makes each insert into this one table fail. In SQLite, ABORT undoes only the statement
        // that failed, so the rows written before it disappear only if the save itself rolls back.
        gBancoDados.execute(u"CREATE TRIGGER full BEFORE INSERT ON RESPONSAVEL_PJ "
                            "BEGIN SELECT RAISE(ABORT, 'full'); END"_s);
        QVERIFY_THROWS_EXCEPTION(DatabaseError, Grava_Novo_Documento(NovoDocumentoValido(u"01"_s, u"01"_s, u"08"_s)));
        // The trigger would make later saves in this database fail as well.
        gBancoDados.execute(u"DROP TRIGGER full"_s);
        QCOMPARE(gBancoDados.value(count).toInt(), before);
    }
};

// The class with Q_OBJECT is defined in this source, so the output of moc has to be included after
// it.
QTEST_MAIN(TestNovoDocumento)
#include "test_novo_documento.moc"
