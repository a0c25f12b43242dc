#include "piscofins.h"

#include "framework/consultas.h"
#include "framework/registros.h"

namespace {

// Amounts of the months that are not typed come from a list, by month or as a whole.
struct Origem {
    const char *creditos, *linha, *tabela, *valor, *mes = "";
};
constexpr const char *credito = "Va_Credito", *deducao = "Va_Parcela_Credito_Deducao",
                     *compensacao = "Va_Parcela_Credito_Compensacao", *saldo = "Va_Saldo_Passiveis_Ressarcimento";
constexpr Origem origens[] = {
    {"08 09", deducao, "PISPASEP_COFINS_DEDUCOES_NAOCUMULATIVO_EXPORTACAO", "Va_Deducao", "In_Mes_Apuracao"},
    {"08 09", compensacao, "PISPASEP_COFINS_COMPENSA_NAOCUMULATIVO_EXPORTACAO", "Va_Compensado", "In_Mes_Apuracao"},
    {"10 11", deducao, "PISPASEPCOFINS_DEDUCOES_NAOCUMULATIVO_MERC_INTERNO", "Va_Deducao", "In_Mes_Apuracao"},
    {"10 11", compensacao, "PISPASEPCOFINS_COMPENSA_NAOCUMULATIVO_MERC_INTERNO", "Va_Compensado"},
    {"12 13", credito, "PISPASEP_COFINS_AQUISICOES_EMBALAGENS_DIREITO_CRED", "Va_Credito", "In_Mes_Aquisicao"},
    {"12 13", compensacao, "PISPASEP_COFINS_COMPENSACOES_EMBALAGENS", "Va_Compensado"},
};

Money soma(const Origem &origem, const QString &mes = {}, decltype(UsadoPelaSucessora) *sum = SomaCampoTabela)
{
    QString condition = u"Id_Declaracao = ?"_s;
    QVariantList values = {gDeclaracao.Id_Declaracao};
    if (!mes.isEmpty()) {
        condition += u" AND %1 = ?"_s.arg(QLatin1String(origem.mes));
        values.append(mes);
    }
    return sum(QString::fromLatin1(origem.tabela), QString::fromLatin1(origem.valor), condition, values);
}

// What a successor may claim of the balance; negative when it has used more than its share.
Money parteDaSucessora(Money balance, Money share)
{
    Money used;
    for (const Origem &source : origens)
        if (source.linha != credito && Contem(source.creditos, gDeclaracao.Co_Tipo_Credito))
            used += soma(source, {}, UsadoPelaSucessora);
    return ParteDaSucessora(balance, used, share);
}

QByteArray saldoDoPeriodo() { return saldo + QByteArray(CreditoMensal() ? "_Mes1" : "_Total"); }

// The amounts of one line; returns that of the whole period.
Money calculaLinha(Recordset &meses, const char *linha)
{
    const auto source = std::ranges::find_if(origens, [&](const Origem &o) {
        return !qstrcmp(o.linha, linha) && Contem(o.creditos, gDeclaracao.Co_Tipo_Credito);
    });
    const bool listed = source != std::end(origens), byMonth = listed && *source->mes;
    const int count = CreditoMensal() ? 1 : 3;
    Money total;
    for (int i = 1; i <= count; ++i) {
        const QByteArray month = linha + QByteArray("_Mes") + QByteArray::number(i);
        if (byMonth)
            meses.setValue(month, soma(*source, MesDoPeriodo(i)));
        total += meses.money(month);
    }
    if (listed && !byMonth)
        total = soma(*source);
    if (count > 1)
        meses.setValue(linha + QByteArray("_Total"), total);
    return total;
}

} // namespace

Recordset MesesDoCreditoApurado()
{
    const QString &type = gDeclaracao.Co_Tipo_Credito;
    return Recordset(LinhasDoDocumento(Contem("08 09", type) ? u"PISPASEP_COFINS_DET_NAOCUMULATIVO_EXPORTACAO"_s
                                       : Contem("10 11", type) ? u"PISPASEP_COFINS_DET_NAOCUMULATIVO_MERC_INTERNO"_s
                                                               : u"PISPASEP_COFINS_DET_EMBALAGENS"_s));
}

bool CreditoDetalhado() { return !MesesDoCreditoApurado().isEmpty(); }

void RecalculaInfCredPISCofins()
{
    Recordset credit(LinhasDoDocumento(RetornaTabelaCredito())), months = MesesDoCreditoApurado();
    if (credit.isEmpty())
        return;
    credit.edit();
    if (!months.isEmpty()) {
        months.edit();
        const Money assessed = calculaLinha(months, ::credito);
        const Money balance = assessed - calculaLinha(months, deducao) - calculaLinha(months, compensacao);
        months.setValue(saldoDoPeriodo(), balance);
        months.update();

        const Money own = gCredito.deCisao()
            ? std::max(Money(), parteDaSucessora(balance, credit.money("Va_Percentual_Sucedida"))) : balance;
        credit.setValue("Va_Credito", assessed);
        if (gDeclaracao.declaracaoCompensacao()) {
            credit.setValue("Va_Credito_Data_Transmissao", own);
        } else {
            credit.setValue("Va_Credito_Passivel_Ressarcimento", own);
            credit.setValue("Va_Pedido_Ressarcimento", own);
        }
    }
    credit.setValue("Va_Credito_Sucessora",
                    credit.money("Va_Credito").percent(credit.money("Va_Percentual_Sucedida")));
    credit.update();
}

bool SucessoraUsouDemais(const Row &credito)
{
    const Recordset months = MesesDoCreditoApurado();
    if (!gCredito.deCisao() || months.isEmpty())
        return false;
    const Money balance = months.money(saldoDoPeriodo());
    return balance >= Money() && parteDaSucessora(balance, credito.money("Va_Percentual_Sucedida")) < Money();
}

QString RotuloDaLinha(const char *coluna)
{
    return RetornaCampo(u"DIC_LINHAS JOIN CB_PERFIL_FICHAS USING (Nu_Ficha)"_s, u"No_Descricao"_s,
                        u"Nu_Perfil = ? AND No_Campo = ?"_s,
                        {gDeclaracao.Nu_Perfil.texto(), QString::fromLatin1(coluna) + u"_Mes1"_s});
}

QString FormataQuantidade(const QString &quantidade)
{
    return QLocale(u"pt_BR"_s).toString(quantidade.toDouble(), 'f', 1);
}

int TrimestreDoCredito()
{
    return gCredito.PISPASEPCofins.In_Ano.numero() * 10 + gCredito.PISPASEPCofins.In_Trimestre.numero();
}

bool InformaArquivosDigitais()
{
    return Contem("08 09 10 11", gDeclaracao.Co_Tipo_Credito) && TrimestreDoCredito() > 20090 && CreditoDetalhado();
}

namespace {

constexpr FormaPorNome formas[] = {
    {"frmInfCredPISPASEPCofins", Cabecalho<CreditoPisCofins>},
    {"frmPISPASEPCofinsExportacaoZUNDetalhamento", Cabecalho<DetalhamentoCredito>},
    {"frmPISPASEPCofinsExportacaoKeltaDetalhamento", Cabecalho<DetalhamentoCredito>},
    {"frmPISPASEPCofinsMIZUNDetalhamento", Cabecalho<DetalhamentoCredito>},
    {"frmPISPASEPCofinsEmbalagensDetalhamento", Cabecalho<DetalhamentoCredito>},
    {"frmPISPASEPCofinsExportacaoMIDeducoes", Lista<DeducoesPisCofins>},
    {"frmPISPASEPCofinsExportacaoCompensacoes", Lista<ListaCompensacoes>},
    {"frmPISPASEPCofinsMIEmbalagensCompensacoes", Lista<CompensacoesTrimestrais>},
    {"frmPISPASEPCofinsEmbalagensAquisicoes", Lista<AquisicoesEmbalagens>},
    {"frmPISPASEPCofinsRecibosZUN", Lista<RecibosEscrituracao>},
    {"frmPISPASEPCofinsRecibosKELTA", Lista<RecibosEscrituracao>},
};
constexpr RecalculoCredito recalculos[] = {{"08 09 10 11 12 13", RecalculaInfCredPISCofins}};

} // namespace

extern const FamiliaCredito PisCofins{
    .formas = formas, .regras = RegrasPisCofins, .verificacoes = VerificacoesPisCofins,
    .impressas = ImpressaoPisCofins, .recalculos = recalculos};
