#include "framework/consultas.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "printing/consultas_impressao.h"
#include "printing/fichas_impressas.h"

// The printed identification of a document. Whatever ficha of it is open, all of it prints.

namespace {

// ---- The document ----

constexpr auto cancellation = Se<&TipoDeclaracao::cancelamento>;
bool request(const Row &linha) { return !cancellation(linha) && !DeclaracaoCompensacao(linha); }
// A company in voluntary liquidation is paid otherwise.
bool paid(const Row &linha)
{
    return request(linha) && !(PessoaJuridica(linha) && linha.flag("In_PJ_Liquidacao_Voluntaria"));
}
bool paidByBank(const Row &linha) { return paid(linha) && linha.text("In_Tipo_Conta") != u"3"; }
bool rectifying(const Row &linha) { return linha.flag("In_Retificadora"); }

QString bank(const Row &linha)
{
    return linha.text("Nu_Banco_Titular") + u"          Agência: "_s + linha.text("Nu_Agencia_Titular");
}
QString account(const Row &linha)
{
    return linha.text("Nu_CC_Titular") + u"    DV: "_s + linha.text("NU_DV_CC_TITULAR");
}

constexpr LinhaImpressa identificacao[] = {
    {"Nome Empresarial: ", "No_Nome_Empresarial", PessoaJuridica},
    {"Nome: ", "No_Nome_Empresarial", PessoaFisica},
    {"Data de Nascimento: ", "Da_Nascimento", PessoaFisica},
    {"Seqüencial: ", "Nu_Sequencial"},
    {"Data de Criação: ", "Da_Criacao_Declaracao"},
    {""},
    {"Tipo de Conta: ", {"In_Tipo_Conta", RetornaTipoContaImpressao}, paid},
    {"Banco: ", bank, paidByBank},
    ADireita("Nº da Conta: ", account),
    {"Percentual Cabível: ", "Va_Percentual_Cabivel",
     [](const Row &linha) { return request(linha) && PessoaFisica(linha) && gCredito.In_Outros_Beneficiarios == "1"; }},
    {"ZUN/KELTA Retificador: ", "In_Retificadora", [](const Row &linha) { return !cancellation(linha); }},
    ADireita("Número do ZUN/KELTA Retificado: ", "Nu_KELTA_Retificado",
             [](const Row &linha) { return DeclaracaoCompensacao(linha) && rectifying(linha); }),
    ADireita("N° do ZUN/KELTA Retificado: ", "Nu_KELTA_Retificado",
             [](const Row &linha) { return request(linha) && rectifying(linha); }),
    {"N° do ZUN/KELTA a Cancelar: ", "Nu_KELTA_Retificado", cancellation},
    {"Qualificação do Contribuinte: ",
     {"Co_Qualificacao", [](const QString &codigo) {
          return RetornaCampo(u"CB_QUALIFICACAO"_s, u"No_Qualificacao"_s, u"Co_Qualificacao = ?"_s, {codigo});
      }},
     PessoaJuridica},
    {"Pessoa Jurídica Extinta por Liquidação Voluntária: ", "In_PJ_Liquidacao_Voluntaria", PessoaJuridica},
    {""},
    {"Tipo de Documento: ", {"Co_Tipo_Documento", RetornaDescricaoTipoDocumento}},
    {"Tipo de Crédito: ",
     [](const Row &linha) {
         return RetornaDescricaoTipoCredito(linha.text("Co_Tipo_Credito"), linha.flag("In_IPI_Residual"));
     }},
    {"Crédito Oriundo de Ação Judicial: ",
     [](const Row &) { return gDeclaracao.acaoJudicial() ? u"SIM"_s : u"NÃO"_s; }},
    {""},
    {"O CRÉDITO, perfeitamente identificado no presente documento eletrônico, TEM como fundamento "
     "a alegação de inconstitucionalidade de lei que: 1) não tenha sido declarada inconstitucional "
     "pelo Supremo Tribunal Federal em ação direta de inconstitucionalidade ou em ação declaratória "
     "de constitucionalidade; 2) não tenha tido sua execução suspensa pelo Senado Federal; 3) não "
     "tenha sido julgada inconstitucional em sentença judicial transitada em julgado a favor do "
     "contribuinte; 4) não tenha sido objeto de súmula vinculante aprovada pelo Supremo Tribunal "
     "Federal nos termos do art. 103-A da Constituição Federal? ",
     {"Co_Alegacao_Inconstitucionalidade", [](const QString &codigo) { return codigo == u"02" ? u"SIM"_s : u"NÃO"_s; }},
     [](const Row &linha) { return Contem("01 02", linha.text("Co_Alegacao_Inconstitucionalidade")); }},
};

// ---- Who is paid ----

template <int digitos> bool first(const Row &linha)
{
    return linha.text("Nu_CPFCNPJ_Beneficiario").size() == digitos
        && !ExisteRegistro(u"DADOS_BANCARIOS"_s,
                           u"Id_Declaracao = ? AND N < ? AND length(Nu_CPFCNPJ_Beneficiario) = ?"_s,
                           {gDeclaracao.Id_Declaracao, linha.value("N"), digitos});
}

constexpr LinhaImpressa beneficiario[] = {
    Subtitulo("Pessoa Jurídica", {}, first<14>),
    Subtitulo("Pessoa Física", {}, first<11>),
    {[](const Row &linha) { return linha.text("Nu_CPFCNPJ_Beneficiario").size() == 11 ? u"CPF: "_s : u"CNPJ: "_s; },
     "Nu_CPFCNPJ_Beneficiario"},
    {"Nome do Beneficiário: ", "No_Beneficiario"},
    {"Data de Nascimento: ", "Da_Nascimento_Beneficiario",
     [](const Row &linha) { return linha.text("Co_Tipo_Contribuinte") != u"01"; }},
    {"Percentual Cabível: ", "Va_Percentual_Cabivel"},
    {"Tipo de Conta: ", {"In_Tipo_Conta", RetornaTipoContaImpressao}},
    {"Banco: ",
     [](const Row &linha) {
         return linha.text("Nu_Banco_Beneficiario") + u"          Agência: "_s + linha.text("Nu_Agencia_Beneficiario");
     }},
    ADireita("Nº Conta-Corrente: ",
             [](const Row &linha) {
                 return linha.text("Nu_CC_Beneficiario") + u"    DV: "_s + linha.text("Nu_DV_CC_Beneficiario");
             }),
};

// ---- Who signs ----

template <char codigo> bool situation(const Row &)
{
    return gCredito.Co_Evento_Titular_Credito.texto() == QString(u'0') + QLatin1Char(codigo);
}
bool certified(const Row &linha) { return situation<'3'>(linha) && linha.flag("In_Certidao_Emitida"); }

constexpr LinhaImpressa representante[] = {
    Subtitulo("Espólio", {}, situation<'1'>),
    Subtitulo("Menor/Incapaz", {}, situation<'2'>),
    Subtitulo("Saída Definitiva do País", {}, situation<'3'>),
    Subtitulo("Outros", {}, situation<'4'>),
    {"Nome: ", "No_Representante"},
    {"CPF: ", "Nu_CPF_Responsavel"},
    {"Data do Óbito do Contribuinte: ", "Da_Data1", situation<'1'>},
    {"Data da Homologação da Partilha ou do Alvará Judicial: ", "Da_Data2", situation<'1'>},
    {"Certidão Emitida: ", "In_Certidao_Emitida", situation<'3'>},
    {"Data da Emissão da Certidão: ", "Da_Data2", certified},
    {"Data da Saída: ", "Da_Data2", [](const Row &linha) { return situation<'3'>(linha) && !certified(linha); }},
};

QString parts(const Row &linha, std::initializer_list<std::pair<const char *, const char *>> partes)
{
    QString text;
    for (const auto &[label, column] : partes)
        text += (text.isEmpty() ? QString() : QString(10, u' ')) + QString::fromUtf8(label) + linha.text(column);
    return text;
}

constexpr LinhaImpressa responsavel[] = {
    Subtitulo("Dados do Responsável da Pessoa Jurídica Perante a VNC"),
    {"Nome: ", "No_Representante"},
    {"CPF: ", "Nu_CPF_Representante"},
    {"", [](const Row &linha) {
         return parts(linha, {{"DDD: ", "Nu_DDD_Telefone_Representante"}, {"Telefone: ", "Nu_Telefone_Representante"},
                              {"Ramal: ", "Nu_Ramal_Representante"}});
     }},
    {"", [](const Row &linha) {
         return parts(linha, {{"DDD: ", "Nu_DDD_Fax_Representante"}, {"Fax: ", "Nu_Fax_Representante"}});
     }},
    {"Correio Eletrônico: ", "No_Email_Representante"},
    Subtitulo("Dados do Responsável pelo Preenchimento"),
    {"Nome: ", "No_Responsavel"},
    {"CPF: ", "Nu_CPF_Responsavel"},
    {"", [](const Row &linha) {
         return parts(linha, {{"CRC: ", "Nu_CRC_Responsavel"}, {"UF: ", "Co_UF_CRC_Responsavel"}});
     }},
    {"", [](const Row &linha) {
         return parts(linha, {{"DDD: ", "Nu_DDD_Telefone_Responsavel"}, {"Telefone: ", "Nu_Telefone_Responsavel"},
                              {"Ramal: ", "Nu_Ramal_Responsavel"}});
     }},
    {"", [](const Row &linha) {
         return parts(linha, {{"DDD: ", "Nu_DDD_Fax_Responsavel"}, {"Fax: ", "Nu_Fax_Responsavel"}});
     }},
    {"Correio Eletrônico: ", "No_Email_Responsavel"},
};

// ---- Mergers and the like ----

constexpr LinhaImpressa evento[] = {
    {"Tipo do Evento: ", {"Co_Tipo_Evento", RetornaTipoEventoImpressao}},
    {"Data do Evento: ", "Da_Evento"},
    {"Condição do Declarante: ",
     {"Co_Condicao_Declarante", [](const QString &codigo) {
          return codigo.toInt() == 1 ? u"Sucessor"_s : codigo.toInt() == 2 ? u"Sucedido"_s : QString();
      }}},
    {"CNPJ da Sucessora: ", "Nu_CNPJ_Sucessora"},
    {"CNPJ da Sucedida: ", "Nu_CNPJ_Sucedida"},
};

bool represented(const Row &)
{
    return gDeclaracao.Co_Tipo_Contribuinte == "02" && !Contem("00", gCredito.Co_Evento_Titular_Credito);
}

constexpr FichaImpressa fichas[] = {
    {.fichas = "001", .junto = "002A 002B 003A 003B", .linhas = identificacao},
    {.fichas = "002A 002B", .junto = "001 003A 003B", .linhas = beneficiario, .continua = true},
    {.fichas = "003A", .junto = "001 002A", .linhas = responsavel, .continua = true},
    {.fichas = "003B", .junto = "001 002B", .linhas = representante, .continua = true, .quando = represented},
    {.fichas = "125", .linhas = evento},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoIdentificacao = fichas;
