#include "escrituracao.h"

#include "entry/condicoes.h"
#include "framework/dicionario.h"
#include "framework/forms/criticas.h"
#include "verification/pendencias.h"

// Presumed credits of single months: those entered in the books of the quarter (014) and after it (022). Branches have
// theirs from the head office, by an invoice.

namespace {

// ---- Columns: In_Mes_CP, and In_Mes_CP_Apos after the quarter ----

template <Coluna fim> constexpr auto ano = Coluna("In_Ano_CP") + fim;
template <Coluna fim> constexpr auto mes = Coluna("In_Mes_CP") + fim;
template <Coluna fim> constexpr auto nota = Coluna("Nu_Nota_Fiscal_CP") + fim;
template <Coluna fim> constexpr auto serie = Coluna("Nu_Serie_CP") + fim;
template <Coluna fim> constexpr auto emissao = Coluna("Da_Emissao_CP") + fim;
template <Coluna fim> constexpr auto valor = Coluna("Va_Credito_CP") + fim;
template <Coluna fim> constexpr auto escrito = Coluna("_Escrituracao_CP") + fim;
constexpr Coluna noTrimestre = "";
constexpr Coluna apos = "_Apos";

// ---- Fields ----

// Both lists but for the period in the books
template <Coluna fim, int primeiroAno> ListaDetalhe lista(const Painel &escrituracao)
{
    const Campo day{NomeFixo<Coluna("TDBM") + emissao<fim>>, Data, emissao<fim>.nome, "Data de Emissão"};
    ListaDetalhe list{
        .paineis = {{"fraApuracao", "Período de Apuração do Crédito", {
                        {NomeFixo<Coluna("Cbo") + mes<fim>>, Combo, mes<fim>.nome, "Mês", "", "CB_PAMES"},
                        Campo{NomeFixo<Coluna("cbo") + ano<fim>>, Combo, ano<fim>.nome, "Ano-Calendário"}
                            .comOpcoes(AnosDesde<primeiroAno>)}},
                    escrituracao},
        .totais = {valor<fim>.nome},
        .colunas = {{"No_Periodo_Ressarcimento", u"Período de Apuração do Crédito"_s}},
        .limite = 9999, .primeiro = mes<fim>.nome,
        .identificacao = IdentificacaoCreditoIPI()};
    if (!Matriz()) {
        list.paineis.push_back({"PicFilial", "Nota Fiscal", {
            {NomeFixo<Coluna("TDBM") + nota<fim>>, Mascara, nota<fim>.nome, "Nº da Nota Fiscal", "999999999"},
            {NomeFixo<Coluna("TDBM") + serie<fim>>, Livre, serie<fim>.nome, "Série"},
            day.conferido(DaData<Critica_Data>, DaData<Critica_Data_Referencia>)}});
        list.colunas += {{nota<fim>.nome}, {serie<fim>.nome}, {emissao<fim>.nome}};
    }
    list.paineis.push_back({"fraValor", "", {
        {NomeFixo<Coluna("TDBN") + valor<fim>>, Valor, valor<fim>.nome, "Valor do Crédito"}}});
    list.colunas += {{"No_Periodo_Escrituracao", u"Período de Escrituração do Crédito"_s}, {valor<fim>.nome}};
    return list;
}

constexpr char titulo[] = "Período de Escrituração do Crédito";

ListaDetalhe CreditosNoPeriodo()
{
    ListaDetalhe list = lista<noTrimestre, 1999>(EscritoNoTrimestre<escrito<noTrimestre>>(titulo));
    list.ordem = "In_Ano_CP, In_Mes_CP";
    list.prepara = PreparaNoTrimestre<escrito<noTrimestre>>;
    if (Matriz())
        list.paineis.push_back({"PicEntrega", "", {
            {"cboIn_DCTF_CP", Combo, "In_DCTF_CP", "Houve entrega de Demonstrativo do Crédito Presumido?", "",
             "CB_SIM_NAO"}}});
    return list;
}
ListaDetalhe CreditosAposPeriodo()
{
    ListaDetalhe list = lista<apos, 1996>(EscritoAposTrimestre<escrito<apos>>(titulo, AnosDosTermos));
    list.ordem = "No_Periodo_Ressarcimento_Inv";
    return list;
}

constexpr FormaPorNome formas[] = {
    {"frmIPICPPeriodoRessarcimento", Lista<CreditosNoPeriodo>},
    {"frmIPICPAposPeriodoRessarcimento", Lista<CreditosAposPeriodo>},
};

// ---- Rules ----

struct Presumido {
    QString mes;            // YYYYMM
    QString livro;          // period code
    QString emissao;        // YYYYMMDD
    QString fimDoMes() const { return ClassificaPeriodo(mes + u'0'); }
    // Until September 2002 a credit was entered after its month, since then at its end.
    bool antigo() const { return mes < u"200210"; }
};
template <Coluna fim, bool (*falha)(const Presumido &)> bool NoCredito(const Row &row)
{
    return falha({row.text(ano<fim>.nome) + row.text(mes<fim>.nome), PeriodoDaLinha<escrito<fim>>(row),
                  InverteData(row.text(emissao<fim>.nome))});
}

bool maisDeCincoAnos(const Presumido &p)
{
    const QString next = PrimeiroMesTrimestreSeguinte(TrimestreDoMes(p.mes.mid(4)), p.mes.left(4));
    return ComparaPrazoAnos(u"01"_s + p.livro.mid(4, 2) + p.livro.left(4), u"01"_s + next.mid(4) + next.left(4), 5)
        == MaisQueOPrazo;
}
bool depoisDoTrimestre(const Presumido &p)
{
    const TipoCreditoIPI &ipi = gCredito.IPI;
    return p.mes > ipi.In_Ano_Apuracao + UltimoMesTrimestre(ipi.In_Trimestre_Apuracao);
}
// From April 1999 on there was none for the rest of the year.
bool suspenso(const Presumido &p) { return p.mes > u"199903" && p.mes < u"200001"; }
bool escritoNoMes(const Presumido &p) { return p.antigo() && p.livro.left(6) <= p.mes; }
bool escritoAntes(const Presumido &p) { return !p.antigo() && ClassificaPeriodo(p.livro) < p.fimDoMes(); }
bool emitidaNoMes(const Presumido &p) { return p.antigo() && p.emissao.left(6) <= p.mes; }
bool emitidaAntes(const Presumido &p) { return !p.antigo() && p.emissao < p.fimDoMes(); }
bool emitidaDepois(const Presumido &p) { return p.emissao > ClassificaPeriodo(p.livro); }
// Sent more than five years after the quarter ended
bool prescrito(const Presumido &p)
{
    const QString quarter = TrimestreDoMes(p.mes.mid(4)),
        end = UltimoDiaTrimestre(quarter) + UltimoMesTrimestre(quarter) + p.mes.left(4);
    return ComparaPrazoAnos(gDeclaracao.Da_Transmissao_Declaracao, end, 5) == MaisQueOPrazo;
}

constexpr auto matriz = Se<Matriz>, filial = Nao<matriz>;

template <Coluna fim> constexpr auto credito = std::to_array<Regra>({
    {"0140010|0220010", SemCodigo<mes<fim>>, mes<fim>.nome},
    {"0140020|0220020", SemCodigo<ano<fim>>, ano<fim>.nome},
    {"0140025|0220025", NoCredito<fim, maisDeCincoAnos>, mes<fim>.nome},
    {"0140040|0220040", NoCredito<fim, suspenso>, ano<fim>.nome},
    {"0140050|0220050", Zerado<valor<fim>>, valor<fim>.nome},
    {"0140060|0220060", Todas<filial, Vazio<nota<fim>>>, nota<fim>.nome},
    {"0140080|0220080", Todas<filial, Vazio<emissao<fim>>>, emissao<fim>.nome},
    {"0140090|0220090", Todas<filial, DataInvalida<emissao<fim>>>, emissao<fim>.nome},
    {"0140120|0220120", Todas<matriz, SemPeriodo<escrito<fim>>>, colunaMes<escrito<fim>>.nome},
    {"0140100|0220100", Todas<filial, SemPeriodo<escrito<fim>>>, colunaMes<escrito<fim>>.nome},
});
template <Coluna fim> constexpr auto datas = std::to_array<Regra>({
    {"0140115|0220150", Todas<matriz, NoCredito<fim, escritoNoMes>>, colunaMes<escrito<fim>>.nome},
    {"0140116|0220151", Todas<matriz, NoCredito<fim, escritoAntes>>, colunaMes<escrito<fim>>.nome},
    {"0140115|0220115", Todas<filial, NoCredito<fim, escritoNoMes>>, colunaMes<escrito<fim>>.nome},
    {"0140116|0220116", Todas<filial, NoCredito<fim, escritoAntes>>, colunaMes<escrito<fim>>.nome},
    {"0140117|0220117", Todas<filial, NoCredito<fim, emitidaNoMes>>, emissao<fim>.nome},
    {"0140119|0220119", Todas<filial, NoCredito<fim, emitidaAntes>>, emissao<fim>.nome},
    {"0140118|0220118", Todas<filial, NoCredito<fim, emitidaDepois>>, emissao<fim>.nome},
});

constexpr auto noPeriodo = Junta(credito<noTrimestre>, std::to_array<Regra>({
    EscritoNoLivro<escrito<noTrimestre>>,
    {"0140030", NoCredito<noTrimestre, depoisDoTrimestre>, "In_Mes_CP"},
}), datas<noTrimestre>, std::to_array<Regra>({
    {"0140140", Todas<matriz, SemCodigo<"In_DCTF_CP">>, "In_DCTF_CP"},
    {"0140150", Todas<matriz, Um<"In_DCTF_CP", "01">>, "In_DCTF_CP"},
}));
constexpr Regra prazo[] = {AoVerificar({"0140190", NoCredito<noTrimestre, prescrito>, "In_Mes_CP"})};

// Where the credit was told in another document, the message says what the first term depends on.
template <bool matrizes, bool outroDocumento> bool foraDosTermos(const Row &row)
{
    return Matriz() == matrizes && gCredito.emOutroDocumento() == outroDocumento
        && NoPeriodo<escrito<apos>, ForaDosTermos>(row);
}
constexpr auto aposPeriodo = Junta(credito<apos>, PartesDoMes<escrito<apos>>, std::to_array<Regra>({
    {"0220125", foraDosTermos<true, true>, "In_Mes_Escrituracao_CP_Apos"},
    {"0220130", foraDosTermos<true, false>, "In_Mes_Escrituracao_CP_Apos"},
    {"0220105", foraDosTermos<false, true>, "In_Mes_Escrituracao_CP_Apos"},
    {"0220110", foraDosTermos<false, false>, "In_Mes_Escrituracao_CP_Apos"},
}), datas<apos>);

constexpr RegrasFicha regras[] = {{"014", noPeriodo}, {"014", prazo}, {"022", aposPeriodo}};

// ---- Checks ----

// The credit of a head office comes from exports of its month.
void verificaExportacoes(const QString &ficha)
{
    for (Query row(u"SELECT DISTINCT In_Ano_CP, In_Mes_CP FROM IPI_RESSARCIMENTO_CP_PERIODO c WHERE Id_Declaracao = ? "
                   "AND In_Ano_CP >= '1999' AND NOT EXISTS (SELECT 1 FROM IPI_NF_SAIDA_EXP_DIRETA e WHERE "
                   "e.Id_Declaracao = c.Id_Declaracao AND e.Ano_Mes_Trimestre = c.In_Ano_CP || c.In_Mes_CP) "
                   "AND NOT EXISTS (SELECT 1 FROM IPI_NF_VENDA_EXPORTADORA e WHERE "
                   "e.Id_Declaracao = c.Id_Declaracao AND e.Ano_Mes_Trimestre = c.In_Ano_CP || c.In_Mes_CP) "
                   "ORDER BY 1, 2"_s, {gDeclaracao.Id_Declaracao}); row.next();)
        GravaPendencia({.ficha = ficha, .codigo = u"0140180"_s,
                        .local = DescrevePeriodo(row.text("In_Ano_CP") + row.text("In_Mes_CP") + u'0'),
                        .formato = u"01"_s}, SemCampo);
}

// A month of the head office, or an invoice of it, that gives its credit in several rows: a part may have come late.
template <Coluna fim> void verificaRepetidos(const QString &ficha)
{
    for (Query row(u"SELECT max(Id_Sequencia) AS Id_Sequencia, N FROM %1 WHERE Id_Declaracao = ? "
                   "GROUP BY In_Ano_CP%2, In_Mes_CP%2, ltrim(Nu_Nota_Fiscal_CP%2, '0'), Da_Emissao_CP%2 "
                   "HAVING count(*) > 1"_s.arg(RetornaTabelaFicha(ficha), QLatin1String(fim.nome)),
                   {gDeclaracao.Id_Declaracao}); row.next();) {
        Pendencia place = LugarDaLinha(u"02"_s, ficha, row);
        place.codigo = CodigoDaFicha("0140200|0220200", ficha);
        GravaPendencia(place, mes<fim>.nome);
    }
}

void Verifica_Ficha_CP_Periodo_IPI(const QString &ficha)
{
    VerificaLinhas(ficha);
    verificaRepetidos<noTrimestre>(ficha);
    if (SomaAcimaDoLimite(ficha, "Va_Credito_CP"))
        return GravaPendencia({.ficha = ficha, .codigo = u"0005500"_s}, SemCampo);
    if (!PeriodoSemLancamentoIPI(u"011"_s))
        VerificaEscrituracaoIPI(ficha);
    if (gCredito.IPI.In_Matriz_IPI == "1")
        verificaExportacoes(ficha);
}

void Verifica_Ficha_CP_Apos_Periodo_IPI(const QString &ficha)
{
    Verifica_Ficha_Apos_Periodo_IPI(ficha);
    if (ExigeAposPeriodoIPI())
        verificaRepetidos<apos>(ficha);
}

constexpr Verificacao verificacoes[] = {
    {"014", Verifica_Ficha_CP_Periodo_IPI},
    {"022", Verifica_Ficha_CP_Apos_Periodo_IPI},
};

// ---- Printed lines ----

template <Coluna fim> constexpr LinhaImpressa linhas[] = {
    {"Período de Apuração do Crédito: ", "No_Periodo_Ressarcimento"},
    {"Nº da Nota Fiscal: ", nota<fim>.nome, filial},
    {"Série: ", serie<fim>.nome, filial},
    {"Data de Emissão: ", emissao<fim>.nome, filial},
    {"Período de Escrituração do Crédito: ", "No_Periodo_Escrituracao"},
    {"Valor do Crédito", valor<fim>.nome},
    {"Houve Entrega de Demonstrativo do Crédito Presumido: ",
     [](const Row &row) { return row.has("In_DCTF_CP") && row.text("In_DCTF_CP") == u"01" ? u"NÃO"_s : u"SIM"_s; },
     [](const Row &row) { return Matriz() && row.has("In_DCTF_CP"); }},
};
constexpr TotalImpresso total[] = {{"Total do Valor do Crédito", "Va_Credito_CP"}};
constexpr FichaImpressa impressas[] = {
    {.fichas = "014", .linhas = linhas<noTrimestre>, .totais = total},
    {.fichas = "022", .linhas = linhas<apos>},
};

} // namespace

extern const FamiliaCredito PresumidosIPI{.formas = formas, .regras = regras, .verificacoes = verificacoes,
                                          .impressas = impressas};
