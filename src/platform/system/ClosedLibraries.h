#pragma once
#include <QString>
#include <stdexcept>

// Libraries of other makers. Each is loaded by its full path, never searched for. One that cannot be loaded, or lacks
// the entry point, gives a std::runtime_error that names it.
namespace ClosedLibraries {

struct Transmission {
    int result;             // 0: the file was taken
    QString message;        // for the user
};
// Hands a delivery file to the transmission program. window is the native handle of the window above which the library
// shows its own.
Transmission EnviarDeclaracaoEx(const QString &library, quintptr window, const QString &file, bool digitalCertificate);

// Whether a delivery receipt is authentic.
bool VA5(const QString &library, const QString &receipt, const QString &cpfCnpj, const QString &control,
         const QDate &date, const QTime &time);
// The text of the receipt of a document that came in a batch, from its 64 coded characters.
QString ConverteLinhaReciboBin(const QString &library, const QByteArray &coded);

} // namespace ClosedLibraries
