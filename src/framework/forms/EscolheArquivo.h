#pragma once
#include <QWidget>

class EscolhePasta;
class QLineEdit;
class QListWidget;
class QPushButton;

// Chooses a file: its unit and folder, the files there that match a pattern, and the name, which can be typed.
class EscolheArquivo : public QWidget {
    Q_OBJECT
public:
    // A file of the name that is expected is chosen before all others.
    EscolheArquivo(const QString &padrao, const QString &pastaInicial, QWidget *parent, const QString &esperado = {});
    QString nome() const;
    QString arquivo() const;        // with its folder
    // Ok can be pressed once there is a name; Enter or a double click in the list does it.
    void aciona(QPushButton *ok, QPushButton *cancelar);

private:
    void lista();
    QString m_padrao, m_esperado;
    EscolhePasta *m_pasta;
    QListWidget *lstArquivos;
    QLineEdit *Text1;
};
