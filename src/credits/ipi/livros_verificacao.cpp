#include "escrituracao.h"
#include "livros.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "verification/pendencias.h"

namespace {

// What sets the checks of the two books apart.
struct Livro {
    const char *imposto;                    // the tax of a line
    const char *proprios;                   // the amounts of a summary that no line gives
    const char *vazio, *semLancamento;      // messages
};
constexpr Livro livros[] = {
    {"Va_IPI_Creditado", "Va_Estorno_Debitos + Va_CP + Va_CE + Va_Demais_Creditos", "0110051", "0110052"},
    {"Va_IPI_Debitado", "Va_Estorno_Creditos + Va_Ressarcimento_Credito + Va_Outros_Debitos", "0120051", "0120052"},
};
const Livro &livro(const QString &ficha) { return livros[ficha == u"012"]; }

// An amount of the summaries whose parts another ficha lists, by the period in which they were entered.
struct Detalhe {
    const char *ficha, *coluna, *tabela, *valor, *fim, *condicao, *ausente, *diferente;
};
constexpr Detalhe detalhes[] = {
    {"011", "Va_CP", "IPI_RESSARCIMENTO_CP_PERIODO", "Va_Credito_CP", "_Escrituracao_CP", "1", "0110055", "0110060"},
    {"011", "Va_CE", "IPI_NF_EXTEMPORANEOS", "Va_RAIPI", "_Escrituracao", "Co_Especie_Credito = '01'", "0110065",
     "0110070"},
    {"011", "Va_Demais_Creditos", "IPI_NF_EXTEMPORANEOS", "Va_RAIPI", "_Escrituracao", "Co_Especie_Credito <> '01'",
     "0110075", "0110080"},
    {"012", "Va_Ressarcimento_Credito", "IPI_RESSARCIMENTO_CREDITOS", "Va_Ressarcimento", "_Escrituracao", "1",
     "0120055", "0120060"},
    {"021", "Va_CP", "IPI_RESSARCIMENTO_CP_APOS_PERIODO", "Va_Credito_CP_Apos", "_Escrituracao_CP_Apos", "1",
     "0210130", "0210140"},
    {"021", "Va_Ressarcimento_Credito", "IPI_RESSARCIMENTO_APOS_PERIODO", "Va_Apos_Ressarcimento", "_Escrituracao", "1",
     "0210150", "0210160"},
};

// The periods of a book in the order of time. Those of the quarter stand in summaries, those after it are its rows.
Query periods(const QString &ficha, const QString &condition = u"1"_s)
{
    return Query(u"SELECT * FROM %1 q WHERE Id_Declaracao = ? AND %2 ORDER BY In_Ano, In_Mes, In_Decendio"_s
                     .arg(RetornaTabelaFicha(ficha == u"021" ? ficha : ficha + u'A'), condition),
                 {gDeclaracao.Id_Declaracao});
}

// Periods with movement, but without lines or amounts of their own
QString semLancamento(const QString &ficha)
{
    return u"Co_Movimento_Periodo = '02' AND %1 = 0 AND NOT EXISTS (SELECT 1 FROM %2 l WHERE "
           "l.Id_Declaracao = q.Id_Declaracao AND l.In_Ano = q.In_Ano AND l.In_Mes = q.In_Mes "
           "AND l.In_Decendio = q.In_Decendio)"_s
        .arg(QLatin1String(livro(ficha).proprios), RetornaTabelaFicha(ficha));
}

class Verifica {
public:
    explicit Verifica(const QString &ficha) : m_ficha(ficha) {}

    void linhas() const
    {
        const std::vector<Regras> rules = RegrasDaFicha(m_ficha);
        for (Query row = LinhasDaFicha(m_ficha, u"In_Ano, In_Mes, In_Decendio, N"_s); row.next();) {
            Pendencia place = LugarDaLinha(u"02"_s, m_ficha, row);
            place.local += u" - "_s + MontaTextoPeriodoIPI(row);
            for (Regras list : rules)
                GravaFalhas(list, row, place);
        }
    }

    void vigencias() const
    {
        if (TrimestreCreditoIPI() <= 20092)
            return;
        for (Query row = LinhasDaFicha(m_ficha, u"In_Ano, In_Mes, In_Decendio, N"_s); row.next();) {
            const QString code = row.text("Co_CFOP"), period = PeriodoDaLinha<"">(row);
            if (CFOPForaDaVigencia(code, InicioPeriodo(period), ClassificaPeriodo(period)))
                grava("0110150", "Co_CFOP", lugar(row), {code, MontaTextoPeriodoIPI(row)});
        }
    }

    // False: some period is empty.
    bool lancamentos() const
    {
        bool all = true;
        for (Query row = periods(m_ficha, semLancamento(m_ficha)); row.next(); all = false)
            grava(livro(m_ficha).semLancamento, "Co_Movimento_Periodo", lugar(row));
        return all;
    }

    void detalhados() const
    {
        for (const bool compare : {false, true})
            for (const Detalhe &d : detalhes)
                if (m_ficha == QLatin1String(d.ficha))
                    for (Query row = periods(m_ficha, QLatin1String(d.coluna) + u" <> 0"_s); row.next();)
                        detalhe(d, row, compare);
    }

    // The period of a line or of a summary, which has no number
    Pendencia lugar(const Row &row) const
    {
        return {.ficha = m_ficha, .local = MontaTextoPeriodoIPI(row), .formato = u"01"_s,
                .linha = row.has("N") || m_ficha == u"021" ? row.integer("Id_Sequencia") : 0,
                .periodo = row.text("In_Ano") + row.text("In_Mes") + row.text("In_Decendio")};
    }

    void grava(const char *codigo, Destino campo, Pendencia lugar, const QStringList &valores = {},
               const QString &mes = {}) const
    {
        lugar.codigo = QLatin1String(codigo);
        lugar.valores = valores;
        lugar.receita = mes;
        GravaPendencia(lugar, campo);
    }

private:
    void detalhe(const Detalhe &d, const Row &row, bool compare) const
    {
        const QString table = QLatin1String(d.tabela),
            same = u"Id_Declaracao = ? AND In_Ano%1 = ? AND In_Mes%1 = ? AND In_Decendio%1 = ? AND %2"_s
                .arg(QLatin1String(d.fim), QLatin1String(d.condicao));
        const QVariantList period = {gDeclaracao.Id_Declaracao, row.text("In_Ano"), row.text("In_Mes"),
                                     row.text("In_Decendio")};
        if (!ExisteRegistro(table, same, period)) {
            if (!compare)
                grava(d.ausente, d.coluna, lugar(row));
        } else if (compare && SomaCampoTabela(table, QLatin1String(d.valor), same, period) != row.money(d.coluna)) {
            grava(d.diferente, d.coluna, lugar(row));
        }
    }

    const QString m_ficha;
};

// The balance at the end of the quarter, and what lowers it
void verificaSaldos(const Verifica &check)
{
    Query first = periods(u"011"_s);
    const Money carried = first.next() ? first.money("Va_Credor") : Money();
    Pendencia last;
    bool spent = false;
    const auto typed = [](const Row &row) {
        return row.money("Va_Outros_Debitos") > Money() || row.money("Va_Estorno_Creditos") > Money();
    };
    for (Query row = periods(u"012"_s); row.next();) {
        last = check.lugar(row);
        spent = Zerado<"Va_Saldo_Credor">(row);
        if (carried > Money() && typed(row))
            check.grava("0120100", "Va_Outros_Debitos", last, {carried.toString()},
                        row.text("In_Ano") + row.text("In_Mes"));
    }
    if (spent)
        check.grava("0120080", SemCampo, last);
    for (Query row(u"SELECT * FROM IPI_LIVRO_SAIDAS WHERE Id_Declaracao = ? AND Co_CFOP = '6360' "
                   "AND In_Ano || In_Mes < '200805'"_s, {gDeclaracao.Id_Declaracao}); row.next();)
        check.grava("0120150", "Co_CFOP", check.lugar(row), {}, row.text("In_Ano") + row.text("In_Mes"));
}

} // namespace

bool CFOPForaDaVigencia(const QString &cfop, const QString &inicio, const QString &fim)
{
    Query row(u"SELECT VI_CFOP, VF_CFOP FROM CB_CFOP WHERE Co_CFOP = ?"_s, {cfop});
    if (!row.next())
        return false;
    const QString from = row.text("VI_CFOP"), to = row.text("VF_CFOP");
    return (!from.isEmpty() && InverteData(from) > fim) || (!to.isEmpty() && InverteData(to) < inicio);
}

bool LivroNaoPreenchidoIPI(const QString &ficha)
{
    const auto count = [&](const QString &condition) {
        return gBancoDados.value(u"SELECT count(*) FROM %1 q WHERE Id_Declaracao = ? AND %2"_s
            .arg(RetornaTabelaFicha(ficha + u'A'), condition), {gDeclaracao.Id_Declaracao}).toInt();
    };
    const int all = count(u"1"_s);
    return all > 0 && count(semLancamento(ficha)) == all;
}

bool PeriodoSemLancamentoIPI(const QString &ficha) { return periods(ficha, semLancamento(ficha)).next(); }

void VerificaDetalhesLivroIPI(const QString &ficha) { Verifica(ficha).detalhados(); }

void Verifica_Ficha_Livro_IPI(const QString &ficha)
{
    const Verifica check(ficha);
    check.linhas();
    if (SomaAcimaDoLimite(ficha, livro(ficha).imposto))
        return GravaPendencia({.ficha = ficha, .codigo = u"0005500"_s}, SemCampo);
    if (LivroNaoPreenchidoIPI(ficha))
        return check.grava(livro(ficha).vazio, NovaLinha, {.ficha = ficha, .formato = u"01"_s});
    check.vigencias();
    if (!check.lancamentos())
        return;
    check.detalhados();
    if (ficha == u"012")
        verificaSaldos(check);
}
