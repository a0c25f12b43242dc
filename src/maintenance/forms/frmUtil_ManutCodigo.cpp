#include "frmUtil_ManutCodigo.h"

#include "framework/forms/FichaForm.h"
#include "framework/mensagens.h"
#include "maintenance/codigos_receita.h"
#include "platform/forms/FocusGuard.h"
#include "platform/forms/Grid.h"

#include <QListWidget>

namespace {

Falha criticaDenominacao(const Field &campo, const FichaForm &)
{
    return {.codigo = ErroDenominacao(campo.text())};
}

constexpr char codigo[] = "tdbmCoRec", variacao[] = "TDBMVar", periodicidade[] = "cmbPeriodicidade",
    denominacao[] = "TDBTNoCodRec";

} // namespace

// The codes of one group: the list, the fields of the current one and the buttons.
class frmUtil_ManutCodigo::Codigos : public FichaForm {
public:
    explicit Codigos(QWidget *parent) : FichaForm(parent)
    {
        m_conteudo->setContentsMargins(0, 0, 0, 0);
        liga({u"TRIBUTO"_s, u"In_Grupo_Tributo = ?"_s, {m_grupo}, u"Co_Receita"_s});
        monta({{.nome = "PicIncAltTab", .campos = {
            Campo{codigo, Mascara, "", "Cód. da Receita", "9999"}.emGrupo(Grupo::Chave),
            Campo{variacao, Mascara, "", "Variação:", "99"}.emGrupo(Grupo::Chave),
            {periodicidade, Combo, "In_Periodicidade", "Periodicidade", "", "CB_PERIODICIDADE1"},
            Campo{denominacao, Livre, "No_Receita", "Denominação"}
                .quando(Um<"In_VSC", "1">).conferido(criticaDenominacao)}}});
        for (const char *nome : {codigo, variacao})
            campo(QLatin1String(nome)).leaving = [this] { return confereCodigo(); };

        m_incluir = botao("cmdIncluir", u"&Incluir"_s, [this] { incluir(); });
        m_alterar = botao("cmdAlterar", u"A&lterar"_s, [this] { alterar(); });
        m_excluir = botao("cmdExcluir", u"E&xcluir"_s, [this] { excluir(); });
        m_ok = botao("cmdOk", u"&Ok"_s, [this] { ok(); });
        m_navega = barra("panInclAltExc", {m_incluir, m_alterar, m_excluir});
        m_confirma = barra("pancmdOkCancel", {m_ok, botao("cmdCancelar", u"&Cancelar"_s, [this] { cancelar(); })});
        for (QPushButton *button : {m_incluir, m_alterar, m_excluir})
            button->setAutoDefault(false);

        m_grade = new Grid(this);
        m_grade->setObjectName(u"TDBGTabCoReceita"_s);
        QHash<QString, QString> periodos;
        for (const Opcao &opcao : OpcoesCombo(u"CB_PERIODICIDADE1"_s))
            periodos[opcao.codigo] = opcao.texto;
        m_grade->setColumns({
            {"Co_Receita", u"Código da Receita"_s, [](const QVariant &v) { return v.toString().left(4); }},
            {"Co_Receita", u"Variação"_s, [](const QVariant &v) { return v.toString().trimmed().mid(4); }},
            {"In_Periodicidade", u"Periodicidade"_s, [periodos](const QVariant &v) { return periodos[v.toString()]; }},
            {"No_Receita", u"Denominação"_s}});
        m_grade->setData(&m_dados);
        m_conteudo->addWidget(m_grade, 1);
        connect(&m_dados, &DataControl::rowChanged, this, [this] {
            if (estado() == Grade)
                mostraLinha();
        });
        edita(Grade);
    }

    void mostraGrupo(const QString &grupo)
    {
        m_grupo = grupo;
        liga({u"TRIBUTO"_s, u"In_Grupo_Tributo = ?"_s, {m_grupo}, u"Co_Receita"_s});
        findChild<QLabel *>(u"lblTituloForm"_s)->setText(
            RetornaCampo(u"TRIBUTO_GRUPO"_s, u"No_Grupo_Tributo"_s, u"In_Grupo_Tributo = ?"_s, {grupo}));
        mostraLinha();
    }
    void comeca() override { m_grade->view()->setFocus(); }

    void cancelar()
    {
        m_dados.cancelUpdate();
        edita(Grade);
    }

private:
    QString digitado(const char *nome) const { return campo(QLatin1String(nome)).value().toString().trimmed(); }

    void mostraLinha()
    {
        const Recordset &row = m_dados.rows();
        const QString receita = row.atRow() ? row.text("Co_Receita") : QString();
        campo(QLatin1String(codigo)).setValue(receita.left(4));
        campo(QLatin1String(variacao)).setValue(receita.mid(4));
        const QString permite = row.atRow() ? row.text("In_VSC") : QString();
        m_alterar->setEnabled(permite == u"1" || permite == u"2");
        m_excluir->setEnabled(permite == u"1");
    }

    void edita(Estado estado)
    {
        mudaEstado(estado);
        abreGrupo(Grupo::Linha, estado != Grade);
        abreGrupo(Grupo::Chave, estado == Incluir);
        aplica();
        m_navega->setVisible(estado == Grade);
        m_confirma->setVisible(estado != Grade);
        m_grade->setEnabled(estado == Grade);
        m_ok->setDefault(estado != Grade);
        if (estado == Grade) {
            mostraLinha();
            comeca();
        }
    }

    void incluir()
    {
        m_dados.addNew();
        m_dados.setValue("In_Grupo_Tributo", m_grupo);
        m_dados.setValue("In_VSC", u"1"_s);
        edita(Incluir);
        for (const char *nome : {variacao, codigo})
            campo(QLatin1String(nome)).setValue(QVariant());
        foca(QLatin1String(codigo));
    }

    void alterar()
    {
        m_dados.edit();
        edita(Alterar);
        foca(QLatin1String(periodicidade));
    }

    bool confereCodigo()
    {
        if (estado() != Incluir || digitado(codigo).isEmpty())
            return true;
        const QString erro = ErroCodigoReceita(digitado(codigo), digitado(variacao), m_grupo);
        if (erro.isEmpty())
            return true;
        MostraMensagem(erro);
        foca(QLatin1String(erro == u"0991009" || erro == u"0850130" ? variacao : codigo));
        return false;
    }

    bool conferePreenchidos()
    {
        static constexpr std::pair<const char *, const char *> nomes[] = {
            {codigo, "Código de Receita"}, {variacao, "Variação"}, {periodicidade, "Periodicidade"},
            {denominacao, "Denominação"}};
        for (const auto &[nome, texto] : nomes)
            if (campo(QLatin1String(nome)).isEmpty()) {
                MessageBox::show(QString::fromUtf8(texto) + u" ausente"_s, MessageBox::Error);
                foca(QLatin1String(nome));
                return false;
            }
        if (const QString erro = ErroNaoCompensavel(digitado(codigo), m_grupo); !erro.isEmpty()) {
            MostraMensagem(erro);
            foca(QLatin1String(codigo));
            return false;
        }
        return true;
    }

    void ok()
    {
        if (!FocusGuard::commit())
            return;
        const Recordset &row = m_dados.rows();
        const bool nova = estado() == Incluir, propria = row.text("In_VSC") == u"1";
        if (propria && (!confereCodigo() || !conferePreenchidos()))
            return;
        const QString antes = nova ? QString() : row.valueAt(row.position(), "In_Periodicidade").toString();
        const bool outra = antes != row.text("In_Periodicidade");
        if (!propria && !outra)
            return cancelar();
        const QString efeito = nova || !outra ? QString()
            : EfeitoNovaPeriodicidade(row.text("Co_Receita"), m_grupo, antes);
        // An Enter too many must not make the debits of others wrong.
        const int botoes = MessageBox::QuestionYesNo | (efeito.isEmpty() ? 0 : MessageBox::SecondDefault);
        if (!nova && MostraMensagem(propria ? u"0850090"_s : u"0850080"_s, botoes, {efeito}) != MessageBox::Yes)
            return cancelar();
        if (propria) {
            m_dados.setValue("Co_Grupo_Tributo", RetornaGrupoTributo(m_grupo));
            m_dados.setValue("Co_Receita", digitado(codigo) + digitado(variacao));
            m_dados.setValue("In_PJ_PF", m_grupo == u"06" ? u"3"_s : m_grupo == u"01" ? u"2"_s : u"1"_s);
            m_dados.setValue("In_Parcelamento", u"1"_s);
        }
        Transaction transaction;
        if (!propria)
            gBancoDados.execute(u"INSERT OR REPLACE INTO PERIODICIDADE_ALTERADA VALUES (?, ?)"_s,
                                {row.text("Co_Receita"), row.text("In_Periodicidade")});
        m_dados.update();
        transaction.commit();
        m_dados.moveTo(row.positionOf(row.lastModified()));
        if (nova)
            MostraMensagem(u"0850070"_s, MessageBox::Information);
        edita(Grade);
    }

    void excluir()
    {
        if (ReceitaEmUso(m_dados.rows().text("Co_Receita")))
            MessageBox::show(u"Exclusão não permitida.\nJá consta Crédito/Débito com este código em pelo menos um "
                             "documento."_s, MessageBox::Error);
        else if (MostraMensagem(u"0850110"_s, MessageBox::QuestionYesNo) == MessageBox::Yes)
            m_dados.remove();
        edita(Grade);
    }

    QString m_grupo = u"01"_s;
    Grid *m_grade;
    QWidget *m_navega, *m_confirma;
    QPushButton *m_incluir, *m_alterar, *m_excluir, *m_ok;
};

frmUtil_ManutCodigo::frmUtil_ManutCodigo(QWidget *parent)
    : Dialogo(u"TABELA DE CÓDIGOS DE RECEITA"_s, parent), trvGrTrib(new QListWidget(this)),
      m_codigos(new Codigos(this))
{
    trvGrTrib->setObjectName(u"trvGrTrib"_s);
    auto *parts = new QHBoxLayout;
    parts->setSpacing(16);
    parts->addWidget(trvGrTrib);
    parts->addWidget(m_codigos, 1);
    m_conteudo->addLayout(parts);
    botao("cmdSair", u"Sai&r"_s, [this] { accept(); })->setAutoDefault(false);
    botaoAjuda();
    tamanho(1240, 640);

    for (const Opcao &grupo : OpcoesCombo(u"TRIBUTO_GRUPO"_s)) {
        auto *item = new QListWidgetItem(grupo.texto, trvGrTrib);
        item->setData(Qt::UserRole, grupo.codigo);
    }
    trvGrTrib->setFixedWidth(trvGrTrib->sizeHintForColumn(0) + 40);
    connect(trvGrTrib, &QListWidget::currentItemChanged, this, [this](const QListWidgetItem *item) {
        Executa([&] { m_codigos->mostraGrupo(item->data(Qt::UserRole).toString()); });
    });
    connect(m_codigos, &FichaForm::navegacao, this, [this](bool livre) {
        trvGrTrib->setEnabled(livre);
        findChild<QPushButton *>(u"cmdSair"_s)->setEnabled(livre);
    });
    trvGrTrib->setCurrentRow(0);
}

void frmUtil_ManutCodigo::showEvent(QShowEvent *event)
{
    Dialogo::showEvent(event);
    m_codigos->comeca();
    QTimer::singleShot(0, this, [] { MostraMensagem(u"0850010"_s, MessageBox::Information); });
}

void frmUtil_ManutCodigo::reject()
{
    if (m_codigos->estado() == FichaForm::Grade)
        Dialogo::reject();
    else if (m_codigos->desiste())
        Executa([this] { m_codigos->cancelar(); });
}
