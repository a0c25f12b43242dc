/*
 * Checks the lists and books of the IPI credit against a database: what the forms accept, what the
 * import refuses, which messages the verification gives and which balances the recalculation
 * writes. Most tests create a document with novoCredito, put rows straight into the tables with
 * insere, then compare the codes from pendencias or the columns from valores; others type into a
 * form through Uso or import a text file. They share the globals gBancoDados, gDeclaracao and
 * gFicha, so the document must exist before its rows, and the database is made anew around each
 * test.
 */
#include "support/Caminho.h"

#include "app/MDIZUNKELTA.h"
#include "entry/credito_utilizado.h"
#include "framework/dicionario.h"
#include "framework/identificadores.h"
#include "framework/mensagens.h"
#include "import/importacao.h"
#include "framework/periodos.h"
#include "verification/verificacao.h"

namespace {

// A request of the second quarter of 2006, assessed by months, sent on 15/03/2021
qint64 novoCredito(const QString &documento = {}, const QString &credito = {})
{
    // The arguments only replace or add columns. With In_Ano_Apuracao=2007 alone the quarter stays
    // the second and the book still begins in 04/2006, so a test that relies on the book's first
    // month has to give Nu_Primeiro_Ano_Livro and Nu_Primeiro_Mes_Livro too.
    QVariantMap document = Valores("Co_Tipo_Credito=01, Co_Tipo_Documento=01, Nu_Perfil=11010"),
        credit = Valores("Nu_CNPJ_Estabelecimento=11222333000262, In_Ano_Apuracao=2006, In_Trimestre_Apuracao=2, "
                         "In_IPI_Dec_Mensal=2, Nu_Primeiro_Ano_Livro=2006, Nu_Primeiro_Mes_Livro=04");
    // Inserting one map into another overwrites the keys that both have, so the caller's columns
    // must come after the defaults.
    document.insert(Valores(documento.toUtf8()));
    credit.insert(Valores(credito.toUtf8()));
    return NovoDocumento(document, credit);
}

// Adds rows without passing through a form, so nothing is refused on the way in. Rows are
// separated by a semicolon and a space, their columns by commas; a text without rows adds none.
// The document must already be the current one, since its id is read from gDeclaracao.
void insere(const QString &ficha, const QString &linhas)
{
    // The numbering begins at 1 in each call, so a second call for the same ficha and document
    // repeats the numbers unless the earlier rows were deleted.
    int number = 0;
    for (const QString &line : linhas.split(u"; "_s, Qt::SkipEmptyParts)) {
        QVariantMap row = Valores(line.toUtf8());
        row.insert({{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"N"_s, ++number}});
        Insere(RetornaTabelaFicha(ficha), row);
    }
}

// Returns the codes that one ficha gives, separated by spaces, in the order in which the table
// yields them. The expected texts depend on that order and on repeated codes being kept.
QString pendencias(const QString &ficha)
{
    // Without this the codes of an earlier check would be counted again, as several tests verify
    // more than once.
    gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
    VerificaFicha(ficha);
    return gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM ERRO_PENDENCIA"_s).toString();
}

// Columns of the rows of a ficha, as "60|0 0|90"
QString valores(const QString &ficha, const QString &colunas, const QString &ordem)
{
    // The inner query sorts before the rows are joined. Whole amounts lose their decimal part,
    // 97.0 becoming 97, but the removal takes out each ".0" in the text, so expected amounts must
    // not have cents that begin with a zero.
    return gBancoDados.value(u"SELECT group_concat(t, ' ') FROM (SELECT %1 AS t FROM %2 WHERE Id_Declaracao = ? "
                             "ORDER BY %3)"_s
        .arg(QString(colunas).replace(u" | "_s, u" || '|' || "_s), RetornaTabelaFicha(ficha), ordem),
        {gDeclaracao.Id_Declaracao}).toString().remove(u".0"_s);
}

// Number of a document of the declarant, of a day DDMMYY and a kind
QString documento(const char *data, int especie)
{
    // Builds 24 digits: ten of a running number, six of the day, a 1 and the kind, 01, and two
    // pairs of check digits. For ("150221", 1) the number begins with 0000000123 150221 11 01.
    QString number = u"0000000123"_s, owner = u"11222333"_s + number;
    // The size counts the digit about to be added: owner has 18 digits, so the calls pass 19 and
    // then 20. This pair ties the number to the declarant 11222333.
    for (int size : {19, 20})
        owner += QString::number(CalculaDVModulo11(owner, size, 9));
    number += QLatin1String(data) + u"1%1"_s.arg(especie) + u"01"_s + owner.right(2);
    // By now there are 22 digits, and the last pair covers all of them, the first pair included.
    // It therefore has to be computed last.
    for (int size : {23, 24})
        number += QString::number(CalculaDVModulo11(number, size, 9));
    return number;
}

} // namespace

class TestIPIListas : public QObject {
    Q_OBJECT
    std::optional<Banco> m_banco;

private slots:
    // Qt Test calls init and cleanup around each row of a data-driven test too, so no row sees
    // what another one stored.
    void init() { m_banco.emplace(); }
    void cleanup() { m_banco.reset(); }

    // A request with its books, an invoice, a late credit and a ressarcimento, from the menu to the delivery file
    void road()
    {
        // Caminho works without a Banco in the other tests that use it, so the one made by init is
        // given up first. The reset in cleanup then finds the optional empty and does nothing.
        m_banco.reset();
        Caminho road;
        road.cria({u"pessoa j"_s, u"11222333000181"_s, u"15032021"_s, u"demais pessoas"_s, u"pedido de ress"_s,
                   u"ressarcimento de ipi"_s, u"n"_s, u""_s, u""_s, u""_s, u""_s, u"000262"_s, u"4"_s, u"2020"_s,
                   u" "_s, u" "_s, u""_s, u"→"_s});
        // Fichas 011 and 012 exist once for each month, so the number alone does not tell which to
        // open; the navigation item is found by ficha and month. If no item matches, the form that
        // was already open is returned.
        const auto period = [&](const QString &ficha, const QString &month) {
            for (const BotaoNavegacao &button : CarregaDadosTreeView())
                for (const ItemNavegacao &item : button.itens)
                    if (item.ficha == ficha && item.mes == month)
                        road.janela().AbreFicha(item);
            return Uso(*road.janela().formAberto());
        };
        // Each month gets 100 of credit and 20 of debit in the books. The invoice has the same
        // CFOP 1101 and the same 100 as the month's entry, and its days, the 2nd and the 5th, fall
        // in that month, so the list agrees with the book.
        for (const QString &month : {u"10"_s, u"11"_s, u"12"_s}) {
            period(u"011"_s, month).clica(u"cmdIncluir"_s).digita(u"TDBMCo_CFOP"_s, u"1101"_s)
                .digita(u"TDBNVa_Base_Calculo"_s, u"1000"_s).digita(u"TDBNVa_IPI_Creditado"_s, u"100"_s)
                .clica(u"cmdOk"_s);
            period(u"012"_s, month).clica(u"cmdIncluir"_s).digita(u"TDBMCo_CFOP"_s, u"5101"_s)
                .digita(u"TDBNVa_Base_Calculo"_s, u"200"_s).digita(u"TDBNVa_IPI_Debitado"_s, u"20"_s)
                .clica(u"cmdOk"_s);
            road.ficha("013").clica(u"cmdIncluir"_s).digita(u"TDBMNu_CNPJ_Emitente"_s, u"33000167000101"_s)
                .digita(u"TDBMNu_Nota_Fiscal"_s, u"4321"_s).digita(u"TDBMNu_Serie"_s, u"1"_s)
                .digita(u"TDBMDa_Emissao"_s, u"02"_s + month + u"2020"_s)
                .digita(u"TDBMDa_Entrada"_s, u"05"_s + month + u"2020"_s)
                .escolhe(u"cboCo_CFOP"_s, u"1101 - Compra para industrialização ou produção rural"_s)
                .digita(u"TDBNVa_Total"_s, u"1100"_s).digita(u"TDBNVa_IPI_Destacado"_s, u"100"_s)
                .digita(u"TDBNVa_RAIPI"_s, u"100"_s).clica(u"cmdOk"_s);
        }
        // What was entered in the books beside the quarter's own operations, and again in its list
        period(u"011"_s, u"10"_s).digita(u"TDBNVa_Credor"_s, u"100"_s).digita(u"TDBNVa_CP"_s, u"50"_s)
            .digita(u"TDBNVa_CE"_s, u"30"_s);
        // These 50 are the ones typed in TDBNVa_CP of October, so the month of entry chosen here
        // must be October as well.
        road.ficha("014").clica(u"cmdIncluir"_s).escolhe(u"CboIn_Mes_CP"_s, u"Setembro"_s)
            .escolhe(u"cboIn_Ano_CP"_s, u"2020"_s).escolhe(u"cboIn_Mes_Escrituracao_CP"_s, u"Outubro"_s)
            .digita(u"TDBMNu_Nota_Fiscal_CP"_s, u"55"_s).digita(u"TDBMDa_Emissao_CP"_s, u"30092020"_s)
            .digita(u"TDBNVa_Credito_CP"_s, u"50"_s).clica(u"cmdOk"_s);
        // The 30 of TDBNVa_CE in October are detailed here. The invoice entered on 15/09/2020,
        // before the quarter began, which is what makes the credit a late one.
        road.ficha("015").clica(u"cmdIncluir"_s).escolhe(u"cboCo_Especie_Credito"_s, u"Créditos Extemporâneos"_s)
            .digita(u"TDBNVa_RAIPI"_s, u"30"_s).escolhe(u"cboIn_Mes_Escrituracao"_s, u"Outubro"_s)
            .digita(u"TDBMNu_CNPJ_Emitente"_s, u"33000167000101"_s).digita(u"TDBMNu_Nota_Fiscal"_s, u"9"_s)
            .digita(u"TDBMDa_Emissao"_s, u"14092020"_s).digita(u"TDBMDa_Entrada"_s, u"15092020"_s)
            .escolhe(u"cboCo_CFOP"_s, u"1101 - Compra para industrialização ou produção rural"_s)
            .digita(u"TDBNVa_Total"_s, u"300"_s).clica(u"cmdOk"_s);
        // The 40 are taken off in November's book and explained in ficha 016, again with November
        // as the month of entry; the amount and the month have to agree on both sides.
        period(u"012"_s, u"11"_s).digita(u"TDBNVa_Ressarcimento_Credito"_s, u"40"_s);
        road.ficha("016").clica(u"cmdIncluir"_s).escolhe(u"cboIn_Ano_Ressarcimento"_s, u"2020"_s)
            .escolhe(u"CboIn_Trimestre_Ressarcimento"_s, u"2º Trimestre"_s).digita(u"TDBNVa_Ressarcimento"_s, u"40"_s)
            .digita(u"TDBMNu_Processo_Ressarcimento"_s, u"10166123456201926"_s)
            .escolhe(u"cboIn_Mes_Escrituracao"_s, u"Novembro"_s).clica(u"cmdOk"_s);
        Uso book = road.ficha("021");
        book.clica(u"cmdIncluir"_s).escolhe(u"cboIn_Ano"_s, u"2021"_s).escolhe(u"cboIn_Mes"_s, u"Janeiro"_s)
            .digita(u"TDBNVa_CP"_s, u"20"_s).digita(u"TDBNVa_Ressarcimento_Credito"_s, u"10"_s);
        // Delete empties the choice of movement before the period is accepted. January must be
        // stored as 02 all the same, whereas the choice "Não" made for February is stored as 01.
        QTest::keyClick(book.campo(u"cboCo_Movimento_Periodo"_s).editor(), Qt::Key_Delete);
        book.clica(u"cmdOk"_s).clica(u"cmdIncluir"_s)
            .escolhe(u"cboIn_Ano"_s, u"2021"_s).escolhe(u"cboIn_Mes"_s, u"Fevereiro"_s)
            .digita(u"TDBNVa_CP"_s, u"7"_s).escolhe(u"cboCo_Movimento_Periodo"_s, u"Não"_s);   // which has no amounts
        // The quarter ends with 380: 100 carried in, 300 of purchases, 50 and 30 of other credits,
        // less 60 of debits and 40 asked back. January adds 20 and takes 10, which gives 390. The
        // 7 typed for February must not count, since the period is then said to have no movement.
        QCOMPARE(book.texto(u"TDBNVa_Saldo_Credor"_s), u"390,00"_s);
        book.clica(u"cmdOk"_s);
        QCOMPARE(gBancoDados.value(u"SELECT group_concat(Co_Movimento_Periodo) FROM IPI_LIVRO_APOS_RESSARCIMENTO"_s)
                     .toString(), u"02,01"_s);
        road.ficha("022").clica(u"cmdIncluir"_s).escolhe(u"CboIn_Mes_CP_Apos"_s, u"Dezembro"_s)
            .escolhe(u"cboIn_Ano_CP_Apos"_s, u"2020"_s).escolhe(u"cboIn_Mes_Escrituracao_CP_Apos"_s, u"Janeiro"_s)
            .escolhe(u"cboIn_Ano_Escrituracao_CP_Apos"_s, u"2021"_s).digita(u"TDBMNu_Nota_Fiscal_CP_Apos"_s, u"56"_s)
            .digita(u"TDBMDa_Emissao_CP_Apos"_s, u"31122020"_s).digita(u"TDBNVa_Credito_CP_Apos"_s, u"20"_s)
            .clica(u"cmdOk"_s);
        // The day inside the number, 15/01/21, lies in the month of entry chosen, January. Another
        // month would bring up a message, as documentsOfARessarcimento shows. Ficha 102 below
        // pairs 05/03/21 with March in the same way.
        road.ficha("023").clica(u"cmdIncluir"_s).escolhe(u"cboIn_Ano_Apos_Ressarcimento"_s, u"2020"_s)
            .escolhe(u"CboIn_Trimestre_Apos_Ressarcimento"_s, u"3º Trimestre"_s)
            .digita(u"TDBNVa_Apos_Ressarcimento"_s, u"10"_s)
            .digita(u"TDBMNu_KELTA_Apos_Ressarcimento"_s, documento("150121", 1))
            .escolhe(u"cboIn_Mes_Escrituracao"_s, u"Janeiro"_s).escolhe(u"cboIn_Ano_Escrituracao"_s, u"2021"_s)
            .clica(u"cmdOk"_s);
        road.ficha("102").clica(u"cmdIncluir"_s).escolhe(u"cboIn_Ano_Periodo_Ressarcimento"_s, u"2020"_s)
            .escolhe(u"CboIn_Trimestre_Periodo_Ressarcimento"_s, u"3º Trimestre"_s)
            .digita(u"TDBNVa_Ressarcimento"_s, u"5"_s)
            .digita(u"TDBMNu_KELTA_Ressarcimento"_s, documento("050321", 1))
            .escolhe(u"cboIn_Mes_Escrituracao"_s, u"Março"_s).escolhe(u"cboIn_Ano_Escrituracao"_s, u"2021"_s)
            .clica(u"cmdOk"_s);
        QCOMPARE(road.pendencias().join(u", "_s), u"0100005"_s);
        const ArquivoLido file = road.grava();
        QCOMPARE(file.faltas, QStringList());
    }

    void rowsAreChecked_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("linhas");
        QTest::addColumn<QString>("codigos");
        // A case gives the columns that differ from novoCredito's defaults, the rows for insere,
        // and the codes in the order of the check. The first three digits of a code are the ficha
        // that gives it.
        const auto row = [](const char *name, const char *ficha, const char *credit, const QString &rows,
                            const char *codes) {
            QTest::newRow(name) << QString::fromLatin1(ficha) << QString::fromLatin1(credit) << rows
                                << QString::fromLatin1(codes);
        };
        // The text ends with a comma and a space so that more columns can follow it directly; a
        // case adds at least the day of entry.
        const QString invoice = u"Nu_CNPJ_Emitente=33000167000101, Nu_Nota_Fiscal=1, Da_Emissao=31032006, "
                                "Co_CFOP=1101, Va_Total=100, Va_RAIPI=10, "_s;
        // The first and the last row enter on the first two days that matter, 01/04 and 30/06, the
        // limits of the quarter. 31/03 is outside it, 30/03 is also earlier than the invoice's
        // issue on 31/03, and 100.01 of tax is more than the total of 100.
        row("invoices", "013", "", invoice + u"Da_Entrada=01042006; "_s + invoice + u"Da_Entrada=31032006; "_s + invoice
            + u"Da_Entrada=30032006; "_s + invoice + u"Da_Entrada=30062006, Va_IPI_Destacado=100.01"_s,
            "0130100 0130090 0130150");
        // Da_Entrada_Inv holds the same day with the year first, 01072009 becoming 20090701, so
        // that days compare in order of time. Rows put straight into the table have to bring both
        // forms themselves.
        row("operation of another time", "013", "In_Ano_Apuracao=2009, In_Trimestre_Apuracao=3",
            invoice + u"Da_Entrada=01072009, Da_Entrada_Inv=20090701, Co_CFOP=1360"_s, "");
        row("late credits", "015", "", u"Co_Especie_Credito=01, In_Ano_Escrituracao=2006, In_Mes_Escrituracao=04, "_s
            + invoice + u"Da_Entrada=01042006; Co_Especie_Credito=03, Va_RAIPI=5, In_Ano_Escrituracao=2006, "
              "In_Mes_Escrituracao=04, Nu_Serie=1; Co_Especie_Credito=02, Va_RAIPI=5, In_Ano_Escrituracao=2006, "
              "In_Mes_Escrituracao=04"_s, "0150175 0150220 0150230 0150240");

        // The two entries are one day apart but in different years, 01/01/2016 and 31/12/2015, and
        // both are booked in 2016. Both rows give 0150230; 0150250 comes once only.
        row("calendar years of a late credit", "015", "In_Ano_Apuracao=2016", u"Co_Especie_Credito=01, "
            "In_Ano_Escrituracao=2016, In_Mes_Escrituracao=04, "_s + invoice + u"Da_Entrada=01012016, "
            "Da_Entrada_Inv=20160101; Co_Especie_Credito=01, In_Ano_Escrituracao=2016, In_Mes_Escrituracao=05, "_s
            + invoice + u"Da_Entrada=31122015, Da_Entrada_Inv=20151231"_s, "0150230 0150230 0150250");

        const QString presumed = u"Va_Credito_CP=10, Nu_Nota_Fiscal_CP=7, In_Ano_Escrituracao_CP=2006, "
                                 "In_Mes_Escrituracao_CP=05, In_Ano_CP=2006, "_s;
        // 0140190 comes once for each of the four rows and 0140160 once at the end. What is left
        // follows the rows: July lies after the booking in May, 29/04 is not the last day of its
        // month, 30/04 is and adds nothing, and 01/06 is later than the month of booking.
        row("presumed credit of a branch", "014", "", presumed + u"In_Mes_CP=07, Da_Emissao_CP=31072006; "_s + presumed
            + u"In_Mes_CP=04, Da_Emissao_CP=29042006; "_s + presumed + u"In_Mes_CP=04, Da_Emissao_CP=30042006; "_s
            + presumed + u"In_Mes_CP=04, Da_Emissao_CP=01062006"_s,
            "0140030 0140190 0140119 0140190 0140190 0140118 0140190 0140160");
        // The day of issue is fixed as 31, so this serves only for months that have 31 days.
        const auto transferred = [](const char *month, const char *year) {
            return u"Va_Credito_CP=10, Nu_Nota_Fiscal_CP=7, In_Ano_Escrituracao_CP=%1, In_Mes_Escrituracao_CP=%2, "
                   "In_Ano_CP=%1, In_Mes_CP=%2, Da_Emissao_CP=31%2%1"_s.arg(QLatin1String(year), QLatin1String(month));
        };
        // The document is sent on 15/03/2021. This quarter ended on 31/12/2015, more than five
        // years before, and 0140190 is expected.
        row("quarter that ended five years ago", "014", "In_Ano_Apuracao=2015, In_Trimestre_Apuracao=4",
            transferred("12", "2015"), "0140190 0140160");
        // This quarter ended on 31/03/2016, so on 15/03/2021 the five years are not over yet and
        // 0140190 must not appear.
        row("quarter that ended later", "014", "In_Ano_Apuracao=2016, In_Trimestre_Apuracao=1",
            transferred("01", "2016"), "0140160");
        // A row without a series and one with series 1 count as the same invoice when the number
        // agrees, hence 0140200.
        row("invoice again with its series", "014", "In_Ano_Apuracao=2016, In_Trimestre_Apuracao=1",
            transferred("01", "2016") + u"; "_s + transferred("01", "2016") + u", Nu_Serie_CP=1"_s, "0140200 0140160");
        row("of a head office", "014", "In_EhMatriz=1, In_Matriz_IPI=1", presumed + u"In_Mes_CP=05; "_s + presumed
            + u"In_Mes_CP=06, In_DCTF_CP=02; "_s + presumed + u"In_Mes_CP=05, In_DCTF_CP=01"_s,
            "0140140 0140190 0140116 0140190 0140150 0140190 0140200 0140160 0140180 0140180");

        const QString after = u"Va_Credito_CP_Apos=10, In_Ano_CP_Apos=2005, In_Mes_CP_Apos=11, "_s;
        // The four rows try the limits of the period of entry: June 2006 is still inside the
        // quarter, May 2009 comes with a ten-day period, July 2006 has a fourth one where a month
        // has three, and February 2011 has none although the credit is assessed by them.
        row("presumed credit after the quarter", "022", "In_EhMatriz=1, In_IPI_Dec_Mensal=1", after
            + u"In_Ano_Escrituracao_CP_Apos=2006, In_Mes_Escrituracao_CP_Apos=06; "_s + after
            + u"In_Ano_Escrituracao_CP_Apos=2009, In_Mes_Escrituracao_CP_Apos=05, "
              "In_Decendio_Escrituracao_CP_Apos=1; "_s
            + after + u"In_Ano_Escrituracao_CP_Apos=2006, In_Mes_Escrituracao_CP_Apos=07, "
              "In_Decendio_Escrituracao_CP_Apos=4; "_s
            + after + u"In_Ano_Escrituracao_CP_Apos=2011, In_Mes_Escrituracao_CP_Apos=02"_s,
            "0220130 0220160 0220035 0220025 0220140 0220140 0220140 0220140 0220200");

        const QString asked = u"Va_Ressarcimento=10, In_Ano_Ressarcimento=2005, In_Trimestre_Ressarcimento=2, "
                              "In_Ano_Escrituracao=2006, In_Mes_Escrituracao=04, "_s;
        // The quarter asked for ended on 30/06/05 and the entry is in April 2006. A number of
        // 30/06/05 is too early by a day; one of 01/07/05 comes after the end, but like the first
        // it is not of the month of entry; 15/04/06 meets both. The later rows give a number and a
        // process together, a quarter of 2006 itself, the year 1998, and no number at all.
        row("asked back before", "016", "", asked + u"Nu_KELTA_Ressarcimento=%1; "_s.arg(documento("300605", 1)) + asked
            + u"Nu_KELTA_Ressarcimento=%1; "_s.arg(documento("010705", 1)) + asked
            + u"Nu_KELTA_Ressarcimento=%1; "_s.arg(documento("150406", 1)) + asked
            + u"Nu_KELTA_Ressarcimento=%1, Nu_Processo_Ressarcimento=10166123456201926; "_s.arg(documento("150406", 1))
            + asked + u"In_Ano_Ressarcimento=2006, Nu_Processo_Ressarcimento=10166123456201926; Va_Ressarcimento=1, "
              "In_Ano_Ressarcimento=1998; "_s + asked,
            "0160085 0160115 0160115 0160135 0160080 0160130 0160015 0160075 0160110 0160110");
        // The rows differ only in the month of entry, February and March 2021. March is the month
        // in which the document itself is sent, and a single code is expected for the two.
        row("asked for at the end", "102", "", u"Va_Ressarcimento=10, In_Ano_Periodo_Ressarcimento=2020, "
            "In_Trimestre_Periodo_Ressarcimento=4, Nu_Processo_Ressarcimento=10166123456201926, "
            "In_Ano_Escrituracao=2021, In_Mes_Escrituracao=02; Va_Ressarcimento=10, In_Ano_Periodo_Ressarcimento=2020, "
            "In_Trimestre_Periodo_Ressarcimento=4, Nu_Processo_Ressarcimento=10166123456201926, "
            "In_Ano_Escrituracao=2021, In_Mes_Escrituracao=03"_s, "1020120");
        // No row is inserted, and the check still gives a code: an empty list is itself something
        // that the user is asked about.
        row("nothing asked for", "102", "", {}, "1020160");
        // Digits 11 to 16 of a number are its day, so the last document here is of 01/02/21, the
        // very month of the row in the book.
        row("details of a book told before", "021", "In_Outra_KElta=1, Nu_KElta_Inicial=000000000001040711010000, "
            "Nu_Ultima_KElta=000000000001022111010000", u"In_Ano=2021, In_Mes=02, Va_CP=10"_s, "0210130");
    }
    void rowsAreChecked()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, credito);
        QFETCH(QString, linhas);
        // The document comes first, because insere takes the id of the current one for its rows.
        novoCredito({}, credito);
        insere(ficha, linhas);
        QTEST(pendencias(ficha), "codigos");
    }

    // What an invoice gives in all of its rows, against the tax that it shows
    void taxOfAnInvoice_data()
    {
        // The columns hold the rows for ficha 013, those for ficha 015, and whether 0130190 is
        // expected. That code compares what an invoice credits over both lists, Va_RAIPI, with the
        // tax that it shows, Va_IPI_Destacado.
        QTest::addColumn<QString>("compras");
        QTest::addColumn<QString>("extemporaneas");
        QTest::addColumn<bool>("demais");
        const auto row = [](const char *name, const char *bought, const char *late, bool more) {
            QTest::newRow(name) << QString::fromLatin1(bought) << QString::fromLatin1(late) << more;
        };
        const char *whole = "Va_IPI_Destacado=100, Va_RAIPI=100";
        row("once", whole, "", false);
        row("more than it shows", "Va_IPI_Destacado=100, Va_RAIPI=100.01", "", true);
        // A row that shows no tax gives nothing to compare with, so its 50 must not count as an
        // excess.
        row("shows none", "Va_RAIPI=50", "", false);
        // 007 and 7 are one invoice. The same tax of 100 repeated under the same CFOP counts once,
        // so 200 are credited against 100 shown.
        row("twice", "Va_IPI_Destacado=100, Va_RAIPI=100; Nu_Nota_Fiscal=007, Va_IPI_Destacado=100, Va_RAIPI=100", "",
            true);
        row("again with its series", "Va_IPI_Destacado=100, Va_RAIPI=100; "
            "Nu_Serie=1, Va_IPI_Destacado=100, Va_RAIPI=100", "", true);
        row("two series", "Nu_Serie=1, Va_IPI_Destacado=100, Va_RAIPI=100; "
            "Nu_Serie=2, Va_IPI_Destacado=70, Va_RAIPI=70", "", false);
        row("two invoices", "Va_IPI_Destacado=100, Va_RAIPI=100; Nu_Nota_Fiscal=8, Va_IPI_Destacado=100, Va_RAIPI=100",
            "", false);
        // Different amounts on one invoice are separate operations and add up: 60 and 40 shown
        // cover 60 and 40 credited.
        row("two operations", "Va_IPI_Destacado=60, Va_RAIPI=60; Va_IPI_Destacado=40, Va_RAIPI=40", "", false);
        // Equal amounts add up too when the CFOP differs: 50 and 50 shown cover the 100 credited.
        // Comparing amounts alone would take the second row for a repetition of the first and give
        // a false message.
        row("two operations of equal tax", "Co_CFOP=1101, Va_IPI_Destacado=50, Va_RAIPI=50; "
            "Co_CFOP=1102, Va_IPI_Destacado=50, Va_RAIPI=50", "", false);
        row("again among the late ones", whole, whole, true);
        row("twice among the late ones", "", "Va_IPI_Destacado=100, Va_RAIPI=100; Va_IPI_Destacado=100, Va_RAIPI=100",
            true);
        // Both rows show the whole tax of 100, which counts once, and the parts of 70 and 30 use
        // it up exactly.
        row("a part was late", "Va_IPI_Destacado=100, Va_RAIPI=70", "Va_IPI_Destacado=100, Va_RAIPI=30", false);
    }
    void taxOfAnInvoice()
    {
        QFETCH(QString, compras);
        QFETCH(QString, extemporaneas);
        novoCredito({}, {});
        // Rows of both lists go in before the check, as the sum runs across them. Unlike insere,
        // this leaves the column N unset.
        for (const auto &[ficha, rows] : {std::pair{u"013"_s, compras}, {u"015"_s, extemporaneas}})
            for (const QString &row : rows.split(u"; "_s, Qt::SkipEmptyParts)) {
                QVariantMap columns = Valores("Nu_CNPJ_Emitente=33000167000101, Nu_Nota_Fiscal=7, Da_Emissao=03042006");
                columns.insert(Valores(row.toLatin1()));
                columns[u"Id_Declaracao"_s] = gDeclaracao.Id_Declaracao;
                Insere(RetornaTabelaFicha(ficha), columns);
            }
        // Only 0130190 is looked for, since these short rows may well give other codes. The check
        // is that of ficha 013 even where only late credits were inserted.
        QTEST(pendencias(u"013"_s).contains(u"0130190"_s), "demais");
    }

    // The book after the quarter must reach the last period that had ended.
    void bookAfterTheQuarter_data()
    {
        QTest::addColumn<QString>("documento");     // the rectified one, by its date
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("periodos");
        QTest::addColumn<QString>("codigos");
        QTest::addColumn<QString>("falta");         // the period that the last message names
        // A period is written as the year, the month and then one digit for each row wanted:
        // 200601123 gives the ten-day periods 1, 2 and 3 of January, 20040445 the two halves of
        // April, numbered 4 and 5, and 2006020 the whole of February as 0.
        const auto row = [](const char *name, const char *date, const char *credit, const char *periods,
                            const char *codes, const char *missing = "") {
            QTest::newRow(name) << QString::fromLatin1(date) << QString::fromLatin1(credit)
                                << QString::fromLatin1(periods) << QString::fromLatin1(codes)
                                << QString::fromUtf8(missing);
        };
        // Only tens and halves have to name their kind of period; months relies on the
        // In_IPI_Dec_Mensal=2 that novoCredito already sets.
        const char tens[] = "In_Ano_Apuracao=2005, In_Trimestre_Apuracao=4, In_IPI_Dec_Mensal=1",
            halves[] = "In_Ano_Apuracao=2004, In_Trimestre_Apuracao=1, In_IPI_Dec_Quinz=2, In_IPI_Dec_Mensal=0",
            months[] = "In_Ano_Apuracao=2009, In_Trimestre_Apuracao=4";
        row("nothing", "150306", tens, "", "0210048");
        row("first tens missing", "150306", tens, "200601123 200602123", "0210057");
        row("complete", "150306", tens, "200601123 2006020 2006031", "");
        // On 15/03/06 the last period that had ended is the first ten days of March, so 2006031
        // completes the book. The case above leaves it out and gets 0210057.
        row("one of two", "250306", tens, "200601123 200602123 2006031", "0210087");
        // By 25/03/06 two ten-day periods of March had ended. One of them present gives 0210087,
        // none gives 0210077.
        row("none of two", "250306", tens, "200601123 200602123", "0210077");
        row("a month missing", "050406", tens, "200601123 200603123", "0210090", "Fevereiro/2006");
        row("part of a month missing", "050406", tens, "200601123 20060212 200603123", "0210090",
            "3º Decêndio/Fevereiro/2006");
        // On 20/05/04 the first half of May had ended on the 15th. The next case adds it as
        // 2004054 and is complete.
        row("first half missing", "200504", halves, "20040445", "0210058");
        row("halves", "200504", halves, "20040445 2004054", "");
        row("tens after halves", "151204", halves,
            "20040445 20040545 20040645 20040745 20040845 20040945 2004100 200411123", "");
        // On 10/05/10 April is the last month that had ended. The two cases that follow stop a
        // month short and go a month too far.
        row("months", "100510", months, "2010010 2010020 2010030 2010040", "");
        row("last month missing", "100510", months, "2010010 2010020 2010030", "0210090");
        row("beyond the terms", "100510", months, "2010010 2010020 2010030 2010040 2010050", "0210015");
        row("a month twice", "050306", tens, "2006010 2006011 2006020", "0210030 0210030 0210090");
        row("tens in a month of 2009", "100609", "In_Ano_Apuracao=2009, In_Trimestre_Apuracao=1, In_IPI_Dec_Mensal=1",
            "200904123 200905123", "0210170 0210170 0210170");
    }
    void bookAfterTheQuarter()
    {
        QFETCH(QString, documento);
        QFETCH(QString, credito);
        QFETCH(QString, periodos);
        novoCredito(u"In_Retificadora=1, Nu_KELTA_Retificado=0000000000%111010000"_s.arg(documento), credito);
        QStringList rows;
        // The digits after the sixth are the parts of the month, and each becomes a row of its
        // own. A period of six digits would therefore give no row at all.
        for (const QString &month : periodos.split(u' ', Qt::SkipEmptyParts))
            for (QChar part : month.mid(6))
                rows.append(u"In_Ano=%1, In_Mes=%2, In_Decendio=%3, Va_CE=1"_s
                                .arg(month.left(4), month.mid(4, 2), part));
        insere(u"021"_s, rows.join(u"; "_s));
        QTEST(pendencias(u"021"_s), "codigos");
        QFETCH(QString, falta);
        // Only the two cases that name a period really test this. They make sure that the message
        // points to the gap itself, February or just its third ten-day period, and not merely to
        // the month where the book ends.
        QVERIFY(gBancoDados.value(u"SELECT max(No_Mensagem) FROM ERRO_PENDENCIA"_s).toString().contains(falta));
    }

    void linesAreImported_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QByteArrayList>("linhas");
        QTest::addColumn<QString>("codigos");
        // Fixed widths without separators: 14 digits of CNPJ, 9 of the number, 3 of the series,
        // the same day twice, 4 of the CFOP and three amounts of 14 digits. The last amount is
        // fixed at 100; booked adds 8 more, which only ficha 015 has.
        const auto invoice = [](const char *day, const char *code, int total, const char *booked = "") {
            return QByteArray("33000167000101") + "000000001" + "1  " + day + day + code
                + QByteArray::number(total).rightJustified(14, '0') + QByteArray(14, '0') + "00000000000100" + booked;
        };
        // Only the first line is good. 5101 is a code of goods going out, a total of 99 is less
        // than the last amount of 100, and the last day is a year before the quarter.
        QTest::newRow("invoices") << u"013"_s
            << QByteArrayList{invoice("30042006", "1101", 500), invoice("30042006", "5101", 500),
                              invoice("30042006", "1101", 99), invoice("30042005", "1101", 500)}
            << u"9013050 9013080 9013110"_s;
        // The last line carries zeros and blanks in place of an invoice, with just an amount of
        // 100 and the day 30/04/2006. It is put together by hand to the same 96 characters as the
        // others.
        QTest::newRow("late credits") << u"015"_s
            << QByteArrayList{invoice("31032006", "1101", 500, "10042006"),
                              invoice("31032006", "1101", 500, "10072006"),
                              invoice("31032006", "1101", 500, "11042006"),
                              invoice("01042006", "1101", 500, "10042006"),
                              invoice("30032001", "111 ", 500, "10042006"),
                              QByteArray(23, '0') + "   " + QByteArray(59, '0') + "10030042006"}
            << u"9015020 9015120 9015130 9015140 9015160"_s;
        // Seven digits of the period, one of the movement and ten amounts of 14 digits. Just the
        // last digit of the first amount varies, so '0' makes a period without amounts.
        const auto period = [](const char *period, char movement, char cents) {
            return period + QByteArray(1, movement) + QByteArray(13, '0') + cents + QByteArray(9 * 14, '0');
        };
        // Eight lines leave one row and seven codes. The first is good; the others repeat it, give
        // a ten-day period in a book by months, fall in June inside the quarter, have an amount
        // with movement 1, have none with movement 2, give a fourth ten-day period, and give one
        // in 2009.
        QTest::newRow("book") << u"021"_s
            << QByteArrayList{period("2006070", '2', '5'), period("2006070", '2', '5'), period("2006071", '2', '5'),
                              period("2006060", '2', '5'), period("2006080", '1', '5'), period("2006090", '2', '0'),
                              period("2006104", '2', '5'), period("2009051", '2', '5')}
            << u"9000080 9021060 9021240 9021020 9021030 9021040 9021105"_s;
    }
    void linesAreImported()
    {
        QFETCH(QString, ficha);
        QFETCH(QByteArrayList, linhas);
        novoCredito();
        QFile file(m_banco->pasta() + u"/linhas.txt"_s);
        QVERIFY(file.open(QIODevice::WriteOnly));
        // Each line gets the same beginning, 45 characters long: the record's id, such as R13 for
        // ficha 013, the declarant, 14 blanks and the establishment, which must be that of the
        // credit made by novoCredito.
        for (const QByteArray &line : linhas)
            file.write('R' + ficha.mid(1).toLatin1() + "11222333000181" + QByteArray(14, ' ') + "11222333000262" + line
                       + "\r\n");
        file.close();
        // The import works for the current ficha, so the global has to agree with the rules passed
        // in the list.
        gFicha = ficha;
        const ListaAberta list{.regras = RegrasDaFicha(ficha), .recalcula = AtualizaCreditoUtilizado};
        // Each set of lines holds a single good one. Counting it as well as the codes shows that a
        // refused line neither gets in nor stops the rest.
        QCOMPARE(LerDisquete(list, file.fileName(), [](int, int) { return true; }).gravadas, 1);
        QTEST(gBancoDados.value(u"SELECT group_concat(Nu_Mensagem, ' ') FROM ERRO_IMPORTA"_s).toString(), "codigos");
    }

    // The number of the document that asked for a ressarcimento, by its kind and its day
    void documentsOfARessarcimento_data()
    {
        QTest::addColumn<QString>("ficha");
        QTest::addColumn<QString>("numero");
        QTest::addColumn<QString>("codigo");        // of the message that it gives
        QTest::addColumn<bool>("aceito");
        QTest::newRow("request, in the quarter") << u"016"_s << documento("150507", 1) << QString() << true;
        QTest::newRow("declaration, in the quarter") << u"016"_s << documento("150507", 3) << u"0160140"_s << false;
        QTest::newRow("request, after it") << u"023"_s << documento("150707", 1) << QString() << true;
        QTest::newRow("declaration, after it") << u"023"_s << documento("150707", 3) << u"0230145"_s << false;
        // The message about the month is only a warning: the row is kept, while the kind 3 of a
        // declaration is refused in both fichas.
        QTest::newRow("another month") << u"023"_s << documento("150807", 1) << u"0230160"_s << true;
    }
    void documentsOfARessarcimento()
    {
        QFETCH(QString, ficha);
        QFETCH(QString, numero);
        QFETCH(QString, codigo);
        QFETCH(bool, aceito);
        // The book needs a row for May 2007, the month of entry chosen below for ficha 016;
        // periodsOfTheBook shows that the periods offered come from the book.
        Insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, novoCredito({}, u"In_Ano_Apuracao=2007"_s),
               "In_Ano=2007, In_Mes=05");
        const bool after = ficha == u"023";
        // The two forms have the same fields under names that differ in this ending, so one body
        // serves both.
        const QString end = after ? u"_Apos_Ressarcimento"_s : u"_Ressarcimento"_s;
        Uso form = Uso::abre(ficha);
        form.clica(u"cmdIncluir"_s).escolhe(u"cboIn_Ano"_s + end, u"2005"_s)
            .escolhe(u"CboIn_Trimestre"_s + end, u"2º Trimestre"_s).digita(u"TDBNVa"_s + end, u"10"_s)
            .digita(u"TDBMNu_KELTA"_s + end, numero)
            .escolhe(u"cboIn_Mes_Escrituracao"_s, after ? u"Julho"_s : u"Maio"_s);
        if (after)
            form.escolhe(u"cboIn_Ano_Escrituracao"_s, u"2007"_s);
        // An answer is set only when a message is due, so that none is left waiting for a later
        // box.
        if (!codigo.isEmpty())
            MessageBox::setNextAnswer(MessageBox::Ok);
        form.clica(u"cmdOk"_s);
        // Comparing the whole list also catches a message that nobody expected, including in the
        // cases where there should be none.
        QCOMPARE(MessageBox::takeShown().join(u' '),
                 codigo.isEmpty() ? QString() : TextoMensagem(codigo, {u"01/04/2007"_s}));
        QCOMPARE(valores(ficha, u"count(*)"_s, u"1"_s), aceito ? u"1"_s : u"0"_s);
    }

    // What was asked for of this very quarter, and was cancelled or is being corrected, takes nothing from it; and no
    // request counts twice, though it may leave the books while the document is being prepared.
    void requestForTheSameQuarter()
    {
        const qint64 id = novoCredito({}, u"In_Ano_Apuracao=2020, In_Trimestre_Apuracao=4, Nu_Primeiro_Ano_Livro=2020, "
                                          "Nu_Primeiro_Mes_Livro=10"_s);
        // Entries and exits both need their row for each month of the quarter before amounts are
        // added to the lists that belong to them.
        for (const char *month : {"10", "11", "12"})
            for (const char *table : {"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS", "IPI_QUADRO_DEMONSTRATIVO_SAIDAS"})
                Insere(QLatin1String(table), id, QByteArray("In_Ano=2020, In_Mes=") + month);
        insere(u"011"_s, u"In_Ano=2020, In_Mes=10, Co_CFOP=1101, Va_IPI_Creditado=13933.53"_s);
        // January and February 2021 are the months that had ended before the document's day, so
        // the book after the quarter is complete.
        insere(u"021"_s, u"In_Ano=2021, In_Mes=01, Va_CE=1; In_Ano=2021, In_Mes=02, Va_CE=1"_s);
        const QString request = documento("150221", 1);
        const QString current = u"In_Ano_Periodo_Ressarcimento=2020, In_Trimestre_Periodo_Ressarcimento=4, "
                                "Va_Ressarcimento=5577.75, Nu_KELTA_Ressarcimento=%1, In_Ano_Escrituracao=2021, "
                                "In_Mes_Escrituracao=03"_s.arg(request);
        insere(u"102"_s, current);
        AtualizaCreditoUtilizado();
        // The credit of 13933.53 less the 5577.75 already asked for of the same quarter leaves
        // 8355.78.
        QCOMPARE(valores(u"010"_s, u"Va_Pedido_ou_Utilizado"_s, u"1"_s), u"8355.78"_s);
        QCOMPARE(pendencias(u"102"_s), u"1020260"_s);

        Uso form = Uso::abre(u"023"_s);
        form.clica(u"cmdIncluir"_s).escolhe(u"cboIn_Ano_Apos_Ressarcimento"_s, u"2020"_s)
            .escolhe(u"CboIn_Trimestre_Apos_Ressarcimento"_s, u"3º Trimestre"_s)
            .digita(u"TDBNVa_Apos_Ressarcimento"_s, u"10"_s).digita(u"TDBMNu_KELTA_Apos_Ressarcimento"_s, request)
            .escolhe(u"cboIn_Mes_Escrituracao"_s, u"Fevereiro"_s).escolhe(u"cboIn_Ano_Escrituracao"_s, u"2021"_s);
        // The number typed is the one that ficha 102 already holds, so the form must refuse it;
        // otherwise the same request would be taken off twice.
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.clica(u"cmdOk"_s);
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0230135"_s)));
        // With the row gone from the other list, the same form, still open with what was typed, is
        // accepted, and the balance goes back to the full 13933.53.
        gBancoDados.execute(u"DELETE FROM IPI_RESSARCIMENTO_TRANSMITIDOS_PA_CORRENTE"_s);
        form.clica(u"cmdOk"_s);
        QCOMPARE(valores(u"023"_s, u"count(*)"_s, u"1"_s), u"1"_s);
        QCOMPARE(valores(u"010"_s, u"Va_Pedido_ou_Utilizado"_s, u"1"_s), u"13933.53"_s);

        // Inserted directly, the request gets past the form and is now in both lists. The
        // verification has to find this from either side: 0230135 in ficha 023, and 1020215 in
        // ficha 102 beside the code it gave before.
        insere(u"102"_s, current);
        QVERIFY(pendencias(u"023"_s).contains(u"0230135"_s));
        QCOMPARE(pendencias(u"102"_s), u"1020260 1020215"_s);
    }

    // A credit is entered in a period that its book has.
    void periodsOfTheBook()
    {
        // May is in the book as three ten-day periods, so a month alone does not say where the
        // credit was entered.
        const qint64 id = novoCredito({}, u"In_IPI_Dec_Mensal=1"_s);
        for (const char *period : {"In_Decendio=1", "In_Decendio=2", "In_Decendio=3"})
            Insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, id,
                   QByteArray("In_Ano=2006, In_Mes=05, ").append(period));
        Uso form = Uso::abre(u"015"_s);
        form.clica(u"cmdIncluir"_s).escolhe(u"cboCo_Especie_Credito"_s, u"Demais Créditos"_s)
            .digita(u"TDBNVa_RAIPI"_s, u"30"_s).escolhe(u"cboIn_Mes_Escrituracao"_s, u"Maio"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.clica(u"cmdOk"_s);
        QCOMPARE(MessageBox::takeShown(), QStringList(TextoMensagem(u"0150170"_s)));
        // The refused form stays open and offers exactly the three periods inserted above. The
        // cast holds only while this field is a ComboField.
        QCOMPARE(static_cast<ComboField &>(form.campo(u"CboIn_Decendio_Escrituracao"_s)).count(), 3);
        form.escolhe(u"CboIn_Decendio_Escrituracao"_s, u"2º Decêndio"_s).clica(u"cmdOk"_s);
        QCOMPARE(valores(u"015"_s, u"In_Decendio_Escrituracao"_s, u"1"_s), u"2"_s);
    }

    // A credit that was used before begins its book with a balance that is typed.
    void firstBalanceOfTheBook_data()
    {
        QTest::addColumn<QString>("apuracao");
        QTest::newRow("months") << u"2"_s;
        QTest::newRow("whole months instead of decêndios") << u"1"_s;
    }
    void firstBalanceOfTheBook()
    {
        QFETCH(QString, apuracao);
        // The last document is of 15/02/07, so the book told here begins in February 2007 and not
        // right after the quarter of 2006.
        novoCredito({}, u"In_Outra_KElta=1, In_IPI_Dec_Mensal=%1, Nu_Ultima_KElta=%2"_s
                            .arg(apuracao, documento("150207", 3)));
        Uso form = Uso::abre(u"021"_s);
        form.clica(u"cmdIncluir"_s).escolhe(u"cboIn_Ano"_s, u"2007"_s).escolhe(u"cboIn_Mes"_s, u"Março"_s);
        // March is tried first to show that the balance can be typed only in the first month of
        // the book; later ones take theirs from the month before.
        QVERIFY(!form.campo(u"TDBNVa_Credor"_s).isEditable());
        form.escolhe(u"cboIn_Mes"_s, u"Fevereiro"_s).digita(u"TDBNVa_Credor"_s, u"70"_s).digita(u"TDBNVa_CE"_s, u"5"_s)
            .clica(u"cmdOk"_s).clica(u"cmdIncluir"_s).escolhe(u"cboIn_Ano"_s, u"2007"_s)
            .escolhe(u"cboIn_Mes"_s, u"Março"_s);
        // 70 typed and 5 of credit in February give the 75 with which March begins, for a credit
        // by months and also for one by ten-day periods whose book has whole months.
        QCOMPARE(form.texto(u"TDBNVa_Credor"_s), u"75,00"_s);
    }

    // Follows one credit through the recalculation: the quarter's own book, the book after it, and
    // the adjusted balances of ficha 103, which take off what was asked back. The rows go straight
    // into the tables, so nothing is computed before AtualizaCreditoUtilizado runs.
    void balancesLessWhatWasAskedBack()
    {
        const qint64 id = novoCredito({}, u"In_Ano_Apuracao=2008, In_Trimestre_Apuracao=4, Nu_Primeiro_Ano_Livro=2008, "
                                          "Nu_Primeiro_Mes_Livro=10"_s);
        for (const char *month : {"10", "11", "12"})
            for (const char *table : {"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS", "IPI_QUADRO_DEMONSTRATIVO_SAIDAS"})
                Insere(QLatin1String(table), id, QByteArray("In_Ano=2008, In_Mes=") + month);
        gBancoDados.execute(u"UPDATE IPI_QUADRO_DEMONSTRATIVO_ENTRADAS SET Va_Credor = 500, Va_Estorno_Debitos = 7 "
                            "WHERE In_Mes = '10'"_s);
        insere(u"011"_s, u"In_Ano=2008, In_Mes=10, Co_CFOP=1101, Va_IPI_Creditado=600; In_Ano=2008, In_Mes=11, "
                         "Co_CFOP=1102, Va_IPI_Creditado=50; In_Ano=2008, In_Mes=12, Co_CFOP=3101, "
                         "Va_IPI_Creditado=90"_s);
        insere(u"012"_s, u"In_Ano=2008, In_Mes=11, Co_CFOP=5101, Va_IPI_Debitado=1000"_s);
        // This list only explains amounts of the book. Its 5 must not enter a balance, and
        // December's figures below hold without them.
        insere(u"015"_s, u"In_Ano_Escrituracao=2008, In_Mes_Escrituracao=12, Co_Especie_Credito=03, Va_RAIPI=5"_s);
        // Of quarters that had ended before the first month, and of one that ends with the last
        insere(u"016"_s, u"In_Ano_Ressarcimento=2007, In_Trimestre_Ressarcimento=4, Va_Ressarcimento=100; "
                         "In_Ano_Ressarcimento=1998, In_Mes_Ressarcimento=05, Va_Ressarcimento=20"_s);
        insere(u"023"_s, u"In_Ano_Apos_Ressarcimento=2008, In_Trimestre_Apos_Ressarcimento=4, "
                         "Va_Apos_Ressarcimento=30"_s);
        // February goes in before January, so the chain must follow the periods and not the order
        // of insertion. Without the adjustments the quarter ends with 500 + 7 + 600 + 50 - 1000 +
        // 90 = 247; January takes 50, leaving 197, and February adds 100, giving 297.
        insere(u"021"_s, u"In_Ano=2009, In_Mes=02, Va_CE=100; In_Ano=2009, In_Mes=01, Va_Saidas_Mercado_Nacional=50"_s);
        AtualizaCreditoUtilizado();
        // October has 1107 less the 120 of ficha 016, 987; November adds 50 and takes 1000, 37;
        // December adds 90 and takes the 30 of ficha 023, 97. January gives 47 and February 147.
        // The ifnull is needed because a null would make the whole joined row null, and
        // group_concat would drop it.
        QCOMPARE(valores(u"103"_s, u"Va_Ressarcimentos_Estornados | Va_Saldo_Ajustado_Devedor | "
                                   "Va_Saldo_Ajustado_Credor | ifnull(Va_Saldo_Credor_Passivel_Ressarcimento, '')"_s,
                         u"In_Ano_Periodo_Apuracao, In_Mes_Periodo_Apuracao"_s),
                 u"120|0|987|600 0|0|37|37 30|0|97|97 0|0|47| 0|0|147|"_s);
        // The quarter ends with 97, but the balance fell to 47 in January, and only the lowest one
        // reached since then is left to ask for. 500 is the balance carried in, 120 the sum of
        // ficha 016.
        QCOMPARE(valores(u"010"_s, u"Va_SC | Va_LC | Va_MSC | Va_Saldo | Va_Saldo_Credor_Periodo_Anterior | "
                                   "Va_Somatorio_Fichas_Ressarcimento"_s, u"1"_s), u"97|97|47|47|500|120"_s);
        // The book goes on from the balance of the quarter's.
        QCOMPARE(valores(u"021"_s, u"Va_Credor | Va_Saldo_Credor"_s, u"In_Mes"_s), u"247|197 197|297"_s);
        QCOMPARE(pendencias(u"103"_s), QString());
        // One cent less than the 120 asked back is enough for the message, while the 500 of before
        // gave none.
        gBancoDados.execute(u"UPDATE INF_CRED_IPI_RESSARCIMENTO SET Va_Saldo_Credor_Periodo_Anterior = 119.99"_s);
        QCOMPARE(pendencias(u"103"_s), u"1030010"_s);
    }

    // The invoices are held against the book by month and CFOP, so a surplus in one code cannot
    // make up for a lack in another.
    void invoicesCoverTheBook()
    {
        const qint64 id = novoCredito();
        Insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, id, "In_Ano=2006, In_Mes=04, Co_Movimento_Periodo=02");
        insere(u"011"_s, u"In_Ano=2006, In_Mes=04, Co_CFOP=1101, Va_IPI_Creditado=15; In_Ano=2006, In_Mes=04, "
                         "Co_CFOP=1102, Va_IPI_Creditado=10; In_Ano=2006, In_Mes=04, Co_CFOP=1103, "
                         "Va_IPI_Creditado=1"_s);
        // The book has credits and ficha 013 has no invoice yet, which gives a code of its own
        // instead of one for each CFOP.
        QCOMPARE(pendencias(u"013"_s), u"0130165"_s);
        const QString invoice =
            u"Nu_CNPJ_Emitente=33000167000101, Nu_Nota_Fiscal=1, Da_Emissao=01042006, Va_Total=100, "_s;
        // 1101 is covered exactly, 10 + 5 against 15, and 1102 lacks a cent, 9.99 against 10. The
        // invoice of 1103 has the right amount but entered on 01/05, so it does nothing for April.
        insere(u"013"_s, invoice + u"Co_CFOP=1101, Va_RAIPI=10, Da_Entrada=02042006; "_s + invoice
               + u"Co_CFOP=1101, Va_RAIPI=5, Da_Entrada=30042006; "_s + invoice
               + u"Co_CFOP=1102, Va_RAIPI=9.99, Da_Entrada=30042006; "_s + invoice
               + u"Co_CFOP=1103, Va_RAIPI=1, Da_Entrada=01052006"_s);
        QCOMPARE(pendencias(u"013"_s), u"0130170 0130168"_s);
        // The query reads the first of the two messages, which must name the month and the CFOP
        // that falls short.
        QCOMPARE(gBancoDados.value(u"SELECT No_Pa FROM ERRO_PENDENCIA"_s).toString(), u"Abril / 2006 - CFOP: 1102"_s);
    }
};

QTEST_MAIN(TestIPIListas)
#include "test_ipi_listas.moc"
