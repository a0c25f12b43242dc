#include "gravacao.h"

#include "arquivo.h"
#include "cabecalho.h"
#include "fichas.h"
#include "recibo.h"

#include "app/programa.h"
#include "framework/dicionario.h"
#include "framework/registros.h"

QString NomeArquivoEntrega()
{
    static const QHash<QString, QString> tipos = {{u"01"_s, u"RESSARCIMENTO-"_s}, {u"02"_s, u"RESTITUICAO-"_s},
        {u"03"_s, u"COMPENSACAO-"_s}, {u"04"_s, u"REEMBOLSO-"_s}, {u"08"_s, u"CANCELAMENTO-"_s}};
    return gDeclaracao.Nu_CPF_CNPJ.texto() + u"-ZUNKELTA"_s + gVersaoPrograma.left(2) + u"-"_s + tipos.value(gDeclaracao.Co_Tipo_Documento)
        + (gDeclaracao.In_Retificadora == "1" ? u"RETIF-"_s : u"ORIGI-"_s) + gDeclaracao.Da_Criacao_Declaracao
        + u"-"_s + gDeclaracao.Nu_Sequencial + u".dec"_s;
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
    arquivo.Grava_Registro_VNC(TextoFixo(u"T9"_s + gDeclaracao.Nu_CPF_CNPJ.fixo() + gDeclaracao.Da_Transmissao_Declaracao.fixo()
                            + gDeclaracao.In_Retificadora.fixo() + QString::fromLatin1(registros), 92));
    GravarHeader(arquivo);
    GravarRecibo(arquivo);
    mostra(99);
    arquivo.conclui();
    mostra(100);
}
