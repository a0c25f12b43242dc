#include "formas_debito.h"

#include "campos_debito.h"
#include "framework/forms/criticas.h"
#include "framework/identificadores.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "periodos_debito.h"
#include "regras_debito.h"

#include <climits>

namespace {

// Checks before the focus leaves a field

Falha refuseIf(bool wrong, const char *codigo) { return {.codigo = QString::fromLatin1(wrong ? codigo : "")}; }

Falha criticaCnpj(const Field &campo, const FichaForm &)
{
    return refuseIf(!ValidaCNPJ(campo.value().toString()), "0920020");
}

template <Coluna codigo> Falha criticaOitoDigitos(const Field &campo, const FichaForm &)
{
    return refuseIf(DV8DigitosInvalido(campo.value().toString()), codigo.nome);
}

Falha criticaRegistroExportacao(const Field &campo, const FichaForm &)
{
    const QString number = campo.value().toString();
    return refuseIf(number.size() != 12 || SoZeros(number), "1040066");
}

Falha criticaCEI(const Field &campo, const FichaForm &)
{
    const QString number = campo.value().toString(), repeated = Mensagem_NIT_Repetido(number, u"NOVA"_s, u"MC"_s);
    return {.codigo = !repeated.isEmpty() ? repeated : ValidaCEI(number) ? QString() : u"0009080"_s};
}

template <Coluna codigo> Falha criticaNotificacao(const Field &campo, const FichaForm &)
{
    return refuseIf(campo.value().toString().size() != 19, codigo.nome);
}

template <Coluna codigo> Falha criticaProcesso(const Field &campo, const FichaForm &)
{
    const QString number = campo.value().toString();
    return refuseIf(SoZeros(number) || NumeroProcessoInvalido(number), codigo.nome);
}

Falha criticaVencimento(const Field &campo, const FichaForm &)
{
    return refuseIf(!ValidaData(campo.value().toString()), "0005010");
}

// When a debit has a field, and what it holds until something is typed

bool deEmpresa(const Row &) { return gDeclaracao.pessoaJuridica(); }
PartesPeriodo partes(const Row &d) { return PartesDoPeriodo(d.text("In_Periodicidade")); }
bool comAno(const Row &d) { return !SemCodigo<"In_Ano_Apuracao">(d); }
bool porTrimestre(const Row &d) { return partes(d).trimestre; }
bool comTrimestre(const Row &d) { return porTrimestre(d) && comAno(d); }
bool comMes(const Row &d) { return partes(d).mes && comAno(d); }
bool comDia(const Row &d) { return partes(d).dia && !SemCodigo<"In_Mes_Apuracao">(d); }
constexpr auto controlado = Marcado<"In_Controle_Processo">;
constexpr auto porProcesso = Alguma<controlado, Nao<Um<"In_Grupo_Tributo", "13">>>;
constexpr auto porNotificacao = Nao<porProcesso>;
bool comImovel(const Row &d) { return ExigeImovel(gGrupoTributo, d.text("Co_Receita")) != Ausente; }
bool comMatricula(const Row &d) { return ExigeMatriculaCEI(d) != Ausente; }

// An assessment is entered in steps: what it is known by, its dates, and then the rest.
bool identificado(const Row &d)
{
    const qsizetype process = d.text("In_Grupo_Tributo") == u"13" ? d.text("Nu_Processo").size() : 0;
    return d.text("Nu_AI_NL").size() == 19 || process == 15 || process == 17;
}
bool datado(const Row &d)
{
    return identificado(d) && d.text("Da_Ciencia_AI_NL").size() == 8 && d.text("Da_Vencimento_AI_NL").size() == 8;
}
// One already entered gives its dates to its next debit.
template <Coluna data> QString DataDoLancamento(const Row &d)
{
    if (!identificado(d))
        return {};
    const char *key = d.text("Nu_AI_NL").isEmpty() ? "Nu_Processo" : "Nu_AI_NL";
    return gBancoDados.value(u"SELECT %1 FROM DEBITO "
                             "WHERE Id_Declaracao = ? AND In_Grupo_Tributo = ? AND %2 = ? LIMIT 1"_s
                                 .arg(QLatin1String(data.nome), QLatin1String(key)),
                             {gDeclaracao.Id_Declaracao, d.text("In_Grupo_Tributo"), d.text(key)}).toString();
}

QString periodicidade(const Row &d) { return RetornaPeriodicidade(d.text("In_Grupo_Tributo"), d.text("Co_Receita")); }
// The number of the succeeded company is typed.
QString devedorProprio(const Row &d)
{
    return d.flag("In_Debito_Sucedida") ? QString() : gDeclaracao.Nu_CPF_CNPJ.texto();
}

// Codes that the taxpayer may owe: '1' companies, '2' persons, '3' both. One that he has added himself is for him.
QList<Opcao> receitas()
{
    const bool company = gDeclaracao.pessoaJuridica();
    return OpcoesReceitasTributo(gGrupoTributo, Contem(company ? "13 14" : "03 13 14", gGrupoTributo)
        ? u"(In_PJ_PF IN ('3', '%1') OR In_VSC = '1')"_s.arg(company ? 1 : 2) : QString());
}
QList<Opcao> anos(const Row &d) { return OpcoesAno(d.text("In_Grupo_Tributo"), d.text("Co_Receita")); }
QList<Opcao> trimestres(const Row &d) { return OpcoesTrimestre(d.text("In_Periodicidade")); }
QList<Opcao> meses(const Row &d)
{
    return OpcoesMes(d.text("In_Grupo_Tributo"), d.text("In_Periodicidade"), d.text("In_Ano_Apuracao"));
}
QList<Opcao> dias(const Row &d)
{
    return OpcoesDia(d.text("In_Periodicidade"), d.text("In_Ano_Apuracao"), d.text("In_Mes_Apuracao"));
}

// The part of the year, and that of the month, by the periodicity
void nomeiaParte(Field &field, const Row &d)
{
    static const QHash<QString, QString> parts = {{u"B"_s, u"Bimestre"_s}, {u"U"_s, u"Quadrimestre"_s},
                                                  {u"E"_s, u"Semestre"_s}, {u"S"_s, u"Semana"_s},
                                                  {u"Q"_s, u"Quinzena"_s}, {u"X"_s, u"Decêndio"_s}};
    const bool ofYear = field.column() == "In_Trimestre_Apuracao";
    const QString label = ofYear ? u"Trimestre"_s : u"Dia"_s;
    field.setLabel(ofYear == porTrimestre(d) ? parts.value(d.text("In_Periodicidade"), label) : label);
}

// Fields. Those of group Chave are typed for a new debit only, those of Linha can also be altered later.

constexpr auto Chave = Grupo::Chave;
using Campos = std::vector<Campo>;
Campos operator+(Campos a, const Campos &b)
{
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

Campo mascara(const char *nome, const char *coluna, const char *rotulo, const char *formato, Critica critica,
              int largura = 0)
{
    return {.nome = nome, .coluna = coluna, .rotulo = rotulo, .formato = formato, .grupo = Chave, .largura = largura,
            .aoSair = critica};
}
Campo marca(const char *nome, const char *coluna, const char *rotulo)
{
    return {.nome = nome, .tipo = Marca, .coluna = coluna, .rotulo = rotulo, .grupo = Chave};
}
Campo lista(const char *nome, const char *coluna, const char *rotulo, int largura, const char *fonte = "")
{
    return {.nome = nome, .tipo = Combo, .coluna = coluna, .rotulo = rotulo, .fonte = fonte, .grupo = Chave,
            .largura = largura};
}
Campo data(const char *nome, const char *coluna, const char *rotulo, const char *dica = "",
           Critica critica = DaData<Critica_Data>)
{
    return {.nome = nome, .tipo = Data, .coluna = coluna, .rotulo = rotulo, .grupo = Chave, .aoSair = critica,
            .dica = dica};
}
Campo valor(const char *nome, const char *coluna, const char *rotulo, Grupo grupo)
{
    return {.nome = nome, .tipo = Valor, .coluna = coluna, .rotulo = rotulo, .grupo = grupo};
}

Campo devedor(const char *rotulo)
{
    return mascara("tdbmNu_CNPJ", "Nu_CNPJ", rotulo, MascaraCNPJ, criticaCnpj, 18);
}
const Campo cnpj = devedor("CNPJ").por(Textos<"In_Debito_Sucedida">).comecaCom(devedorProprio);
const Campo sucedida = marca("ChkIn_Debito_Sucedida", "In_Debito_Sucedida", "Débito de Sucedida").somente(deEmpresa);
const Campo receita{.nome = "cboCo_Receita", .tipo = Combo, .coluna = "Co_Receita",
                    .rotulo = "Código da Receita / Denominação", .formato = "9999\\-99", .grupo = Chave, .largura = 70,
                    .opcoes = receitas};
const Campo imovel = mascara("TDBMNu_Imovel", "Nu_Imovel", "Número do Imóvel", "9999999\\-9",
                             criticaOitoDigitos<"0005140">).somente(comImovel);
const Campo unidade = mascara("TDBMCo_Unidade", "Co_Unidade", "Código da Unidade", "99\\.9\\.99\\.99\\-9",
                              criticaOitoDigitos<"1040060">);
const Campo registro = mascara("TDBMCo_Reg_Exportacao", "Co_Reg_Exportacao", "Registro de Exportação",
                               "99\\/9999999\\-999", criticaRegistroExportacao);
const Campo matricula{.nome = "TDBMNu_Matricula_CEI", .coluna = "Nu_Matricula_CEI", .rotulo = "Matrícula CEI",
                      .formato = MascaraCEI, .aoSair = criticaCEI, .dica = SemCAEPF, .vale = comMatricula};

const Campo controle = marca("chkIn_Controle_Processo", "In_Controle_Processo", "Débito Controlado em Processo");
Campo processo(Critica critica = criticaProcesso<"0005030">)
{
    return mascara("TDBMNu_Processo", "Nu_Processo", "Número do Processo", MascaraProcesso, critica, 20)
        .quando(controlado).somente(porProcesso);
}
constexpr auto DezenoveDigitos = "9999999999999999999";
const Campo numeroNL = mascara("TDBMNu_AI_NL", "Nu_AI_NL", "Número da Notificação de Lançamento", DezenoveDigitos,
                               criticaNotificacao<"0920182">, 20).somente(porNotificacao);
const Campo numeroAI = mascara("TDBNu_AI_NL", "Nu_AI_NL", "Número do AI/NL", DezenoveDigitos,
                               criticaNotificacao<"0930055">, 20);
Campos datasAI(const char *ciencia, const char *vencimento)
{
    // In group 13 an assessment is known by its number or by that of its process.
    constexpr auto ofKind = [](const Row &d) { return QString::number(porProcesso(d)); };
    return {data("TDBMDa_Ciencia_AI_NL", "Da_Ciencia_AI_NL", ciencia,
                 "Data da Ciência do Auto de Infração ou Notificação de Lançamento")
                .quando(identificado).por(ofKind).comecaCom(DataDoLancamento<"Da_Ciencia_AI_NL">),
            data("TDBMDa_Vencimento_AI_NL", "Da_Vencimento_AI_NL", vencimento,
                 "Data de Vencimento do Auto de Infração ou Notificação de Lançamento")
                .quando(identificado).por(ofKind).comecaCom(DataDoLancamento<"Da_Vencimento_AI_NL">)};
}

Campo vencimento(const char *rotulo, Critica critica = DaData<Critica_Data>)
{
    return data("TDBMDa_Vencimento_Imposto", "Da_Vencimento_Imposto", rotulo, "", critica);
}
constexpr auto TributoOuQuota = "Data de Vencimento do Tributo/Quota";
const Campos periodo = {
    Campo{.nome = "lblPeriodicidade", .tipo = Combo, .coluna = "In_Periodicidade", .rotulo = "Periodicidade",
          .fonte = "CB_PERIODICIDADE1"}.fechado().por(Textos<"Co_Receita">).comecaCom(periodicidade),
    lista("cboIn_Ano_Apuracao", "In_Ano_Apuracao", "Período de Apuração", 5, "CB_ANO")
        .quando(Nao<Vazio<"In_Periodicidade">>).comOpcoes(anos).por(Textos<"Co_Receita">),
    lista("cboIn_Trimestre_Apuracao", "In_Trimestre_Apuracao", "Trimestre", 14).somente(porTrimestre)
        .quando(comTrimestre).comOpcoes(trimestres).por(Textos<"Co_Receita", "In_Ano_Apuracao">).comecaCom(Fixo<"0">)
        .ajustado(nomeiaParte),
    lista("cboIn_Mes_Apuracao", "In_Mes_Apuracao", "Mês", 14, "CB_PAMES").somente(Nao<porTrimestre>)
        .quando(comMes).comOpcoes(meses).por(Textos<"Co_Receita", "In_Ano_Apuracao">).comecaCom(Fixo<"00">),
    lista("cboIn_Dia_Apuracao", "In_Dia_Apuracao", "Dia", 4)
        .quando(comDia).comOpcoes(dias).por(Textos<"Co_Receita", "In_Ano_Apuracao", "In_Mes_Apuracao">)
        .comecaCom(Fixo<"00">).ajustado(nomeiaParte),
};

constexpr auto Devido = "Va_Total_Debito", Compensado = "Va_Total_Compensado";
const Campos valores = {
    valor("TDBNVa_Principal_Debito", "Va_Principal_Debito", "Principal", Grupo::Linha),
    valor("TDBNVa_Multa_Debito", "Va_Multa_Debito", "Multa", Grupo::Linha),
    valor("TDBNVa_Juros_Debito", "Va_Juros_Debito", "Juros", Grupo::Linha),
    valor("TDBNVa_Total_Debito", Devido, "Total", Grupo::Nenhum),
};
const Campo receitaBruta = valor("TDBNVa_Receita_Acumulada", "Va_Receita_Acumulada", "Receita Bruta Acumulada",
                                 Grupo::Linha);
const Campo percentual{.nome = "TDBNVa_Percentual", .tipo = Valor, .coluna = "Va_Percentual", .rotulo = "Percentual",
                       .largura = 6};
// An assessment has its own amounts, of which a part is offset.
const Campo principalLancado = valor("TDBNVa_Principal_Debito", "Va_Principal_Debito", "Principal", Chave);
const Campo multaLancada = valor("TDBNVa_Multa_Debito", "Va_Multa_Debito", "Multa", Chave);
const Campo principal =
    valor("TDBNVa_Principal_Compensado", "Va_Principal_Compensado", "Principal", Grupo::Linha);
const Campo multa = valor("TDBNVa_Multa_Compensado", "Va_Multa_Compensado", "Multa", Grupo::Linha);
const Campo juros = valor("TDBNVa_Juros_Compensado", "Va_Juros_Compensado", "Juros", Grupo::Linha);
const Campo total = valor("TDBNVa_Total_Compensado", Compensado, "Total", Grupo::Nenhum);

// Forms, with one panel for each row of fields

struct Forma {
    const char *grupo;          // empty: all others
    std::vector<Painel> paineis;
    QList<GridColumn> colunas;
    const char *primeiro = "cboCo_Receita";                 // field where a new debit begins
    const char *alteravel = "TDBNVa_Principal_Debito";      // the same for an altered one
};
const Painel fraReceita{"fraReceita", "", {receita}};
const Painel fraDevedorReceita{"fraReceita", "", {sucedida, cnpj, receita, imovel}};
const Painel fraPeriodo{"fraPeriodo", "", periodo + Campos{vencimento(TributoOuQuota)}};
const Painel fraPeriodoOutros{"fraPeriodo", "", periodo + Campos{vencimento(TributoOuQuota, criticaVencimento)}};
const Painel fraProcesso{"fraOutra", "", {controle, processo()}};
const Painel fraDevedor{"fraOutra", "", {sucedida, cnpj, controle, processo()}};
const Painel fraValores{"FraValores", "Valores", valores};

// Columns of the lists; a title that is missing is that of the field.
GridColumn coluna(const char *nome, const QString &titulo = {}) { return {nome, titulo}; }
const GridColumn receitaNaGrade = coluna("Co_Receita", u"Código da Receita"_s);
const GridColumn periodoNaGrade = coluna("No_Pa", u"Período de Apuração"_s);
const GridColumn vencimentoNaGrade = coluna("Da_Vencimento_Imposto", u"Data de Vencimento"_s);
const GridColumn processoNaGrade = coluna("Nu_Processo", u"Nº Processo"_s);
const GridColumn cnpjNaGrade = coluna("Nu_CNPJ"), imovelNaGrade = coluna("Nu_Imovel"), totalNaGrade = coluna(Devido);

const Forma formas[] = {
    {.grupo = "01",
     .paineis = {fraReceita, fraPeriodo, {"fraOutra", "", {cnpj, controle, processo()}}, fraValores},
     .colunas = {cnpjNaGrade, receitaNaGrade, periodoNaGrade, coluna("Da_Vencimento_Imposto"), processoNaGrade,
                 totalNaGrade}},
    {.grupo = "06",
     .paineis = {{"fraImovel", "", {imovel, sucedida, cnpj}}, fraReceita, fraPeriodo, fraProcesso, fraValores},
     .colunas = {cnpjNaGrade, receitaNaGrade, imovelNaGrade, periodoNaGrade, vencimentoNaGrade, processoNaGrade,
                 totalNaGrade},
     .primeiro = "TDBMNu_Imovel"},
    {.grupo = "07",
     .paineis = {fraReceita, fraPeriodoOutros, fraDevedor,
                 {"FraValores", "Valores", Campos{receitaBruta, percentual} + valores}},
     .colunas = {cnpjNaGrade, receitaNaGrade, periodoNaGrade,
                 coluna("Da_Vencimento_Imposto", u"Data de Venc. do Tributo/ Quota"_s), processoNaGrade,
                 coluna("Va_Receita_Acumulada"), totalNaGrade}},
    {.grupo = "13",
     .paineis = {{"FraNL", "Dados do Auto de Infração / Notificação de Lançamento",
                  Campos{controle.comecaCom(Fixo<"1">), processo(criticaProcesso<"0920180">), numeroNL}
                      + datasAI("Ciência do AI / NL", "Vencimento AI / NL")},
                 fraDevedorReceita,
                 {"fraPeriodo", "", periodo + Campos{vencimento("Data do Vencimento do Tributo")}},
                 {"fraDebito", "Valores do Débito", {principalLancado, multaLancada}},
                 {"FraValores", "Valores Compensados", {principal, multa, juros, total}}},
     .colunas = {cnpjNaGrade, processoNaGrade, coluna("Nu_AI_NL", u"N° Notificação de Lançamento"_s),
                 coluna("Da_Vencimento_AI_NL", u"Vencimento AI/NL"_s), coluna("Da_Ciencia_AI_NL", u"Ciência AI/NL"_s),
                 receitaNaGrade, imovelNaGrade, periodoNaGrade, coluna("In_Periodicidade"),
                 coluna("Da_Vencimento_Imposto", u"Vencimento do Tributo"_s),
                 coluna("Va_Total_Compensado", u"Total Compensado"_s),
                 coluna("In_Controle_Processo", u"Controlado em processo"_s)},
     .primeiro = "TDBMNu_Processo", .alteravel = "TDBNVa_Principal_Compensado"},
    {.grupo = "14",
     .paineis = {{"FraAI_NL", "Dados do Auto de Infração/ Notificação de Lançamento",
                  Campos{numeroAI} + datasAI("Ciência do AI/NL", "Vencimento do AI/NL")},
                 fraDevedorReceita,
                 {"fraPeriodo", "", periodo + Campos{controle, processo()}},
                 {"fraDebito", "Valor do Débito", {principalLancado}},
                 {"FraValores", "Valores Compensados", {principal, juros, total}}},
     .colunas = {coluna("Nu_AI_NL", u"Nº AI/ NL"_s), coluna("Da_Vencimento_AI_NL", u"Vencimento AI/NL"_s),
                 coluna("Da_Ciencia_AI_NL", u"Ciência  AI/NL"_s), cnpjNaGrade, receitaNaGrade, imovelNaGrade,
                 periodoNaGrade, processoNaGrade, coluna("Va_Total_Compensado")},
     .primeiro = "TDBNu_AI_NL", .alteravel = "TDBNVa_Principal_Compensado"},
    {.grupo = "15",
     .paineis = {{"fraCnpj", "", {devedor("CNPJ da Incorporação"), receita}},
                 {"fraPeriodo", "", periodo + Campos{vencimento("Data de Vencimento")}}, fraProcesso, fraValores},
     .colunas = {coluna("Nu_CNPJ", u"CNPJ"_s), receitaNaGrade, periodoNaGrade, vencimentoNaGrade, processoNaGrade,
                 totalNaGrade},
     .primeiro = "tdbmNu_CNPJ"},
    {.grupo = "18",
     .paineis = {{"fraExportacao", "", {unidade, registro, sucedida, cnpj}},
                 fraReceita, fraPeriodo, fraProcesso, fraValores},
     .colunas = {cnpjNaGrade, receitaNaGrade, coluna("Co_Unidade"), coluna("Co_Reg_Exportacao"), periodoNaGrade,
                 vencimentoNaGrade, processoNaGrade, totalNaGrade},
     .primeiro = "TDBMCo_Unidade"},
    {.grupo = "22",
     .paineis = {fraReceita,
                 {"fraPeriodo", "", periodo + Campos{matricula, vencimento(TributoOuQuota, criticaVencimento)}},
                 fraDevedor, fraValores},
     .colunas = {cnpjNaGrade, receitaNaGrade, periodoNaGrade, coluna("Nu_Matricula_CEI"),
                 coluna("Da_Vencimento_Imposto"), processoNaGrade, totalNaGrade}},
    {.grupo = "",
     .paineis = {fraReceita, fraPeriodoOutros, fraDevedor, fraValores},
     .colunas = {cnpjNaGrade, receitaNaGrade, periodoNaGrade, coluna("Da_Vencimento_Imposto"), processoNaGrade,
                 totalNaGrade}},
};

// Of an assessment only the part that is offset adds up.
bool assessed(const Row &debit) { return Contem("13 14", debit.text("In_Grupo_Tributo")); }
bool notAssessed(const Row &debit) { return !assessed(debit); }

} // namespace

const Formula FormulasDebito[] = {
    {"DEBITO", "Va_Total_Debito", "Va_Principal_Debito Va_Multa_Debito Va_Juros_Debito", false, notAssessed},
    {"DEBITO", "Va_Total_Compensado", "Va_Principal_Compensado Va_Multa_Compensado Va_Juros_Compensado", false,
     assessed},
};

ListaDetalhe ListaDebito(const QString &grupo)
{
    const Forma &form = *std::find_if(std::begin(formas), std::end(formas),
                                      [&](const Forma &f) { return !*f.grupo || grupo == QLatin1String(f.grupo); });
    std::vector<Painel> panels = form.paineis;
    if (Contem("13 14", grupo))
        for (Painel &panel : std::span(panels).subspan(1))
            panel.vale = datado;
    if (!gDeclaracao.pessoaJuridica())
        for (Painel &panel : panels)
            for (Campo &field : panel.campos)
                if (QLatin1String(field.coluna) == "Nu_CNPJ") {
                    field = field.fechado();
                    field.rotulo = "CPF";
                    field.formato = MascaraCPF;
                }
    return {
        .paineis = panels, .totais = {Devido, Compensado}, .colunas = form.colunas,
        .ordem = "Nu_CNPJ, Co_Receita, In_Ano_Apuracao, In_Trimestre_Apuracao, In_Mes_Apuracao, In_Dia_Apuracao",
        .fixas = {{u"In_Grupo_Tributo"_s, grupo}}, .limite = INT_MAX, .altera = true,
        .primeiro = form.primeiro,
        .alteravel = form.alteravel, .regras = {RegrasDebito(grupo)},
    };
}
