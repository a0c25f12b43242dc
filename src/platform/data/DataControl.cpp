/*
 * Passes changes on to a Recordset and then emits the signals by which bound fields and grids
 * follow. Moving, adding and refreshing first store an edit under way, so typed values are not
 * lost. Saving and deleting both go through together(), which wraps them and their dependents in
 * one transaction.
 */
#include "DataControl.h"

void DataControl::setSource(const Recordset::Source &source)
{
    m_rows = Recordset(source);
    emit rowsChanged();
    emit rowChanged();
}

void DataControl::store()
{
    if (m_rows.editing() != Recordset::NoEdit)
        m_rows.update();
}

void DataControl::refresh()
{
    store();
    setSource(m_rows.source());
}

void DataControl::reread()
{
    m_rows.reread();
    emit rowChanged();
}

void DataControl::moveTo(int position)
{
    if (position == m_rows.position())
        return;
    store();
    m_rows.move(position);
    emit rowChanged();
}

void DataControl::addNew()
{
    store();
    m_rows.addNew();
    emit rowChanged();
}

void DataControl::edit()
{
    m_rows.edit();
    emit rowChanged();
}

void DataControl::cancelUpdate()
{
    m_rows.cancelUpdate();
    emit rowChanged();
}

void DataControl::together(void (Recordset::*change)(), const std::function<void()> &dependents)
{
    // The rollback restores only the database; this copy brings back the rows and the edit buffer.
    const Recordset before = m_rows;
    const bool removing = change == &Recordset::remove;
    const int position = removing ? m_rows.position() : 0;
    try {
        Transaction transaction;
        (m_rows.*change)();
        if (!removing)          // the order of the others stays
            m_rows.arrange();
        if (dependents)
            dependents();
        transaction.commit();
    } catch (...) {
        m_rows = before;
        throw;
    }
    m_rows.reread();
    // An update leads to the first row. Deleting the last of three rows, position 2, leads to
    // position 1.
    m_rows.move(std::min(position, m_rows.count() - 1));
    emit rowsChanged();
    emit rowChanged();
}

void DataControl::update(const std::function<void()> &dependents) { together(&Recordset::update, dependents); }
void DataControl::remove(const std::function<void()> &dependents) { together(&Recordset::remove, dependents); }

void DataControl::setValue(QByteArrayView column, const QVariant &value)
{
    // setValue() needs an edit under way.
    if (m_rows.editing() == Recordset::NoEdit)
        m_rows.edit();
    m_rows.setValue(column, value);
    emit valueChanged(column.toByteArray());
}
