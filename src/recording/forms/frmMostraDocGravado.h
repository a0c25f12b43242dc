#pragma once
#include "framework/forms/Dialogo.h"
#include "platform/data/DataControl.h"

class Grid;
class QCheckBox;
class QLabel;

// The recorded documents of a folder, to hand them to the transmission program or to print their receipts.
class frmMostraDocGravado : public Dialogo {
    Q_OBJECT
public:
    enum Modo { Transmissao, Recibo };
    frmMostraDocGravado(Modo modo, QWidget *parent);

    // Lists another folder; false when it holds no recorded document.
    bool lista(const QString &pasta);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void escolhePasta();
    // What "Todas" marks: a document that was delivered is sent again only when the user marks it himself.
    QList<int> todas() const;
    void marcaTodos();
    void mudaSelecao();
    void confirma();
    bool confirmaEntregues();
    bool confirmaAntigos();
    QString campo(int linha, QByteArrayView coluna) const;
    QString descricao(int linha) const;
    void mostraRecibo(const QString &arquivo);
    void imprimeRecibos();

    Modo m_modo;
    QString m_pasta;
    DataControl m_documentos;
    Grid *m_grid;
    QLabel *m_local;
    QCheckBox *chkTransmitirDigital;
    QPushButton *cmdOk, *cmdTodas, *cmdCancelar;
};
