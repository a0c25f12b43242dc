#include "arquivo.h"

#include "framework/hash.h"
#include "framework/mensagens.h"
#include "framework/texto.h"

namespace {

// The numbers that TrataErroExecucao knows.
enum { ErroLeituraGravacao = 57, DiscoCheio = 61, SemAcesso = 75 };

[[noreturn]] void falha(const QFileDevice &arquivo)
{
    const int erro = arquivo.error() == QFileDevice::ResourceError ? DiscoCheio
        : arquivo.error() == QFileDevice::WriteError ? ErroLeituraGravacao : SemAcesso;
    throw FalhaGravacao(TextoMensagem(u"0990%1"_s.arg(erro, 3, 10, '0'_L1)) + u"\n\n"_s + arquivo.fileName(), erro);
}

} // namespace

ArquivoEntrega::ArquivoEntrega(const QString &caminho, int tamanhoCabecalho)
    : m_arquivo(caminho), m_tamanhoCabecalho(tamanhoCabecalho)
{
    if (!m_arquivo.open(QIODevice::WriteOnly) || !m_arquivo.seek(tamanhoCabecalho))
        falha(m_arquivo);
}

void ArquivoEntrega::escreve(QByteArrayView linha, QByteArrayView hash)
{
    if (m_arquivo.write(linha.data(), linha.size()) != linha.size() || m_arquivo.write(hash.data(), hash.size()) != hash.size()
        || m_arquivo.write("\r\n", 2) != 2)
        falha(m_arquivo);
}

void ArquivoEntrega::Grava_Registro_VNC(QByteArrayView linha)
{
    escreve(linha, CalcHash10(linha, m_acumulado));
    ++m_registros;
}

void ArquivoEntrega::gravaCabecalho(QByteArrayView cabecalho)
{
    constexpr int cpfCnpj = 21;
    const qint64 fim = m_arquivo.pos();
    if (cabecalho.size() + 12 != m_tamanhoCabecalho)
        throw FalhaGravacao(u" Registro H0 com tamanho inválido.\n=> %1 x %2"_s.arg(m_tamanhoCabecalho).arg(cabecalho.size() + 12));
    if (!m_arquivo.seek(0))
        falha(m_arquivo);
    escreve(cabecalho, HashCabecalho(cabecalho.sliced(cpfCnpj), cabecalho));
    if (!m_arquivo.seek(fim))
        falha(m_arquivo);
}

void ArquivoEntrega::conclui()
{
    if (!m_arquivo.commit())
        falha(m_arquivo);
}

QByteArray ArquivoEntrega::hashAcumulado() const { return Hash10(m_acumulado); }

char CaracterEntrega(QChar caracter)
{
    static const auto tabela = [] {
        std::array<char, 256> t{};
        for (int code = 0; code < 256; ++code) {
            QString text = QChar(code);
            t[code] = TestaCaracterValido(text) ? text[0].toLatin1() : 0;
        }
        return t;
    }();
    return caracter.unicode() < 256 ? tabela[caracter.unicode()] : 0;
}

QByteArray TextoFixo(const QString &texto, int largura)
{
    for (QChar c : texto)
        if (c.unicode() < 32 || c.unicode() > 255)
            throw FalhaGravacao(u"O texto \"%1\" contém um caracter que o arquivo de entrega não aceita."_s.arg(texto.simplified()));
    return texto.left(largura).toLatin1().leftJustified(largura);
}
