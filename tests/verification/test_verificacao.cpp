#include "support/Banco.h"

#include "framework/consultas.h"
#include "framework/identificadores.h"
#include "framework/regras.h"
#include "verification/fichas.h"
#include "verification/verificacao.h"

using Colunas = QVariantMap;

// Each case alters a document without issues and tells the messages that this brings.
class TestVerificacao : public QObject {
    Q_OBJECT
    Banco m_banco;

    // Codes of the issues stored since the last call, in their order
    static QString issues()
    {
        QStringList codes;
        for (Query row(u"SELECT Nu_Mensagem FROM ERRO_PENDENCIA ORDER BY In_Seq"_s); row.next();)
            codes.append(row.text("Nu_Mensagem"));
        gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
        return codes.join(u' ');
    }

    // Number of an earlier document of a company: date DDMMYY, kind, credit code
    static QString number(const QString &parts, const QString &owner = u"11222333"_s)
    {
        QString number = u"1234567890"_s, ownerDigits = owner + number;
        for (int i = 0; i < 2; ++i)
            ownerDigits += QString::number(CalculaDVModulo11(ownerDigits, int(ownerDigits.size()) + 1, 9));
        number += parts.left(6) + u'1' + parts.mid(6) + ownerDigits.right(2);
        for (int i = 0; i < 2; ++i)
            number += QString::number(CalculaDVModulo11(number, int(number.size()) + 1, 9));
        return number;
    }
    static Colunas rectifies(const QString &number, Colunas others = {})
    {
        others.insert({{u"In_Retificadora"_s, 1}, {u"Nu_KELTA_Retificado"_s, number}});
        return others;
    }

    static void columns()
    {
        QTest::addColumn<Colunas>("declaracao");
        QTest::addColumn<Colunas>("credito");
        QTest::addColumn<QString>("mensagens");
    }

private slots:
    void rulesKnowTheirFicha()
    {
        static QString judged;
        static constexpr Regra asks[] = {{"", [](const Row &) { judged = gFicha; return false; }, SemCampo}};
        static constexpr RegrasFicha rules[] = {{"029", asks}};
        Registra<RegrasFicha>(rules);
        Insere(u"SALDO_NEGATIVO_IRRF"_s, DocumentoComFicha(u"029"_s), "N=1");
        gFicha = u"001"_s;      // open while everything is verified
        VerificaFicha(u"029"_s);
        QCOMPARE(judged + u' ' + gFicha, u"029 001"_s);
        (void)issues();
    }

    void identificacao_data()
    {
        columns();
        QTest::newRow("clean") << Colunas{} << Colunas{} << u""_s;
        QTest::newRow("name of digits") << Valores("No_Nome_Empresarial=12 34") << Colunas{} << u"0010030"_s;
        QTest::newRow("short name") << Valores("No_Nome_Empresarial=A B") << Colunas{} << u"0010020"_s;
        QTest::newRow("question not answered")
            << Valores("Co_Alegacao_Inconstitucionalidade=") << Colunas{} << u"0010430"_s;
        QTest::newRow("sent before creation")
            << Valores("Da_Transmissao_Declaracao=14032021") << Colunas{} << u"0010120"_s;
        QTest::newRow("no Selic rate yet") << Valores("Da_Transmissao_Declaracao=15032031")
            << Valores("Da_Arrecadacao=15032029") << u"0010425"_s;

        const QString earlier = number(u"100320304"_s);
        QTest::newRow("rectifies") << rectifies(earlier) << Colunas{} << u""_s;
        QTest::newRow("number mistyped") << rectifies(earlier.chopped(1) + u'x') << Colunas{} << u"0010180"_s;
        QTest::newRow("rectifies a rectifying document")
            << rectifies(number(u"100320704"_s)) << Colunas{} << u"0010200"_s;
        QTest::newRow("of another credit") << rectifies(number(u"100320354"_s)) << Colunas{} << u"0010210"_s;
        QTest::newRow("of another company")
            << rectifies(number(u"100320304"_s, u"99888777"_s)) << Colunas{} << u"0010230"_s;
        QTest::newRow("of the succeeded company") << rectifies(number(u"100320304"_s, u"99888777"_s))
            << Valores("In_Credito_Sucedida=1, Nu_CNPJ_Sucedida=99888777000100") << u""_s;
        QTest::newRow("equals the first")
            << rectifies(earlier) << Colunas{{u"In_Outra_KElta"_s, 1}, {u"Nu_KElta_Inicial"_s, earlier}}
            << u"0010185"_s;
        QTest::newRow("first not asked for")
            << rectifies(earlier) << Colunas{{u"Nu_KElta_Inicial"_s, earlier}} << u""_s;
        QTest::newRow("before the payment") << rectifies(number(u"140319304"_s)) << Colunas{} << u"0010287"_s;
        QTest::newRow("cancels") << Colunas{{u"Co_Tipo_Documento"_s, u"08"_s}, {u"Nu_KELTA_Retificado"_s, earlier}}
                                 << Colunas{} << u""_s;
        QTest::newRow("cancels a cancellation")
            << Colunas{{u"Co_Tipo_Documento"_s, u"08"_s}, {u"Nu_KELTA_Retificado"_s, number(u"100320804"_s)}}
            << Colunas{} << u"0010195"_s;

        const Colunas refund = Valores("Co_Tipo_Documento=02"),
            person = Valores("Co_Tipo_Contribuinte=02, Nu_CPF_CNPJ=11144477735");
        QTest::newRow("refund without account") << refund << Colunas{} << u"0010131 0010130 0010140 0010150"_s;
        QTest::newRow("refund to a public body")
            << Valores("Co_Tipo_Documento=02, In_Tipo_Conta=3") << Colunas{} << u""_s;
        QTest::newRow("refund of a liquidated company")
            << Valores("Co_Tipo_Documento=02, In_PJ_Liquidacao_Voluntaria=1") << Colunas{} << u""_s;
        Colunas holder = person;
        holder.insert(Valores("Co_Tipo_Documento=02, Da_Nascimento=01021970, In_Tipo_Conta=1, Nu_Banco_Titular=001, "
                              "Nu_Agencia_Titular=1234, Nu_CC_Titular=567, NU_DV_CC_TITULAR=8"));
        Colunas shared = Valores("In_Outros_Beneficiarios=1");
        QTest::newRow("holder without a share") << holder << shared << u"0010285"_s;
        shared[u"In_Situacao_Especial_Titular"_s] = 1;
        QTest::newRow("holder who is represented") << holder << shared << u""_s;
        holder[u"In_Tipo_Conta"_s] = u"3"_s;
        QTest::newRow("account of public bodies") << holder << Colunas{} << u"0010135"_s;
        Colunas child = person;
        child[u"Da_Nascimento"_s] = u"16032003"_s;
        QTest::newRow("17 years old") << child << Colunas{} << u"0010095"_s;
        QTest::newRow("17 years old and represented")
            << child << Valores("In_Situacao_Especial_Titular=1") << u""_s;
        child[u"Da_Nascimento"_s] = u"15032003"_s;
        QTest::newRow("18 years old") << child << Colunas{} << u""_s;
        Colunas born = person;
        for (auto [date, codes] : {std::pair{u""_s, u"0010070"_s}, {u"3102197"_s, u"0010110"_s},
                 {u"31021970"_s, u"0010080"_s}, {u"16032021"_s, u"0010090"_s}, {u"15032021"_s, u"0010095"_s}}) {
            born[u"Da_Nascimento"_s] = date;
            QTest::addRow("person born on \"%s\"", qPrintable(date)) << born << Colunas{} << codes;
        }
    }
    void identificacao()
    {
        QFETCH(Colunas, declaracao);
        QFETCH(Colunas, credito);
        NovoDocumento(declaracao, credito);
        Verifica_Ficha_Identificacao(u"001"_s);
        QTEST(issues(), "mensagens");
    }

    void periodoDoCredito_data()
    {
        columns();
        const auto credit = [](const char *type, const char *lawsuit = "02") {
            return Colunas{{u"Co_Tipo_Credito"_s, QString::fromLatin1(type)},
                {u"Co_Oriundo_Acao_Judicial"_s, QString::fromLatin1(lawsuit)}};
        };
        const Colunas quarter = Valores("In_Trimestre=3, In_Ano=2015");
        QTest::newRow("PIS on the last day of its quarter")
            << rectifies(number(u"300915310"_s), credit("10")) << quarter << u"0010295"_s;
        for (const auto &[type, code] : {std::pair("08", u"0010297"_s), {"18", u"0010297"_s}, {"19", u"0010297"_s},
                                         {"22", u"0010295"_s}, {"23", u"0010295"_s}})
            QTest::addRow("%s on the last day of its quarter", type)
                << rectifies(number(u"3009153"_s + QLatin1String(type)), credit(type)) << quarter << code;
        QTest::newRow("PIS on the next day") << rectifies(number(u"011015310"_s), credit("10")) << quarter << u""_s;
        QTest::newRow("PIS of a lawsuit has a newer type") << credit("10", "01") << Colunas{} << u"0010321"_s;
        const Colunas march = Valores("Co_Periodo_Credito=02, In_Trimestre=1, In_Mes=03, In_Ano=2021");
        QTest::newRow("month of this quarter") << credit("08") << march << u""_s;
        Colunas april = credit("08");
        april[u"Da_Transmissao_Declaracao"_s] = u"01042021"_s;
        QTest::newRow("month of the quarter before") << april << march << u"0010123"_s;

        const Colunas june = Valores("In_Mes_Competencia=06, In_Ano_Competencia=2014");
        QTest::newRow("allowance in its month")
            << rectifies(number(u"300614314"_s), credit("14")) << june << u"0010410"_s;
        QTest::newRow("allowance a month later") << rectifies(number(u"010714314"_s), credit("14")) << june << u""_s;
        QTest::newRow("thirteenth salary in December") << rectifies(number(u"311214314"_s), credit("14"))
            << Valores("In_Mes_Competencia=13, In_Ano_Competencia=2014") << u"0010420"_s;
        QTest::newRow("no month") << credit("14") << Colunas{} << u"0009030"_s;

        const Colunas balance = Valores("Da_Final=31122018");
        QTest::newRow("balance on its last day") << rectifies(number(u"311218302"_s), credit("02")) << balance << u""_s;
        QTest::newRow("balance before its end")
            << rectifies(number(u"301218302"_s), credit("02")) << balance << u"0010290"_s;
        QTest::newRow("payment of five years ago")
            << Colunas{} << Valores("Da_Arrecadacao=15032016") << u""_s;
        QTest::newRow("older payment") << Colunas{} << Valores("Da_Arrecadacao=14032016") << u"0010125"_s;
        QTest::newRow("IPI not requested before") << credit("01") << Colunas{} << u"0010390"_s;
        QTest::newRow("IPI of a head office that pays none") << credit("01") << Valores("In_EhMatriz=1") << u""_s;
        Colunas request = rectifies(number(u"100320101"_s), credit("01"));
        request.insert(Valores("Co_Tipo_Documento=01, In_Tipo_Conta=3"));
        const Colunas declaredFirst = {{u"In_Outra_KElta"_s, 1}, {u"Nu_KElta_Inicial"_s, number(u"100307301"_s)}};
        QTest::newRow("rectifies a request of IPI declared before") << request << declaredFirst << u"0010315 0010316"_s;
        request[u"In_IPI_Residual"_s] = 1;
        QTest::newRow("rectifies a residual one") << request << declaredFirst << u""_s;
    }
    void periodoDoCredito() { identificacao(); }

    void prescricao_data()
    {
        columns();
        const Colunas request{
            {u"Co_Oriundo_Acao_Judicial"_s, u"01"_s}, {u"Co_Tipo_Documento"_s, u"01"_s}, {u"In_Tipo_Conta"_s, u"3"_s}};
        const auto since = [](const char *date, Colunas others = {}) {
            others[u"TI_DATA_PRESCRICAO"_s] = QString::fromLatin1(date);
            return others;
        };
        const Colunas lawsuit = Valores("Co_Oriundo_Acao_Judicial=01"),
            abandoned = Valores("Co_Tipo_Acao=02, In_Desistencia_Execucao=1");
        const Colunas balance = Valores("Co_Tipo_Credito=02");
        QTest::newRow("on the last day") << since("15032016", balance) << Colunas{} << u""_s;
        QTest::newRow("a day later") << since("14032016", balance) << Colunas{} << u"0009527"_s;
        QTest::newRow("without a date") << balance << Colunas{} << u""_s;
        QTest::newRow("used before") << since(
            "14032016", balance) << Colunas{{u"In_Outra_KElta"_s, 1}, {u"Nu_KElta_Inicial"_s, number(u"100320304"_s)}}
                                     << u"0009528"_s;
        QTest::newRow("requested in time")
            << since("14032016", balance)
            << Colunas{{u"In_Outra_KElta"_s, 1}, {u"Nu_KElta_Inicial"_s, number(u"100320204"_s)}} << u""_s;
        QTest::newRow("lawsuit") << since("14032016", lawsuit) << Valores("Co_Tipo_Acao=01") << u"0010320"_s;
        QTest::newRow("lawsuit given up") << since("14032016", lawsuit) << abandoned << u"0010326"_s;
        QTest::newRow("lawsuit of another kind")
            << since("14032016", lawsuit) << Valores("Co_Tipo_Acao=03") << u""_s;
        QTest::newRow("request after a lawsuit, in time") << since("15032016", request) << Colunas{} << u"0009522"_s;
        const Colunas used{
            {u"In_Outra_KElta"_s, 1}, {u"Nu_KElta_Inicial"_s, number(u"100310354"_s)}, {u"Co_Tipo_Acao"_s, u"01"_s}};
        QTest::newRow("rectifies until January 2014")
            << rectifies(number(u"310114354"_s), since("10012008", lawsuit)) << used << u""_s;
        QTest::newRow("rectifies since February 2014")
            << rectifies(number(u"010214354"_s), since("10012008", lawsuit)) << used << u"0009533"_s;
    }
    void prescricao() { identificacao(); }

    // Checks of a ficha over its rows: what each of them holds beside a valid row
    void fichas_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<Colunas>("declaracao");
        QTest::addColumn<Colunas>("credito");
        QTest::addColumn<QList<Colunas>>("linhas");
        QTest::addColumn<QString>("mensagens");
        const auto row = [](const char *name, const char *ficha, const QList<Colunas> &rows, const QString &codes,
                            const Colunas &declaracao = {}, const Colunas &credito = {}) {
            QTest::addRow("%s %s", ficha, name) << QString::fromLatin1(ficha) << declaracao << credito << rows << codes;
        };

        row("no beneficiary", "002A", {}, u"0030255"_s);
        row("one company", "002A", {{}}, u""_s);
        row("shares below 100", "002A",
            {Valores("Va_Percentual_Cabivel=60"),
                Valores("Va_Percentual_Cabivel=30, Co_Tipo_Contribuinte=02, Nu_CPFCNPJ_Beneficiario=11144477735")},
            u"0030260"_s);
        row("branch of the declarant", "002A",
            {Valores("Nu_CPFCNPJ_Beneficiario=11222333000262, No_Beneficiario=")}, u"0030030"_s);
        const Colunas person = Valores("Co_Tipo_Contribuinte=02, Nu_CPFCNPJ_Beneficiario=11144477735, "
                                       "Va_Percentual_Cabivel=50");
        Colunas other = person;
        other[u"Co_Tipo_Contribuinte"_s] = u"03"_s;
        row("one person twice", "002A", {person, other}, u"0030140 0030140"_s);
        row("account of public bodies", "002A", {Valores("In_Tipo_Conta=3, Nu_Banco_Beneficiario=")}, u""_s);
        row("account of public bodies", "002B", {Valores("In_Tipo_Conta=3, Nu_Banco_Beneficiario=")}, u"0030207"_s);
        row("half of the credit", "002B", {Valores("Va_Percentual_Cabivel=50")}, u"0031165"_s);
        const Colunas own = Valores("Nu_CPF_CNPJ=11144477735");
        row("the holder", "002B", {{}}, u"0031030"_s, own);
        row("the dead holder", "002B", {{}}, u"0031030"_s, own,
            Valores("In_Situacao_Especial_Titular=1, Co_Evento_Titular_Credito=01"));
        row("the represented holder", "002B", {{}}, u""_s, own,
            Valores("In_Situacao_Especial_Titular=1, Co_Evento_Titular_Credito=02"));
        row("short name with a blank", "002B", {Valores("No_Beneficiario=A B, Va_Percentual_Cabivel=100")}, u""_s);
        row("unknown account, no branch", "002B",
            {Valores("In_Tipo_Conta=9, Nu_Agencia_Beneficiario=")}, u"0031105 0031120"_s);
        const Colunas shared = Valores("In_Outros_Beneficiarios=1");
        row("with the holder's share", "002B", {Valores("Va_Percentual_Cabivel=70")}, u""_s,
            Valores("Va_Percentual_Cabivel=30"), shared);
        row("a part missing", "002B", {Valores("Va_Percentual_Cabivel=70")}, u"0031170"_s,
            Valores("Va_Percentual_Cabivel=20"), shared);

        row("complete", "003A", {{}}, u""_s);
        row("short name, wrong CPF", "003A",
            {Valores("No_Representante=A B, Nu_CPF_Representante=11144477736")}, u"0040020 0040050"_s);
        row("area code without number", "003A", {Valores("Nu_DDD_Telefone_Representante=11")}, u"0040090"_s);
        row("short number without area code", "003A", {Valores("Nu_Telefone_Representante=55512")},
            u"0040070 0040100"_s);
        row("hyphen in the number", "003A",
            {Valores("Nu_DDD_Fax_Responsavel=11, Nu_Fax_Responsavel=555-1234")}, u"0040280"_s);
        row("unknown state", "003A", {Valores("Nu_CRC_Responsavel=123, Co_UF_CRC_Responsavel=XX")},
            u"0999992"_s);
        const Colunas holder = Valores("Nu_CPF_CNPJ=11144477735");
        const auto event = [](const char *code) {
            return Colunas{{u"Co_Evento_Titular_Credito"_s, QString::fromLatin1(code)}};
        };
        row("dates out of order", "003B", {Valores("Da_Data1=18032021, Da_Data2=17032021")},
            u"0041070 0041090 0041100"_s, {}, event("01"));
        row("died before he was born", "003B", {Valores("Da_Data1=31011970, Da_Data2=17032020")}, u"0041075"_s,
            Valores("Da_Nascimento=01021970"), event("01"));
        const Colunas corrected = rectifies(number(u"150321204"_s), Valores("Da_Transmissao_Declaracao=15042021"));
        row("shared since the rectified document", "003B", {Valores("Da_Data1=31012020, Da_Data2=15042021")}, u""_s,
            corrected, event("01"));
        row("not shared yet", "003B", {Valores("Da_Data1=31012020, Da_Data2=16042021")}, u"0041090"_s, corrected,
            event("01"));
        row("left since the rectified document", "003B", {Valores("Da_Data2=15042021")}, u""_s, corrected, event("03"));
        row("holder speaks for himself", "003B", {{}}, u"0041150"_s, holder, event("02"));
        row("certificate without date", "003B", {Valores("In_Certidao_Emitida=1, Da_Data2=")}, u"0041210"_s,
            {}, event("03"));

        row("incorporated company", "125", {{}}, u"1250240"_s);
        row("incorporated later", "125", {Valores("Da_Evento=15032021")}, u""_s);
        row("split up in part", "125", {Valores("Co_Tipo_Evento=05")}, u""_s);

        row("payment", "026A", {{}}, u""_s);
        row("none", "026A", {}, u"0261175"_s);
        row("without period", "026A", {Valores("Da_Periodo_Apuracao=, Va_Total=0")}, u"0261010"_s);
        row("without CNPJ", "026A", {Valores("Nu_CPF_CNPJ_Pagamento=")}, u"0261040"_s);
        row("without revenue code", "026A", {Valores("Co_Receita=")}, u"0261060"_s);
        row("reference in place of a due date", "026A",
            {Valores("Co_Receita=1070, Nu_Referencia=12345670, Da_Vencimento=")},
            u"0261100"_s, {}, Valores("Co_Receita=1070"));
        row("not to be offset", "026A", {Valores("Co_Receita=7093")}, u"0261180"_s, {}, Valores("Co_Receita=7093"));
        row("of another code than the credit", "026A", {Valores("Co_Receita=2172")}, u"0261190"_s);
        row("of another code than the credit", "026B", {Valores("Co_Receita=6106, Da_Periodo_Apuracao=30062007")},
            u"0261190"_s);
        row("after the end of Simples Federal", "026B", {Valores("Co_Receita=6106")}, u"0262032"_s, {},
            Valores("Co_Receita=6106"));
        row("7659 without revenue", "026B", {Valores("Co_Receita=7659, Va_Receita_Bruta=0")}, u""_s, {},
            Valores("Co_Receita=7659"));
        row("without revenue", "026B", {Valores("Va_Receita_Bruta=0")}, u"0262040"_s);
        // 15/03/2021 is day 74.
        row("issued on the day of transmission", "026D", {Valores("Nu_Darf_Numerado=07012107400000000")}, u""_s);
        row("issued later", "026D", {Valores("Nu_Darf_Numerado=07012107500000000")}, u"0263185"_s);
        const Colunas quotas = Valores("Co_Tipo_Darf=03, In_Grupo_Tributo=01, In_Exercicio=2020, Va_Credito=100, "
                                       "Co_Receita=0211");
        row("quota", "026C", {{}}, u""_s, {}, quotas);
        row("of two codes", "026C", {{}, Valores("Co_Receita=3208")}, u"0261190 0263150"_s, {}, quotas);
        row("next quota", "026C", {{}, Valores("Da_Vencimento=28022019")}, u""_s, {}, quotas);
        row("paid twice", "026C", {{}, {}}, u"0263143 0263143"_s, {}, quotas);
        row("five years ago", "026C", {Valores("Da_Arrecadacao=15032016")}, u""_s, {}, quotas);
        row("earlier", "026C", {Valores("Da_Arrecadacao=14032016")}, u"0263175"_s, {}, quotas);
        row("sent on 29 February", "026C", {Valores("Da_Arrecadacao=28022015")}, u""_s,
            Valores("Da_Criacao_Declaracao=29022020, Da_Transmissao_Declaracao=29022020"), quotas);
        row("all too old for the rectified document", "026C", {Valores("Da_Arrecadacao=14032012")},
            u"0263165 0263176"_s, rectifies(number(u"150317304"_s)), quotas);
        row("partly paid since the rectified document", "026C", {Valores("Da_Arrecadacao=10032017, Va_Total=99"), {}},
            u"0263176"_s, rectifies(number(u"150317304"_s)), quotas);
    }
    void fichas()
    {
        static const Colunas payment = Valores("Da_Periodo_Apuracao=31122018, Da_Vencimento=31012019, "
                                               "Da_Arrecadacao=31012019, Co_Receita=2089, "
                                               "Nu_CPF_CNPJ_Pagamento=11222333000181, Va_Total=100");
        Colunas simples = payment, quota = payment, numbered = Valores("Nu_Darf_Numerado=07012000100000000");
        simples.insert(Valores("Va_Receita_Bruta=1000, Va_Percentual=10"));
        simples.remove(u"Da_Vencimento"_s);
        quota.insert(Valores("Co_Receita=0211, Da_Periodo_Apuracao=31122019"));
        const Colunas beneficiary = Valores("Co_Tipo_Contribuinte=01, Nu_CPFCNPJ_Beneficiario=11444777000161, "
                                            "No_Beneficiario=Moinho Sul, In_Tipo_Conta=1, Nu_Banco_Beneficiario=001, "
                                            "Nu_Agencia_Beneficiario=0001, Nu_CC_Beneficiario=123, "
                                            "Nu_DV_CC_Beneficiario=4, Va_Percentual_Cabivel=100, "
                                            "Da_Nascimento_Beneficiario=01021970");
        Colunas person = beneficiary;
        person[u"Nu_CPFCNPJ_Beneficiario"_s] = u"11144477735"_s;
        const struct {
            QString ficha, tabela;
            Colunas valida;
        } checks[] = {
            {u"002A"_s, u"DADOS_BANCARIOS"_s, beneficiary},
            {u"002B"_s, u"DADOS_BANCARIOS"_s, person},
            {u"003A"_s, u"RESPONSAVEL_PJ"_s,
                Valores("No_Representante=Ana, Nu_CPF_Representante=11144477735, No_Responsavel=Rui, "
                        "Nu_CPF_Responsavel=11144477735")},
            {u"003B"_s, u"REPRESENTANTE_PF"_s,
                Valores("No_Representante=Ana, Nu_CPF_Responsavel=11144477735")},
            {u"125"_s, u"DADOS_EVENTOS_ESPECIAIS"_s,
                Valores("Co_Condicao_Declarante=02, Co_Tipo_Evento=03, Da_Evento=14032021")},
            {u"026A"_s, u"PAGAMENTO_INDEVIDO_DARF"_s, payment},
            {u"026B"_s, u"PAGAMENTO_INDEVIDO_DARF_SIMPLES"_s, simples},
            {u"026C"_s, u"PAGAMENTO_INDEVIDO_DARF_IRPF"_s, quota},
            {u"026D"_s, u"PAGAMENTO_INDEVIDO_DARF_NUMERADO"_s,
                numbered},
        };
        QFETCH(QString, ficha);
        QFETCH(Colunas, declaracao);
        QFETCH(Colunas, credito);
        QFETCH(QList<Colunas>, linhas);
        const qint64 id = NovoDocumento(declaracao, credito);
        const auto check = std::find_if(
            std::begin(checks), std::end(checks), [&](const auto &c) { return c.ficha == ficha; });
        for (const Colunas &linha : linhas) {
            Colunas row = check->valida;
            row.insert(linha);
            row[u"Id_Declaracao"_s] = id;
            Insere(check->tabela, row);
        }
        VerificaFicha(ficha);
        QTEST(issues(), "mensagens");
    }

    // The debits of a declaration against its events and against one another: CNPJ, group, of a succeeded company
    void eventosEspeciais_data()
    {
        struct Debito {
            QString cnpj = u"11222333000181"_s, grupo = u"02"_s;
            bool sucedida = false;
            QString mes = u"01"_s, receita = {};
        };
        QTest::addColumn<QList<Colunas>>("debitos");
        QTest::addColumn<QList<Colunas>>("eventos");
        QTest::addColumn<Colunas>("declaracao");
        QTest::addColumn<Colunas>("credito");
        QTest::addColumn<QString>("mensagens");
        const auto row = [](const char *name, const QList<Debito> &debits, const QStringList &successions,
                             const QString &codes, const Colunas &declaracao = {}, const Colunas &credito = {}) {
            QList<Colunas> rows, events;
            for (const Debito &d : debits)
                rows.append({{u"Nu_CNPJ"_s, d.cnpj}, {u"In_Grupo_Tributo"_s, d.grupo},
                    {u"In_Debito_Sucedida"_s, d.sucedida}, {u"In_Periodicidade"_s, u"M"_s},
                    {u"In_Ano_Apuracao"_s, u"2012"_s}, {u"In_Mes_Apuracao"_s, d.mes}, {u"Co_Receita"_s, d.receita}});
            for (const QString &cnpj : successions)
                events.append({{u"Co_Condicao_Declarante"_s, cnpj.isEmpty() ? u"02"_s : u"01"_s},
                    {u"Nu_CNPJ_Sucedida"_s, cnpj}, {u"Da_Evento"_s, u"15012012"_s}});
            QTest::newRow(name) << rows << events << declaracao << credito << codes;
        };
        const QString a = u"99888777000100"_s, b = u"55444333000100"_s;
        const Debito own, ofA{a, u"02"_s, true}, ofB{b, u"02"_s, true};
        row("own", {own, own}, {}, u""_s);
        row("no event", {ofA}, {}, u"1250170"_s);
        row("succeeded itself", {ofA}, {u""_s}, u"1250180"_s);
        row("two successions", {ofA}, {a, b}, u"1250190"_s);
        row("two successions until 2010", {ofA, ofB}, {a, b}, u""_s, rectifies(number(u"311210304"_s)));
        row("another company", {ofB, ofB}, {a}, u"1250220 1250230 1250230"_s);
        row("no debit of the company", {own}, {a}, u"1250210"_s);
        row("with own debits", {ofA, own}, {a}, u"0950010"_s);
        row("two companies", {ofA, ofB}, {a}, u"1250230 0950020"_s);
        row("period after the event", {{a, u"02"_s, true, u"02"_s}}, {a}, u"0950040"_s);
        row("revenue code from December 2015 on", {{.receita = u"298506"_s}}, {}, u"0950030"_s);
        row("revenue code until November 2015", {{.receita = u"298504"_s}}, {}, u""_s);
        row("revenue code until June 2007", {{.receita = u"610601"_s}}, {}, u"0950030"_s);
        row("assessment apart", {{.grupo = u"13"_s}, own, own}, {}, u"0950050"_s);
        const Colunas january2014 = rectifies(number(u"150114304"_s));
        row("assessment before February 2014", {{.grupo = u"13"_s}, own}, {}, u""_s, january2014);
        row("fine since January 2014", {{.grupo = u"14"_s}, own}, {}, u"0950060"_s, january2014);
        row("contribution apart", {{.grupo = u"22"_s}, own}, {}, u"0950070"_s);
        row("others against a credit of the contribution", {own}, {}, u"0950080"_s, Valores("Co_Tipo_Credito=15"));
        Colunas beforeContribution = rectifies(number(u"040115315"_s));
        beforeContribution[u"Co_Tipo_Credito"_s] = u"15"_s;
        row("the same until 4 January 2015", {own}, {}, u""_s, beforeContribution);
        row("contribution against another payment", {{.grupo = u"22"_s}}, {}, u"0950090"_s);
        const Colunas process = Valores("In_ProcAdm_Anterior=1");
        row("contribution against a numbered DARF", {{.grupo = u"22"_s}}, {}, u"0950100"_s, {},
            Valores("Co_Tipo_Darf=04, In_Grupo_Tributo=00"));
        row("contribution against a payment of a process", {{.grupo = u"22"_s}}, {}, u"0950100"_s, {}, process);
        row("others against it", {own}, {}, u"0950110"_s, {}, process);
        row("a person's", {own}, {}, u""_s, Valores("Co_Tipo_Contribuinte=02"), process);
        row("of a lawsuit", {own}, {}, u""_s, Valores("Co_Oriundo_Acao_Judicial=01"), process);
    }
    void eventosEspeciais()
    {
        QFETCH(QList<Colunas>, debitos);
        QFETCH(QList<Colunas>, eventos);
        QFETCH(Colunas, declaracao);
        QFETCH(Colunas, credito);
        const qint64 id = NovoDocumento(declaracao, credito);
        for (auto [tabela, linhas] : {std::pair{u"DEBITO"_s, debitos}, {u"DADOS_EVENTOS_ESPECIAIS"_s, eventos}})
            for (Colunas linha : linhas) {
                linha[u"Id_Declaracao"_s] = id;
                Insere(tabela, linha);
            }
        Verifica_Ficha_Eventos_Especiais(u"125"_s);
        Verifica_Eventos_Especiais_Debitos();
        QTEST(issues(), "mensagens");
    }

    // What is said of an estate that has not been shared depends on the document.
    void inventarioAberto()
    {
        for (const auto &[kind, told] : {std::pair{"02", false}, {"03", true}}) {
            NovoDocumento({{u"Co_Tipo_Documento"_s, QString::fromLatin1(kind)}},
                          Valores("Co_Evento_Titular_Credito=01"));
            Insere(u"REPRESENTANTE_PF"_s, gDeclaracao.Id_Declaracao,
                   "No_Representante=Ana, Nu_CPF_Responsavel=11144477735, Da_Data1=01022020");
            VerificaFicha(u"003B"_s);
            const QString text = gBancoDados.value(u"SELECT No_Mensagem FROM ERRO_PENDENCIA"_s).toString();
            QCOMPARE(text.contains(u"inventário"), told);
            QCOMPARE(issues(), u"0041080"_s);
        }
    }

    // Who succeeded two companies cancels his own documents, and theirs one company at a time.
    void cancelaAposSucessoes()
    {
        for (const auto &[owner, codes] : {std::pair{u"11222333"_s, u""_s}, {u"99888777"_s, u"0010280"_s}}) {
            const qint64 id = NovoDocumento({{u"Co_Tipo_Documento"_s, u"08"_s},
                {u"Nu_KELTA_Retificado"_s, number(u"100320304"_s, owner)}});
            for (const QString &company : {u"99888777000100"_s, u"55444333000100"_s})
                Insere(u"DADOS_EVENTOS_ESPECIAIS"_s, {{u"Id_Declaracao"_s, id}, {u"Co_Condicao_Declarante"_s, u"01"_s},
                    {u"Nu_CNPJ_Sucedida"_s, company}});
            Verifica_Ficha_Identificacao(u"001"_s);
            QCOMPARE(issues(), codes);
        }
    }

    // A run that breaks off throws, and leaves no list that looks complete.
    void execucao()
    {
        const qint64 id = NovoDocumento();
        const ResultadoVerificacao found = VerificaPendencias();
        QVERIFY(!found.podeGravar());
        QCOMPARE(found.erros + found.avisos, gBancoDados.value(u"SELECT count(*) FROM ERRO_PENDENCIA"_s).toInt());

        gBancoDados.execute(u"CREATE TRIGGER full BEFORE INSERT ON ERRO_PENDENCIA WHEN NEW.Nu_Ficha = '025' "
                            "BEGIN SELECT raise(FAIL, 'full'); END"_s);
        QVERIFY_THROWS_EXCEPTION(DatabaseError, (void)VerificaPendencias());
        gBancoDados.execute(u"DROP TRIGGER full"_s);
        QCOMPARE(issues(), QString());
        gBancoDados.execute(u"DELETE FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {id});
        QVERIFY_THROWS_EXCEPTION(DatabaseError, (void)VerificaPendencias());
    }
    void listaLongaDemais()
    {
        NovoDocumento(Valores("Co_Tipo_Documento=02"));
        gBancoDados.execute(u"INSERT INTO DADOS_BANCARIOS (Id_Declaracao, N) WITH RECURSIVE n(i) AS "
                            "(VALUES(1) UNION ALL SELECT i + 1 FROM n WHERE i < 100000) SELECT ?, i FROM n"_s,
                            {gDeclaracao.Id_Declaracao});
        Verifica_Quantidades({u"001"_s, u"002B"_s});
        QCOMPARE(issues(), u"0801156"_s);
        gBancoDados.execute(u"DELETE FROM DADOS_BANCARIOS WHERE N = 1"_s);
        Verifica_Quantidades({u"001"_s, u"002B"_s});
        QCOMPARE(issues(), QString());
    }
    // Totals and balances that the file cannot hold, in a ficha that nobody types
    void valorAcimaDoLimite()
    {
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Credito=01, Co_Tipo_Documento=01, Nu_Perfil=11010"),
            Valores("In_Ano_Apuracao=2020, In_Trimestre_Apuracao=4, In_IPI_Dec_Mensal=2"));
        for (const char *table : {"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS", "IPI_QUADRO_DEMONSTRATIVO_SAIDAS"})
            Insere(QString::fromLatin1(table), id, "In_Ano=2020, In_Mes=12");
        gBancoDados.execute(u"UPDATE IPI_QUADRO_DEMONSTRATIVO_ENTRADAS "
                            "SET Va_Credor = 999999999999.99, Va_CE = 0.01"_s);
        QVERIFY(!VerificaPendencias().podeGravar());
        QCOMPARE(gBancoDados.value(u"SELECT group_concat(Nu_Ficha || ' ' || No_Pa, ', ') FROM ERRO_PENDENCIA "
                                   "WHERE Nu_Mensagem = '0005500'"_s).toString(),
                 u"010 , 011 Dezembro/2020, 012 Dezembro/2020, 103 Dezembro/2020"_s);
        // Below zero there is room for one digit less.
        Insere(u"DEBITO"_s, NovoDocumento(Valores("Co_Tipo_Credito=17, Nu_Perfil=13175")),
               "Va_Total_Debito=999999999999.99");
        (void)VerificaPendencias();
        QVERIFY(ExisteRegistro(u"ERRO_PENDENCIA"_s, u"Nu_Ficha = '127' AND Nu_Mensagem = '0005500'"_s));
    }
    void fichaSemVerificacao()
    {
        const QScopedValueRollback families(gTabela<Verificacao>, {});
        NovoDocumento(Valores("Co_Tipo_Credito=17, Nu_Perfil=13175"));
        QVERIFY(!VerificaPendencias().podeGravar());
        QVERIFY(issues().contains(u"0801155"_s));
    }
    // As after the repair of a damaged database
    void semCredito()
    {
        NovoDocumento();
        gBancoDados.execute(u"DELETE FROM INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR"_s);
        QVERIFY(!VerificaPendencias().podeGravar());
        QVERIFY(issues().contains(u"0801158"_s));
    }

    void creditoDePagamento_data()
    {
        columns();
        const Colunas person = Valores("Co_Tipo_Contribuinte=02, Nu_CPF_CNPJ=11144477735");
        QTest::newRow("clean") << Colunas{} << Colunas{} << u""_s;
        QTest::newRow("above the limit") << Colunas{}
                                         << Valores("Va_Credito=999999999999.0, Va_Selic_Acumulada=1")
                                         << u"0005500"_s;
        QTest::newRow("company claims more than paid")
            << Colunas{} << Valores("Va_Credito_Inicial=1000.01, Va_Credito=0") << u"0250007 0250020"_s;
        QTest::newRow("person claims more than paid")
            << person << Valores("Va_Credito_Inicial=1000.01, Va_Credito=0") << u"0250015"_s;
        QTest::newRow("more than the first credit") << Colunas{} << Valores("Va_Credito=900.01") << u"0250025"_s;
        QTest::newRow("more than the share of a split")
            << Colunas{} << Valores("In_Credito_Sucedida=1, Co_Evento_Sucedida=05, Va_Credito_Sucedida=799.99")
            << u"0250010"_s;
        QTest::newRow("one real too much used") << Colunas{} << Valores("Va_Pedido_ou_Utilizado=851") << u""_s;
        QTest::newRow("and a cent") << Colunas{} << Valores("Va_Pedido_ou_Utilizado=851.01") << u"0250035"_s;
        QTest::newRow("computed rate of 0")
            << Colunas{} << Valores("Va_Selic_Acumulada=0, In_Grupo_Tributo=01") << u""_s;
        QTest::newRow("no rate typed")
            << Colunas{} << Valores("Va_Selic_Acumulada=0, Da_Arrecadacao=") << u"0250030"_s;
        QTest::newRow("revenue that is not offset")
            << Colunas{} << Valores("Co_Receita=9126") << u"0250050"_s;
        QTest::newRow("but is refunded") << Valores("Co_Tipo_Documento=02")
                                         << Valores("Co_Receita=9126") << u""_s;
        QTest::newRow("or was, until 2009")
            << rectifies(number(u"010109304"_s)) << Valores("Co_Receita=9126, Va_Selic_Acumulada=0")
            << u""_s;
        QTest::newRow("rate above the computed one")
            << Colunas{} << Valores("Va_Selic_Acumulada=99") << u"0250090"_s;
    }
    void creditoDePagamento()
    {
        QFETCH(Colunas, declaracao);
        QFETCH(Colunas, credito);
        Colunas row = Valores("Va_Credito_Inicial=900, Va_Credito=800, Va_Credito_Atualizado=850, "
                              "Va_Selic_Acumulada=1");
        row.insert(credito);
        const qint64 id = NovoDocumento(declaracao, row);
        Insere(u"PAGAMENTO_INDEVIDO_DARF"_s,
            {{u"Id_Declaracao"_s, id}, {u"Va_Total"_s, 100}, {u"Co_Receita"_s, u"2089"_s}});
        Insere(u"PAGAMENTO_INDEVIDO_DARF"_s,
            {{u"Id_Declaracao"_s, id}, {u"Va_Total"_s, 900},
                {u"Co_Receita"_s, credito.value(u"Co_Receita"_s, u"2089"_s)}});
        VerificaFicha(u"025"_s);
        QTEST(issues(), "mensagens");
    }

    // A rate of 12,45 % typed without its comma: the greatest that may be typed passes, a hundredth more does not.
    void selicDigitada_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<Colunas>("declaracao");
        QTest::addColumn<Colunas>("credito");
        QTest::addColumn<QStringList>("pagamentos");    // table and dates of collection
        QTest::addColumn<double>("maxima");
        const QStringList none;
        QTest::newRow("quotas of income tax") << u"025"_s << Colunas{} << Valores("Da_Arrecadacao=, Co_Tipo_Darf=03")
            << QStringList{u"PAGAMENTO_INDEVIDO_DARF_IRPF"_s, u"30092019"_s, u"31052019"_s} << 7.77;
        QTest::newRow("payment of a process") << u"025"_s << Colunas{}
            << Valores("Da_Arrecadacao=, Co_Tipo_Darf=, In_ProcAdm_Anterior=1") << none << 344.11;
        QTest::newRow("several payment slips") << u"115"_s << Valores("Co_Tipo_Credito=16") << Colunas{}
            << QStringList{u"CONTRIB_PREV_GPS"_s, u"20092019"_s, u"20052019"_s} << 7.77;
        static constexpr struct { const char *ficha, *credit, *amount; } ofCompetence[] = {
            {"105", "14", "Va_Credito_Passivel_Reembolso"}, {"111", "15", "Va_Credito_Passivel_Restituicao"},
            {"115", "16", "Va_Orig_Cred_Inicial"}};
        for (const auto &c : ofCompetence) {
            Colunas credit = Valores("In_ProcAdm_Anterior=1, In_Mes_Competencia=04, In_Ano_Competencia=2019, "
                                     "Va_Credito=1");
            credit[QLatin1String(c.amount)] = 1;
            QTest::addRow("competence, %s", c.ficha) << QString::fromLatin1(c.ficha)
                << Colunas{{u"Co_Tipo_Credito"_s, QLatin1String(c.credit)}} << credit << none << 8.29;
        }
        QTest::newRow("import declaration") << u"152"_s << Valores("Co_Tipo_Credito=20") << Colunas{} << none << 344.11;
    }
    void selicDigitada()
    {
        QFETCH(QString, ficha);
        QFETCH(Colunas, declaracao);
        QFETCH(Colunas, credito);
        QFETCH(QStringList, pagamentos);
        QFETCH(double, maxima);
        const qint64 id = NovoDocumento(declaracao, credito);
        for (const QString &date : pagamentos.mid(1))
            Insere(pagamentos.first(), {{u"Id_Declaracao"_s, id}, {u"Da_Arrecadacao"_s, date}});
        for (const double excess : {0.0, 0.01}) {
            gBancoDados.execute(u"UPDATE %1 SET Va_Selic_Acumulada = ?"_s.arg(RetornaTabelaCredito()),
                                {maxima + excess});
            VerificaFicha(ficha);
            QCOMPARE(issues().contains(u"0250090"_s), excess != 0);
        }
    }
};

QTEST_MAIN(TestVerificacao)
#include "test_verificacao.moc"
