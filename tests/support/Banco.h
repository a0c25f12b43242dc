#pragma once
#include "framework/registros.h"
#include "platform/data/Database.h"
#include "platform/forms/MessageBox.h"

#include <QTemporaryDir>
#include <QtTest>

// Makes a new database in a file and opens it.
void NovoBanco(const QString &arquivo);

// A new database in a folder of its own, open as gBancoDados, with messages answered by the test.
class Banco {
public:
    Banco();
    ~Banco();
    QString pasta() const { return m_folder.path(); }

private:
    QTemporaryDir m_folder;
};

// The empty database that comes with the program.
QString BancoVazio();

// Columns and their values, written as "In_Ano=2020, In_Trimestre=4".
QVariantMap Valores(const char *texto);

// Adds a row with the given columns; the others hold their defaults. Returns its key.
qint64 Insere(const QString &tabela, const QVariantMap &colunas);
// The same for a row of a document, with columns as above.
qint64 Insere(const QString &tabela, qint64 idDeclaracao, const char *colunas);

// Does something that changes rows while the given index takes no notice, as in a database damaged by the disk.
void EscondeLinhas(const QString &indice, const std::function<void()> &altera);

// Adds a document with its credit row and opens it. What is not given is a company's compensation declaration of an
// undue payment by common DARF, original, created and sent on 15/03/2021.
qint64 NovoDocumento(const QVariantMap &declaracao = {}, const QVariantMap &credito = {});
// The same with a document of a kind that has the ficha, in the first place a company's.
qint64 DocumentoComFicha(const QString &ficha);
