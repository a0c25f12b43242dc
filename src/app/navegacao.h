#pragma once
#include <QHash>
#include <QList>
#include <QString>

// The fichas that a document offers, read from the dictionary by its profile. Nothing here shows a window.

struct ItemNavegacao {
    QString ficha;              // begins with "T" for a title, which opens nothing itself
    QString texto;
    QString forma;              // name of the ficha's form
    QString grupo;              // "D" and the tax group for a ficha of debits
    QString pai;                // ficha of the item above; empty at the top
    QString ano, mes, decendio; // of a book that has one item for each period
    QString periodo() const { return ano + mes + decendio; }
    bool operator==(const ItemNavegacao &) const = default;
};

struct BotaoNavegacao {
    QString codigo, nome;       // "02", "Crédito"
    QList<ItemNavegacao> itens;
    bool operator==(const BotaoNavegacao &) const = default;
};

// Navigation of the document in gDeclaracao.
QList<BotaoNavegacao> CarregaDadosTreeView();
// Its fichas in the same order, each once: what is verified, recorded and printed.
QStringList FichasDocumento();

// Where the user is, or where something is to be mended
struct LugarNoDocumento {
    qint64 documento = 0;               // 0: nowhere
    QString ficha = {};                 // empty: where the document begins
    QString periodo = {};               // of a book, as year, month and part
    QHash<QString, qint64> linhas = {}; // chosen in its list and in those above, by ficha
    QString campo = {};                 // by its column or name
};

// Makes the item's ficha the current one: gFicha, gGrupoTributo, the period of a book, the parent row of a list. The
// result is empty, or says why the ficha cannot be filled in yet.
QString PreparaFicha(const ItemNavegacao &item);
// Key of the first row of a ficha of the open document, 0 when there is none.
qint64 RetornaPrimeiraSequenciaFicha(const QString &ficha);

// The item of the assessed credits, or of a tax group's debits, shows the row chosen in its form. An empty text gives
// it its own back. Without a main window nothing happens.
void AtualizaTextoNodoCredito(const QString &tipoCredito, const QString &texto);
void RenomeiaNoArvoreFicha(const QString &grupo, const QString &texto);
// For the main window: called with the title above the item, "TC18" or "TD02".
extern std::function<void(const QString &titulo, const QString &texto)> gAoMudarTextoItem;
