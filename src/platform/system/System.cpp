#include "System.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

System::ForeignSettings System::foreignSettings(const QLocale &locale)
{
    const QString number = u"1.234.567,50"_s;
    return {!locale.toCurrencyString(1234567.5).contains(number), locale.toString(1234567.5, 'f', 2) != number,
            locale.toString(QDate(2020, 12, 31), QLocale::ShortFormat) != u"31/12/2020"};
}

bool System::lock(const QFile &file)
{
    // A file system without locks must not bar the program.
    return ::flock(file.handle(), LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

bool System::sync(const QString &path)
{
    const int file = ::open(QFile::encodeName(path), O_RDONLY);
    const bool synced = file >= 0 && ::fsync(file) == 0;
    if (synced)     // who reads it next gets what the disk holds
        ::posix_fadvise(file, 0, 0, POSIX_FADV_DONTNEED);
    if (file >= 0)
        ::close(file);
    return synced;
}

bool System::replaceFile(const QString &finished, const QString &target)
{
    if (!sync(finished) || ::rename(QFile::encodeName(finished), QFile::encodeName(target)) != 0)
        return false;
    sync(QFileInfo(target).path());
    return true;
}
