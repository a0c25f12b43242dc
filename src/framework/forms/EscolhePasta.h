#pragma once
#include "ListaUnidades.h"

class QLineEdit;

// The unit and the folder of files. What is chosen once is proposed again as long as the program runs.
class EscolhePasta : public QWidget {
    Q_OBJECT
public:
    EscolhePasta(Lado lado, const QString &inicial, QWidget *parent);
    QString pasta() const;

signals:
    void mudou();

protected:
    // Enter takes the folder and does not press the default button.
    void keyPressEvent(QKeyEvent *event) override;

private:
    void mostra(const QString &pasta);      // and chooses it
    void escolhe(const QString &pasta);
    void procura();
    ListaUnidades *DrvDrive;
    QLineEdit *Dir1;
    QString m_inicial, m_pasta;
};
