#include "Drives.h"

#include <QDir>
#include <QStorageInfo>

// Desktops mount what is plugged in below these.
static bool isPlaceOfDrives(const QString &path)
{
    return path.startsWith(u"/media/") || path.startsWith(u"/run/media/") || path.startsWith(u"/mnt/");
}

QList<Drive> RemovableDrives()
{
    QList<Drive> drives;
    for (const QStorageInfo &volume : QStorageInfo::mountedVolumes()) {
        const QString path = volume.rootPath();
        if (!isPlaceOfDrives(path))
            continue;
        const QString label = volume.name().isEmpty() ? QDir(path).dirName() : volume.name();
        drives.append({u"%1 (%2)"_s.arg(label, path), path, !volume.isReadOnly()});
    }
    return drives;
}

bool IsPluggedIn(const QString &path)
{
    return !isPlaceOfDrives(path) || QStorageInfo(path).rootPath() == path;
}

bool IsOpticalDisc(const QString &path)
{
    return QStorageInfo(path).device().startsWith("/dev/sr");
}

bool ListFolder(const QString &path, QStringList &names)
{
    const QFileInfo folder(path);
    if (!folder.isDir() || !folder.isReadable())
        return false;
    static const QRegularExpression ofTheSystem(
        u"^(lost\\+found|System Volume Information|\\$RECYCLE\\.BIN|desktop\\.ini|(eh)?thumbs\\.db)$"_s,
        QRegularExpression::CaseInsensitiveOption);
    names = QDir(path).entryList(QDir::AllEntries | QDir::System | QDir::NoDotAndDotDot);
    names.removeIf([](const QString &name) { return ofTheSystem.match(name).hasMatch(); });
    return true;
}

QString DocumentsFolder()
{
    const QString documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QDir(documents).exists() ? documents : QDir::homePath();
}
