#include "app/programa.h"
#include "document/EscolheDocumento.h"
#include "platform/forms/Grid.h"
#include "recording/destino.h"
#include "recording/gravacao.h"
#include "support/Banco.h"

class TestDocumentos : public QObject {
    Q_OBJECT
    Banco m_banco;

    static void tecla(QWidget &dialog, const QString &text)
    {
        dialog.show();
        for (QChar c : text)
            QTest::keyClick(dialog.focusWidget(), c.toLatin1());
        QTest::keyClick(dialog.focusWidget(), Qt::Key_Return);
    }

    // A row of the document in each table that belongs to it, below the parents that the row needs.
    static void preenche(qint64 id)
    {
        QHash<QString, qint64> keys = {{u"DECLARACAO"_s, id}};
        for (const QString &table : tabelas()) {
            QVariantMap row;
            for (Query key(u"SELECT \"table\", \"from\" FROM pragma_foreign_key_list(?)"_s, {table}); key.next();)
                row[key.value(1).toString()] = keys.value(key.value(0).toString());
            if (!gBancoDados.value(u"SELECT count(*) FROM %1 WHERE Id_Declaracao = ?"_s.arg(table), {id}).toInt())
                keys[table] = Insere(table, row);
        }
    }
    static QStringList tabelas()
    {
        QStringList result;
        Query row(u"SELECT name FROM sqlite_master WHERE type = 'table' AND sql LIKE '%REFERENCES DECLARACAO%' "
                  "ORDER BY rowid"_s);
        while (row.next())
            result.append(row.value(0).toString());
        return result;
    }

private slots:
    void openByName()
    {
        NovoDocumento(Valores("No_Nome_Empresarial=Mercado Azul"));
        const auto oficina = [](const char *date, const char *number) {
            QVariantMap row = Valores("No_Nome_Empresarial=Oficina Boa Vista");
            row[u"Da_Criacao_Declaracao"_s] = QLatin1String(date);
            row[u"Nu_Sequencial"_s] = QLatin1String(number);
            return NovoDocumento(row);
        };
        oficina("30122021", "003");
        const qint64 wanted = oficina("10012022", "002");       // the last one
        oficina("10012022", "001");
        NovoDocumento(Valores("No_Nome_Empresarial=Padaria Central"));
        frmAbrir_Decla dialog;
        tecla(dialog, u"ofi"_s);
        QCOMPARE(dialog.idDeclaracao(), wanted);
    }

    void deleteOne()
    {
        const qint64 stays = NovoDocumento(Valores("No_Nome_Empresarial=Usina Norte"));
        const qint64 goes = NovoDocumento(Valores("No_Nome_Empresarial=Usina Sul"));
        QVERIFY(tabelas().size() > 90);
        preenche(stays);
        preenche(goes);
        frmExcluir_Decla dialog([](const TipoDeclaracao &) { return QStringList(); });
        MessageBox::setNextAnswer(MessageBox::No);
        tecla(dialog, u"usina s"_s);
        QVERIFY(CarregaDocumento(goes));
        QVERIFY(MessageBox::takeShown().value(0).contains(u"Usina Sul"_s));
        MessageBox::setNextAnswer(MessageBox::Yes);
        tecla(dialog, {});
        for (const QString &table : tabelas()) {
            QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM %1 WHERE Id_Declaracao = ?"_s.arg(table), {goes}).toInt(),
                0);
            QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM %1 WHERE Id_Declaracao = ?"_s.arg(table),
                {stays}).toInt(), 1);
        }
        QVERIFY(!CarregaDocumento(goes));
        QVERIFY(dialog.isVisible());
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::No);
        tecla(dialog, u"padaria"_s);
        QVERIFY(MessageBox::takeShown().value(0).contains(u"Padaria Central"_s));
    }

    // What was never delivered could still be, and goes with its document.
    void recordedFiles()
    {
        gCaminho = m_banco.pasta();
        const auto grava = [] {
            const QString arquivo = ArquivoDestino({});
            QDir().mkpath(QFileInfo(arquivo).path());
            GravaArquivoEntrega(arquivo);
            return arquivo;
        };
        const auto exclui = [](const char *nome) {
            frmExcluir_Decla dialog(GravadosSemEntrega);
            MessageBox::setNextAnswer(MessageBox::Yes);
            tecla(dialog, QLatin1String(nome));
            return MessageBox::takeShown().last().contains(u"arquivo gravado para entrega"_s);
        };
        NovoDocumento(Valores("No_Nome_Empresarial=Viveiro Um, Nu_Sequencial=011"));
        const QString outro = grava();
        NovoDocumento(Valores("No_Nome_Empresarial=Viveiro Dois, Nu_Sequencial=012"));
        const QString entregue = grava();
        QVERIFY(QFile::copy(entregue, entregue.chopped(3) + u"REC"_s));
        gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Transmissao_Declaracao = '16032021'"_s);
        const QString corrigido = grava();
        QVERIFY(exclui("viveiro d"));
        QVERIFY(QFile::exists(entregue) && !QFile::exists(corrigido) && QFile::exists(outro));
        NovoDocumento(Valores("No_Nome_Empresarial=Viveiro Três, Nu_Sequencial=013"));
        QVERIFY(!exclui("viveiro t"));
    }
};

QTEST_MAIN(TestDocumentos)
#include "test_documentos.moc"
