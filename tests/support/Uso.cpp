/*
 * Drives a form through simulated keys and clicks, so that its own event handling runs as it does
 * for a user. The constructors first wait until the window is active, since focus and selection
 * depend on that; the other methods then find a field or button by name and act on it. Whatever a
 * user could not do, such as typing into a disabled field, ends the program with qFatal instead of
 * being passed over.
 */
#include "Uso.h"

#include "framework/dicionario.h"
#include "program/program.h"

#include <QAbstractButton>
#include <QComboBox>

Uso Uso::abre(const QString &ficha)
{
    // Set before the form is made, so that its constructor already finds the ficha.
    gFicha = ficha;
    const QString name = DicionarioFicha(ficha).Nome_Form_No;
    for (const FormaPorNome &form : Formas())
        if (name == QLatin1String(form.nome))
            return Uso(form.cria(nullptr));
    qFatal("%s has no form", qPrintable(name));
}

// Takes ownership of the window, shared among copies. m_guard is declared first and so outlives
// the window.
Uso::Uso(QWidget *janela) : m_guard(new FocusGuard), m_window(janela)
{
    janela->resize(1200, 800);
    janela->show();
    janela->activateWindow();
    if (!QTest::qWaitForWindowActive(janela))
        qFatal("the window does not become active");
    if (auto *form = qobject_cast<FichaForm *>(janela))
        form->comeca();
}

// The empty deleter leaves the window to its owner.
Uso::Uso(QWidget &janela) : m_guard(new FocusGuard), m_window(&janela, [](QWidget *) {})
{
    // A field in a window that is not active selects nothing.
    janela.window()->activateWindow();
    if (!QTest::qWaitForWindowActive(janela.window()))
        qFatal("the window does not become active");
}

Field &Uso::campo(const QString &nome) const
{
    for (Field *field : m_window->findChildren<Field *>())
        if (field->objectName().compare(nome, Qt::CaseInsensitive) == 0)
            return *field;
    qFatal("no field %s", qPrintable(nome));
}

// A click opens the list of a combo, which takes the keys then.
static QWidget *keysOf(QWidget *editor)
{
    const QWidget *list = QApplication::activePopupWidget();
    return list && list->focusWidget() ? list->focusWidget() : editor;
}

Uso &Uso::tecla(const QString &campo, const QString &texto)
{
    QWidget *editor = this->campo(campo).editor();
    if (!editor->isEnabled() || !editor->isVisible())
        qFatal("%s is not open for typing", qPrintable(campo));
    // A second click would only place the cursor in what is selected.
    if (!editor->hasFocus())
        QTest::mouseClick(editor->window()->windowHandle(), Qt::LeftButton, {},
                          editor->mapTo(editor->window(), editor->rect().center()));
    // Looked up after the click, which may have opened a list.
    QTest::keyClicks(keysOf(editor), texto);
    return *this;
}

Uso &Uso::digita(const QString &campo, const QString &texto)
{
    tecla(campo, texto);
    // The receiver is determined anew, because typing may have opened or closed a list.
    QTest::keyClick(keysOf(this->campo(campo).editor()), Qt::Key_Tab);
    return *this;
}

Uso &Uso::escolhe(const QString &campo, const QString &texto)
{
    auto *combo = qobject_cast<QComboBox *>(this->campo(campo).editor());
    const int index = combo ? combo->findText(texto) : -1;
    if (index < 0)
        qFatal("%s does not offer %s", qPrintable(campo), qPrintable(texto));
    combo->setFocus();
    combo->setCurrentIndex(index);
    // Qt sends "activated" for a user's choice but not for setCurrentIndex, so handlers of that
    // signal would not run without this.
    emit combo->activated(index);
    return *this;
}

Uso &Uso::marca(const QString &campo)
{
    QWidget *box = this->campo(campo).editor();
    if (!box->isEnabled() || !box->isVisible())
        qFatal("%s is not open", qPrintable(campo));
    box->setFocus();
    QTest::keyClick(box, Qt::Key_Space);
    return *this;
}

Uso &Uso::clica(const QString &botao)
{
    auto *button = m_window->findChild<QAbstractButton *>(botao);
    if (!button || !button->isEnabled() || !button->isVisible())
        qFatal("%s cannot be clicked", qPrintable(botao));
    QTest::mouseClick(button->window()->windowHandle(), Qt::LeftButton, {},
                      button->mapTo(button->window(), button->rect().center()));
    return *this;
}

QString Uso::foco() const
{
    // Qt's focus widget can be the editor inside a field; the field's own name is wanted.
    if (Field *field = FocusGuard::focusedField())
        return field->objectName();
    return qApp->focusWidget() ? qApp->focusWidget()->objectName() : QString();
}
