#pragma once
#include "Field.h"
#include "LineEdit.h"

class QButtonGroup;
class QCheckBox;
class QComboBox;

// Which characters a free text takes. The others vanish, but in an e-mail address, where each counts, they are told.
// The numbers are those that the form descriptions have always used.
enum class Characters { Any = 0, Digits = 1, FreeText = 2, LettersAndDigits = 3, Email = 4 };

class TextField : public Field {
    Q_OBJECT
public:
    TextField(const QString &label, int maxLength, Characters allowed = Characters::FreeText,
              QWidget *parent = nullptr);
    QVariant value() const override;
    void selectAll() override;
    QWidget *editor() const override;
    // Nothing is pasted but what this makes of the clipboard's text without blanks and the signs between digits; an
    // empty text is not taken.
    void setPaste(std::function<QString(const QString &)> accepted);

protected:
    void showValue(const QVariant &value) override;
    bool complete() override;
    LineEdit *m_edit;

private:
    int m_maxLength;
    Characters m_allowed;
};

// Text in a pattern: "9" takes a digit, "&" any character, "\" makes the next character a literal, as do all others. Of
// "0000" a shorter number gets zeros in front. Literals appear by themselves while the user types, one typed early
// completes its part with zeros ("1/4/2021"), and value() is without them. Digits may be literals that belong
// to the value: "\1\1\.\2\2\2\.\3\3\3\/9999\-99" takes the end of a CNPJ and gives the whole.
//
// Several masks, parted by ";", serve numbers of several lengths: while it is typed the value stands without literals,
// after that in the mask of its length.
class MaskField : public TextField {
    Q_OBJECT
public:
    MaskField(const QString &label, const QString &mask, QWidget *parent = nullptr);
    // The line loses the focus when it is deleted, after the members here.
    ~MaskField() override { m_edit->disconnect(this); }
    QString mask() const { return m_mask; }
    void setMask(const QString &mask);          // keeps the value as far as it fits
    QVariant value() const override;
    QString text() const override;              // with the literals; empty when nothing is typed

protected:
    void showValue(const QVariant &value) override;
    void editableChanged(bool editable) override;
    bool complete() override;
    bool overflows() const override { return !m_beyond.isEmpty(); }

private:
    struct Place;
    static QList<Place> places(const QString &mask);
    static QString rootOf(const QString &mask);
    QList<Place> shownPlaces() const;
    QString shown() const;
    QString m_mask;
    QString m_root;         // fixed digits at the beginning, those of the mask unless the value has brought others
    QString m_value;        // what stands in the open places
    QString m_beyond;       // typed when these were full
    bool m_typing = false;
};

// A number with a fixed count of decimals; one with fewer than two may still be typed with ",00". A point gives the
// decimal comma, and either may turn out to part thousands; these are grouped when the focus leaves. Digits that do not
// fit are told then.
class NumberField : public Field {
    Q_OBJECT
public:
    explicit NumberField(const QString &label, int decimals = 2, Money maximum = MaxMoney, QWidget *parent = nullptr);
    ~NumberField() override { m_edit->disconnect(this); }
    void setSuffix(const QString &suffix);      // " %"
    QVariant value() const override;            // a double
    QString text() const override;              // "1.234,56 %"
    bool isEmpty() const override;              // empty or zero
    void selectAll() override;
    QWidget *editor() const override;

protected:
    void showValue(const QVariant &value) override;
    bool complete() override;
    bool overflows() const override { return !read(m_typed).fits; }
    LineEdit *m_edit;

private:
    struct Number { QString text; Money value; bool fits; };
    Number read(const QString &typed) const;
    QString shown() const;
    int m_decimals;
    Money m_maximum, m_value;
    bool m_null = true;         // nothing is shown, not even a zero
    QString m_typed;            // with its points and what did not fit; empty until something is typed
    QString m_suffix;
};

// A list of texts, each standing for a code. Typing selects the entry that begins with what is typed; signs between
// letters and digits need not be typed, nor the century of a year. The choice is complete when the search ends; what
// fits no entry is told when the field is left.
class ComboField : public Field {
    Q_OBJECT
public:
    struct Option { QString code, text; };
    explicit ComboField(const QString &label, QWidget *parent = nullptr);
    // Keeps the code when it is still offered, else shows nothing. The first options decide the width.
    void setOptions(const QList<Option> &options);
    void fitOptions(int atLeast = 4);           // makes room for the longest text, and for so many digits
    int count() const;
    QString firstCode() const { return m_options.isEmpty() ? QString() : m_options.first().code; }
    QVariant value() const override;            // the code, or emptyCode when nothing is chosen
    QString text() const override;
    bool isEmpty() const override;
    void setEmptyCode(const QString &code) { m_emptyCode = code; }      // "00" where the column holds that for nothing
    void selectAll() override;                  // what is typed next begins another search
    QWidget *editor() const override;

protected:
    void showValue(const QVariant &value) override;
    bool complete() override;
    QComboBox *m_combo;
    QList<Option> m_options;
    QString m_emptyCode;
};

class CheckField : public Field {
    Q_OBJECT
public:
    explicit CheckField(const QString &label, QWidget *parent = nullptr);
    QString label() const override;
    void setLabel(const QString &label) override;
    QVariant value() const override;            // 0 or 1
    bool isChecked() const { return value().toBool(); }
    QWidget *editor() const override;

protected:
    void showValue(const QVariant &value) override;
    QCheckBox *m_box;
};

// A few options of which one is chosen.
class OptionsField : public Field {
    Q_OBJECT
public:
    OptionsField(const QString &label, const QList<ComboField::Option> &options, QWidget *parent = nullptr);
    QVariant value() const override;            // the code, "0" when none is chosen
    QString text() const override;
    bool isEmpty() const override;
    QWidget *editor() const override;

protected:
    void showValue(const QVariant &value) override;
    void editableChanged(bool editable) override;
    QButtonGroup *m_group;
    QList<ComboField::Option> m_options;
};
