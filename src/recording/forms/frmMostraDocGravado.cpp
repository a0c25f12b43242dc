#include "frmMostraDocGravado.h"

#include "recording/documento_gravado.h"
#include "recording/impressao_recibo.h"
#include "recording/recibo_entrega.h"
#include "recording/transmissao.h"

#include "app/programa.h"
#include "framework/consultas.h"
#include "framework/datas.h"
#include "framework/impressao.h"
#include "framework/mensagens.h"
#include "framework/texto.h"
#include "platform/forms/Grid.h"
#include "platform/system/Drives.h"

// Whether a document was altered or deleted since it was recorded
static bool mudouDepois(const TipoDeclaracao &gravado)
{
    if (const TipoDeclaracao existente = Procura_Declaracao_Existente(gravado); existente.Id_Declaracao != 0)
        return existente.Da_Alteracao.texto() > gravado.Da_Alteracao.texto();
    return ExisteRegistro(u"SEQUENCIAL_EXCLUIDO"_s,
                          u"Nu_CPF_CNPJ = ? AND Da_Criacao_Declaracao = ? AND Nu_Sequencial = ?"_s,
                          {gravado.Nu_CPF_CNPJ.texto(), gravado.Da_Criacao_Declaracao.texto(),
                           gravado.Nu_Sequencial.texto()});
}

frmMostraDocGravado::frmMostraDocGravado(Modo modo, QWidget *parent)
    : Dialogo(modo == Transmissao ? u"Transmitir via Internet - Declarações gravadas para entrega à VNC"_s
                                  : u"Imprimir Recibo - Declarações gravadas para entrega à VNC"_s, parent),
      m_modo(modo), m_grid(new Grid(this)), m_local(new QLabel(this))
{
    // The grid shows rows of the database, so the files become rows of a table that lasts as long as the program.
    gBancoDados.execute(u"CREATE TEMP TABLE IF NOT EXISTS DOCUMENTO_GRAVADO (Arquivo TEXT, Nu_CPF_CNPJ TEXT, "
                        "Da_Criacao_Declaracao TEXT, Nu_Sequencial TEXT, In_Retificadora TEXT, In_Transmitida TEXT, "
                        "Da_Transmissao_Declaracao TEXT, Nu_Documento TEXT, No_Nome_Empresarial TEXT, "
                        "No_Tipo_Documento TEXT, No_Tipo_Credito TEXT, In_Acao_Judicial TEXT)"_s);

    auto *instruction = new QLabel(modo == Transmissao ? u"Selecionar as declarações a serem transmitidas."_s
        : u"Selecione os documentos para impressão do recibo. Serão impressos apenas os documentos efetivamente "
          "transmitidos."_s, this);
    instruction->setObjectName(u"LblInformativo"_s);
    m_local->setTextFormat(Qt::PlainText);
    m_grid->setObjectName(u"Grid"_s);
    m_grid->setMultiSelection(true);
    const auto cpfCnpj = [](const QVariant &v) { return FormataCpfCnpj(v.toString()); };
    const auto data = [](const QVariant &v) { return FormataData(v.toString()); };
    const auto numero = [](const QVariant &v) { return FormataNumeroDocumento(v.toString()); };
    m_grid->setColumns({
        {"Nu_CPF_CNPJ", u"CNPJ/CPF"_s, cpfCnpj, false, true},
        {"No_Nome_Empresarial", u"Nome"_s},
        {"Da_Criacao_Declaracao", u"Data de Criação"_s, data},
        {"Nu_Sequencial", u"Nº Sequencial"_s},
        {"In_Retificadora", u"Retificadora"_s},
        {"In_Transmitida", u"Transmitida"_s},
        {"Da_Transmissao_Declaracao", u"Data de Transmissão"_s, data},
        {"Nu_Documento", u"Nº do ZUN/KELTA"_s, numero, false, true},
        {"No_Tipo_Documento", u"Tipo de Documento"_s},
        {"No_Tipo_Credito", u"Tipo de Crédito"_s},
        {"In_Acao_Judicial", u"Ação Judicial"_s},
    });
    m_grid->setData(&m_documentos);
    m_grid->view()->setTextElideMode(Qt::ElideMiddle);      // the names of some credits differ only at their end
    chkTransmitirDigital = new QCheckBox(u"Transmitir Utilizando Certificação Digital"_s, this);
    chkTransmitirDigital->setObjectName(u"chkTransmitirDigital"_s);
    chkTransmitirDigital->setVisible(modo == Transmissao);
    m_conteudo->addWidget(instruction);
    m_conteudo->addWidget(m_grid, 1);
    m_conteudo->addWidget(m_local);
    m_conteudo->addWidget(chkTransmitirDigital);

    cmdOk = botao("cmdOk", u"&Ok"_s, [this] { confirma(); });
    cmdTodas = botao("cmdTodas", u"&Todas"_s, [this] { marcaTodos(); });
    botao("cmdPasta", u"&Pasta..."_s, [this] { escolhePasta(); });
    cmdCancelar = botao("cmdCancelar", u"&Cancelar"_s, [this] { reject(); });
    botaoAjuda();
    connect(m_grid->view()->selectionModel(), &QItemSelectionModel::selectionChanged, this,
            &frmMostraDocGravado::mudaSelecao);
    connect(m_grid, &Grid::activated, cmdOk, &QPushButton::click);
    tamanho(1480, 520);
    lista(gCaminho + u"/Documentos Gravados"_s);
}

void frmMostraDocGravado::showEvent(QShowEvent *event)
{
    Dialogo::showEvent(event);
    if (!m_documentos.rows().isEmpty())
        return;
    // Documents may have been recorded on a removable volume only.
    const QString propria = m_pasta;
    for (const Drive &drive : RemovableDrives())
        if (lista(drive.path))
            return;
    lista(propria);
    QTimer::singleShot(0, this, [] { MostraMensagem(u"0801204"_s, MessageBox::Information); });
}

bool frmMostraDocGravado::lista(const QString &pasta)
{
    m_pasta = pasta;
    m_local->setText(u"Pasta: "_s + QDir::toNativeSeparators(pasta));
    const QList<DocumentoGravado> documentos = ListaDocumentosGravados(pasta, m_modo == Recibo);
    Transaction transaction;
    gBancoDados.execute(u"DELETE FROM DOCUMENTO_GRAVADO"_s);
    for (const auto &[arquivo, d, hash] : documentos) {
        gBancoDados.execute(u"INSERT INTO DOCUMENTO_GRAVADO VALUES (?, ?, ?, ?, ?, '', ?, '', ?, ?, ?, ?)"_s,
                            {arquivo, d.Nu_CPF_CNPJ.texto(), d.Da_Criacao_Declaracao.texto(), d.Nu_Sequencial.texto(),
                             d.retificadora() ? u"SIM"_s : u"NÃO"_s,
                             d.Da_Transmissao_Declaracao.texto(), d.No_Nome_Empresarial.texto(),
                             RetornaDescricaoTipoDocumento(d.Co_Tipo_Documento),
                             RetornaDescricaoTipoCredito(d.Co_Tipo_Credito, d.In_IPI_Residual == "1"),
                             d.acaoJudicial() ? u"SIM"_s : u"NÃO"_s});
        mostraRecibo(arquivo);
    }
    transaction.commit();
    m_documentos.setSource({u"DOCUMENTO_GRAVADO"_s, {}, {}, {}});
    m_grid->view()->clearSelection();
    if (documentos.size() == 1)
        marcaTodos();
    m_grid->setFocus();
    mudaSelecao();
    return !documentos.isEmpty();
}

// Whether the document was delivered, and under which number.
void frmMostraDocGravado::mostraRecibo(const QString &arquivo)
{
    QString sent = FoiEntregue(arquivo) ? u"SIM"_s : u"NÃO"_s, number;
    try {
        if (TemRecibo(arquivo))
            number = MontaNumeroDocumento(LerRecibo(QFileInfo(arquivo).path()));
    } catch (const std::runtime_error &) {
        sent = u"Não conferida"_s;      // a receipt that is damaged or cannot be read may still be one
    }
    gBancoDados.execute(u"UPDATE DOCUMENTO_GRAVADO SET In_Transmitida = ?, Nu_Documento = ? WHERE Arquivo = ?"_s,
                        {sent, number, arquivo});
}

void frmMostraDocGravado::escolhePasta()
{
    const QString pasta = QFileDialog::getExistingDirectory(this,
        u"Selecionar a unidade que contém o documento gravado para entrega à VNC."_s, m_pasta);
    if (!pasta.isEmpty() && !lista(pasta))
        MostraMensagem(u"0801205"_s, MessageBox::Error, {windowTitle()});
}

QList<int> frmMostraDocGravado::todas() const
{
    QList<int> linhas;
    int linha = 0;
    for (Query row(u"SELECT In_Transmitida FROM DOCUMENTO_GRAVADO ORDER BY rowid"_s); row.next(); ++linha)
        if (m_modo == Recibo || row.text("In_Transmitida") == u"NÃO")
            linhas.append(linha);
    return linhas;
}

void frmMostraDocGravado::marcaTodos()
{
    QItemSelectionModel &marcadas = *m_grid->view()->selectionModel();
    QItemSelection selecao;
    bool faltam = false;
    for (const int linha : todas()) {
        const QModelIndex primeira = m_grid->view()->model()->index(linha, 0);
        selecao.append(QItemSelectionRange(primeira));
        faltam = faltam || !marcadas.isRowSelected(linha);
    }
    marcadas.select(faltam ? selecao : QItemSelection(),
                    QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    m_grid->setFocus();
}

void frmMostraDocGravado::mudaSelecao()
{
    const bool alguma = !m_grid->selectedRows().isEmpty();
    cmdTodas->setEnabled(!todas().isEmpty());
    cmdOk->setEnabled(alguma);
    (alguma ? cmdOk : cmdCancelar)->setDefault(true);
}

void frmMostraDocGravado::confirma()
{
    setEnabled(false);
    const auto aberta = qScopeGuard([this] { setEnabled(true); });
    if (m_modo == Recibo)
        return imprimeRecibos();
    if (!confirmaEntregues() || !confirmaAntigos())
        return;
    for (int row : m_grid->selectedRows()) {
        const QString arquivo = campo(row, "Arquivo");
        // Read now, for a stick may be taken out as soon as the file is sent
        const DocumentoGravado gravado = LeCabecalhoDocumentoGravado(arquivo);
        // A stick may hold the same file twice.
        const bool copia = campo(row, "In_Transmitida") == u"NÃO" && FoiEntregue(arquivo);
        if (!copia && !Transmite_Documento(arquivo, this, chkTransmitirDigital->isChecked(), descricao(row)))
            continue;
        AnotaEntrega(gravado);
        mostraRecibo(arquivo);
        m_documentos.reread();
        // One Enter more does not send it again.
        m_grid->view()->selectionModel()->select(m_grid->view()->model()->index(row, 0),
                                                 QItemSelectionModel::Deselect | QItemSelectionModel::Rows);
    }
}

// Who marks by hand what was delivered may have taken the wrong row.
bool frmMostraDocGravado::confirmaEntregues()
{
    QStringList entregues;
    for (const int row : m_grid->selectedRows())
        if (campo(row, "In_Transmitida") != u"NÃO")
            entregues.append(descricao(row));
    constexpr int room = 8;        // of two lines each, on the smallest screens
    return entregues.isEmpty()
        || MostraMensagem(u"0801209"_s, MessageBox::QuestionYesNo | MessageBox::SecondDefault,
                          {PrimeirasLinhas(entregues, room)}) == MessageBox::Yes;
}

// Since he recorded a document, the user may have altered or deleted it, recorded it again in another folder of the
// same stick, or let its day pass.
bool frmMostraDocGravado::confirmaAntigos()
{
    QMap<int, DocumentoGravado> marcados;
    QHash<QStringList, DocumentoGravado> ultimos;       // the latest of each document
    const auto ultimo = [&](const TipoDeclaracao &d) -> DocumentoGravado & {
        return ultimos[d.identidade() << d.Nu_KELTA_Retificado];
    };
    for (const int row : m_grid->selectedRows()) {
        if (campo(row, "In_Transmitida") != u"NÃO")
            continue;       // is not recorded again, but rectified
        const DocumentoGravado &gravado = marcados[row] = LeCabecalhoDocumentoGravado(campo(row, "Arquivo"));
        if (gravado.documento.Da_Alteracao.texto() > ultimo(gravado.documento).documento.Da_Alteracao.texto())
            ultimo(gravado.documento) = gravado;
    }
    QStringList alterados, vencidos;
    for (const auto &[row, marcado] : marcados.asKeyValueRange()) {
        const TipoDeclaracao &gravado = marcado.documento;
        if (mudouDepois(gravado) || ultimo(gravado).hash != marcado.hash)
            alterados.append(descricao(row));
        else if (Anterior(gravado.Da_Transmissao_Declaracao, Hoje()))
            vencidos.append(descricao(row));
    }
    constexpr int room = 4;        // of two lines each, twice, on the smallest screens
    QString texto;
    if (!alterados.isEmpty())
        texto += u"Alterados ou excluídos depois da gravação:\n"_s + PrimeirasLinhas(alterados, room) + u"\n\n"_s;
    if (!vencidos.isEmpty())
        texto += u"Gravados com uma data de transmissão que já passou:\n"_s + PrimeirasLinhas(vencidos, room)
            + u"\n\n"_s;
    return texto.isEmpty()
        || MostraMensagem(u"0801208"_s, MessageBox::QuestionYesNo | MessageBox::SecondDefault, {texto})
            == MessageBox::Yes;
}

QString frmMostraDocGravado::campo(int linha, QByteArrayView coluna) const
{
    return m_documentos.rows().valueAt(linha, coluna).toString();
}

// Tells the user which document a message is about.
QString frmMostraDocGravado::descricao(int linha) const
{
    return u"%1 - %2, %3 nº %4 de %5"_s.arg(FormataCpfCnpj(campo(linha, "Nu_CPF_CNPJ")),
                                            campo(linha, "No_Nome_Empresarial"), campo(linha, "No_Tipo_Documento"),
                                            campo(linha, "Nu_Sequencial"),
                                            FormataData(campo(linha, "Da_Criacao_Declaracao")));
}

void frmMostraDocGravado::imprimeRecibos()
{
    std::vector<TrabalhoImpresso> jobs;
    QMap<QString, QStringList> refused;     // by the reason
    for (int row : m_grid->selectedRows())
        try {
            const QString file = campo(row, "Arquivo");
            if (!TemRecibo(file))
                throw FalhaRecibo(u"0991005"_s);
            const ReciboEntrega receipt = LerRecibo(QFileInfo(file).path());
            jobs.push_back({u"Recibo %1 - %2"_s.arg(receipt.text("Nu_Recibo"), NomeDocumento(receipt)),
                            [receipt](Printer &printer) { Impressao_Recibo(printer, receipt); }});
        } catch (const std::runtime_error &error) {
            refused[QString::fromUtf8(error.what())].append(descricao(row));
        }
    constexpr int room = 10;       // of two lines each, on the smallest screens
    for (const auto &[reason, documents] : refused.asKeyValueRange())
        MessageBox::show(reason + u"\n\n"_s + PrimeirasLinhas(documents, room), MessageBox::Error);
    Imprime(u"Impressão do Recibo"_s, jobs);
}
