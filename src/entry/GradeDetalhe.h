#pragma once
#include "framework/forms/FichaForm.h"
#include "platform/forms/Grid.h"

class QHBoxLayout;

// What makes one detail list different from another.
struct ListaDetalhe {
    std::vector<Painel> paineis;            // the fields of a row
    QByteArrayList totais = {};             // columns whose sum stands in the footer
    QList<GridColumn> colunas = {};         // of the grid, after the row number; none: those of the fields
    const char *ordem = "";                 // of the rows; empty: as they were entered
    bool porCredito = false;                // the table also holds rows of another credit type
    QVariantMap fixas = {};                 // other columns that have one value in all rows of the list
    int limite = 999;                       // of rows
    bool avisaLimite = false;               // tells it with the message "0009" of the ficha
    bool altera = false, importa = false;   // has the buttons
    const char *primeiro = "";              // field that gets the focus when a row is begun
    const char *alteravel = "";             // the same for an altered row, whose keys ("CPO4") stay closed
    Regras regras = {};                     // the row is stored when it passes them
    std::vector<const char *> avisos = {};  // notes above the fields
};

// A list of rows of the open document, entered one at a time: the fields of the current row, its buttons and the grid.
//
// Incluir and Alterar open the fields and close the rest of the program; Ok stores the row with everything that depends
// on it in one transaction; a row that is refused, or cannot be stored, stays on the screen as it was typed.
class GradeDetalhe : public FichaForm {
    Q_OBJECT
public:
    explicit GradeDetalhe(const ListaDetalhe &lista, QWidget *parent = nullptr);

    Grid &grade() const { return *m_grade; }
    bool guarda() override;
    void comeca() override;

protected:
    // Whether the typed row may be stored; tells what is wrong with it.
    virtual bool aceita() { return passa(m_lista.regras, daCredito.rows()); }
    // A row was begun, or is about to be altered: presets, masks, filters.
    virtual void prepara() {}
    // The row passed its rules: the columns that the user does not type.
    virtual void deriva() {}
    // Inside the transaction that stores or deletes a row: the totals that depend on the rows.
    virtual void recalcula() {}
    // Another row is shown while browsing.
    virtual void mostraLinha() {}
    virtual bool podeIncluir() { return true; }
    // Opens the import window; the rows are read again afterwards.
    virtual void importa() {}

    void mostraTotais();
    // Column_Inv = YYYYMMDD of a date column.
    void inverte(const char *data, const char *invertida);

private:
    void incluir();
    void alterar();
    void ok();
    void cancelar();
    void excluir();
    void edita(bool editando);
    void mostraBotoes();
    bool cabeMais();
    void renumera();

    ListaDetalhe m_lista;
    Grid *m_grade;
    QWidget *m_navega, *m_confirma;
    QPushButton *m_incluir, *m_alterar = nullptr, *m_excluir, *m_importar = nullptr, *m_ok;
};
