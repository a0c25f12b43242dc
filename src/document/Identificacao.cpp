#include "Identificacao.h"

#include "app/programa.h"
#include "entry/condicoes.h"
#include "entry/regras_beneficiario.h"
#include "framework/dicionario.h"
#include "framework/forms/criticas.h"
#include "framework/identificadores.h"
#include "framework/periodos.h"
#include "framework/registros.h"

#include <QLabel>
#include <QVBoxLayout>

namespace {

// Some fichas of an IPI credit hold the periods up to the transmission. An earlier one must leave no row behind.
Falha encurtaPeriodoIPI(const QString &data)
{
    const QString last = TermosRessarcimentoIPI(data).ultimo;
    if (gDeclaracao.Co_Tipo_Credito != "01" || gDeclaracao.acaoJudicial() || last >= TermosRessarcimentoIPI().ultimo)
        return {};
    static constexpr struct { const char *ficha, *fim; } lists[] = {
        {"021", ""}, {"022", "_Escrituracao_CP_Apos"}, {"023", "_Escrituracao"}};
    for (const auto &[ficha, fim] : lists)
        for (Query row(u"SELECT In_Ano%1 || In_Mes%1 || In_Decendio%1 FROM %2 WHERE Id_Declaracao = ?"_s
                           .arg(QLatin1String(fim), RetornaTabelaFicha(QLatin1String(ficha))),
                       {gDeclaracao.Id_Declaracao}); row.next();)
            if (ClassificaPeriodo(row.value(0).toString()) > ClassificaPeriodo(last))
                return {.codigo = u"0005016"_s, .valores = {DescrevePeriodo(last)}};
    return {};
}

Falha transmissao(const Field &campo, const FichaForm &form)
{
    const QString date = campo.value().toString();
    if (ValidaData(date) && (Anterior(date, gDeclaracao.Da_Criacao_Declaracao) || Posterior(date, gDataMaxima)))
        return {.codigo = u"0010120"_s};
    if (const Falha failure = Critica_Data(date); !failure.codigo.isEmpty())
        return failure;
    const bool rectifies = !gDeclaracao.cancelamento() && form.campo(u"chkIn_Retificadora"_s).value().toBool();
    return rectifies ? Falha() : encurtaPeriodoIPI(date);
}

Falha documento(const Field &campo, const FichaForm &)
{
    const QString number = campo.value().toString();
    const Falha failure = Critica_Numero_Documento(number, gDeclaracao.cancelamento() ? "0010183" : "0010180");
    return failure.codigo.isEmpty() && !gDeclaracao.cancelamento() ? encurtaPeriodoIPI(DataNumeroDocumento(number))
                                                                   : failure;
}

Falha nascimento(const Field &campo, const FichaForm &)
{
    const QString date = campo.value().toString();
    const Falha failure = Critica_Data_Nascimento(date);
    return failure.codigo.isEmpty() && MenorSemRepresentante(date)
        ? Falha{.codigo = u"0010095"_s, .estilo = MessageBox::Information} : failure;
}

// The account to which a request is paid.
Painel conta(const char *nome, const char *titulo, const std::array<const char *, 5> &colunas)
{
    return {nome, titulo, {
        {"cboIn_Tipo_Conta", Combo, colunas[0], "Tipo de Conta", "", "CB_TIPO_CONTA"},
        {"TDBMNu_Banco_Titular", Mascara, colunas[1], "Banco", "000"},
        {"TDBMNu_Agencia_Titular", Mascara, colunas[2], "Agência", "0000"},
        {"TDBMNu_CC_Titular", Mascara, colunas[3], "Nº da Conta", "9999999999"},
        {"TDBTNu_DV_CC_Titular", Livre, colunas[4], "DV"}}};
}
const Campo percentual = Campo{"TDBPerCabivel", Valor, "Va_Percentual_Cabivel", "Percentual Cabível"}.comLargura(8);

constexpr char alegacao[] =
    "O crédito, perfeitamente identificado no presente documento eletrônico, tem como fundamento a alegação de "
    "inconstitucionalidade de lei que: 1) não tenha sido declarada inconstitucional pelo Supremo Tribunal Federal em "
    "ação direta de inconstitucionalidade ou em ação declaratória de constitucionalidade; 2) não tenha tido sua "
    "execução suspensa pelo Senado Federal; 3) não tenha sido julgada inconstitucional em sentença judicial transitada "
    "em julgado a favor do contribuinte; 4) não tenha sido objeto de súmula vinculante aprovada pelo Supremo Tribunal "
    "Federal nos termos do art. 103-A da Constituição Federal?";

} // namespace

frmDadIniciais::frmDadIniciais(QWidget *parent) : FichaForm(parent)
{
    mostraTitulo();
    liga(LinhasDoDocumento(u"DECLARACAO"_s));
    montaContribuinte();
    montaDocumento();
    if (!gDeclaracao.cancelamento() && !gDeclaracao.acaoJudicial())
        montaAlegacao();
    montaConta();
    m_conteudo->addStretch();
    // The main window shows the name above the fichas.
    connect(&campo(u"TDBTNo_TitularPF"_s), &Field::edited, this, [this] {
        gDeclaracao.No_Nome_Empresarial = campo(u"TDBTNo_TitularPF"_s).text();
        emit documentoMudou();
    });
}

void frmDadIniciais::montaContribuinte()
{
    const bool company = gDeclaracao.pessoaJuridica();
    std::vector<Campo> fields = {Campo{"TDBTNo_TitularPF", Livre, "No_Nome_Empresarial",
                                       company ? "Nome Empresarial" : "Nome", company ? "115" : "60"}
                                     .comLargura(company ? 72 : 60)};
    if (!company)
        fields.push_back(Campo{"TDBDataNascimento", Data, "Da_Nascimento", "Data de Nascimento"}
                             .conferido(nascimento));
    monta({{"fraContribuinte", "Contribuinte", fields}});
    if (company)
        monta({{"Picture2", "", {
            Campo{"DBCombo4", Combo, "Co_Qualificacao", "Qualificação do Contribuinte", "", "CB_QUALIFICACAO"}
                .fechado(),
            Campo{"chkIn_PJ_Liquidacao_Voluntaria", Marca, "In_PJ_Liquidacao_Voluntaria",
                  "Pessoa Jurídica Extinta por Liquidação Voluntária"}.fechado(),
        }, "fraContribuinte"}});
}

void frmDadIniciais::montaDocumento()
{
    monta({{"fraDocumento", "Documento", {
        Campo{"DBCombo1", Combo, "Co_Tipo_Documento", "Tipo de Documento"}.fechado(),
        Campo{"DBCombo2", Combo, "Co_Tipo_Credito", "Tipo de Crédito"}.fechado(),
        Campo{"DBCombo3", Combo, "Co_Oriundo_Acao_Judicial", "Crédito Oriundo de Ação Judicial", "",
              "CB_ORIUNDO_ACAO_JUDICIAL"}.fechado(),
        Campo{"TDBMask3", Mascara, "Nu_Sequencial", "Sequencial", "999"}.fechado(),
        Campo{"TDBMask2", Data, "Da_Criacao_Declaracao", "Data de Criação"}.fechado(),
        Campo{"TDBMDa_Verificacao_Declaracao", Data, "Da_Verificacao_Declaracao", "Data da Verificação"}.fechado(),
        Campo{"TDBMDa_Transmissao_Declaracao", Data, "Da_Transmissao_Declaracao", "Data de Transmissão"}
            .conferido(transmissao),
    }}});
    // These do not change any more, and need no room for other choices.
    const auto shows = [this](const QString &name, const QString &code, const QString &text) {
        auto &combo = campo<ComboField>(name);
        carregaCombo(combo, {{code, text}});
        combo.fitOptions();
    };
    const QString type = gDeclaracao.Co_Tipo_Documento, credit = gDeclaracao.Co_Tipo_Credito;
    shows(u"DBCombo1"_s, type, RetornaDescricaoTipoDocumento(type));
    shows(u"DBCombo2"_s, credit, RetornaDescricaoTipoCredito(credit, gDeclaracao.In_IPI_Residual == "1"));
    if (gDeclaracao.cancelamento())
        monta({{"PicCancelamento", "", {
            Campo{"TDBMNu_Kelta_Retificado(1)", Mascara, "Nu_KELTA_Retificado", "Nº do ZUN/KELTA a Cancelar",
                  MascaraDocumento}.conferido(documento),
        }, "fraDocumento"}});
    else
        monta({{"PicRetificadora", "", {
            {"chkIn_Retificadora", Marca, "In_Retificadora", "ZUN/KELTA Retificador"},
            Campo{"TDBMNu_Kelta_Retificado(0)", Mascara, "Nu_KELTA_Retificado", "Nº do ZUN/KELTA Retificado",
                  MascaraDocumento}.conferido(documento).quando(Marcado<"In_Retificadora">),
        }, "fraDocumento"}});
}

void frmDadIniciais::montaAlegacao()
{
    const char frame[] = "fraCo_Alegacao_Inconstitucionalidade";
    monta({{frame, "Fundamento do Crédito"}});
    auto *question = new QLabel(QString::fromUtf8(alegacao), this);
    question->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    question->setWordWrap(true);
    painel(QString::fromLatin1(frame)).layout()->addWidget(question);
    monta({{"fraResposta", "", {{"cboCo_Alegacao_Inconstitucionalidade", Combo, "Co_Alegacao_Inconstitucionalidade",
                                 "Resposta", "", "CB_SIM_NAO"}}, frame}});
}

// Only who asks for money names an account, unless others receive it in his place.
void frmDadIniciais::montaConta()
{
    const QString type = gDeclaracao.Co_Tipo_Documento;
    const bool company = gDeclaracao.pessoaJuridica();
    const bool paid = type == u"02" || type == u"04" || (company && type == u"01");
    const bool byOthers = company ? gDeclaracao.In_PJ_Liquidacao_Voluntaria == "1"
                                  : gCredito.In_Situacao_Especial_Titular == "1";
    if (!paid || byOthers)
        return;
    Painel account = conta("FraBancarios", "Dados Bancários do Titular do Crédito",
        {"In_Tipo_Conta", "Nu_Banco_Titular", "Nu_Agencia_Titular", "Nu_CC_Titular", "NU_DV_CC_TITULAR"});
    if (!company && gCredito.In_Outros_Beneficiarios == "1")
        account.campos.push_back(percentual);
    monta({account});
}

bool frmDadIniciais::guarda()
{
    if (!FichaForm::guarda())
        return false;
    Query row(u"SELECT * FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    if (row.next())
        CarregaRegistroDeclaracao(row);
    return true;
}

constexpr auto empresaBeneficiaria = Um<"Co_Tipo_Contribuinte", "01">;

static void ajustaNumero(Field &field, const Row &row)
{
    dynamic_cast<MaskField &>(field).setMask(
        QString::fromLatin1(empresaBeneficiaria(row) ? MascaraCNPJ : MascaraCPF));
}

static ListaDetalhe beneficiarios()
{
    const bool company = gFicha == u"002A";
    Painel who = {"fraCad", "", {
        Campo{"TDBMNu_CPF_CNPJ", Mascara, "Nu_CPFCNPJ_Beneficiario", company ? "CNPJ/CPF" : "CPF", MascaraCPF}
            .ajustado(ajustaNumero),
        {"TDBTNo_Beneficiario", Livre, "No_Beneficiario", "Nome do Beneficiário"},
        Campo{company ? "TDBDT_NascimentoPJ" : "TDBDT_NascimentoPF", Data, "Da_Nascimento_Beneficiario",
              "Data de Nascimento"}.conferido(DoValor<Critica_Data_Nascimento>).quando(Nao<empresaBeneficiaria>)}};
    if (company)
        who.campos.insert(who.campos.begin(), Campo{"cboCo_Tipo_Contribuinte", Combo, "Co_Tipo_Contribuinte",
            "Beneficiário", "", "CB_TIPO_CONTRIBUINTE", "Co_Tipo_Contribuinte IN ('01', '02')"}.comecaCom(Fixo<"01">));
    Painel account = conta("FraBanco", "", {"In_Tipo_Conta", "Nu_Banco_Beneficiario", "Nu_Agencia_Beneficiario",
                                            "Nu_CC_Beneficiario", "Nu_DV_CC_Beneficiario"});
    account.campos.push_back(percentual);
    ListaDetalhe list = {.paineis = {who, account}, .totais = {"Va_Percentual_Cabivel"}, .ordem = "N",
                         .primeiro = company ? "Co_Tipo_Contribuinte" : "Nu_CPFCNPJ_Beneficiario"};
    if (!company)       // a person's credit goes to persons only
        list.deriva = [](GradeDetalhe &form) { form.poe("Co_Tipo_Contribuinte", u"02"_s); };
    return list;
}

ListaBeneficiarios::ListaBeneficiarios(QWidget *parent) : GradeDetalhe(beneficiarios(), parent) {}

bool ListaBeneficiarios::aceita()
{
    const Row &row = m_dados.rows();
    return std::ranges::all_of(RegrasBeneficiario(gFicha, row, Digitando),
                               [&](Regras regras) { return passa(regras, row); });
}

static Painel contato(const char *dentro, const std::array<const char *, 6> &colunas)
{
    return {"", "", {
        {colunas[0], Mascara, colunas[0], "DDD", "999"},
        {colunas[1], Mascara, colunas[1], "Telefone", "999999999"},
        {colunas[2], Mascara, colunas[2], "Ramal", "99999"},
        {colunas[3], Mascara, colunas[3], "DDD", "999"},
        {colunas[4], Mascara, colunas[4], "Fax", "999999999"},
        {colunas[5], Correio, colunas[5], "Correio Eletrônico"}}, dentro};
}

frmDadResponsavelPJ::frmDadResponsavelPJ(QWidget *parent) : FichaForm(parent)
{
    mostraTitulo();
    liga(LinhasDoDocumento(u"RESPONSAVEL_PJ"_s));
    monta({
        {"fraRepresentante", "Responsável da Pessoa Jurídica Perante a VNC"},
        {"", "", {
            {"TDBTNo_Representante", Livre, "No_Representante", "Nome"},
            Campo{"TDBMNu_CPF_Representante", Mascara, "Nu_CPF_Representante", "CPF", MascaraCPF}
                .conferido(DoValor<Critica_CPF>),
        }, "fraRepresentante"},
        contato("fraRepresentante",
            {"Nu_DDD_Telefone_Representante", "Nu_Telefone_Representante", "Nu_Ramal_Representante",
             "Nu_DDD_Fax_Representante", "Nu_Fax_Representante", "No_Email_Representante"}),
        {"fraResponsavel", "Responsável pelo Preenchimento"},
        {"", "", {
            {"TDBTNo_Responsavel", Livre, "No_Responsavel", "Nome"},
            Campo{"TDBMNu_CPF_Responsavel", Mascara, "Nu_CPF_Responsavel", "CPF", MascaraCPF}
                .conferido(DoValor<Critica_CPF>),
            {"TDBTNu_CRC_Responsavel", Livre, "Nu_CRC_Responsavel", "CRC"},
            {"cboCo_UF_CRC_Responsavel", Combo, "Co_UF_CRC_Responsavel", "UF do CRC", "", "CB_UF"},
        }, "fraResponsavel"},
        contato("fraResponsavel",
            {"Nu_DDD_Telefone_Responsavel", "Nu_Telefone_Responsavel", "Nu_Ramal_Responsavel",
             "Nu_DDD_Fax_Responsavel", "Nu_Fax_Responsavel", "No_Email_Responsavel"}),
    });
    m_conteudo->addStretch();
}

frmDadRepresentantePF::frmDadRepresentantePF(QWidget *parent) : FichaForm(parent)
{
    const QString event = gCredito.Co_Evento_Titular_Credito;
    mostraTitulo();
    liga(LinhasDoDocumento(u"REPRESENTANTE_PF"_s));
    const QByteArray title = RetornaCampo(u"CB_SITUACAO"_s, u"No_Situacao"_s,
        u"Co_Situacao = ? AND Co_Tipo_Contribuinte = '02'"_s, {event}).toUtf8();
    std::vector<Campo> fields = {
        {"TDBTNo_Representante", Livre, "No_Representante", "Nome"},
        Campo{"TDBMNu_CPF_Responsavel", Mascara, "Nu_CPF_Responsavel", "CPF", MascaraCPF}
            .conferido(DoValor<Critica_CPF>)};
    const auto date = [&](const char *name, const char *column, const char *label) {
        fields.push_back(Campo{name, Data, column, label}.conferido(DaData<Critica_Data>));
    };
    if (event == u"01") {
        date("TDBMDa_Data1", "Da_Data1", "Data do Óbito do Contribuinte");
        date("TDBMDa_Data2", "Da_Data2", "Data da Homologação da Partilha ou do Alvará Judicial");
    } else if (event == u"03") {
        fields.push_back({"chkIn_Certidao_Emitida", Marca, "In_Certidao_Emitida", "Certidão Emitida"});
        date("TDBMDa_Data2", "Da_Data2", "Data da Saída");
        fields.back() = fields.back().ajustado([](Field &field, const Row &row) {
            field.setLabel(row.flag("In_Certidao_Emitida") ? u"Data da Emissão da Certidão"_s : u"Data da Saída"_s);
        });
    }
    monta({{"fraRepresentante", title.constData(), fields}});
    m_conteudo->addStretch();
}

namespace {

// The declarant is one of the two companies, and the other is not he.
bool outraEmpresa(const Row &row)
{
    const bool successor = row.text("Co_Condicao_Declarante") == u"01";
    const QString own = gDeclaracao.Nu_CPF_CNPJ.left(8);
    return (row.text(successor ? "Nu_CNPJ_Sucessora" : "Nu_CNPJ_Sucedida").left(8) != own)
        || row.text("Nu_CNPJ_Sucessora").left(8) == row.text("Nu_CNPJ_Sucedida").left(8);
}

// The declarant's own number need not be typed.
constexpr Coluna condicao = "Co_Condicao_Declarante";
constexpr auto sucessora = Um<condicao, "01">, sucedida = Nao<Alguma<sucessora, SemCodigo<condicao>>>;
template <bool (*propria)(const Row &)> QString NumeroProprio(const Row &row)
{
    return propria(row) ? gDeclaracao.Nu_CPF_CNPJ.texto() : QString();
}

constexpr Regra evento[] = {
    {"1250010", SemCodigo<"Co_Condicao_Declarante">, "Co_Condicao_Declarante"},
    {"1250020", SemCodigo<"Co_Tipo_Evento">, "Co_Tipo_Evento"},
    {"1250030", DataInvalida<"Da_Evento">, "Da_Evento"},
    {"1250040", DepoisDaCriacao<"Da_Evento">, "Da_Evento"},
    {"1250050", CnpjInvalido<"Nu_CNPJ_Sucedida">, "Nu_CNPJ_Sucedida"},
    {"1250060", CnpjInvalido<"Nu_CNPJ_Sucessora">, "Nu_CNPJ_Sucessora"},
    {"1250070", outraEmpresa, "Co_Condicao_Declarante"},
};

} // namespace

frmDadEventosEspeciais::frmDadEventosEspeciais(QWidget *parent)
    : GradeDetalhe({.paineis = {{"fraEvento", "", {
          {"cboCo_Condicao_Declarante", Combo, "Co_Condicao_Declarante", "Condição do Declarante", "",
           "CB_CONDICAO_DECLARANTE"},
          {"cboCo_Tipo_Evento", Combo, "Co_Tipo_Evento", "Tipo do Evento", "", "CB_TIPO_EVENTO"},
          Campo{"TDBMDa_Evento", Data, "Da_Evento", "Data do Evento"}.conferido(DaData<Critica_Data>),
          Campo{"TDBMNu_CNPJ_Sucedida", Mascara, "Nu_CNPJ_Sucedida", "CNPJ da Sucedida", MascaraCNPJ}
              .conferido(DoValor<Critica_CNPJ>).quando(Nao<sucedida>).comecaCom(NumeroProprio<sucedida>),
          Campo{"TDBMNu_CNPJ_Sucessora", Mascara, "Nu_CNPJ_Sucessora", "CNPJ da Sucessora", MascaraCNPJ}
              .conferido(DoValor<Critica_CNPJ>).quando(Nao<sucessora>).comecaCom(NumeroProprio<sucessora>),
      }}}, .ordem = "N", .primeiro = "Co_Condicao_Declarante", .regras = {evento}}, parent)
{}
