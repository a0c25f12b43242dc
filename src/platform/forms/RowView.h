#pragma once
#include <QTableView>

// A table of whole rows. In a list of one choice the buttons mean the current row, which stays marked when a click
// misses all of them. Home and End lead to the first and the last row.
class RowView : public QTableView {
public:
    explicit RowView(QWidget *parent);

protected:
    QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;
    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex &index, const QEvent *event) const override;
};
