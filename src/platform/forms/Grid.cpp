/*
 * Shows the rows of a DataControl in a table and keeps the two in step. The model copies nothing:
 * it reads a cell from the recordset when the view asks. A row chosen in the view goes to
 * DataControl::moveTo, and a move of the data comes back through followRow, with m_following
 * keeping that return from starting a second move. Scrolling, resizing, new rows and new totals
 * lead to fitColumns, which measures what is in sight and marks its own changes with m_fitting.
 * Typed letters go from the view to search and on to find, which asks the database.
 */
#include "Grid.h"

#include "MessageBox.h"
#include "RowView.h"
#include "Style.h"

#include <QMetaMethod>

static constexpr int Padding = 14;      // beside the texts of a column

// Reads columns and rows through m_grid at every call, so a change of either must be followed by
// reset before the view asks again.
class Grid::Model : public QAbstractTableModel {
public:
    explicit Model(const Grid &grid) : m_grid(grid) {}
    void reset()
    {
        beginResetModel();
        endResetModel();
    }
    int rowCount(const QModelIndex &parent = {}) const override
    {
        return parent.isValid() || !m_grid.m_data ? 0 : m_grid.m_data->rows().count();
    }
    int columnCount(const QModelIndex &parent = {}) const override
    {
        return parent.isValid() ? 0 : int(m_grid.m_columns.size());
    }
    QVariant data(const QModelIndex &index, int role) const override
    {
        if (!index.isValid())       // Ctrl+C in an empty list asks for no cell
            return {};
        const GridColumn &column = m_grid.m_columns[index.column()];
        if (role == Qt::TextAlignmentRole)
            return alignment(column);
        if ((role != Qt::DisplayRole && role != Qt::ToolTipRole) || index.row() >= rowCount())
            return {};
        const QVariant value = m_grid.m_data->rows().valueAt(index.row(), column.column);
        // The padding counts as needed room: a text of 90 pixels in a column of 100 gets a
        // tooltip, since 90 + 14 is more than 100, and in one of 104 it gets none.
        const QString text = column.format ? column.format(value) : value.toString();
        // What is cut is told beside it.
        return role == Qt::ToolTipRole && m_grid.fontMetrics().horizontalAdvance(text) + Padding
            <= m_grid.view()->columnWidth(index.column()) ? QVariant() : text;
    }
    QVariant headerData(int section, Qt::Orientation, int role) const override
    {
        const GridColumn &column = m_grid.m_columns[section];
        // The title is broken to the column's present width, so the header has to be told when
        // widths change, as fitColumns does.
        return role == Qt::DisplayRole
            ? QVariant(m_grid.titleWithin(section, m_grid.view()->columnWidth(section) - Padding))
            : role == Qt::TextAlignmentRole ? alignment(column)
            : role == Qt::ToolTipRole ? QVariant(column.title) : QVariant();
    }

private:
    static QVariant alignment(const GridColumn &column)
    {
        return int(column.number ? Qt::AlignRight | Qt::AlignVCenter : Qt::AlignLeft | Qt::AlignVCenter);
    }
    const Grid &m_grid;
};

class Grid::View : public RowView {
public:
    explicit View(Grid *grid) : RowView(grid), m_grid(grid) {}
    void keyboardSearch(const QString &text) override { m_grid->search(text); }
    using QTableView::updateGeometries;

protected:
    void resizeEvent(QResizeEvent *event) override
    {
        QTableView::resizeEvent(event);
        m_grid->fitColumns();
    }
    void keyPressEvent(QKeyEvent *event) override
    {
        // The view's own handling comes first: it emits activated and then leaves Enter ignored,
        // which would undo an earlier accept. With nothing connected to Grid::activated the key
        // stays ignored and can reach the default button.
        QTableView::keyPressEvent(event);
        // An Enter that activates a row is not for the default button too.
        if ((event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
            && m_grid->isSignalConnected(QMetaMethod::fromSignal(&Grid::activated)))
            event->accept();
    }

private:
    Grid *m_grid;
};

// Totals below their columns, wherever these are scrolled or dragged to. A total that is alone stays in sight even when
// its column does not, with the title of that.
class Grid::Footer : public QWidget {
public:
    explicit Footer(Grid *grid) : QWidget(grid), m_grid(grid)
    {
        connect(grid->m_view->horizontalHeader(), &QHeaderView::sectionResized, this, qOverload<>(&QWidget::update));
        connect(grid->m_view->horizontalScrollBar(), &QScrollBar::valueChanged, this, qOverload<>(&QWidget::update));
        setFixedHeight(grid->m_view->verticalHeader()->defaultSectionSize());
        hide();
    }
    QStringList texts;
    QFont boldFont() const
    {
        QFont bold = font();
        bold.setBold(true);
        return bold;
    }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter painter(this);
        QStyleOptionHeader band;
        band.initFrom(this);
        style()->drawControl(QStyle::CE_HeaderEmptyArea, &band, &painter, this);
        painter.setFont(boldFont());
        painter.setPen(palette().color(QPalette::Text));
        const int left = m_grid->m_view->viewport()->mapTo(m_grid, QPoint()).x();
        const int margin = style()->pixelMetric(QStyle::PM_FocusFrameHMargin, nullptr, m_grid->m_view) + 1;
        const bool alone = texts.size() - texts.count(QString()) == 1;
        QString label = u"TOTAL"_s;
        int first = 0;
        // From right to left, so that first ends at the leftmost total and the label is written
        // before it.
        for (int i = int(std::min(texts.size(), m_grid->m_columns.size())) - 1; i >= 0; --i) {
            if (texts[i].isEmpty())
                continue;
            const int room = m_grid->m_view->columnWidth(i);
            first = left + m_grid->m_view->columnViewportPosition(i);
            // In a footer of 400 pixels a column of 100 that begins at 350 would end at 450, so
            // its total is drawn from 300, where the header above no longer tells what it belongs
            // to.
            if (alone && first + room > width()) {
                first = width() - room;
                label += u" - "_s + m_grid->m_columns[i].title;
            }
            painter.drawText(QRect(first + margin, 0, room - 2 * margin, height()), Qt::AlignVCenter
                             | (m_grid->m_columns[i].number ? Qt::AlignRight : Qt::AlignLeft), texts[i]);
        }
        painter.drawText(QRect(0, 0, first - margin, height()), Qt::AlignVCenter | Qt::AlignRight, label);
    }

private:
    Grid *m_grid;
};

Grid::Grid(QWidget *parent)
    : QWidget(parent), m_view(new View(this)), m_model(new Model(*this)),
      m_sideways(new QScrollBar(Qt::Horizontal, this))
{
    m_model->setParent(this);
    m_view->setModel(m_model);
    m_view->setWordWrap(false);
    m_view->setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
    m_view->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    m_view->verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    m_view->verticalHeader()->setMinimumSectionSize(1);
    m_view->verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 9);
    setFocusProxy(m_view);

    m_footer = new Footer(this);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(m_view);
    column->addWidget(m_footer);
    column->addWidget(m_sideways);

    // The scroll bar stands below the footer.
    QScrollBar *inner = m_view->horizontalScrollBar();
    m_sideways->hide();
    connect(inner, &QScrollBar::rangeChanged, this, [this, inner](int least, int most) {
        m_sideways->setRange(least, most);
        m_sideways->setPageStep(inner->pageStep());
        m_sideways->setSingleStep(inner->singleStep());
        m_sideways->setVisible(most > least);
    });
    // The two bars set each other. That ends by itself, since setValue emits nothing when the
    // value is already there.
    connect(inner, &QScrollBar::valueChanged, m_sideways, &QScrollBar::setValue);
    connect(m_sideways, &QScrollBar::valueChanged, inner, &QScrollBar::setValue);

    connect(m_view->verticalScrollBar(), &QScrollBar::valueChanged, this, &Grid::fitColumns);
    // Widths set by fitColumns arrive here too. Without the check they would count as chosen by
    // the user and no longer be fitted.
    connect(m_view->horizontalHeader(), &QHeaderView::sectionResized, this, [this](int column, int, int width) {
        if (!m_fitting)
            m_dragged[column] = width;
    });

    connect(m_view, &QAbstractItemView::activated, this,
            [this](const QModelIndex &index) { emit activated(index.row()); });
    // Changes made by followRow are skipped, as the data is already there. When moveTo fails,
    // followRow puts the view back on the row that the data is at.
    connect(m_view->selectionModel(), &QItemSelectionModel::currentRowChanged, this,
            [this](const QModelIndex &current) {
        if (m_following || !m_data || !current.isValid())
            return;
        try {
            m_data->moveTo(current.row());
        } catch (const DatabaseError &error) {
            MessageBox::show(error.text(), MessageBox::Error);
            followRow();
        }
    });
    // Rows are taken out before new ones are added at the end, which keeps the order: 3, 7 and 5
    // marked in turn and 7 unmarked leave 3, 5.
    connect(m_view->selectionModel(), &QItemSelectionModel::selectionChanged, this,
            [this](const QItemSelection &marked, const QItemSelection &unmarked) {
        QSet<int> gone;
        for (const QItemSelectionRange &range : unmarked)
            for (int row = range.top(); row <= range.bottom(); ++row)
                gone.insert(row);
        m_marked.removeIf([&](int row) { return gone.contains(row); });
        for (const QItemSelectionRange &range : marked)
            for (int row = range.top(); row <= range.bottom(); ++row)
                m_marked.append(row);
    });
}

QSize Grid::sizeHint() const
{
    const int row = m_view->verticalHeader()->defaultSectionSize();
    return {QWidget::sizeHint().width(), m_view->horizontalHeader()->sizeHint().height() + 5 * row};
}

QTableView *Grid::view() const
{
    return m_view;
}

Grid::~Grid()
{
    // The view still reads the columns, scrolls and changes its row while it is deleted.
    m_view->horizontalScrollBar()->disconnect(this);
    m_view->verticalScrollBar()->disconnect(this);
    m_view->selectionModel()->disconnect(this);
    // As a child it would be deleted only by the base class, after m_columns and the other members
    // are gone.
    delete m_view;
}

void Grid::setColumns(const QList<GridColumn> &columns)
{
    // Measured and dragged widths are kept by column number and mean nothing for new columns. With
    // m_room at 0 the fit runs even if the room is the same, and the model is reset first because
    // the fit reads cells through it.
    m_columns = columns;
    m_widest.fill(0, m_columns.size());
    m_dragged.clear();
    m_room = 0;
    m_model->reset();
    fitColumns();
    followRow();
}

void Grid::setData(DataControl *data)
{
    if (m_data)
        m_data->disconnect(this);
    m_data = data;
    // Marks are row numbers, which may now mean other rows, and a model reset clears the selection
    // without selectionChanged, so they are cleared by hand. The reset also loses the current
    // cell, which followRow sets again.
    const auto readAgain = [this] {
        m_marked.clear();
        m_model->reset();
        fitColumns();
        followRow();
    };
    connect(data, &DataControl::rowsChanged, this, readAgain);
    connect(data, &DataControl::rowChanged, this, &Grid::followRow);
    readAgain();
}

QString Grid::titleWithin(int column, int width) const
{
    return inLines(m_columns[column].title, m_view->horizontalHeader()->fontMetrics(), width);
}

void Grid::fitColumns()
{
    // Changing widths can move the scroll bars or resize the view, which leads back here.
    if (m_fitting)
        return;
    const QScopedValueRollback fitting(m_fitting, true);
    const int first = std::max(m_view->rowAt(0), 0), room = m_view->viewport()->width();
    const QList<int> before = m_widest;
    // One more for a row cut at the edge: 260 pixels with rows of 25 give 10 + 1.
    const int rows = m_view->viewport()->height() / m_view->verticalHeader()->defaultSectionSize() + 1;
    for (int i = 0; i < m_columns.size(); ++i) {
        // Until setColumns a measured width only grows, so columns do not shrink again while the
        // user scrolls.
        m_widest[i] = std::max(m_widest[i], QFontMetrics(m_footer->boldFont()).horizontalAdvance(footer(i)));
        for (int row = first; row < std::min(first + rows, m_model->rowCount()); ++row)
            m_widest[i] = std::max(m_widest[i], fontMetrics().horizontalAdvance(cellText(row, i)));
    }
    if (std::exchange(m_room, room) == room && m_widest == before)
        return;

    // A long title takes two lines. Where the room is short, columns without a text go first, and titles take more. The
    // current column stays: from a hidden one the arrow keys lead nowhere.
    const QFontMetrics metrics = m_view->horizontalHeader()->fontMetrics();
    const int current = std::max(m_view->currentIndex().column(), 0);
    // A width of 0 means hidden. Other columns start at their text and grow by 4 until the title
    // fits in the given number of lines: a text of 50 and a title needing 57 give 58, with padding
    // 72. A width that the user dragged replaces the result.
    const auto fit = [&](int lines, bool all) {
        QList<int> widths = m_widest;
        for (int i = 0; i < m_columns.size(); ++i) {
            if (widths[i] == 0 && !all && i != current && !m_dragged.contains(i))
                continue;
            while (metrics.size(0, titleWithin(i, widths[i])).width() > widths[i]
                   || titleWithin(i, widths[i]).count(u'\n') >= lines)
                widths[i] += 4;
            widths[i] = m_dragged.value(i, widths[i] + Padding);
        }
        return widths;
    };
    QList<int> widths = fit(2, true);
    const auto fits = [&] { return std::accumulate(widths.begin(), widths.end(), 0) <= room; };
    // Starts at two lines again, because the first try also showed the empty columns. A list
    // without rows keeps them all.
    for (int lines = 2; lines <= 5 && !fits(); ++lines)
        widths = fit(lines, m_model->rowCount() == 0);
    // Texts give way, but no word of a title is cut.
    QList<int> words;
    for (int i = 0; i < m_columns.size(); ++i)
        words.append(metrics.size(0, titleWithin(i, 0)).width() + Padding);
    const int least = 10 * fontMetrics().horizontalAdvance(u'0') + Padding;
    // The limit sinks a pixel at a time and touches only what is wider: text columns of 300 and
    // 120 in a room of 370 end as 250 and 120.
    for (int most = room; most >= least && !fits(); --most)
        for (int i = 0; i < m_columns.size(); ++i)
            if (!m_columns[i].number && !m_columns[i].whole && !m_dragged.contains(i))
                widths[i] = std::min(widths[i], std::max(most, words[i]));

    for (int i = 0; i < m_columns.size(); ++i) {
        m_view->setColumnHidden(i, widths[i] == 0);
        if (widths[i] > 0)
            m_view->setColumnWidth(i, widths[i]);
    }
    // The titles were broken for the old widths, and their number of lines decides the height of
    // the header and so sizeHint.
    emit m_model->headerDataChanged(Qt::Horizontal, 0, int(m_columns.size()) - 1);
    m_view->updateGeometries();
    updateGeometry();
}

void Grid::followRow()
{
    if (!m_data)
        return;
    m_view->viewport()->update();
    const int row = m_data->rows().position();
    if (!m_data->rows().atRow() || row >= m_model->rowCount())
        return;
    if (row == m_view->currentIndex().row())
        return fitColumns();        // its texts may have changed
    // Keeps the handler of currentRowChanged from moving the data to the row where it already is.
    QScopedValueRollback following(m_following, true);
    m_view->setCurrentIndex(m_model->index(row, std::max(m_view->currentIndex().column(), 0)));
}

QString Grid::cellText(int row, int column) const
{
    return m_model->index(row, column).data().toString();
}

void Grid::setFooter(int column, const QString &text)
{
    while (m_footer->texts.size() <= column)
        m_footer->texts.append(QString());
    m_footer->texts[column] = text;
    m_footer->setVisible(!m_footer->texts.join(QString()).isEmpty());
    m_footer->update();
    m_room = 0;
    fitColumns();
}

QString Grid::footer(int column) const
{
    return m_footer->texts.value(column);
}

void Grid::setMultiSelection(bool on)
{
    m_view->setSelectionMode(on ? QAbstractItemView::ExtendedSelection : QAbstractItemView::SingleSelection);
}

QList<int> Grid::selectedRows() const
{
    return m_marked;
}

int Grid::find(const GridColumn &column, const QString &typed) const
{
    const Recordset &rows = m_data->rows();
    const QString name = QString::fromLatin1(column.column);
    // The number's text must begin with what was typed: 1.234,5 becomes 1234.5, with which 1234.50
    // begins. Typing 12 can find 12.00 as well as 123.00.
    if (column.number)
        return rows.find(u"instr(printf('%.2f', %1), ?) = 1"_s.arg(name),
                         {QString(typed).remove(u'.').replace(u',', u'.')});
    const QString wanted = searchKey(typed);
    const int row = wanted.isEmpty() ? -1 : rows.find(u"instr(searchkey(%1), ?) = 1"_s.arg(name), {wanted});
    if (row >= 0 || wanted.isEmpty() || !column.format)
        return row;

    // A code is shown by its name.
    QVariantList codes;
    // Reached only when the stored values gave nothing. Up to 500 different codes from the same
    // source are formatted, and those whose name begins with the typed key are searched for: two
    // codes give IN (?,?).
    const Recordset::Source &source = rows.source();
    for (Query code(u"SELECT DISTINCT %1 FROM %2%3 LIMIT 500"_s.arg(name, source.table,
             source.where.isEmpty() ? QString() : u" WHERE "_s + source.where), source.values); code.next();)
        if (searchKey(column.format(code.value(0))).startsWith(wanted))
            codes.append(code.value(0));
    return codes.isEmpty() ? -1
        : rows.find(u"%1 IN (%2)"_s.arg(name, QStringList(codes.size(), u"?"_s).join(u',')), codes);
}

// As in a combo, what fits no row leaves the choice as it was until the user pauses.
void Grid::search(const QString &text)
{
    const QModelIndex now = m_view->currentIndex();
    if (!now.isValid() || !m_data)
        return;
    // A new word begins after 1.5 seconds without a key, or when the current cell is not where the
    // last search ended, as after an arrow key.
    if (!m_pause.isValid() || m_pause.elapsed() > 1500 || now != m_found) {
        m_typed.clear();
        m_start = now;
    }
    m_pause.start();
    m_typed += text;

    const int row = find(m_columns[now.column()], m_typed);
    // Each key searches for the whole word so far. From row 4, m may lead to row 9; if mx is then
    // found nowhere, the choice goes back to 4, where the word began.
    m_view->setCurrentIndex(row >= 0 ? m_model->index(row, now.column()) : QModelIndex(m_start));
    // Read back rather than taken from row, since a failed moveTo can leave the view on another
    // one.
    m_found = m_view->currentIndex();
}
