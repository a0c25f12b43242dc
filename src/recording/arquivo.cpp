#include "arquivo.h"

#include "framework/hash.h"
#include "framework/mensagens.h"
#include "framework/texto.h"
#include "platform/system/System.h"

void ArquivoEntrega::falha() const
{
    throw FalhaGravacao(m_arquivo.errorString(), ErroDeGravacao(m_destino));
}

ArquivoEntrega::ArquivoEntrega(const QString &caminho, int tamanhoCabecalho)
    : m_destino(caminho), m_arquivo(ArquivoIncompleto(caminho)), m_tamanhoCabecalho(tamanhoCabecalho)
{
    if (!m_arquivo.open(QIODevice::WriteOnly) || !m_arquivo.seek(tamanhoCabecalho))
        falha();
}

ArquivoEntrega::~ArquivoEntrega()
{
    m_arquivo.close();
    QFile::remove(m_arquivo.fileName());        // the member function keeps a file with a write error
}

void ArquivoEntrega::escreve(QByteArrayView linha, QByteArrayView hash)
{
    for (QByteArrayView texto : {linha, hash, QByteArrayView("\r\n")})
        if (m_arquivo.write(texto.data(), texto.size()) != texto.size())
            falha();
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
        throw FalhaGravacao(u" Registro H0 com tamanho inválido.\n=> %1 x %2"_s.arg(m_tamanhoCabecalho)
                                .arg(cabecalho.size() + 12));
    if (!m_arquivo.seek(0))
        falha();
    escreve(cabecalho, HashCabecalho(cabecalho.sliced(cpfCnpj), cabecalho));
    if (!m_arquivo.seek(fim))
        falha();
}

void ArquivoEntrega::conclui()
{
    // The volume may be pulled out right afterwards.
    if (!m_arquivo.flush() || !System::replaceFile(m_arquivo.fileName(), m_destino))
        falha();
}

QString ArquivoIncompleto(const QString &caminho) { return caminho + u".incompleto"_s; }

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
    const auto aceito = [](QChar c) { return c.unicode() >= 32 && c.unicode() <= 255; };
    if (!std::all_of(texto.begin(), texto.end(), aceito))
        throw FalhaGravacao(u"O texto \"%1\" contém um caracter que o arquivo de entrega não aceita."_s
                                .arg(texto.simplified()));
    return texto.left(largura).toLatin1().leftJustified(largura);
}
