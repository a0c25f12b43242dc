#include "entry/condicoes.h"
#include "framework/forms/criticas.h"
#include "framework/mensagens.h"
#include "previdencia.h"
#include "regras_comuns.h"
#include "verification/pendencias.h"

// The payment slips of contributions paid unduly (116)

namespace {

// What is wrong with a payment code: unknown, of another tax, or used for payments under another kind of number than
// the credit's. One that the user has added serves for all.
QString codigoRecusado(const QString &codigo)
{
    // Other taxes have some of the same codes.
    Query row(u"SELECT In_Grupo_Tributo, iif(In_VSC = '1', '99', In_Identificador) AS Identificador FROM TRIBUTO "
              "WHERE substr(Co_Receita, 1, 4) = ? ORDER BY In_Grupo_Tributo <> '20'"_s, {codigo});
    if (!row.next())
        return u"1160030"_s;
    if (row.text("In_Grupo_Tributo") != u"20")
        return u"1160060"_s;
    const QString kind = row.text("Identificador");
    const bool registration = gCredito.Previdenciario.In_Rec_Efetuado_Matricula_CEI == "1"
        || gDeclaracao.Co_Tipo_Contribuinte == "03";
    const QString needed = registration ? u"03"_s : PedidoDePessoa() ? u"01"_s : u"02"_s;
    if (kind == needed || kind == u"99")
        return {};
    return registration ? u"1160160"_s : PedidoDePessoa() ? u"1160180"_s : u"1160170"_s;
}
Falha pagamentoErrado(const Field &campo, const FichaForm &)
{
    return {.codigo = codigoRecusado(campo.value().toString())};
}
Falha competenciaErrada(const Field &campo, const FichaForm &)
{
    const QString competence = campo.value().toString();
    const int month = competence.left(2).toInt(), year = competence.mid(2).toInt();
    const QString last = gDeclaracao.Da_Criacao_Declaracao.texto().right(4);
    if (competence.size() != 6)
        return {.codigo = u"1160210"_s};
    if (month < 1 || month > 13)
        return {.codigo = u"1160220"_s};
    const bool valid = year >= (PedidoDePessoa() ? 1960 : 1999) && year <= last.toInt();
    return {.codigo = valid ? QString() : PedidoDePessoa() ? u"1160230"_s : u"1160240"_s, .valores = {last}};
}
Falha arrecadacaoErrada(const Field &campo, const FichaForm &)
{
    const QString date = campo.value().toString();
    return Posterior(date, gDeclaracao.Da_Transmissao_Declaracao) ? Falha{.codigo = u"1160120"_s} : Critica_Data(date);
}

void exigeCategoria()
{
    if (PedidoDePessoa() && SoZeros(CategoriaDoSegurado()))
        throw MensagemDeRecusa(u"1160010"_s);
    if (PedidoDePessoa() && SemGPS(CategoriaDoSegurado()))
        throw MensagemDeRecusa(u"1160020"_s);
}

bool codigoErrado(const Row &row) { return !codigoRecusado(row.text("Co_Pagamento")).isEmpty(); }
QString mensagemDoCodigo(const Row &row) { return codigoRecusado(row.text("Co_Pagamento")); }
// Codes of payments that cannot be offset, each with a message of its own
QString mensagemNaoCompensavel(const Row &row)
{
    return RetornaCampo(u"CB_RECEITA_PREVIDENCIARIA_NAO_COMPENSAVEL"_s, u"Cod_Mensagem"_s,
                        u"substr(Co_Receita, 1, 4) = ?"_s, {row.text("Co_Pagamento")});
}
bool naoCompensavel(const Row &row) { return !mensagemNaoCompensavel(row).isEmpty(); }
bool outraCompetencia(const Row &row)
{
    const TipoCreditoCompetencia credit = CompetenciaDoCredito();
    return row.text("In_Competencia") != credit.In_Mes_Competencia + credit.In_Ano_Competencia;
}
bool pagaAntes(const Row &row)
{
    const QString competence = row.text("In_Competencia"), date = row.text("Da_Arrecadacao");
    return InverteData(date).left(6).toInt()
        < competence.mid(2).toInt() * 100 + std::min(competence.left(2).toInt(), 12);
}
// Since October 2015 domestic employers pay with another document, the DAE.
bool pagaEmDAE(const Row &row)
{
    const QString competence = row.text("In_Competencia");
    return Um<"Co_Pagamento", "1600 1651">(row)
        && competence.mid(2).toInt() * 100 + competence.left(2).toInt() >= 201510;
}
bool menosDe29Reais(const Row &row) { return row.money("Va_Total_GPS") < Money::fromCents(2900); }
bool outraGPS(const Row &row) { return row.integer("N") > 1; }

template <bool retificadora> bool PagaDepois(const Row &row)
{
    // A slip paid since the first document shows only in the whole list whether the credit is another one.
    return gDeclaracao.retificadora() == retificadora && (PedidoDePessoa() || !retificadora)
        && Posterior(row.text("Da_Arrecadacao"), gDeclaracao.dataReferencia());
}
template <bool retificadora> bool PagaHaMuito(const Row &row)
{
    return gDeclaracao.retificadora() == retificadora && PedidoDePessoa()
        && MaisDeCincoAnos(row.text("Da_Arrecadacao"));
}

constexpr Regra gps[] = {
    {"1160050", Vazio<"Co_Pagamento">, "Co_Pagamento"},
    {"1160030", codigoErrado, "Co_Pagamento", MessageBox::Error, nullptr, mensagemDoCodigo},
    {"1160060", naoCompensavel, "Co_Pagamento", MessageBox::Error, nullptr, mensagemNaoCompensavel},
    {"1160190", outraCompetencia, "In_Competencia"},
    {"1160080", Zerado<"Va_Total_GPS">, "Va_Total_GPS"},
    {"1160090", Vazio<"Da_Arrecadacao">, "Da_Arrecadacao"},
    {"1160040", DataInvalida<"Da_Arrecadacao">, "Da_Arrecadacao"},
    {"1160120", PagaDepois<false>, "Da_Arrecadacao"},
    {"1160140", PagaDepois<true>, "Da_Arrecadacao"},
    AoVerificar({"1160250", PagaHaMuito<false>, "Da_Arrecadacao", Prossegue}),
    AoVerificar({"1160270", PagaHaMuito<true>, "Da_Arrecadacao", Prossegue}),
    {"1160195", pagaEmDAE, "Co_Pagamento", Confirma},
    AoDigitar({"1160100", menosDe29Reais, "Va_INSS", Confirma}),
    AoDigitar({"1160110", pagaAntes, "Da_Arrecadacao", Confirma}),
    {"1160200", outraGPS, "Co_Pagamento", Confirma},
};

} // namespace

const Regras RegrasGPS = TentaTodas(gps);

void Verifica_Ficha_GPS_Contribuicao_Previdenciaria(const QString &ficha)
{
    VerificaLinhas(ficha);
    int rows = 0, old = 0, late = 0;
    for (Query row = LinhasDaFicha(ficha); row.next(); ++rows) {
        old += MaisDeCincoAnos(row.text("Da_Arrecadacao"));
        late += Posterior(row.text("Da_Arrecadacao"), gDeclaracao.dataReferencia());
    }
    const bool person = PedidoDePessoa(), rectifies = gDeclaracao.retificadora();
    QString code;
    if (rows == 0)
        code = !person ? u"1160000"_s : SemGPS(CategoriaDoSegurado()) ? QString() : u"1160005"_s;
    else if (old == rows)
        code = rectifies ? (person ? u"1160280"_s : u"1160150"_s) : person ? u"1160260"_s : u"1160130"_s;
    else if (rectifies && !person && late == rows)
        code = u"1160140"_s;
    if (!code.isEmpty())
        GravaPendencia({.ficha = ficha, .codigo = code}, rows == 0 ? NovaLinha : SemCampo);
}

ListaDetalhe ListaGPS()
{
    const auto amount = [](const char *column, const char *label) {
        return Campo{.tipo = Valor, .coluna = column, .rotulo = label};
    };
    return {
        .paineis = {
            {"fraGPS", "", {
                Campo{.coluna = "Co_Pagamento", .rotulo = "Código de Pagamento", .formato = "9999"}
                    .conferido(pagamentoErrado),
                Campo{.coluna = "In_Competencia", .rotulo = "Competência", .formato = "99\\/9999"}
                    .conferido(competenciaErrada),
                Campo{.coluna = "Nu_CNPJ_Identificador", .rotulo = "Identificador",
                      .formato = "999\\.99999\\.99\\-9;99\\.999\\.99999\\/99;99\\.999\\.999\\/9999\\-99"}.fechado(),
                Campo{.tipo = Data, .coluna = "Da_Arrecadacao", .rotulo = "Data da Arrecadação"}
                    .conferido(arrecadacaoErrada)}},
            {"fraValores", "", {
                amount("Va_INSS", "Valor do INSS"), amount("Va_Outras_Entidades", "Valor de Outras Entidades"),
                amount("Va_ATM_Multa_Juros", "Valor de ATM, Multa e Juros"),
                amount("Va_Total_GPS", "Valor Total da GPS").fechado()}}},
        .totais = {"Va_Total_GPS"}, .ordem = "Da_Arrecadacao_Inv, Co_Pagamento", .limite = 99999,
        .primeiro = "Co_Pagamento",
        .avisos = {"Deverão ser incluídas todas as GPS efetivamente recolhidas referentes à Competência informada.",
                   "ATENÇÃO: A data de arrecadação é a data do pagamento da GPS, constante na autenticação bancária. "
                   "Os demais dados informados nesta ficha devem ser copiados da(s) GPS(s) paga(s), para que a(s) "
                   "mesma(s) possa(m) ser localizada(s) nos Sistemas da VNC."},
        .antesDeIncluir = exigeCategoria,
        .prepara = [](GradeDetalhe &form) { form.poe("Nu_CNPJ_Identificador", IdentificadorDoCredito()); }};
}
