#include "escrituracao.h"
#include "livros.h"

namespace {

QString period(const Row &row) { return DescrevePeriodo(PeriodoDaLinha<"">(row)); }
QString code(const Row &row)
{
    const QString cfop = row.text("Co_CFOP");
    return cfop.left(1) + u'.' + cfop.sliced(std::min<qsizetype>(1, cfop.size()));
}

constexpr LinhaImpressa periodo[] = {Subtitulo(period)};

constexpr LinhaImpressa entrada[] = {
    {"CFOP: ", code},
    {"Base de Cálculo", "Va_Base_Calculo"},
    {"IPI Creditado", "Va_IPI_Creditado"},
    {"Isentas ou Não Tributadas", "Va_Isentas_NTributadas"},
    {"Outras", "Va_Outras"},
};
constexpr LinhaImpressa creditos[] = {
    Subtitulo("DEMONSTRATIVO DE CRÉDITOS"),
    {"Por Entradas do Mercado Nacional", "Va_Entradas_Mercado_Nacional"},
    {"Por Entradas do Mercado Externo", "Va_Entradas_Mercado_Externo"},
    {"Estorno de Débitos", "Va_Estorno_Debitos"},
    {"Crédito Presumido", "Va_CP"},
    {"Créditos Extemporâneos", "Va_CE"},
    {"Demais Créditos", "Va_Demais_Creditos"},
    {"Outros Créditos", "Va_Outros_Creditos"},
    {"Saldo Credor no Período Anterior", "Va_Credor"},
    {"Crédito Total", "Va_Total_Creditos"},
};

constexpr LinhaImpressa saida[] = {
    {"CFOP: ", code},
    {"Base de Cálculo", "Va_Base_Calculo"},
    {"IPI Debitado", "Va_IPI_Debitado"},
    {"Isentas ou Não Tributadas", "Va_Isentas_NTributadas"},
    {"Outras", "Va_Outras"},
};

constexpr char doPeriodo[] = "In_Ano In_Mes In_Decendio", ordem[] = "In_Ano, In_Mes, In_Decendio";
constexpr FichaImpressa linhasEntradas{.fichas = "", .linhas = entrada, .ordem = "Co_CFOP, N", .numerada = false,
                                       .tabela = "011", .ligacao = doPeriodo};
constexpr FichaImpressa linhasSaidas{.fichas = "", .linhas = saida, .ordem = "Co_CFOP, N", .numerada = false,
                                     .tabela = "012", .ligacao = doPeriodo};
constexpr FichaImpressa fichas[] = {
    {.fichas = "011", .linhas = periodo, .depois = creditos, .ordem = ordem, .tabela = "011A",
     .detalhe = &linhasEntradas},
    {.fichas = "012", .linhas = periodo, .depois = DebitosLivroIPI, .ordem = ordem, .tabela = "012A",
     .detalhe = &linhasSaidas},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoLivrosIPI = fichas;
