#pragma once
#include <QByteArrayView>

// The standard CRC-32 (that of zip and PNG), continued from the value of what came before.
quint32 Crc32(QByteArrayView bytes, quint32 running = 0);
