#pragma once
#include "framework/forms/FichaForm.h"

// What makes the header of one kind of credit different from another.
struct TipoCabecalho {
    const char *painelValor;                // name of the panel of amounts
    const char *primeiroCampo;              // the first amount that is typed, and its column
    const char *primeiraColuna;
    const char *primeiroRotulo;
    std::vector<Painel> origem;             // what the new-document dialog stored of the credit's origin
    bool (*selicCalculada)();               // whether the program computes the rate; else it is typed
    const char *rotuloUtilizado = "Total do Crédito Original Utilizado nesta KELTA";
    const char *rotuloDebitos = "Total dos débitos desta KELTA";
};

// The one credit row of a document: its origin to read, its amounts to type. In a compensation declaration the updated
// credit and the balance follow each figure as it is typed, and are stored with it.
class CabecalhoCredito : public FichaForm {
    Q_OBJECT
public:
    explicit CabecalhoCredito(const TipoCabecalho &tipo, QWidget *parent = nullptr);

private:
    void recalcula();
    const TipoCabecalho m_tipo;
};
