#pragma once
#include "framework/regras.h"
#include "platform/forms/Fields.h"

class QLabel;
class QPushButton;
class QVBoxLayout;

// What a field check finds wrong with a value.
struct Falha {
    QString codigo;             // message; empty: nothing is wrong
    QStringList valores = {};
    int estilo = MessageBox::Error;     // an information is shown and the value stays
    bool esvazia = false;       // the field is emptied instead of getting its last accepted value back
};
class FichaForm;
using Critica = Falha (*)(const Field &campo, const FichaForm &form);

enum TipoCampo {
    Mascara,        // formato: the mask
    Data,           // "99\/99\/9999"
    Valor,          // formato: decimals, "2" when empty
    Livre,          // text; its length is that of the column
    Combo,          // fonte: code table, condicao: which of its rows
    Marca,          // check box
};

// One control of a form. Written with designated initialisers, one line each.
struct Campo {
    const char *nome;           // objectName
    TipoCampo tipo = Mascara;
    const char *coluna = "";    // empty: not bound
    const char *rotulo = "";
    const char *formato = "";
    const char *fonte = "";
    const char *condicao = "";
    const char *grupo = "CPO1"; // fields are opened and closed for typing by group
    int largura = 0;            // in characters, 0: from the format
    bool calculado = false;     // never typed
    Critica aoSair = nullptr;   // checks the value before the focus leaves; an empty field is not checked
    Critica aoCompletar = nullptr;      // checks it as soon as the mask is full; null: aoSair does
};

// A group of fields in rows from left to right, with a frame and a title when it has one.
struct Painel {
    const char *nome;
    const char *titulo = "";
    std::vector<Campo> campos;
    bool novaLinha = true;      // false: beside the panel before it
};

// The base of every ficha form: a title and panels of fields over a row of the ficha's table.
class FichaForm : public QWidget {
    Q_OBJECT
public:
    explicit FichaForm(QWidget *parent = nullptr);
    ~FichaForm() override;

    // Controls by name, without regard to case. An unknown name is a fault of the program.
    Field &campo(const QString &nome) const;
    template <class T> T &campo(const QString &nome) const { return dynamic_cast<T &>(campo(nome)); }
    QWidget &painel(const QString &nome) const;
    const QList<Field *> &campos() const { return m_campos; }

    // "GRID" while browsing, "INCLUIR" and "ALTERAR" while a row is edited: the navigation is closed and the main
    // window does not close.
    enum Estado { Grid, Incluir, Alterar };
    Estado estado() const { return m_estado; }
    // Stores what was typed, before the form closes or a command reads the database. False: a field refuses.
    virtual bool guarda();
    // Puts the focus where work begins.
    virtual void comeca();
    // Gives the focus to the control that a rule names: a control, or the field of a column.
    void foca(const QString &nomeOuColuna);

signals:
    void navegacao(bool livre);

protected:
    // Adds the panels below what the form already shows.
    void monta(const std::vector<Painel> &paineis);
    void mostraTitulo(const QString &complemento = {});
    void mudaEstado(Estado estado);
    // Opens the fields of a group for typing, or closes them.
    void abreGrupo(const QString &grupo, bool aberto);
    // Runs the rules over the row; shows the message of the first failure and gives its field the focus.
    bool passa(Regras regras, const Row &row);
    // Calls the handler when the field's value changes; what it throws is shown.
    void aoMudar(const QString &nome, std::function<void()> handler);
    void aoClicar(const QString &botao, std::function<void()> handler);

    DataControl daCredito;
    QVBoxLayout *m_conteudo;

private:
    Field *cria(const Campo &campo);
    bool confere(Field &field, Critica critica);
    QLabel *m_titulo;
    QList<Field *> m_campos;
    QHash<QString, QVariant> m_aceitos;     // last accepted value by field
    QHash<Field *, QString> m_grupos;
    Estado m_estado = Grid;
};
