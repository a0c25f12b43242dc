#pragma once
#include "comandos.h"
#include "navegacao.h"

#include <QDeadlineTimer>
#include <QMainWindow>

class FichaForm;
class Navegador;
class QLabel;
class QScrollArea;
class QStackedWidget;

// The main window: menus, toolbar, and of the open document its header, the navigation and the form of one ficha.
class MDIZUNKELTA : public QMainWindow {
    Q_OBJECT
public:
    explicit MDIZUNKELTA(const Programa &programa);
    ~MDIZUNKELTA() override;

    // Opens a document at a place, or where it begins when it lacks that. No document, or one that is gone, leads to
    // the first page.
    void ExibeDocumentoAberto(const LugarNoDocumento &lugar);
    // Where the user is, and the way to another place of the open document. False when it lacks that, or the open ficha
    // keeps the focus.
    LugarNoDocumento lugar() const;
    bool vaiPara(const LugarNoDocumento &lugar);
    // Opens the ficha of an item in the place of the open one; false when that keeps the focus.
    bool AbreFicha(const ItemNavegacao &item);
    // Closes everything but the open form while a row is edited there.
    void HabilitaNavegacao(bool livre);
    FichaForm *formAberto() const { return m_form; }

protected:
    void closeEvent(QCloseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    enum class Edicao { Nenhuma, Documento, Menu };     // no document, one open for editing, a command running

    void criaMenus();
    void criaPaginas();
    QAction *acao(const char *nome) const;
    const ItemNavegacao *acha(const QString &ficha, const QString &periodo) const;
    const Comando *comando(const QString &nome) const;
    void executa(const QString &nome);
    bool guardaFicha();
    void fechaForm();
    void mostra(QWidget *conteudo);
    void comecaFicha();
    void AtualizaMenus();
    void mostraCabecalho();
    void anotaAlteracoes();
    void mostraAjuda();
    void trocaFoco();

    Programa m_programa;
    Edicao m_edicao = Edicao::Nenhuma;
    bool m_livre = true;
    int m_documentos = 0;
    qint64 m_gravadas = 0;      // rows written until the open ficha was ready
    QDeadlineTimer m_proximaNota;       // until then changes wait to be noted
    QList<BotaoNavegacao> m_botoes;
    ItemNavegacao m_item;
    FichaForm *m_form = nullptr;

    QStackedWidget *m_paginas;
    Navegador *m_navegador;
    QScrollArea *m_area;
    QLabel *m_nome, *m_identificacao, *m_verificacao, *m_dica;
};
