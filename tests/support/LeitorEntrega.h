#pragma once
#include "platform/data/Row.h"

#include <QStringList>

// Reads delivery files by their format, sharing nothing with the code that writes them. What does not fit is told in
// "faltas"; an empty list means that every hash, length and count is right.
struct ArquivoLido {
    QStringList faltas;
    QByteArray cabecalho, trailer;
    QByteArrayList registros, recibo;       // without their hashes

    // Characters from a position counted from 1.
    static QByteArray campo(const QByteArray &linha, int posicao, int largura)
    {
        return linha.mid(posicao - 1, largura);
    }
    // Records with an id ("R26"), in the order of the file.
    QByteArrayList comId(const QByteArray &id) const;
};
ArquivoLido LeArquivoEntrega(const QString &caminho);

// The receipt of 25/03/2021 that the transmission program leaves beside such a file
QByteArray ReciboTransmitido();

// Compares each field of a record with the column that the dictionary names for it; returns the first difference.
QString ComparaRegistro(const QByteArray &registro, const QString &ficha, const Row &linha);
