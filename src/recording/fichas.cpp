#include "fichas.h"

#include "arquivo.h"

#include "app/navegacao.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/data/Database.h"

namespace {

// ---- What sets the fichas apart ----

// Rows that belong to a row of another ficha follow it in the file. So do the lines of a book, which belong to the
// summary of their period and are written with it.
bool ehLivro(const QString &ficha) { return ficha == u"011" || ficha == u"012"; }
QString fichaPrecedente(const QString &ficha)
{
    return ehLivro(ficha) ? ficha + u'A' : FichaAcima(ficha);
}
QStringList fichasSeguintes(const QString &ficha)
{
    const QString livro = ficha.chopped(1);
    return ehLivro(livro) ? QStringList(livro) : FichasAbaixo(ficha);
}

// What the rows below bear of their row in their key: column:width:format code
constexpr struct { const char *fichas, *colunas; } chaves[] = {
    {"129 132", "In_Obrigada_NFS:1:6 Nu_Chave_Acesso_NF:44:4 Nu_CNPJ_Emitente:14:6 Nu_Serie:3:3 Nu_NotaFiscal:9:5 "
                "Da_Emissao:4:5 Da_Emissao_Captacao:8:5"},
    {"173 180 187 194", "Co_Credito_Apurado:5:6"},
};

// Columns that are written otherwise than they are stored.
constexpr struct { const char *coluna, *sql; } derivadas[] = {
    // No period follows a credit informed earlier, or one of a head office that is no IPI taxpayer.
    {"Nu_Termo_Inicial", "iif(In_ProcAdm_Anterior OR (In_EhMatriz AND NOT In_Matriz_IPI), '', Nu_Termo_Inicial)"},
    {"Nu_Termo_Final", "iif(In_ProcAdm_Anterior OR (In_EhMatriz AND NOT In_Matriz_IPI), '', Nu_Termo_Final)"},
    {"Nu_Chave_Acesso_NF", "iif(length(trim(Nu_Chave_Acesso_NF)) = 44, Nu_Chave_Acesso_NF, '')"},
    {"Co_Movimento_Periodo", "CAST(Co_Movimento_Periodo AS INTEGER)"},
    // Who has no type is a person, as in old rows of a person's beneficiaries.
    {"Co_Tipo_Contribuinte", "iif(Co_Tipo_Contribuinte = '', '02', Co_Tipo_Contribuinte)"},
    {"In_Empregador_Domestico", "iif(In_Empregador_Domestico IN ('0', '1'), In_Empregador_Domestico, '2')"},
};

// ---- Fields ----

enum class Forma { Brancos, Zeros, Texto, TextoADireita, TextoOuZeros, Numero, Centesimos, Decimilesimos };

Forma formaDoCodigo(int codigo, const QString &ficha, const QString &coluna)
{
    switch (codigo) {
    case 1: return Forma::Brancos;
    case 20: return Forma::Zeros;
    case 6: return Forma::Texto;
    case 3: return Forma::TextoADireita;
    case 21: return Forma::TextoOuZeros;
    case 4: case 5: case 22: return Forma::Numero;
    case 11: case 15: return Forma::Centesimos;
    case 16: return Forma::Decimilesimos;
    }
    throw FalhaGravacao(u"Ficha %1: Campo: %2  Tipo: %3  sem tratamento."_s.arg(ficha, coluna).arg(codigo));
}

struct Campo {
    QString coluna;         // empty for a constant
    int largura;
    Forma forma;
};

enum Recusa { Aceito, CaracterInvalido, NaoCabe, NaoNumerico };

Recusa poeNumero(QStringView texto, char *destino, int largura)
{
    while (texto.size() > 1 && texto.front() == u'0')
        texto = texto.sliced(1);
    if (texto.size() > largura)
        return NaoCabe;
    memset(destino, '0', largura - texto.size());
    destino += largura - texto.size();
    for (QChar c : texto) {
        if (c < u'0' || c > u'9')
            return NaoNumerico;
        *destino++ = char(c.unicode());
    }
    return Aceito;
}

Recusa poeInteiro(qint64 valor, char *destino, int largura)
{
    char *fim = destino + largura;
    const bool negativo = valor < 0;
    for (quint64 resto = std::abs(valor); fim > destino || resto > 0; resto /= 10) {
        if (fim == destino)
            return NaoCabe;
        *--fim = char('0' + resto % 10);
    }
    if (negativo && *destino != '0')
        return NaoCabe;
    if (negativo)
        *destino = '-';
    return Aceito;
}

Recusa poeCampo(Forma forma, const QVariant &valor, char *destino, int largura)
{
    if (forma == Forma::Centesimos || forma == Forma::Decimilesimos) {
        const Money money = Money::fromDouble(valor.toDouble());
        return poeInteiro(forma == Forma::Centesimos ? money.rounded().units() / 100 : money.units(), destino, largura);
    }
    const QString guardado = valor.toString();
    const QStringView texto = QStringView(guardado).trimmed();
    if (forma == Forma::Numero)
        return poeNumero(texto, destino, largura);
    const bool zeros = forma == Forma::Zeros || (forma == Forma::TextoOuZeros && texto.count(u'0') == texto.size());
    memset(destino, zeros ? '0' : ' ', largura);
    if (zeros || forma == Forma::Brancos)
        return Aceito;
    if (texto.size() > largura)
        return NaoCabe;
    if (forma != Forma::Texto)
        destino += largura - texto.size();
    for (QChar c : texto)
        if ((*destino++ = CaracterEntrega(c)) == 0)
            return CaracterInvalido;
    return Aceito;
}

// ---- Records ----

QString Converte_Tipo_Documento_Chave()
{
    const QString &tipo = gDeclaracao.Co_Tipo_Documento;
    return tipo == u"04" ? u"05"_s : tipo == u"08" ? u"04"_s : tipo;
}

// The rows of one ficha in the order of the file, each as the text of its record.
class Linhas {
public:
    explicit Linhas(const QString &ficha);

    bool proxima()
    {
        m_atRow = m_linhas->next();
        m_lidas += m_atRow;
        return m_atRow;
    }
    bool atRow() const { return m_atRow; }
    qint64 pai() const { return m_linhas->value(0).toLongLong(); }     // key of the row that this one belongs to
    qint64 chave() const { return m_linhas->value(1).toLongLong(); }
    // What the records below this row have of it in their key
    QByteArray chaveDasFilhas();
    QByteArrayView Monta_REG_VNC(int sequencia, QByteArrayView chaveDoPai = {});

    // After the last row: whether there were all of them
    void confere() const;

    const QString &ficha() const { return m_ficha; }

private:
    void leLayout();
    void Monta_CHAVE_VNC();
    void abre();
    void poe(const std::vector<Campo> &campos, int coluna, char *destino);
    [[noreturn]] void recusa(const Campo &campo, Recusa motivo, const QVariant &valor) const;

    QString m_ficha;
    bool m_numerada = false, m_atRow = false;
    int m_digitosSequencia = 0, m_tamanhoChave = 0, m_linha = 0, m_lidas = 0;
    std::vector<Campo> m_campos, m_camposFilhas;
    QByteArray m_registro;
    std::optional<Query> m_linhas;
};

Linhas::Linhas(const QString &ficha) : m_ficha(ficha)
{
    leLayout();
    Monta_CHAVE_VNC();
    for (const auto &chave : chaves)
        if (Contem(chave.fichas, ficha))
            for (const QString &campo : QString::fromLatin1(chave.colunas).split(u' ')) {
                const QStringList partes = campo.split(u':');
                m_camposFilhas.push_back(
                    {partes[0], partes[1].toInt(), formaDoCodigo(partes[2].toInt(), ficha, partes[0])});
            }
    abre();
}

void Linhas::leLayout()
{
    const TipoFichaDicionario &dicionario = DicionarioFicha(m_ficha);
    m_numerada = dicionario.In_Numerada;
    int tamanho = 0;
    for (Query row(u"SELECT * FROM DIC_LINHAS WHERE Nu_Ficha = ? ORDER BY Nu_Ordem_Layout"_s, {m_ficha});
         row.next();) {
        const int ordem = int(row.integer("Nu_Ordem_Layout")), largura = int(row.integer("Nu_Tamanho"));
        const QString coluna = row.text("No_Campo");
        tamanho += largura;
        if (ordem == 2)
            m_digitosSequencia = largura;
        if (ordem < dicionario.Nu_Pri_Cpo_Layout)
            m_tamanhoChave += largura;
        else
            m_campos.push_back(
                {coluna, largura, formaDoCodigo(int(row.integer("Co_FormatoCol1")), m_ficha, coluna)});
    }
    constexpr int hashEFimDeLinha = 12;
    if (tamanho + hashEFimDeLinha != dicionario.Nu_Tamanho_Registro)
        throw FalhaGravacao(u" Registro %1 com tamanho inválido.\n=> %2 x %3"_s
                                .arg(m_ficha).arg(dicionario.Nu_Tamanho_Registro).arg(tamanho + hashEFimDeLinha));
    m_registro.fill(' ', tamanho);
}

// What every record of the ficha begins with, but for the sequence and the key of a row above it.
void Linhas::Monta_CHAVE_VNC()
{
    const TipoDeclaracao &d = gDeclaracao;
    const QString id = m_ficha == u"099" ? u"R54"_s : (m_ficha[0] == u'1' ? u"S"_s : u"R"_s) + m_ficha.mid(1, 2);
    // The identification tells when the document was created, all others when it was verified.
    const QString documento = d.Co_Tipo_Contribuinte.fixo() + d.Nu_CPF_CNPJ.fixo()
        + Converte_Tipo_Documento_Chave().leftJustified(2) + d.In_Retificadora.fixo()
        + (m_ficha == u"001" ? d.Da_Criacao_Declaracao : d.Da_Verificacao_Declaracao).fixo()
        + d.Co_Oriundo_Acao_Judicial.fixo() + d.Co_Tipo_Credito.fixo();
    m_registro.replace(0, id.size(), id.toLatin1());
    m_registro.replace(id.size() + m_digitosSequencia, documento.size(), documento.toLatin1());
}

void Linhas::abre()
{
    const QString pai = fichaPrecedente(m_ficha);
    QStringList colunas = {!pai.isEmpty() ? u"p.rowid"_s : u"0"_s, u"t.rowid"_s};
    for (const std::vector<Campo> *campos : {&m_campos, &m_camposFilhas})
        for (const Campo &campo : *campos) {
            const auto derivada = std::find_if(std::begin(derivadas), std::end(derivadas), [&](const auto &d) {
                return campo.coluna == QLatin1String(d.coluna);
            });
            colunas.append(derivada != std::end(derivadas) ? QString::fromLatin1(derivada->sql)
                : campo.coluna.isEmpty() ? u"NULL"_s : u"t."_s + campo.coluna);
        }
    QStringList ordem;
    const auto ordena = [&](const QString &ficha, const QString &tabela) {
        for (const QString &coluna : DicionarioFicha(ficha).No_Ordem.split(u' ', Qt::SkipEmptyParts))
            ordem.append(tabela + coluna);
        ordem.append(tabela + u"rowid"_s);
    };
    QString juncao;
    if (!pai.isEmpty()) {
        // A left join, so that a row that belongs to none shows up and is not lost in silence.
        juncao = u" LEFT JOIN %1 p ON p.Id_Declaracao = t.Id_Declaracao AND %2"_s
                     .arg(RetornaTabelaFicha(pai), ehLivro(m_ficha)
                         ? u"p.In_Ano = t.In_Ano AND p.In_Mes = t.In_Mes AND p.In_Decendio = t.In_Decendio"_s
                         : u"p.Id_Sequencia = t.Id_Sequencia_PAI"_s);
        ordena(pai, u"p."_s);
    }
    ordena(m_ficha, u"t."_s);
    m_linhas.emplace(u"SELECT %1 FROM %2 t%3 WHERE t.Id_Declaracao = ? ORDER BY %4"_s
                         .arg(colunas.join(u", "), RetornaTabelaFicha(m_ficha), juncao, ordem.join(u", ")),
                     QVariantList{gDeclaracao.Id_Declaracao});
}

void Linhas::poe(const std::vector<Campo> &campos, int coluna, char *destino)
{
    for (const Campo &campo : campos) {
        const QVariant valor = m_linhas->value(coluna++);
        if (const Recusa motivo = poeCampo(campo.forma, valor, destino, campo.largura); motivo != Aceito)
            recusa(campo, motivo, valor);
        destino += campo.largura;
    }
}

QByteArray Linhas::chaveDasFilhas()
{
    int largura = 0;
    for (const Campo &campo : m_camposFilhas)
        largura += campo.largura;
    QByteArray chave(largura, ' ');
    poe(m_camposFilhas, 2 + int(m_campos.size()), chave.data());
    return chave;
}

QByteArrayView Linhas::Monta_REG_VNC(int sequencia, QByteArrayView chaveDoPai)
{
    m_linha = sequencia;
    char *texto = m_registro.data();
    if (poeInteiro(m_numerada ? sequencia : 0, texto + 3, m_digitosSequencia) != Aceito)
        throw FalhaGravacao(u"A ficha \"%1\" tem mais linhas do que o arquivo de entrega aceita (%2)."_s
            .arg(DicionarioFicha(m_ficha).No_Descricao, QString(m_digitosSequencia, u'9')));
    std::copy(chaveDoPai.begin(), chaveDoPai.end(), texto + m_tamanhoChave - chaveDoPai.size());
    poe(m_campos, 2, texto + m_tamanhoChave);
    return m_registro;
}

void Linhas::confere() const
{
    // They were found by an index, and a damaged one may hide some.
    const QString &tabela = RetornaTabelaFicha(m_ficha);
    if (gBancoDados.value(u"SELECT count(*) FROM %1 NOT INDEXED WHERE Id_Declaracao = ?"_s.arg(tabela),
                          {gDeclaracao.Id_Declaracao}).toInt() != m_lidas)
        gBancoDados.reportDamage();
}

void Linhas::recusa(const Campo &campo, Recusa motivo, const QVariant &valor) const
{
    const QString id = QString::fromLatin1(m_registro.left(3));
    const QString texto = motivo == CaracterInvalido
        ? u"Registro referente a ficha < %1 > contem algum caracter inválido."_s.arg(id.mid(1))
        : motivo == NaoCabe ? u" Registro %1 com tamanho inválido."_s.arg(id).trimmed()
                            : u"O campo aceita apenas algarismos."_s;
    throw FalhaGravacao(u"%1\n\nFicha: %2\nLinha: %3\nCampo: %4\nConteúdo: %5"_s
                            .arg(texto, DicionarioFicha(m_ficha).No_Descricao).arg(m_linha)
                            .arg(campo.coluna.section(u'_', 1).replace(u'_', u' '), valor.toString().trimmed()));
}

} // namespace

// The code under which the dictionary holds the records of a ficha; nothing when it writes none of its own.
static QString fichaDoLayout(const QString &ficha)
{
    if (const QString precedente = fichaPrecedente(ficha); !precedente.isEmpty())
        return ehLivro(ficha) ? precedente : QString();
    const QString registro = FichaDoRegistro(ficha);
    return ExisteRegistro(u"DIC_LINHAS"_s, u"Nu_Ficha = ?"_s, {registro}) ? registro : QString();
}

int Grava_FICHA_VNC(const QString &codigo, ArquivoEntrega &arquivo)
{
    const QString ficha = fichaDoLayout(codigo);
    if (ficha.isEmpty())
        return 0;
    Linhas linhas(ficha);
    std::vector<Linhas> filhas;
    for (const QString &filha : fichasSeguintes(ficha)) {
        filhas.emplace_back(filha);
        filhas.back().proxima();
    }
    int sequencia = 0;
    while (linhas.proxima()) {
        arquivo.Grava_Registro_VNC(linhas.Monta_REG_VNC(++sequencia));
        if (filhas.empty())
            continue;
        const QByteArray chave = linhas.chaveDasFilhas();
        for (Linhas &filha : filhas)
            for (int n = 0; filha.atRow() && filha.pai() == linhas.chave(); filha.proxima())
                arquivo.Grava_Registro_VNC(filha.Monta_REG_VNC(++n, chave));
    }
    for (const Linhas &filha : filhas)
        if (filha.atRow())
            throw FalhaGravacao(u"A ficha \"%1\" tem linhas sem o registro a que pertencem."_s
                                    .arg(DicionarioFicha(filha.ficha()).No_Descricao));
    linhas.confere();
    for (const Linhas &filha : filhas)
        filha.confere();
    return sequencia;
}

void Grava_FICHAS(ArquivoEntrega &arquivo, const std::function<void(int, int)> &progresso)
{
    const QStringList fichas = FichasDocumento();
    if (fichas.value(0) != u"001")
        throw FalhaGravacao(u"O perfil %1 do documento não existe."_s.arg(gDeclaracao.Nu_Perfil));
    for (int i = 0; i < fichas.size(); ++i) {
        progresso(i, int(fichas.size()));
        // The debits of every tax group are written with the first ficha of debits, and nothing follows them.
        if (Grava_FICHA_VNC(fichas[i], arquivo) > 0 && fichaDoLayout(fichas[i]) == u"099")
            return;
    }
}
