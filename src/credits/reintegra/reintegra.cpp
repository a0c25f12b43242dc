#include "reintegra.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/registros.h"
#include "verification/pendencias.h"

static constexpr struct { const char *ficha, *valores[2]; } notas[] = {
    {"129", {"Va_BC_Reintegra", "Va_Total_NF"}},
    {"132", {"Va_BC_ECE", "Va_Total_NF_ECE"}},
};

int ContaNotas(const QString &ficha)
{
    int count = 0;
    for (const auto &list : notas)
        if (ficha.isEmpty() || ficha == QLatin1String(list.ficha))
            count += gBancoDados.value(u"SELECT count(*) FROM %1 WHERE Id_Declaracao = ?"_s
                .arg(RetornaTabelaFicha(QLatin1String(list.ficha))), {gDeclaracao.Id_Declaracao}).toInt();
    return count;
}

Money SomaNotas(ValorNota valor, const QString &ficha)
{
    Money sum;
    for (const auto &list : notas)
        if (ficha.isEmpty() || ficha == QLatin1String(list.ficha))
            sum += SomaCampoTabela(RetornaTabelaFicha(QLatin1String(list.ficha)), QLatin1String(list.valores[valor]),
                                   u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    return sum;
}

namespace {

// The credit is the sum of the goods, unless an earlier document or process tells it. Its balance may be negative: the
// verification then asks for fewer debits.
void CalculaCreditoReintegra()
{
    const QVariantList id = {gDeclaracao.Id_Declaracao};
    Recordset row({u"INF_CRED_REINTEGRA"_s, u"Id_Declaracao = ?"_s, id, {}});
    if (row.isEmpty())
        return;
    row.edit();
    if (!gCredito.usadoAntes())
        row.setValue("Va_Credito",
                     SomaCampoTabela(u"REINTEGRA_BENS_EXP"_s, u"Va_Reintegra"_s, u"Id_Declaracao = ?"_s, id));
    Money own = row.money("Va_Credito");
    if (gCredito.deCisao()) {
        own = own.percent(row.money("Va_Percentual_Sucedida"));
        row.setValue("Va_Credito_Sucessora", own);
    }
    if (!gDeclaracao.declaracaoCompensacao())
        row.setValue("Va_Pedido_Ressarcimento", own);
    row.setValue("Va_Saldo_Credito", row.money("Va_Credito_Data_Transmissao") - row.money("Va_Utilizado"));
    row.update();
}

constexpr FormaPorNome formas[] = {
    {"frmInfCredReintegra", Cabecalho<CreditoReintegra>},
    {"frmReintegra_BE", Lista<ListaBensExportados>},
    {"frmReintegra_NF_Exp_Direta", Lista<ListaNotasFiscais>},
    {"frmReintegra_NF_VCExp", Lista<ListaNotasFiscais>},
    {"frmReintegra_DE", Lista<ListaDocumentosExportacao>},
    {"frmReintegra_DSE", Lista<ListaDocumentosExportacao>},
    {"frmReintegra_DUE", Lista<ListaDocumentosExportacao>},
    {"frmReintegra_ECE", Lista<ListaDocumentosExportacao>},
    {"frmReintegra_DSECE", Lista<ListaDocumentosExportacao>},
    {"frmReintegra_DUECE", Lista<ListaDocumentosExportacao>},
};
constexpr Verificacao verificacoes[] = {
    {"127", VerificaCabecalho},
    {"128", Verifica_Ficha_Bens_Exportados_Reintegra},
    {"129", Verifica_Ficha_Notas_Reintegra}, {"130 131"},
    {"132", Verifica_Ficha_Notas_Reintegra}, {"133 134 139 140"},
};

// "1703" is shown as "Mar/2017".
QString mesDeEmissao(const Row &nota)
{
    const QString month = nota.text("Da_Emissao");
    if (month.isEmpty())
        return month;
    return gMeses[std::clamp(month.mid(2).toInt(), 1, 12)].left(3) + u"/20"_s + month.left(2);
}
constexpr ColunaDerivada derivadas[] = {
    {"REINTEGRA_EXP_DIRETA_NF", "Da_Emissao_Ext", mesDeEmissao},
    {"REINTEGRA_VENDA_EXP_NF", "Da_Emissao_Ext", mesDeEmissao},
};
constexpr Importacao importacoes[] = {{.fichas = "130 131 139 133 134 140", .ligacao = "Nu_Chave_Acesso_NF"}};
constexpr RecalculoCredito recalculos[] = {{"17", CalculaCreditoReintegra}};

} // namespace

extern const FamiliaCredito Reintegra{
    .formas = formas, .regras = RegrasReintegra, .verificacoes = verificacoes, .derivadas = derivadas,
    .impressas = ImpressaoReintegra, .importacoes = importacoes, .recalculos = recalculos};
