#include "DataControl.h"

void DataControl::setSource(const Recordset::Source &source)
{
    m_rows = Recordset(source);
    emit rowsChanged();
    emit rowChanged();
}

void DataControl::storePending()
{
    if (m_rows.editing() == Recordset::NoEdit)
        return;
    if (beforeStore)
        beforeStore();
    m_rows.update();
}

void DataControl::refresh()
{
    storePending();
    m_rows.requery();
    emit rowsChanged();
    emit rowChanged();
}

void DataControl::reread()
{
    const qint64 key = m_rows.key();
    m_rows.requery();
    m_rows.moveTo(key);
    emit rowChanged();
}

void DataControl::moveTo(int position)
{
    if (position == m_rows.position())
        return;
    storePending();
    m_rows.move(position);
    emit rowChanged();
}

void DataControl::addNew()
{
    storePending();
    m_rows.addNew();
    emit rowChanged();
}

void DataControl::edit()
{
    m_rows.edit();
    emit rowChanged();
}

void DataControl::update()
{
    m_rows.update();
    emit rowsChanged();
    emit rowChanged();
}

void DataControl::cancelUpdate()
{
    m_rows.cancelUpdate();
    emit rowChanged();
}

void DataControl::remove()
{
    m_rows.remove();
    emit rowsChanged();
    emit rowChanged();
}

void DataControl::setValue(QByteArrayView column, const QVariant &value)
{
    if (m_rows.editing() == Recordset::NoEdit)
        m_rows.edit();
    m_rows.setValue(column, value);
    emit valueChanged(column.toByteArray());
}
