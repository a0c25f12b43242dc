#include "fichas.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/periodos.h"
#include "framework/registros.h"
#include "pendencias.h"

void Verifica_Quantidades(const QStringList &fichas)
{
    constexpr qint64 maxRegistros = 999'997;    // in a delivery file, beside its trailer and the count of the first one
    QSet<QString> tabelas;
    qint64 total = 0;
    for (const QString &ficha : fichas) {
        const QString &tabela = RetornaTabelaFicha(ficha);
        const int digitos = RetornaCampo(u"DIC_LINHAS"_s, u"Nu_Tamanho"_s, u"Nu_Ficha = ? AND Nu_Ordem_Layout = '02'"_s,
                                         {FichaDoRegistro(ficha)}).toInt();
        if (digitos == 0 || tabelas.contains(tabela))
            continue;
        tabelas.insert(tabela);
        // Rows that belong to a row of another list are numbered anew for each.
        const bool filhas = gBancoDados.table(tabela)->names.find("Id_Sequencia_PAI") >= 0;
        Query linhas(u"SELECT sum(n) AS total, max(n) AS maior FROM (SELECT count(*) AS n FROM %1 "
                     "WHERE Id_Declaracao = ? GROUP BY %2)"_s.arg(tabela, filhas ? u"Id_Sequencia_PAI"_s
                                                                                 : u"Id_Declaracao"_s),
                     {gDeclaracao.Id_Declaracao});
        linhas.next();
        total += linhas.integer("total");
        if (const qint64 limite = QString(digitos, u'9').toLongLong(); linhas.integer("maior") > limite)
            GravaPendencia({.ficha = ficha, .codigo = u"0801156"_s,
                .valores = {u"%L1"_s.arg(linhas.integer("maior")), u"%L1"_s.arg(limite)}}, SemCampo);
    }
    if (total > maxRegistros)
        GravaPendencia({.ficha = u"001"_s, .codigo = u"0801157"_s,
            .valores = {u"%L1"_s.arg(total), u"%L1"_s.arg(maxRegistros)}}, SemCampo);
}

// Where a row is: its number in a list, or the period that it is of
static QString lugar(const Row &row)
{
    if (row.has("N"))
        return LugarDaLinha({}, {}, row).local;
    for (const QByteArray end : {"", "_Periodo_Apuracao"})
        if (row.has("In_Decendio" + end))
            return DescrevePeriodo(PeriodoLivroIPI(row.text("In_Ano" + end), row.text("In_Mes" + end),
                                                   row.text("In_Decendio" + end)));
    return {};
}

void Verifica_Valores(const QStringList &fichas)
{
    for (const QString &ficha : fichas) {
        // The record of a period stands for both its summary and the lines of a book.
        const QString record = ficha == u"011" || ficha == u"012" ? ficha + u'A' : ficha;
        QStringList excess;
        QVariantList values = {gDeclaracao.Id_Declaracao};
        for (Query field(u"SELECT No_Campo FROM DIC_LINHAS WHERE Nu_Ficha = ? "
                         "AND upper(substr(No_Campo, 1, 3)) = 'VA_'"_s,
                         {record}); field.next();) {
            const QString column = field.text("No_Campo");
            const double greatest = MaiorValor(record, column.toLatin1()).toDouble();
            excess.append(column + u" NOT BETWEEN ? AND ?"_s);
            values += {-greatest / 10, greatest};       // a sign takes the place of a digit
        }
        if (excess.isEmpty())
            continue;
        for (Query row(u"SELECT * FROM %1 WHERE Id_Declaracao = ? AND (%2)"_s
                           .arg(RetornaTabelaFicha(record), excess.join(u" OR ")), values); row.next();)
            GravaPendencia({.ficha = ficha, .codigo = u"0005500"_s, .local = lugar(row), .formato = u"01"_s}, SemCampo);
    }
}
