#include "piscofins_comum.h"

#include "CabecalhoCredito.h"
#include "condicoes_credito.h"
#include "framework/forms/criticas.h"
#include "framework/identificadores.h"
#include "framework/registros.h"

#include <set>

bool CreditoMensal()
{
    return gDeclaracao.declaracaoCompensacao() && gCredito.PISPASEPCofins.Co_Periodo_Credito == "02";
}

// Compensations of these credits may name a process from the time of shorter numbers.
static bool ate2013() { return Contem("08 09", gDeclaracao.Co_Tipo_Credito); }

QString MesDoPeriodo(int ordem)
{
    const TipoCreditoPISPASEPCofins &credit = gCredito.PISPASEPCofins;
    return CreditoMensal() ? credit.In_Mes.texto()
                           : DoisDigitos(PrimeiroMesTrimestre(credit.In_Trimestre).toInt() + ordem - 1);
}

QList<Opcao> MesesDoPeriodo()
{
    QList<Opcao> months;
    for (int i = 1; i <= (CreditoMensal() ? 1 : 3); ++i)
        months.append({MesDoPeriodo(i), gMeses[std::clamp(MesDoPeriodo(i).toInt(), 1, 12)]});
    return months;
}

QString MesEAno(const QString &mes)
{
    return gMeses[std::clamp(mes.toInt(), 1, 12)] + u'/' + gCredito.PISPASEPCofins.In_Ano;
}

QString RetornaInicioPeriodoCredito() { return u"01"_s + MesDoPeriodo(1) + gCredito.PISPASEPCofins.In_Ano; }
QString RetornaFimPeriodoCredito()
{
    const QString month = MesDoPeriodo(3), year = gCredito.PISPASEPCofins.In_Ano;
    return DiasDoMes(year, month) + month + year;
}

const char *TextoGuardado(const std::string &texto)
{
    static std::set<std::string> known;
    return known.insert(texto).first->c_str();
}

Painel TabelaMensal(const char *nome, const std::vector<LinhaMensal> &linhas)
{
    const auto name = [](const char *begin, const char *end) { return TextoGuardado(std::string(begin) + end); };
    Painel panel{nome};
    panel.colunas = {QString()};
    for (const Opcao &month : MesesDoPeriodo())
        panel.colunas.append(month.texto);
    const int months = int(panel.colunas.size()) - 1;
    if (months > 1)
        panel.colunas.append(u"Total"_s);
    for (const LinhaMensal &line : linhas) {
        for (int i = 0; i < months; ++i) {
            static constexpr const char *fields[] = {"(1)", "(2)", "(3)"}, *columns[] = {"_Mes1", "_Mes2", "_Mes3"};
            const Campo month{name(line.campo, fields[i]), Valor, name(line.coluna, columns[i]), line.rotulo,
                              line.formato};
            panel.campos.push_back(line.digitada ? month : month.fechado());
        }
        if (months > 1)
            panel.campos.push_back(Campo{name(line.campo, "(0)"), Valor, name(line.coluna, "_Total"), line.rotulo,
                                         line.formato}.fechado());
    }
    return panel;
}

Painel PeriodoDoCredito()
{
    Painel panel{"fraPeriodo", "Período do Crédito", {
        {"cboCo_Forma_Tributacao", Combo, "Co_Forma_Tributacao", "Forma de Tributação no Período", "",
         "CB_FORMA_TRIBUTACAO"}}};
    if (gDeclaracao.declaracaoCompensacao() && Contem("08 09 18 19", gDeclaracao.Co_Tipo_Credito))
        panel.campos.push_back({"cboCo_Periodo_Credito", Combo, "Co_Periodo_Credito", "Tipo do Período do Crédito", "",
                                "CB_PERIODO_CREDITO"});
    panel.campos.push_back({"cboIn_Trimestre", Combo, "In_Trimestre", "Trimestre", "", "CB_TRIMESTRE"});
    if (CreditoMensal())
        panel.campos.push_back({"cboIn_Mes", Combo, "In_Mes", "Mês", "", "CB_PAMES"});
    panel.campos.push_back({"cboIn_Ano", Mascara, "In_Ano", "Ano", "9999"});
    return panel;
}

Painel ValoresDoCredito(bool digitados, bool parteDigitada)
{
    Painel panel{"PicSaldoPISPASEP", "Valores do Crédito", {}};
    const auto add = [&](const char *name, const char *column, const char *label, bool typed = false) {
        const Campo field{name, Valor, column, label};
        panel.campos.push_back(typed ? field : field.fechado());
    };
    add("TDBNVa_Credito", "Va_Credito", "Valor do Crédito", digitados);
    if (gCredito.deCisao())
        add("TDBNVa_Credito_Sucessora", "Va_Credito_Sucessora", "Valor do Crédito da Sucessora", parteDigitada);
    if (gDeclaracao.declaracaoCompensacao()) {
        add("TDBNVa_Credito_Data_Transmissao", "Va_Credito_Data_Transmissao", "Crédito na Data da Transmissão",
            digitados);
        add("TDBNVa_Total_Debitos_KELTA", "Va_Utilizado", "Valor Utilizado nesta KELTA");
        add("TDBNVa_Saldo_Credito", "Va_Saldo_Credito", "Saldo do Crédito");
    } else {
        add("TDBNVa_Credito_PRessarcimento", "Va_Credito_Passivel_Ressarcimento", "Crédito Passível de Ressarcimento");
        add("TDBNVa_Pedido_Ressarcimento", "Va_Pedido_Ressarcimento", "Valor do Pedido de Ressarcimento");
    }
    return panel;
}

namespace {

constexpr auto processoAdministrativo = "99999\\.999999\\/9999\\-99";

// The year is that of the credit, and so is the month where there is but one.
Painel periodoApuracao()
{
    const Campo month = Campo{"cboIn_Mes_Apuracao", Combo, "In_Mes_Apuracao", "Mês"}.comOpcoes(MesesDoPeriodo);
    return {"fraPeriodoApuracao", "Período de Apuração do Crédito", {
        CreditoMensal() ? month.fechado() : month,
        Campo{"cboIn_Ano_Apuracao", Mascara, "In_Ano_Apuracao", "Ano", "9999"}.fechado()}};
}
void prepara(GradeDetalhe &form)
{
    form.poe("In_Ano_Apuracao", gCredito.PISPASEPCofins.In_Ano.texto());
    if (CreditoMensal())
        form.poe("In_Mes_Apuracao", MesDoPeriodo(1));
}

QList<Opcao> anosDeUtilizacao()
{
    return OpcoesCombo(u"CB_ANO"_s, u"Co_Ano BETWEEN ? AND ?"_s,
                       {gCredito.PISPASEPCofins.In_Ano.texto(), gDeclaracao.Da_Transmissao_Declaracao.mid(4)});
}

} // namespace

static constexpr char usoNaCisao[] = "Informe tudo o que foi utilizado antes da cisão e, do que foi utilizado depois "
                                     "dela, só o que a própria sucessora utilizou.";

std::vector<const char *> AvisosDaCisao()
{
    return gCredito.deCisao() ? std::vector{usoNaCisao} : std::vector<const char *>();
}

QString NotaDaCisao(const Row &)
{
    const QString text = QString::fromUtf8(usoNaCisao);
    // Amounts that are typed by month don't tell who deducted them.
    return Contem("12 13", gDeclaracao.Co_Tipo_Credito)
        ? text : text + u" O que ela utilizou é descontado por inteiro da parte que lhe coube."_s;
}

ListaDetalhe ListaDeducoes()
{
    return {.paineis = {periodoApuracao(),
                        {"fraPeriodoUtilizacao", "Período da Utilização do Crédito", {
                            {"cboIn_Mes_Utilizacao", Combo, "In_Mes_Utilizacao", "Mês", "", "CB_PAMES"},
                            Campo{"cboIn_Ano_Utilizacao", Combo, "In_Ano_Utilizacao", "Ano"}
                                .comOpcoes(anosDeUtilizacao)}},
                        {"fraValor", "", {{"TDBNVa_Deducao", Valor, "Va_Deducao", "Valor da Dedução"}}}},
            .totais = {"Va_Deducao"},
            .colunas = {{"No_MesAno_Apuracao", u"Período de Apuração do Crédito"_s},
                        {"No_MesAno_Utilizacao", u"Período da Utilização do Crédito"_s}, {"Va_Deducao"}},
            .ordem = "No_MesAno_Apuracao_Inv, No_MesAno_Utilizacao_Inv",
            .primeiro = "In_Mes_Apuracao",
            .avisos = AvisosDaCisao(),
            .prepara = prepara};
}

ListaDetalhe ListaCompensacoes()
{
    return {.paineis = {periodoApuracao(),
                        {"fraCompensacao", "", {
                            Campo{"TDBMNu_Processo", Mascara, "Nu_Processo", "Número do Processo Administrativo",
                                  ate2013() ? MascaraProcesso : processoAdministrativo}
                                .conferido(DoValor<Critica_Numero_Processo>),
                            Campo{"TDBMNu_Kelta", Mascara, "Nu_KELTA", "Nº KELTA", MascaraDocumento}
                                .conferido([](const Field &field, const FichaForm &) {
                                    return Critica_Numero_Documento(field.value().toString());
                                }),
                            {"TDBNVa_Compensado", Valor, "Va_Compensado", "Valor Compensado"}}}},
            .totais = {"Va_Compensado"},
            .colunas = {{"No_MesAno_Apuracao", u"Período de Apuração do Crédito"_s}, {"Nu_Processo"}, {"Nu_KELTA"},
                        {"Va_Compensado"}},
            .ordem = "No_MesAno_Apuracao_Inv, Va_Compensado DESC",
            .primeiro = "In_Mes_Apuracao",
            .avisos = AvisosDaCisao(),
            .prepara = prepara};
}

namespace {

// Where the credits of a type have their deductions and their compensations
struct Tabelas {
    const char *tipos, *deducoes, *compensacoes;
};
constexpr Tabelas tabelas[] = {
    {"08 09", "PISPASEP_COFINS_DEDUCOES_NAOCUMULATIVO_EXPORTACAO", "PISPASEP_COFINS_COMPENSA_NAOCUMULATIVO_EXPORTACAO"},
    {"10 11", "PISPASEPCOFINS_DEDUCOES_NAOCUMULATIVO_MERC_INTERNO", ""},
    {"18 19", "PISPASEP_COFINS_DEDUCOES_CREDITOS_EXCETO_EMBALAGENS",
     "PISPASEP_COFINS_COMPENSACOES_CREDITOS_EXCETO_EMBALAGENS"},
    {"22 23", "PISPASEP_COFINS_DEDUCOES_CREDITOS_EMBALAGENS", "PISPASEP_COFINS_COMPENSACOES_CREDITOS_EMBALAGENS"},
};

// Whether another row has the same values. Below an assessed credit only its own rows count.
template <auto tabela, Coluna... colunas> bool repetida(const Row &row)
{
    const auto found = std::ranges::find_if(tabelas, [](const Tabelas &t) {
        return Contem(t.tipos, gDeclaracao.Co_Tipo_Credito);
    });
    return found != std::end(tabelas)
        && (row.has("Id_Sequencia_PAI")
                ? ExisteOutraLinha(QString::fromLatin1(found->*tabela), row, {"Id_Sequencia_PAI", colunas.nome...})
                : ExisteOutraLinha(QString::fromLatin1(found->*tabela), row, {colunas.nome...}));
}

// The contribution became non-cumulative in February 2004.
bool cofinsAntesDe2004(const Row &row)
{
    return gDeclaracao.Co_Tipo_Credito == "09" && row.text("In_Ano_Apuracao") + row.text("In_Mes_Apuracao") < u"200402";
}

constexpr auto deducaoRepetida = repetida<&Tabelas::deducoes, "No_MesAno_Apuracao_Inv", "No_MesAno_Utilizacao_Inv">;
bool utilizadaAntes(const Row &row)
{
    return row.text("In_Ano_Utilizacao") + row.text("In_Mes_Utilizacao")
        < row.text("In_Ano_Apuracao") + row.text("In_Mes_Apuracao");
}
constexpr Regra deducao[] = {
    {"0720010|0770010|0810010|085:0851110", SemCodigo<"In_Mes_Apuracao">, "In_Mes_Apuracao"},
    {"0770015", cofinsAntesDe2004, "In_Mes_Utilizacao", Prossegue},
    {"0720015|0770016|0810016|085:0851116", SemCodigo<"In_Mes_Utilizacao">, "In_Mes_Utilizacao"},
    {"0720017|0770017|0810017|085:0851117", SemCodigo<"In_Ano_Utilizacao">, "In_Ano_Utilizacao"},
    {"0720020|0770020|0810020|085:0851120", Zerado<"Va_Deducao">, "Va_Deducao"},
    {"0720030|0770030|0810030|085:0851130", deducaoRepetida, "In_Mes_Apuracao"},
    {"0720040|0770040|0810040|085:0851140", utilizadaAntes, "In_Mes_Apuracao"},
};

constexpr auto semProcesso = Vazio<"Nu_Processo">, semKelta = Vazio<"Nu_KELTA">;
bool processoInvalido(const Row &row)
{
    const QString number = row.text("Nu_Processo");
    return ate2013() ? NumeroProcessoInvalido(number) : ProcessoAdministrativoInvalido(number);
}
// Conditions on the number of the earlier declaration, where that is given
template <bool (*errado)(const QString &numero, const Row &)> bool kelta(const Row &row)
{
    const QString number = row.text("Nu_KELTA");
    return !number.isEmpty() && errado(number, row);
}
bool invalida(const QString &numero, const Row &) { return NumeroDocumentoInvalido(numero) != NumeroAceito; }
bool deOutro(const QString &numero, const Row &)
{
    return NumeroDocumentoInvalido(numero, gDeclaracao.Co_Tipo_Contribuinte, gDeclaracao.Nu_CPF_CNPJ,
                                   gCredito.In_Credito_Sucedida, gCredito.Nu_CNPJ_Sucedida) != NumeroAceito;
}
bool naoCompensa(const QString &numero, const Row &)
{
    const int kind = EspecieNumeroDocumento(numero);
    return kind != 3 && kind != 7;
}
bool deOutroCredito(const QString &numero, const Row &) { return numero.mid(18, 2) != gDeclaracao.Co_Tipo_Credito; }
// Whether it was sent after this document or after the one that this rectifies
bool posterior(const QString &numero, const Row &)
{
    return Posterior(DataNumeroDocumento(numero), gDeclaracao.dataReferencia());
}
bool corrige(const QString &numero, const Row &) { return EspecieNumeroDocumento(numero) > 4; }
// A declaration uses the credit of months that are over, and may use that of several. What a later one has used doesn't
// count here, unless that only corrects an earlier use.
bool deOutraEpoca(const QString &numero, const Row &row)
{
    const QString date = DataNumeroDocumento(numero);
    return InverteData(date).left(6) <= row.text("In_Ano_Apuracao") + row.text("In_Mes_Apuracao")
        || Posterior(date, gDeclaracao.Da_Transmissao_Declaracao) || numero == gDeclaracao.Nu_KELTA_Retificado
        || (posterior(numero, row) && !corrige(numero, row));
}
constexpr auto processoRepetido = repetida<&Tabelas::compensacoes, "No_MesAno_Apuracao_Inv", "Nu_Processo">;
constexpr auto keltaRepetida = repetida<&Tabelas::compensacoes, "No_MesAno_Apuracao_Inv", "Nu_KELTA">;
constexpr auto valorRepetido = repetida<&Tabelas::compensacoes, "No_MesAno_Apuracao_Inv", "Va_Compensado">;
constexpr Regra compensacao[] = {
    {"0730010|0780010", SemCodigo<"In_Mes_Apuracao">, "In_Mes_Apuracao"},
    {"0780015", cofinsAntesDe2004, "Nu_Processo", Prossegue},
    {"0730020|0780020", Todas<semProcesso, semKelta>, "Nu_Processo"},
    {"0730030|0780030", Nao<Alguma<semProcesso, semKelta>>, "Nu_Processo"},
    {"0730050|0780050", kelta<invalida>, "Nu_KELTA"},
    {"0730040|0780040", processoInvalido, "Nu_Processo"},
    {"0730055|0780055", Zerado<"Va_Compensado">, "Va_Compensado"},
    {"0730060|0780060", Todas<Nao<semKelta>, keltaRepetida>, "Nu_KELTA"},
    {"0730070|0780070", kelta<deOutro>, "Nu_KELTA"},
    {"0730075|0780075", kelta<naoCompensa>, "Nu_KELTA"},
    {"0730080|0780080", kelta<deOutroCredito>, "Nu_KELTA"},
    {"0730085|0780085", kelta<deOutraEpoca>, "Nu_KELTA"},
    {"0730090|0780090", Todas<Nao<semProcesso>, processoRepetido>, "Nu_Processo"},
    {"0730087|0780087", kelta<posterior>, "Nu_KELTA", MessageBox::Information},
    {"0730095|0780095", Todas<kelta<corrige>, valorRepetido>, "Nu_KELTA", MessageBox::Information},
};

} // namespace

const Regras RegrasDeducao = deducao, RegrasCompensacao = compensacao;

// Whether a deduction or compensation is the successor's own. A row that doesn't tell the day counts from the month or
// the year after the split.
static bool daSucessora(const Row &uso)
{
    const QString split = InverteData(gCredito.Da_Evento_Sucedida);
    if (uso.has("In_Mes_Utilizacao"))
        return uso.text("In_Ano_Utilizacao") + uso.text("In_Mes_Utilizacao") > split.left(6);
    const QString process = uso.text("Nu_Processo");
    if (!process.isEmpty())
        return process.size() == 17 && process.mid(11, 4) > split.left(4);
    const QString number = uso.has("Nu_KELTA") ? uso.text("Nu_KELTA") : QString();
    return !number.isEmpty() && InverteData(DataNumeroDocumento(number)) > split
        && ConfereDVNumeroDocumento(number, gDeclaracao.Co_Tipo_Contribuinte, gDeclaracao.Nu_CPF_CNPJ)
            == DocumentoValido;
}

Money UsadoPelaSucessora(const QString &tabela, const QString &coluna, const QString &condicao,
                         const QVariantList &valores)
{
    Money used;
    if (gCredito.deCisao())
        for (Query row(u"SELECT * FROM %1 WHERE %2"_s.arg(tabela, condicao), valores); row.next();)
            if (daSucessora(row))
                used += row.money(coluna.toLatin1());
    return used;
}

Money ParteDaSucessora(Money saldo, Money usado, Money percentual)
{
    const Money whole = saldo + usado, left = whole.percent(percentual) - usado;
    return left < Money() && usado <= MaiorParte(whole, percentual) ? Money() : left;
}

bool UtilizadaDepoisDaTransmissao(const Row &deducao)
{
    const QString month = deducao.text("In_Mes_Utilizacao"), year = deducao.text("In_Ano_Utilizacao");
    return Posterior(DiasDoMes(year, month) + month + year, gDeclaracao.Da_Transmissao_Declaracao);
}
