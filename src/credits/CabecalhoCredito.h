#pragma once
#include "framework/forms/FichaForm.h"

class CabecalhoCredito;

// What makes one ficha of a single row different from another: the header of a credit, or a part of it.
struct TipoCabecalho {
    using Reacao = void (*)(CabecalhoCredito &);
    std::vector<Painel> origem = {};        // what the new-document dialog stored of the credit's origin
    std::vector<Painel> valores;            // its amounts: typed, or closed where they are computed
    bool identifica = true;                 // whether the credit is told above the amounts
    Recordset::Source linha = {};           // no table: the credit row of the document
    QString (*nota)(const Row &linha) = nullptr;        // what the stored amounts ask the user to mind, below them
    std::vector<std::pair<const char *, Reacao>> aoDigitar = {};    // the user has changed a field
    std::vector<FichaForm::OutraFicha> digitadoEm = {}; // where what is only shown here is typed
};

// One row of a document that is there for good, mostly that of its credit: its origin to read, its amounts to type.
// What follows from an amount is computed and stored together with it, as soon as its field is left.
class CabecalhoCredito : public FichaForm {
    Q_OBJECT
public:
    explicit CabecalhoCredito(const TipoCabecalho &tipo, QWidget *parent = nullptr);

protected:
    void armazena() override;
};

// The header of a credit that is offset at its original value, updated by the Selic rate: an amount of its own, and
// those that all such credits have.
struct CreditoOriginal {
    const char *painel = "";                // name of the panel of amounts
    const char *campo = "", *coluna = "", *rotulo = "";     // the first amount
    const char *rotuloUtilizado = "Total do Crédito Original Utilizado nesta KELTA";
    const char *rotuloDebitos = "Total dos débitos desta KELTA";
    const char *colunaDebitos = "Va_Pedido_ou_Utilizado";
    const char *rotuloPedido = "Valor do Pedido de Restituição";
};
// Adds what follows the amounts of such a credit: what is asked for or, in a compensation, its rate and its use.
void MostraUtilizacao(std::vector<Painel> &valores, const CreditoOriginal &credito);
TipoCabecalho CabecalhoCreditoOriginal(const CreditoOriginal &credito, const std::vector<Painel> &origem);
