#include "saldo_negativo.h"

#include "framework/consultas.h"

namespace {

constexpr FormaPorNome formas[] = {
    {"frmInfCredSaldoNegativoIRPJ", Cabecalho<CreditoSaldoNegativo>},
    {"frmInfCredSaldoNegativoCSLL", Cabecalho<CreditoSaldoNegativo>},
    {"frmSaldoNegativoIRPagoExterior", Cabecalho<IRPagoExterior>},
    {"frmSaldoNegativoIRRF", Lista<ListaRetencoes>},
    {"frmSaldoNegativoPagamentos", Lista<ListaPagamentos>},
    {"frmSaldoNegativoEstimativasCompensadasPeriodoAnterior", Lista<ListaEstimativasAnteriores>},
    {"frmSaldoNegativoEstimativasParceladas", Lista<ListaEstimativasParceladas>},
    {"frmSaldoNegativoEstimativasCompensadasOutrosTributos", Lista<ListaEstimativasOutrosTributos>},
    {"frmSaldoNegativoCompensacaoRendaVariavel", Lista<ListaRendaVariavel>},
};
constexpr Verificacao verificacoes[] = {
    {"027 034", Verifica_Ficha_Credito_Saldo_Negativo},
    {"028 035", Verifica_Ficha_Pago_Exterior},
    {"029 036"}, {"030 037"}, {"031 038"}, {"032 039"}, {"033 040 161"},
};
constexpr Formula formulas[] = {
    {"SALDO_NEGATIVO_PAGAMENTOS", "Va_Total_Darf", "Va_Principal Va_Multa Va_Juros"},
};

QString periodoAnterior(const Row &row)
{
    const QString kind = row.text("Co_Forma_Apuracao_Anterior");
    if (kind == u"01")
        return row.text("In_Exercicio_Anterior");
    if (kind == u"02")
        return row.text("In_Trimestre_Apuracao_Anterior").right(1) + u"º Trimestre / "_s
            + row.text("In_Ano_Apuracao_Anterior");
    return FormataData(row.text("Da_Inicial_Anterior")) + u" a "_s + FormataData(row.text("Da_Final_Anterior"));
}

constexpr ColunaDerivada derivadas[] = {
    // A form knows the key of the revenue, an import its code and variation.
    {"SALDO_NEGATIVO_IRRF", "Co_Receita", [](const Row &row) {
        const QString key = row.text("Co_Recvar");
        return key.isEmpty() ? row.text("Co_Receita") : key.left(4);
    }},
    {"SALDO_NEGATIVO_IRRF", "Co_Variacao", [](const Row &row) {
        const QString key = row.text("Co_Recvar");
        return key.isEmpty() ? row.text("Co_Variacao") : key.mid(4);
    }},
    {"SALDO_NEGATIVO_IRRF", "Co_Recvar", ReceitaRetida<"Co_Recvar">},
    {"SALDO_NEGATIVO_IRRF", "No_Receita", ReceitaRetida<"No_Receita">},
    {"SALDO_NEGATIVO_ESTIMATIVAS_PERIODOS_ANTERIORES", "No_Periodo", periodoAnterior},
};

} // namespace

extern const FamiliaCredito SaldoNegativo{
    .formas = formas, .regras = RegrasSaldoNegativo, .verificacoes = verificacoes, .formulas = formulas,
    .derivadas = derivadas, .impressas = ImpressaoSaldoNegativo,
    .importacoes = ImportacaoSaldoNegativo};
