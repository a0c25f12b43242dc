#include "Fields.h"

#include "FocusGuard.h"
#include "LineEdit.h"
#include "MessageBox.h"
#include "Style.h"
#include "Teclas.h"

#include <QTimer>

TextField::TextField(const QString &label, int maxLength, Characters allowed, QWidget *parent)
    : Field(label, parent), m_edit(new LineEdit(this)), m_maxLength(maxLength), m_allowed(allowed)
{
    place(m_edit);
    setEditorWidth(std::min(maxLength, 60));
    m_edit->take = [allowed](const LineEdit::Change &change) -> std::optional<LineEdit::Result> {
        QString taken;
        for (QChar c : change.typed)
            if (const QChar passed = FiltraCaracterDigitado(c, int(allowed)); !passed.isNull())
                taken += passed;
            else if (allowed == Characters::Email)
                taken += c;
        if (taken.isEmpty() && !change.typed.isEmpty())
            return {};
        const QString head = change.text.left(change.from) + taken;
        return LineEdit::Result{head + change.text.mid(change.to), int(head.size())};
    };
    connect(m_edit, &LineEdit::typed, this, &TextField::userChanged);
}

QVariant TextField::value() const
{
    return m_edit->text();
}

void TextField::selectAll()
{
    m_edit->begin();
}

QWidget *TextField::editor() const
{
    return m_edit;
}

void TextField::setPaste(std::function<QString(const QString &)> accepted)
{
    static const QRegularExpression signs(u"[\\s./-]"_s);
    m_edit->pasted = [this, accepted](const QString &clipboard) {
        // Numbers are copied with a line end, in groups of four or as "11.222.333/0001-81".
        if (const QString text = accepted(QString(clipboard).remove(signs)); !text.isEmpty())
            enterValue(text);
    };
}

bool TextField::complete()
{
    const QString text = m_edit->text();
    const auto refused = std::ranges::find_if(text, [this](QChar c) {
        return m_allowed == Characters::Email && FiltraCaracterDigitado(c, int(m_allowed)).isNull();
    });
    if (refused != text.end())
        MessageBox::show(u"\"%1\" não aceita o caractere \"%2\"."_s.arg(label(), *refused), MessageBox::Error);
    else if (text.size() > m_maxLength)
        MessageBox::show(u"\"%1\" tem até %2 caractere%3, e foram digitados %4."_s.arg(label()).arg(m_maxLength)
                             .arg(m_maxLength > 1 ? u"s"_s : QString()).arg(text.size()), MessageBox::Error);
    else
        return true;
    return false;
}

void TextField::showValue(const QVariant &value)
{
    m_edit->setText(value.toString().trimmed());
    // Of a long text the beginning is seen.
    if (!m_edit->hasFocus())
        m_edit->setCursorPosition(0);
}

struct MaskField::Place {
    QChar sign;
    bool literal;
    bool takes(QChar c) const { return sign == u'&' ? c.isPrint() : c >= u'0' && c <= u'9'; }
};

namespace {

template <class Places> int countOpen(const Places &places)
{
    return int(std::count_if(places.begin(), places.end(), [](const auto &place) { return !place.literal; }));
}

// Backspace first takes back what was typed beyond the end, though it is not shown.
bool takesBack(const LineEdit::Change &change, QString &beyond)
{
    const qsizetype end = change.text.size();
    if (beyond.isEmpty() || !change.typed.isEmpty() || change.forward || change.from != end - 1 || change.to != end)
        return false;
    beyond.chop(1);
    return true;
}

// A literal ends its part before all digits of it are typed. In a date any sign does, as in "1.4.2021".
template <class Places> QString endPart(const Places &places, const QString &typed, QChar literal)
{
    if (literal.isPunct() && std::ranges::all_of(places, [](const auto &p) { return !p.literal || p.sign == u'/'; }))
        literal = u'/';
    qsizetype begin = 0, end = 0;
    for (const auto &place : places)
        if (!place.literal)
            ++end;
        else if (end <= typed.size())
            begin = end;
        else
            return place.sign == literal && typed.size() > begin
                ? typed.left(begin) + typed.mid(begin).rightJustified(end - begin, u'0') : typed;
    return typed;
}

// The value between its literals, up to the place where the next character goes.
template <class Places> QString fill(const Places &places, const QString &value)
{
    QString text;
    int next = 0;
    for (const auto &place : places) {
        if (!place.literal && next == value.size())
            break;
        text += place.literal ? place.sign : value[next++];
    }
    return text;
}

} // namespace

MaskField::MaskField(const QString &label, const QString &mask, QWidget *parent)
    : TextField(label, 32767, Characters::Any, parent)
{
    setMask(mask);
    m_edit->take = [this](const LineEdit::Change &change) -> std::optional<LineEdit::Result> {
        if (takesBack(change, m_beyond))
            return LineEdit::Result{change.text, int(change.text.size())};
        QList<Place> places = shownPlaces();
        int from = countOpen(places.first(std::min<qsizetype>(change.from, places.size())));
        int to = countOpen(places.first(std::min<qsizetype>(change.to, places.size())));
        from = std::min(from, int(m_value.size()));
        to = std::min(to, int(m_value.size()));
        if (from == countOpen(places) && !change.typed.isEmpty()) {
            // Who types the whole number begins with the root that stands there already.
            std::ranges::copy_if(change.typed, std::back_inserter(m_beyond), [](QChar c) { return c.isDigit(); });
            if (m_value + m_beyond != rootOf(m_mask))
                return {};
            m_value.clear();
            m_beyond.clear();
            return LineEdit::Result{shown(), int(shown().size())};
        }
        m_beyond.clear();
        // Deleting a literal deletes the character beyond it.
        if (change.typed.isEmpty() && from == to && change.from < change.to)
            change.forward ? to = std::min(to + 1, int(m_value.size())) : from = std::max(from - 1, 0);
        m_typing = true;
        m_root = rootOf(m_mask);
        places = shownPlaces();
        QList<Place> open;
        std::copy_if(places.begin(), places.end(), std::back_inserter(open), [](Place p) { return !p.literal; });
        QString head = m_value.left(from);
        for (QChar c : change.typed)
            if (head.size() < open.size())
                head = open[head.size()].takes(c) ? head + c : endPart(places, head, c);
        if (head.size() == from && !change.typed.isEmpty())
            return {};
        // In a full field what is typed takes the place of what follows.
        m_value = head + m_value.mid(to).right(open.size() - head.size());
        const QString shown = fill(places, m_value);
        const bool atEnd = head.size() == m_value.size() && !change.forward;
        return LineEdit::Result{shown, int(atEnd ? shown.size() : fill(places, head).size())};
    };
    connect(m_edit, &LineEdit::focused, this, [this](bool on) {
        m_typing = on;
        if (!on)
            m_beyond.clear();
        m_edit->setText(shown());
    });
}

QList<MaskField::Place> MaskField::places(const QString &mask)
{
    QList<Place> places;
    for (int i = 0; i < mask.size(); ++i)
        if (mask[i] == u'\\' && i + 1 < mask.size())
            places.append({mask[++i], true});
        else
            places.append({mask[i], !u"90&"_s.contains(mask[i])});
    return places;
}

QList<MaskField::Place> MaskField::shownPlaces() const
{
    const QStringList masks = m_mask.split(u';');
    if (masks.size() == 1) {
        QList<Place> all = places(m_mask);
        for (qsizetype i = 0, next = 0; next < m_root.size(); ++i)
            if (all[i].sign.isLetterOrNumber())
                all[i].sign = m_root[next++];
        return all;
    }
    QList<Place> longest;
    for (const QString &mask : masks) {
        const QList<Place> places = MaskField::places(mask);
        const int open = countOpen(places);
        if (open == m_value.size() && !m_typing)
            return places;
        if (open > countOpen(longest))
            longest = places;
    }
    longest.removeIf([](Place place) { return place.literal; });
    return longest;
}

// A closed field without a value does not show its root.
QString MaskField::shown() const
{
    return m_value.isEmpty() && !isEditable() ? QString() : fill(shownPlaces(), m_value);
}

// The digits that stand at the beginning of a mask.
QString MaskField::rootOf(const QString &mask)
{
    QString root;
    for (Place place : places(mask)) {
        if (!place.literal)
            break;
        if (place.sign.isLetterOrNumber())
            root += place.sign;
    }
    return root;
}

void MaskField::setMask(const QString &mask)
{
    if (mask == m_mask)
        return;
    QVariant value = this->value();
    const QString before = rootOf(m_mask), root = rootOf(mask);
    // What was typed after a root stays when another one takes its place.
    if (!m_value.isEmpty() && m_root == before && !root.isEmpty() && root.size() == before.size())
        value = root + m_value;
    m_mask = mask;
    m_root = root;
    qsizetype length = 0;
    for (const QString &one : mask.split(u';'))
        length = std::max(length, places(one).size());
    setEditorWidth(int(length));
    setLongest(sizeHint().width());
    keepValue(value);
}

QVariant MaskField::value() const
{
    return m_value.isEmpty() ? m_value : m_root + m_value;
}

QString MaskField::text() const
{
    return m_value.isEmpty() ? QString() : shown();
}

bool MaskField::complete()
{
    const int open = countOpen(shownPlaces());
    QString whole = m_value + m_beyond;
    if (m_mask.startsWith(u'0') && !whole.isEmpty())
        whole = whole.rightJustified(open, u'0');
    // "01300012345" is a number of ten digits, but a branch "0278-3" is not 2783.
    while (!m_mask.contains(u'\\') && !m_mask.startsWith(u'0') && whole.size() > open && whole.startsWith(u'0'))
        whole.remove(0, 1);
    if (whole.size() > open) {
        const QString name = label().isEmpty() ? u"Este campo"_s : u'"' + label() + u'"';
        const QString told = u"%1 tem até %2 dígitos, e foram digitados %3.\n\n"_s.arg(name).arg(open)
                                 .arg(m_value.size() + m_beyond.size()) + toolTip();
        MessageBox::show(told.trimmed(), MessageBox::Error);
        return false;
    }
    m_beyond.clear();
    if (std::exchange(m_value, whole) != whole) {
        m_edit->setText(shown());
        userChanged();
    }
    return true;
}

void MaskField::editableChanged(bool editable)
{
    TextField::editableChanged(editable);
    m_edit->setText(shown());
}

void MaskField::showValue(const QVariant &value)
{
    m_value = value.toString().trimmed();
    m_beyond.clear();
    m_root = rootOf(m_mask);
    const int open = countOpen(shownPlaces());
    // A whole number brings its own root, and keeps it until the user types.
    if (m_value.size() > std::max<qsizetype>(open, m_root.size())) {
        const qsizetype size = m_root.size();
        m_root = m_value.left(size);
        m_value.remove(0, size);
    }
    m_value.truncate(open);
    m_edit->setText(shown());
}

// What people type, with its decimal comma alone: "1.234,5", "1,234.5" and "1234.5" are "1234,5". Three digits between
// two separators are thousands, and so are the last ones of "1.234", but not of "1,234", "0.125" or "1234.567".
NumberField::Number NumberField::read(const QString &typed) const
{
    static const QRegularExpression between(uR"((?<=\d)(?<!^0)[.,](?=\d{3}[.,]))"_s);
    static const QRegularExpression grouped(uR"(^[1-9]\d{0,2}(\.\d{3})+$)"_s);
    QString text = QString(typed).remove(between);
    if (typed.contains(grouped))
        text.remove(u'.');
    text.replace(u'.', u',');
    const Money value = Money::fromText(text);
    const QString decimals = text.section(u',', 1);
    const bool fits = decimals.size() <= m_decimals || u"00"_s.startsWith(decimals);
    return {text, value, text.count(u',') < 2 && fits && value <= m_maximum};
}

NumberField::NumberField(const QString &label, int decimals, Money maximum, QWidget *parent)
    : Field(label, parent), m_edit(new LineEdit(this)), m_decimals(decimals), m_maximum(maximum)
{
    place(m_edit);
    m_edit->setAlignment(Qt::AlignRight);
    setEditorWidth(int(QLocale::c().toString(maximum.units() / 10000).size()) + 4 + decimals);
    m_edit->take = [this](LineEdit::Change change) -> std::optional<LineEdit::Result> {
        if (overflows() && takesBack(change, m_typed))
            return LineEdit::Result{change.text, int(change.text.size())};
        QString taken = change.typed;
        taken.removeIf([this](QChar c) { return c == u' ' || FiltraCaracterDigitado(c, 1, true).isNull(); });
        if (taken.isEmpty() && !change.typed.isEmpty())
            return {};
        // A zero that was there gives way to what is typed, wherever the cursor stands in it.
        if (m_typed.isEmpty() && m_value.isZero() && !taken.isEmpty())
            change.text.clear();
        if (m_typed.isEmpty())
            m_typed = change.text;
        const QString head = change.text.left(change.from);
        QString tail = change.text.mid(change.to);
        // Only a point at the end may part thousands, and that of the keypad never does.
        if (change.keypad || !tail.isEmpty())
            taken.replace(u'.', u',');
        if (taken == u"," && tail.startsWith(u','))
            return LineEdit::Result{change.text, change.to + 1};
        // Full decimals are typed over.
        if (const qsizetype comma = head.indexOf(u','); comma >= 0)
            tail = tail.right(comma + 1 + m_decimals - head.size() - taken.size());
        // At the end all that was typed counts, elsewhere what is shown, but for a comma that may still part thousands.
        const bool atEnd = head == change.text;
        const QString seen = head + taken + tail;
        QString typed = m_typed.chopped(change.text.size() - head.size()) + taken + m_typed.right(tail.size());
        if (!atEnd && (!seen.contains(u',') || read(typed).text != seen))
            typed = seen;
        const Number number = read(typed);
        // A digit too many at the end is told when the field is left, a comma is not.
        if (number.fits || (atEnd && (taken[0].isDigit() || overflows())))
            m_typed = typed;
        if (!number.fits)
            return {};
        m_value = number.value;
        m_null = false;
        return LineEdit::Result{number.text, int(number.text.size() - tail.size())};
    };
    connect(m_edit, &LineEdit::typed, this, &NumberField::userChanged);
    connect(m_edit, &LineEdit::focused, this, [this](bool on) {
        if (on && overflows())
            return;             // refused, it stands as it was typed
        m_typed.clear();
        m_edit->setText(shown());
    });
}

QString NumberField::shown() const
{
    if (m_null)
        return {};
    const bool typing = m_edit->hasFocus();
    qint64 scale = 1;
    for (int i = m_decimals; i < 4; ++i)
        scale *= 10;
    const qint64 rounded = (std::abs(m_value.units()) + scale / 2) / scale;
    qint64 one = 10000 / scale;
    QString text = QString::number(rounded / one);
    if (!typing)
        for (qsizetype i = text.size() - 3; i > 0; i -= 3)
            text.insert(i, u'.');
    if (m_decimals > 0)
        text += u',' + QString::number(rounded % one).rightJustified(m_decimals, u'0');
    if (m_value < Money() && rounded > 0)
        text.prepend(u'-');
    return typing ? text : text + m_suffix;
}

void NumberField::setSuffix(const QString &suffix)
{
    m_suffix = suffix;
    m_edit->setText(shown());
}

QVariant NumberField::value() const
{
    return m_value.toDouble();
}

QString NumberField::text() const
{
    return m_edit->text();
}

bool NumberField::isEmpty() const
{
    return m_value.isZero();
}

void NumberField::selectAll()
{
    m_edit->begin();
}

QWidget *NumberField::editor() const
{
    return m_edit;
}

bool NumberField::complete()
{
    if (!overflows())
        return true;
    const QString most = read(m_typed).value > m_maximum
        ? u"vai até "_s + m_maximum.toString().chopped(m_decimals > 0 ? 0 : 3)
        : QStringList{u"é um número inteiro"_s, u"tem até uma casa decimal"_s}
              .value(m_decimals, u"tem até duas casas decimais"_s);
    MessageBox::show(u"Este valor %1, e foi digitado %2."_s.arg(most, m_typed), MessageBox::Error);
    return false;
}

void NumberField::showValue(const QVariant &value)
{
    m_null = value.isNull();
    m_value = Money::fromDouble(value.toDouble());
    m_typed.clear();
    m_edit->setText(shown());
}

namespace {

// Finds entries by their first letters, whether its list is open or not, and never changes by the mouse wheel.
class ComboBox : public QComboBox {
public:
    explicit ComboBox(QWidget *parent) : QComboBox(parent)
    {
        m_pause.setSingleShot(true);
        m_pause.setInterval(1500);
        connect(&m_pause, &QTimer::timeout, this, [this] {
            if (m_unknown || withinCode())
                return;
            endSearch();
            if (!view()->isVisible())
                emit activated(currentIndex());
        });
    }
    // Until the user pauses or does something else, the choice may be one on the way to another.
    bool isSearching() const { return !m_typed.isEmpty() && (!m_unknown || m_pause.isActive()); }
    // Whether no entry fits what was typed last.
    bool isUnknown() const { return m_unknown; }
    void endSearch()
    {
        m_typed.clear();
        m_begun.clear();
        m_unknown = false;
        m_pause.stop();
    }

    // The field decides the width.
    QSize sizeHint() const override { return {0, QComboBox::sizeHint().height()}; }
    QSize minimumSizeHint() const override { return sizeHint(); }
    void showPopup() override
    {
        // Whoever comes back from another window with a click opens the list amid a code.
        const QString begun = isSearching() && withinCode() ? m_typed : QString();
        endSearch();
        m_begun = begun;
        view()->setMinimumWidth(view()->sizeHintForColumn(0) + 24);
        view()->installEventFilter(this);
        QComboBox::showPopup();
    }

protected:
    bool event(QEvent *event) override
    {
        // What does not fit the field is told beside it.
        if (event->type() == QEvent::ToolTip)
            setToolTip(fontMetrics().horizontalAdvance(currentText()) > width() - 30 ? currentText() : QString());
        return QComboBox::event(event);
    }
    void wheelEvent(QWheelEvent *event) override { event->ignore(); }
    // Tab and Enter take what is chosen in the open list and go on, as they do from a closed one.
    bool eventFilter(QObject *list, QEvent *event) override
    {
        const auto *press = dynamic_cast<QKeyEvent *>(event);
        if (!press || list != view())
            return QComboBox::eventFilter(list, event);
        const bool enter = press->key() == Qt::Key_Return || press->key() == Qt::Key_Enter;
        // Here Qt takes the entry that stands out, though another one was typed.
        if (event->type() == QEvent::ShortcutOverride && enter && m_unknown) {
            event->accept();
            return true;
        }
        if (event->type() != QEvent::KeyPress)
            return QComboBox::eventFilter(list, event);
        if (!enter && press->key() != Qt::Key_Tab && press->key() != Qt::Key_Backtab)
            return searches(press);
        const int chosen = here();
        const bool unknown = m_unknown;
        hidePopup();                // which ends the search
        m_unknown = unknown;
        if (!unknown)
            choose(chosen);
        if (enter)
            FocusGuard::goOn(this);
        else
            QCoreApplication::sendEvent(this, event);
        return true;
    }
    void focusInEvent(QFocusEvent *event) override
    {
        if (event->reason() != Qt::ActiveWindowFocusReason)     // whoever comes back goes on with the code
            endSearch();
        QComboBox::focusInEvent(event);
    }
    void keyPressEvent(QKeyEvent *event) override
    {
        if (FiltraTeclaEspecial(event->key(), event->modifiers()) == event->key() && !searches(event))
            QComboBox::keyPressEvent(event);
    }

private:
    bool searches(const QKeyEvent *event)
    {
        const int key = event->key();
        const QString text = event->text();
        if (key == Qt::Key_Delete || key == Qt::Key_Backspace) {
            const int chosen = m_typed.isEmpty() ? -1 : m_chosen;
            endSearch();
            choose(chosen);
        } else if (text.isEmpty() || !text[0].isPrint() || (text == u" " && !isSearching())
                   || event->modifiers() & (Qt::ControlModifier | Qt::AltModifier)) {
            // Shift and accents are on the way to the next letter, Alt+Tab to another window.
            if ((key < Qt::Key_Shift || key > Qt::Key_ScrollLock) && key < Qt::Key_AltGr
                && !(event->modifiers() & Qt::AltModifier))
                endSearch();
            return false;
        } else if (const QString typed = searchKey(text); !typed.isEmpty()) {
            search(typed);
        }
        return true;
    }
    // The choice, or the one under way in the open list.
    int here() const
    {
        const QModelIndex at = view()->currentIndex();
        return !view()->isVisible() ? currentIndex() : view()->selectionModel()->isSelected(at) ? at.row() : -1;
    }
    // What an entry begins with; of a month also its number.
    QString code(int index) const
    {
        static const QStringList months = [] {
            QStringList names;
            for (int month = 1; month <= 12; ++month)
                names.append(searchKey(QLocale(u"pt_BR"_s).monthName(month)));
            return names;
        }();
        const QString first = searchKey(itemText(index).section(u' ', 0, 0));
        const qsizetype month = months.indexOf(first);
        return month < 0 ? first : u"%1"_s.arg(month + 1, 2, 10, QChar(u'0'));
    }
    // Whoever looks up from the paper amid a code goes on with it, however long the pause.
    bool withinCode() const
    {
        return m_typed.back().isDigit() && here() >= 0 && code(here()).size() > m_typed.size()
            && code(here()).startsWith(m_typed);
    }
    // What fits no entry leaves the choice as it was, rather than at a neighbour.
    void search(const QString &key)
    {
        if (!isSearching()) {
            if (m_begun.isEmpty())
                m_chosen = here();
            m_typed = m_begun;
        }
        m_typed += key;
        m_pause.start();
        const int found = fitting(m_typed);
        if (found < 0 && !m_begun.isEmpty()) {      // the code is typed anew
            m_typed.remove(0, std::exchange(m_begun, {}).size());
            return search({});
        }
        m_unknown = found < 0;
        choose(m_unknown ? m_chosen : found);
    }
    // The entry that is meant by a text, looked for from the choice on; -1 when none is
    int fitting(const QString &typed) const
    {
        const int from = std::max(here(), 0);
        const auto find = [this](int from, auto fits) {
            for (int i = 0; i < count(); ++i)
                if (const int at = (from + i) % count(); fits(at))
                    return at;
            return -1;
        };
        // An entry typed whole comes before those that begin so, and "2" is "02" before it is "20".
        int found = find(0, [&](int i) { return searchKey(itemText(i)) == typed; });
        if (found < 0 && typed[0].isDigit())
            found = find(0, [&](int i) { return code(i) == u'0' + typed; });
        for (const QString &century : {u"20"_s, u"19"_s})
            if (found < 0 && typed.size() == 2)
                found = find(0, [&](int i) { return searchKey(itemText(i)) == century + typed; });
        if (found < 0)
            found = find(from, [&](int i) {
                return searchKey(itemText(i)).startsWith(typed) || code(i).startsWith(typed);
            });
        // The same letter again goes to the next entry that begins with it.
        if (found < 0 && typed[0].isLetter() && typed.count(typed[0]) == typed.size())
            found = find(from + 1, [&](int i) { return searchKey(itemText(i)).startsWith(typed[0]); });
        return found;
    }
    void choose(int index)
    {
        if (index == here())
            return;
        if (view()->isVisible())
            return view()->setCurrentIndex(model()->index(index, modelColumn()));
        setCurrentIndex(index);
        emit activated(index);
    }
    QString m_typed;
    QString m_begun;            // typed before the list was opened
    int m_chosen = -1;          // before the search
    bool m_unknown = false;
    QTimer m_pause;
};

} // namespace

ComboField::ComboField(const QString &label, QWidget *parent) : Field(label, parent), m_combo(new ComboBox(this))
{
    place(m_combo);
    m_combo->setMaxVisibleItems(16);
    connect(m_combo, &QComboBox::activated, this, [this] {
        static_cast<ComboBox *>(m_combo)->isSearching() ? userChanged() : userChose();
    });
}

void ComboField::setOptions(const QList<Option> &options)
{
    const QVariant code = value();
    m_options = options;
    m_combo->clear();
    for (const Option &option : options)
        m_combo->addItem(option.text);
    if (!hasEditorWidth() && !options.isEmpty())
        fitOptions();
    for (const Option &option : options)
        setLongest(fontMetrics().horizontalAdvance(option.text) + 40);
    keepValue(code);
}

void ComboField::fitOptions(int atLeast)
{
    int longest = 0;
    for (const Option &option : m_options)
        longest = std::max(longest, fontMetrics().horizontalAdvance(option.text));
    setEditorWidth(std::clamp(longest / fontMetrics().horizontalAdvance(u'0') + 1, atLeast, 60) + 4);
}

int ComboField::count() const
{
    return m_combo->count();
}

QVariant ComboField::value() const
{
    const int index = m_combo->currentIndex();
    return index < 0 ? m_emptyCode : m_options[index].code;
}

QString ComboField::text() const
{
    return m_combo->currentText();
}

bool ComboField::isEmpty() const
{
    return m_combo->currentIndex() < 0;
}

void ComboField::selectAll()
{
    static_cast<ComboBox *>(m_combo)->endSearch();
}

QWidget *ComboField::editor() const
{
    return m_combo;
}

bool ComboField::complete()
{
    if (!static_cast<ComboBox *>(m_combo)->isUnknown())
        return true;
    MessageBox::show(u"O que foi digitado não está na lista \"%1\"."_s.arg(label()), MessageBox::Error);
    return false;
}

void ComboField::showValue(const QVariant &value)
{
    const QString code = value.toString().trimmed();
    const auto found = std::find_if(m_options.begin(), m_options.end(),
                                    [&](const Option &o) { return o.code == code; });
    m_combo->setCurrentIndex(found == m_options.end() ? -1 : int(found - m_options.begin()));
}

namespace {

// Check boxes and options stand in line with the fields beside them.
int editorHeight()
{
    static const int height = LineEdit(nullptr).sizeHint().height();
    return height;
}

// Breaks its text into the lines that its width asks for.
class CheckBox : public QCheckBox {
public:
    CheckBox(const QString &label, QWidget *parent) : QCheckBox(label, parent), m_label(label)
    {
        QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
        policy.setHeightForWidth(true);
        setSizePolicy(policy);
    }
    QString label() const { return m_label; }
    void setLabel(const QString &label)
    {
        m_label = label;
        setText(inLines(label, fontMetrics(), width() - beside()));
    }
    // Lines of more than some 140 letters are hard to read.
    QSize sizeHint() const override
    {
        const int width = std::min(fontMetrics().horizontalAdvance(m_label) + 1, 140 * fontMetrics().averageCharWidth())
            + beside();
        return {width, heightForWidth(width)};
    }
    QSize minimumSizeHint() const override { return sizeHint().boundedTo({200, QWIDGETSIZE_MAX}); }
    int heightForWidth(int width) const override
    {
        return std::max(editorHeight(),
                        fontMetrics().size(0, inLines(m_label, fontMetrics(), width - beside())).height() + 2);
    }

protected:
    void resizeEvent(QResizeEvent *event) override
    {
        QCheckBox::resizeEvent(event);
        setLabel(m_label);
    }

private:
    int beside() const
    {
        return style()->pixelMetric(QStyle::PM_IndicatorWidth, nullptr, this)
            + style()->pixelMetric(QStyle::PM_CheckBoxLabelSpacing, nullptr, this) + 4;
    }
    QString m_label;
};

} // namespace

CheckField::CheckField(const QString &label, QWidget *parent) : Field({}, parent), m_box(new CheckBox(label, this))
{
    place(m_box);
    setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Preferred);
    connect(m_box, &QCheckBox::clicked, this, &CheckField::userChose);
}

QString CheckField::label() const
{
    return static_cast<CheckBox *>(m_box)->label();
}

void CheckField::setLabel(const QString &label)
{
    static_cast<CheckBox *>(m_box)->setLabel(label);
    m_box->updateGeometry();
}

QVariant CheckField::value() const
{
    return int(m_box->isChecked());
}

QWidget *CheckField::editor() const
{
    return m_box;
}

void CheckField::showValue(const QVariant &value)
{
    m_box->setChecked(value.toInt() != 0);
}

namespace {

class OptionButton : public QRadioButton {
public:
    using QRadioButton::QRadioButton;

protected:
    // Qt's arrow keys choose only where another option was chosen.
    void keyPressEvent(QKeyEvent *event) override
    {
        QRadioButton::keyPressEvent(event);
        auto *next = qobject_cast<QAbstractButton *>(window()->focusWidget());
        if (next && next != this && next->group() == group() && !next->isChecked())
            next->click();
    }
};

} // namespace

OptionsField::OptionsField(const QString &label, const QList<ComboField::Option> &options, QWidget *parent)
    : Field(label, parent), m_group(new QButtonGroup(this)), m_options(options)
{
    auto *row = new QHBoxLayout;
    row->setSpacing(16);
    for (const ComboField::Option &option : options) {
        auto *button = new OptionButton(option.text, this);
        button->setFixedHeight(editorHeight());
        m_group->addButton(button, int(m_group->buttons().size()));
        row->addWidget(button);
    }
    static_cast<QVBoxLayout *>(layout())->addLayout(row);
    setFocusProxy(editor());
    connect(m_group, &QButtonGroup::idClicked, this, &OptionsField::userChose);
    connect(m_group, &QButtonGroup::idToggled, this, [this] { setFocusProxy(editor()); });
}

QVariant OptionsField::value() const
{
    const int chosen = m_group->checkedId();
    return chosen < 0 ? u"0"_s : m_options[chosen].code;
}

QString OptionsField::text() const
{
    const int chosen = m_group->checkedId();
    return chosen < 0 ? QString() : m_options[chosen].text;
}

bool OptionsField::isEmpty() const
{
    return m_group->checkedId() < 0;
}

QWidget *OptionsField::editor() const
{
    return m_group->checkedButton() ? m_group->checkedButton() : m_group->button(0);
}

void OptionsField::showValue(const QVariant &value)
{
    m_group->setExclusive(false);
    for (QAbstractButton *button : m_group->buttons())
        button->setChecked(m_options[m_group->id(button)].code == value.toString());
    m_group->setExclusive(true);
}

void OptionsField::editableChanged(bool editable)
{
    for (QAbstractButton *button : m_group->buttons())
        button->setEnabled(editable);
}
