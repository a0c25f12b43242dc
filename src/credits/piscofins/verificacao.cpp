#include "piscofins.h"

#include "credits/condicoes_credito.h"
#include "framework/colunas.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "verification/pendencias.h"

namespace {

bool embalagens() { return Contem("12 13", gDeclaracao.Co_Tipo_Credito); }

// ---- The header: 069, 074, 079, 083, 087 and 091 ----

constexpr auto semPedido = Todas<Nao<DeclaracaoCompensacao>, Zerado<"Va_Pedido_Ressarcimento">>;
// Amounts that follow from the months are judged there.
bool exigeValores(const Row &)
{
    return gDeclaracao.declaracaoCompensacao() && (embalagens() ? gCredito.usadoAntes() : !CreditoMensal());
}
bool comparaValores() { return gDeclaracao.declaracaoCompensacao() && (!embalagens() || gCredito.usadoAntes()); }
constexpr auto acimaDoCredito =
    Todas<Se<comparaValores>, AcimaDoInicial<"Va_Credito", "Va_Credito_Data_Transmissao">>;
constexpr auto acimaDaParte = Todas<Se<comparaValores>, AcimaDaParte<"Va_Credito", "Va_Credito_Data_Transmissao">>;
constexpr auto inteiroMasUsado = InteiroMasUsado<"Va_Credito", "Va_Credito_Data_Transmissao">;
bool utilizaMais(const Row &row)
{
    return gDeclaracao.declaracaoCompensacao() && row.money("Va_Credito_Data_Transmissao") < row.money("Va_Utilizado");
}
constexpr Regra credito[] = {
    {"0690070", SucessoraUsouDemais, "Va_Pedido_Ressarcimento Va_Credito_Data_Transmissao"},
    {"0690060|0740060|0790060|0830060", semPedido, "Va_Pedido_Ressarcimento"},
    {"0690010|0740010|0790010|0830010|0870010|0910310", Todas<exigeValores, Zerado<"Va_Credito">>, "Va_Credito"},
    {"0690020|0740020|0790020|0830020|0870020|0910320", Todas<exigeValores, Zerado<"Va_Credito_Data_Transmissao">>,
     "Va_Credito_Data_Transmissao"},
    {"0690030|0740030|0790030|0830030|0870030|0910330", acimaDaParte, "Va_Credito_Data_Transmissao"},
    {"0690050|0740050|0790050|0830050|0870050|0910350", acimaDoCredito, "Va_Credito_Data_Transmissao"},
    {"0690065|0740065|0790065|0830065|0870055|0910360", Todas<Cisao, inteiroMasUsado>,
     "Va_Credito_Data_Transmissao", Prossegue},
    {"0690065|0740065|0790065|0830065|0870060|0910360", Todas<Nao<Cisao>, inteiroMasUsado>,
     "Va_Credito_Data_Transmissao", Prossegue},
    {"0690040|0740040|0790040|0830040|0870040|0910340", utilizaMais, "Va_Credito_Data_Transmissao"},
};

// ---- The months: 070 and 075, 071 and 076, 080 and 084, 088 and 096 ----

Money doPeriodo(const Row &row, const char *linha)
{
    return row.money(linha + QByteArray(CreditoMensal() ? "_Mes1" : "_Total"));
}
bool semCredito(const Row &row) { return doPeriodo(row, "Va_Credito").isZero(); }
bool saldoNegativo(const Row &row) { return doPeriodo(row, "Va_Saldo_Passiveis_Ressarcimento") < Money(); }
bool semSaldo(const Row &row) { return doPeriodo(row, "Va_Saldo_Passiveis_Ressarcimento").isZero(); }
template <int mes> bool usaMaisQueOMes(const Row &row)
{
    const QByteArray month = "_Mes" + QByteArray::number(mes);
    return row.money("Va_Credito" + month)
        < row.money("Va_Parcela_Credito_Deducao" + month) + row.money("Va_Parcela_Credito_Compensacao" + month);
}
template <int mes> QStringList nomeDoMes(const Row &) { return {MesEAno(MesDoPeriodo(mes))}; }
constexpr const char *creditoNoMes[] = {"", "Va_Credito_Mes1", "Va_Credito_Mes2", "Va_Credito_Mes3"};
template <int mes> constexpr Regra uso = {"0700110|0750110|0801410|0840110|0880110|0960110", usaMaisQueOMes<mes>,
                                          creditoNoMes[mes],
                                          Prossegue, nomeDoMes<mes>};
// The contributions became non-cumulative in the second month of a quarter.
constexpr const char *creditoDoPeriodo = "Va_Credito_Mes1 Va_Credito_Mes2";
constexpr Regra meses[] = {
    {"0700105|0710100|0750105|0760100|0801400|0840100|0880105|0960105", semCredito, creditoDoPeriodo,
     MessageBox::Error, nomeDoMes<1>},
    {"0700120|0710110|0750120|0760110|0801420|0840120|0880120|0960120", saldoNegativo, creditoDoPeriodo,
     MessageBox::Error, nomeDoMes<1>},
    {"0700115|0710110|0750115|0760110|0801405|0840105|0880130|0960130", semSaldo, creditoDoPeriodo, MessageBox::Error,
     nomeDoMes<1>},
    uso<1>, uso<2>, uso<3>,
};
bool semDeducao(const Row &row)
{
    return embalagens() && !semCredito(row) && Zerado<"Va_Parcela_Credito_Deducao_Total">(row);
}
constexpr Regra deducoes[] = {{"0880100|0960100", semDeducao, "Va_Parcela_Credito_Deducao_Mes1"}};

template <const auto &...listas> void verificaLinha(const QString &ficha)
{
    if (Query row = LinhasDaFicha(ficha); row.next())
        (GravaFalhas(listas, row, {.ficha = ficha}), ...);
}

// ---- Receipts of the digital bookkeeping: 119 to 124 ----

// The header on which the questions about the bookkeeping are answered
QString fichaDoCredito(const QString &ficha)
{
    return Contem("119 120", ficha) ? u"069"_s : Contem("121 122", ficha) ? u"074"_s : ficha == u"123" ? u"079"_s
                                                                                                       : u"083"_s;
}
// Receipts are asked for since February 2010; a document that rectifies an older one has none.
bool exigeRecibos() { return !gDeclaracao.retificadora() || Posterior(gDeclaracao.dataRetificado(), u"31012010"_s); }

// A receipt belongs to one row. A declaration is told once, a request for each row that repeats one.
void verificaRepetidos(const QString &ficha)
{
    QHash<QString, qint64> known;
    for (Query row = LinhasDaFicha(ficha, u"N"_s); row.next();)
        for (const char *column : {"Nu_Recibo_1", "Nu_Recibo_2", "Nu_Recibo_3"}) {
            const QString receipt = row.text(column);
            const qint64 key = row.integer("Id_Sequencia");
            if (receipt.isEmpty() || known.value(receipt, key) == key) {
                known.insert(receipt, key);
                continue;
            }
            Pendencia issue = LugarDaLinha(u"02"_s, ficha, row);
            issue.codigo = CodigoDaFicha(
                gDeclaracao.declaracaoCompensacao() ? "1190080|1200080|1210080|1220080|1230080|1240080"
                              : "1190170|1210170|1230170|1240170", ficha);
            issue.valores = {FormataColuna(column, row)};
            GravaPendencia(issue, column);
            if (gDeclaracao.declaracaoCompensacao())
                return;
        }
}

void verificaMeses(const QString &ficha)
{
    const Recordset months = MesesDoCreditoApurado();
    for (int i = 1; i <= 3 && !gDeclaracao.declaracaoCompensacao() && !months.isEmpty(); ++i)
        if (months.money("Va_Credito_Mes" + QByteArray::number(i)) > Money()
            && !ExisteRegistro(RetornaTabelaFicha(ficha), u"Id_Declaracao = ? AND Nu_Recibo_%1 <> ''"_s.arg(i),
                               {gDeclaracao.Id_Declaracao}))
            GravaPendencia({.ficha = ficha, .codigo = CodigoDaFicha("1190150|1210150|1230150|1240150", ficha),
                            .valores = {MesEAno(MesDoPeriodo(i))}}, NovaLinha);
}

// Companies that say that they had to keep the bookkeeping of goods
void verificaObrigacao(const QString &ficha)
{
    const TipoCreditoPISPASEPCofins &credit = gCredito.PISPASEPCofins;
    const auto issue = [&](const char *codes, Destino campo) {
        GravaPendencia({.ficha = fichaDoCredito(ficha), .codigo = CodigoDaFicha(codes, ficha)}, campo);
    };
    // Without the list of the companies nobody is missing from it.
    const QString list = u"CB_EFD_CNPJ_OBRIGADA_2009"_s;
    if (ExisteRegistro(list, u"1"_s)
        && !ExisteRegistro(list, u"Nu_CNPJ_Basico_Obrigada = ?"_s, {RaizCnpjCredito()}))
        issue(gCredito.deSucedida() ? "1190200|1200200|1210200|1220200|1230200|1240200"
                                    : "1190190|1200190|1210190|1220190|1230190|1240190", "In_Obrigada_EFD");
    if (credit.In_Houve_Entrega_EFD == "0")
        return issue("1190110|1200110|1210110|1220110|1230110|1240110", "In_Houve_Entrega_EFD");
    issue("1190010|1200010|1210010|1220010|1230010|1240010", "In_Houve_Entrega_EFD");
    if (credit.In_SPED_EFD == "0")
        issue("1190100|1200100|1210100|1220100|1230100|1240100", "In_SPED_EFD");
}

// Whether the document's list of receipts counts: since there is a bookkeeping of the contributions, only for companies
// without that one.
bool julgaRecibos()
{
    const TipoCreditoPISPASEPCofins &credit = gCredito.PISPASEPCofins;
    const int quarter = TrimestreDoCredito();
    if (quarter >= PrimeiroTrimestreEFDContribuicoes
        && (credit.In_Obrigada_Trimestre_EFD != "0" || (gDeclaracao.declaracaoCompensacao() && quarter > 20122)))
        return false;
    return exigeRecibos() || credit.In_Houve_Entrega_EFD == "1";
}

void Verifica_Ficha_Recibos_EFD(const QString &ficha)
{
    const TipoCreditoPISPASEPCofins &credit = gCredito.PISPASEPCofins;
    const auto issue = [&](const char *codes, Destino campo, const QString &fichaDoCampo = {}) {
        GravaPendencia({.ficha = ficha, .codigo = CodigoDaFicha(codes, ficha), .fichaDoCampo = fichaDoCampo}, campo);
    };
    const bool listed = ExisteRegistro(RetornaTabelaFicha(ficha), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    const bool obliged = credit.In_Obrigada_EFD == "1", judged = julgaRecibos();
    const int quarter = TrimestreDoCredito();
    if (obliged)
        verificaObrigacao(ficha);
    if (listed && credit.In_PJ_Cientificada_EFD == "0" && (judged || (obliged && !gDeclaracao.declaracaoCompensacao())))
        issue("1190140|1200140|1210140|1220140|1230140|1240140", "In_PJ_Cientificada_EFD");
    if (quarter >= PrimeiroTrimestreEFDContribuicoes && (!gDeclaracao.declaracaoCompensacao() || quarter <= 20122)
        && !Contem("0 1", credit.In_Obrigada_Trimestre_EFD))
        issue(gDeclaracao.declaracaoCompensacao() ? "1210105" : "1190105|1210105|1230105|1240105",
              "In_Obrigada_Trimestre_EFD", fichaDoCredito(ficha));
    if (judged && credit.In_Houve_Entrega_EFD != "1") {
        if (!listed)
            issue("1190130|1200130|1210130|1220130|1230130|1240130", NovaLinha);
        else if (quarter > 20090 || !obliged)
            verificaMeses(ficha);
    }
    if (judged && listed)
        verificaRepetidos(ficha);
    if (!gDeclaracao.declaracaoCompensacao() && quarter > 20122 && credit.In_Obrigada_Trimestre_EFD == "0")
        issue("1190210|1210210|1230210|1240210", "In_Obrigada_Trimestre_EFD", fichaDoCredito(ficha));
}

constexpr Verificacao verificacoes[] = {
    {"069 074 079 083 087 091", verificaLinha<credito>},
    {"070 071 075 076 080 084 088 096", verificaLinha<meses, deducoes>},
    {"072", nullptr, "0720120"}, {"077", nullptr, "0770120"}, {"081", nullptr, "0810120"}, {"085", nullptr, "0851220"},
    {"073", nullptr, "0730110"}, {"078", nullptr, "0780110"},
    {"082", nullptr, "0820110"}, {"086", nullptr, "0860110"}, {"090", nullptr, "0901210"}, {"098", nullptr, "0980110"},
    {"089 097"},
    {"119 120 121 122 123 124", Verifica_Ficha_Recibos_EFD},
};

} // namespace

extern const std::span<const Verificacao> VerificacoesPisCofins = verificacoes;
