#include "escrituracao.h"

#include "entry/condicoes.h"
#include "framework/dicionario.h"
#include "framework/forms/criticas.h"
#include "verification/pendencias.h"

// What was asked back before and had to leave the books: in the quarter (016), after it (023), and what was asked for
// in the period of the transmission, which will leave the books in the next one (102).

namespace {

// ---- Columns ----

enum Pedidos { noTrimestre, apos, corrente };      // 016, 023, 102
template <Pedidos> constexpr auto ano = Coluna("In_Ano_Ressarcimento");
template <> constexpr auto ano<apos> = Coluna("In_Ano_Apos_Ressarcimento");
template <> constexpr auto ano<corrente> = Coluna("In_Ano_Periodo_Ressarcimento");
template <Pedidos> constexpr auto mes = Coluna("In_Mes_Ressarcimento");
template <> constexpr auto mes<apos> = Coluna("In_Mes_Apos_Ressarcimento");
template <> constexpr auto mes<corrente> = Coluna("In_Mes_Periodo_Ressarcimento");
template <Pedidos> constexpr auto trimestre = Coluna("In_Trimestre_Ressarcimento");
template <> constexpr auto trimestre<apos> = Coluna("In_Trimestre_Apos_Ressarcimento");
template <> constexpr auto trimestre<corrente> = Coluna("In_Trimestre_Periodo_Ressarcimento");
template <Pedidos> constexpr auto valor = Coluna("Va_Ressarcimento");
template <> constexpr auto valor<apos> = Coluna("Va_Apos_Ressarcimento");
template <Pedidos> constexpr auto processo = Coluna("Nu_Processo_Ressarcimento");
template <> constexpr auto processo<apos> = Coluna("Nu_Processo_Apos_Ressarcimento");
template <Pedidos> constexpr auto kelta = Coluna("Nu_KELTA_Ressarcimento");
template <> constexpr auto kelta<apos> = Coluna("Nu_KELTA_Apos_Ressarcimento");
constexpr Coluna escrito = "_Escrituracao";

// ---- Fields ----

// Until 1998 the credit was asked back by months.
template <Pedidos de> bool porMes(const Row &row) { return row.integer(ano<de>.nome) <= 1998; }

template <Pedidos de> constexpr auto deMes = Todas<Nao<SemCodigo<ano<de>>>, porMes<de>>;
template <Pedidos de> constexpr auto deTrimestre = Todas<Nao<SemCodigo<ano<de>>>, Nao<porMes<de>>>;

Falha documento(const Field &campo, const FichaForm &) { return Critica_Numero_Documento(campo.value().toString()); }

template <Pedidos de> ListaDetalhe lista(const Painel &escrituracao, const char *periodoEscrito)
{
    return {
        .paineis = {{"fraPeriodo", "Período do Ressarcimento", {
                        Campo{NomeFixo<Coluna("cbo") + ano<de>>, Combo, ano<de>.nome, "Ano-Calendário"}
                            .comOpcoes(AnosDesde<1994>),
                        Campo{NomeFixo<Coluna("cbo") + mes<de>>, Combo, mes<de>.nome, "Mês", "", "CB_PAMES"}
                            .quando(deMes<de>).comecaCom(Fixo<"00">),
                        Campo{NomeFixo<Coluna("Cbo") + trimestre<de>>, Combo, trimestre<de>.nome, "Trimestre", "",
                              "CB_TRIMESTRE"}.quando(deTrimestre<de>).comecaCom(Fixo<"0">)}},
                    {"fraPedido", "", {
                        {NomeFixo<Coluna("TDBN") + valor<de>>, Valor, valor<de>.nome, "Valor"},
                        Campo{NomeFixo<Coluna("TDBM") + processo<de>>, Mascara, processo<de>.nome,
                              "Número do Processo", MascaraProcesso}
                            .tituloNaGrade("Nº Processo").conferido(DoValor<Critica_Numero_Processo>),
                        Campo{NomeFixo<Coluna("TDBM") + kelta<de>>, Mascara, kelta<de>.nome, "Nº ZUN/KELTA",
                              MascaraDocumento}.conferido(documento)}},
                    escrituracao},
        .colunas = {{"No_Periodo_Ressarcimento", u"Período do Ressarcimento"_s}, {valor<de>.nome},
                    {processo<de>.nome}, {kelta<de>.nome},
                    {"No_Periodo_Escrituracao", QString::fromUtf8(periodoEscrito)}},
        .ordem = "No_Periodo_Ressarcimento_Inv", .limite = 9999, .primeiro = ano<de>.nome,
        .identificacao = IdentificacaoCreditoIPI()};
}

constexpr char doEstorno[] = "Período de Escrituração do Estorno do Ressarcimento";

ListaDetalhe RessarcimentosNoPeriodo()
{
    ListaDetalhe list = lista<noTrimestre>(EscritoNoTrimestre<escrito>(doEstorno), doEstorno);
    list.prepara = PreparaNoTrimestre<escrito>;
    return list;
}
ListaDetalhe RessarcimentosAposPeriodo()
{
    return lista<apos>(EscritoAposTrimestre<escrito>(doEstorno, AnosDosTermos), doEstorno);
}

// The next period may be in the next year.
QList<Opcao> anosSeguintes() { return AnosDoDocumento(TermosRessarcimentoIPI().primeiro.left(4).toInt()); }
ListaDetalhe PedidosCorrentes()
{
    static constexpr char period[] = "Período de Apuração em que será escriturado o Estorno do Ressarcimento";
    return lista<corrente>(EscritoAposTrimestre<escrito>(period, anosSeguintes), period);
}

constexpr FormaPorNome formas[] = {
    {"frmIPIRessarcimentoCreditosNoPeriodo", Lista<RessarcimentosNoPeriodo>},
    {"frmIPIRessarcimentoCreditosAposPeriodo", Lista<RessarcimentosAposPeriodo>},
    {"frmIPIPedidosRessarcimentoPACorrente", Lista<PedidosCorrentes>},
};

// ---- Rules ----

const QString abril2007 = u"01042007"_s;        // since then the credit is first asked for and then used
QStringList desdeAbril(const Row &) { return {FormataData(abril2007)}; }

template <Pedidos de> QString numero(const Row &row) { return row.text(kelta<de>.nome); }
template <Pedidos de> bool keltaInvalida(const Row &row)
{
    return !numero<de>(row).isEmpty() && NumeroDocumentoInvalido(numero<de>(row)) != NumeroAceito;
}
template <Pedidos de> bool deOutro(const Row &row)
{
    return !numero<de>(row).isEmpty()
        && NumeroDocumentoInvalido(numero<de>(row), gDeclaracao.Co_Tipo_Contribuinte, gDeclaracao.Nu_CPF_CNPJ,
                                   gCredito.In_Credito_Sucedida, gCredito.Nu_CNPJ_Sucedida) == NumeroDeOutro;
}
// A document asks for the credit of a period that is over.
template <Pedidos de> bool pedidoCedo(const Row &row)
{
    const QString month = porMes<de>(row) ? row.text(mes<de>.nome) : UltimoMesTrimestre(row.text(trimestre<de>.nome));
    const QString end = ClassificaPeriodo(row.text(ano<de>.nome) + month + u'0');
    return !numero<de>(row).isEmpty() && InverteData(DataNumeroDocumento(numero<de>(row))) <= end;
}
// It leaves the books in a later quarter.
template <Pedidos de> bool estornoCedo(const Row &row)
{
    const QString quarter = porMes<de>(row) ? TrimestreDoMes(row.text(mes<de>.nome)) : row.text(trimestre<de>.nome);
    return row.text(ano<de>.nome) + quarter
        >= row.text("In_Ano_Escrituracao") + TrimestreDoMes(row.text("In_Mes_Escrituracao"));
}
// A request leaves the books once, in the quarter, after it or in the next period.
constexpr struct { const char *ficha, *kelta; } listas[] = {
    {"016", kelta<noTrimestre>.nome}, {"023", kelta<apos>.nome}, {"102", kelta<corrente>.nome}};
template <Pedidos de> bool repetido(const Row &row)
{
    const QString number = numero<de>(row);
    return !number.isEmpty() && std::ranges::any_of(listas, [&](const auto &list) {
        const QString table = RetornaTabelaFicha(QLatin1String(list.ficha));
        return &list == &listas[de] ? ExisteOutraLinha(table, row, {list.kelta})
            : ExisteRegistro(table, u"Id_Declaracao = ? AND %1 = ?"_s.arg(QLatin1String(list.kelta)),
                             {gDeclaracao.Id_Declaracao, number});
    });
}
// Since April 2007 a quarter is asked for once, and whole: an earlier request was cancelled, or is being rectified.
template <Pedidos de> bool doProprioCredito(const Row &row)
{
    const TipoCreditoIPI &ipi = gCredito.IPI;
    return !gCredito.usadoAntes() && TrimestreCreditoIPI() >= 20071 && row.text(ano<de>.nome) == ipi.In_Ano_Apuracao
        && row.text(trimestre<de>.nome) == ipi.In_Trimestre_Apuracao;
}

template <Pedidos de> bool antesDeAbril(const Row &row)
{
    return Anterior(DataNumeroDocumento(numero<de>(row)), abril2007);
}
template <Pedidos de, Coluna especies> bool daEspecie(const Row &row)
{
    return Contem(especies.nome, QString::number(EspecieNumeroDocumento(numero<de>(row))));
}
template <Pedidos de> bool foraDaEscrituracao(const Row &row)
{
    const QString period = PeriodoDaLinha<escrito>(row), day = InverteData(DataNumeroDocumento(numero<de>(row)));
    return !numero<de>(row).isEmpty() && (day < InicioPeriodo(period) || day > ClassificaPeriodo(period));
}

template <Pedidos de> constexpr auto pedido = std::to_array<Regra>({
    {"0160020|0230020|1020010", SemCodigo<ano<de>>, ano<de>.nome},
    {"0160015|0230015|1020020", Todas<porMes<de>, SemCodigo<mes<de>>>, mes<de>.nome},
    {"0160010|0230010|1020030", Todas<Nao<porMes<de>>, SemCodigo<trimestre<de>>>, trimestre<de>.nome},
    {"0160050|0230050|1020040", Zerado<valor<de>>, valor<de>.nome},
    {"0160060|0230060|1020050", ProcessoInvalido<processo<de>>, processo<de>.nome},
    {"0160070|0230070|1020060", keltaInvalida<de>, kelta<de>.nome},
    {"0160075|0230075|1020070", Todas<Vazio<processo<de>>, Vazio<kelta<de>>>, kelta<de>.nome},
    {"0160080|0230080|1020080", Nao<Alguma<Vazio<processo<de>>, Vazio<kelta<de>>>>, processo<de>.nome},
    {"0160085|0230085|1020090", pedidoCedo<de>, kelta<de>.nome},
    {"0160087|0230087|1020170", deOutro<de>, kelta<de>.nome},
    {"0160090|0230090|1020100", SemPeriodo<escrito>, "In_Mes_Escrituracao"},
});
template <Pedidos de> constexpr auto estorno = std::to_array<Regra>({
    {"0160130|0230130|1020200", estornoCedo<de>, "In_Mes_Escrituracao"},
    {"0230180|1020260", doProprioCredito<de>, trimestre<de>.nome, MessageBox::Information},
});
template <Pedidos de> constexpr auto semPedido = Todas<Nao<antesDeAbril<de>>, Nao<daEspecie<de, "1 5 7">>>;
// What only the numbers of documents must hold
template <Pedidos de> constexpr auto numeros = std::to_array<Regra>({
    Encerra(Vazio<kelta<de>>),
    {"0160135|0230135|1020215", repetido<de>, kelta<de>.nome},
    AoDigitar({"0160140|0230145|1020230", semPedido<de>, kelta<de>.nome, MessageBox::Error, desdeAbril}),
    AoDigitar({"0160150|0230150|1020240", Nao<daEspecie<de, "1 3">>, kelta<de>.nome, MessageBox::Information,
               desdeAbril}),
    AoDigitar({"0160160|0230160|1020220", foraDaEscrituracao<de>, kelta<de>.nome, MessageBox::Information, desdeAbril}),
});

constexpr auto noPeriodo = Junta(pedido<noTrimestre>, std::to_array<Regra>({EscritoNoLivro<escrito>}),
                                 estorno<noTrimestre>, numeros<noTrimestre>);

template <bool outroDocumento> bool foraDosTermos(const Row &row)
{
    return gCredito.emOutroDocumento() == outroDocumento && NoPeriodo<escrito, ForaDosTermos>(row);
}
constexpr auto aposPeriodo = Junta(pedido<apos>, PartesDoMes<escrito>, std::to_array<Regra>({
    {"0230095", foraDosTermos<true>, "In_Mes_Escrituracao"},
    {"0230100", foraDosTermos<false>, "In_Mes_Escrituracao"},
}), estorno<apos>, numeros<apos>);

// Whatever else is wrong with a row, its document should be of the period in which it left the books.
template <Pedidos de> constexpr Regra data[] = {
    AoVerificar({"0160115|0230115", foraDaEscrituracao<de>, "In_Mes_Escrituracao"}),
};

// The period after the last term, or one that ends in the month after it
QString ultimoTermo() { return TermosRessarcimentoIPI().ultimo; }
QStringList nomeDoTermo(const Row &) { return {DescrevePeriodo(ultimoTermo())}; }
bool noTermo(const QString &periodo) { return ClassificaPeriodo(periodo) <= ClassificaPeriodo(ultimoTermo()); }
bool muitoDepois(const QString &periodo)
{
    return periodo.left(6).toInt() > SomaMesesAnoMes(ultimoTermo().left(6).toInt(), 1);
}
// A document that rectifies tells what was asked for until the rectified one.
bool original() { return !gDeclaracao.retificadora(); }
bool retifica() { return gDeclaracao.retificadora() && !gDeclaracao.Nu_KELTA_Retificado.vazio(); }
bool foraDoRetificado(const QString &periodo)
{
    return noTermo(periodo) || InicioPeriodo(periodo) > InverteData(gDeclaracao.dataRetificado());
}
bool depoisDoRetificado(const Row &row)
{
    return !numero<corrente>(row).isEmpty()
        && Posterior(DataNumeroDocumento(numero<corrente>(row)), gDeclaracao.dataRetificado());
}
QStringList nomesDosTermos(const Row &)
{
    const TermosIPI terms = TermosRessarcimentoIPI();
    return {DescrevePeriodo(terms.primeiro), DescrevePeriodo(terms.ultimo)};
}
constexpr int Erro = MessageBox::Error;
constexpr auto pedidoCorrente = Junta(pedido<corrente>, PartesDoMes<escrito>, estorno<corrente>,
std::to_array<Regra>({
    AoDigitar({"1020110", NoPeriodo<escrito, noTermo>, "In_Mes_Escrituracao", Erro, nomeDoTermo}),
    AoDigitar({"1020210", NoPeriodo<escrito, muitoDepois>, "In_Mes_Escrituracao", Erro, nomeDoTermo}),
    AoVerificar({"1020120", Todas<Se<original>, NoPeriodo<escrito, noTermo>>, "In_Mes_Escrituracao", Erro,
                 nomesDosTermos}),
    AoVerificar({"1020121", Todas<Se<retifica>, NoPeriodo<escrito, foraDoRetificado>>, "In_Mes_Escrituracao",
                 Prossegue, nomesDosTermos}),
    AoVerificar({"1020125", Todas<Se<retifica>, depoisDoRetificado>, kelta<corrente>.nome, Erro, nomesDosTermos}),
}), numeros<corrente>);

constexpr RegrasFicha regras[] = {
    {"016", noPeriodo}, {"016", data<noTrimestre>}, {"023", aposPeriodo}, {"023", data<apos>}, {"102", pedidoCorrente},
};

// ---- Checks ----

void Verifica_Ficha_Ressarcimento_Creditos_IPI(const QString &ficha)
{
    VerificaLinhas(ficha);
    if (!LivroNaoPreenchidoIPI(u"012"_s))
        VerificaEscrituracaoIPI(ficha);
}

// Nothing asked for in the period of the transmission is told apart by whether a period had ended before it.
void Verifica_Ficha_Pedidos_PA_Corrente_IPI(const QString &ficha)
{
    const TermosIPI terms = TermosRessarcimentoIPI();
    if (terms.ultimo.isEmpty())
        return;
    if (LinhasDaFicha(ficha).next())
        return VerificaLinhas(ficha);
    const QString from = SomaDiasData(ClassificaPeriodo(terms.ultimo, 1), 1), date = gDeclaracao.dataReferencia();
    const bool rectifies = gDeclaracao.retificadora();
    const char *code = terms.abertos() ? (rectifies ? "1020140" : "1020160")
        : date == from ? (rectifies ? "1020135" : "1020155") : (rectifies ? "1020130" : "1020150");
    GravaPendencia({.ficha = ficha, .codigo = QLatin1String(code), .valores = {FormataData(from), FormataData(date)}},
                   NovaLinha);
}

constexpr Verificacao verificacoes[] = {
    {"016", Verifica_Ficha_Ressarcimento_Creditos_IPI},
    {"023", Verifica_Ficha_Apos_Periodo_IPI},
    {"102", Verifica_Ficha_Pedidos_PA_Corrente_IPI},
};

// ---- Printed lines ----

template <Pedidos de> constexpr LinhaImpressa linhas[] = {
    {"Período do Ressarcimento: ", "No_Periodo_Ressarcimento"},
    {"Valor", valor<de>.nome},
    {"Nº Processo: ", processo<de>.nome},
    {"Nº ZUN/KELTA: ", kelta<de>.nome},
    {"Período de Escrituração do Estorno do Ressarcimento: ", "No_Periodo_Escrituracao"},
};
constexpr LinhaImpressa seguinte{
    "Período de Apuração em que será escriturado o Estorno do Ressarcimento: ", "No_Periodo_Escrituracao"};
constexpr auto linhasCorrentes = [] {
    std::array lines = std::to_array(linhas<corrente>);
    lines.back() = seguinte;
    return lines;
}();
constexpr FichaImpressa impressas[] = {
    {.fichas = "016", .linhas = linhas<noTrimestre>},
    {.fichas = "023", .linhas = linhas<apos>},
    {.fichas = "102", .linhas = linhasCorrentes},
};

} // namespace

extern const FamiliaCredito EstornosIPI{.formas = formas, .regras = regras, .verificacoes = verificacoes,
                                        .impressas = impressas};
