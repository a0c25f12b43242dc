/*
 * Runs each printed table of the program against rows with nothing filled in, and checks that the
 * fields of a numbered ficha get printed. everyFicha opens a document with the ficha and hands its
 * description to confere, which evaluates lines, columns and totals on an Espia. The columns that
 * the Espia was asked for are then compared with those listed in DIC_LINHAS.
 */
#include "support/Banco.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/tabelas.h"
#include "framework/texto.h"
#include "platform/data/Recordset.h"
#include "printing/Pagina.h"

// A new row that remembers what was asked of it
class Espia : public Row {
public:
    explicit Espia(const QString &tabela) : m_row({tabela, u"0"_s, {}, {}}) { m_row.addNew(); }
    // Notes the name in lower case, so that the later comparison does not depend on how a
    // description spells it. The set is mutable because reading is const; has leaves no trace, as
    // asking for a column does not print it.
    QVariant value(QByteArrayView column) const override
    {
        pedidas.insert(QString::fromLatin1(column).toLower());
        return m_row.value(column);
    }
    bool has(QByteArrayView column) const override { return m_row.has(column); }
    mutable QSet<QString> pedidas;

private:
    Recordset m_row;
};

// What every printed table must hold: its columns exist, and its functions run on a row in which nothing is filled in.
class TestImpressas : public QObject {
    Q_OBJECT
    Banco m_banco;

    // A line whose condition fails is still tried if the row has its column. Monthly and quarterly
    // lines read one column per entry of meses, so three entries read _Mes1 to _Mes3 and a fourth
    // _Total; there may be no more than four. With none, such a line reads nothing.
    static void confere(std::span<const LinhaImpressa> linhas, const Row &linha, const QStringList &meses = {})
    {
        static constexpr const char *ends[] = {"_Mes1", "_Mes2", "_Mes3", "_Total"};
        for (const LinhaImpressa &line : linhas) {
            // Of a line for some of the fichas only, the others lack the column.
            if (line.quando && !line.quando(linha) && !linha.has(line.valor.coluna))
                continue;
            if (line.rotulo.funcao)
                line.rotulo.funcao(linha);
            const bool monthly = line.forma == LinhaImpressa::Mensal || line.forma == LinhaImpressa::Trimestral;
            if (!monthly)
                TextoImpresso(line.valor, linha);
            for (qsizetype i = 0; monthly && i < meses.size(); ++i)
                linha.value(line.valor.coluna + QByteArray(ends[i]));
        }
    }

    // Opening and closing lines read the row above, the rest the ficha's own row. Only what was
    // asked of the own row is returned, so a field printed from above or in the detail does not
    // count.
    static QSet<QString> confere(const FichaImpressa &ficha, const QString &tabela, const QString &acima)
    {
        const Espia row(tabela), above(acima);
        confere(ficha.abertura, above);
        confere(ficha.linhas, row, ficha.meses ? ficha.meses(row) : QStringList());
        confere(ficha.depois, row);
        confere(ficha.fecho, above);
        for (const ColunaImpressa &column : ficha.colunas)
            TextoImpresso(column.valor, row);
        for (const TotalImpresso &total : ficha.totais) {
            if (total.parcela)
                total.parcela(row);
            else if (*total.coluna)
                row.money(total.coluna);
            if (total.linhas)
                total.linhas(row);
        }
        // Has the database resolve the names in the order, which no row is asked for.
        if (*ficha.ordem)
            gBancoDados.value(u"SELECT 1 FROM %1 ORDER BY %2"_s.arg(tabela, QString::fromLatin1(ficha.ordem)));
        if (ficha.quando)
            ficha.quando(above);
        // One level down, this table becomes the row above. The recursion ends at a description
        // without detail.
        if (ficha.detalhe)
            confere(*ficha.detalhe, RetornaTabelaFicha(QString::fromLatin1(ficha.detalhe->tabela)), tabela);
        return row.pedidas;
    }

private slots:
    void everyFicha_data()
    {
        QTest::addColumn<const FichaImpressa *>("impressa");
        QTest::addColumn<QString>("ficha");
        // A ficha may occur in more than one description, so the address in the name keeps the
        // test rows apart.
        for (const FichaImpressa *printable : gTabela<FichaImpressa>)
            for (const QString &ficha : QString::fromLatin1(printable->fichas).split(u' '))
                QTest::addRow("%s %p", qPrintable(ficha), static_cast<const void *>(printable)) << printable << ficha;
    }
    void everyFicha()
    {
        QFETCH(const FichaImpressa *, impressa);
        QFETCH(QString, ficha);
        DocumentoComFicha(ficha);
        const QString own = *impressa->tabela ? QString::fromLatin1(impressa->tabela) : ficha;
        // The first ficha of the description stands for the others in finding the parent; without
        // a parent, the table of the credit is the row above.
        const QString parent = DicionarioFicha(QString::fromLatin1(impressa->fichas).section(u' ', 0, 0)).Nu_Ficha_Pai;
        const QSet<QString> printed = confere(
            *impressa, RetornaTabelaFicha(own), parent.isEmpty() ? RetornaTabelaCredito() : RetornaTabelaFicha(parent));
        // Periods and codes are printed by name, the others only for some documents or not at all.
        static const QRegularExpression exceptions(
            u"^In_(Ano|Mes|Decendio|Trimestre|Exercicio)|_Evento_|^(Co_(Base_Legal_Credito|CFOP|Especie_Credito|Moeda|"
            "Movimento_Periodo|Pais|Produto)|Da_(Emissao|Emissao_Captacao|(Inicial|Final)(_Anterior)?)|In_DCTF_CP|"
            "In_Obrigada_NFS|Nu_CNPJ_CEI|Nu_PIS_PASEP|"
            "Va_(Compensacao_Sucessora|CredApurXPerc|Dif_Credito_Apurado))$"_s);
        if (!DicionarioFicha(own).In_Numerada || own == u"026D")     // the number of such a payment tells all of it
            return;
        // The last group of exceptions must match the whole name: Co_Pais is let off, but a longer
        // name that begins with it is not.
        for (Query row(u"SELECT No_Campo FROM DIC_LINHAS WHERE Nu_Ficha = ? AND No_Campo <> ''"_s, {own});
             row.next();)
            if (const QString field = row.text("No_Campo"); !exceptions.match(field).hasMatch())
                QVERIFY2(printed.contains(field.toLower()),
                         qPrintable(own + u": give "_s + field + u" a line in the \"impressas\" of its family"_s));
    }
};

QTEST_MAIN(TestImpressas)
#include "test_impressas.moc"
