#include "FlowLayout.h"

#include <QGroupBox>
#include <QStyle>
#include <QWidget>

namespace {

// A group of items keeps its row to itself, but frames may stand side by side.
bool isGroup(QLayoutItem *item) { return item->widget() && dynamic_cast<FlowLayout *>(item->widget()->layout()); }
bool isFrame(QLayoutItem *item) { return qobject_cast<QGroupBox *>(item->widget()); }
bool grows(const QLayoutItem *item) { return item->widget() && item->widget()->sizePolicy().horizontalStretch() > 0; }
bool shareRow(QLayoutItem *a, QLayoutItem *b) { return (!isGroup(a) && !isGroup(b)) || (isFrame(a) && isFrame(b)); }

} // namespace

FlowLayout::FlowLayout(QWidget *parent) : QLayout(parent)
{
    setSpacing(12);
}

FlowLayout::~FlowLayout()
{
    qDeleteAll(m_items);
}

QLayoutItem *FlowLayout::takeAt(int index)
{
    return index >= 0 && index < m_items.size() ? m_items.takeAt(index) : nullptr;
}

Qt::Orientations FlowLayout::expandingDirections() const
{
    return std::any_of(m_items.begin(), m_items.end(), grows) ? Qt::Horizontal : Qt::Orientations();
}

QSize FlowLayout::minimumSize() const
{
    QSize size;
    for (const QLayoutItem *item : m_items)
        size = size.expandedTo(item->minimumSize());
    const QMargins margins = contentsMargins();
    return size + QSize(margins.left() + margins.right(), margins.top() + margins.bottom());
}

QSize FlowLayout::sizeHint() const
{
    int width = 0;
    for (QLayoutItem *item : m_items)
        if (!item->isEmpty())
            width += item->sizeHint().width() + (width > 0 ? spacing() : 0);
    const QMargins margins = contentsMargins();
    return {width + margins.left() + margins.right(), minimumSize().height()};
}

void FlowLayout::setGeometry(const QRect &rect)
{
    QLayout::setGeometry(rect);
    place(rect, true);
}

int FlowLayout::place(const QRect &rect, bool move) const
{
    const QRect area = rect.marginsRemoved(contentsMargins());
    int x = area.x(), y = area.y(), rowHeight = 0;
    QList<QLayoutItem *> row;
    // An item that is wider than the whole area, or takes any width, gets its width and breaks its own rows.
    const auto sizeOf = [&](const QLayoutItem *item) {
        const QSize size = item->sizeHint();
        const bool whole = size.width() > area.width()
            || (item->expandingDirections() & Qt::Horizontal && !grows(item));
        return !whole ? size
            : QSize(area.width(), item->hasHeightForWidth() ? item->heightForWidth(area.width()) : size.height());
    };
    const auto endRow = [&] {
        int left = area.x(), growing = int(std::count_if(row.begin(), row.end(), grows));
        int spare = std::max(area.right() + 1 + spacing() - x, 0);
        for (QLayoutItem *item : row) {
            QSize size = sizeOf(item);
            if (grows(item)) {
                const int more = std::clamp(item->maximumSize().width() - size.width(), 0, spare / growing--);
                size.rwidth() += more;
                spare -= more;
            }
            if (move)
                item->setGeometry({QPoint(left, y + rowHeight - size.height()), size});
            left += size.width() + spacing();
        }
        row.clear();
    };
    for (QLayoutItem *item : m_items) {
        if (item->isEmpty())
            continue;
        const QSize size = sizeOf(item);
        if (!row.isEmpty() && (x + size.width() > area.right() + 1 || !shareRow(row.last(), item))) {
            endRow();
            y += rowHeight + spacing();
            x = area.x();
            rowHeight = 0;
        }
        row.append(item);
        x += size.width() + spacing();
        rowHeight = std::max(rowHeight, size.height());
    }
    endRow();
    return y + rowHeight - rect.y() + contentsMargins().bottom();
}
