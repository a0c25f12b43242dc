#include "saldo_negativo.h"

#include "framework/consultas.h"
#include "framework/registros.h"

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
    return FormataData(row.text("Da_Inicial_Anterior")) + u" a "_s + FormataData(row.text("Da_Final_Anterior"));
}

// A form knows the key of the revenue, an import its code and variation. Books often name a variation that the table
// lacks: that of the table is stored.
QString variacao(const Row &row)
{
    const QString key = row.text("Co_Recvar");
    if (!key.isEmpty())
        return key.mid(4);
    const QString known = ReceitaRetida<"Co_Variacao">(row);
    return known.isEmpty() ? row.text("Co_Variacao") : known;
}

constexpr ColunaDerivada derivadas[] = {
    {"SALDO_NEGATIVO_IRRF", "Co_Receita", [](const Row &row) {
        const QString key = row.text("Co_Recvar");
        return key.isEmpty() ? row.text("Co_Receita") : key.left(4);
    }},
    {"SALDO_NEGATIVO_IRRF", "Co_Variacao", variacao},
    {"SALDO_NEGATIVO_IRRF", "Co_Recvar", ReceitaRetida<"Co_Recvar">},
    {"SALDO_NEGATIVO_IRRF", "No_Receita", ReceitaRetida<"No_Receita">},
    {"SALDO_NEGATIVO_ESTIMATIVAS_PERIODOS_ANTERIORES", "No_Periodo", periodoAnterior},
};

} // namespace

extern const FamiliaCredito SaldoNegativo{
    .formas = formas, .regras = RegrasSaldoNegativo, .verificacoes = verificacoes, .formulas = formulas,
    .derivadas = derivadas, .impressas = ImpressaoSaldoNegativo,
    .importacoes = ImportacaoSaldoNegativo};
