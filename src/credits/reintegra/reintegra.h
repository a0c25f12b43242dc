#pragma once
#include "credits/FamiliaCredito.h"

// The credit of exporters (Reintegra): its header (127), the exported goods (128) with their rate in the quarter of the
// credit, and the invoices that prove the exports: direct ones (129) and sales to an exporting company (132). Each
// invoice has its export documents: 130, 131 and 139 below the first, 133, 134 and 140 below the second.

TipoCabecalho CreditoReintegra();
ListaDetalhe ListaBensExportados();
ListaDetalhe ListaNotasFiscais();
ListaDetalhe ListaDocumentosExportacao();

// Since the fourth quarter of 2014 the taxpayer declares two things of the goods, before that one.
bool DuasDeclaracoes();

// The invoices of a ficha, 129 or 132, or of both
int ContaNotas(const QString &ficha = {});
enum ValorNota { BaseDaNota, TotalDaNota };
Money SomaNotas(ValorNota valor, const QString &ficha = {});

extern const std::span<const RegrasFicha> RegrasReintegra;
extern const std::span<const FichaImpressa> ImpressaoReintegra;

void Verifica_Ficha_Bens_Exportados_Reintegra(const QString &ficha);
void Verifica_Ficha_Notas_Reintegra(const QString &ficha);
