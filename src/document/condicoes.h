#pragma once
#include "framework/regras.h"

// What the rules and the dialog of a new document ask of its inputs.
namespace condicoes {

template <Coluna c> constexpr auto Contribuinte = Um<"Co_Tipo_Contribuinte", c>;
template <Coluna c> constexpr auto Documento = Um<"Co_Tipo_Documento", c>;
template <Coluna c> constexpr auto Credito = Um<"Co_Tipo_Credito", c>;
template <Coluna c> constexpr auto Preenchido = Nao<SemCodigo<c>>;

constexpr auto empresa = Contribuinte<"01">;
constexpr auto pessoa = Contribuinte<"02 03">;
constexpr auto nit = Contribuinte<"02">;        // known by a worker's number
constexpr auto cei = Contribuinte<"03">;        // known by a registration of its works
constexpr auto pedidoRessarcimento = Documento<"01">;
constexpr auto compensacao = Documento<"03">;
constexpr auto acaoJudicial = Um<"Co_Oriundo_Acao_Judicial", "01">;
constexpr auto semAcaoJudicial = Nao<acaoJudicial>;
template <Coluna c> constexpr auto SemAcao = Todas<semAcaoJudicial, Credito<c>>;

constexpr auto processo = Marcado<"In_ProcAdm_Anterior">;
constexpr auto outroDocumento = Marcado<"In_Outra_KElta">;
constexpr auto primeiraInformacao = Nao<Alguma<processo, outroDocumento>>;
constexpr auto sucedida = Marcado<"In_Credito_Sucedida">;
constexpr auto cisao = Um<"Co_Evento_Sucedida", "01 05">;

// Quarter of the credit, 20172 for the second one of 2017
inline int trimestre(const Row &row)
{
    const bool apuracao = row.has("In_Ano_Apuracao");
    return int(row.integer(apuracao ? "In_Ano_Apuracao" : "In_Ano") * 10
               + row.integer(apuracao ? "In_Trimestre_Apuracao" : "In_Trimestre"));
}
template <int primeiro, int ultimo> bool TrimestreEntre(const Row &row)
{
    return trimestre(row) >= primeiro && trimestre(row) <= ultimo;
}
template <int limite> bool TrimestreAntesDe(const Row &row) { return trimestre(row) < limite; }
template <int limite> bool TrimestreAposDe(const Row &row) { return trimestre(row) > limite; }

// IPI. Who is no taxpayer of it has no assessment to describe.
constexpr auto matriz = Marcado<"In_EhMatriz">;
constexpr auto matrizContribuinte = Marcado<"In_Matriz_IPI">;
constexpr auto microempresa = Marcado<"In_IPI_MeEPP">;
constexpr auto contribuinteIPI = Alguma<Nao<matriz>, matrizContribuinte>;
constexpr auto comApuracao = Todas<Nao<processo>, contribuinteIPI>;
constexpr auto antesDe20044 = TrimestreAntesDe<20044>;
inline bool mensalAteOFim(const Row &row) { return microempresa(row) && row.integer("In_Mes_Apuracao_IPI") % 3 == 0; }

// Assessment of income tax
constexpr auto anual = Um<"Co_Forma_Apuracao", "01">;
constexpr auto trimestral = Um<"Co_Forma_Apuracao", "02">;

// Payments
constexpr auto darfNumerado = Um<"Co_Tipo_Darf", "04">;
constexpr auto darfComReceita = Um<"Co_Tipo_Darf", "01 02">;
constexpr auto darfComData = Alguma<darfNumerado, darfComReceita>;

// PIS/Pasep and Cofins. A ressarcimento request is always about a quarter.
constexpr auto efd = Credito<"18 19 22 23">;
constexpr auto porTrimestre = Todas<Nao<pedidoRessarcimento>, Um<"Co_Periodo_Credito", "01">>;
constexpr auto porMes = Todas<Nao<pedidoRessarcimento>, Um<"Co_Periodo_Credito", "02">>;

// Lawsuits
constexpr auto repeticaoIndebito = Um<"Co_Tipo_Acao", "02">;
constexpr auto desistencia = Todas<repeticaoIndebito, Um<"In_Desistencia_Execucao", "1">>;
constexpr auto renuncia = Todas<repeticaoIndebito, Um<"In_Desistencia_Execucao", "2">>;

} // namespace condicoes
