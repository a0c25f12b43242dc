#pragma once
#include "framework/forms/Dialogo.h"
#include "platform/data/DataControl.h"

class Grid;
class QCheckBox;
class QLabel;

// What the list needs of the delivery receipts, which are read and printed elsewhere. Each gets the folder of a
// recorded document.
struct ServicosRecibo {
    QString (*numeroDocumento)(const QString &pasta) = nullptr;    // 24 digits; empty when the receipt is not accepted
    void (*imprime)(const QString &pasta) = nullptr;
};

// The recorded documents of a folder, to hand them to the transmission program or to print their receipts.
class frmMostraDocGravado : public Dialogo {
    Q_OBJECT
public:
    enum Modo { Transmissao, Recibo };
    frmMostraDocGravado(Modo modo, const ServicosRecibo &recibos, QWidget *parent);

    // Lists another folder; false when it holds no recorded document.
    bool lista(const QString &pasta);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void escolhePasta();
    void marcaTodos();
    void mudaSelecao();
    void confirma();
    void mostraRecibo(const QString &arquivo);

    Modo m_modo;
    ServicosRecibo m_recibos;
    QString m_pasta;
    DataControl m_documentos;
    Grid *m_grid;
    QLabel *m_local;
    QCheckBox *chkTransmitirDigital;
    QPushButton *cmdOk, *cmdTodas, *cmdCancelar;
};
