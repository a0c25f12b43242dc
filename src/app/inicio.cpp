#include "inicio.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "mudanca_banco.h"
#include "platform/system/System.h"
#include "programa.h"

#include <QTemporaryFile>
#include <filesystem>

QString gCaminho;

namespace {

QString arquivo(const QString &nome) { return gCaminho + u'/' + nome; }
QString banco() { return arquivo(u"ZUNKELTA69.db"_s); }
QString bancoVazio() { return arquivo(u"ZUNKELTA69_vazio.db"_s); }      // comes with the program, as new users get it
QString bancoNovo() { return arquivo(u"NwZUNKELTA69.db"_s); }           // being written
// Held by the running program. It is empty unless the database must be checked: the last run did not end in good order
// or found damage, or the folder was copied while the program was open.
QString trava() { return arquivo(u"ZUNKELTA69.lock"_s); }

QString agora() { return QDateTime::currentDateTime().toString(u"yyyyMMdd_hhmmss"); }

// Puts the new file in the place of the database, which must be closed.
void troca()
{
    if (!System::replaceFile(bancoNovo(), banco()))
        throw Impedimento(u"Não foi possível gravar na pasta %1. Confira o espaço livre no disco e as permissões da "
                          "pasta.\n\nO banco de dados ficou como estava."_s.arg(gCaminho));
    RemoveBanco(bancoNovo());       // its journal
}

// Gives a file a second name, under which it stays when another takes its place.
void conserva(const QString &nome, const QString &guarda)
{
    std::error_code erro;
    std::filesystem::create_hard_link(nome.toStdString(), guarda.toStdString(), erro);
    if (erro)       // not every drive has these
        CopiaArquivo(nome, guarda);
}

// The empty database was cut short when the program was installed on a full disk. That must not look like damage to the
// user's documents.
void confereBancoVazio()
{
    if (!QFile::exists(bancoVazio()))
        return;
    try {
        Database vazio;
        vazio.open(bancoVazio(), Database::ReadOnly);
        if (vazio.hasTable(u"HEADER"_s) && BancoIntegro(vazio))
            return;
    } catch (const DatabaseError &) {
        // said below
    }
    throw Impedimento(u"O programa não foi instalado por inteiro. Este arquivo dele está incompleto:\n%1\n\nLibere "
                      "espaço no disco e instale o programa de novo por cima deste. Os seus documentos estão em outro "
                      "arquivo, que não foi alterado."_s.arg(bancoVazio()));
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
    CopiaArquivo(bancoVazio(), bancoNovo());
    // A journal belongs to the database that is gone.
    const QString guarda = arquivo(u"ZUNKELTA69_%1.db"_s.arg(agora()));
    for (const QString &diario : {u"-wal"_s, u"-journal"_s})
        if (QFileInfo(banco() + diario).size() > 0)
            QFile::rename(banco() + diario, guarda + diario);
    troca();
}

// What the user must know of the new database lies in it until it is read: the program may end before that.
void anota(const QString &texto, int estilo)
{
    if (texto.isEmpty())
        return;
    Database novo;
    novo.open(bancoNovo());
    novo.execute(u"CREATE TABLE REPARO AS SELECT ? AS Texto, ? AS Estilo"_s, {texto, estilo});
}

QString textoReparo(const Perdas &perdas, const QString &guarda)
{
    Database novo;
    novo.open(bancoNovo());
    QString conta = u"Documentos salvos: %L1"_s.arg(novo.value(u"SELECT count(*) FROM DECLARACAO"_s).toInt());
    for (const auto &[nome, perda] : {std::pair(u"Documentos"_s, perdas.documentos),
                                      {u"Registros"_s, perdas.registros}})
        if (perda)
            conta += u"\n%1 perdidos: %2"_s.arg(nome, perda.quantos == 0 ? u"não é possível contá-los"_s
                : (perda.outros ? u"pelo menos %L1"_s : u"%L1"_s).arg(perda.quantos));
    return u"O banco de dados estava danificado e foi reparado. %1\n\nO arquivo anterior ficou guardado em:\n%2"_s
        .arg(!perdas ? u"Não foi encontrada nenhuma perda. Confira os documentos em que trabalhou por último."_s
             : u"Parte dos dados não pôde ser salva.\n\n%1\n\nConfira todos os documentos ou restaure as suas cópias "
               "de segurança."_s.arg(conta), guarda);
}

void mostraAnotado()
{
    if (!gBancoDados.hasTable(u"REPARO"_s))
        return;
    MessageBox::show(RetornaCampo(u"REPARO"_s, u"Texto"_s), RetornaCampo(u"REPARO"_s, u"Estilo"_s).toInt());
    gBancoDados.execute(u"DROP TABLE REPARO"_s);
}

// Writes the database anew with the present tables and keeps the old file under another name. A large one that turns
// out to be damaged on the way is repaired.
void refazBanco(bool danificado)
{
    const QString guarda = arquivo(danificado ? u"ZUNKELTA69_danificado_%1.db"_s.arg(agora())
                                              : u"ZUNKELTA69_anterior.db"_s);
    gBancoDados.close();
    try {
        const Perdas perdas = LevaDados(banco(), bancoVazio(), bancoNovo(), danificado);
        const QStringList textos{danificado ? textoReparo(perdas, guarda) : QString(), perdas.aviso};
        anota(textos.join(u"\n\n").trimmed(), perdas ? MessageBox::Warning : MessageBox::Information);
        RemoveBanco(guarda);
        conserva(banco(), guarda);
    } catch (const DatabaseError &error) {
        RemoveBanco(bancoNovo());
        // What could not be written, on a full disk for one, says nothing against the old file.
        const bool perdido = error.code() == BancoDanificado || error.code() == NaoEhBanco;
        if (perdido && !danificado)
            return refazBanco(true);
        const QString falha = !danificado ? u"O banco de dados não pôde ser adaptado a esta versão do programa.\n"_s
            : !perdido ? QString()
            : u"O banco de dados está danificado e não pôde ser reparado. Para continuar, mude-o para outra pasta, "
              "abra o programa com um banco de dados vazio e restaure nele as cópias de segurança dos "
              "documentos.\n\n"_s;
        throw Impedimento(u"%1%2\n\nO arquivo não foi alterado:\n%3"_s.arg(falha, error.text(), banco()));
    }
    troca();
    gBancoDados.open(banco());
}

// Gives unused room back to the disk when there is much of it.
void compactaBanco()
{
    const qint64 livre = gBancoDados.value(u"PRAGMA freelist_count"_s).toLongLong();
    if (livre * 4096 < 16'000'000 || livre * 4 < gBancoDados.value(u"PRAGMA page_count"_s).toLongLong())
        return;
    try {
        gBancoDados.copyTo(bancoNovo());
    } catch (const DatabaseError &) {
        return RemoveBanco(bancoNovo());        // no room for the copy: the database stays as it is
    }
    gBancoDados.close();
    troca();
    gBancoDados.open(banco());
}

} // namespace

void FechaPrograma::operator()(QFile *arquivo) const
{
    gBancoDados.close();
    if (arquivo->pos() > 0 && !gBancoDados.foundDamage())       // a start that was refused has checked nothing
        arquivo->resize(0);
    delete arquivo;
}

PastaTomada IniciaPrograma(const QString &pasta)
{
    gCaminho = QDir(pasta).absolutePath();
    PastaTomada lock(new QFile(trava()));
    const Impedimento semAcesso(u"O programa não pode gravar na sua pasta:\n%1\n\nConfira as permissões da pasta e o "
                                "espaço livre no disco."_s.arg(gCaminho));
    if (!lock->open(QIODevice::ReadWrite | QIODevice::Unbuffered) && !lock->open(QIODevice::ReadOnly))
        throw semAcesso;
    if (!System::lock(*lock))
        throw Impedimento(u"O ZUN/KELTA já está aberto.\n\nUse a janela que está aberta ou feche-a antes de abrir o "
                          "programa de novo."_s);
    if (!QTemporaryFile(arquivo(u"gravacao"_s)).open())
        throw semAcesso;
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
    confereBancoVazio();
    if (QFileInfo(banco()).size() == 0)
        criaBanco();
    if (!QFile(banco()).open(QIODevice::ReadWrite))
        throw Impedimento(u"O banco de dados está protegido contra gravação:\n%1\n\nConfira as permissões do arquivo."_s
                          .arg(banco()));
    // A journal that is not empty was left by a write that did not end, and a new file by a repair. A database without
    // a journal was copied alone, maybe in the middle of a write. A small file is checked in any case.
    const bool interrompido = !QFile::exists(banco() + u"-journal"_s) || std::ranges::any_of(
        std::array{trava(), banco() + u"-journal"_s, banco() + u"-wal"_s, bancoNovo()},
        [](const QString &resto) { return QFileInfo(resto).size() > 0; });
    try {
        gBancoDados.open(banco());
        Transaction{};      // proves that the file can be written
        const Estrutura estrutura = ComparaEstrutura(gBancoDados, bancoVazio());
        if (estrutura == Estrutura::Posterior)
            throw Impedimento(u"Os seus documentos estão num banco de dados de uma versão mais nova do programa:\n%1"
                              "\n\nInstale essa versão neste computador. O arquivo não foi alterado."_s.arg(banco()));
        if (estrutura == Estrutura::Danificada
            || ((interrompido || QFileInfo(banco()).size() < 64'000'000) && !BancoIntegro(gBancoDados)))
            refazBanco(true);
    } catch (const DatabaseError &error) {
        if (error.code() != BancoDanificado && error.code() != NaoEhBanco)
            throw Impedimento(u"%1\n\n%2\n\nOs seus documentos continuam nesse arquivo."_s.arg(error.text(), banco()));
        refazBanco(true);
    }
    RemoveBanco(bancoNovo());
    if (!gBancoDados.hasTable(u"HEADER"_s))
        throw Impedimento(u"O arquivo não é um banco de dados deste programa:\n%1"_s.arg(banco()));
    if (RetornaCampo(u"HEADER"_s, u"Versao"_s) != gVersaoBanco)
        throw Impedimento(TextoMensagem(u"0991001"_s));
    mostraAnotado();
}

void LimpaDocumentosPendentes()
{
    Transaction transaction;
    // Copies that were not complete
    ApagaDocumentos(u"In_Operacao IN (1, 3, 7, 9)"_s);
    // Documents whose copy was complete
    ApagaDocumentos(u"Id_Declaracao IN (SELECT Id_Decla_Excluida FROM DECLARACAO WHERE In_Operacao = 2)"_s);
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
    if (ComparaEstrutura(gBancoDados, bancoVazio()) == Estrutura::Anterior)
        refazBanco(false);
    mostraAnotado();
    compactaBanco();
}

PastaTomada Inicia(const QString &pasta)
{
    auto lock = IniciaPrograma(pasta);
    VerificaAmbiente();
    AbreBanco();
    lock->putChar('1');
    Executa(LimpaDocumentosPendentes);
    Executa(RestauraTabelasAtualizacao);
    AtualizaBanco();
    CarregaDicionarioFichas();
    QDir(gCaminho).mkpath(u"Documentos Gravados"_s);
    return lock;
}
