#include "program.h"

#include "app/MDIZUNKELTA.h"
#include "credits/piscofins_efd/piscofins_efd.h"
#include "document/EscolheDocumento.h"
#include "document/NovaKelta.h"
#include "entry/credito_utilizado.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "maintenance/forms/frmAtualizaTabelas.h"
#include "maintenance/forms/frmUtil_Backup.h"
#include "maintenance/forms/frmUtil_ManutCodigo.h"
#include "maintenance/forms/frmUtil_Restaurar.h"
#include "printing/documento_impresso.h"
#include "printing/forms/frmImprimir_Decla.h"
#include "recording/destino.h"
#include "recording/forms/frmConfirma_Gerar.h"
#include "recording/forms/frmGerar_Decla.h"
#include "recording/forms/frmKavTra.h"
#include "recording/forms/frmMostraDocGravado.h"
#include "recording/transmissao.h"
#include "verification/forms/frmVerifica.h"

namespace {

// A command that is one dialog and opens no document.
template <class Dialog> qint64 mostra(QWidget *janela)
{
    Dialog(janela).exec();
    return 0;
}

// An issue can be mended once the command has ended. Whoever has begun something else by then stays there.
void abreDepois(QWidget *janela, const LugarNoDocumento &lugar)
{
    if (lugar.documento)
        QMetaObject::invokeMethod(janela, [=] {
            if (!QApplication::activeModalWidget())
                Executa([&] { static_cast<MDIZUNKELTA *>(janela)->vaiPara(lugar); });
        }, Qt::QueuedConnection);
}

qint64 excluiDocumentos(QWidget *janela)
{
    frmExcluir_Decla(GravadosSemEntrega, janela).exec();
    return 0;
}

qint64 verificaPendencias(QWidget *janela)
{
    abreDepois(janela, VerificaDocumentoAberto(janela));
    return 0;
}

// Runs a window that records; the document that the user would rather mend is opened.
template <class Window> qint64 grava(Window window, QWidget *janela)
{
    window.exec();
    abreDepois(janela, window.pendencia());
    return window.pendencia().documento;
}

qint64 gravaDocumentos(QWidget *janela) { return grava<frmGerar_Decla>(frmGerar_Decla(janela), janela); }

qint64 gravaDocumentoAberto(QWidget *janela)
{
    if (gDeclaracao.Id_Declaracao == 0)
        return gravaDocumentos(janela);
    return grava<frmConfirma_Gerar>(frmConfirma_Gerar({gDeclaracao.Id_Declaracao}, janela), janela);
}

qint64 transmite(QWidget *janela)
{
    if (BibliotecaTransmissao().isEmpty())
        frmKavTra(janela).exec();
    else
        frmMostraDocGravado(frmMostraDocGravado::Transmissao, janela).exec();
    return 0;
}

qint64 imprimeDocumentoAberto(QWidget *)
{
    ImprimeDocumentos({gDeclaracao.Id_Declaracao});
    return 0;
}

qint64 imprimeFicha(QWidget *)
{
    ImprimeFichaCorrente();
    return 0;
}

qint64 imprimeRecibo(QWidget *janela)
{
    frmMostraDocGravado(frmMostraDocGravado::Recibo, janela).exec();
    return 0;
}

constexpr Comando comandos[] = {
    {"mnuNova_Decla", NovoDocumento},

    {"mnuAbrir_Decla", AbreDocumento, Comando::Reabre, Comando::Documentos},

    {"mnuExcluir_Decla", excluiDocumentos, Comando::Reabre, Comando::Documentos},

    // Verifies the open document and shows its issues.
    {"mnuVerif_Pend", verificaPendencias, Comando::Mantem, Comando::DocumentoAberto},

    {"mnuGravar_Disq", gravaDocumentos, Comando::Reabre, Comando::Documentos},
    // The same from the toolbar: an open document is recorded without the list.
    {"GravarDocumentoAberto", gravaDocumentoAberto, Comando::Reabre, Comando::Documentos},

    {"mnuTrans_Internet", transmite},

    {"mnuImpr_Decla", mostra<frmImprimir_Decla>, Comando::Reabre, Comando::Documentos},

    {"mnuImpr_FichaCorrente", imprimeFicha, Comando::Mantem, Comando::DocumentoAberto},
    // Prints the whole open document, from the toolbar.
    {"ImprimirDocumentoAberto", imprimeDocumentoAberto, Comando::Mantem, Comando::DocumentoAberto},

    {"mnuImpr_Recibo", imprimeRecibo},

    {"mnuCopia_Seguranca", mostra<frmUtil_Backup>, Comando::Reabre, Comando::Documentos},

    {"mnuRecup_Seguranca", mostra<frmUtil_Restaurar>},

    {"mnuAtualizarTabelas", mostra<frmAtualizaTabelas>, Comando::Fecha},

    {"mnuManutTabCod", mostra<frmUtil_ManutCodigo>},
};

} // namespace

std::span<const Comando> Comandos() { return comandos; }

void AoAbrirDocumento()
{
    AtualizaCreditoUtilizado();
    MostraCreditoEscolhido();
}
