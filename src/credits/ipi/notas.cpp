#include "escrituracao.h"

#include "entry/condicoes.h"
#include "framework/forms/criticas.h"
#include "verification/pendencias.h"

// Invoices that gave a credit: of the quarter's purchases (013), and of earlier ones whose credit was entered late,
// with credits that have no invoice (015).

namespace {

// ---- Operations ----

// The table of codes follows the day on which the goods came in.
QString tabelaDaEntrada(const Row &row) { return TabelaCFOP(TrimestreDaData(row.text("Da_Entrada"))); }

QString nome(const Row &cfop) { return cfop.text("Co_CFOP") + u" - "_s + cfop.text("No_CFOP"); }
QString nomeCFOP(const Row &row)
{
    Query cfop(u"SELECT * FROM %1 WHERE Co_CFOP = ?"_s.arg(tabelaDaEntrada(row)), {row.text("Co_CFOP")});
    return cfop.next() ? nome(cfop) : QString();
}
QList<Opcao> entradas(const QString &tabela)
{
    QList<Opcao> options;
    for (Query row(u"SELECT * FROM %1 WHERE In_Entrada_Saida = '1' ORDER BY Co_CFOP"_s.arg(tabela)); row.next();)
        options.append({row.text("Co_CFOP"), nome(row)});
    return options;
}
// The operations of the day that is typed
QList<Opcao> entradasDoDia(const Row &row)
{
    return ValidaData(row.text("Da_Entrada")) ? entradas(tabelaDaEntrada(row)) : QList<Opcao>();
}
QList<Opcao> entradasDoTrimestre() { return entradas(TabelaCFOP()); }

QString codigoCFOP(const QVariant &value)
{
    const QString code = value.toString();
    return code.isEmpty() ? code : code.left(1) + u'.' + code.mid(1);
}

// ---- Fields ----

Campo data(const char *nome, const char *coluna, const char *rotulo)
{
    return Campo{nome, Data, coluna, rotulo}.conferido(DaData<Critica_Data>, DaData<Critica_Data_Referencia>);
}

Painel notaFiscal(QList<Opcao> (*operacoes)(const Row &) = nullptr)
{
    return {"fraNota", "Nota Fiscal", {
        Campo{"TDBMNu_CNPJ_Emitente", Mascara, "Nu_CNPJ_Emitente", "CNPJ do Emitente", MascaraCNPJ}
            .conferido(DoValor<Critica_CNPJ>),
        {"TDBMNu_Nota_Fiscal", Mascara, "Nu_Nota_Fiscal", "Nº da Nota Fiscal", "999999999"},
        {"TDBMNu_Serie", Livre, "Nu_Serie", "Série / Subsérie"},
        data("TDBMDa_Emissao", "Da_Emissao", "Data de Emissão"),
        data("TDBMDa_Entrada", "Da_Entrada", "Data de Entrada"),
        Campo{"cboCo_CFOP", Combo, "Co_CFOP", "CFOP"}.comOpcoes(entradasDoTrimestre).comOpcoes(operacoes)
            .comLargura(50),
        {"TDBNVa_Total", Valor, "Va_Total", "Valor Total"},
        {"TDBNVa_IPI_Destacado", Valor, "Va_IPI_Destacado", "Valor do IPI Destacado"}}};
}
const Campo creditado{"TDBNVa_RAIPI", Valor, "Va_RAIPI", "Valor do IPI Creditado no Livro RAIPI"};

ListaDetalhe NotasEntrada()
{
    Painel invoice = notaFiscal();
    invoice.campos.push_back(creditado);
    return {
        .paineis = {invoice},
        .totais = {"Va_IPI_Destacado", "Va_RAIPI"},
        .colunas = {{"Nu_CNPJ_Emitente"}, {"Nu_Nota_Fiscal"}, {"Nu_Serie"}, {"Da_Emissao"}, {"Da_Entrada"},
                    {"Co_CFOP", u"CFOP"_s, codigoCFOP}, {"Va_IPI_Destacado"}, {"Va_RAIPI"}},
        .ordem = "Da_Entrada_Inv", .limite = 99999, .primeiro = "Nu_CNPJ_Emitente",
        .identificacao = IdentificacaoCreditoIPI()};
}

constexpr Coluna fim = "_Escrituracao";

ListaDetalhe NotasExtemporaneas()
{
    // Credits without an invoice can be told since October 2008.
    const char *kinds = TrimestreCreditoIPI() > 20083 ? "" : "Co_Especie_Credito <> '03'";
    return {
        .paineis = {{"fraEspecie", "", {
                        {"cboCo_Especie_Credito", Combo, "Co_Especie_Credito", "Espécie de Crédito", "",
                         "CB_ESPECIE_CREDITO", kinds}, creditado}},
                    EscritoNoTrimestre<fim>("Período de Escrituração do Crédito"), notaFiscal(entradasDoDia)},
        .totais = {"Va_IPI_Destacado", "Va_RAIPI"},
        .colunas = {{"No_Especie_Credito", u"Espécie de Crédito"_s}, {"Nu_CNPJ_Emitente"}, {"Nu_Nota_Fiscal"},
                    {"Da_Entrada"}, {"No_Periodo", u"Período de Escrituração do Crédito"_s}, {"Va_IPI_Destacado"},
                    {"Va_RAIPI"}},
        .ordem = "Co_Especie_Credito, Da_Entrada_Inv", .limite = 99999, .primeiro = "Co_Especie_Credito",
        .identificacao = IdentificacaoCreditoIPI(),
        .prepara = PreparaNoTrimestre<fim>};
}

constexpr FormaPorNome formas[] = {
    {"frmIPINotasFiscaisEntrada", Lista<NotasEntrada>},
    {"frmIPINotasFiscaisCreditosExtemporaneos", Lista<NotasExtemporaneas>},
};

// ---- Rules ----

bool entraAntes(const Row &row) { return Anterior(row.text("Da_Entrada"), row.text("Da_Emissao")); }
bool outroTrimestre(const Row &row) { return TrimestreDaData(row.text("Da_Entrada")) != TrimestreCreditoIPI(); }
template <Coluna parte> bool acimaDoTotal(const Row &row) { return row.money(parte.nome) > row.money("Va_Total"); }
bool cfopDesconhecido(const Row &row) { return !ExisteCFOP(row.text("Co_CFOP"), tabelaDaEntrada(row), u"1"_s); }

constexpr auto emitente = std::to_array<Regra>({
    {"0130010|0150020", Vazio<"Nu_CNPJ_Emitente">, "Nu_CNPJ_Emitente"},
    {"0130020|0150030", CnpjInvalido<"Nu_CNPJ_Emitente">, "Nu_CNPJ_Emitente"},
    {"0130030|0150040", Vazio<"Nu_Nota_Fiscal">, "Nu_Nota_Fiscal"},
    {"0130050|0150060", Vazio<"Da_Emissao">, "Da_Emissao"},
    {"0130060|0150070", DataInvalida<"Da_Emissao">, "Da_Emissao"},
    {"0130070|0150080", Vazio<"Da_Entrada">, "Da_Entrada"},
    {"0130080|0150090", DataInvalida<"Da_Entrada">, "Da_Entrada"},
    {"0130090|9013030|0150100|9015030", entraAntes, "Da_Entrada"},
});
constexpr auto valores = std::to_array<Regra>({
    {"0130110|0150110", SemCodigo<"Co_CFOP">, "Co_CFOP"},
    {"0130130|9013040|0150130|9015040", Zerado<"Va_Total">, "Va_Total"},
    {"0130140|9013060|0150140|9015060", Zerado<"Va_RAIPI">, "Va_RAIPI"},
    {"0130150|9013070|0150150|9015070", acimaDoTotal<"Va_IPI_Destacado">, "Va_IPI_Destacado"},
    {"0130160|9013080|0150160|9015080", acimaDoTotal<"Va_RAIPI">, "Va_RAIPI"},
    AoImportar({"9013050|9015050", cfopDesconhecido, "Co_CFOP"}),
});
constexpr auto notaDoTrimestre = Junta(emitente, std::to_array<Regra>({
    {"0130100|9013110", outroTrimestre, "Da_Entrada"},
}), valores);

constexpr auto semPeriodo = SemPeriodo<fim>, extemporaneo = Um<"Co_Especie_Credito", "01">,
    semNota = Um<"Co_Especie_Credito", "03">;
constexpr auto dadosDaNota = Nao<Todas<
    Vazio<"Nu_CNPJ_Emitente">, Vazio<"Nu_Nota_Fiscal">, Vazio<"Nu_Serie">, Vazio<"Da_Emissao">, Vazio<"Da_Entrada">,
    Vazio<"Co_CFOP">, Zerado<"Va_Total">, Zerado<"Va_IPI_Destacado">>>;

// First day of the period in which the credit was entered
QString inicio(const Row &row) { return InverteData(InicioPeriodo(PeriodoDaLinha<fim>(row)), 1); }
bool escritoAntes(const Row &row) { return !Posterior(inicio(row), row.text("Da_Entrada")); }
template <Coluna desde> bool maisDeCincoAnos(const Row &row)
{
    return ComparaPrazoAnos(inicio(row), row.text(desde.nome), 5) == MaisQueOPrazo;
}

constexpr auto credito = Junta(std::to_array<Regra>({
    {"0150010", SemCodigo<"Co_Especie_Credito">, "Co_Especie_Credito"},
    {"0150200|9015060", Todas<Nao<extemporaneo>, Zerado<"Va_RAIPI">>, "Va_RAIPI"},
    {"0150210", Todas<Nao<extemporaneo>, semPeriodo>, "In_Mes_Escrituracao"},
    {"0150220|9015150", Todas<semNota, dadosDaNota>, "Va_RAIPI"},
    Encerra(Nao<extemporaneo>),
}), emitente, valores, std::to_array<Regra>({
    {"0150170", semPeriodo, "In_Mes_Escrituracao"},
    {"0150175|9015130", escritoAntes, "In_Mes_Escrituracao"},
    Quando(Digitando | Verificando, {"0150180", maisDeCincoAnos<"Da_Entrada">, "In_Mes_Escrituracao"}),
    AoImportar({"9015140", maisDeCincoAnos<"Da_Emissao">, "Da_Emissao"}),
}));

// The form offers only the periods that the credit has.
bool foraDoTrimestre(const Row &row)
{
    return row.text("In_Ano_Escrituracao") != gCredito.IPI.In_Ano_Apuracao
        || TrimestreDoMes(row.text("In_Mes_Escrituracao")) != gCredito.IPI.In_Trimestre_Apuracao;
}
template <int tipo> bool apuracao(const Row &) { return RetornaPeriodicidadeIPI() == tipo; }
constexpr auto emPartes = Nao<SemCodigo<"In_Decendio_Escrituracao">>;
constexpr auto periodo = Junta(std::to_array<Regra>({EscritoNoLivro<fim>}), Quando(Importando, std::to_array<Regra>({
    {"9015020", foraDoTrimestre, "In_Mes_Escrituracao"},
    {"9015160", [](const Row &row) { return semNota(row) && TrimestreCreditoIPI() <= 20083; }, "Co_Especie_Credito"},
    {"9015110", Todas<apuracao<2>, Um<"In_Decendio_Escrituracao", "3">>, "In_Decendio_Escrituracao"},
    {"9015105", NoPeriodo<fim, ParteDesdeMaio2009>, "In_Decendio_Escrituracao"},
    {"9015120", Todas<apuracao<3>, emPartes>, "In_Decendio_Escrituracao"},
})));

// Judged whatever else is wrong with a row
bool foraDaVigencia(const Row &row)
{
    const QString day = row.text("Da_Entrada_Inv");
    return TrimestreCreditoIPI() > 20092 && !day.isEmpty() && CFOPForaDaVigencia(row.text("Co_CFOP"), day, day);
}
QStringList cfop(const Row &row) { return {row.text("Co_CFOP")}; }
bool emissaoAntiga(const Row &row)
{
    return !DataInvalida<"Da_Emissao">(row) && !Posterior(row.text("Da_Emissao"), u"01011980"_s);
}
constexpr Regra vigencia[] = {
    AoVerificar({"0130180|0150260", foraDaVigencia, "Co_CFOP", MessageBox::Error, cfop}),
};
constexpr Regra antiga[] = {AoVerificar({"0005510", emissaoAntiga, "Da_Emissao"})};

constexpr RegrasFicha regras[] = {
    {"013", notaDoTrimestre}, {"015", credito}, {"015", periodo}, {"013 015", vigencia}, {"013", antiga},
};

// ---- Checks ----

// What the invoices give by operation, in each period that a book may have
QHash<QString, Money> somasPorPeriodo()
{
    QHash<QString, Money> sums;
    Query row(u"SELECT Co_CFOP, Da_Entrada, sum(Va_RAIPI) AS Va_RAIPI FROM IPI_NF_ENTRADA_AQUISICAO "
              "WHERE Id_Declaracao = ? GROUP BY Co_CFOP, Da_Entrada"_s, {gDeclaracao.Id_Declaracao});
    while (row.next()) {
        const QString day = row.text("Da_Entrada");
        for (const QString &period : {InverteData(day).left(6) + u'0', PeriodoDecendioDaData(day),
                                      PeriodoQuinzenaDaData(day)})
            sums[period + row.text("Co_CFOP")] += row.money("Va_RAIPI");
    }
    return sums;
}

// Each line of the book of entries needs invoices of at least its tax.
void comparaComLivro(const QString &ficha)
{
    const QHash<QString, Money> sums = somasPorPeriodo();
    for (Query row(u"SELECT * FROM IPI_LIVRO_ENTRADAS WHERE Id_Declaracao = ? AND Va_IPI_Creditado <> 0 "
                   "ORDER BY In_Ano, In_Mes, In_Decendio, Co_CFOP"_s, {gDeclaracao.Id_Declaracao}); row.next();) {
        const QString code = row.text("Co_CFOP");
        if (sums.isEmpty())
            return GravaPendencia({.ficha = ficha, .codigo = u"0130165"_s}, NovaLinha);
        const QString line = PeriodoDaLinha<"">(row) + code;
        const Money sum = sums.value(line), booked = row.money("Va_IPI_Creditado");
        if (sum < booked || !sums.contains(line))
            GravaPendencia({.ficha = ficha, .codigo = sums.contains(line) ? u"0130170"_s : u"0130168"_s,
                            .local = MontaTextoPeriodoIPI(row) + u" - CFOP: "_s + code, .formato = u"01"_s,
                            .valores = {sum.toString(), booked.toString()}}, NovaLinha);
    }
}

// An invoice may stand in several rows, one for each operation, and a part of its credit may have been entered late. In
// all it gives no more than the tax that it shows, once for each operation. Goods from traders show none. Not everybody
// types the series.
void comparaComNotas()
{
    const QString invoice = u"Nu_CNPJ_Emitente, Numero, Da_Emissao"_s,
        columns = u"Id_Sequencia, N, Nu_Nota_Fiscal, Nu_CNPJ_Emitente, ltrim(Nu_Nota_Fiscal, '0') AS Numero, "
            "Da_Emissao, Co_CFOP, CAST(round(Va_RAIPI * 10000) AS INTEGER) AS Credito, "
            "CAST(round(iif(Va_IPI_Destacado, Va_IPI_Destacado, Va_RAIPI) * 10000) AS INTEGER) AS Imposto"_s;
    for (Query row(u"SELECT Ficha, max(Id_Sequencia) AS Id_Sequencia, N, Nu_Nota_Fiscal, sum(Credito) AS Credito, "
                   "sum(Imposto) AS Imposto FROM ("
                   "SELECT Ficha, max(Id_Sequencia) AS Id_Sequencia, N, Nu_Nota_Fiscal, %1, sum(Credito) AS Credito, "
                   "Imposto FROM ("
                   "SELECT '013' AS Ficha, %2 FROM IPI_NF_ENTRADA_AQUISICAO WHERE Id_Declaracao = ?1 UNION ALL "
                   "SELECT '015', %2 FROM IPI_NF_EXTEMPORANEOS WHERE Id_Declaracao = ?1 AND Nu_Nota_Fiscal <> '') "
                   "GROUP BY %1, Co_CFOP, Imposto) "
                   "GROUP BY %1 HAVING sum(Credito) > sum(Imposto)"_s.arg(invoice, columns),
                   {gDeclaracao.Id_Declaracao});
         row.next();) {
        Pendencia place = LugarDaLinha(u"02"_s, row.text("Ficha"), row);
        place.codigo = u"0130190"_s;
        place.valores = {row.text("Nu_Nota_Fiscal"), Money::fromUnits(row.integer("Credito")).toString(),
                         Money::fromUnits(row.integer("Imposto")).toString()};
        GravaPendencia(place, "Va_RAIPI");
    }
}

void Verifica_Ficha_NF_Entrada_IPI(const QString &ficha)
{
    VerificaLinhas(ficha);
    comparaComNotas();
    if (SomaAcimaDoLimite(ficha, "Va_RAIPI"))
        GravaPendencia({.ficha = ficha, .codigo = u"0005500"_s}, SemCampo);
    else if (!PeriodoSemLancamentoIPI(u"011"_s))
        comparaComLivro(ficha);
}

// Late credits that came in too many calendar years before the document is sent, told once for each period
void verificaIdade(const QString &ficha)
{
    for (Query row(u"SELECT In_Ano_Escrituracao, In_Mes_Escrituracao, In_Decendio_Escrituracao, Id_Sequencia, "
                   "min(Da_Entrada_Inv) AS Da_Entrada_Inv FROM IPI_NF_EXTEMPORANEOS WHERE Id_Declaracao = ? "
                   "AND Co_Especie_Credito = '01' AND Da_Entrada_Inv <> '' GROUP BY 1, 2, 3"_s,
                   {gDeclaracao.Id_Declaracao}); row.next();)
        if (gDeclaracao.Da_Transmissao_Declaracao.mid(4).toInt() - row.text("Da_Entrada_Inv").left(4).toInt() > 5)
            GravaPendencia({.ficha = ficha, .codigo = u"0150250"_s,
                            .local = MontaTextoPeriodoIPI(row, "_Escrituracao"), .formato = u"01"_s,
                            .linha = row.integer("Id_Sequencia")}, "Da_Entrada");
}

void Verifica_Ficha_NF_Extemporaneas_IPI(const QString &ficha)
{
    VerificaLinhas(ficha);
    if (SomaAcimaDoLimite(ficha, "Va_RAIPI") || SomaAcimaDoLimite(ficha, "Va_IPI_Destacado"))
        return GravaPendencia({.ficha = ficha, .codigo = u"0005500"_s}, SemCampo);
    if (PeriodoSemLancamentoIPI(u"011"_s))
        return;
    VerificaEscrituracaoIPI(ficha);
    verificaIdade(ficha);
}

constexpr Verificacao verificacoes[] = {
    {"013", Verifica_Ficha_NF_Entrada_IPI},
    {"015", Verifica_Ficha_NF_Extemporaneas_IPI},
};

// ---- Derived columns and printed lines ----

constexpr ColunaDerivada derivadas[] = {
    {"IPI_NF_ENTRADA_AQUISICAO", "No_CFOP", nomeCFOP},
    {"IPI_NF_EXTEMPORANEOS", "No_CFOP", nomeCFOP},
    {"IPI_NF_EXTEMPORANEOS", "No_Especie_Credito",
     [](const Row &row) { return RetornaEspecieCredito(row.text("Co_Especie_Credito")); }},
};

bool extemporanea(const Row &row) { return row.has("Co_Especie_Credito"); }
constexpr LinhaImpressa nota[] = {
    {"CNPJ do Emitente: ", "Nu_CNPJ_Emitente"},
    {"N° da Nota Fiscal: ", "Nu_Nota_Fiscal"},
    ADireita("Série/Subsérie: ", "Nu_Serie"),
    {"Data de Emissão: ", "Da_Emissao"},
    ADireita("Data de Entrada: ", "Da_Entrada"),
    {"CFOP: ", "No_CFOP"},
    {"Espécie do Crédito: ", "No_Especie_Credito", extemporanea},
    {"Período de Escrituração do Crédito: ", "No_Periodo", extemporanea},
    {"Valor Total", "Va_Total"},
    {"Valor do IPI Destacado", "Va_IPI_Destacado"},
    {"Valor do IPI Creditado no Livro RAIPI", "Va_RAIPI"},
};
constexpr TotalImpresso totais[] = {
    {"Total do IPI Destacado", "Va_IPI_Destacado"},
    {"Total do IPI Creditado no Livro RAIPI", "Va_RAIPI"},
};
constexpr FichaImpressa impressas[] = {
    {.fichas = "013", .linhas = nota, .totais = totais},
    {.fichas = "015", .linhas = nota, .totais = totais},
};

} // namespace

extern const FamiliaCredito NotasIPI{.formas = formas, .regras = regras, .verificacoes = verificacoes,
                                     .derivadas = derivadas, .impressas = impressas};
