#pragma once
#include <QList>

class QAction;
class QIcon;
class QPixmap;
class QString;
class QWidget;

// The page without a document: what can be done next.
QWidget *PaginaInicial(const QList<QAction *> &acoes);
// The place of a ficha that has nothing to fill in, with the reason.
QWidget *PaginaAviso(const QString &titulo, const QString &texto);
// What taskbars show of the program
QIcon IconePrograma();
// The picture that is shown while the program starts.
QPixmap TelaAbertura();
