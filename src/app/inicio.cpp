#include "inicio.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "platform/system/System.h"
#include "programa.h"

#include <QtEndian>

QString gCaminho;

namespace {

// Numbers of SQLite's errors: a damaged page, a value that a column refuses, a file that is no database
enum { Danificado = 11, Recusado = 19, SemBanco = 26 };

QString arquivo(const QString &nome) { return gCaminho + u'/' + nome; }
QString banco() { return arquivo(u"ZUNKELTA69.db"_s); }
QString bancoVazio() { return arquivo(u"ZUNKELTA69_vazio.db"_s); }      // comes with the program, as new users get it
QString bancoNovo() { return arquivo(u"NwZUNKELTA69.db"_s); }           // being written
QString bancoLegivel() { return arquivo(u"NwZUNKELTA69_antigo.db"_s); } // damaged, being read

QString agora() { return QDateTime::currentDateTime().toString(u"yyyyMMdd_hhmmss"); }

bool integro(Database &database)
{
    // The quick check would not see an index that lacks rows, and those would lack in lists and delivery files.
    return database.value(u"PRAGMA main.integrity_check(1)"_s) == u"ok"_s;
}

void remove(const QString &banco)
{
    for (const char *suffix : {"", "-wal", "-shm", "-journal"})
        QFile::remove(banco + QLatin1String(suffix));
}

// Puts the new file in the place of the database, which must be closed.
void troca()
{
    // A journal left beside the old file would be taken for the new one's, and one beside the new file is part of it.
    if (QFile::exists(banco() + u"-wal"_s) || QFile::exists(bancoNovo() + u"-wal"_s)
        || !System::replaceFile(bancoNovo(), banco()))
        throw Impedimento(u"Não foi possível gravar na pasta %1.\n\nO banco de dados ficou como estava."_s
                          .arg(gCaminho));
}

void criaBanco()
{
    if (!QFile::exists(bancoVazio()))
        throw Impedimento(u"O banco de dados não foi encontrado:\n%1\n\nSe ele foi mudado de lugar, ponha-o de volta."_s
                          .arg(banco()));
    // The folder shows that the program has run here before.
    if (QFile::exists(arquivo(u"Documentos Gravados"_s))
        && MessageBox::show(u"O banco de dados com os seus documentos não foi encontrado:\n%1\n\nSe ele foi mudado de "
                            "lugar, responda Não e ponha-o de volta.\n\nDeseja começar com um banco de dados vazio?"_s
                            .arg(banco()), MessageBox::QuestionYesNo | MessageBox::SecondDefault) != MessageBox::Yes)
        throw Impedimento({});
    // The journal belongs to the database that is gone.
    QFile::rename(banco() + u"-wal"_s, arquivo(u"ZUNKELTA69_%1.db-wal"_s.arg(agora())));
    remove(bancoNovo());
    QFile::copy(bancoVazio(), bancoNovo());
    troca();
}

// Which tables a database has, as its build has stamped it.
quint32 estrutura(const QString &banco)
{
    QFile file(banco);
    if (!file.open(QIODevice::ReadOnly) || !file.seek(60))
        return 0;
    return qFromBigEndian<quint32>(file.read(4).leftJustified(4, 0).data());
}

// What a damaged database does not give any more
struct Perdas {
    int documentos = 0, registros = 0;
    explicit operator bool() const { return documentos > 0 || registros > 0; }
};

// The definitions of tables lie on the same pages in all databases of one build. Where "antigo" has lost some, a copy
// that has them from the empty database is attached in its place.
void restauraDefinicoes(Database &novo)
{
    const bool mesmaEstrutura = estrutura(banco()) == estrutura(bancoVazio());
    int legiveis = 0;
    try {
        for (Query row(u"SELECT A.rootpage = N.rootpage FROM antigo.sqlite_master A JOIN main.sqlite_master N "
                       "ON A.type = N.type AND A.name = N.name AND A.sql IS N.sql"_s, {}, novo); row.next(); ++legiveis)
            if (!mesmaEstrutura || row.value(0).toInt() == 0)
                return;
    } catch (const DatabaseError &) {
        if (!mesmaEstrutura)
            throw;
        legiveis = 0;
    }
    if (legiveis == novo.value(u"SELECT count(*) FROM main.sqlite_master"_s).toInt())
        return;
    novo.execute(u"DETACH antigo"_s);
    remove(bancoLegivel());
    QFile::copy(banco(), bancoLegivel());
    QFile::copy(banco() + u"-wal"_s, bancoLegivel() + u"-wal"_s);
    QFile vazio(bancoVazio()), legivel(bancoLegivel());
    if (!vazio.open(QIODevice::ReadOnly) || !legivel.open(QIODevice::ReadWrite))
        throw DatabaseError(legivel.errorString());
    for (Query row(u"SELECT pageno FROM dbstat WHERE name IN ('sqlite_schema', 'sqlite_master')"_s, {}, novo);
         row.next();) {
        constexpr qint64 pagina = 4096, cabecalho = 100;        // the file's own, on its first page
        const qint64 inicio = (row.integer("pageno") - 1) * pagina, resto = inicio == 0 ? cabecalho : 0;
        vazio.seek(inicio + resto);
        legivel.seek(inicio + resto);
        legivel.write(vazio.read(pagina - resto));
    }
    legivel.close();
    novo.execute(u"ATTACH ? AS antigo"_s, {bancoLegivel()});
}

// Copies the rows of a table. Around damaged pages it goes on row by row and counts those that cannot be read.
int copiaLinhas(Database &novo, const QString &copia, const QString &condicao, bool danificado)
{
    const QString sql = copia + u" WHERE rowid BETWEEN ?1 AND ?2 "_s + condicao + u" LIMIT ?2 - ?1 + 1"_s;
    constexpr qint64 fim = qint64(1) << 40;
    int perdidas = 0;
    for (qint64 de = 1, passo = danificado ? 1024 : fim; de < fim;) {
        try {
            novo.execute(sql, {de, de + passo - 1});
            de += passo;
            passo *= 2;
        } catch (const DatabaseError &error) {
            if (!danificado || (error.code() != Danificado && error.code() != Recusado))
                throw;
            if (passo > 1)
                passo /= 2;
            else
                de += ++perdidas < 10'000 ? 1 : de;     // so many in a row: the rest of the table is lost
        }
    }
    return perdidas;
}

// Deletes the rows whose own document, or other parent, is not there.
void tiraOrfaos(Database &novo, Perdas &perdas)
{
    QSet<qint64> documentos;
    QList<std::pair<QString, qint64>> orfaos;
    do {
        orfaos.clear();
        for (Query row(u"PRAGMA main.foreign_key_check"_s, {}, novo); row.next();) {
            orfaos.append({row.text("table"), row.integer("rowid")});
            if (row.text("parent") == u"DECLARACAO")
                documentos.insert(novo.value(u"SELECT Id_Declaracao FROM main.%1 WHERE rowid = ?"_s
                                                 .arg(orfaos.last().first), {orfaos.last().second}).toLongLong());
        }
        for (const auto &[tabela, linha] : std::as_const(orfaos))
            perdas.registros += novo.execute(u"DELETE FROM main.%1 WHERE rowid = ?"_s.arg(tabela), {linha});
    } while (!orfaos.isEmpty());
    perdas.documentos = int(documentos.size());
}

// Takes the user's data out of the database into a new file with the present tables. The reference tables come with
// the program, but for those that the user has brought up to a later version.
Perdas levaDados(bool danificado)
{
    remove(bancoNovo());
    Database novo;
    if (!QFile::copy(bancoVazio(), bancoNovo()))
        throw DatabaseError(u"O arquivo %1 não pode ser copiado."_s.arg(bancoVazio()));
    novo.open(bancoNovo());
    novo.execute(u"PRAGMA foreign_keys = OFF"_s);       // rows arrive before those that they belong to
    if (danificado)
        novo.execute(u"PRAGMA writable_schema = ON"_s); // reads a file that has lost its end
    novo.execute(u"ATTACH ? AS antigo"_s, {banco()});
    if (danificado)
        restauraDefinicoes(novo);
    // No transaction: it would not outlive the first damaged page. The file reaches the disk when it is complete.
    novo.execute(u"PRAGMA synchronous = OFF"_s);
    Perdas perdas;
    QStringList tabelas;
    for (Query row(u"SELECT name FROM main.sqlite_master JOIN antigo.sqlite_master A USING (name) "
                   "WHERE A.type = 'table' AND name NOT LIKE 'sqlite_%'"_s, {}, novo); row.next();)
        tabelas.append(row.text("name"));
    for (const QString &tabela : tabelas) {
        QStringList colunas;
        for (Query row(u"SELECT N.name FROM pragma_table_info(?1, 'main') N JOIN pragma_table_info(?1, 'antigo') A "
                       "ON A.name = N.name"_s, {tabela}, novo); row.next();)
            colunas.append(row.text("name"));
        const bool posterior = novo.value(
            u"SELECT 1 FROM antigo.HEADER_TABELAS A JOIN main.HEADER_TABELAS N USING (Nome_Tabela) "
            "WHERE Nome_Tabela = ? AND A.Versao_Tabela > N.Versao_Tabela"_s, {tabela}).isValid();
        if (posterior)
            novo.execute(u"DELETE FROM main.%1"_s.arg(tabela));
        else if (!colunas.contains(u"Id_Declaracao"_s, Qt::CaseInsensitive) && tabela != u"TRIBUTO")
            continue;
        // Of the revenue codes those that the user has added. The indexes may be what is damaged.
        const bool proprias = !posterior && tabela == u"TRIBUTO";
        perdas.registros += copiaLinhas(novo, u"INSERT OR %1 INTO main.%2 (%3) SELECT %3 FROM antigo.%2 NOT INDEXED"_s
            .arg(proprias ? u"IGNORE"_s : u"ABORT"_s, tabela, colunas.join(u", ")),
            proprias ? u"AND In_VSC = '1'"_s : QString(), danificado);
        if (posterior)
            novo.execute(u"UPDATE main.HEADER_TABELAS SET (Versao_Tabela, Data_Versao) = "
                         "(SELECT Versao_Tabela, Data_Versao FROM antigo.HEADER_TABELAS WHERE Nome_Tabela = ?1) "
                         "WHERE Nome_Tabela = ?1"_s, {tabela});
    }
    if (danificado)
        tiraOrfaos(novo, perdas);
    // A number is never given to two documents, even when the first is deleted.
    novo.execute(u"DELETE FROM main.sqlite_sequence"_s);
    novo.execute(u"INSERT INTO main.sqlite_sequence SELECT * FROM antigo.sqlite_sequence"_s);
    novo.execute(u"UPDATE main.HEADER SET (VersaoTabelasZunkElta, DataTabelasZunkElta) = "
                 "(SELECT VersaoTabelasZunkElta, DataTabelasZunkElta FROM antigo.HEADER) "
                 "WHERE VersaoTabelasZunkElta < (SELECT VersaoTabelasZunkElta FROM antigo.HEADER)"_s);
    novo.close();
    remove(bancoLegivel());
    novo.open(bancoNovo());     // as the program will
    if (!integro(novo))
        throw DatabaseError(u"A cópia do banco de dados não confere."_s);
    return perdas;
}

// Writes the database anew with the present tables and keeps the old file under another name.
Perdas refazBanco(const QString &guarda, const QString &falha, bool danificado = false)
{
    gBancoDados.close();
    Perdas perdas;
    try {
        perdas = levaDados(danificado);
        remove(guarda);
        if (!QFile::copy(banco(), guarda))
            throw DatabaseError(u"Não há espaço no disco para guardar uma cópia do arquivo."_s);
    } catch (const DatabaseError &error) {
        remove(bancoNovo());
        remove(bancoLegivel());
        throw Impedimento(u"%1\n%2\n\nO arquivo não foi alterado:\n%3"_s.arg(falha, error.text(), banco()));
    }
    QFile::rename(banco() + u"-wal"_s, guarda + u"-wal"_s);
    troca();
    gBancoDados.open(banco());
    return perdas;
}

void reparaBanco()
{
    const QString guarda = arquivo(u"ZUNKELTA69_danificado_%1.db"_s.arg(agora()));
    const Perdas perdas = refazBanco(guarda,
        u"O banco de dados está danificado e não pôde ser reparado. Para continuar, mude-o para outra pasta, abra o "
        "programa com um banco de dados vazio e restaure nele as cópias de segurança dos documentos.\n"_s, true);
    MessageBox::show(u"O banco de dados estava danificado e foi reparado. %1\n\n"
                     "O arquivo anterior ficou guardado em:\n%2"_s
        .arg(!perdas ? u"Todos os registros foram salvos. Confira os documentos em que trabalhou por último."_s
             : u"Parte dos dados não pôde ser salva.\n\nDocumentos perdidos: %L1\nRegistros perdidos: cerca de %L2\n\n"
               "Confira todos os documentos ou restaure as suas cópias de segurança."_s
                   .arg(perdas.documentos).arg(perdas.registros),
             guarda),
        perdas ? MessageBox::Warning : MessageBox::Information);
}

// Gives unused room back to the disk when there is much of it.
void compactaBanco()
{
    const qint64 livre = gBancoDados.value(u"PRAGMA freelist_count"_s).toLongLong();
    if (livre * 4096 < 16'000'000 || livre * 4 < gBancoDados.value(u"PRAGMA page_count"_s).toLongLong())
        return;
    gBancoDados.close();
    try {
        levaDados(false);
        troca();
    } catch (const DatabaseError &) {
        remove(bancoNovo());        // no room for the copy: the database stays as it is
    }
    gBancoDados.open(banco());
}

} // namespace

std::unique_ptr<QFile> IniciaPrograma(const QString &pasta)
{
    gCaminho = QDir(pasta).absolutePath();
    auto lock = std::make_unique<QFile>(arquivo(u"ZUNKELTA69.lock"_s));
    if (!lock->open(QIODevice::ReadWrite) && !lock->open(QIODevice::ReadOnly))
        throw Impedimento(u"O programa não pode gravar na sua pasta:\n%1\n\nConfira as permissões da pasta e o espaço "
                          "livre no disco."_s.arg(gCaminho));
    if (!System::lock(*lock))
        throw Impedimento(u"O ZUN/KELTA já está aberto.\n\nUse a janela que está aberta ou feche-a antes de abrir o "
                          "programa de novo."_s);
    return lock;
}

void VerificaAmbiente(const QLocale &locale)
{
    const System::ForeignSettings foreign = System::foreignSettings(locale);
    const QString formato = u": vírgula como símbolo decimal, ponto para agrupar três dígitos e duas casas decimais."_s;
    QStringList faltas;
    if (foreign.currency)
        faltas.append(u"Moeda"_s + formato);
    if (foreign.numbers)
        faltas.append(u"Números"_s + formato);
    if (foreign.dates)
        faltas.append(u"Data: barra como separador e formato abreviado DD/MM/AAAA."_s);
    if (!faltas.isEmpty())
        throw Impedimento(u"As configurações regionais do computador não são as que o programa usa.\n\n%1\n\nEscolha o "
                          "formato Português (Brasil) ou abra o programa com LC_ALL=pt_BR.UTF-8."_s
                          .arg(faltas.join(u"\n\n")));
    if (!QFontInfo(QFont(u"Arial"_s)).family().contains(QRegularExpression(u"^(Arial|Liberation Sans)"_s)))
        throw Impedimento(u"A fonte Arial não está instalada. Instale o pacote fonts-liberation, que a substitui."_s);
    if (qApp->primaryScreen()->size().width() < 800)
        MessageBox::show(u"A tela tem menos de 800 pontos de largura. Algumas janelas não caberão nela."_s,
                         MessageBox::Information);
}

void AbreBanco()
{
    if (QFileInfo(banco()).size() == 0)
        criaBanco();
    if (!QFile(banco()).open(QIODevice::ReadWrite))
        throw Impedimento(u"O banco de dados está protegido contra gravação:\n%1\n\nConfira as permissões do arquivo."_s
                          .arg(banco()));
    // The journal of the last run is gone when that ended in good order. A small file is checked in any case.
    const bool interrompido = QFile::exists(banco() + u"-wal"_s);
    try {
        gBancoDados.open(banco());
        Transaction{};      // proves that the file can be written
        if ((interrompido || QFileInfo(banco()).size() < 64'000'000) && !integro(gBancoDados))
            reparaBanco();
    } catch (const DatabaseError &error) {
        if (error.code() != Danificado && error.code() != SemBanco)
            throw Impedimento(u"%1\n\n%2\n\nOs seus documentos continuam nesse arquivo."_s.arg(error.text(), banco()));
        reparaBanco();
    }
    if (!gBancoDados.hasTable(u"HEADER"_s))
        throw Impedimento(u"O arquivo não é um banco de dados deste programa:\n%1"_s.arg(banco()));
    if (RetornaCampo(u"HEADER"_s, u"Versao"_s) != gVersaoBanco)
        throw Impedimento(TextoMensagem(u"0991001"_s));
}

void LimpaDocumentosPendentes()
{
    Transaction transaction;
    // Copies that were not complete
    gBancoDados.execute(u"DELETE FROM DECLARACAO WHERE In_Operacao IN (1, 3, 7, 9)"_s);
    // Documents whose copy was complete
    gBancoDados.execute(u"DELETE FROM DECLARACAO WHERE Id_Declaracao IN "
                        "(SELECT Id_Decla_Excluida FROM DECLARACAO WHERE In_Operacao = 2)"_s);
    // What is left is the only one of its kind.
    gBancoDados.execute(u"UPDATE DECLARACAO SET In_Operacao = 0, Id_Decla_Excluida = 0 WHERE In_Operacao = 2 "
                        "OR In_Operacao = 999 AND Id_Decla_Excluida NOT IN (SELECT Id_Declaracao FROM DECLARACAO)"_s);
    transaction.commit();
}

void RestauraTabelasAtualizacao()
{
    Transaction transaction;
    if (RetornaCampo(u"HEADER"_s, u"InProcessoAtualizacaoTabelas"_s) == u"1") {
        QStringList tabelas;
        for (Query row(u"SELECT Nome_Tabela FROM HEADER_TABELAS"_s); row.next();)
            tabelas.append(row.text("Nome_Tabela"));
        // A table's copy exists from the moment that its rows are replaced until the update is complete.
        for (const QString &tabela : tabelas) {
            if (!gBancoDados.hasTable(u"new"_s + tabela))
                continue;
            gBancoDados.execute(u"DELETE FROM %1"_s.arg(tabela));
            gBancoDados.execute(u"INSERT INTO %1 SELECT * FROM new%1"_s.arg(tabela));
            gBancoDados.execute(u"DROP TABLE new%1"_s.arg(tabela));
        }
        gBancoDados.execute(u"UPDATE HEADER_TABELAS SET InProcessoAtualizacao = 0, (Versao_Tabela, Data_Versao) = "
            "(SELECT Versao_Tabela, Data_Versao FROM newHEADER_TABELAS N "
            "WHERE N.Nome_Tabela = HEADER_TABELAS.Nome_Tabela)"_s);
        gBancoDados.execute(u"UPDATE HEADER SET InProcessoAtualizacaoTabelas = 0, "
            "VersaoTabelasZunkElta = coalesce((SELECT VersaoTabelasZunkElta FROM newHEADER), 1)"_s);
    }
    gBancoDados.execute(u"DROP TABLE IF EXISTS newHEADER"_s);
    gBancoDados.execute(u"DROP TABLE IF EXISTS newHEADER_TABELAS"_s);
    transaction.commit();
    gBancoDados.forgetSchema();
}

void AtualizaBanco()
{
    if (QFile::exists(bancoVazio()) && estrutura(bancoVazio()) != gBancoDados.value(u"PRAGMA user_version"_s).toUInt())
        refazBanco(arquivo(u"ZUNKELTA69_anterior.db"_s),
                   u"O banco de dados não pôde ser adaptado a esta versão do programa."_s);
    compactaBanco();
}

std::unique_ptr<QFile> Inicia(const QString &pasta)
{
    auto lock = IniciaPrograma(pasta);
    VerificaAmbiente();
    AbreBanco();
    Executa(LimpaDocumentosPendentes);
    Executa(RestauraTabelasAtualizacao);
    AtualizaBanco();
    CarregaDicionarioFichas();
    QDir(gCaminho).mkpath(u"Documentos Gravados"_s);
    return lock;
}
