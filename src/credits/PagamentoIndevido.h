#pragma once
#include "CabecalhoCredito.h"
#include "entry/GradeDetalhe.h"

// The credit of an undue or excess payment (ficha 025).
class frmInfCredPagamentoIndevido : public CabecalhoCredito {
public:
    explicit frmInfCredPagamentoIndevido(QWidget *parent = nullptr);
};

// The payments that it comes from: one list for each model of collection document (fichas 026A to 026D), which differ
// only in the tables of the .cpp file. It is the example for every other detail list.
class ListaDARF : public GradeDetalhe {
public:
    explicit ListaDARF(QWidget *parent = nullptr);

protected:
    void prepara() override;
    void deriva() override;

private:
    void ajustaReferencia();
};
