#pragma once
#include <QFile>
#include <stdexcept>

// Why a document was not recorded, in words for the user.
class FalhaGravacao : public std::runtime_error {
public:
    explicit FalhaGravacao(const QString &texto, int erro = 0)
        : std::runtime_error(texto.toStdString()), m_erro(erro) {}
    QString texto() const { return QString::fromStdString(what()); }
    // Number for TrataErroExecucao when the drive is to blame, so that a retry may help; 0 when the document is.
    int erro() const { return m_erro; }

private:
    int m_erro;
};

// A delivery file while it is written: lines that end with their own hash, chained by a running one, behind a header
// that is written last.
//
// It grows beside its target and takes the target's place only in conclui(), so that whatever goes wrong before leaves
// an earlier file as it was.
class ArquivoEntrega {
public:
    ArquivoEntrega(const QString &caminho, int tamanhoCabecalho);
    ~ArquivoEntrega();
    void Grava_Registro_VNC(QByteArrayView linha);
    void gravaCabecalho(QByteArrayView cabecalho);
    void conclui();

    int registros() const { return m_registros; }
    QByteArray hashAcumulado() const;

private:
    void escreve(QByteArrayView linha, QByteArrayView hash);
    [[noreturn]] void falha() const;
    QString m_destino;
    QFile m_arquivo;
    int m_tamanhoCabecalho, m_registros = 0;
    quint32 m_acumulado = 0;
};

// The name that a delivery file has while it is written. The end of the program or of the current leaves it behind.
QString ArquivoIncompleto(const QString &caminho);

// The character as it stands in the delivery file, without accent and in upper case; 0 when the file does not take it.
char CaracterEntrega(QChar caracter);
// A text in a fixed width, cut or filled with blanks.
QByteArray TextoFixo(const QString &texto, int largura);
