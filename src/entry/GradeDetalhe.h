#pragma once
#include "ListaAberta.h"
#include "framework/forms/FichaForm.h"
#include "platform/forms/Grid.h"

// One stored row beside the list, which sums it up or asks something about all of it. Its fields are typed while the
// rows are browsed, and stored as soon as they are left: those of group Quadro as long as the list takes rows, those of
// Sempre always.
struct QuadroResumo {
    QString tabela = {};                    // holds the row, by the fixed columns of the list; empty: none
    std::vector<Painel> paineis = {};
    Regras regras = {};                     // what it must hold; a refused change is taken back
    bool (*aberto)(const Row &quadro) = nullptr;        // whether the list takes rows
};

class GradeDetalhe;
using Reacao = void (*)(GradeDetalhe &);

// What makes one detail list different from another. Most fichas are one of these and need no class of their own.
struct ListaDetalhe {
    std::vector<Painel> paineis = {};       // the fields of a row
    QByteArrayList totais = {};             // columns whose sum stands in the footer
    QByteArray contada = {};                // column that has the number of rows there
    QList<GridColumn> colunas = {};         // of the grid, after the row number; none: those of the fields. What a
                                            // column leaves out, the field of its name tells
    const char *ordem = "";                 // of the rows; empty: as they were entered
    std::vector<Painel> pai = {};           // what is shown of the other list's row to which they belong
    QVariantMap fixas = {};                 // other columns that have one value in all rows of the list
    int limite = 999;                       // of rows of the document
    enum Origem {
        Digitada,
        Importada,                          // comes from files only
        Calculada                           // from other fichas; what can be typed is altered
    } origem = Digitada;
    bool altera = false;                    // whether rows can be altered; their keys (Chave) stay closed
    const char *primeiro = "";              // field that gets the focus when a row is begun
    const char *alteravel = "";             // the same for an altered row
    std::vector<Regras> regras = {};        // the row is stored when it passes them; none: those of the ficha
    std::vector<FichaForm::OutraFicha> digitadoEm = {}; // where what is only shown here is typed
    std::vector<const char *> avisos = {};  // notes above the fields
    bool totalZero = false;                 // a total of zero is shown, as amounts may cancel each other out
    QString complemento = {};               // of the title
    QString identificacao = {};             // below the title: whose rows these are, or of which period
    QuadroResumo quadro = {};
    // Behaviour of its own. What refuses throws a MensagemDeRecusa: it is shown, its field gets the focus, and nothing
    // is stored.
    void (*antesDeIncluir)() = nullptr;     // refuses another row
    Reacao prepara = nullptr;               // a row was begun, or is about to be altered
    Reacao mostraLinha = nullptr;           // a row is shown while browsing
    std::vector<std::pair<const char *, Reacao>> aoDigitar = {};    // the user has changed a field
    Reacao deriva = nullptr;                // columns that follow from the typed ones, before the row is checked
    void (*recalcula)() = nullptr;          // inside the transaction that stores or deletes a row, before the credit
};

// A list of rows of the open document, entered one at a time: the fields of the current row, its buttons and the grid.
//
// Incluir and Alterar open the fields and close the rest of the program; Ok stores the row with everything that depends
// on it in one transaction; a row that is refused, or cannot be stored, stays on the screen as it was typed. Columns
// that follow from the typed ones by their names (colunas_derivadas.h) or as sums (framework/formulas.h) are filled
// without a word here.
class GradeDetalhe : public FichaForm {
    Q_OBJECT
public:
    explicit GradeDetalhe(const ListaDetalhe &lista, QWidget *parent = nullptr);

    Grid &grade() const { return *m_grade; }
    const DataControl &quadro() const { return m_quadro; }
    bool guarda() override;
    void comeca() override;
    // A row that can be altered is opened for it.
    void vaiPara(qint64 linha, const QString &campo) override;

protected:
    void armazena() override;
    // For lists with a class of their own, what the functions of ListaDetalhe are for the others
    virtual void prepara() { reage(m_lista.prepara); }
    virtual bool aceita();
    virtual void deriva() { reage(m_lista.deriva); }
    virtual void recalcula();
    virtual void mostraLinha() { reage(m_lista.mostraLinha); }

private:
    void reage(Reacao reacao) { if (reacao) reacao(*this); }
    void mostra();
    bool temLinhasAbaixo() const;
    // Runs a change; what it refuses is shown. False: nothing was changed.
    bool tenta(const std::function<void()> &mudanca);
    void montaBotoes();
    void focaBotao();
    void preencheColunas();
    QList<Money> somaTotais() const;
    void mostraTotais();
    void mostraBotoes();
    void exigeEspaco() const;
    bool cabeNosTotais();
    void renumera();
    void renumeraPartes();
    bool aberta() const { return !m_lista.quadro.aberto || m_lista.quadro.aberto(m_quadro.rows()); }
    void edita(bool editando);
    void incluir();
    void alterar();
    void ok();
    void cancelar();
    void excluir();
    void importar();

    ListaDetalhe m_lista;
    DataControl m_pai, m_quadro;
    Grid *m_grade;
    QWidget *m_navega, *m_confirma;
    QPushButton *m_incluir = nullptr, *m_alterar = nullptr, *m_excluir = nullptr, *m_importar = nullptr, *m_ok;
    QList<Money> m_totais;
};

// Opens the import window of the open ficha; set by the program that has one. Lists that take imports offer it then.
extern std::function<void(const ListaAberta &lista, QWidget *janela)> gImportaFicha;
