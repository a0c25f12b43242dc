#include "Navegador.h"

#include "platform/forms/Style.h"

#include <QPushButton>
#include <QStyledItemDelegate>
#include <QTreeWidget>
#include <QVBoxLayout>

namespace {

// A name that finds no room in its line goes on below.
class Nomes : public QStyledItemDelegate {
public:
    explicit Nomes(QTreeView *arvore) : QStyledItemDelegate(arvore), m_arvore(arvore) {}

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override
    {
        QStyledItemDelegate::initStyleOption(option, index);
        int room = m_arvore->viewport()->width() - 14;      // beside the text, which Qt measures more finely
        for (QModelIndex above = m_arvore->rootIsDecorated() ? index : index.parent(); above.isValid();
             above = above.parent())
            room -= m_arvore->indentation();
        option->text = inLines(option->text, option->fontMetrics, room).replace(u'\n', QChar::LineSeparator);
    }

private:
    QTreeView *m_arvore;
};

} // namespace

Navegador::Navegador(QWidget *parent) : QWidget(parent), m_layout(new QVBoxLayout(this))
{
    setObjectName(u"picTreeView"_s);
    setMinimumWidth(210);
    setMaximumWidth(350);
    m_layout->setContentsMargins(8, 8, 4, 8);
    m_layout->setSpacing(4);
}

void Navegador::mostra(const QList<BotaoNavegacao> &botoes)
{
    m_itens.clear();
    while (QLayoutItem *place = m_layout->takeAt(0))
        delete place;
    for (const Pasta &pasta : std::exchange(m_pastas, {})) {
        // The click that leads here may still be on its way through the tree. What comes after it counts no more.
        for (QWidget *old : {static_cast<QWidget *>(pasta.botao), static_cast<QWidget *>(pasta.arvore)}) {
            old->disconnect(this);
            old->hide();
            old->setObjectName({});
            old->deleteLater();
        }
    }
    for (const BotaoNavegacao &botao : botoes) {
        const int lugar = int(m_pastas.size());
        auto *button = new QPushButton(botao.nome, this);
        button->setObjectName(u"cmdForms%1"_s.arg(lugar));
        button->setCheckable(true);
        const QKeySequence atalho(u"Ctrl+%1"_s.arg(lugar + 1));
        connect(new QShortcut(atalho, button), &QShortcut::activated, this, [this, lugar] { abreBotao(lugar); });
        button->setToolTip(atalho.toString());
        auto *tree = new QTreeWidget(this);
        tree->setObjectName(u"tvwFichas%1"_s.arg(lugar));
        tree->setHeaderHidden(true);
        tree->setItemDelegate(new Nomes(tree));
        connect(tree->header(), &QHeaderView::sectionResized, tree, &QTreeWidget::doItemsLayout, Qt::QueuedConnection);
        tree->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        tree->setIndentation(16);
        tree->setSelectionMode(QAbstractItemView::NoSelection);     // only the open ficha is marked
        enche(tree, botao.itens);
        connect(button, &QPushButton::clicked, this, [this, lugar] { abreBotao(lugar); });
        connect(tree, &QTreeWidget::itemClicked, this, &Navegador::escolhe);
        connect(tree, &QTreeWidget::itemActivated, this, &Navegador::escolhe);
        m_layout->addWidget(button);
        m_layout->addWidget(tree, 1);
        button->show();
        tree->hide();
        m_pastas.append({button, tree});
    }
    m_layout->addStretch();
}

void Navegador::enche(QTreeWidget *arvore, const QList<ItemNavegacao> &itens)
{
    QHash<QString, QTreeWidgetItem *> lugares;
    for (const ItemNavegacao &item : itens) {
        QTreeWidgetItem *pai = lugares.value(item.pai);
        auto *node = pai ? new QTreeWidgetItem(pai) : new QTreeWidgetItem(arvore);
        node->setText(0, item.texto);
        node->setToolTip(0, item.texto);
        m_itens.insert(node, item);
        lugares.insert(item.ficha, node);
    }
    const auto abaixo = [](const ItemNavegacao &item) { return !item.pai.isEmpty(); };
    arvore->setRootIsDecorated(std::any_of(itens.begin(), itens.end(), abaixo));
    // A short tree shows everything; the many tax groups are opened one by one.
    if (itens.size() <= 20)
        arvore->expandAll();
}

void Navegador::abreBotao(int botao)
{
    for (int i = 0; i < m_pastas.size(); ++i) {
        m_pastas[i].botao->setChecked(i == botao);
        m_pastas[i].arvore->setVisible(i == botao);
    }
    // A folder with a single ficha is that ficha.
    QTreeWidget *arvore = m_pastas.value(botao).arvore;
    if (arvore && arvore->topLevelItemCount() == 1 && arvore->topLevelItem(0)->childCount() == 0)
        escolhe(arvore->topLevelItem(0));
    else if (arvore)
        foca();
}

void Navegador::escolhe(QTreeWidgetItem *item)
{
    // A title opens the first ficha below it.
    while (item && m_itens.value(item).ficha.startsWith(u'T')) {
        item->setExpanded(true);
        item = item->child(0);
    }
    if (item)
        emit escolhido(m_itens.value(item));
}

void Navegador::marca(const ItemNavegacao &item)
{
    QTreeWidgetItem *marcado = m_itens.key(item);
    for (const Pasta &pasta : m_pastas) {
        const bool aqui = marcado && marcado->treeWidget() == pasta.arvore;
        pasta.botao->setChecked(aqui);
        pasta.arvore->setVisible(aqui);
        pasta.arvore->setCurrentItem(aqui ? marcado : nullptr, 0, QItemSelectionModel::ClearAndSelect);
    }
}

void Navegador::mudaTexto(const QString &titulo, const QString &texto)
{
    for (auto node = m_itens.cbegin(); node != m_itens.cend(); ++node)
        if (node.value().ficha == titulo && node.key()->childCount() > 0) {
            QTreeWidgetItem *first = node.key()->child(0);
            first->setText(0, texto.isEmpty() ? m_itens.value(first).texto : texto);
            first->setToolTip(0, first->text(0));
            return;
        }
}

void Navegador::foca()
{
    for (const Pasta &pasta : m_pastas)
        if (pasta.botao->isChecked())
            pasta.arvore->setFocus();
}
