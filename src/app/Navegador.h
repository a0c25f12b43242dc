#pragma once
#include "navegacao.h"

#include <QWidget>

class QPushButton;
class QTreeWidget;
class QTreeWidgetItem;
class QVBoxLayout;

// The buttons of the open document, each with the tree of its fichas below it while it is the pressed one.
class Navegador : public QWidget {
    Q_OBJECT
public:
    explicit Navegador(QWidget *parent = nullptr);

    void mostra(const QList<BotaoNavegacao> &botoes);
    // Marks the item of the open ficha.
    void marca(const ItemNavegacao &item);
    void mudaTexto(const QString &titulo, const QString &texto);
    void abreBotao(int botao);
    void foca();

signals:
    void escolhido(const ItemNavegacao &item);

private:
    struct Pasta { QPushButton *botao; QTreeWidget *arvore; };
    void enche(QTreeWidget *arvore, const QList<ItemNavegacao> &itens);
    void escolhe(QTreeWidgetItem *item);
    QVBoxLayout *m_layout;
    QList<Pasta> m_pastas;
    QHash<QTreeWidgetItem *, ItemNavegacao> m_itens;
};
