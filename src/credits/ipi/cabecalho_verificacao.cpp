/*
 * Checks the amounts of the IPI credit and records what fails as pending issues.
 * Verifica_Ficha_Credito_IPI picks one set of rules for a taxpayer and another for a head office
 * without IPI, then adds rules on the book balance where the credit comes from the books. Those
 * depend on issues already recorded for the books, so the books have to be checked before. The
 * residual credit has its own rules, which repeat the arithmetic of its calculation from the typed
 * amounts.
 */
#include "cabecalho.h"

#include "credits/condicoes_credito.h"
#include "framework/consultas.h"
#include "verification/pendencias.h"

namespace {

constexpr auto pedido = Se<&TipoDeclaracao::pedidoRessarcimento>, antigo = Se<RetificaAntesDeAbril2007>;

// Equal amounts do not count as less, so a request for the full credit passes.
template <Coluna menor, Coluna maior> bool Menor(const Row &row)
{
    return row.money(menor.nome) < row.money(maior.nome);
}
// Named once because both sets of rules use most of them. creditoMenor means that the credit is
// smaller than the amount asked for or used, not that it is small in itself.
constexpr auto semSaldo = Zerado<"Va_Saldo">, semPedido = Zerado<"Va_Pedido_ou_Utilizado">,
    semCredito = Zerado<"Va_Credito">, creditoMenor = Menor<"Va_Credito", "Va_Pedido_ou_Utilizado">,
    saldoMenorQueCredito = Menor<"Va_Saldo", "Va_Credito">, saldoMenor = Menor<"Va_Saldo", "Va_Pedido_ou_Utilizado">,
    maisQueAParte = AcimaDaParte<"Va_Saldo", "Va_Credito">;

// Shared by both sets of rules, so that the same message is given for either kind of taxpayer.
constexpr Regra inteiro = {"0100190", InteiroMasUsado<"Va_Saldo">, "Va_Credito", Prossegue};

// Each of these is told, whatever the others find.
constexpr Regra contribuinte[] = {
    {"0100010", Todas<UsoAnterior, semSaldo>, "Va_Saldo"},
    {"0100020", Todas<pedido, Alguma<UsoAnterior, antigo>, semPedido>, "Va_Pedido_ou_Utilizado"},
    {"0100052", Todas<pedido, Nao<UsoAnterior>, Nao<antigo>, Nao<Cisao>, semPedido>, "Va_Pedido_ou_Utilizado"},
    {"0100030", Todas<UsoAnterior, Cisao, semCredito>, "Va_Credito"},
    {"0100040", Todas<UsoAnterior, Nao<Cisao>, semCredito>, "Va_Credito"},
    {"0100050", Todas<Nao<UsoAnterior>, Cisao, semCredito>, "Va_Credito"},
    {"0100080", Todas<pedido, UsoAnterior, Cisao, creditoMenor>, "Va_Pedido_ou_Utilizado"},
    {"0100100", Todas<pedido, UsoAnterior, Nao<Cisao>, creditoMenor>, "Va_Pedido_ou_Utilizado"},
    {"0100120", Todas<pedido, Nao<UsoAnterior>, antigo, Cisao, creditoMenor>, "Va_Pedido_ou_Utilizado"},
    {"0100160", Todas<DeclaracaoCompensacao, UsoAnterior, Cisao, creditoMenor>, "Va_Credito"},
    {"0100170", Todas<DeclaracaoCompensacao, UsoAnterior, Nao<Cisao>, creditoMenor>, "Va_Credito"},
    {"0100180", Todas<DeclaracaoCompensacao, Nao<UsoAnterior>, Cisao, creditoMenor>, "Va_Credito"},
    {"0100090", Todas<UsoAnterior, Cisao, saldoMenorQueCredito>, "Va_Credito"},
    {"0100110", Todas<UsoAnterior, Nao<Cisao>, saldoMenorQueCredito>, "Va_Credito"},
    // The amount of the first document may lack what the successor took over.
    {"0100195", Todas<UsoAnterior, maisQueAParte, Nao<saldoMenorQueCredito>>, "Va_Credito", Prossegue},
    inteiro,
};

// The presumed credit of a head office, which the journal tells for each month
Money creditoDosMeses()
{
    // The three monthly columns are added within each row and then over the rows of the
    // declaration.
    return SomaCampoTabela(u"IPI_CP_MATRIZ"_s, u"VA_CPA_Mes1 + VA_CPA_Mes2 + VA_CPA_Mes3"_s, u"Id_Declaracao = ?"_s,
                           {gDeclaracao.Id_Declaracao});
}
bool saldoMaiorQueMeses(const Row &row) { return row.money("Va_Saldo") > creditoDosMeses(); }
QStringList saldoEMeses(const Row &row)
{
    // The message gets the same two amounts that the rule compared, in the order balance, then
    // months.
    return {row.money("Va_Saldo").toString(), creditoDosMeses().toString()};
}
// What it gave to other establishments in the quarter is no longer its own.
Money transferido()
{
    // The period runs from the first to the last month of the quarter, both included: quarter 3 of
    // 2004 covers July to September 2004.
    const QString &year = gCredito.IPI.In_Ano_Apuracao, &quarter = gCredito.IPI.In_Trimestre_Apuracao;
    return SomaCampoTabela(u"IPI_NF_SAIDA_TRANSF_CREDITO"_s, u"Va_Transferencia"_s,
        u"Id_Declaracao = ? AND Ano_Mes_Trimestre BETWEEN ? AND ?"_s,
        {gDeclaracao.Id_Declaracao, year + PrimeiroMesTrimestre(quarter), year + UltimoMesTrimestre(quarter)});
}
// Tells only what the rule before has not: with 1000 in the months and 200 transferred, a balance
// of 900 is told here, one of 1100 falls to saldoMaiorQueMeses, and one of 800 passes.
bool saldoComTransferido(const Row &row)
{
    return !saldoMaiorQueMeses(row) && row.money("Va_Saldo") > creditoDosMeses() - transferido();
}
QStringList mesesETransferido(const Row &) { return {creditoDosMeses().toString(), transferido().toString()}; }
// Entries that differ only in Cisao and Nao<Cisao> test the same amounts under separate codes, so
// at most one of such a pair applies. A new case needs both halves. The comparison with the months
// holds only without an earlier use, and its two rules name a function that supplies the amounts
// for the message.
constexpr Regra matriz[] = {
    {"0100015", semSaldo, "Va_Saldo"},
    {"0100017", Todas<Nao<UsoAnterior>, saldoMaiorQueMeses>, "Va_Saldo", MessageBox::Error, saldoEMeses},
    {"0100018", Todas<Nao<UsoAnterior>, saldoComTransferido>, "Va_Saldo", Prossegue, mesesETransferido},
    {"0100020", Todas<pedido, semPedido>, "Va_Pedido_ou_Utilizado"},
    {"0100035", Todas<UsoAnterior, Cisao, semCredito>, "Va_Credito"},
    {"0100045", Todas<UsoAnterior, Nao<Cisao>, semCredito>, "Va_Credito"},
    {"0100055", Todas<Nao<UsoAnterior>, Cisao, semCredito>, "Va_Credito"},
    {"0100075", Todas<pedido, saldoMenor>, "Va_Pedido_ou_Utilizado"},
    {"0100145", Todas<DeclaracaoCompensacao, saldoMenor>, "Va_Saldo"},
    {"0100085", Todas<pedido, UsoAnterior, Cisao, creditoMenor>, "Va_Pedido_ou_Utilizado"},
    {"0100105", Todas<pedido, UsoAnterior, Nao<Cisao>, creditoMenor>, "Va_Pedido_ou_Utilizado"},
    {"0100125", Todas<pedido, Nao<UsoAnterior>, Cisao, creditoMenor>, "Va_Pedido_ou_Utilizado"},
    {"0100165", Todas<DeclaracaoCompensacao, UsoAnterior, Cisao, creditoMenor>, "Va_Credito"},
    {"0100175", Todas<DeclaracaoCompensacao, UsoAnterior, Nao<Cisao>, creditoMenor>, "Va_Credito"},
    {"0100176", Todas<DeclaracaoCompensacao, Nao<UsoAnterior>, Cisao, creditoMenor>, "Va_Credito"},
    {"0100095", Todas<UsoAnterior, maisQueAParte>, "Va_Credito"},
    {"0100115", Todas<UsoAnterior, Nao<Cisao>, saldoMenorQueCredito>, "Va_Credito"},
    {"0100135", Todas<Nao<UsoAnterior>, maisQueAParte>, "Va_Credito"},
    inteiro,
};

// While the books have issues that change the balance, it says nothing about the amount asked for.
bool booksComplete()
{
    // The column is searched for within this list, so a recorded issue counts if its code appears
    // here. A new check that can change the book balance needs its code added, or the balance
    // rules would run on unfinished books.
    static constexpr char issues[] =
        "0110065 0110070 0110075 0110080 0150230 0150240 0210058 0210080 0210087 0210090";
    // Both fichas must be free of periods without entries before the recorded issues are even
    // looked up.
    return !PeriodoSemLancamentoIPI(u"011"_s) && !PeriodoSemLancamentoIPI(u"012"_s)
        && !ExisteRegistro(u"ERRO_PENDENCIA"_s, u"instr(?, Nu_Mensagem)"_s, {QLatin1String(issues)});
}
// The successor has a percentage of what the quarter left. The later books may show the rest alone.
bool maisQueAParteDoTrimestre(const Row &row)
{
    // Va_MSC is left out, although Va_Saldo takes it into account: a later use in the books would
    // lower it and make a correct share look too large. With 500, 400 and 100 in Va_LC, Va_SC and
    // Va_MSC the share is measured against 400.
    return MaisQueAParte(std::min(row.money("Va_LC"), row.money("Va_SC")), row.money("Va_Credito"));
}
// These compare with a balance computed from the books, so they run only when booksComplete()
// holds. Without a split the amount itself is compared, after one the credit taken over.
constexpr Regra saldo[] = {
    {"0100140", Todas<DeclaracaoCompensacao, Nao<Cisao>, saldoMenor>, "Va_Saldo"},
    {"0100070", Todas<pedido, Nao<Cisao>, antigo, saldoMenor>, "Va_Pedido_ou_Utilizado"},
    {"0100130", Todas<Cisao, saldoMenorQueCredito>, "Va_Credito"},
    {"0100195", maisQueAParteDoTrimestre, "Va_Credito", Prossegue},
};
// The amount is to be looked at here, not where its parts are typed.
constexpr Regra valorDoPedido[] = {
    {"0100005", Todas<pedido, Alguma<Cisao, Nao<antigo>>, Nao<semPedido>>, SemCampo},
};

// ---- Residual credit ----

template <Coluna a, Coluna b> Money Soma(const Row &row) { return row.money(a.nome) + row.money(b.nome); }
// The credit less what the books and earlier declarations have used
Money unused(const Row &row)
{
    // A credit of 1000 with 100 used for debits and 300 in declarations leaves 600. After a split
    // CreditoResidual starts from the share instead of the full credit.
    return CreditoResidual(row)
        - Soma<"Va_Resid_Utilizacao_com_Debitos_IPI", "Va_Resid_Declaracoes_Compensacao_Transmitidas">(row);
}
bool nothingSent(const Row &row)
{
    // Only a sum of zero is told, so one of the two amounts is enough to pass.
    return Soma<"Va_Resid_Declaracoes_Compensacao_Transmitidas", "Va_Resid_Pedidos_Ressarcimento_Transmitidos">(row)
        .isZero();
}
// Equality is told as well: 600 unused against 600 in declarations without reversal leaves
// nothing.
bool noBalance(const Row &row) { return unused(row) <= row.money("Va_Resid_Kelta_Vinculadas_Zun_Nao_Ressarcidos"); }
bool negativeRequest(const Row &row)
{
    // Here equality passes, unlike in noBalance: requests of 600 against 600 unused give a
    // residual of zero, while 650 would make it negative. The typed amounts are compared instead
    // of the stored residual, which has been through ZeroOutOfRange.
    return unused(row) < row.money("Va_Resid_Pedidos_Ressarcimento_Transmitidos");
}

// The first entry is a reminder that the amount must leave the books, the others compare typed
// amounts. Two of them concern the credit after a split, whose column is the one CreditoResidual
// then reads.
constexpr Regra residual[] = {
    {"1010010", [](const Row &row) { return row.money("Va_Resid_Pedido_Ressarcimento_Residual") > Money(); }, SemCampo,
     Prossegue},
    {"1010040", Zerado<"Va_Resid_Credito_Apurado">, "Va_Resid_Credito_Apurado"},
    {"1010050", nothingSent, "Va_Resid_Pedidos_Ressarcimento_Transmitidos"},
    {"1010070", Todas<Cisao, Zerado<"Va_Resid_Credito_Apurado_Apos_Cisao">>, "Va_Resid_Credito_Apurado_Apos_Cisao"},
    {"1010080", AcimaDaParte<"Va_Resid_Credito_Apurado", "Va_Resid_Credito_Apurado_Apos_Cisao">,
     "Va_Resid_Credito_Apurado_Apos_Cisao"},
    {"1010020", noBalance, "Va_Resid_Declaracoes_Compensacao_Transmitidas"},
    {"1010030", negativeRequest, "Va_Resid_Pedidos_Ressarcimento_Transmitidos"},
    {"1010060",
     Menor<"Va_Resid_Pedidos_Ressarcimento_Transmitidos", "Va_Resid_Kelta_Vinculadas_Zun_Nao_Ressarcidos">,
     "Va_Resid_Kelta_Vinculadas_Zun_Nao_Ressarcidos"},
};

} // namespace

// Runs up to three sets of rules on the single row of the ficha, from the general ones to those
// that need the books.
void Verifica_Ficha_Credito_IPI(const QString &ficha)
{
    const Pendencia place{.ficha = ficha};
    Query row = LinhasDaFicha(ficha);
    // Without a row, or in a document that is neither a request nor a declaration of compensation,
    // nothing is recorded.
    if (!row.next() || (!gDeclaracao.pedidoRessarcimento() && !gDeclaracao.declaracaoCompensacao()))
        return;
    // TentaTodas has the rules tried independently, so one failure does not hide the others.
    GravaFalhas(TentaTodas(ContribuinteIPI() ? Regras(contribuinte) : Regras(matriz)), row, place);
    // From here on the balance comes from the books. A head office without IPI has none, and after
    // an earlier use the balance was typed.
    if (!ContribuinteIPI() || gCredito.usadoAntes())
        return;
    if (booksComplete())
        GravaFalhas(saldo, row, place);
    // Stands outside the condition above, so the amount of the request is pointed out even while
    // the books are incomplete.
    GravaFalhas(valorDoPedido, row, place);
}

// Needs neither the kind of taxpayer nor the state of the books, as the residual amounts are
// typed. Without a row nothing is recorded.
void Verifica_Ficha_Credito_Residual_IPI(const QString &ficha)
{
    Query row = LinhasDaFicha(ficha);
    if (row.next())
        GravaFalhas(residual, row, {.ficha = ficha});
}
