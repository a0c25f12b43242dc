// In every list only what is typed changes: rows are begun, filled in, altered, given up and looked at, at random and
// by keys and clicks. Each run takes a fixed choice of lists and acts. To try more:
//
//     SEMENTES=20 tests/test_atos                  all lists of all documents, each with the acts of 20 seeds
//     SEMENTES=20 tests/test_atos acts:055         one of them
//     SEMENTES=20 TRACO=file tests/test_atos       also writes what was done and stored
//
// Whoever reworks a part that the forms share has the build before write such a file, too, and compares both by diff.
#include "support/Acaso.h"
#include "support/Uso.h"

#include "../document/NovoDocumentoValido.h"
#include "app/navegacao.h"
#include "entry/GradeDetalhe.h"
#include "entry/colunas_derivadas.h"
#include "framework/dicionario.h"

#include <QComboBox>
#include <QPushButton>
#include <QTableView>

// Columns, or what stands in the fields, by name; rows by key
using Linha = QMap<QString, QString>;
using Linhas = QMap<qint64, Linha>;

class TestAtos : public QObject {
    Q_OBJECT
    Banco m_banco;
    const int m_seeds = qEnvironmentVariableIntValue("SEMENTES");
    QFile m_trace{qEnvironmentVariable("TRACO")};
    Acaso m_chance;
    QString m_acts;                 // since the list was opened
    QSet<QString> m_typed;          // columns, since the row was begun
    QSet<QString> m_answers;        // all that can be typed
    QMap<QString, QString> m_faults;        // and the shortest way to each

    // To whatever the next act tells or asks
    static void answer()
    {
        while (MessageBox::waitingAnswers() < 20)
            MessageBox::setNextAnswer(MessageBox::Ok);
    }
    static void click(QWidget &target)
    {
        answer();
        QTest::mouseClick(target.window()->windowHandle(), Qt::LeftButton, {},
                          target.mapTo(target.window(), target.rect().center()));
    }
    // False when the list has no such button, or it is closed.
    bool press(const FichaForm &form, const char *name)
    {
        auto *button = form.findChild<QPushButton *>(QLatin1String(name));
        if (!button || !button->isEnabled() || !button->isVisible())
            return false;
        m_acts += (form.estado() == FichaForm::Grade ? u"\n    ["_s : u" ["_s) + QLatin1String(name).sliced(3) + u']';
        click(*button);
        return true;
    }

    // The fields of a row, without those of the row above and of the whole list
    static QList<Field *> fields(const FichaForm &form)
    {
        QList<Field *> fields = form.campos();
        fields.removeIf([&](const Field *field) { return !form.painel(u"Picture3"_s).isAncestorOf(field); });
        return fields;
    }

    void type(Field &field)
    {
        QWidget *editor = field.editor();
        if (!field.isEditable() || !field.isVisible())
            return;
        auto *combo = qobject_cast<QComboBox *>(editor);
        // A click opens the list of a combo, which takes the keys then.
        if (FocusGuard::focusedField() == &field)
            field.selectAll();
        else if (!combo || m_chance.menorQue(2))
            click(*editor);
        else if (FocusGuard::commit())
            editor->setFocus();
        if (FocusGuard::focusedField() != &field)
            return;         // the one before it refuses
        const auto focus = [&] {
            const QWidget *list = QApplication::activePopupWidget();
            return list && list->focusWidget() ? list->focusWidget() : editor;
        };
        QString typed;
        if (combo) {
            if (combo->count() > 0 && m_chance.menorQue(3))
                typed = searchKey(combo->itemText(m_chance.menorQue(combo->count())).section(u' ', 0, 0));
            else
                QTest::keyClick(focus(), Qt::Key_Down);
        } else if (!qobject_cast<QAbstractButton *>(editor)) {
            typed = m_chance.valor(field).toString();
            if (qobject_cast<NumberField *>(&field))
                typed.replace(u'.', u',');
            QTest::keyClick(editor, Qt::Key_Delete);
        }
        QTest::keyClicks(focus(), typed);
        QTest::keyClick(focus(), m_chance.menorQue(2) ? Qt::Key_Tab : Qt::Key_Return);
        if (FocusGuard::focusedField() == &field) {     // which refuses it
            typed += u'!';
            QTest::keyClick(editor, Qt::Key_Delete);
            QTest::keyClick(editor, Qt::Key_Tab);
        }
        m_acts += u' ' + field.objectName() + u'=' + typed;
        m_typed.insert(QString::fromLatin1(field.column()));
    }

    // Presses Ok, with other values where the row is refused; false when none of so many will do.
    bool store(const FichaForm &form, int tries, const std::function<void(Field &)> &fill)
    {
        const QList<Field *> all = fields(form);
        for (; tries > 0 && press(form, "cmdOk") && form.estado() != FichaForm::Grade; --tries) {
            Field *refused = FocusGuard::focusedField();
            fill(refused && m_chance.menorQue(6) ? *refused : *all[m_chance.menorQue(int(all.size()))]);
        }
        return form.estado() == FichaForm::Grade;
    }

    static Linha columns(const QString &table, const Row &row)
    {
        Linha columns;
        for (const Column &column : gBancoDados.columns(table))
            if (column.name != "Id_Sequencia" && column.name != "Id_Debito")
                columns[QString::fromLatin1(column.name)] = row.text(column.name);
        return columns;
    }
    static Linhas rows(const QString &table)
    {
        Linhas rows;
        for (Query row(u"SELECT rowid AS Chave, * FROM %1 WHERE Id_Declaracao = ?"_s.arg(table),
                       {gDeclaracao.Id_Declaracao}); row.next();)
            rows[row.integer("Chave")] = columns(table, row);
        return rows;
    }
    static void put(const QString &table, const QList<Linha> &rows)
    {
        gBancoDados.execute(u"DELETE FROM %1 WHERE Id_Declaracao = ?"_s.arg(table), {gDeclaracao.Id_Declaracao});
        for (const Linha &row : rows) {
            QVariantMap values;
            for (auto column = row.cbegin(); column != row.cend(); ++column)
                values[column.key()] = *column;
            Insere(table, values);
        }
    }

    // What the user sees of the row
    static Linha shown(const FichaForm &form)
    {
        Linha shown;
        for (const Field *field : fields(form)) {
            const auto *combo = qobject_cast<const QComboBox *>(field->editor());
            shown[field->objectName()] = !field->isVisibleTo(&form) ? u"-"_s
                : !field->isEditable() ? u"%1: %2 (closed)"_s.arg(field->label(), field->text())
                : u"%1: %2 (of %3)"_s.arg(field->label(), field->text()).arg(combo ? combo->count() : 0);
        }
        return shown;
    }
    static Linha list(const GradeDetalhe &form)
    {
        Linha cells = shown(form);
        const QAbstractItemModel &model = *form.grade().view()->model();
        for (int row = 0; row < model.rowCount(); ++row)
            for (int column = 0; column < model.columnCount(); ++column)
                cells[u"%1/%2"_s.arg(row).arg(column)] = form.grade().cellText(row, column);
        return cells;
    }

    void expect(const QString &what, const Linha &before, const Linha &after, const QSet<QString> &but = {})
    {
        QStringList names, found;
        for (auto value = before.cbegin(); value != before.cend(); ++value)
            if (after.value(value.key()) != *value && !but.contains(value.key())) {
                names.append(value.key());
                found.append(u"%1 \"%2\" -> \"%3\""_s.arg(value.key(), *value, after.value(value.key())));
            }
        if (found.isEmpty())
            return;
        QString &fault = m_faults[what + names.join(u' ')];
        const QString told = u"%1: %2, after %3"_s.arg(what, found.join(u", "_s), m_acts);
        if (fault.isEmpty() || fault.size() > told.size())
            fault = told;
    }
    // The fields against the row that they show
    void look(const GradeDetalhe &form, const Linhas &stored)
    {
        const Linha row = stored.value(form.dados().rows().key());
        Linha wanted, found;
        for (const Field *field : fields(form)) {
            const QString column = QString::fromLatin1(field->column()), value = field->value().toString().trimmed();
            // Nothing may be stored as zeros.
            if (field->isVisibleTo(&form) && row.contains(column) && !SoZeros(value + row[column])
                && !(value.toDouble() && value.toDouble() == row[column].toDouble())) {
                wanted[column] = row[column];
                found[column] = value;
            }
        }
        expect(u"shown row"_s, wanted, found);
    }

    // After Ok what nobody types may follow from the other rows.
    void compare(const Linhas &before, const Linhas &after, bool ok = false, qint64 altered = 0)
    {
        for (auto row = before.cbegin(); row != before.cend(); ++row) {
            const QStringList columns = row->keys();
            QSet<QString> free = ok ? QSet(columns.begin(), columns.end()) - m_answers : QSet<QString>();
            if (ok && row.key() == altered)
                free += m_typed;
            expect(!ok ? u"stored row"_s : row.key() == altered ? u"altered row"_s : u"another row"_s, *row,
                   after.value(row.key()), free);
        }
    }

    // Rows that the empty list takes, or at least the form, each typed in a form that has shown no other. "First" gets
    // what a new row begins with.
    QList<Linha> fill(const QString &ficha, Linha &first)
    {
        const QString table = RetornaTabelaFicha(ficha);
        QList<Linha> made;
        for (int row = 0; row < 3; ++row) {
            m_chance = Acaso(u"%1 %2"_s.arg(ficha).arg(row));
            const Uso window = Uso::abre(ficha);
            const auto &form = window.janela<FichaForm>();
            if (!press(form, "cmdIncluir") || form.estado() == FichaForm::Grade)
                break;
            first = shown(form);
            const auto fillIn = [this](Field &field) {
                if (field.isEditable())
                    m_answers.insert(QString::fromLatin1(field.column()));
                m_chance.preenche(field);
            };
            for (Field *field : fields(form))
                fillIn(*field);
            if (store(form, 60, fillIn)) {
                made.append(rows(table).first());
                put(table, {});
                continue;
            }
            made.append(columns(table, form.dados().rows()));
            DerivaColunas(table, form.dados().rows(), [&](const QByteArray &column, const QString &text) {
                made.last()[QString::fromLatin1(column)] = text;
            });
        }
        // A year that is not offered any more, since the date of transmission went back
        if (table == u"DEBITO" && !made.isEmpty())
            made.first()[u"In_Ano_Apuracao"_s] = u"2022"_s;
        put(table, made);
        return made;
    }

    // As the navigation does; tells why the ficha does not open.
    static QString prepare(const QString &ficha)
    {
        for (const BotaoNavegacao &folder : CarregaDadosTreeView())
            for (const ItemNavegacao &item : folder.itens)
                if (item.ficha == ficha)
                    return PreparaFicha(item);
        return {};
    }

    // Looks at some rows, or begins or alters one and stores it or gives it up. "Stored" has the rows before and after.
    void act(const GradeDetalhe &form, const Linha &first, Linhas &stored)
    {
        const QString table = form.dados().rows().source().table;
        const int kind = m_chance.menorQue(6);
        if (kind < 2) {
            QTableView *view = form.grade().view();
            view->setFocus();
            for (int i = m_chance.menorQue(3); i >= 0; --i) {
                const bool down = m_chance.menorQue(3) > 0;
                m_acts += down ? u" ↓"_s : u" ↑"_s;
                QTest::keyClick(view, down ? Qt::Key_Down : Qt::Key_Up);
                look(form, stored);
            }
            return compare(stored, rows(table));
        }
        m_typed.clear();
        const qint64 key = form.dados().rows().key();
        const bool altered = kind >= 4 && press(form, "cmdAlterar");
        if (!altered)
            press(form, "cmdIncluir");
        if (form.estado() == FichaForm::Grade)
            return;
        if (altered) {
            look(form, stored);
            expect(u"opened row"_s, stored[key], columns(table, form.dados().rows()));
        } else {
            expect(u"new row"_s, first, shown(form));
        }
        for (Field *field : fields(form))
            if (m_chance.menorQue(3))
                type(*field);
        const bool ok = kind % 2 && store(form, 20, [this](Field &field) { type(field); });
        if (!ok)
            press(form, "cmdCancelar");
        const Linhas now = rows(table);
        compare(stored, now, ok, altered ? key : 0);
        stored = now;
        look(form, stored);
    }

private slots:
    void acts_data()
    {
        // Beside the debits one list of each kind
        constexpr const char *chosen = "002A 011 015 029 107 110 113 117 129";
        QTest::addColumn<QStringList>("documento");
        QSet<QString> seen;
        const auto add = [&](const QString &ficha, const QStringList &document) {
            const QString table = RetornaTabelaFicha(ficha);
            // Those that only sum up want rows of the form above them.
            if (seen.contains(ficha) || table.isEmpty() || Contem("177 184 191 198", ficha)
                || !(m_seeds || DicionarioFicha(ficha).Nu_Pasta == 3 || Contem(chosen, ficha)))
                return;
            seen.insert(ficha);
            QTest::newRow(qPrintable(ficha)) << document;
        };
        for (const char *kind : {"01 03", "01 01", "01 02", "01 04", "02 02", "02 03", "03 02", "03 04"}) {
            const QStringList part = QString::fromLatin1(kind).split(u' ');
            for (const Opcao &credit : OpcoesTipoCredito(part[1], part[0]))
                for (const QString &origin : {u"02"_s, u"01"_s}) {
                    answer();
                    const QStringList document = part + QStringList{credit.codigo, origin};
                    if (CarregaDocumento(Grava_Novo_Documento(
                            NovoDocumentoValido(document[0], document[1], document[2], document[3]))))
                        for (const QString &ficha : FichasDocumento())
                            add(ficha, document);
                }
        }
        for (Query row(u"SELECT DISTINCT Nu_Ficha FROM CB_PERFIL_FICHAS ORDER BY 1"_s); row.next();)
            add(row.text("Nu_Ficha"), {});
    }
    void acts()
    {
        QFETCH(QStringList, documento);
        const QString ficha = QString::fromLatin1(QTest::currentDataTag()), table = RetornaTabelaFicha(ficha);
        answer();
        if (documento.isEmpty())
            DocumentoComFicha(ficha);
        else
            QVERIFY(CarregaDocumento(Grava_Novo_Documento(
                NovoDocumentoValido(documento[0], documento[1], documento[2], documento[3]))));
        Linha first;
        if (const QString parent = FichaAcima(ficha); !parent.isEmpty()) {
            prepare(parent);
            fill(parent, first);
        }
        if (const QString closed = prepare(ficha); !closed.isEmpty())
            QSKIP(qPrintable(closed));
        m_answers.clear();
        m_faults.clear();
        const QList<Linha> made = fill(ficha, first);
        if (made.isEmpty() && m_seeds)
            QSKIP("takes no rows");
        QVERIFY(made.size() > 1);
        for (int seed = 1; seed <= std::max(1, m_seeds); ++seed) {
            put(table, made);
            gLinhasEscolhidas.remove(ficha);
            m_acts = u"seed %1:"_s.arg(seed);
            const Uso window = Uso::abre(ficha);
            const auto &form = window.janela<GradeDetalhe>();
            Linhas stored = rows(table);
            for (int i = 0; i < 10; ++i) {
                m_chance = Acaso(u"%1 %2 %3"_s.arg(ficha).arg(seed).arg(i));
                act(form, first, stored);
            }
            const Linha seen = list(form);      // which row that is follows from the last list opened
            expect(u"list opened anew"_s, list(Uso::abre(ficha).janela<GradeDetalhe>()), seen);
            if (m_trace.isOpen() || (!m_trace.fileName().isEmpty() && m_trace.open(QIODevice::WriteOnly))) {
                QStringList text = {ficha + u' ' + m_acts};
                for (const Linha &row : stored)
                    for (auto column = row.cbegin(); column != row.cend(); ++column)
                        if (!column.key().startsWith(u"Id_"))
                            text.append(column.key() + u'=' + *column);
                m_trace.write(text.join(u'\n').toUtf8() + '\n');
            }
        }
        for (const QString &fault : m_faults)
            qInfo("%s, %s", qPrintable(ficha), qPrintable(fault));
        QCOMPARE(m_faults.size(), 0);
    }
};

QTEST_MAIN(TestAtos)
#include "test_atos.moc"
