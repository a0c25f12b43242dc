#pragma once
#include <QLineEdit>
#include <functional>
#include <optional>

// The line in which texts, masks and numbers are typed. Its whole text is selected when it gets the focus, by the
// first click too. What the user changes passes through "take" before it is shown.
class LineEdit : public QLineEdit {
    Q_OBJECT
public:
    explicit LineEdit(QWidget *parent);

    // The characters [from, to) of the text gave way to "typed".
    struct Change {
        QString text;
        int from, to;
        QString typed;
        bool forward;           // by the Delete key
        bool keypad = false;
    };
    struct Result { QString text; int cursor; };
    // None refuses the change.
    std::function<std::optional<Result>(const Change &)> take;
    // Shows the text as it is typed, all of it selected, as when it gets the focus.
    void begin();
    // Called for Ctrl+V with the text of the clipboard. Null: nothing is pasted.
    std::function<void(const QString &)> pasted;

signals:
    void typed();
    void focused(bool on);

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;

private:
    void filter(const QString &text);
    void leave();
    QString m_before;
    int m_from = 0, m_to = 0;       // selected, or both the cursor
    bool m_left = true, m_firstClick = false, m_keypad = false;
};
