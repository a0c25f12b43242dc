#include "gravacao.h"

#include "arquivo.h"
#include "cabecalho.h"
#include "fichas.h"
#include "recibo.h"

#include "app/programa.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/registros.h"

QString NomeArquivoEntrega(const TipoDeclaracao &d)
{
    return QStringList{d.Nu_CPF_CNPJ, u"ZUNKELTA"_s + gVersaoPrograma.left(2),
                       RetornaTipoDocumentoArquivo(d.Co_Tipo_Documento), d.retificadora() ? u"RETIF"_s : u"ORIGI"_s,
                       d.Da_Criacao_Declaracao, d.Nu_Sequencial}.join(u'-') + u".dec"_s;
}

void GravaArquivoEntrega(const QString &caminho, const std::function<void(int)> &progresso)
{
    const auto mostra = [&](int percentual) {
        if (progresso)
            progresso(percentual);
    };
    ArquivoEntrega arquivo(caminho, DicionarioFicha(u"H0"_s).Nu_Tamanho_Registro);
    Grava_FICHAS(arquivo, [&](int fichas, int total) { mostra(95 * fichas / total); });

    // The identification record counts twice, and the trailer counts itself.
    const QByteArray registros = QByteArray::number(arquivo.registros() + 2).rightJustified(6, '0');
    if (registros.size() > 6)
        throw FalhaGravacao(u"O documento tem mais registros do que o arquivo de entrega aceita."_s);
    const TipoDeclaracao &d = gDeclaracao;
    arquivo.Grava_Registro_VNC(TextoFixo(u"T9"_s + d.Nu_CPF_CNPJ.fixo() + d.Da_Transmissao_Declaracao.fixo()
                                             + d.In_Retificadora.fixo() + QString::fromLatin1(registros), 92));
    GravarHeader(arquivo);
    GravarRecibo(arquivo);
    mostra(99);
    arquivo.conclui();
    mostra(100);
}
