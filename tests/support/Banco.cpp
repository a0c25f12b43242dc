#include "Banco.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "program/program.h"

void NovoBanco(const QString &arquivo)
{
    [[maybe_unused]] static const bool linked = (LigaFamilias(), true);
    QFile::remove(arquivo);
    if (!QFile::copy(BancoVazio(), arquivo))
        qFatal("no database template, or the file cannot be written");
    gBancoDados.open(arquivo);
    gBancoDados.execute(u"PRAGMA synchronous = OFF"_s);
    CarregaDicionarioFichas();
}

Banco::Banco()
{
    MessageBox::takeShown();        // from here on a box needs an answer of the test
    NovoBanco(m_folder.filePath(u"ZUNKELTA69.db"_s));
}

Banco::~Banco()
{
    LimpaRegistrosGlobais();
    gBancoDados.close();
}

QString BancoVazio() { return QStringLiteral(DATABASE_TEMPLATE); }

QVariantMap Valores(const char *texto)
{
    QVariantMap colunas;
    for (const QString &coluna : QString::fromUtf8(texto).split(u", "_s, Qt::SkipEmptyParts))
        colunas[coluna.section(u'=', 0, 0)] = coluna.section(u'=', 1);
    return colunas;
}

qint64 Insere(const QString &tabela, const QVariantMap &colunas)
{
    const QStringList names = colunas.keys();
    gBancoDados.execute(u"INSERT INTO %1 (%2) VALUES (%3)"_s.arg(tabela, names.join(u", "),
        QStringList(names.size(), u"?"_s).join(u", ")), colunas.values());
    return gBancoDados.lastInsertId();
}

qint64 Insere(const QString &tabela, qint64 idDeclaracao, const char *colunas)
{
    QVariantMap linha = Valores(colunas);
    linha[u"Id_Declaracao"_s] = idDeclaracao;
    return Insere(tabela, linha);
}

qint64 NovoDocumento(const QVariantMap &declaracao, const QVariantMap &credito)
{
    QVariantMap row = {
        {u"Co_Tipo_Contribuinte"_s, u"01"_s}, {u"Nu_CPF_CNPJ"_s, u"11222333000181"_s},
        {u"No_Nome_Empresarial"_s, u"Padaria Modelo Ltda"_s}, {u"Co_Tipo_Documento"_s, u"03"_s},
        {u"Co_Tipo_Credito"_s, u"04"_s}, {u"Co_Oriundo_Acao_Judicial"_s, u"02"_s}, {u"Co_Qualificacao"_s, u"06"_s},
        {u"Co_Alegacao_Inconstitucionalidade"_s, u"01"_s},
        {u"Da_Criacao_Declaracao"_s, u"15032021"_s}, {u"Da_Transmissao_Declaracao"_s, u"15032021"_s},
        {u"Nu_Sequencial"_s, u"001"_s}, {u"Nu_Perfil"_s, u"13041"_s}};
    row.insert(declaracao);
    const qint64 id = Insere(u"DECLARACAO"_s, row);
    const QString tabela = RetornaTabelaCredito(row[u"Co_Tipo_Credito"_s].toString(),
                                                row[u"Co_Oriundo_Acao_Judicial"_s].toString());
    if (!tabela.isEmpty()) {
        QVariantMap columns = {{u"Id_Declaracao"_s, id}};
        if (tabela == u"INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR")
            columns.insert({{u"Co_Tipo_Darf"_s, u"01"_s}, {u"Da_Arrecadacao"_s, u"15032019"_s},
                            {u"Co_Receita"_s, u"2089"_s}, {u"In_Grupo_Tributo"_s, u"02"_s}});
        columns.insert(credito);
        Insere(tabela, columns);
    }
    CarregaDocumento(id);
    return id;
}

qint64 DocumentoComFicha(const QString &ficha)
{
    // "174C" is a second code of 174.
    Query profile(u"SELECT P.* FROM PERFIS P JOIN CB_PERFIL_FICHAS F USING (Nu_Perfil) "
                  "WHERE F.Nu_Ficha IN (?1, substr(?1, 1, 3)) ORDER BY P.Co_Tipo_Contribuinte, P.Nu_Ordem"_s, {ficha});
    if (!profile.next())
        qFatal("no document has ficha %s", qPrintable(ficha));
    QVariantMap document;
    for (const char *column : {"Nu_Perfil", "Co_Tipo_Contribuinte", "Co_Tipo_Documento", "Co_Tipo_Credito",
                               "Co_Oriundo_Acao_Judicial"})
        document[QString::fromLatin1(column)] = profile.text(column);
    if (profile.text("Co_Tipo_Contribuinte") != u"01")
        document[u"Nu_CPF_CNPJ"_s] = u"52998224725"_s;
    return NovoDocumento(document);
}

void EscondeLinhas(const QString &indice, const std::function<void()> &altera)
{
    const QString path = gBancoDados.path();
    const auto definition = [&](const QString &sql, const QVariantList &values) {
        gBancoDados.execute(u"PRAGMA writable_schema = ON"_s);
        gBancoDados.execute(sql, values);
        gBancoDados.close();
        gBancoDados.open(path);
    };
    QVariantList row;
    {
        Query stored(u"SELECT * FROM sqlite_master WHERE name = ?"_s, {indice});
        QVERIFY(stored.next());
        for (int i = 0; i < stored.columnCount(); ++i)
            row.append(stored.value(i));
    }
    definition(u"DELETE FROM sqlite_master WHERE name = ?"_s, {indice});
    altera();
    definition(u"INSERT INTO sqlite_master VALUES (?, ?, ?, ?, ?)"_s, row);
}
