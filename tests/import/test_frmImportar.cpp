#include "support/Banco.h"

#include "import/forms/FrmErroImportacao.h"
#include "import/forms/frmImportar.h"

#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QTableView>

namespace {

constexpr Regra valores[] = {{"9029040", Zerado<"Va_Imposto">, "Va_Imposto"}};
const ListaAberta lista{.regras = {valores}};
const QByteArray linha = "R2911222333000181              010120203112202044555666000181614700100000000012345\n";

} // namespace

class TestFrmImportar : public QObject {
    Q_OBJECT
    Banco m_banco;

    void cria(const char *nome, const QByteArray &texto)
    {
        QFile file(m_banco.pasta() + u'/' + QLatin1String(nome));
        QVERIFY(file.open(QIODevice::WriteOnly) && file.write(texto) == texto.size());
    }
    // Opens the window in the folder of the test; the function uses it once the import has begun or another one opens.
    void usa(const std::function<void(frmImportar &)> &escolhe, const std::function<bool(QWidget &)> &depois)
    {
        frmImportar window(lista, nullptr);
        auto *folder = window.findChild<QLineEdit *>(u"Dir1"_s);
        QVERIFY(QDir(folder->text()).exists());
        folder->setText(m_banco.pasta());
        emit folder->editingFinished();
        QTimer user;
        connect(&user, &QTimer::timeout, this, [&] {
            if (depois(*QApplication::activeModalWidget()))
                user.stop();
        });
        QTimer::singleShot(0, this, [&] {
            user.start(1);
            escolhe(window);
        });
        window.exec();
    }

private slots:
    void initTestCase()
    {
        gFicha = u"029"_s;
        NovoDocumento({{u"Co_Tipo_Credito"_s, u"02"_s}},
                      {{u"Da_Inicial"_s, u"01012020"_s}, {u"Da_Final"_s, u"31122020"_s}});
    }

    // From the list of files to the lines that were refused, by the keyboard
    void refusedLines()
    {
        cria("A.csv", {});
        cria("b.txt", linha);
        QByteArray vazia = linha;
        vazia.replace("12345\n", "00000\n");
        cria("C.TXT", linha + vazia);
        QStringList names, cells;
        usa([&](frmImportar &window) {
                auto *files = window.findChild<QListWidget *>(u"lstArquivos"_s);
                for (int i = 0; i < files->count(); ++i)
                    names.append(files->item(i)->text());
                QTest::keyClick(files, Qt::Key_Down);
                QTest::keyClick(files, Qt::Key_Return);
            },
            [&](QWidget &window) {
                auto *issues = qobject_cast<FrmErroImportacao *>(&window);
                if (!issues)
                    return false;
                const QAbstractItemModel *model = issues->findChild<QTableView *>(u"TDBGrid1"_s)->model();
                for (int column = 0; column < model->columnCount(); ++column)
                    cells.append(model->index(0, column).data().toString());
                issues->reject();
                return true;
            });
        QCOMPARE(names, (QStringList{u"b.txt"_s, u"C.TXT"_s}));
        QCOMPARE(cells, (QStringList{u"00002"_s,
            u"R29\nInformações de Imposto de Renda Retido na Fonte\nNº Msg: 9029040"_s, u"ERRO"_s,
            u"Campo 10 - Imposto de Renda Retido na Fonte\nConteúdo: \"00000000000000\"\n"
                "Preenchimento: valor com 2 decimais, sem vírgula, com zeros à esquerda (1,50 é 00000000000150)"_s,
            u"O valor do imposto de renda retido deve ser maior que zero."_s}));
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM SALDO_NEGATIVO_IRRF"_s).toInt(), 1);
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM ERRO_IMPORTA"_s).toInt(), 0);
    }

    void cancel()
    {
        gBancoDados.execute(u"DELETE FROM SALDO_NEGATIVO_IRRF"_s);
        cria("longo.txt", linha.repeated(50000));
        MessageBox::setNextAnswer(MessageBox::Ok);
        usa([](frmImportar &window) {
                window.findChild<QLineEdit *>(u"Text1"_s)->setText(u"longo.txt"_s);
                window.findChild<QPushButton *>(u"cmdOk"_s)->click();
            },
            [](QWidget &window) {
                QTest::keyClick(&window, Qt::Key_Escape);
                return true;
            });
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM SALDO_NEGATIVO_IRRF"_s).toInt(), 0);
        QCOMPARE(MessageBox::takeShown(), QStringList(u"A importação foi cancelada. A ficha ficou como estava."_s));
    }
};

QTEST_MAIN(TestFrmImportar)
#include "test_frmImportar.moc"
