#pragma once
#include "framework/regras.h"

// What the printed lines of many fichas say or ask.

// Names of codes, for the tables of printed lines: {"Mês: ", {"In_Mes", RetornaNomeMesImpressao}}. An unknown code has
// an empty name.
QString RetornaMotivoAfastamentoImpressao(const QString &codigo);
QString RetornaJustificativaPedidoImpressao(const QString &codigo);
QString RetornaFormaTributacaoImpressao(const QString &codigo);
QString RetornaFormaApuracaoImpressao(const QString &codigo);
QString RetornaCategoriaSeguradoImpressao(const QString &codigo);
QString RetornaSituacaoImpressao(const QString &codigo);            // of the open document's kind of taxpayer
QString RetornaReceitaRetidaImpressao(const QString &codigo);
QString RetornaTipoEventoImpressao(const QString &codigo);
QString RetornaNomeMesImpressao(const QString &codigo);
QString RetornaPeriodicidadeImpressao(const QString &codigo);
QString RetornaCreditoPisCofinsImpressao(const QString &codigo);
QString RetornaNaturezaProcessoImpressao(const QString &codigo);
QString RetornaTipoContaImpressao(const QString &codigo);
QString RetornaTipoDarfImpressao(const QString &codigo);
QString RetornaGrupoTributoImpressao(const QString &codigo);        // "IRPF"
QString RetornaNomeGrupoTributoImpressao(const QString &codigo);
QString RetornaNomeReceitaImpressao(const QString &codigo);         // of a debit, 6 digits
// "SIM" for "1", "NÃO" for "0", nothing for any other answer. Yes/no columns need no such help.
QString SimNao(const QString &codigo);

// Headings for the amounts of PorMes(): the months of the credit's quarter and their total, or the one month of which a
// compensation uses credits of PIS/Pasep and Cofins from exports.
QStringList MesesDoCredito(const Row &);
