#pragma once
#include <QList>
#include <QString>

// A removable volume that is mounted.
struct Drive {
    QString name;       // its label and place, for lists
    QString path;       // its root, without a slash at the end
};
QList<Drive> RemovableDrives();

// Names in a folder, hidden ones included. What systems keep in the root of every volume does not count. False when the
// folder cannot be read.
bool ListFolder(const QString &path, QStringList &names);
