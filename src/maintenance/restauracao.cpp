/*
 * Reads backup files line by line and rebuilds the document in the database under new keys.
 * RestauraCopias goes through the chosen files, settles with the user what becomes of a document
 * that is already there, and calls Restaura_Copia_Seguranca, which does one file in one
 * transaction. There a Restaurador sends each line to the TabelaCopia of its table, which cuts it
 * into columns, allows for what older versions wrote otherwise and inserts the row. The order of
 * lines matters: the document comes before its rows, and a parent row before its children.
 */
#include "restauracao.h"

#include "copia_seguranca.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "framework/texto.h"

namespace {

// What older versions wrote otherwise, by the places of the columns, counted from 0.
struct ColunasAntigas {
    // The last version the entry applies to, itself included.
    int ateVersao;
    const char *tabela;
    int primeira, ultima;
    // Ausentes: the line has no characters for these columns. Ignoradas: the characters are there
    // and are skipped, but the default is stored. IgnoradasDeEmpresa: the same, but only where the
    // document is of a company; otherwise they are read.
    enum { Ausentes, Ignoradas, IgnoradasDeEmpresa } como = Ausentes;
};
// The first entry that matches a column counts, so the narrow ranges stand before the wide ones
// that overlap them: in INF_CRED_RETENCAO 18 to 20 are absent, and of 15 to 21 only 15 to 17 and
// 21 remain to be skipped.
constexpr ColunasAntigas antigas[] = {
    {630, "DEBITO", 28, 28},
    {630, "INF_CRED_REINTEGRA", 22, 23},
    {600, "INF_CRED_REEMBOLSO_SALARIO_FAMILIA_MATERNIDADE", 18, 20},
    {600, "INF_CRED_REEMBOLSO_SALARIO_FAMILIA_MATERNIDADE", 22, 23},
    {600, "INF_CRED_REEMBOLSO_SALARIO_FAMILIA_MATERNIDADE", 15, 21, ColunasAntigas::IgnoradasDeEmpresa},
    {600, "INF_CRED_RETENCAO", 18, 20},
    {600, "INF_CRED_RETENCAO", 22, 23},
    {600, "INF_CRED_RETENCAO", 15, 21, ColunasAntigas::Ignoradas},
    {600, "INF_CRED_CONTRIBUICAO_PREVIDENCIARIA", 27, 31},
    {600, "INF_CRED_CONTRIBUICAO_PREVIDENCIARIA", 21, 26, ColunasAntigas::IgnoradasDeEmpresa},
};

// Revenue codes that version 6.0 still had in another tax group
struct GrupoAntigo { const char *tabela, *receitas, *grupo; };
// Each entry gives a table, the codes separated by blanks, and the group that their rows get now.
constexpr GrupoAntigo grupos[] = {
    {"INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR", "2985 2991", "22"},
    {"INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR", "4805 4811", "23"},
    {"DEBITO", "480501 481101", "23"},
};

// One table of the file: how its lines become rows.
class TabelaCopia {
public:
    // m_propria becomes the name of the table's integer key, or stays empty where it has none. The
    // INSERT names the columns in the order of m_tabela->columns, the order in which le() delivers
    // the values.
    TabelaCopia(const QString &nome, int versao)
        : m_nome(nome), m_versao(versao), m_tabela(gBancoDados.table(nome)), m_pai(RetornaTabelaPai(nome)),
          m_propria(gBancoDados.value(u"SELECT name FROM pragma_table_info(?) WHERE pk = 1 AND type = 'INTEGER'"_s,
                                      {nome}).toString())
    {
        QStringList nomes;
        for (const Column &coluna : m_tabela->columns)
            nomes.append(QString::fromLatin1(coluna.name));
        m_sql = u"INSERT INTO %1 (%2) VALUES (?%3)"_s.arg(nome, nomes.join(u", "),
                                                          u", ?"_s.repeated(nomes.size() - 1));
        // Only the entries for this table and version are kept, so that antiga() has few to search
        // for each column.
        for (const ColunasAntigas &colunas : antigas)
            if (versao <= colunas.ateVersao && nome == QLatin1String(colunas.tabela))
                m_antigas.append(colunas);
    }

    const QString &nome() const { return m_nome; }
    const QString &pai() const { return m_pai; }

    // Walks through the columns of today's table and takes from the line as many characters as
    // each is wide. Absent columns take none and get their default. The result has one value for
    // each column, as the INSERT needs.
    QVariantList le(const QByteArray &linha, bool empresa) const
    {
        QVariantList valores;
        // The first three characters of a line are not column data.
        qsizetype posicao = 3;
        for (int i = 0; i < m_tabela->columns.size(); ++i) {
            const Column &coluna = m_tabela->columns[i];
            const int como = antiga(i, empresa), largura = LarguraCopia(coluna);
            // A line of an earlier build ends before the columns that came later.
            if (como == ColunasAntigas::Ausentes || posicao == linha.size()) {
                valores.append(coluna.initial);
                continue;
            }
            // A line may end between two columns but not within one.
            if (posicao + largura > linha.size())
                recusa();
            const QByteArrayView texto = QByteArrayView(linha).sliced(posicao, largura);
            QVariant valor = LeColunaCopia(texto, coluna);
            // Texts from before 690 lose the blanks around them; later ones stay as LeColunaCopia
            // gives them.
            if (m_versao < 690 && coluna.kind == Column::Text)
                valor = valor.toString().trimmed();
            // A skipped column still moves the position on, or all columns after it would be read
            // from the wrong place.
            valores.append(como == Lida && !semValor(coluna, texto) ? valor : coluna.initial);
            posicao += largura;
        }
        // Characters left over mean that the widths did not fit the line, so the values already
        // read cannot be relied on.
        if (posicao != linha.size())
            recusa();
        converte(valores);
        return valores;
    }

    // Stores a row and returns its key. The automatic number is a new one.
    qint64 grava(QVariantList valores) const
    {
        // SQLite assigns a number when the integer key is Null. The number in the file could
        // already belong to another row here.
        if (!m_propria.isEmpty())
            valor(valores, m_propria.toLatin1()) = QVariant();
        gBancoDados.execute(m_sql, valores);
        return gBancoDados.lastInsertId();
    }

    // Gives the value itself, so that callers can also assign to it. The table must have the
    // column: its place is used without a check.
    QVariant &valor(QVariantList &valores, const QByteArray &coluna) const
    {
        return valores[m_tabela->names.find(coluna)];
    }

private:
    // Lies outside the values of ColunasAntigas, which begin with 0, so one int can hold either.
    enum { Lida = -1 };

    // Tells how a column stands in the line. In version 600, column 19 of INF_CRED_RETENCAO gives
    // Ausentes, column 16 Ignoradas and column 5 Lida.
    int antiga(int coluna, bool empresa) const
    {
        for (const ColunasAntigas &colunas : m_antigas)
            if (coluna >= colunas.primeira && coluna <= colunas.ultima
                && (empresa || colunas.como != ColunasAntigas::IgnoradasDeEmpresa))
                return colunas.como;
        return Lida;
    }

    // Whether a new row keeps what it holds: in a column that may be Null, and in a text that an earlier version left
    // empty where rows now hold a code for "none".
    bool semValor(const Column &coluna, QByteArrayView texto) const
    {
        // Empty texts are filled with blanks and the other kinds with zeros. So "000" in a number
        // column without a default becomes Null, while in one with a default it is read as a
        // value.
        const char vazio = coluna.kind == Column::Text ? ' ' : '0';
        return (!coluna.initial.isValid() || (coluna.kind == Column::Text && m_versao < 690))
            && std::all_of(texto.begin(), texto.end(), [&](char c) { return c == vazio; });
    }

    void converte(QVariantList &valores) const
    {
        // Year and quarter are joined into one number that can be compared: 2014 and 4 give 20144,
        // 2015 and 1 give 20151. From 20144 on the percentage becomes 0; before that it stays as
        // le() left it.
        if (m_versao < 640 && m_nome == u"INF_CRED_REINTEGRA") {
            const QString trimestre = valor(valores, "In_Ano").toString() + valor(valores, "In_Trimestre").toString();
            if (trimestre.toInt() >= 20144)
                valor(valores, "In_Perc_Nacional") = 0;
        }
        for (const GrupoAntigo &antigo : grupos)
            if (m_versao == 600 && m_nome == QLatin1String(antigo.tabela)
                && Contem(antigo.receitas, valor(valores, "Co_Receita").toString()))
                valor(valores, "In_Grupo_Tributo") = QString::fromLatin1(antigo.grupo);
    }

    [[noreturn]] void recusa() const
    {
        throw FalhaCopia(u"As linhas de %1 não têm o formato desta versão do programa."_s.arg(m_nome));
    }

    QString m_nome;
    int m_versao;
    std::shared_ptr<const Table> m_tabela;
    QString m_pai, m_propria, m_sql;
    QList<ColunasAntigas> m_antigas;
};

// Whether a revenue code of the user is to be added. Where the table has it in another group, the table is right: the
// verification tells the debits that bear it.
bool Confere_Codigo_Usuario(const QString &receita, const QString &grupo)
{
    // Finds the code itself or codes of five characters with the same first four, the code itself
    // first; only the first row is looked at. With 12347 of group 22 in the table, 12345 is added
    // for group 22 and left out for group 23. A code that is there already is never added, and one
    // without relatives always is.
    Query row(u"SELECT In_Grupo_Tributo, Co_Receita = ?1 AS Mesma FROM TRIBUTO WHERE Co_Receita = ?1 "
              "OR (length(Co_Receita) = 5 AND substr(Co_Receita, 1, 4) = substr(?1, 1, 4)) ORDER BY Mesma DESC"_s,
              {receita});
    return !row.next() || (!row.flag("Mesma") && row.text("In_Grupo_Tributo") == grupo);
}

// The rows of one file on their way into the database.
class Restaurador {
public:
    explicit Restaurador(int versao)
        : m_versao(versao), m_nomes(ListaTabelasCopia(versao)), m_tabelas(m_nomes.size()) {}

    // Stores one line. Codes count the tables from 1, and 1 is the document itself; a code outside
    // the list is passed over.
    void Restaura_Linha(int codigo, const QByteArray &linha)
    {
        if (codigo < 1 || codigo > m_nomes.size())
            return;
        std::unique_ptr<TabelaCopia> &tabela = m_tabelas[codigo - 1];
        // Made with the first line of its table and kept, since it asks the database for the
        // columns.
        if (!tabela)
            tabela = std::make_unique<TabelaCopia>(m_nomes[codigo - 1], m_versao);
        QVariantList valores = tabela->le(linha, m_empresa);
        const auto valor = [&](const char *coluna) -> QVariant & { return tabela->valor(valores, coluna); };
        // User codes belong to no document, so they are dealt with before the check of the order
        // and may stand anywhere in the file.
        if (tabela->nome() == u"TRIBUTO") {
            valor("In_VSC") = u"1"_s;       // the user can alter and delete it, whatever the file says
            if (Confere_Codigo_Usuario(valor("Co_Receita").toString(), valor("In_Grupo_Tributo").toString()))
                tabela->grava(valores);
            return;
        }
        if ((codigo == 1) != (m_declaracao == 0))
            throw FalhaCopia(u"O arquivo não contém um documento inteiro."_s);
        if (codigo == 1) {
            valor("In_Operacao") = valor("Id_Decla_Excluida") = 0;
            confereIdentificacao(valor);
            // Decides how le() reads the lines that follow, so it must be known before the first
            // of them.
            m_empresa = valor("Co_Tipo_Contribuinte") == u"01"_s;
            m_declaracao = tabela->grava(valores);
            return;
        }
        // The document has a new key here, so its rows must bear that one and not the key in the
        // line.
        valor("Id_Declaracao") = m_declaracao;
        // The file does not have to say which parent is meant: it is the last row stored in the
        // parent table.
        if (!tabela->pai().isEmpty())
            valor("Id_Sequencia_PAI") = m_ultimas.value(tabela->pai());
        m_ultimas[tabela->nome()] = tabela->grava(valores);
    }

    qint64 declaracao() const { return m_declaracao; }

private:
    // Names of files and folders are made of these, and the profile tells which fichas the document has.
    template <class Valor> static void confereIdentificacao(const Valor &valor)
    {
        // An empty text passes; one with anything but digits is refused.
        for (const char *numero : {"Nu_CPF_CNPJ", "Nu_Sequencial", "Da_Criacao_Declaracao",
                                   "Da_Transmissao_Declaracao"})
            if (const QString texto = valor(numero).toString(); !texto.isEmpty() && !SoDigitos(texto))
                throw FalhaCopia(u"O arquivo não é uma cópia de segurança válida: \"%1\" não é um número."_s
                                     .arg(texto));
        if (!ExisteRegistro(u"PERFIS"_s, u"Nu_Perfil = ?"_s, {valor("Nu_Perfil")}))
            throw FalhaCopia(u"O arquivo não é uma cópia de segurança válida: o programa não conhece este tipo de "
                             "documento."_s);
    }

    int m_versao;
    // Must stay declared before m_tabelas, which takes its size from it.
    QStringList m_nomes;
    std::vector<std::unique_ptr<TabelaCopia>> m_tabelas;
    QHash<QString, qint64> m_ultimas;       // key of the last row of each table: child rows belong to it
    // 0 as long as no document has been stored.
    qint64 m_declaracao = 0;
    bool m_empresa = false;
};

const QString danificado = QStringLiteral("O arquivo está danificado ou incompleto.");

} // namespace

// Each file found ends up in one of the two lists, and a bad one does not stop the search. Only
// files in folders named with exactly 8 digits are looked at, not those directly in the chosen
// folder.
QList<CopiaSeguranca> ListaCopiasSeguranca(const QString &pasta, QList<CopiaRecusada> &recusadas)
{
    static const QRegularExpression contribuinte(u"^\\d{8}$"_s);
    QList<CopiaSeguranca> copias;
    for (const QFileInfo &subpasta : QDir(pasta).entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        if (!contribuinte.match(subpasta.fileName()).hasMatch())
            continue;
        for (const QFileInfo &arquivo : QDir(subpasta.filePath()).entryInfoList({u"*.DBK"_s}, QDir::Files)) {
            try {
                const auto copia = Confere_Copia_Seguranca(arquivo.filePath())
                    ? LeIdentificacaoCopia(arquivo.filePath()) : std::nullopt;
                if (copia)
                    copias.append(*copia);
                else
                    recusadas.append({arquivo.filePath(), danificado});
            } catch (const FalhaCopia &falha) {
                recusadas.append({arquivo.filePath(), falha.texto()});
            }
        }
    }
    return copias;
}

// Every way out before commit(), by return or by exception, lets the transaction undo all rows
// inserted so far.
bool Restaura_Copia_Seguranca(const QString &arquivo, qint64 substituida, const Andamento &andamento)
{
    const auto copia = LeIdentificacaoCopia(arquivo);
    const int versao = copia ? VersaoCopia(copia->versao) : 0;
    if (versao == 0)
        throw FalhaCopia(u"A versão da base de dados gravada\né diferente da versão atual.\n\n"
                         "Recuperação do documento atual cancelada!"_s);
    Transaction transaction;
    Restaurador restaurador(versao);
    LeitorCopia leitor(arquivo);
    // The user is asked whether to go on only after every 500 lines.
    for (int linhas = 1; leitor.proxima(); ++linhas) {
        restaurador.Restaura_Linha(leitor.codigo(), leitor.linha());
        if (linhas % 500 == 0 && !andamento.segue(leitor.percentual()))
            return false;
    }
    // Whether the file was whole is known only after its last line. By then its rows are inserted,
    // but not committed.
    if (!leitor.confere() || restaurador.declaracao() == 0)
        throw FalhaCopia(danificado);
    if (!andamento.segue(99))
        return false;
    // The old document goes only when the new one is complete, and in the same transaction, so
    // that one of the two is there whatever happens. With 0 nothing is deleted.
    ApagaDocumentos(u"Id_Declaracao = ?"_s, {substituida});
    transaction.commit();
    // The answer no longer counts, for the document is already stored.
    andamento.segue(100);
    return true;
}

bool RestauraCopias(const QList<CopiaSeguranca> &copias, const Andamento &andamento)
{
    int restauradas = 0, mantidas = 0;
    bool segue = true;
    for (const CopiaSeguranca &copia : copias) {
        if (andamento.documento)
            andamento.documento(copia.documento);
        const auto restaura = [&] {
            // The file may have changed since the folder was listed, so it is checked again.
            if (!Confere_Copia_Seguranca(copia.arquivo)) {
                MostraMensagem(u"0801110"_s);
                return;
            }
            // For an unknown version no document is searched for and nobody is asked:
            // Restaura_Copia_Seguranca refuses the file with its own message.
            TipoDeclaracao existente
                = VersaoCopia(copia.versao) ? Procura_Declaracao_Existente(copia.documento) : TipoDeclaracao();
            // A document in the same version as the backup is replaced without a question.
            if (existente.Id_Declaracao != 0 && !existente.mesmaVersao(copia.documento)) {
                const Troca troca = PerguntaTroca({u"Última alteração no programa"_s, existente},
                                                  {u"Última alteração na cópia"_s, copia.documento}, u"0800010"_s,
                                                  u"0800011"_s);
                segue = troca != Troca::Encerra;
                mantidas += troca == Troca::Mantem;
                if (troca == Troca::Encerra || troca == Troca::Mantem)
                    return;
                // Without a key nothing is deleted, so both documents remain.
                if (troca == Troca::Acrescenta)
                    existente = {};
            }
            if (Restaura_Copia_Seguranca(copia.arquivo, existente.Id_Declaracao, andamento))
                ++restauradas;
        };
        // Tenta must stand on the left: restaura changes segue while it runs, and the right side
        // has to see the new value.
        segue = Tenta(restaura, &copia == &copias.last()) && segue;
        if (!segue)
            break;
    }
    // What was neither restored nor kept is the rest: of 5 backups with 3 restored and 1 kept, it
    // is 1.
    const QString resumo = ResumoRestantes(mantidas, copias.size() - restauradas - mantidas);
    if (restauradas > 0)
        MessageBox::show((restauradas == 1 ? u"Documento recuperado"_s : u"Declarações recuperadas"_s)
                         + u" com sucesso."_s + resumo
                         + u"\n\nOs arquivos gravados para entrega e os recibos não fazem parte da cópia: continuam no "
                           "computador em que foram feitos. Grave de novo para entrega o que ainda vai transmitir."_s,
                         MessageBox::Information);
    else if (segue && mantidas > 0)
        MessageBox::show(u"Nenhum documento foi recuperado."_s + resumo, MessageBox::Information);
    return segue;
}
