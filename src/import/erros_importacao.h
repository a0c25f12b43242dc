#pragma once
#include <QStringList>
#include <functional>
#include <vector>

// Something that is wrong with a line.
struct ErroImportacao {
    int linha = 0;              // from 1
    int campo = 0;              // number of the field; 0: the whole line
    QString codigo = {};        // of the message
    QString conteudo = {};      // what the file holds in the field
    QStringList valores = {};   // for the marks of the message text
    bool impede = true;         // the line is not imported
};

// Replaces what ERRO_IMPORTA holds. The function is called now and then, to let the windows live.
void GravaErrosImportacao(const QString &ficha, const std::vector<ErroImportacao> &erros,
                          const std::function<void()> &aCadaTanto);
