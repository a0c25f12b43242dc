#include "erros_importacao.h"

#include "framework/consultas.h"
#include "framework/mensagens.h"
#include "framework/texto.h"

void GravaErrosImportacao(const QString &ficha, const std::vector<ErroImportacao> &erros,
                          const std::function<void()> &aCadaTanto)
{
    // Texts are looked up once, for there may be an issue in each of very many lines.
    QHash<QString, QString> messages;
    const QString type = TipoRegistroImportacao(ficha);
    const QString name = RetornaCampo(u"DIC_FICHAS_IMPORTACAO"_s, u"No_Descricao"_s, u"Nu_Ficha = ?"_s, {ficha});

    const Notes notes;
    Transaction transaction;
    gBancoDados.execute(u"DELETE FROM ERRO_IMPORTA"_s);
    for (size_t i = 0; i < erros.size(); ++i) {
        const ErroImportacao &erro = erros[i];
        if (i % 256 == 0)
            aCadaTanto();
        QString text = messages.value(erro.codigo);
        if (text.isEmpty() || !erro.valores.isEmpty())
            text = messages[erro.codigo] = TextoMensagem(erro.codigo, erro.valores);
        gBancoDados.execute(u"INSERT INTO ERRO_IMPORTA (Co_Sequencia, No_Pasta, No_Ficha, Nu_Ficha, No_Credito, "
                            "Nu_Mensagem, No_Mensagem, In_Mensagem) VALUES (?, ?, ?, ?, ?, ?, ?, ?)"_s,
                            {erro.linha, type, name, erro.campo ? DoisDigitos(erro.campo->numero) : QString(),
                             CampoDoErro(erro), erro.codigo, text, erro.impede ? u"2"_s : u"4"_s});
    }
    transaction.commit();
}
