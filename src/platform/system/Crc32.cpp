#include "Crc32.h"

#include <array>

namespace {

// tables[k][b] is the CRC of the byte b followed by k zero bytes, so that eight bytes are taken in one step.
constexpr auto tables = [] {
    std::array<std::array<quint32, 256>, 8> t{};
    for (quint32 b = 0; b < 256; ++b) {
        quint32 crc = b;
        for (int bit = 0; bit < 8; ++bit)
            crc = (crc >> 1) ^ (crc & 1 ? 0xEDB88320 : 0);
        t[0][b] = crc;
    }
    for (int k = 1; k < 8; ++k)
        for (int b = 0; b < 256; ++b)
            t[k][b] = (t[k - 1][b] >> 8) ^ t[0][t[k - 1][b] & 255];
    return t;
}();

} // namespace

quint32 Crc32(QByteArrayView bytes, quint32 running)
{
    const auto *p = reinterpret_cast<const uchar *>(bytes.data());
    qsizetype left = bytes.size();
    quint32 crc = ~running;
    for (; left >= 8; left -= 8, p += 8) {
        crc ^= p[0] | p[1] << 8 | p[2] << 16 | quint32(p[3]) << 24;
        crc = tables[7][crc & 255] ^ tables[6][crc >> 8 & 255] ^ tables[5][crc >> 16 & 255] ^ tables[4][crc >> 24]
            ^ tables[3][p[4]] ^ tables[2][p[5]] ^ tables[1][p[6]] ^ tables[0][p[7]];
    }
    for (; left > 0; --left, ++p)
        crc = (crc >> 8) ^ tables[0][(crc ^ *p) & 255];
    return ~crc;
}
