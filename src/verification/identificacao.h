#pragma once
#include "pendencias.h"

// What a document that rectifies or cancels another one names wrongly
inline constexpr char retificado[] = "Nu_KELTA_Retificado";

// Two parts of the check of ficha 001, whose row and place they get.

// The dates of the document against the period of its credit, by the type of the credit
void Verifica_Periodo_Credito(const Row &declaracao, const Pendencia &lugar);
// The five years in which the credit may be claimed
void Verifica_Prescricao(const Row &declaracao, const Pendencia &lugar);
