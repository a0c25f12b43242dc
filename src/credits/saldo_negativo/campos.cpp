#include "saldo_negativo.h"

#include "framework/forms/criticas.h"
#include "framework/mensagens.h"
#include "framework/registros.h"

namespace {

const TipoCreditoSaldoNegativo &credito = gCredito.SaldoNegativo;
bool irpj() { return gDeclaracao.Co_Tipo_Credito == "02"; }
QString anoFinal() { return credito.Da_Final.mid(4); }

// Years up to that of the document
template <int primeiro> QList<Opcao> anosDesde()
{
    return OpcoesCombo(u"CB_ANO"_s, u"Co_Ano BETWEEN ? AND ?"_s,
                       {QString::number(primeiro), gDeclaracao.Da_Criacao_Declaracao.mid(4)});
}

} // namespace

TipoCabecalho CreditoSaldoNegativo()
{
    const std::vector<Painel> origem = {{"fraPeriodo", "Período de Apuração", {
        {"cboCo_Forma_Tributacao", Combo, "Co_Forma_Tributacao", "Forma de Tributação do Lucro", "",
         "CB_FORMA_TRIBUTACAO"},
        {"cboCo_Forma_Apuracao", Combo, "Co_Forma_Apuracao", "Forma de Apuração", "", "CB_FORMA_APURACAO"},
        {"cboIn_Trimestre_Apuracao", Combo, "In_Trimestre_Apuracao", "Trimestre", "", "CB_TRIMESTRE"},
        {"cboIn_Ano_Apuracao", Combo, "In_Ano_Apuracao", "Ano-Calendário", "", "CB_ANO"},
        {"cboIn_Exercicio", Combo, "In_Exercicio", "Exercício", "", "CB_ANO"},
        {"TDBMDa_Inicial", Data, "Da_Inicial", "Data Inicial do Período"},
        {"TDBMDa_Final", Data, "Da_Final", "Data Final do Período"}}}};
    return CabecalhoCreditoOriginal({
        .painel = irpj() ? "PicSaldoIRPJ" : "PicSaldoCSLL", .campo = "TDBNVa_Saldo_Negativo",
        .coluna = "Va_Saldo_Negativo", .rotulo = "Valor do Saldo Negativo"}, origem);
}

TipoCabecalho IRPagoExterior()
{
    return {.valores = {{"Picture1", "", {
                {"TDBNVa_IR_Pago_Exterior", Valor, "Va_IR_Pago_Exterior", "IR Pago no Exterior"}}}},
            .identifica = false};
}

namespace {

Campo data(const char *nome, const char *coluna, const char *rotulo)
{
    return Campo{nome, Data, coluna, rotulo}.conferido(DaData<Critica_Data>, DaData<Critica_Data_Referencia>);
}
Campo cnpj(const char *nome, const char *coluna, const char *rotulo)
{
    return Campo{nome, Mascara, coluna, rotulo, MascaraCNPJ}.conferido(DoValor<Critica_CNPJ>);
}
Falha documento(const Field &campo, const FichaForm &) { return Critica_Numero_Documento(campo.value().toString()); }

const Campo processo = Campo{"TDBMNu_Processo", Mascara, "Nu_Processo", "Número do Processo Administrativo",
                             MascaraProcesso}.conferido(DoValor<Critica_Numero_Processo>);
const Campo kelta = Campo{"TDBMNu_Kelta", Mascara, "Nu_Kelta", "Nº KELTA", MascaraDocumento}.conferido(documento);
const Campo vencimento = data("TDBMDa_Vencimento", "Da_Vencimento", "Data de Vencimento");

// ---- Withholdings ----

// Only the revenue codes of the tax, for public bodies or for others, are offered for a new row.
QList<Opcao> receitas(const Row &row)
{
    return OpcoesCombo(u"CB_RECEITA_IRRF_SALDO_NEGATIVO"_s,
        u"In_Tipo_Tributo IN (?, '3') AND In_Retencao_Orgao_Publico = ?"_s,
        {irpj() ? u"1"_s : u"2"_s, QString::number(row.flag("In_Orgao_Publico"))});
}

} // namespace

ListaDetalhe ListaRetencoes()
{
    return {
        .paineis = {{"fraOrgao", "", {
            {"chkIn_Orgao_Publico", Marca, "In_Orgao_Publico",
             "Retenção efetuada por Órgão/Entidade da Administração Pública"}}}, {"fraReceita", "", {
            Campo{"cboCo_Receita", Combo, "Co_Recvar", "Código da Receita / Denominação", "",
                  "CB_RECEITA_IRRF_SALDO_NEGATIVO"}.comOpcoes(receitas).por(Textos<"In_Orgao_Publico">)}},
         {"fraRetencao", "", {
            cnpj("tdbmNu_CNPJ_FontePagadora", "Nu_CNPJ_FontePagadora", "CNPJ da Fonte Pagadora"),
            {"TDBNVa_Imposto", Valor, "Va_Imposto", "Valor"}}}},
        .totais = {"Va_Imposto"},
        .colunas = {{"In_Orgao_Publico", u"Retenção Efetuada por Órgão/Entidade da Administração Pública"_s},
                    {"No_Receita", u"Código da Receita"_s}, {"Nu_CNPJ_FontePagadora"}, {"Va_Imposto"}},
        .ordem = "Nu_CNPJ_FontePagadora, Co_Receita, Co_Variacao, In_Orgao_Publico",
        .limite = 99999,
        .primeiro = "In_Orgao_Publico"};
}

namespace {

// ---- Payments ----

// The kinds of payment that fit how the credit was assessed. Since 2003 estimates are offset elsewhere.
QList<Opcao> tiposPagamento()
{
    const bool since2003 = anoFinal() > u"2002";
    const char *kinds = credito.Co_Forma_Tributacao == "02"   ? "'03'"
        : credito.Co_Forma_Apuracao == "02" ? (since2003 ? "'03'" : irpj() ? "'03', '04'" : "'04'")
        : irpj()                            ? (since2003 ? "'01', '02', '03'" : "'01', '02', '03', '04'")
                                            : (since2003 ? "'01', '02'" : "'01', '02', '04'");
    return OpcoesCombo(u"CB_TIPO_PAGAMENTO_EFETUADO"_s, u"Co_Tipo_Pagamento IN (%1)"_s.arg(QLatin1String(kinds)));
}

// Only the payment of an estimate names its month.
bool estimativa(const Row &row)
{
    return row.text("Co_Tipo_Pagamento") == u"04" && credito.Co_Forma_Apuracao != "02";
}
QString anoDaEstimativa(const Row &row) { return estimativa(row) ? anoFinal() : QString(); }

} // namespace

ListaDetalhe ListaPagamentos()
{
    return {
        .paineis = {{"fraPagamento", "", {
            Campo{"cboCo_Tipo_Pagamento", Combo, "Co_Tipo_Pagamento", "Tipo de Pagamento"}.comOpcoes(tiposPagamento),
            data("TDBMDa_Periodo_Apuracao", "Da_Periodo_Apuracao", "Período de Apuração"),
            cnpj("TDBMNu_CNPJ_Pagamento", "Nu_CNPJ_Pagamento", "CNPJ").daRaiz(),
            Campo{"TDBMCo_Receita", Mascara, "Co_Receita", "Código da Receita", "9999"}
                .conferido(DoValor<Critica_Codigo_Receita>),
            Campo{"TDBMNu_Referencia", Mascara, "Nu_Referencia", "No. de Referência", "99999999999999999"}
                .tituloNaGrade("Número de Referência"),
            vencimento,
            {"TDBNVa_Principal", Valor, "Va_Principal", "Valor do Principal"},
            {"TDBNVa_Multa", Valor, "Va_Multa", "Valor da Multa"},
            {"TDBNVa_Juros", Valor, "Va_Juros", "Valor dos Juros"},
            Campo{"TDBNVa_Total", Valor, "Va_Total_Darf", "Valor Total do DARF"}.fechado(),
            data("TDBMDa_Arrecadacao", "Da_Arrecadacao", "Data de Arrecadação").tituloNaGrade("Data da Arrecadação")}},
            {"PicPAEstimativaCompensada", "Período de Apuração da Estimativa Compensada", {
                Campo{"cboIn_Mes_PA_Estimativa_Compensada", Combo, "In_Mes_PA_Estimativa_Compensada", "Mês", "",
                      "CB_PAMES"}.tituloNaGrade("Mês da Estimativa Compensada").comecaCom(Fixo<"00">),
                Campo{"lblIn_Ano_PA_Estimativa_Compensada", Mascara, "In_Ano_PA_Estimativa_Compensada", "Ano", "9999"}
                    .fechado().tituloNaGrade("").comecaCom(anoDaEstimativa)}, "", estimativa},
            {"fraUtilizado", "", {
                {"TDBNVa_Utilizado_Periodo", Valor, "Va_Utilizado_Periodo",
                 "Valor Utilizado para Compor o Saldo Negativo do Período"}}}},
        .totais = {"Va_Utilizado_Periodo"},
        .ordem = "Co_Receita, Da_Periodo_Apuracao_Inv, Da_Vencimento_Inv",
        .primeiro = "Co_Tipo_Pagamento"};
}

namespace {

// ---- Estimates ----

void exigeEstimativas()
{
    if (credito.Co_Forma_Apuracao == "02")
        throw MensagemDeRecusa(CodigoDaFicha("0310180|0320180|0330180|0380180|0390180|0400180", gFicha));
}

// Month and year of an estimate, its due date, its amount and what settled it
ListaDetalhe estimativas(const char *periodo, const Campo &valor, bool comKelta = true)
{
    ListaDetalhe list = {
        .paineis = {{"fraPeriodo", periodo, {
            {"cboIn_Mes_Apuracao", Combo, "In_Mes_Apuracao", "Mês", "", "CB_PAMES"},
            Campo{"txtIn_Ano_Apuracao", Mascara, "In_Ano_Apuracao", "Ano", "9999"}.fechado()
                .comecaCom([](const Row &) { return anoFinal(); })}},
            {"fraEstimativa", "", {vencimento, processo}}},
        .totais = {valor.coluna},
        .colunas = {{"No_MesAno_Apuracao", QString::fromUtf8(periodo)}, {"Da_Vencimento"}, {"Nu_Processo"}},
        .ordem = "No_MesAno_Apuracao_Inv",
        .primeiro = "In_Mes_Apuracao",
        .antesDeIncluir = exigeEstimativas};
    if (comKelta) {
        list.paineis.back().campos.push_back(kelta);
        list.colunas.append({"Nu_Kelta"});
    }
    list.paineis.back().campos.push_back(valor);
    list.colunas.append({valor.coluna});
    return list;
}

constexpr const char *compensada = "Período de Apuração da Estimativa Compensada";
const Campo valorCompensado = {"TDBNVa_Estimativa_Compensada", Valor, "Va_Estimativa_Compensada",
                               "Valor da Estimativa Compensado"};

Falha diaAnterior(const Field &campo, const FichaForm &form)
{
    return Critica_Periodo(campo, form, "TDBMDa_Inicial_Anterior", "TDBMDa_Final_Anterior",
                           CodigoDaFicha("0310160|0380160", gFicha));
}

// The balance that was used is of a year or of a quarter.
constexpr Coluna forma = "Co_Forma_Apuracao_Anterior";
constexpr auto anual = Um<forma, "01">, trimestral = Um<forma, "02">, comForma = Alguma<anual, trimestral>;

QString detentor(const Row &)
{
    return (gCredito.deSucedida() ? gCredito.Nu_CNPJ_Sucedida : gDeclaracao.Nu_CPF_CNPJ).texto();
}

} // namespace

ListaDetalhe ListaEstimativasAnteriores()
{
    ListaDetalhe list = estimativas(compensada, valorCompensado);
    list.paineis.back().campos.push_back(
        cnpj("tdbmNu_CNPJ_Estabelecimento", "Nu_CNPJ_Estabelecimento", "CNPJ do Detentor do Saldo Negativo")
            .comecaCom(detentor));
    list.paineis.push_back({"fraPeriodoAnterior", "Período de Apuração do Saldo de Período Anterior", {
        {"cboCo_Forma_Apuracao_Anterior", Combo, "Co_Forma_Apuracao_Anterior", "Forma de Apuração", "",
         "CB_FORMA_APURACAO", "Co_Forma_Apuracao IN ('01', '02')"},
        Campo{"CboIn_Trimestre_Apuracao_Anterior", Combo, "In_Trimestre_Apuracao_Anterior", "Trimestre", "",
              "CB_TRIMESTRE"}.quando(trimestral).comecaCom(Fixo<"00">),
        Campo{"cboIn_Ano_Apuracao_Anterior", Combo, "In_Ano_Apuracao_Anterior", "Ano-Calendário"}
            .comOpcoes(anosDesde<1996>).quando(trimestral).comecaCom(Fixo<"0000">),
        Campo{"cboIn_Exercicio_Anterior", Combo, "In_Exercicio_Anterior", "Exercício"}
            .comOpcoes(anosDesde<1993>).quando(anual).comecaCom(Fixo<"0000">),
        Campo{"TDBMDa_Inicial_Anterior", Data, "Da_Inicial_Anterior", "Data Inicial do Período"}
            .conferido(diaAnterior).quando(comForma).por(Textos<forma>),
        Campo{"TDBMDa_Final_Anterior", Data, "Da_Final_Anterior", "Data Final do Período"}
            .conferido(diaAnterior).quando(comForma).por(Textos<forma>)}});
    list.colunas = {{"No_MesAno_Apuracao", QString::fromUtf8(compensada)}, {"Da_Vencimento"},
                    {"Va_Estimativa_Compensada"}, {"Nu_Processo"}, {"Nu_Kelta"}, {"Nu_CNPJ_Estabelecimento"},
                    {"Co_Forma_Apuracao_Anterior"}, {"No_Periodo", u"PA/Exercício do Saldo de Período Anterior"_s}};
    return list;
}

ListaDetalhe ListaEstimativasParceladas()
{
    return estimativas("Período de Apuração da Estimativa Parcelada",
        {"TDBNVa_Estimativa_Parcelada", Valor, "Va_Estimativa_Parcelada", "Valor da Estimativa Parcelado"}, false);
}

ListaDetalhe ListaEstimativasOutrosTributos() { return estimativas(compensada, valorCompensado); }

ListaDetalhe ListaRendaVariavel()
{
    ListaDetalhe list = estimativas("Período de Apuração do Débito Compensado",
        {"TDBNVa_Debito_Compensado", Valor, "Va_Debito_Compensado", "Valor do IR de Renda Variável Compensado"});
    list.colunas.front().title = u"Período de Apuração"_s;
    list.antesDeIncluir = nullptr;          // due whatever the period of the credit
    return list;
}
