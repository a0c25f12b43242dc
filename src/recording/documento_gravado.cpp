#include "documento_gravado.h"

#include "cabecalho.h"

#include "app/programa.h"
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

DocumentoGravado LeCabecalhoDocumentoGravado(const QString &caminho)
{
    QFile arquivo(caminho);
    if (!arquivo.open(QIODevice::ReadOnly))
        return {};
    const QString linha = QString::fromLatin1(arquivo.readLine(maiorLinha));
    const auto campo = [&](int posicao, int largura) { return linha.mid(posicao - 1, largura).trimmed(); };
    return {caminho, campo(22, 14), campo(136, 8), campo(144, 3), campo(124, 8), campo(40, 60),
            TipoDocumentoDoPrograma(campo(17, 4)), campo(132, 2), campo(134, 2), campo(345, 1) == u"1",
            campo(21, 1) == u"1"};
}

} // namespace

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
    const QStringList nomes = {entrega.completeBaseName() + u".rec"_s, entrega.completeBaseName() + u".bin"_s};
    return !entrega.dir().entryList(nomes, QDir::Files).isEmpty();
}

QList<DocumentoGravado> ListaDocumentosGravados(const QString &pasta, bool versoesAnteriores)
{
    QList<DocumentoGravado> documentos;
    QList<QDir> pastas = {QDir(pasta)};
    for (const QFileInfo &subpasta : QDir(pasta).entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot))
        if (nomeAceito(subpasta.fileName(), versoesAnteriores))
            pastas.append(QDir(subpasta.filePath()));
    for (const QDir &atual : pastas)
        for (const QFileInfo &arquivo : atual.entryInfoList({u"*.dec"_s}, QDir::Files))
            if (ValidaArquivoGravado(arquivo.filePath(), versoesAnteriores))
                documentos.append(LeCabecalhoDocumentoGravado(arquivo.filePath()));
    std::stable_sort(documentos.begin(), documentos.end(), [](const DocumentoGravado &a, const DocumentoGravado &b) {
        const auto chave = [](const DocumentoGravado &d, const DocumentoGravado &inversa) {
            return std::tuple(InverteData(d.Da_Transmissao_Declaracao), d.Nu_CPF_CNPJ, inversa.Co_Tipo_Documento,
                              inversa.No_Nome_Empresarial, d.Co_Oriundo_Acao_Judicial);
        };
        return chave(a, b) < chave(b, a);
    });
    return documentos;
}
