#include "exportacoes.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/registros.h"
#include "verification/pendencias.h"

namespace {

constexpr char anoMes[] = "9999\\/99";
Campo cnpj(const char *nome, const char *coluna, const char *rotulo)
{
    return {nome, Mascara, coluna, rotulo, MascaraCNPJ};
}
const Campo nota{"TDBMNu_NotaFiscal", Mascara, "Nu_NotaFiscal", "Nº da Nota Fiscal", "999999999"},
    serie{"TDBMNu_Serie", Livre, "Nu_Serie", "Série"}, emissao{"TDBMDa_Emissao", Data, "Da_Emissao", "Data de Emissão"},
    registro = Campo{"TDBMNu_Registro", Mascara, "Nu_Registro", "Número do Registro de Exportação", "999999999999"}
                   .tituloNaGrade("Nº do Registro de Exportação");

ListaDetalhe lista(std::vector<Campo> campos, const char *total, const char *ordem = "Da_Emissao_Inv")
{
    Painel row{"fraNota", "", std::move(campos)};
    row.fecha();
    ListaDetalhe list{.paineis = {row}, .ordem = ordem, .limite = 9999, .origem = ListaDetalhe::Importada,
                      .identificacao = IdentificacaoCreditoIPI()};
    if (*total)
        list.totais = {total};
    return list;
}

ListaDetalhe NotasExportacaoDireta()
{
    return lista({
        cnpj("TDBMNu_CNPJ_Exportadora", "Nu_CNPJ_Emitente", "CNPJ do Estabelecimento"),
        {"TDBMDa_Exportacao", Mascara, "Ano_Mes_Trimestre", "Ano e Mês do Trimestre da Exportação Direta", anoMes},
        nota, serie, emissao,
        Campo{"TDBNVa_Total", Valor, "Va_Total", "Valor da NF no Registro de Exportação"}
            .tituloNaGrade("Valor da Nota Fiscal no Registro de Exportação"),
        registro}, "Va_Total");
}
ListaDetalhe ExportacoesDiretas()
{
    return lista({
        cnpj("tdbmNu_CNPJ_Estabelecimento", "Nu_CNPJ", "CNPJ do Estabelecimento"), registro,
        {"TDBMDa_Exportacao", Mascara, "Ano_Mes_Trimestre", "Ano e Mês do Trimestre da Exportação Direta", anoMes},
        Campo{"TDBTNo_Destinatario", Livre, "No_Destinatario", "Destinatário"}.comLargura(40),
        Campo{"cboCo_Pais", Livre, "No_Pais", "País de Destino"}.comLargura(24),
        Campo{"TDBMNu_Despacho", Mascara, "Nu_Despacho", "Número do Despacho", "99999999999"}
            .tituloNaGrade("Nº do Despacho"),
        {"TDBMDa_Entrada", Data, "Da_Embarque", "Data de Embarque"},
        {"TxtVal_Total", Valor, "Va_Despacho", "Valor do Despacho"},
        Campo{"cboCo_Moeda", Livre, "No_Moeda", "Moeda"}.comLargura(24)}, "", "Da_Embarque_Inv");
}
ListaDetalhe VendasExportadora()
{
    return lista({
        cnpj("TdbmNu_CNPJ_Emitente", "Nu_CNPJ_Emitente", "CNPJ do Estabelecimento Emitente"),
        cnpj("TDBMNu_CNPJ_Exportadora", "Nu_CNPJ_Exportadora", "CNPJ da Empresa Comercial Exportadora"),
        {"TDBMDa_Exportacao", Mascara, "Ano_Mes_Trimestre", "Ano e Mês do Trimestre da Venda", anoMes},
        nota, serie, emissao, {"TDBNVa_Total", Valor, "Va_Exportadora", "Valor"}}, "Va_Exportadora");
}
ListaDetalhe TransferenciasCredito()
{
    return lista({
        cnpj("TDBMNu_CNPJ_Beneficiado", "Nu_CNPJ_Beneficiado", "CNPJ do Estabelecimento Beneficiado"),
        {"TDBMDa_Exportacao", Mascara, "Ano_Mes_Trimestre", "Ano e Mês do Trimestre da Transferência", anoMes},
        nota, serie, emissao, {"TDBNVa_Credito", Valor, "Va_Transferencia", "Valor"}}, "Va_Transferencia");
}

constexpr FormaPorNome formas[] = {
    {"frmIPINotasFiscaisSaidaDireta", Lista<NotasExportacaoDireta>},
    {"frmIPIExportacaoDireta", Lista<ExportacoesDiretas>},
    {"frmIPINotasFiscaisVendaComercialExportadora", Lista<VendasExportadora>},
    {"frmIPINotasFiscaisSaidaTC", Lista<TransferenciasCredito>},
};

// "249 - Estados Unidos"
template <Coluna tabela, Coluna codigo, Coluna nome> QString ComCodigo(const Row &row)
{
    const QString code = row.text(codigo.nome);
    return code + u" - "_s + RetornaCampo(QLatin1String(tabela.nome), QLatin1String(nome.nome),
                                          QLatin1String(codigo.nome) + u" = ?"_s, {code});
}
constexpr ColunaDerivada derivadas[] = {
    {"IPI_EXPORTACOES_DIRETAS", "No_Pais", ComCodigo<"CB_PAIS", "Co_Pais", "No_Pais">},
    {"IPI_EXPORTACOES_DIRETAS", "No_Moeda", ComCodigo<"CB_MOEDA", "Co_Moeda", "No_Moeda">},
};

// ---- Checks ----

bool filled(const QString &ficha)
{
    return ExisteRegistro(RetornaTabelaFicha(ficha), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
}
// 017 and 018 tell the same exports from two sides.
template <Coluna total, Coluna outra> void VerificaLista(const QString &ficha)
{
    const bool sums = *total.nome, pair = *outra.nome;
    if (sums && SomaAcimaDoLimite(ficha, total.nome))
        GravaPendencia({.ficha = ficha, .codigo = u"0005500"_s}, SemCampo);
    else if (pair && !filled(ficha) && filled(QLatin1String(outra.nome)))
        GravaPendencia({.ficha = ficha, .codigo = CodigoDaFicha("0170010|0180010", ficha)}, NovaLinha);
}
constexpr Verificacao verificacoes[] = {
    {"017", VerificaLista<"Va_Total", "018">},
    {"018", VerificaLista<"", "017">},
    {"019", VerificaLista<"Va_Exportadora", "">},
    {"020", VerificaLista<"Va_Transferencia", "">},
};

// ---- Printed lines ----

constexpr char mes[] = "@@@@/@@";
constexpr LinhaImpressa exportacaoDireta[] = {
    {"CNPJ do Estabelecimento: ", "Nu_CNPJ_Emitente"},
    {"Ano e Mês do Trimestre da Exportação Direta: ", {"Ano_Mes_Trimestre", mes}},
    {"Nº da Nota Fiscal: ", "Nu_NotaFiscal"},
    {"Série: ", "Nu_Serie"},
    {"Data de Emissão: ", "Da_Emissao"},
    {"Valor", "Va_Total"},
    {"Número do Registro de Exportação: ", "Nu_Registro"},
};
constexpr LinhaImpressa despacho[] = {
    {"CNPJ do Estabelecimento: ", "Nu_CNPJ"},
    {"Número do Registro de Exportação: ", "Nu_Registro"},
    {"Ano e Mês do Trimestre da Exportação Direta: ", {"Ano_Mes_Trimestre", mes}},
    {"Destinatário: ", "No_Destinatario"},
    {"País do Destino: ", "No_Pais"},
    {"Número do Despacho: ", "Nu_Despacho"},
    {"Data de Embarque: ", "Da_Embarque"},
    {"Valor do Despacho", "Va_Despacho"},
    {"Moeda: ", "No_Moeda"},
};
constexpr LinhaImpressa venda[] = {
    {"CNPJ do Estabelecimento Emitente: ", "Nu_CNPJ_Emitente"},
    {"CNPJ da Empresa Comercial Exportadora: ", "Nu_CNPJ_Exportadora"},
    {"Ano e Mês do Trimestre da Venda: ", {"Ano_Mes_Trimestre", mes}},
    {"Nº da Nota Fiscal: ", "Nu_NotaFiscal"},
    {"Série: ", "Nu_Serie"},
    {"Data de Emissão: ", "Da_Emissao"},
    {"Valor Total", "Va_Exportadora"},
};
constexpr LinhaImpressa transferencia[] = {
    {"CNPJ do Estabelecimento Beneficiado: ", "Nu_CNPJ_Beneficiado"},
    {"Ano e Mês do Trimestre da Transferência: ", {"Ano_Mes_Trimestre", mes}},
    {"Nº da Nota Fiscal: ", "Nu_NotaFiscal"},
    {"Série: ", "Nu_Serie"},
    {"Data de Emissão: ", "Da_Emissao"},
    {"Valor do Crédito", "Va_Transferencia"},
};
constexpr TotalImpresso totalExportado[] = {{"Total do Valor", "Va_Total"}};
constexpr TotalImpresso totalVendido[] = {{"Total do Valor", "Va_Exportadora"}};
constexpr TotalImpresso totalTransferido[] = {{"Total do Valor do Crédito", "Va_Transferencia"}};

constexpr FichaImpressa impressas[] = {
    {.fichas = "017", .linhas = exportacaoDireta, .totais = totalExportado},
    {.fichas = "018", .linhas = despacho},
    {.fichas = "019", .linhas = venda, .totais = totalVendido},
    {.fichas = "020", .linhas = transferencia, .totais = totalTransferido},
};

} // namespace

extern const FamiliaCredito ExportacoesIPI{.formas = formas, .regras = RegrasExportacoesIPI,
                                           .verificacoes = verificacoes, .derivadas = derivadas,
                                           .impressas = impressas};
