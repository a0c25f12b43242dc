#pragma once
#include "platform/forms/Field.h"

#include <QRandomGenerator>

// What users could do and type, at random and yet the same in each run.
class Acaso {
public:
    // The same text begins the same chances.
    explicit Acaso(const QString &texto = {});

    int menorQue(int limite) { return m_chances.bounded(limite); }
    // One of some values parted by blanks
    QString um(const char *valores);
    // A value as the name of the field's column promises it, most of them valid, and now and then nothing
    QVariant valor(const Field &campo);
    // Enters one, or makes a choice, unless the field is closed.
    void preenche(Field &campo);

private:
    QString digitos(qsizetype quantos);
    QRandomGenerator m_chances;
};
