#include "piscofins_efd.h"

#include "app/navegacao.h"
#include "framework/mensagens.h"
#include "framework/registros.h"

namespace {

constexpr int larguraNomes = 100;                   // of credits and legal bases

// The first three characters of a credit code are what the user knows.
QString codigoCurto(const QVariant &code) { return code.toString().left(3); }

QList<Opcao> creditos()
{
    return OpcoesCreditoPisCofins(RetornaInicioPeriodoCredito(), RetornaFimPeriodoCredito());
}
qint64 &linhaEscolhida() { return gLinhasEscolhidas[QString::fromLatin1(NumeroFicha(CreditoApurado))]; }
QString creditoEscolhido()
{
    return RetornaCampo(TabelaEFD(CreditoApurado), u"Co_Credito_Apurado"_s, u"Id_Sequencia = ?"_s, {linhaEscolhida()});
}
QList<Opcao> basesLegais()
{
    return OpcoesBaseLegalPisCofins(creditoEscolhido(), RetornaInicioPeriodoCredito(), RetornaFimPeriodoCredito());
}

template <QList<Opcao> (*opcoes)(), Coluna mensagem> void exigeOpcao()
{
    if (opcoes().isEmpty())
        throw MensagemDeRecusa(QString::fromLatin1(mensagem.nome));
}

ListaDetalhe doCreditoApurado(ListaDetalhe list)
{
    MostraCreditoEscolhido();
    list.pai = {{"fraCredito", "", {Campo{"cboCo_Credito_Apurado", Combo, "Co_Credito_Apurado", "Crédito Apurado", "",
                                          "CB_CREDITOS_PISPASEP_COFINS"}.comLargura(larguraNomes)}}};
    return list;
}

void exigeCompensavel()
{
    if (!CreditoPermiteDeducaoCompensacao(creditoEscolhido()))
        throw MensagemDeRecusa(u"1760000"_s);
}

} // namespace

void MostraCreditoEscolhido()
{
    if (!Contem("18 19 22 23", gDeclaracao.Co_Tipo_Credito))
        return;
    if (linhaEscolhida() == 0)
        linhaEscolhida() = RetornaPrimeiraSequenciaFicha(QString::fromLatin1(NumeroFicha(CreditoApurado)));
    const QString code = creditoEscolhido();
    AtualizaTextoNodoCredito(gDeclaracao.Co_Tipo_Credito,
                             code.isEmpty() ? u"Código do Crédito"_s : NomeCreditoApurado(code));
}

TipoCabecalho CabecalhoEFD()
{
    const bool packaging = CreditoEmbalagens();
    const Painel dispute{"fraNao_Litigando", "", {
        {"chkIn_Nao_Litigando", Marca, "In_Nao_Litigando",
         "O Contribuinte Não está Litigando em Processo Judicial ou Administrativo sobre Matéria que possa Alterar o "
         "Valor a ser Ressarcido/Compensado"}}};

    const auto question = [](const char *name, const char *column, const char *label) {
        return Campo{name, Combo, column, label, "", "CB_SIM_NAO_PERFIL"};
    };
    const Painel questions{"fraPerguntas", "Informações do Período", {
        packaging ? question("cboIn_Pessoa_Juridica_Comercial", "In_Pessoa_Juridica_Comercial",
                             "Contribuinte é Pessoa Jurídica Comercial")
                  : question("cboIn_Exportacao_Periodo", "In_Exportacao_Periodo",
                             "Empresa Teve receita de exportação vinculada a crédito de exportação no período"),
        question("cboIn_Suspensao_PISPASEPCOFINS", "In_Suspensao_PISPASEPCOFINS",
                 "Empresa adquiriu matérias-primas, produtos intermediários e materiais de embalagem com suspensão de "
                 "PIS/PASEP e COFINS")}};

    return {.origem = {PeriodoDoCredito(), dispute},
            .valores = {questions, ValoresDoCredito(!CreditoCalculado(), !CreditoCalculado())},
            .digitadoEm = {{"Va_", QString::fromLatin1(NumeroFicha(CreditoApurado))}}};
}

ListaDetalhe ListaConsolidacao()
{
    ListaDetalhe list = {
        .totais = {"Va_Total_Credito", "Va_Total_Deducao", "Va_Total_KELTA_Anterior", "Va_Total_Saldo_Credito",
                   "Va_Total_Saldo_Cisao", "Va_Total_Credito_Utilizado"},
        .colunas = {{"Co_Credito_Apurado", u"Código do Crédito"_s, codigoCurto},
                    {"Va_Total_Credito", u"Valor do Crédito Apurado"_s},
                    {"Va_Total_Deducao", u"Valor das Deduções ou Descontos"_s},
                    {"Va_Total_KELTA_Anterior", u"Valor Utilizado em Keltas Anteriores"_s},
                    {"Va_Total_Saldo_Credito", u"Saldo do Crédito"_s}},
        .ordem = "Co_Credito_Apurado", .origem = ListaDetalhe::Calculada, .totalZero = true};
    if (gCredito.deCisao())
        list.colunas.append({"Va_Total_Saldo_Cisao", u"Saldo do Crédito Transferido na Cisão"_s});
    list.colunas.append({"Va_Total_Credito_Utilizado", u"Valor do Crédito Utilizado NESTE DOCUMENTO"_s});
    return list;
}

ListaDetalhe ListaCreditosApurados()
{
    const Campo code{"cboCo_Credito_Apurado", Combo, "Co_Credito_Apurado",
                     CreditoMensal() ? "Código do Crédito Apurado no Mês" : "Código do Crédito Apurado no Trimestre"};
    ListaDetalhe list = {
        .paineis = {{"fraCreditoApurado", "", {code.comOpcoes(creditos).comLargura(larguraNomes)}}},
        .totais = {"Va_Total_Credito", "Va_Total_Deducao", "Va_Total_Compensacao", "Va_Saldo_Credito",
                   "Va_Total_Utilizado"},
        .colunas = {{"Co_Credito_Apurado", u"Código do Crédito"_s, codigoCurto},
                    {"Va_Total_Credito", u"Valor do Crédito Apurado"_s},
                    {"Va_Total_Deducao", u"Valor Utilizado com Deduções"_s},
                    {"Va_Total_Compensacao", u"Valor Utilizado em Compensações"_s},
                    {"Va_Saldo_Credito", u"Saldo do Crédito"_s},
                    {"Va_Total_Utilizado", u"Valor Utilizado NESTE DOCUMENTO"_s}},
        .ordem = "Co_Credito_Apurado", .limite = 999999, .primeiro = "Co_Credito_Apurado",
        .antesDeIncluir = exigeOpcao<creditos, "1730000">,
        .mostraLinha = [](GradeDetalhe &) { MostraCreditoEscolhido(); }};
    if (gCredito.deCisao())
        list.paineis.front().campos.push_back({"TDBPerTransferido", Valor, "Va_Percentual_Transferido",
                                               "Percentual do Crédito Original Transferido", "2 %"});
    return list;
}

ListaDetalhe ListaBasesLegais()
{
    ListaDetalhe list = {
        .paineis = {{"fraBaseLegal", "", {
                        Campo{"cboCo_Base_Legal_Credito", Combo, "Co_Base_Legal_Credito",
                              "Detalhamento dos Valores Apurados"}.comOpcoes(basesLegais)
                                  .comLargura(larguraNomes)}}},
        .totais = {"Va_Credito_Mes1", "Va_Credito_Mes2", "Va_Credito_Mes3", "Va_Total_Credito"},
        .colunas = {{"No_Base_Legal_Credito", u"Detalhamento dos Valores Apurados"_s}},
        .ordem = "Co_Base_Legal_Credito", .limite = 99999, .primeiro = "Co_Base_Legal_Credito",
        .totalZero = true,
        .antesDeIncluir = exigeOpcao<basesLegais, "1740000">};
    Painel months = TabelaMensal("fraValores", {{"TDBNVa_Credito_Mes", "Va_Credito", "Crédito Apurado", true}});
    months.titulo = "Valores Apurados para o Detalhamento";
    for (Campo &month : months.campos) {
        // The total bears another name here than in the balance.
        if (QByteArray(month.coluna) == "Va_Credito_Total")
            month = Campo{"TDBNVa_Total_Credito", Valor, "Va_Total_Credito", ""}.fechado();
        const QString heading = months.colunas[&month - months.campos.data() + 1];
        list.colunas.append({month.coluna, month.digitado() ? u"Crédito Apurado em "_s + heading : u"Acumulado"_s});
    }
    list.paineis.push_back(months);
    return doCreditoApurado(list);
}

ListaDetalhe ListaDeducoesEFD() { return doCreditoApurado(ListaDeducoes()); }
ListaDetalhe ListaCompensacoesEFD()
{
    ListaDetalhe list = doCreditoApurado(ListaCompensacoes());
    list.antesDeIncluir = exigeCompensavel;
    return list;
}

TipoCabecalho DemonstrativoSaldo()
{
    MostraCreditoEscolhido();
    const bool refund = !gDeclaracao.declaracaoCompensacao();
    std::vector<LinhaMensal> lines = {
        {"TDBNCreditoApurado", "Va_Credito", "Valor do Crédito Apurado"},
        {"TDBNDeducoesDescontos", "Va_Parcela_Credito_Deducao", "Parcelas Utilizadas do Crédito: Deduções/Descontos"},
        {"TDBNKEltasAnteriores", "Va_Parcela_Credito_Compensacao", "Parcelas Utilizadas do Crédito: KElta Anterior"},
        {"TDBNSaldoCredito", "Va_Saldo_Passivel",
         refund ? "Saldo do Crédito Passível de Ressarcimento" : "Saldo do Crédito Passível de Compensação"}};
    if (gCredito.deCisao()) {
        lines.push_back({"TDBNPercentualSaldoCredito", "Va_Percentual_Evento",
                         "Percentual do crédito original transferido", false, "2 %"});
        lines.push_back({"TDBNSaldo_Passivel_Evento", "Va_Saldo_Passivel_Evento",
                         refund ? "Saldo do Crédito Passível de Ressarcimento Transferido na Cisão"
                                : "Saldo do Crédito Passível de Compensação Transferido na Cisão"});
    }
    lines.push_back({"TDBNCreditoUtilizado", "Va_Credito_Utilizado", "Valor do Crédito Utilizado NESTE DOCUMENTO",
                     !UtilizadoCalculado()});
    Painel table = TabelaMensal("fraSaldo", lines);
    table.colunas.front() = NomeCreditoApurado(creditoEscolhido());
    return {.valores = {table}, .identifica = false,
            .linha = LinhasDoDocumento(TabelaEFD(SaldoCredito), {}, u"Id_Sequencia_PAI = ?"_s, {linhaEscolhida()}),
            .nota = gCredito.deCisao() ? NotaDaCisao : nullptr,
            .digitadoEm = {{"Va_", QString::fromLatin1(NumeroFicha(Deducoes))}}};
}
