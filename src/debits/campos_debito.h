#pragma once
#include "platform/data/Row.h"

// Fields that only some debits have. A form shows and demands them, and the verification checks them, by one rule.
enum Exigencia {
    Ausente,        // the field stays empty
    Opcional,
    Obrigatorio
};

// Number of the rural property to which the debit belongs.
Exigencia ExigeImovel(const QString &grupo, const QString &receita);
// CEI registration of the building works of a company's contribution, from December 2015 on.
Exigencia ExigeMatriculaCEI(const Row &debito);
