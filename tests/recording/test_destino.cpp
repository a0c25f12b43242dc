#include "support/Banco.h"
#include "support/LeitorEntrega.h"

#include "app/programa.h"
#include "framework/mensagens.h"
#include "recording/arquivo.h"
#include "recording/destino.h"
#include "recording/documento_gravado.h"
#include "recording/gravacao.h"

#include <csignal>
#include <sys/resource.h>

namespace {

QByteArray bytes(const QString &caminho)
{
    QFile arquivo(caminho);
    return arquivo.open(QIODevice::ReadOnly) ? arquivo.readAll() : QByteArray();
}

void escreve(const QString &caminho, const QByteArray &texto)
{
    QFile arquivo(caminho);
    QVERIFY(arquivo.open(QIODevice::WriteOnly));
    arquivo.write(texto);
}

// Each box that is to appear with its answer; afterwards the texts are compared.
struct Caixas {
    QString pasta;
    QStringList codigos;
    void espera(const QString &codigo, int resposta)
    {
        codigos.append(codigo);
        MessageBox::setNextAnswer(resposta);
    }
    void confere()
    {
        const QStringList textos = MessageBox::takeShown();
        QCOMPARE(textos.size(), codigos.size());
        const auto fim = [](const QString &texto) { return texto.section(u"\n\n"_s, -1); };     // behind the document
        for (int i = 0; i < textos.size(); ++i)
            QCOMPARE(fim(textos[i]), fim(TextoMensagem(codigos[i], {pasta, gCaminho + u"/Documentos Gravados"_s})));
        codigos.clear();
    }
};

} // namespace

class TestDestino : public QObject {
    Q_OBJECT
    Banco m_banco;

private slots:
    void initTestCase() { gCaminho = m_banco.pasta(); }

    void folders()
    {
        NovoDocumento();
        const QFileInfo arquivo(ArquivoDestino({}));
        QCOMPARE(arquivo.path(),
                 gCaminho + u"/Documentos Gravados/11222333000181-ZUNKELTA69-COMPENSACAO-ORIGI-15032021-001"_s);
        Caixas caixas{arquivo.path(), {}};
        caixas.espera(u"0801240"_s, MessageBox::Ok);
        caixas.espera(u"0801140"_s, MessageBox::Ok);
        QCOMPARE(GravarDisqueteVNC({}, {}), FimGravacao::Gravado);
        caixas.confere();
        QCOMPARE(LeArquivoEntrega(arquivo.filePath()).faltas, QStringList());

        // Again, after a recording that was killed; the user keeps the file.
        escreve(ArquivoIncompleto(arquivo.filePath()), "ZUNKELTA");
        caixas.espera(u"0801130"_s, MessageBox::No);
        QCOMPARE(GravarDisqueteVNC({}, {}), FimGravacao::NaoGravado);
        caixas.confere();
        QCOMPARE(arquivo.dir().entryList(QDir::Files).size(), 1);
        caixas.espera(u"0801130"_s, MessageBox::OnEnter);
        caixas.espera(u"0801240"_s, MessageBox::Ok);
        caixas.espera(u"0801140"_s, MessageBox::Ok);
        QCOMPARE(GravarDisqueteVNC({}, {}), FimGravacao::Gravado);
        caixas.confere();

        // A file with a receipt, whatever its form, is never replaced: the document gets another folder.
        for (const QString &receipt : {u".REC"_s, u".bin"_s}) {
            const QFileInfo entregue(ArquivoDestino({}));
            escreve(entregue.path() + u'/' + entregue.completeBaseName() + receipt, "receipt");
            const QByteArray antes = bytes(entregue.filePath());
            caixas.pasta = QFileInfo(ArquivoDestino({})).path();
            caixas.espera(u"0801240"_s, MessageBox::Ok);
            caixas.espera(u"0801140"_s, MessageBox::Ok);
            QCOMPARE(GravarDisqueteVNC({}, {}), FimGravacao::Gravado);
            caixas.confere();
            QVERIFY(JaEntregue() && ArquivoDestino({}) != entregue.filePath());
            QCOMPARE(LeArquivoEntrega(ArquivoDestino({})).faltas, QStringList());
            QCOMPARE(bytes(entregue.filePath()), antes);
        }

        // On a volume there is one place only; the user finds another for what lies there.
        caixas.pasta = m_banco.pasta() + u"/stick"_s;
        QVERIFY(QDir().mkpath(caixas.pasta));
        const QString levado = caixas.pasta + u'/' + arquivo.fileName();
        QVERIFY(QFile::copy(arquivo.filePath(), levado));
        escreve(caixas.pasta + u'/' + arquivo.completeBaseName() + u".REC"_s, "receipt");
        caixas.espera(u"0991018"_s, MessageBox::Ok);
        caixas.espera(u"0991018"_s, MessageBox::Cancel);
        QCOMPARE(GravarDisqueteVNC({}, caixas.pasta), FimGravacao::OutraUnidade);
        QVERIFY(QFile::rename(levado, levado + u".backup"_s));
        QVERIFY(QFile::remove(caixas.pasta + u'/' + arquivo.completeBaseName() + u".REC"_s));
        caixas.espera(u"0801120"_s, MessageBox::Cancel);
        QCOMPARE(GravarDisqueteVNC({}, caixas.pasta), FimGravacao::OutraUnidade);
        QVERIFY(QFile::remove(levado + u".backup"_s));
        for (const char *oculto : {".DS_Store", ".directory", "Desktop.ini", "Thumbs.db"})
            escreve(caixas.pasta + u'/' + QLatin1String(oculto), "of the system");
        QVERIFY(QDir(caixas.pasta).mkdir(u"Fotos"_s));
        caixas.espera(u"0801240"_s, MessageBox::Ok);
        caixas.espera(u"0801140"_s, MessageBox::Ok);
        QCOMPARE(GravarDisqueteVNC({}, caixas.pasta), FimGravacao::Gravado);
        caixas.espera(u"0801130"_s, MessageBox::OnEnter);
        QCOMPARE(GravarDisqueteVNC({}, caixas.pasta), FimGravacao::NaoGravado);
        caixas.confere();

        // A volume that was taken out
        caixas.espera(u"0801110"_s, MessageBox::Retry);
        caixas.espera(u"0801110"_s, MessageBox::Cancel);
        QCOMPARE(GravarDisqueteVNC({}, m_banco.pasta() + u"/gone"_s), FimGravacao::OutraUnidade);
        caixas.confere();
    }

    // A document of another computer with the same name stays where it is.
    void otherDocument()
    {
        const QString volume = m_banco.pasta() + u"/shared"_s;
        QVERIFY(QDir().mkpath(volume));
        NovoDocumento(Valores("Nu_Sequencial=007, In_Retificadora=1, Nu_KELTA_Retificado=123456789010032013045605"));
        const QString proprio = ArquivoDestino({}), levado = ArquivoDestino(volume);
        QVERIFY(QDir().mkpath(QFileInfo(proprio).path()));
        GravaArquivoEntrega(proprio);
        GravaArquivoEntrega(levado);
        QCOMPARE(ArquivoDestino({}), proprio);
        NovoDocumento(Valores("Nu_Sequencial=007, In_Retificadora=1, Nu_KELTA_Retificado=223456789010032013045605"));
        QCOMPARE(ArquivoDestino(volume), levado);
        QVERIFY(ArquivoDestino({}) != proprio);
        // Nor is its receipt one for this document, which may have its own in the next folder.
        const auto entrega = [](const QString &arquivo) { escreve(arquivo.chopped(3) + u"REC"_s, "receipt"); };
        entrega(proprio);
        QVERIFY(!JaEntregue());
        const QString outro = ArquivoDestino({});
        QVERIFY(QDir().mkpath(QFileInfo(outro).path()));
        GravaArquivoEntrega(outro);
        entrega(outro);
        QVERIFY(JaEntregue());
        Caixas caixas;
        caixas.espera(u"0801120"_s, MessageBox::Cancel);
        QCOMPARE(GravarDisqueteVNC({}, volume), FimGravacao::OutraUnidade);
        caixas.confere();
    }

    // Recorded, and only then marked as a rectifying one, whose number is corrected again: one file is left to be sent.
    void correctedNumber()
    {
        const QString volume = m_banco.pasta() + u"/corrected"_s;
        QVERIFY(QDir().mkpath(volume));
        const qint64 id = NovoDocumento(Valores("Nu_Sequencial=009"));
        for (const char *numero : {"", "123456789010032013045605", "223456789010032013045605"}) {
            gBancoDados.execute(u"UPDATE DECLARACAO SET In_Retificadora = ?1 <> '', Nu_KELTA_Retificado = ?1 "
                                "WHERE Id_Declaracao = ?2"_s, {QString::fromLatin1(numero), id});
            QVERIFY(CarregaDocumento(id));
            for (const QString &place : {QString(), volume}) {
                Caixas caixas{QFileInfo(ArquivoDestino(place)).path(), {}};
                if (*numero)
                    caixas.espera(u"0801130"_s, MessageBox::Yes);
                caixas.espera(u"0801240"_s, MessageBox::Ok);
                caixas.espera(u"0801140"_s, MessageBox::Ok);
                QCOMPARE(GravarDisqueteVNC({}, place), FimGravacao::Gravado);
                caixas.confere();
            }
            QCOMPARE(GravadosSemEntrega(gDeclaracao), {ArquivoDestino({})});
            QCOMPARE(QDir(volume).entryList(QDir::Files), {QFileInfo(ArquivoDestino(volume)).fileName()});
        }
        // Its receipt may come later.
        AnotaEntrega(LeCabecalhoDocumentoGravado(ArquivoDestino({})));
        QCOMPARE(GravadosSemEntrega(gDeclaracao), QStringList());
        QVERIFY(JaEntregue());
        // A file that is gone tells nothing of any other.
        AnotaEntrega(LeCabecalhoDocumentoGravado(volume + u"/gone.dec"_s));
        QVERIFY(!FoiEntregue(volume + u"/another.dec"_s));
    }

    // What a file does not tell of its document makes it no other one.
    void lawsuitOfResidualCredit()
    {
        NovoDocumento(Valores("Nu_Sequencial=008, Co_Tipo_Documento=01, Co_Tipo_Credito=01, "
                              "Co_Oriundo_Acao_Judicial=01, In_IPI_Residual=1"));
        const QString arquivo = ArquivoDestino({});
        QVERIFY(QDir().mkpath(QFileInfo(arquivo).path()));
        GravaArquivoEntrega(arquivo);
        QCOMPARE(ArquivoDestino({}), arquivo);
    }

    void refused()
    {
        NovoDocumento(Valores("Nu_Sequencial=002"));
        QCOMPARE(GravarDisqueteVNC({.erros = 1}, {}), FimGravacao::NaoGravado);
        QVERIFY(!QFile::exists(ArquivoDestino({})));
    }

    // Newer rates may come too late for a deadline: the user decides.
    void incompleteRates()
    {
        const Transaction undone;
        gBancoDados.execute(u"DELETE FROM CB_TAXA_SELIC WHERE In_AnoMes > 202101"_s);
        NovoDocumento(Valores("Nu_Sequencial=007"));
        MessageBox::setNextAnswer(MessageBox::No);
        QCOMPARE(GravarDisqueteVNC({}, {}), FimGravacao::NaoGravado);
        QVERIFY(MessageBox::takeShown().value(0).contains(u"o mês 02/2021"_s));
        QVERIFY(!QFile::exists(ArquivoDestino({})));
    }

    // The drive gives out in the middle of a file.
    void fullDrive()
    {
        NovoDocumento(Valores("Nu_Sequencial=003"));
        const QString volume = m_banco.pasta() + u"/volume"_s;
        QVERIFY(QDir().mkpath(volume));
        const QString caminho = ArquivoDestino(volume);
        GravaArquivoEntrega(caminho);
        const QByteArray antes = bytes(caminho);
        for (int n = 0; n < 500; ++n)
            Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"Nu_Ordenacao_Debito"_s, n}});

        std::signal(SIGXFSZ, SIG_IGN);
        rlimit livre;
        getrlimit(RLIMIT_FSIZE, &livre);
        const rlimit pouco = {100'000, livre.rlim_max};
        setrlimit(RLIMIT_FSIZE, &pouco);
        Caixas caixas;
        caixas.espera(u"0801130"_s, MessageBox::Yes);
        caixas.espera(u"0801240"_s, MessageBox::Ok);
        caixas.espera(u"0990057"_s, MessageBox::Retry);
        caixas.espera(u"0801130"_s, MessageBox::Yes);
        caixas.espera(u"0990057"_s, MessageBox::Cancel);
        const FimGravacao fim = GravarDisqueteVNC({}, volume);
        setrlimit(RLIMIT_FSIZE, &livre);
        QCOMPARE(fim, FimGravacao::NaoGravado);
        caixas.confere();
        QCOMPARE(bytes(caminho), antes);
        QCOMPARE(QDir(volume).entryList(QDir::Files).size(), 1);
    }

    // The folder disappears while the file is written.
    void vanishedFolder()
    {
        NovoDocumento(Valores("Nu_Sequencial=006"));
        const QString volume = m_banco.pasta() + u"/pulled"_s;
        QVERIFY(QDir().mkpath(volume));
        Caixas caixas;
        caixas.espera(u"0801240"_s, MessageBox::Ok);
        caixas.espera(u"0990075"_s, MessageBox::Retry);
        caixas.espera(u"0801110"_s, MessageBox::Cancel);
        QCOMPARE(GravarDisqueteVNC({}, volume, [&](int) { QDir(volume).removeRecursively(); }),
                 FimGravacao::OutraUnidade);
        caixas.confere();
    }

    // The file of a document is the same whether or not another was recorded before it.
    void nothingOfAnother()
    {
        // A cancellation has no credit, no debits and no representative that could overwrite what was there.
        QVariantMap cancelamento = Valores("Co_Tipo_Contribuinte=02, Nu_CPF_CNPJ=11144477735, Co_Tipo_Documento=08, "
                                           "Co_Tipo_Credito=16, No_Nome_Empresarial=Maria");
        cancelamento[u"Nu_Perfil"_s] = gBancoDados.value(
            u"SELECT Nu_Perfil FROM PERFIS WHERE Co_Tipo_Contribuinte = '02' AND Co_Tipo_Documento = '08'"_s);
        const qint64 primeira = NovoDocumento(cancelamento);
        gBancoDados.execute(u"DELETE FROM INF_CRED_CONTRIBUICAO_PREVIDENCIARIA"_s);
        const QString caminho = m_banco.pasta() + u"/11144477735.dec"_s;
        const auto grava = [&] {
            CarregaDocumento(primeira);
            GravaArquivoEntrega(caminho);
            return bytes(caminho);
        };
        const QByteArray antes = grava();
        QCOMPARE(LeArquivoEntrega(caminho).faltas, QStringList());
        const qint64 outra = NovoDocumento(Valores("Nu_Sequencial=004"),
                                           Valores("Va_Credito=123, Nu_KElta_Inicial=777777777777777777777777"));
        Insere(u"RESPONSAVEL_PJ"_s, {{u"Id_Declaracao"_s, outra}, {u"No_Representante"_s, u"Outro"_s}});
        Insere(u"DEBITO"_s, outra, "In_Grupo_Tributo=01, Va_Total_Debito=55");
        GravaArquivoEntrega(m_banco.pasta() + u"/outro.dec"_s);
        QCOMPARE(grava(), antes);
    }

    // Each has a text that says what to do.
    void errorsOfDrives()
    {
        for (const int error : {57, 61, 70, 75}) {
            MessageBox::setNextAnswer(MessageBox::Retry);
            QCOMPARE(TrataErroExecucao(error), MessageBox::Retry);
            QVERIFY(MessageBox::takeShown().first().contains(u"tente novamente"));
        }
    }
};

QTEST_MAIN(TestDestino)
#include "test_destino.moc"
