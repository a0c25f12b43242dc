#pragma once
#include "verification/relatorio_pendencias.h"
#include "verification/verificacao.h"

#include <QDialog>

class QHBoxLayout;
class QLabel;
class QLineEdit;
class QPushButton;

// The frame of the windows that list issues: how many there are, the issues themselves, which typing searches, what
// their kinds mean, and a print of them all.
class RelacaoPendencias : public QDialog {
    Q_OBJECT
protected:
    struct Coluna {
        QString titulo;
        QString (*texto)(const Row &pendencia);
        int largura = 0;                // 0: what the others leave
    };
    struct Lista {
        OrigemPendencias origem;
        QString tabela, ordem;
        QString procura;                // SQL text in which typing searches
        QString dica;                   // what can be typed there
        std::vector<Coluna> colunas;
        QString legenda;
    };
    RelacaoPendencias(const QString &titulo, const Lista &lista, const ResultadoVerificacao &resultado,
                      QWidget *parent);

    QLabel *rotulo(const QString &nome, const QString &texto);
    // Adds a button before the others.
    QPushButton *botao(const QString &nome, const QString &texto, std::function<void()> handler);
    // A column of the current issue; empty when there is none.
    QString corrente(QByteArrayView coluna) const;
    virtual void mudaCorrente() {}
    virtual void ativa() {}             // Enter or a double click

    bool eventFilter(QObject *watched, QEvent *event) override;

    QHBoxLayout *m_cabecalho;           // what the issues belong to, before their totals

private:
    class Model;
    class View;
    Model *m_model;
    View *m_view;
    QLineEdit *m_search;
    QHBoxLayout *m_buttons;
};
