#include "support/Banco.h"

#include "../document/NovoDocumentoValido.h"
#include "app/MDIZUNKELTA.h"
#include "framework/dicionario.h"
#include "platform/forms/Style.h"
#include "program/program.h"

// Saves a picture of every ficha of the credit, empty, for each kind of document: "retratos pasta [crédito ...]". Ask for
// it after a change of the forms' look, and look at the pictures.
int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.size() < 2)
        return 1;
    applyStyle(application);
    Banco banco;
    QSet<QString> seen;
    // Contributor and document
    for (const QString &kind : {u"01_03"_s, u"01_01"_s, u"01_02"_s, u"01_04"_s, u"02_02"_s, u"03_02"_s, u"03_04"_s})
        for (const Opcao &credit : OpcoesTipoCredito(kind.right(2), kind.left(2)))
            for (const QString &origin : {u"02"_s, u"01"_s}) {
                if (arguments.size() > 2 && !arguments.contains(credit.codigo))
                    continue;
                for (int box = 0; box < 4; ++box)
                    MessageBox::setNextAnswer(MessageBox::Ok);
                const qint64 id = Grava_Novo_Documento(NovoDocumentoValido(
                    kind.left(2), kind.right(2), credit.codigo, origin));
                if (id == 0)
                    continue;
                MDIZUNKELTA window({Formas(), Comandos(), AoAbrirDocumento});
                window.resize(1240, 800);
                window.show();
                window.ExibeDocumentoAberto(id);
                for (const QString &ficha : FichasDocumento()) {
                    const QString shown = ficha + kind.right(2);
                    if (DicionarioFicha(ficha).Nu_Pasta != 2 || seen.contains(shown) || !window.AbreFicha(ficha))
                        continue;
                    seen.insert(shown);
                    QApplication::processEvents();
                    window.grab().save(u"%1/%2_%3_%4.png"_s.arg(arguments[1], ficha, kind, credit.codigo));
                }
            }
    return 0;
}
