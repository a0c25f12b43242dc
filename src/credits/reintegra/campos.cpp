#include "framework/forms/criticas.h"
#include "framework/identificadores.h"
#include "framework/registros.h"
#include "reintegra.h"

namespace {

Campo valor(const char *nome, const char *coluna, const char *rotulo) { return {nome, Valor, coluna, rotulo}; }

} // namespace

// ---- Header ----

TipoCabecalho CreditoReintegra()
{
    const std::vector<Painel> origin = {{"FraPeriodo", "Período do Crédito", {
        {"cboIn_Trimestre", Combo, "In_Trimestre", "Trimestre", "", "CB_TRIMESTRE"},
        {"cboIn_Ano", Combo, "In_Ano", "Ano", "", "CB_ANO"},
        {"chkIn_Nao_Litigando", Marca, "In_Nao_Litigando",
         "O Contribuinte Não está Litigando em Processo Judicial ou Administrativo sobre Matéria que possa Alterar o "
         "Valor a ser Ressarcido/Compensado"}}}};

    const Campo credit = valor("TDBNVa_Credito", "Va_Credito", "Valor do Crédito");
    const bool informed = gCredito.usadoAntes();
    std::vector<Painel> values = {{"PicSaldoReintegra", "Valores do Crédito", {informed ? credit : credit.fechado()}}};
    std::vector<Campo> &amounts = values.front().campos;
    if (gCredito.deCisao())
        amounts.push_back(valor("TDBNVa_Credito_Sucessora", "Va_Credito_Sucessora",
                                "Valor do Crédito da Sucessora").fechado());
    if (gDeclaracao.declaracaoCompensacao()) {
        amounts.push_back(valor("TDBNVa_Credito_Data_Transmissao", "Va_Credito_Data_Transmissao",
                                "Crédito na Data da Transmissão"));
        values.push_back({"Picture5", "Utilização na Compensação", {
            valor("TDBNVa_Utilizado", "Va_Utilizado", "Valor Utilizado nesta KELTA").fechado(),
            valor("TDBNVa_Saldo_Credito", "Va_Saldo_Credito", "Saldo do Crédito").fechado()}});
    } else {
        amounts.push_back(valor("TDBNVa_Pedido_Ressarcimento", "Va_Pedido_Ressarcimento",
                                "Valor do Pedido de Ressarcimento").fechado());
    }
    return {.origem = origin, .valores = values, .digitadoEm = {{"Va_", u"128"_s}}};
}

// ---- Exported goods ----

namespace {

// What the taxpayer declares of all the goods. It stands in the row of the header.
std::vector<Painel> declaracoes()
{
    const auto answer = [](const char *name, const char *column, const char *label) {
        return Campo{name, Marca, column, label}.emGrupo(Grupo::Sempre);
    };
    if (!DuasDeclaracoes())
        return {{.nome = "", .aviso =
                     u"DECLARO que, para TODOS os bens manufaturados identificados pela NCM nesta ficha, "
                     "o custo total dos insumos importados NÃO ultrapassa o limite percentual do preço de exportação "
                     "definido na legislação."_s},
                {"fraPercNacional_Menor20144", "", {
            answer("chkIn_Perc_Nacional", "In_Perc_Nacional",
                   "SOMENTE marque esta opção se, para TODOS os bens manufaturados identificados pela NCM nesta ficha, "
                   "o custo total dos insumos importados não ultrapassa o limite percentual do preço de exportação "
                   "definido na legislação")}}};
    return {{"fraPercNacional_MaiorIgual20144", "DECLARO que, para TODOS os bens identificados pela NCM nesta ficha:", {
        answer("chkIn_Perc_Nacional_Custo", "In_Perc_Nacional_Custo",
               "o custo total dos insumos importados NÃO ultrapassa o limite percentual do preço de exportação "
               "definido na legislação"),
        answer("chk_In_Perc_Nacional_Industrializacao", "In_Perc_Nacional_Industrializacao",
               "ocorreu a industrialização no País, assim considerada a ocorrência OBRIGATÓRIA de operação de "
               "transformação, beneficiamento, montagem, renovação ou recondicionamento")}}};
}

// The invoices, whose bases must add up to that of the goods
Painel resumoNotas()
{
    QString table = u"<table cellpadding='3'><tr><th align='left'>Nota Fiscal</th>"
                    "<th align='right'>&nbsp; Quantidade de Notas Fiscais</th>"
                    "<th align='right'>&nbsp; Total Base de Cálculo do Reintegra</th>"
                    "<th align='right'>&nbsp; Valor Total das Notas Fiscais</th></tr>"_s;
    for (const QString &ficha : {u"129"_s, u"132"_s, QString()}) {
        const QString name = RetornaCampo(u"DIC_TREEVIEW_ITEM"_s, u"No_Item"_s, u"Nu_Ficha = ?"_s, {ficha});
        table += u"<tr><td>%1</td><td align='right'>%L2</td><td align='right'>%3</td><td align='right'>%4</td></tr>"_s
            .arg(ficha.isEmpty() ? u"TOTAL"_s : name).arg(ContaNotas(ficha))
            .arg(SomaNotas(BaseDaNota, ficha).toString(), SomaNotas(TotalDaNota, ficha).toString());
    }
    return {.nome = "TDBGResNF", .aviso = table + u"</table>"_s};
}

} // namespace

ListaDetalhe ListaBensExportados()
{
    std::vector<Painel> summary = declaracoes();
    summary.push_back(resumoNotas());
    return {
        .paineis = {{"fraBem", "", {
            Campo{"TDBMCo_NCM", Mascara, "Co_NCM", "Código NCM", "9999\\.99\\.99"}.emGrupo(Grupo::Chave),
            valor("TDBNVa_BC_Reintegra", "Va_BC_Reintegra", "Base de Cálculo Reintegra"),
            valor("TDBNVa_Reintegra", "Va_Reintegra", "Valor Reintegra")}}},
        .totais = {"Va_BC_Reintegra", "Va_Reintegra"},
        .contada = "Co_NCM",
        .ordem = "Co_NCM",
        .limite = 99999,
        .altera = true,
        .primeiro = "Co_NCM",
        .alteravel = "Va_BC_Reintegra",
        .digitadoEm = {{"Nu_Chave", u"129"_s}},
        .quadro = {.tabela = u"INF_CRED_REINTEGRA"_s, .paineis = summary}};
}

// ---- Invoices ----

namespace {

// What the access key of an invoice tells: month, issuer, series and number
const std::vector<Campo> daChave = {
    Campo{"lblDa_Emissao", Livre, "Da_Emissao_Ext", "Mês/Ano da Emissão"}.fechado(),
    Campo{"TDBMNu_CNPJ_Emitente", Mascara, "Nu_CNPJ_Emitente", "CNPJ do Estabelecimento Emitente", MascaraCNPJ}
        .fechado(),
    Campo{"TDBMNu_Serie", Mascara, "Nu_Serie", "Série/Subsérie", "&&&"}
        .fechado().tituloNaGrade("Série/ Subsérie"),
    Campo{"TDBMNu_NotaFiscal", Mascara, "Nu_NotaFiscal", "Nº da Nota Fiscal", "999999999"}.fechado(),
};
const Campo chave = Campo{"TDBMNu_Chave_Acesso_NF", Mascara, "Nu_Chave_Acesso_NF", "Chave de Acesso da Nota Fiscal",
    "99\\-9999\\-99\\.999\\.999\\/9999\\-99\\-99\\-999\\.999\\.999\\.999\\.999\\.999\\.999\\-9"}.tituloNaGrade("");

void leChave(GradeDetalhe &form)
{
    const QString key = form.dados().rows().text("Nu_Chave_Acesso_NF");
    const bool whole = !ChaveAcessoNFeInvalida(key);
    const auto part = [&](int first, int size) { return whole ? key.mid(first - 1, size) : QString(); };
    form.poe("Da_Emissao", part(3, 4));
    form.poe("Nu_CNPJ_Emitente", part(7, 14));
    form.poe("Nu_Serie", part(23, 3));
    form.poe("Nu_NotaFiscal", part(26, 9));
    DerivaColunas(form.dados().rows().source().table, form.dados().rows(),
                  [&](const QByteArray &column, const QString &text) { form.poe(column, text); });
}

void aceitaColar(GradeDetalhe &form)
{
    form.campo<TextField>(chave.coluna).setPaste([](const QString &text) {
        return text.size() == 44 && SoDigitos(text) ? text : QString();
    });
}

} // namespace

ListaDetalhe ListaNotasFiscais()
{
    const bool direct = gFicha == u"129";
    const char *total = direct ? "Va_Total_NF" : "Va_Total_NF_ECE", *base = direct ? "Va_BC_Reintegra" : "Va_BC_ECE";
    Painel amounts{"fraValores", "", {
        valor(direct ? "TDBNVa_Total_NF" : "TDBNVa_Total_NF_ECE", total, "Valor Total NF"),
        valor(direct ? "TDBNVa_BC_Reintegra" : "TDBNVa_BC_ECE", base, "Valor Base Cálculo Reintegra")}};
    if (!direct)
        amounts.campos.insert(amounts.campos.begin(),
                              Campo{"tdbmNu_CNPJ_ECE", Mascara, "Nu_CNPJ_ECE", "CNPJ da Empresa Comercial Exportadora",
                                    MascaraCNPJ}.conferido(DoValor<Critica_CNPJ>));
    Campo key = chave.emGrupo(Grupo::Chave).conferido(DoValor<Critica_Chave_Acesso_NFe>);
    key.rotulo = "Chave de Acesso da Nota Fiscal (Este campo aceita a função colar < Ctrl + V >)";
    return {
        .paineis = {{"fraNu_Chave", "", {key}}, {"fraCamposChave", "", daChave}, amounts},
        .totais = {total, base},
        .ordem = "Nu_CNPJ_Emitente, Da_Emissao, Nu_Serie, Nu_NotaFiscal",
        .limite = 999999,
        .altera = true,
        .primeiro = "Nu_Chave_Acesso_NF",
        .alteravel = direct ? total : "Nu_CNPJ_ECE",
        .digitadoEm = {{"Nu_Decl", direct ? u"139"_s : u"140"_s}},
        .prepara = aceitaColar,
        .aoDigitar = {{"Nu_Chave_Acesso_NF", leChave}}};
}

// ---- Export documents ----

ListaDetalhe ListaDocumentosExportacao()
{
    Painel invoice{"fraNota", "Dados da Nota Fiscal", daChave};
    invoice.campos.push_back(chave);
    ListaDetalhe list;
    list.pai = {invoice};
    list.limite = 999999;
    const auto numbers = [&](const std::vector<Campo> &fields, const char *order) {
        list.paineis = {{"fraDocumento", "", fields}};
        list.ordem = order;
        list.primeiro = fields.front().coluna;
    };
    constexpr const char *declaration = "9999999999\\/9";
    if (gFicha == u"130" || gFicha == u"133")
        numbers({{"TDBMNu_Reg_Exp", Mascara, "Nu_Reg_Exp", "Número do Registro de Exportação", "99\\/9999999\\-999"},
                 {"TDBMNu_Decl_Exp", Mascara, "Nu_Decl_Exp", "Número da Declaração de Exportação", declaration}},
                "Nu_Reg_Exp, Nu_Decl_Exp");
    else if (gFicha == u"131" || gFicha == u"134")
        numbers({{"TDBMNu_Decl_Exp", Mascara, "Nu_Decl_Exp", "Número da Declaração Simplificada de Exportação",
                  declaration}}, "Nu_Decl_Exp");
    else {
        numbers({{"TDBMNu_Decl_Unica_Exp", Mascara, "Nu_Decl_Unica_Exp", "Número da Declaração Única de Exportação",
                  "99&&999999999\\/9"}}, "Nu_Decl_Unica_Exp");
        list.deriva = [](GradeDetalhe &form) {
            form.poe("Nu_Decl_Unica_Exp", form.dados().rows().text("Nu_Decl_Unica_Exp").toUpper());
        };
    }
    return list;
}
