/*
 * Prints documents from a small set of layouts and compares the texts that come out.
 * initTestCase() puts these layouts in place of the program's and stores a document with two
 * credits, their deductions and a balance; imprime() runs a job and returns its transcript, in
 * which an empty text marks a change of page. The slots work on shared global records and run in
 * the order in which they stand, so a later one sees the rows that an earlier one inserted. One
 * test drives Pagina directly, without a document.
 */
#include "printing/documento_impresso.h"

#include "entry/credito_utilizado.h"
#include "framework/tabelas.h"
#include "printing/consultas_impressao.h"
#include "support/Banco.h"

namespace {

// Every shape that a family can ask for.
constexpr LinhaImpressa apurado[] = {
    Subtitulo([](const Row &linha) { return linha.text("Co_Credito_Apurado").left(3) + u"-"_s; },
              {"Co_Credito_Apurado", RetornaCreditoPisCofinsImpressao}),
    {"Código: ", "Co_Credito_Apurado"},
    ADireita("Percentual: ", "Va_Percentual_Transferido"),
    {"Ausente: ", "Va_Total_Credito", [](const Row &) { return false; }},
    ADireita("Também ausente: ", "Va_Total_Credito"),
    {"Valor do Crédito Apurado", "Va_Total_Credito"},
};
// Sums over the printed rows: with a condition only those rows count for which it holds, and N is
// summed like an amount.
constexpr TotalImpresso soma[] = {
    {"Total", "Va_Total_Credito"},
    {"Dos maiores", "Va_Total_Credito", [](const Row &linha) { return linha.number("Va_Total_Credito") > 500; }},
    {"Quantidade", "N"},
};
constexpr LinhaImpressa saldo[] = {
    PorMes("Crédito da Contribuição para o PIS/Pasep Exportação (§1º do art. 5º da Lei nº 10.637/2002)", "Va_Credito"),
    PorMes("Percentual do Crédito", "Va_Percentual_Evento"),
};
// Each @ of the mask takes one digit, so 10102 is printed as 10.102.
constexpr LinhaImpressa credito[] = {{"Crédito: ", {"Co_Credito_Apurado", "@@.@@@"}}};
constexpr ColunaImpressa deducao[] = {
    {"Ordem", "N"}, {"Apuração", "No_MesAno_Apuracao", 20}, {"Valor da Dedução", "Va_Deducao"}};
constexpr LinhaImpressa periodo[] = {Subtitulo("", "In_Mes")}, operacao[] = {{"CFOP: ", {"Co_CFOP", "@.@@"}}};
constexpr LinhaImpressa demonstrativo[] = {{"Crédito Total", "Va_Total_Creditos"}};
// Has no ficha of its own and is reached only as the detail of 011. The columns in .ligacao tie
// its rows to the period above them.
constexpr FichaImpressa livro = {.fichas = "", .linhas = operacao, .ordem = "Co_CFOP", .numerada = false,
                                 .tabela = "011", .ligacao = "In_Ano In_Mes In_Decendio"};
constexpr LinhaImpressa cabecalho[] = {{"Ano: ", "In_Ano"}};
// Codes parted by a space share one layout. For 011 each period prints its .linhas, then the rows
// of .detalhe, then .depois.
constexpr FichaImpressa fichas[] = {
    {.fichas = "171", .linhas = cabecalho},
    {.fichas = "011", .linhas = periodo, .depois = demonstrativo, .ordem = "In_Ano, In_Mes, In_Decendio",
     .tabela = "011A", .detalhe = &livro},
    {.fichas = "173 180", .linhas = apurado, .totais = soma, .ordem = "Co_Credito_Apurado"},
    {.fichas = "175 182", .abertura = credito, .colunas = deducao},
    {.fichas = "177 184", .abertura = credito, .linhas = saldo, .meses = MesesDoCredito},
};

} // namespace

class TestDocumentoImpresso : public QObject {
    Q_OBJECT
    Banco m_banco;
    // Key of the credit inserted last, 10102, to which the balance belongs and which fichaFilha
    // chooses.
    qint64 m_pai = 0;

    QStringList imprime(const std::function<void(DocumentoImpresso &)> &trabalho)
    {
        QStringList texts;
        // The printer writes to this list as long as the pointer is set. The rollback takes it
        // away again even when the job throws, so that no pointer to a dead list remains.
        QScopedValueRollback transcript(Printer::transcript, &texts);
        Printer printer(u"job"_s, m_banco.pasta() + u"/job.pdf"_s);
        DocumentoImpresso document(printer);
        trabalho(document);
        // Must come after the whole job, as it ends the file.
        printer.finish();
        return texts;
    }

private slots:
    void initTestCase()
    {
        gTabela<FichaImpressa>.clear();         // the program's own
        gTabela<RecalculoCredito>.clear();
        Registra<FichaImpressa>(fichas);
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Documento=01, Co_Tipo_Credito=18, Nu_Perfil=11180"),
                                        Valores("In_Trimestre=3, In_Ano=2014"));
        // Credit 10101 has 300,50 and 10102 has 601,00. Sixty deductions each are more than a page
        // holds, so both lists must go on to a second one.
        for (int i = 1; i <= 2; ++i) {
            m_pai = Insere(u"PISPASEP_COFINS_CREDITO_APURADO_EXCETO_EMBALAGENS"_s, id,
                           qPrintable(u"N=%1, Co_Credito_Apurado=%2, Va_Total_Credito=%3"_s
                                          .arg(i).arg(10100 + i).arg(i * 300.5)));
            for (int n = 1; n <= 60; ++n)
                Insere(u"PISPASEP_COFINS_DEDUCOES_CREDITOS_EXCETO_EMBALAGENS"_s, id,
                       qPrintable(u"N=%1, Id_Sequencia_PAI=%2, No_MesAno_Apuracao=Janeiro/2014, Va_Deducao=%1"_s
                                      .arg(n).arg(m_pai)));
        }
        Insere(u"PISPASEP_COFINS_DEMONS_SALDO_CREDITO_EXCETO_EMBALAGENS"_s, id,
               qPrintable(u"Id_Sequencia_PAI=%1, Va_Credito_Mes1=999999999999.99, Va_Credito_Mes2=1, "
                          "Va_Credito_Mes3=2, Va_Credito_Total=999999999999.99, Va_Percentual_Evento_Mes1=12.5"_s
                              .arg(m_pai)));
    }

    void pasta()
    {
        const QStringList texts = imprime([](DocumentoImpresso &d) { QVERIFY(d.ImprimePasta(u"CRÉDITO"_s)); });
        // Looks for the texts directly one after the other, trying each place where the first
        // occurs, since a text such as "Total" comes several times.
        const auto has = [&](const QStringList &part) {
            for (qsizetype i = texts.indexOf(part.first()); i >= 0; i = texts.indexOf(part.first(), i + 1))
                if (texts.mid(i, part.size()) == part)
                    return true;
            return false;
        };
        // That the percentage is followed at once by the value shows that "Ausente" was left out
        // by its condition, and what stands to the right of it too.
        QVERIFY(has({u"101-"_s, u"002. Código: 10102"_s, u"Percentual: 0,00%"_s, u"Valor do Crédito Apurado"_s,
                     u"601,00"_s, u"Deduções do Crédito"_s}));
        // 300,50 + 601,00 = 901,50; only 601,00 is above 500; and N gives 1 + 2 = 3.
        QVERIFY(has({u"Total"_s, u"901,50"_s, u"Dos maiores"_s, u"601,00"_s, u"Quantidade"_s, u"3"_s}));
        // The document is of the third quarter, which gives the months their names.
        QVERIFY(has({u"Julho"_s, u"Agosto"_s, u"Setembro"_s, u"Total"_s}));
        QVERIFY(has({u"999.999.999.999,99"_s, u"1,00"_s}));
        // Each list has its headings, and again on the page where it goes on, with the credit to which it belongs.
        QCOMPARE(texts.count(u"Valor da Dedução"_s), 4);
        // The first change of page after the first heading lies within the list of credit 10101.
        const qsizetype page = texts.indexOf(QString(), texts.indexOf(u"Valor da Dedução"_s));
        QVERIFY(texts.mid(page, 20).contains(u"Crédito: 10.101"_s));
    }

    // A heading goes to the next page together with the first lines below it.
    void tituloNoFim()
    {
        QStringList texts;
        QScopedValueRollback transcript(Printer::transcript, &texts);
        Printer printer(u"Documento"_s, m_banco.pasta() + u"/titulo.pdf"_s);
        Pagina page(printer);
        page.abre(u"Ficha"_s);
        // Four kinds of heading and 2 to 8 lines below them: as 4 and 7 have no common factor, 28
        // blocks bring every pair, and the end of the page falls at ever other places.
        for (int block = 0; block < 60; ++block) {
            // Of a list, of another ficha, of a part of a receipt, of the rows below one
            if (block % 4 == 0) {
                page.repete(u"Título"_s);
            } else if (block % 4 == 1) {
                page.continua(u"Título"_s);
            } else if (block % 4 == 2) {
                page.secao(u"Título"_s);
            } else {
                page.texto(u"Período"_s);
                // Holds the text back so that it goes to the page of what follows, as a heading
                // does by itself.
                page.segura();
            }
            for (int line = 0; line < 2 + block % 7; ++line)
                page.texto(u"Linha"_s);
            page.imprime();
            // Ends the repeated heading, which would otherwise appear on later pages above blocks
            // that are not its own.
            page.naoRepete();
        }
        QVERIFY(texts.count(QString()) > 3);
        // Whatever stands last before a change of page must be a line and never a heading.
        for (qsizetype i = texts.indexOf(QString()); i > 0; i = texts.indexOf(QString(), i + 1))
            QCOMPARE(texts[i - 1], u"Linha"_s);
    }

    // The lines of a book stand between the title of their period and its sums.
    void livroPorPeriodo()
    {
        // Puts the global records back at the end, because fichaFilha runs next and needs the
        // document of initTestCase() again.
        const SalvaRegistrosGlobais other;
        const qint64 id = NovoDocumento(Valores("Co_Tipo_Documento=01, Co_Tipo_Credito=01, Nu_Perfil=11010"));
        // Months and codes are inserted backwards, so the right order can come only from .ordem.
        for (const char *period : {"In_Ano=2012, In_Mes=02", "In_Ano=2012, In_Mes=01"}) {
            Insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, id,
                   (QByteArray(period) + ", Va_Total_Creditos=7").constData());
            for (const char *code : {"511", "102"})
                Insere(u"IPI_LIVRO_ENTRADAS"_s, id, (QByteArray(period) + ", Co_CFOP=" + code).constData());
        }
        const QStringList texts = imprime([](DocumentoImpresso &d) { QVERIFY(d.ImprimeFicha(u"011"_s)); });
        const QStringList month = {u"CFOP: 1.02"_s, u"CFOP: 5.11"_s, u"Crédito Total"_s, u"7,00"_s};
        // Compares everything from the first title to the end, so that neither a line of the wrong
        // month nor anything after the last sum goes unnoticed.
        QCOMPARE(texts.mid(texts.indexOf(u"01"_s)), QStringList(u"01"_s) + month + QStringList(u"02"_s) + month);
    }

    // Alone, the rows tell to which other row they belong.
    void fichaFilha()
    {
        // Tells which row of 173 is chosen; 175 prints the deductions of that credit alone, 60 and
        // not 120.
        gLinhasEscolhidas[u"173"_s] = m_pai;
        const QStringList texts = imprime([](DocumentoImpresso &d) { QVERIFY(d.ImprimeFicha(u"175"_s)); });
        // The line that names the credit stands once on each page, and there is one page more than
        // changes of page.
        QCOMPARE(texts.count(u"Crédito: 10.102"_s), texts.count(QString()) + 1);
        QVERIFY(texts.indexOf(u"Crédito: 10.102"_s) < texts.indexOf(u"Valor da Dedução"_s));
        QCOMPARE(texts.count(u"Janeiro/2014"_s), 60);
        // With no credit chosen there is nothing to print, which is told by false and not by an
        // exception.
        gLinhasEscolhidas[u"173"_s] = 0;
        imprime([](DocumentoImpresso &d) { QVERIFY(!d.ImprimeFicha(u"175"_s)); });

        // What nobody knows how to print is not left out in silence.
        Insere(u"PISPASEP_COFINS_CONSOLIDACAO_CREDITOS_EXCETO_EMBALAGENS"_s, gDeclaracao.Id_Declaracao, "N=1");
        // Ficha 172 now has a row but no layout. The slot pasta() prints the same folder and
        // passes only because it runs before this row is there.
        imprime([](DocumentoImpresso &d) {
            QVERIFY_THROWS_EXCEPTION(std::runtime_error, d.ImprimePasta(u"Crédito"_s));
            QVERIFY_THROWS_EXCEPTION(std::runtime_error, d.ImprimeFicha(u"172"_s));
        });
    }
};

QTEST_MAIN(TestDocumentoImpresso)
#include "test_documento_impresso.moc"
