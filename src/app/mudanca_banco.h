#pragma once
#include <QString>

class Database;

// Numbers of SQLite's errors: a damaged page, a full disk, a value that a column refuses, a file that is no database
enum ErroBanco { BancoDanificado = 11, SemEspaco = 13, ValorRecusado = 19, NaoEhBanco = 26 };

// What a damaged database does not give any more, as far as it tells
struct Perda {
    int quantos = 0;
    bool outros = false;        // there may be more, and nobody knows how many
    explicit operator bool() const { return quantos > 0 || outros; }
};
struct Perdas {
    Perda documentos, registros;
    QString aviso;              // what else the user must know
    explicit operator bool() const { return documentos || registros; }
};

// Writes a database anew with the present tables: the file "novo" becomes a copy of the empty database "vazio" with the
// user's data out of "antigo", which stays as it is. The reference tables come with the program, but for those of which
// the user has a later version. A damaged database gives what can still be read of it.
Perdas LevaDados(const QString &antigo, const QString &vazio, const QString &novo, bool danificado);

// The rows of a reference table that stay beside its new ones, as a condition on what it held before: revenue codes
// that the user has added, and months of which the new ones know nothing yet. Empty for tables that are replaced whole.
QString LinhasQueFicam(const QString &tabela);
// After the revenue codes were replaced: gives them the periodicities that the user has chosen. Returns what the user
// must know of own codes that the new ones have as well; "anterior" is the table before.
QString AcertaReceitas(Database &database, const QString &anterior);

// Whether a database is whole, its indexes included.
bool BancoIntegro(Database &database);
// How the tables of a database differ from those of this build: an earlier one has made it, or a later one, whose
// documents hold what this one does not know; or it is of this one, and their definitions are damaged.
enum class Estrutura { Igual, Anterior, Posterior, Danificada };
Estrutura ComparaEstrutura(Database &database, const QString &vazio);
// Copies the file of a database, or tells why that is not possible.
void CopiaArquivo(const QString &banco, const QString &copia);
// Removes a database with its journals.
void RemoveBanco(const QString &banco);
