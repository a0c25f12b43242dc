#include "Demonstrativo.h"

#include "colunas_debito.h"
#include "entry/credito_utilizado.h"
#include "framework/texto.h"
#include "resumo_credito.h"

Demonstrativo::Demonstrativo(QWidget *parent) : FichaForm(parent)
{
    mostraTitulo();
    AtualizaCreditoUtilizado();
    const ResumoCredito credit = ResumeCredito();
    const auto yesOrNo = [](bool yes) { return yes ? u"SIM"_s : u"NÃO"_s; };
    Painel told{"PicGridCredito", "CRÉDITO", {
        {.nome = "detentor", .tipo = Livre, .rotulo = "CNPJ/CPF do Detentor do Crédito", .formato = "32"},
        {.nome = "tipo", .tipo = Livre, .rotulo = "Tipo de Crédito", .formato = "64"},
        {.nome = "periodo", .tipo = Livre, .formato = "26"},
        {.nome = "acaoJudicial", .tipo = Livre, .rotulo = "Ação Judicial", .formato = "12"},
        {.nome = "processoAnterior", .tipo = Livre, .rotulo = "Informado em Processo Administrativo Anterior",
         .formato = "25"},
        {.nome = "documentoAnterior", .tipo = Livre, .rotulo = "Informado em ZUN/KELTA Anterior", .formato = "18"},
        {.nome = "valor", .tipo = Valor, .largura = 26}}};
    told.fecha();
    monta({told});
    campo(u"detentor"_s).setValue(FormataCpfCnpjCei(credit.detentor));
    campo(u"tipo"_s).setValue(credit.tipo);
    campo(u"periodo"_s).setLabel(credit.legendaPeriodo);
    campo(u"periodo"_s).setValue(credit.periodo);
    campo(u"acaoJudicial"_s).setValue(yesOrNo(credit.acaoJudicial));
    campo(u"processoAnterior"_s).setValue(yesOrNo(credit.processoAnterior));
    campo(u"documentoAnterior"_s).setValue(yesOrNo(credit.documentoAnterior));
    campo(u"valor"_s).setLabel(credit.legendaValor);
    campo(u"valor"_s).setValue(credit.valor);

    liga(LinhasDoDocumento(u"DEBITO_COMPENSADO"_s, u"Nu_Ordenacao_Debito"_s));
    auto *frame = new QGroupBox(u"DÉBITOS COMPENSADOS"_s, this);
    m_debitos = new Grid(frame);
    m_debitos->setObjectName(u"TDBGDebito"_s);
    m_debitos->setColumns(ColunasDemonstrativo());
    m_debitos->setData(&m_dados);
    (new QVBoxLayout(frame))->addWidget(m_debitos);
    m_conteudo->addWidget(frame, 1);

    const Recordset::Source &source = m_dados.rows().source();
    const Money total = SomaCampoTabela(source.table, u"Va_Total"_s, source.where, source.values);
    auto *label = new QLabel(u"TOTAL: "_s + total.toString(), this);
    label->setObjectName(u"lblTotal"_s);
    label->setToolTip(u"Somatório da coluna \"Total\" dos Débitos Compensados"_s);
    label->setAlignment(Qt::AlignRight);
    QFont bold = label->font();
    bold.setBold(true);
    label->setFont(bold);
    m_conteudo->addWidget(label);
}

void Demonstrativo::comeca()
{
    m_debitos->setFocus();
}
