#pragma once
#include "app/comandos.h"

std::span<const FormaPorNome> Formas();
std::span<const Comando> Comandos();
void AoAbrirDocumento();
