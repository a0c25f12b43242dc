#pragma once
#include "app/comandos.h"

std::span<const FormaPorNome> Formas();
std::span<const Comando> Comandos();
// Hands the printed tables to the print. Runs once, at the start.
void LigaImpressao();
void AoAbrirDocumento();
