#include "entry/condicoes.h"
#include "framework/dicionario.h"
#include "previdencia.h"
#include "regras_comuns.h"
#include "verification/pendencias.h"

// The contributions that were withheld from a person (117)

namespace {

constexpr Coluna fonte = "Nu_CNPJ_CEI";
bool comCPF(const Row &row) { return row.text(fonte.nome).size() == 11; }
bool cpfErrado(const Row &row) { return comCPF(row) && !ValidaCPF(row.text(fonte.nome)); }
bool cpfProprio(const Row &row) { return row.text(fonte.nome) == gDeclaracao.Nu_CPF_CNPJ; }
bool descontoMaior(const Row &row)
{
    return row.money("Va_Contribuicao_Descontada") > row.money("Va_Remuneracao_Recebida");
}
bool repetida(const Row &row)
{
    return ExisteOutraLinha(u"CONTRIB_PREV_CONTRIBUICOES_DESCONTADAS"_s, row, {fonte.nome});
}
bool beneficenteDeOutro(const Row &row)
{
    return row.flag("In_Entidade_Beneficente") && CategoriaDoSegurado() != u"03";
}
template <bool retificadora> bool VencidaHaMuito(const Row &row)
{
    return gDeclaracao.retificadora() == retificadora && MaisDeCincoAnos(row.text("Da_Vencimento_Competencia"));
}
bool regimeProprio(const Row &row)
{
    return ExisteRegistro(u"PJ_REGIME_PROPRIO_PREVIDENCIA"_s, u"CNPJ = ?"_s, {row.text(fonte.nome)});
}

Falha fonteErrada(const Field &campo, const FichaForm &form)
{
    const QString number = campo.value().toString();
    if (number.size() != 11)
        return CnpjCeiErrado(campo, form);
    return {.codigo = ValidaCPF(number) ? QString() : u"1170200"_s};
}

constexpr Regra descontadas[] = {
    {"1170005", Vazio<"In_Ano_Competencia">, "In_Ano_Competencia"},
    {"1170006", Vazio<"In_Mes_Competencia">, "In_Mes_Competencia"},
    {"1170035", Alguma<DeOutroAno, DeOutroMes>, "In_Ano_Competencia"},
    {"1170040", Vazio<fonte>, fonte.nome},
    {"1170010", Todas<Nao<comCPF>, NemCnpjNemCei<fonte>>, fonte.nome},
    {"1170200", cpfErrado, fonte.nome},
    {"1170240", cpfProprio, fonte.nome},
    {"1170250", Todas<comCPF, Marcado<"In_Entidade_Beneficente">>, fonte.nome},
    {"1170020", CeiErrado<fonte>, fonte.nome},
    {"1170030", CnpjErrado<fonte>, fonte.nome},
    {"1170210", Todas<comCPF, Vazio<"No_Empresa_Equiparado">>, "No_Empresa_Equiparado"},
    {"1170220", Todas<comCPF, NomeCurto<"No_Empresa_Equiparado", ComBrancos>>, "No_Empresa_Equiparado"},
    {"1170230", Todas<comCPF, NomeSoNumeros<"No_Empresa_Equiparado", ComBrancos>>, "No_Empresa_Equiparado"},
    {"1170050", Vazio<"No_Empresa_Equiparado">, "No_Empresa_Equiparado"},
    {"1170060", NomeCurto<"No_Empresa_Equiparado", ComBrancos>, "No_Empresa_Equiparado"},
    {"1170070", NomeSoNumeros<"No_Empresa_Equiparado", ComBrancos>, "No_Empresa_Equiparado"},
    {"1170080", Zerado<"Va_Remuneracao_Recebida">, "Va_Remuneracao_Recebida"},
    {"1170090", Zerado<"Va_Contribuicao_Descontada">, "Va_Contribuicao_Descontada"},
    {"1170100", descontoMaior, "Va_Contribuicao_Descontada"},
    {"1170110", repetida, fonte.nome},
    AoVerificar({"1170120", beneficenteDeOutro, "In_Entidade_Beneficente"}),
    AoVerificar({"1170140", VencidaHaMuito<false>, "In_Ano_Competencia", Prossegue}),
    AoVerificar({"1170150", VencidaHaMuito<true>, "In_Ano_Competencia", Prossegue}),
    AoDigitar({"1170130", Sempre, SemCampo, MessageBox::Information}),
};
constexpr Regra prazo[] = {
    AoVerificar({"1170145", VencidaHaMuito<false>, "In_Ano_Competencia", Prossegue}),
    AoVerificar({"1170155", VencidaHaMuito<true>, "In_Ano_Competencia", Prossegue}),
    AoVerificar({"1170170", regimeProprio, fonte.nome, Prossegue}),
};

void aceitaColar(GradeDetalhe &form)
{
    form.campo<TextField>(fonte.nome).setPaste([](const QString &text) {
        return SoDigitos(text) && Contem("11 12 14", QString::number(text.size())) ? text : QString();
    });
}

QList<Opcao> anos()
{
    return OpcoesCombo(u"CB_ANO"_s, u"Co_Ano <= ?"_s, {gDeclaracao.Da_Criacao_Declaracao.mid(4)});
}

constexpr char MascaraFonte[] = "999\\.999\\.999\\-99;99\\.999\\.99999\\/99;99\\.999\\.999\\/9999\\-99";

} // namespace

const Regras RegrasDescontadas = descontadas, PrazoDescontadas = prazo;

void Verifica_Ficha_Contribuicoes_Descontadas(const QString &ficha)
{
    VerificaLinhas(ficha, u"1170000"_s);
    if (ExisteRegistro(RetornaTabelaFicha(ficha), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}))
        GravaPendencia({.ficha = ficha, .codigo = u"1170160"_s}, SemCampo);
}

ListaDetalhe ListaContribuicoesDescontadas()
{
    return {
        .paineis = {
            {"Frame1", "", {
                MesCompetencia().emGrupo(Grupo::Chave).tituloNaGrade(""),
                AnoCompetencia().comOpcoes(anos).emGrupo(Grupo::Chave).tituloNaGrade(""),
                Campo{.coluna = fonte.nome,
                      .rotulo = "CNPJ/CEI/CPF (Este campo aceita a função colar < Ctrl + V >)",
                      .formato = MascaraFonte}
                    .emGrupo(Grupo::Chave).conferido(fonteErrada),
                Campo{.tipo = Livre, .coluna = "No_Empresa_Equiparado",
                      .rotulo = "Nome da Pessoa Física/Nome da Empresa ou Equiparada"}.emGrupo(Grupo::Chave),
                Campo{.tipo = Marca, .coluna = "In_Entidade_Beneficente", .rotulo = "Entidade Beneficente"}
                    .emGrupo(Grupo::Chave)}},
            {"fraValores", "", {
                {.tipo = Valor, .coluna = "Va_Remuneracao_Recebida", .rotulo = "Remuneração Recebida"},
                {.tipo = Valor, .coluna = "Va_Contribuicao_Descontada",
                 .rotulo = "Valor da Contribuição Descontada"}}}},
        .totais = {"Va_Contribuicao_Descontada"},
        .colunas = {{"In_Ano_Mes_Competencia", u"Competência"_s}, {fonte.nome, u"CNPJ/CEI/CPF"_s},
                    {"In_Entidade_Beneficente"}, {"Va_Remuneracao_Recebida"}, {"Va_Contribuicao_Descontada"},
                    {"No_Empresa_Equiparado", u"Nome da Pessoa Física/ Empresa/ Equiparada"_s}},
        .ordem = fonte.nome, .limite = 99, .altera = true, .primeiro = "In_Mes_Competencia",
        .alteravel = "Va_Remuneracao_Recebida", .prepara = aceitaColar};
}
