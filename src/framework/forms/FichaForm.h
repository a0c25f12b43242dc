#pragma once
#include "framework/consultas.h"
#include "framework/regras.h"
#include "platform/forms/Fields.h"

class QLabel;
class QPushButton;
class QVBoxLayout;
class FichaForm;

// What a field check finds wrong with a value.
struct Falha {
    QString codigo = {};        // message; empty: nothing is wrong
    QStringList valores = {};
    int estilo = MessageBox::Error;     // an information is shown, and the value stays
};
using Critica = Falha (*)(const Field &campo, const FichaForm &form);

enum TipoCampo {
    Mascara,        // formato: the mask
    Data,           // day, month and year
    Valor,          // formato: the count of decimals, two when empty, and what follows the number: "2 %"
    Livre,          // text as long as its column takes, or formato characters
    Correio,        // an e-mail address
    Combo,          // fonte: code table, condicao: which of its rows; without them formato is the mask of a listed code
    Marca,          // check box
    Escolha,        // one of a few, all shown; formato: "1 Decendial;2 Mensal"
};

// Masks of the numbers that many forms show
inline constexpr char MascaraCNPJ[] = "99\\.999\\.999\\/9999\\-99", MascaraCPF[] = "999\\.999\\.999\\-99",
    MascaraCEI[] = "99\\.999\\.99999\\/99",
    MascaraProcesso[] = "99999\\.999999\\/9999\\-99;99999\\.999999\\/99\\-99",
    MascaraDocumento[] = "99999\\.99999\\.999999\\.9\\.9\\.99\\-9999";
// Tool tip of a CEI: persons now have a longer number in its place.
inline constexpr char SemCAEPF[] = "O CAEPF não é aceito no lugar da matrícula CEI.";
// Of a CNPJ whose root stands: only the establishment and the check digits are typed.
QString MascaraCnpjEstabelecimento(const QString &raiz);

// When a field can be typed
enum class Grupo {
    Nenhum,         // never
    Linha,          // while its row is typed, new or altered; in a form of one row always
    Chave,          // only in a new row
    Quadro,         // beside a list, while its rows are browsed and as long as it takes rows
    Sempre          // the same, whether it takes rows or not
};

// One control of a form: {name, kind, column, label, format, source, condition} and what else sets it apart.
struct Campo {
    const char *nome = "";      // objectName; empty: by kind and column, as in "TDBNVa_Credito"
    TipoCampo tipo = Mascara;
    const char *coluna = "";    // empty: not bound
    const char *rotulo = "";
    const char *formato = "";
    const char *fonte = "";
    const char *condicao = "";
    Grupo grupo = Grupo::Linha; // when it can be typed
    int largura = 0;            // in characters; 0: from the format
    Critica aoSair = nullptr;   // checks a value before the focus leaves it
    Critica aoCompletar = nullptr;      // comes before aoSair, with messages of its own
    const char *naGrade = nullptr;      // title in the list of rows, where it is not the label; empty: not listed
    const char *dica = "";      // tool tip
    bool raiz = false;          // the number of the credit's holder: of a company only its end is typed
    QList<Opcao> (*opcoes)() = nullptr;         // choices of a combo that are found when the form opens

    // What follows from the other answers of the row. A field that does not apply is closed and holds its first value;
    // what was typed comes back with the answer that calls for it.
    bool (*vale)(const Row &) = nullptr;        // whether it applies; null: always
    bool (*existe)(const Row &) = nullptr;      // the same for a field that is not even shown otherwise
    QString (*depende)(const Row &) = nullptr;  // what its answer belongs to: another value there asks for another
    QString (*inicial)(const Row &) = nullptr;  // what it holds until something is typed; null: nothing
    QList<Opcao> (*oferta)(const Row &) = nullptr;      // choices for a row that is typed; others are shown by "fonte"
    void (*ajusta)(Field &, const Row &) = nullptr;     // its label or its mask

    Campo emGrupo(Grupo outro) const { Campo c = *this; c.grupo = outro; return c; }
    bool digitado() const { return grupo != Grupo::Nenhum; }
    Campo fechado() const { return emGrupo(Grupo::Nenhum); }
    Campo comLargura(int caracteres) const { Campo c = *this; c.largura = caracteres; return c; }
    Campo conferido(Critica sair, Critica completar = nullptr) const
    {
        Campo c = *this;
        c.aoSair = sair;
        c.aoCompletar = completar;
        return c;
    }
    Campo tituloNaGrade(const char *titulo) const { Campo c = *this; c.naGrade = titulo; return c; }
    Campo daRaiz() const { Campo c = *this; c.raiz = true; return c; }
    Campo comOpcoes(QList<Opcao> (*acha)()) const { Campo c = *this; c.opcoes = acha; return c; }
    Campo comOpcoes(QList<Opcao> (*acha)(const Row &)) const { Campo c = *this; c.oferta = acha; return c; }
    Campo quando(bool (*condicao)(const Row &)) const { Campo c = *this; c.vale = condicao; return c; }
    Campo somente(bool (*condicao)(const Row &)) const { Campo c = *this; c.existe = condicao; return c; }
    Campo por(QString (*valor)(const Row &)) const { Campo c = *this; c.depende = valor; return c; }
    Campo comecaCom(QString (*valor)(const Row &)) const { Campo c = *this; c.inicial = valor; return c; }
    Campo ajustado(void (*muda)(Field &, const Row &)) const { Campo c = *this; c.ajusta = muda; return c; }
};

// Fields in rows from left to right, with a frame when there is a title.
struct Painel {
    const char *nome;
    const char *titulo = "";
    std::vector<Campo> campos = {};
    const char *dentro = "";    // name of an earlier panel that holds this one
    bool (*existe)(const Row &) = nullptr;      // whether the row has it; null: always
    bool (*vale)(const Row &) = nullptr;        // whether its fields can be answered yet
    // Headings of a table of fields, the first above the headings of its rows: each row begins with the label of its
    // first field. A field without a name leaves its cell empty.
    QStringList colunas = {};
    QString aviso = {};         // a note, which stands in place of fields

    // Its fields are only for reading.
    void fecha()
    {
        for (Campo &campo : campos)
            campo.grupo = Grupo::Nenhum;
    }
};

// The base of every ficha form: a title and panels of fields over a row of the ficha's table.
class FichaForm : public QWidget {
    Q_OBJECT
public:
    explicit FichaForm(QWidget *parent = nullptr);
    ~FichaForm() override;

    // Controls by name, or by the column that they edit, without regard to case. An unknown name is a fault of the
    // program and gives an error.
    Field &campo(const QString &nome) const;
    template <class T> T &campo(const QString &nome) const { return dynamic_cast<T &>(campo(nome)); }
    QWidget &painel(const QString &nome) const;
    QList<Field *> campos() const;
    const DataControl &dados() const { return m_dados; }

    // While a row is edited the navigation is closed and the main window does not close.
    enum Estado { Grade, Incluir, Alterar };        // "GRID", "INCLUIR", "ALTERAR"
    Estado estado() const { return m_estado; }
    // Esc, unlike Cancelar, may be meant for a list or a field: it asks before what was typed into a row is given up.
    bool desiste();
    // Stores what was typed, before the form closes or a command reads the database. False: a field refuses.
    virtual bool guarda();
    // Shows the current row as it is stored now, after a command that may have changed it.
    virtual void atualiza() { m_dados.reread(); }
    // Puts the focus where work begins.
    virtual void comeca();
    // Leads to a field of a row, by the key of the row and the column or name of the field, or to the ficha where an
    // amount that is only shown here can be changed. No other field gets the focus.
    virtual void vaiPara(qint64 linha, const QString &campo);
    // Gives the focus to the control that a rule names; where that is closed, to the first part of a computed amount,
    // or to the next field that is open.
    void foca(const QString &nome);

    // Where the amounts of columns that begin so are typed, while this ficha only shows them
    struct OutraFicha {
        const char *colunas;
        QString ficha;
    };

    // Gives the row that is edited a value, for the behaviour that a ficha has of its own.
    template <class T> void poe(const char *coluna, const T &valor) { m_dados.setValue(coluna, valor); }

signals:
    void navegacao(bool livre);
    // The user asks for another ficha, with the parent row chosen here.
    void abreFicha(const QString &ficha);
    // What the main window tells of the document has changed in gDeclaracao.
    void documentoMudou();

protected:
    // Tab goes round in the form, so that figures can be gone through again; F6 leads to the other fichas. In a dialog
    // it reaches what stands beside it.
    bool focusNextPrevChild(bool next) override;

    // The rows that the form edits. Call it before monta(), so that the fields know their columns.
    void liga(const Recordset::Source &fonte);
    // Adds panels below what the form already shows, over the rows that the form edits or over others.
    void monta(const std::vector<Painel> &paineis) { monta(paineis, m_dados); }
    void monta(const std::vector<Painel> &paineis, DataControl &dados);
    // Stores the fields typed into a row that is there for good.
    virtual void armazena() { m_dados.store(); }
    void mostraTitulo(const QString &complemento = {});
    void mudaEstado(Estado estado);
    void abreGrupo(Grupo grupo, bool aberto);
    // Opens, closes, shows and hides the fields as the row and the answers there call for them.
    enum Ocasiao { Mostra, Comeca, Responde };  // a row is shown, a new one is begun, an answer was given
    virtual void aplica(Ocasiao ocasiao = Mostra);
    // A field as its table tells it, and what was typed there for earlier answers of the others
    struct Entrada {
        Campo campo;
        Field *field;
        DataControl *dados;
        bool (*painelExiste)(const Row &), (*painelVale)(const Row &);
        bool aberta, vale = true;       // as one of its group; by the other answers
        QString pergunta = {}, primeira = {};
        std::optional<QString> oferecidas = {};
        QHash<QString, QVariant> respostas = {};
        QVariant escolhida = {};
        bool todas = false;             // offers also what only stored rows have
    };
    // By name or column, of several parted by blanks the first that the form has; null when it has none
    const Entrada *acha(const QString &nomes) const;
    // The same as aplica() for one field. True when another value stands there now.
    bool ajusta(Entrada &entrada, const Row &row, Ocasiao ocasiao, bool existe, bool vale);
    static void carregaCombo(ComboField &combo, const QList<Opcao> &opcoes);
    // Runs the rules over the row; shows the message of the first failure and gives its field the focus.
    bool passa(Regras regras, const Row &row);
    // Runs a handler when the user has entered another value, or clicks a button; what it throws is shown.
    void aoDigitar(const QString &campo, std::function<void()> handler);
    QPushButton *botao(const char *nome, const QString &texto, std::function<void()> handler);
    // Buttons in a row of their own, below what the form already shows
    QWidget *barra(const char *nome, const QList<QPushButton *> &botoes);

    // How a list shows the column of a field.
    static std::function<QString(const QVariant &)> celula(const Campo &campo);

    DataControl m_dados;
    std::vector<OutraFicha> m_digitadoEm;
    QVBoxLayout *m_conteudo;
    bool m_digitado = false;        // since the row was begun
    std::vector<Entrada> m_entradas;

private:
    struct PainelDaLinha {
        QWidget *painel;
        DataControl *dados;
        bool (*existe)(const Row &);
    };
    // The field or, where that is closed, the first part of its computed amount
    Field *digitavel(const QString &nomes) const;
    Field *cria(const Campo &campo, DataControl &dados, const Painel &painel);
    void montaTabela(const Painel &painel, QWidget *caixa, DataControl &dados);
    void oferece(Entrada &entrada, const Row &row, Ocasiao ocasiao);
    bool confere(Field &field, Critica critica);
    // Brings the computed amounts of the row up to date; false when one is greater than an amount can be.
    static bool calcula(DataControl &dados);
    bool cabeNosTotais(Field &parcela, DataControl &dados);
    QLabel *m_titulo;
    QMetaObject::Connection m_aplica;
    std::vector<PainelDaLinha> m_paineis;       // those that not every row has
    QHash<Field *, std::vector<std::function<void()>>> m_reacoes;
    Estado m_estado = Grade;
};

// The open document's rows of a ficha's table, in an order.
Recordset::Source LinhasDoDocumento(const QString &tabela, const QString &ordem = {}, const QString &condicao = {},
                                    const QVariantList &valores = {});
