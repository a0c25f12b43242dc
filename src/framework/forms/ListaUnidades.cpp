#include "ListaUnidades.h"

#include "platform/system/Drives.h"

ListaUnidades::ListaUnidades(Lado lado, const QString &esteComputador, QWidget *parent)
    : QComboBox(parent), m_lado(lado), m_esteComputador(esteComputador)
{
    // The name of a volume may be long, and a folder stands beside it.
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    setMinimumContentsLength(20);
    atualiza();
    auto *timer = new QTimer(this);
    connect(timer, &QTimer::timeout, this, &ListaUnidades::atualiza);
    timer->start(2000);
}

void ListaUnidades::escolhe(const QString &pasta)
{
    int unidade = 0;
    while (unidade < count() - 1 && !(pasta + u'/').startsWith(itemData(unidade).toString() + u'/'))
        ++unidade;
    setCurrentIndex(unidade);
}

void ListaUnidades::atualiza()
{
    const QString chosen = volume();
    QList<Drive> units = RemovableDrives();
    if (m_lado == Lado::Destino)
        units.removeIf([](const Drive &unit) { return !unit.writable; });
    const auto isChosen = [&](const Drive &unit) { return unit.path == chosen; };
    // One that was pulled out stays chosen, so that a file does not end up elsewhere unnoticed.
    if (!chosen.isEmpty() && std::none_of(units.begin(), units.end(), isChosen))
        units.append({currentText(), chosen});
    units.append({m_esteComputador, QString()});
    bool same = units.size() == count();
    for (int i = 0; same && i < units.size(); ++i)
        same = itemData(i).toString() == units[i].path;
    // A closed list belongs to a window that is working.
    if (same || (!isEnabled() && count() > 0))
        return;
    const QSignalBlocker quiet(this);
    clear();
    for (const Drive &unit : units)
        addItem(unit.name, unit.path);
    view()->setMinimumWidth(view()->sizeHintForColumn(0));
    const int place = findData(chosen);
    setCurrentIndex(place < 0 ? count() - 1 : place);
}
