#include "frmConfirma_Gerar.h"

#include "recording/credito.h"
#include "recording/destino.h"

#include "app/DadosDocumento.h"
#include "entry/selic.h"
#include "framework/consultas.h"
#include "framework/datas.h"
#include "framework/forms/ListaUnidades.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/data/Database.h"
#include "platform/forms/LongJob.h"
#include "platform/forms/Style.h"
#include "verification/forms/frmVerifica.h"

namespace {

// Whether the credit has a Selic rate, computed or typed
bool comSelic()
{
    return gDeclaracao.declaracaoCompensacao() && !LinhaCredito().valor("Va_Selic_Acumulada").isZero();
}

// What the user himself works out for the day of transmission, and has to with another one
QString atualizacaoDigitada()
{
    if (gDeclaracao.acaoJudicial())
        return u" e atualize o crédito da ação judicial até a nova data"_s;
    return comSelic() && !SelicCalculada() ? u" e atualize a Selic Acumulada até a nova data"_s : QString();
}

// The day for which the document is made, when it is not this one
QString ressalvaDaData()
{
    const TipoDeclaracao &d = gDeclaracao;
    const QString &date = d.Da_Transmissao_Declaracao;
    const bool passed = Anterior(date, Hoje());
    if (passed && d.retificadora())
        return u"A data de transmissão, %1, já passou. Se ainda vai transmitir o documento, corrija-a antes na ficha "
               "Dados Iniciais. Os valores continuam calculados para o dia do documento retificado, %2."_s
            .arg(FormataData(date), FormataData(d.dataRetificado()));
    if (passed)
        return u"A data de transmissão, %1, já passou, e é para ela que o documento está calculado. Se ainda vai "
               "transmiti-lo, corrija-a antes na ficha Dados Iniciais%2."_s
            .arg(FormataData(date), atualizacaoDigitada());
    const bool laterMonth = InverteData(date).left(6) > InverteData(Hoje()).left(6);
    if (laterMonth && !d.retificadora() && (d.acaoJudicial() || comSelic()))
        return u"A data de transmissão, %1, é de um mês que ainda não começou, e o crédito está com a Selic até ela. "
               "Transmita o documento só nesse mês, ou corrija antes a data na ficha Dados Iniciais%2."_s
            .arg(FormataData(date), atualizacaoDigitada());
    return {};
}

// The document that rectifies the open one, as far as its number tells. Where it is here, the receipt need not be.
QString retificacao()
{
    const TipoDeclaracao &d = gDeclaracao;
    const QString id = RetornaCampo(u"DECLARACAO"_s, u"Id_Declaracao"_s, DocumentosEmUso + u" AND In_Retificadora "
        "AND Nu_CPF_CNPJ = ? AND Co_Tipo_Documento = ? AND Co_Tipo_Credito = ? AND Co_Oriundo_Acao_Judicial = ? "
        "AND (Da_Criacao_Declaracao || Nu_Sequencial = ? OR substr(Nu_KELTA_Retificado, 11, 6) = ?)"_s,
        {d.Nu_CPF_CNPJ.texto(), d.Co_Tipo_Documento.texto(), d.Co_Tipo_Credito.texto(),
         d.Co_Oriundo_Acao_Judicial.texto(), d.Da_Criacao_Declaracao.texto() + d.Nu_Sequencial.texto(),
         d.Da_Transmissao_Declaracao.left(4) + d.Da_Transmissao_Declaracao.mid(6)});
    return id.isEmpty() ? QString() : NomeDocumento(id.toLongLong());
}

// Whoever records a document again may mean to correct what was delivered.
QString ressalvaDoOriginal()
{
    const bool entregue = JaEntregue();
    const QString outro = entregue ? QString() : retificacao();
    if (!entregue && outro.isEmpty())
        return {};
    return u"Este documento já foi entregue%1. Para corrigir o que foi entregue, marque \"ZUN/KELTA Retificador\" na "
           "ficha Dados Iniciais; sem isso, este será um segundo documento original.%2"_s
        .arg(entregue ? QString() : u", se é dele a retificação que está no programa (%1)"_s.arg(outro),
             gDeclaracao.declaracaoCompensacao()
                 ? u" O débito que faltou, ou a parte que faltou dele, vai em uma nova declaração."_s : QString());
}

// Whether debits of a tax group are more than they were in the delivered declaration
bool aumentou(const ReciboEntrega &recibo)
{
    for (Query group(u"SELECT In_Grupo_Tributo, sum(Va_Total_Debito + Va_Total_Compensado) AS Va_Total "
                     "FROM DEBITO WHERE Id_Declaracao = ? GROUP BY In_Grupo_Tributo"_s, {gDeclaracao.Id_Declaracao});
         group.next();)
        if (recibo.money("Va_Debito_" + group.text("In_Grupo_Tributo").toLatin1()) < group.money("Va_Total"))
            return true;
    return false;
}

// A correction that replaces another document, or is refused
QString ressalvaDaRetificacao()
{
    const QString &retificado = gDeclaracao.Nu_KELTA_Retificado;
    const std::optional<ReciboEntrega> recibo = ReciboDoRetificado();
    if (const QString numero = recibo ? MontaNumeroDocumento(*recibo) : retificado; numero != retificado)
        return u"Este documento foi entregue com o nº %1, mas retifica outro, que será substituído por ele. Confira o "
               "Nº do ZUN/KELTA Retificado na ficha Dados Iniciais."_s.arg(FormataNumeroDocumento(numero));
    // Without its receipt the program does not know what was delivered.
    if (gDeclaracao.declaracaoCompensacao() && (!recibo || aumentou(*recibo)))
        return u"Uma retificação não inclui débito novo nem aumenta o valor de um débito. O que faltou vai em uma "
               "nova declaração."_s;
    return {};
}

// What is no issue of the open document, and may still surprise who delivers it
QStringList ressalvas()
{
    QStringList texts = {ressalvaDaData()};
    if (!gDeclaracao.cancelamento())
        texts.append(gDeclaracao.retificadora() ? ressalvaDaRetificacao() : ressalvaDoOriginal());
    texts.removeAll(QString());
    return texts;
}

} // namespace

frmConfirma_Gerar::frmConfirma_Gerar(const QList<qint64> &documentos, QWidget *parent)
    : Dialogo(u"Gravar Documento para Entrega à VNC"_s, parent), m_documentos(documentos)
{
    FraPendencias = new QGroupBox(this);
    FraPendencias->setObjectName(u"FraPendencias"_s);
    auto *frame = new QVBoxLayout(FraPendencias);
    m_dados = new DadosDocumento(FraPendencias);
    frame->addWidget(m_dados);
    ProEscala = new QProgressBar(FraPendencias);
    ProEscala->setObjectName(u"ProEscala"_s);
    QSizePolicy policy = ProEscala->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    ProEscala->setSizePolicy(policy);
    frame->addWidget(ProEscala);

    // There may be more to tell than a small screen shows.
    auto *textos = new QWidget;
    auto *linhas = new QVBoxLayout(textos);
    linhas->setContentsMargins(0, 0, 0, 0);
    lblmensagem = new QLabel(textos);
    lblmensagem->setObjectName(u"lblmensagem"_s);
    lblmensagem->setWordWrap(true);
    fraDrive = new QGroupBox(u"Unidade"_s, textos);
    fraDrive->setObjectName(u"fraDrive"_s);
    cboUnidade = new ListaUnidades(Lado::Destino, u"Documentos Gravados, neste computador"_s, fraDrive);
    cboUnidade->setObjectName(u"cboUnidade"_s);
    Label1 = new QLabel(fraDrive);
    Label1->setObjectName(u"Label1"_s);
    Label1->setTextFormat(Qt::PlainText);
    Label1->setWordWrap(true);
    Label1->setAlignment(Qt::AlignTop);
    auto *drive = new QVBoxLayout(fraDrive);
    drive->addWidget(cboUnidade);
    drive->addWidget(Label1);
    m_icone = new QLabel(textos);
    auto *verdict = new QHBoxLayout;
    verdict->setSpacing(12);
    verdict->addWidget(m_icone);
    verdict->addWidget(lblmensagem, 1);
    linhas->addLayout(verdict);
    linhas->addWidget(fraDrive);
    linhas->addStretch();
    m_conteudo->addWidget(FraPendencias);
    m_conteudo->addWidget(scrolling(textos, this), 1);

    cmdGravar = botao("cmdGravar", u"&Gravar"_s, [this] { grava(); });
    cmdExibirpendencias = botao("cmdExibirpendencias", u"&Pendências"_s, [this] { mostraPendencias(); });
    cmdCancelar = botao("cmdCancelar", u"&Cancelar"_s, [this] { ProximoDocumento(); });
    cmdEncerrar = botao("cmdEncerrar", u"&Encerrar"_s, [this] { reject(); });
    cmdEncerrar->setVisible(documentos.size() > 1);
    if (documentos.size() > 1) {
        cmdCancelar->setToolTip(u"Passa ao próximo documento sem gravar este"_s);
        cmdEncerrar->setToolTip(u"Termina sem gravar os documentos que faltam"_s);
    }
    connect(cboUnidade, &QComboBox::currentIndexChanged, this, &frmConfirma_Gerar::mostraDestino);
    tamanho(880, 480);
    ocupa({});
    // The window is to be seen before the first verification begins.
    QTimer::singleShot(0, this, &frmConfirma_Gerar::VerificaDocumentoGravacao);
}

void frmConfirma_Gerar::ocupa(const QString &titulo)
{
    FraPendencias->setTitle(titulo);
    ProEscala->setVisible(true);
    for (QPushButton *button : {cmdGravar, cmdExibirpendencias, cmdCancelar, cmdEncerrar})
        button->setEnabled(false);
    cboUnidade->setEnabled(false);
    setCursor(Qt::WaitCursor);
}

void frmConfirma_Gerar::libera()
{
    FraPendencias->setTitle(m_documentos.size() == 1 ? u"Documento"_s
        : u"Documento %1 de %2"_s.arg(m_posicao + 1).arg(m_documentos.size()));
    ProEscala->setVisible(false);
    cmdGravar->setEnabled(podeGravar());
    cmdExibirpendencias->setEnabled(m_verificacao && m_verificacao->erros + m_verificacao->avisos > 0);
    cmdCancelar->setEnabled(true);
    cmdEncerrar->setEnabled(true);
    fraDrive->setEnabled(podeGravar());
    mostraDestino();
    cboUnidade->setEnabled(true);
    unsetCursor();
    QPushButton *next = podeGravar() ? cmdGravar : cmdExibirpendencias->isEnabled() ? cmdExibirpendencias : cmdCancelar;
    next->setDefault(true);
    next->setFocus();
}

void frmConfirma_Gerar::VerificaDocumentoGravacao()
{
    ocupa(u"Verificando pendências do documento"_s);
    lblmensagem->clear();
    m_icone->clear();
    Label1->clear();
    m_verificacao.reset();
    Executa([this] {
        if (!CarregaDocumento(m_documentos[m_posicao]))
            throw DatabaseError(u"O documento não está mais no banco de dados."_s);
        m_dados->mostra(gDeclaracao);
        LongJob job(ProEscala);
        m_verificacao = VerificaPendencias([&](int percentual) { job.reach(percentual); });
    });
    auto icon = QStyle::SP_MessageBoxCritical;
    if (!m_verificacao) {
        lblmensagem->setText(u"A verificação não chegou ao fim. O documento não pode ser gravado."_s);
    } else if (m_verificacao->erros > 0) {
        lblmensagem->setText(u"O documento examinado apresenta erros que impedem a gravação para a entrega à VNC."_s);
    } else if (m_verificacao->avisos > 0) {
        icon = QStyle::SP_MessageBoxWarning;
        lblmensagem->setText(u"O documento examinado apresenta pendências que não impedem sua entrega à VNC. "
                             "Verificar se tais pendências se aplicam à situação específica do declarante."_s);
    } else {
        icon = QStyle::SP_MessageBoxInformation;
        lblmensagem->setText(u"Selecione a unidade desejada para gravação do documento."_s);
    }
    if (podeGravar())
        for (const QString &text : ressalvas()) {
            icon = QStyle::SP_MessageBoxWarning;
            lblmensagem->setText(lblmensagem->text() + u"\n\n"_s + text);
        }
    m_icone->setPixmap(style()->standardIcon(icon).pixmap(24));
    libera();
}

void frmConfirma_Gerar::ProximoDocumento()
{
    if (++m_posicao < m_documentos.size())
        VerificaDocumentoGravacao();
    else
        accept();
}

void frmConfirma_Gerar::mostraPendencias()
{
    frmVerifica list(*m_verificacao, this);
    if (list.exec() != QDialog::Accepted)
        return;
    m_pendencia = list.lugar();
    QStringList faltam;
    for (const qint64 id : m_documentos.mid(m_posicao + 1))
        faltam.append(NomeDocumento(id));
    if (!faltam.isEmpty())
        MostraMensagem(u"0801135"_s, MessageBox::Information, {PrimeirasLinhas(faltam, 8)});
    accept();
}

bool frmConfirma_Gerar::podeGravar() const { return m_verificacao && m_verificacao->podeGravar(); }

void frmConfirma_Gerar::mostraDestino()
{
    if (!podeGravar())
        return Label1->clear();
    const bool guarda = cboUnidade->volume().isEmpty() && JaEntregue();
    Label1->setText(u"O documento será gravado no arquivo:\n"_s + ArquivoDestino(cboUnidade->volume())
                    + (guarda ? u"\nO arquivo já entregue e o seu recibo continuam guardados."_s : QString()));
}

void frmConfirma_Gerar::grava()
{
    ocupa(u"Gravando Documento para Entrega à VNC"_s);
    FimGravacao fim = FimGravacao::NaoGravado;
    Executa([&] {
        LongJob job(ProEscala);
        fim = GravarDisqueteVNC(*m_verificacao, cboUnidade->volume(), [&](int percentual) { job.reach(percentual); });
    });
    libera();
    if (fim != FimGravacao::OutraUnidade)
        ProximoDocumento();
}
