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

private:
    struct Linhas;
    struct Parte {
        const FichaImpressa *ficha;
        QString codigo;
    };
    bool imprime(const std::vector<Parte> &partes);
    void exigeImpressao(const QString &pasta) const;
    QString codigo(const char *fichas) const;
    bool ficha(const FichaImpressa &ficha, const QString &codigo);
    bool linhas(const Linhas &linhas, const Row &acima, const std::function<void()> &comeca);
    void linha(const Linhas &linhas, const Row &linha, const QString &numero);
    void totais(const FichaImpressa &ficha, const std::vector<Money> &somas, const Row &acima);

    Printer &m_printer;
    Pagina m_pagina;
    int m_linhas = 0, m_impressas = 0;
    QStringList m_fichas;           // of the document
    bool m_comFilhas = false;       // rows are printed with those that belong to them
};

// Prints documents, each as a job of its own: some of its folders, or all when none is named.
void ImprimeDocumentos(const QList<qint64> &documentos, const QStringList &pastas = {});
// Prints the open ficha.
void ImprimeFichaCorrente();
