#include "atualizacao_tabelas.h"

#include "app/mudanca_banco.h"
#include "app/programa.h"
#include "framework/consultas.h"
#include "framework/datas.h"
#include "platform/system/System.h"

namespace {

// What the tables file says of itself; a column that it lacks counts as empty.
QString campo(const Query &header, QByteArrayView coluna)
{
    return header.has(coluna) ? header.text(coluna) : QString();
}

// Opens the tables file. A damaged one must not look like damage to the user's documents.
void abreTabelas(Database &tabelas, const QString &arquivo)
{
    try {
        tabelas.open(arquivo, Database::ReadOnly);
        if (tabelas.hasTable(u"HEADER"_s) && tabelas.hasTable(u"HEADER_TABELAS"_s) && BancoIntegro(tabelas))
            return;
    } catch (const DatabaseError &) {
        // said below
    }
    throw DatabaseError(u"O arquivo de tabelas está danificado ou incompleto. Copie-o de novo para o computador."_s);
}

// Why the file is not for this program or its tables; empty when it is.
QString impedimento(const Query &header)
{
    if (campo(header, "Versao") != gVersaoBanco)
        return u"O arquivo de tabelas não é compatível com a versão atual do programa. Verifique a existência de "
               "versão atualizada do programa na página da VNC na Internet. Atualização de tabelas não realizada."_s;
    if (ComparaDatas(campo(header, "data"), gDataVersao, 8, 1) == PrimeiraPosterior)
        return u"O arquivo de tabelas não é compatível com a versão atual do programa. Verifique a existência de "
               "versão atualizada do programa na página da VNC na Internet e instale a versão nova por cima desta: os "
               "seus documentos continuam nela. Atualização de tabelas não realizada."_s;
    if (campo(header, "VersaoTabelasVNC").toInt()
        < RetornaCampo(u"HEADER"_s, u"VersaoTabelasZunkElta"_s).toInt())
        return u"A versão do arquivo de tabelas é anterior a versão de tabelas do sistema. Atualização de tabelas não "
               "realizada."_s;
    return {};
}

// Keeps the database as it is before the update, beside it.
void guardaBanco()
{
    const QString novo = gCaminho + u"/BKP_ZUNKELTA69.db.novo"_s;
    QFile::remove(novo);
    try {
        gBancoDados.copyTo(novo);
        System::replaceFile(novo, gCaminho + u"/BKP_ZUNKELTA69.db"_s);
    } catch (const DatabaseError &) {
        QFile::remove(novo);        // no room: the update is undone as a whole anyway when it fails
    }
}

// What the user is told of an update, a line for each thing
struct Mudancas {
    QStringList tabelas, codigosDoUsuario;
};

// Puts the rows of the file into a table.
void substitui(const QString &tabela, Database &arquivo, Mudancas &mudancas)
{
    gBancoDados.execute(u"DROP TABLE IF EXISTS temp.TABELA_ANTERIOR"_s);
    gBancoDados.execute(u"CREATE TEMP TABLE TABELA_ANTERIOR AS SELECT * FROM main.%1"_s.arg(tabela));
    gBancoDados.execute(u"DELETE FROM main.%1"_s.arg(tabela));
    const QList<Column> &definicao = gBancoDados.columns(tabela);
    QStringList colunas;
    for (const Column &coluna : definicao)
        colunas.append(QString::fromLatin1(coluna.name));
    const QString insere = u"INSERT INTO main.%1 (%2) VALUES (?%3)"_s.arg(tabela, colunas.join(u", "),
                                                                          u", ?"_s.repeated(colunas.size() - 1));
    for (Query row(u"SELECT %2 FROM %1"_s.arg(tabela, colunas.join(u", ")), {}, arquivo); row.next();) {
        QVariantList valores;
        for (int i = 0; i < colunas.size(); ++i)
            valores.append(row.value(i).isNull() ? definicao[i].initial : row.value(i));
        gBancoDados.execute(insere, valores);
    }
    int ficam = 0;
    if (const QString condicao = LinhasQueFicam(tabela); !condicao.isEmpty())
        ficam = gBancoDados.execute(u"INSERT INTO main.%1 SELECT * FROM temp.TABELA_ANTERIOR WHERE %2"_s
                                    .arg(tabela, condicao));
    if (tabela == u"TRIBUTO") {
        if (ficam > 0)
            mudancas.codigosDoUsuario.append(ficam == 1 ? u"1 código que você incluiu continua na tabela."_s
                : u"%1 códigos que você incluiu continuam na tabela."_s.arg(ficam));
        mudancas.codigosDoUsuario.append(AcertaReceitas(gBancoDados, u"temp.TABELA_ANTERIOR"_s));
    }
    const auto linhas = [](const QString &consulta) {
        return gBancoDados.value(u"SELECT count(*) FROM (%1)"_s.arg(consulta)).toInt();
    };
    const QString nova = u"SELECT * FROM main."_s + tabela, anterior = u"SELECT * FROM temp.TABELA_ANTERIOR"_s;
    const int agora = linhas(nova), antes = linhas(anterior), outras = linhas(nova + u" EXCEPT "_s + anterior);
    if (outras > 0 || agora != antes)
        mudancas.tabelas.append(u"%1: %L2 linhas (antes %L3), %L4 %5"_s
            .arg(QString(tabela).remove(u"CB_"_s).replace(u'_', u' ')).arg(agora).arg(antes).arg(outras)
            .arg(outras == 1 ? u"nova ou alterada"_s : u"novas ou alteradas"_s));
}

// The tables of which the file has a later version, in its order. The revenue codes go with their tax groups.
QStringList tabelasNovas(Database &arquivo)
{
    QStringList tabelas;
    for (Query nova(u"SELECT Nome_Tabela, Versao_Tabela FROM HEADER_TABELAS"_s, {}, arquivo); nova.next();)
        if (const QString tabela = RetornaCampo(u"HEADER_TABELAS"_s, u"Nome_Tabela"_s,
                                                u"Nome_Tabela = ? COLLATE NOCASE AND Versao_Tabela < ?"_s,
                                                {nova.text("Nome_Tabela"), nova.integer("Versao_Tabela")});
            !tabela.isEmpty())
            tabelas.append(tabela);
    if (tabelas.contains(u"TRIBUTO_GRUPO"_s) && !tabelas.contains(u"TRIBUTO"_s) && arquivo.hasTable(u"TRIBUTO"_s))
        tabelas.append(u"TRIBUTO"_s);
    return tabelas;
}

} // namespace

QString LerBancos(const QString &arquivo)
{
    const QString semAtualizacao = u"Não existem atualizações. "_s;
    Database tabelas;
    QStringList trocadas;
    Mudancas mudancas;
    try {
        abreTabelas(tabelas, arquivo);
        Query header(u"SELECT * FROM HEADER"_s, {}, tabelas);
        if (!header.next())
            return semAtualizacao;
        if (const QString motivo = impedimento(header); !motivo.isEmpty())
            return motivo;
        guardaBanco();
        Transaction transaction;
        trocadas = tabelasNovas(tabelas);
        for (const QString &tabela : std::as_const(trocadas)) {
            substitui(tabela, tabelas, mudancas);
            // The revenue codes may be replaced for the sake of their groups alone.
            const bool comGrupos = tabela == u"TRIBUTO" && trocadas.contains(u"TRIBUTO_GRUPO"_s);
            Query versao(u"SELECT max(Versao_Tabela), Data_Versao FROM HEADER_TABELAS "
                         "WHERE Nome_Tabela COLLATE NOCASE IN (?, ?)"_s,
                         {tabela, comGrupos ? u"TRIBUTO_GRUPO"_s : tabela}, tabelas);
            if (versao.next())
                gBancoDados.execute(u"UPDATE HEADER_TABELAS SET Versao_Tabela = ?, Data_Versao = ? "
                                    "WHERE Nome_Tabela = ?"_s, {versao.value(0), versao.value(1), tabela});
        }
        gBancoDados.execute(u"UPDATE HEADER SET VersaoTabelasZunkElta = ?, DataTabelasZunkElta = ?"_s,
                            {campo(header, "VersaoTabelasVNC").toInt(), campo(header, "DataTabelasVNC")});
        gBancoDados.execute(u"DROP TABLE IF EXISTS temp.TABELA_ANTERIOR"_s);
        transaction.commit();
    } catch (const DatabaseError &erro) {
        throw DatabaseError(u"%1\n\nAtualização de tabelas não realizada."_s.arg(erro.text()), erro.code());
    }
    tabelas.close();
    // An office keeps its file on a stick or in a shared folder for all its computers.
    if (QFileInfo(arquivo).canonicalFilePath().startsWith(QFileInfo(gCaminho).canonicalFilePath() + u'/'))
        QFile::remove(arquivo);
    if (trocadas.isEmpty())
        return semAtualizacao;
    constexpr int lugar = 20;
    QStringList linhas = mudancas.tabelas.mid(0, lugar);
    if (const qsizetype outras = mudancas.tabelas.size() - linhas.size(); outras > 0)
        linhas.append(u"Outras tabelas: %1"_s.arg(outras));
    return (QStringList(u"Tabelas atualizadas com sucesso.\n"_s) + linhas + mudancas.codigosDoUsuario)
        .join(u'\n').trimmed();
}
