#include "ClosedLibraries.h"

#include <QLibrary>

namespace {

template <class Function> Function *entryPoint(const QString &path, const char *name)
{
    QLibrary library(path);
    const auto function = reinterpret_cast<Function *>(library.resolve(name));
    if (!function)
        throw std::runtime_error(
            u"Não foi possível usar a biblioteca %1.\n\n%2"_s.arg(path, library.errorString()).toStdString());
    return function;
}

// The libraries write into the texts that they get: room for the longest that they return.
QByteArray buffer(const QByteArray &text, int size)
{
    return text.leftJustified(std::max<int>(size, text.size() + 1), '\0');
}

} // namespace

ClosedLibraries::Transmission ClosedLibraries::EnviarDeclaracaoEx(const QString &library, quintptr window,
                                                                  const QString &file, bool digitalCertificate)
{
    const auto send = entryPoint<int(quintptr, char *, int, char *, char *)>(library, "EnviarDeclaracaoEx");
    QByteArray path = buffer(QFile::encodeName(file), 1024), message = buffer({}, 1024), other = buffer({}, 128);
    const int result = send(window, path.data(), digitalCertificate, message.data(), other.data());
    message.back() = '\0';
    QString text = QString::fromUtf8(message.constData());
    if (text.contains(QChar::ReplacementCharacter))
        text = QString::fromLatin1(message.constData());
    return {result, text.trimmed()};
}

bool ClosedLibraries::VA5(const QString &library, const QString &receipt, const QString &cpfCnpj,
                          const QString &control, const QDate &date, const QTime &time)
{
    const auto check = entryPoint<int(char *, char *, char *, int, int, int, int, int, int)>(library, "VA5");
    QByteArray texts[] = {buffer(receipt.toLatin1(), 64), buffer(cpfCnpj.toLatin1(), 64),
                          buffer(control.toLatin1(), 64)};
    return check(texts[0].data(), texts[1].data(), texts[2].data(), date.day(), date.month(), date.year(),
                 time.hour(), time.minute(), time.second()) == 1;
}

QString ClosedLibraries::ConverteLinhaReciboBin(const QString &library, const QByteArray &coded)
{
    const auto convert = entryPoint<void(char *)>(library, "ConverteLinhaReciboBin");
    QByteArray text = buffer(coded, 256);
    convert(text.data());
    text.back() = '\0';
    return QString::fromLatin1(text.constData());
}
