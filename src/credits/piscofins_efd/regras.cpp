/*
 * Holds the rules for the rows of each ficha. A rule joins a message code, a condition that is
 * true when the row is wrong, the field to point at and, for some, how severe it is and the values
 * for its text. The conditions look at the row, at other rows through queries, and at gCredito and
 * gDeclaracao. The table regras at the end binds the lists to ficha numbers, and PisCofinsEFD
 * passes it on. Within a list the order counts, since Encerra ends it for rows the later rules are
 * not meant for.
 */
#include "piscofins_efd.h"

#include "credits/condicoes_credito.h"
#include "framework/registros.h"

namespace {

constexpr auto embalagens = Se<CreditoEmbalagens>, mensal = Se<CreditoMensal>;
// Value for the message text: the short code, found through the parent when the row has none.
QStringList codigo(const Row &row) { return {CodigoApurado(row).left(3)}; }

// Whether the document has an assessed credit that an answer excludes.
template <Coluna condicao> bool apurado(const Row &)
{
    // The template argument is a piece of SQL, not a column. It is joined to the document filter
    // with AND, so a condition containing OR would need its own parentheses to stay within this
    // document.
    return ExisteRegistro(TabelaEFD(CreditoApurado), u"Id_Declaracao = ? AND "_s + QLatin1String(condicao.nome),
                          {gDeclaracao.Id_Declaracao});
}
// Any code starting with 3 contradicts the answer that there was no export, while for the other
// question the first three characters must be one of the listed codes.
constexpr auto deExportacao = apurado<"Co_Credito_Apurado LIKE '3%'">,
               deRevenda = apurado<"substr(Co_Credito_Apurado, 1, 3) IN ('105', '205', '305')">;
// Each question has one rule for a blank answer and one for the answer 0 that an assessed credit
// contradicts. A field cannot be both blank and 0, so at most one rule of a pair fails.
constexpr Regra perguntas[] = {
    {"1710210", Vazio<"In_Suspensao_PISPASEPCOFINS">, "In_Suspensao_PISPASEPCOFINS"},
    {"1790210", Todas<embalagens, Vazio<"In_Pessoa_Juridica_Comercial">>, "In_Pessoa_Juridica_Comercial"},
    {"1790220", Todas<embalagens, Um<"In_Pessoa_Juridica_Comercial", "0">, deRevenda>, "In_Pessoa_Juridica_Comercial"},
    {"1710220", Todas<Nao<embalagens>, Vazio<"In_Exportacao_Periodo">>, "In_Exportacao_Periodo"},
    {"1710230", Todas<Nao<embalagens>, Um<"In_Exportacao_Periodo", "0">, deExportacao>, "In_Exportacao_Periodo"},
};

// Of a company that was split off, its share counts in place of the whole.
Money referencia(const Row &row) { return row.money(gCredito.deCisao() ? "Va_Credito_Sucessora" : "Va_Credito"); }
template <Coluna a, Coluna b> bool Menor(const Row &row) { return row.money(a.nome) < row.money(b.nome); }
// Equal amounts pass: at transmission the credit may still be whole, but not greater than the
// reference.
bool referenciaMenor(const Row &row) { return referencia(row) < row.money("Va_Credito_Data_Transmissao"); }
// Catches a credit said to be used before that is still whole: 1000 in total and 1000 at
// transmission. Zero is left out, because two amounts not yet filled in would be equal as well.
bool inteiroMasUsado(const Row &row)
{
    return gCredito.compensadoAntes() && !Zerado<"Va_Credito_Data_Transmissao">(row)
        && referencia(row) == row.money("Va_Credito_Data_Transmissao");
}
// With 800 left at transmission, using 900 fails and using 800 passes.
constexpr auto utilizaDemais = Menor<"Va_Credito_Data_Transmissao", "Va_Utilizado">;
// The first entry ends the list for export credits, which have their own list for the same fichas.
// The rule with Cisao makes the same test as the general one after it and differs in its message,
// so it has to come first.
constexpr Regra valoresEmbalagens[] = {
    Encerra(Nao<embalagens>),
    {"1790310", Todas<UsoAnterior, Zerado<"Va_Credito">>, "Va_Credito"},
    {"1790320", Todas<UsoAnterior, Zerado<"Va_Credito_Data_Transmissao">>, "Va_Credito_Data_Transmissao"},
    {"1790330", Todas<UsoAnterior, Cisao, referenciaMenor>, "Va_Credito_Data_Transmissao"},
    {"1790350", Todas<UsoAnterior, referenciaMenor>, "Va_Credito_Data_Transmissao"},
    {"1790360", inteiroMasUsado, "Va_Credito_Data_Transmissao", Prossegue},
    {"1790340", utilizaDemais, "Va_Credito_Data_Transmissao"},
};
// A refund is judged by its requested amount alone, which is why that rule stands before the
// second Encerra. The zero tests skip monthly credits, but the comparisons after them do not.
constexpr Regra valoresExportacao[] = {
    Encerra(embalagens),
    {"1710060", Todas<Nao<DeclaracaoCompensacao>, Zerado<"Va_Pedido_Ressarcimento">>, "Va_Pedido_Ressarcimento"},
    Encerra(Nao<DeclaracaoCompensacao>),
    {"1710010", Todas<Nao<mensal>, Zerado<"Va_Credito">>, "Va_Credito"},
    {"1710020", Todas<Nao<mensal>, Zerado<"Va_Credito_Data_Transmissao">>, "Va_Credito_Data_Transmissao"},
    {"1710030", Todas<Cisao, referenciaMenor>, "Va_Credito_Data_Transmissao"},
    {"1710050", referenciaMenor, "Va_Credito_Data_Transmissao"},
    {"1710055", inteiroMasUsado, "Va_Credito_Data_Transmissao", Prossegue},
    {"1710040", utilizaDemais, "Va_Credito_Data_Transmissao"},
};

// The share of a credit that was informed before is typed. The assessed credits may have had percentages of their own.
constexpr Regra parte[] = {
    Encerra(Alguma<Nao<Cisao>, Se<CreditoCalculado>>),
    {"1710070", Menor<"Va_Credito", "Va_Credito_Sucessora">, "Va_Credito_Sucessora"},
    {"1710080", AcimaDaParte<"Va_Credito", "Va_Credito_Sucessora">, "Va_Credito_Sucessora", Prossegue},
};

bool semCredito(const Row &row) { return SemCodigo<"Co_Credito_Apurado">(row); }
bool codigoRepetido(const Row &row) { return ExisteOutraLinha(TabelaEFD(CreditoApurado), row, {"Co_Credito_Apurado"}); }
// Exactly 100 percent passes.
bool maisQueTudo(const Row &row) { return row.number("Va_Percentual_Transferido") > 100; }
// Compares with the percentage given for the split as a whole. A row with 60 where the split has
// 40 passes maisQueTudo and is caught only here.
bool maisQueNaCisao(const Row &row)
{
    return row.number("Va_Percentual_Transferido") > gCredito.Va_Percentual_Sucedida;
}
constexpr Regra creditoApurado[] = {
    {"1730010", semCredito, "Co_Credito_Apurado"},
    Encerra(Nao<Cisao>),
    {"1730020", Zerado<"Va_Percentual_Transferido">, "Va_Percentual_Transferido"},
    {"1730025", maisQueTudo, "Va_Percentual_Transferido"},
    AoVerificar({"1730027", maisQueNaCisao, "Va_Percentual_Transferido", Prossegue}),
};
// Kept apart from creditoApurado, where Encerra(Nao<Cisao>) would skip the search for duplicates
// in a company that was not split. Rows without a code leave first, so that they are not taken for
// duplicates of each other.
constexpr Regra creditoUnico[] = {
    Encerra(semCredito),
    {"1730030", codigoRepetido, "Co_Credito_Apurado"},
};

// A month of the period, from 1, in a column
template <int mes> Money valor(const Row &row, const char *column)
{
    // Builds the column name from its stem: Va_Credito with month 2 becomes Va_Credito_Mes2. The
    // month is added as one character, so it must be a single digit.
    return row.money(column + QByteArray("_Mes") + char('0' + mes));
}
template <int mes> QString nomeDoMes() { return MesEAno(MesDoPeriodo(mes)); }
QString nomeDaBase(const Row &row)
{
    // The credit code is part of the key, and a legal base row does not hold it, hence
    // CodigoApurado.
    return RetornaCampo(u"CB_BASE_LEGAL_PISPASEP_COFINS"_s, u"No_Base_Legal"_s,
                        u"Co_Credito = ? AND Co_Base_Legal = ?"_s,
                        {CodigoApurado(row), row.text("Co_Base_Legal_Credito")});
}
template <int mes> bool foraDaVigencia(const Row &row)
{
    const QString month = MesDoPeriodo(mes), year = gCredito.PISPASEPCofins.In_Ano;
    // Only a month with an amount above zero is tested, over its whole length: February 2020 is
    // asked for as 01022020 to 29022020.
    return valor<mes>(row, "Va_Credito") > Money()
        && !VerificaVigenciaBaseLegal(CodigoApurado(row), row.text("Co_Base_Legal_Credito"), u"01"_s + month + year,
                                      DiasDoMes(year, month) + month + year);
}
// The succeeded company assessed no credit after it had come to an end, which is never before the credit's period.
template <int mes> bool depoisDoEvento(const Row &row)
{
    // Compares year and month as text, which works because both sides have the year first and a
    // fixed width. The month of the event itself passes: for an event in March 2020, 202003 is not
    // less than 202003, but an amount in April fails.
    return gCredito.deSucedida() && valor<mes>(row, "Va_Credito") > Money()
        && InverteData(gCredito.Da_Evento_Sucedida).left(6) < gCredito.PISPASEPCofins.In_Ano + MesDoPeriodo(mes);
}
template <int mes> QStringList baseEMes(const Row &row) { return {nomeDaBase(row), nomeDoMes<mes>()}; }
template <int mes> QStringList mesDoValor(const Row &) { return {nomeDoMes<mes>()}; }

// The rules for monthly credits repeat tests made further down under codes of their own, so they
// must stay ahead of the general ones. The month rules pass the name of the base and the month to
// the message.
constexpr Regra baseLegal[] = {
    {"1740010", SemCodigo<"Co_Base_Legal_Credito">, "Co_Base_Legal_Credito"},
    {"1740020", Todas<mensal, Zerado<"Va_Total_Credito">>, "Va_Credito_Mes1"},
    {"1740030", Todas<mensal, foraDaVigencia<1>>, "Va_Credito_Mes1", MessageBox::Error, baseEMes<1>},
    {"1740050", Zerado<"Va_Total_Credito">, "Va_Credito_Mes1"},
    {"1740060", foraDaVigencia<1>, "Va_Credito_Mes1", MessageBox::Error, baseEMes<1>},
    {"1740060", foraDaVigencia<2>, "Va_Credito_Mes2", MessageBox::Error, baseEMes<2>},
    {"1740060", foraDaVigencia<3>, "Va_Credito_Mes3", MessageBox::Error, baseEMes<3>},
};
bool baseRepetida(const Row &row)
{
    // The parent is part of the key: two credits may share a legal base, but one credit may not
    // list it twice.
    return ExisteOutraLinha(TabelaEFD(BaseLegal), row, {"Id_Sequencia_PAI", "Co_Base_Legal_Credito"});
}
// Month 1 needs no rule, since the event falls in that month at the earliest and its own month is
// allowed. Without a base code the list ends, so blank rows are not compared as duplicates.
constexpr Regra eventoEBase[] = {
    Encerra(SemCodigo<"Co_Base_Legal_Credito">),
    {"1740065", depoisDoEvento<2>, "Va_Credito_Mes2", Prossegue, mesDoValor<2>},
    {"1740065", depoisDoEvento<3>, "Va_Credito_Mes3", Prossegue, mesDoValor<3>},
    {"1740070", baseRepetida, "Co_Base_Legal_Credito"},
};

// A balance below zero is told apart from one of exactly zero: the first is an error, the second
// is reported with Prossegue.
bool negativo(const Row &row) { return row.money("Va_Saldo_Passivel_Total") < Money(); }
constexpr auto zerado = Zerado<"Va_Saldo_Passivel_Total">;
template <int mes> bool usoAnteriorDemais(const Row &row)
{
    // A credit of 100 with 60 deducted and 50 compensated earlier fails, as 110 is more than it
    // had. After a split the transferred balance must not be below zero either, even when the sum
    // fits.
    return valor<mes>(row, "Va_Credito")
            < valor<mes>(row, "Va_Parcela_Credito_Deducao") + valor<mes>(row, "Va_Parcela_Credito_Compensacao")
        || (gCredito.deCisao() && valor<mes>(row, "Va_Saldo_Passivel_Evento") < Money());
}
template <int mes> bool usaMaisQueOSaldo(const Row &row)
{
    // After a split the limit is the balance that was transferred, not the whole one. Using
    // exactly the balance passes. In the list saldo, a monthly credit meets this test first as an
    // error for month 1, ahead of the rules that go month by month.
    return valor<mes>(row, gCredito.deCisao() ? "Va_Saldo_Passivel_Evento" : "Va_Saldo_Passivel")
        < valor<mes>(row, "Va_Credito_Utilizado");
}
// The order of the values is month, then code, and has to fit the message text.
template <int mes> QStringList mesECodigo(const Row &row) { return {nomeDoMes<mes>(), codigo(row).first()}; }

// What a refund asks for is computed; only a declaration can use too much.
constexpr Regra saldo[] = {
    {"1770010", negativo, "Va_Saldo_Passivel_Total", MessageBox::Error, codigo},
    {"1770070", Todas<Se<UtilizadoCalculado>, zerado>, "Va_Saldo_Passivel_Total", Prossegue, codigo},
    {"1770020", Todas<Nao<Se<UtilizadoCalculado>>, zerado>, "Va_Saldo_Passivel_Total", Prossegue, codigo},
    {"1770050", Todas<mensal, Cisao, usaMaisQueOSaldo<1>>, "Va_Credito_Utilizado_Mes1", MessageBox::Error, codigo},
    {"1770030", Todas<mensal, usaMaisQueOSaldo<1>>, "Va_Credito_Utilizado_Mes1", MessageBox::Error, codigo},
    {"1770040", usoAnteriorDemais<1>, "Va_Parcela_Credito_Deducao_Mes1", Prossegue, mesECodigo<1>},
    {"1770040", usoAnteriorDemais<2>, "Va_Parcela_Credito_Deducao_Mes2", Prossegue, mesECodigo<2>},
    {"1770040", usoAnteriorDemais<3>, "Va_Parcela_Credito_Deducao_Mes3", Prossegue, mesECodigo<3>},
    Encerra(Se<UtilizadoCalculado>),
    {"1770065", Todas<Cisao, usaMaisQueOSaldo<1>>, "Va_Credito_Utilizado_Mes1", Prossegue, mesECodigo<1>},
    {"1770065", Todas<Cisao, usaMaisQueOSaldo<2>>, "Va_Credito_Utilizado_Mes2", Prossegue, mesECodigo<2>},
    {"1770065", Todas<Cisao, usaMaisQueOSaldo<3>>, "Va_Credito_Utilizado_Mes3", Prossegue, mesECodigo<3>},
    Encerra(Cisao),
    {"1770055", usaMaisQueOSaldo<1>, "Va_Credito_Utilizado_Mes1", Prossegue, mesECodigo<1>},
    {"1770055", usaMaisQueOSaldo<2>, "Va_Credito_Utilizado_Mes2", Prossegue, mesECodigo<2>},
    {"1770055", usaMaisQueOSaldo<3>, "Va_Credito_Utilizado_Mes3", Prossegue, mesECodigo<3>},
};

// One ficha may have several lists, and Encerra ends only the list it stands in. Merging two of
// them would let the exit of the first hide the rules of the second. The four numbers of an entry
// belong to kinds 18, 19, 22 and 23.
const RegrasFicha regras[] = {
    {"171 178 185 192", TentaTodas(perguntas)},
    {"171 178 185 192", valoresEmbalagens},
    {"171 178 185 192", valoresExportacao},
    {"171 178 185 192", parte},
    {"173 180 187 194", creditoApurado},
    {"173 180 187 194", creditoUnico},
    {"174 174C 181 181C 188 188C 195 195C", baseLegal},
    {"174 174C 181 181C 188 188C 195 195C", eventoEBase},
    {"175 182 189 196", RegrasDeducao},
    {"176 183 190 197", RegrasCompensacao},
    {"177 184 191 198", saldo},
};

} // namespace

// The span holds just the address and length of regras, which are known before any dynamic
// initialisation, so PisCofinsEFD can copy it from another source file while it is being built.
extern const std::span<const RegrasFicha> RegrasPisCofinsEFD = regras;
