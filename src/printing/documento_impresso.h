#pragma once
#include "Pagina.h"

// Prints the document in gDeclaracao and gCredito by the tables that the families have registered.
class DocumentoImpresso {
public:
    explicit DocumentoImpresso(Printer &printer);

    // A folder as the dictionary names it ("Crédito"), or all of them. False when there was nothing to print.
    bool ImprimePasta(const QString &pasta = {});
    // One ficha. Of rows that belong to one of another ficha, those of the row that the user has chosen.
    bool ImprimeFicha(const QString &ficha);
    void fim(const QString &texto) { m_pagina.fim(texto); }

    std::function<void()> aoImprimirLinha;

private:
    struct Linhas;
    QString codigo(const char *fichas) const;
    bool ficha(const FichaImpressa &ficha, const QString &codigo, qint64 pai = 0);
    bool linhas(const Linhas &linhas, const Row &acima, const std::function<void()> &comeca);
    void linha(const Linhas &linhas, const Row &linha, const QString &numero);
    void filhas(const QString &pai, const Row &linha);
    void totais(const FichaImpressa &ficha, const std::vector<Money> &somas, const Row &acima);

    Pagina m_pagina;
    QStringList m_fichas;           // of the document
    bool m_comFilhas = false;       // rows are printed with those that belong to them
};
