/*
 * Runs the verification of the open document, lists what it found and returns the place where the
 * user wants to go on. VerificaDocumentoAberto first lets the checks run to their end, then shows
 * the dialog if there were errors or warnings. In the dialog a change of the current row switches
 * the button on or off, and choosing a row turns its columns into a place and accepts. The place
 * is filled just before accept(), so it means something only after an accepted exec().
 */
#include "frmVerifica.h"

#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/forms/LongJob.h"

namespace {

QString emLinhas(QStringList textos)
{
    // An empty text compares equal to QString(), so missing parts leave no blank line in the cell.
    textos.removeAll(QString());
    return textos.join(u'\n');
}

QString identificacao(const Row &row)
{
    return emLinhas({u"Msg: "_s + row.text("Nu_Mensagem"), FichaPendencia(row), LocalPendencia(row)});
}

QString descricao(const Row &row) { return emLinhas({ComplementoPendencia(row), row.text("No_Mensagem")}); }

} // namespace

frmVerifica::frmVerifica(const ResultadoVerificacao &resultado, QWidget *parent)
    : RelacaoPendencias(u"Relação de Pendências"_s,
          {.origem = PendenciasVerificacao,
           .tabela = u"ERRO_PENDENCIA"_s,
           .ordem = u"Nu_Ficha, Co_Receita, In_Seq"_s,
           .procura = u"No_Pasta || ' - ' || No_Ficha || ' ' || No_Pa || ' ' || Co_Grupo_Tributo || ' ' || Co_Receita "
                      "|| ' ' || nu_cnpj || ' ' || Nu_Mensagem || ' ' || No_Mensagem"_s,
           .dica = u"Digite parte da ficha, do local ou da mensagem"_s,
           .colunas = {{u"Identificação"_s, identificacao}, {u"Definição"_s, nullptr, 90},
                       {u"Descrição"_s, descricao}},
           .legenda = u"ERRO  -  IMPEDE a gravação do documento.\n"
                      "AVISO  -  NÃO IMPEDE a gravação do documento. Além disso, não contempla todas as possibilidades "
                      "de\nverificação e pode, inclusive, não se aplicar à situação do contribuinte."_s},
          resultado, parent)
{
    setObjectName(u"frmVerifica"_s);
    const TipoDeclaracao &d = gDeclaracao;
    m_cabecalho->addWidget(rotulo(u"PanCgcPend"_s, FormataCpfCnpj(d.Nu_CPF_CNPJ)));
    m_cabecalho->addWidget(rotulo(u"Pandatapend"_s, d.retificadora() ? u"Retificadora"_s : u"Original"_s));
    m_cabecalho->addWidget(new QLabel(u"Verificação:"_s, this));
    m_cabecalho->addWidget(rotulo(u"PanTofgPend"_s, FormataData(d.Da_Verificacao_Declaracao)));
    m_cabecalho->addStretch();
    m_open = botao(u"cmdAbreFicha"_s, u"&Abrir Ficha"_s, [this] { ativa(); });
    m_open->setDefault(true);
    // A virtual call from the base constructor cannot reach this override, and m_open does not
    // exist until here, so the button gets its first state now.
    mudaCorrente();
}

void frmVerifica::mudaCorrente()
{
    m_open->setEnabled(!corrente("Nu_Ficha").isEmpty());
}

void frmVerifica::ativa()
{
    // The disabled button also stands for "no ficha to open", which matters when a row is chosen
    // without the button.
    if (!m_open->isEnabled())
        return;
    // An issue may be mended in another ficha than the one it is listed under; that one then wins.
    const QString other = corrente("Nu_Ficha_Campo"), ficha = other.isEmpty() ? corrente("Nu_Ficha") : other;
    // The path has two steps, the row in the ficha above and then the row in the ficha itself. An
    // empty row number becomes 0.
    m_lugar = {gDeclaracao.Id_Declaracao, ficha, corrente("Co_Periodo"),
               {{FichaAcima(ficha), corrente("Id_Linha_Pai").toLongLong()},
                {ficha, corrente("Id_Linha").toLongLong()}}, corrente("No_Campo")};
    accept();
}

LugarNoDocumento VerificaDocumentoAberto(QWidget *janela)
{
    // The job lives inside the lambda, so it is gone before a message or the list opens.
    const ResultadoVerificacao result = [] {
        LongJob job(u"Verificar Pendências"_s, u"Verificando pendências do documento"_s);
        return VerificaPendencias([&](int percent) { job.reach(percent); });
    }();
    if (result.erros + result.avisos == 0) {
        MostraMensagem(u"0801150"_s, MessageBox::Information);
        return {};
    }
    frmVerifica list(result, janela);
    return list.exec() == QDialog::Accepted ? list.lugar() : LugarNoDocumento();
}
