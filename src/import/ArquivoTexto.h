#pragma once
#include <QFile>
#include <QTextStream>
#include <stdexcept>

// A file that cannot be opened or read to its end.
class ErroArquivo : public std::runtime_error {
public:
    using runtime_error::runtime_error;
};

// The lines of a text file that another program has written, most often on Windows: in its code page, in UTF-8 or, as
// spreadsheets do, in UTF-16 with a mark; ended by CR LF or LF, perhaps with an end-of-file character after the
// last one.
class ArquivoTexto {
public:
    explicit ArquivoTexto(const QString &caminho);
    // Reads the next line; false at the end of the file.
    bool proxima();
    // Its cells, which semicolons part. Spreadsheets put them between quotation marks, all or those that hold a comma,
    // a semicolon or a mark of their own.
    QStringList celulas() const;
    QString linha() const { return m_linha.contains(u'"') ? celulas().join(u';') : m_linha; }
    int numero() const { return m_numero; }     // of the line, from 1

private:
    bool leBytes();

    QFile m_arquivo;
    QTextStream m_utf16;        // reads the file when it is in UTF-16
    QString m_linha;
    int m_numero = 0;
    bool m_fim = false;
};
