#pragma once
#include "framework/forms/Dialogo.h"

class ListaDocumentos;
struct TipoDeclaracao;

// Shows the documents in use and takes the one that is marked.
class EscolheDocumento : public Dialogo {
public:
    EscolheDocumento(const QString &titulo, const QString &acao, QWidget *parent);

protected:
    virtual void aceita(qint64 idDeclaracao) = 0;
    ListaDocumentos *m_lista;
};

class frmAbrir_Decla : public EscolheDocumento {
public:
    explicit frmAbrir_Decla(QWidget *parent = nullptr);
    qint64 idDeclaracao() const { return m_id; }        // 0 when the dialog was cancelled

private:
    void aceita(qint64 idDeclaracao) override;
    qint64 m_id = 0;
};

// Stays open, for several documents may go, each with the files that "gravados" tells.
class frmExcluir_Decla : public EscolheDocumento {
public:
    using Gravados = QStringList (*)(const TipoDeclaracao &documento);
    explicit frmExcluir_Decla(Gravados gravados, QWidget *parent = nullptr);

private:
    void aceita(qint64 idDeclaracao) override;
    const Gravados m_gravados;
};

// The command of the menu.
qint64 AbreDocumento(QWidget *janela);
