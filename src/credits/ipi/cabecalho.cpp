/*
 * Builds the entry forms for the IPI credit, normal (010) and residual (101), and computes the
 * amounts that follow from what is typed. RecalculaCreditoIPI is the way in for the calculation:
 * for a normal credit it brings the books up to date first, then fills the credit's row, all in
 * one transaction. The forms ask the same conditions as the calculations, so an amount that is
 * computed is also closed to typing. The state behind these choices is in gCredito and
 * gDeclaracao, and CabecalhoIPI joins forms, checks and printing.
 */
#include "cabecalho.h"

#include "framework/consultas.h"
#include "framework/mensagens.h"
#include "framework/periodos.h"

namespace {

// ---- Calculations ----

// The credit of the books, unless an earlier document has told it, or a head office only has a presumed one.
bool creditoDosLivros()
{
    // Both the calculations and valores() ask this. If the two came to differ, a typed amount
    // could be overwritten or a computed one left open.
    return ContribuinteIPI() && !gCredito.usadoAntes()
        && (gDeclaracao.pedidoRessarcimento() || gDeclaracao.declaracaoCompensacao());
}

// The balance is the least of the three: with 500, 300 and 400 in Va_LC, Va_SC and Va_MSC it is
// 300. Where the credit does not come from the books, Va_Saldo keeps what was typed.
void CarregaSaldosRessarcimentoIPI(Recordset &row)
{
    if (creditoDosLivros())
        row.setValue("Va_Saldo", std::min({row.money("Va_LC"), row.money("Va_SC"), row.money("Va_MSC")}));
}
// After a split the request cannot exceed the share taken over: a credit of 200 with a balance of
// 300 asks for 200. Without a split it is the whole balance. Under the older rule for rectifying
// documents the typed amount stays.
void CalculaCreditoRessarcimentoIPI(Recordset &row)
{
    if (gDeclaracao.pedidoRessarcimento() && creditoDosLivros() && !RetificaAntesDeAbril2007())
        row.setValue("Va_Pedido_ou_Utilizado", gCredito.deCisao()
            ? std::min(row.money("Va_Credito"), row.money("Va_Saldo")) : row.money("Va_Saldo"));
}
// An earlier use or a split makes Va_Credito the starting point, since Va_Saldo still holds the
// amount before it. The result stops at zero: 300 with 350 used leaves 0, not -50.
void CalculaSaldoRessarcimentoIPI(Recordset &row)
{
    const Money base = row.money(gCredito.usadoAntes() || gCredito.deCisao() ? "Va_Credito" : "Va_Saldo");
    if (gDeclaracao.declaracaoCompensacao())
        row.setValue("Va_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes",
                     std::max(Money(), base - row.money("Va_Pedido_ou_Utilizado")));
}
// The order matters: the request reads the balance set first, and the remaining balance reads both
// the credit and the amount requested or used.
void calculaCredito(Recordset &row)
{
    CarregaSaldosRessarcimentoIPI(row);
    CalculaCreditoRessarcimentoIPI(row);
    CalculaSaldoRessarcimentoIPI(row);
}

// Of a residual credit: what was computed, less what other documents and the books have taken of it
void calculaResidual(Recordset &row)
{
    const auto amount = [&](const char *column) { return row.money(column); };
    // With a credit of 1000, requests of 200, declarations of 300 and IPI debits of 100, used is
    // 400. The residual request is then 400 and the total of requests 600.
    const Money base = CreditoResidual(row), requests = amount("Va_Resid_Pedidos_Ressarcimento_Transmitidos"),
        used = amount("Va_Resid_Declaracoes_Compensacao_Transmitidas") + amount("Va_Resid_Utilizacao_com_Debitos_IPI");
    const Money left = ZeroOutOfRange(base - requests - used, MinMoney);
    row.setValue("Va_Resid_Pedido_Ressarcimento_Residual", left);
    row.setValue("Va_Resid_Total_Pedidos_Ressarcimento", ZeroOutOfRange(left + requests, MinMoney));
    // Earlier requests are not taken off here, but the declarations without reversal are: in the
    // same example, 50 of those leave 1000 - 400 - 50 = 550.
    row.setValue("Va_Resid_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes",
                 ZeroOutOfRange(base - used - amount("Va_Resid_Kelta_Vinculadas_Zun_Nao_Ressarcidos"), MinMoney));
}

// ---- Fields ----

Campo marca(const char *nome, const char *coluna, const char *rotulo) { return {nome, Marca, coluna, rotulo}; }

// The first two panels are there for each credit. A third one about the assessment of the tax
// follows only for a taxpayer whose credit is not in a process, and its fields depend on the
// quarter.
std::vector<Painel> origem()
{
    std::vector<Painel> panels = {
        {"Picture2", "", {
            {"TDBMNu_CNPJ_Estabelecimento", Mascara, "Nu_CNPJ_Estabelecimento",
             "CNPJ do Estabelecimento Detentor do Crédito", MascaraCNPJ},
            {"cboIn_Trimestre_Apuracao", Combo, "In_Trimestre_Apuracao", "Trimestre-Calendário", "", "CB_TRIMESTRE"},
            {"cboIn_Ano_Apuracao", Mascara, "In_Ano_Apuracao", "Ano", "9999"}}},
        {"Picture3", "", {
            marca("chkIn_EhMatriz", "In_EhMatriz",
                  "Estabelecimento tinha condição de Matriz perante o CNPJ no P.A. do Crédito"),
            marca("chkIn_Matriz_IPI", "In_Matriz_IPI", "Matriz Contribuinte do IPI no Trimestre-Calendário do Crédito"),
            marca("chkIn_Optante_Simples", "In_Optante_Simples",
                  "Empresa não Optante pelo Simples no Trimestre-Calendário do Crédito"),
            marca("chkIn_Litigando", "In_Litigando", "O Contribuinte não está Litigando em Processo Judicial ou "
                  "Administrativo sobre Matéria que possa Alterar o Valor a ser Ressarcido")}}};
    if (gCredito.emProcesso() || !ContribuinteIPI())
        return panels;
    // How the tax was assessed in the quarter
    const int quarter = TrimestreCreditoIPI();
    // Shared by the two older panels. The newest one has its own label for In_IPI_MeEPP, because
    // there it speaks of a company that left the regime during the quarter.
    const Campo company = marca("chkIn_IPI_MeEPP", "In_IPI_MeEPP", "Microempresa ou EPP"),
        lastMonth{"cboIn_Mes_Apuracao_IPI", Combo, "In_Mes_Apuracao_IPI", "Último Mês com Apuração Mensal", "",
                  "CB_PAMES"};
    // The bounds are the last quarters of each panel: 20034 still gets the first, 20041 to 20043
    // the second and 20044 the third. The second and third keep the choice in different columns,
    // In_IPI_Dec_Quinz and In_IPI_Dec_Mensal, so a reader of the row must know the quarter.
    if (quarter <= 20034)
        panels.push_back({"PicIPI2003", "", {company, lastMonth}});
    else if (quarter <= 20043)
        panels.push_back({"PicIPI2004", "", {company, lastMonth,
            {"OptIn_IPI_Dec_Quinz", Escolha, "In_IPI_Dec_Quinz", "Apuração do IPI", "1 Decendial;2 Quinzenal"}}});
    else
        panels.push_back({"PicIPI2005", "", {
            {"OptIn_IPI_Dec_Mens", Escolha, "In_IPI_Dec_Mensal", "Apuração do IPI", "1 Decendial;2 Mensal"},
            marca("chkIn_IPI_MeEPP", "In_IPI_MeEPP", "Microempresa ou EPP desenquadrada no Trimestre-Calendário"),
            {"cboIn_Mes_Desenquadramento", Combo, "In_Mes_Desenquadramento", "Mês de Desenquadramento", "",
             "CB_PAMES"}}});
    return panels;
}

// What is left of the credit after it was used or split, where one of the two has happened
const char *rotuloCredito()
{
    // With neither a split nor an earlier use the label is null, and valores() takes that as the
    // sign to leave Va_Credito off the form.
    const bool usado = gCredito.usadoAntes();
    if (ContribuinteIPI())
        return gCredito.deCisao() ? usado ? "Valor Disponível do Crédito Após Cisão/Utilização Anterior"
                                          : "Valor Disponível do Crédito Após Cisão"
                                  : usado ? "Valor Disponível do Crédito Após Utilização Anterior" : nullptr;
    return gCredito.deCisao() ? usado ? "Crédito Presumido do IPI Após Cisão / Compensações / Pedidos Anteriores"
                                      : "Crédito Presumido do IPI Após Cisão"
                              : usado ? "Crédito Presumido do IPI Após Compensações / Pedidos Anteriores" : nullptr;
}

// Builds the panels from the kind of taxpayer, the kind of document and the history of the credit.
// The book balances are shown only where they feed the credit.
std::vector<Painel> valores()
{
    // With typed false the field is shown but closed, which is meant for amounts that the
    // calculations set.
    const auto amount = [](const char *name, const char *column, const char *label, bool typed) {
        const Campo field{name, Valor, column, label};
        return typed ? field : field.fechado();
    };
    std::vector<Painel> panels;
    const bool books = creditoDosLivros();
    if (books)
        panels.push_back({"PicSCLCMSC", "Saldos dos Livros", {
            amount("TDBNVa_SC", "Va_SC", "Saldo Credor RAIPI Ajustado", false),
            amount("TDBNVa_LC", "Va_LC", "Saldo Credor de IPI Passível de Ressarcimento", false),
            amount("TDBNVa_MSC", "Va_MSC", "Menor Saldo Credor Ajustado", false)}});
    Painel credit{"PicValores", "Valores do Crédito"};
    // The two controls share the column Va_Saldo, and a form gets one of them. The presumed credit
    // is always typed, while the taxpayer's balance is typed only when it does not come from the
    // books.
    if (ContribuinteIPI())
        credit.campos.push_back(amount("TDBNVa_Saldo(1)", "Va_Saldo",
            gCredito.usadoAntes() ? "Valor Passível de Ressarcimento Apurado no Documento Inicial"
                                  : "Valor Passível de Ressarcimento", !books));
    else
        credit.campos.push_back(amount("TDBNVa_Saldo(0)", "Va_Saldo", "Crédito Presumido do IPI no Trimestre", true));
    if (const char *label = rotuloCredito())
        credit.campos.push_back(amount("TDBNVa_Credito", "Va_Credito", label, true));
    // Open to typing in just the cases where CalculaCreditoRessarcimentoIPI leaves the amount
    // alone.
    if (gDeclaracao.pedidoRessarcimento())
        credit.campos.push_back(amount("TDBNVa_Pedido_ou_Utilizado(0)", "Va_Pedido_ou_Utilizado",
                                       "Valor do Pedido de Ressarcimento", !books || RetificaAntesDeAbril2007()));
    panels.push_back(credit);
    // The amount used is closed here although calculaCredito does not set it in a declaration of
    // compensation. It is only read there, to find what remains for later ones.
    if (gDeclaracao.declaracaoCompensacao()) {
        panels.push_back({"PicUtilizacao", "Utilização na Compensação", {
            amount("TDBNVa_Pedido_ou_Utilizado(1)", "Va_Pedido_ou_Utilizado",
                   "Valor Utilizado nesta Declaração de Compensação", false),
            amount("TDBNVa_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes",
                   "Va_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes",
                   "Saldo a ser Ressarcido/ Utilizado em futuras compensações", false)}});
    }
    return panels;
}

Campo residual(const char *nome, const char *rotulo, const char *dica = "")
{
    // The column name is the control name without its first four characters:
    // "TDBNVa_Resid_Credito_Apurado" gives "Va_Resid_Credito_Apurado". A control passed here must
    // therefore be called TDBN followed by the exact column name.
    Campo field{nome, Valor, nome + 4, rotulo};
    field.dica = dica;
    return field;
}

// The first panel takes the typed amounts that calculaResidual reads, the second shows its three
// results, closed.
std::vector<Painel> valoresResiduais()
{
    Painel credit{"PicValor", "Valores do Crédito", {
        residual("TDBNVa_Resid_Credito_Apurado", "Valor do Crédito Apurado",
                 "Saldo Credor Original Passível de Ressarcimento")}};
    // CreditoResidual starts from this amount after a split, so the field appears under the same
    // condition.
    if (gCredito.deCisao())
        credit.campos.push_back(residual("TDBNVa_Resid_Credito_Apurado_Apos_Cisao", "Valor do Crédito após Cisão",
                                         "Saldo Credor do IPI Após Cisão"));
    // Added after the optional field, so that the credit after a split stays right below the
    // credit it comes from.
    credit.campos.insert(credit.campos.end(), {
        residual("TDBNVa_Resid_Pedidos_Ressarcimento_Transmitidos", "ZUN com Estorno de Créditos",
                 "Pedidos de Ressarcimento com Estorno de Créditos"),
        residual("TDBNVa_Resid_Declaracoes_Compensacao_Transmitidas", "KELTA com Estorno de Créditos",
                 "Declarações de Compensação com Estorno de Créditos"),
        residual("TDBNVa_Resid_Utilizacao_com_Debitos_IPI", "Utilização com Débitos de IPI",
                 "Parcela do Saldo Credor Utilizada na Dedução de Débitos de IPI no Livro RAIPI"),
        residual("TDBNVa_Resid_Kelta_Vinculadas_Zun_Nao_Ressarcidos", "KELTA sem Estorno de Créditos",
                 "Declaração de Compensação sem Estorno de Créditos")});
    return {credit,
        {"PicResultado", "Pedido e Saldo", {
            residual("TDBNVa_Resid_Pedido_Ressarcimento_Residual", "ZUN (Residual)",
                     "Pedido de Ressarcimento (Residual)").fechado(),
            residual("TDBNVa_Resid_Total_Pedidos_Ressarcimento", "Valor Total dos ZUN").fechado(),
            residual("TDBNVa_Resid_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes", "Saldo do Crédito").fechado()}}};
}

TipoCabecalho Credito()
{
    return {.origem = origem(), .valores = valores(), .digitadoEm = {{"Va_", u"011"_s}}};
}
// What is asked for must also leave the books.
QString estorno(const Row &row)
{
    // An empty text means that there is no note. An amount of exactly zero asks for nothing.
    const bool asks = ContribuinteIPI() && row.money("Va_Resid_Pedido_Ressarcimento_Residual") > Money();
    return asks ? TextoMensagem(u"1010010"_s) : QString();
}
TipoCabecalho Residual()
{
    return {.origem = origem(), .valores = valoresResiduais(), .nota = estorno};
}

constexpr FormaPorNome formas[] = {
    {"frmInfCredRessarcimentoIPI", Cabecalho<Credito>},
    {"frmInfCredRessarcimentoIPIResidual", Cabecalho<Residual>},
};
constexpr Verificacao verificacoes[] = {
    {"010", Verifica_Ficha_Credito_IPI},
    {"101", Verifica_Ficha_Credito_Residual_IPI},
};

} // namespace

// The date of the rectified document is looked at only if this one rectifies another. Both dates
// are written day, month, year, so the limit is 1 April 2007.
bool RetificaAntesDeAbril2007()
{
    return gDeclaracao.retificadora() && Anterior(gDeclaracao.dataRetificado(), u"01042007"_s);
}

// Call this after a change to the books or to the credit's data, as the amounts in the row are
// stored, not worked out on reading.
void RecalculaCreditoIPI()
{
    Transaction transaction;
    // A value other than "0" counts as residual, an empty one included.
    const bool residual = gDeclaracao.In_IPI_Residual != "0";
    // The credit below rests on the books, so the board and the balances are renewed first. A
    // residual credit is computed from typed amounts alone and skips this.
    if (!residual) {
        RecalculaQuadroDemonstrativoIPI();
        RecalculaSaldosLivroIPI();
    }
    Recordset row({u"INF_CRED_IPI_RESSARCIMENTO"_s, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}, {}});
    // Without a row there is nothing to fill, but the books renewed above are still committed.
    if (!row.isEmpty()) {
        row.edit();
        const TermosIPI terms = TermosRessarcimentoIPI();
        // Unless the terms are open, both numbers are set to seven zeros, which also replaces
        // numbers left from an earlier calculation.
        row.setValue("Nu_Termo_Inicial", terms.abertos() ? terms.primeiro : u"0000000"_s);
        row.setValue("Nu_Termo_Final", terms.abertos() ? terms.ultimo : u"0000000"_s);
        if (residual) {
            calculaResidual(row);
        } else {
            // This comes before calculaCredito, which needs the book balances Va_LC, Va_SC and
            // Va_MSC in the row to find the least of them.
            RecalculaDemonstrativoIPI(row);
            calculaCredito(row);
        }
        row.update();
    }
    transaction.commit();
}

extern const FamiliaCredito CabecalhoIPI{.formas = formas, .verificacoes = verificacoes,
                                         .impressas = ImpressaoCreditoIPI};
