#pragma once
#include "app/navegacao.h"
#include "framework/forms/Dialogo.h"
#include "verification/verificacao.h"

#include <optional>

class DadosDocumento;
class ListaUnidades;
class QGroupBox;
class QLabel;
class QProgressBar;

// Verifies the chosen documents one after another and records each that has no errors.
class frmConfirma_Gerar : public Dialogo {
    Q_OBJECT
public:
    frmConfirma_Gerar(const QList<qint64> &documentos, QWidget *parent);
    // The issue that the user wants to mend instead of recording
    const LugarNoDocumento &pendencia() const { return m_pendencia; }

private:
    void VerificaDocumentoGravacao();
    void ProximoDocumento();
    void mostraPendencias();
    void grava();
    void mostraDestino();
    // While something runs, its progress is shown and nothing can be pressed.
    void ocupa(const QString &titulo);
    void libera();
    bool podeGravar() const;

    QList<qint64> m_documentos;
    int m_posicao = 0;
    std::optional<ResultadoVerificacao> m_verificacao;      // empty when it did not finish
    LugarNoDocumento m_pendencia;

    QGroupBox *FraPendencias, *fraDrive;
    DadosDocumento *m_dados;
    QLabel *lblmensagem, *m_icone, *Label1;
    QProgressBar *ProEscala;
    ListaUnidades *cboUnidade;
    QPushButton *cmdGravar, *cmdExibirpendencias, *cmdCancelar, *cmdEncerrar;
};
