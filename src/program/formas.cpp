#include "program.h"

#include "credits/PagamentoIndevido.h"
#include "debits/Compensacao.h"
#include "debits/DebitoForm.h"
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
    {"frmInfDebIRPF", cria<DebitoForm>},
    {"frmInfDebOutros", cria<DebitoForm>},
    {"frmInfDebITR", cria<DebitoForm>},
    {"frmInfDebSimples", cria<DebitoForm>},
    {"frmInfDebExp", cria<DebitoForm>},
    {"frmInfDebLancamentoOficio", cria<DebitoForm>},
    {"frmInfDebLancamentoOficioMulta", cria<DebitoForm>},
    {"frmInfDebRetAfetacao", cria<DebitoForm>},
    {"frmInfDebCPRB", cria<DebitoForm>},
    {"frmCompensacao", cria<Compensacao>},
    {"frmDemonstrativo", cria<Demonstrativo>},
};

} // namespace

std::span<const FormaPorNome> Formas() { return formas; }
