#include "NovaKelta.h"

#include "condicoes.h"
#include "novo_documento.h"

#include "entry/selic.h"
#include "framework/datas.h"
#include "framework/forms/FichaForm.h"
#include "framework/identificadores.h"
#include "framework/mensagens.h"
#include "platform/forms/FocusGuard.h"
#include "platform/forms/Style.h"
#include "platform/system/Help.h"

using namespace condicoes;

namespace {

QList<Opcao> anosDesde(const Row &row, int primeiro, int ultimo = 0)
{
    return OpcoesCombo(u"CB_ANO"_s, u"CAST(Co_Ano AS INTEGER) BETWEEN ? AND ?"_s,
                       {primeiro, ultimo ? ultimo : row.text("Da_Criacao_Declaracao").right(4).toInt()});
}
template <int primeiro> QList<Opcao> Anos(const Row &row) { return anosDesde(row, primeiro); }

// An earlier request may be about older years.
bool pedidoAntigo(const Row &row) { return processo(row) && Um<"Co_Natureza_Processo", "02 03">(row); }
QList<Opcao> anosSaldoNegativo(const Row &row) { return anosDesde(row, pedidoAntigo(row) ? 1997 : 1998); }
QList<Opcao> exerciciosSaldoNegativo(const Row &row)
{
    const bool declarado = !processo(row) || Um<"Co_Natureza_Processo", "04">(row);
    return anosDesde(row, pedidoAntigo(row) ? 1993 : declarado ? 1998 : 1999);
}
QList<Opcao> anosAte2014(const Row &row)
{
    return anosDesde(row, Credito<"08">(row) ? 2003 : Credito<"12 13">(row) ? 2005 : 2004, 2014);
}
QList<Opcao> anosContribuicao(const Row &row) { return anosDesde(row, nit(row) ? 1960 : 1999); }

// Since the third quarter of 2009 IPI is assessed monthly.
QString apuracaoUnica(const Row &row)
{
    return Todas<SemAcao<"01 99">, TrimestreAposDe<20092>>(row) ? u"2"_s : u"0"_s;
}

QList<Opcao> mesesDoTrimestre(const Row &row)
{
    return OpcoesCombo(u"CB_PAMES"_s, u"In_Trimestre = ?"_s, {QString::number(trimestre(row) % 10)});
}

QList<Opcao> tiposDocumento(const Row &row)
{
    return OpcoesCombo(u"CB_TIPO_DOCUMENTO"_s,
        u"Co_Tipo_Documento IN (SELECT Co_Tipo_Documento FROM PERFIS WHERE Co_Tipo_Contribuinte = ?)"_s,
        {row.text("Co_Tipo_Contribuinte")});
}
QList<Opcao> tiposCredito(const Row &row)
{
    return OpcoesTipoCredito(row.text("Co_Tipo_Documento"), row.text("Co_Tipo_Contribuinte"));
}
QList<Opcao> situacoes(const Row &row)
{
    return OpcoesCombo(u"CB_SITUACAO"_s, u"Co_Tipo_Contribuinte = ?"_s, {row.text("Co_Tipo_Contribuinte")});
}
QList<Opcao> tiposDarf(const Row &row)
{
    return OpcoesCombo(u"CB_TIPO_DARF"_s, empresa(row) ? u"Co_Tipo_Darf <> '03'"_s : QString());
}
QList<Opcao> tiposAcao(const Row &row)
{
    return OpcoesCombo(u"CB_TIPO_ACAO"_s, compensacao(row) ? QString() : u"Co_Tipo_Acao = '02'"_s);
}
QList<Opcao> gruposTributo(const Row &row)
{
    return OpcoesCombo(u"TRIBUTO_GRUPO"_s, Um<"Co_Tipo_Darf", "02">(row) ? u"In_Grupo_Tributo = '07'"_s
        : Um<"Co_Tipo_Darf", "03">(row) ? u"In_Grupo_Tributo = '01'"_s : u"In_Grupo_Tributo <> '07'"_s);
}

constexpr char mascaraNIT[] = "999\\.99999\\.99\\-9",
    numeroJudicial[] = "9999999\\-99\\.9999\\.9\\.99\\.9999;9999\\.99\\.99\\.999999\\-9;99\\.9999999\\-9";

// A label and a mask that depend on the taxpayer; the longest number decides the width.
void rotula(Field &field, const QString &rotulo, const QString &mascara)
{
    field.setLabel(rotulo);
    if (auto &masked = dynamic_cast<MaskField &>(field); masked.mask() != mascara) {
        masked.setMask(mascara);
        masked.setEditorWidth(20);
    }
}

void ajustaContribuinte(Field &field, const Row &row)
{
    pessoa(row) ? rotula(field, u"CPF"_s, MascaraCPF) : rotula(field, u"CNPJ"_s, MascaraCNPJ);
}

void ajustaEstabelecimento(Field &field, const Row &row)
{
    const QString raiz = row.text("Nu_CPF_CNPJ").left(8);
    if (raiz.size() < 8)
        return;         // the taxpayer's number is being corrected
    rotula(field, u"CNPJ do Estabelecimento Detentor do Crédito"_s,
           sucedida(row) ? QString::fromLatin1(MascaraCNPJ) : MascaraCnpjEstabelecimento(raiz));
    // A branch is still that of the company whose number was corrected.
    if (const QString branch = field.value().toString().mid(8); !sucedida(row) && !branch.isEmpty())
        field.setValue(raiz + branch);
}

// The credit of a succeeded company is held by that company.
void ajustaDetentor(Field &field, const Row &row)
{
    field.setToolTip(cei(row) ? QString::fromUtf8(SemCAEPF) : QString());
    if (nit(row))
        return rotula(field, u"Número de Identificação do Trabalhador"_s, mascaraNIT);
    if (cei(row))
        return rotula(field, u"Matrícula CEI do Detentor do Crédito"_s, MascaraCEI);
    ajustaEstabelecimento(field, row);
    if (sucedida(row))
        field.setEditable(false);
}
constexpr auto daSucedida = Textos<"Nu_CNPJ_Sucedida">;

void ajustaLitigio(Field &field, const Row &row)
{
    const QString uso = Credito<"12 13 22 23">(row) ? u"Compensado"_s : u"Ressarcido/Compensado"_s;
    field.setLabel(u"O Contribuinte não está Litigando em Processo Judicial ou Administrativo sobre Matéria que possa "
                   "Alterar o Valor a ser "_s + uso);
}

void ajustaHomologacao(Field &field, const Row &row)
{
    field.setLabel(renuncia(row) ? u"Data da Renúncia"_s : u"Data da Homologação da Desistência"_s);
}

// Some credits are informed once, by their nature or in this kind of document.
constexpr auto soPrimeiraVez = Alguma<Todas<pedidoRessarcimento, SemAcao<"08 09 10 11 17 18 19">>,
                                      Todas<cei, Credito<"14">>, Todas<pessoa, Credito<"16">>>;
constexpr auto soEmProcesso = Alguma<Todas<compensacao, SemAcao<"22 23">>, Credito<"20">,
    Todas<Documento<"02">, SemAcao<"04">>>;

constexpr auto comForma = Alguma<anual, trimestral>;
// Another assessment has another period.
QString forma(const Row &row) { return row.has("Co_Forma_Apuracao") ? row.text("Co_Forma_Apuracao") : QString(); }
constexpr auto periodoEscolhido = Alguma<pedidoRessarcimento, porTrimestre, porMes>;
constexpr auto comPeriodo = Todas<Nao<pedidoRessarcimento>, Credito<"08 09 18 19">>;
constexpr auto comAno = Alguma<Nao<comPeriodo>, periodoEscolhido>;

const std::vector<Painel> &quadros()
{
    static const std::vector<Painel> all = {
        {"fraDocumento", "Documento", {
            Campo{"cboCo_Tipo_Contribuinte", Combo, "Co_Tipo_Contribuinte", "Tipo de Contribuinte", "",
                "CB_TIPO_CONTRIBUINTE", "Co_Tipo_Contribuinte <> '04'"},
            Campo{"TDBMNu_CPF_CNPJ", Mascara, "Nu_CPF_CNPJ", "CNPJ", MascaraCNPJ}.ajustado(ajustaContribuinte),
            Campo{"TDBMDa_Criacao_Declaracao", Data, "Da_Criacao_Declaracao", "Data de Criação"},
            Campo{"cboCo_Qualificacao", Combo, "Co_Qualificacao", "Qualificação do Contribuinte", "", "CB_QUALIFICACAO"}
                .quando(empresa),
            Campo{"cboCo_Tipo_Documento", Combo, "Co_Tipo_Documento", "Tipo de Documento", "", "CB_TIPO_DOCUMENTO"}
                .comOpcoes(tiposDocumento),
            Campo{"cboCo_Tipo_Credito", Combo, "Co_Tipo_Credito", "Tipo de Crédito", "", "CB_TIPO_CREDITO"}
                .comOpcoes(tiposCredito),
            Campo{"cboCo_Oriundo_Acao_Judicial", Combo, "Co_Oriundo_Acao_Judicial", "Oriundo de Ação Judicial", "",
                "CB_ORIUNDO_ACAO_JUDICIAL"}.comOpcoes(OpcoesOrigem),
            Campo{"chkIn_PJ_Liquidacao_Voluntaria", Marca, "In_PJ_Liquidacao_Voluntaria",
                "Pessoa Jurídica Extinta por Liquidação Voluntária"}.quando(empresa),
        }},
        {"fraCredito", "Identificação do Crédito Selecionado", {}, "", Nao<cei>},
        {"fraProcAnterior", "", {
            Campo{"chkIn_ProcAdm_Anterior", Marca, "In_ProcAdm_Anterior",
                "Informado em Processo Administrativo Anterior"},
            Campo{"TDBMNu_ProcAdm_Anterior", Mascara, "Nu_ProcAdm_Anterior", "Número do Processo", MascaraProcesso}
                .quando(processo),
            Campo{"cboCo_Natureza_Processo", Combo, "Co_Natureza_Processo", "Natureza", "", "CB_NATUREZA_PROCESSO"}
                .quando(processo),
        }, "fraCredito", Nao<soPrimeiraVez>},
        {"fraOutra", "", {
            Campo{"chkIn_Outra_Kelta", Marca, "In_Outra_KElta", "Informado em Outro ZUN/KELTA"},
            Campo{"TDBMNu_Kelta_Inicial", Mascara, "Nu_KElta_Inicial", "Nº do ZUN/KELTA Inicial", MascaraDocumento}
                .quando(outroDocumento),
            Campo{"TDBMNu_Ultima_Kelta", Mascara, "Nu_Ultima_KElta", "Nº do Último ZUN/KELTA", MascaraDocumento}
                .quando(outroDocumento).somente(empresa),
        }, "fraCredito", Nao<Alguma<soPrimeiraVez, soEmProcesso>>},
        {"picSituacao(0)", "", {
            Campo{"chkIn_Credito_Sucedida", Marca, "In_Credito_Sucedida", "Crédito de Sucedida"},
            Campo{"TDBMNu_CNPJ_Sucedida", Mascara, "Nu_CNPJ_Sucedida", "CNPJ da Sucedida", MascaraCNPJ}
                .quando(sucedida),
            Campo{"cboCo_Evento_Sucedida", Combo, "Co_Evento_Sucedida", "Situação Especial"}.quando(sucedida)
                .comOpcoes(situacoes),
            Campo{"TDBMDa_Evento_Sucedida", Data, "Da_Evento_Sucedida", "Data do Evento"}.quando(sucedida),
            Campo{"TDBNVa_Percentual_Sucedida", Valor, "Va_Percentual_Sucedida", "Percentual", "2", "", "",
                  Grupo::Linha, 8}
                .quando(Todas<sucedida, cisao>),
        }, "fraCredito", empresa},
        {"FraIn_Credito_Terceiros", "", {
            Campo{"chkIn_Credito_Terceiros", Marca, "In_Credito_Terceiros", "Crédito de Terceiro"},
            Campo{"TDBMNu_CNPJ_Terceiros", Mascara, "Nu_CNPJ_Terceiros", "CPF/CNPJ do Terceiro",
                "99\\.999\\.999\\/9999\\-99;999\\.999\\.999\\-99"}.quando(Marcado<"In_Credito_Terceiros">),
        }, "fraCredito", acaoJudicial},
        {"picSituacao(1)", "", {
            Campo{"chkIn_Situacao_Especial_Titular", Marca, "In_Situacao_Especial_Titular",
                "Situação Especial do Titular do Crédito"},
            Campo{"cboCo_Evento_Titular_Credito", Combo, "Co_Evento_Titular_Credito", "Evento"}
                .quando(Marcado<"In_Situacao_Especial_Titular">).comOpcoes(situacoes),
        }, "fraCredito", Contribuinte<"02">},
        {"fraBeneficiarios", "", {
            Campo{"chkIn_Outros_Beneficiarios", Marca, "In_Outros_Beneficiarios", "Beneficiários Além do Contribuinte"},
            Campo{"TDBMDa_Alvara_Judicial", Data, "Da_Alvara_Judicial", "Data do Alvará Judicial"}.comLargura(18)
                .quando(Marcado<"In_Outros_Beneficiarios">),
        }, "fraCredito", Todas<Contribuinte<"02">, Documento<"02">>},
        {"Picture2(1)", "Ressarcimento de IPI", {
            Campo{"TDBMNu_CNPJ_Estabelecimento", Mascara, "Nu_CNPJ_Estabelecimento", "CNPJ", MascaraCNPJ}
                .ajustado(ajustaEstabelecimento),
            Campo{"cboIn_Trimestre_Apuracao(0)", Combo, "In_Trimestre_Apuracao", "Trimestre-Calendário", "",
                "CB_TRIMESTRE"},
            Campo{"cboIn_Ano_Apuracao(2)", Combo, "In_Ano_Apuracao", "Ano"}.comOpcoes(Anos<1999>),
            Campo{"chkIn_Optante_Simples", Marca, "In_Optante_Simples",
                "Empresa Não Optante pelo Simples no Trimestre-Calendário do Crédito"},
            Campo{"chkIn_Litigando", Marca, "In_Litigando",
                "O Contribuinte não está Litigando sobre Matéria que possa Alterar o Valor do Crédito"},
            Campo{"chkIn_EhMatriz", Marca, "In_EhMatriz",
                "Estabelecimento tinha condição de Matriz perante o CNPJ no P.A. do crédito"},
            Campo{"chkIn_Matriz_IPI", Marca, "In_Matriz_IPI",
                "Matriz Contribuinte do IPI no Trimestre-Calendário do Crédito"}.somente(matriz),
        }, "", SemAcao<"01 99">},
        {"fraApuracaoIPI", "", {
            Campo{"chkIn_IPI_MeEPP(0)", Marca, "In_IPI_MeEPP", "Microempresa ou EPP"}.quando(comApuracao)
                .somente(TrimestreEntre<10, 20043>),
            Campo{"cboIn_Mes_Apuracao_IPI(0)", Combo, "In_Mes_Apuracao_IPI", "Último Mês com Apuração Mensal"}
                .quando(Todas<comApuracao, microempresa>).comOpcoes(mesesDoTrimestre)
                .somente(TrimestreEntre<10, 20043>),
            Campo{"OptIn_IPI_Dec_Quinz", Escolha, "In_IPI_Dec_Quinz", "Apuração do IPI", "1 Decendial;2 Quinzenal"}
                .quando(Todas<comApuracao, Nao<mensalAteOFim>>).somente(TrimestreEntre<20041, 20043>),
            Campo{"OptIn_IPI_Dec_Mens", Escolha, "In_IPI_Dec_Mensal", "Apuração do IPI", "1 Decendial;2 Mensal"}
                .quando(comApuracao).somente(Nao<antesDe20044>).comecaCom(apuracaoUnica),
            Campo{"chkIn_IPI_MeEPP(2)", Marca, "In_IPI_MeEPP",
                "Microempresa ou EPP desenquadrada no Trimestre-Calendário"}.quando(comApuracao)
                .somente(TrimestreEntre<20044, 20072>),
            Campo{"cboIn_Mes_Apuracao_IPI(2)", Combo, "In_Mes_Desenquadramento", "Mês de Desenquadramento"}
                .quando(Todas<comApuracao, microempresa>).comOpcoes(mesesDoTrimestre)
                .somente(TrimestreEntre<20044, 20072>),
        }, "Picture2(1)", Todas<SemAcao<"01 99">, Nao<processo>>},
        {"Picture2(2)", "Saldo Negativo de IRPJ/CSLL", {
            Campo{"cboCo_Forma_Tributacao_Lucro(0)", Combo, "Co_Forma_Tributacao", "Forma de Tributação do Lucro", "",
                "CB_FORMA_TRIBUTACAO", "Co_Forma_Tributacao < '03'"},
            Campo{"cboCo_Forma_Apuracao(0)", Combo, "Co_Forma_Apuracao", "Forma de Apuração", "", "CB_FORMA_APURACAO",
                "Co_Forma_Apuracao < '03'"},
            Campo{"cboIn_Trimestre_Apuracao(1)", Combo, "In_Trimestre_Apuracao", "Trimestre", "", "CB_TRIMESTRE"}
                .somente(trimestral).por(forma),
            Campo{"cboIn_Ano_Apuracao(3)", Combo, "In_Ano_Apuracao", "Ano-Calendário"}.comOpcoes(anosSaldoNegativo)
                .somente(trimestral).por(forma),
            Campo{"cboIn_Exercicio(0)", Combo, "In_Exercicio", "Exercício"}.comOpcoes(exerciciosSaldoNegativo)
                .somente(anual).por(forma),
        }, "", SemAcao<"02 03">},
        {"FraPeriodo(0)", "", {
            Campo{"TDBMDa_Inicial(0)", Data, "Da_Inicial", "Data Inicial do Período"}.comLargura(18).quando(comForma)
                .por(forma),
            Campo{"TDBMDa_Final(0)", Data, "Da_Final", "Data Final do Período"}.comLargura(18).quando(comForma)
                .por(forma),
        }, "Picture2(2)", SemAcao<"02 03">},
        {"Picture2(3)", "Pagamento Indevido ou a Maior", {
            Campo{"cboCo_Tipo_Darf", Combo, "Co_Tipo_Darf", "Modelo Documento de Arrecadação"}.comOpcoes(tiposDarf),
            Campo{"TDBMDa_Arrecadacao", Data, "Da_Arrecadacao", "Data de Arrecadação"}.comLargura(18)
                .somente(darfComData),
            Campo{"cboIn_Exercicio(1)", Combo, "In_Exercicio", "Exercício"}.comOpcoes(Anos<1996>)
                .somente(Um<"Co_Tipo_Darf", "03">),
            Campo{"TDBMNu_DARF_Numerado", Mascara, "Nu_Darf_Numerado", "Número do Documento de Arrecadação",
                "99999999999999999"}.comLargura(30).somente(darfNumerado),
            Campo{"TDBMCo_Receita", Mascara, "Co_Receita", "Código da Receita", "9999"}.comLargura(14)
                .somente(Um<"Co_Tipo_Darf", "01 02 03">),
            Campo{"cboIn_Grupo_Tributo", Combo, "In_Grupo_Tributo", "Grupo de Tributo", "", "TRIBUTO_GRUPO"}
                .comOpcoes(gruposTributo).somente(Um<"Co_Tipo_Darf", "01 02 03">),
        }, "", Todas<SemAcao<"04">, Nao<processo>>},
        {"Picture2(4)", "IRRF de Cooperativas", {
            Campo{"cboCo_Receita(1)", Combo, "Co_Receita", "Código da Receita / Denominação", "", "CB_RECEITA_IRRF",
                "Co_Receita = '3280'"}.comLargura(85),
            Campo{"cboIn_Ano_Apuracao(1)", Combo, "In_Ano_Apuracao", "Ano-Calendário"}.comOpcoes(Anos<1996>),
        }, "", SemAcao<"05">},
        {"Picture2(5)", "IRRF de Juros sobre o Capital Próprio", {
            Campo{"cboCo_Receita(0)", Combo, "Co_Receita", "Código da Receita / Denominação", "", "CB_RECEITA_IRRF",
                "Co_Receita = '5706'"},
            Campo{"cboCo_Forma_Tributacao_Lucro(1)", Combo, "Co_Forma_Tributacao", "Forma de Tributação do Lucro", "",
                "CB_FORMA_TRIBUTACAO", "Co_Forma_Tributacao = '01'"},
            Campo{"cboCo_Forma_Apuracao(1)", Combo, "Co_Forma_Apuracao", "Forma de Apuração", "", "CB_FORMA_APURACAO",
                "Co_Forma_Apuracao < '03'"},
            Campo{"cboIn_Ano_Apuracao(0)", Combo, "In_Ano_Apuracao", "Ano-Calendário"}.quando(comForma)
                .comOpcoes(Anos<2003>).por(forma),
            Campo{"cboIn_Trimestre_Apuracao(2)", Combo, "In_Trimestre_Apuracao", "Trimestre", "", "CB_TRIMESTRE"}
                .somente(trimestral).por(forma),
        }, "", SemAcao<"06">},
        {"Picture2(6)", "Ação Judicial", {
            Campo{"TDBMNu_Processo_Habilitacao", Mascara, "Nu_Processo_Habilitacao",
                "Número do Processo de Habilitação do Crédito", MascaraProcesso},
            Campo{"TDBMNu_Processo", Mascara, "Nu_Processo", "Número do Processo Judicial", numeroJudicial},
            Campo{"TDBMNu_Secao", Livre, "Nu_Secao", "Seção Judiciária", "50", "", "", Grupo::Linha, 30},
            Campo{"TDBMNu_Vara", Mascara, "Nu_Vara", "Vara", "99"},
            Campo{"chkIn_Julgado", Marca, "In_Julgado", "Transitou em Julgado"},
            Campo{"TDBMDa_Transito_Julgado", Data, "Da_Transito_Julgado", "Data do Trânsito em Julgado"}
                .quando(Marcado<"In_Julgado">),
            Campo{"cboCo_Tipo_Acao", Combo, "Co_Tipo_Acao", "Tipo de Ação Judicial"}.comOpcoes(tiposAcao),
            Campo{"cboCo_Forma_Compensacao", Combo, "Co_Forma_Compensacao",
                "Forma de Compensação Segundo o Teor da Decisão", "", "CB_FORMA_COMPENSACAO"}
                .somente(Um<"Co_Tipo_Acao", "01">),
            Campo{"cboIn_Desistencia_Execucao", Combo, "In_Desistencia_Execucao", "Desistência ou Renúncia à Execução",
                "", "CB_REPETICAO_INDEBITO"}.somente(repeticaoIndebito),
            Campo{"TDBMDa_Homologacao_Pedido", Data, "Da_Homologacao_Pedido",
                "Data da Homologação da Desistência"}.comLargura(28).quando(Alguma<desistencia, renuncia>)
                .ajustado(ajustaHomologacao),
        }, "", acaoJudicial},
        {"Picture2(7)", "PIS PASEP e Cofins (até Dez/2013)", {
            Campo{"cboCo_Forma_Tributacao_Lucro(2)", Combo, "Co_Forma_Tributacao", "Forma de Tributação no Período", "",
                "CB_FORMA_TRIBUTACAO", "Co_Forma_Tributacao < '04' OR Co_Forma_Tributacao > '07'"},
            Campo{"cboCo_Periodo_Credito(0)", Combo, "Co_Periodo_Credito", "Tipo do Período do Crédito", "",
                "CB_PERIODO_CREDITO"}.somente(comPeriodo),
            Campo{"cboIn_Trimestre(1)", Combo, "In_Trimestre", "Trimestre", "", "CB_TRIMESTRE"}.quando(comAno),
            Campo{"cboIn_Ano(1)", Combo, "In_Ano", "Ano"}.quando(comAno).comOpcoes(anosAte2014),
            Campo{"cboIn_Mes(0)", Combo, "In_Mes", "Mês"}.quando(porMes).comOpcoes(mesesDoTrimestre)
                .somente(comPeriodo),
            Campo{"chkIn_Nao_Litigando(1)", Marca, "In_Nao_Litigando"}.ajustado(ajustaLitigio),
            Campo{"chkIn_Exportacao_Periodo", Marca, "In_Exportacao_Periodo",
                "Empresa teve receita de exportação vinculada a crédito de exportação no período"}
                .somente(Credito<"08 09">),
            Campo{"chkIn_Suspensao_PISPASEPCOFINS", Marca, "In_Suspensao_PISPASEPCOFINS",
                "Empresa Adquiriu Matérias-Primas, Produtos Intermediários e Materiais de Embalagem com Suspensão de "
                "PIS/PASEP e COFINS"}
                .somente(Credito<"08 09 10 11">),
            Campo{"chkIn_Pessoa_Juridica_Comercial", Marca, "In_Pessoa_Juridica_Comercial",
                "Contribuinte é Pessoa Jurídica Comercial"}.somente(Credito<"12 13">),
        }, "", SemAcao<"08 09 10 11 12 13">},
        {"Picture2(8)", "Reembolso de Salário-Família e Salário-Maternidade", {
            Campo{"TDBMNu_CNPJ_CEI_Det_Cred(0)", Mascara, "Nu_CNPJ_CEI_Det_Cred", "CNPJ", MascaraCNPJ}
                .ajustado(ajustaDetentor).por(daSucedida).comecaCom(daSucedida),
            Campo{"cboIn_Mes_Competencia(0)", Combo, "In_Mes_Competencia", "Mês de Competência", "",
                "CB_MESCOMPETENCIA"},
            Campo{"cboIn_Ano_Competencia(0)", Combo, "In_Ano_Competencia", "Ano"}.comOpcoes(Anos<2004>),
        }, "", Todas<SemAcao<"14">, Nao<processo>>},
        {"Picture2(9)", "Retenção", {
            Campo{"TDBMNu_CNPJ_CEI_Det_Cred(1)", Mascara, "Nu_CNPJ_CEI_Det_Cred", "CNPJ", MascaraCNPJ}
                .ajustado(ajustaDetentor).por(daSucedida).comecaCom(daSucedida),
            Campo{"cboIn_Mes_Competencia(1)", Combo, "In_Mes_Competencia", "Mês de Competência", "",
                "CB_MESCOMPETENCIA", "In_Mes <> '00' AND In_Mes <> '13'"},
            Campo{"cboIn_Ano_Competencia(1)", Combo, "In_Ano_Competencia", "Ano"}.comOpcoes(Anos<2004>),
        }, "", Todas<SemAcao<"15">, Nao<processo>>},
        {"Picture2(10)", "Contribuição Previdenciária", {
            Campo{"TDBMNu_CNPJ_CEI_Det_Cred(2)", Mascara, "Nu_CNPJ_CEI_Det_Cred", "CNPJ", MascaraCNPJ}
                .ajustado(ajustaDetentor).por(daSucedida).comecaCom(daSucedida),
            Campo{"cboIn_Mes_Competencia(2)", Combo, "In_Mes_Competencia", "Mês de Competência", "",
                "CB_MESCOMPETENCIA"},
            Campo{"cboIn_Ano_Competencia(2)", Combo, "In_Ano_Competencia", "Ano"}.comOpcoes(anosContribuicao),
            Campo{"chkIn_Rec_Efetuado_Matricula_CEI", Marca, "In_Rec_Efetuado_Matricula_CEI",
                "Recolhimento Efetuado em Matrícula CEI"}.somente(Nao<cei>),
            Campo{.nome = "TDBMNu_Matricula_CEI", .coluna = "Nu_Matricula_CEI", .rotulo = "Matrícula CEI",
                  .formato = MascaraCEI, .dica = SemCAEPF}
                .quando(Marcado<"In_Rec_Efetuado_Matricula_CEI">),
        }, "", Todas<SemAcao<"16">, Nao<processo>>},
        {"Picture2(11)", "Reintegra", {
            Campo{"cboIn_Trimestre(0)", Combo, "In_Trimestre", "Trimestre", "", "CB_TRIMESTRE"},
            Campo{"cboIn_Ano(0)", Combo, "In_Ano", "Ano"}.comOpcoes(Anos<2011>),
            Campo{"chkIn_Nao_Litigando(0)", Marca, "In_Nao_Litigando"}.ajustado(ajustaLitigio),
        }, "", SemAcao<"17">},
        {"Picture2(13)", "PIS PASEP e Cofins (a partir de Jan/2014)", {
            Campo{"cboCo_Forma_Tributacao_Lucro(3)", Combo, "Co_Forma_Tributacao", "Forma de Tributação no Período", "",
                "CB_FORMA_TRIBUTACAO", "Co_Forma_Tributacao < '04' OR Co_Forma_Tributacao > '07'"},
            Campo{"cboCo_Periodo_Credito(1)", Combo, "Co_Periodo_Credito", "Tipo do Período do Crédito", "",
                "CB_PERIODO_CREDITO"}.somente(comPeriodo),
            Campo{"cboIn_Trimestre(2)", Combo, "In_Trimestre", "Trimestre", "", "CB_TRIMESTRE"}.quando(comAno),
            Campo{"cboIn_Ano(2)", Combo, "In_Ano", "Ano"}.quando(comAno).comOpcoes(Anos<2014>),
            Campo{"cboIn_Mes(1)", Combo, "In_Mes", "Mês"}.quando(porMes).comOpcoes(mesesDoTrimestre)
                .somente(comPeriodo),
            Campo{"chkIn_Nao_Litigando(2)", Marca, "In_Nao_Litigando"}.ajustado(ajustaLitigio),
        }, "", SemAcao<"18 19 22 23">},
    };
    return all;
}

} // namespace

class frmNovaKelta::Entradas : public FichaForm {
public:
    explicit Entradas(QWidget *parent) : FichaForm(parent)
    {
        painel(u"lblTituloForm"_s).hide();
        m_conteudo->setContentsMargins(0, 0, 4, 0);
        mudaEstado(Incluir);
        monta(quadros());
        m_conteudo->addStretch();

        recusa("TDBMNu_CPF_CNPJ", u"0000380"_s, [](const QString &numero) { return !ValidaCPF_CNPJ(numero); });
        recusa("TDBMNu_ProcAdm_Anterior", u"0000110"_s, NumeroProcessoInvalido);
        const auto keltaErrado = [](const QString &numero) { return NumeroDocumentoInvalido(numero) == NumeroErrado; };
        recusa("TDBMNu_Kelta_Inicial", u"0000150"_s, keltaErrado);
        recusa("TDBMNu_Ultima_Kelta", u"0000170"_s, keltaErrado);
        for (Field *field : campos())
            connect(field, &Field::edited, this, [this, field] {
                Executa([&] { responde(*field, field->value()); });
            });
        if (!RelogioAtrasado())
            responde(campo(u"Da_Criacao_Declaracao"_s), Hoje());
    }

    const TipoNovoDocumento &documento() const { return m_documento; }
    std::function<void()> mudou;

    // The first field of the header that is still to be filled; null when the credit can be described.
    Field *falta()
    {
        for (const Entrada &entry : cabecalho()) {
            const qsizetype size = entry.campo.coluna == "Nu_CPF_CNPJ"_L1 ? (pessoa(m_documento) ? 11 : 14)
                : entry.campo.tipo == Data ? 8 : 1;
            const QString value = m_documento.text(entry.campo.coluna);
            if (entry.campo.tipo != Marca && entry.vale && (value.size() < size || value == u"00"))
                return entry.field;
        }
        return nullptr;
    }

    void focaColuna(const QString &coluna)
    {
        for (Field *field : campos())
            if (field->isVisible() && coluna.compare(QLatin1String(field->column()), Qt::CaseInsensitive) == 0)
                return foca(field->objectName());
    }

    void responde(Field &field, const QVariant &resposta)
    {
        if (field.value() != resposta)
            field.setValue(resposta);
        m_digitado = &field;
        aplica(Responde);
    }

protected:
    // Behind the last field Enter leaves the focus here. A field of the header that was passed by gets it.
    void focusInEvent(QFocusEvent *) override
    {
        if (const Field *missing = falta())
            foca(missing->objectName());
    }

    // Takes the answers anew: the document gets those that apply to it now.
    void aplica(Ocasiao) override
    {
        m_documento = {};
        for (Entrada &entry : cabecalho())
            pergunta(entry, true, true);

        // While a number of the header is corrected, the credit stays as it is.
        const Field *missing = falta();
        if (!m_completo || !missing || missing != m_digitado || !dynamic_cast<const MaskField *>(missing)) {
            m_completo = !m_documento.cancelamento() && !missing;
            auto entry = m_entradas.begin() + qsizetype(cabecalho().size());
            for (const Painel &frame : std::span(quadros()).subspan(1)) {
                const bool shown = m_completo && frame.existe(m_documento);
                for (size_t i = 0; i < frame.campos.size(); ++i)
                    pergunta(*entry++, shown, false);
                painel(QString::fromLatin1(frame.nome)).setVisible(shown);
            }
        }
        if (mudou)
            mudou();
    }

private:
    std::span<Entrada> cabecalho() { return std::span(m_entradas).first(quadros().front().campos.size()); }

    // Keeps the focus, and what was typed, in a field whose number is wrong.
    void recusa(const char *nome, const QString &codigo, std::function<bool(const QString &)> errado)
    {
        Field &field = campo(QString::fromLatin1(nome));
        field.leaving = [&field, codigo, errado = std::move(errado)] {
            if (field.isEmpty() || !errado(field.value().toString()))
                return true;
            MostraMensagem(codigo);
            return false;
        };
    }

    // Fields have their places from the beginning, and appear when an answer calls for them; those of the header stay.
    void pergunta(Entrada &entrada, bool quadro, bool fica)
    {
        Field &field = *entrada.field;
        const bool exists = quadro && (!entrada.campo.existe || entrada.campo.existe(m_documento));
        if (QSizePolicy policy = field.sizePolicy(); policy.retainSizeWhenHidden() != exists) {
            policy.setRetainSizeWhenHidden(exists);
            field.setSizePolicy(policy);
        }
        ajusta(entrada, m_documento, Responde, quadro, true);
        // A single choice needs no choosing.
        if (auto *combo = qobject_cast<ComboField *>(&field); combo && entrada.vale && combo->count() == 1) {
            combo->setValue(combo->firstCode());
            combo->setEditable(false);
        }
        if (entrada.vale && !field.isEmpty() && m_documento.has(field.column()))
            m_documento.atribui(field.column(), field.value());
        field.setVisible(entrada.vale || fica);
    }

    TipoNovoDocumento m_documento;
    const Field *m_digitado = nullptr;
    bool m_completo = false;
};

frmNovaKelta::frmNovaKelta(QWidget *parent)
    : Dialogo(u"Novo Documento"_s, parent), m_entradas(new Entradas(this)), m_proximo(new QLabel(this))
{
    setObjectName(u"frmNovaKelta"_s);
    m_conteudo->addWidget(scrolling(m_entradas, this), 1);
    m_conteudo->addWidget(m_proximo);
    m_ok = botao("cmdOk", u"&Ok"_s, [this] { confirma(); });
    m_ok->setDefault(true);
    botao("cmdCancelar", u"&Cancelar"_s, [this] { Dialogo::reject(); })->setAutoDefault(false);
    botaoAjuda([this] {
        const Field *field = FocusGuard::focusedField();
        showHelp(field ? field->label() : windowTitle(), {u"Esc: desiste do documento"_s});
    });
    tamanho(1180, 700);

    m_entradas->mudou = [this] { mostraProximo(); };
    mostraProximo();
}

void frmNovaKelta::reject()
{
    if (m_entradas->desiste())
        Dialogo::reject();
}

void frmNovaKelta::mostraProximo()
{
    const Field *missing = m_entradas->falta();
    m_proximo->setText(missing ? u"A preencher: "_s + missing->label() : QString());
    m_ok->setEnabled(!missing);
}

void frmNovaKelta::confirma()
{
    const Confirmacao result = Confirma_Novo_Documento(m_entradas->documento());
    m_id = result.idDeclaracao;
    if (m_id)
        return accept();
    const Recusa &refused = result.recusa;
    // A person's registration is typed anew, not corrected.
    if (refused.campo == u"Nu_Matricula_CEI" && refused.codigo != u"0009090" && !empresa(m_entradas->documento()))
        m_entradas->responde(m_entradas->campo(refused.campo), QVariant());
    m_entradas->focaColuna(refused.campo);
}

qint64 NovoDocumento(QWidget *janela)
{
    frmNovaKelta dialog(janela);
    dialog.exec();
    return dialog.idDeclaracao();
}
