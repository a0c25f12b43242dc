#pragma once
#include "LeitorEntrega.h"
#include "Uso.h"

class MDIZUNKELTA;

// A document's way through the real main window, from the menu to the delivery file:
//
//     Caminho road;
//     road.cria({u"pessoa j"_s, u"11222333000181"_s, ...});       // what is typed in the new-document dialog
//     road.ficha("027").digita(...);
//     road.debito("055", u"2362"_s, u"3000"_s);
//     const ArquivoLido file = road.grava();
class Caminho {
public:
    Caminho();
    ~Caminho();

    // Types each text where the focus is and goes on with Enter. "→" chooses the second of a few options. A company's
    // identification is filled in at once.
    void cria(const QStringList &textos);
    Uso ficha(const char *codigo);
    // A debit of the month before the document's transmission, due in that month
    void debito(const char *ficha, const QString &receita, const QString &valor);
    // Runs a menu command and serves the dialog that it opens, once that waits for the user.
    template <class Dialog> void executa(const char *comando, const std::function<void(Dialog &)> &serve)
    {
        serveDialogo(comando, [&](QWidget &window) {
            auto *dialog = dynamic_cast<Dialog *>(&window);
            if (dialog)
                serve(*dialog);
            return dialog != nullptr;
        });
    }
    // What the verification finds: one line for each issue, its code and its place.
    QStringList pendencias();
    // Orders the debits and records the document, which must have no errors. With the environment variable FOTOS naming
    // a folder, it first saves there a picture of each ficha and the printed document, to be looked at.
    ArquivoLido grava();

    MDIZUNKELTA &janela() { return *m_window; }

private:
    void fotografa(const QString &pasta);
    void serveDialogo(const char *comando, const std::function<bool(QWidget &)> &serve);
    Banco m_banco;
    FocusGuard m_guard;
    std::unique_ptr<MDIZUNKELTA> m_window;
};
