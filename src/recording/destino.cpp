#include "destino.h"

#include "arquivo.h"
#include "cabecalho.h"
#include "documento_gravado.h"
#include "gravacao.h"

#include "app/programa.h"
#include "entry/selic.h"
#include "framework/consultas.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "platform/data/Database.h"
#include "platform/system/Drives.h"

namespace {

// The message that each kind of document gets before it is recorded.
QString aviso()
{
    if (gDeclaracao.Co_Tipo_Documento == "03")
        return Eh_Kelta_Previdenciaria() ? u"0801241"_s : u"0801240"_s;
    if (gDeclaracao.pedidoRessarcimento() || (gDeclaracao.pedidoRestituicao() && gDeclaracao.pessoaJuridica()))
        return u"0801250"_s;
    return gDeclaracao.pedidoRestituicao() ? u"0801260"_s : QString();
}

const QString pastaGravados = u"/Documentos Gravados/"_s;

// Whether a recorded file is of the document. One of another computer may have its name.
bool gravadoDe(const TipoDeclaracao &documento, const QString &arquivo)
{
    return MesmoDocumento(LeCabecalhoDocumentoGravado(arquivo).documento, documento);
}

// Whether a document rectifies may have changed since it was recorded, and its name with it.
QString nomeEmQualquerEspecie(const TipoDeclaracao &documento)
{
    static const QRegularExpression especie(u"-(ORIGI|RETIF)-"_s);
    return NomeArquivoEntrega(documento).replace(especie, u"-*-"_s);
}

QStringList gravadosNaPasta(const TipoDeclaracao &documento, const QDir &pasta)
{
    QStringList arquivos;
    for (const QString &nome : pasta.entryList({nomeEmQualquerEspecie(documento)}, QDir::Files))
        if (const QString arquivo = QFileInfo(pasta, nome).canonicalFilePath(); gravadoDe(documento, arquivo))
            arquivos.append(arquivo);
    return arquivos;
}

// On this computer
QStringList gravados(const TipoDeclaracao &documento)
{
    QStringList arquivos;
    const QDir todos(gCaminho + pastaGravados);
    for (const QString &pasta : todos.entryList({nomeEmQualquerEspecie(documento).chopped(4) + u'*'}, QDir::Dirs))
        arquivos += gravadosNaPasta(documento, todos.filePath(pasta));
    return arquivos;
}

// The names of what the folder of a file holds; false when the volume was taken out or can't be read.
bool listaPasta(const QFileInfo &arquivo, bool propria, QStringList &nomes)
{
    if (propria)
        QDir().mkpath(arquivo.path());
    QFile::remove(ArquivoIncompleto(arquivo.filePath()));
    return (propria || IsPluggedIn(arquivo.path())) && ListFolder(arquivo.path(), nomes);
}

// Whether the open document may take the place of an earlier recording. Enter keeps one that the user carries with him.
bool confirmaTroca(const QString &anterior, bool propria)
{
    const TipoDeclaracao gravado = LeCabecalhoDocumentoGravado(anterior).documento;
    return MostraMensagem(u"0801130"_s, MessageBox::QuestionYesNo | (propria ? 0 : MessageBox::SecondDefault),
                          {MontaResumoVersoes({u"Gravação no destino"_s, gravado, true},
                                              {u"Última alteração no programa"_s, gDeclaracao})}) == MessageBox::Yes;
}

enum class Pasta { Aceita, Recusada, OutraUnidade };

// Whether the file may be written among what the folder holds: nothing, or earlier files of the same document that were
// not delivered. It takes their place.
Pasta conferePasta(const QFileInfo &arquivo, bool propria, QStringList &anteriores)
{
    const QDir pasta = arquivo.dir();
    for (;;) {
        QStringList nomes;
        if (!listaPasta(arquivo, propria, nomes)) {
            if (MostraMensagem(u"0801110"_s, MessageBox::QuestionRetryCancel) == MessageBox::Cancel)
                return Pasta::OutraUnidade;
            continue;
        }
        anteriores = propria ? gravados(gDeclaracao) : gravadosNaPasta(gDeclaracao, pasta);
        anteriores.removeIf(FoiEntregue);
        // On a volume the user has folders of his own.
        nomes.removeIf([&](const QString &nome) {
            const QFileInfo achado(pasta, nome);
            return anteriores.contains(achado.canonicalFilePath()) || (!propria && achado.isDir());
        });
        if (nomes.isEmpty())
            return anteriores.isEmpty() || confirmaTroca(anteriores.first(), propria) ? Pasta::Aceita
                                                                                      : Pasta::Recusada;
        if (MostraMensagem(FoiEntregue(arquivo.filePath()) ? u"0991018"_s : propria ? u"0801170"_s : u"0801120"_s,
                           MessageBox::WarningOkCancel,
                           {arquivo.path(), gCaminho + pastaGravados.chopped(1)}) == MessageBox::Cancel)
            return propria ? Pasta::Recusada : Pasta::OutraUnidade;
    }
}

} // namespace

bool JaEntregue()
{
    return std::ranges::any_of(gravados(gDeclaracao), FoiEntregue);
}

std::optional<ReciboEntrega> ReciboDoRetificado()
{
    const QString nome = NomeArquivoEntrega().replace(u"-RETIF-"_s, u"-ORIGI-"_s);
    const QStringList proprios = gravados(gDeclaracao);
    const QDir todos(gCaminho + pastaGravados);
    std::optional<ReciboEntrega> proprio, outro;
    for (const QString &pasta : todos.entryList({nome.section(u"-ORIGI-"_s, 0, 0) + u"-ORIGI-*"_s}, QDir::Dirs))
        try {
            const ReciboEntrega recibo = LerRecibo(todos.filePath(pasta));
            const bool deste = proprios.contains(QFileInfo(todos, pasta + u'/' + nome).canonicalFilePath());
            if (MontaNumeroDocumento(recibo) == gDeclaracao.Nu_KELTA_Retificado)
                (deste ? proprio : outro) = recibo;
            else if (deste && !proprio)
                proprio = recibo;
        } catch (const std::runtime_error &) {
            // A receipt that can't be read tells nothing.
        }
    return proprio ? proprio : outro;
}

QStringList GravadosSemEntrega(const TipoDeclaracao &documento)
{
    QStringList arquivos = gravados(documento);
    arquivos.removeIf(FoiEntregue);
    return arquivos;
}

QString ArquivoDestino(const QString &volume)
{
    const QString nome = NomeArquivoEntrega();
    if (!volume.isEmpty())
        return volume + u'/' + nome;
    const QString pasta = gCaminho + pastaGravados + nome.section(u'.', 0, 0);
    QString arquivo = pasta + u'/' + nome;
    for (int n = 2; FoiEntregue(arquivo) || (QFile::exists(arquivo) && !gravadoDe(gDeclaracao, arquivo)); ++n)
        arquivo = u"%1-%2/%3"_s.arg(pasta).arg(n).arg(nome);
    return arquivo;
}

FimGravacao GravarDisqueteVNC(const ResultadoVerificacao &verificacao, const QString &volume,
                              const std::function<void(int)> &progresso)
{
    if (!verificacao.podeGravar())
        return FimGravacao::NaoGravado;
    if (const QString meses = MesesSemSelic(); !meses.isEmpty()
        && MostraMensagem(u"0801145"_s, MessageBox::QuestionYesNo | MessageBox::SecondDefault,
                          {TextoMensagem(u"0010425"_s, {meses})}) != MessageBox::Yes)
        return FimGravacao::NaoGravado;
    const QString arquivo = ArquivoDestino(volume);
    QStringList anteriores;
    for (bool avisado = false;;) {
        const Pasta pasta = conferePasta(QFileInfo(arquivo), volume.isEmpty(), anteriores);
        if (pasta != Pasta::Aceita)
            return pasta == Pasta::OutraUnidade ? FimGravacao::OutraUnidade : FimGravacao::NaoGravado;
        if (const QString codigo = aviso(); !codigo.isEmpty() && !std::exchange(avisado, true))
            MostraMensagem(codigo, MessageBox::Information);
        try {
            GravaArquivoEntrega(arquivo, progresso);
            for (const QString &anterior : std::as_const(anteriores))
                if (anterior.compare(QFileInfo(arquivo).canonicalFilePath(), Qt::CaseInsensitive) != 0)
                    QFile::remove(anterior);
            MostraMensagem(u"0801140"_s, MessageBox::Information,
                           {QDir::toNativeSeparators(QFileInfo(arquivo).path())});
            return FimGravacao::Gravado;
        } catch (const FalhaGravacao &falha) {
            if (TrataErroExecucao(falha.erro(), falha.texto()) == MessageBox::Retry)
                continue;
        } catch (const DatabaseError &erro) {
            MessageBox::show(erro.text(), MessageBox::Error);
        }
        return FimGravacao::NaoGravado;
    }
}
