#pragma once
#include <QDate>
#include <QString>
#include <optional>

class QWidget;

// The library of the transmission program that the user has installed; empty when there is none. That program tells its
// folder in "kav-tra.ini" of the user's settings (~/.config): section "Kav-tra", key "Path".
QString BibliotecaTransmissao();

// Hands a recorded document to the transmission program and shows its answer, with a description of the document below.
// True when the program took it. Without the program the user learns where to get it.
bool Transmite_Documento(const QString &arquivo, QWidget *janela, bool certificadoDigital, const QString &descricao);

// Whether the receipt with this number belongs to the taxpayer and to the recorded file with this control number. Only
// the authority's library can tell; without it there is no answer.
std::optional<bool> Confere_Autenticacao_VA5(const QString &numeroRecibo, const QString &cpfCnpj,
                                             const QString &numeroControle, const QDate &data, const QTime &hora);
