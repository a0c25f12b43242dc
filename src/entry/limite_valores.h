#pragma once
#include "platform/data/Recordset.h"

// Refuses a change that makes a computed amount greater than one can be. Where one is too great already, in a document
// that came from elsewhere, changes may bring it down step by step.
class LimiteValores {
public:
    // Watches the row of the open document's credit, and others.
    explicit LimiteValores(const QList<Recordset::Source> &outras = {});
    // After the change: throws MensagemDeRecusa.
    void exige() const;

private:
    Money maior() const;
    QList<Recordset::Source> m_linhas;
    Money m_antes;
};
