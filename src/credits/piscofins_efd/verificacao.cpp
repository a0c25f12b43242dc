/*
 * Checks a whole document and stores an issue for each fault found. The consolidation is checked
 * by its sums. The assessed credits are checked row by row with the rules of their ficha, and a
 * row that passes leads on to its legal bases, deductions, compensations and balance. These lower
 * fichas are judged here, through their parent, and for that reason have no check of their own in
 * the family.
 */
#include "piscofins_efd.h"

#include "framework/registros.h"
#include "verification/pendencias.h"

namespace {

QStringList codigo(const Row &row) { return {CodigoApurado(row).left(3)}; }
// Applied by verificaFilhas to deductions only, and only once a row has passed the rules of its
// ficha.
constexpr Regra utilizacao[] = {
    {"1750005", UtilizadaDepoisDaTransmissao, "In_Mes_Utilizacao", MessageBox::Error, codigo},
};

// Judges what is below an assessed credit by the rules of its ficha; false when nothing is.
bool verificaFilhas(FichaEFD ficha, const Row &credito)
{
    // One place serves all rows of the loop: ficha and parent stay fixed, while the line is set
    // anew for each row.
    Pendencia place{.ficha = QString::fromLatin1(NumeroFicha(ficha)), .linhaPai = credito.integer("Id_Sequencia")};
    const std::vector<Regras> rules = RegrasDaFicha(place.ficha);
    Query row(u"SELECT * FROM %1 WHERE Id_Sequencia_PAI = ? ORDER BY Id_Sequencia"_s.arg(TabelaEFD(ficha)),
              {credito.integer("Id_Sequencia")});
    bool any = false;
    // The flag is set in the step of the loop, so it tells that a row exists, whether or not it
    // had faults.
    for (; row.next(); any = true) {
        place.linha = row.integer("Id_Sequencia");
        if (row.has("N")) {
            // Gives a text such as "Crédito Apurado: 301 - Linha: 02".
            place.local = u"Crédito Apurado: %1 - Linha: %2"_s
                .arg(codigo(credito).first(), DoisDigitos(int(row.integer("N"))));
            place.formato = u"01"_s;
        }
        // The |= below calls GravaFalhas for each list even after a refusal, so faults of later
        // lists are stored too.
        bool refused = false;
        for (Regras list : rules)
            refused |= GravaFalhas(list, row, place);
        if (ficha == Deducoes && !refused)
            GravaFalhas(utilizacao, row, place);
    }
    return any;
}

// Missing deductions are always reported, missing compensations only if the credit allows that
// use, and a missing balance not at all. With semBases the document has no legal base anywhere,
// and the caller reports that once instead of once per credit.
void verificaCredito(const Row &credito, bool semBases)
{
    const QString code = credito.text("Co_Credito_Apurado");
    // The issue is about a row that does not exist, so it carries the parent and NovaLinha in
    // place of a line.
    const auto store = [&](FichaEFD ficha, const QString &codigo, const QString &valor) {
        GravaPendencia({.ficha = QString::fromLatin1(NumeroFicha(ficha)), .codigo = codigo, .valores = {valor},
                        .linhaPai = credito.integer("Id_Sequencia")}, NovaLinha);
    };
    if (!verificaFilhas(BaseLegal, credito) && !semBases)
        store(BaseLegal, u"1740080"_s, code.left(3));
    if (!verificaFilhas(Deducoes, credito))
        store(Deducoes, u"1750010"_s, NomeCreditoApurado(code));
    if (!verificaFilhas(Compensacoes, credito) && CreditoPermiteDeducaoCompensacao(code))
        store(Compensacoes, u"1760010"_s, NomeCreditoApurado(code));
    verificaFilhas(SaldoCredito, credito);
}

} // namespace

void Verifica_Ficha_Consolidacao_Creditos_PISPASEP_Cofins(const QString &ficha)
{
    const auto sum = [](FichaEFD role, const char *column) {
        return SomaCampoTabela(TabelaEFD(role), QString::fromLatin1(column), u"Id_Declaracao = ?"_s,
                               {gDeclaracao.Id_Declaracao});
    };
    // The use spread over the credits must equal the use stated in the header. With 900 against
    // 1000 a declaration gets 1720020 with both amounts; too much is reported like too little.
    // When no balance is left, only 1720010 is stored.
    const Money used = sum(Consolidacao, "Va_Total_Credito_Utilizado"), needed = sum(CreditoEFD, "Va_Utilizado");
    if (sum(Consolidacao, "Va_Total_Saldo_Credito") <= Money())
        GravaPendencia({.ficha = ficha, .codigo = u"1720010"_s,
                        .fichaDoCampo = QString::fromLatin1(NumeroFicha(CreditoApurado))}, SemCampo);
    else if (gDeclaracao.declaracaoCompensacao() && used != needed)
        GravaPendencia({.ficha = ficha, .codigo = u"1720020"_s, .valores = {used.toString(), needed.toString()},
                        .fichaDoCampo = QString::fromLatin1(NumeroFicha(SaldoCredito))}, "Va_Credito_Utilizado_Mes1");
}

void Verifica_Ficha_Credito_Apurado_PISPASEP_Cofins(const QString &ficha)
{
    // The codes offered for the period are collected once, before the loop.
    QSet<QString> valid;
    for (const Opcao &credit : OpcoesCreditoPisCofins(RetornaInicioPeriodoCredito(), RetornaFimPeriodoCredito()))
        valid.insert(credit.codigo);
    const bool noBases =
        !ExisteRegistro(TabelaEFD(BaseLegal), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    bool any = false, judged = false;
    for (Query row = LinhasDaFicha(ficha, u"Co_Credito_Apurado"_s); row.next(); any = true) {
        bool refused = false;
        for (Regras rules : RegrasDaFicha(ficha))
            refused |= GravaFalhas(rules, row, LugarDaLinha(u"02"_s, ficha, row));
        // A refused credit is not followed to the rows below it. The step of the loop still sets
        // any, but judged stays false, so refused credits alone do not lead to the issue about
        // missing detail.
        if (refused)
            continue;
        // A code not offered for the period is reported with the month or with a text like
        // 1°Trim./2020, but the rows below it are still checked.
        const TipoCreditoPISPASEPCofins &period = gCredito.PISPASEPCofins;
        if (!valid.contains(row.text("Co_Credito_Apurado")))
            GravaPendencia({.ficha = ficha, .codigo = CreditoMensal() ? u"1730050"_s : u"1730060"_s,
                            .valores = {codigo(row).first(),
                                        CreditoMensal() ? MesEAno(period.In_Mes)
                                                        : period.In_Trimestre + u"°Trim./"_s + period.In_Ano},
                            .linha = row.integer("Id_Sequencia")}, "Co_Credito_Apurado");
        verificaCredito(row, noBases);
        judged = true;
    }
    // One issue stands for all credits without their detail.
    if (!any || (judged && noBases))
        GravaPendencia({.ficha = any ? QString::fromLatin1(NumeroFicha(BaseLegal)) : ficha, .codigo = u"1730040"_s},
                       NovaLinha);
}
