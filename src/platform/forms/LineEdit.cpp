#include "LineEdit.h"

#include "Teclas.h"

LineEdit::LineEdit(QWidget *parent) : QLineEdit(parent)
{
    setContextMenuPolicy(Qt::NoContextMenu);
    setAcceptDrops(false);
    setTextMargins(3, 0, 3, 0);
    connect(this, &QLineEdit::textEdited, this, &LineEdit::filter);
    connect(this, &QLineEdit::textChanged, this, [this] { m_before = text(); });
    connect(this, &QLineEdit::cursorPositionChanged, this, [this](int, int now) { m_cursor = now; });
}

void LineEdit::filter(const QString &text)
{
    // What follows the cursor is as before, what precedes the change as well.
    const QString before = m_before;
    int tail = 0, from = 0;
    while (tail < std::min(text.size() - cursorPosition(), before.size())
           && text[text.size() - 1 - tail] == before[before.size() - 1 - tail])
        ++tail;
    const int to = int(before.size()) - tail, end = int(text.size()) - tail;
    while (from < std::min(to, end) && text[from] == before[from])
        ++from;
    const Result result = take({before, from, to, text.mid(from, end - from), m_cursor == from});
    if (result.text != text)
        setText(result.text);
    if (result.cursor != cursorPosition())
        setCursorPosition(result.cursor);
    m_before = result.text;
    emit typed();
}

void LineEdit::keyPressEvent(QKeyEvent *event)
{
    if (event->matches(QKeySequence::Paste) && pasted)
        pasted(QGuiApplication::clipboard()->text());
    else if (FiltraTeclaEspecial(event->key(), event->modifiers()) && !event->matches(QKeySequence::Paste))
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
    if (!m_left)
        return;
    m_left = false;
    m_firstClick = event->reason() == Qt::MouseFocusReason;
    emit focused(true);
    selectAll();
}

void LineEdit::focusOutEvent(QFocusEvent *event)
{
    QLineEdit::focusOutEvent(event);
    if (event->reason() == Qt::PopupFocusReason || event->reason() == Qt::ActiveWindowFocusReason)
        return;
    m_left = true;
    emit focused(false);
}
