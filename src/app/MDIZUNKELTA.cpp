#include "MDIZUNKELTA.h"

#include "Navegador.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/forms/FichaForm.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "paginas.h"
#include "platform/forms/FocusGuard.h"
#include "platform/forms/Icons.h"
#include "platform/forms/LineEdit.h"
#include "platform/forms/Style.h"
#include "platform/system/Help.h"

#include <QStatusBar>

namespace {

struct ItemMenu {
    const char *menu, *nome, *texto, *atalho = "", *icone = "", *dica = "";
};

// Submenus bear their own name in the place of a command.
constexpr ItemMenu itens[] = {
    {"", "mnuDeclaracao", "&Documento"},
    {"mnuDeclaracao", "mnuNova_Decla", "&Novo...", "Ctrl+N", "novo", "Cria um pedido ou uma declaração de compensação"},
    {"mnuDeclaracao", "mnuAbrir_Decla", "&Abrir...", "Ctrl+O", "abrir", "Abre um documento para preencher"},
    {"mnuDeclaracao", "mnuFechar_Decla", "&Fechar", "Ctrl+F", "fechar",
     "Fecha o documento aberto; tudo já está gravado"},
    {"mnuDeclaracao", "mnuExcluir_Decla", "&Excluir...", "Ctrl+E", "excluir", "Apaga documentos do programa"},
    {"mnuDeclaracao", "", ""},
    {"mnuDeclaracao", "mnuGravar_Disq", "&Gravar Documento para Entrega à VNC...", "Ctrl+G", "gravar",
     "Verifica documentos e grava os arquivos de entrega"},
    {"mnuDeclaracao", "mnuImprimir", "&Imprimir"},
    {"mnuImprimir", "mnuImpr_Decla", "&Documento...", "Ctrl+D", "imprimir", "Imprime documentos inteiros ou por pasta"},
    {"mnuImprimir", "mnuImpr_FichaCorrente", "F&icha Corrente", "Ctrl+I", "", "Imprime a ficha aberta"},
    {"mnuImprimir", "mnuImpr_Recibo", "&Recibo de Entrega...", "Ctrl+R", "recibo",
     "Imprime o recibo de um documento transmitido"},
    {"mnuDeclaracao", "", ""},
    {"mnuDeclaracao", "mnuSair", "Sai&r", "Ctrl+Q", "sair", "Sai do programa"},

    {"", "mnuFerramentas", "&Ferramentas"},
    {"mnuFerramentas", "mnuVerif_Pend", "Verificar &Pendências", "Ctrl+P", "pendencias",
     "Mostra o que falta ou está errado no documento aberto"},
    {"mnuFerramentas", "", ""},
    {"mnuFerramentas", "mnuCopia_Seguranca", "Gravar Cópia de &Segurança...", "Ctrl+S", "copia",
     "Copia documentos para outra pasta ou unidade"},
    {"mnuFerramentas", "mnuRecup_Seguranca", "&Restaurar Cópia de Segurança...", "", "restaurar",
     "Traz documentos de uma cópia de segurança"},
    {"mnuFerramentas", "", ""},
    {"mnuFerramentas", "mnuTrans_Internet", "&Transmitir via Internet...", "Ctrl+T", "transmitir",
     "Entrega documentos gravados"},
    {"mnuFerramentas", "", ""},
    {"mnuFerramentas", "mnuAtualizarTabelas", "Atualizar Tabelas do Programa", "", "tabelas",
     "Troca as tabelas de códigos e taxas por mais novas"},
    {"mnuFerramentas", "mnuManutTabCod", "Tabela de &Códigos de Receita...", "", "",
     "Mostra os códigos de receita e inclui os que faltam"},

    {"", "mnuAjuda", "&Ajuda"},
    {"mnuAjuda", "mnuAjuda_Ficha", "&Ajuda", "F1", "ajuda", "Explica a ficha aberta"},
};

// What the last verification says of the open document, and in which colour.
std::pair<QString, QRgb> estadoVerificacao()
{
    constexpr QRgb ink = 0xff1e2733, red = 0xffb3261e, amber = 0xff8a5a00;
    const QString data = FormataData(gDeclaracao.Da_Verificacao_Declaracao);
    if (data.isEmpty())
        return {u"Pendências ainda não verificadas"_s, ink};
    Query found(u"SELECT * FROM VERIFICACAO WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    if (!found.next())
        return {u"Última verificação em "_s + data, ink};
    if (found.flag("In_Alterado"))
        return {u"Alterado depois da verificação de "_s + data, amber};
    const auto count = [&](const char *column, const QString &name) {
        const qint64 number = found.integer(column);
        return number == 0 ? QString() : u"%L1 %2%3"_s.arg(number).arg(name, number == 1 ? QString() : u"s"_s);
    };
    QStringList issues = {count("Nu_Erros", u"erro"_s), count("Nu_Avisos", u"aviso"_s)};
    const QRgb colour = !issues[0].isEmpty() ? red : !issues[1].isEmpty() ? amber : ink;
    issues.removeAll(QString());
    return {(issues.isEmpty() ? u"Sem pendências"_s : issues.join(u" e "_s)) + u" na verificação de "_s + data, colour};
}

// The toolbar, with the short text of each command; without a command a line between groups.
constexpr std::pair<const char *, const char *> barra[] = {
    {"mnuNova_Decla", "Novo"}, {"mnuAbrir_Decla", "Abrir"}, {"mnuFechar_Decla", "Fechar"},
    {"mnuExcluir_Decla", "Excluir"}, {"GravarDocumentoAberto", "Gravar"}, {"", ""},
    {"mnuImpr_Decla", "Imprimir"}, {"", ""},
    {"mnuVerif_Pend", "Pendências"}, {"", ""},
    {"mnuAjuda_Ficha", "Ajuda"}, {"", ""},
    {"mnuSair", "Sair"},
};

QAction *novaAcao(QObject *parent, const char *nome, const QString &texto, const char *icone, const QString &dica)
{
    auto *action = new QAction(drawnIcon(QString::fromLatin1(icone)), texto, parent);
    action->setObjectName(QString::fromLatin1(nome));
    action->setStatusTip(dica);
    return action;
}

} // namespace

MDIZUNKELTA::MDIZUNKELTA(const Programa &programa) : m_programa(programa)
{
    setObjectName(u"MDIZUNKELTA"_s);
    setWindowTitle(u"ZUN/KELTA 6.9b"_s);
    criaMenus();
    criaPaginas();
    connect(new QShortcut(Qt::Key_F6, this), &QShortcut::activated, this, &MDIZUNKELTA::trocaFoco);
    gAoMudarTextoItem = [this](const QString &titulo, const QString &texto) { m_navegador->mudaTexto(titulo, texto); };
    ExibeDocumentoAberto({});
}

MDIZUNKELTA::~MDIZUNKELTA()
{
    gAoMudarTextoItem = nullptr;
}

void MDIZUNKELTA::criaMenus()
{
    QHash<QString, QMenu *> menus;
    for (const ItemMenu &item : itens) {
        QMenu *menu = menus.value(QString::fromLatin1(item.menu));
        const QString nome = QString::fromLatin1(item.nome), texto = QString::fromUtf8(item.texto);
        if (nome.isEmpty()) {
            menu->addSeparator();
        } else if (!*item.dica) {
            menus[nome] = menu ? menu->addMenu(texto) : menuBar()->addMenu(texto);
            menus[nome]->setObjectName(nome);
        } else {
            QAction *action = novaAcao(this, item.nome, texto, item.icone, QString::fromUtf8(item.dica));
            action->setShortcut(QKeySequence(QString::fromLatin1(item.atalho)));
            menu->addAction(action);
        }
    }
    // Two commands that only the toolbar has
    novaAcao(this, "GravarDocumentoAberto", u"Gravar"_s, "gravar",
             u"Verifica o documento e grava o seu arquivo de entrega"_s);
    novaAcao(this, "ImprimirDocumentoAberto", u"Documento Aberto"_s, "",
             u"Imprime todas as fichas do documento aberto"_s);

    auto *toolbar = new QToolBar(u"Barra de ferramentas"_s, this);
    toolbar->setObjectName(u"Toolbar1"_s);
    toolbar->setMovable(false);
    toolbar->setContextMenuPolicy(Qt::PreventContextMenu);
    toolbar->setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
    toolbar->setIconSize({26, 26});
    addToolBar(toolbar);
    for (const auto &[nome, curto] : barra) {
        if (!*nome) {
            toolbar->addSeparator();
            continue;
        }
        QAction *action = acao(nome);
        action->setIconText(QString::fromUtf8(curto));
        action->setToolTip(action->statusTip());
        toolbar->addAction(action);
    }
    auto *print = qobject_cast<QToolButton *>(toolbar->widgetForAction(acao("mnuImpr_Decla")));
    print->setPopupMode(QToolButton::MenuButtonPopup);
    print->setMenu(new QMenu(print));
    print->menu()->addActions({acao("mnuImpr_FichaCorrente"), acao("ImprimirDocumentoAberto")});

    for (const Comando &comando : m_programa.comandos)
        connect(acao(comando.nome), &QAction::triggered, this, [this, nome = QString::fromLatin1(comando.nome)] {
            Executa([&] { executa(nome); });
        });
    connect(acao("mnuFechar_Decla"), &QAction::triggered, this, [this] {
        Executa([&] { if (guardaFicha()) ExibeDocumentoAberto({}); });
    });
    connect(acao("mnuSair"), &QAction::triggered, this, &QWidget::close);
    connect(acao("mnuAjuda_Ficha"), &QAction::triggered, this, [this] { Executa([&] { mostraAjuda(); }); });
}

void MDIZUNKELTA::criaPaginas()
{
    m_nome = new QLabel(this);
    QFont larger = m_nome->font();
    larger.setPointSizeF(larger.pointSizeF() * 1.3);
    larger.setBold(true);
    m_nome->setFont(larger);
    m_identificacao = new QLabel(this);
    m_verificacao = new QLabel(this);
    m_verificacao->setObjectName(u"lblVerificacao"_s);
    m_verificacao->setAlignment(Qt::AlignRight | Qt::AlignBottom);
    for (QLabel *label : {m_nome, m_identificacao, m_verificacao})
        label->setTextFormat(Qt::PlainText);
    // A long name takes two lines and does not widen the window.
    for (QLabel *label : {m_nome, m_identificacao})
        label->setWordWrap(true);
    auto *header = new QFrame(this);
    header->setObjectName(u"panCabecalho"_s);
    header->setAutoFillBackground(true);
    header->setBackgroundRole(QPalette::Base);
    auto *lines = new QGridLayout(header);
    lines->setContentsMargins(16, 8, 16, 8);
    lines->setVerticalSpacing(2);
    lines->setColumnStretch(0, 1);
    lines->addWidget(m_nome, 0, 0, 1, 2);
    lines->addWidget(m_identificacao, 1, 0);
    lines->addWidget(m_verificacao, 1, 1);

    m_navegador = new Navegador(this);
    connect(m_navegador, &Navegador::escolhido, this, [this](const ItemNavegacao &item) {
        Executa([&] { AbreFicha(item); });
    });
    m_area = scrolling(nullptr, this);
    // The ficha stores what was typed when the focus leaves it. Its first change is noted at once, later ones
    // once a minute and when the user goes on: to note each row would double the time that the disk takes for it.
    connect(qApp, &QApplication::focusChanged, this, [this] {
        if (m_proximaNota.hasExpired())
            anotaAlteracoes();
    }, Qt::QueuedConnection);
    auto *divider = new QSplitter(this);
    divider->setChildrenCollapsible(false);
    divider->addWidget(m_navegador);
    divider->addWidget(m_area);
    divider->setSizes({1850, 8150});     // parts that they keep in smaller and larger windows

    auto *document = new QWidget(this);
    auto *parts = new QVBoxLayout(document);
    parts->setContentsMargins(0, 0, 0, 0);
    parts->setSpacing(0);
    parts->addWidget(header);
    parts->addWidget(divider, 1);

    m_paginas = new QStackedWidget(this);
    m_paginas->addWidget(PaginaInicial({acao("mnuNova_Decla"), acao("mnuAbrir_Decla"), acao("mnuRecup_Seguranca"),
                                        acao("mnuTrans_Internet")}));
    m_paginas->addWidget(document);
    setCentralWidget(m_paginas);

    m_dica = new QLabel(this);
    m_dica->setContentsMargins(8, 0, 0, 2);
    statusBar()->addWidget(m_dica, 1);
    statusBar()->setSizeGripEnabled(false);
}

QAction *MDIZUNKELTA::acao(const char *nome) const
{
    return findChild<QAction *>(QString::fromLatin1(nome), Qt::FindDirectChildrenOnly);
}

const Comando *MDIZUNKELTA::comando(const QString &nome) const
{
    for (const Comando &comando : m_programa.comandos)
        if (nome == QLatin1String(comando.nome))
            return &comando;
    return nullptr;
}

void MDIZUNKELTA::executa(const QString &nome)
{
    const Comando &comando = *this->comando(nome);
    if (!guardaFicha())
        return;
    const LugarNoDocumento aqui = lugar();
    const Edicao antes = std::exchange(m_edicao, Edicao::Menu);
    if (comando.documento != Comando::Mantem)
        fechaForm();
    AtualizaMenus();
    qint64 abrir = 0;
    {
        const SalvaRegistrosGlobais registros;
        Executa([&] { abrir = comando.executa(this); });
    }
    m_edicao = antes;
    gFicha = aqui.ficha;
    if (comando.documento != Comando::Mantem)
        return ExibeDocumentoAberto(abrir != 0 ? LugarNoDocumento{abrir}
                                    : comando.documento == Comando::Reabre ? aqui : LugarNoDocumento());
    // The command may have stored other values.
    if (Query row(u"SELECT * FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {aqui.documento}); row.next())
        CarregaRegistroDeclaracao(row);
    if (m_form)
        m_form->atualiza();
    m_gravadas = gBancoDados.written();
    mostraCabecalho();
    AtualizaMenus();
}

LugarNoDocumento MDIZUNKELTA::lugar() const
{
    return {gDeclaracao.Id_Declaracao, m_item.ficha, m_item.periodo(), gLinhasEscolhidas};
}

void MDIZUNKELTA::ExibeDocumentoAberto(const LugarNoDocumento &lugar)
{
    fechaForm();
    m_item = {};
    m_botoes.clear();
    LimpaRegistrosGlobais();
    gFicha.clear();
    const bool aberto =
        ExisteRegistro(u"DECLARACAO"_s, DocumentosEmUso + u" AND Id_Declaracao = ?"_s, {lugar.documento})
        && CarregaDocumento(lugar.documento);
    m_edicao = aberto ? Edicao::Documento : Edicao::Nenhuma;
    m_paginas->setCurrentIndex(aberto);
    m_documentos = gBancoDados.value(u"SELECT count(*) FROM DECLARACAO WHERE "_s + DocumentosEmUso).toInt();
    HabilitaNavegacao(true);
    if (!aberto) {
        m_paginas->currentWidget()->findChild<QPushButton *>(m_documentos > 0 ? u"cmdmnuAbrir_Decla"_s
                                                                              : u"cmdmnuNova_Decla"_s)->setFocus();
        return;
    }
    m_botoes = CarregaDadosTreeView();
    m_navegador->mostra(m_botoes);
    if (m_programa.aoAbrirDocumento)
        m_programa.aoAbrirDocumento();
    if (!vaiPara(lugar) && !m_botoes.isEmpty() && !m_botoes.first().itens.isEmpty())
        AbreFicha(m_botoes.first().itens.first());
}

bool MDIZUNKELTA::vaiPara(const LugarNoDocumento &lugar)
{
    // Without debits there is nothing to order: the user chooses the tax that he owes. A document that opens there
    // shows the ficha all the same.
    if (lugar.ficha == u"094" && !m_item.ficha.isEmpty()
        && !ExisteRegistro(u"DEBITO"_s, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao})) {
        for (int i = 0; i < m_botoes.size(); ++i)
            if (m_botoes[i].codigo == u"03")
                m_navegador->abreBotao(i);
        return true;
    }
    const ItemNavegacao *item = acha(lugar.ficha, lugar.periodo);
    if (!item || !guardaFicha())
        return false;
    // The form may show the rows below another one.
    const QString &pai = FichaAcima(lugar.ficha);
    if (lugar.linhas.value(pai) != 0 && lugar.linhas[pai] != gLinhasEscolhidas.value(pai))
        fechaForm();
    gLinhasEscolhidas.insert(lugar.linhas);
    if (!AbreFicha(*item))
        return false;
    if (m_form && !lugar.campo.isNull())        // empty: no field, not even the first one
        m_form->vaiPara(lugar.linhas.value(lugar.ficha), lugar.campo);
    return true;
}

const ItemNavegacao *MDIZUNKELTA::acha(const QString &ficha, const QString &periodo) const
{
    for (const BotaoNavegacao &botao : m_botoes)
        for (const ItemNavegacao &item : botao.itens)
            // The rows of some fichas have a period of which the navigation knows nothing.
            if (item.ficha == ficha && (periodo.isEmpty() || item.periodo().isEmpty() || item.periodo() == periodo))
                return &item;
    return nullptr;
}

bool MDIZUNKELTA::AbreFicha(const ItemNavegacao &escolhido)
{
    const ItemNavegacao item = escolhido;       // the list that it comes from may be read anew here
    if (m_form && item == m_item) {
        m_navegador->marca(item);       // another folder may be open
        comecaFicha();
        return true;
    }
    if (!guardaFicha()) {
        m_navegador->marca(m_item);
        return false;
    }
    // What was typed may have changed the fichas that the document offers.
    if (const QList<BotaoNavegacao> botoes = CarregaDadosTreeView(); botoes != m_botoes) {
        m_botoes = botoes;
        m_navegador->mostra(m_botoes);
        if (!acha(item.ficha, item.periodo())) {
            m_navegador->marca(m_item);
            MostraMensagem(u"0001467"_s, MessageBox::Information, {item.texto});
            return false;
        }
    }
    fechaForm();
    m_item = item;
    m_navegador->marca(item);
    mostraCabecalho();

    if (const QString bloqueio = PreparaFicha(item); !bloqueio.isEmpty()) {
        mostra(PaginaAviso(RetornaTituloFicha(), bloqueio));
        m_navegador->foca();
    } else {
        const auto forma = std::find_if(m_programa.formas.begin(), m_programa.formas.end(),
            [&](const FormaPorNome &forma) { return item.forma == QLatin1String(forma.nome); });
        if (forma == m_programa.formas.end())
            throw DatabaseError(u"A ficha \"%1\" não tem formulário."_s.arg(item.ficha));
        std::unique_ptr<FichaForm> form(forma->cria(m_area));
        connect(form.get(), &FichaForm::navegacao, this, &MDIZUNKELTA::HabilitaNavegacao);
        connect(form.get(), &FichaForm::documentoMudou, this, &MDIZUNKELTA::mostraCabecalho);
        connect(form.get(), &FichaForm::abreFicha, this, [this](const QString &outra) {
            Executa([&] { vaiPara({gDeclaracao.Id_Declaracao, outra}); });
        });
        m_form = form.get();
        mostra(form.release());
        comecaFicha();
    }
    m_gravadas = gBancoDados.written();
    AtualizaMenus();
    return true;
}

void MDIZUNKELTA::mostra(QWidget *conteudo)
{
    m_area->setWidget(conteudo);
    conteudo->show();
}

void MDIZUNKELTA::comecaFicha()
{
    m_form->comeca();
    if (!m_form->isAncestorOf(focusWidget()))       // nothing to type there
        m_navegador->foca();
    if (FocusGuard::focusedField())
        return;
    // Where it begins with its list or a button, what stands above them is seen first. Out of sight they would take
    // what is typed for the fields above.
    m_area->verticalScrollBar()->setValue(0);
    if (const QWidget *focus = focusWidget(); focus && focus->visibleRegion().isEmpty())
        m_form->FichaForm::comeca();
}

void MDIZUNKELTA::fechaForm()
{
    m_form = nullptr;
    // The page would give the focus back to a control that is gone.
    if (QWidget *foco = m_area->focusWidget())
        foco->clearFocus();
    // A signal of the form itself may have led here.
    if (QWidget *conteudo = m_area->takeWidget())
        conteudo->deleteLater();
}

bool MDIZUNKELTA::guardaFicha()
{
    if (m_form && !m_form->guarda())
        return false;
    anotaAlteracoes();
    m_proximaNota = {};
    return true;
}

// What a ficha writes once it is open is a change by the user.
void MDIZUNKELTA::anotaAlteracoes()
{
    if (!m_form || m_edicao != Edicao::Documento || gBancoDados.written() == m_gravadas)
        return;
    gDeclaracao.Da_Alteracao = MomentoAlteracao();
    Transaction transaction;
    gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Alteracao = ? WHERE Id_Declaracao = ?"_s,
                        {gDeclaracao.Da_Alteracao.texto(), gDeclaracao.Id_Declaracao});
    AnotaAlteracao();
    transaction.commit();
    m_gravadas = gBancoDados.written();
    m_proximaNota.setRemainingTime(60'000);
    mostraCabecalho();
}

void MDIZUNKELTA::HabilitaNavegacao(bool livre)
{
    m_livre = livre;
    m_navegador->setEnabled(livre);
    AtualizaMenus();
}

void MDIZUNKELTA::AtualizaMenus()
{
    const bool livre = m_livre && m_edicao != Edicao::Menu, aberto = m_edicao == Edicao::Documento;
    // The whole menu, else the letter of one leads there, and what is typed next is lost.
    menuBar()->setEnabled(livre);
    for (const Comando &comando : m_programa.comandos)
        acao(comando.nome)->setEnabled(livre && comando.executa
            && (comando.requer != Comando::Documentos || m_documentos > 0)
            && (comando.requer != Comando::DocumentoAberto || aberto));
    // The order of compensation is not printed by itself.
    if (gFicha == u"094")
        acao("mnuImpr_FichaCorrente")->setEnabled(false);
    acao("mnuFechar_Decla")->setEnabled(livre && aberto);
    acao("mnuSair")->setEnabled(livre);
    if (m_edicao == Edicao::Menu)
        return;
    m_dica->setText(!m_livre ? u"Termine com Ok ou desista com Cancelar (Esc)."_s
        : aberto ? u"Enter: próximo campo     F6: lista de fichas     Ctrl+P: verificar pendências     F1: ajuda"_s
        : m_documentos == 0 ? u"Nenhum documento no programa."_s
        : m_documentos == 1 ? u"1 documento no programa."_s : u"%L1 documentos no programa."_s.arg(m_documentos));
}

void MDIZUNKELTA::mostraCabecalho()
{
    const TipoDeclaracao &d = gDeclaracao;
    QStringList identificacao = {FormataCpfCnpj(d.Nu_CPF_CNPJ), RetornaDescricaoTipoDocumento(d.Co_Tipo_Documento)};
    if (!d.Co_Tipo_Credito.vazio())
        identificacao.append(RetornaDescricaoTipoCredito(d.Co_Tipo_Credito, d.In_IPI_Residual == "1")
                             + (d.acaoJudicial() ? u" (ação judicial)"_s : QString()));
    m_nome->setText(d.No_Nome_Empresarial.vazio() ? u"Nome ainda não informado"_s : d.No_Nome_Empresarial.texto());
    m_identificacao->setText(identificacao.join(u"   •   "_s));
    const auto [estado, cor] = estadoVerificacao();
    QPalette palette = m_verificacao->palette();
    palette.setColor(m_verificacao->foregroundRole(), QColor(cor));
    m_verificacao->setPalette(palette);
    m_verificacao->setText(estado);
}

void MDIZUNKELTA::mostraAjuda()
{
    if (m_edicao != Edicao::Documento)
        return showHelp(windowTitle(), {u"Ctrl+N: novo documento"_s, u"Ctrl+O: abre um documento"_s});
    QStringList keys;
    const auto usable = [this](const QString &button) {
        const auto *found = m_form ? m_form->findChild<QAbstractButton *>(button) : nullptr;
        return found && found->isVisible() && found->isEnabled();
    };
    for (const auto &[button, text] : {std::pair(u"cmdIncluir"_s, u"Alt+I: inclui uma linha"_s),
                                       std::pair(u"cmdAlterar"_s, u"Alt+L: altera a linha marcada"_s),
                                       std::pair(u"cmdExcluir"_s, u"Alt+X: exclui a linha marcada"_s),
                                       std::pair(u"cmdImportar"_s, u"Alt+P: importa linhas de um arquivo"_s),
                                       std::pair(u"cmdOk"_s, u"Alt+O: grava a linha\nEsc: desiste dela"_s)})
        if (usable(button))
            keys.append(text);
    if (usable(u"cmdExcluir"_s) && !usable(u"cmdAlterar"_s))
        keys.append(m_form->findChild<QAbstractButton *>(u"cmdIncluir"_s)
                        ? u"Para corrigir uma linha, exclua-a e inclua-a de novo."_s
                        : u"Para corrigir uma linha, exclua-a, corrija o arquivo e importe-o de novo."_s);
    if (const auto *edit = qobject_cast<LineEdit *>(focusWidget()); edit && !edit->pasted)
        keys.append(u"Neste campo não se pode colar: digite o valor."_s);
    if (m_livre)
        keys += {u"F6: da ficha para a lista de fichas, e de volta"_s, u"Ctrl+1 a Ctrl+5: pastas do documento"_s,
                 u"Ctrl+P: verifica as pendências do documento"_s};
    showHelp(RetornaTituloFicha(), keys);
}

void MDIZUNKELTA::trocaFoco()
{
    if (m_form && m_navegador->isAncestorOf(focusWidget()))
        m_form->comeca();
    else if (m_livre && m_edicao == Edicao::Documento)
        m_navegador->foca();
}

void MDIZUNKELTA::keyPressEvent(QKeyEvent *event)
{
    if (event->key() != Qt::Key_Escape || !m_form)
        return QMainWindow::keyPressEvent(event);
    if (m_form->estado() == FichaForm::Grade)
        m_navegador->foca();
    else if (auto *cancel = m_form->findChild<QAbstractButton *>(u"cmdCancelar"_s); cancel && m_form->desiste())
        cancel->click();
}

void MDIZUNKELTA::closeEvent(QCloseEvent *event)
{
    event->ignore();
    if (m_edicao == Edicao::Menu)
        return;
    if (m_form && m_form->estado() != FichaForm::Grade) {
        Executa([] { MostraMensagem(u"0991003"_s, MessageBox::Information); });
        return;
    }
    try {
        if (!guardaFicha())
            return;
    } catch (const std::exception &error) {
        if (MessageBox::show(u"O que foi digitado por último nesta ficha não pôde ser gravado.\n\n%1\n\n"
                             "Deseja sair assim mesmo?"_s.arg(QString::fromUtf8(error.what())),
                             MessageBox::QuestionYesNo | MessageBox::SecondDefault) != MessageBox::Yes)
            return;
    }
    event->accept();
}
