#pragma once
#include "framework/forms/FichaForm.h"
#include "platform/forms/Grid.h"

class QGroupBox;
class QLabel;

// The order in which the debits are offset against the credit. They can be browsed in their present order; "Ordenar"
// closes the navigation and lets the user bring them from the upper list to the lower one, in the order wanted.
class Compensacao : public FichaForm {
    Q_OBJECT
public:
    explicit Compensacao(QWidget *parent = nullptr);

    bool guarda() override { return estado() == Grade; }
    void comeca() override;

private:
    struct Lista {
        DataControl dados;
        Grid *grade;
        QGroupBox *moldura;
        QList<qint64> marcados() const;
    };
    void montaLista(Lista &lista, const QString &titulo, const char *nome, const char *ordem);
    QWidget *barra(const QList<QWidget *> &controles);
    // Changes the order and goes on in the same list, while it has rows.
    void muda(Lista &lista, const std::function<void()> &mudanca);
    void troca(int passo);
    void ordena(bool ordenando);
    void mostra();

    Lista m_debitos, m_ordem;
    QPushButton *m_ordenar, *m_ok;
    QList<QWidget *> m_ordenacao;       // shown while the order is built
    QList<QPushButton *> m_inclui, m_retira, m_troca;
    QLabel *m_situacao;
};
