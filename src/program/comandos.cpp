#include "program.h"

namespace {

constexpr Comando comandos[] = {
    {"mnuNova_Decla"},

    {"mnuAbrir_Decla", nullptr, Comando::Reabre, Comando::Documentos},

    {"mnuExcluir_Decla", nullptr, Comando::Reabre, Comando::Documentos},

    // Verifies the open document and shows its issues.
    {"mnuVerif_Pend", nullptr, Comando::Mantem, Comando::DocumentoAberto},

    {"mnuGravar_Disq", nullptr, Comando::Reabre, Comando::Documentos},
    // The same from the toolbar: records the open document without the list.
    {"GravarDocumentoAberto", nullptr, Comando::Reabre, Comando::DocumentoAberto},

    {"mnuTrans_Internet", nullptr, Comando::Fecha},

    {"mnuImpr_Decla", nullptr, Comando::Reabre, Comando::Documentos},

    {"mnuImpr_FichaCorrente", nullptr, Comando::Mantem, Comando::DocumentoAberto},
    // Prints the whole open document, from the toolbar.
    {"ImprimirDocumentoAberto", nullptr, Comando::Mantem, Comando::DocumentoAberto},

    {"mnuImpr_Recibo"},

    {"mnuCopia_Seguranca", nullptr, Comando::Reabre, Comando::Documentos},

    {"mnuRecup_Seguranca"},

    {"mnuAtualizarTabelas", nullptr, Comando::Fecha},

    {"mnuManutTabCod"},
};

} // namespace

std::span<const Comando> Comandos() { return comandos; }

void AoAbrirDocumento()
{
}
