#pragma once
#include "platform/data/Row.h"

#include <QHash>
#include <stdexcept>

// The delivery receipt of a recorded document, with what the document's file tells of itself: read whole and checked,
// or not at all.
//
// Fields bear the names of the columns that they come from (recibo.h); the debits of tax group 22 are "Va_Debito_22".
// Those of the receipt itself are Nu_Recibo, Da_Recibo, Hr_Recibo (HHMMSS), Nu_Assinante, of whose certificate signed
// the document, and, where it came in a batch, No_Agente and Nu_Lote. Nu_Controle ties it to the file. In_Autenticado
// is false where the authority's library was not there to tell whether the receipt is genuine.
class ReciboEntrega : public Row {
public:
    QVariant value(QByteArrayView column) const override { return m_campos.value(column.toByteArray().toLower()); }
    bool has(QByteArrayView column) const override { return m_campos.contains(column.toByteArray().toLower()); }
    void poe(const QByteArray &campo, const QVariant &valor) { m_campos[campo.toLower()] = valor; }

private:
    QHash<QByteArray, QVariant> m_campos;
};

// Why there is no receipt, in words for the user.
class FalhaRecibo : public std::runtime_error {
public:
    explicit FalhaRecibo(const QString &codigo, const QStringList &valores = {});
};

// Reads the receipt in the folder of a recorded document. A receipt that is not accepted gives a FalhaRecibo; one that
// only the authority's library can read, when that is missing, an error of its own.
ReciboEntrega LerRecibo(const QString &pasta);

// The number that the delivered document bears from then on, of 24 digits.
QString MontaNumeroDocumento(const Row &recibo);
// Whether a compensation declaration asks for social-security contributions, which are printed as a request.
bool EhPedidoCompensacao(const Row &recibo);
