#pragma once
#include "framework/forms/FichaForm.h"
#include "platform/forms/Grid.h"

// Summary of a compensation declaration, for reading: its credit, and the debits in the order in which they are offset.
class Demonstrativo : public FichaForm {
    Q_OBJECT
public:
    explicit Demonstrativo(QWidget *parent = nullptr);
    void comeca() override;

private:
    Grid *m_debitos;
};
