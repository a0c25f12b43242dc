#include "CabecalhoCredito.h"

#include "debits/credito_utilizado.h"
#include "entry/selic.h"

#include "framework/registros.h"
#include "framework/texto.h"

CabecalhoCredito::CabecalhoCredito(const TipoCabecalho &tipo, QWidget *parent) : FichaForm(parent), m_tipo(tipo)
{
    const bool compensation = gDeclaracao.declaracaoCompensacao(), refund = gDeclaracao.Co_Tipo_Documento == "02";
    const bool company = gDeclaracao.pessoaJuridica();
    const bool successor = company && gCredito.In_Credito_Sucedida == "1"
        && (gCredito.Co_Evento_Sucedida == "01" || gCredito.Co_Evento_Sucedida == "05");
    const bool computed = compensation && m_tipo.selicCalculada();
    mostraTitulo();
    if (computed)
        AtualizaCreditoUtilizado();
    liga(LinhasDoDocumento(RetornaTabelaCredito(gDeclaracao.Co_Tipo_Credito, gDeclaracao.Co_Oriundo_Acao_Judicial)));

    const qsizetype process = gCredito.Nu_ProcAdm_Anterior.texto().size();
    const char *processMask = process == 15 ? "99999\\.999999\\/99\\-99" : process == 17 ? "99999\\.999999\\/9999\\-99" : "99999999999999999";
    constexpr const char *documentMask = "99999\\.99999\\.999999\\.9\\.9\\.99\\-9999";
    const std::string situation = "Co_Tipo_Contribuinte = '" + gDeclaracao.Co_Tipo_Contribuinte.texto().toStdString() + "'";

    // Only what the credit has is shown: a panel of empty fields tells nothing.
    std::vector<Painel> panels = {{.nome = "fraCredito", .titulo = "Identificação do Crédito"}};
    for (const Painel &panel : m_tipo.origem)
        panels.push_back(panel);
    panels.push_back({"fraSituacoes", "", {
        {"chkIn_ProcAdm_Anterior", Marca, "In_ProcAdm_Anterior", "Informado em Processo Administrativo Anterior"},
        {"chkIn_Outra_Kelta", Marca, "In_Outra_Kelta", "Informado em Outro ZUN/KELTA"}}});
    if (company)
        panels.back().campos.push_back({"chkIn_Credito_Sucedida", Marca, "In_Credito_Sucedida", "Crédito de Sucedida"});
    if (gCredito.In_ProcAdm_Anterior == "1")
        panels.push_back({"fraProcAnterior", "", {
            {"TDBMNu_ProcAdm_Anterior", Mascara, "Nu_ProcAdm_Anterior", "Número do Processo", processMask},
            {"cboCo_Natureza_Processo", Combo, "Co_Natureza_Processo", "Natureza", "", "CB_NATUREZA_PROCESSO"}}});
    if (gCredito.In_Outra_KElta == "1")
        panels.push_back({"fraOutra", "", {
            {"TDBMNu_Kelta_Inicial", Mascara, "Nu_Kelta_Inicial", "Nº do ZUN/KELTA Inicial", documentMask},
            {"TDBMNu_Ultima_Kelta", Mascara, "Nu_Ultima_Kelta", "Nº do Último ZUN/KELTA", documentMask},
            {"TDBMVa_Outra_Kelta_Ult", Valor, "Va_Outra_Kelta_Ultima", "Saldo Atual"}}});
    if (company && gCredito.In_Credito_Sucedida == "1")
        panels.push_back({"fraIn_Credito_Sucedida", "", {
            {"TDBMNu_CNPJ_Sucedida", Mascara, "Nu_CNPJ_Sucedida", "CNPJ", "99\\.999\\.999\\/9999\\-99"},
            {"cboCo_Evento_Sucedida", Combo, "Co_Evento_Sucedida", "Situação Especial", "", "CB_SITUACAO", situation.c_str()},
            {"TDBMDa_Evento_Sucedida", Data, "Da_Evento_Sucedida", "Data do Evento"},
            {"TDBNVa_Percentual_Sucedida", Valor, "Va_Percentual_Sucedida", "Percentual"}}});
    for (Painel &panel : panels) {
        if (&panel != &panels.front())
            panel.dentro = "fraCredito";
        for (Campo &field : panel.campos)
            field.grupo = "";
    }
    monta(panels);

    std::vector<Campo> amounts = {{m_tipo.primeiroCampo, Valor, m_tipo.primeiraColuna, m_tipo.primeiroRotulo}};
    if (successor)
        amounts.push_back(Campo{"TDBNVa_Credito_Sucedida", Valor, "Va_Credito_Sucedida", "Valor Original do Crédito da Sucessora"}.fechado());
    amounts.push_back({"TDBNVa_Credito", Valor, "Va_Credito", "Crédito Original na Data da Transmissão"});
    if (refund)
        amounts.push_back(Campo{"TDBNVa_Pedido_Restituicao", Valor, "Va_Pedido_ou_Utilizado", "Valor do Pedido de Restituição"}.fechado());
    std::vector<Painel> values = {{m_tipo.painelValor, "Valores do Crédito", amounts}};
    if (compensation) {
        values.front().campos.push_back(Campo{"TDBNVa_Selic_Acumulada", Valor, "Va_Selic_Acumulada", "Selic Acumulada"}.emGrupo(computed ? "" : "CPO1").comLargura(12));
        values.push_back({"Picture5", "Utilização na Compensação", {
            Campo{"TDBNVa_Credito_Atualizado", Valor, "Va_Credito_Atualizado", "Crédito Atualizado"}.fechado(),
            Campo{"TDBNVa_Total_Debitos_KELTA", Valor, "Va_Pedido_ou_Utilizado", m_tipo.rotuloDebitos}.fechado(),
            Campo{"TDBNVa_Total_Credito_Orig_Utilizado", Valor, "Va_Total_Credito_Orig_Utilizado", m_tipo.rotuloUtilizado}.fechado(),
            Campo{"TDBNVa_Saldo_Credito_Original", Valor, "Va_Saldo_Credito_Original", "Saldo do Crédito Original"}.fechado()}});
    }
    monta(values);
    if (compensation)
        campo<NumberField>(u"TDBNVa_Selic_Acumulada"_s).setSuffix(u" %"_s);
    m_conteudo->addStretch();

    for (Field *field : campos())
        if (field->isEditable())
            aoDigitar(field->objectName(), [this] { recalcula(); });
}

void CabecalhoCredito::recalcula()
{
    const Money credit = campo(u"TDBNVa_Credito"_s).money();
    if (gCredito.In_Credito_Sucedida == "1")
        daCredito.setValue("Va_Credito_Sucedida", campo(QString::fromLatin1(m_tipo.primeiroCampo)).money()
                           .percent(Money::fromDouble(gCredito.Va_Percentual_Sucedida)).rounded());
    if (gDeclaracao.Co_Tipo_Documento == "02")
        daCredito.setValue("Va_Pedido_ou_Utilizado", credit);
    if (gDeclaracao.declaracaoCompensacao()) {
        const CreditoAtualizado amounts = CalculaCreditoAtualizado(credit, Money::fromDouble(daCredito.value("Va_Selic_Acumulada").toDouble()),
                                                                   Money::fromDouble(daCredito.value("Va_Pedido_ou_Utilizado").toDouble()));
        daCredito.setValue("Va_Credito_Atualizado", amounts.atualizado);
        daCredito.setValue("Va_Total_Credito_Orig_Utilizado", amounts.utilizado);
        daCredito.setValue("Va_Saldo_Credito_Original", amounts.saldo);
    }
}
