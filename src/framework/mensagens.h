#pragma once
#include "platform/forms/MessageBox.h"

#include <QString>
#include <QStringList>
#include <exception>
#include <functional>

// The coded messages of CB_MENSAGENS. In a text "#1" to "#4" stand for the values and "##" for a line break.

QString TextoMensagem(const QString &codigo, const QStringList &valores = {});
// Shows the message and returns the button pressed. Styles and answers are those of MessageBox.
int MostraMensagem(const QString &codigo, int estilo = MessageBox::Error, const QStringList &valores = {});

// Tells an error. Where it is one of ErroDeGravacao, a retry may cure it: the answer is MessageBox::Retry, or Cancel to
// give up.
int TrataErroExecucao(int erro, const QString &descricao = {});
// The number for a file that could not be written: 57, 61 the disk is full, 70 not allowed, 75 the folder is gone.
int ErroDeGravacao(const QString &arquivo);

// Thrown where something that the user asked for must not be done: inside a transaction it takes everything back. The
// message tells why; the field is the one to correct.
struct MensagemDeRecusa : std::exception {
    explicit MensagemDeRecusa(const QString &codigo, const QString &campo = {}, const QStringList &valores = {})
        : codigo(codigo), campo(campo), valores(valores) {}
    QString codigo, campo;
    QStringList valores;
};

// Runs a handler and shows what it throws, so that no exception leaves an event handler.
void Executa(const std::function<void()> &handler);
