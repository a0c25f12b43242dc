/*
 * Lays out and checks the header for contributions to be refunded or offset, in three variants: a
 * company, a person asking for an amount, and a person whose credit is computed like a company's.
 * CreditoContribuicaoPrevidenciaria picks the panels, and
 * Verifica_Ficha_Credito_Contribuicao_Previdenciaria takes a matching path through the rule
 * tables. Both the form and the rules use the same small predicates, so a field is demanded under
 * the condition that shows it. The amounts are measured against sums over the document's slips and
 * withheld contributions, once in total and once within five years.
 */
#include "entry/condicoes.h"
#include "framework/mensagens.h"
#include "previdencia.h"
#include "regras_comuns.h"
#include "verification/pendencias.h"

// The header of contributions paid unduly (115). A company has a credit, a person asks for an amount.

namespace {

bool temGPS() { return ExisteRegistro(u"CONTRIB_PREV_GPS"_s, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}); }

// When a person is asked for more: in the form, and by the rules
template <Coluna codigo> constexpr auto Justificativa = Um<"Co_Justificativa_Pedido", codigo>;
// Each predicate both shows a field in valoresDaPessoa and switches on its rules in pedido, so a
// changed code takes effect in both places.
constexpr auto comBeneficio = Justificativa<"02">, comEspecificacao = Justificativa<"08">;
constexpr auto domestico = Um<"Co_Categoria_Segurado", "02">;

// What the category allows
QList<Opcao> justificativas(const Row &row)
{
    const QString category = row.text("Co_Categoria_Segurado");
    // One code is taken off the list: 03 for a category without slips, or 04 when the category
    // itself is 04.
    return OpcoesCombo(u"CB_JUSTIFICATIVA_PEDIDO"_s, u"Co_Justificativa_Pedido <> ?"_s,
                       {SemGPS(category) ? u"03"_s : category == u"04" ? category : u""_s});
}

void mudaCategoria(CabecalhoCredito &form)
{
    // Slips already entered would contradict a category that has none, so the choice is undone
    // with the stored category and the user is told why. The rule gpsDeOutraCategoria repeats this
    // test for data that did not pass through the form.
    if (!SemGPS(form.dados().rows().text("Co_Categoria_Segurado")) || !temGPS())
        return;
    form.poe("Co_Categoria_Segurado", CategoriaDoSegurado());
    MostraMensagem(u"1150030"_s, MessageBox::Information);
}

Falha beneficioErrado(const Field &campo, const FichaForm &)
{
    // An empty code means that the number is accepted.
    return {.codigo = ValidaNumeroBeneficio(campo.value().toString()) ? QString() : u"1150020"_s};
}
Falha empregadoErrado(const Field &campo, const FichaForm &)
{
    const QString number = campo.value().toString();
    // Validity comes first; a valid number is then refused if it is the declarer's own, since
    // employer and employee must be different people.
    return {.codigo = !ValidaCPF(number) ? u"1150025"_s : number == gDeclaracao.Nu_CPF_CNPJ ? u"1150300"_s : QString()};
}

const Painel contato{"fraContato", "Informações do Requerente para contato", {
    {.coluna = "Nu_DDD_Requerente", .rotulo = "DDD", .formato = "999"},
    {.coluna = "Nu_Telefone_Requerente", .rotulo = "Telefone", .formato = "999999999"}}};

// The fields depend on each other in a chain: the category opens the justification, and this opens
// either the benefit number or the free text. Separately, category 02 opens the question about the
// domestic employer, and its answer 1 opens the CPF of the employee.
std::vector<Painel> valoresDaPessoa()
{
    return {
        {"PicCPIM_PF", "Pedido", {
            Campo{.tipo = Combo, .coluna = "Co_Categoria_Segurado", .rotulo = "Categoria do Segurado",
                  .fonte = "CB_CATEGORIA_SEGURADO"},
            Campo{.tipo = Combo, .coluna = "Co_Justificativa_Pedido", .rotulo = "Justificativa do Pedido"}
                .quando(Nao<SemCodigo<"Co_Categoria_Segurado">>).por(Textos<"Co_Categoria_Segurado">)
                .comecaCom(Fixo<"00">).comOpcoes(justificativas),
            Campo{.coluna = "Nu_Beneficio_Segurado", .rotulo = "Número do Benefício", .formato = "999\\.999\\.999\\-9"}
                .conferido(beneficioErrado).quando(comBeneficio),
            Campo{.tipo = Livre, .coluna = "No_Esp_Pedido_Demais_Situacoes",
                  .rotulo = "Especificação da Justificativa do Pedido \"Demais Situações\""}
                .quando(comEspecificacao),
            Campo{.tipo = Combo, .coluna = "In_Empregador_Domestico",
                  .rotulo = "O Requerente é o empregador doméstico?", .fonte = "CB_EMPREGADOR_DOMESTICO"}
                .quando(domestico).comecaCom(Fixo<"2">),
            Campo{.coluna = "Nu_CPF_Empregado", .rotulo = "CPF do Empregado", .formato = MascaraCPF}
                .conferido(empregadoErrado).quando(Um<"In_Empregador_Domestico", "1">),
            Campo{.tipo = Valor, .coluna = "Va_Pedido_Restituicao_PF", .rotulo = "Valor do Pedido de Restituição"}}},
        contato,
        // Comes and goes with the category, so nothing stands below it.
        {.nome = "lbl1150010", .existe = Nao<Um<"Co_Categoria_Segurado", "00 03">>,
         .aviso = TextoMensagem(u"1150010"_s)}};
}

// Only the initial amount is typed. The other two are closed, and Calculo::disponivel() computes
// the part used in compensations.
std::vector<Painel> valoresComCEI()
{
    return {{"PicCPIM_PFE", "Valores do Crédito", {
                {.tipo = Valor, .coluna = "Va_Orig_Cred_Inicial", .rotulo = "Valor Original do Crédito Inicial"},
                Campo{.tipo = Valor, .coluna = "Va_Orig_Cred_Utilizado_Comp",
                      .rotulo = "Valor Original do Crédito Utilizado em Compensações"}.fechado(),
                Campo{.tipo = Valor, .coluna = "Va_Pedido_ou_Utilizado_PJ",
                      .rotulo = "Valor do Pedido de Restituição"}.fechado()}},
            contato};
}

// ---- Verification ----

// Contributions of the document, those of the slips and those that were withheld, since a day YYYYMMDD;
// of the slips also until one
Money recolhido(const QString &desde = {}, const QString &ate = u"9"_s)
{
    // Dates are compared as text in the order year, month, day. The default upper bound "9" sorts
    // after every date of the years 1000 to 8999, so it leaves the period open.
    return SomaCampoTabela(u"CONTRIB_PREV_GPS"_s, u"Va_Total_GPS"_s,
                           u"Id_Declaracao = ? AND Da_Arrecadacao_Inv BETWEEN ? AND ?"_s,
                           {gDeclaracao.Id_Declaracao, desde, ate});
}
Money descontado(const QString &desde = {})
{
    // The due date is stored as day, month, year, so the query rebuilds it before comparing:
    // 20012021 becomes 20210120.
    return SomaCampoTabela(u"CONTRIB_PREV_CONTRIBUICOES_DESCONTADAS"_s, u"Va_Contribuicao_Descontada"_s,
                           u"Id_Declaracao = ? AND substr(Da_Vencimento_Competencia, 5) || "
                           "substr(Da_Vencimento_Competencia, 3, 2) || substr(Da_Vencimento_Competencia, 1, 2) >= ?"_s,
                           {gDeclaracao.Id_Declaracao, desde});
}
// Of them, what can still be claimed
Money CalculaCreditoOriginalContribPrev()
{
    // Subtracting 50000 from YYYYMMDD goes back five years: 20230615 becomes 20180615. From
    // 20240229 it gives 20190229, which is no real day but still sorts correctly between 28
    // February and 1 March. If the day is empty, the result is "-50000", which sorts before any
    // digit and leaves the start open too.
    const QString day = InverteData(gDeclaracao.dataReferencia()), first = QString::number(day.toInt() - 50000);
    // The number of the rectified document, which tells the day, may not be typed yet.
    return recolhido(first, day.size() == 8 ? day : u"9"_s) + (PedidoDePessoa() ? descontado(first) : Money());
}

bool semCategoria(const Row &row) { return SemCodigo<"Co_Categoria_Segurado">(row); }
bool gpsDeOutraCategoria(const Row &row) { return SemGPS(row.text("Co_Categoria_Segurado")) && temGPS(); }
bool empregadorNaoInformado(const Row &row)
{
    return domestico(row) && !Um<"In_Empregador_Domestico", "0 1">(row);
}
bool beneficioInvalido(const Row &row) { return !ValidaNumeroBeneficio(row.text("Nu_Beneficio_Segurado")); }
template <int menos, int mais> bool Tamanho(const Row &row)
{
    // Both bounds are allowed lengths: Tamanho<3, 999> accepts 3 and 999 characters and fires at 2
    // or 1000.
    const qsizetype size = row.text("No_Esp_Pedido_Demais_Situacoes").size();
    return size < menos || size > mais;
}
bool pedidoMaiorQueRecolhido(const Row &row)
{
    // Compares with everything paid, whatever its age; the five-year limit has its own codes in
    // prazoDoPedido.
    return row.money("Va_Pedido_Restituicao_PF") > recolhido() + descontado();
}
// Justifications 03 and 04 are questioned when the request equals the full claimable amount to the
// cent; one cent less does not match.
bool pedeTudo(const Row &row) { return row.money("Va_Pedido_Restituicao_PF") == CalculaCreditoOriginalContribPrev(); }
// For the free text and the benefit number, the test for an empty field stands before the tests of
// its content, so a blank field is first reported as missing.
constexpr Regra pedido[] = {
    {"1150030", gpsDeOutraCategoria, "Co_Categoria_Segurado"},
    {"1150010", Nao<Um<"Co_Categoria_Segurado", "03">>, "Co_Categoria_Segurado", Prossegue},
    {"1150110", semCategoria, "Co_Categoria_Segurado"},
    {"1150260", empregadorNaoInformado, "In_Empregador_Domestico"},
    {"1150120", SemCodigo<"Co_Justificativa_Pedido">, "Co_Justificativa_Pedido"},
    {"1150130", Todas<comEspecificacao, Vazio<"No_Esp_Pedido_Demais_Situacoes">>, "No_Esp_Pedido_Demais_Situacoes"},
    {"1150140", Todas<comEspecificacao, Tamanho<3, 999>>, "No_Esp_Pedido_Demais_Situacoes"},
    {"1150145", Todas<comEspecificacao, Tamanho<0, 235>>, "No_Esp_Pedido_Demais_Situacoes"},
    {"1150150", Todas<comEspecificacao, NomeSoNumeros<"No_Esp_Pedido_Demais_Situacoes", SemBrancos>>,
     "No_Esp_Pedido_Demais_Situacoes"},
    {"1150180", Todas<comBeneficio, Vazio<"Nu_Beneficio_Segurado">>, "Nu_Beneficio_Segurado", Prossegue},
    {"1150020", Todas<comBeneficio, beneficioInvalido>, "Nu_Beneficio_Segurado"},
    {"1150160", Zerado<"Va_Pedido_Restituicao_PF">, "Va_Pedido_Restituicao_PF"},
    {"1150170", pedidoMaiorQueRecolhido, "Va_Pedido_Restituicao_PF"},
    {"1150175", Todas<Justificativa<"03 04">, pedeTudo>, "Va_Pedido_Restituicao_PF", Prossegue},
};

// With 1000.00 paid, of which 600.00 within five years, a request of 800.00 passes
// pedidoMaiorQueRecolhido and fails here.
template <Coluna valor> bool ForaDoPrazo(const Row &row)
{
    return CalculaCreditoOriginalContribPrev() < row.money(valor.nome);
}
// Documents that rectify an older one are held to other rules.
bool retifica(const Row &) { return gDeclaracao.retificadora(); }
bool ate2010(const Row &) { return Anterior(gDeclaracao.dataRetificado(), u"01012011"_s); }
bool depoisDe2010(const Row &) { return Posterior(gDeclaracao.dataRetificado(), u"01012011"_s); }
constexpr auto pedidoForaDoPrazo = ForaDoPrazo<"Va_Pedido_Restituicao_PF">;
constexpr auto creditoForaDoPrazo = ForaDoPrazo<"Va_Orig_Cred_Inicial">;
// The conditions exclude each other, so a request beyond the limit is reported under one code: for
// a new document, or for a rectifying one according to the date of the document it replaces.
constexpr Regra prazoDoPedido[] = {
    {"1150270", Todas<Nao<retifica>, pedidoForaDoPrazo>, "Va_Pedido_Restituicao_PF"},
    {"1150290", Todas<retifica, depoisDe2010, pedidoForaDoPrazo>, "Va_Pedido_Restituicao_PF"},
    {"1150280", Todas<retifica, Nao<depoisDe2010>, pedidoForaDoPrazo>, "Va_Pedido_Restituicao_PF"},
};
// The same division for an initial credit, applied when the credit was not used before and its
// amount is therefore not typed as a remainder.
constexpr Regra prazoDoCredito[] = {
    {"1150190", Todas<Nao<retifica>, creditoForaDoPrazo>, "Va_Orig_Cred_Inicial"},
    {"1150200", Todas<retifica, ate2010, creditoForaDoPrazo>, "Va_Orig_Cred_Inicial"},
    {"1150210", Todas<retifica, Nao<ate2010>, creditoForaDoPrazo>, "Va_Orig_Cred_Inicial"},
};

// An empty number passes, because the pair rules in telefone deal with a missing half. Five digits
// fire, six are accepted.
bool telefoneCurto(const Row &row)
{
    return !Vazio<"Nu_Telefone_Requerente">(row) && row.text("Nu_Telefone_Requerente").size() < 6;
}
// Area code and number must come together: leaving out both is accepted, giving one without the
// other is not.
constexpr Regra telefone[] = {
    {"1150230", [](const Row &row) { return row.text("Nu_DDD_Requerente").size() == 1; }, "Nu_DDD_Requerente"},
    {"1150250", telefoneCurto, "Nu_Telefone_Requerente"},
    {"1150220", Todas<Vazio<"Nu_DDD_Requerente">, Nao<Vazio<"Nu_Telefone_Requerente">>>, "Nu_DDD_Requerente"},
    {"1150240", Todas<Vazio<"Nu_Telefone_Requerente">, Nao<Vazio<"Nu_DDD_Requerente">>>, "Nu_Telefone_Requerente"},
};

constexpr auto semProcesso = Nao<Se<&TipoCredito::emProcesso>>;
// Leaves an empty CPF alone, because the field is shown only to a domestic employer.
bool cpfInvalido(const Row &row) { return !Vazio<"Nu_CPF_Empregado">(row) && !ValidaCPF(row.text("Nu_CPF_Empregado")); }
bool cpfProprio(const Row &row) { return row.text("Nu_CPF_Empregado") == gDeclaracao.Nu_CPF_CNPJ; }
constexpr Regra identificacao[] = {
    {"0009030", Todas<semProcesso, SemCompetencia<"In_Ano_Competencia", "In_Mes_Competencia">>, SemCampo, Prossegue},
    {"1150025", cpfInvalido, "Nu_CPF_Empregado"},
    {"1150300", cpfProprio, "Nu_CPF_Empregado"},
};

// What the slips show and the compensations before leave of it
bool recolhidoMenos(const Row &row) { return recolhido() < row.money("Va_Orig_Cred_Inicial"); }
// The remainder is read where Calculo::disponivel() puts it: for a person it fills the requested
// amount and not the available one.
Money resto(const Row &row)
{
    return row.money(gDeclaracao.pessoaJuridica() ? "Va_Orig_Cred_Disp_Restituicao" : "Va_Pedido_ou_Utilizado_PJ");
}
// In a split an empty remainder is no failure by itself; the share of the successor counts, and
// the next rule tests it through Va_Credito.
bool nadaResta(const Row &row) { return !gCredito.deCisao() && resto(row).isZero(); }
// In a split a negative remainder is reported only if the resulting credit is negative as well.
bool usadoDemais(const Row &row)
{
    return resto(row) < Money() && (!gCredito.deCisao() || row.money("Va_Credito") < Money());
}
bool sucessoraUsouDemais(const Row &row) { return gCredito.deCisao() && row.money("Va_Credito") < Money(); }
constexpr Regra inicial[] = {
    {"1150040", Zerado<"Va_Orig_Cred_Inicial">, "Va_Orig_Cred_Inicial"},
    {"1150050", recolhidoMenos, "Va_Orig_Cred_Inicial"},
};
// The last two rules point at offsets left at zero, which can be correct, and so carry Prossegue;
// the rules before them describe amounts that cannot stand.
constexpr Regra restante[] = {
    {"1150060", nadaResta, "Va_Orig_Cred_Utilizado_Comp"},
    {"1150055", Todas<Cisao, Zerado<"Va_Credito">>, "Va_Orig_Cred_Utilizado_Comp"},
    {"1150100", usadoDemais, "Va_Orig_Cred_Utilizado_Comp"},
    {"1150090", sucessoraUsouDemais, "Va_Orig_Cred_Utilizado_Comp_Sucessora"},
    {"1150070", Zerado<"Va_Orig_Cred_Utilizado_Comp">, "Va_Orig_Cred_Utilizado_Comp", Prossegue},
    {"1150080", Todas<Cisao, Zerado<"Va_Orig_Cred_Utilizado_Comp_Sucessora">>, "Va_Orig_Cred_Utilizado_Comp_Sucessora",
     Prossegue},
};

} // namespace

void Verifica_Ficha_Credito_Contribuicao_Previdenciaria(const QString &ficha)
{
    const Pendencia place{.ficha = ficha};
    // Has to run before the row is read, because the rules compare the amounts that it stores.
    const bool withinLimits = CalculaCreditoDeCompetencia();
    Query row = LinhasDaFicha(ficha);
    if (!row.next())
        return;
    // The names cover the different header variants: the request of a person, the typed initial
    // credit and the credit of a company. The remaining rules are skipped, since an amount that
    // did not fit was stored as zero.
    if (!withinLimits)
        return GravaPendencia({.ficha = ficha, .codigo = u"0005500"_s},
                              "Va_Pedido_Restituicao_PF Va_Orig_Cred_Inicial Va_Credito");
    GravaFalhas(identificacao, row, place);
    // The order of the branches matters: a person's request is judged by its own tables, a credit
    // used before by its typed amounts, and only the rest by the slips. In that last branch, a
    // missing initial credit, or one above the slips, stops the checks of remainder and time
    // limit, which are derived from it.
    if (PedidoDePessoa()) {
        GravaFalhas(pedido, row, place);
        GravaFalhas(prazoDoPedido, row, place);
    } else if (gCredito.usadoAntes()) {
        VerificaCreditoInformadoAntes(ficha, row);
    } else if (!GravaFalhas(inicial, row, place)) {
        GravaFalhas(restante, row, place);
        GravaFalhas(prazoDoCredito, row, place);
    }
    // Runs after every branch above, even if failures were found. Persons have the contact panel
    // in both of their variants, so the telephone rules apply to them and not to companies.
    if (gDeclaracao.pessoaJuridica())
        VerificaUtilizacao(ficha, row);
    else
        GravaFalhas(telefone, row, place);
}

TipoCabecalho CreditoContribuicaoPrevidenciaria()
{
    // PedidoDePessoa() must be asked first: a person for whom it is false falls through to the
    // panels with an initial credit.
    TipoCabecalho header = {
        .origem = OrigemDoCredito(),
        .valores = PedidoDePessoa() ? valoresDaPessoa() : gDeclaracao.pessoaJuridica() ? ValoresDaEmpresa("PicCPIM_PJ")
                                                                               : valoresComCEI(),
        .digitadoEm = {{"Va_", u"118"_s}}};
    // Only the panels of a person's request contain the category, so the handler is registered for
    // them alone.
    if (PedidoDePessoa())
        header.aoDigitar = {{"Co_Categoria_Segurado", mudaCategoria}};
    return header;
}
