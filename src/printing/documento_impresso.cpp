/*
 * Prints the stored rows of the open document, led by the FichaImpressa entries of gTabela.
 * ImprimePasta() and ImprimeFicha() choose the parts, imprime() counts their rows and hands each
 * part to ficha(), which sets up the query; linhas() runs it and linha() prints one row. linha()
 * calls linhas() again for the details of a row and for the lists below it, so the two recurse.
 * Lines gather in the shared m_pagina, where the order of segura(), repete() and imprime() decides
 * what stays together on a page. The global records must hold the document before a
 * DocumentoImpresso is made.
 */
#include "documento_impresso.h"

#include "app/navegacao.h"
#include "entry/credito_utilizado.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/impressao.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "framework/tabelas.h"
#include "framework/texto.h"

namespace {

// Stands for the credit of a document that has none, or whose row is not stored yet.
struct SemLinha : Row {
    // Every column reads as empty, so conditions and opening lines can be asked of this row like
    // of any other.
    QVariant value(QByteArrayView) const override { return {}; }
    bool has(QByteArrayView) const override { return false; }
};

// Runs something with the row of the document's credit.
template <class F> bool comCredito(F &&faz)
{
    if (const QString table = RetornaTabelaCredito(); !table.isEmpty()) {
        // The row lives only as long as this call, so faz must not keep a reference to it.
        Query row(u"SELECT * FROM %1 WHERE Id_Declaracao = ?"_s.arg(table), {gDeclaracao.Id_Declaracao});
        if (row.next())
            return faz(row);
    }
    // Reached both when the credit has no table and when its table has no row for the document;
    // faz runs exactly once either way.
    return faz(SemLinha());
}

// Leaves by an exception, which abandons the print that is under way, not just this ficha.
[[noreturn]] void refuse(const QString &ficha)
{
    throw std::runtime_error(TextoMensagem(u"0991024"_s, {DicionarioFicha(ficha).No_Descricao}).toStdString());
}

// A title function goes before the dictionary. "174C" is looked up as "174", while "026C" keeps
// its own title.
QString titleOf(const FichaImpressa &ficha, const QString &codigo)
{
    // The second codes of a list ("174C") bear the title of the first.
    return ficha.titulo ? ficha.titulo()
        : DicionarioFicha(codigo.endsWith(u'C') && codigo.size() > 3 && codigo != u"026C" ? codigo.left(3) : codigo)
              .No_Descricao_Impressao;
}

} // namespace

// Some rows and the table that tells how they print.
struct DocumentoImpresso::Linhas {
    const FichaImpressa &ficha;
    // Each ? in condicao takes the value at the same place in valores, so both must grow together
    // and in the same order.
    QString codigo, condicao;
    QVariantList valores;
    std::vector<Parte> filhas = {};     // the lists that belong to each row

    QString select(const QString &colunas) const
    {
        return u"SELECT %1 FROM %2 WHERE %3"_s.arg(colunas, tabela(), condicao);
    }
    QString ordem() const
    {
        // An order given by the ficha wins; without one, rows go by their N column if the table
        // has it, and otherwise no ORDER BY is added.
        const bool numbered = !*ficha.ordem && gBancoDados.table(tabela())->names.find("N") >= 0;
        const QString columns = numbered ? u"N"_s : QString::fromLatin1(ficha.ordem);
        return columns.isEmpty() ? columns : u" ORDER BY "_s + columns;
    }

private:
    QString tabela() const
    {
        return RetornaTabelaFicha(*ficha.tabela ? QString::fromLatin1(ficha.tabela) : codigo);
    }
};

// The list of fichas is read once, here, so one object serves one document.
DocumentoImpresso::DocumentoImpresso(Printer &printer)
    : m_printer(printer), m_pagina(printer), m_fichas(FichasDocumento())
{
    // A new date or rate may have changed the credit since it was last shown.
    const Notes notes;
    AtualizaCreditoUtilizado();
}

// The ficha of the document among several that print alike; nothing when it has none of them.
QString DocumentoImpresso::codigo(const char *fichas) const
{
    // The document's own order decides, not the order of the codes in the argument.
    for (const QString &ficha : m_fichas)
        if (Contem(fichas, ficha))
            return ficha;
    return {};
}

bool DocumentoImpresso::ImprimePasta(const QString &pasta)
{
    // Several entries may have the same code; the stable sort below keeps those in the order of
    // gTabela.
    std::vector<Parte> parts;
    for (Query row(u"SELECT No_Pasta FROM DIC_PASTAS ORDER BY Nu_Pasta"_s); row.next();) {
        const QString folder = row.text("No_Pasta");
        if (!pasta.isEmpty() && folder.compare(pasta, Qt::CaseInsensitive) != 0)
            continue;
        // Runs for the chosen folders before imprime() is reached, so a refusal comes before this
        // call prints anything.
        exigeImpressao(folder);
        for (const FichaImpressa *printable : gTabela<FichaImpressa>)
            if (const QString code = codigo(printable->fichas);
                !code.isEmpty() && DicionarioFicha(code).No_Pasta == folder)
                parts.push_back({printable, code});
    }
    // As they stand in the document
    std::ranges::stable_sort(parts, {}, [this](const Parte &part) { return m_fichas.indexOf(part.codigo); });
    // ficha() and linhas() read this, so it must be set before imprime().
    m_comFilhas = true;
    return imprime(parts);
}

bool DocumentoImpresso::ImprimeFicha(const QString &ficha)
{
    std::vector<Parte> parts;
    for (const FichaImpressa *printable : gTabela<FichaImpressa>) {
        // The requested code is kept if the entry covers it, even where another code of that entry
        // comes earlier in the document. An entry that only names it in junto comes along under
        // its own code, if the document has one.
        const QString code = Contem(printable->fichas, ficha) ? ficha : codigo(printable->fichas);
        if (code == ficha || (!code.isEmpty() && Contem(printable->junto, ficha)))
            parts.push_back({printable, code});
    }
    if (parts.empty())
        refuse(ficha);
    m_comFilhas = false;
    return imprime(parts);
}

// A print that leaves out what the user has filled in must not look complete.
void DocumentoImpresso::exigeImpressao(const QString &pasta) const
{
    // Tables are compared rather than codes, so a ficha counts as printed when another code prints
    // the same table. Only those with stored rows are refused.
    QSet<QString> printed;
    for (const FichaImpressa *printable : gTabela<FichaImpressa>)
        for (const QString &code : QString::fromLatin1(printable->fichas).split(u' '))
            printed.insert(RetornaTabelaFicha(code));
    for (const QString &code : m_fichas)
        if (const QString table = RetornaTabelaFicha(code);
            DicionarioFicha(code).No_Pasta == pasta && !table.isEmpty() && !printed.contains(table)
            && ExisteRegistro(table, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}))
            refuse(code);
}

bool DocumentoImpresso::imprime(const std::vector<Parte> &partes)
{
    for (const Parte &part : partes) {
        const Linhas rows = {*part.ficha, part.codigo, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}};
        // Adds to the count of earlier calls, since one document may be printed folder by folder
        // and m_impressas runs on as well.
        m_linhas += gBancoDados.value(rows.select(u"count(*)"_s), rows.valores).toInt();
    }
    bool printed = false;
    for (const Parte &part : partes)
        // Rows that belong to others are printed with them.
        if (!m_comFilhas || FichaAcima(part.codigo).isEmpty())
            printed |= ficha(*part.ficha, part.codigo);
    return printed;
}

bool DocumentoImpresso::ficha(const FichaImpressa &ficha, const QString &codigo)
{
    // Handed on rather than called here: linhas() calls it once it knows that there are rows, so
    // an empty ficha leaves no title behind.
    const auto comeca = [&] {
        const QString title = titleOf(ficha, codigo);
        ficha.continua ? m_pagina.continua(title) : m_pagina.abre(title);
    };
    Linhas rows = {ficha, codigo, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}};
    for (const FichaImpressa *child : gTabela<FichaImpressa>)
        if (const QString code = this->codigo(child->fichas);
            m_comFilhas && !code.isEmpty() && FichaAcima(code) == codigo)
            rows.filhas.push_back({child, code});
    const QString &above = FichaAcima(codigo);
    // At the top level the credit's row fills the opening lines and answers quando.
    if (above.isEmpty())
        return comCredito([&](const Row &credit) {
            return (!ficha.quando || ficha.quando(credit)) && linhas(rows, credit, comeca);
        });
    // A list printed by itself shows only the rows below the parent row that is chosen in
    // gLinhasEscolhidas. Without that row nothing is printed.
    Query parent(u"SELECT * FROM %1 WHERE Id_Declaracao = ? AND Id_Sequencia = ?"_s.arg(RetornaTabelaFicha(above)),
                 {gDeclaracao.Id_Declaracao, gLinhasEscolhidas.value(above)});
    rows.condicao += u" AND Id_Sequencia_PAI = ?"_s;
    rows.valores.append(gLinhasEscolhidas.value(above));
    return parent.next() && linhas(rows, parent, comeca);
}

bool DocumentoImpresso::linhas(const Linhas &linhas, const Row &acima, const std::function<void()> &comeca)
{
    const FichaImpressa &ficha = linhas.ficha;
    // Counted before the rows are read, because the title and the width of the row numbers depend
    // on it.
    const int count = gBancoDados.value(linhas.select(u"count(*)"_s), linhas.valores).toInt();
    if (count == 0)
        return false;
    comeca();
    // Below the row that they belong to, rows need not tell which that is.
    const bool below = !FichaAcima(linhas.codigo).isEmpty();
    // Opening lines are left out where the row above has just been printed: in a list below its
    // parent, and in details, which are known by their ligacao.
    if ((!below || !m_comFilhas) && !*ficha.ligacao) {
        m_pagina.linhas(ficha.abertura, acima);
        m_pagina.imprime();
        if (below)
            m_pagina.continuaCom(ficha.abertura, acima);
        if (*ficha.subtitulo || !ficha.colunas.empty()) {
            m_pagina.espaco(0.5);
            m_pagina.repete(QString::fromUtf8(ficha.subtitulo), ficha.colunas);
        }
    }
    // With 45 rows the number 7 prints as "007. ", with 1200 rows as "0007. ".
    const int digits = std::max(3, int(QString::number(count).size()));
    std::vector<Money> sums(ficha.totais.size());
    for (Query row(linhas.select(u"*"_s) + linhas.ordem(), linhas.valores); row.next();) {
        const bool numbered = ficha.numerada && ficha.colunas.empty() && row.has("N");
        linha(linhas, row, numbered ? u"%1. "_s.arg(row.integer("N"), digits, 10, QLatin1Char('0')) : QString());
        // A total may count only some rows. Its parcela goes before its column, and with neither
        // it is a heading whose sum stays zero.
        for (size_t i = 0; i < sums.size(); ++i)
            if (const TotalImpresso &total = ficha.totais[i]; !total.linhas || total.linhas(row))
                sums[i] += total.parcela ? total.parcela(row) : *total.coluna ? row.money(total.coluna) : Money();
        m_printer.done = double(++m_impressas) / std::max(m_linhas, 1);
    }
    totais(ficha, sums, acima);
    return true;
}

void DocumentoImpresso::linha(const Linhas &linhas, const Row &linha, const QString &numero)
{
    const FichaImpressa &ficha = linhas.ficha;
    if (ficha.colunas.empty()) {
        m_pagina.espaco(0.5);
        m_pagina.linhas(ficha.linhas, linha, numero, ficha.meses ? ficha.meses(linha) : QStringList());
    } else {
        m_pagina.linha(ficha.colunas, linha);
    }
    // A row of a list is one block, unless others are printed between its lines: then it stays with the first of them.
    if (ficha.detalhe) {
        // Held back so that the row is not left alone at the foot of a page; its lines are then
        // repeated if the details run on to another page.
        m_pagina.segura();
        m_pagina.continuaCom(ficha.linhas, linha);
        Linhas rows = {*ficha.detalhe, linhas.codigo, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}};
        // Each column named in ligacao must match this row: "A B" adds " AND A = ? AND B = ?". At
        // least one name is needed, since splitting an empty text still gives one empty name.
        for (const QString &column : QString::fromLatin1(ficha.detalhe->ligacao).split(u' ')) {
            rows.condicao += u" AND %1 = ?"_s.arg(column);
            rows.valores.append(linha.value(column.toLatin1()));
        }
        this->linhas(rows, linha, [] {});
    } else if (!ficha.abertura.empty()) {
        // Printed now, so that the lines of depois form a block of their own; without opening
        // lines they join the row's block.
        m_pagina.imprime();
    }
    if (!ficha.depois.empty())
        m_pagina.espaco(0.5);
    m_pagina.linhas(ficha.depois, linha);
    // With lists below, the row waits for the first block of the first list that has rows.
    linhas.filhas.empty() ? m_pagina.imprime() : m_pagina.segura();
    if (ficha.detalhe)
        m_pagina.naoRepete();
    for (const Parte &below : linhas.filhas) {
        // Without the document, which this row has already, the database takes the index of those below it.
        const Linhas rows = {*below.ficha, below.codigo, u"Id_Sequencia_PAI = ?"_s, {linha.value("Id_Sequencia")}};
        // Runs only if the list has rows, so an empty list gets neither title nor indent.
        this->linhas(rows, linha, [&] {
            m_pagina.continuaCom(below.ficha->abertura, linha);
            m_pagina.recua(5);
            m_pagina.espaco(0.75);
            m_pagina.repete(titleOf(*below.ficha, below.codigo), below.ficha->colunas);
        });
        // Clears the repeated lines and the indent, or the next list or row would take them over.
        m_pagina.naoRepete();
        m_pagina.recua(0);
    }
    // Lets out a row that is still held because none of its lists had rows.
    m_pagina.imprime();
}

void DocumentoImpresso::totais(const FichaImpressa &ficha, const std::vector<Money> &somas, const Row &acima)
{
    bool first = true;
    for (size_t i = 0; i < somas.size(); ++i) {
        const TotalImpresso &total = ficha.totais[i];
        if (total.quando && !total.quando())
            continue;
        // The rule stands above the first total that really prints, so totals skipped by quando
        // leave no stray rule.
        if (std::exchange(first, false))
            m_pagina.regua();
        // What is no amount was counted; a heading has neither.
        const bool amount = total.parcela || qstrnicmp(total.coluna, "Va_", 3) == 0;
        // The label may depend on the row above. A count is kept in units of 1/10000: 30000 units
        // print as "3", without decimals.
        m_pagina.total(total.rotulo.funcao ? total.rotulo.funcao(acima) : QString::fromUtf8(total.rotulo.texto),
                       amount ? somas[i].toString()
                           : *total.coluna ? QString::number(somas[i].units() / 10000) : QString());
    }
    m_pagina.espaco(0.5);
    // Closing lines print even when the ficha has no totals, filled from the row above the list
    // rather than from its last row.
    m_pagina.linhas(ficha.fecho, acima);
    m_pagina.imprime();
}

void ImprimeDocumentos(const QList<qint64> &documentos, const QStringList &pastas)
{
    // Taken before any job runs, since each job loads another document into the global records.
    const SalvaRegistrosGlobais records;
    std::vector<TrabalhoImpresso> jobs;
    // The jobs hold pastas by reference, so they must have run before this function returns; id is
    // copied into each.
    for (const qint64 id : documentos)
        jobs.push_back({NomeDocumento(id) + (pastas.isEmpty() ? QString() : u" - "_s + pastas.join(u", "_s)),
                        [&pastas, id](Printer &printer) {
                            if (!CarregaDocumento(id))
                                return;
                            DocumentoImpresso document(printer);
                            // No folders means one pass with an empty name, which ImprimePasta()
                            // takes as all of them.
                            for (const QString &folder : pastas.isEmpty() ? QStringList{QString()} : pastas)
                                document.ImprimePasta(folder);
                            document.fim(u" *****  FIM  DE  IMPRESSÃO  *****"_s);
                        }});
    Imprime(pastas.isEmpty() ? u"Imprimir Declaração"_s : u"Imprimir Pasta"_s, jobs);
}

// Prints from the document that is already open, so nothing is loaded or saved first. gFicha is
// read again when the job runs, and ficha "095" gets no closing line.
void ImprimeFichaCorrente()
{
    Imprime(u"Imprimir Ficha"_s,
            {{NomeDocumento(gDeclaracao.Id_Declaracao) + u" - "_s + DicionarioFicha(gFicha).No_Descricao,
              [](Printer &printer) {
                  DocumentoImpresso document(printer);
                  document.ImprimeFicha(gFicha);
                  if (gFicha != u"095")
                      document.fim(u" *****  FIM  DE  IMPRESSÃO  POR  FICHA  *****"_s);
              }}});
}
