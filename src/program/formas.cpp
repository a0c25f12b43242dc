#include "program.h"

namespace {

template <class Form> [[maybe_unused]] FichaForm *cria(QWidget *parent) { return new Form(parent); }

// One row for each form, in the order of the navigation: {"frmDadIniciais", cria<DadIniciais>},
constexpr std::array<FormaPorNome, 0> formas = {};

} // namespace

std::span<const FormaPorNome> Formas() { return formas; }
