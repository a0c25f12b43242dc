#include "ipi.h"

#include "framework/periodos.h"

// Periods as the lists show them, and in the order of time. The columns of a period share the end of their names.

namespace {

QString month(const Row &row, const char *column)
{
    return gMeses[std::clamp(row.text(column).toInt(), 0, 13)].trimmed();
}

// "Março / 2005"
template <Coluna mes, Coluna ano> QString Mes(const Row &row)
{
    return month(row, mes.nome) + u" / "_s + row.text(ano.nome);
}

// The period of a book in which something was entered: "1º Dec / Março / 2005"
template <Coluna parte, Coluna mes, Coluna ano> QString Escrituracao(const Row &row)
{
    const QString year = row.text(ano.nome), number = row.text(mes.nome);
    const QString period = PeriodoLivroIPI(year, number, row.text(parte.nome));
    const QString part = period.endsWith(u'0') ? QString() : DescrevePeriodo(period).left(6) + u" / "_s;
    return part + Mes<mes, ano>(row);
}
template <Coluna parte> QString MesInteiro(const Row &row)
{
    const QString part = row.text(parte.nome);
    return part.isEmpty() ? u"0"_s : part;
}

// What a ressarcimento is of: a month until 1998, "Março/1998", since then a quarter, "1º Trimestre/2005".
template <Coluna mes, Coluna trimestre, Coluna ano> QString Ressarcimento(const Row &row)
{
    const QString year = row.text(ano.nome);
    return (year.toInt() <= 1998 ? month(row, mes.nome) : row.text(trimestre.nome) + u"º Trimestre"_s) + u'/' + year;
}
template <Coluna mes, Coluna trimestre, Coluna ano> QString OrdemRessarcimento(const Row &row)
{
    const QString year = row.text(ano.nome);
    return year + (year.toInt() <= 1998 ? u'0' + row.text(mes.nome) : row.text(trimestre.nome) + u"00"_s);
}

constexpr auto noLivro = Escrituracao<"In_Decendio_Escrituracao", "In_Mes_Escrituracao", "In_Ano_Escrituracao">;
QString noLivroSeguinte(const Row &row)
{
    QString period = noLivro(row);
    return period.count(u'/') == 1 ? period.remove(u' ') : period;
}
constexpr auto mesInteiro = MesInteiro<"In_Decendio_Escrituracao">;

constexpr ColunaDerivada derivadas[] = {
    {"IPI_RESSARCIMENTO_CP_PERIODO", "No_Periodo_Ressarcimento", Mes<"In_Mes_CP", "In_Ano_CP">},
    {"IPI_RESSARCIMENTO_CP_PERIODO", "In_Decendio_Escrituracao_CP", MesInteiro<"In_Decendio_Escrituracao_CP">},
    {"IPI_RESSARCIMENTO_CP_PERIODO", "No_Periodo_Escrituracao",
     Escrituracao<"In_Decendio_Escrituracao_CP", "In_Mes_Escrituracao_CP", "In_Ano_Escrituracao_CP">},

    {"IPI_NF_EXTEMPORANEOS", "In_Decendio_Escrituracao", mesInteiro},
    {"IPI_NF_EXTEMPORANEOS", "No_Periodo", noLivro},

    {"IPI_RESSARCIMENTO_CREDITOS", "No_Periodo_Ressarcimento",
     Ressarcimento<"In_Mes_Ressarcimento", "In_Trimestre_Ressarcimento", "In_Ano_Ressarcimento">},
    {"IPI_RESSARCIMENTO_CREDITOS", "No_Periodo_Ressarcimento_Inv",
     OrdemRessarcimento<"In_Mes_Ressarcimento", "In_Trimestre_Ressarcimento", "In_Ano_Ressarcimento">},
    {"IPI_RESSARCIMENTO_CREDITOS", "In_Decendio_Escrituracao", mesInteiro},
    {"IPI_RESSARCIMENTO_CREDITOS", "No_Periodo_Escrituracao", noLivro},

    {"IPI_LIVRO_APOS_RESSARCIMENTO", "In_Decendio", MesInteiro<"In_Decendio">},
    // An emptied answer stands for "Sim".
    {"IPI_LIVRO_APOS_RESSARCIMENTO", "Co_Movimento_Periodo",
     [](const Row &row) { return row.text("Co_Movimento_Periodo") == u"01" ? u"01"_s : u"02"_s; }},

    {"IPI_RESSARCIMENTO_CP_APOS_PERIODO", "No_Periodo_Ressarcimento", Mes<"In_Mes_CP_Apos", "In_Ano_CP_Apos">},
    {"IPI_RESSARCIMENTO_CP_APOS_PERIODO", "No_Periodo_Ressarcimento_Inv",
     [](const Row &row) { return QString(row.text("In_Ano_CP_Apos") + row.text("In_Mes_CP_Apos")); }},
    {"IPI_RESSARCIMENTO_CP_APOS_PERIODO", "In_Decendio_Escrituracao_CP_Apos",
     MesInteiro<"In_Decendio_Escrituracao_CP_Apos">},
    {"IPI_RESSARCIMENTO_CP_APOS_PERIODO", "No_Periodo_Escrituracao",
     Escrituracao<"In_Decendio_Escrituracao_CP_Apos", "In_Mes_Escrituracao_CP_Apos", "In_Ano_Escrituracao_CP_Apos">},

    {"IPI_RESSARCIMENTO_APOS_PERIODO", "No_Periodo_Ressarcimento",
     Ressarcimento<"In_Mes_Apos_Ressarcimento", "In_Trimestre_Apos_Ressarcimento", "In_Ano_Apos_Ressarcimento">},
    {"IPI_RESSARCIMENTO_APOS_PERIODO", "No_Periodo_Ressarcimento_Inv",
     OrdemRessarcimento<"In_Mes_Apos_Ressarcimento", "In_Trimestre_Apos_Ressarcimento", "In_Ano_Apos_Ressarcimento">},
    {"IPI_RESSARCIMENTO_APOS_PERIODO", "In_Decendio_Escrituracao", mesInteiro},
    {"IPI_RESSARCIMENTO_APOS_PERIODO", "No_Periodo_Escrituracao", noLivroSeguinte},

    {"IPI_RESSARCIMENTO_TRANSMITIDOS_PA_CORRENTE", "No_Periodo_Ressarcimento",
     Ressarcimento<"In_Mes_Periodo_Ressarcimento", "In_Trimestre_Periodo_Ressarcimento",
                   "In_Ano_Periodo_Ressarcimento">},
    {"IPI_RESSARCIMENTO_TRANSMITIDOS_PA_CORRENTE", "No_Periodo_Ressarcimento_Inv",
     OrdemRessarcimento<"In_Mes_Periodo_Ressarcimento", "In_Trimestre_Periodo_Ressarcimento",
                        "In_Ano_Periodo_Ressarcimento">},
    {"IPI_RESSARCIMENTO_TRANSMITIDOS_PA_CORRENTE", "In_Decendio_Escrituracao", mesInteiro},
    {"IPI_RESSARCIMENTO_TRANSMITIDOS_PA_CORRENTE", "No_Periodo_Escrituracao", noLivroSeguinte},
};

} // namespace

extern const FamiliaCredito DerivadasIPI{.formas = {}, .derivadas = derivadas};
