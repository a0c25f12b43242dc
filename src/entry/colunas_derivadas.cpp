#include "colunas_derivadas.h"

#include "framework/consultas.h"
#include "framework/datas.h"

namespace {

struct Periodo {
    QByteArray prefixo, parte;
    QString (*nome)(const QString &codigo);
};
const Periodo periodos[] = {
    {"No_MesAno_", "In_Mes_", [](const QString &month) { return gMeses[std::clamp(month.toInt(), 0, 12)].trimmed(); }},
    {"No_TrimestreAno_", "In_Trimestre_", [](const QString &quarter) { return quarter + u"º Trimestre"_s; }},
};

} // namespace

void DerivaColunas(const QString &tabela, const Row &linha,
                   const std::function<void(const QByteArray &, const QString &)> &grava)
{
    // The fichas of the negative balance part the month from the year by blanks.
    const QString bar = tabela.startsWith(u"SALDO_NEGATIVO") ? u" / "_s : u"/"_s;
    for (const Column &column : gBancoDados.columns(tabela)) {
        const bool inverted = column.name.endsWith("_Inv");
        const QByteArray name = column.name.chopped(inverted ? 4 : 0);
        if (inverted && name.startsWith("Da_"))
            grava(column.name, InverteData(linha.text(name == "Da_PA" ? "Da_Periodo_Apuracao" : name)));
        for (const Periodo &period : periodos)
            if (name.startsWith(period.prefixo)) {
                const QByteArray suffix = name.sliced(period.prefixo.size());
                const QString part = linha.text(period.parte + suffix), year = linha.text("In_Ano_" + suffix);
                grava(column.name, inverted ? year + part : period.nome(part) + bar + year);
            }
    }
}
