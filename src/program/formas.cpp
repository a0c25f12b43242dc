#include "program.h"

#include "debits/Compensacao.h"
#include "debits/Demonstrativo.h"

namespace {

template <class Form> FichaForm *cria(QWidget *parent) { return new Form(parent); }

// One row for each form, in the order of the navigation: {"frmDadIniciais", cria<DadIniciais>},
constexpr FormaPorNome formas[] = {
    {"frmCompensacao", cria<Compensacao>},
    {"frmDemonstrativo", cria<Demonstrativo>},
};

} // namespace

std::span<const FormaPorNome> Formas() { return formas; }
