#pragma once
#include "campos.h"

#include <functional>

// Something that is wrong with a line.
struct ErroImportacao {
    int linha = 0;              // from 1
    const CampoImportado *campo = nullptr;      // null: the whole line
    QString codigo = {};        // of the message
    QString conteudo = {};      // what the file holds in the field
    QStringList valores = {};   // for the marks of the message text
    bool impede = true;         // the line is not imported
};

// The field of an issue, as a text for the user
inline QString CampoDoErro(const ErroImportacao &erro)
{
    return erro.campo ? DescreveCampo(*erro.campo, erro.conteudo) : QString();
}

// Replaces what ERRO_IMPORTA holds. The function is called now and then, to let the windows live.
void GravaErrosImportacao(const QString &ficha, const std::vector<ErroImportacao> &erros,
                          const std::function<void()> &aCadaTanto);
