#include "NovaKelta.h"

#include "condicoes.h"
#include "novo_documento.h"

#include "framework/forms/FichaForm.h"
#include "framework/identificadores.h"
#include "framework/mensagens.h"
#include "platform/forms/FocusGuard.h"
#include "platform/system/Help.h"

using namespace condicoes;

namespace {

template <Coluna tabela, Coluna condicao = ""> QList<Opcao> Lista(const Row &)
{
    return OpcoesCombo(QString::fromLatin1(tabela.nome), QString::fromLatin1(condicao.nome));
}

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

qsizetype digitos(QString mascara)
{
    static const QRegularExpression literal(u"\\\\."_s);
    return mascara.remove(literal).size();
}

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
}

// The credit of a succeeded company is held by that company.
void ajustaDetentor(Field &field, const Row &row)
{
    if (nit(row))
        return rotula(field, u"Número de Identificação do Trabalhador"_s, mascaraNIT);
    if (cei(row))
        return rotula(field, u"Matrícula CEI do Detentor do Crédito"_s, MascaraCEI);
    ajustaEstabelecimento(field, row);
    if (sucedida(row)) {
        field.setValue(row.text("Nu_CNPJ_Sucedida"));
        field.setEditable(false);
    }
}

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

// The dialog as rows of data: frames, and the controls in them.
struct Entrada {
    Campo campo;
    bool (*quando)(const Row &) = Sempre;       // an answer calls for the field, which has its place from the beginning
    QList<Opcao> (*opcoes)(const Row &) = nullptr;
    void (*ajusta)(Field &, const Row &) = nullptr;
    bool (*existe)(const Row &) = Sempre;       // other documents have no such field, nor a place for it

    Entrada so(bool (*documento)(const Row &)) const { Entrada e = *this; e.existe = documento; return e; }
};
struct Quadro {
    const char *nome, *titulo;
    bool (*quando)(const Row &);
    std::vector<Entrada> entradas;
    const char *dentro = "";
};

// Some credits are informed once, by their nature or in this kind of document.
constexpr auto soPrimeiraVez = Alguma<Todas<pedidoRessarcimento, SemAcao<"08 09 10 11 17 18 19">>,
                                      Todas<cei, Credito<"14">>, Todas<pessoa, Credito<"16">>>;
constexpr auto soEmProcesso = Alguma<Todas<compensacao, SemAcao<"22 23">>, Credito<"20">,
    Todas<Documento<"02">, SemAcao<"04">>>;

constexpr auto comForma = Alguma<anual, trimestral>;
constexpr auto periodoEscolhido = Alguma<pedidoRessarcimento, porTrimestre, porMes>;
constexpr auto comPeriodo = Todas<Nao<pedidoRessarcimento>, Credito<"08 09 18 19">>;
constexpr auto comAno = Alguma<Nao<comPeriodo>, periodoEscolhido>;

const std::vector<Quadro> &quadros()
{
    static const std::vector<Quadro> all = {
        {"fraDocumento", "Documento", Sempre, {
            {{"cboCo_Tipo_Contribuinte", Combo, "Co_Tipo_Contribuinte", "Tipo de Contribuinte", "",
                "CB_TIPO_CONTRIBUINTE"}, Sempre,
                Lista<"CB_TIPO_CONTRIBUINTE", "Co_Tipo_Contribuinte <> '04'">},
            {{"TDBMNu_CPF_CNPJ", Mascara, "Nu_CPF_CNPJ", "CNPJ", MascaraCNPJ}, Sempre, nullptr, ajustaContribuinte},
            {{"TDBMDa_Criacao_Declaracao", Data, "Da_Criacao_Declaracao", "Data de Criação"}},
            {{"cboCo_Qualificacao", Combo, "Co_Qualificacao", "Qualificação do Contribuinte", "",
                "CB_QUALIFICACAO"}, empresa,
                Lista<"CB_QUALIFICACAO">},
            {{"cboCo_Tipo_Documento", Combo, "Co_Tipo_Documento", "Tipo de Documento", "",
                "CB_TIPO_DOCUMENTO"}, Sempre, tiposDocumento},
            {{"cboCo_Tipo_Credito", Combo, "Co_Tipo_Credito", "Tipo de Crédito", "",
                "CB_TIPO_CREDITO"}, Sempre, tiposCredito},
            {{"cboCo_Oriundo_Acao_Judicial", Combo, "Co_Oriundo_Acao_Judicial", "Oriundo de Ação Judicial", "",
                "CB_ORIUNDO_ACAO_JUDICIAL"}, Sempre, OpcoesOrigem},
            {{"chkIn_PJ_Liquidacao_Voluntaria", Marca, "In_PJ_Liquidacao_Voluntaria",
                "Pessoa Jurídica Extinta por Liquidação Voluntária"}, empresa},
        }},
        {"fraCredito", "Identificação do Crédito Selecionado", Nao<cei>, {}},
        {"fraProcAnterior", "", Nao<soPrimeiraVez>, {
            {{"chkIn_ProcAdm_Anterior", Marca, "In_ProcAdm_Anterior", "Informado em Processo Administrativo Anterior"}},
            {{"TDBMNu_ProcAdm_Anterior", Mascara, "Nu_ProcAdm_Anterior", "Número do Processo", MascaraProcesso},
                processo},
            {{"cboCo_Natureza_Processo", Combo, "Co_Natureza_Processo", "Natureza"}, processo,
                Lista<"CB_NATUREZA_PROCESSO">},
        }, "fraCredito"},
        {"fraOutra", "", Nao<Alguma<soPrimeiraVez, soEmProcesso>>, {
            {{"chkIn_Outra_Kelta", Marca, "In_Outra_KElta", "Informado em Outro ZUN/KELTA"}},
            {{"TDBMNu_Kelta_Inicial", Mascara, "Nu_KElta_Inicial", "Nº do ZUN/KELTA Inicial", MascaraDocumento},
                outroDocumento},
            Entrada{{"TDBMNu_Ultima_Kelta", Mascara, "Nu_Ultima_KElta", "Nº do Último ZUN/KELTA", MascaraDocumento},
                outroDocumento}.so(empresa),
        }, "fraCredito"},
        {"picSituacao(0)", "", empresa, {
            {{"chkIn_Credito_Sucedida", Marca, "In_Credito_Sucedida", "Crédito de Sucedida"}},
            {{"TDBMNu_CNPJ_Sucedida", Mascara, "Nu_CNPJ_Sucedida", "CNPJ da Sucedida", MascaraCNPJ}, sucedida},
            {{"cboCo_Evento_Sucedida", Combo, "Co_Evento_Sucedida", "Situação Especial"}, sucedida, situacoes},
            {{"TDBMDa_Evento_Sucedida", Data, "Da_Evento_Sucedida", "Data do Evento"}, sucedida},
            {{"TDBNVa_Percentual_Sucedida", Valor, "Va_Percentual_Sucedida", "Percentual", "2", "", "", "CPO1", 8},
                Todas<sucedida, cisao>},
        }, "fraCredito"},
        {"FraIn_Credito_Terceiros", "", acaoJudicial, {
            {{"chkIn_Credito_Terceiros", Marca, "In_Credito_Terceiros", "Crédito de Terceiro"}},
            {{"TDBMNu_CNPJ_Terceiros", Mascara, "Nu_CNPJ_Terceiros", "CPF/CNPJ do Terceiro",
                "99\\.999\\.999\\/9999\\-99;999\\.999\\.999\\-99"}, Marcado<"In_Credito_Terceiros">},
        }, "fraCredito"},
        {"picSituacao(1)", "", Contribuinte<"02">, {
            {{"chkIn_Situacao_Especial_Titular", Marca, "In_Situacao_Especial_Titular",
                "Situação Especial do Titular do Crédito"}},
            {{"cboCo_Evento_Titular_Credito", Combo, "Co_Evento_Titular_Credito", "Evento"},
                Marcado<"In_Situacao_Especial_Titular">, situacoes},
        }, "fraCredito"},
        {"fraBeneficiarios", "", Todas<Contribuinte<"02">, Documento<"02">>, {
            {{"chkIn_Outros_Beneficiarios", Marca, "In_Outros_Beneficiarios", "Beneficiários Além do Contribuinte"}},
            {Campo{"TDBMDa_Alvara_Judicial", Data, "Da_Alvara_Judicial", "Data do Alvará Judicial"}.comLargura(18),
                Marcado<"In_Outros_Beneficiarios">},
        }, "fraCredito"},

        {"Picture2(1)", "Ressarcimento de IPI", SemAcao<"01 99">, {
            {{"TDBMNu_CNPJ_Estabelecimento", Mascara, "Nu_CNPJ_Estabelecimento", "CNPJ", MascaraCNPJ},
                Sempre, nullptr, ajustaEstabelecimento},
            {{"cboIn_Trimestre_Apuracao(0)", Combo, "In_Trimestre_Apuracao", "Trimestre-Calendário"}, Sempre,
                Lista<"CB_TRIMESTRE">},
            {{"cboIn_Ano_Apuracao(2)", Combo, "In_Ano_Apuracao", "Ano"}, Sempre, Anos<1999>},
            {{"chkIn_Optante_Simples", Marca, "In_Optante_Simples",
                "Empresa Não Optante pelo Simples no Trimestre-Calendário do Crédito"}},
            {{"chkIn_Litigando", Marca, "In_Litigando",
                "O Contribuinte não está Litigando sobre Matéria que possa Alterar o Valor do Crédito"}},
            {{"chkIn_EhMatriz", Marca, "In_EhMatriz",
                "Estabelecimento tinha condição de Matriz perante o CNPJ no P.A. do crédito"}},
            Entrada{{"chkIn_Matriz_IPI", Marca, "In_Matriz_IPI",
                "Matriz Contribuinte do IPI no Trimestre-Calendário do Crédito"}}.so(matriz),
        }},
        {"fraApuracaoIPI", "", Todas<SemAcao<"01 99">, Nao<processo>>, {
            Entrada{{"chkIn_IPI_MeEPP(0)", Marca, "In_IPI_MeEPP", "Microempresa ou EPP"}, comApuracao}
                .so(TrimestreEntre<10, 20043>),
            Entrada{{"cboIn_Mes_Apuracao_IPI(0)", Combo, "In_Mes_Apuracao_IPI", "Último Mês com Apuração Mensal"},
                Todas<comApuracao, microempresa>, mesesDoTrimestre}.so(TrimestreEntre<10, 20043>),
            Entrada{{"OptIn_IPI_Dec_Quinz", Escolha, "In_IPI_Dec_Quinz", "Apuração do IPI", "1 Decendial;2 Quinzenal"},
                Todas<comApuracao, Nao<mensalAteOFim>>}.so(TrimestreEntre<20041, 20043>),
            Entrada{{"OptIn_IPI_Dec_Mens", Escolha, "In_IPI_Dec_Mensal", "Apuração do IPI", "1 Decendial;2 Mensal"},
                comApuracao}.so(Nao<antesDe20044>),
            Entrada{{"chkIn_IPI_MeEPP(2)", Marca, "In_IPI_MeEPP",
                "Microempresa ou EPP desenquadrada no Trimestre-Calendário"}, comApuracao}
                .so(TrimestreEntre<20044, 20072>),
            Entrada{{"cboIn_Mes_Apuracao_IPI(2)", Combo, "In_Mes_Desenquadramento", "Mês de Desenquadramento"},
                Todas<comApuracao, microempresa>, mesesDoTrimestre}.so(TrimestreEntre<20044, 20072>),
        }, "Picture2(1)"},
        {"Picture2(2)", "Saldo Negativo de IRPJ/CSLL", SemAcao<"02 03">, {
            {{"cboCo_Forma_Tributacao_Lucro(0)", Combo, "Co_Forma_Tributacao", "Forma de Tributação do Lucro"}, Sempre,
                Lista<"CB_FORMA_TRIBUTACAO", "Co_Forma_Tributacao < '03'">},
            {{"cboCo_Forma_Apuracao(0)", Combo, "Co_Forma_Apuracao", "Forma de Apuração"}, Sempre,
                Lista<"CB_FORMA_APURACAO", "Co_Forma_Apuracao < '03'">},
            Entrada{{"cboIn_Trimestre_Apuracao(1)", Combo, "In_Trimestre_Apuracao", "Trimestre"}, Sempre,
                Lista<"CB_TRIMESTRE">}.so(trimestral),
            Entrada{{"cboIn_Ano_Apuracao(3)", Combo, "In_Ano_Apuracao", "Ano-Calendário"}, Sempre, anosSaldoNegativo}
                .so(trimestral),
            Entrada{{"cboIn_Exercicio(0)", Combo, "In_Exercicio", "Exercício"}, Sempre, exerciciosSaldoNegativo}
                .so(anual),
        }},
        {"FraPeriodo(0)", "", SemAcao<"02 03">, {
            {Campo{"TDBMDa_Inicial(0)", Data, "Da_Inicial", "Data Inicial do Período"}.comLargura(18), comForma},
            {Campo{"TDBMDa_Final(0)", Data, "Da_Final", "Data Final do Período"}.comLargura(18), comForma},
        }, "Picture2(2)"},
        {"Picture2(3)", "Pagamento Indevido ou a Maior", Todas<SemAcao<"04">, Nao<processo>>, {
            {{"cboCo_Tipo_Darf", Combo, "Co_Tipo_Darf", "Modelo Documento de Arrecadação"}, Sempre, tiposDarf},
            Entrada{Campo{"TDBMDa_Arrecadacao", Data, "Da_Arrecadacao", "Data de Arrecadação"}.comLargura(18)}
                .so(darfComData),
            Entrada{{"cboIn_Exercicio(1)", Combo, "In_Exercicio", "Exercício"}, Sempre, Anos<1996>}
                .so(Um<"Co_Tipo_Darf", "03">),
            Entrada{Campo{"TDBMNu_DARF_Numerado", Mascara, "Nu_Darf_Numerado", "Número do Documento de Arrecadação",
                "99999999999999999"}.comLargura(30)}.so(darfNumerado),
            Entrada{Campo{"TDBMCo_Receita", Mascara, "Co_Receita", "Código da Receita", "9999"}.comLargura(14)}
                .so(Um<"Co_Tipo_Darf", "01 02 03">),
            Entrada{{"cboIn_Grupo_Tributo", Combo, "In_Grupo_Tributo", "Grupo de Tributo", "", "TRIBUTO_GRUPO"}, Sempre,
                gruposTributo}.so(Um<"Co_Tipo_Darf", "01 02 03">),
        }},
        {"Picture2(4)", "IRRF de Cooperativas", SemAcao<"05">, {
            {Campo{"cboCo_Receita(1)", Combo, "Co_Receita", "Código da Receita / Denominação", "", "CB_RECEITA_IRRF"}
                .comLargura(85), Sempre,
                Lista<"CB_RECEITA_IRRF", "Co_Receita = '3280'">},
            {{"cboIn_Ano_Apuracao(1)", Combo, "In_Ano_Apuracao", "Ano-Calendário"}, Sempre, Anos<1996>},
        }},
        {"Picture2(5)", "IRRF de Juros sobre o Capital Próprio", SemAcao<"06">, {
            {{"cboCo_Receita(0)", Combo, "Co_Receita", "Código da Receita / Denominação"}, Sempre,
                Lista<"CB_RECEITA_IRRF", "Co_Receita = '5706'">},
            {{"cboCo_Forma_Tributacao_Lucro(1)", Combo, "Co_Forma_Tributacao", "Forma de Tributação do Lucro"}, Sempre,
                Lista<"CB_FORMA_TRIBUTACAO", "Co_Forma_Tributacao = '01'">},
            {{"cboCo_Forma_Apuracao(1)", Combo, "Co_Forma_Apuracao", "Forma de Apuração"}, Sempre,
                Lista<"CB_FORMA_APURACAO", "Co_Forma_Apuracao < '03'">},
            {{"cboIn_Ano_Apuracao(0)", Combo, "In_Ano_Apuracao", "Ano-Calendário"}, comForma, Anos<2003>},
            Entrada{{"cboIn_Trimestre_Apuracao(2)", Combo, "In_Trimestre_Apuracao", "Trimestre"}, Sempre,
                Lista<"CB_TRIMESTRE">}.so(trimestral),
        }},
        {"Picture2(6)", "Ação Judicial", acaoJudicial, {
            {{"TDBMNu_Processo_Habilitacao", Mascara, "Nu_Processo_Habilitacao",
                "Número do Processo de Habilitação do Crédito", MascaraProcesso}},
            {{"TDBMNu_Processo", Mascara, "Nu_Processo", "Número do Processo Judicial", numeroJudicial}},
            {{"TDBMNu_Secao", Livre, "Nu_Secao", "Seção Judiciária", "50", "", "", "CPO1", 30}},
            {{"TDBMNu_Vara", Mascara, "Nu_Vara", "Vara", "99"}},
            {{"chkIn_Julgado", Marca, "In_Julgado", "Transitou em Julgado"}},
            {{"TDBMDa_Transito_Julgado", Data, "Da_Transito_Julgado", "Data do Trânsito em Julgado"},
                Marcado<"In_Julgado">},
            {{"cboCo_Tipo_Acao", Combo, "Co_Tipo_Acao", "Tipo de Ação Judicial"}, Sempre, tiposAcao},
            Entrada{{"cboCo_Forma_Compensacao", Combo, "Co_Forma_Compensacao",
                "Forma de Compensação Segundo o Teor da Decisão"}, Sempre, Lista<"CB_FORMA_COMPENSACAO">}
                .so(Um<"Co_Tipo_Acao", "01">),
            Entrada{{"cboIn_Desistencia_Execucao", Combo, "In_Desistencia_Execucao",
                "Desistência ou Renúncia à Execução"}, Sempre, Lista<"CB_REPETICAO_INDEBITO">}.so(repeticaoIndebito),
            {Campo{"TDBMDa_Homologacao_Pedido", Data, "Da_Homologacao_Pedido", "Data da Homologação da Desistência"}
                .comLargura(28), Alguma<desistencia, renuncia>, nullptr, ajustaHomologacao},
        }},
        {"Picture2(7)", "PIS PASEP e Cofins (até Dez/2013)", SemAcao<"08 09 10 11 12 13">, {
            {{"cboCo_Forma_Tributacao_Lucro(2)", Combo, "Co_Forma_Tributacao", "Forma de Tributação no Período"},
                Sempre, Lista<"CB_FORMA_TRIBUTACAO", "Co_Forma_Tributacao < '04' OR Co_Forma_Tributacao > '07'">},
            Entrada{{"cboCo_Periodo_Credito(0)", Combo, "Co_Periodo_Credito", "Tipo do Período do Crédito"}, Sempre,
                Lista<"CB_PERIODO_CREDITO">}.so(comPeriodo),
            {{"cboIn_Trimestre(1)", Combo, "In_Trimestre", "Trimestre"}, comAno, Lista<"CB_TRIMESTRE">},
            {{"cboIn_Ano(1)", Combo, "In_Ano", "Ano"}, comAno, anosAte2014},
            Entrada{{"cboIn_Mes(0)", Combo, "In_Mes", "Mês"}, porMes, mesesDoTrimestre}.so(comPeriodo),
            {{"chkIn_Nao_Litigando(1)", Marca, "In_Nao_Litigando"}, Sempre, nullptr, ajustaLitigio},
            Entrada{{"chkIn_Exportacao_Periodo", Marca, "In_Exportacao_Periodo",
                "Empresa teve receita de exportação vinculada a crédito de exportação no período"}}
                .so(Credito<"08 09">),
            Entrada{{"chkIn_Suspensao_PISPASEPCOFINS", Marca, "In_Suspensao_PISPASEPCOFINS",
                "Empresa Adquiriu Matérias-Primas, Produtos Intermediários e Materiais de Embalagem com Suspensão de "
                "PIS/PASEP e COFINS"}}.so(Credito<"08 09 10 11">),
            Entrada{{"chkIn_Pessoa_Juridica_Comercial", Marca, "In_Pessoa_Juridica_Comercial",
                "Contribuinte é Pessoa Jurídica Comercial"}}.so(Credito<"12 13">),
        }},
        {"Picture2(8)", "Reembolso de Salário-Família e Salário-Maternidade", Todas<SemAcao<"14">, Nao<processo>>, {
            {{"TDBMNu_CNPJ_CEI_Det_Cred(0)", Mascara, "Nu_CNPJ_CEI_Det_Cred", "CNPJ", MascaraCNPJ},
                Sempre, nullptr, ajustaDetentor},
            {{"cboIn_Mes_Competencia(0)", Combo, "In_Mes_Competencia", "Mês de Competência"}, Sempre,
                Lista<"CB_MESCOMPETENCIA">},
            {{"cboIn_Ano_Competencia(0)", Combo, "In_Ano_Competencia", "Ano"}, Sempre, Anos<2004>},
        }},
        {"Picture2(9)", "Retenção", Todas<SemAcao<"15">, Nao<processo>>, {
            {{"TDBMNu_CNPJ_CEI_Det_Cred(1)", Mascara, "Nu_CNPJ_CEI_Det_Cred", "CNPJ", MascaraCNPJ},
                Sempre, nullptr, ajustaDetentor},
            {{"cboIn_Mes_Competencia(1)", Combo, "In_Mes_Competencia", "Mês de Competência"}, Sempre,
                Lista<"CB_MESCOMPETENCIA", "In_Mes <> '00' AND In_Mes <> '13'">},
            {{"cboIn_Ano_Competencia(1)", Combo, "In_Ano_Competencia", "Ano"}, Sempre, Anos<2004>},
        }},
        {"Picture2(10)", "Contribuição Previdenciária", Todas<SemAcao<"16">, Nao<processo>>, {
            {{"TDBMNu_CNPJ_CEI_Det_Cred(2)", Mascara, "Nu_CNPJ_CEI_Det_Cred", "CNPJ", MascaraCNPJ},
                Sempre, nullptr, ajustaDetentor},
            {{"cboIn_Mes_Competencia(2)", Combo, "In_Mes_Competencia", "Mês de Competência"}, Sempre,
                Lista<"CB_MESCOMPETENCIA">},
            {{"cboIn_Ano_Competencia(2)", Combo, "In_Ano_Competencia", "Ano"}, Sempre, anosContribuicao},
            Entrada{{"chkIn_Rec_Efetuado_Matricula_CEI", Marca, "In_Rec_Efetuado_Matricula_CEI",
                "Recolhimento Efetuado em Matrícula CEI"}}.so(Nao<cei>),
            {{"TDBMNu_Matricula_CEI", Mascara, "Nu_Matricula_CEI", "Matrícula CEI", MascaraCEI},
                Marcado<"In_Rec_Efetuado_Matricula_CEI">},
        }},
        {"Picture2(11)", "Reintegra", SemAcao<"17">, {
            {{"cboIn_Trimestre(0)", Combo, "In_Trimestre", "Trimestre"}, Sempre, Lista<"CB_TRIMESTRE">},
            {{"cboIn_Ano(0)", Combo, "In_Ano", "Ano"}, Sempre, Anos<2011>},
            {{"chkIn_Nao_Litigando(0)", Marca, "In_Nao_Litigando"}, Sempre, nullptr, ajustaLitigio},
        }},
        {"Picture2(13)", "PIS PASEP e Cofins (a partir de Jan/2014)", SemAcao<"18 19 22 23">, {
            {{"cboCo_Forma_Tributacao_Lucro(3)", Combo, "Co_Forma_Tributacao", "Forma de Tributação no Período"},
                Sempre, Lista<"CB_FORMA_TRIBUTACAO", "Co_Forma_Tributacao < '04' OR Co_Forma_Tributacao > '07'">},
            Entrada{{"cboCo_Periodo_Credito(1)", Combo, "Co_Periodo_Credito", "Tipo do Período do Crédito"}, Sempre,
                Lista<"CB_PERIODO_CREDITO">}.so(comPeriodo),
            {{"cboIn_Trimestre(2)", Combo, "In_Trimestre", "Trimestre"}, comAno, Lista<"CB_TRIMESTRE">},
            {{"cboIn_Ano(2)", Combo, "In_Ano", "Ano"}, comAno, Anos<2014>},
            Entrada{{"cboIn_Mes(1)", Combo, "In_Mes", "Mês"}, porMes, mesesDoTrimestre}.so(comPeriodo),
            {{"chkIn_Nao_Litigando(2)", Marca, "In_Nao_Litigando"}, Sempre, nullptr, ajustaLitigio},
        }},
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
        std::vector<Painel> paineis;
        for (const Quadro &quadro : quadros()) {
            paineis.push_back({quadro.nome, quadro.titulo, {}, quadro.dentro});
            for (const Entrada &entrada : quadro.entradas)
                paineis.back().campos.push_back(entrada.campo);
        }
        monta(paineis);
        m_conteudo->addStretch();

        recusa("TDBMNu_CPF_CNPJ", u"0000380"_s, [](const QString &numero) { return !ValidaCPF_CNPJ(numero); });
        recusa("TDBMNu_ProcAdm_Anterior", u"0000110"_s, [](QString numero) { return NumeroProcessoInvalido(numero); });
        const auto keltaErrado = [](const QString &numero) { return NumeroDocumentoInvalido(numero) == NumeroErrado; };
        recusa("TDBMNu_Kelta_Inicial", u"0000150"_s, keltaErrado);
        recusa("TDBMNu_Ultima_Kelta", u"0000170"_s, keltaErrado);
        for (Field *field : campos())
            connect(field, &Field::edited, this, [this, field] {
                Executa([&] { responde(*field, field->value()); });
            });
        atualiza();
        Field &criacao = campo(u"Da_Criacao_Declaracao"_s);
        responde(criacao, QDate::currentDate().toString(u"ddMMyyyy"_s));
    }

    const TipoNovoDocumento &documento() const { return m_documento; }
    std::function<void()> mudou;

    // The first field of the header that is still to be filled; null when the credit can be described.
    Field *falta() const
    {
        const std::vector<Entrada> &header = quadros().front().entradas;
        for (size_t i = 0; i < header.size(); ++i) {
            const QByteArray column = header[i].campo.coluna;
            const qsizetype size = column == "Nu_CPF_CNPJ" ? (pessoa(m_documento) ? 11 : 14)
                : header[i].campo.tipo == Data ? 8 : 1;
            const QString value = m_documento.text(column);
            if (header[i].campo.tipo != Marca && header[i].quando(m_documento)
                && (value.size() < size || value == u"00"))
                return campos()[qsizetype(i)];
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
        m_respostas[m_perguntas[&field]] = resposta;
        atualiza(&field);
    }

private:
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

    // Takes the answers anew: the document gets those that apply to it now.
    void atualiza(const Field *digitado = nullptr)
    {
        m_documento = {};
        auto field = campos().begin();
        for (const Entrada &entrada : quadros().front().entradas)
            mostra(**field++, entrada, true, true);

        // While a number of the header is corrected, the credit stays as it is.
        const Field *missing = falta();
        if (!m_completo || !missing || missing != digitado || !dynamic_cast<const MaskField *>(missing)) {
            m_completo = !m_documento.cancelamento() && !missing;
            for (const Quadro &quadro : std::span(quadros()).subspan(1)) {
                const bool shown = m_completo && quadro.quando(m_documento);
                for (const Entrada &entrada : quadro.entradas)
                    mostra(**field++, entrada, shown);
                painel(QString::fromLatin1(quadro.nome)).setVisible(shown);
            }
        }
        if (mudou)
            mudou();
    }

    // What does not apply is empty, and closed or hidden.
    void mostra(Field &field, const Entrada &entrada, bool frame, bool stays = false)
    {
        const bool exists = frame && entrada.existe(m_documento), asked = exists && entrada.quando(m_documento);
        if (QSizePolicy policy = field.sizePolicy(); policy.retainSizeWhenHidden() != exists) {
            policy.setRetainSizeWhenHidden(exists);
            field.setSizePolicy(policy);
        }
        if (field.isEditable() != asked)
            field.setEditable(asked);
        if (exists && entrada.opcoes)
            oferece(dynamic_cast<ComboField &>(field), entrada.opcoes(m_documento));
        if (asked && entrada.ajusta)
            entrada.ajusta(field, m_documento);
        if (!asked)
            mostraResposta(field, QVariant());
        else if (field.isEditable())
            mostraResposta(field, resposta(field));
        if (asked && !field.isEmpty() && m_documento.has(field.column()))
            m_documento.atribui(field.column(), field.value());
        field.setVisible(asked || stays);
    }

    static void mostraResposta(Field &field, const QVariant &resposta)
    {
        if (field.value().toString() != resposta.toString())
            field.setValue(resposta);
    }

    // What was answered, also before a passing choice that had no use for it. A number of another kind and the period
    // of another assessment are other questions.
    QVariant resposta(Field &field)
    {
        QString pergunta = field.objectName();
        const auto *masked = dynamic_cast<const MaskField *>(&field);
        if (masked)
            pergunta += QString::number(digitos(masked->mask()));
        if (m_documento.has("Co_Forma_Apuracao"))
            pergunta += m_documento.text("Co_Forma_Apuracao");
        m_perguntas[&field] = pergunta;
        const QVariant answer = m_respostas.value(pergunta);
        const bool branch = masked && masked->mask().startsWith(u'\\') && !answer.toString().isEmpty();
        return branch ? m_documento.text("Nu_CPF_CNPJ").left(8) + answer.toString().mid(8) : answer;
    }

    void oferece(ComboField &combo, const QList<Opcao> &opcoes)
    {
        QString codes;
        for (const Opcao &opcao : opcoes)
            codes += opcao.codigo + u' ';
        if (QString &offered = m_oferecidas[&combo]; offered != codes) {
            const bool fits = combo.count() > 0 || !offered.isEmpty();
            offered = codes;
            carregaCombo(combo, opcoes);
            if (!fits && !opcoes.isEmpty())
                combo.fitOptions(int(combo.label().size()) * 3 / 4);
        }
        // A single choice needs no choosing.
        if (opcoes.size() == 1) {
            combo.setValue(opcoes.first().codigo);
            combo.setEditable(false);
        }
    }

    QHash<const Field *, QString> m_perguntas;
    QHash<QString, QVariant> m_respostas;
    TipoNovoDocumento m_documento;
    QHash<ComboField *, QString> m_oferecidas;
    bool m_completo = false;
};

frmNovaKelta::frmNovaKelta(QWidget *parent)
    : Dialogo(u"Novo Documento"_s, parent), m_entradas(new Entradas(this)), m_rolagem(new QScrollArea(this)),
      m_proximo(new QLabel(this))
{
    setObjectName(u"frmNovaKelta"_s);
    m_rolagem->setFrameShape(QFrame::NoFrame);
    m_rolagem->setWidgetResizable(true);
    m_rolagem->setFocusPolicy(Qt::NoFocus);
    m_rolagem->setWidget(m_entradas);
    m_conteudo->addWidget(m_rolagem, 1);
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
    if (QWidget *field = focusWidget())
        m_rolagem->ensureWidgetVisible(field);
}

qint64 NovoDocumento(QWidget *janela)
{
    frmNovaKelta dialog(janela);
    dialog.exec();
    return dialog.idDeclaracao();
}
