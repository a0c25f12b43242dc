/*
 * Checks the lookups, sums, option lists and summary texts that the program draws from its
 * database, with one Banco member shared by all slots. Part of the input travels through global
 * records such as gDeclaracao and gFicha instead of arguments, so slots set these before a call,
 * and init clears them before each test. Rows that a slot inserts or deletes are not put back by
 * the slot itself. New tests should therefore filter by their own document id or use codes of
 * their own.
 */
#include "support/Banco.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"

class TestConsultas : public QObject {
    Q_OBJECT
    Banco m_banco;

    // Joining the codes lets a single comparison check both which options are offered and their
    // order.
    static QString codes(const QList<Opcao> &options)
    {
        QStringList codes;
        for (const Opcao &option : options)
            codes.append(option.codigo);
        return codes.join(u' ');
    }

private slots:
    // Qt Test runs this before every slot. Without it, the qualification set in choices would
    // still offer a third account type to whatever runs next.
    void init() { LimpaRegistrosGlobais(); }

    void fields()
    {
        QCOMPARE(RetornaCampo(u"CB_PAMES"_s, u"No_NoMes"_s, u"In_Mes = ?"_s, {u"03"_s}), u"Março"_s);
        // An empty condition takes in the whole table, so the ordering alone decides which row
        // supplies the value.
        QCOMPARE(RetornaCampo(u"CB_PAMES"_s, u"No_NoMes"_s, {}, {}, u"In_Mes DESC"_s), u"Dezembro"_s);
        // The value is bound to the placeholder, so quotes in it are plain text that matches no
        // month; no match gives an empty string.
        QCOMPARE(RetornaCampo(u"CB_PAMES"_s, u"No_NoMes"_s, u"In_Mes = ?"_s, {u"' OR '1'='1"_s}), QString());
        // With the last argument true, one match is not enough: the first quarter has three months
        // and passes, month 01 has a single row and fails.
        QVERIFY(ExisteRegistro(u"CB_PAMES"_s, u"In_Trimestre = ?"_s, {u"1"_s}, true));
        QVERIFY(ExisteRegistro(u"CB_PAMES"_s, u"In_Mes = ?"_s, {u"01"_s}));
        QVERIFY(!ExisteRegistro(u"CB_PAMES"_s, u"In_Mes = ?"_s, {u"01"_s}, true));
        QVERIFY(!ExisteRegistro(u"CB_PAMES"_s, u"In_Mes = ?"_s, {u"13"_s}));
    }

    // 0.10 + 0.20 three thousand times drifts in binary fractions.
    void sums()
    {
        const qint64 id = NovoDocumento();
        for (int i = 0; i < 3000; ++i)
            Insere(u"PAGAMENTO_INDEVIDO_DARF"_s, {{u"Id_Declaracao"_s, id}, {u"Va_Principal"_s, 0.1},
                {u"Va_Multa"_s, 0.2}});
        const QString mine = u"Id_Declaracao = ?"_s;
        // 3000 rows of 0.10 + 0.20 must give exactly 900.00, that is 90000 cents.
        QCOMPARE(SomaCampoTabela(u"PAGAMENTO_INDEVIDO_DARF"_s, u"Va_Principal + Va_Multa"_s, mine, {id}),
            Money::fromCents(90000));
        // Each row contributes 0.2 * 0.0125 = 0.0025, less than a cent. Rounding row by row would
        // lose it all, so rounding has to wait for the total: 3000 * 0.0025 = 7.50.
        QCOMPARE(SomaCampoTabela(u"PAGAMENTO_INDEVIDO_DARF"_s, u"Va_Multa * 0.0125"_s, mine, {id}),
            Money::fromCents(750));
        // No row belongs to this id, and a sum over nothing is zero rather than an error.
        QCOMPARE(SomaCampoTabela(u"PAGAMENTO_INDEVIDO_DARF"_s, u"Va_Multa"_s, mine, {id + 1}), Money());
    }

    void names()
    {
        // An unknown code comes back unchanged, so that a text is still there to show;
        // RetornaGrupoTributoOuVazio is the variant for callers that need to notice the miss.
        const std::pair<QString, const char *> cases[] = {
            {RetornaTabelaCredito(u"04"_s, u"02"_s), "INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR"},
            {RetornaTabelaCredito(u"04"_s, u"01"_s), "INF_CRED_ACAO_JUDICIAL"}, {RetornaTabelaCredito({}, {}), ""},
            {RetornaGrupoTributo(u"01"_s), "IRPF"}, {RetornaGrupoTributo(u"99"_s), "99"},
            {RetornaGrupoTributoOuVazio(u"99"_s), ""},
            {RetornaDescricaoTipoCredito(u"01"_s), "Ressarcimento de IPI"},
            {RetornaDescricaoTipoCredito(u"01"_s, true), "Ressarcimento de IPI (Residual)"},
            {RetornaDescricaoTipoCredito(u"98"_s), "98"}};
        for (const auto &[text, expected] : cases)
            QCOMPARE(text, QLatin1String(expected));
        QVERIFY(ExisteCFOP(u"1101"_s, u"CB_CFOP"_s, u"1"_s) && !ExisteCFOP(u"1101"_s, u"CB_CFOP"_s, u"2"_s));
        // Codes of three digits live in a table of their own, so the caller has to pick the table
        // that fits the length.
        QVERIFY(!ExisteCFOP(u"111"_s, u"CB_CFOP"_s, u"1"_s) && ExisteCFOP(u"111"_s, u"CB_CFOP_3"_s, u"1"_s));
        QVERIFY(ExisteReceitaTributo(u"0190"_s) && !ExisteReceitaTributo(u"9999"_s));
    }

    void beneficiaries()
    {
        const qint64 id = NovoDocumento();
        // The second beneficiary is inserted first, to prove that the result follows N and not the
        // order of insertion.
        for (const auto &[n, number] : {std::pair(2, u"11222333000181"_s), {1, u"11144477735"_s}})
            Insere(u"DADOS_BANCARIOS"_s, {{u"Id_Declaracao"_s, id}, {u"N"_s, n},
                {u"Nu_CPFCNPJ_Beneficiario"_s, number}});
        // Check digits and branch are left out: 11144477735 gives 111444777, and 11222333000181
        // gives 11222333 with a blank to fill nine places. The text is then padded to 36
        // characters, room for four beneficiaries.
        QCOMPARE(RetornaCpfCnpjBeneficiarios(), u"11144477711222333 "_s.leftJustified(36));
    }

    void choices()
    {
        // newest first
        QVERIFY(codes(OpcoesCombo(u"CB_ANO"_s)) > codes(OpcoesCombo(u"CB_ANO"_s, u"Co_Ano < '2010'"_s)));
        QVERIFY(codes(OpcoesCombo(u"CB_MESCOMPETENCIA"_s)).startsWith(u"01 02"));
        // The combined list is sorted as text, which puts 111 right before 1111.
        QVERIFY(codes(OpcoesCombo(u"wCB_CFOP"_s, u"In_Entrada_Saida = '1'"_s)).contains(u" 111 1111 "));
        QCOMPARE(codes(OpcoesCombo(u"CB_TIPO_CONTA"_s)), u"1 2"_s);
        // The third account type depends on this global field, not on an argument of OpcoesCombo.
        gDeclaracao.Co_Qualificacao = "08";
        QCOMPARE(codes(OpcoesCombo(u"CB_TIPO_CONTA"_s)), u"1 2 3"_s);
        // On an empty list value(0) returns a default option, so a missing code fails the
        // comparison below instead of reading past the end.
        const Opcao code = OpcoesReceitasTributo(u"01"_s, u"Co_Receita = '019001'"_s).value(0);
        QCOMPARE(code.codigo + u'=' + code.texto, u"019001=0190-01 - IRPF - Carnê Leão"_s);
    }

    // The order is part of the expectation and is not numeric: 99 comes second. Changing only the
    // second argument from 01 to 04 takes 18 and 19 off the list, and a combination without any
    // type gives an empty list.
    void creditTypes()
    {
        QCOMPARE(codes(OpcoesTipoCredito(u"01"_s, u"01"_s)), u"01 99 08 09 10 11 17 18 19"_s);
        QCOMPARE(codes(OpcoesTipoCredito(u"01"_s, u"04"_s)), u"01 99 08 09 10 11 17"_s);
        QCOMPARE(codes(OpcoesTipoCredito(u"03"_s, u"02"_s)), u"04 07 20"_s);
        QCOMPARE(codes(OpcoesTipoCredito(u"04"_s, u"02"_s)), QString());
        QVERIFY(codes(OpcoesTipoCredito(u"08"_s, u"04"_s)).contains(u"99"));
        QVERIFY(!codes(OpcoesTipoCredito(u"03"_s, u"01"_s)).contains(u"99"));
    }

    // A legal basis counts for the kind of document and while it is in force.
    void creditsOfPisCofins()
    {
        // Clears the stored legal bases so that only the rows below can match; the slot does not
        // restore them.
        gBancoDados.execute(u"DELETE FROM CB_BASE_LEGAL_PISPASEP_COFINS"_s);
        // The three numbers are flags for the uses a basis allows: refund, monthly and quarterly.
        // Dates are stored with slashes, while the functions under test receive theirs without; an
        // empty end date means still in force.
        const auto basis = [](const char *credit, const char *code, int refund, int month, int quarter,
            const char *from, const char *to) {
            Insere(u"CB_BASE_LEGAL_PISPASEP_COFINS"_s, {{u"Co_Credito"_s, QLatin1String(credit)},
                {u"Co_Base_Legal"_s, QLatin1String(code)},
                {u"In_Ressarcimento"_s, refund}, {u"In_KELTA_Mensal"_s, month}, {u"In_KELTA_Trimestral"_s, quarter},
                {u"Da_Inicio"_s, QLatin1String(from)}, {u"Da_Fim"_s, QLatin1String(to)}});
        };
        // Basis 002 goes in before 001, so the result "001 002" further down cannot come from the
        // order of insertion.
        basis("10101", "002", 1, 0, 0, "31/01/2014", "");
        basis("10101", "001", 1, 0, 0, "01/01/2014", "28/02/2015");
        basis("10201", "001", 0, 1, 0, "01/01/2014", "");
        basis("10301", "001", 0, 0, 1, "01/01/2014", "");
        // Document 01 selects by the refund flag. Document 03 selects by the monthly flag for
        // credit 18 and by the quarterly one for credit 22.
        const auto credits = [](const char *document, const char *credit, const char *from, const char *to) {
            gDeclaracao.Co_Tipo_Documento = document;
            gDeclaracao.Co_Tipo_Credito = credit;
            return codes(OpcoesCreditoPisCofins(QLatin1String(from), QLatin1String(to)));
        };
        QCOMPARE(credits("03", "18", "01032015", "31032015"), u"10201"_s);
        QCOMPARE(credits("03", "22", "01032015", "31032015"), u"10301"_s);
        // This period ends on 31/12/2013, a day before the first basis starts. One shared day is
        // enough, as the next case shows by ending on 01/01/2014.
        QCOMPARE(credits("01", "18", "01102013", "31122013"), QString());
        QCOMPARE(credits("01", "18", "01102013", "01012014"), u"10101"_s);
        // Both ends of a basis count: 001 still applies on its last day, 28/02/2015, and is gone
        // when the period starts on 01/03. In the third case the period stops on 30/01/2014, one
        // day before 002 begins.
        QCOMPARE(codes(OpcoesBaseLegalPisCofins(u"10101"_s, u"28022015"_s, u"31032015"_s)), u"001 002"_s);
        QCOMPARE(codes(OpcoesBaseLegalPisCofins(u"10101"_s, u"01032015"_s, u"31032015"_s)), u"002"_s);
        QCOMPARE(codes(OpcoesBaseLegalPisCofins(u"10101"_s, u"01012014"_s, u"30012014"_s)), u"001"_s);
    }

    void summary()
    {
        // Creating the document also fills gDeclaracao, which is the record summarized next.
        NovoDocumento();
        QCOMPARE(MontaResumoDocumento(gDeclaracao),
            u"Nome/Nome Empresarial: \nPadaria Modelo Ltda\nCNPJ/CPF: 11.222.333/0001-81\n"
                 "Tipo de Documento: Declaração de Compensação\nTipo de Crédito: Pagamento Indevido ou a Maior\n"
                 "Retificador: NÃO\n"
                 "Data de Criação: 15/03/2021\nData de Transmissão: 15/03/2021"_s);
    }

    // In Rio Branco, two hours behind Brasília, whose time documents bear wherever they were changed
    void versions()
    {
        const QByteArray before = qgetenv("TZ");
        // A variable that was not set has to be removed again, since setting it to an empty text
        // is not the same. The guard does this even when a comparison fails and leaves the slot
        // early.
        const auto restore = qScopeGuard([&] { before.isNull() ? qunsetenv("TZ") : qputenv("TZ", before); });
        // In this notation a positive number lies west of Greenwich, so local time is UTC-5. 08:30
        // here is stored as 10:30, and the stored 00:30 of 16/03 is shown as 22:30 of the day
        // before.
        qputenv("TZ", "ACT5");
        TipoDeclaracao morning, evening, unknown;
        morning.Da_Alteracao = MomentoAlteracao(QDateTime(QDate(2021, 3, 15), QTime(8, 30)));
        QCOMPARE(morning.Da_Alteracao.texto(), u"20210315103000"_s);
        evening.Da_Alteracao = u"20210316003000"_s;
        // Only the last two lines hold the versions; whatever text stands above them is cut off.
        const auto lines = [](const VersaoDocumento &one, const VersaoDocumento &other) {
            return MontaResumoVersoes(one, other).section(u'\n', -2);
        };
        QCOMPARE(lines({u"A"_s, morning}, {u"B"_s, evening}),
                 u"A: 15/03/2021, 08:30\nB: 15/03/2021, 22:30 (mais recente)"_s);
        // With one date unknown there is nothing to compare, so neither line is marked as the most
        // recent.
        QCOMPARE(lines({u"A"_s, morning}, {u"B"_s, unknown}), u"A: 15/03/2021, 08:30\nB: desconhecida"_s);
        // A file is always later than what it holds.
        QCOMPARE(lines({u"A"_s, evening, true}, {u"B"_s, morning}), u"A: 15/03/2021, 22:30\nB: 15/03/2021, 08:30"_s);
    }

    void messages()
    {
        // Covers the substitution in one pass. The value "um #2" keeps its #2 because inserted
        // text is not searched again, and a double # becomes a line break. Placeholder #3 has no
        // value and vanishes, while #5 is no placeholder and stays.
        Insere(u"CB_MENSAGENS"_s, Valores("Co_Mensagem=T000001, No_Mensagem=#2 e #1.##Nº #5 ###3"));
        QCOMPARE(TextoMensagem(u"T000001"_s, {u"um #2"_s, u"dois"_s}), u"dois e um #2.\nNº #5 \n"_s);
        QCOMPARE(TextoMensagem(u"T000002"_s), u"**** Mensagem não disponível **** \n Código: T000002"_s);
    }

    void unknownFicha()
    {
        // The trailing blank must not prevent the match; a code that is really unknown throws
        // instead of returning an empty table name.
        QCOMPARE(RetornaTabelaFicha(u"013 "_s), u"IPI_NF_ENTRADA_AQUISICAO"_s);
        QVERIFY_THROWS_EXCEPTION(DatabaseError, RetornaTabelaFicha(u"999"_s));
        // The title is looked up by the number alone, so the letter after 174 makes no difference.
        gFicha = u"174C"_s;
        QCOMPARE(RetornaTituloFicha(), DicionarioFicha(u"174"_s).No_Descricao);
    }
};

QTEST_MAIN(TestConsultas)
#include "test_consultas.moc"
