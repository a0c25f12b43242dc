#include "EscolheArquivo.h"

#include "EscolhePasta.h"

#include <QListWidget>

EscolheArquivo::EscolheArquivo(const QString &padrao, const QString &pastaInicial, QWidget *parent,
                               const QString &esperado)
    : QWidget(parent), m_padrao(padrao), m_esperado(esperado),
      m_pasta(new EscolhePasta(Lado::Origem, pastaInicial, this)),
      lstArquivos(new QListWidget(this)), Text1(new QLineEdit(this))
{
    lstArquivos->setObjectName(u"lstArquivos"_s);
    Text1->setObjectName(u"Text1"_s);
    Text1->setTextMargins(3, 0, 3, 0);
    auto *label = new QLabel(u"&Nome do Arquivo:"_s, this);
    label->setBuddy(Text1);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_pasta);
    layout->addWidget(lstArquivos, 1);
    layout->addWidget(label);
    layout->addWidget(Text1);

    connect(m_pasta, &EscolhePasta::mudou, this, &EscolheArquivo::lista);
    connect(lstArquivos, &QListWidget::currentTextChanged, Text1, &QLineEdit::setText);
    lista();
}

QString EscolheArquivo::nome() const { return Text1->text().trimmed(); }
QString EscolheArquivo::arquivo() const { return QDir(m_pasta->pasta()).filePath(nome()); }

void EscolheArquivo::aciona(QPushButton *ok, QPushButton *cancelar)
{
    const auto changed = [this, ok, cancelar] {
        ok->setEnabled(!nome().isEmpty());
        (ok->isEnabled() ? ok : cancelar)->setDefault(true);
    };
    connect(Text1, &QLineEdit::textChanged, this, changed);
    connect(lstArquivos, &QListWidget::itemActivated, ok, &QPushButton::click);
    changed();
    lstArquivos->setFocus();
}

void EscolheArquivo::lista()
{
    lstArquivos->clear();
    lstArquivos->addItems(QDir(m_pasta->pasta()).entryList({m_padrao}, QDir::Files, QDir::Name | QDir::IgnoreCase));
    const QList<QListWidgetItem *> esperados = lstArquivos->findItems(m_esperado, Qt::MatchFixedString);
    lstArquivos->setCurrentItem(esperados.value(0, lstArquivos->item(0)));
}
