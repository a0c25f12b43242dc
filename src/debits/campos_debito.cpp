#include "campos_debito.h"

#include "framework/datas.h"
#include "framework/registros.h"

Exigencia ExigeImovel(const QString &grupo, const QString &receita)
{
    struct Receita { const char *grupo, *codigo; Exigencia exigencia; };
    static constexpr Receita receitas[] = {
        {"06", "", Obrigatorio},
        {"13", "7051", Obrigatorio},
        {"14", "5300", Obrigatorio},        // fine for a late ITR return
        {"14", "7036", Opcional},           // interest and fine that may cover several properties
        {"14", "7049", Opcional},
    };
    for (const Receita &r : receitas)
        if (grupo == QLatin1String(r.grupo) && (!*r.codigo || receita.startsWith(QLatin1String(r.codigo))))
            return r.exigencia;
    return Ausente;
}

Exigencia ExigeMatriculaCEI(const Row &debito)
{
    const QString code = debito.text("Co_Receita"), quarter = debito.text("In_Trimestre_Apuracao");
    if (!gDeclaracao.pessoaJuridica() || debito.text("In_Grupo_Tributo") != u"22"
        || (code != u"298506" && code != u"298507"))
        return Ausente;
    // The last month of a quarter tells whether the quarter reaches December 2015.
    const QString month = quarter.toInt() > 0 ? UltimoMesTrimestre(quarter) : debito.text("In_Mes_Apuracao");
    return (debito.text("In_Ano_Apuracao") + month).toInt() >= 201512 ? Obrigatorio : Ausente;
}
