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
    struct Documento {
        qint64 id;
        QDate dia;
        QString retificado, inicial, especie = {}, pagamento = {}, numero = {};
        Money usado = {};
        bool conta = true;
    };
    std::vector<Documento> documents;
    QString payment;
    const auto day = [](const QString &date) { return QDate::fromString(date, u"ddMMyyyy"_s); };
    for (Query row(u"SELECT * FROM DECLARACAO LEFT JOIN %1 USING (Id_Declaracao) WHERE Nu_CPF_CNPJ = ? "
                   "AND Co_Oriundo_Acao_Judicial <> '01' AND %2"_s.arg(RetornaTabelaCredito(), DocumentosEmUso),
                   {gDeclaracao.Nu_CPF_CNPJ.texto()}); row.next();) {
        Documento d{row.integer("Id_Declaracao"), day(row.text("Da_Transmissao_Declaracao")),
                    row.text("Nu_KELTA_Retificado"), row.text("Nu_KElta_Inicial")};
        if (const QString kind = row.text("Co_Tipo_Documento"); kind != u"08") {    // a cancellation names no payment
            // Taxpayer type, kind and credit, as the number of an original tells them from its 17th digit on
            if (!row.flag("In_Retificadora"))
                d.especie = row.text("Co_Tipo_Contribuinte").right(1) + kind.right(1) + row.text("Co_Tipo_Credito");
            for (const char *column : {"Co_Tipo_Darf", "Nu_Darf_Numerado", "In_Exercicio", "Da_Arrecadacao",
                                       "Co_Receita", "Va_Credito_Inicial", "Nu_CNPJ_Sucedida"})
                d.pagamento += row.text(column) + u' ';
            d.usado = row.money(kind == u"02" ? "Va_Credito" : "Va_Total_Credito_Orig_Utilizado");
        }
        if (d.id == gDeclaracao.Id_Declaracao)
            payment = d.pagamento;
        documents.push_back(d);
    }

    // A number doesn't tell its document for sure: the day in it may be some days after that for which it was made.
    // So it stands for the nearest one before that has no other number, rather for one of the same payment, and of
    // several alike for the greatest, lest the choice alone bring a warning.
    const auto replace = [&](const Documento &by, const QString &number) {
        const QDate sent = day(DataNumeroDocumento(number));
        Documento *original = nullptr;
        std::tuple<bool, bool, qint64, bool, Money> nearest;
        for (Documento &d : documents) {
            if (d.retificado == number && (d.id < by.id || number == by.inicial))
                d.conta = false;
            const qint64 days = d.dia.isValid() && sent.isValid() ? d.dia.daysTo(sent) : -1;
            if (days < 0 || days > 4 || d.especie != number.mid(16, 4) || (!d.numero.isEmpty() && d.numero != number))
                continue;
            const std::tuple distance(d.numero != number, d.pagamento != by.pagamento, days, d.pagamento != payment,
                                      Money() - d.usado);
            if (!original || distance < nearest) {
                original = &d;
                nearest = distance;
            }
        }
        if (original) {
            original->numero = number;
            original->conta = false;
        }
    };
    for (const Documento &by : documents) {
        if (!by.retificado.isEmpty())
            replace(by, by.retificado);
        if (EspecieNumeroDocumento(by.inicial) == 2)
            replace(by, by.inicial);
    }

    Money used;
    for (const Documento &d : documents)
        if (d.conta && d.pagamento == payment)
            used += d.usado;
    return used;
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
