#pragma once
#include "FichaForm.h"

// Checks of one value before the focus leaves its field. Those of a ficha's own numbers use its message codes.

Falha Critica_Data(const QString &data, const char *codigo = "0010250");
// Also refuses a date after the document's transmission; of a field only where its date cannot lie ahead.
Falha Critica_Data_Referencia(const QString &data, const char *codigo = "0005010");
Falha Critica_Data_Referencia(const Field &campo);
// Of either day of a period, named by its two fields, which may not begin after it ends: that has the code.
Falha Critica_Periodo(const Field &campo, const FichaForm &form, const char *inicial, const char *final,
                      const QString &codigo);
Falha Critica_Data_Nascimento(const QString &data);
Falha Critica_CPF(const QString &cpf);
Falha Critica_CNPJ(const QString &cnpj);
Falha Critica_CNPJ_CEI(const QString &numero, bool utilizadorDoCredito = false);
Falha Critica_Campo_NIT(const QString &nit);
Falha Critica_Codigo_Receita(const QString &receita);
Falha Critica_Referencia_Darf(const QString &referencia, const QString &receita);
Falha Critica_Numero_Processo(const QString &numero);
Falha Critica_Numero_Documento(const QString &numero, const char *codigo = "0005100");
Falha Critica_Chave_Acesso_NFe(const QString &chave);
Falha Critica_CFOP(const QString &cfop, const QString &tabela, const QString &tipo);

// For the tables of fields: the check of a field's value alone, with its usual message.
template <Falha (*check)(const QString &)> Falha DoValor(const Field &campo, const FichaForm &)
{
    return check(campo.value().toString());
}
template <Falha (*check)(const QString &, const char *)> Falha DaData(const Field &campo, const FichaForm &)
{
    return check == Critica_Data ? Critica_Data(campo.value().toString()) : Critica_Data_Referencia(campo);
}
