/*
 * Builds and checks the header of a social-security credit whose kind CreditoAberto() selects, so
 * one body of code serves credits with differently named columns. The panel functions decide which
 * amounts are typed and which are closed; the checks then apply rule tables to the stored row.
 * Verifica_Ficha_Credito has the amounts recalculated first, then reads the row, and stops early
 * when a limit is broken or the declarer is a person. Form and checks both branch on
 * gCredito.usadoAntes(), and those branches must stay in step: amounts are typed when it holds and
 * mostly computed otherwise.
 */
#include "credits/condicoes_credito.h"
#include "previdencia.h"
#include "regras_comuns.h"
#include "verification/pendencias.h"

namespace {

// Who holds the credit: an establishment, a worker, or an employer without a CNPJ
Campo detentor()
{
    const Campo field{.coluna = "Nu_CNPJ_CEI_Det_Cred", .rotulo = "CNPJ do Estabelecimento Detentor do Crédito",
                      .formato = MascaraCNPJ};
    // A person's number goes into the same column as a company's; only label and mask change, to
    // NIT for contributor type 02 and to CEI for the rest.
    if (gDeclaracao.pessoaJuridica())
        return field;
    const bool worker = gDeclaracao.Co_Tipo_Contribuinte == "02";
    return {.coluna = field.coluna,
            .rotulo = worker ? "Número de Identificação do Trabalhador" : "Matrícula CEI do Detentor do Crédito",
            .formato = worker ? MascaraNIT : MascaraCEI};
}

Campo valor(const Quantia &quantia, bool digitado)
{
    const Campo field{.tipo = Valor, .coluna = quantia.coluna, .rotulo = quantia.rotulo};
    return digitado ? field : field.fechado();
}

// ---- Verification ----

Money inicial(const Row &row) { return row.money(CreditoAberto().inicial.coluna); }
Money daSucessora(const Row &row) { return row.money(CreditoAberto().daSucessora.coluna); }
// After a split the credit is measured by the company's share of it.
Money referencia(const Row &row) { return gCredito.deCisao() ? daSucessora(row) : inicial(row); }
bool semInicial(const Row &row) { return inicial(row).isZero(); }
bool maisQueAParte(const Row &row) { return MaisQueAParte(inicial(row), daSucessora(row)); }
bool maisQueReferencia(const Row &row) { return referencia(row) < row.money("Va_Credito"); }
// The full reference cannot still be left if part of the credit was offset before, so equality is
// the error here.
bool nadaUsado(const Row &row)
{
    return referencia(row) == row.money("Va_Credito") && gCredito.compensadoAntes();
}
// The rule tables are constexpr while CreditoAberto() is known only at run time, so the column
// names of the different credit kinds are listed together in one string.
constexpr const char
    *inicialDe = "Va_Credito_Passivel_Reembolso Va_Credito_Passivel_Restituicao Va_Orig_Cred_Inicial",
    *sucessoraDe = "Va_Credito_Passivel_Reembolso_Sucessora Va_Credito_Passivel_Restituicao_Sucessora "
                   "Va_Orig_Cred_Sucessora";
constexpr Regra semValor[] = {
    {"1050030|1110030|1150330", semInicial, inicialDe},
    {"1050040|1110040|1150340", Zerado<"Va_Credito">, "Va_Credito"},
};
constexpr Regra informado[] = {
    {"1050050|1110050|1150350", maisQueAParte, sucessoraDe},
    {"1050060|1110060|1150360", Todas<Cisao, maisQueReferencia>, "Va_Credito"},
    {"1050070|1110070|1150370", Todas<Cisao, nadaUsado>, "Va_Credito"},
    {"1050080|1110080|1150380", maisQueReferencia, "Va_Credito"},
    {"1050070|1110090|1150390", nadaUsado, "Va_Credito"},
};

bool usaMais(const Row &row)
{
    // Tolerates a difference of up to 1.00: with an updated credit of 1000.00, a use of 1001.00
    // passes and 1001.01 fails.
    return row.money("Va_Credito_Atualizado") + Money::fromCents(100) < row.money(CreditoAberto().pedido.coluna);
}
constexpr Regra utilizacao[] = {
    {"1050090|1110100|1150400", SemSelic, "Va_Selic_Acumulada", Prossegue},
    SelicExcessiva,
    {"1050100|1110110|1150410", usaMais, "Va_Credito"},
};

// A credit that its lists make up
bool semCredito(const Row &row)
{
    // Under a split a negative credit is left to negativo, which has its own code. An amount of
    // -5.00 therefore fires here only when deCisao() is false.
    return row.money("Va_Credito") < Money() ? !gCredito.deCisao() : Zerado<"Va_Credito">(row);
}
bool semCompetencia(const Row &row)
{
    // A credit already in a process is exempt, in line with OrigemDoCredito, which then offers no
    // competence fields to fill in.
    return !gCredito.emProcesso() && SemCompetencia<"In_Ano_Competencia", "In_Mes_Competencia">(row);
}
bool negativo(const Row &row) { return row.money("Va_Credito") < Money(); }
constexpr Regra somado[] = {
    {"1050110|1110010", semCredito, "Va_Credito"},
    {"1050020|1110020", negativo, "Va_Credito"},
};

} // namespace

// The comparisons run only once both amounts exist, since against a zero they would say nothing
// useful. Returns true when an amount is missing, which lets Verifica_Ficha_Credito skip the check
// of use.
bool VerificaCreditoInformadoAntes(const QString &ficha, const Row &credito)
{
    const bool missing = GravaFalhas(semValor, credito, {.ficha = ficha});
    if (!missing)
        GravaFalhas(informado, credito, {.ficha = ficha});
    return missing;
}

void VerificaUtilizacao(const QString &ficha, const Row &credito)
{
    if (gDeclaracao.declaracaoCompensacao())
        GravaFalhas(utilizacao, credito, {.ficha = ficha});
}

void Verifica_Ficha_Credito(const QString &ficha)
{
    // Must precede the query: it rewrites amounts in the credit row, and the rules below have to
    // see the new ones.
    const bool withinLimits = CalculaCreditoDeCompetencia();
    Query row = LinhasDaFicha(ficha);
    if (!row.next())
        return;
    const auto store = [&](const QString &code, Destino campo) {
        GravaPendencia({.ficha = ficha, .codigo = code}, campo);
    };
    if (semCompetencia(row))
        store(u"0009030"_s, SemCampo);
    // An amount out of range was stored as zero, so going on could report a missing credit instead
    // of the broken limit.
    if (!withinLimits)
        return store(u"0005500"_s, "Va_Credito");
    if (!gDeclaracao.pessoaJuridica()) {
        if (row.money(CreditoAberto().pedido.coluna) <= Money())
            store(u"1050010"_s, CreditoAberto().pedido.coluna);
        return;
    }
    // A reimbursement without a credit is told what its debits use, too.
    const bool ends = gCredito.usadoAntes()
        ? VerificaCreditoInformadoAntes(ficha, row)
        : GravaFalhas(somado, row, {.ficha = ficha}) && &CreditoAberto() == &Retencao;
    if (!ends)
        VerificaUtilizacao(ficha, row);
}

Campo MesCompetencia(const char *coluna)
{
    return {.tipo = Combo, .coluna = coluna, .rotulo = "Mês da Competência", .fonte = "CB_MESCOMPETENCIA"};
}
Campo AnoCompetencia(const char *coluna)
{
    return {.tipo = Combo, .coluna = coluna, .rotulo = "Ano da Competência", .fonte = "CB_ANO"};
}

void PoeCompetencia(FichaForm &form)
{
    const TipoCreditoCompetencia credit = CompetenciaDoCredito();
    form.poe("In_Mes_Competencia", credit.In_Mes_Competencia.texto());
    form.poe("In_Ano_Competencia", credit.In_Ano_Competencia.texto());
}

std::vector<Painel> OrigemDoCredito()
{
    // A process holds all this already.
    if (gCredito.emProcesso())
        return {};
    Painel origin{"Picture2", "", {MesCompetencia(), AnoCompetencia(), detentor()}};
    if (gCredito.Previdenciario.In_Rec_Efetuado_Matricula_CEI == "1") {
        origin.campos.push_back({.tipo = Marca, .coluna = "In_Rec_Efetuado_Matricula_CEI",
                                 .rotulo = "Recolhimento Efetuado em Matrícula CEI"});
        origin.campos.push_back({.coluna = "Nu_Matricula_CEI", .rotulo = "Matrícula CEI", .formato = MascaraCEI});
    }
    return {origin};
}

std::vector<Painel> ValoresDaEmpresa(const char *painel)
{
    const CreditoDeCompetencia &credit = CreditoAberto();
    const bool typed = gCredito.usadoAntes();
    std::vector<Painel> values{{painel, "Valores do Crédito"}};
    // Refers into the first element of values, so no panel may be added to values while fields is
    // still in use; MostraUtilizacao therefore comes last.
    std::vector<Campo> &fields = values.front().campos;
    if (typed) {
        fields.push_back(valor(credit.inicial, true));
    } else {
        if (&credit == &Contribuicao)
            fields = {valor({"Va_Orig_Cred_Inicial", "Valor Original do Crédito Inicial"}, true),
                      valor({"Va_Orig_Cred_Utilizado_Comp", "Valor Original do Crédito Utilizado em Compensações"},
                            false)};
        fields.push_back(valor(credit.disponivel, false));
    }
    // In a split the share of the successor becomes the base of the credit. What the successor has
    // already offset is shown only when it is computed, because a typed share is labelled as the
    // amount after use.
    if (gCredito.deCisao()) {
        fields.push_back(valor({credit.daSucessora.coluna, typed ? SucessoraAposUso : credit.daSucessora.rotulo},
                               typed));
        if (!typed)
            fields.push_back(valor(credit.compensadoNaSucessora, false));
    }
    fields.push_back(valor({"Va_Credito", "Crédito Original na Data da Transmissão"}, typed));
    MostraUtilizacao(values, {
        .rotuloUtilizado = "Total do Crédito Original Utilizado neste Documento",
        .rotuloDebitos = "Total dos débitos deste Documento",
        .colunaDebitos = credit.pedido.coluna, .rotuloPedido = credit.pedido.rotulo});
    return values;
}

TipoCabecalho CreditoPorLista()
{
    EsqueceDigitadoSemLista();
    std::vector<Painel> values = ValoresDaEmpresa("PicValor");
    // A person gets two closed amounts, available and requested, in place of the company panel
    // built above.
    if (!gDeclaracao.pessoaJuridica())
        values = {{"PicValor", "Valores do Crédito",
                   {valor(CreditoAberto().disponivel, false), valor(CreditoAberto().pedido, false)}}};
    return {.origem = OrigemDoCredito(), .valores = values, .digitadoEm = {{"Va_", FichaDosValores()}}};
}
