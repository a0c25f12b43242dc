#pragma once
#include <QIcon>

// The drawings of menus, buttons and pages, sharp at every size. An unknown name gives an empty icon.
QIcon drawnIcon(const QString &name);
