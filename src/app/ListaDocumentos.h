#pragma once
#include "framework/consultas.h"
#include "platform/forms/Grid.h"

// The documents in use, by name and the newest first, for the windows that choose one or several of them. The open one
// is marked. Another table with the columns shown here serves as well.
class ListaDocumentos : public Grid {
    Q_OBJECT
public:
    explicit ListaDocumentos(QWidget *parent, const QString &tabela = QStringLiteral("DECLARACAO"),
                             const QString &condicao = DocumentosEmUso);

    // Keys of the marked documents, in the order of marking.
    QList<qint64> selecionados() const;
    int count() const { return m_documentos.rows().count(); }
    // Reads the list again after a document was deleted; the next one becomes current.
    void atualiza();

signals:
    void selecaoMudou();

private:
    void vaiPara(int linha);

    DataControl m_documentos;
};
