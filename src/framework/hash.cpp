#include "hash.h"

#include "platform/system/Crc32.h"

QByteArray Hash10(quint32 crc)
{
    return QByteArray::number(crc).rightJustified(10, '0');
}

QByteArray CalcHash10(QByteArrayView linha, quint32 &acumulado)
{
    const QByteArray own = Hash10(Crc32(linha));
    acumulado = Crc32(own, Crc32(linha, acumulado));
    return own;
}

QByteArray HashCabecalho(QByteArrayView nomeArquivo, QByteArrayView cabecalho)
{
    const QByteArray inicio = nomeArquivo.toByteArray().left(8) + "ZK69";
    return Hash10(Crc32(cabecalho, Crc32(inicio)));
}
