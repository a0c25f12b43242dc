#pragma once
#include "platform/data/DataControl.h"

#include <QWidget>

class QLabel;

// An input control with its label above it. Its objectName is the name by which handlers and tests find it.
//
// A bound field shows the column of the current row and hands each change to the row's edit buffer at once, so that
// nothing typed depends on the focus. What is typed is complete when the field is left: FocusGuard asks leave() before
// the focus goes to another control.
class Field : public QWidget {
    Q_OBJECT
public:
    // The label is part of the field; an empty one takes no room.
    Field(const QString &label, QWidget *parent);

    virtual QString label() const;
    virtual void setLabel(const QString &label);
    // Room for so many digits; a longer label wraps above it. Each field has a fitting width at first. A long one gives
    // way in a narrow window.
    void setEditorWidth(int characters);
    // Free room in its row is for texts up to so many pixels.
    void setLongest(int width);
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;
    void bind(DataControl *data, const QByteArray &column);
    const QByteArray &column() const { return m_column; }

    // What the column holds: text without the mask's literals, a number, a code, 0 or 1.
    virtual QVariant value() const = 0;
    // Shows the value and hands it to the bound row, as if it had been typed.
    void setValue(const QVariant &value);
    void setValue(Money value) { setValue(QVariant(value.toDouble())); }
    // What the user reads.
    virtual QString text() const { return value().toString(); }
    virtual bool isEmpty() const { return text().trimmed().isEmpty(); }
    Money money() const { return Money::fromDouble(value().toDouble()); }

    // A field that is not editable is grey, shows its value and is skipped by Tab.
    void setEditable(bool editable);
    bool isEditable() const { return m_editable; }
    virtual void selectAll() {}
    // The control inside that takes the keys.
    virtual QWidget *editor() const = 0;

    // Asked before the focus leaves; false keeps it, with what was typed selected. Not asked on the way to a button
    // "Cancelar" or when nothing was changed since the last time it was accepted.
    std::function<bool()> leaving;
    // A control that takes the value away, which need not be right then: the focus gets there as to "Cancelar".
    const QWidget *takenAwayBy = nullptr;
    // Asks leaving() and tells a value that was typed. False: it was refused, or who was told has taken it back.
    bool leave();
    // Tells a complete value without asking; false when it was taken back.
    bool enter();
    // Enters a value as the user would.
    void enterValue(const QVariant &value);
    // Puts back the value that stood before what is being typed. False: nothing is.
    bool giveUp();
    // "12345-6": a hyphen goes on to the check digit, which has the next field.
    void setHyphenGoesOn() { m_hyphenGoesOn = true; }
    bool hyphenGoesOn() const { return m_hyphenGoesOn && !isEmpty(); }

signals:
    void changed();     // another value, typed, set or shown for another row
    void edited();      // another value, typed by the user, maybe half of it
    void entered(const QVariant &before);       // the user has chosen another value, or left what was typed

protected:
    // Shows a value without telling anybody.
    virtual void showValue(const QVariant &value) = 0;
    // For subclasses: puts the control that takes the keys below the label.
    void place(QWidget *editor);
    bool hasEditorWidth() const { return m_room > 0; }
    // For subclasses: the user has changed the value, or chosen a complete one.
    void userChanged();
    void userChose() { userChanged(); enter(); }
    virtual void editableChanged(bool editable) { editor()->setEnabled(editable); }
    // Makes what was typed whole before it is checked; false when it cannot be, which the user has been told.
    virtual bool complete() { return true; }
    // Whether more was typed than the field shows.
    virtual bool overflows() const { return false; }
    // For subclasses: keeps the value after the field has learned to show more or less than before. Of a bound row the
    // column is shown again; it changes only while it is edited anyway.
    void keepValue(const QVariant &value);

private:
    void showColumn();
    bool hasRows() const;       // a form may know columns without a table
    bool isEdited() const;
    void store();
    void fitLabel();
    bool announce();
    QString m_text;             // of the label
    QLabel *m_label;
    DataControl *m_data = nullptr;
    QByteArray m_column;
    QVariant m_known;           // value told last
    QVariant m_entered;         // complete value told last, or set or shown since
    int m_longest = 0;          // text that free room is for
    int m_room = 0;             // width for what is typed; 0: as the control itself wants it
    bool m_editable = true, m_showing = false, m_checked = true, m_hyphenGoesOn = false;
};
