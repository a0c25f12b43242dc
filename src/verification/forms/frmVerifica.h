#pragma once
#include "RelacaoPendencias.h"

// The issues that a verification has found. Typing searches them; Enter leads to the ficha of the current one.
class frmVerifica : public RelacaoPendencias {
    Q_OBJECT
public:
    explicit frmVerifica(const ResultadoVerificacao &resultado, QWidget *parent = nullptr);
    // The ficha to open after exec() was accepted.
    const QString &ficha() const { return m_ficha; }

private:
    void mudaCorrente() override;
    void ativa() override;
    QPushButton *m_open;
    QString m_ficha;
};

// Verifies the open document while a window tells how far it is, and shows what was found. The result is the ficha that
// the user wants to open; empty when there is none.
QString VerificaDocumentoAberto(QWidget *janela);
