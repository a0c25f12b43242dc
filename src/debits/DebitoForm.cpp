#include "DebitoForm.h"

#include "app/navegacao.h"
#include "debitos.h"
#include "formas_debito.h"
#include "framework/registros.h"
#include "periodos_debito.h"

DebitoForm::DebitoForm(QWidget *parent)
    : GradeDetalhe(ListaDebito(gGrupoTributo), parent), m_grupo(gGrupoTributo)
{
    grade().setObjectName(u"TDBGInfDebito"_s);
    // The development has the root of the taxpayer's CNPJ.
    if (m_grupo == u"15")
        campo<MaskField>(u"tdbmNu_CNPJ"_s).setMask(MascaraCnpjEstabelecimento(gDeclaracao.Nu_CPF_CNPJ.left(8)));
}

void DebitoForm::deriva()
{
    if (estado() != Incluir)
        return;
    m_dados.setValue("No_Pa", MontaDescricaoPeriodo(m_dados.rows()));
    if (m_grupo == u"13")
        m_dados.setValue("Nu_Processo_Captado", m_dados.value("Nu_Processo"));
}

void DebitoForm::recalcula()
{
    if (estado() == Grade)
        return DebitoExcluido();
    estado() == Incluir ? DebitoIncluido(m_dados.rows().lastModified()) : DebitoAlterado();
}

void DebitoForm::mostraLinha()
{
    const Recordset &rows = m_dados.rows();
    RenomeiaNoArvoreFicha(m_grupo, rows.isEmpty() ? QString() : rows.text("Co_Receita") + u'-' + rows.text("No_Pa"));
}
