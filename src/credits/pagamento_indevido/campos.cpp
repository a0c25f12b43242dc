/*
 * Describes the entry forms for a credit from an undue payment: a header that identifies the
 * payment and a grid with the data of its document. The header fields follow the document model
 * held in the credit, while forms 026A to 026D pick theirs from two tables by the last letter of
 * the form number. Preparing a grid form copies into it what the header already knows, which fills
 * the closed fields. gFicha, gCredito and gDeclaracao must be current before the descriptions are
 * built.
 */
#include "pagamento_indevido.h"

#include "framework/datas.h"
#include "framework/forms/criticas.h"
#include "framework/registros.h"

namespace {

// Holds 17 digits in groups of 2, 2, 5, 7 and 1; the backslashes make the separators literal.
constexpr auto mascaraDarfNumerado = "99\\.99\\.99999\\.9999999\\-9";

// What identifies the payment, by the model of its document. Nothing when a process already holds it.
std::vector<Painel> origem()
{
    if (gCredito.emProcesso())
        return {};
    // The model is read at the call, so after a change the panels must be built again. Model 03
    // asks for year, tax group and revenue code; 04 for collection date and document number; other
    // models, an empty one included, for collection date, tax group and revenue code.
    const QString model = gCredito.Pagamento.Co_Tipo_Darf;
    Painel payment = {"Picture2", "", {
        {"cboCo_Tipo_Darf", Combo, "Co_Tipo_Darf", "Modelo Documento de Arrecadação", "", "CB_TIPO_DARF"}}};
    if (model == u"03")
        payment.campos.push_back({"TDBMIn_Exercicio", Mascara, "In_Exercicio", "Exercício", "9999"});
    else
        payment.campos.push_back({"TDBMDa_Arrecadacao", Data, "Da_Arrecadacao", "Data de Arrecadação"});
    if (model == u"04") {
        payment.campos.push_back({"TDBMNu_DARF_Numerado", Mascara, "Nu_DARF_Numerado",
                                  "Número do Documento de Arrecadação", mascaraDarfNumerado});
    } else {
        payment.campos.push_back({"cboIn_Grupo_Tributo", Combo, "In_Grupo_Tributo", "Grupo de Tributo", "",
                                  "TRIBUTO_GRUPO"});
        payment.campos.push_back({"TDBMCo_Receita", Mascara, "Co_Receita", "Código da Receita", "9999"});
    }
    return {payment};
}

Falha periodo(const Field &campo, const FichaForm &) { return Critica_Data(campo.value().toString(), "0005170"); }

Falha periodoDigitado(const Field &campo, const FichaForm &form)
{
    if (gFicha != u"026C")
        return Critica_Data_Referencia(campo.value().toString(), "0005170");
    // A bad date keeps its own code; the comparison with the creation date counts if the first
    // check found nothing. A period of 31 May 2024 in a document created on 10 May 2024 gets
    // 0263030.
    const Falha failure = periodo(campo, form);
    const bool future = Posterior(campo.value().toString(), gDeclaracao.Da_Criacao_Declaracao);
    return failure.codigo.isEmpty() && future ? Falha{.codigo = u"0263030"_s} : failure;
}

Falha referencia(const Field &campo, const FichaForm &form)
{
    // The reference is judged together with the revenue code, so both fields must be on the form,
    // as they are in models A and C. On 026C no check is made.
    const QString revenue = form.campo(u"Co_Receita"_s).value().toString();
    return gFicha == u"026C" ? Falha() : Critica_Referencia_Darf(campo.value().toString(), revenue);
}

// Payments of the rural property tax refer to the property by 8 digits.
void ajustaReferencia(Field &field, const Row &row)
{
    const QString code = row.text("Co_Receita");
    // The size is tested before the query, so an incomplete code does not reach the database.
    const bool property = gFicha == u"026A" && code.size() == 4
        && ExisteRegistro(u"TRIBUTO"_s, u"In_Grupo_Tributo = '06' AND substr(Co_Receita, 1, 4) = ?"_s, {code});
    // A cast to a reference throws std::bad_cast when the field is of another class, so attach
    // this function to masked fields alone.
    dynamic_cast<MaskField &>(field).setMask(QString(property ? 8 : 17, u'9'));
}

// The fields of a payment, each with the models that have it: A common, B Simples, C personal income tax, D numbered.
// The date of collection is that of the credit, but where a credit has several payments.
struct CampoDARF {
    const char *modelos;
    Campo campo;
};

Campo dataDigitada(const char *nome, const char *coluna, const char *rotulo)
{
    return Campo{nome, Data, coluna, rotulo}.conferido(DaData<Critica_Data>, DaData<Critica_Data_Referencia>);
}
// Must stay above documento, which copies it during start-up: objects of one file are initialised
// in the order of their definition.
const Campo receita = Campo{"TDBMCo_Receita", Mascara, "Co_Receita", "Código da Receita", "9999"}
    .conferido(DoValor<Critica_Codigo_Receita>);

const CampoDARF documento[] = {
    {"D", Campo{"TDBMNu_Darf_Numerado", Mascara, "Nu_Darf_Numerado", "Número do Documento de Arrecadação",
                mascaraDarfNumerado}.fechado()},
    {"ABC", Campo{"TDBMDa_Periodo_Apuracao", Data, "Da_Periodo_Apuracao", "Período de Apuração"}
        .conferido(periodo, periodoDigitado)},
    {"ABC", Campo{"TDBMNu_CPF_CNPJ_Pagamento", Mascara, "Nu_CPF_CNPJ_Pagamento", "CNPJ",
                  MascaraCNPJ}.daRaiz().conferido(DoValor<Critica_CNPJ>)},
    {"AC", receita},
    {"B", receita.tituloNaGrade("")},
    {"AC", Campo{"TDBMNu_Referencia", Mascara, "Nu_Referencia", "No. de Referência", "99999999999999999"}
        .tituloNaGrade("Número de Referência").conferido(referencia).ajustado(ajustaReferencia)},
    {"ACD", dataDigitada("TDBMDa_Vencimento", "Da_Vencimento", "Data de Vencimento")},
    {"C", dataDigitada("TDBMDa_Arrecadacao", "Da_Arrecadacao", "Data da Arrecadação")},
};
// Da_Arrecadacao is in both tables but for different models: typed in documento for C, closed here
// for A, B and D, where prepara fills it.
const CampoDARF valores[] = {
    {"B", {"TDBNVa_Receita_Bruta", Valor, "Va_Receita_Bruta", "Valor da Receita Bruta Acumulada"}},
    {"B", Campo{"TDBNVa_Percentual", Valor, "Va_Percentual", "Percentual"}.comLargura(8)},
    {"ABC", {"TDBNVa_Principal", Valor, "Va_Principal", "Valor do Principal"}},
    {"ABC", {"TDBNVa_Multa", Valor, "Va_Multa", "Valor da Multa"}},
    {"ABC", Campo{"TDBNVa_Juros", Valor, "Va_Juros", "Valor dos Juros"}.tituloNaGrade("Valor dos  Juros")},
    {"ABC", Campo{"TDBNVa_Total", Valor, "Va_Total", "Valor Total do DARF"}.fechado()},
    {"D", {"TDBNVa_Total_Darf", Valor, "Va_Total_Darf", "Valor Total do DARF"}},
    {"ABD", Campo{"TDBMDa_Arrecadacao", Data, "Da_Arrecadacao", "Data de Arrecadação"}.fechado()},
};

Painel painelDARF(const char *nome, std::span<const CampoDARF> campos)
{
    Painel panel{nome};
    // The loop works on copies, as the changes made for a person must not reach the shared table.
    // On 026B the letter is B, which takes the entries marked ABC and leaves those marked AC.
    // gFicha may not be empty here, since back() needs a character.
    for (CampoDARF field : campos) {
        // A person pays for himself.
        if (field.campo.raiz && !gDeclaracao.pessoaJuridica()) {
            field.campo = field.campo.fechado();
            field.campo.rotulo = "CPF";
        }
        if (QLatin1String(field.modelos).contains(gFicha.back()))
            panel.campos.push_back(field.campo);
    }
    return panel;
}

// What the credit tells of its payment
void prepara(GradeDetalhe &form)
{
    const TipoCreditoPagamento &payment = gCredito.Pagamento;
    if (gFicha != u"026C")
        form.poe("Da_Arrecadacao", payment.Da_Arrecadacao.texto());
    // Returns early because model D has neither a revenue code nor a payer field to fill.
    if (gFicha == u"026D")
        return form.poe("Nu_Darf_Numerado", payment.Nu_Darf_Numerado.texto());
    form.poe("Co_Receita", payment.Co_Receita.texto());
    if (!gDeclaracao.pessoaJuridica())
        form.poe("Nu_CPF_CNPJ_Pagamento", gDeclaracao.Nu_CPF_CNPJ.texto());
}

const std::vector<const char *> umDarf = {
    "ATENÇÃO: A data de arrecadação é a data de pagamento do DARF, constante na autenticação bancária. Os demais "
    "dados informados nesta ficha devem ser copiados do DARF pago, para que o mesmo possa ser localizado nos Sistemas "
    "da VNC.",
    "O crédito informado neste ZUN/KELTA deve ser originário de apenas um DARF."};
const std::vector<const char *> variosDarf = {
    "ATENÇÃO: A data de arrecadação é a data do pagamento do DARF, constante na autenticação bancária. Os demais "
    "dados informados nesta ficha devem ser copiados do(s) DARF(s) pago(s), para que o(s) mesmo(s) possa(m) ser "
    "localizado(s) nos Sistemas da VNC.",
    "Deverão ser incluídos todos os DARF de mesmo código de receita relacionados ao exercício informado."};

} // namespace

TipoCabecalho CreditoPagamentoIndevido()
{
    return CabecalhoCreditoOriginal({
        .painel = "PicPagamento", .campo = "TDBNVa_Credito_Inicial", .coluna = "Va_Credito_Inicial",
        .rotulo = "Valor Original do Crédito Inicial",
        .rotuloUtilizado = "Total do Crédito Original Utilizado neste Documento",
        .rotuloDebitos = "Total dos débitos deste Documento"}, origem());
}

ListaDetalhe ListaDARF()
{
    // On 026D the document number is closed and there is no period, so the due date is named as
    // the first field.
    ListaDetalhe list = {.paineis = {painelDARF("fraDARF", documento), painelDARF("fraValores", valores)}, .limite = 1,
                         .primeiro = gFicha == u"026D" ? "Da_Vencimento" : "Da_Periodo_Apuracao", .avisos = umDarf,
                         .prepara = prepara};
    if (gFicha == u"026A" || gFicha == u"026B")
        list.complemento = gCredito.Pagamento.Co_Grupo_Tributo;
    if (gFicha == u"026C") {
        // One payment is the limit elsewhere; with many, the sum of their totals becomes useful
        // too.
        list.limite = 999999;
        list.avisos = variosDarf;
        list.totais = {"Va_Total"};
    }
    return list;
}
