/*
 * Fills documents with random rows, has them verified and checks that the main window, led to each
 * new kind of issue, ends on something that mends it. The test saves a document, loads it, has
 * enche add rows, runs VerificaPendencias and then reads ERRO_PENDENCIA; enche must come after the
 * loading, since it asks the open document for its fichas and type of credit. Values flow from um
 * through valor and insere into the tables. After each move falta judges the window, and its
 * complaints are gathered for one report at the end.
 */
#include "../document/NovoDocumentoValido.h"
#include "support/Banco.h"

#include "app/MDIZUNKELTA.h"
#include "app/navegacao.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/formulas.h"
#include "framework/forms/FichaForm.h"
#include "framework/regras.h"
#include "platform/forms/FocusGuard.h"
#include "program/program.h"
#include "verification/pendencias.h"
#include "verification/verificacao.h"

#include <QRandomGenerator>

// From the list of issues to the field that mends each: documents of every kind are filled with random rows and
// verified, and the main window is led to each kind of issue that they have. The environment variable DOCUMENTOS tries
// more of them.
class TestDestinos : public QObject {
    Q_OBJECT
    Banco m_banco;
    FocusGuard m_guard;
    // The fixed seed repeats the same draws from run to run. The data rows share the generator, so
    // a row run alone may draw other values than in a full run, and a draw added anywhere shifts
    // those after it.
    QRandomGenerator m_chance{1};

    // Draws one entry of a list parted by spaces. A leading space adds an empty entry, as " 1 12"
    // splits into "", "1" and "12", and an entry written twice is drawn twice as often.
    QString um(const char *values)
    {
        const QStringList all = QString::fromLatin1(values).split(u' ');
        return all[m_chance.bounded(all.size())];
    }

    // The first test that fits decides, so the narrow prefixes must stay above the broad ones:
    // below the general In_, a month could come out as 1101.
    QVariant valor(const Column &column)
    {
        const QString name = QString::fromLatin1(column.name);
        const auto begins = [&](const char *start) {
            return name.startsWith(QLatin1String(start), Qt::CaseInsensitive);
        };
        if (begins("Va_"))
            return um("0 0 0.01 100 1234.56 99999999").toDouble();
        // Read as day, month and year, 31022019 is a 31 February, so a date that does not exist is
        // drawn along with real ones and an empty one.
        if (begins("Da_"))
            return um(" 31022019 15042005 15052013 15062018 15062019 28022022");
        if (begins("In_Ano") || begins("In_Exercicio"))
            return um("2005 2013 2018 2019 2022");
        if (begins("In_Decendio") || begins("In_Trimestre"))
            return um("0 1 2 3");
        if (begins("In_Mes"))
            return um("00 04 05 06 12 13");
        if (name.contains(u"CNPJ") || name.contains(u"CPF"))
            return um(" 11222333000181 33000167000101 11111111111111 52998224725");
        if (begins("Co_") || begins("In_"))
            return um("0 1 2 3 00 01 02 03 04 08 1101 2362 5706");
        return um(" 1 12 123456 Padaria");
    }

    // A row of a table with random values beside the given ones
    qint64 insere(const QString &tabela, QVariantMap valores)
    {
        // Id_ columns are set only when the caller gives them. Text is cut to the size of its
        // column, so 1101 enters a column of size 2 as "11"; amounts are exempt, as losing digits
        // would change them.
        for (const Column &column : gBancoDados.columns(tabela))
            if (const QString name = QString::fromLatin1(column.name);
                !name.startsWith(u"Id_") && !valores.contains(name))
                valores[name] = column.size > 0 && !name.startsWith(u"Va_") ? valor(column).toString().left(column.size)
                                                                           : valor(column);
        return Insere(tabela, valores);
    }

    // Gives the open document zero to two rows in each table that has none yet, and new amounts in
    // those that already hold some. Several fichas may share a table, which is then filled for the
    // first of them alone.
    void enche(qint64 id)
    {
        QSet<QString> filled = {QString(), u"DECLARACAO"_s, u"DEBITO"_s, u"DEBITO_COMPENSADO"_s};
        // The row to which the rows of a child ficha are tied. Each insertion overwrites the entry
        // and the rows are counted down, so of two rows, N = 2 and then N = 1, the one kept has N
        // = 1.
        QHash<QString, qint64> first;
        for (const QString &ficha : FichasDocumento()) {
            const QString table = RetornaTabelaFicha(ficha), parent = DicionarioFicha(ficha).Nu_Ficha_Pai;
            // One ficha only tells why it takes no rows.
            if (filled.contains(table) || DicionarioFicha(ficha).Nome_Form_No == u"frmReintegra_DSECE")
                continue;
            filled.insert(table);
            const QVariantList document = {id};
            if (table == RetornaTabelaCredito() || ExisteRegistro(table, u"Id_Declaracao = ?"_s, document)) {
                // Rows that exist keep their keys and codes; only their amounts are drawn anew,
                // one value per column for all rows of the document.
                for (const Column &column : gBancoDados.columns(table))
                    if (column.name.startsWith("Va_") && column.name != "Va_Percentual_Sucedida")
                        gBancoDados.execute(u"UPDATE %1 SET %2 = ? WHERE Id_Declaracao = ?"_s
                                                .arg(table, QString::fromLatin1(column.name)), {valor(column), id});
                continue;
            }
            for (int row = m_chance.bounded(3); row > 0; --row) {
                QVariantMap values = {{u"Id_Declaracao"_s, id}};
                if (gBancoDados.table(table)->names.find("N") >= 0)
                    values[u"N"_s] = row;
                if (gBancoDados.table(table)->names.find("Co_Tipo_Credito") >= 0)
                    values[u"Co_Tipo_Credito"_s] = gDeclaracao.Co_Tipo_Credito.texto();
                if (!parent.isEmpty()) {
                    // Without a parent row there is nothing to point at, so the child stays empty.
                    // This also happens when the parent comes later in the list or had its rows
                    // before enche ran.
                    if (!first.contains(parent))
                        break;
                    values[u"Id_Sequencia_PAI"_s] = first[parent];
                }
                first[ficha] = insere(table, values);
            }
        }
        // Debits were kept out of the loop above because their group must match a ficha of this
        // document. Group 13 is in two of the lists, so it can be drawn twice.
        if (gDeclaracao.declaracaoCompensacao())
            for (const QString &group : {um("01 02 03 04 05 06"), um("07 08 09 10 13"), um("13 14 15 18 22")})
                if (FichasDocumento().contains(FichaDoGrupo(group)))
                    insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, id}, {u"In_Grupo_Tributo"_s, group},
                                         {u"Co_Receita"_s, um("236201 208901 298506 00")}});
    }

    // What is wrong with the place to which an issue has led; empty when nothing is
    static QString falta(const MDIZUNKELTA &window, const LugarNoDocumento &place)
    {
        const FichaForm *form = window.formAberto();
        if (!form)
            return u"opens no form"_s;
        const Field *focused = FocusGuard::focusedField();
        const QString found = focused ? u"leads to "_s + focused->objectName() : u"leads to no field"_s;
        if (place.campo.isEmpty())
            return focused ? found + u", though its rule says SemCampo"_s : QString();
        // A ficha missing from the map gives 0, which below means that no row is to be chosen.
        const qint64 row = place.linhas.value(place.ficha);
        if (place.campo == QLatin1String(NovaLinha.nome))
            return qobject_cast<QPushButton *>(window.focusWidget()) ? QString() : found + u", not to a new row"_s;
        if (gFicha != place.ficha)
            return {};          // where the amount comes from
        // The place may name several fields parted by spaces, and one match is enough. A name fits
        // by column in either case, by exact object name, or when PrimeiraParcela leads from it to
        // the field's column.
        const auto named = [&](const Field &field) {
            return std::ranges::any_of(place.campo.split(u' '), [&](const QString &name) {
                return !name.compare(QLatin1String(field.column()), Qt::CaseInsensitive) || name == field.objectName()
                    || PrimeiraParcela(form->dados().rows().source().table, name.toLatin1()) == field.column();
            });
        };
        // A row that cannot be altered, or its key, is chosen in the list: it is deleted and entered anew.
        const bool chosen = !focused && row && form->estado() == FichaForm::Grade
            && std::ranges::any_of(form->campos(), [&](const Field *field) { return named(*field); });
        // Having the right name is not enough for a focused field: it must also be editable, or
        // the user could not mend anything there.
        return chosen || (focused && focused->isEditable() && named(*focused)) ? QString()
                                                                              : found + u", not to "_s + place.campo;
    }

private slots:
    void everyIssueEndsWhereItIsMended_data()
    {
        QTest::addColumn<QString>("contribuinte");
        QTest::addColumn<QString>("documento");
        for (const char *kind : {"01 01", "01 02", "01 03", "01 04", "02 02", "03 02", "03 04"})
            QTest::newRow(kind) << QString::fromLatin1(kind).left(2) << QString::fromLatin1(kind).right(2);
    }
    void everyIssueEndsWhereItIsMended()
    {
        QFETCH(QString, contribuinte);
        QFETCH(QString, documento);
        // Unset or not a number, the variable reads as 0 and one round is made. With DOCUMENTOS=5
        // each type of credit gets 20 documents.
        const int rounds = std::max(1, qEnvironmentVariableIntValue("DOCUMENTOS"));
        MDIZUNKELTA window({Formas(), Comandos(), AoAbrirDocumento});
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QSet<QString> seen;
        QStringList faults;
        // The remainder of kind by 4 picks the variant: 1 passes through InformaDocumento, 2 is
        // turned into a rectifying document after it is saved, 3 takes "01" instead of "02" as
        // last argument, and 0 stays plain.
        for (const Opcao &credit : OpcoesTipoCredito(documento, contribuinte))
            for (int kind = 0; kind < 4 * rounds; ++kind) {
                TipoNovoDocumento inputs =
                    NovoDocumentoValido(contribuinte, documento, credit.codigo, kind % 4 == 3 ? u"01"_s : u"02"_s);
                if (kind % 4 == 1)
                    InformaDocumento(inputs, u"150519"_s, 3);
                // Tops up the answers to eight before each document, since those used by the one
                // before are gone.
                while (MessageBox::waitingAnswers() < 8)
                    MessageBox::setNextAnswer(MessageBox::Ok);
                // Inputs that the check refuses are not saved; the id stays 0 and the variant is
                // skipped without counting as a fault.
                const qint64 id = Critica_Novo_Documento(inputs) ? 0 : Grava_Novo_Documento(inputs);
                MessageBox::takeShown();
                if (!id)
                    continue;
                // Written before CarregaDocumento, so that the document is loaded with the change
                // already in its row.
                if (kind % 4 == 2)
                    gBancoDados.execute(u"UPDATE DECLARACAO SET In_Retificadora = 1, Nu_KELTA_Retificado = ? "
                                        "WHERE Id_Declaracao = ?"_s,
                        {NumeroDocumentoEntregue(inputs.Nu_CPF_CNPJ, u"150612"_s, documento.toInt(),
                                                 credit.codigo.toInt()), id});
                QVERIFY(CarregaDocumento(id));
                enche(id);
                (void)VerificaPendencias();
                std::vector<std::pair<QString, LugarNoDocumento>> places;
                for (Query issue(u"SELECT * FROM ERRO_PENDENCIA WHERE Nu_Ficha <> ''"_s); issue.next();) {
                    const QString code = issue.text("Nu_Mensagem"), other = issue.text("Nu_Ficha_Campo"),
                        ficha = other.isEmpty() ? issue.text("Nu_Ficha") : other;
                    // The same message on the same field and ficha is tried once per data row of
                    // the test, whatever the document or credit, which keeps many rounds
                    // affordable.
                    const QString what = code + issue.text("No_Campo") + issue.text("Nu_Ficha");
                    if (seen.contains(what))
                        continue;
                    seen.insert(what);
                    places.push_back({code, {id, ficha, issue.text("Co_Periodo"),
                                             {{DicionarioFicha(ficha).Nu_Ficha_Pai, issue.integer("Id_Linha_Pai")},
                                              {ficha, issue.integer("Id_Linha")}}, issue.text("No_Campo")}});
                }
                // The places were collected first, so the query has ended before the window starts
                // to move. The document is shown anew for each place.
                for (const auto &[code, place] : places) {
                    window.ExibeDocumentoAberto({id});
                    window.vaiPara(place);
                    if (const QString fault = falta(window, place); !fault.isEmpty())
                        faults.append(u"%1, ficha %2, credit %3: %4"_s.arg(code, place.ficha, credit.codigo, fault));
                    // A form left in the middle of an entry would carry it over to the next place,
                    // so it is cancelled first.
                    if (window.formAberto() && window.formAberto()->estado() != FichaForm::Grade)
                        window.formAberto()->findChild<QPushButton *>(u"cmdCancelar"_s)->click();
                }
                window.ExibeDocumentoAberto({});
            }
        QVERIFY2(faults.isEmpty(), qPrintable(faults.join(u'\n')
            + u"\nName in the rule the field that mends it, or SemCampo where there is none. Of an amount that its "
              "ficha only shows, the \"origens\" of the form tell where it is entered."_s));
        qInfo("%lld issues", qlonglong(seen.size()));
    }
};

QTEST_MAIN(TestDestinos)
#include "test_destinos.moc"
