#include "ipi.h"

#include "framework/consultas.h"
#include "framework/registros.h"
#include "verification/pendencias.h"

// The presumed credit of a head office that pays no IPI (024): one row, with the three months of the quarter.

namespace {

constexpr char pergunta[] = "Houve Entrega de Demonstrativo do Crédito Presumido?";

TipoCabecalho CreditoPresumidoMatriz()
{
    const auto number = [](const char *name, const char *column, const char *label = "") {
        return Campo{name, Mascara, column, label, "9999"};
    };
    return {
        .valores = {
            {"Picture2", "", {{"cboCo_Houve_Entrega_DCP", Combo, "Co_Houve_Entrega_DCP", pergunta, "", "CB_SIM_NAO"}}},
            {"fraLivro", "Livro Diário", {
                number("TDBMNu_Ordem_Mes1", "Nu_Ordem_Mes1", "Nº de Ordem"),
                number("TDBMNu_Ordem_Mes2", "Nu_Ordem_Mes2"), number("TDBMNu_Ordem_Mes3", "Nu_Ordem_Mes3"),
                number("TDBMNu_Pagina_Mes1", "Nu_Pagina_Mes1", "Nº da Página"),
                number("TDBMNu_Pagina_Mes2", "Nu_Pagina_Mes2"), number("TDBMNu_Pagina_Mes3", "Nu_Pagina_Mes3"),
                {"TDBNVA_CPA_Mes1", Valor, "VA_CPA_Mes1", "Crédito Presumido Apurado"},
                {"TDBNVA_CPA_Mes2", Valor, "VA_CPA_Mes2"}, {"TDBNVA_CPA_Mes3", Valor, "VA_CPA_Mes3"}},
             "", nullptr, nullptr, {{}, u"1º Mês do Trimestre"_s, u"2º Mês do Trimestre"_s, u"3º Mês do Trimestre"_s}}},
        .identifica = false,
        .linha = LinhasDoDocumento(u"IPI_CP_MATRIZ"_s)};
}
constexpr FormaPorNome formas[] = {{"frmIPICPMatrizNContribuinte", Cabecalho<CreditoPresumidoMatriz>}};

// ---- Checks ----

constexpr auto semCredito = Todas<Zerado<"VA_CPA_Mes1">, Zerado<"VA_CPA_Mes2">, Zerado<"VA_CPA_Mes3">>;
constexpr auto semLivro = Todas<SemCodigo<"Nu_Ordem_Mes1">, SemCodigo<"Nu_Ordem_Mes2">, SemCodigo<"Nu_Ordem_Mes3">,
                                SemCodigo<"Nu_Pagina_Mes1">, SemCodigo<"Nu_Pagina_Mes2">, SemCodigo<"Nu_Pagina_Mes3">>;
constexpr Regra respostas[] = {
    {"0240005", Todas<semCredito, semLivro>, "VA_CPA_Mes1"},
    {"0240007", SemCodigo<"Co_Houve_Entrega_DCP">, "Co_Houve_Entrega_DCP"},
    {"0240009", Um<"Co_Houve_Entrega_DCP", "01">, "Co_Houve_Entrega_DCP"},
};

void Verifica_Ficha_CP_Matriz_IPI(const QString &ficha)
{
    Query row = LinhasDaFicha(ficha);
    if (!row.next())
        return GravaPendencia({.ficha = ficha, .codigo = u"0240005"_s}, SemCampo);
    const auto store = [&](const char *code, const QString &place, const QByteArray &month) {
        GravaPendencia({.ficha = ficha, .codigo = QLatin1String(code), .local = place, .formato = u"01"_s},
                       ("VA_CPA_Mes" + month).constData());
    };
    for (const QByteArray month : {"1", "2", "3"}) {
        const bool booked = !row.text("Nu_Ordem_Mes" + month).isEmpty() || !row.text("Nu_Pagina_Mes" + month).isEmpty();
        if (booked && row.money("VA_CPA_Mes" + month).isZero())
            store("0240010", QString::fromLatin1(month) + u"° Mês"_s, month);
    }
    GravaFalhas(respostas, row, {.ficha = ficha, .formato = u"01"_s});

    // A presumed credit comes from exports of its month.
    const int first = PrimeiroMesTrimestre(gCredito.IPI.In_Trimestre_Apuracao).toInt();
    for (int month = 0; month < 3; ++month) {
        const QVariantList own = {gDeclaracao.Id_Declaracao,
                                  QString(gCredito.IPI.In_Ano_Apuracao + DoisDigitos(first + month))};
        const auto exported = [&](const QString &table) {
            return ExisteRegistro(table, u"Id_Declaracao = ? AND Ano_Mes_Trimestre = ?"_s, own);
        };
        const QString number = QString::number(month + 1);
        if (!row.money("VA_CPA_Mes" + number.toLatin1()).isZero() && !exported(u"IPI_NF_SAIDA_EXP_DIRETA"_s)
            && !exported(u"IPI_NF_VENDA_EXPORTADORA"_s))
            store("0240180", number + u"º Mês do Trimestre"_s, number.toLatin1());
    }
}
constexpr Verificacao verificacoes[] = {{"024", Verifica_Ficha_CP_Matriz_IPI}};

// ---- Printed lines ----

constexpr LinhaImpressa linhas[] = {
    {"Houve Entrega de Demonstrativo do Crédito Presumido?: ",
     [](const Row &row) { return row.integer("Co_Houve_Entrega_DCP") == 2 ? u"SIM"_s : u"NÃO"_s; }},
    {""},
    PorMes("Nº de Ordem", "Nu_Ordem"),
    PorMes("Nº de Página", "Nu_Pagina"),
    PorMes("Crédito Presumido Apurado", "Va_CPA"),
};
QStringList meses(const Row &)
{
    return {u"1ºMês do Trimestre"_s, u"2ºMês do Trimestre"_s, u"3ºMês do Trimestre"_s};
}
constexpr FichaImpressa impressas[] = {{.fichas = "024", .linhas = linhas, .meses = meses}};

} // namespace

extern const FamiliaCredito MatrizIPI{.formas = formas, .verificacoes = verificacoes, .impressas = impressas};
