#include "program.h"

#include "credits/FamiliaCredito.h"
#include "debits/Compensacao.h"
#include "debits/DebitoForm.h"
#include "debits/Demonstrativo.h"
#include "debits/formas_debito.h"
#include "document/Identificacao.h"
#include "import/forms/frmImportar.h"

// To add a ficha, give it a row in the tables of its family's folder in src/credits: its form, the rules of its rows,
// its check, its printed page. A new family gets a line here.
extern const FamiliaCredito IPI;
extern const FamiliaCredito Previdencia;
extern const FamiliaCredito PagamentoIndevido, SaldoNegativo, CreditoIRRF, DeclaracaoImportacao, AcaoJudicial;
extern const FamiliaCredito PisCofins, PisCofinsEFD;
extern const FamiliaCredito Reintegra;
extern const std::span<const FichaImpressa> ImpressaoIdentificacao, ImpressaoDebitos;

namespace {

const FamiliaCredito *const familias[] = {
    &IPI,
    &Previdencia,
    &PagamentoIndevido, &SaldoNegativo, &CreditoIRRF, &DeclaracaoImportacao, &AcaoJudicial,
    &PisCofins, &PisCofinsEFD,
    &Reintegra,
};

// Calls visit(family) for each family and its parts.
template <class Visitor> void visitaFamilias(std::span<const FamiliaCredito *const> list, const Visitor &visit)
{
    for (const FamiliaCredito *family : list) {
        visit(*family);
        visitaFamilias(family->partes, visit);
    }
}

template <class Form> FichaForm *cria(QWidget *parent) { return new Form(parent); }

// What every document has
constexpr FormaPorNome comuns[] = {
    {"frmDadIniciais", cria<frmDadIniciais>},
    {"frmDadBancarioPJ", cria<ListaBeneficiarios>},
    {"frmDadBancarioPF", cria<ListaBeneficiarios>},
    {"frmDadResponsavelPJ", cria<frmDadResponsavelPJ>},
    {"frmDadRepresentantePF", cria<frmDadRepresentantePF>},
    {"frmDadEventosEspeciais", cria<frmDadEventosEspeciais>},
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

void LigaFamilias()
{
    Registra<Formula>(FormulasDebito);
    Registra(ImpressaoIdentificacao);
    Registra(ImpressaoDebitos);
    visitaFamilias(familias, [](const FamiliaCredito &family) {
        Registra(family.regras);
        Registra(family.verificacoes);
        Registra(family.formulas);
        Registra(family.derivadas);
        Registra(family.impressas);
        Registra(family.importacoes);
        Registra(family.recalculos);
    });
    gImportaFicha = [](const ListaAberta &list, QWidget *window) { frmImportar(list, window).exec(); };
}

std::span<const FormaPorNome> Formas()
{
    static const std::vector<FormaPorNome> all = [] {
        std::vector<FormaPorNome> forms(std::begin(comuns), std::end(comuns));
        visitaFamilias(familias, [&](const FamiliaCredito &family) {
            forms.insert(forms.end(), family.formas.begin(), family.formas.end());
        });
        return forms;
    }();
    return all;
}
