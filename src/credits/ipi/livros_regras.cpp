#include "livros.h"

#include "framework/consultas.h"
#include "framework/periodos.h"
#include "framework/registros.h"

namespace {

// Whether a table has rows of the period that a row is of.
bool NoPeriodo(const QString &table, const Row &row)
{
    return ExisteRegistro(table, u"Id_Declaracao = ? AND In_Ano = ? AND In_Mes = ? AND In_Decendio = ?"_s,
                          {gDeclaracao.Id_Declaracao, row.text("In_Ano"), row.text("In_Mes"), row.text("In_Decendio")});
}

// ---- A line ----

template <Coluna tipo> bool CfopDesconhecido(const Row &row)
{
    return !ExisteCFOP(row.text("Co_CFOP"), TabelaCFOP(), QLatin1String(tipo.nome));
}
template <Coluna livro> bool CfopRepetido(const Row &row)
{
    return ExisteOutraLinha(QLatin1String(livro.nome), row, {"In_Ano", "In_Mes", "In_Decendio", "Co_CFOP"});
}
template <Coluna imposto> constexpr auto semValor =
    Todas<Zerado<"Va_Base_Calculo">, Zerado<imposto>, Zerado<"Va_Isentas_NTributadas">, Zerado<"Va_Outras">>;
template <Coluna imposto> constexpr auto baseSemImposto = Todas<Nao<Zerado<"Va_Base_Calculo">>, Zerado<imposto>>;

// Gifts and samples give a credit only in some cases.
constexpr auto bonificacao = Todas<Nao<Zerado<"Va_IPI_Creditado">>, Um<"Co_CFOP", "1910 1911 2910 2911">>;
bool exportacaoTributada(const Row &row)
{
    const bool taxed = !Zerado<"Va_Base_Calculo">(row) || !Zerado<"Va_IPI_Debitado">(row);
    return taxed && row.text("Co_CFOP").toInt() > (CFOPDeTresDigitos() ? 710 : 7100);
}

// ---- An imported line ----

bool deOutroAno(const Row &row) { return row.text("In_Ano") != gCredito.IPI.In_Ano_Apuracao.texto(); }
bool deOutroTrimestre(const Row &row)
{
    return TrimestreDoMes(row.text("In_Mes")) != gCredito.IPI.In_Trimestre_Apuracao.texto();
}
constexpr Regra doCredito[] = {
    AoImportar({"9011270", deOutroAno, "In_Ano"}),
    AoImportar({"9011270", deOutroTrimestre, "In_Mes"}),
};

// Each period of the credit has its summary. A line of another kind of period has none.
bool SemPeriodo(const Row &row)
{
    return !NoPeriodo(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, row);
}
QString codigoDoPeriodo(const Row &row)
{
    const QString part = row.text("In_Decendio"), month = row.text("In_Ano") + row.text("In_Mes");
    const int kind = RetornaPeriodicidadeIPI();
    const char *codes = part == u"0"        ? kind == 2 ? "011:9011260|012:9012260" : "011:9011220|012:9012220"
        : month > u"200904"                 ? "011:9011105|012:9012105"
        : kind == 2                         ? part == u"3" ? "011:9011240|012:9012240" : "9011250"
        : kind == 0 && month > u"2004"      ? "011:9011230|012:9012230" : "011:9011210|012:9012210";
    return CodigoDaFicha(codes, gFicha);
}
constexpr Regra periodo = AoImportar({.codigo = "9011210", .falha = SemPeriodo, .campo = "In_Decendio",
                                      .codigoAchado = codigoDoPeriodo});

constexpr int NaoImportando = Digitando | Verificando, JaDigitado = Verificando | Importando;
constexpr Regra entradas[] = {
    periodo,
    {"0110010", Vazio<"Co_CFOP">, "Co_CFOP"},
    Quando(JaDigitado, {"0110020|9011050", CfopDesconhecido<"1">, "Co_CFOP"}),
    {"0110030|9000080", CfopRepetido<"IPI_LIVRO_ENTRADAS">, "Co_CFOP"},
    {"0110040|9011030", semValor<"Va_IPI_Creditado">, "Va_Base_Calculo"},
    {"0110050|9011040", baseSemImposto<"Va_IPI_Creditado">, "Va_IPI_Creditado"},
    Quando(NaoImportando, {"0110053", bonificacao, "Va_IPI_Creditado", MessageBox::Information}),
};
constexpr Regra saidas[] = {
    periodo,
    {"0120010", Vazio<"Co_CFOP">, "Co_CFOP"},
    Quando(NaoImportando, {"0120070", exportacaoTributada, "Co_CFOP", Prossegue}),
    Quando(JaDigitado, {"0110020|9011050", CfopDesconhecido<"2">, "Co_CFOP"}),
    {"0120030|9000080", CfopRepetido<"IPI_LIVRO_SAIDAS">, "Co_CFOP"},
    {"0120040|9012030", semValor<"Va_IPI_Debitado">, "Va_Base_Calculo"},
    {"0120050|9012040", baseSemImposto<"Va_IPI_Debitado">, "Va_IPI_Debitado"},
};
constexpr RegrasFicha regras[] = {{"011", entradas}, {"012", saidas}};

// ---- A summary ----

constexpr auto semMovimento = Um<"Co_Movimento_Periodo", "01">;
template <Coluna livro> bool TemLinhas(const Row &row) { return NoPeriodo(QLatin1String(livro.nome), row); }
constexpr auto semCreditos =
    Todas<Zerado<"Va_Demais_Creditos">, Zerado<"Va_CE">, Zerado<"Va_CP">, Zerado<"Va_Estorno_Debitos">>;
constexpr auto semDebitos =
    Todas<Zerado<"Va_Outros_Debitos">, Zerado<"Va_Ressarcimento_Credito">, Zerado<"Va_Estorno_Creditos">>;

constexpr Regra resumoEntradas[] = {
    {"0110140", Todas<semMovimento, TemLinhas<"IPI_LIVRO_ENTRADAS">>, "Co_Movimento_Periodo"},
    {"0110130", Todas<semMovimento, Nao<semCreditos>>, "Co_Movimento_Periodo"},
};
constexpr Regra resumoSaidas[] = {
    {"0120140", Todas<semMovimento, TemLinhas<"IPI_LIVRO_SAIDAS">>, "Co_Movimento_Periodo"},
    {"0120130", Todas<semMovimento, Nao<semDebitos>>, "Co_Movimento_Periodo"},
};

} // namespace

extern const std::span<const RegrasFicha> RegrasLivrosIPI = regras;
const Regras LinhasDoCreditoIPI = doCredito;
const Regras ResumoEntradasIPI = resumoEntradas, ResumoSaidasIPI = resumoSaidas;
