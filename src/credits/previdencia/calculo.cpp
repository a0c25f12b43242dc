/*
 * Determines which credit is open and recomputes the amounts of its row. Calculo holds that row
 * during the computation: disponivel() derives what is left of the credit, and daEmpresa() builds
 * on that result, so their order matters. Every amount written passes through poe(), which also
 * gathers in cabe whether all of them fit. The whole change is made in one transaction, and
 * callers learn from the result whether the amounts can be relied on.
 */
#include "previdencia.h"

const CreditoDeCompetencia &CreditoAberto()
{
    // Returns the shared object itself, because callers compare its address with &Reembolso,
    // &Retencao or &Contribuicao; a copy would break those tests. A type that matches neither
    // entry counts as Contribuicao.
    for (const CreditoDeCompetencia *credit : {&Reembolso, &Retencao})
        if (gDeclaracao.Co_Tipo_Credito == credit->tipo)
            return *credit;
    return Contribuicao;
}

TipoCreditoCompetencia CompetenciaDoCredito()
{
    if (&CreditoAberto() == &Reembolso)
        return gCredito.Reembolso;
    if (&CreditoAberto() == &Retencao)
        return gCredito.Retencao;
    const TipoCreditoPrevidenciario &credit = gCredito.Previdenciario;
    return {credit.Nu_CNPJ_CEI_Det_Cred, credit.In_Mes_Competencia, credit.In_Ano_Competencia};
}

QString IdentificadorDoCredito()
{
    if (gCredito.Previdenciario.In_Rec_Efetuado_Matricula_CEI == "1")
        return gCredito.Previdenciario.Nu_Matricula_CEI;
    return CompetenciaDoCredito().Nu_CNPJ_CEI_Det_Cred;
}

QString CategoriaDoSegurado()
{
    // Reads the stored category, not the one in the form, so mudaCategoria can use it to undo a
    // choice.
    return RetornaCampo(u"INF_CRED_CONTRIBUICAO_PREVIDENCIARIA"_s, u"Co_Categoria_Segurado"_s, u"Id_Declaracao = ?"_s,
                        {gDeclaracao.Id_Declaracao});
}

namespace {

// What was offset before: in all, or by the succeeded company or its successor.
Money compensado(const QVariant &naSucessora = {})
{
    // With a null argument ifnull compares the column with itself, so the flag no longer filters;
    // 0 selects the succeeded company and 1 its successor.
    return SomaCampoTabela(QString::fromLatin1(CreditoAberto().compensacoes), u"Va_Credito_Original_Compensado"_s,
                           u"Id_Declaracao = ? AND In_Compensacao_Sucessora = ifnull(?, In_Compensacao_Sucessora)"_s,
                           {gDeclaracao.Id_Declaracao, naSucessora});
}

// The credit row while its amounts are computed
struct Calculo {
    const CreditoDeCompetencia &credito = CreditoAberto();
    Recordset linha{{RetornaTabelaCredito(), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}, {}}};
    bool cabe = true;

    // An amount out of range is stored as zero and clears cabe, which no later call sets again.
    // Later steps then compute with that zero, so the caller must look at cabe.
    void poe(const char *coluna, Money valor)
    {
        const bool fits = valor >= MinMoney && valor <= MaxMoney;
        linha.setValue(coluna, fits ? valor.rounded() : Money());
        cabe &= fits;
    }
    // What the lists leave of the credit, which a person asks for
    void disponivel()
    {
        const bool contribution = &credito == &Contribuicao, company = gDeclaracao.pessoaJuridica();
        // In a split only the succeeded company's compensations reduce the initial credit here;
        // those of the successor are taken from its share in daEmpresa().
        if (contribution)
            poe("Va_Orig_Cred_Utilizado_Comp", gCredito.deCisao() ? compensado(0) : compensado());
        const Money left = contribution
            ? linha.money("Va_Orig_Cred_Inicial") - linha.money("Va_Orig_Cred_Utilizado_Comp") : MontaDetalhamento();
        if (company || !contribution)
            poe(credito.disponivel.coluna, left);
        if (!company)
            poe(credito.pedido.coluna, left);
    }
    // With 700.00 available, a share of 40 percent and 30.00 already offset by the successor, the
    // share is 280.00 and the credit 250.00. Share and offset are read back from the row, so the
    // subtraction uses the amounts as stored.
    void daEmpresa()
    {
        Money amount = linha.money(credito.disponivel.coluna);
        if (gCredito.deCisao()) {
            poe("Va_Total_Cred_Orig_Comp_Sucedida", compensado(0));
            poe("Va_Total_Cred_Orig_Comp_Sucessora", compensado(1));
            poe(credito.compensadoNaSucessora.coluna, linha.money("Va_Total_Cred_Orig_Comp_Sucessora"));
            poe(credito.daSucessora.coluna, amount.percent(linha.money("Va_Percentual_Sucedida")));
            amount = linha.money(credito.daSucessora.coluna) - linha.money(credito.compensadoNaSucessora.coluna);
        }
        poe("Va_Credito", amount);
    }
};

} // namespace

bool CalculaCreditoDeCompetencia()
{
    Calculo c;
    // A person without a registration of employer types what he asks for.
    if (c.linha.isEmpty() || gDeclaracao.Co_Tipo_Contribuinte == "02")
        return true;
    Transaction transaction;
    c.linha.edit();
    if (!gCredito.usadoAntes())
        c.disponivel();
    if (gDeclaracao.pessoaJuridica()) {
        if (!gCredito.usadoAntes())
            c.daEmpresa();
        // Without a compensation a company requests its whole credit, so nobody types the amount.
        if (!gDeclaracao.declaracaoCompensacao())
            c.poe(c.credito.pedido.coluna, c.linha.money("Va_Credito"));
    }
    c.linha.update();
    // The credit must also fit once interest is added: 1000.00 with 5 percent is tested as
    // 1050.00. This changes the result only, not the stored row.
    if (gDeclaracao.declaracaoCompensacao())
        c.cabe &= c.linha.money("Va_Credito").plusPercent(c.linha.money("Va_Selic_Acumulada")) <= MaxMoney;
    transaction.commit();
    return c.cabe;
}
