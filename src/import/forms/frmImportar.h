#pragma once
#include "framework/forms/Dialogo.h"
#include "import/importacao.h"

class EscolheArquivo;
class QGroupBox;
class QLabel;
class QProgressBar;

// Chooses the file that is read into the open ficha, shows how far the import is, and tells what was left out.
class frmImportar : public Dialogo {
    Q_OBJECT
public:
    frmImportar(const ListaAberta &lista, QWidget *parent);

private:
    QWidget *montaAndamento();
    QString arquivo() const;
    void importa();
    ResultadoImportacao le(const QString &arquivo);

    const ListaAberta &m_lista;
    QLabel *Label1, *lblRegistro;
    QGroupBox *Frame1;
    QWidget *fraDeclaracao;
    QProgressBar *ProgressBar1;
    EscolheArquivo *m_origem;
    QPushButton *cmdOk, *cmdCancelar, *cmdAjuda;
};
