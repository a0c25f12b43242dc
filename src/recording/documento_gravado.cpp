#include "documento_gravado.h"

#include "cabecalho.h"

#include "app/programa.h"
#include "framework/consultas.h"
#include "framework/datas.h"
#include "framework/hash.h"

namespace {

const QStringList anteriores = u"68 67 66 65 64 63 62 61 60 52 51 50 46 45 44 43 42 41 40 34 33 32 31 30"_s.split(u' ');

constexpr int maiorLinha = 10'000;      // a file made up by others may have longer ones than fit into the memory

bool versaoAceita(const QString &versao, bool versoesAnteriores)
{
    return versao == gVersaoPrograma.left(2) || (versoesAnteriores && anteriores.contains(versao));
}

// Taxpayer, version, kind of document, whether it rectifies, creation date and number
bool nomeAceito(const QString &nome, bool versoesAnteriores)
{
    static const QRegularExpression formato(u"^\\d{11}.*-ZUNKELTA(\\d\\d)-.*-.{5}-\\d{8}-\\d{3}.*$"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch match = formato.match(nome);
    return match.hasMatch() && versaoAceita(match.captured(1), versoesAnteriores);
}

} // namespace

DocumentoGravado LeCabecalhoDocumentoGravado(const QString &caminho)
{
    QFile arquivo(caminho);
    DocumentoGravado gravado{caminho, {}, {}};
    if (!arquivo.open(QIODevice::ReadOnly))
        return gravado;
    const QString linha = QString::fromLatin1(arquivo.readLine(maiorLinha));
    const auto campo = [&](int posicao, int largura) { return linha.mid(posicao - 1, largura).trimmed(); };
    gravado.hash = linha.trimmed().right(10);
    TipoDeclaracao &d = gravado.documento;
    d.Co_Tipo_Documento = TipoDocumentoDoPrograma(campo(17, 4));
    d.In_Retificadora = campo(21, 1) == u"1" ? "1" : "0";
    d.Nu_CPF_CNPJ = campo(22, 14);
    d.No_Nome_Empresarial = campo(40, 60);
    d.Da_Transmissao_Declaracao = campo(124, 8);
    d.Co_Tipo_Credito = campo(132, 2);
    d.Co_Oriundo_Acao_Judicial = campo(134, 2);
    d.Da_Criacao_Declaracao = campo(136, 8);
    d.Nu_Sequencial = campo(144, 3);
    d.Nu_KELTA_Retificado = campo(155, 24);
    d.In_IPI_Residual = campo(345, 1);
    d.Da_Alteracao = MomentoAlteracao(QFileInfo(arquivo).lastModified());
    return gravado;
}

bool ValidaArquivoGravado(const QString &caminho, bool versoesAnteriores)
{
    const QString nome = QFileInfo(caminho).fileName();
    QFile arquivo(caminho);
    if (!nome.endsWith(u".dec"_s, Qt::CaseInsensitive) || !nomeAceito(nome, versoesAnteriores)
        || !arquivo.open(QIODevice::ReadOnly))
        return false;
    constexpr int digitos = 10;
    const auto linha = [&] {
        QByteArray line = arquivo.readLine(maiorLinha);
        while (line.endsWith('\n') || line.endsWith('\r'))
            line.chop(1);
        return line;
    };
    const QByteArray cabecalho = linha(), texto = cabecalho.chopped(std::min<qsizetype>(digitos, cabecalho.size()));
    if (!texto.startsWith("ZUNKELTA    ") || texto.size() < 111
        || cabecalho.right(digitos) != HashCabecalho(texto.sliced(21), texto)
        || !versaoAceita(QString::fromLatin1(texto.mid(36, 2)), versoesAnteriores) || texto[38] != '0')
        return false;
    bool recibo = false;
    for (quint32 acumulado = 0; !arquivo.atEnd();) {
        const QByteArray line = linha();
        if (line.startsWith("ZUNKELTA    ")) {
            if (Hash10(acumulado) != texto.mid(101, digitos))
                return false;
            recibo = true;
        }
        if (line.size() < digitos
            || CalcHash10(QByteArrayView(line).chopped(digitos), acumulado) != line.right(digitos))
            return false;
    }
    return recibo;
}

bool TemRecibo(const QString &arquivo)
{
    const QFileInfo entrega(arquivo);
    const QString nome = entrega.completeBaseName();
    // A browser adds to the name of what it downloads again. The receipt of a batch may have any name, and counts then
    // in a folder that bears that of the document: elsewhere the file may be anything.
    const bool propria = entrega.dir().dirName().startsWith(nome);
    const QStringList nomes = {nome + u"*.rec"_s, propria ? u"*.bin"_s : nome + u"*.bin"_s};
    return !entrega.dir().entryList(nomes, QDir::Files).isEmpty();
}

void AnotaEntrega(const DocumentoGravado &gravado)
{
    // Without a hash each file that isn't there would count as delivered.
    if (!gravado.hash.isEmpty())
        gBancoDados.execute(u"INSERT OR IGNORE INTO ENTREGA VALUES (?)"_s, {gravado.hash});
}

bool FoiEntregue(const QString &arquivo)
{
    return TemRecibo(arquivo)
        || ExisteRegistro(u"ENTREGA"_s, u"Nu_Controle = ?"_s, {LeCabecalhoDocumentoGravado(arquivo).hash});
}

QList<DocumentoGravado> ListaDocumentosGravados(const QString &pasta, bool versoesAnteriores)
{
    QList<DocumentoGravado> documentos;
    QList<QDir> pastas;
    for (const QDir &raiz : {QDir(pasta), QDir(pasta + u"/Documentos Gravados"_s)}) {
        pastas.append(raiz);
        for (const QFileInfo &subpasta : raiz.entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot))
            // An empty one is left of a file that was deleted.
            if (nomeAceito(subpasta.fileName(), versoesAnteriores) && !raiz.rmdir(subpasta.fileName()))
                pastas.append(QDir(subpasta.filePath()));
    }
    for (const QDir &atual : pastas)
        for (const QFileInfo &arquivo : atual.entryInfoList({u"*.dec"_s}, QDir::Files))
            if (ValidaArquivoGravado(arquivo.filePath(), versoesAnteriores))
                documentos.append(LeCabecalhoDocumentoGravado(arquivo.filePath()));
    std::stable_sort(documentos.begin(), documentos.end(), [](const DocumentoGravado &a, const DocumentoGravado &b) {
        const auto chave = [](const TipoDeclaracao &d, const TipoDeclaracao &inversa) {
            return std::tuple(InverteData(d.Da_Transmissao_Declaracao), d.Nu_CPF_CNPJ.texto(),
                              inversa.Co_Tipo_Documento.texto(), inversa.No_Nome_Empresarial.texto(),
                              d.Co_Oriundo_Acao_Judicial.texto());
        };
        return chave(a.documento, b.documento) < chave(b.documento, a.documento);
    });
    return documentos;
}
