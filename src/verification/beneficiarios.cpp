/*
 * Checks the lists of beneficiaries and compares the sum of their percentages with the whole.
 * checkRows goes through the rows, stores their own failures and hands back the sum, from which
 * the two public functions then judge the list. An empty optional stands for a list without rows,
 * which differs from rows that add up to zero.
 */
#include "fichas.h"

#include "entry/regras_beneficiario.h"
#include "framework/consultas.h"
#include "framework/registros.h"
#include "pendencias.h"

namespace {

// Checks each row up to its first failure; returns the sum of the shares, nothing when there is no row.
std::optional<Money> checkRows(const QString &ficha)
{
    std::optional<Money> sum;
    // Nu_Iguais counts the rows of the same beneficiary. Type '01' is compared by the first 8
    // characters only, so 12345678000195 and 12345678000276 give 2 on both rows.
    for (Query row(u"SELECT *, count(*) OVER (PARTITION BY Co_Tipo_Contribuinte = '01', "
                   "substr(Nu_CPFCNPJ_Beneficiario, 1, iif(Co_Tipo_Contribuinte = '01', 8, 14))) AS Nu_Iguais "
                   "FROM DADOS_BANCARIOS WHERE Id_Declaracao = ? ORDER BY N"_s,
             {gDeclaracao.Id_Declaracao});
         row.next();) {
        sum = sum.value_or(Money()) + row.money("Va_Percentual_Cabivel");
        // The share was added before these checks, so a row that fails still counts in the sum.
        // The break leaves the chains of this row, not the rows.
        for (Regras chain : RegrasBeneficiario(ficha, row, Verificando))
            if (GravaFalhas(chain, row, LugarDaLinha(u"01"_s, ficha, row)))
                break;
    }
    return sum;
}

constexpr Money whole = Money::fromCents(100'00);

void storeSum(const QString &ficha, const QString &codigo, Money sum = {})
{
    // A sum below 100.00 can be mended by another row, so the issue leads to a new line; otherwise
    // it names no field.
    GravaPendencia({.botao = u"01"_s, .ficha = ficha, .codigo = codigo, .valores = {sum.toString()}},
                   sum < whole ? NovaLinha : SemCampo);
}

} // namespace

void Verifica_Ficha_Beneficiarios_Liquidacao(const QString &ficha)
{
    const auto sum = checkRows(ficha);
    if (!sum)
        storeSum(ficha, u"0030255"_s);
    else if (*sum != whole)
        storeSum(ficha, *sum < whole ? u"0030260"_s : u"0030270"_s, *sum);
}

void Verifica_Ficha_Outros_Beneficiarios(const QString &ficha)
{
    const auto sum = checkRows(ficha);
    if (!sum)
        storeSum(ficha, u"0031155"_s);
    else if (*sum > whole)
        storeSum(ficha, u"0031160"_s, *sum);
    if (gCredito.In_Outros_Beneficiarios != "1") {
        // An heir may ask for his share alone.
        if (sum && *sum < whole)
            storeSum(ficha, u"0031165"_s, *sum);
        return;
    }
    // The holder keeps a part.
    const Money total = sum.value_or(Money())
        + SomaCampoTabela(
            u"DECLARACAO"_s, u"Va_Percentual_Cabivel"_s, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    // With 60.00 for the others and 30.00 for the holder the total is 90.00, which gives 0031170.
    if (total != whole)
        storeSum(ficha, total < whole ? u"0031170"_s : u"0031180"_s, total);
}
