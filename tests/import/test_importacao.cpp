#include "support/Banco.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/identificadores.h"
#include "import/campos.h"
#include "import/importacao.h"

namespace {

// A ficha as a family hands it over: the rules of its list, and no more.
constexpr const char *fonte = "Nu_CNPJ_FontePagadora";
bool repetida(const Row &linha)
{
    return ExisteRegistro(u"SALDO_NEGATIVO_IRRF"_s, u"Id_Declaracao = ? AND Nu_CNPJ_FontePagadora = ?"_s,
                          {gDeclaracao.Id_Declaracao, linha.text(fonte)});
}
bool fontePropria(const Row &linha) { return linha.text(fonte).left(8) == RaizCnpjCredito(); }

constexpr Regra valores[] = {{"0290040|9029040|9036040", Zerado<"Va_Imposto">, "Va_Imposto"}};
constexpr Regra fontes[] = {
    {"9000080", repetida, "", Prossegue},
    {"9029020|9036020", fontePropria, fonte},
    AoDigitar({"0290050", Sempre, SemCampo}),
};
const ListaAberta retencoes{.regras = {valores, fontes}}, semRegras{.regras = {{}}};

const Importacao declaracoes[] = {{.fichas = "130 131 133 134 139 140", .ligacao = "Nu_Chave_Acesso_NF"},
                                  {.fichas = "108", .ligacao = "Nu_PIS_PASEP"}};

const QByteArray linha = "R2911222333000181              010120203112202044555666000181614700100000000012345";

// The same of other sources, each in a line of its own
QByteArray linhas(int quantas)
{
    QByteArray text;
    for (int i = 0; i < quantas; ++i) {
        QString cnpj = QString::number(10000000 + i) + u"0001"_s;
        cnpj += QString::number(CalculaDVModulo11(cnpj, 13, 9));
        cnpj += QString::number(CalculaDVModulo11(cnpj, 14, 9));
        text += linha.left(47) + cnpj.toLatin1() + linha.mid(61) + "\r\n";
    }
    return text;
}

QByteArray utf16(const QByteArray &texto)
{
    return QStringEncoder(QStringEncoder::Utf16LE)(QString::fromLatin1(texto));
}

bool segue(int, int) { return true; }

} // namespace

class TestImportacao : public QObject {
    Q_OBJECT
    Banco m_banco;

    QString arquivo(const QByteArray &texto)
    {
        const QString name = m_banco.pasta() + u"/dados.TXT"_s;
        QFile file(name);
        if (!file.open(QIODevice::WriteOnly) || file.write(texto) != texto.size())
            qFatal("%s", qPrintable(file.errorString()));
        return name;
    }
    // "3 06 9029020": line, field and code of each issue
    static QString erros()
    {
        QStringList all;
        for (Query row(u"SELECT * FROM ERRO_IMPORTA ORDER BY Co_Sequencia, Nu_Ficha, Nu_Mensagem"_s); row.next();)
            all.append(u"%1 %2 %3"_s.arg(row.text("Co_Sequencia"), row.text("Nu_Ficha"), row.text("Nu_Mensagem"))
                           .simplified());
        return all.join(u", "_s);
    }
    static int gravadas()
    {
        return gBancoDados.value(u"SELECT count(*) FROM SALDO_NEGATIVO_IRRF"_s).toInt();
    }

private slots:
    void initTestCase()
    {
        // The engine alone: the families test what they say of their fichas.
        gTabela<Importacao>.clear();
        Registra<Importacao>(declaracoes);
    }
    void init()
    {
        gBancoDados.execute(u"DELETE FROM DECLARACAO"_s);
        gFicha = u"029"_s;
        NovoDocumento({{u"Co_Tipo_Credito"_s, u"02"_s}},
                      {{u"Da_Inicial"_s, u"01012020"_s}, {u"Da_Final"_s, u"31122020"_s}});
    }

    // Every layout names formats, domains and columns that there are.
    void layouts()
    {
        int fields = 0;
        for (Query row(u"SELECT * FROM DIC_FICHAS_IMPORTACAO"_s); row.next();) {
            LinhaImportada line;
            fields += int(CamposImportados(row.text("Nu_Ficha"), row.text("No_Tabela"), line).size());
        }
        QCOMPARE(fields, gBancoDados.value(u"SELECT count(*) FROM DIC_LINHAS_IMPORTACAO"_s).toInt());
    }

    // What a line holds, and what is told of it
    void lines_data()
    {
        QTest::addColumn<int>("posicao");
        QTest::addColumn<QByteArray>("troca");
        QTest::addColumn<QString>("erro");
        const auto row = [](const char *name, int position, const char *text, const char *error) {
            QTest::newRow(name) << position << QByteArray(text) << QString::fromLatin1(error);
        };
        row("valid", 1, "R29", "");
        row("another taxpayer's", 4, "11444777000161", "1 02 9029010");
        row("another period, and a succession that is none", 18, "114447770001610102202031122020",
            "1 03 9029013, 1 04 9029011");
        row("wrong check digit: its fields are not read", 48, "99888777000161", "1 06 9000070");
        row("letter in an amount", 82, "X", "1 10 9000070");
        row("first bad field only", 68, "2X", "1 09 9000070");
        row("no amount", 69, "00000000000000", "1 10 9029040");
        row("own establishment", 48, "11222333000262", "1 06 9029020");
        row("too long", 83, "0", "1 9000050");
        row("blanks after the last field", 83, "   ", "");
    }
    void lines()
    {
        QFETCH(int, posicao);
        QFETCH(QByteArray, troca);
        QFETCH(QString, erro);
        QByteArray text = linha;
        text.replace(posicao - 1, troca.size(), troca);
        const ResultadoImportacao result = LerDisquete(retencoes, arquivo(text), segue);
        QCOMPARE(erros(), erro);
        QCOMPARE(result.gravadas, int(erro.isEmpty()));
        QCOMPARE(result.recusadas, int(!erro.isEmpty()));
    }

    // A build adds a field at the end. The files that users have stay valid, whatever blanks follow their last value.
    void newLastField()
    {
        Transaction undone;
        gBancoDados.execute(u"UPDATE DIC_FICHAS_IMPORTACAO SET Nu_Tamanho_Registro = 87 WHERE Nu_Ficha = '029'"_s);
        gBancoDados.execute(u"INSERT INTO DIC_LINHAS_IMPORTACAO SELECT Nu_Ficha, 11, '11', 'Novo', 83, 85, 3, "
                            "Co_FormatoImportacao, In_Tipo_Apresentacao, '', '', '' FROM DIC_LINHAS_IMPORTACAO "
                            "WHERE Nu_Ficha = '029' AND Nu_Linha_Corrida = 8"_s);
        for (const auto &[end, stored] : {std::pair("", 1), {" ", 1}, {"   ", 1}, {"    ", 1}, {"1", 0}}) {
            init();
            QCOMPARE(LerDisquete(retencoes, arquivo(linha + end), segue).gravadas, stored);
        }
    }

    // The same file as different programs leave it; lines of other fichas do not count.
    void endsOfLines()
    {
        const QByteArray outra = "R36" + linha.mid(3);
        QByteArray segunda = linha;
        segunda.replace(47, 14, "11444777000161");
        for (const QByteArray &texto : {linha + "\r\n" + outra + "\r\n" + segunda + "\r\n\x1A",
                                        "\xEF\xBB\xBF" + linha + '\n' + outra + '\n' + segunda,
                                        '"' + linha + "\"\r\n" + outra + "\r\n\"" + segunda + '"',
                                        "\xFF\xFE" + utf16(linha + "\r\n" + outra + "\r\n" + segunda + "\r\n")}) {
            init();
            const ResultadoImportacao result = LerDisquete(retencoes, arquivo(texto), segue);
            QCOMPARE(result.gravadas, 2);
            QCOMPARE(result.outraFicha, 1);
            Query row(u"SELECT * FROM SALDO_NEGATIVO_IRRF ORDER BY N"_s);
            QVERIFY(row.next() && row.next());
            QCOMPARE(row.integer("N"), 2);
            QCOMPARE(row.text("Nu_CNPJ_FontePagadora"), u"11444777000161"_s);
            QCOMPARE(row.text("Co_Tipo_Credito"), u"02"_s);
            QCOMPARE(row.money("Va_Imposto"), Money::fromCents(12345));
        }
    }

    // Whatever ends an import before its rows are there leaves those that the ficha had.
    void oldRows_data()
    {
        QTest::addColumn<QByteArray>("texto");
        QTest::addColumn<QList<int>>("respostas");
        QTest::addColumn<int>("depois");
        using enum MessageBox::Answer;
        QTest::newRow("kept") << linhas(301) << QList<int>{Yes} << 301;
        QTest::newRow("replaced") << linhas(301).right(84) << QList<int>{No, Yes} << 1;
        QTest::newRow("not to be replaced after all") << linhas(301) << QList<int>{No, No} << 300;
        QTest::newRow("cancelled question") << linhas(301) << QList<int>{Cancel} << 300;
        QTest::newRow("every line refused") << linhas(1).replace("010120203112", "010120193112") << QList<int>{No, Yes}
                                            << 300;
        QTest::newRow("file of another ficha") << linhas(1).replace("R29", "R36") << QList<int>{Ok} << 300;
        QTest::newRow("empty file") << QByteArray() << QList<int>{Ok} << 300;
        QTest::newRow("cancelled import") << linhas(1000) << QList<int>{No, Yes} << 300;
    }
    void oldRows()
    {
        QFETCH(QByteArray, texto);
        QFETCH(QList<int>, respostas);
        LerDisquete(retencoes, arquivo(linhas(300)), segue);
        for (int answer : respostas)
            MessageBox::setNextAnswer(answer);
        LerDisquete(retencoes, arquivo(texto), [](int line, int lines) { return lines < 1000 || line < 500; });
        QTEST(gravadas(), "depois");
        QCOMPARE(MessageBox::waitingAnswers(), 0);
    }

    // Lines of rows that the ficha had are left out, each row for one line; equal lines of one file stay.
    void mendedFileOnceMore()
    {
        gFicha = u"013"_s;
        NovoDocumento({{u"Co_Tipo_Credito"_s, u"01"_s}}, {{u"Nu_CNPJ_Estabelecimento"_s, u"11222333000181"_s},
                                                         {u"In_Ano_Apuracao"_s, u"2020"_s},
                                                         {u"In_Trimestre_Apuracao"_s, u"1"_s}});
        const auto nota = [](const char *numero, const char *emissao = "15012020") {
            return "R1311222333000181              11222333000181" "11444777000161" + QByteArray(numero) + "1  "
                + emissao + "16012020" "1101" "00000000010000" "00000000001000" "00000000001000\r\n";
        };
        const QByteArray boas = nota("000000001") + nota("000000002") + nota("000000002");
        QCOMPARE(LerDisquete(semRegras, arquivo(boas + nota("000000002", "20200115")), segue).recusadas, 1);
        MessageBox::setNextAnswer(MessageBox::Yes);
        const ResultadoImportacao result = LerDisquete(semRegras, arquivo(boas + nota("000000002")), segue);
        QCOMPARE(result.gravadas, 1);
        QCOMPARE(ResumoImportacao(result), u"Registros importados: 1. Não importados: 3 já presentes."_s);
    }

    // What spreadsheets and people make of a field: the refused line says how it is written.
    void howFieldsAreWritten_data()
    {
        QTest::addColumn<int>("posicao");
        QTest::addColumn<QByteArray>("troca");
        QTest::addColumn<QString>("preenchimento");
        QTest::newRow("date that begins with its year") << 110 << QByteArray("20101112") << u"DDMMAAAA"_s;
        QTest::newRow("blank for a zero") << 39 << QByteArray(" ") << u"11 algarismos, com zeros à esquerda"_s;
        QTest::newRow("curly quotation mark") << 51 << QByteArray("\x93") << u"texto, sem aspas"_s;
        QTest::newRow("half a number") << 25 << QByteArray("1122233300018 ") << u"12 ou 14 caracteres"_s;
    }
    void howFieldsAreWritten()
    {
        QFETCH(int, posicao);
        QFETCH(QByteArray, troca);
        QFETCH(QString, preenchimento);
        gFicha = u"108"_s;
        QByteArray filho = "S08" "01" "11222333000181" "2020" "01" "11222333000181" "12345678919" "DAVI"
            + QByteArray(56, ' ') + "12112010" "0";
        filho.replace(posicao, troca.size(), troca);
        LerDisquete({.regras = {{}}}, arquivo(filho), segue);
        const QString field = gBancoDados.value(u"SELECT No_Credito FROM ERRO_IMPORTA"_s).toString();
        QVERIFY2(field.contains(u"\nPreenchimento: "_s + preenchimento), qPrintable(field));
    }

    // Whoever follows the help gets his lines in.
    void helpDescribesTheLines_data()
    {
        QTest::addColumn<QString>("credito");
        for (Query row(u"SELECT Nu_Ficha FROM DIC_FICHAS_IMPORTACAO"_s); row.next();) {
            const QString ficha = row.text("Nu_Ficha");
            QTest::newRow(qPrintable(ficha)) << (ficha < u"029" ? u"01"_s : ficha == u"029" ? u"02"_s
                : ficha == u"036" ? u"03"_s : ficha < u"107" ? u"04"_s : ficha < u"113" ? u"14"_s
                : ficha == u"113" ? u"15"_s : u"17"_s);
        }
    }
    void helpDescribesTheLines()
    {
        QFETCH(QString, credito);
        gFicha = QString::fromLatin1(QTest::currentDataTag());
        NovoDocumento({{u"Co_Tipo_Credito"_s, credito}, {u"Da_Verificacao_Declaracao"_s, u"15052020"_s}});
        const QString pai = gFicha == u"108" ? u"107"_s : Contem("133 134 140", gFicha) ? u"132"_s
            : Contem("130 131 139", gFicha) ? u"129"_s : QString();
        if (!pai.isEmpty())
            Insere(RetornaTabelaFicha(pai), gDeclaracao.Id_Declaracao, pai == u"107" ? "Nu_PIS_PASEP=12345678919"
                   : "Nu_Chave_Acesso_NF=35200311222333000181550010000000421000000428");
        gCredito.SaldoNegativo.Da_Inicial = u"01012020"_s;
        gCredito.SaldoNegativo.Da_Final = u"31122020"_s;
        gCredito.IPI.Nu_CNPJ_Estabelecimento = u"11222333000181"_s;
        gCredito.IPI.In_Ano_Apuracao = u"2020"_s;
        gCredito.IPI.In_Trimestre_Apuracao = u"1"_s;
        // By what the name of a field says
        const std::pair<const char *, const char *> examples[] = {
            {"Obrigada", "0"}, {"CNPJ/CEI", "123456789012"}, {"Exportadora", "11444777000161"},
            {"Beneficiado", "11222333000262"}, {"CNPJ", "11222333000181"},
            {"Chave de Acesso", "35200311222333000181550010000000421000000428"},
            {"Série", "001"}, {"Nota Fiscal", "42"}, {"Ano e Mês da Emissão", "2003"}, {"PIS", "12345678919"},
            {"Variação", "01"}, {"Receita", "2631"}, {"CFOP", "1101"}, {"Registro de Exportação", "200000000001"},
            {"Única", "20BR0000000010"}, {"Declaração", "22000000000"}, {"País", "249"}, {"Moeda", "220"},
            {"Despacho", "20000000001"}, {"NCM", "84181000"}, {"", "1"}};
        static const QRegularExpression field(u"<td align=right>\\d+</td><td>([^<]*)</td>(?:<td align=center>[^<]*</td>"
                                              "<td align=right>(\\d+)</td>)?<td>([^<]*)</td>"_s),
            choice(u"^(\\d+)(, \\d+)*( ou \\d+)?$"_s), month(u"^01 a 1"_s);
        QStringList parts;
        for (const auto &match : field.globalMatch(DescreveLayoutImportacao(gFicha))) {
            const QString name = match.captured(1), how = match.captured(3);
            const int size = match.captured(2).toInt();
            QString text = QString::fromUtf8(std::ranges::find_if(examples, [&](const auto &example) {
                return name.contains(QString::fromUtf8(example.first));
            })->second);
            if (how.endsWith(u", como no documento"))
                text = how.section(u',', 0, 0);
            else if (how == u"em branco")
                text.clear();
            else if (how.startsWith(u"valor"))
                text = size > 0 ? u"12345"_s : u"123,45"_s;
            else if (how.startsWith(u"DD"))
                text = size > 0 ? u"15022020"_s : u"15/02/2020"_s;
            else if (how.startsWith(u"AAAA"))
                text = how == u"AAAAMM" ? u"202002"_s : u"2020"_s;
            else if (const auto one = choice.match(how); one.hasMatch())
                text = one.captured(1);
            else if (month.match(how).hasMatch())
                text = u"02"_s;
            else if (parts.isEmpty() && size == 3)
                text = how;
            const bool digits = how.contains(u"zeros à esquerda") || how == u"como na chave de acesso";
            parts.append(digits ? text.rightJustified(size, u'0') : text.leftJustified(size));
        }
        const bool separated = gFicha < u"021" && gFicha > u"016";
        const ListaAberta lista{.regras = separated ? RegrasDaFicha(gFicha) : semRegras.regras};
        const QString file = arquivo(parts.join(separated ? u";"_s : QString()).toLatin1());
        const ResultadoImportacao result = LerDisquete(lista, file, segue);
        QCOMPARE(erros(), u""_s);
        QCOMPARE(result.gravadas, 1);
        MessageBox::setNextAnswer(MessageBox::Yes);
        QCOMPARE(LerDisquete(lista, file, segue).repetidas, 1);
    }

    void fullFicha()
    {
        gBancoDados.execute(u"UPDATE DIC_FICHAS_IMPORTACAO SET Nu_Max_Linhas = 3 WHERE Nu_Ficha = '029'"_s);
        const ResultadoImportacao result = LerDisquete(retencoes, arquivo(linhas(5)), segue);
        QCOMPARE(result.gravadas, 3);
        QCOMPARE(result.naoLidas, 2);
        QCOMPARE(erros(), u"4 9029100"_s);
        gBancoDados.execute(u"UPDATE DIC_FICHAS_IMPORTACAO SET Nu_Max_Linhas = 99999 WHERE Nu_Ficha = '029'"_s);
    }

    // An invoice's declarations find it by its access key, which they repeat part by part.
    void parentRow()
    {
        gFicha = u"131"_s;
        const ListaAberta &lista = semRegras;
        const qint64 id = NovoDocumento({{u"Co_Tipo_Credito"_s, u"17"_s}});
        const QByteArray chave = "35200311222333000181550010000000421000000420";
        const qint64 nota = Insere(u"REINTEGRA_EXP_DIRETA_NF"_s, id, "Nu_Chave_Acesso_NF=" + chave);
        const QByteArray texto = "S3111222333000181              0" + chave + "11222333000181" "001" "000000042" "2003"
            "00000000" "            " "22000000000";
        LerDisquete(lista, arquivo(texto), segue);
        QCOMPARE(erros(), u""_s);
        QCOMPARE(gBancoDados.value(u"SELECT Id_Sequencia_Pai FROM REINTEGRA_EXP_DIRETA_DSE"_s).toLongLong(), nota);
        MessageBox::setNextAnswer(MessageBox::Yes);
        LerDisquete(lista, arquivo(QByteArray(texto).replace("001000000042", "1  000000042")), segue);
        QCOMPARE(erros(), u"1 07 9000070"_s);

        gFicha = u"130"_s;
        const QByteArray semRegistro = "S30" + texto.sliced(3, 123) + "22000000000";
        QCOMPARE(LerDisquete(lista, arquivo(semRegistro), segue).gravadas, 0);
        QCOMPARE(erros(), u"1 11 9130010"_s);
    }

    // Names come in the code page of Windows or in UTF-8, and are the same in the ficha, as if they were typed.
    void accents()
    {
        gFicha = u"109"_s;
        const auto linha = [](const QByteArray &nome) {
            return "S09" "01" "11222333000181" "2020" "01" "11222333000181" "12345678919" + nome + QByteArray(50, ' ')
                + "01" "01012020" "01052020" "00000000100000" "00000000100000" "01012020";
        };
        LerDisquete(semRegras,
                    arquivo(linha("JOS\xC9 D\x92IL\xC1") + '\n' + linha("JOS\xC3\x89 D\xE2\x80\x99IL\xC3\x81")), segue);
        QCOMPARE(gBancoDados.value(u"SELECT group_concat(No_Segurada) FROM REEMBOLSO_SALARIO_MATERNIDADE"_s).toString(),
                 u"JOSÉ D'ILÁ,JOSÉ D'ILÁ"_s);
    }

    // Only what the user gets counts as a change of the document.
    void refusedFileChangesNothing()
    {
        const qint64 before = gBancoDados.written();
        LerDisquete(retencoes, arquivo(linha + "0"), segue);
        QCOMPARE(erros(), u"1 9000050"_s);
        QCOMPARE(gBancoDados.written(), before);
        LerDisquete(retencoes, arquivo(linha), segue);
        QVERIFY(gBancoDados.written() > before);
    }

    // One month of a book is open: lines of the others are counted, and its rows alone are replaced.
    void openPart()
    {
        int recalculos = 0;
        const ListaAberta livro{
            .regras = {{}},
            .parte = {{u"In_Ano"_s, u"2020"_s}, {u"In_Mes"_s, u"02"_s}, {u"In_Decendio"_s, u"0"_s}},
            .recalcula = [&] { ++recalculos; }};
        gFicha = u"011"_s;
        NovoDocumento({{u"Co_Tipo_Credito"_s, u"01"_s}}, {{u"Nu_CNPJ_Estabelecimento"_s, u"11222333000181"_s},
                                                         {u"In_Ano_Apuracao"_s, u"2020"_s},
                                                         {u"In_Trimestre_Apuracao"_s, u"1"_s}});
        const auto mes = [](const char *number) {
            return "R1111222333000181              112223330001812020" + QByteArray(number) + "01101"
                + QByteArray(56, '1') + '\n';
        };
        Insere(u"IPI_LIVRO_ENTRADAS"_s, gDeclaracao.Id_Declaracao, "In_Ano=2020, In_Mes=01");
        const ResultadoImportacao result = LerDisquete(livro, arquivo(mes("01") + mes("02") + mes("03")), segue);
        QCOMPARE(erros(), u""_s);
        QCOMPARE(result.gravadas, 1);
        QCOMPARE(result.outraParte, 2);
        QCOMPARE(recalculos, 2);
        MessageBox::setNextAnswer(MessageBox::No);
        MessageBox::setNextAnswer(MessageBox::Yes);
        LerDisquete(livro, arquivo(mes("02") + mes("02")), segue);
        QCOMPARE(gBancoDados.value(u"SELECT group_concat(In_Mes || N) FROM IPI_LIVRO_ENTRADAS"_s).toString(),
                 u"010,021,022"_s);
    }

    // A file with semicolons is taken whole or not at all.
    void semicolons()
    {
        gFicha = u"017"_s;
        const QByteArray nota = "11222333000181;202001;42;1;31/01/2020;1234.56;200000000001\r\n";
        const QByteArray entreAspas = '"' + nota.trimmed().replace(";", "\";\"") + "\"\r\n";
        LerDisquete(semRegras, arquivo(entreAspas + nota), segue);
        Query row(u"SELECT * FROM IPI_NF_SAIDA_EXP_DIRETA"_s);
        QVERIFY(row.next());
        QCOMPARE(row.text("Da_Emissao_Inv"), u"20200131"_s);
        QCOMPARE(row.money("Va_Total"), Money::fromCents(123456));
        for (int answer : {int(MessageBox::Yes), int(MessageBox::Ok)})
            MessageBox::setNextAnswer(answer);
        MessageBox::takeShown();
        LerDisquete(semRegras, arquivo(nota + "11222333000181;202001;;1;31/01/2020;1234.56;200000000001\r\n"), segue);
        QCOMPARE(MessageBox::takeShown().last(),
                 u"Registro Nº 2: há campo vazio na linha. Todos os campos são obrigatórios.\n\n"
                 "Campo 03 - Número da Nota Fiscal\nConteúdo: em branco\nPreenchimento: até 9 algarismos"_s);
        for (int answer : {int(MessageBox::Yes), int(MessageBox::Ok)})
            MessageBox::setNextAnswer(answer);
        LerDisquete(semRegras, arquivo(nota + QByteArray(nota).replace("42", "4*")), segue);
        QVERIFY(MessageBox::takeShown().last().startsWith(u"Registro Nº 2: Há conteúdo inválido"_s));
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM IPI_NF_SAIDA_EXP_DIRETA"_s).toInt(), 2);

        // The delivery file has every letter of a name but one.
        gFicha = u"018"_s;
        LerDisquete(semRegras, arquivo("11222333000181;200000000001;202001;\"Lou\xFFs; Sons\";249;20000000001;"
                                       "31/01/2020;1.00;220"), segue);
        QCOMPARE(gBancoDados.value(u"SELECT No_Destinatario FROM IPI_EXPORTACOES_DIRETAS"_s).toString(),
                 u"LOUYS; SONS"_s);
    }
};

QTEST_MAIN(TestImportacao)
#include "test_importacao.moc"
