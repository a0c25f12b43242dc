#pragma once
#include <QFile>
#include <stdexcept>

// A file that cannot be opened or read to its end.
class ErroArquivo : public std::runtime_error {
public:
    using runtime_error::runtime_error;
};

// The lines of a text file that another program has written, most often on Windows: in its code page or in UTF-8, ended
// by CR LF or LF, perhaps with an end-of-file character after the last one.
class ArquivoTexto {
public:
    explicit ArquivoTexto(const QString &caminho);
    // Reads the next line; false at the end of the file.
    bool proxima();
    const QString &linha() const { return m_linha; }
    int numero() const { return m_numero; }     // of the line, from 1

private:
    QFile m_arquivo;
    QString m_linha;
    int m_numero = 0;
    bool m_fim = false;
};
