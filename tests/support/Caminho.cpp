#include "Caminho.h"

#include "app/MDIZUNKELTA.h"
#include "app/programa.h"
#include "document/NovaKelta.h"
#include "framework/consultas.h"
#include "framework/datas.h"
#include "platform/forms/Style.h"
#include "platform/system/Printer.h"
#include "printing/documento_impresso.h"
#include "program/program.h"
#include "recording/documento_gravado.h"
#include "recording/forms/frmConfirma_Gerar.h"
#include "verification/verificacao.h"

Caminho::Caminho()
{
    applyStyle(*qApp);
    gCaminho = m_banco.pasta();
    m_window = std::make_unique<MDIZUNKELTA>(Programa{Formas(), Comandos(), AoAbrirDocumento});
    m_window->resize(1240, 800);
    m_window->show();
    if (!QTest::qWaitForWindowActive(m_window.get()))
        qFatal("the window does not become active");
}

Caminho::~Caminho() = default;

// The issues that the last verification has found
static QStringList found()
{
    QStringList issues;
    for (Query row(u"SELECT Nu_Mensagem, No_Pa FROM ERRO_PENDENCIA ORDER BY rowid"_s); row.next();)
        issues.append((row.text("Nu_Mensagem") + u' ' + row.text("No_Pa")).trimmed());
    return issues;
}

void Caminho::serveDialogo(const char *comando, const std::function<bool(QWidget &)> &serve)
{
    QObject user;
    QElapsedTimer since;
    bool served = false;
    // Each look has a timer of its own, which also runs while a dialog that was served waits for another one.
    const std::function<void()> look = [&] {
        QTimer::singleShot(10, &user, look);
        QWidget *dialog = QApplication::activeModalWidget();
        if (!dialog || !since.isValid())
            since.start();
        if (since.elapsed() > 10000)
            qFatal("%s still waits in \"%s\", at %s. Issues: %s", comando, qPrintable(dialog->windowTitle()),
                   qPrintable(FocusGuard::focusedField() ? FocusGuard::focusedField()->objectName() : u"no field"_s),
                   qPrintable(found().join(u", ")));
        if (served || !dialog)
            return;
        dialog->activateWindow();
        if (dialog->isActiveWindow() && dialog->focusWidget() && dialog->focusWidget() == QApplication::focusWidget()) {
            served = true;
            served = serve(*dialog);
            if (served)
                since.start();
        }
    };
    QTimer::singleShot(10, &user, look);
    m_window->findChild<QAction *>(QLatin1String(comando))->trigger();
    if (!served)
        qFatal("%s opened no dialog", comando);
}

void Caminho::cria(const QStringList &textos)
{
    MessageBox::setNextAnswer(MessageBox::Ok);      // the document is created
    executa<frmNovaKelta>("mnuNova_Decla", [&](frmNovaKelta &) {
        for (const QString &text : textos) {
            const bool second = text == u"→"_s;
            for (QChar c : second ? u" "_s : text)
                if (QWidget *field = QApplication::focusWidget(); c.unicode() < 128)
                    QTest::keyClick(field, c.toLatin1());
                else
                    QTest::sendKeyEvent(QTest::Click, field, Qt::Key_unknown, QString(c), Qt::NoModifier);
            if (second)
                QTest::keyClick(QApplication::focusWidget(), Qt::Key_Right);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        }
    });
    if (MessageBox::waitingAnswers() > 0)
        qFatal("the document was not created");
    if (!gDeclaracao.pessoaJuridica())
        return;
    Uso data = ficha("001").digita(u"TDBTNo_TitularPF"_s, u"Padaria Modelo Ltda"_s);
    if (!gDeclaracao.acaoJudicial())
        data.escolhe(u"cboCo_Alegacao_Inconstitucionalidade"_s, u"Não"_s);
    if (!gDeclaracao.declaracaoCompensacao())
        data.escolhe(u"cboIn_Tipo_Conta"_s, u"Conta Corrente"_s).digita(u"TDBMNu_Banco_Titular"_s, u"001"_s)
            .digita(u"TDBMNu_Agencia_Titular"_s, u"1234"_s).digita(u"TDBMNu_CC_Titular"_s, u"56789"_s)
            .digita(u"TDBTNu_DV_CC_Titular"_s, u"0"_s);
    ficha("003A")
        .digita(u"TDBTNo_Representante"_s, u"Maria da Silva"_s)
        .digita(u"TDBMNu_CPF_Representante"_s, u"52998224725"_s)
        .digita(u"TDBTNo_Responsavel"_s, u"Rui Costa"_s)
        .digita(u"TDBMNu_CPF_Responsavel"_s, u"11144477735"_s);
}

Uso Caminho::ficha(const char *codigo)
{
    if (!m_window->vaiPara({gDeclaracao.Id_Declaracao, QString::fromLatin1(codigo)}) || !m_window->formAberto())
        qFatal("ficha %s does not open", codigo);
    return Uso(*m_window->formAberto());
}

void Caminho::debito(const char *codigo, const QString &receita, const QString &valor)
{
    Uso form = ficha(codigo);
    form.clica(u"cmdIncluir"_s);
    auto *codes = qobject_cast<QComboBox *>(form.campo(u"cboCo_Receita"_s).editor());
    const QString sent = gDeclaracao.Da_Transmissao_Declaracao;
    const QString month = QString::number(SomaMesesAnoMes(InverteData(sent).left(6).toInt(), -1));
    form.escolhe(u"cboCo_Receita"_s, codes->itemText(codes->findText(receita, Qt::MatchStartsWith)))
        .escolhe(u"cboIn_Ano_Apuracao"_s, month.left(4))
        .escolhe(u"cboIn_Mes_Apuracao"_s, gMeses[month.mid(4).toInt()].trimmed())
        .digita(u"TDBMDa_Vencimento_Imposto"_s, u"25"_s + sent.mid(2))
        .digita(u"TDBNVa_Principal_Debito"_s, valor)
        .clica(u"cmdOk"_s);
}

QStringList Caminho::pendencias()
{
    if (m_window->formAberto())
        m_window->formAberto()->guarda();
    (void)VerificaPendencias();
    return found();
}

void Caminho::fotografa(const QString &pasta)
{
    const QString credit = gDeclaracao.Co_Tipo_Credito;
    for (const QString &ficha : FichasDocumento())
        if (m_window->vaiPara({gDeclaracao.Id_Declaracao, ficha})) {
            QApplication::processEvents();
            m_window->grab().save(u"%1/%2_%3.png"_s.arg(pasta, credit, ficha));
        }
    Printer printer(u"Documento"_s, u"%1/%2.pdf"_s.arg(pasta, credit));
    DocumentoImpresso(printer).ImprimePasta();
    printer.finish();
}

ArquivoLido Caminho::grava()
{
    if (const QString folder = qEnvironmentVariable("FOTOS"); !folder.isEmpty())
        fotografa(folder);
    if (gBancoDados.value(u"SELECT count(*) FROM DEBITO WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao})
            .toInt() > 1)
        ficha("094").clica(u"cmdOrdenar"_s).clica(u"cmdIncluirTodos"_s).clica(u"cmdOk"_s);
    for (int box = 0; box < 2; ++box)
        MessageBox::setNextAnswer(MessageBox::Ok);
    executa<frmConfirma_Gerar>("GravarDocumentoAberto", [](frmConfirma_Gerar &form) {
        QTest::keyClick(form.focusWidget(), Qt::Key_Return);
    });
    if (MessageBox::waitingAnswers() > 0)
        qFatal("the document was not recorded: %s; %s", qPrintable(MessageBox::takeShown().join(u' ')),
               qPrintable(pendencias().join(u", ")));
    const QList<DocumentoGravado> recorded = ListaDocumentosGravados(gCaminho + u"/Documentos Gravados"_s, false);
    if (recorded.size() != 1)
        qFatal("%d files instead of one", int(recorded.size()));
    return LeArquivoEntrega(recorded.first().arquivo);
}
