#pragma once
#include "framework/consultas.h"
#include "framework/registros.h"

#include <optional>

#define CAMPOS_NOVO_DOCUMENTO(X)                                                                                       \
    X(2, Co_Tipo_Contribuinte, "") X(14, Nu_CPF_CNPJ, "") X(2, Co_Qualificacao, "") X(2, Co_Tipo_Documento, "")        \
    X(2, Co_Tipo_Credito, "") X(2, Co_Oriundo_Acao_Judicial, "") X(8, Da_Criacao_Declaracao, "")                       \
    X(1, In_PJ_Liquidacao_Voluntaria, "0")

// What the user enters for a new document: its header, what every credit has and the member of the chosen credit.
// Credit type "99" is the residual IPI credit.
//
// As a row it holds the fields of these three by name, which are the columns that they will be stored in.
struct TipoNovoDocumento : TipoCredito, Row {
    REGISTRO(CAMPOS_NOVO_DOCUMENTO)

    QVariant value(QByteArrayView column) const override;
    bool has(QByteArrayView column) const override;
    void atribui(QByteArrayView column, const QVariant &value);
    bool cancelamento() const { return Co_Tipo_Documento == "08"; }

private:
    // Calls visit(name, field) for each field of the row.
    template <class Visitor> void visitaTudo(Visitor &&visit);
};

// Shows what is wrong with the inputs, if anything: the message of the first rule that they break.
struct Recusa {
    QString codigo;             // of the message shown
    QString campo;              // column, or name of the control, that gets the focus
};
std::optional<Recusa> Critica_Novo_Documento(const TipoNovoDocumento &documento);

// The date from which the five years run in which a credit may be claimed; empty for credits without such a limit.
QString Calcula_Data_Referencia_Credito(const Row &documento);

// Whether such a document can come from a lawsuit ("01"), from none ("02"), or from both.
QList<Opcao> OpcoesOrigem(const Row &documento);

// The newest document of the same taxpayer, one with the same establishment or holder of the credit first; 0 when
// there is none.
qint64 Procura_Documento_Anterior(const Row &documento);
// The newest document of the same person about social-security contributions of the same worker's number.
qint64 Procura_Documento_Anterior_CEI(const Row &documento);

// Creates the document with all rows that its profile needs, or nothing. Returns its key; 0, after a message, when
// there is no such document. The identification can be copied from an earlier document of the taxpayer, and the
// discounted contributions from another.
qint64 Grava_Novo_Documento(const TipoNovoDocumento &documento, qint64 anterior = 0, qint64 contribuicoes = 0);

// The way from the inputs to the document: checks, questions and creation. The key of the new document, or what keeps
// it from being created; without a field when the user only thought better of it.
struct Confirmacao {
    qint64 idDeclaracao = 0;
    Recusa recusa = {};
};
Confirmacao Confirma_Novo_Documento(const TipoNovoDocumento &documento);
