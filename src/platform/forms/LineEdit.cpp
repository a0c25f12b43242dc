#include "LineEdit.h"

#include "Teclas.h"

#include <QClipboard>

LineEdit::LineEdit(QWidget *parent) : QLineEdit(parent)
{
    setContextMenuPolicy(Qt::NoContextMenu);
    setAcceptDrops(false);
    setTextMargins(3, 0, 3, 0);
    connect(this, &QLineEdit::textEdited, this, &LineEdit::filter);
    connect(this, &QLineEdit::textChanged, this, [this] { m_before = text(); });
    const auto keepPlace = [this] {
        m_from = hasSelectedText() ? selectionStart() : cursorPosition();
        m_to = hasSelectedText() ? selectionEnd() : cursorPosition();
    };
    connect(this, &QLineEdit::cursorPositionChanged, this, keepPlace);
    connect(this, &QLineEdit::selectionChanged, this, keepPlace);
}

void LineEdit::filter(const QString &text)
{
    const QString before = m_before;
    const int now = cursorPosition();
    // What was selected gave way, or else what lay between the cursor and its new place, or what followed it.
    Change change{before, std::min(m_from, now), std::max(m_to, int(before.size() - text.size()) + now), {},
                  now == m_from, m_keypad};
    if (text.left(change.from) != before.left(change.from) || text.mid(now) != before.mid(change.to))
        change = {before, 0, int(before.size()), text, false};      // undone or redone
    else
        change.typed = text.mid(change.from, now - change.from);
    if (const std::optional<Result> result = take(change)) {
        if (result->text != text)
            setText(result->text);
        if (result->cursor != cursorPosition())
            setCursorPosition(result->cursor);
    } else {
        setText(before);
        setSelection(change.from, change.to - change.from);
    }
    m_before = this->text();
    emit typed();
}

bool LineEdit::event(QEvent *event)
{
    // Some desktops go to the end of the line with Ctrl+E, which is a command of the menu here.
    if (event->type() == QEvent::ShortcutOverride && static_cast<QKeyEvent *>(event)->key() == Qt::Key_E
        && static_cast<QKeyEvent *>(event)->modifiers() == Qt::ControlModifier) {
        event->ignore();
        return false;
    }
    // While another window was active, a message say, the focus may have moved on.
    if (event->type() == QEvent::WindowActivate && !m_left && window()->focusWidget() != this)
        leave();
    return QLineEdit::event(event);
}

void LineEdit::keyPressEvent(QKeyEvent *event)
{
    m_keypad = event->modifiers() & Qt::KeypadModifier;
    if (event->matches(QKeySequence::Paste) && pasted)
        pasted(QGuiApplication::clipboard()->text());
    else if (FiltraTeclaEspecial(event->key(), event->modifiers()) == event->key()
             && !event->matches(QKeySequence::Paste))
        QLineEdit::keyPressEvent(event);
}

void LineEdit::mousePressEvent(QMouseEvent *event)
{
    if (!m_firstClick)
        QLineEdit::mousePressEvent(event);
}

void LineEdit::mouseMoveEvent(QMouseEvent *event)
{
    if (!m_firstClick)
        QLineEdit::mouseMoveEvent(event);
}

void LineEdit::mouseReleaseEvent(QMouseEvent *event)
{
    // The middle button would paste.
    if (!m_firstClick && event->button() != Qt::MiddleButton)
        QLineEdit::mouseReleaseEvent(event);
    m_firstClick = false;
}

void LineEdit::focusInEvent(QFocusEvent *event)
{
    QLineEdit::focusInEvent(event);
    // Coming back from another window the user goes on where he was.
    if (event->reason() == Qt::PopupFocusReason || (event->reason() == Qt::ActiveWindowFocusReason && !m_left))
        return;
    m_left = false;
    m_firstClick = event->reason() == Qt::MouseFocusReason;
    begin();
}

void LineEdit::begin()
{
    emit focused(true);
    selectAll();
}

void LineEdit::focusOutEvent(QFocusEvent *event)
{
    QLineEdit::focusOutEvent(event);
    if (event->reason() == Qt::PopupFocusReason || event->reason() == Qt::ActiveWindowFocusReason)
        return;
    leave();
}

void LineEdit::leave()
{
    m_left = true;
    emit focused(false);
}
