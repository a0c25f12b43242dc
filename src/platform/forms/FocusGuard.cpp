#include "FocusGuard.h"

#include "Field.h"

#include <QWindow>

namespace {

bool cancels(const QWidget *widget)
{
    const auto *button = qobject_cast<const QAbstractButton *>(widget);
    return button && QString(button->text()).remove(u'&') == u"Cancelar";
}

// Whether a press there gives the focus away or starts a command.
bool takesPress(const QWidget *widget)
{
    for (; widget; widget = widget->parentWidget()) {
        if (widget->isEnabled() && (widget->focusPolicy() & Qt::ClickFocus
                                    || qobject_cast<const QAbstractButton *>(widget)))
            return true;
        if (widget->isWindow())
            return false;
    }
    return false;
}

// The control that Tab leads to; null beyond the last one of the window.
QWidget *following(QWidget *widget, bool forward)
{
    QWidget *next = widget;
    do {
        next = forward ? next->nextInFocusChain() : next->previousInFocusChain();
        if (next->isWindow())
            return nullptr;
    } while (next != widget && !(next->focusPolicy() & Qt::TabFocus && next->isEnabled() && next->isVisible()
                                 && !next->focusProxy()));
    return next;
}

Field *fieldOf(QWidget *widget)
{
    for (; widget; widget = widget->parentWidget())
        if (auto *field = qobject_cast<Field *>(widget))
            return field;
    return nullptr;
}

// In a dialog Enter on the last field is for the default button.
bool leadsToDefaultButton(QWidget *focus)
{
    if (!qobject_cast<QDialog *>(focus->window()))
        return false;
    const QList<QPushButton *> buttons = focus->window()->findChildren<QPushButton *>();
    if (std::none_of(buttons.begin(), buttons.end(), [](QPushButton *b) { return b->isDefault() && b->isEnabled(); }))
        return false;
    for (QWidget *next = following(focus, true); next; next = following(next, true))
        if (fieldOf(next) && fieldOf(next) != fieldOf(focus))
            return false;
    return true;
}

bool takesKey(QWidget *focus, const QKeyEvent *event)
{
    if (focus != focus->window()->focusWidget() || QApplication::activePopupWidget())
        return false;
    const Qt::KeyboardModifiers modifiers = event->modifiers() & ~Qt::KeypadModifier;
    // Alt and a letter that no button has just now is neither text nor another choice.
    if ((modifiers & ~Qt::ShiftModifier) == Qt::AltModifier && !event->text().isEmpty() && event->text()[0].isPrint())
        return true;
    const bool enter = (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) && !modifiers;
    const bool tab = event->key() == Qt::Key_Tab && !modifiers;
    const bool back = event->key() == Qt::Key_Backtab
        || (event->key() == Qt::Key_Tab && modifiers == Qt::ShiftModifier);
    const bool escape = event->key() == Qt::Key_Escape && !modifiers;
    if (!enter && !tab && !back && !escape)
        return false;
    Field *field = fieldOf(focus);
    if (escape)
        return field && field->giveUp();
    if (!field) {
        auto *button = qobject_cast<QPushButton *>(focus);
        if (!enter || !button || button->autoDefault() || button->isDefault())
            return false;
        button->click();
        return true;
    }
    if (enter && qobject_cast<QAbstractScrollArea *>(focus))
        return false;
    if (!enter && cancels(following(focus, !back)))
        field->enter();
    else if (!field->leave())
        return true;
    if (focus != focus->window()->focusWidget())
        return true;        // the check itself has led elsewhere
    // What was typed may have opened the next field.
    if (!enter || leadsToDefaultButton(focus))
        return false;
    QKeyEvent press(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier);
    QCoreApplication::sendEvent(focus, &press);
    return true;
}

// Whether the field that has the focus stays there when the user goes to another control.
bool refuses(const QWidget *target)
{
    // The window itself knows it even while it is about to become active again.
    Field *field = fieldOf(target->window()->focusWidget());
    return field && !QApplication::activePopupWidget() && !field->isAncestorOf(target) && !cancels(target)
        && !field->leave();
}

bool refusesPress(const QObject *window, QPoint position)
{
    for (const QWidget *top : QApplication::topLevelWidgets())
        if (top->windowHandle() == window) {
            QWidget *pressed = top->childAt(position);
            // A closed field may open for what was typed in the one before it.
            return (takesPress(pressed) || fieldOf(pressed)) && refuses(pressed);
        }
    return false;
}

// Qt presses a button a moment after its letter, and what is typed meanwhile would be lost.
bool pressesAtOnce(QWidget *widget, const QShortcutEvent *event)
{
    auto *button = qobject_cast<QAbstractButton *>(widget);
    if (!button || event->isAmbiguous())
        return false;
    if (button->isCheckable())
        button->setFocus(Qt::ShortcutFocusReason);
    button->click();
    return true;
}

} // namespace

FocusGuard::FocusGuard()
{
    qApp->installEventFilter(this);
}

Field *FocusGuard::focusedField()
{
    return fieldOf(QApplication::focusWidget());
}

bool FocusGuard::commit()
{
    Field *field = focusedField();
    if (!field)
        return true;
    if (!field->leave())
        return false;
    field->selectAll();         // what is typed after the command takes its place
    return true;
}

bool FocusGuard::eventFilter(QObject *watched, QEvent *event)
{
    switch (event->type()) {
    case QEvent::KeyPress:
        return watched->isWidgetType() && takesKey(static_cast<QWidget *>(watched), static_cast<QKeyEvent *>(event));
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        return watched->isWindowType()
            && refusesPress(watched, static_cast<QMouseEvent *>(event)->position().toPoint());
    case QEvent::Shortcut:
        // Alt and the letter of a button or a label, or a key that leads elsewhere. Menus ask commit() for the commands
        // that need it.
        if (qobject_cast<QShortcut *>(watched))
            return refuses(static_cast<QWidget *>(watched->parent()));
        return watched->isWidgetType() && !qobject_cast<QMenuBar *>(watched)
            && (refuses(static_cast<QWidget *>(watched))
                || pressesAtOnce(static_cast<QWidget *>(watched), static_cast<QShortcutEvent *>(event)));
    case QEvent::Hide:
        // Not every window manager gives the focus back to the window behind a dialog.
        if (const auto *dialog = qobject_cast<QDialog *>(watched);
            dialog && dialog->parentWidget() && qApp->applicationState() == Qt::ApplicationActive)
            dialog->parentWidget()->activateWindow();
        return false;
    default:
        return false;
    }
}
