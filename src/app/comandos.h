#pragma once
#include <QtGlobal>
#include <span>

class FichaForm;
class QWidget;

// What the main window shows but does not know. The forms of the fichas and the commands of the menus live in
// libraries above this one; src/program/familias.cpp and src/program/comandos.cpp hold a row for each of them.

// A ficha form, by its name in the schema. gFicha and the keys of its parent row are set before it is created.
struct FormaPorNome {
    const char *nome;                           // "frmDadIniciais"
    FichaForm *(*cria)(QWidget *parent);
};

// What a menu item does. Before it runs, the field being edited is checked and the open ficha stored.
struct Comando {
    const char *nome;                           // of the menu item: "mnuGravar_Disq"

    // The whole command, with its windows. The result is the document to open afterwards; 0 when nothing else is to be
    // opened. An item whose command is null is disabled.
    qint64 (*executa)(QWidget *janela) = nullptr;

    // What happens to the open document: its windows stay; they are closed and open again afterwards; they are closed
    // for good. gDeclaracao and gCredito hold it while the command runs, which may load others into them.
    enum Documento { Mantem, Reabre, Fecha } documento = Reabre;

    // When the item can be used.
    enum Requer { Nada, Documentos, DocumentoAberto } requer = Nada;
};

struct Programa {
    std::span<const FormaPorNome> formas;
    std::span<const Comando> comandos;
    // Brings the stored values of a document, and what the navigation tells of it, up to date when it is open.
    void (*aoAbrirDocumento)() = nullptr;
};
