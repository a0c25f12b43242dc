#pragma once
#include <QByteArray>

// Hashes of the program's files: a CRC-32 written as 10 decimal digits.

QByteArray Hash10(quint32 crc);
// Own hash of a line. The running value goes on over the line and this hash, as both stand in the file.
QByteArray CalcHash10(QByteArrayView linha, quint32 &acumulado);
// Hash of the first line of a delivery file, which binds it to the taxpayer that the file name begins with.
QByteArray HashCabecalho(QByteArrayView nomeArquivo, QByteArrayView cabecalho);
