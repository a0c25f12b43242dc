#pragma once
#include <QComboBox>

// Where files come from or go to: write-protected drives are only a source.
enum class Lado { Origem, Destino };

// This computer, and the removable drives as they are plugged in.
class ListaUnidades : public QComboBox {
    Q_OBJECT
public:
    ListaUnidades(Lado lado, const QString &esteComputador, QWidget *parent);
    QString volume() const { return currentData().toString(); }     // its root; empty: this computer
    void escolhe(const QString &pasta);         // the unit of a folder

private:
    void atualiza();
    const Lado m_lado;
    QString m_esteComputador;
};
