#include "livros.h"

#include "framework/consultas.h"
#include "framework/forms/criticas.h"
#include "framework/periodos.h"
#include "framework/registros.h"

namespace {

// ---- Fields ----

// 011 and 012: what the two books differ in
struct Lado {
    const char *tabela, *resumo;
    const char *imposto, *rotulo;       // field of the tax of a line
    const char *com, *sem;              // titles of the operations with it and without it
};
constexpr Lado lados[] = {
    {"IPI_LIVRO_ENTRADAS", "IPI_QUADRO_DEMONSTRATIVO_ENTRADAS", "TDBNVa_IPI_Creditado", "IPI Creditado",
     "Operações com Crédito do Imposto", "Operações sem Crédito do Imposto"},
    {"IPI_LIVRO_SAIDAS", "IPI_QUADRO_DEMONSTRATIVO_SAIDAS", "TDBNVa_IPI_Debitado", "IPI Debitado",
     "Operações com Débito do Imposto", "Operações sem Débito do Imposto"},
};

Falha cfopDoLado(const Field &campo, const FichaForm &)
{
    return Critica_CFOP(campo.value().toString(), TabelaCFOP(), gFicha == u"012" ? u"2"_s : u"1"_s);
}

// An amount; the name of its field is that of the column with "TDBN" before it.
Campo valor(const char *nome, const char *rotulo, Grupo grupo = Grupo::Nenhum)
{
    return Campo{nome, Valor, nome + 4, rotulo}.emGrupo(grupo);
}
constexpr Grupo digitado = Grupo::Quadro, sempre = Grupo::Sempre;

std::vector<Painel> resumoEntradas()
{
    const TipoCreditoIPI &ipi = gCredito.IPI;
    const bool first = gAnoLivroIPI == ipi.Nu_Primeiro_Ano_Livro && gMesLivroIPI == ipi.Nu_Primeiro_Mes_Livro
        && gDecendioLivroIPI == ipi.Nu_Primeiro_Dec_Livro;
    return {{"fraDemostraCredito", "Demonstrativo de Créditos", {
        valor("TDBNVa_Entradas_Mercado_Nacional", "Por Entradas do Mercado Nacional"),
        valor("TDBNVa_Entradas_Mercado_Externo", "Por Entradas do Mercado Externo"),
        valor("TDBNVa_Estorno_Debitos", "Estorno de Débitos", digitado),
        valor("TDBNVa_CP", "Crédito Presumido", digitado),
        valor("TDBNVa_CE", "Créditos Extemporâneos", digitado),
        valor("TDBNVa_Demais_Creditos", "Demais Créditos", digitado),
        valor("TDBNVa_Outros_Creditos", "Outros Créditos"),
        valor("TDBNVa_Credor", "Saldo Credor no Período Anterior", first ? sempre : Grupo::Nenhum),
        valor("TDBNVa_Total_Creditos", "Crédito Total")}}};
}

// An amount that lowers the balance is rare enough to be asked about.
Falha debitoIncomum(const Field &, const FichaForm &)
{
    return {.codigo = u"0120090"_s, .estilo = MessageBox::Information};
}

std::vector<Painel> resumoSaidas()
{
    return {
        {"fraDemostraCredito", "Demonstrativo de Débitos", {
            valor("TDBNVa_Saidas_Mercado_Nacional", "Por Saídas para o Mercado Nacional"),
            valor("TDBNVa_Estorno_Creditos", "Estorno de Créditos", digitado).conferido(debitoIncomum),
            valor("TDBNVa_Ressarcimento_Credito", "Ressarcimento de Créditos", digitado),
            valor("TDBNVa_Outros_Debitos", "Outros Débitos", digitado).conferido(debitoIncomum)}},
        {"Frame4", "Apuração do Saldo", {
            valor("TDBNVa_Total_Debitos", "Débito Total"), valor("TDBNVa_Total_Creditos", "Crédito Total"),
            valor("TDBNVa_Saldo_Devedor", "Saldo Devedor"), valor("TDBNVa_Saldo_Credor", "Saldo Credor")}}};
}

bool comMovimento(const Row &resumo) { return resumo.text("Co_Movimento_Periodo") != u"01"; }

ListaDetalhe Livro()
{
    const bool exits = gFicha == u"012";
    const Lado &side = lados[exits];
    std::vector<Painel> summary = exits ? resumoSaidas() : resumoEntradas();
    summary.insert(summary.begin(), {"PicMovimento", "", {
        Campo{"cboCo_Movimento_Periodo", Combo, "Co_Movimento_Periodo", "Existe Movimento no Período?", "",
              "CB_SIM_NAO"}.emGrupo(sempre)}});
    return {
        .paineis = {
            {"Frame3", "CFOP", {Campo{"TDBMCo_CFOP", Mascara, "Co_CFOP", "", CFOPDeTresDigitos() ? "9\\.99" : "9\\.999"}
                                    .tituloNaGrade("CFOP").comLargura(8).conferido(cfopDoLado)}},
            {"Frame1", side.com, {valor("TDBNVa_Base_Calculo", "Base de Cálculo", Grupo::Linha),
                                  valor(side.imposto, side.rotulo, Grupo::Linha)}},
            {"Frame2", side.sem, {valor("TDBNVa_Isentas_NTributadas", "Isentas ou Não Tributadas", Grupo::Linha),
                                  valor("TDBNVa_Outras", "Outras", Grupo::Linha)}}},
        .totais = {"Va_Base_Calculo", side.imposto + 4, "Va_Isentas_NTributadas", "Va_Outras"},
        .ordem = "Co_CFOP",
        .fixas = {{u"In_Ano"_s, gAnoLivroIPI}, {u"In_Mes"_s, gMesLivroIPI}, {u"In_Decendio"_s, gDecendioLivroIPI}},
        .limite = 9999, .primeiro = "Co_CFOP",
        .identificacao = DescrevePeriodo(PeriodoLivroIPI(gAnoLivroIPI, gMesLivroIPI, gDecendioLivroIPI)),
        .quadro = {.tabela = QLatin1String(side.resumo), .paineis = summary,
                   .regras = exits ? ResumoSaidasIPI : ResumoEntradasIPI, .aberto = comMovimento}};
}

constexpr FormaPorNome formas[] = {
    {"frmIPILivroRegApur_Entradas", Lista<Livro>},
    {"frmIPILivroRegApur_Saidas", Lista<Livro>},
};
// An exits file may bring the whole month.
const Importacao importacoes[] = {
    {.fichas = "011", .documento = LinhasDoCreditoIPI},
    {.fichas = "012", .outraParte = "In_Decendio", .documento = LinhasDoCreditoIPI},
};
constexpr Verificacao verificacoes[] = {{"011 012", Verifica_Ficha_Livro_IPI}};
// The book after the period (021) holds both sides in one row.
constexpr Formula formulas[] = {
    {"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS IPI_LIVRO_APOS_RESSARCIMENTO", "Va_Outros_Creditos",
     "Va_CP Va_CE Va_Demais_Creditos"},
    {"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS IPI_LIVRO_APOS_RESSARCIMENTO", "Va_Total_Creditos",
     "Va_Entradas_Mercado_Nacional Va_Entradas_Mercado_Externo Va_Estorno_Debitos Va_Outros_Creditos Va_Credor"},
    {"IPI_QUADRO_DEMONSTRATIVO_SAIDAS IPI_LIVRO_APOS_RESSARCIMENTO", "Va_Total_Debitos",
     "Va_Saidas_Mercado_Nacional Va_Estorno_Creditos Va_Ressarcimento_Credito Va_Outros_Debitos"},
    {"IPI_QUADRO_DEMONSTRATIVO_SAIDAS IPI_LIVRO_APOS_RESSARCIMENTO", "Va_Saldo_Credor",
     "Va_Total_Creditos -Va_Total_Debitos", true},
    {"IPI_QUADRO_DEMONSTRATIVO_SAIDAS IPI_LIVRO_APOS_RESSARCIMENTO", "Va_Saldo_Devedor",
     "Va_Total_Debitos -Va_Total_Creditos", true},
};

} // namespace

extern const FamiliaCredito LivrosIPI{
    .formas = formas, .regras = RegrasLivrosIPI, .verificacoes = verificacoes, .formulas = formulas,
    .impressas = ImpressaoLivrosIPI, .importacoes = importacoes};
