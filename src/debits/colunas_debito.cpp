#include "colunas_debito.h"

#include "framework/registros.h"
#include "framework/regras.h"
#include "framework/texto.h"

namespace {

template <Coluna mascara> QString masked(const QVariant &value)
{
    const QString text = value.toString().trimmed();
    return text.isEmpty() ? text : FormataMascara(text, QString::fromLatin1(mascara.nome));
}

template <QString (*format)(const QString &)> QString formatted(const QVariant &value)
{
    return format(value.toString());
}
QString number(const QVariant &value) { return FormataCpfCnpj(value.toString()); }
QString amount(const QVariant &value) { return Money::fromDouble(value.toDouble()).toString(); }
QString yesOrNo(const QVariant &value) { return value.toInt() ? u"Sim"_s : u"Não"_s; }

struct ColunaDebito {
    const char *coluna, *naOrdem, *noDemonstrativo;     // titles; null where the list does not have it
    QString (*formato)(const QVariant &) = nullptr;
    bool sempre = true;                                 // else only when a debit has it
};
constexpr ColunaDebito colunas[] = {
    {"Nu_CNPJ", "CNPJ/CPF", "CNPJ/CPF do Detentor do Débito", number},
    {"Co_Grupo_Tributo", nullptr, "Grupo de Tributo"},
    {"Co_Receita", "Código da Receita", "Código da Receita", masked<"@@@@-@@">},
    {"Nu_Imovel", "Número do Imóvel", "Número do Imóvel", masked<"@@@@@@@-@">, false},
    {"Co_Unidade", "Código da Unidade", "Código da Unidade", masked<"@@.@.@@.@@-@">, false},
    {"Co_Reg_Exportacao", "Registro de Exportação", "Registro de Exportação", masked<"@@/@@@@@@@-@@@">, false},
    {"Nu_Matricula_CEI", "Matrícula CEI", "Matrícula CEI", masked<"@@.@@@.@@@@@/@@">, false},
    {"No_Pa", "Período de Apuração", "Período de Apuração / Exercício / Ano-Calendário"},
    {"Da_Vencimento", "Data de Vencimento", "Data de Vencimento", formatted<FormataData>},
    {"Nu_AI_NL", "Número do AI/NL", "Número do AI/NL", nullptr, false},
    {"Nu_Processo", "Número do Processo", "Número do Processo", formatted<FormataProcesso>, false},
    {"Va_Principal", nullptr, "Principal", amount},
    {"Va_Multa", nullptr, "Multa", amount},
    {"Va_Juros", nullptr, "Juros", amount},
    {"Va_Total", "Total Compensado", "Total", amount},
    {"In_Grupo_Tributo", "GT", nullptr},
    {"In_Controle_Processo", "Controlado em Processo", "Controlado em Processo", yesOrNo, false},
};

QList<GridColumn> columns(const char *ColunaDebito::*title)
{
    QStringList had;
    for (const ColunaDebito &column : colunas)
        had.append(column.sempre ? u"1"_s : u"max(%1 NOT IN ('', 0))"_s.arg(QLatin1String(column.coluna)));
    Query debits(u"SELECT %1 FROM DEBITO WHERE Id_Declaracao = ?"_s.arg(had.join(u", ")), {gDeclaracao.Id_Declaracao});
    debits.next();
    QList<GridColumn> list;
    for (int i = 0; const ColunaDebito &column : colunas)
        if (debits.value(i++).toInt() && column.*title)
            list.append({column.coluna, QString::fromUtf8(column.*title), column.formato, column.formato == amount,
                         column.formato != nullptr});
    return list;
}

} // namespace

QList<GridColumn> ColunasOrdemCompensacao() { return columns(&ColunaDebito::naOrdem); }
QList<GridColumn> ColunasDemonstrativo() { return columns(&ColunaDebito::noDemonstrativo); }
