#pragma once
#include "fichas_impressas.h"
#include "platform/system/Printer.h"

// The pages of a printed document: the heading of each, and the lines below it.
//
// Lines are set in a font of one width, so that a place in a line is a number of characters and amounts stand below
// each other. They are gathered in blocks; a block that does not fit goes to the next page as a whole.
class Pagina {
public:
    // Other papers than documents have a heading of their own.
    explicit Pagina(Printer &printer, const std::function<void()> &cabecalho = {})
        : m_printer(printer), m_cabecalho(cabecalho)
    {
    }

    // Begins a ficha on a new page. An empty title leaves its line out.
    void abre(const QString &titulo);
    // Begins it below the one before, where there is room for the title and the first block.
    void continua(const QString &titulo);
    // Stands above the next block and again after each page break: what the rows below are, and the headings of their
    // columns.
    void repete(const QString &subtitulo, std::span<const ColunaImpressa> colunas = {});
    // Stands after each page break, above that: to what the rows below belong.
    void continuaCom(std::span<const LinhaImpressa> linhas, const Row &linha);
    void naoRepete() { m_acima.clear(), m_repetidas.clear(), m_espera = m_tituloEspera = false; }

    // Adds lines to the block. Those of a numbered row stand to the right of its number.
    void linhas(std::span<const LinhaImpressa> linhas, const Row &linha, const QString &numero = {},
                const QStringList &meses = {});
    void linha(std::span<const ColunaImpressa> colunas, const Row &linha);
    void texto(const QString &texto) { acrescenta(texto); }
    void total(const QString &rotulo, const QString &valor);
    void regua();
    // Room above the next line, unless a page begins with it
    void espaco(double linhas) { m_espaco = std::max(m_espaco, linhas); }
    // What follows stands so many characters to the right, below the row that it belongs to.
    void recua(int caracteres) { m_margem = m_recuo = caracteres; }
    void imprime();
    // Prints it with the next block, on the same page; alone, when imprime() comes before there is another.
    void segura();

    // A title across the page, below a rule, above the next block
    void secao(const QString &titulo) { m_secao = titulo; }
    // Ends the document, if it has any pages.
    void fim(const QString &texto);

private:
    enum Fonte { Normal, Negrito, Pequena, PequenaNegrito, Regua };
    struct Pronta {
        QString texto;
        Fonte fonte;
        double antes;           // room above
    };

    void novaPagina(const std::vector<Pronta> &acima);
    void CabecalhoDocumento();
    QStringList linhasTitulo();
    void tituloFicha();
    void usa(Fonte fonte);
    void desenha(const Pronta &linha);
    int colunas(Fonte fonte);           // characters in a line
    int recuo(Fonte fonte) const;       // and before the next one

    Pronta &acrescenta(const QString &texto, Fonte fonte = Normal);
    void acrescentaTexto(const QString &rotulo, const QString &valor, Fonte fonte);
    void acrescentaValor(const QString &rotulo, const QString &valor);
    void acrescentaDireita(const QString &texto);
    void acrescentaLinha(const LinhaImpressa &linha, const Row &row);
    void acrescentaMeses(const QStringList &meses);
    void acrescentaMeses(const LinhaImpressa &linha, const Row &row, const QStringList &meses);
    void acrescentaCelulas(std::span<const ColunaImpressa> colunas, const QStringList &textos, Fonte fonte);

    Printer &m_printer;
    std::function<void()> m_cabecalho;
    int m_numero = 0;
    QString m_titulo, m_secao;
    Fonte m_fonte = Regua;              // none yet
    double m_larguras[Regua] = {};      // of a character in each font
    int m_margem = 0, m_recuo = 0;      // characters before the lines of the block, and before the next one
    double m_espaco = 0;
    std::vector<Pronta> m_bloco, m_presas, m_acima, m_repetidas;
    bool m_espera = false;              // what is repeated waits for the first block below it
    bool m_tituloEspera = false;        // and so does the title
};

// What a line says of a row.
QString TextoImpresso(const ValorImpresso &valor, const Row &linha);
