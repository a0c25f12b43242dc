#pragma once
#include "andamento.h"
#include "formato_copia.h"

struct VersaoDocumento;

// Writing of backup files.

// Where backups go, and are looked for, unless the user says otherwise.
QString PastaInicialCopias();

// The backups of one taxpayer, in a folder of their own below the one that the user has chosen.
class PastaCopias {
public:
    explicit PastaCopias(const QString &pasta);
    // The backup that holds the same document already; without a file when none does.
    CopiaSeguranca copiaDe(const TipoDeclaracao &documento) const;
    // A new file for it. The files of the folder are numbered one after another.
    QString novoArquivo(const TipoDeclaracao &documento) const;
    void inclui(const TipoDeclaracao &documento, const QString &arquivo);
    const QString &caminho() const { return m_pasta; }

private:
    QString m_pasta;
    QMultiHash<QStringList, CopiaSeguranca> m_copias;
    int m_ultimo = 0;
};

// Writes the document beside the file, reads it back and only then takes the file's place. When another computer has
// given the name of a new file to its own meanwhile, "outroNome" tells the next one. False when it was given up; what
// does not succeed is thrown as FalhaCopia or DatabaseError. An earlier file then is as it was.
bool Grava_Copia_Seguranca(qint64 idDeclaracao, const QString &arquivo, const Andamento &andamento = {},
                           const std::function<QString()> &outroNome = {});

// Backs up one document after another, asks before it replaces a file of another version and tells how it ended. False:
// the user, or a full disk, has ended the run early.
bool GravaCopias(const QList<qint64> &documentos, const QString &destino, const Andamento &andamento);

// What the end of a run tells of the documents that the user did not want to replace, of those that it did not do, and
// of those whose backup holds them as they are.
QString ResumoRestantes(int mantidos, qsizetype faltam, int iguais = 0);

// Asks what becomes of a document where another version of it is. Another computer may have numbered a document of its
// own like this one: when they don't rectify the same, the other question is asked, and both may stay. Enter replaces
// nothing, or with "enterRenova" only an older version of the same document.
enum class Troca { Substitui, Acrescenta, Mantem, Encerra };
Troca PerguntaTroca(const VersaoDocumento &atual, const VersaoDocumento &nova, const QString &pergunta,
                    const QString &perguntaSeOutro, bool enterRenova = false);

// Does the work for one document of a run, again when the drive was not ready and the user wants to. After another
// failure it tells why, and asks whether to go on when there are more documents. False ends the run.
bool Tenta(const std::function<void()> &trabalho, bool ultimo);
