#include "Dialogo.h"

#include "framework/mensagens.h"
#include "platform/system/Help.h"

Dialogo::Dialogo(const QString &titulo, QWidget *parent)
    : QDialog(parent), m_conteudo(new QVBoxLayout), m_botoes(new QVBoxLayout)
{
    setWindowTitle(titulo);
    auto *layout = new QHBoxLayout(this);
    layout->setSpacing(16);
    layout->addLayout(m_conteudo, 1);
    layout->addLayout(m_botoes);
    m_botoes->addStretch();
}

void Dialogo::tamanho(int largura, int altura)
{
    constexpr QSize moldura(20, 60);
    resize(QSize(largura, altura).boundedTo(screen()->availableSize() - moldura));
}

QPushButton *Dialogo::botao(const char *nome, const QString &texto, std::function<void()> handler)
{
    auto *button = new QPushButton(texto, this);
    button->setObjectName(QLatin1String(nome));
    m_botoes->insertWidget(m_botoes->count() - 1, button);
    connect(button, &QPushButton::clicked, this, [handler = std::move(handler)] { Executa(handler); });
    return button;
}

QPushButton *Dialogo::botaoAjuda(std::function<void()> mostra)
{
    QPushButton *button = botao("cmdAjuda", u"&Ajuda"_s, std::move(mostra));
    new QShortcut(Qt::Key_F1, button, button, &QPushButton::click);     // beside Alt and its letter
    button->setAutoDefault(false);
    return button;
}

QPushButton *Dialogo::botaoAjuda()
{
    return botaoAjuda([this] { showHelp(windowTitle(), {u"Esc: fecha a janela"_s}); });
}
