#include "DadosDocumento.h"

#include "framework/consultas.h"
#include "framework/texto.h"

DadosDocumento::DadosDocumento(QWidget *parent) : QWidget(parent)
{
    struct Dado { const char *nome, *titulo; };
    constexpr Dado dados[] = {
        {"lblNome", "Nome Empresarial/Nome"}, {"lblCPFCNPJ", "CNPJ/CPF"}, {"lblTipoDocumento", "Tipo de Documento"},
        {"lblTipoCredito", "Tipo de Crédito"}, {"lblRetificador", "Retificador"}, {"lblDaCriacao", "Data de Criação"},
        {"lblDaTransmissao", "Data de Transmissão"}, {"lblSequencial", "Nº Seqüencial"}};
    auto *fields = new QGridLayout(this);
    fields->setContentsMargins(0, 0, 0, 0);
    fields->setHorizontalSpacing(16);
    fields->setColumnStretch(1, 1);
    for (const Dado &dado : dados) {
        auto *value = new QLabel(this);
        value->setObjectName(QLatin1String(dado.nome));
        value->setTextFormat(Qt::PlainText);
        QFont bold = value->font();
        bold.setBold(true);
        value->setFont(bold);
        // The short ones stand in a second column: a window on a small screen has more to show.
        const int row = int(m_valores.size()) % 4, column = int(m_valores.size()) / 4 * 2;
        value->setWordWrap(column == 0);
        fields->addWidget(new QLabel(QString::fromUtf8(dado.titulo), this), row, column, Qt::AlignTop);
        fields->addWidget(value, row, column + 1, Qt::AlignTop);
        m_valores.append(value);
    }
}

void DadosDocumento::mostra(const TipoDeclaracao &d)
{
    const QString textos[] = {
        d.No_Nome_Empresarial, FormataCpfCnpj(d.Nu_CPF_CNPJ, d.Co_Tipo_Contribuinte),
        RetornaDescricaoTipoDocumento(d.Co_Tipo_Documento),
        RetornaDescricaoTipoCredito(d.Co_Tipo_Credito, d.In_IPI_Residual == "1"),
        d.retificadora() ? u"SIM"_s : u"NÃO"_s, FormataData(d.Da_Criacao_Declaracao),
        FormataData(d.Da_Transmissao_Declaracao),
        d.Nu_Sequencial.texto().rightJustified(3, u'0')};
    for (int i = 0; i < m_valores.size(); ++i)
        m_valores[i]->setText(textos[i]);
}
