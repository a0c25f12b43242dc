#include "support/Acaso.h"
#include "support/Uso.h"

#include "../document/NovoDocumentoValido.h"
#include "app/navegacao.h"
#include "entry/GradeDetalhe.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "program/program.h"
#include "recording/arquivo.h"
#include "recording/fichas.h"
#include "verification/verificacao.h"

// Random rows through the form of every list: what the form accepts, the verification accepts too, and the delivery
// file can hold it. The environment variable LINHAS tries more rows for each list, with other values.
class TestLinhas : public QObject {
    Q_OBJECT
    Banco m_banco;
    const int m_rows = std::max(6, qEnvironmentVariableIntValue("LINHAS"));
    Acaso m_chance{QString::number(m_rows)};

    static void click(QPushButton *button)
    {
        for (int box = 0; box < 8; ++box)
            MessageBox::setNextAnswer(MessageBox::Ok);
        button->click();
    }

    // Types rows, each anew where the form refuses it; returns how many it has taken.
    int digita(GradeDetalhe &form)
    {
        auto *add = form.findChild<QPushButton *>(u"cmdIncluir"_s), *ok = form.findChild<QPushButton *>(u"cmdOk"_s);
        for (int row = 0; row < m_rows && add && add->isEnabled(); ++row) {
            click(add);
            if (form.estado() == FichaForm::Grade)
                break;          // the list takes no rows in this document
            for (Field *field : form.campos())
                m_chance.preenche(*field);
            for (int tries = 0; tries < 3000 && form.estado() != FichaForm::Grade; ++tries) {
                click(ok);
                if (form.estado() == FichaForm::Grade)
                    break;
                // Another value where the focus is; now and then elsewhere, for two fields may exclude each other.
                Field *refused = FocusGuard::focusedField();
                const QList<Field *> all = form.campos();
                m_chance.preenche(refused && m_chance.menorQue(6) ? *refused
                                                                  : *all[m_chance.menorQue(int(all.size()))]);
            }
            if (form.estado() != FichaForm::Grade)
                click(form.findChild<QPushButton *>(u"cmdCancelar"_s));
        }
        return form.dados().rows().count();
    }

    // The columns of the row that is typed
    static QStringList linha(const GradeDetalhe &form)
    {
        QStringList values;
        const Recordset &row = form.dados().rows();
        for (const Column &column : gBancoDados.columns(row.source().table))
            values.append(QString::fromLatin1(column.name) + u'=' + row.text(column.name));
        return values;
    }

private slots:
    void whatIsTypedIsRight_data()
    {
        QTest::addColumn<QString>("documento");
        QTest::addColumn<QString>("credito");
        QTest::addColumn<QString>("origem");
        QTest::addColumn<QString>("mes");       // of a credit that is not of a quarter
        for (const char *kind : {"03 02 02", "03 03 02", "03 04 02", "03 05 02", "03 06 02", "03 02 01", "03 03 01",
                                 "01 08 02", "01 11 02", "03 09 02 05", "03 12 02", "01 18 02", "03 19 02 05",
                                 "03 22 02", "03 23 02"}) {
            const QStringList part = QString::fromLatin1(kind).split(u' ');
            QTest::newRow(kind) << part[0] << part[1] << part[2] << part.value(3);
        }
    }
    void whatIsTypedIsRight()
    {
        QFETCH(QString, documento);
        QFETCH(QString, credito);
        QFETCH(QString, origem);
        QFETCH(QString, mes);
        TipoNovoDocumento inputs = NovoDocumentoValido(u"01"_s, documento, credito, origem);
        inputs.Da_Criacao_Declaracao = "31122020";      // every month that can be chosen has ended
        if (!mes.isEmpty())
            Altera(inputs, u"Co_Periodo_Credito=02 In_Mes="_s + mes);
        const qint64 id = Grava_Novo_Documento(inputs);
        QVERIFY(CarregaDocumento(id));
        QStringList empty;
        for (const QString &ficha : FichasDocumento()) {
            if (DicionarioFicha(ficha).Nu_Pasta != 2)
                continue;
            Uso window = Uso::abre(ficha);
            auto *form = qobject_cast<GradeDetalhe *>(&window.janela());
            if (form && form->findChild<QPushButton *>(u"cmdIncluir"_s) && digita(*form) == 0)
                empty.append(ficha);
        }
        (void)VerificaPendencias();
        for (Query issue(u"SELECT * FROM ERRO_PENDENCIA WHERE In_Mensagem IN ('2', '3') AND No_Pa <> ''"_s);
             issue.next();)
            QFAIL(qPrintable(issue.text("Nu_Ficha") + u' ' + issue.text("Nu_Mensagem") + u' ' + issue.text("No_Pa")
                             + u": "_s + issue.text("No_Mensagem")));
        for (const QString &ficha : FichasDocumento()) {
            ArquivoEntrega file(m_banco.pasta() + u"/"_s + ficha, 10);
            Grava_FICHA_VNC(ficha, file);
        }
        // Where no row was accepted, nothing was tried.
        QVERIFY2(empty.isEmpty(), qPrintable(empty.join(u' ')));
    }

    void aPassingValueLosesNothing_data()
    {
        QTest::addColumn<QString>("credito");
        for (const char *credit : {"01", "02", "03", "04", "05", "09", "13", "14", "15", "16", "17", "18"})
            QTest::newRow(credit) << QString::fromLatin1(credit);
    }
    // In a row of any list each field gets half a value, which is given up, then another one, and its own again.
    void aPassingValueLosesNothing()
    {
        QFETCH(QString, credito);
        QVERIFY(CarregaDocumento(Grava_Novo_Documento(NovoDocumentoValido(u"01"_s, u"03"_s, credito))));
        int tried = 0;
        for (const QString &ficha : FichasDocumento()) {
            Uso window = Uso::abre(ficha);
            auto *form = qobject_cast<GradeDetalhe *>(&window.janela());
            auto *add = form ? form->findChild<QPushButton *>(u"cmdIncluir"_s) : nullptr;
            for (int row = 0; row < m_rows && add && add->isEnabled(); ++row) {
                click(add);
                if (form->estado() == FichaForm::Grade)
                    break;
                for (Field *field : form->campos())
                    m_chance.preenche(*field);
                for (Field *field : form->campos()) {
                    if (!field->isEditable() || !field->isVisible())
                        continue;
                    const QVariant value = field->value();
                    const QStringList before = linha(*form);
                    field->editor()->setFocus();
                    QTest::keyClicks(field->editor(), u"1"_s);
                    QTest::keyClick(field->editor(), Qt::Key_Escape);
                    m_chance.preenche(*field);
                    field->enterValue(value);
                    for (const QString &column : linha(*form))
                        QVERIFY2(before.contains(column),
                                 qPrintable(ficha + u' ' + field->objectName() + u": "_s + column));
                    ++tried;
                }
                click(form->findChild<QPushButton *>(u"cmdCancelar"_s));
            }
        }
        QVERIFY(tried > 0);
    }
};

QTEST_MAIN(TestLinhas)
#include "test_linhas.moc"
