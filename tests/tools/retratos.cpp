// retratos FOLDER WIDTHxHEIGHT [CREDIT ...]
//
// Saves a picture of every ficha of each kind of document, its lists with rows in them, in a window of so many pixels.
// Ask for it after a change of the forms' look, and look at the pictures, also with QT_SCALE_FACTOR=1.5.

#include "support/Banco.h"

#include "../document/NovoDocumentoValido.h"
#include "app/MDIZUNKELTA.h"
#include "framework/forms/FichaForm.h"
#include "platform/forms/Grid.h"
#include "platform/forms/Style.h"
#include "program/program.h"

namespace {

const QString Nome = u"Comércio e Transportes São José dos Campos Ltda"_s;

// What a field could hold, in the first row as long as it can be.
QVariant exemplo(Field &campo, int linha)
{
    // The field itself translates an entry into its code, so the entry is selected for a moment
    // and the old one put back. Row 0 takes the longest text, the others the entry with their own
    // number, or the first if there are not so many.
    if (auto *combo = qobject_cast<QComboBox *>(campo.editor())) {
        int chosen = 0;
        for (int i = 0; i < combo->count(); ++i)
            if (linha == 0 ? combo->itemText(i).size() > combo->itemText(chosen).size() : i == linha)
                chosen = i;
        const int before = combo->currentIndex();
        combo->setCurrentIndex(chosen);
        const QVariant code = campo.value();
        combo->setCurrentIndex(before);
        return code;
    }
    if (qobject_cast<NumberField *>(&campo))
        return linha == 0 ? 1234567.89 : 1234.56 * linha;
    if (const auto *masked = qobject_cast<MaskField *>(&campo)) {
        // What follows the semicolon in a Qt input mask is the blank character, not a place to
        // fill.
        const QString mask = masked->mask().section(u';', 0, 0);
        if (mask == u"99\\/99\\/9999")
            return u"31122019"_s;
        const auto taken = [](QChar c) { return c.isDigit() || c == u'&'; };
        // As many digits as the mask has places: 14 places give "11222333000181". Digits and "&"
        // count as places, separators do not.
        return u"11222333000181112223330001811122"_s.left(std::count_if(mask.begin(), mask.end(), taken));
    }
    if (qobject_cast<TextField *>(&campo))
        return Nome;
    return 1;
}

// Fills the empty list of a ficha, whatever its rules say.
bool enche(const FichaForm &form)
{
    const Recordset &rows = form.dados().rows();
    const Recordset::Source &source = rows.source();
    // Without a list or a table there is nothing to fill, and rows that exist already are left as
    // they are.
    if (!form.findChild<Grid *>() || source.table.isEmpty() || !rows.isEmpty())
        return false;
    for (int row = 0; row < 3; ++row) {
        QVariantMap values = {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}};
        // First a value guessed from each column's kind or name, since a list can show columns
        // that have no field in the form. The fields' own examples come next and replace these,
        // except for the row number N.
        for (const Column &column : gBancoDados.columns(source.table)) {
            const QString name = QString::fromLatin1(column.name);
            if (name == u"N")
                values[name] = row + 1;
            else if (column.kind == Column::Currency)
                values[name] = row == 0 ? 1234567.89 : 1234.56 * row;
            else if (name.startsWith(u"No_"))
                values[name] = Nome.left(column.size > 0 ? column.size : 60);
            else if (name.startsWith(u"In_Ano_Mes_"))
                values[name] = u"201912"_s;
        }
        for (Field *field : form.campos())
            if (rows.has(field->column()) && field->column() != "N")
                values[QString::fromLatin1(field->column())] = exemplo(*field, row);
        // Those that all rows of the list have in common
        const QStringList conditions = source.where.split(u" AND "_s);
        // Set last, so that nothing above can take a row out of the list's own selection.
        // Condition and value are matched by position: "In_Mes = ?" with the value "05" sets
        // In_Mes to "05".
        for (int i = 0; i < conditions.size() && i < source.values.size(); ++i)
            if (conditions[i].endsWith(u" = ?"))
                values[conditions[i].section(u' ', 0, 0)] = source.values[i];
        Insere(source.table, values);
    }
    // Tells the caller that the form on screen is out of date.
    return true;
}

// Tells what does not fit the window: a form, or the amounts of a list.
void confere(const QString &ficha, const FichaForm &form)
{
    if (form.width() > form.parentWidget()->width())
        qInfo("%s: %d pixels too wide", qPrintable(ficha), form.width() - form.parentWidget()->width());
    // A column counts as cut off when its right edge lies beyond the visible part: position 900
    // and width 150 do not fit in 1000 pixels. Texts may run out of view; right-aligned columns,
    // the amounts, are reported by the tool tip of their header.
    for (const Grid *grid : form.findChildren<Grid *>()) {
        const QTableView &view = *grid->view();
        for (int i = 0; i < view.model()->columnCount(); ++i)
            if (view.columnViewportPosition(i) + view.columnWidth(i) > view.viewport()->width()
                && view.model()->headerData(i, Qt::Horizontal, Qt::TextAlignmentRole).toInt() & Qt::AlignRight)
                qInfo("%s: %s", qPrintable(ficha),
                      qPrintable(view.model()->headerData(i, Qt::Horizontal, Qt::ToolTipRole).toString()));
    }
}

} // namespace

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    const QString size = arguments.value(2);
    if (!size.contains(u'x'))
        qFatal("retratos FOLDER WIDTHxHEIGHT [CREDIT ...]");
    QDir().mkpath(arguments[1]);
    applyStyle(application);
    Banco banco;
    // Ficha and document type, without contributor and credit: a ficha is pictured once for each
    // type, in the first document that can show it.
    QSet<QString> seen;
    // Contributor and document
    for (const QString &kind : {u"01_03"_s, u"01_01"_s, u"01_02"_s, u"01_04"_s, u"02_02"_s, u"03_02"_s, u"03_04"_s})
        for (const Opcao &credit : OpcoesTipoCredito(kind.right(2), kind.left(2)))
            for (const QString &origin : {u"02"_s, u"01"_s}) {
                if (arguments.size() > 3 && !arguments.contains(credit.codigo))
                    continue;
                // Nobody is there to click, so answers are laid ready for message boxes that come
                // up while the document is made.
                for (int box = 0; box < 4; ++box)
                    MessageBox::setNextAnswer(MessageBox::Ok);
                const qint64 id = Grava_Novo_Documento(NovoDocumentoValido(
                    kind.left(2), kind.right(2), credit.codigo, origin));
                // No document came of this combination, so there is nothing to picture.
                if (id == 0)
                    continue;
                MDIZUNKELTA window({Formas(), Comandos(), AoAbrirDocumento});
                // The size is asked for in real pixels, while Qt resizes in logical ones: 1200x800
                // at a scale of 1.5 becomes 800x533.
                window.resize(QSize(size.section(u'x', 0, 0).toInt(), size.section(u'x', 1).toInt())
                              / window.devicePixelRatio());
                window.show();
                window.ExibeDocumentoAberto({id});
                for (const QString &ficha : FichasDocumento()) {
                    const QString shown = ficha + kind.right(2);
                    // A ficha that cannot be reached is not marked as seen, so that a later
                    // document may still show it.
                    if (seen.contains(shown) || !window.vaiPara({gDeclaracao.Id_Declaracao, ficha}))
                        continue;
                    seen.insert(shown);
                    // The rows went straight into the database, so the document is opened again at
                    // the same ficha to load them.
                    if (window.formAberto() && enche(*window.formAberto()))
                        window.ExibeDocumentoAberto({id, ficha});
                    // Lets pending layout and painting finish; measures and picture would
                    // otherwise show an earlier state.
                    QApplication::processEvents();
                    if (window.formAberto())
                        confere(ficha, *window.formAberto());
                    window.grab().save(u"%1/%2_%3_%4.png"_s.arg(arguments[1], ficha, kind, credit.codigo));
                }
            }
    return 0;
}
