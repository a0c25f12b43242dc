#pragma once
#include "framework/registros.h"
#include "platform/data/Database.h"

#include <QFile>
#include <optional>

// Backup files ("cópias de segurança", .DBK): a line for each row of a document, which begins with the number of its
// table and holds the columns in widths fixed by their types, in Windows-1252. A CRC-32 runs over all lines.

// Why a document was not backed up or restored, in words for the user.
class FalhaCopia : public std::runtime_error {
public:
    explicit FalhaCopia(const QString &texto, int erro = 0) : std::runtime_error(texto.toStdString()), m_erro(erro) {}
    QString texto() const { return QString::fromStdString(what()); }
    int erro() const { return m_erro; }     // of ErroDeGravacao when the drive is to blame, else 0

private:
    int m_erro;
};
inline constexpr int DiscoCheio = 61, AcessoNegado = 70, SemAcesso = 75;
// The failure of a file, in the words that backups use for it.
FalhaCopia FalhaDeArquivo(int erro, const QString &descricao);

// Number of a version that wrote backups which are still accepted ("ZUNKELTA64640": 640), 0 for any other.
int VersaoCopia(const QString &versao);

// The tables of a backup: the number of a line is a place in this list, counted from 1. TRIBUTO holds the revenue codes
// that the user has added.
QStringList ListaTabelasCopia(int versao = 690);

int LarguraCopia(const Column &coluna);
// Adds a row, and the end of its line.
void EscreveLinhaCopia(QByteArray &texto, int codigo, const QList<Column> &colunas, const Query &linha);
QVariant LeColunaCopia(QByteArrayView texto, const Column &coluna);

// The lines of a backup file, one after another, without their ends.
class LeitorCopia {
public:
    explicit LeitorCopia(const QString &arquivo);
    bool proxima();                     // false at the end of the file
    const QByteArray &linha() const { return m_linha; }
    int codigo() const { return m_linha.left(3).toInt(); }      // of the table; 0 the first line, 999 the last
    int percentual() const { return int(100 * m_arquivo.pos() / std::max<qint64>(1, m_arquivo.size())); }
    // At the end: whether the lines are those that were written.
    bool confere() const { return m_bom && m_gravado == qint32(m_crc); }

private:
    QFile m_arquivo;
    QByteArray m_espaco, m_linha;       // room for the longest line, and the last one
    quint32 m_crc = 0;
    std::optional<qint32> m_gravado;
    bool m_bom = true, m_fim = false;
};
bool Confere_Copia_Seguranca(const QString &arquivo);

// The document that a file holds, as its first lines tell.
struct CopiaSeguranca {
    QString arquivo, versao;
    TipoDeclaracao documento;
};
std::optional<CopiaSeguranca> LeIdentificacaoCopia(const QString &arquivo);

// First line and last line of a file; the CRC stands in the first.
inline constexpr char PrimeiraLinhaCopia[] = "000ZUNKELTA69COPSEG01", UltimaLinhaCopia[] = "999ZUNKELTA69COPSEG01\x1a";
inline constexpr int PosicaoCrcCopia = 34, LarguraCrcCopia = 11;
