#include "frmKavTra.h"

#include "app/programa.h"
#include "platform/forms/MessageBox.h"

#include <QDesktopServices>

namespace {

const QString endereco = u"https://www.vnc.gov.br"_s;

// A click on its link opens it, or says that nothing does.
void abreEndereco(QLabel *label)
{
    QObject::connect(label, &QLabel::linkActivated, label, [](const QString &link) {
        const QUrl url(link);
        if (!QDesktopServices::openUrl(url))
            MessageBox::show(u"Não há neste computador um programa que abra este endereço:\n%1"_s
                                 .arg(url.isLocalFile() ? QDir::toNativeSeparators(url.toLocalFile()) : link),
                             MessageBox::Error);
    });
}

QLabel *passo(const QString &titulo, const QString &texto, QWidget *parent)
{
    const QString html = u"<p style='white-space: pre'><b>%1</b>%2</p>"_s;
    auto *label = new QLabel(html.arg(titulo, texto.isEmpty() ? QString() : u"<br>"_s + texto), parent);
    label->setAlignment(Qt::AlignCenter);
    label->setFrameShape(QFrame::StyledPanel);
    label->setMargin(12);
    abreEndereco(label);
    return label;
}

QLabel *seta(const QString &texto, QWidget *parent)
{
    auto *label = new QLabel(u"%1<br><span style='font-size: x-large'>→</span>"_s.arg(texto), parent);
    label->setAlignment(Qt::AlignCenter);
    return label;
}

} // namespace

frmKavTra::frmKavTra(QWidget *parent) : Dialogo(u"Transmitir via Internet"_s, parent)
{
    auto *text = new QLabel(
        u"Quem transmite os documentos é o programa Kavatrans, que não está instalado neste computador."_s, this);
    text->setWordWrap(true);
    m_conteudo->addWidget(text);

    auto *grid = new QGridLayout;
    grid->setSpacing(12);
    QLabel *site = passo(u"VNC"_s, u"<a href='%1'>%2</a>"_s.arg(endereco, QUrl(endereco).host()), this);
    site->setObjectName(u"lblEndereco"_s);
    const QList<QLabel *> cells[] = {
        {site, seta(u"Internet"_s, this), passo(u"Kavatrans"_s, u"(download)"_s, this)},
        {passo(u"Documentos Gerados"_s, {}, this), seta({}, this),
         passo(u"Kavatrans"_s, u"Transmitir via Internet"_s, this), seta(u"Internet"_s, this),
         passo(u"Documento"_s, u"VNC"_s, this)}};
    for (int row = 0; row < 2; ++row)
        for (int column = 0; column < cells[row].size(); ++column)
            grid->addWidget(cells[row][column], row, column);
    m_conteudo->addLayout(grid);
    // The folder is a hidden one, which file dialogs do not show.
    const QString folder = gCaminho + u"/Documentos Gravados"_s;
    auto *place = new QLabel(u"Os documentos gravados neste computador estão na pasta<br><a href='%1'>%2</a>"_s
        .arg(QString::fromLatin1(QUrl::fromLocalFile(folder).toEncoded()),
             QDir::toNativeSeparators(folder).toHtmlEscaped()), this);
    abreEndereco(place);
    place->setTextInteractionFlags(Qt::TextBrowserInteraction);
    m_conteudo->addWidget(place);
    m_conteudo->addStretch();

    QPushButton *ok = botao("cmdOk", u"&Ok"_s, [this] { accept(); }), *help = botaoAjuda();
    // "O" and "D" press the buttons, in either case.
    for (const auto &[key, button] : {std::pair(Qt::Key_O, ok), std::pair(Qt::Key_D, help)})
        for (const QKeySequence &letter : {QKeySequence(key), QKeySequence(Qt::SHIFT | key)})
            new QShortcut(letter, this, button, &QPushButton::click);
    ok->setDefault(true);
    ok->setFocus();
}
