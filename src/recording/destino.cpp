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

// Whether a recorded file is of the open document. One of another computer may have its name.
bool mesmoDocumento(const QString &arquivo)
{
    return LeCabecalhoDocumentoGravado(arquivo).documento.identidade() == gDeclaracao.identidade();
}

enum class Pasta { Aceita, Recusada, Ilegivel };

// Whether the file may be written among what the folder holds: nothing, or an earlier file of the same document that
// was not delivered.
Pasta conferePasta(const QFileInfo &arquivo, bool propria)
{
    for (;;) {
        QStringList nomes;
        if (propria)
            QDir().mkpath(arquivo.path());
        QFile::remove(ArquivoIncompleto(arquivo.filePath()));
        if ((!propria && !IsPluggedIn(arquivo.path())) || !ListFolder(arquivo.path(), nomes)) {
            if (MostraMensagem(u"0801110"_s, MessageBox::QuestionRetryCancel) == MessageBox::Cancel)
                return Pasta::Ilegivel;
            continue;
        }
        if (nomes.isEmpty())
            return Pasta::Aceita;
        const TipoDeclaracao gravado = LeCabecalhoDocumentoGravado(arquivo.dir().filePath(nomes[0])).documento;
        if (nomes.size() == 1 && nomes[0].compare(arquivo.fileName(), Qt::CaseInsensitive) == 0
            && gravado.identidade() == gDeclaracao.identidade())
            return MostraMensagem(u"0801130"_s, MessageBox::QuestionYesNo | MessageBox::SecondDefault,
                                  {MontaResumoVersoes({u"Gravação no destino"_s, gravado},
                                                      {u"Última alteração no programa"_s, gDeclaracao})})
                    == MessageBox::Yes ? Pasta::Aceita : Pasta::Recusada;
        if (MostraMensagem(TemRecibo(arquivo.filePath()) ? u"0991018"_s : propria ? u"0801170"_s : u"0801120"_s,
                           MessageBox::WarningOkCancel, {arquivo.path()}) == MessageBox::Cancel)
            return Pasta::Recusada;
    }
}

} // namespace

bool JaEntregue()
{
    const QString nome = NomeArquivoEntrega(), pasta = nome.section(u'.', 0, 0);
    const QDir gravados(gCaminho + pastaGravados);
    for (const QString &uma : gravados.entryList({pasta, pasta + u"-*"_s}, QDir::Dirs))
        if (const QString arquivo = gravados.filePath(uma + u'/' + nome); TemRecibo(arquivo) && mesmoDocumento(arquivo))
            return true;
    return false;
}

QString ArquivoDestino(const QString &volume)
{
    const QString nome = NomeArquivoEntrega();
    if (!volume.isEmpty())
        return volume + u'/' + nome;
    const QString pasta = gCaminho + pastaGravados + nome.section(u'.', 0, 0);
    QString arquivo = pasta + u'/' + nome;
    for (int n = 2; TemRecibo(arquivo) || (QFile::exists(arquivo) && !mesmoDocumento(arquivo)); ++n)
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
    for (bool avisado = false;;) {
        const Pasta pasta = conferePasta(QFileInfo(arquivo), volume.isEmpty());
        if (pasta != Pasta::Aceita)
            return pasta == Pasta::Ilegivel ? FimGravacao::OutraUnidade : FimGravacao::NaoGravado;
        if (const QString codigo = aviso(); !codigo.isEmpty() && !std::exchange(avisado, true))
            MostraMensagem(codigo, MessageBox::Information);
        try {
            GravaArquivoEntrega(arquivo, progresso);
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
