#include "framework/forms/criticas.h"
#include "previdencia.h"
#include "regras_comuns.h"

// Invoices on which contributions were retained (113)

namespace {

constexpr Coluna retido = "Nu_CNPJ_CEI_Retencao";
constexpr Coluna tomador = "Nu_CNPJ_Tomador";

// Retentions suffered by an establishment, whose CNPJ is the credit's, have codes of their own.
constexpr auto porCNPJ = Um<"Co_Receita", "2631 2640">, porCEI = Um<"Co_Receita", "2658 2682">;
constexpr auto deOrgaoPublico = Um<"Co_Receita", "2640 2682">;

template <Coluna c, int tamanho> bool Digitos(const Row &row) { return row.text(c.nome).size() == tamanho; }
bool orgaoErrado(const Row &row) { return deOrgaoPublico(row) != row.flag("In_Ret_Orgao_Entidade_Adm_Publica"); }
bool emitidaForaDoMes(const Row &row)
{
    return row.text("Da_Emissao").mid(2) != row.text("In_Mes_Competencia") + row.text("In_Ano_Competencia");
}
bool mesmoCEI(const Row &row)
{
    return Digitos<tomador, 12>(row) && row.text(tomador.nome) == row.text(retido.nome);
}
template <bool sucedida> bool DaPropriaEmpresa(const Row &row)
{
    const QString &company = sucedida ? gCredito.Nu_CNPJ_Sucedida : gDeclaracao.Nu_CPF_CNPJ;
    return gCredito.deSucedida() == sucedida && Digitos<tomador, 14>(row)
        && row.text(tomador.nome).left(8) == company.left(8);
}
bool retidoDemais(const Row &row) { return row.money("Va_Retido") >= row.money("Va_Bruto"); }
// Whether another invoice has the same number, which a file fills up with zeros, and is the same by a condition.
bool outraNota(const Row &row, const QString &condicao, const QVariantList &valores)
{
    return ExisteRegistro(u"CRED_RETENCAO_CONTRIB_RET_FONTE"_s,
        u"Id_Declaracao = ? AND Id_Sequencia <> ? AND ltrim(Nu_Nota_Fiscal_Fatura, '0') = ltrim(?, '0') AND "_s
            + condicao,
        QVariantList{gDeclaracao.Id_Declaracao, row.integer("Id_Sequencia"), row.text("Nu_Nota_Fiscal_Fatura")}
            + valores);
}
bool repetida(const Row &row)
{
    return outraNota(row, u"ltrim(replace(upper(Nu_Serie_Subserie), ' ', ''), '0') "
                           "= ltrim(replace(upper(?), ' ', ''), '0')"_s, {row.text("Nu_Serie_Subserie")});
}
// The only series is written in many ways, or not at all.
bool comOutraSerie(const Row &row)
{
    return outraNota(row, u"Da_Emissao = ? AND Nu_CNPJ_Tomador = ? AND Va_Bruto = ?"_s,
                     {row.text("Da_Emissao"), row.text(tomador.nome), row.value("Va_Bruto")});
}

constexpr auto regras = Junta(
    std::to_array<Regra>({AoImportar({"9107050", Um<"In_Mes_Competencia", "13">, "In_Mes_Competencia"})}),
    RegrasCompetencia,
    std::to_array<Regra>({{"1130060", Vazio<"Co_Receita">, "Co_Receita"}}),
    RegrasEstabelecimento<retido>("1130070", "1130010", "1130020|9107160", "1130030|9107220"),
    std::to_array<Regra>({
        {"1130080", Todas<porCNPJ, Digitos<retido, 12>>, "Co_Receita"},
        {"1130035|9113110", DeOutroDetentor<retido>, retido.nome},
        {"1130190|9113140", Todas<porCEI, Digitos<retido, 14>>, "Co_Receita"},
        AoImportar({"9113105", Todas<deOrgaoPublico, orgaoErrado>, "In_Ret_Orgao_Entidade_Adm_Publica"}),
        AoImportar({"9113160", orgaoErrado, "In_Ret_Orgao_Entidade_Adm_Publica"}),
        {"1130090|9113030", SemCodigo<"Nu_Nota_Fiscal_Fatura">, "Nu_Nota_Fiscal_Fatura"},
        {"1130100", Vazio<"Da_Emissao">, "Da_Emissao"},
        {"1130040", DataInvalida<"Da_Emissao">, "Da_Emissao"},
        {"1130110|9113080", emitidaForaDoMes, "Da_Emissao"},
    }),
    RegrasEstabelecimento<tomador>("1130120|9113040", "1130010", "1130020|9107160", "1130030|9107220"),
    std::to_array<Regra>({
        {"1130200|9113150", mesmoCEI, tomador.nome},
        {"1130130|9113120", DaPropriaEmpresa<true>, tomador.nome},
        {"1130180|9113130", DaPropriaEmpresa<false>, tomador.nome},
        {"1130140|9113050", Zerado<"Va_Bruto">, "Va_Bruto"},
        {"1130150|9113060", Zerado<"Va_Retido">, "Va_Retido"},
        {"1130160|9113070", retidoDemais, "Va_Retido"},
        {"1130170|9113090", repetida, "Nu_Nota_Fiscal_Fatura"},
        Quando(Digitando | Verificando, {"1130175", comOutraSerie, "Nu_Serie_Subserie", Confirma}),
    }));

// ---- Form ----

QList<Opcao> receitas(const Row &row)
{
    return OpcoesCombo(u"CB_RECEITA_CONT_RETIDA"_s, u"In_Retencao_Orgao_Publico = ?"_s,
                       {row.text("In_Ret_Orgao_Entidade_Adm_Publica")});
}
QString estabelecimento(const Row &row)
{
    return porCNPJ(row) ? CompetenciaDoCredito().Nu_CNPJ_CEI_Det_Cred.texto() : QString();
}

} // namespace

const Regras RegrasRetencaoFonte = regras;

ListaDetalhe ListaRetencaoFonte()
{
    return {
        .paineis = {
            {"Frame1", "", {
                MesCompetencia().fechado(), AnoCompetencia().fechado(),
                {.tipo = Marca, .coluna = "In_Ret_Orgao_Entidade_Adm_Publica",
                 .rotulo = "Retenção Efetuada por Órgão/Entidade da Administração Pública"},
                Campo{.tipo = Combo, .coluna = "Co_Receita", .rotulo = "Código da Receita",
                      .fonte = "CB_RECEITA_CONT_RETIDA"}
                    .comOpcoes(receitas).por(Textos<"In_Ret_Orgao_Entidade_Adm_Publica">),
                Campo{.coluna = retido.nome, .rotulo = "CNPJ/CEI que sofreu a retenção", .formato = MascaraCnpjCei}
                    .conferido(CnpjCeiErrado).quando(Nao<porCNPJ>).comecaCom(estabelecimento)}},
            {"Frame2", "", {
                {.coluna = "Nu_Nota_Fiscal_Fatura", .rotulo = "Nº da Nota Fiscal/Fatura", .formato = "999999999"},
                {.tipo = Livre, .coluna = "Nu_Serie_Subserie", .rotulo = "Série/Subsérie"},
                Campo{.tipo = Data, .coluna = "Da_Emissao", .rotulo = "Data de Emissão"}
                    .conferido(DaData<Critica_Data>, DaData<Critica_Data_Referencia>),
                Campo{.coluna = tomador.nome, .rotulo = "CNPJ/ CEI do Tomador", .formato = MascaraCnpjCei}
                    .conferido(CnpjCeiErrado),
                {.tipo = Valor, .coluna = "Va_Bruto", .rotulo = "Valor Bruto"},
                {.tipo = Valor, .coluna = "Va_Retido", .rotulo = "Valor Retido"}}}},
        .totais = {"Va_Retido"},
        .colunas = {{"In_Ano_Mes_Competencia", u"Competência"_s}, {"In_Ret_Orgao_Entidade_Adm_Publica"},
                    {"Co_Receita", {}, [](const QVariant &code) { return code.toString(); }}, {retido.nome},
                    {"Nu_Nota_Fiscal_Fatura"}, {"Nu_Serie_Subserie"}, {"Da_Emissao"},
                    {tomador.nome, u"CNPJ/CEI do Tomador"_s}, {"Va_Bruto"}, {"Va_Retido"}},
        .ordem = "Nu_CNPJ_CEI_Retencao, Nu_CNPJ_Tomador, Da_Emissao_Inv, Nu_Nota_Fiscal_Fatura",
        .limite = 99999, .primeiro = "In_Ret_Orgao_Entidade_Adm_Publica",
        .prepara = [](GradeDetalhe &form) { PoeCompetencia(form); }};
}
