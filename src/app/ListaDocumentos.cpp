#include "ListaDocumentos.h"

#include "framework/registros.h"
#include "framework/texto.h"

ListaDocumentos::ListaDocumentos(QWidget *parent, const QString &tabela, const QString &condicao) : Grid(parent)
{
    const auto tipoCredito = [tabela](const QVariant &documento) {
        Query row(u"SELECT Co_Tipo_Credito, In_IPI_Residual FROM %1 WHERE Id_Declaracao = ?"_s.arg(tabela),
                  {documento});
        return row.next() ? RetornaDescricaoTipoCredito(row.text("Co_Tipo_Credito"), row.flag("In_IPI_Residual"))
            : QString();
    };
    setColumns({
        {"Nu_CPF_CNPJ", u"CNPJ/CPF"_s, [](const QVariant &v) { return FormataCpfCnpj(v.toString()); }, false, true},
        {"Da_Criacao_Declaracao", u"Data de Criação"_s, [](const QVariant &v) { return FormataData(v.toString()); }},
        {"Nu_Sequencial", u"Nº Seqüencial"_s},
        {"No_Nome_Empresarial", u"Nome Empresarial/ Nome"_s},
        {"In_Retificadora", u"Situação"_s,
         [](const QVariant &v) { return v.toBool() ? u"Retificadora"_s : u"Original"_s; }},
        {"Co_Tipo_Documento", u"Tipo de Documento"_s,
         [](const QVariant &v) { return RetornaDescricaoTipoDocumento(v.toString()); }},
        {"Id_Declaracao", u"Tipo de Crédito"_s, tipoCredito},
        {"Co_Oriundo_Acao_Judicial", u"Ação Judicial"_s,
         [](const QVariant &v) { return v.toString() == u"01" ? u"SIM"_s : u"NÃO"_s; }},
    });
    m_documentos.setSource(
        {tabela, condicao, {}, u"searchkey(No_Nome_Empresarial), Nu_CPF_CNPJ, "_s + DocumentosMaisNovos});
    setData(&m_documentos);
    view()->setTextElideMode(Qt::ElideMiddle);      // the names of some credits differ only at their end
    vaiPara(m_documentos.rows().positionOf(gDeclaracao.Id_Declaracao));
    connect(view()->selectionModel(), &QItemSelectionModel::selectionChanged, this, &ListaDocumentos::selecaoMudou);
}

QList<qint64> ListaDocumentos::selecionados() const
{
    QList<qint64> chaves;
    for (int row : selectedRows())
        chaves.append(m_documentos.rows().keyAt(row));
    return chaves;
}

void ListaDocumentos::atualiza()
{
    const int place = m_documentos.rows().position();
    m_documentos.refresh();
    vaiPara(std::min(place, count() - 1));
}

void ListaDocumentos::vaiPara(int linha)
{
    constexpr int nome = 3;     // typing searches the column of the current cell
    view()->setCurrentIndex(view()->model()->index(std::max(linha, 0), nome));
}
