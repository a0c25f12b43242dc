#include "paginas.h"

#include "platform/forms/Icons.h"
#include "platform/forms/Style.h"

#include <QCommandLinkButton>

namespace {

const QString proposito = u"Pedidos de restituição, ressarcimento ou reembolso e declarações de compensação"_s;

QLabel *label(const QString &text, double size, bool bold, QWidget *parent)
{
    auto *label = new QLabel(text, parent);
    QFont font = label->font();
    font.setPointSizeF(font.pointSizeF() * size);
    font.setBold(bold);
    label->setFont(font);
    label->setWordWrap(true);
    return label;
}

} // namespace

QWidget *PaginaInicial(const QList<QAction *> &acoes)
{
    auto *page = new QWidget;
    auto *layout = new QGridLayout(page);
    layout->setRowStretch(0, 2);
    layout->setRowStretch(10, 3);
    layout->setColumnStretch(0, 1);
    layout->setColumnStretch(2, 1);
    layout->setColumnMinimumWidth(1, 460);
    layout->setVerticalSpacing(10);
    layout->addWidget(label(u"ZUN/KELTA 6.9b"_s, 2.4, true, page), 1, 1);
    layout->addWidget(label(proposito, 1.1, false, page), 2, 1);
    layout->setRowMinimumHeight(3, 18);
    int row = 4;
    for (QAction *action : acoes) {
        const QString text = QString(action->text()).remove(u'&').remove(u"..."_s);
        auto *button = new QCommandLinkButton(page);
        button->setObjectName(u"cmd"_s + action->objectName());
        button->setAccessibleName(text);
        button->setIcon(action->icon());
        button->setIconSize({28, 28});
        // Texts of its own would have one size, whatever letters the user has chosen.
        auto *lines = new QVBoxLayout(button);
        lines->setContentsMargins(41, 9, 9, 9);
        lines->setSpacing(0);
        for (QLabel *line : {label(text, 1, true, button), label(action->statusTip(), 1, false, button)}) {
            line->setWordWrap(false);
            lines->addWidget(line);
        }
        button->setMinimumSize(lines->sizeHint());
        QObject::connect(button, &QPushButton::clicked, action, &QAction::trigger);
        const auto follow = [button, action] { button->setEnabled(action->isEnabled()); };
        QObject::connect(action, &QAction::changed, button, follow);
        layout->addWidget(button, row++, 1);
    }
    return scrolling(page);
}

QWidget *PaginaAviso(const QString &titulo, const QString &texto)
{
    auto *page = new QWidget;
    auto *layout = new QVBoxLayout(page);
    layout->setContentsMargins(20, 16, 20, 16);
    layout->setSpacing(12);
    QLabel *title = label(titulo, 1.4, true, page);
    title->setObjectName(u"lblTituloForm"_s);
    layout->addWidget(title);
    layout->addStretch(2);
    auto *picture = new QLabel(page);
    picture->setPixmap(drawnIcon(u"espera"_s).pixmap(64, 64));
    layout->addWidget(picture, 0, Qt::AlignHCenter);
    QLabel *text = label(texto, 1.1, false, page);
    text->setObjectName(u"lblAviso"_s);
    text->setAlignment(Qt::AlignHCenter);
    layout->addWidget(text);
    layout->addStretch(3);
    return page;
}

QIcon IconePrograma()
{
    QPixmap picture(128, 128);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QApplication::palette().highlight());
    painter.drawRoundedRect(picture.rect(), 24, 24);
    QFont font = QApplication::font();
    font.setPixelSize(72);
    font.setBold(true);
    painter.setFont(font);
    painter.setPen(QApplication::palette().color(QPalette::HighlightedText));
    painter.drawText(picture.rect(), Qt::AlignCenter, u"ZK"_s);
    return picture;
}

QPixmap TelaAbertura()
{
    const QSize size(520, 260);
    const double scale = qApp->devicePixelRatio();
    QPixmap picture(size * scale);
    picture.setDevicePixelRatio(scale);
    const QPalette palette = QApplication::palette();
    picture.fill(palette.color(QPalette::Highlight));
    QPainter painter(&picture);
    painter.setPen(palette.color(QPalette::HighlightedText));
    const auto write = [&](int top, double points, bool bold, const QString &text) {
        QFont font = QApplication::font();
        font.setPointSizeF(points);
        font.setBold(bold);
        painter.setFont(font);
        painter.drawText(QRect(36, top, size.width() - 72, 80), Qt::TextWordWrap, text);
    };
    write(64, 28, true, u"ZUN/KELTA 6.9b"_s);
    write(124, 11, false, proposito);
    write(216, 9, false, u"Preparando os documentos..."_s);
    return picture;
}
