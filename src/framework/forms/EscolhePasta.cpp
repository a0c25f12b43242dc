#include "EscolhePasta.h"

EscolhePasta::EscolhePasta(Lado lado, const QString &inicial, QWidget *parent)
    : QWidget(parent), DrvDrive(new ListaUnidades(lado, u"Este computador"_s, this)), Dir1(new QLineEdit(this)),
      m_inicial(inicial)
{
    DrvDrive->setObjectName(u"DrvDrive"_s);
    Dir1->setObjectName(u"Dir1"_s);
    Dir1->setTextMargins(3, 0, 3, 0);
    auto *search = new QPushButton(u"P&rocurar..."_s, this);
    search->setObjectName(u"cmdProcurar"_s);
    search->setAutoDefault(false);

    auto *layout = new QGridLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setColumnStretch(1, 1);
    QWidget *const controls[] = {DrvDrive, Dir1};
    const QString end = lado == Lado::Origem ? u" Origem:"_s : u" Destino:"_s;
    const QString labels[] = {u"&Unidade"_s + end, u"&Pasta"_s + end};
    for (int i = 0; i < 2; ++i) {
        auto *label = new QLabel(labels[i], this);
        label->setBuddy(controls[i]);
        layout->addWidget(label, 0, i);
        layout->addWidget(controls[i], 1, i);
    }
    layout->addWidget(search, 1, 2);

    connect(DrvDrive, &QComboBox::activated, this, [this] {
        mostra(DrvDrive->volume().isEmpty() ? m_inicial : DrvDrive->volume());
    });
    connect(Dir1, &QLineEdit::editingFinished, this, [this] { mostra(Dir1->text()); });
    // Whoever stops typing may go on with the mouse, and a button that waits for the folder takes no click.
    auto *pausa = new QTimer(this);
    pausa->setSingleShot(true);
    pausa->setInterval(400);
    connect(Dir1, &QLineEdit::textEdited, pausa, qOverload<>(&QTimer::start));
    connect(pausa, &QTimer::timeout, this, [this] { escolhe(Dir1->text()); });
    connect(search, &QPushButton::clicked, this, &EscolhePasta::procura);
    static QHash<QString, QString> escolhidas;
    connect(this, &EscolhePasta::mudou, this, [this] { escolhidas[m_inicial] = m_pasta; });
    mostra(escolhidas.value(inicial, inicial));
}

QString EscolhePasta::pasta() const { return m_pasta; }

void EscolhePasta::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        focusNextChild();
    else if (event->key() == Qt::Key_Alt)
        mostra(Dir1->text());       // the button of the letter that follows may wait for the folder
    else
        QWidget::keyPressEvent(event);
}

void EscolhePasta::mostra(const QString &pasta)
{
    escolhe(pasta);
    Dir1->setText(m_pasta);
}

void EscolhePasta::escolhe(const QString &pasta)
{
    const QString limpa = QDir::cleanPath(QDir::home().absoluteFilePath(pasta.trimmed()));
    DrvDrive->escolhe(limpa);
    if (std::exchange(m_pasta, limpa) != limpa)
        emit mudou();
}

void EscolhePasta::procura()
{
    const QString pasta = QFileDialog::getExistingDirectory(this, {}, m_pasta);
    if (!pasta.isEmpty())
        mostra(pasta);
}
