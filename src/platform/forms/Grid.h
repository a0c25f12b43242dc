#pragma once
#include "platform/data/DataControl.h"

#include <QElapsedTimer>
#include <QPersistentModelIndex>
#include <QWidget>

class QScrollBar;
class QTableView;

struct GridColumn {
    QByteArray column;                          // of the row
    QString title = {};
    std::function<QString(const QVariant &)> format = {};       // none: as it is
    bool number = false;                        // aligned to the right
    bool whole = false;                         // never cut, as what users copy from here
};

// Shows the rows of a DataControl, whose current row it follows and moves. Only the rows on the screen are read, so
// that a list of 100,000 scrolls at once. Typing searches the current column.
//
// Columns are as wide as the rows shown so far need. In a narrow window those that these rows leave empty are hidden
// and texts give way, the longest first.
class Grid : public QWidget {
    Q_OBJECT
public:
    explicit Grid(QWidget *parent = nullptr);
    ~Grid() override;
    // Room for a few rows; more is what the window has to spare.
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return {QWidget::minimumSizeHint().width(), sizeHint().height()}; }
    void setColumns(const QList<GridColumn> &columns);
    void setData(DataControl *data);
    QTableView *view() const;
    QString cellText(int row, int column) const;

    // Totals in a line below the rows, shown once there is one.
    void setFooter(int column, const QString &text);
    QString footer(int column) const;

    // Several rows may be marked with Ctrl and Shift; they are told in the order of marking.
    void setMultiSelection(bool on);
    QList<int> selectedRows() const;

signals:
    void activated(int row);                    // Enter or a double click

private:
    class Model;
    class View;
    class Footer;
    void search(const QString &text);
    int find(const GridColumn &column, const QString &typed) const;
    void followRow();
    void fitColumns();
    QString titleWithin(int column, int width) const;
    View *m_view;
    Model *m_model;
    Footer *m_footer;
    QScrollBar *m_sideways;
    DataControl *m_data = nullptr;
    QList<GridColumn> m_columns;
    QList<int> m_widest;        // text of each column
    QHash<int, int> m_dragged;  // columns to a width that the user chose
    QList<int> m_marked;        // rows in the order of marking
    QString m_typed;            // searched for, where that began and where it led
    QPersistentModelIndex m_start, m_found;
    QElapsedTimer m_pause;
    int m_room = 0;             // for the columns, when they were fitted last; 0: not yet
    bool m_following = false, m_fitting = false;
};
