#include "escrituracao.h"

#include "framework/dicionario.h"
#include "verification/pendencias.h"

namespace {

int parte(const QString &periodo) { return periodo.size() == 7 ? periodo.right(1).toInt() : 0; }

// What has no parts, or one that is not listed, is of the whole month.
QList<Opcao> comMes(const char *tabela)
{
    QList<Opcao> options = {{u"0"_s, u"Mensal"_s}};
    return *tabela ? options + OpcoesCombo(QLatin1String(tabela)) : options;
}

QList<Opcao> anos(const QString &primeiro, const QString &ultimo)
{
    return OpcoesCombo(u"CB_ANO"_s, u"Co_Ano BETWEEN ? AND ?"_s, {primeiro, ultimo});
}

// The book in which the rows of a list must be found again, by its ficha
struct Escrituracao {
    const char *ficha, *fim, *condicao, *livro, *coluna, *codigo;
};
constexpr Escrituracao escrituracoes[] = {
    {"014", "_Escrituracao_CP", "1", "011A", "Va_CP", "0140160"},
    {"015", "_Escrituracao", "Co_Especie_Credito = '01'", "011A", "Va_CE", "0150230"},
    {"015", "_Escrituracao", "Co_Especie_Credito <> '01'", "011A", "Va_Demais_Creditos", "0150240"},
    {"016", "_Escrituracao", "1", "012A", "Va_Ressarcimento_Credito", "0160110"},
    {"022", "_Escrituracao_CP_Apos", "1", "021", "Va_CP", "0220140"},
    {"023", "_Escrituracao", "1", "021", "Va_Ressarcimento_Credito", "0230110"},
};

} // namespace

// Quinzenas were the periods of these nine months alone.
bool QuinzenaForaDe2004(const QString &periodo)
{
    return parte(periodo) > 3 && (periodo < u"200401" || periodo > u"2004095");
}
bool DecendioDeCreditoAntigo(const QString &periodo)
{
    return parte(periodo) > 0 && parte(periodo) < 4 && periodo >= u"2004" && TrimestreCreditoIPI() < 20041;
}
bool ParteDesdeMaio2009(const QString &periodo) { return parte(periodo) > 0 && periodo > u"200905"; }

bool ForaDoLivro(const QString &periodo)
{
    for (Query row(u"SELECT * FROM IPI_QUADRO_DEMONSTRATIVO_ENTRADAS WHERE Id_Declaracao = ?"_s,
                   {gDeclaracao.Id_Declaracao}); row.next();)
        if (PeriodoDaLinha<"">(row) == periodo)
            return false;
    return true;
}

bool ForaDosTermos(const QString &periodo)
{
    const TermosIPI terms = TermosRessarcimentoIPI();
    const QString end = ClassificaPeriodo(periodo);
    return !terms.abertos() || end < InicioPeriodo(terms.primeiro) || end > ClassificaPeriodo(terms.ultimo);
}

QList<Opcao> MesesDoTrimestre()
{
    return OpcoesCombo(u"CB_PAMES"_s, u"In_Trimestre = ?"_s, {gCredito.IPI.In_Trimestre_Apuracao.texto()});
}

QList<Opcao> PartesNoTrimestre()
{
    QList<Opcao> parts = comMes(RetornaPeriodicidadeIPI() == 2 ? "CB_QUINZENA" : "CB_DECENDIO");
    parts.removeIf([](const Opcao &part) {
        return !ExisteRegistro(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, u"Id_Declaracao = ? AND In_Decendio = ?"_s,
                               {gDeclaracao.Id_Declaracao, part.codigo});
    });
    return parts;
}

QList<Opcao> PartesAposTrimestre()
{
    if (TermosRessarcimentoIPI().primeiro > u"200905")
        return comMes("");
    return comMes(TrimestreCreditoIPI() < 20041 ? "CB_DECENDIO_QUINZENA"
        : TrimestreCreditoIPI() < 20044 && gCredito.IPI.In_IPI_Dec_Quinz != "1" ? "CB_QUINZENA4" : "CB_DECENDIO");
}

QList<Opcao> AnosDosTermos()
{
    const TermosIPI terms = TermosRessarcimentoIPI();
    return anos(terms.primeiro.left(4), terms.ultimo.left(4));
}

QList<Opcao> AnosDoDocumento(int primeiro)
{
    return anos(QString::number(primeiro), QString::number(gDeclaracao.Da_Criacao_Declaracao.mid(4).toInt() + 1));
}

void VerificaEscrituracaoIPI(const QString &ficha)
{
    for (const Escrituracao &e : escrituracoes) {
        if (ficha != QLatin1String(e.ficha))
            continue;
        const QString end = QLatin1String(e.fim), book = QLatin1String(e.livro),
            period = u"In_Ano%1, In_Mes%1, In_Decendio%1"_s.arg(end);
        for (Query row(u"SELECT DISTINCT %1 FROM %2 WHERE Id_Declaracao = ?1 AND %3 AND (%1) NOT IN (SELECT In_Ano, "
                       "In_Mes, In_Decendio FROM %4 WHERE Id_Declaracao = ?1 AND %5 <> 0) ORDER BY 1, 2, 3"_s
                           .arg(period, RetornaTabelaFicha(ficha), QLatin1String(e.condicao), RetornaTabelaFicha(book),
                                QLatin1String(e.coluna)), {gDeclaracao.Id_Declaracao}); row.next();) {
            const QString written = row.text("In_Ano" + end.toLatin1()) + row.text("In_Mes" + end.toLatin1())
                + row.text("In_Decendio" + end.toLatin1());
            const qint64 booked = gBancoDados.value(
                u"SELECT rowid FROM %1 WHERE Id_Declaracao = ? AND In_Ano || In_Mes || In_Decendio = ?"_s
                    .arg(RetornaTabelaFicha(book)), {gDeclaracao.Id_Declaracao, written}).toLongLong();
            Pendencia issue{.ficha = ficha, .codigo = QLatin1String(e.codigo),
                            .local = MontaTextoPeriodoIPI(row, e.fim), .formato = u"01"_s};
            // The amount is typed in the book. That of the quarter has its periods from the beginning, the one after it
            // a row for each.
            const bool after = book == u"021";
            if (booked || after)
                issue.fichaDoCampo = book.left(3);
            if (after)
                issue.linha = booked;
            else if (booked)
                issue.periodo = written;
            GravaPendencia(issue, booked ? Destino(e.coluna) : after ? NovaLinha : SemCampo);
        }
    }
}

bool ExigeAposPeriodoIPI()
{
    return TermosRessarcimentoIPI().abertos()
        && !(gCredito.emProcesso() && gCredito.Co_Natureza_Processo == "01");
}

void Verifica_Ficha_Apos_Periodo_IPI(const QString &ficha)
{
    if (!ExigeAposPeriodoIPI())
        return;
    VerificaLinhas(ficha);
    VerificaEscrituracaoIPI(ficha);
}
