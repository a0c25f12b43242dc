#pragma once
#include <QPointer>
#include <QWidget>

class Field;
class QKeyEvent;
class QMouseEvent;

// Checks a field before the focus leaves it, makes Enter move on like Tab and Esc take back what is being typed, and
// leads back from dialogs.
//
// Qt has given the focus away by the time that a widget sees a click, so the guard watches the windows themselves:
// when a field refuses, the Tab, Enter or click that would have left it is swallowed. On the way to a button captioned
// "&Cancelar" nothing is checked.
class FocusGuard : public QObject {
    Q_OBJECT
public:
    // One for the program; tests that drive forms make one too.
    FocusGuard();
    // The field that has the focus, or null.
    static Field *focusedField();
    // Checks the field that has the focus, for commands that come without leaving it. False when it refuses.
    static bool commit();
    // Goes on from a field as Enter does, but presses no button.
    static void goOn(QWidget *focus);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool typedAstray(QWidget *focus, const QKeyEvent *event);
    bool isForAnother(const QWidget *pressed, const QMouseEvent *press);
    QPointer<const QWidget> m_typedOn;
    QPointer<const QWidget> m_pressed;      // last, where and when
    QPoint m_place;
    quint64 m_time = 0;
};
