#pragma once
#include "framework/forms/Dialogo.h"

class ListaDocumentos;

// The base of the windows in which several documents are marked and then worked on.
class SelecionaDocumentos : public Dialogo {
    Q_OBJECT
public:
    SelecionaDocumentos(const QString &titulo, const QString &instrucao, ListaDocumentos *lista,
                        QWidget *parent);

protected:
    virtual void executa(const QList<qint64> &marcados) = 0;
    // Whether "Todos" clears the selection instead of marking every document.
    virtual bool desmarca() const;
    void mudaSelecao();

    ListaDocumentos *const m_lista;
    QPushButton *cmdOk, *cmdTodas, *cmdCancelar;

private:
    void marcaTodos();
};
