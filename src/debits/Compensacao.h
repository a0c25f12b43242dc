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
    void montaLista(Lista &lista, const Recordset::Source &fonte, const QString &titulo, const char *nome);
    enum Sentido { Sobe, Desce };
    QPushButton *seta(const char *nome, const QString &texto, const QString &dica, Sentido sentido,
                      std::function<void()> handler);
    // Changes the order and goes on in the same list, while it has rows.
    void muda(Lista &lista, const std::function<void()> &mudanca);
    void troca(int passo);
    void ordena(bool ordenando);
    void AtualizaBotoesCompensacao();

    Lista m_debitos, m_ordem;
    QList<QPushButton *> m_inclui, m_retira, m_troca;
    QPushButton *m_ordenar, *m_ok, *m_cancelar;
    QLabel *m_situacao;
};
