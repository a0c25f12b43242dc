#pragma once
#include "framework/forms/Dialogo.h"

class QLabel;

// The new-document dialog. It shows only what the choices made so far call for, and keeps what is typed while a
// refusal is corrected.
class frmNovaKelta : public Dialogo {
public:
    explicit frmNovaKelta(QWidget *parent = nullptr);
    // The document created; 0 when the dialog was cancelled.
    qint64 idDeclaracao() const { return m_id; }
    void reject() override;

private:
    class Entradas;
    void confirma();
    void mostraProximo();

    Entradas *m_entradas;
    QLabel *m_proximo;
    QPushButton *m_ok;
    qint64 m_id = 0;
};

// Runs the dialog; the document created, or 0.
qint64 NovoDocumento(QWidget *janela);
