#pragma once
#include <QString>

class Database;

// Numbers of SQLite's errors: a damaged page, a full disk, a value that a column refuses, a file that is no database
enum ErroBanco { BancoDanificado = 11, SemEspaco = 13, ValorRecusado = 19, NaoEhBanco = 26 };

// What a damaged database does not give any more, as far as it tells
struct Perdas {
    int documentos = 0, registros = 0;
    bool outras = false;        // there is more, and nobody knows how much
    explicit operator bool() const { return documentos > 0 || registros > 0 || outras; }
};

// Writes a database anew with the present tables: the file "novo" becomes a copy of the empty database "vazio" with the
// user's data out of "antigo", which stays as it is. The reference tables come with the program, but for those that the
// user has brought up to date since the program last had other contents for them. A damaged database gives what can
// still be read of it.
Perdas LevaDados(const QString &antigo, const QString &vazio, const QString &novo, bool danificado);

// After the revenue codes were replaced: gives them the periodicities that the user has chosen.
void DevolvePeriodicidades(Database &database);

// Whether a database is whole, its indexes included.
bool BancoIntegro(Database &database);
// Which tables a database has, as its build has stamped it.
quint32 EstruturaBanco(const QString &banco);
// Copies the file of a database, or tells why that is not possible.
void CopiaArquivo(const QString &banco, const QString &copia);
// Removes a database with its journals.
void RemoveBanco(const QString &banco);
