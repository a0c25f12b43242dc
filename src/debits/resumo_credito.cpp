#include "resumo_credito.h"

#include "framework/consultas.h"
#include "framework/datas.h"
#include "framework/registros.h"
#include "framework/texto.h"

namespace {

bool lawsuit() { return gDeclaracao.acaoJudicial() || gDeclaracao.Co_Tipo_Credito == "07"; }

QString holder()
{
    const bool company = gDeclaracao.pessoaJuridica();
    if (lawsuit() && gCredito.deTerceiros())
        return gCredito.Nu_CNPJ_Terceiros;
    if (company && gCredito.deSucedida())
        return gCredito.Nu_CNPJ_Sucedida;
    if (company && !lawsuit() && gDeclaracao.Co_Tipo_Credito == "01")
        return RetornaCnpjDeclarante(false);
    return gDeclaracao.Nu_CPF_CNPJ;
}

QString span(const QString &first, const QString &last)
{
    return first.isEmpty() && last.isEmpty() ? QString() : FormataData(first) + u" até "_s + FormataData(last);
}

QString quarter(const QString &trimestre, const QString &ano, const QString &mes = {})
{
    const int month = std::clamp(mes.toInt(), 0, 12);
    return trimestre + u"º Trim. / "_s + (month ? gMeses[month].trimmed().left(3) + u". / "_s : QString()) + ano;
}

struct Periodo {
    QString texto, legenda = u"Período de Apuração"_s;
};
Periodo period()
{
    const auto competence = [](const auto &credit) {
        const bool known = !gCredito.emProcesso();
        return Periodo{known ? credit.In_Mes_Competencia + u'/' + credit.In_Ano_Competencia : QString(),
                       u"Competência"_s};
    };
    if (lawsuit()) {
        const auto date = [](const QString &column) {
            return RetornaCampo(u"INF_CRED_ACAO_JUDICIAL"_s, column, u"Id_Declaracao = ?"_s,
                                {gDeclaracao.Id_Declaracao});
        };
        return {span(date(u"Da_Periodo_Inicial"_s), date(u"Da_Periodo_Final"_s))};
    }
    switch (gDeclaracao.Co_Tipo_Credito.numero()) {
    case 1:
        return {quarter(gCredito.IPI.In_Trimestre_Apuracao, gCredito.IPI.In_Ano_Apuracao)};
    case 2: case 3:
        if (gCredito.SaldoNegativo.Co_Forma_Apuracao == "01")
            return {gCredito.SaldoNegativo.In_Exercicio, u"Exercício"_s};
        if (gCredito.SaldoNegativo.Co_Forma_Apuracao == "02")
            return {quarter(gCredito.SaldoNegativo.In_Trimestre_Apuracao, gCredito.SaldoNegativo.In_Ano_Apuracao)};
        return {span(gCredito.SaldoNegativo.Da_Inicial, gCredito.SaldoNegativo.Da_Final)};
    case 4:
        if (gCredito.emProcesso())
            return {};
        if (gCredito.Pagamento.In_Grupo_Tributo == "01")
            return {gCredito.Pagamento.In_Exercicio, u"Exercício"_s};
        return {FormataData(gCredito.Pagamento.Da_Arrecadacao), u"Data da Arrecadação"_s};
    case 5:
        return {gCredito.IRRF.In_Ano_Apuracao, u"Ano de Apuração"_s};
    case 6:
        if (gCredito.IRRF.Co_Forma_Apuracao == "02")
            return {quarter(gCredito.IRRF.In_Trimestre_Apuracao, gCredito.IRRF.In_Ano_Apuracao)};
        return {gCredito.IRRF.Co_Forma_Apuracao == "01" ? gCredito.IRRF.In_Ano_Apuracao.texto() : QString()};
    case 14:
        return competence(gCredito.Reembolso);
    case 15:
        return competence(gCredito.Retencao);
    case 16:
        return competence(gCredito.Previdenciario);
    case 17:
        return {quarter(gCredito.Reintegra.In_Trimestre, gCredito.Reintegra.In_Ano)};
    case 20:
        return {};
    default:
        const TipoCreditoPISPASEPCofins &credit = gCredito.PISPASEPCofins;
        return {quarter(credit.In_Trimestre, credit.In_Ano, credit.In_Mes)};
    }
}

struct Valor {
    const char *tipos, *coluna, *legenda;
};
constexpr Valor valores[] = {
    {"04 14 15 16", "Va_Total_Credito_Orig_Utilizado", "Total do Crédito Original Utilizado neste Documento"},
    {"02 03 05 20", "Va_Total_Credito_Orig_Utilizado", "Total do Crédito Original Utilizado nesta KELTA"},
    {"01 06 07", "Va_Pedido_ou_Utilizado", "Valor Utilizado nesta Declaração de Compensação"},
    {"", "Va_Utilizado", "Valor Utilizado nesta Declaração de Compensação"},
};

} // namespace

ResumoCredito ResumeCredito()
{
    const QString type = lawsuit() ? u"07"_s : gDeclaracao.Co_Tipo_Credito.texto();
    const Valor &amount = *std::find_if(std::begin(valores), std::end(valores), [&](const Valor &v) {
        return !*v.tipos || Contem(v.tipos, type);
    });
    const Periodo when = period();
    const QString table = RetornaTabelaCredito();
    return {
        .detentor = holder(),
        .tipo = RetornaDescricaoTipoCredito(gDeclaracao.Co_Tipo_Credito, gDeclaracao.In_IPI_Residual == "1"),
        .legendaPeriodo = when.legenda,
        .periodo = when.texto,
        .acaoJudicial = gDeclaracao.acaoJudicial(),
        .processoAnterior = gCredito.emProcesso(),
        .documentoAnterior = gCredito.emOutroDocumento(),
        .legendaValor = QString::fromUtf8(amount.legenda),
        .valor = SomaCampoTabela(table, QString::fromLatin1(amount.coluna), u"Id_Declaracao = ?"_s,
                                 {gDeclaracao.Id_Declaracao}),
    };
}
