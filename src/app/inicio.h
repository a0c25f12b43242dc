#pragma once
#include <QFile>
#include <QLocale>
#include <QString>
#include <memory>
#include <stdexcept>

// The road from the start of the program to its open database.

// Why the program cannot start, in words for the user.
class Impedimento : public std::runtime_error {
public:
    explicit Impedimento(const QString &texto) : std::runtime_error(texto.toStdString()) {}
    QString texto() const { return QString::fromStdString(what()); }
};

// The program folder while this process has it for itself. The database is closed before another one may have it.
struct FechaPrograma {
    void operator()(QFile *arquivo) const;
};
using PastaTomada = std::unique_ptr<QFile, FechaPrograma>;

// Takes the program folder; a second instance gives an Impedimento.
[[nodiscard]] PastaTomada IniciaPrograma(const QString &pasta);
void VerificaAmbiente(const QLocale &locale = QLocale::system());

// Opens the database of the program folder as gBancoDados. A new user gets an empty one. A damaged one is repaired in a
// copy, which takes its place only when it proves whole.
void AbreBanco();
// Puts the documents right that an interrupted restore left behind.
void LimpaDocumentosPendentes();
// Puts the reference tables back that an interrupted update had begun to replace.
void RestauraTabelasAtualizacao();

// Gives a database of an earlier build the present tables, and unused room back to the disk, in a copy as well.
void AtualizaBanco();

// All of this, in order.
[[nodiscard]] PastaTomada Inicia(const QString &pasta);
