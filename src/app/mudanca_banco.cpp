#include "mudanca_banco.h"

#include "platform/data/Database.h"

#include <QStorageInfo>
#include <QtEndian>

namespace {

// Which tables a database has, as its build has stamped it. A damaged one may tell no more than that.
quint32 estrutura(const QString &banco)
{
    QFile file(banco);
    if (!file.open(QIODevice::ReadOnly) || !file.seek(60))
        return 0;
    return qFromBigEndian<quint32>(file.read(4).leftJustified(4, 0).data());
}

class Mudanca {
public:
    Mudanca(const QString &antigo, const QString &vazio, const QString &novo, bool danificado);
    ~Mudanca();
    Perdas leva();

private:
    template <class Acao> void dispensavel(Acao acao);
    void restauraDefinicoes();
    QStringList tabelasPosteriores();
    void levaTabela(const QString &tabela, bool posterior);
    bool copiaLinhas(const QString &copia, const QString &condicao);
    void contaPerdidas(const QString &tabela, bool todasLidas);
    void tiraOrfaos();
    void levaPeriodicidades();
    void levaNumeros(const QStringList &tabelas);

    const QString m_antigo, m_vazio, m_legivel;     // the last is a copy of the old one
    const bool m_danificado;
    Database m_novo;
    Perdas m_perdas;
};

Mudanca::Mudanca(const QString &antigo, const QString &vazio, const QString &novo, bool danificado)
    : m_antigo(antigo), m_vazio(vazio), m_legivel(novo + u"_antigo"_s), m_danificado(danificado)
{
    CopiaArquivo(vazio, novo);
    m_novo.open(novo);
    m_novo.execute(u"PRAGMA foreign_keys = OFF"_s);         // rows arrive before those that they belong to
    if (danificado)
        m_novo.execute(u"PRAGMA writable_schema = ON"_s);   // reads a file that has lost its end
    m_novo.execute(u"ATTACH ? AS antigo"_s, {antigo});
    // No transaction: it would not outlive the first damaged page. The file reaches the disk when it is complete.
    m_novo.execute(u"PRAGMA synchronous = OFF"_s);
}

Mudanca::~Mudanca()
{
    m_novo.close();
    if (m_danificado)
        RemoveBanco(m_legivel);
}

Perdas Mudanca::leva()
{
    if (m_danificado)
        restauraDefinicoes();
    const QStringList posteriores = tabelasPosteriores();
    QStringList tabelas;
    for (Query row(u"SELECT name FROM main.sqlite_master JOIN antigo.sqlite_master A USING (name) "
                   "WHERE A.type = 'table' AND name NOT LIKE 'sqlite_%'"_s, {}, m_novo); row.next();)
        tabelas.append(row.text("name"));
    for (const QString &tabela : tabelas)
        levaTabela(tabela, posteriores.contains(tabela));
    if (m_danificado)
        tiraOrfaos();
    if (!posteriores.contains(u"TRIBUTO"_s))
        dispensavel([&] { levaPeriodicidades(); });
    levaNumeros(posteriores);
    return m_perdas;
}

// For what a damaged database may lack without harm to the documents
template <class Acao> void Mudanca::dispensavel(Acao acao)
{
    try {
        acao();
    } catch (const DatabaseError &error) {
        if (!m_danificado || error.code() == SemEspaco)
            throw;
    }
}

// The definitions of tables lie on the same pages in all databases of one build. Where the old one has lost some, a
// copy that has them from the empty database is read in its place.
void Mudanca::restauraDefinicoes()
{
    const bool mesmaEstrutura = estrutura(m_antigo) == estrutura(m_vazio);
    int legiveis = -1;      // unless a page of them is damaged
    dispensavel([&] {
        legiveis = m_novo.value(u"SELECT count(*) FROM antigo.sqlite_master A JOIN main.sqlite_master N "
                                "ON A.name = N.name AND A.rootpage = N.rootpage AND A.sql IS N.sql"_s).toInt();
    });
    if (legiveis == m_novo.value(u"SELECT count(*) FROM main.sqlite_master"_s).toInt()
        || (legiveis >= 0 && !mesmaEstrutura))      // an earlier build has other tables
        return;
    if (!mesmaEstrutura)
        throw DatabaseError(u"Faltam definições de tabelas."_s, BancoDanificado);
    m_novo.execute(u"DETACH antigo"_s);
    CopiaArquivo(m_antigo, m_legivel);
    QFile vazio(m_vazio), legivel(m_legivel);
    bool gravadas = vazio.open(QIODevice::ReadOnly) && legivel.open(QIODevice::ReadWrite | QIODevice::Unbuffered);
    for (Query row(u"SELECT pageno FROM dbstat WHERE name IN ('sqlite_schema', 'sqlite_master')"_s, {}, m_novo);
         row.next();) {
        constexpr qint64 pagina = 4096, cabecalho = 100;        // the file's own, on its first page
        const qint64 inicio = (row.integer("pageno") - 1) * pagina, resto = inicio == 0 ? cabecalho : 0;
        gravadas = gravadas && vazio.seek(inicio + resto) && legivel.seek(inicio + resto)
            && legivel.write(vazio.read(pagina - resto)) == pagina - resto;
    }
    if (!gravadas)
        throw DatabaseError(u"O arquivo %1 não pode ser gravado."_s.arg(m_legivel));
    legivel.close();
    m_novo.execute(u"ATTACH ? AS antigo"_s, {m_legivel});
}

// Reference tables of which the old database has a later version in the same form: the user brought them up to date.
QStringList Mudanca::tabelasPosteriores()
{
    QStringList tabelas;
    dispensavel([&] {
        for (Query row(u"SELECT Nome_Tabela FROM antigo.HEADER_TABELAS A JOIN main.HEADER_TABELAS N "
                       "USING (Nome_Tabela) WHERE A.Versao_Tabela > N.Versao_Tabela "
                       "AND (SELECT sql FROM antigo.sqlite_master WHERE name = Nome_Tabela) "
                       "= (SELECT sql FROM main.sqlite_master WHERE name = Nome_Tabela)"_s, {}, m_novo); row.next();)
            tabelas.append(row.text("Nome_Tabela"));
    });
    return tabelas;
}

void Mudanca::levaTabela(const QString &tabela, bool posterior)
{
    QStringList colunas;
    for (Query row(u"SELECT N.name FROM pragma_table_info(?1, 'main') N JOIN pragma_table_info(?1, 'antigo') A "
                   "ON A.name = N.name"_s, {tabela}, m_novo); row.next();)
        colunas.append(row.text("name"));
    const QString ficam = posterior ? QString() : LinhasQueFicam(tabela);
    if (posterior)
        m_novo.execute(u"DELETE FROM main.%1"_s.arg(tabela));
    else if (ficam.isEmpty() && m_novo.value(u"SELECT 1 FROM main.%1"_s.arg(tabela)).isValid())
        return;     // what the program brings
    if (ficam.isEmpty())
        colunas.prepend(u"rowid"_s);        // rows without a key of their own are counted by it
    // The indexes may be what is damaged.
    const bool todas = copiaLinhas(u"INSERT INTO main.%1 (%2) SELECT %2 FROM antigo.%1 NOT INDEXED"_s
        .arg(tabela, colunas.join(u", ")), ficam.isEmpty() ? QString() : u"AND "_s + ficam);
    if (m_danificado && ficam.isEmpty())
        contaPerdidas(tabela, todas);
}

// Copies the rows of a table. Around damaged pages it goes on row by row. False when some could not be read.
bool Mudanca::copiaLinhas(const QString &copia, const QString &condicao)
{
    const QString sql = copia + u" WHERE rowid BETWEEN ?1 AND ?2 "_s + condicao + u" LIMIT ?2 - ?1 + 1"_s;
    constexpr qint64 fim = qint64(1) << 40;
    bool todas = true;
    for (qint64 de = 1, lidas = 0, passo = m_danificado ? 1024 : fim; de < fim;) {
        try {
            m_novo.execute(sql, {de, de + passo - 1});
            lidas = de += passo;
            passo *= 2;
        } catch (const DatabaseError &error) {
            if (!m_danificado || (error.code() != BancoDanificado && error.code() != ValorRecusado))
                throw;
            if (passo > 1) {
                passo /= 2;
            } else {
                de += 1 + (de - lidas) / 32;        // a long gap is crossed in long steps
                todas = false;
            }
        }
    }
    return todas;
}

// How many rows of a table are missing in its copy: a page that is lost may not even give an error, but the indexes
// still know its rows.
void Mudanca::contaPerdidas(const QString &tabela, bool todasLidas)
{
    QSet<qint64> perdidas;
    bool indiceInteiro = false;
    for (Query indice(u"SELECT name FROM pragma_index_list(?, 'antigo')"_s, {tabela}, m_novo); indice.next();)
        dispensavel([&] {
            for (Query linha(u"SELECT rowid FROM antigo.%1 AS A INDEXED BY %2 "
                             "WHERE NOT EXISTS (SELECT 1 FROM main.%1 WHERE rowid = A.rowid)"_s
                             .arg(tabela, indice.text("name")), {}, m_novo); linha.next();)
                perdidas.insert(linha.value(0).toLongLong());
            indiceInteiro = true;
        });
    Perda &perda = tabela == u"DECLARACAO" ? m_perdas.documentos : m_perdas.registros;
    perda.quantos += int(perdidas.size());
    perda.outros |= !indiceInteiro && (!todasLidas || !perdidas.isEmpty());
}

// Deletes the rows whose own document, or other parent, is not there.
void Mudanca::tiraOrfaos()
{
    QSet<qint64> documentos;
    QList<std::pair<QString, qint64>> orfaos;
    do {
        orfaos.clear();
        for (Query row(u"PRAGMA main.foreign_key_check"_s, {}, m_novo); row.next();) {
            const QString tabela = row.text("table");
            orfaos.append({tabela, row.integer("rowid")});
            if (row.text("parent") == u"DECLARACAO")
                documentos.insert(m_novo.value(u"SELECT Id_Declaracao FROM main.%1 WHERE rowid = ?"_s.arg(tabela),
                                               {orfaos.last().second}).toLongLong());
        }
        for (const auto &[tabela, linha] : std::as_const(orfaos))
            m_perdas.registros.quantos += m_novo.execute(u"DELETE FROM main.%1 WHERE rowid = ?"_s.arg(tabela), {linha});
    } while (!orfaos.isEmpty());
    m_perdas.documentos.quantos = std::max(m_perdas.documentos.quantos, int(documentos.size()));
}

// The periodicities that the user has changed. The first builds had the same as this one, so that they can be told, but
// for codes of which none was known yet.
void Mudanca::levaPeriodicidades()
{
    if (!m_novo.value(u"SELECT 1 FROM antigo.sqlite_master WHERE name = 'PERIODICIDADE_ALTERADA'"_s).isValid())
        m_novo.execute(u"INSERT INTO main.PERIODICIDADE_ALTERADA SELECT Co_Receita, A.In_Periodicidade "
                       "FROM antigo.TRIBUTO A JOIN main.TRIBUTO N USING (Co_Receita) "
                       "WHERE N.In_VSC = '2' AND A.In_Periodicidade NOT IN ('', 'F', N.In_Periodicidade)"_s);
    m_perdas.aviso = AcertaReceitas(m_novo, u"antigo.TRIBUTO"_s);
}

// Versions of the reference tables that came along, and the last keys: a number is never given to two documents, even
// when the first is deleted.
void Mudanca::levaNumeros(const QStringList &tabelas)
{
    for (const QString &tabela : tabelas)
        m_novo.execute(u"UPDATE main.HEADER_TABELAS SET (Versao_Tabela, Data_Versao) = "
                       "(SELECT Versao_Tabela, Data_Versao FROM antigo.HEADER_TABELAS WHERE Nome_Tabela = ?1) "
                       "WHERE Nome_Tabela = ?1"_s, {tabela});
    for (const QString &sql : {
             u"UPDATE main.HEADER SET (VersaoTabelasZunkElta, DataTabelasZunkElta) = "
              "(SELECT VersaoTabelasZunkElta, DataTabelasZunkElta FROM antigo.HEADER) "
              "WHERE VersaoTabelasZunkElta < (SELECT VersaoTabelasZunkElta FROM antigo.HEADER)"_s,
             u"DELETE FROM main.sqlite_sequence"_s,
             u"INSERT INTO main.sqlite_sequence SELECT * FROM antigo.sqlite_sequence"_s})
        dispensavel([&] { m_novo.execute(sql); });
}

} // namespace

Perdas LevaDados(const QString &antigo, const QString &vazio, const QString &novo, bool danificado)
{
    const Perdas perdas = Mudanca(antigo, vazio, novo, danificado).leva();
    Database copia;     // as the program will open it
    copia.open(novo);
    if (!BancoIntegro(copia))
        throw DatabaseError(u"A cópia do banco de dados não confere."_s, BancoDanificado);
    return perdas;
}

QString LinhasQueFicam(const QString &tabela)
{
    static const std::pair<QString, QString> ficam[] = {
        {u"TRIBUTO"_s, u"In_VSC = '1' AND Co_Receita NOT IN (SELECT Co_Receita FROM main.TRIBUTO)"_s},
        {u"CB_TAXA_SELIC"_s, u"In_AnoMes > (SELECT max(In_AnoMes) FROM main.CB_TAXA_SELIC)"_s},
        {u"CB_SALARIO_FAMILIA"_s, u"VI_COMPETENCIA > (SELECT max(VF_COMPETENCIA) FROM main.CB_SALARIO_FAMILIA)"_s}};
    for (const auto &[nome, condicao] : ficam)
        if (nome == tabela)
            return condicao;
    return {};
}

QString AcertaReceitas(Database &database, const QString &anterior)
{
    database.execute(u"UPDATE main.TRIBUTO SET In_Periodicidade = A.In_Periodicidade "
                     "FROM main.PERIODICIDADE_ALTERADA A WHERE A.Co_Receita = TRIBUTO.Co_Receita AND In_VSC = '2'"_s);
    const QString codigos = database.value(
        u"SELECT group_concat(substr(Co_Receita, 1, 4) || '-' || substr(Co_Receita, 5), ', ') FROM %1 A "
        "JOIN main.TRIBUTO N USING (Co_Receita) WHERE A.In_VSC = '1' AND N.In_VSC <> '1'"_s.arg(anterior)).toString();
    return codigos.isEmpty() ? QString()
        : u"A tabela do programa passou a ter códigos de receita que você havia incluído: %1. Valem agora o grupo e a "
          "periodicidade que ela lhes dá."_s.arg(codigos);
}

bool BancoIntegro(Database &database)
{
    // The quick check would not see an index that lacks rows, and those would lack in lists and delivery files.
    return database.value(u"PRAGMA main.integrity_check(1)"_s) == u"ok"_s;
}

Estrutura ComparaEstrutura(Database &database, const QString &vazio)
{
    if (!QFile::exists(vazio))
        return Estrutura::Igual;
    Database novo;
    novo.open(vazio, Database::ReadOnly);
    if (database.value(u"PRAGMA user_version"_s) == novo.value(u"PRAGMA user_version"_s)) {
        for (Query row(u"SELECT name, sql FROM sqlite_master"_s, {}, novo); row.next();)
            if (row.value("sql")
                != database.value(u"SELECT sql FROM sqlite_master WHERE name = ?"_s, {row.value("name")}))
                return Estrutura::Danificada;
        return Estrutura::Igual;
    }
    if (!database.hasTable(u"DIC_FICHAS"_s))        // no database of this program
        return Estrutura::Anterior;
    // Tables without a ficha hold what the program works out anew.
    for (Query row(u"SELECT T.name AS Tabela, C.name AS Coluna FROM sqlite_master T, pragma_table_info(T.name) C "
                   "WHERE T.type = 'table' AND T.name IN (SELECT No_Tabela FROM DIC_FICHAS)"_s, {}, database);
         row.next();)
        if (!novo.value(u"SELECT 1 FROM pragma_table_info(?) WHERE name = ? COLLATE NOCASE"_s,
                        {row.value("Tabela"), row.value("Coluna")}).isValid())
            return Estrutura::Posterior;
    return Estrutura::Anterior;
}

void CopiaArquivo(const QString &banco, const QString &copia)
{
    RemoveBanco(copia);
    if (QFile::copy(banco, copia))
        return;
    const qint64 livre = QStorageInfo(QFileInfo(copia).path()).bytesAvailable();        // negative when it is not known
    if (livre >= 0 && livre < QFileInfo(banco).size())
        throw DatabaseError(u"Não há espaço no disco para o banco de dados. Libere espaço e abra o programa de novo."_s,
                            SemEspaco);
    throw DatabaseError(u"O arquivo %1 não pode ser copiado para %2."_s.arg(banco, copia));
}

void RemoveBanco(const QString &banco)
{
    for (const char *suffix : {"", "-wal", "-shm", "-journal"})
        QFile::remove(banco + QLatin1String(suffix));
}
