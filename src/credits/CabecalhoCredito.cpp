#include "CabecalhoCredito.h"

#include "entry/credito_utilizado.h"
#include "entry/limite_valores.h"
#include "entry/selic.h"
#include "framework/mensagens.h"
#include "framework/registros.h"

namespace {

Recordset::Source linhaDoCredito()
{
    return LinhasDoDocumento(RetornaTabelaCredito());
}

// A document that is older than the ficha has no row of it yet. A credit row that is missing was lost, and stays so.
void criaLinha(const Recordset::Source &fonte)
{
    if (fonte.table.isEmpty())
        return;
    Recordset row(fonte);
    if (!row.isEmpty())
        return;
    row.addNew();
    row.setValue("Id_Declaracao", gDeclaracao.Id_Declaracao);
    if (row.has("Co_Tipo_Credito"))
        row.setValue("Co_Tipo_Credito", gDeclaracao.Co_Tipo_Credito.texto());
    row.update();
}

// Only what the credit has is shown: a panel of empty fields tells nothing.
std::vector<Painel> identificacao(const std::vector<Painel> &origem)
{
    const bool company = gDeclaracao.pessoaJuridica();
    std::vector<Painel> panels = origem;
    panels.push_back({"fraSituacoes", "", {
        {"chkIn_ProcAdm_Anterior", Marca, "In_ProcAdm_Anterior", "Informado em Processo Administrativo Anterior"},
        {"chkIn_Outra_Kelta", Marca, "In_Outra_Kelta", "Informado em Outro ZUN/KELTA"}}});
    if (company)
        panels.back().campos.push_back({"chkIn_Credito_Sucedida", Marca, "In_Credito_Sucedida", "Crédito de Sucedida"});
    if (gDeclaracao.Co_Tipo_Contribuinte == "02")
        panels.push_back({"picSituacao(1)", "", {
            {"chkIn_Outros_Beneficiarios", Marca, "In_Outros_Beneficiarios", "Beneficiários Além do Contribuinte"},
            {"chkIn_Situacao_Especial_Titular", Marca, "In_Situacao_Especial_Titular",
             "Situação Especial do Titular do Crédito"},
            {"cboCo_Evento_Titular_Credito", Combo, "Co_Evento_Titular_Credito", "Evento", "", "CB_SITUACAO",
             "Co_Tipo_Contribuinte = '02'"},
            {"TDBMDa_Alvara_Judicial", Data, "Da_Alvara_Judicial", "Data do Alvará Judicial"}}});
    if (gCredito.emProcesso())
        panels.push_back({"fraProcAnterior", "", {
            {"TDBMNu_ProcAdm_Anterior", Mascara, "Nu_ProcAdm_Anterior", "Número do Processo", MascaraProcesso},
            {"cboCo_Natureza_Processo", Combo, "Co_Natureza_Processo", "Natureza", "", "CB_NATUREZA_PROCESSO"}}});
    if (gCredito.emOutroDocumento()) {
        panels.push_back({"fraOutra", "", {
            {"TDBMNu_Kelta_Inicial", Mascara, "Nu_Kelta_Inicial", "Nº do ZUN/KELTA Inicial", MascaraDocumento},
            {"TDBMNu_Ultima_Kelta", Mascara, "Nu_Ultima_Kelta", "Nº do Último ZUN/KELTA", MascaraDocumento}}});
        // Only documents that come from elsewhere know it.
        if (!Recordset(linhaDoCredito()).money("Va_Outra_Kelta_Ultima").isZero())
            panels.back().campos.push_back({"TDBMVa_Outra_Kelta_Ult", Valor, "Va_Outra_Kelta_Ultima", "Saldo Atual"});
    }
    if (company && gCredito.deSucedida())
        panels.push_back({"fraIn_Credito_Sucedida", "", {
            {"TDBMNu_CNPJ_Sucedida", Mascara, "Nu_CNPJ_Sucedida", "CNPJ", MascaraCNPJ},
            {"cboCo_Evento_Sucedida", Combo, "Co_Evento_Sucedida", "Situação Especial", "", "CB_SITUACAO",
             "Co_Tipo_Contribuinte = '01'"},
            {"TDBMDa_Evento_Sucedida", Data, "Da_Evento_Sucedida", "Data do Evento"},
            {"TDBNVa_Percentual_Sucedida", Valor, "Va_Percentual_Sucedida", "Percentual"}}});
    for (Painel &panel : panels) {
        panel.dentro = "fraCredito";
        panel.fecha();
    }
    panels.insert(panels.begin(), {"fraCredito", "Identificação do Crédito"});
    return panels;
}

// What this document begins with, by its name in the last one: what was left there or, less what was used, the same
QString deOndeContinua(const Campo *left, const Campo *used)
{
    const QString last
        = u"da última declaração de compensação não cancelada (se foi retificada, da retificação; a retificação de uma "
           "anterior não conta)"_s;
    if (gDeclaracao.retificadora())
        return u"o que havia do crédito antes do documento retificado"_s;
    if (left)
        return u"o \"%1\" %2"_s.arg(QString::fromUtf8(left->rotulo), last);
    if (used && gDeclaracao.declaracaoCompensacao())
        return u"o mesmo valor %1, menos o \"%2\" dela"_s.arg(last, QString::fromUtf8(used->rotulo));
    return u"o que sobrou no último ZUN/KELTA não cancelado (se foi retificado, na retificação; a retificação de um "
            "anterior não conta)"_s;
}

// What is left of the credit has one name in the last document and another in this one. The note stands right below the
// amounts that are typed: what follows them may be out of sight.
void explicaDeOndeContinua(std::vector<Painel> &valores)
{
    const Campo *typed = nullptr, *left = nullptr, *used = nullptr;
    auto below = valores.begin();
    for (auto panel = valores.begin(); panel != valores.end(); ++panel)
        for (const Campo &field : panel->campos) {
            const QString column = QString::fromLatin1(field.coluna);
            if (field.digitado() && Contem("Va_Credito Va_Credito_Data_Transmissao", column)) {
                typed = &field;
                below = panel + 1;
            } else if (column.startsWith(u"Va_Saldo_Credito") || column.startsWith(u"Va_Saldo_Ressarcido")) {
                left = &field;
            } else if (column == u"Va_Pedido_ou_Utilizado") {
                used = &field;
            }
        }
    if (!typed)
        return;
    const QString name = QString::fromUtf8(typed->rotulo);
    const bool corrects = gDeclaracao.retificadora();
    QString figure = deOndeContinua(left, used);
    if (name.startsWith(u"Crédito Original"))
        figure += u", sem a Selic"_s;
    if (corrects)
        figure += u", e não o que sobrou depois dele"_s;
    QString text = corrects || gCredito.usadoAntes() ? u"Em \"%1\", informe %2."_s
        : u"Se o crédito já foi utilizado em outro ZUN/KELTA, informe em \"%1\" %2."_s;
    if (!corrects && gCredito.usadoAntes() && gDeclaracao.declaracaoCompensacao())
        text += u" Se ainda não houve nenhuma, informe o valor pedido."_s;
    if (gCredito.deCisao())
        text += u" Se esse valor ainda era da sucedida, informe só a parte que coube à sucessora."_s;
    if (!corrects && gDeclaracao.Co_Tipo_Credito == "05" && !gDeclaracao.acaoJudicial())
        text += u" Some o que foi retido depois."_s;
    if (gDeclaracao.acaoJudicial())
        text += u" Atualize os valores do crédito até a data %1, com a Selic só sobre o valor original."_s
                    .arg(corrects ? u"do documento retificado"_s : u"de transmissão deste documento"_s);
    if (corrects && gDeclaracao.Co_Tipo_Credito == "04" && !gDeclaracao.declaracaoCompensacao()
        && !gDeclaracao.acaoJudicial() && !gCredito.usadoAntes()
        && ComparaPrazoAnos(gDeclaracao.Da_Criacao_Declaracao, gCredito.Pagamento.Da_Arrecadacao, 5) == MenosQueOPrazo)
        text += u" Se a retificação é para compensar uma parte do crédito em declaração, informe só o resto."_s;
    if (corrects)
        text += u" Se o saldo mudar e uma declaração posterior já o usou, retifique-a também."_s;
    valores.insert(below, {.nome = "lblContinua", .aviso = text.arg(name, figure)});
}

} // namespace

CabecalhoCredito::CabecalhoCredito(const TipoCabecalho &tipo, QWidget *parent)
    : FichaForm(parent)
{
    m_digitadoEm = tipo.digitadoEm;
    mostraTitulo();
    criaLinha(tipo.linha);
    AtualizaCreditoUtilizado();
    liga(tipo.linha.table.isEmpty() ? linhaDoCredito() : tipo.linha);
    if (tipo.identifica)
        monta(identificacao(tipo.origem));
    std::vector<Painel> amounts = tipo.valores;
    if (tipo.identifica)
        explicaDeOndeContinua(amounts);
    monta(amounts);
    if (tipo.nota) {
        auto *note = new QLabel(this);
        note->setWordWrap(true);
        note->setProperty("note", true);
        m_conteudo->addWidget(note);
        const auto tell = [this, note, text = tipo.nota] { note->setText(text(m_dados.rows())); };
        connect(&m_dados, &DataControl::rowChanged, note, tell);
        tell();
    }
    m_conteudo->addStretch();
    for (const auto &[field, reaction] : tipo.aoDigitar)
        aoDigitar(QString::fromLatin1(field), [this, reaction = reaction] { reaction(*this); });
}

void CabecalhoCredito::armazena()
{
    if (m_dados.rows().editing() == Recordset::NoEdit)
        return;
    try {
        const LimiteValores limit({m_dados.rows().source()});
        m_dados.update([&] {
            AtualizaCreditoUtilizado();
            limit.exige();
        });
    } catch (const MensagemDeRecusa &refusal) {
        m_dados.cancelUpdate();
        MostraMensagem(refusal.codigo, MessageBox::Error, refusal.valores);
        if (!refusal.campo.isEmpty())
            foca(refusal.campo);
        return;
    }
    // The other fichas see what was answered here.
    if (m_dados.rows().source().table == RetornaTabelaCredito())
        CarregaRegistroCredito(m_dados.rows());
}

static Campo calculado(const char *nome, const char *coluna, const char *rotulo)
{
    return Campo{nome, Valor, coluna, rotulo}.fechado();
}

void MostraUtilizacao(std::vector<Painel> &valores, const CreditoOriginal &credito)
{
    if (gDeclaracao.declaracaoCompensacao()) {
        const Campo rate{"TDBNVa_Selic_Acumulada", Valor, "Va_Selic_Acumulada", "Selic Acumulada", "2 %"};
        valores.back().campos.push_back((SelicCalculada() ? rate.fechado() : rate).comLargura(12));
        valores.push_back({"Picture5", "Utilização na Compensação", {
            calculado("TDBNVa_Credito_Atualizado", "Va_Credito_Atualizado", "Crédito Atualizado"),
            calculado("TDBNVa_Total_Debitos_KELTA", credito.colunaDebitos, credito.rotuloDebitos),
            calculado("TDBNVa_Total_Credito_Orig_Utilizado", "Va_Total_Credito_Orig_Utilizado",
                      credito.rotuloUtilizado),
            calculado("TDBNVa_Saldo_Credito_Original", "Va_Saldo_Credito_Original", "Saldo do Crédito Original")}});
    } else {
        valores.back().campos.push_back(calculado("TDBNVa_Pedido_Restituicao", credito.colunaDebitos,
                                                  credito.rotuloPedido));
    }
}

TipoCabecalho CabecalhoCreditoOriginal(const CreditoOriginal &credito, const std::vector<Painel> &origem)
{
    std::vector<Painel> values = {
        {credito.painel, "Valores do Crédito", {{credito.campo, Valor, credito.coluna, credito.rotulo}}}};
    if (gCredito.deCisao())
        values.front().campos.push_back(calculado("TDBNVa_Credito_Sucedida", "Va_Credito_Sucedida",
                                                  "Valor Original do Crédito da Sucessora"));
    values.front().campos.push_back({"TDBNVa_Credito", Valor, "Va_Credito", "Crédito Original na Data da Transmissão"});
    MostraUtilizacao(values, credito);
    return {origem, values};
}
