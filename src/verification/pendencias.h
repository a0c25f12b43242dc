#pragma once
#include "framework/regras.h"
#include "platform/data/Database.h"

// One problem that the verification found. What the codes tell (text, type, names) is looked up when it is stored.
struct Pendencia {
    QString botao = u"02"_s;    // "01" identification, "02" credit, "03" debits, "04" order of the debits
    QString ficha = {};         // empty: that of the tax group's debits
    QString codigo = {};        // of the message; one without a row in CB_MENSAGENS counts as an error
    QString grupo = {};         // tax group of a debit
    QString receita = {};
    QString local = {};         // where in the ficha: "Linha: 03", the period of a debit
    QString imovel = {};
    QString cnpj = {};
    QString complemento = {};   // a credit type, or a text shown before the message
    QString formato = {};       // which of the columns above the list shows as the place
    QStringList valores = {};   // for the marks of the message text
    // What the user is led to
    qint64 linha = 0, linhaPai = 0;
    QString periodo = {};       // of a book, as year, month and part
    QString fichaDoCampo = {};  // where it is mended, when that is another ficha
};

// The ficha in which the debits of a tax group are entered
QString FichaDoGrupo(const QString &grupo);
// Stores the issue of the open document, with the control that mends it. One that cannot be stored ends the
// verification with an error.
void GravaPendencia(const Pendencia &pendencia, Destino campo);

// Tries a chain of rules on a row and stores its failures at the given place: up to the first that refuses the row, for
// a rule of a milder style lets the chain go on. True when the row was refused.
bool GravaFalhas(Regras regras, const Row &row, const Pendencia &lugar);

// The rows of the open document in the table of a ficha; those of a list in the order of "N".
Query LinhasDaFicha(const QString &ficha, const QString &ordem = u"1"_s);
// Place of an issue in a row of a list: "Linha: 03", and how the row is found again.
Pendencia LugarDaLinha(const QString &botao, const QString &ficha, const Row &row);
// Checks each row of the open document in a list ficha of the credit by the rules of the ficha, or by others. A list
// without rows may get a message of its own.
void VerificaLinhas(const QString &ficha, const QString &semLinhas = {});
void VerificaLinhas(const QString &ficha, const std::vector<Regras> &regras, const QString &semLinhas = {});
// The same for a ficha of one row, such as the header of a credit.
void VerificaCabecalho(const QString &ficha);
