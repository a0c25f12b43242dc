#include "colunas_derivadas.h"

#include "framework/datas.h"
#include "framework/periodos.h"
#include "framework/tabelas.h"
#include "platform/data/Database.h"

namespace {

// Columns of a period share the end of their names: No_MesAno_Apuracao, In_Mes_Apuracao, In_Ano_Apuracao.
using Linha = const Row &;
using Parte = const QByteArray &;
QString year(Linha row, Parte part) { return row.text("In_Ano_" + part); }
QString month(Linha row, Parte part) { return row.text("In_Mes_" + part); }
QString quarter(Linha row, Parte part) { return row.text("In_Trimestre_" + part); }

struct Derivada {
    const char *inicio, *fim;                   // of the name, around the part that it shares with others
    QString (*texto)(Linha row, Parte part);    // in a text "|" stands between a period and its year
};
constexpr Derivada derivadas[] = {
    {"Da_PA", "_Inv", [](Linha row, Parte) { return InverteData(row.text("Da_Periodo_Apuracao")); }},
    {"Da_", "_Inv", [](Linha row, Parte part) { return InverteData(row.text("Da_" + part)); }},
    {"No_MesAno_", "_Inv", [](Linha row, Parte part) { return year(row, part) + month(row, part); }},
    {"No_MesAno_", "", [](Linha row, Parte part) {
        return gMeses[std::clamp(month(row, part).toInt(), 1, 12)].trimmed() + u'|' + year(row, part);
    }},
    {"No_TrimestreAno_", "_Inv", [](Linha row, Parte part) { return year(row, part) + quarter(row, part); }},
    {"No_TrimestreAno_", "", [](Linha row, Parte part) {
        return quarter(row, part) + u"º Trimestre|"_s + year(row, part);
    }},
    {"In_Ano_Mes_", "", [](Linha row, Parte part) { return year(row, part) + month(row, part); }},
    {"Da_Vencimento_Competencia", "", [](Linha row, Parte part) {
        return Calcula_Vencimento_Contribuicao(month(row, "Competencia" + part), year(row, "Competencia" + part));
    }},
};

// How each derived column of a table is found, told once: an import asks with each line.
struct Passo {
    QByteArray coluna, parte;
    const Derivada *regra;              // null: one of the table's own
    const ColunaDerivada *propria;
};
const std::vector<Passo> &passos(const QString &tabela)
{
    static QHash<QString, std::vector<Passo>> known;
    const auto found = known.constFind(tabela);
    if (found != known.cend())
        return *found;
    std::vector<Passo> steps;
    for (const ColunaDerivada *own : gTabela<ColunaDerivada>)
        if (tabela == QLatin1String(own->tabela))
            steps.push_back({own->coluna, {}, nullptr, own});
    for (const Column &column : gBancoDados.columns(tabela)) {
        const QByteArray &name = column.name;
        if (std::ranges::any_of(steps, [&](const Passo &step) { return step.coluna == name; }))
            continue;
        const auto rule = std::find_if(std::begin(derivadas), std::end(derivadas), [&](const Derivada &d) {
            return name.startsWith(d.inicio) && name.endsWith(d.fim);
        });
        if (rule != std::end(derivadas))
            steps.push_back({name, name.sliced(qstrlen(rule->inicio)).chopped(qstrlen(rule->fim)), rule, nullptr});
    }
    return *known.insert(tabela, steps);
}

} // namespace

void DerivaColunas(const QString &tabela, const Row &linha,
                   const std::function<void(const QByteArray &, const QString &)> &grava)
{
    // The fichas of the negative balance leave blanks around the bar.
    const QString bar = tabela.startsWith(u"SALDO_NEGATIVO") ? u" / "_s : u"/"_s;
    for (const Passo &step : passos(tabela))
        grava(step.coluna, step.propria ? step.propria->texto(linha)
                                        : step.regra->texto(linha, step.parte).replace(u'|', bar));
}
