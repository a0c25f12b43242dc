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

// In a dialog Enter on the last field is for the default button. Left to Qt, it opens a combo on some desktops.
QPushButton *defaultButtonBehind(QWidget *focus)
{
    if (!qobject_cast<QDialog *>(focus->window()))
        return nullptr;
    for (QWidget *next = following(focus, true); next; next = following(next, true))
        if (fieldOf(next) && fieldOf(next) != fieldOf(focus))
            return nullptr;
    const QList<QPushButton *> buttons = focus->window()->findChildren<QPushButton *>();
    const auto found = std::ranges::find_if(buttons, [](QPushButton *b) { return b->isDefault() && b->isEnabled(); });
    return found == buttons.end() ? nullptr : *found;
}

void leadOn(QWidget *focus)
{
    // Behind the last field Enter ends, though Tab goes round: one figure too many, the total on the paper say, would
    // take the place of the first. Nor does it lead to "Cancelar".
    if (const QWidget *next = following(focus, true); !next || cancels(next)) {
        QWidget *beside = fieldOf(focus)->parentWidget();
        while (qobject_cast<QGroupBox *>(beside))       // it would lead to its first field
            beside = beside->parentWidget();
        return beside->setFocus();
    }
    QKeyEvent press(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier);
    QCoreApplication::sendEvent(focus, &press);
}

bool takesKey(QWidget *focus, const QKeyEvent *event)
{
    const Qt::KeyboardModifiers modifiers = event->modifiers() & ~Qt::KeypadModifier;
    // Alt and a letter that no button has just now is neither text nor another choice.
    if ((modifiers & ~Qt::ShiftModifier) == Qt::AltModifier && !event->text().isEmpty() && event->text()[0].isPrint())
        return true;
    Field *field = fieldOf(focus);
    const bool enter = ((event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) && !modifiers)
        || (event->text() == u"-" && field && field->hyphenGoesOn());
    const bool tab = event->key() == Qt::Key_Tab && !modifiers;
    const bool back = event->key() == Qt::Key_Backtab
        || (event->key() == Qt::Key_Tab && modifiers == Qt::ShiftModifier);
    const bool escape = event->key() == Qt::Key_Escape && !modifiers;
    if (!enter && !tab && !back && !escape)
        return false;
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
    if (QWidget *next = following(focus, !back); !enter && (cancels(next) || (next && next == field->takenAwayBy)))
        field->enter();
    else if (!field->leave())
        return true;
    if (focus != focus->window()->focusWidget())
        return true;        // the check itself has led elsewhere
    // What was typed may have opened the next field.
    if (!enter)
        return false;
    if (QPushButton *button = defaultButtonBehind(focus))
        button->click();
    else
        leadOn(focus);
    return true;
}

// Whether the field that has the focus stays there when the user goes to another control.
bool refuses(const QWidget *target)
{
    // The window itself knows it even while it is about to become active again.
    Field *field = fieldOf(target->window()->focusWidget());
    return field && !QApplication::activePopupWidget() && !field->isAncestorOf(target) && !cancels(target)
        && target != field->takenAwayBy && !field->leave();
}

QWidget *widgetAt(const QObject *window, QPoint position)
{
    for (QWidget *top : QApplication::topLevelWidgets())
        if (top->windowHandle() == window)
            return top->childAt(position);
    return nullptr;
}

bool refusesPress(QWidget *pressed)
{
    // A closed field may open for what was typed in the one before it.
    return (takesPress(pressed) || fieldOf(pressed)) && refuses(pressed);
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

void FocusGuard::goOn(QWidget *focus)
{
    if (!fieldOf(focus)->leave() || focus != focus->window()->focusWidget())
        return;
    if (QPushButton *button = defaultButtonBehind(focus))
        button->setFocus();
    else
        leadOn(focus);
}

// Whoever types on a button, a check box or beside the fields has left the field that he means by an Enter too many.
// The Enter at the end must not press the button, which would store the rest. In a message a letter answers.
bool FocusGuard::typedAstray(QWidget *focus, const QKeyEvent *event)
{
    const int key = event->key();
    const bool presses = key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Space;
    const bool typing = !presses && !event->text().isEmpty() && event->text()[0].isPrint()
        && !(event->modifiers() & (Qt::AltModifier | Qt::ControlModifier));
    const bool takesNone = (qobject_cast<QAbstractButton *>(focus) || !focus->focusPolicy())
        && !qobject_cast<QMessageBox *>(focus->window());
    const bool astray = takesNone && (typing || (presses && m_typedOn == focus));
    m_typedOn = astray && typing ? focus : nullptr;
    if (astray)
        QApplication::beep();
    return astray;
}

// The second click of a double click is for the control that had the first, not for what has taken its place.
bool FocusGuard::isForAnother(const QWidget *pressed, const QMouseEvent *press)
{
    const QPoint place = press->globalPosition().toPoint();
    if (press->timestamp() - m_time < quint64(QApplication::doubleClickInterval())
        && (place - m_place).manhattanLength() < QApplication::startDragDistance())
        return pressed != m_pressed;
    m_pressed = pressed;
    m_place = place;
    m_time = press->timestamp();
    return false;
}

bool FocusGuard::eventFilter(QObject *watched, QEvent *event)
{
    switch (event->type()) {
    case QEvent::KeyPress: {
        auto *focus = qobject_cast<QWidget *>(watched);
        const auto *press = static_cast<QKeyEvent *>(event);
        return focus && focus == focus->window()->focusWidget() && !QApplication::activePopupWidget()
            && (typedAstray(focus, press) || takesKey(focus, press));
    }
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick: {
        if (!watched->isWindowType())
            return false;
        // The first click of a double click has closed the menu. Its command would begin twice.
        if (!static_cast<QWindow *>(watched)->isVisible())
            return true;
        const auto *press = static_cast<QMouseEvent *>(event);
        QWidget *pressed = widgetAt(watched, press->position().toPoint());
        return isForAnother(pressed, press) || refusesPress(pressed);
    }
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
