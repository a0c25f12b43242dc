#pragma once
#include "framework/forms/FichaForm.h"
#include "platform/forms/Grid.h"

// The row of another list that the rows of a list belong to.
struct LinhaPai {
    const char *ficha = "";                 // of the other list; empty: none
    qint64 chave = 0;
    std::vector<Painel> paineis = {};       // what is shown of the row
};

// What makes one detail list different from another.
struct ListaDetalhe {
    std::vector<Painel> paineis;            // the fields of a row
    QByteArrayList totais = {};             // columns whose sum stands in the footer
    QList<GridColumn> colunas = {};         // of the grid, after the row number; none: those of the fields. What a
                                            // column leaves out, the field of its name tells
    const char *ordem = "";                 // of the rows; empty: as they were entered
    LinhaPai pai = {};
    QVariantMap fixas = {};                 // other columns that have one value in all rows of the list
    int limite = 999;                       // of rows
    bool altera = false;                    // whether rows can be altered; their keys ("CPO4") stay closed
    const char *primeiro = "";              // field that gets the focus when a row is begun
    const char *alteravel = "";             // the same for an altered row
    Regras regras = {};                     // the row is stored when it passes them
    std::vector<const char *> avisos = {};  // notes above the fields
};

// A list of rows of the open document, entered one at a time: the fields of the current row, its buttons and the grid.
//
// Incluir and Alterar open the fields and close the rest of the program; Ok stores the row with everything that depends
// on it in one transaction; a row that is refused, or cannot be stored, stays on the screen as it was typed. Columns
// that follow from the typed ones by their names (colunas_derivadas.h) are filled without a word here.
class GradeDetalhe : public FichaForm {
    Q_OBJECT
public:
    explicit GradeDetalhe(const ListaDetalhe &lista, QWidget *parent = nullptr);

    Grid &grade() const { return *m_grade; }
    bool guarda() override;
    void comeca() override;

protected:
    // Whether another row may be begun; tells why not.
    virtual bool podeIncluir() { return true; }
    // A row was begun, or is about to be altered: presets, masks, filters.
    virtual void prepara() {}
    // Whether the typed row may be stored; tells what is wrong with it.
    virtual bool aceita() { return passa(m_lista.regras, daCredito.rows()); }
    // The row passed its rules: columns that follow from the others in a way of their own.
    virtual void deriva() {}
    // Inside the transaction that stores or deletes a row: the totals that depend on the rows.
    virtual void recalcula() {}
    // Another row is shown while browsing.
    virtual void mostraLinha() {}

private:
    void preencheColunas();
    void mostraTotais();
    void mostraBotoes();
    bool cabeMais();
    bool cabeNosTotais();
    void renumera();
    void edita(bool editando);
    void incluir();
    void alterar();
    void ok();
    void cancelar();
    void excluir();
    void importar();

    ListaDetalhe m_lista;
    DataControl m_pai;
    Grid *m_grade;
    QWidget *m_navega, *m_confirma;
    QPushButton *m_incluir, *m_alterar = nullptr, *m_excluir, *m_ok;
    QHash<QByteArray, Money> m_totais;
};

// Opens the import window of the open ficha; set by the program that has one. Lists that take imports offer it then.
extern std::function<void(QWidget *janela)> gImportaFicha;
