#include "Field.h"

#include "Style.h"

namespace {

// A column may hold Null for an empty text and a number for digits.
bool same(const QVariant &a, const QVariant &b)
{
    return a == b || a.toString() == b.toString();
}

} // namespace

Field::Field(const QString &label, QWidget *parent) : QWidget(parent), m_text(label), m_label(new QLabel(this))
{
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(2);
    column->addWidget(m_label);
    setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
    fitLabel();
}

QString Field::label() const
{
    return m_text;
}

void Field::setLabel(const QString &label)
{
    if (label == m_text)
        return;
    m_text = label;
    fitLabel();
}

void Field::place(QWidget *editor)
{
    layout()->addWidget(editor);
    setFocusProxy(editor);
    m_label->setBuddy(editor);
}

void Field::setEditorWidth(int characters)
{
    m_room = fontMetrics().horizontalAdvance(u'0') * characters + 16;
    fitLabel();
}

void Field::setLongest(int width)
{
    m_longest = std::max(m_longest, width);
    fitLabel();
}

QSize Field::sizeHint() const
{
    const QSize hint = QWidget::sizeHint();
    return m_room > 0 ? QSize(std::max(m_room, m_label->minimumWidth()), hint.height()) : hint;
}

QSize Field::minimumSizeHint() const
{
    if (m_room == 0)
        return QWidget::minimumSizeHint();
    const int least = fontMetrics().horizontalAdvance(u'0') * 36;
    const QSize hint = sizeHint();
    return m_room > least ? QSize(std::max(least, m_label->minimumWidth()), hint.height()) : hint;
}

void Field::fitLabel()
{
    // A narrow field grows a little for its label; a much longer one takes two lines.
    const QFontMetrics metrics = m_label->fontMetrics();
    constexpr int margin = 2;       // letters reach beyond their advance
    const int whole = metrics.horizontalAdvance(m_text) + margin;
    int width = whole;
    QString lines = m_text;
    if (m_room > 0 && whole > m_room * 5 / 4)
        for (width = m_room;; width += 8) {
            lines = inLines(m_text, metrics, width - margin);
            if (lines.count(u'\n') < 2 && metrics.size(0, lines).width() <= width - margin)
                break;
        }
    m_label->setText(lines);
    m_label->setVisible(!m_text.isEmpty());
    m_label->setMinimumWidth(width);
    m_label->setFixedHeight(metrics.size(0, lines).height());
    // Below a much longer label the control is as wide as what it holds.
    if (QWidget *control = m_label->buddy()) {
        const bool narrow = m_room > 0 && width > 2 * m_room;
        layout()->setAlignment(control, narrow ? Qt::AlignLeft : Qt::Alignment());
        control->setMinimumWidth(narrow ? m_room : 0);
    }
    const bool grows = m_room > 0 && m_longest > m_room;
    QSizePolicy policy = sizePolicy();
    policy.setHorizontalPolicy(grows ? QSizePolicy::Preferred : QSizePolicy::Maximum);
    policy.setHorizontalStretch(grows);
    setSizePolicy(policy);
    setMaximumWidth(grows ? m_longest : QWIDGETSIZE_MAX);
    updateGeometry();
}

void Field::bind(DataControl *data, const QByteArray &column)
{
    if (m_data)
        m_data->disconnect(this);
    m_data = column.isEmpty() ? nullptr : data;
    m_column = column;
    if (!m_data)
        return;
    connect(m_data, &DataControl::rowChanged, this, [this] {
        showColumn();
        m_entered = value();
    });
    connect(m_data, &DataControl::valueChanged, this, [this](const QByteArray &changed) {
        if (changed.compare(m_column, Qt::CaseInsensitive) == 0)
            showColumn();
    });
    showColumn();
}

bool Field::hasRows() const
{
    return m_data && !m_data->rows().source().table.isEmpty();
}

bool Field::isEdited() const
{
    return m_data && m_data->rows().editing() != Recordset::NoEdit;
}

void Field::showColumn()
{
    if (m_showing || !hasRows())
        return;
    const QVariant stored = m_data->value(m_column);
    // What is being typed stays as it is, "12," as well as "12,00". A number that was blank still shows its zero.
    if (same(stored, value()) && (!text().isEmpty() || editor()->hasFocus()))
        return;
    // An amount that its row does not hold yet is zero.
    showValue(stored.isNull() && m_data->rows().atRow() ? QVariant(u""_s) : stored);
    m_entered = value();
    if (announce())
        m_checked = true;
}

void Field::store()
{
    if (!m_data || (!m_data->rows().atRow() && !isEdited()) || same(m_data->value(m_column), value()))
        return;
    {
        QScopedValueRollback showing(m_showing, true);
        m_data->setValue(m_column, value());
    }
    showColumn();       // a handler may have changed it once more
}

bool Field::announce()
{
    if (same(value(), m_known))
        return false;
    m_known = value();
    m_checked = false;
    emit changed();
    return true;
}

void Field::setValue(const QVariant &value)
{
    showValue(value);
    m_entered = this->value();
    store();
    announce();
}

void Field::keepValue(const QVariant &value)
{
    showValue(value);
    if (hasRows() && !isEdited())
        showColumn();
    else
        setValue(this->value());
}

void Field::userChanged()
{
    store();
    if (announce())
        emit edited();
}

void Field::setEditable(bool editable)
{
    m_editable = editable;
    editableChanged(editable);
}

bool Field::leave()
{
    if (!m_editable)
        return true;
    const bool whole = complete();
    if (whole && m_checked)
        return true;
    m_checked = true;       // the check itself may lead here
    bool accepted = false;
    const auto done = qScopeGuard([&] { m_checked = accepted; });
    accepted = whole && (!leaving || leaving()) && enter();
    if (!accepted && (!editor()->window()->focusWidget() || isAncestorOf(editor()->window()->focusWidget()))) {
        editor()->setFocus();
        selectAll();
    }
    return accepted;
}

bool Field::enter()
{
    const QVariant value = this->value();
    if (same(value, m_entered))
        return true;
    emit entered(std::exchange(m_entered, value));
    return same(value, this->value());
}

void Field::enterValue(const QVariant &value)
{
    showValue(value);
    userChose();
}

bool Field::giveUp()
{
    if (same(value(), m_entered) && !overflows())
        return false;
    showValue(m_entered);
    userChanged();
    m_checked = true;
    selectAll();
    return true;
}
