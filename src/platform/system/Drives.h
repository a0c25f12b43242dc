#pragma once
#include <QList>
#include <QString>

// A removable volume that is mounted.
struct Drive {
    QString name;       // its label and place, for lists
    QString path;       // its root, without a slash at the end
    bool writable = true;
};
QList<Drive> RemovableDrives();
// Whether the volume is still there. An empty folder may remain in the place of one that was pulled out.
bool IsPluggedIn(const QString &path);
bool IsOpticalDisc(const QString &path);

// Names in a folder as a file manager shows them: not what systems leave there unasked, hidden or not. False when the
// folder cannot be read.
bool ListFolder(const QString &path, QStringList &names);

// Where users keep their files: the folder of their documents, or their home where there is none.
QString DocumentsFolder();
