#include "document/NovoDocumentoValido.h"
#include "support/Banco.h"
#include "support/LeitorEntrega.h"

#include "app/ListaDocumentos.h"
#include "app/programa.h"
#include "framework/consultas.h"
#include "recording/destino.h"
#include "recording/documento_gravado.h"
#include "recording/forms/frmConfirma_Gerar.h"
#include "recording/forms/frmGerar_Decla.h"
#include "recording/forms/frmMostraDocGravado.h"
#include "recording/gravacao.h"

namespace {

// A declaration that the verification finds right, and one whose name it refuses.
qint64 documento(const QString &nome, const QString &sequencial, const QVariantMap &outros = {})
{
    QVariantMap declaracao = Valores("In_Compensacao=1, Nu_Ordem_Entrada_Debito=2");
    declaracao.insert({{u"Nu_Sequencial"_s, sequencial}, {u"No_Nome_Empresarial"_s, nome}});
    declaracao.insert(outros);
    const qint64 id = NovoDocumento(declaracao, Valores("Va_Credito_Inicial=10.5, Va_Credito=10.5"));
    Insere(u"RESPONSAVEL_PJ"_s, id, "No_Representante=Ana Lima, Nu_CPF_Representante=11144477735, "
                                "No_Responsavel=Rui Costa, Nu_CPF_Responsavel=11144477735");
    Insere(u"PAGAMENTO_INDEVIDO_DARF"_s, id,
           "N=1, Nu_CPF_CNPJ_Pagamento=11222333000181, Da_Arrecadacao=15032019, Da_Periodo_Apuracao=28022019, "
           "Da_Vencimento=15032019, Co_Receita=2089, Va_Principal=10.5, Va_Total=10.5");
    Insere(u"DEBITO"_s, id,
           "In_Grupo_Tributo=10, Co_Receita=217201, In_Periodicidade=M, No_Pa=01/2020, In_Mes_Apuracao=01, "
           "In_Ano_Apuracao=2020, Da_Vencimento_Imposto=25032021, Nu_CNPJ=11222333000181, Va_Principal_Debito=10, "
           "Va_Total_Debito=10, Nu_Ordenacao_Debito=1");
    return id;
}

// The number of a declaration like these, delivered on a day
QString numero(const QString &data) { return NumeroDocumentoEntregue(u"11222333000181"_s, data, 3, 4); }

// What the window adds to the result of the verification
QString ressalvas(qint64 id)
{
    frmConfirma_Gerar form({id}, nullptr);
    form.show();
    if (!QTest::qWaitFor([&] { return form.findChild<QPushButton *>(u"cmdGravar"_s)->isEnabled(); }))
        return u"errors"_s;
    return form.findChild<QLabel *>(u"lblmensagem"_s)->text().section(u"\n\n"_s, 1);
}

} // namespace

class TestFrmGravar : public QObject {
    Q_OBJECT
    Banco m_banco;

private slots:
    void initTestCase() { gCaminho = m_banco.pasta(); }

    void run()
    {
        const QList<qint64> ids = {documento(u"Padaria Modelo Ltda"_s, u"001"_s), documento(u"12 34"_s, u"002"_s),
                                   documento(u"Padaria Modelo Ltda"_s, u"004"_s)};
        frmConfirma_Gerar form(ids, nullptr);
        form.show();
        auto *gravar = form.findChild<QPushButton *>(u"cmdGravar"_s);
        QTRY_VERIFY(gravar->isEnabled());
        QVERIFY(form.findChild<QLabel *>(u"lblmensagem"_s)->text().contains(u"15/03/2021, já passou"_s));
        const QString arquivo = form.findChild<QLabel *>(u"Label1"_s)->text().section(u'\n', 1);
        for (int box = 0; box < 2; ++box)
            MessageBox::setNextAnswer(MessageBox::Ok);
        QTest::keyClick(&form, Qt::Key_Return);
        QCOMPARE(MessageBox::takeShown().size(), 2);
        QCOMPARE(LeArquivoEntrega(arquivo).faltas, QStringList());

        // The second document has errors.
        auto *mensagem = form.findChild<QLabel *>(u"lblmensagem"_s);
        QTRY_VERIFY(mensagem->text().contains(u"impedem a gravação"_s));
        QVERIFY(!gravar->isEnabled());
        QTimer::singleShot(0, &form, [] {
            QTest::keyClick(QApplication::activeModalWidget()->focusWidget(), Qt::Key_Return);
        });
        MessageBox::setNextAnswer(MessageBox::Ok);
        QTest::keyClick(&form, Qt::Key_Return);         // their list, and the ficha of the first
        QVERIFY(!form.isVisible());
        QVERIFY(MessageBox::takeShown().value(0)
                    .contains(u"\nPadaria Modelo Ltda - Declaração de Compensação nº 004"_s));
        QCOMPARE(form.pendencia().documento, ids[1]);
        QCOMPARE(form.pendencia().ficha, u"001"_s);
        QCOMPARE(QDir(gCaminho + u"/Documentos Gravados"_s).entryList(QDir::Dirs | QDir::NoDotAndDotDot).size(), 1);
    }

    // What the window tells of a document without errors, each only where it is so
    void reservations()
    {
        const auto says = [](const char *what, const QDate &sent, const QVariantMap &others, const QString &expected) {
            QVariantMap declaracao = {{u"Da_Transmissao_Declaracao"_s, sent.toString(u"ddMMyyyy"_s)}};
            declaracao.insert(others);
            const qint64 id = documento(u"Padaria Modelo Ltda"_s, u"020"_s, declaracao);
            const QString text = ressalvas(id);
            QVERIFY2(text.contains(expected) && text.isEmpty() == expected.isEmpty(),
                     qPrintable(QLatin1String(what) + u": "_s + text));
            ApagaDocumentos(u"Id_Declaracao = ?"_s, {id});
        };
        const QDate today = QDate::currentDate(), before(2021, 3, 15);
        const QVariantMap rectifies{{u"In_Retificadora"_s, 1}, {u"Nu_KELTA_Retificado"_s, numero(u"150321"_s)}};
        says("today", today, {}, {});
        says("yesterday", before, {}, u"15/03/2021, já passou, e é para ela que o documento está calculado"_s);
        says("lawsuit", before, Valores("Co_Oriundo_Acao_Judicial=01"), u"e atualize o crédito da ação judicial"_s);
        says("rectifies", before, rectifies, u"calculados para o dia do documento retificado, 15/03/2021"_s);
        says("next month", today.addMonths(1), {}, u"é de um mês que ainda não começou"_s);
        const QVariantMap nextMonth{{u"Da_Transmissao_Declaracao"_s, today.addMonths(1).toString(u"ddMMyyyy"_s)}};
        const qint64 typed = documento(u"Padaria Modelo Ltda"_s, u"021"_s, nextMonth);
        gBancoDados.execute(u"UPDATE INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR SET In_ProcAdm_Anterior = 1, "
                            "Nu_ProcAdm_Anterior = '10880000001202101', Va_Selic_Acumulada = 30"_s);
        QVERIFY(ressalvas(typed).endsWith(u"Dados Iniciais e atualize a Selic Acumulada até a nova data."_s));

        // Where a document is rectified by another one here, it was delivered.
        const QString rectified = u"já foi entregue, se é dele a retificação que está no programa (Padaria"_s;
        QVariantMap other = rectifies;
        other.insert(Valores("No_Nome_Empresarial=Padaria"));
        NovoDocumento(other);
        says("delivered on the day of the number", before, {}, rectified);
        says("delivered on another day", today, {}, {});
        other.insert(Valores("Nu_Sequencial=020"));
        NovoDocumento(other);
        says("restored with its correction", today, {}, rectified);
    }

    // A correction is held against what was delivered, where the receipt of that lies here.
    void corrections()
    {
        const auto correct = [](qint64 id, const QString &number, int debit) {
            gBancoDados.execute(u"UPDATE DECLARACAO SET In_Retificadora = 1, Nu_KELTA_Retificado = ?, "
                                "Da_Transmissao_Declaracao = ? WHERE Id_Declaracao = ?"_s,
                                {number, QDate::currentDate().toString(u"ddMMyyyy"_s), id});
            gBancoDados.execute(u"UPDATE DEBITO SET Va_Principal_Debito = ?1, Va_Total_Debito = ?1 "
                                "WHERE Id_Declaracao = ?2"_s, {debit, id});
            return ressalvas(id);
        };
        // The program's folder may lie behind a link.
        const QScopedValueRollback program(gCaminho, m_banco.pasta() + u"/link"_s);
        QVERIFY(QFile::link(m_banco.pasta(), gCaminho));
        const qint64 delivered = documento(u"Padaria Modelo Ltda"_s, u"030"_s);
        const QFileInfo file(ArquivoDestino({}));
        QVERIFY(QDir().mkpath(file.path()));
        GravaArquivoEntrega(file.filePath());
        QFile receipt(file.path() + u'/' + file.completeBaseName() + u".REC"_s);
        QVERIFY(receipt.open(QIODevice::WriteOnly) && receipt.write(ReciboTransmitido()) > 0);
        receipt.close();

        const QString number = numero(u"250321"_s), another = numero(u"240321"_s);
        const qint64 anew = documento(u"Padaria Modelo Ltda"_s, u"031"_s);
        for (const qint64 id : {delivered, anew}) {
            QCOMPARE(correct(id, number, 10), QString());
            QVERIFY(correct(id, number, 11).startsWith(u"Uma retificação não inclui débito"_s));
        }
        QVERIFY(correct(delivered, another, 10).startsWith(u"Este documento foi entregue com o nº 12345.67890.2503"_s));
        QVERIFY(correct(anew, another, 10).startsWith(u"Uma retificação não inclui débito"_s));    // nobody knows
    }

    // Only whole files of this program are listed.
    void recorded()
    {
        const QString pasta = m_banco.pasta() + u"/gravados"_s;
        QVERIFY(QDir().mkpath(pasta));
        QStringList arquivos;
        for (const char *transmissao : {"02012021", "03122020", "04012021"}) {
            NovoDocumento({{u"Da_Transmissao_Declaracao"_s, QString::fromLatin1(transmissao)},
                           {u"Nu_Sequencial"_s, u"10%1"_s.arg(arquivos.size())}});
            arquivos.append(pasta + u"/"_s + NomeArquivoEntrega());
            GravaArquivoEntrega(arquivos.last());
        }
        QVERIFY(ValidaArquivoGravado(arquivos[2], false));
        const auto altera = [](const QString &nome, qint64 posicao) {
            QFile arquivo(nome);
            QVERIFY(arquivo.open(QIODevice::ReadWrite) && arquivo.seek(posicao) && arquivo.write("#") == 1);
        };
        altera(arquivos[2], 700);
        QVERIFY(!ValidaArquivoGravado(arquivos[2], false));

        frmMostraDocGravado form(frmMostraDocGravado::Transmissao, nullptr);
        QVERIFY(form.lista(pasta));
        form.show();
        auto *grid = form.findChild<Grid *>(u"Grid"_s);
        QCOMPARE(grid->cellText(0, 6) + grid->cellText(0, 5), u"03/12/2020NÃO"_s);
        QCOMPARE(grid->cellText(1, 6) + grid->cellText(1, 5), u"02/01/2021NÃO"_s);
        QCOMPARE(grid->view()->model()->rowCount(), 2);
    }

    void nothingRecorded()
    {
        const QString pasta = std::exchange(gCaminho, m_banco.pasta() + u"/novo"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        frmMostraDocGravado form(frmMostraDocGravado::Recibo, nullptr);
        gCaminho = pasta;
        form.show();
        QTRY_COMPARE(MessageBox::waitingAnswers(), 0);
        QCOMPARE(MessageBox::takeShown().size(), 1);
        // The folder of another computer, copied as it is
        QVERIFY(form.isVisible() && form.lista(pasta));
    }

    void list()
    {
        const int antes = gBancoDados.value(u"SELECT count(*) FROM DECLARACAO"_s).toInt();
        {
            Transaction transaction;
            QVariantMap empresa = Valores("Co_Tipo_Documento=03, Co_Tipo_Credito=04, Nu_CPF_CNPJ=11222333000181, "
                                          "Da_Criacao_Declaracao=15032021");
            for (int i = 0; i < 5000; ++i) {
                empresa[u"No_Nome_Empresarial"_s] = u"Empresa %1"_s.arg(i, 4, 10, '0'_L1);
                Insere(u"DECLARACAO"_s, empresa);
            }
            transaction.commit();
        }
        const qint64 aberto = documento(u"Padaria Modelo Ltda"_s, u"003"_s);
        frmGerar_Decla form(nullptr);
        form.show();
        QVERIFY(QTest::qWaitForWindowExposed(&form));
        auto *grid = form.findChild<ListaDocumentos *>(u"grdVNC"_s);
        auto *ok = form.findChild<QPushButton *>(u"cmdOk"_s), *todas = form.findChild<QPushButton *>(u"cmdTodas"_s);
        QCOMPARE(grid->count(), antes + 5001);
        QCOMPARE(grid->selecionados(), {aberto});
        QTest::keyClicks(grid->view(), u"empresa 4"_s);
        QCOMPARE(grid->cellText(grid->selectedRows().value(0), 3), u"Empresa 4000"_s);
        QTest::keyClick(grid->view(), Qt::Key_Home);
        todas->click();
        QCOMPARE(grid->selecionados().size(), antes + 5001);
        QVERIFY(ok->isEnabled());
        todas->click();
        QVERIFY(!ok->isEnabled());
        // Enter marks the current row, and typing still searches the names.
        QTest::keyClick(grid->view(), Qt::Key_Return);
        QCOMPARE(grid->selecionados().size(), 1);
        QTest::keyClicks(grid->view(), u"empresa 3"_s);
        QCOMPARE(grid->cellText(grid->selectedRows().value(0), 3), u"Empresa 3000"_s);
    }

    // A verification that breaks off is no verification.
    void unfinished()
    {
        const qint64 id = documento(u"Padaria Modelo Ltda"_s, u"005"_s);
        gBancoDados.execute(u"DROP TABLE ERRO_PENDENCIA"_s);
        MessageBox::setNextAnswer(MessageBox::Ok);
        frmConfirma_Gerar form({id}, nullptr);
        form.show();
        QTRY_VERIFY(form.findChild<QPushButton *>(u"cmdCancelar"_s)->isEnabled());
        QCOMPARE(MessageBox::takeShown().size(), 1);
        QVERIFY(!form.findChild<QPushButton *>(u"cmdGravar"_s)->isEnabled());
        QVERIFY(form.findChild<QLabel *>(u"lblmensagem"_s)->text().contains(u"não chegou ao fim"_s));
    }
};

QTEST_MAIN(TestFrmGravar)
#include "test_frmGravar.moc"
