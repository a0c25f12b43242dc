#include "EscolheDocumento.h"

#include "app/ListaDocumentos.h"
#include "framework/consultas.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/forms/LongJob.h"

EscolheDocumento::EscolheDocumento(const QString &titulo, const QString &acao, QWidget *parent)
    : Dialogo(titulo, parent), m_lista(new ListaDocumentos(this))
{
    auto *hint = new QLabel(u"Digite o início do nome para encontrar o documento."_s, this);
    m_lista->setObjectName(u"grdDocumentos"_s);
    m_conteudo->addWidget(hint);
    m_conteudo->addWidget(m_lista);
    QPushButton *ok = botao("cmdOk", acao, [this] {
        if (const QList<qint64> marked = m_lista->selecionados(); !marked.isEmpty())
            aceita(marked.first());
    });
    ok->setDefault(true);
    botao("cmdCancelar", u"&Cancelar"_s, [this] { reject(); })->setAutoDefault(false);
    botaoAjuda();
    tamanho(1480, 520);
    connect(m_lista, &Grid::activated, ok, &QPushButton::click);
    m_lista->setFocus();
}

frmAbrir_Decla::frmAbrir_Decla(QWidget *parent) : EscolheDocumento(u"Abrir Documento"_s, u"&Ok"_s, parent)
{
    setObjectName(u"frmAbrir_Decla"_s);
}

void frmAbrir_Decla::aceita(qint64 idDeclaracao)
{
    m_id = idDeclaracao;
    accept();
}

frmExcluir_Decla::frmExcluir_Decla(Gravados gravados, QWidget *parent)
    : EscolheDocumento(u"Excluir Documento"_s, u"&Excluir"_s, parent), m_gravados(gravados)
{
    setObjectName(u"frmExcluir_Decla"_s);
}

void frmExcluir_Decla::aceita(qint64 idDeclaracao)
{
    Query row(u"SELECT * FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {idDeclaracao});
    if (!row.next())
        return;
    const QString nome = row.text("No_Nome_Empresarial");
    const QStringList resumo = {
        nome.isEmpty() ? u"Nome ainda não informado"_s : nome, FormataCpfCnpj(row.text("Nu_CPF_CNPJ")),
        RetornaDescricaoTipoDocumento(row.text("Co_Tipo_Documento")) + u" - "_s
            + RetornaDescricaoTipoCredito(row.text("Co_Tipo_Credito"), row.flag("In_IPI_Residual")),
        u"Criado em %1, nº %2"_s.arg(FormataData(row.text("Da_Criacao_Declaracao")), row.text("Nu_Sequencial"))};
    TipoDeclaracao documento;
    CarregaRegistro(documento, row);
    const QStringList arquivos = m_gravados(documento);
    if (MostraMensagem(arquivos.isEmpty() ? u"0001070"_s : u"0001075"_s,
                       MessageBox::QuestionYesNo | MessageBox::SecondDefault, resumo) != MessageBox::Yes)
        return;
    {
        LongJob job(windowTitle(), u"Excluindo o documento..."_s);
        ApagaDocumentos(u"Id_Declaracao = ?"_s, {idDeclaracao});
        for (const QString &arquivo : arquivos)
            QFile::remove(arquivo);
    }
    m_lista->atualiza();
    if (m_lista->count() == 0)
        accept();
}

qint64 AbreDocumento(QWidget *janela)
{
    frmAbrir_Decla dialog(janela);
    dialog.exec();
    return dialog.idDeclaracao();
}
