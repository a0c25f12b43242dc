#include "saldo_negativo.h"

#include "credits/condicoes_credito.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "verification/pendencias.h"

namespace {

bool irpj() { return gDeclaracao.Co_Tipo_Credito == "02"; }

// What the balance is made of beside the tax paid abroad. Offsets of variable income count for IRPJ alone.
constexpr struct {
    const char *ficha, *valor;
} listas[] = {
    {"029", "Va_Imposto"}, {"030", "Va_Utilizado_Periodo"}, {"031", "Va_Estimativa_Compensada"},
    {"032", "Va_Estimativa_Parcelada"}, {"033", "Va_Estimativa_Compensada"}, {"161", "Va_Debito_Compensado"},
};
Money parcelas(const Row &row)
{
    Money sum = row.money("Va_IR_Pago_Exterior");
    for (const auto &list : listas)
        if (irpj() || QLatin1String(list.ficha) != "161")
            sum += SomaCampoTabela(RetornaTabelaFicha(QLatin1String(list.ficha)), QLatin1String(list.valor),
                                   u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    return sum;
}

bool acimaDoLimite(const Row &row)
{
    const Money rate = row.money("Va_Selic_Acumulada");
    return row.money("Va_Credito").plusPercent(rate) > MaxMoney
        || row.money("Va_Pedido_ou_Utilizado").plusPercent(rate) > MaxMoney;
}
bool parcelasAcimaDoLimite(const Row &row) { return !Zerado<"Va_Saldo_Negativo">(row) && parcelas(row) > MaxMoney; }
constexpr Regra limites[] = {
    {"0005500", acimaDoLimite, "Va_Credito"},
    {"0005500", parcelasAcimaDoLimite, "Va_Saldo_Negativo"},
};

bool parcelasAbaixoDoSaldo(const Row &row)
{
    return !gCredito.usadoAntes() && parcelas(row) < row.money("Va_Saldo_Negativo");
}
constexpr Regra valores[] = {
    {"0270005|0340005", Zerado<"Va_Saldo_Negativo">, "Va_Saldo_Negativo"},
    {"0270007|0340007", parcelasAbaixoDoSaldo, "Va_Saldo_Negativo"},
    {"0270017|0340017", Zerado<"Va_Credito">, "Va_Credito"},
    {"0270015|0340015", AcimaDaParte<"Va_Saldo_Negativo", "Va_Credito">, "Va_Credito", Prossegue},
    {"0270020|0340020", AcimaDoInicial<"Va_Saldo_Negativo">, "Va_Credito", Prossegue},
    {"0270040|0340040", InteiroMasUsado<"Va_Saldo_Negativo">, "Va_Credito", Prossegue},
    {"0270025|0340025", SemSelic, "Va_Selic_Acumulada"},
    {"0270030|0340030", AcimaDoAtualizado<"Va_Pedido_ou_Utilizado">, "Va_Credito"},
};

constexpr Regra credito[] = {
    {"0270050|0340050", Nao<Zerado<"Va_Credito">>, "Va_Credito", Prossegue},
    SelicExcessiva,
};

// Tax paid abroad counts in the last quarter; for CSLL since 10/1999.
template <Coluna forma>
constexpr auto pagoNoExterior = Todas<Nao<Zerado<"Va_IR_Pago_Exterior">>, Um<"Co_Forma_Apuracao", forma>>;
bool outroTrimestre(const Row &row)
{
    return !Um<"In_Trimestre_Apuracao", "4">(row) || (!irpj() && row.integer("In_Ano_Apuracao") < 1999);
}
bool antesDeOutubro1999(const Row &row)
{
    const qint64 exercise = row.integer("In_Exercicio");
    return !irpj() && (exercise < 2000 || (exercise == 2000 && Anterior(row.text("Da_Final"), u"01101999"_s)));
}
constexpr Regra exterior[] = {
    {"0280005|0350005", Todas<pagoNoExterior<"02">, outroTrimestre>, "Va_IR_Pago_Exterior"},
    {"0350010", Todas<pagoNoExterior<"01">, antesDeOutubro1999>, "Va_IR_Pago_Exterior"},
};

} // namespace

void Verifica_Ficha_Credito_Saldo_Negativo(const QString &ficha)
{
    const Pendencia place{.ficha = ficha};
    Query row = LinhasDaFicha(ficha);
    if (!row.next() || GravaFalhas(limites, row, place))
        return;
    GravaFalhas(valores, row, place);
    GravaFalhas(credito, row, place);
}

void Verifica_Ficha_Pago_Exterior(const QString &ficha)
{
    if (Query row = LinhasDaFicha(ficha); row.next())
        GravaFalhas(exterior, row, {.ficha = ficha});
}
