#include "importacao.h"

#include "ArquivoTexto.h"
#include "campos.h"
#include "entry/colunas_derivadas.h"
#include "erros_importacao.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/formulas.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "framework/texto.h"

#include <QCryptographicHash>
#include <QSet>
#include <QtEndian>

namespace {

// The code that a failure has in an import: that of the ficha, else one that fichas share, else that of the form.
QString codigoNaImportacao(const Regra &regra, const Row &linha, const QString &ficha)
{
    if (regra.codigoAchado)
        return regra.codigoAchado(linha);
    QString shared;
    for (const QString &code : QString::fromLatin1(regra.codigo).split(u'|')) {
        if (code.startsWith(u'9' + ficha))
            return code;
        if (shared.isEmpty() && code.startsWith(u'9'))
            shared = code;
    }
    return shared.isEmpty() ? CodigoDaFalha(regra, linha, ficha) : shared;
}

const Importacao &importacaoDaFicha(const QString &ficha)
{
    static const Importacao none{""};
    const auto found = std::ranges::find_if(gTabela<Importacao>,
                                            [&](const Importacao *i) { return Contem(i->fichas, ficha); });
    return found == gTabela<Importacao>.end() ? none : **found;
}

// What a row holds, in 16 bytes: a ficha may have a million rows.
using Impressao = std::pair<quint64, quint64>;

class Importador {
public:
    Importador(const ListaAberta &lista, const QString &arquivo);
    bool aceitaArquivo();
    bool perguntaPelasLinhas();
    ResultadoImportacao importa(const ProgressoImportacao &progresso);

private:
    enum Desfecho { Gravada, Recusada, Repetida, OutraParte, SemLugar };

    void leArquivo(const ProgressoImportacao &progresso);
    bool separada() const { return m_tamanho == 0; }
    bool doTipo(const QString &texto) const { return separada() || texto.startsWith(m_tipo); }
    Desfecho Importa_Registro();
    bool temTamanho();
    bool ImportaCampos();
    QString conteudo(const CampoImportado &campo) const;
    bool deriva();
    void converte();
    bool passa(const Regras &cadeia);
    bool passa(const std::vector<Regras> &cadeias);
    bool passaNaLista() { return passa(m_lista.regras) && passa(m_importacao.regras); }
    bool daParteAberta() const;
    Impressao impressao(const Row &registro) const;
    void anotaExistentes();
    bool jaEstava();
    void anotaParte();
    void armazena();
    void Grava_Erro_Importacao(const QString &codigo, const CampoImportado *campo = nullptr);

    const ListaAberta &m_lista;
    const QString m_arquivo, m_ficha = gFicha, m_tipo = TipoRegistroImportacao(gFicha);
    const Importacao &m_importacao = importacaoDaFicha(m_ficha);
    // What DIC_FICHAS_IMPORTACAO says of the ficha. Without a size, semicolons part the fields of a line, and the file
    // is taken whole or not at all.
    QString m_tabela;
    int m_tamanho = 0, m_maxLinhas = 0;
    QString m_pergunta, m_semRegistro, m_cheia, m_limite, m_tamanhoErrado, m_soOutraParte;

    std::vector<CampoImportado> m_campos;
    QString m_condicao, m_insere, m_achaPai;
    QVariantList m_valores;             // of the condition
    int m_linhas = 0;                   // in the file
    int m_existentes = 0;               // rows that stay
    QHash<Impressao, int> m_jaEstavam;  // how many of each, of which no line of the file was one yet
    QHash<qint64, int> m_filhas;        // number of the last row below each parent row
    QStringList m_trazidas;             // parts that the file brings, where they may be several
    bool m_substitui = false;

    int m_numero = 0;                   // of the current line
    QString m_texto;
    QStringList m_partes;               // its fields, where semicolons part them
    LinhaImportada m_linha;
    std::vector<ErroImportacao> m_erros;
    QSet<QString> m_codigos;            // one copy of each for all issues
    ResultadoImportacao m_resultado;
};

Importador::Importador(const ListaAberta &lista, const QString &arquivo) : m_lista(lista), m_arquivo(arquivo)
{
    Query row(u"SELECT * FROM DIC_FICHAS_IMPORTACAO WHERE Nu_Ficha = ?"_s, {m_ficha});
    // Rows that nobody checks are not taken.
    if (!row.next() || m_lista.regras.empty())
        throw DatabaseError(u"A ficha %1 não pode ser importada."_s.arg(m_ficha));
    m_tabela = row.text("No_Tabela");
    m_tamanho = int(row.integer("Nu_Tamanho_Registro"));
    m_maxLinhas = int(row.integer("Nu_Max_Linhas"));
    m_pergunta = row.text("Co_Pergunta");
    m_semRegistro = row.text("Co_Sem_Registro");
    m_cheia = row.text("Co_Cheia");
    m_limite = row.text("Co_Limite");
    m_tamanhoErrado = row.text("Co_Tamanho");
    m_soOutraParte = row.text("Co_Outra_Parte");

    m_resultado.pai = FichaAcima(m_ficha);
    m_campos = CamposImportados(m_ficha, m_tabela, m_linha);
    m_linha.fixa("Id_Declaracao", gDeclaracao.Id_Declaracao);
    if (m_linha.has("Co_Tipo_Credito"))
        m_linha.fixa("Co_Tipo_Credito", gDeclaracao.Co_Tipo_Credito.texto());
    m_insere = u"INSERT INTO %1 VALUES (?%2)"_s.arg(m_tabela, u", ?"_s.repeated(m_linha.valores().size() - 1));
    if (*m_importacao.ligacao)
        m_achaPai = u"SELECT Id_Sequencia FROM %1 WHERE Id_Declaracao = ? AND %2 = ? ORDER BY Id_Sequencia LIMIT 1"_s
                        .arg(RetornaTabelaFicha(m_resultado.pai),
                             QString::fromLatin1(m_importacao.ligacao).replace(u' ', u" = ? AND "_s));
}

// Whether the file has lines of the ficha.
bool Importador::aceitaArquivo()
{
    bool found = false;
    for (ArquivoTexto file(m_arquivo); file.proxima(); ++m_linhas) {
        m_texto = file.linha();
        if (*m_importacao.outraParte && doTipo(m_texto))
            anotaParte();
        found = found || doTipo(m_texto);
    }
    if (!found)
        MostraMensagem(m_linhas == 0 ? u"0990053"_s : m_semRegistro);
    return found;
}

void Importador::anotaParte()
{
    for (const CampoImportado &field : m_campos)
        if (m_lista.parte.contains(QString::fromLatin1(field.coluna)))
            LeCampo(field, conteudo(field), m_linha);
    if (const QString part = m_linha.text(m_importacao.outraParte); daParteAberta() && !m_trazidas.contains(part))
        m_trazidas.append(part);
}

// Whether there is to be an import, with or without the rows that the ficha has.
bool Importador::perguntaPelasLinhas()
{
    m_condicao = u"Id_Declaracao = ?"_s;
    m_valores = {gDeclaracao.Id_Declaracao};
    for (auto column = m_lista.parte.cbegin(); column != m_lista.parte.cend(); ++column) {
        const bool several = column.key() == QLatin1String(m_importacao.outraParte);
        m_condicao += (several ? u" AND instr(?, %1)"_s : u" AND %1 = ?"_s).arg(column.key());
        m_valores.append(several ? m_trazidas.join(u' ') : *column);
    }
    m_existentes = gBancoDados.value(u"SELECT count(*) FROM %1 WHERE %2"_s.arg(m_tabela, m_condicao),
                                     m_valores).toInt();
    if (m_existentes == 0)
        return true;
    const int answer = MostraMensagem(m_pergunta, MessageBox::QuestionYesNoCancel);
    if (answer == MessageBox::No) {
        m_substitui = true;
        return MostraMensagem(u"9000020"_s, MessageBox::QuestionYesNo | MessageBox::SecondDefault) == MessageBox::Yes;
    }
    if (answer == MessageBox::Yes && m_existentes >= m_maxLinhas)
        MostraMensagem(m_cheia);
    return answer == MessageBox::Yes && m_existentes < m_maxLinhas;
}

ResultadoImportacao Importador::importa(const ProgressoImportacao &progresso)
{
    {
        Transaction transaction;
        if (m_substitui) {
            gBancoDados.execute(u"DELETE FROM %1 WHERE %2"_s.arg(m_tabela, m_condicao), m_valores);
            m_existentes = 0;
            m_lista.recalcula();
        }
        if (!m_achaPai.isEmpty())
            for (Query row(u"SELECT Id_Sequencia_Pai, count(*) AS N FROM %1 WHERE %2 GROUP BY 1"_s
                               .arg(m_tabela, m_condicao), m_valores); row.next();)
                m_filhas[row.integer("Id_Sequencia_Pai")] = int(row.integer("N"));
        if (m_existentes > 0)
            anotaExistentes();
        leArquivo(progresso);
        if (m_resultado.fim == ResultadoImportacao::Cancelada)
            return {.fim = ResultadoImportacao::Cancelada};
        if (m_resultado.fim != ResultadoImportacao::Concluida)
            m_resultado.gravadas = 0;
        // A file without a line that can be stored leaves the ficha as it was, too.
        if (m_resultado.gravadas > 0) {
            m_lista.recalcula();
            transaction.commit();
        }
    }
    if (separada() && !m_erros.empty()) {
        // Only the messages of these fichas have a place for the line and for how many fields it has.
        const QString line = u"Registro Nº %1"_s.arg(m_erros.front().linha), field = CampoDoErro(m_erros.front());
        const QString text = TextoMensagem(m_erros.front().codigo, {line, QString::number(m_partes.size())});
        MessageBox::show((text.startsWith(line) ? text : line + u": "_s + text)
                             + (field.isEmpty() ? field : u"\n\n"_s + field), MessageBox::Error);
        return m_resultado;
    }
    if (m_resultado.outraParte > 0 && m_resultado.gravadas + m_resultado.recusadas + m_resultado.repetidas == 0)
        MostraMensagem(m_soOutraParte, MessageBox::Error, {m_lista.nomeDaParte});
    const auto tellEnd = [&] { progresso(m_numero, m_linhas); };
    tellEnd();
    GravaErrosImportacao(m_ficha, m_erros, tellEnd);
    for (const ErroImportacao &erro : m_erros)
        ++(erro.impede ? m_resultado.erros : m_resultado.avisos);
    return m_resultado;
}

void Importador::leArquivo(const ProgressoImportacao &progresso)
{
    for (ArquivoTexto file(m_arquivo); file.proxima();) {
        m_numero = file.numero();
        m_texto = file.linha();
        if (separada())
            m_partes = file.celulas();
        if (m_numero % 256 == 0 && !progresso(m_numero, m_linhas)) {
            m_resultado.fim = ResultadoImportacao::Cancelada;
            return;
        }
        if (!doTipo(m_texto)) {
            m_resultado.outraFicha += !m_texto.trimmed().isEmpty();
            continue;
        }
        const Desfecho outcome = Importa_Registro();
        m_resultado.recusadas += outcome == Recusada;
        m_resultado.repetidas += outcome == Repetida;
        m_resultado.outraParte += outcome == OutraParte;
        if (separada() && outcome != Gravada && outcome != Repetida)
            return;
        if (outcome == SemLugar) {
            m_resultado.naoLidas = m_linhas - m_numero + 1;
            break;
        }
    }
    m_resultado.fim = ResultadoImportacao::Concluida;
}

// Takes the current line into the ficha, or tells what is wrong with it.
Importador::Desfecho Importador::Importa_Registro()
{
    if (!temTamanho()) {
        Grava_Erro_Importacao(m_tamanhoErrado);
        m_erros.back().valores = {QString::number(m_texto.size()), QString::number(m_tamanho - 2)};
        return Recusada;
    }
    m_linha.limpa();
    if (!ImportaCampos())
        return Recusada;
    if ((!separada() && !deriva()) || !passa(m_importacao.documento))
        return Recusada;
    if (!daParteAberta())
        return OutraParte;
    if (separada()) {
        if (!passaNaLista())
            return Recusada;
        converte();
        if (!deriva())
            return Recusada;
    }
    if (jaEstava())
        return Repetida;
    if (m_existentes + m_resultado.gravadas >= m_maxLinhas) {
        Grava_Erro_Importacao(m_limite);
        return SemLugar;
    }
    if (!separada() && !passaNaLista())
        return Recusada;
    armazena();
    return Gravada;
}

// Programs that cut blanks at the end of a line take away a last field without a value; others leave blanks there.
bool Importador::temTamanho()
{
    if (separada())
        return m_partes.size() == qsizetype(m_campos.size());
    constexpr int lineEnd = 2;
    const int size = m_tamanho - lineEnd, last = m_campos.back().posicao;
    if (m_texto.size() >= last && QStringView(m_texto).sliced(last).trimmed().isEmpty())
        m_texto = m_texto.leftJustified(size);
    return m_texto.size() >= size && QStringView(m_texto).sliced(size).trimmed().isEmpty();
}

QString Importador::conteudo(const CampoImportado &campo) const
{
    return separada() ? m_partes[campo.posicao] : m_texto.mid(campo.posicao, campo.largura);
}

// The key is looked through as a whole, for it tells whether the line is of this document; of the other fields the
// first that is refused ends the reading.
bool Importador::ImportaCampos()
{
    bool accepted = true, ofDocument = true;
    for (const CampoImportado &field : m_campos) {
        if (!ofDocument && !field.chave)
            return false;
        const QString code = LeCampo(field, conteudo(field), m_linha);
        if (code.isEmpty())
            continue;
        Grava_Erro_Importacao(code, &field);
        accepted = false;
        ofDocument &= !field.chave;
        if (field.encerra)
            return false;
    }
    return accepted;
}

// Columns that follow from others, before the rules see the row. False when an amount is too great.
bool Importador::deriva()
{
    if (!m_achaPai.isEmpty()) {
        QVariantList values = {gDeclaracao.Id_Declaracao};
        for (const QByteArray &column : QByteArray(m_importacao.ligacao).split(' '))
            values.append(m_linha.text(column));
        m_linha.poe("Id_Sequencia_Pai", gBancoDados.value(m_achaPai, values).toLongLong());
    }
    DerivaColunas(m_tabela, m_linha, [this](const QByteArray &column, const QString &text) {
        m_linha.poe(column, text);
    });
    const bool fits = CalculaValores(m_tabela, m_linha, [this](const QByteArray &column, Money value) {
        m_linha.poe(column, value.toDouble());
    });
    if (!fits)
        Grava_Erro_Importacao(u"0005500"_s);
    return fits;
}

// Dates and amounts of a file with semicolons are written as people write them; the rules have seen that.
void Importador::converte()
{
    for (const CampoImportado &field : m_campos)
        if (field.coluna.startsWith("Da_"))
            m_linha.poe(field.lugar, m_linha.text(field.coluna).remove(u'/'));
        else if (field.coluna.startsWith("Va_"))
            m_linha.poe(field.lugar, Money::fromText(m_linha.text(field.coluna).replace(u'.', u',')).toDouble());
}

bool Importador::passa(const Regras &cadeia)
{
    bool accepted = true;
    CadaFalha(cadeia, m_linha, Importando, [&](const Regra &regra) {
        const auto field = std::ranges::find_if(m_campos, [&](const CampoImportado &f) {
            return Contem(regra.campo.nome, QString::fromLatin1(f.coluna));
        });
        Grava_Erro_Importacao(codigoNaImportacao(regra, m_linha, m_ficha), field != m_campos.end() ? &*field : nullptr);
        ErroImportacao &erro = m_erros.back();
        if (regra.valores)
            erro.valores = regra.valores(m_linha);
        erro.impede = regra.estilo == MessageBox::Error || regra.estilo == Prossegue;
        accepted &= !erro.impede;
    });
    return accepted;
}

bool Importador::passa(const std::vector<Regras> &cadeias)
{
    bool accepted = true;
    for (const Regras &chain : cadeias)
        accepted &= passa(chain);
    return accepted;
}

bool Importador::daParteAberta() const
{
    for (auto column = m_lista.parte.cbegin(); column != m_lista.parte.cend(); ++column)
        if (column.key() != QLatin1String(m_importacao.outraParte)
            && m_linha.text(column.key().toLatin1()) != column->toString())
            return false;
    return true;
}

// Of what a file can tell of a row. Of a number it gives a text, "01", where a stored row has 1.
Impressao Importador::impressao(const Row &registro) const
{
    const QList<Column> &columns = gBancoDados.columns(m_tabela);
    QByteArray text = m_achaPai.isEmpty() ? QByteArray() : QByteArray::number(registro.integer("Id_Sequencia_Pai"));
    for (const CampoImportado &field : m_campos)
        if (field.lugar >= 0 && !field.chave)
            text += '\n' + (columns[field.lugar].kind == Column::Text
                                ? registro.text(field.coluna).toUtf8()
                                : QByteArray::number(registro.money(field.coluna).units()));
    const QByteArray hash = QCryptographicHash::hash(text, QCryptographicHash::Md5);
    return {qFromUnaligned<quint64>(hash.data()), qFromUnaligned<quint64>(hash.data() + sizeof(quint64))};
}

void Importador::anotaExistentes()
{
    m_jaEstavam.reserve(m_existentes);
    for (Query row(u"SELECT * FROM %1 WHERE %2"_s.arg(m_tabela, m_condicao), m_valores); row.next();)
        ++m_jaEstavam[impressao(row)];
}

// Who mends the refused lines of a file imports all others once more. Each old row stands for one line, since a file
// may hold two that are equal.
bool Importador::jaEstava()
{
    const auto row = m_jaEstavam.isEmpty() ? m_jaEstavam.end() : m_jaEstavam.find(impressao(m_linha));
    if (row == m_jaEstavam.end() || *row == 0)
        return false;
    --*row;
    return true;
}

void Importador::armazena()
{
    if (m_linha.has("N"))
        m_linha.poe("N", m_achaPai.isEmpty() ? m_existentes + m_resultado.gravadas + 1
                                             : ++m_filhas[m_linha.integer("Id_Sequencia_Pai")]);
    gBancoDados.execute(m_insere, m_linha.valores());
    if (++m_resultado.gravadas == 1)
        m_lista.recalcula();
}

void Importador::Grava_Erro_Importacao(const QString &codigo, const CampoImportado *campo)
{
    m_erros.push_back({.linha = m_numero, .codigo = *m_codigos.insert(codigo)});
    if (campo) {
        m_erros.back().campo = campo;
        // Blanks before a value may be what is wrong with it; those after it fill up the field.
        QString &content = m_erros.back().conteudo = conteudo(*campo);
        while (content.endsWith(u' '))
            content.chop(1);
    }
}

} // namespace

ResultadoImportacao LerDisquete(const ListaAberta &lista, const QString &arquivo,
                                const ProgressoImportacao &progresso)
{
    Importador import(lista, arquivo);
    return import.aceitaArquivo() && import.perguntaPelasLinhas() ? import.importa(progresso) : ResultadoImportacao();
}

QString ResumoImportacao(const ResultadoImportacao &resultado)
{
    // A line of another type may be one of another ficha or the headings of a spreadsheet.
    const struct { int linhas; QString texto; } left[] = {
        {resultado.recusadas, resultado.recusadas == 1 ? u"recusado"_s : u"recusados"_s},
        {resultado.repetidas, resultado.repetidas == 1 ? u"já presente"_s : u"já presentes"_s},
        {resultado.outraParte, u"de outro período"_s}, {resultado.naoLidas, u"além do limite da ficha"_s},
        {resultado.outraFicha, u"sem %1 no início da linha"_s.arg(TipoRegistroImportacao(gFicha))}};
    const auto number = [](int lines) { return QLocale(u"pt_BR"_s).toString(lines); };
    QStringList parts;
    for (const auto &[lines, text] : left)
        if (lines > 0)
            parts.append(number(lines) + u' ' + text);
    if (resultado.fim == ResultadoImportacao::Cancelada)
        return u"A importação foi cancelada. A ficha ficou como estava."_s;
    if (parts.isEmpty())
        return resultado.pai.isEmpty() || resultado.gravadas == 0 ? QString()
            : u"Registros importados: %1, cada um na linha a que pertence da ficha %2."_s
                  .arg(number(resultado.gravadas), DicionarioFicha(resultado.pai).No_Descricao);
    return (resultado.gravadas > 0 ? u"Registros importados: %1. Não importados: "_s.arg(number(resultado.gravadas))
                                   : u"Nenhum registro foi importado, e a ficha ficou como estava: "_s)
        + parts.join(u", ") + u'.';
}
