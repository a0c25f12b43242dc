#include "framework/dicionario.h"
#include "framework/periodos.h"
#include "previdencia.h"
#include "verification/pendencias.h"

// How the lists of a reimbursement (106) or of retentions (112) make up the credit, for each holder and competence. The
// demonstrative is made anew whenever a list changes; one of its columns is typed.

namespace {

// Amounts of a list that are added up in a column
struct Fonte {
    const char *tabela, *detentor, *ano, *mes, *valor, *coluna;
    enum { Todas, DaSucedida, DaSucessora } compensacoes = Todas;
};
constexpr Fonte compensacao(const char *tabela, const char *coluna, decltype(Fonte::compensacoes) quais)
{
    return {tabela, "Nu_CNPJ_CEI_Detentor_Credito", "In_Ano_Competencia_Credito", "In_Mes_Competencia_Credito",
            "Va_Credito_Original_Compensado", coluna, quais};
}

struct Detalhamento {
    const char *ficha, *trabalho;
    std::array<Fonte, 4> fontes;            // the last without a table where there are fewer
    const char *valor;                      // what was paid or retained
    const char *naCompetencia, *depois;     // what was taken off at once, which is typed, and in later months
};
constexpr Detalhamento reembolso = {
    "106", "WDETALHAMENTO_SFM",
    {{{"REEMBOLSO_SALARIO_FAMILIA", "Nu_CNPJ_CEI", "In_Ano_Competencia", "In_Mes_Competencia", "Va_Salario_Familia",
       "Va_Salario_Familia"},
      {"REEMBOLSO_SALARIO_MATERNIDADE", "Nu_CNPJ_CEI", "In_Ano_Competencia", "In_Mes_Competencia",
       "Va_Salario_Maternidade", "Va_Salario_Maternidade"},
      compensacao("REEMBOLSO_COMPENSACOES", "Va_Compensacao_Competencia_Posterior_Sucessora", Fonte::DaSucedida),
      compensacao("REEMBOLSO_COMPENSACOES", "Va_Compensacao_Sucessora", Fonte::DaSucessora)}},
    "Va_Salario_Familia + Va_Salario_Maternidade", "Va_Deducao_Competencia",
    "Va_Compensacao_Competencia_Posterior_Sucessora"};
constexpr Detalhamento retencao = {
    "112", "WDETALHAMENTO_RETEN",
    {{{"CRED_RETENCAO_CONTRIB_RET_FONTE", "Nu_CNPJ_CEI_Retencao", "In_Ano_Competencia", "In_Mes_Competencia",
       "Va_Retido", "Va_Retencoes"},
      compensacao("CRED_RETENCAO_COMPENSACOES", "Va_Compensacao_Competencia_Posterior", Fonte::DaSucedida),
      compensacao("CRED_RETENCAO_COMPENSACOES", "Va_Compensacao_Sucessora", Fonte::DaSucessora)}},
    "Va_Retencoes", "Va_Compensacao_Propria_Competencia", "Va_Compensacao_Competencia_Posterior"};

const Detalhamento &aberto() { return &CreditoAberto() == &Reembolso ? reembolso : retencao; }

QString sql(const char *texto) { return QString::fromLatin1(texto); }

// Adds a list to the work table, each sum to the row of its holder and competence.
void soma(const Detalhamento &d, const Fonte &f)
{
    const bool parted = gCredito.deCisao();
    if (!f.tabela || (f.compensacoes == Fonte::DaSucessora && !parted))
        return;
    const QString which = f.compensacoes == Fonte::Todas || !parted ? QString()
        : u" AND In_Compensacao_Sucessora = %1"_s.arg(f.compensacoes == Fonte::DaSucessora);
    gBancoDados.execute(
        u"INSERT INTO %1 (Id_Declaracao, Nu_CNPJ_CEI, In_Ano_Competencia, In_Mes_Competencia, In_Ano_Mes_Competencia, "
         "%2) SELECT Id_Declaracao, %4, %5, %6, %5 || %6, round(sum(%7), 2) FROM %3 WHERE Id_Declaracao = ?%8 "
         "GROUP BY %4, %5, %6 ON CONFLICT DO UPDATE SET %2 = excluded.%2"_s
            .arg(sql(d.trabalho), sql(f.coluna), sql(f.tabela), sql(f.detentor), sql(f.ano), sql(f.mes), sql(f.valor),
                 which), {gDeclaracao.Id_Declaracao});
}

// Of whom and when the rows are
const QString key = u"Id_Declaracao, Nu_CNPJ_CEI, In_Ano_Competencia, In_Mes_Competencia"_s;

// Fills a computed column of all rows. An amount too great counts as zero; one that is too low stays at the least, so
// that it still tells that too much was taken.
void calcula(const QString &tabela, const char *coluna, const QString &formula)
{
    gBancoDados.execute(u"UPDATE %1 SET %2 = CASE WHEN %3 > 999999999999.99 THEN 0 "
                         "ELSE max(round(%3, 2), -99999999999.99) END WHERE Id_Declaracao = ?"_s
                            .arg(tabela, sql(coluna), formula),
                        {gDeclaracao.Id_Declaracao});
}

} // namespace

QString FichaDosValores()
{
    // No family allowance is due on the thirteenth salary.
    return &aberto() == &retencao ? u"113"_s : CompetenciaDoCredito().In_Mes_Competencia == "13" ? u"109"_s : u"107"_s;
}

Money MontaDetalhamento()
{
    const Detalhamento &d = aberto();
    const QString table = RetornaTabelaFicha(sql(d.ficha)), work = sql(d.trabalho);
    const QVariantList document = {gDeclaracao.Id_Declaracao};
    Transaction transaction;
    // What was typed stays with its holder and competence, also while the lists have nothing of them: the rows may be
    // about to be included or imported anew.
    gBancoDados.execute(u"INSERT OR REPLACE INTO DETALHAMENTO_DIGITADO SELECT %1, %2 FROM %3 WHERE Id_Declaracao = ?"_s
                            .arg(key, sql(d.naCompetencia), table), document);
    gBancoDados.execute(u"DELETE FROM "_s + work);
    for (const Fonte &list : d.fontes)
        soma(d, list);
    gBancoDados.execute(u"INSERT INTO %1 (%2, %3) SELECT %2, Va_Digitado FROM DETALHAMENTO_DIGITADO JOIN %1 USING (%2) "
                         "WHERE true ON CONFLICT DO UPDATE SET %3 = excluded.%3"_s
                            .arg(work, key, sql(d.naCompetencia)));
    gBancoDados.execute(u"DELETE FROM %1 WHERE Id_Declaracao = ?"_s.arg(table), document);
    gBancoDados.execute(u"INSERT INTO %1 SELECT * FROM %2"_s.arg(table, work));
    Recordset({table, u"Id_Declaracao = ?"_s, document, u"Nu_CNPJ_CEI, In_Ano_Competencia, In_Mes_Competencia"_s})
        .renumber();
    calcula(table, "Va_Credito_Apurado", u"(%1 - %2 - %3)"_s.arg(sql(d.valor), sql(d.naCompetencia), sql(d.depois)));
    calcula(table, "Va_CredApurXPerc", u"(Va_Credito_Apurado * %1 / 100)"_s.arg(gCredito.Va_Percentual_Sucedida));
    calcula(table, "Va_Dif_Credito_Apurado", u"(Va_CredApurXPerc - Va_Compensacao_Sucessora)"_s);
    if (&d == &reembolso) {
        const TipoCreditoCompetencia credit = CompetenciaDoCredito();
        gBancoDados.execute(u"UPDATE %1 SET Da_Vencimento_Competencia = ? WHERE Id_Declaracao = ?"_s.arg(table),
                            {Calcula_Vencimento_Contribuicao(credit.In_Mes_Competencia, credit.In_Ano_Competencia),
                             gDeclaracao.Id_Declaracao});
    }
    transaction.commit();
    return SomaCampoTabela(table, u"Va_Credito_Apurado"_s, u"Id_Declaracao = ?"_s, document);
}

void EsqueceDigitadoSemLista()
{
    gBancoDados.execute(u"DELETE FROM DETALHAMENTO_DIGITADO WHERE Id_Declaracao = ? "
                         "AND (%1) NOT IN (SELECT %1 FROM %2)"_s.arg(key, RetornaTabelaFicha(sql(aberto().ficha))),
                        {gDeclaracao.Id_Declaracao});
}

ListaDetalhe ListaDetalhamento()
{
    EsqueceDigitadoSemLista();
    const bool reimbursed = gFicha == u"106";
    const char *typed = reimbursed ? reembolso.naCompetencia : retencao.naCompetencia;
    ListaDetalhe list = {
        .paineis = {{"Picture1", "", {
            Campo{.coluna = "Nu_CNPJ_CEI", .rotulo = "CNPJ/CEI", .formato = MascaraCnpjCei}.fechado(),
            {.tipo = Valor, .coluna = typed,
             .rotulo = reimbursed ? "Dedução na Competência" : "Compensação na própria Competência"}}}},
        .ordem = "N", .origem = ListaDetalhe::Calculada, .altera = true, .alteravel = typed,
        .digitadoEm = {{"Va_Compensacao", reimbursed ? u"110"_s : u"114"_s}, {"Va_", FichaDosValores()}},
        .totalZero = true};
    list.colunas = {{"In_Ano_Mes_Competencia", u"Competência"_s}, {"Nu_CNPJ_CEI"}};
    if (reimbursed)
        list.colunas += {{"Va_Salario_Familia", u"Valor do Salário-Família"_s},
                         {"Va_Salario_Maternidade", u"Valor do Salário- Maternidade"_s}};
    else
        list.colunas += {{"Va_Retencoes", u"Valor das Retenções"_s}};
    list.colunas += {{typed},
                     {reimbursed ? reembolso.depois : retencao.depois, u"Compensações em Competências Posteriores"_s},
                     {"Va_Credito_Apurado", u"Crédito Apurado"_s},
                     {"Va_CredApurXPerc", u"Crédito Apurado após Cisão"_s},
                     {"Va_Compensacao_Sucessora", u"Compensação na Sucessora"_s},
                     {"Va_Dif_Credito_Apurado",
                      u"Diferença entre Credito Apurado após Cisão e Compensação na Sucessora"_s}};
    for (const GridColumn &column : list.colunas)
        if (column.column.startsWith("Va_") && column.column != "Va_Dif_Credito_Apurado")
            list.totais.append(column.column);
    return list;
}

namespace {

// ---- Verification ----

Money valor(const Row &row)
{
    return &aberto() == &reembolso ? row.money("Va_Salario_Familia") + row.money("Va_Salario_Maternidade")
                                   : row.money("Va_Retencoes");
}
Money naCompetencia(const Row &row) { return row.money(aberto().naCompetencia); }
Money depois(const Row &row) { return row.money(aberto().depois); }

template <Money (*quantia)(const Row &)> bool Nada(const Row &row) { return quantia(row).isZero(); }
template <Money (*quantia)(const Row &)> bool Algo(const Row &row) { return quantia(row) > Money(); }
template <Coluna c> bool Negativo(const Row &row) { return row.money(c.nome) < Money(); }
bool decimoTerceiro(const Row &) { return CompetenciaDoCredito().In_Mes_Competencia == "13"; }
// A reimbursement is asked about one of them at a time.
bool semUsoPosterior(const Row &row)
{
    return Nada<depois>(row) && (&aberto() == &retencao || !Nada<naCompetencia>(row));
}

// Where each amount is told: in the lists of what was paid or retained and of the compensations, or here
constexpr const char *lista = "Va_Salario Va_Retencoes", *posterior = "Va_Compensacao_Competencia",
                     *digitado = "Va_Deducao_Competencia Va_Compensacao_Propria_Competencia";

constexpr auto usaDemais = Negativo<"Va_Credito_Apurado">;
constexpr Regra linhas[] = {
    {"1060020|1120020", Todas<Nada<valor>, decimoTerceiro>, lista},
    {"1060030|1120020", Nada<valor>, lista},
    {"1060040|1120030", Todas<usaDemais, Nada<naCompetencia>, Algo<depois>>, posterior},
    {"1060050|1120040", Todas<usaDemais, Algo<naCompetencia>, Nada<depois>>, digitado},
    {"1060060|1120050", Todas<usaDemais, Algo<naCompetencia>>, digitado},
    Encerra(usaDemais),
    {"1060090|1120080", Negativo<"Va_Dif_Credito_Apurado">, posterior},
    {"1060070|1120060", Nada<naCompetencia>, digitado, Prossegue},
    {"1060080|1120070", semUsoPosterior, posterior, Prossegue},
};

} // namespace

void Verifica_Ficha_Detalhamento(const QString &ficha)
{
    const bool reimbursed = ficha == u"106";
    const Money total = SomaCampoTabela(RetornaTabelaFicha(ficha),
                                        reimbursed ? u"Va_Credito_Apurado"_s : u"Va_Retencoes"_s,
                                        u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    if (total <= Money())
        return GravaPendencia({.ficha = ficha, .codigo = reimbursed ? u"1060010"_s : u"1120010"_s}, lista);
    VerificaLinhas(ficha, {linhas});
}
