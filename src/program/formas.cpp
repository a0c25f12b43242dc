#include "program.h"

#include "credits/PagamentoIndevido.h"
#include "debits/Compensacao.h"
#include "debits/Demonstrativo.h"
#include "document/Identificacao.h"

namespace {

template <class Form> FichaForm *cria(QWidget *parent) { return new Form(parent); }

// One row for each form, in the order of the navigation.
constexpr FormaPorNome formas[] = {
    {"frmDadIniciais", cria<frmDadIniciais>},
    {"frmDadBancarioPJ", cria<ListaBeneficiarios>},
    {"frmDadBancarioPF", cria<ListaBeneficiarios>},
    {"frmDadResponsavelPJ", cria<frmDadResponsavelPJ>},
    {"frmDadRepresentantePF", cria<frmDadRepresentantePF>},
    {"frmDadEventosEspeciais", cria<frmDadEventosEspeciais>},
    {"frmInfCredPagamentoIndevido", cria<frmInfCredPagamentoIndevido>},
    {"frmPagamentoIndevidoDARF", cria<ListaDARF>},
    {"frmPagamentoIndevidoDARFSimples", cria<ListaDARF>},
    {"frmPagamentoIndevidoDARF_IRPF", cria<ListaDARF>},
    {"frmPagamentoIndevidoDARFNumerado", cria<ListaDARF>},
    {"frmCompensacao", cria<Compensacao>},
    {"frmDemonstrativo", cria<Demonstrativo>},
};

} // namespace

std::span<const FormaPorNome> Formas() { return formas; }
