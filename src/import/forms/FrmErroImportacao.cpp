#include "FrmErroImportacao.h"

#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "platform/data/Database.h"

namespace {

QString registro(const Row &row) { return row.text("Co_Sequencia").rightJustified(5, u'0'); }

QString tipo(const Row &row)
{
    return row.text("No_Pasta") + u'\n' + row.text("No_Ficha") + u"\nNº Msg: "_s + row.text("Nu_Mensagem");
}

// An access key, of 44 digits, may break between them.
QString campo(const Row &row)
{
    static const QRegularExpression longo(u"(\\d{15})(?=\\d)"_s);
    return row.text("No_Credito").replace(longo, u"\\1\u200B"_s);
}

} // namespace

FrmErroImportacao::FrmErroImportacao(const ResultadoImportacao &resultado, QWidget *parent)
    : RelacaoPendencias(u"Relação de Pendências da Importação"_s,
          {.origem = PendenciasImportacao,
           .tabela = u"ERRO_IMPORTA"_s,
           .ordem = u"Co_Sequencia, Nu_Ficha, Nu_Mensagem"_s,
           .procura = u"Co_Sequencia || ' ' || No_Credito || ' ' || Nu_Mensagem || ' ' || No_Mensagem"_s,
           .dica = u"Digite o número do registro ou parte do campo, do conteúdo ou da mensagem"_s,
           .colunas = {{u"Registro"_s, registro, 80}, {u"Tipo do Registro"_s, tipo}, {u"Definição"_s, nullptr, 90},
                       {u"Campo"_s, campo},
                       {u"Descrição"_s, [](const Row &row) { return row.text("No_Mensagem"); }}},
           .legenda = u"ERRO  >>>  IMPEDE a importação do registro.\n"
                      "AVISO >>>  NÃO IMPEDE a importação do registro. Além disso, não contempla todas as "
                      "possibilidades de verificação e pode,\ninclusive, não se aplicar à situação da pessoa jurídica "
                      "declarante."_s},
          {resultado.erros, resultado.avisos}, parent)
{
    setObjectName(u"FrmErroImportacao"_s);
    QLabel *title = rotulo(u"Label1"_s, RetornaTituloImportacao() + u'\n' + ResumoImportacao(resultado));
    title->setWordWrap(true);
    m_cabecalho->addWidget(title, 1);
}

void FrmErroImportacao::done(int resultado)
{
    Executa([] {
        const Notes notes;
        gBancoDados.execute(u"DELETE FROM ERRO_IMPORTA"_s);
    });
    RelacaoPendencias::done(resultado);
}
