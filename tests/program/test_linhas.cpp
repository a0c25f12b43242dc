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

#include <QRandomGenerator>

// Random rows through the form of every list: what the form accepts, the verification accepts too, and the delivery
// file can hold it. The environment variable LINHAS tries more rows for each list, with other values.
class TestLinhas : public QObject {
    Q_OBJECT
    Banco m_banco;
    const int m_rows = std::max(6, qEnvironmentVariableIntValue("LINHAS"));
    QRandomGenerator m_chance{quint32(m_rows)};

    // One of some values parted by blanks
    QString um(const char *values)
    {
        const QStringList all = QString::fromLatin1(values).split(u' ');
        return all[m_chance.bounded(all.size())];
    }

    // A value as the column's name promises it, and now and then nothing
    QVariant valor(const Field &field)
    {
        const QString column = QString::fromLatin1(field.column());
        if (m_chance.bounded(8) == 0)
            return {};
        if (column.startsWith(u"Va_"))
            return um("0 0.01 100 100 1234.56 99999.99").toDouble();
        if (column.startsWith(u"Da_")) {
            // One after another, for the order within an expression is up to the compiler
            const QString year = um("2014 2017 2018 2018 2018 2019");
            const QString month = um("01 03 06 09 12"), day = um("01 15 28");
            return day + month + year;
        }
        if (column.startsWith(u"Nu_Recibo"))
            return um("11111111111111115011118111 22222222222222220222227222 33333333333333331333336333 "
                      "44444444444444442444445444 55555555555555553555554555 66666666666666664666663666");
        if (column.contains(u"Processo"))
            return u"10166123456201926"_s;
        if (column.contains(u"Kelta", Qt::CaseInsensitive))
            return NumeroDocumentoEntregue(gDeclaracao.Nu_CPF_CNPJ, um("150519 150819"), 3,
                                           gDeclaracao.Co_Tipo_Credito.numero());
        if (column.contains(u"CNPJ"))
            return um("11222333000181 33000167000101 45997418000153");
        if (column.startsWith(u"In_Ano") || column.startsWith(u"In_Exercicio"))
            return um("2014 2017 2018 2018 2019");
        if (column == u"Co_Receita")
            return um("2362 2089 2484 3551 1804");
        return QString::number(m_chance.bounded(1, 999999));
    }

    void preenche(Field &field)
    {
        if (!field.isEditable() || !field.isVisible())
            return;
        if (auto *combo = qobject_cast<QComboBox *>(field.editor())) {
            if (combo->count() == 0)
                return;
            combo->setCurrentIndex(m_chance.bounded(combo->count()));
            emit combo->activated(combo->currentIndex());
        } else {
            field.enterValue(qobject_cast<CheckField *>(&field) ? m_chance.bounded(2) : valor(field));
        }
    }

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
                preenche(*field);
            for (int tries = 0; tries < 3000 && form.estado() != FichaForm::Grade; ++tries) {
                click(ok);
                if (form.estado() == FichaForm::Grade)
                    break;
                // Another value where the focus is; now and then elsewhere, for two fields may exclude each other.
                Field *refused = FocusGuard::focusedField();
                preenche(refused && m_chance.bounded(6) ? *refused
                                                        : *form.campos()[m_chance.bounded(form.campos().size())]);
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
                    preenche(*field);
                for (Field *field : form->campos()) {
                    if (!field->isEditable() || !field->isVisible())
                        continue;
                    const QVariant value = field->value();
                    const QStringList before = linha(*form);
                    field->editor()->setFocus();
                    QTest::keyClicks(field->editor(), u"1"_s);
                    QTest::keyClick(field->editor(), Qt::Key_Escape);
                    preenche(*field);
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
