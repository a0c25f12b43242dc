#include "mensagens.h"

#include "consultas.h"

#include <QStorageInfo>

QString TextoMensagem(const QString &codigo, const QStringList &valores)
{
    QString text = RetornaCampo(u"CB_MENSAGENS"_s, u"No_Mensagem"_s, u"Co_Mensagem = ?"_s, {codigo.trimmed()});
    if (text.isEmpty())
        return u"**** Mensagem não disponível **** \n Código: "_s + codigo;
    // One pass, so that a value that holds a mark itself is not replaced again.
    QString result;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar next = i + 1 < text.size() ? text[i + 1] : QChar();
        if (text[i] != u'#' || (next != u'#' && (next < u'1' || next > u'4')))
            result += text[i];
        else {
            result += next == u'#' ? u"\n"_s : valores.value(next.digitValue() - 1);
            ++i;
        }
    }
    return result;
}

int MostraMensagem(const QString &codigo, int estilo, const QStringList &valores)
{
    return MessageBox::show(TextoMensagem(codigo, valores), estilo);
}

int TrataErroExecucao(int erro, const QString &descricao)
{
    // The errors of drives that ErroDeGravacao tells
    static constexpr struct { int erro; const char *codigo; int estilo; } conhecidos[] = {
        {57, "0990057", MessageBox::ErrorRetryCancel}, {61, "0990061", MessageBox::ErrorRetryCancel},
        {70, "0910070", MessageBox::ErrorRetryCancel}, {75, "0990075", MessageBox::QuestionRetryCancel}};
    for (const auto &[known, code, style] : conhecidos)
        if (known == erro)
            return MostraMensagem(QString::fromLatin1(code), style);
    MessageBox::show(erro == 0 ? descricao : u"%1 - %2"_s.arg(erro).arg(descricao), MessageBox::Error);
    return MessageBox::Cancel;
}

int ErroDeGravacao(const QString &arquivo)
{
    // The file does not tell why: the place does.
    enum { ErroLeituraGravacao = 57, DiscoCheio = 61, AcessoNegado = 70, SemAcesso = 75 };
    constexpr qint64 quaseNada = 0x10000;
    const QFileInfo destino(arquivo), pasta(destino.path());
    const qint64 livre = QStorageInfo(pasta.filePath()).bytesAvailable();       // negative when it is not known
    return !pasta.exists() ? SemAcesso
        : !pasta.isWritable() || (destino.exists() && !destino.isWritable()) ? AcessoNegado
        : livre >= 0 && livre < quaseNada ? DiscoCheio : ErroLeituraGravacao;
}

void Executa(const std::function<void()> &handler)
{
    try {
        handler();
    } catch (const MensagemDeRecusa &refusal) {
        MostraMensagem(refusal.codigo, MessageBox::Error, refusal.valores);
    } catch (const DatabaseError &error) {
        TrataErroExecucao(0, error.text() + (gBancoDados.foundDamage()
            ? u"\n\nFeche o programa e abra-o de novo: ele repara o banco de dados."_s : QString()));
    } catch (const std::exception &error) {
        TrataErroExecucao(0, QString::fromUtf8(error.what()));
    }
}
