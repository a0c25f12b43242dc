#pragma once
#include "app/comandos.h"

// Hands the tables of all families of credits to the engines. Runs once, before anything else.
void LigaFamilias();

std::span<const FormaPorNome> Formas();
std::span<const Comando> Comandos();
void AoAbrirDocumento();
