#include "pagamento_indevido.h"

#include "credits/condicoes_credito.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/identificadores.h"
#include "verification/pendencias.h"

namespace {

bool company() { return gDeclaracao.pessoaJuridica(); }
// The credit comes from the payments that the document lists.
bool ownPayments() { return !gDeclaracao.acaoJudicial() && !gCredito.emProcesso(); }

// The ficha that lists the payments, by their kind
QString paymentFicha()
{
    const int kind = gCredito.Pagamento.Co_Tipo_Darf.numero();
    return kind >= 1 && kind <= 4 ? u"026"_s + QChar(u'A' + kind - 1) : QString();
}
Money paid()
{
    const QString ficha = paymentFicha();
    return ficha.isEmpty()
        ? Money()
        : SomaCampoTabela(RetornaTabelaFicha(ficha), ficha == u"026D" ? u"Va_Total_Darf"_s : u"Va_Total"_s,
            u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
}

bool aboveLimit(const Row &row)
{
    return row.money("Va_Credito").plusPercent(row.money("Va_Selic_Acumulada")) > MaxMoney;
}
bool permitBefore1980(const Row &row) { return !company() && Anterior(row.text("Da_Alvara_Judicial"), u"01011980"_s); }
bool moreThanPaid(const Row &row)
{
    return ownPayments() && !Zerado<"Va_Credito_Inicial">(row) && paid() < row.money("Va_Credito_Inicial");
}
QStringList initialAndPaid(const Row &row) { return {row.money("Va_Credito_Inicial").toString(), paid().toString()}; }
bool companyPaidLess(const Row &row) { return company() && moreThanPaid(row); }
bool personPaidLess(const Row &row) { return !company() && moreThanPaid(row); }
// A person's credit must stand before the rest can be judged.
constexpr Regra limites[] = {
    {"0005500", aboveLimit, "Va_Credito"},
    {"0005510", permitBefore1980, "Da_Emissao", Prossegue},
    {"0250015", personPaidLess, "Va_Credito_Inicial", MessageBox::Error, initialAndPaid},
};

// What the documents of this database use of the open one's payment. An original doesn't count beside what rectifies or
// cancels it, nor a correction beside a later one, nor a request beside the declarations that offset it.
Money usedTogether()
{
    // From its 11th digit on, a number tells the day on which a document was sent, its taxpayer type, kind and credit.
    const auto daysBefore = [](const QString &number, const QString &document) {
        return u"(julianday('20' || substr(%1, 15, 2) || '-' || substr(%1, 13, 2) || '-' || substr(%1, 11, 2)) "
               "- julianday(substr(%2, 5) || '-' || substr(%2, 3, 2) || '-' || substr(%2, 1, 2)))"_s
            .arg(number, document + u".Da_Transmissao_Declaracao"_s);
    };
    // That may be some days after the one for which it was made, but not after the one of the next like it.
    const auto isNumberOf = [&](const QString &number) {
        return u"CASE WHEN substr(%1, 17, 4) = substr(d.Co_Tipo_Contribuinte, 2) || substr(d.Co_Tipo_Documento, 2) "
               "|| d.Co_Tipo_Credito AND %2 BETWEEN 0 AND 4 THEN NOT EXISTS (SELECT 1 FROM DECLARACAO n WHERE %4 "
               "AND (n.Nu_CPF_CNPJ, n.In_Retificadora, n.Co_Tipo_Documento, n.Co_Tipo_Credito) "
               "= (d.Nu_CPF_CNPJ, 0, d.Co_Tipo_Documento, d.Co_Tipo_Credito) AND %3 >= 0 AND %3 < %2) END"_s
            .arg(number, daysBefore(number, u"d"_s), daysBefore(number, u"n"_s), DocumentosEmUso);
    };
    const QString table = RetornaTabelaCredito();
    return SomaCampoTabela(
        // In this order few documents are left to be looked at, however many the taxpayer has.
        u"%1 a CROSS JOIN %1 c USING (Co_Tipo_Darf, Nu_Darf_Numerado, In_Exercicio, Da_Arrecadacao, Co_Receita, "
        "Va_Credito_Inicial, Nu_CNPJ_Sucedida) CROSS JOIN DECLARACAO d ON d.Id_Declaracao = c.Id_Declaracao"_s
            .arg(table),
        u"CASE d.Co_Tipo_Documento WHEN '03' THEN c.Va_Total_Credito_Orig_Utilizado WHEN '02' THEN c.Va_Credito END"_s,
        u"a.Id_Declaracao = ? AND d.Nu_CPF_CNPJ = ? AND %1 AND NOT EXISTS (SELECT 1 FROM DECLARACAO o "
        "LEFT JOIN %2 i ON i.Id_Declaracao = o.Id_Declaracao AND d.Co_Tipo_Documento = '02' "
        "WHERE %1 AND o.Nu_CPF_CNPJ = d.Nu_CPF_CNPJ AND CASE d.In_Retificadora "
        "WHEN 1 THEN i.Nu_KElta_Inicial = d.Nu_KELTA_Retificado "
        "OR (o.Nu_KELTA_Retificado = d.Nu_KELTA_Retificado AND o.Id_Declaracao > d.Id_Declaracao) "
        "ELSE %3 OR %4 END)"_s
            .arg(DocumentosEmUso, table, isNumberOf(u"o.Nu_KELTA_Retificado"_s), isNumberOf(u"i.Nu_KElta_Inicial"_s)),
        {gDeclaracao.Id_Declaracao, gDeclaracao.Nu_CPF_CNPJ.texto()});
}
// The part of the payment that is a credit of the taxpayer
Money reference(const Row &row) { return row.money(gCredito.deCisao() ? "Va_Credito_Sucedida" : "Va_Credito_Inicial"); }
bool usedTwice(const Row &row)
{
    const Money own = row.money(gDeclaracao.declaracaoCompensacao() ? "Va_Total_Credito_Orig_Utilizado" : "Va_Credito"),
                all = ownPayments() ? usedTogether() : Money();
    return all != own && all > reference(row) + Money::fromCents(100);
}
QStringList togetherAndReference(const Row &row) { return {usedTogether().toString(), reference(row).toString()}; }

QStringList creditAndReference(const Row &row)
{
    return {row.money("Va_Credito").toString(), reference(row).toString()};
}
constexpr Regra valores[] = {
    {"0250005", Zerado<"Va_Credito_Inicial">, "Va_Credito_Inicial"},
    {"0250007", companyPaidLess, "Va_Credito_Inicial", Prossegue, initialAndPaid},
    {"0250020", Zerado<"Va_Credito">, "Va_Credito"},
    {"0250010", AcimaDaParte<"Va_Credito_Inicial", "Va_Credito">, "Va_Credito", MessageBox::Error, creditAndReference},
    {"0250025", AcimaDoInicial<"Va_Credito_Inicial">, "Va_Credito", MessageBox::Error, creditAndReference},
    {"0250045", usedTwice, "Va_Credito", Prossegue, togetherAndReference},
    {"0250040", InteiroMasUsado<"Va_Credito_Inicial">, "Va_Credito"},
};

QStringList usedAndUpdated(const Row &row)
{
    return {row.money("Va_Pedido_ou_Utilizado").toString(), row.money("Va_Credito_Atualizado").toString()};
}

bool ofProcess()
{
    return gDeclaracao.declaracaoCompensacao() && !gDeclaracao.acaoJudicial() && gCredito.emProcesso()
        && VigenteDesde(u"02012009"_s);
}
constexpr Regra compensacao[] = {
    {"0250035", AcimaDoAtualizado<"Va_Pedido_ou_Utilizado">, "Va_Credito", Prossegue, usedAndUpdated},
    {"0250030", SemSelic, "Va_Selic_Acumulada", Prossegue},
    {"0250080", Se<ofProcess>, "Va_Credito", Prossegue},
    SelicExcessiva,
};

bool paidAfterDocument(const Row &row)
{
    return gCredito.Pagamento.In_Grupo_Tributo == "01"
        && Posterior(row.text("Da_Arrecadacao"), gDeclaracao.dataReferencia());
}

// The message for a credit above the payments of the last five years; none where they were claimed in time before.
QString creditAbovePayments()
{
    if (gCredito.emProcesso() || !(gDeclaracao.declaracaoCompensacao() || gDeclaracao.pedidoRestituicao()))
        return {};
    if (gDeclaracao.declaracaoCompensacao() && gCredito.emOutroDocumento())
        return EspecieNumeroDocumento(gCredito.Nu_KElta_Inicial) == 2 ? QString() : u"0263174"_s;
    if (!gDeclaracao.retificadora())
        return u"0263175"_s;
    return Anterior(gDeclaracao.dataRetificado(), u"01022010"_s) ? u"0263180"_s : u"0263176"_s;
}

} // namespace

void Verifica_Ficha_Credito_Pagamento_Indevido(const QString &ficha)
{
    const Pendencia place{.ficha = ficha};
    Query row = LinhasDaFicha(ficha);
    if (!row.next() || GravaFalhas(limites, row, place))
        return;
    GravaFalhas(valores, row, place);
    GravaFalhas(compensacao, row, place);
    if (!paymentFicha().isEmpty())
        for (Query payment = LinhasDaFicha(paymentFicha()); payment.next();)
            if (GravaFalhas(ReceitasNaoCompensaveis, payment,
                            {.ficha = ficha, .linha = payment.integer("Id_Sequencia"), .fichaDoCampo = paymentFicha()}))
                break;
}

void Verifica_Ficha_DARF_IRPF_Pagamento_Indevido(const QString &ficha)
{
    int rows = 0, afterDocument = 0, old = 0;
    Money inTime;
    QSet<QString> revenues;
    VerificaLinhas(ficha);
    for (Query row = LinhasDaFicha(ficha); row.next(); ++rows) {
        revenues.insert(row.text("Co_Receita"));
        afterDocument += paidAfterDocument(row);
        if (MaisDeCincoAnos(row.text("Da_Arrecadacao")))
            ++old;
        else if (!Posterior(row.text("Da_Arrecadacao"), gDeclaracao.dataReferencia()))
            inTime += row.money("Va_Total");
    }
    const auto store = [&](const QString &codigo, Destino campo, const QStringList &valores = {}) {
        if (!codigo.isEmpty())
            GravaPendencia({.ficha = ficha, .codigo = codigo, .valores = valores}, campo);
    };
    if (rows == 0)
        return store(u"0263145"_s, NovaLinha);
    if (revenues.size() > 1)
        store(u"0263150"_s, SemCampo);
    if (gDeclaracao.retificadora() && afterDocument == rows)
        store(u"0263170"_s, SemCampo);
    if (gDeclaracao.retificadora() && old == rows)
        store(u"0263165"_s, SemCampo);
    const Money credit = SomaCampoTabela(
        RetornaTabelaFicha(u"025"_s), u"Va_Credito"_s, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    if (inTime < credit)
        store(creditAbovePayments(), NovaLinha, {credit.toString(), inTime.toString()});
}
