#pragma once
#include <QDialog>
#include <functional>

class QPushButton;
class QVBoxLayout;

// The frame of a dialog: what it shows on the left, its buttons in a column on the right.
class Dialogo : public QDialog {
    Q_OBJECT
public:
    Dialogo(const QString &titulo, QWidget *parent);

protected:
    // Adds a button below the others; what its handler throws is shown.
    QPushButton *botao(const char *nome, const QString &texto, std::function<void()> handler);
    // "&Ajuda", which also answers to F1.
    QPushButton *botaoAjuda(std::function<void()> mostra);
    QPushButton *botaoAjuda();

    // The size that suits the dialog, or less where the screen is smaller.
    void tamanho(int largura, int altura);

    QVBoxLayout *m_conteudo;

private:
    QVBoxLayout *m_botoes;
};
