#include "piscofins.h"

#include "entry/condicoes.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"

namespace {

// ---- Compensations of a quarter (082, 086, 090, 098) ----

bool processoRepetido(const Row &row)
{
    return ExisteOutraLinha(RetornaTabelaFicha(Contem("12 13", gDeclaracao.Co_Tipo_Credito) ? u"090"_s : u"082"_s), row,
                            {"In_Trimestre_Apuracao", "In_Ano_Apuracao", "Nu_Processo"});
}
// Older documents may have it.
bool outroTrimestre(const Row &row)
{
    return row.text("In_Trimestre_Apuracao") != gCredito.PISPASEPCofins.In_Trimestre
        || row.text("In_Ano_Apuracao") != gCredito.PISPASEPCofins.In_Ano;
}
constexpr Regra compensacaoTrimestral[] = {
    {"0820010|0860010|0901110|0980010", SemCodigo<"In_Trimestre_Apuracao">, "In_Trimestre_Apuracao"},
    {"0820020|0860020|0901120|0980020", Vazio<"Nu_Processo">, "Nu_Processo"},
    {"0820030|0860030|0901130|0980030", ProcessoInvalido<"Nu_Processo">, "Nu_Processo"},
    {"0820040|0860040|0901140|0980040", Zerado<"Va_Compensado">, "Va_Compensado"},
    {"0820050|0860050|0901150|0980050", processoRepetido, "Nu_Processo"},
    AoVerificar({"0820060|0860060|0901160|0980060", outroTrimestre, "Nu_Processo", Prossegue}),
};

// ---- Deductions ----

// The verification also asks whether they were used in time.
constexpr Regra deducaoFutura[] = {
    AoVerificar({"0720110|0770110|0810110|0851210", UtilizadaDepoisDaTransmissao, "In_Mes_Utilizacao"}),
};

// ---- Purchases of packaging (089, 097) ----

constexpr const char *fornecedor = "Nu_CNPJ_Fornecedor";
bool fornecedorInvalido(const Row &row) { return !ValidaCPF_CNPJ(row.text(fornecedor)); }
template <bool sucedida> bool fornecedorProprio(const Row &row)
{
    return gCredito.deSucedida() == sucedida && row.text(fornecedor).left(8) == RaizCnpjCredito();
}
bool aquisicaoRepetida(const Row &row)
{
    return ExisteOutraLinha(u"PISPASEP_COFINS_AQUISICOES_EMBALAGENS_DIREITO_CRED"_s, row,
                            {"Co_Produto", "In_Mes_Aquisicao", fornecedor});
}
constexpr Regra aquisicao[] = {
    {"0890010|0970010", SemCodigo<"Co_Produto">, "Co_Produto"},
    {"0890020|0970020", SemCodigo<"In_Mes_Aquisicao">, "In_Mes_Aquisicao"},
    {"0890030|0970030", Vazio<"Nu_CNPJ_Fornecedor">, fornecedor},
    {"0890040|0970040", fornecedorInvalido, fornecedor},
    {"0890050|0970050", fornecedorProprio<true>, fornecedor},
    {"0890060|0970060", fornecedorProprio<false>, fornecedor},
    {"0890070|0970070", Zerado<"Va_Quantidade">, "Va_Quantidade"},
    {"0890080|0970080", Zerado<"Va_Credito">, "Va_Credito"},
    {"0890090|0970090", aquisicaoRepetida, "Co_Produto"},
};

// ---- Receipts of the digital bookkeeping (119 to 124) ----

constexpr const char *reciboInvalido = "1190030|1200030|1210030|1220030|1230030|1240030";
constexpr const char *recibos[] = {"", "Nu_Recibo_1", "Nu_Recibo_2", "Nu_Recibo_3"};
template <int i> QString recibo(const Row &row) { return row.text(recibos[i]); }
template <int i> bool semRecibo(const Row &row) { return recibo<i>(row).isEmpty(); }
constexpr auto semNenhum = Todas<semRecibo<1>, semRecibo<2>, semRecibo<3>>;
template <int i> bool reciboErrado(const Row &row) { return !semRecibo<i>(row) && *ErroDoRecibo(recibo<i>(row)); }
template <int i> QString codigoRecibo(const Row &row)
{
    return CodigoDaFicha(ErroDoRecibo(recibo<i>(row)), gFicha);
}
template <int i> QStringList mesDoRecibo(const Row &) { return {MesEAno(MesDoPeriodo(i))}; }
template <int i> constexpr Regra conferido = {reciboInvalido, reciboErrado<i>, recibos[i], MessageBox::Error,
                                              mesDoRecibo<i>, codigoRecibo<i>};

template <int i, int... outros> bool igualAOutro(const Row &row)
{
    return !semRecibo<i>(row) && ((recibo<i>(row) == recibo<outros>(row)) || ...);
}

template <int i> bool mesmoMes(const Row &row)
{
    return !semRecibo<i>(row)
        && ExisteOutraLinha(RetornaTabelaFicha(gFicha), row, {"Nu_CNPJ_Estabelecimento", recibos[i]});
}
// In any month, of the same establishment or of another
template <int i, Coluna mesma> bool outroMes(const Row &row)
{
    return !semRecibo<i>(row) && !gDeclaracao.declaracaoCompensacao()
        && ExisteRegistro(RetornaTabelaFicha(gFicha),
            u"Id_Declaracao = ? AND Id_Sequencia <> ? AND %1 = ? AND ? IN (Nu_Recibo_1, Nu_Recibo_2, Nu_Recibo_3)"_s
                .arg(QLatin1String(mesma.nome)),
            {gDeclaracao.Id_Declaracao, row.integer("Id_Sequencia"), row.value(mesma.nome), recibo<i>(row)});
}
template <int i> QStringList numeroDoRecibo(const Row &row) { return {FormataReciboEscrituracao(recibo<i>(row))}; }
template <int i> constexpr auto repetido = std::to_array<Regra>({
    {"1190080|1200080|1210080|1220080|1230080|1240080", mesmoMes<i>, "Nu_CNPJ_Estabelecimento"},
    {"1190085|1200085|1210085|1220085|1230085|1240085",
     outroMes<i, "Nu_CNPJ_Estabelecimento">, "Nu_CNPJ_Estabelecimento"},
    {"1190170|1210170|1230170|1240170", outroMes<i, "Co_Tipo_Credito">, recibos[i], MessageBox::Error,
     numeroDoRecibo<i>},
});
bool outroEstabelecimento(const Row &row)
{
    return gDeclaracao.declaracaoCompensacao() && ExisteOutraLinha(RetornaTabelaFicha(gFicha), row, {"Nu_Recibo_1"});
}

constexpr const char *estabelecimento = "Nu_CNPJ_Estabelecimento";
// The verification judges the list as a whole.
constexpr auto reciboEFD = AoDigitar(Junta(std::to_array<Regra>({
    {"1190040|1200040|1210040|1220040|1230040|1240040", Vazio<"Nu_CNPJ_Estabelecimento">, estabelecimento},
    {"1190020|1200020|1210020|1220020|1230020|1240020", CnpjInvalido<"Nu_CNPJ_Estabelecimento">, estabelecimento},
    {"1190050|1200050|1210050|1220050|1230050|1240050", semNenhum, "Nu_Recibo_1"},
    conferido<1>, conferido<3>, conferido<2>,
    {"1190085|1200085|1210085|1220085|1230085|1240085", igualAOutro<1, 2, 3>, "Nu_Recibo_1"},
    {"1190085|1200085|1210085|1220085|1230085|1240085", igualAOutro<2, 3>, "Nu_Recibo_2"},
    {"1190090|1200090|1210090|1220090|1230090|1240090",
     Todas<Nao<semRecibo<1>>, semRecibo<2>, Nao<semRecibo<3>>>, "Nu_Recibo_2", MessageBox::Error,
     mesDoRecibo<2>},
}), repetido<1>, repetido<2>, repetido<3>, std::to_array<Regra>({
    {"1190090|1200090|1210090|1220090|1230090|1240090", outroEstabelecimento, estabelecimento},
})));

const RegrasFicha regras[] = {
    {"072 077 081 085", RegrasDeducao}, {"072 077 081 085", deducaoFutura},
    {"073 078", RegrasCompensacao}, {"082 086 090 098", compensacaoTrimestral},
    {"089 097", aquisicao}, {"119 120 121 122 123 124", reciboEFD},
};

} // namespace

const char *ErroDoRecibo(const QString &recibo)
{
    const QString number = recibo.trimmed();
    if (SoZeros(number))
        return reciboInvalido;
    if (number.size() == 41) {
        if (gCredito.PISPASEPCofins.In_Ano.numero() < 2008)
            return "1190180|1200180|1210180|1220180|1230180|1240180";
        return ReciboHexadecimalInvalido(number) ? reciboInvalido : "";
    }
    if (number.size() != 26 || !SoDigitos(number))
        return reciboInvalido;
    // Most of its check digits follow a rule that only the authority knows.
    if (number.mid(16, 2).toInt() > 50)
        return "1190160|1200160|1210160|1220160|1230160|1240160";
    return number[22].digitValue() != 9 - number[6].digitValue() ? "1190070|1200070|1210070|1220070|1230070|1240070"
                                                                 : "";
}

extern const std::span<const RegrasFicha> RegrasPisCofins = regras;
