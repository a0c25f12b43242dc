#include "Windows1252.h"

namespace {

// Where it differs from Latin-1: the codes 128 to 159. Five of them stand for nothing and stay as they are.
constexpr std::u16string_view others =
    u"\u20AC\u0081\u201A\u0192\u201E\u2026\u2020\u2021\u02C6\u2030\u0160\u2039\u0152\u008D\u017D\u008F"
    u"\u0090\u2018\u2019\u201C\u201D\u2022\u2013\u2014\u02DC\u2122\u0161\u203A\u0153\u009D\u017E\u0178";
static_assert(others.size() == 32);

bool same(ushort code) { return code < 128 || (code >= 160 && code <= 255); }

} // namespace

QString FromWindows1252(QByteArrayView bytes)
{
    QString text = QString::fromLatin1(bytes);
    for (QChar &c : text)
        if (!same(c.unicode()))
            c = others[c.unicode() - 128];
    return text;
}

QByteArray ToWindows1252(QStringView text, bool *accepted)
{
    QByteArray bytes(text.size(), Qt::Uninitialized);
    bool all = true;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const ushort code = text[i].unicode();
        const size_t other = same(code) ? 0 : others.find(code);
        all = all && other != others.npos;
        bytes[i] = char(same(code) ? code : other == others.npos ? '?' : 128 + other);
    }
    if (accepted)
        *accepted = all;
    return bytes;
}
