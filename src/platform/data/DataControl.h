#pragma once
#include "Recordset.h"

#include <QObject>

// The recordset of a window, with notices for the fields and the grid bound to it.
//
// A value typed into a bound field begins an edit of the current row when none is under way; refresh(), a move and
// the closing of the window store it.
class DataControl : public QObject {
    Q_OBJECT
public:
    explicit DataControl(QObject *parent = nullptr) : QObject(parent) {}

    // Takes the source, without the row edited before, and reads it.
    void setSource(const Recordset::Source &source);
    const Recordset &rows() const { return m_rows; }

    // Stores the edits of the bound fields and reads the rows again; the first row becomes current.
    void refresh();
    // Reads the current row again, for what was stored beside this control.
    void reread();
    void moveTo(int position);

    // Stores the edits of the bound fields and stays on the row.
    void store();

    void addNew();
    void edit();
    void cancelUpdate();
    // Stores the edited row, or deletes the current one, together with what depends on it: when that fails, nothing
    // is stored and the row is still being edited as it was. After an update the first row is current, after a deletion
    // the one that followed.
    void update(const std::function<void()> &dependents = {});
    void remove(const std::function<void()> &dependents = {});

    // Numbers the rows in their order; inside update() and remove() a part of what depends on the row.
    void renumber() { m_rows.renumber(); }

    QVariant value(QByteArrayView column) const { return m_rows.value(column); }
    void setValue(QByteArrayView column, const QVariant &value);
    void setValue(QByteArrayView column, Money value) { setValue(column, QVariant(value.toDouble())); }

signals:
    void rowChanged();          // another row, or another state of the edit buffer: fields show their column again
    void rowsChanged();         // rows were read again, added or deleted: grids and totals begin anew
    void valueChanged(const QByteArray &column);

private:
    void together(void (Recordset::*change)(), const std::function<void()> &dependents);
    Recordset m_rows;
};
