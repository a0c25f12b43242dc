/*
 * Joins the parts of the digital bookkeeping credits into the one object PisCofinsEFD, and answers
 * the questions its forms, rules and printing share. The kind of credit of the open document
 * selects the ficha number, and the number selects the table, so one set of code serves four
 * kinds. The answers read gDeclaracao and gCredito at each call and follow the document that is
 * open at that moment.
 */
#include "piscofins_efd.h"

#include "framework/dicionario.h"
#include "framework/registros.h"
#include "printing/consultas_impressao.h"
#include "verification/pendencias.h"

const char *NumeroFicha(FichaEFD ficha)
{
    // The columns follow the order of FichaEFD, whose value is the index: for kind 19, Deducoes is
    // 4 and gives 182. A change to the enum has to be made in each row here too.
    static constexpr struct {
        const char *tipo, *fichas[7];
    } creditos[] = {
        {"18", {"171", "172", "173", "174", "175", "176", "177"}},
        {"19", {"178", "179", "180", "181", "182", "183", "184"}},
        {"22", {"185", "186", "187", "188", "189", "190", "191"}},
        {"23", {"192", "193", "194", "195", "196", "197", "198"}},
    };
    for (const auto &credit : creditos)
        if (gDeclaracao.Co_Tipo_Credito == credit.tipo)
            return credit.fichas[ficha];
    // Another kind of credit ends in an exception, also through TabelaEFD, so callers must know
    // the kind first.
    throw std::logic_error("no credit of the digital bookkeeping");
}

QString TabelaEFD(FichaEFD ficha) { return RetornaTabelaFicha(QString::fromLatin1(NumeroFicha(ficha))); }

bool CreditoEmbalagens() { return Contem("22 23", gDeclaracao.Co_Tipo_Credito); }

// True for every refund. In a declaration it takes a credit not informed before that is from
// packaging or monthly; a quarterly export credit gives false there.
bool CreditoCalculado()
{
    const bool informed = gCredito.usadoAntes();
    return !gDeclaracao.declaracaoCompensacao() || (!informed && (CreditoEmbalagens() || CreditoMensal()));
}

bool UtilizadoCalculado() { return !gDeclaracao.declaracaoCompensacao() && !CreditoEmbalagens(); }

// Rows below a credit lack the code, so it is fetched from the parent row, which costs one query
// per call.
QString CodigoApurado(const Row &linha)
{
    return linha.has("Co_Credito_Apurado")
        ? linha.text("Co_Credito_Apurado")
        : RetornaCampo(TabelaEFD(CreditoApurado), u"Co_Credito_Apurado"_s, u"Id_Sequencia = ?"_s,
                       {linha.integer("Id_Sequencia_PAI")});
}

// The name is looked up by the full code, though only three characters of it are shown.
QString NomeCreditoApurado(const QString &codigo)
{
    return codigo.left(3) + u'-' + RetornaCreditoPisCofinsImpressao(codigo);
}

// A code that is not in the table gives false, like one whose flag is off.
bool CreditoPermiteDeducaoCompensacao(const QString &codigo)
{
    return ExisteRegistro(u"CB_CREDITOS_PISPASEP_COFINS"_s, u"Co_Credito = ? AND DeducaoCompensacao"_s, {codigo});
}

namespace {

constexpr FormaPorNome formas[] = {
    {"frmInfCredPispasepCofinsExportacaoExcetoEmbalagens", Cabecalho<CabecalhoEFD>},
    {"frmInfCredPispasepCofinsNaoCumulaEmbalagens", Cabecalho<CabecalhoEFD>},
    {"frmPISPASEPCofinsConsolidaCreditos", Lista<ListaConsolidacao>},
    {"frmPISPASEPCofinsCreditoApurado", Lista<ListaCreditosApurados>},
    {"frmPisPasepCofinsDetBaseLegalCredito", Lista<ListaBasesLegais>},
    {"frmPISPASEPCofinsDeducaoCredito", Lista<ListaDeducoesEFD>},
    {"frmPISPASEPCofinsCompensacaoCredito", Lista<ListaCompensacoesEFD>},
    {"frmPISPASEPCofinsDemonsSaldoCredito", Cabecalho<DemonstrativoSaldo>},
};
// The check of the assessed credits covers what is below them.
constexpr Verificacao verificacoes[] = {
    {"171 178 185 192", VerificaCabecalho},
    {"172 179 186 193", Verifica_Ficha_Consolidacao_Creditos_PISPASEP_Cofins},
    {"173 180 187 194", Verifica_Ficha_Credito_Apurado_PISPASEP_Cofins},
    {"174 175 176 177 181 182 183 184 188 189 190 191 195 196 197 198", SemVerificacao},
};
// Each total is the sum of its three months, for instance 100 + 50 + 0 = 150, in the tables of
// both groups of credits.
constexpr Formula formulas[] = {
    {"PISPASEP_COFINS_DET_BASE_LEGAL_CREDITOS_EXCETO_EMBALAGENS PISPASEP_COFINS_DET_BASE_LEGAL_CREDITOS_EMBALAGENS",
     "Va_Total_Credito", "Va_Credito_Mes1 Va_Credito_Mes2 Va_Credito_Mes3"},
    {"PISPASEP_COFINS_DEMONS_SALDO_CREDITO_EXCETO_EMBALAGENS PISPASEP_COFINS_DEMONS_SALDO_CREDITO_EMBALAGENS",
     "Va_Credito_Utilizado_Total", "Va_Credito_Utilizado_Mes1 Va_Credito_Utilizado_Mes2 Va_Credito_Utilizado_Mes3"},
};
constexpr RecalculoCredito recalculos[] = {{"18 19 22 23", RecalculaTotaisCreditoApurado}};

} // namespace

extern const FamiliaCredito PisCofinsEFD{
    .formas = formas, .regras = RegrasPisCofinsEFD, .verificacoes = verificacoes, .formulas = formulas,
    .impressas = ImpressaoPisCofinsEFD, .recalculos = recalculos};
