#pragma once
#include "Banco.h"

#include "framework/forms/FichaForm.h"
#include "platform/forms/FocusGuard.h"

// Uses a form as its user would: fields and buttons by name, with keys and clicks.
class Uso {
public:
    // Shows the form of a ficha.
    template <class Form> static Uso abre(const QString &ficha)
    {
        gFicha = ficha;
        return Uso(new Form);
    }
    // The same for a ficha whose form is one of the program's table.
    static Uso abre(const QString &ficha);
    explicit Uso(QWidget *janela);
    // A window that is shown already and belongs to others.
    explicit Uso(QWidget &janela);

    // Types a text into a field, clicking it first unless it has the focus, and leaves it with Tab.
    Uso &digita(const QString &campo, const QString &texto);
    // The same without leaving it.
    Uso &tecla(const QString &campo, const QString &texto);
    Uso &clica(const QString &botao);
    // Ticks a check box, or takes the tick back.
    Uso &marca(const QString &campo);
    // Chooses the entry of a combo by its text.
    Uso &escolhe(const QString &campo, const QString &texto);

    Field &campo(const QString &nome) const;
    QString texto(const QString &campo) const { return this->campo(campo).text(); }
    // Name of the field or button that has the focus.
    QString foco() const;
    template <class T = QWidget> T &janela() const { return static_cast<T &>(*m_window); }

private:
    std::shared_ptr<FocusGuard> m_guard;
    std::shared_ptr<QWidget> m_window;
};
