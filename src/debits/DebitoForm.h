#pragma once
#include "entry/GradeDetalhe.h"

// The debits of a tax group, gGrupoTributo, entered one at a time. What differs between the groups are their fields
// and rules (formas_debito.h); a field opens when the debit typed so far can have it.
class DebitoForm : public GradeDetalhe {
public:
    explicit DebitoForm(QWidget *parent = nullptr);

protected:
    void prepara() override;
    void deriva() override;
    void recalcula() override;
    void mostraLinha() override;

private:
    ComboField &combo(const char *nome) const { return campo<ComboField>(QString::fromLatin1(nome)); }
    Field *campoDaColuna(const char *coluna) const;
    // Each choice decides what the next parts of the period offer.
    void SelecionaReceitaDebito();
    void SelecionaAnoDebito();
    void SelecionaMesDebito();
    void mostraPeriodicidade();
    void ajustaCampos();
    void abreEtapas();
    // An assessment already entered gives its dates to its next debit.
    void buscaDatasNotificacao();

    const QString m_grupo;
};
