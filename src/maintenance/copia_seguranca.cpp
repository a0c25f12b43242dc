#include "copia_seguranca.h"

#include "codigos_receita.h"

#include "app/programa.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "platform/system/Crc32.h"
#include "platform/system/System.h"

#include <QStorageInfo>
#include <QUuid>
#include <filesystem>
#include <map>

namespace {

// The rows of a table that belong to the document; those of a child table in the order of their parents.
struct Linhas {
    int codigo;
    std::shared_ptr<const Table> tabela;
    Query linha;
    bool ha;

    Linhas(int codigo, const QString &nome, qint64 idDeclaracao, bool filha)
        : codigo(codigo), tabela(gBancoDados.table(nome)),
          linha(u"SELECT * FROM %1 WHERE Id_Declaracao = ? ORDER BY %2rowid"_s
                .arg(nome, filha ? u"Id_Sequencia_PAI, "_s : QString()), {idDeclaracao}),
          ha(linha.next()) {}
};

// Makes a folder for all who may write in the one above it.
void criaPasta(const QString &pasta)
{
    const QString acima = QFileInfo(pasta).path();
    if (QFile::exists(pasta) || acima == pasta)
        return;
    criaPasta(acima);
    namespace fs = std::filesystem;
    std::error_code erro;       // the file that is to lie there tells it
    if (fs::create_directory(pasta.toStdString(), erro))
        fs::permissions(pasta.toStdString(), fs::status(acima.toStdString(), erro).permissions(), erro);
}

// A backup file while it is written, beside its target. Another computer may be writing there, too.
class Escritor {
public:
    Escritor(const QString &destino, qint64 bytes, const Andamento &andamento)
        : m_arquivo(u"%1.%2.incompleto"_s.arg(destino, QUuid::createUuid().toString(QUuid::Id128))),
          m_destino(destino), m_bytes(bytes), m_andamento(andamento)
    {
        const QString pasta = QFileInfo(destino).absolutePath();
        criaPasta(pasta);
        const qint64 livre = QStorageInfo(pasta).bytesAvailable();      // negative when it is not known
        if (livre >= 0 && livre < bytes)
            throw FalhaDeArquivo(DiscoCheio, {});
        if (!m_arquivo.open(QIODevice::WriteOnly))
            falha();
    }
    ~Escritor()
    {
        m_arquivo.close();
        QFile::remove(m_arquivo.fileName());        // the member function keeps a file with a write error
    }

    void linha(const Linhas &linhas) { linha(linhas.codigo, linhas.tabela->columns, linhas.linha); }
    void linha(int codigo, const QList<Column> &colunas, const Query &linha)
    {
        EscreveLinhaCopia(m_texto, codigo, colunas, linha);
        constexpr int pedaco = 1 << 18;
        if (m_texto.size() >= pedaco)
            grava();
    }
    void texto(const QByteArray &texto) { m_texto += texto; }
    void grava()
    {
        m_crc = Crc32(m_texto, m_crc);
        escreve(m_texto);
        m_texto.clear();
        m_segue = m_segue && m_andamento.segue(int(95 * m_arquivo.pos() / std::max(m_bytes, m_arquivo.pos())));
    }
    bool segue() const { return m_segue; }

    void conclui(const std::function<QString()> &outroNome)
    {
        grava();
        escreve("\r\n");
        const QByteArray crc = QByteArray::number(qint32(m_crc));
        if (!m_arquivo.seek(PosicaoCrcCopia))
            falha();
        escreve(((crc.startsWith('-') ? "" : " ") + crc).leftJustified(LarguraCrcCopia));
        if (!m_arquivo.flush())
            falha();
        m_arquivo.close();
        if (!System::sync(m_arquivo.fileName()) || !Confere_Copia_Seguranca(m_arquivo.fileName()))
            throw FalhaDeArquivo(57, u"O que foi gravado na unidade não confere com o documento. Use outra unidade."_s);
        // Only one computer can create a file, and then has its name.
        while (outroNome && !QFile(m_destino).open(QIODevice::WriteOnly | QIODevice::NewOnly)) {
            if (!QFile::exists(m_destino))
                falha();
            m_destino = outroNome();
        }
        if (!System::replaceFile(m_arquivo.fileName(), m_destino)) {
            if (outroNome)
                QFile::remove(m_destino);
            falha();
        }
    }

private:
    void escreve(const QByteArray &bytes)
    {
        if (m_arquivo.write(bytes) != bytes.size())
            falha();
    }
    [[noreturn]] void falha()
    {
        const int erro = ErroDeGravacao(m_destino);
        if (erro == AcessoNegado || erro == SemAcesso)
            throw FalhaCopia(u"Não foi possível gravar na pasta:\n%1\n\nVerifique se a unidade está pronta e se a "
                             "pasta aceita gravação."_s.arg(QFileInfo(m_destino).path()), erro);
        throw FalhaDeArquivo(erro, m_arquivo.errorString());
    }

    QFile m_arquivo;
    QString m_destino;
    QByteArray m_texto;
    quint32 m_crc = 0;
    qint64 m_bytes;
    const Andamento &m_andamento;
    bool m_segue = true;
};

// The file has one size for its rows, whatever they hold.
qint64 tamanho(const QStringList &tabelas, qint64 idDeclaracao)
{
    qint64 bytes = 1000;
    for (const QString &tabela : tabelas) {
        if (tabela == u"TRIBUTO")
            continue;
        const qint64 linhas = gBancoDados.value(u"SELECT count(*) FROM %1 WHERE Id_Declaracao = ?"_s.arg(tabela),
                                                {idDeclaracao}).toLongLong();
        qint64 largura = 5;
        for (const Column &coluna : gBancoDados.columns(tabela))
            largura += LarguraCopia(coluna);
        bytes += linhas * largura;
    }
    return bytes;
}

// The revenue codes that the user has added and the document uses.
void gravaReceitas(Escritor &escritor, int codigo, qint64 idDeclaracao)
{
    QStringList usos;
    for (const UsoReceita &uso : UsosReceita)
        usos.append(u"substr(Co_Receita, 1, %3) IN (SELECT %2 FROM %1 WHERE Id_Declaracao = ?1)"_s
                    .arg(QLatin1String(uso.tabela), QLatin1String(uso.coluna)).arg(uso.digitos));
    const QList<Column> &colunas = gBancoDados.columns(u"TRIBUTO"_s);
    for (Query row(u"SELECT * FROM TRIBUTO WHERE In_VSC = '1' AND (%1)"_s.arg(usos.join(u" OR ")), {idDeclaracao});
         row.next();)
        escritor.linha(codigo, colunas, row);
}

} // namespace

QString PastaInicialCopias()
{
    return QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation) + u"/Cópias ZUNKELTA"_s;
}

PastaCopias::PastaCopias(const QString &pasta) : m_pasta(pasta)
{
    const QDir dir(pasta);
    // Left by a backup that was broken off, unless another computer is still writing it
    for (const QFileInfo &resto : dir.entryInfoList({u"*.DBK*.incompleto"_s}, QDir::Files))
        if (resto.lastModified().daysTo(QDateTime::currentDateTime()) > 1)
            QFile::remove(resto.filePath());
    for (const QFileInfo &arquivo : dir.entryInfoList({u"*.DBK"_s}, QDir::Files)) {
        try {
            inclui(LeIdentificacaoCopia(arquivo.filePath()).value_or(CopiaSeguranca()).documento, arquivo.filePath());
        } catch (const FalhaCopia &) {
            inclui({}, arquivo.filePath());     // one that cannot be read still has its number
        }
    }
}

void PastaCopias::inclui(const TipoDeclaracao &documento, const QString &arquivo)
{
    static const QRegularExpression numero(u"(\\d{3,9})\\.DBK$"_s, QRegularExpression::CaseInsensitiveOption);
    m_ultimo = std::max(m_ultimo, numero.match(arquivo.section(u'-', -1)).captured(1).toInt());
    const CopiaSeguranca copia = copiaDe(documento);
    if (!documento.Nu_CPF_CNPJ.vazio()
        && (copia.arquivo.isEmpty() || copia.documento.Nu_KELTA_Retificado != documento.Nu_KELTA_Retificado))
        m_copias.insert(documento.identidade(), {arquivo, {}, documento});
}

CopiaSeguranca PastaCopias::copiaDe(const TipoDeclaracao &documento) const
{
    CopiaSeguranca anterior;
    for (const CopiaSeguranca &copia : m_copias.values(documento.identidade())) {
        if (copia.documento.Nu_KELTA_Retificado == documento.Nu_KELTA_Retificado)
            return copia;
        if (MesmoDocumento(copia.documento, documento))
            anterior = copia;
    }
    return anterior;
}

QString PastaCopias::novoArquivo(const TipoDeclaracao &documento) const
{
    return m_pasta + u'/' + QStringList{documento.Nu_CPF_CNPJ, u"ZUNKELTA69"_s,
        RetornaTipoDocumentoArquivo(documento.Co_Tipo_Documento), documento.retificadora() ? u"RETIF"_s : u"ORIGI"_s,
        documento.Da_Transmissao_Declaracao, u"%1"_s.arg(m_ultimo + 1, 3, 10, QChar(u'0'))}.join(u'-') + u".DBK"_s;
}

bool Grava_Copia_Seguranca(qint64 idDeclaracao, const QString &arquivo, const Andamento &andamento,
                           const std::function<QString()> &outroNome)
{
    const QStringList tabelas = ListaTabelasCopia();
    const int receitas = int(tabelas.indexOf(u"TRIBUTO"_s));
    Escritor escritor(arquivo, tamanho(tabelas, idDeclaracao), andamento);
    escritor.texto(PrimeiraLinhaCopia + gVersaoBanco.toLatin1() + QByteArray(LarguraCrcCopia, '0') + "\r\n");

    // Child rows follow the row that they belong to.
    std::map<QString, std::vector<Linhas>> filhas;
    for (int i = 0; i < tabelas.size(); ++i)
        if (const QString pai = RetornaTabelaPai(tabelas[i]); !pai.isEmpty())
            filhas[pai].emplace_back(i + 1, tabelas[i], idDeclaracao, true);
    for (int i = 0; i < tabelas.size() && escritor.segue(); ++i) {
        if (i == receitas || !RetornaTabelaPai(tabelas[i]).isEmpty())
            continue;
        std::vector<Linhas> &suas = filhas[tabelas[i]];
        for (Linhas linhas(i + 1, tabelas[i], idDeclaracao, false); linhas.ha && escritor.segue();
             linhas.ha = linhas.linha.next()) {
            escritor.linha(linhas);
            if (suas.empty())
                continue;
            const qint64 chave = linhas.linha.integer("Id_Sequencia");
            for (Linhas &filha : suas)
                for (; filha.ha && filha.linha.integer("Id_Sequencia_PAI") == chave; filha.ha = filha.linha.next())
                    escritor.linha(filha);
        }
    }
    gravaReceitas(escritor, receitas + 1, idDeclaracao);
    escritor.texto(UltimaLinhaCopia);
    escritor.grava();
    if (!escritor.segue())
        return false;
    escritor.conclui(outroNome);
    andamento.segue(100);
    return true;
}

QString ResumoRestantes(int mantidos, qsizetype faltam, int iguais)
{
    const QString texto = (iguais == 0 ? QString() : u"\nNão mudaram desde a última cópia: %L1"_s.arg(iguais))
        + (mantidos == 0 ? QString() : u"\nFicaram como estavam: %L1"_s.arg(mantidos))
        + (faltam == 0 ? QString() : u"\nFicaram de fora: %L1"_s.arg(faltam));
    return texto.isEmpty() ? texto : u'\n' + texto;
}

Troca PerguntaTroca(const VersaoDocumento &atual, const VersaoDocumento &nova, const QString &pergunta,
                    const QString &perguntaSeOutro, bool enterRenova)
{
    const bool podeSerOutro = atual.documento.Nu_KELTA_Retificado != nova.documento.Nu_KELTA_Retificado;
    const QString &antes = atual.documento.Da_Alteracao, &depois = nova.documento.Da_Alteracao;
    const bool renova = enterRenova && !podeSerOutro && !antes.isEmpty() && depois > antes;
    const int resposta = MostraMensagem(podeSerOutro ? perguntaSeOutro : pergunta,
                                        MessageBox::QuestionYesNoCancel | (renova ? 0 : MessageBox::SecondDefault),
                                        {MontaResumoVersoes(atual, nova)});
    return resposta == MessageBox::Cancel ? Troca::Encerra
        : resposta == MessageBox::Yes     ? Troca::Substitui
        : podeSerOutro                    ? Troca::Acrescenta
                                          : Troca::Mantem;
}

bool Tenta(const std::function<void()> &trabalho, bool ultimo)
{
    const QString continua = u"Deseja continuar com os outros documentos?"_s;
    QString motivo;
    try {
        trabalho();
        return true;
    } catch (const FalhaCopia &falha) {
        if (falha.erro() == SemAcesso) {
            if (MessageBox::show(falha.texto(), MessageBox::QuestionRetryCancel) == MessageBox::Retry)
                return Tenta(trabalho, ultimo);
            return ultimo || MessageBox::show(continua, MessageBox::InformationYesNo) == MessageBox::Yes;
        }
        // The document may be to blame; then the next one is tried.
        if (falha.erro() == 0 || falha.erro() == DiscoCheio) {
            MessageBox::show(falha.texto(), MessageBox::Error);
            return falha.erro() == 0;
        }
        motivo = falha.texto();
    } catch (const DatabaseError &erro) {
        motivo = erro.text();
    }
    if (!ultimo)
        return MessageBox::show(motivo + u"\n\n"_s + continua, MessageBox::InformationYesNo) == MessageBox::Yes;
    MessageBox::show(motivo, MessageBox::Error);
    return true;
}

bool GravaCopias(const QList<qint64> &documentos, const QString &destino, const Andamento &andamento)
{
    int gravadas = 0, mantidas = 0, iguais = 0;
    bool segue = true;
    std::map<QString, PastaCopias> pastas;      // of one taxpayer each, read once
    for (const qint64 id : documentos) {
        TipoDeclaracao documento;
        if (Query row(u"SELECT * FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {id}); row.next())
            CarregaRegistro(documento, row);
        if (andamento.documento)
            andamento.documento(documento);
        const QString contribuinte = documento.Nu_CPF_CNPJ.texto().left(8);
        PastaCopias &pasta = pastas.try_emplace(contribuinte, QDir(destino).filePath(contribuinte)).first->second;
        const CopiaSeguranca existente = pasta.copiaDe(documento);
        QString arquivo = existente.arquivo;
        std::function<QString()> outroNome;
        const bool igual = documento.mesmaVersao(existente.documento);
        if (!arquivo.isEmpty() && !igual) {
            const Troca troca = PerguntaTroca({u"Última alteração na cópia"_s, existente.documento},
                                              {u"Última alteração no programa"_s, documento}, u"0801220"_s,
                                              u"0801221"_s, true);
            if (troca == Troca::Encerra) {
                segue = false;
                break;
            }
            if (troca == Troca::Mantem) {
                ++mantidas;
                continue;
            }
            if (troca == Troca::Acrescenta)
                arquivo.clear();
        }
        if (arquivo.isEmpty()) {
            arquivo = pasta.novoArquivo(documento);
            outroNome = [&] {
                pasta = PastaCopias(pasta.caminho());
                return arquivo = pasta.novoArquivo(documento);
            };
        }
        const auto grava = [&] {
            // It stays: where a repair has lost rows, only the backup still has them.
            if (igual && Confere_Copia_Seguranca(arquivo))
                return void(++iguais);
            if (!Grava_Copia_Seguranca(id, arquivo, andamento, outroNome))
                return void(MostraMensagem(u"0801014"_s, MessageBox::Information));
            pasta.inclui(documento, arquivo);
            ++gravadas;
        };
        segue = Tenta(grava, id == documentos.last());
        if (!segue)
            break;
    }
    const QString resumo = ResumoRestantes(mantidas, documentos.size() - gravadas - mantidas - iguais, iguais);
    if (gravadas > 0)
        MostraMensagem(gravadas == 1 ? u"0991015"_s : u"0991016"_s, MessageBox::Information,
                       {destino + resumo});
    else if (iguais == documentos.size())
        MessageBox::show(u"Nada mudou desde a última cópia de segurança, que está em:\n\n"_s + destino,
                         MessageBox::Information);
    else if (segue && mantidas + iguais > 0)
        MessageBox::show(u"Nenhuma cópia de segurança foi gravada."_s + resumo, MessageBox::Information);
    return segue;
}
