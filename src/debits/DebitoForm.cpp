#include "DebitoForm.h"

#include "app/navegacao.h"
#include "campos_debito.h"
#include "debitos.h"
#include "formas_debito.h"
#include "framework/forms/criticas.h"
#include "framework/registros.h"
#include "periodos_debito.h"

namespace {

bool ofCompany(const Row &) { return gDeclaracao.pessoaJuridica(); }
PartesPeriodo parts(const Row &d) { return PartesDoPeriodo(d.text("In_Periodicidade")); }
bool hasYear(const Row &d) { return !SemCodigo<"In_Ano_Apuracao">(d); }
bool quarterly(const Row &d) { return parts(d).trimestre; }
bool notQuarterly(const Row &d) { return !quarterly(d); }
bool controlled(const Row &d) { return d.flag("In_Controle_Processo"); }
bool byNotice(const Row &d) { return d.text("In_Grupo_Tributo") != u"13" || !controlled(d); }
bool ofProperty(const Row &d) { return ExigeImovel(d.text("In_Grupo_Tributo"), d.text("Co_Receita")) != Ausente; }

// Fields that a debit has under a condition. Without it they are emptied and closed, or do not appear at all.
struct Condicao {
    const char *coluna;
    bool (*vale)(const Row &);
    bool (*aparece)(const Row &) = nullptr;
};
constexpr Condicao condicoes[] = {
    {"In_Debito_Sucedida", ofCompany, ofCompany},
    {"In_Ano_Apuracao", [](const Row &d) { return !Vazio<"In_Periodicidade">(d); }},
    {"In_Trimestre_Apuracao", [](const Row &d) { return quarterly(d) && hasYear(d); }, quarterly},
    {"In_Mes_Apuracao", [](const Row &d) { return parts(d).mes && hasYear(d); }, notQuarterly},
    {"In_Dia_Apuracao", [](const Row &d) { return parts(d).dia && !SemCodigo<"In_Mes_Apuracao">(d); }},
    {"Nu_Processo", controlled, [](const Row &d) { return d.text("In_Grupo_Tributo") != u"13" || controlled(d); }},
    {"Nu_AI_NL", byNotice, byNotice},
    {"Nu_Imovel", ofProperty, ofProperty},
    {"Nu_Matricula_CEI", [](const Row &d) { return ExigeMatriculaCEI(d) != Ausente; }},
};

} // namespace

DebitoForm::DebitoForm(QWidget *parent)
    : GradeDetalhe(ListaDebito(gGrupoTributo), parent), m_grupo(gGrupoTributo)
{
    const bool company = gDeclaracao.pessoaJuridica();
    grade().setObjectName(u"TDBGInfDebito"_s);
    // The development has the root of the taxpayer's CNPJ.
    if (m_grupo == u"15")
        campo<MaskField>(u"tdbmNu_CNPJ"_s).setMask(MascaraCnpjEstabelecimento(gDeclaracao.Nu_CPF_CNPJ.left(8)));

    // Codes that the taxpayer may owe: '1' companies, '2' persons, '3' both
    QString payable;
    if (m_grupo == u"13" || m_grupo == u"14")
        payable = company ? u"In_PJ_PF IN ('3', '1')"_s : u"In_PJ_PF IN ('3', '2')"_s;
    else if (m_grupo == u"03" && !company)
        payable = u"In_PJ_PF <> '1'"_s;
    carregaCombo(combo("cboCo_Receita"), OpcoesReceitasTributo(m_grupo, payable));
    combo("cboIn_Trimestre_Apuracao").setEmptyCode(u"0"_s);
    combo("cboIn_Mes_Apuracao").setEmptyCode(u"00"_s);
    combo("cboIn_Dia_Apuracao").setEmptyCode(u"00"_s);

    aoDigitar(u"cboCo_Receita"_s, [this] { SelecionaReceitaDebito(); });
    aoDigitar(u"cboIn_Ano_Apuracao"_s, [this] { SelecionaAnoDebito(); });
    aoDigitar(u"cboIn_Mes_Apuracao"_s, [this] { SelecionaMesDebito(); });
    if (campoDaColuna("In_Debito_Sucedida"))
        aoDigitar(u"ChkIn_Debito_Sucedida"_s, [this] {
            // The number of the succeeded company is typed.
            const bool succeeded = daCredito.value("In_Debito_Sucedida").toBool();
            daCredito.setValue("Nu_CNPJ", succeeded ? QString() : gDeclaracao.Nu_CPF_CNPJ.texto());
        });
    if (m_grupo == u"13")
        aoDigitar(u"chkIn_Controle_Processo"_s, [this] {
            daCredito.setValue("Da_Ciencia_AI_NL", QString());
            daCredito.setValue("Da_Vencimento_AI_NL", QString());
        });
    for (const Field *field : campos())
        if (!field->column().startsWith("Va_"))
            aoDigitar(field->objectName(), [this] { ajustaCampos(); });
    mostraLinha();
}

Field *DebitoForm::campoDaColuna(const char *coluna) const
{
    for (Field *field : campos())
        if (field->column() == coluna)
            return field;
    return nullptr;
}

void DebitoForm::prepara()
{
    if (estado() == Incluir) {
        if (m_grupo == u"13")
            daCredito.setValue("In_Controle_Processo", 1);
        if (m_grupo != u"15")
            daCredito.setValue("Nu_CNPJ", gDeclaracao.Nu_CPF_CNPJ.texto());
        SelecionaReceitaDebito();
    }
    ajustaCampos();
}

void DebitoForm::SelecionaReceitaDebito()
{
    const QString code = daCredito.value("Co_Receita").toString();
    daCredito.setValue("In_Periodicidade", RetornaPeriodicidade(m_grupo, code));
    carregaCombo(combo("cboIn_Ano_Apuracao"), OpcoesAno(m_grupo, code));
    combo("cboIn_Ano_Apuracao").setValue(QVariant());
    mostraPeriodicidade();
    SelecionaAnoDebito();
}

void DebitoForm::SelecionaAnoDebito()
{
    carregaCombo(combo("cboIn_Mes_Apuracao"), OpcoesMes(m_grupo, daCredito.value("In_Periodicidade").toString(),
                                                        daCredito.value("In_Ano_Apuracao").toString()));
    for (const char *part : {"cboIn_Trimestre_Apuracao", "cboIn_Mes_Apuracao"})
        combo(part).setValue(QVariant());
    SelecionaMesDebito();
}

void DebitoForm::SelecionaMesDebito()
{
    carregaCombo(combo("cboIn_Dia_Apuracao"), OpcoesDia(daCredito.value("In_Periodicidade").toString(),
        daCredito.value("In_Ano_Apuracao").toString(), daCredito.value("In_Mes_Apuracao").toString()));
    combo("cboIn_Dia_Apuracao").setValue(QVariant());
}

// Names the periodicity and the parts of the period by it.
void DebitoForm::mostraPeriodicidade()
{
    static const QHash<QString, QString> parts = {{u"B"_s, u"Bimestre"_s}, {u"U"_s, u"Quadrimestre"_s},
                                                  {u"E"_s, u"Semestre"_s}, {u"S"_s, u"Semana"_s},
                                                  {u"Q"_s, u"Quinzena"_s}, {u"X"_s, u"Decêndio"_s}};
    const QString periodicity = daCredito.rows().text("In_Periodicidade");
    const bool ofYear = PartesDoPeriodo(periodicity).trimestre;
    combo("cboIn_Trimestre_Apuracao").setLabel(ofYear ? parts.value(periodicity, u"Trimestre"_s) : QString());
    combo("cboIn_Dia_Apuracao").setLabel(ofYear ? u"Dia"_s : parts.value(periodicity, u"Dia"_s));
    carregaCombo(combo("cboIn_Trimestre_Apuracao"), OpcoesTrimestre(periodicity));
}

void DebitoForm::ajustaCampos()
{
    const Row &debit = daCredito.rows();
    abreGrupo(u"CPO1"_s, estado() != Grade);
    abreGrupo(u"CPO4"_s, estado() == Incluir);
    for (const Condicao &condition : condicoes) {
        Field *field = campoDaColuna(condition.coluna);
        if (!field)
            continue;
        if (condition.aparece)
            field->setVisible(condition.aparece(debit));
        if (field->isEditable() && !condition.vale(debit)) {
            if (!field->isEmpty())
                field->setValue(QVariant());
            field->setEditable(false);
        }
    }
    if (estado() == Incluir && (m_grupo == u"13" || m_grupo == u"14"))
        abreEtapas();
}

// An assessment is entered in steps: what it is known by, its dates, and then the rest.
void DebitoForm::abreEtapas()
{
    QByteArrayList identifiers = {"Nu_AI_NL"}, dates = {"Da_Ciencia_AI_NL", "Da_Vencimento_AI_NL"};
    if (m_grupo == u"13")
        identifiers += {"In_Controle_Processo", "Nu_Processo"};
    const Row &debit = daCredito.rows();
    const qsizetype process = m_grupo == u"13" ? debit.text("Nu_Processo").size() : 0;
    const bool identified = debit.text("Nu_AI_NL").size() == 19 || process == 15 || process == 17;
    if (identified)
        buscaDatasNotificacao();
    const bool dated = identified && debit.text(dates[0]).size() == 8 && debit.text(dates[1]).size() == 8;
    for (Field *field : campos())
        if (!identifiers.contains(field->column()) && !(dates.contains(field->column()) ? identified : dated))
            field->setEditable(false);
}

void DebitoForm::buscaDatasNotificacao()
{
    const Row &debit = daCredito.rows();
    if (!debit.text("Da_Ciencia_AI_NL").isEmpty() || !debit.text("Da_Vencimento_AI_NL").isEmpty())
        return;
    const QByteArray key = debit.text("Nu_AI_NL").isEmpty() ? "Nu_Processo" : "Nu_AI_NL";
    Query earlier(u"SELECT Da_Ciencia_AI_NL, Da_Vencimento_AI_NL FROM DEBITO "
                  "WHERE Id_Declaracao = ? AND In_Grupo_Tributo = ? AND %1 = ? LIMIT 1"_s.arg(QString::fromLatin1(key)),
                  {gDeclaracao.Id_Declaracao, m_grupo, debit.text(key)});
    if (!earlier.next())
        return;
    daCredito.setValue("Da_Ciencia_AI_NL", earlier.value(0));
    daCredito.setValue("Da_Vencimento_AI_NL", earlier.value(1));
}

void DebitoForm::deriva()
{
    if (estado() != Incluir)
        return;
    daCredito.setValue("No_Pa", MontaDescricaoPeriodo(daCredito.rows()));
    if (m_grupo == u"13")
        daCredito.setValue("Nu_Processo_Captado", daCredito.value("Nu_Processo"));
}

void DebitoForm::recalcula()
{
    if (estado() == Grade)
        return DebitoExcluido();
    estado() == Incluir ? DebitoIncluido(daCredito.rows().lastModified()) : DebitoAlterado();
}

void DebitoForm::mostraLinha()
{
    const Recordset &rows = daCredito.rows();
    mostraPeriodicidade();
    carregaCombo(combo("cboIn_Ano_Apuracao"), OpcoesCombo(u"CB_ANO"_s));
    carregaCombo(combo("cboIn_Mes_Apuracao"), OpcoesCombo(u"CB_PAMES"_s));
    carregaCombo(combo("cboIn_Dia_Apuracao"),
                 OpcoesDia(rows.text("In_Periodicidade"), rows.text("In_Ano_Apuracao"), rows.text("In_Mes_Apuracao")));
    ajustaCampos();
    RenomeiaNoArvoreFicha(m_grupo, rows.isEmpty() ? QString() : rows.text("Co_Receita") + u'-' + rows.text("No_Pa"));
}
