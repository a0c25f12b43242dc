#pragma once
#include "framework/forms/Dialogo.h"

class ListaDocumentos;
class QCheckBox;
class QListWidget;

// Chooses the documents to print; of a single one, the folders. Stays open, for more may follow.
class frmImprimir_Decla : public Dialogo {
    Q_OBJECT
public:
    explicit frmImprimir_Decla(QWidget *parent = nullptr);

private:
    void AjustaDocumentoCompleto();
    void CarregaPastasDocumento();
    void marcaTodos();
    void imprime();

    ListaDocumentos *grdImpressao;
    QCheckBox *chkdeclaracaoCompleta;
    QLabel *lblAviso;
    QListWidget *grdPastas;
    QPushButton *cmdOk, *cmdTodas;
};
