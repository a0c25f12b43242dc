#include "support/Banco.h"
#include "support/LeitorEntrega.h"

#include "app/programa.h"
#include "framework/hash.h"
#include "framework/mensagens.h"
#include "platform/forms/Grid.h"
#include "platform/system/Crc32.h"
#include "platform/system/Printer.h"
#include "recording/destino.h"
#include "recording/documento_gravado.h"
#include "recording/forms/frmMostraDocGravado.h"
#include "recording/gravacao.h"
#include "recording/impressao_recibo.h"
#include "recording/recibo_entrega.h"

namespace {

void write(const QString &name, const QByteArray &bytes)
{
    QFile file(name);
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size())
        qFatal("the file cannot be written");
}
QByteArray read(const QString &name)
{
    QFile file(name);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

} // namespace

class TestRecibo : public QObject {
    Q_OBJECT
    Banco m_banco;
    QString m_pasta, m_arquivo;     // of the recorded document, without ".dec"

    QByteArray controle() { return read(m_arquivo + u".dec"_s).mid(101, 10); }
    void grava(const QVariantMap &declaracao = {}, const QVariantMap &credito = {}, const char *debito = "")
    {
        const qint64 id = NovoDocumento(declaracao, credito);
        Insere(u"RESPONSAVEL_PJ"_s, id, "No_Representante=ANA LIMA, Nu_CPF_Representante=11144477735");
        if (*debito)
            Insere(u"DEBITO"_s, id, debito);
        const QString name = NomeArquivoEntrega().section(u'.', 0, 0);
        m_pasta = gCaminho + u"/Documentos Gravados/"_s + name;
        m_arquivo = m_pasta + u'/' + name;
        QDir(m_pasta).removeRecursively();
        QDir().mkpath(m_pasta);
        GravaArquivoEntrega(m_arquivo + u".dec"_s);
        write(m_arquivo + u".REC"_s, ReciboTransmitido());
        qputenv("VA5_GENUINE", "1234567890 " + gDeclaracao.Nu_CPF_CNPJ.texto().toLatin1() + ' ' + controle()
                                   + " 25/3/2021 14:5:9");
    }
    QString falha()
    {
        try {
            LerRecibo(m_pasta);
            return {};
        } catch (const FalhaRecibo &error) {
            return QString::fromUtf8(error.what());
        }
    }

private slots:
    void initTestCase()
    {
        gCaminho = m_banco.pasta();
        QVERIFY(QFile::copy(QStringLiteral(CLOSED_LIBRARY), gCaminho + u"/KORVAL32.so"_s));
    }

    void numero()
    {
        ReciboEntrega receipt;
        const auto number = [&](const char *fields) {
            const QVariantMap values = Valores(fields);
            for (auto field = values.begin(); field != values.end(); ++field)
                receipt.poe(field.key().toLatin1(), field.value());
            return MontaNumeroDocumento(receipt);
        };
        QCOMPARE(number("Nu_Recibo=1234567890, Da_Recibo=25032021, Co_Tipo_Contribuinte=01, Co_Tipo_Documento=03, "
                        "Co_Tipo_Credito=04, Co_Oriundo_Acao_Judicial=02, Nu_CPF_CNPJ=12345678000195"),
                 u"123456789025032113045605"_s);
        QCOMPARE(number("Co_Tipo_Contribuinte=02, Co_Tipo_Documento=01, In_Retificadora=1, Co_Tipo_Credito=07, "
                        "Co_Oriundo_Acao_Judicial=01, Nu_CPF_CNPJ=12345678909"), u"123456789025032125571943"_s);
        QCOMPARE(number("Co_Tipo_Documento=08").mid(17, 1) + number("Co_Tipo_Documento=04").mid(17, 1), u"89"_s);
    }

    // Nothing of a folder is believed that its names, lengths and hashes do not bear out.
    void recusas()
    {
        grava();
        QCOMPARE(falha(), QString());
        const QByteArray document = read(m_arquivo + u".dec"_s), receipt = read(m_arquivo + u".REC"_s);
        const auto changed = [](QByteArray bytes, qsizetype place) {
            bytes[place] = bytes[place] == '7' ? '8' : '7';
            return bytes;
        };
        // A changed record whose own hash was made right again breaks the chain.
        QByteArrayList lines = document.split('\n');
        const QByteArray record = changed(lines[1].trimmed().chopped(10), 50);
        lines[1] = record + Hash10(Crc32(record)) + '\r';
        const qsizetype tail = document.lastIndexOf("REC003") + 10;
        const struct { const char *what; QByteArray document, receipt; QString code; } cases[] = {
            {"header", changed(document, 60), receipt, u"0801206"_s},
            {"record", changed(document, document.indexOf('\n') + 60), receipt, u"0801206"_s},
            {"record with its hash", lines.join('\n'), receipt, u"0801206"_s},
            {"receipt part", changed(document, tail), receipt, u"0801206"_s},
            {"cut off", document.first(document.lastIndexOf("R9")), receipt, u"0801205"_s},
            {"no document", "ZUNKELTA", receipt, u"0801206"_s},
            {"receipt changed", document, changed(receipt, 90), u"0801207"_s},
            {"receipt cut off", document, receipt.first(150), u"0801207"_s},
            {"receipt empty", document, "", u"0991012"_s},
        };
        for (const auto &c : cases) {
            write(m_arquivo + u".dec"_s, c.document);
            write(m_arquivo + u".REC"_s, c.receipt);
            QCOMPARE(QString::fromLatin1(c.what) + falha(),
                     QString::fromLatin1(c.what) + TextoMensagem(c.code));
        }
        write(m_arquivo + u".dec"_s, document);
        write(m_arquivo + u".REC"_s, receipt);
        qputenv("VA5_GENUINE", "another");
        QCOMPARE(falha(), TextoMensagem(u"0991012"_s));
        QVERIFY(QFile::rename(m_arquivo + u".REC"_s, m_pasta + u"/outro.REC"_s));
        QCOMPARE(falha(), TextoMensagem(u"0991023"_s, {m_pasta}));
        QVERIFY(QFile::remove(m_pasta + u"/outro.REC"_s));
        QCOMPARE(falha(), TextoMensagem(u"0991012"_s));
        write(m_pasta + u"/notas.txt"_s, "x");
        QCOMPARE(falha(), TextoMensagem(u"0801125"_s, {m_pasta}));
    }

    // A receipt that was downloaded twice, and a folder on the same volume
    void ladoALado()
    {
        grava();
        QVERIFY(QFile::copy(m_arquivo + u".REC"_s, m_arquivo + u" (1).REC"_s));
        QVERIFY(QDir(m_pasta).mkdir(u"Fotos"_s));
        QCOMPARE(falha(), QString());
        QVERIFY(QFile::remove(m_arquivo + u".REC"_s));
        QVERIFY(TemRecibo(m_arquivo + u".dec"_s));
    }

    // Without the authority's library the rest is checked, and the paper says so.
    void semBiblioteca()
    {
        grava();
        const QString library = gCaminho + u"/KORVAL32.so"_s;
        QVERIFY(QFile::rename(library, library + u'_'));
        const auto back = qScopeGuard([&] { QFile::rename(library + u'_', library); });
        qputenv("VA5_GENUINE", "another");
        const ReciboEntrega receipt = LerRecibo(m_pasta);
        QCOMPARE(MontaNumeroDocumento(receipt).left(10), u"1234567890"_s);
        QStringList texts;
        QScopedValueRollback transcript(Printer::transcript, &texts);
        Printer printer(u"recibo"_s, m_banco.pasta() + u"/recibo.pdf"_s);
        Impressao_Recibo(printer, receipt);
        QVERIFY(texts.contains(u"A autenticidade deste recibo não foi conferida."_s));
        write(m_arquivo + u".REC"_s, ReciboTransmitido().replace("1234567890", "1234567891"));
        QCOMPARE(falha(), TextoMensagem(u"0801207"_s));
    }

    void lote()
    {
        grava();
        QVERIFY(QFile::remove(m_arquivo + u".REC"_s));
        const auto bin = [](const QByteArray &control) {
            QByteArray text = "AGENTE01" "20210325" "140509" "0000007" "001" "0042" "25/03/2021" "14:05:09" + control;
            for (char &c : text)
                ++c;
            return text + Hash10(Crc32(text));
        };
        write(m_arquivo + u".BIN"_s, bin(controle()));
        QCOMPARE(falha(), QString());
        QCOMPARE(LerRecibo(m_pasta).text("No_Agente"), u"AGENTE01"_s);
        write(m_arquivo + u".BIN"_s, bin("0000000000"));
        QCOMPARE(falha(), TextoMensagem(u"0991012"_s));
    }

    void lista()
    {
        if (!Printer::names().isEmpty())
            QSKIP("prints on paper");
        grava({}, Valores("Va_Pedido_ou_Utilizado=1234.5"), "In_Grupo_Tributo=02, Va_Total_Debito=99.9");
        frmMostraDocGravado form(frmMostraDocGravado::Recibo, nullptr);
        form.show();
        auto *grid = form.findChild<Grid *>(u"Grid"_s);
        QCOMPARE(grid->cellText(0, 5), u"SIM"_s);
        QCOMPARE(grid->cellText(0, 7).left(16), u"12345.67890.2503"_s);
        QCOMPARE(grid->selectedRows(), {0});        // the only one
        QStringList texts;
        QScopedValueRollback transcript(Printer::transcript, &texts);
        MessageBox::takeShown();
        for (int box = 0; box < 2; ++box)
            MessageBox::setNextAnswer(MessageBox::Ok);
        MessageBox::setNextFile(m_banco.pasta() + u"/recibo.pdf"_s);
        form.findChild<QPushButton *>(u"cmdOk"_s)->click();
        for (const QString &text : {u"DECLARAÇÃO DE COMPENSAÇÃO"_s, u"CNPJ: 11.222.333/0001-81"_s, u"1234567890"_s,
                                    u"Valor Utilizado nesta Declaração de Compensação: 1.234,50"_s, u"99,90"_s,
                                    u"Nome: ANA LIMA"_s, u"em 25/03/2021 às 14:05:09"_s})
            QVERIFY2(texts.contains(text), qPrintable(text + texts.join(u'|')));
        QVERIFY(!texts.contains(QString()));        // one page

        // Altered and recorded again, the document has a second file, whose receipt is still to come.
        gBancoDados.execute(u"UPDATE DEBITO SET Va_Total_Debito = 100"_s);
        const QFileInfo second(ArquivoDestino({}));
        QVERIFY(QDir().mkpath(second.path()));
        GravaArquivoEntrega(second.filePath());
        QVERIFY(form.lista(gCaminho + u"/Documentos Gravados"_s));
        QCOMPARE(grid->cellText(0, 5) + grid->cellText(1, 5), u"SIMNÃO"_s);
        QCOMPARE(grid->cellText(0, 7).left(16), u"12345.67890.2503"_s);

        // One box names all that were not delivered.
        QVERIFY(QFile::copy(second.filePath(), gCaminho + u"/Documentos Gravados/"_s + second.fileName()));
        QVERIFY(form.lista(gCaminho + u"/Documentos Gravados"_s));
        QCOMPARE(grid->cellText(0, 5) + grid->cellText(2, 5), u"NÃONÃO"_s);
        grid->view()->selectRow(0);
        grid->view()->selectionModel()->select(grid->view()->model()->index(2, 0),
                                               QItemSelectionModel::Select | QItemSelectionModel::Rows);
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.findChild<QPushButton *>(u"cmdOk"_s)->click();
        QCOMPARE(MessageBox::takeShown().value(0).count(
                     u"PADARIA MODELO LTDA, Declaração de Compensação nº 001 de 15/03/2021"_s), 2);
        QVERIFY(QFile::remove(gCaminho + u"/Documentos Gravados/"_s + second.fileName()));

        // The receipt of another file proves nothing, and is not printed.
        write(second.path() + u'/' + second.completeBaseName() + u".REC"_s, ReciboTransmitido());
        QVERIFY(form.lista(gCaminho + u"/Documentos Gravados"_s));
        QCOMPARE(grid->cellText(1, 5) + grid->cellText(1, 7), u"Não conferida"_s);
        grid->view()->selectRow(1);
        texts.clear();
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::Ok);
        form.findChild<QPushButton *>(u"cmdOk"_s)->click();
        QVERIFY(MessageBox::takeShown().value(0).startsWith(TextoMensagem(u"0991012"_s)));
        QVERIFY(texts.isEmpty());
    }
};

QTEST_MAIN(TestRecibo)
#include "test_recibo.moc"
