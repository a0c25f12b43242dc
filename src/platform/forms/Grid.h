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
    int width = 0;                              // in characters; 0: from the title and the first rows
    bool number = false;                        // aligned to the right
};

// Shows the rows of a DataControl, whose current row it follows and moves. Only the rows on the screen are read, so
// that a list of 100,000 scrolls at once. Typing searches the current column.
class Grid : public QWidget {
    Q_OBJECT
public:
    explicit Grid(QWidget *parent = nullptr);
    ~Grid() override;
    // Room for a few rows; more is what the window has to spare.
    QSize sizeHint() const override { return {QWidget::sizeHint().width(), 150}; }
    void setColumns(const QList<GridColumn> &columns);
    void setData(DataControl *data);
    QTableView *view() const;
    QString cellText(int row, int column) const;

    // The line below the rows, shown once any column has a text.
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
    View *m_view;
    Model *m_model;
    Footer *m_footer;
    QScrollBar *m_sideways;
    DataControl *m_data = nullptr;
    QList<GridColumn> m_columns;
    QList<int> m_marked;        // rows in the order of marking
    QString m_typed;            // searched for, and where it led
    QPersistentModelIndex m_found;
    QElapsedTimer m_pause;
    bool m_following = false;
};
