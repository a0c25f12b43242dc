#pragma once
#include "framework/regras.h"

// What a beneficiary of the credit must hold, in lists that are tried one after another: the number, the name, the
// date of birth, the account and the share. By ficha (002A, 002B) and by the kind of the beneficiary in the row. While
// persons are entered their messages are not those of the verification.
std::span<const Regras> RegrasBeneficiario(const QString &ficha, const Row &row, Momento momento);
