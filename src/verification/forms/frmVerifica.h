#pragma once
#include "RelacaoPendencias.h"
#include "app/navegacao.h"

// The issues that a verification has found. Typing searches them; Enter leads to the ficha of the current one.
class frmVerifica : public RelacaoPendencias {
    Q_OBJECT
public:
    explicit frmVerifica(const ResultadoVerificacao &resultado, QWidget *parent = nullptr);
    // Where to go after exec() was accepted
    const LugarNoDocumento &lugar() const { return m_lugar; }

private:
    void mudaCorrente() override;
    void ativa() override;
    QPushButton *m_open;
    LugarNoDocumento m_lugar;
};

// Verifies the open document while a window tells how far it is, and shows what was found. The result is where
// the user wants to go on.
LugarNoDocumento VerificaDocumentoAberto(QWidget *janela);
