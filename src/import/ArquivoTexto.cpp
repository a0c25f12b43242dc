#include "ArquivoTexto.h"

#include "platform/system/Windows1252.h"

namespace {

constexpr char EndOfFile = 26;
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
}

bool ArquivoTexto::proxima()
{
    char text[MaxLine];
    qint64 size = m_fim ? 0 : m_arquivo.readLine(text, MaxLine);
    if (m_arquivo.error() != QFile::NoError)
        throw ErroArquivo(m_arquivo.errorString().toStdString());
    if (size <= 0)
        return false;
    for (char rest[MaxLine]; text[size - 1] != '\n' && !m_arquivo.atEnd();)
        if (const qint64 more = m_arquivo.readLine(rest, MaxLine); more <= 0 || rest[more - 1] == '\n')
            break;
    if (const void *end = memchr(text, EndOfFile, size_t(size))) {
        size = static_cast<const char *>(end) - text;
        m_fim = true;
        if (size == 0)
            return false;
    }
    while (size > 0 && (text[size - 1] == '\n' || text[size - 1] == '\r'))
        --size;
    // What is sound UTF-8 is nothing else, for plain letters are the same in both.
    const QByteArrayView bytes(text, size);
    m_linha = bytes.isValidUtf8() ? QString::fromUtf8(bytes) : FromWindows1252(bytes);
    ++m_numero;
    return true;
}
