#pragma once
#include <QComboBox>

// Where files can go: this computer, and the removable drives as they are plugged in.
class ListaUnidades : public QComboBox {
    Q_OBJECT
public:
    ListaUnidades(const QString &esteComputador, QWidget *parent);
    QString volume() const { return currentData().toString(); }     // its root; empty: this computer

private:
    void atualiza();
    QString m_esteComputador;
};
