#pragma once
#include <QFile>
#include <QLocale>
#include <QString>

// What the program asks of the machine it runs on.
namespace System {

// Which regional settings do not give 1.234.567,50 and 31/12/2020.
struct ForeignSettings { bool currency, numbers, dates; };
ForeignSettings foreignSettings(const QLocale &locale = QLocale::system());

// Takes an open file for this process alone. The system frees it when the file is closed or the process ends, however
// that happens. False when another process holds it.
bool lock(const QFile &file);

// Waits until a file, or the list of names of a folder, is on its disk. False when that is not possible.
bool sync(const QString &path);
// Puts a finished file in the place of another, which is there whole, old or new, even when the power fails.
// False when that is not possible; the old file is then untouched.
bool replaceFile(const QString &finished, const QString &target);

} // namespace System
