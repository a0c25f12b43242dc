#include "ArquivoTexto.h"

#include "platform/system/Windows1252.h"

#include <QRegularExpression>

namespace {

constexpr QChar EndOfFile(26);
// Longer than a line of any file that is meant for the program; more of one is not kept.
constexpr qint64 MaxLine = 4096;

} // namespace

ArquivoTexto::ArquivoTexto(const QString &caminho) : m_arquivo(caminho)
{
    if (!m_arquivo.open(QIODevice::ReadOnly))
        throw ErroArquivo(m_arquivo.errorString().toStdString());
    // Some editors mark a file by three bytes, which would hide the type of its first record.
    if (m_arquivo.peek(3) == "\xEF\xBB\xBF")
        m_arquivo.skip(3);
    else if (m_arquivo.peek(2) == "\xFF\xFE")
        m_utf16.setDevice(&m_arquivo);
}

bool ArquivoTexto::proxima()
{
    const bool found = !m_fim && (m_utf16.device() ? m_utf16.readLineInto(&m_linha, MaxLine) : leBytes());
    if (m_arquivo.error() != QFile::NoError)
        throw ErroArquivo(m_arquivo.errorString().toStdString());
    if (!found)
        return false;
    if (const qsizetype end = m_linha.indexOf(EndOfFile); end >= 0) {
        m_linha.truncate(end);
        m_fim = true;
        if (end == 0)
            return false;
    }
    ++m_numero;
    return true;
}

QStringList ArquivoTexto::celulas() const
{
    static const QRegularExpression cell(u"(?:^|;)(?:\"((?:[^\"]|\"\")*+)\"(?=;|$)|([^;]*))"_s);
    QStringList cells;
    for (const QRegularExpressionMatch &match : cell.globalMatch(m_linha))
        cells.append(match.hasCaptured(1) ? match.captured(1).replace(u"\"\""_s, u"\""_s) : match.captured(2));
    return cells;
}

bool ArquivoTexto::leBytes()
{
    char text[MaxLine];
    qint64 size = m_arquivo.readLine(text, MaxLine);
    if (size <= 0)
        return false;
    for (char rest[MaxLine]; text[size - 1] != '\n' && !m_arquivo.atEnd();)
        if (const qint64 more = m_arquivo.readLine(rest, MaxLine); more <= 0 || rest[more - 1] == '\n')
            break;
    while (size > 0 && (text[size - 1] == '\n' || text[size - 1] == '\r'))
        --size;
    // What is sound UTF-8 is nothing else, for plain letters are the same in both.
    const QByteArrayView bytes(text, size);
    m_linha = bytes.isValidUtf8() ? QString::fromUtf8(bytes) : FromWindows1252(bytes);
    return true;
}
