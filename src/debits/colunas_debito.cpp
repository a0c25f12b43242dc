#include "colunas_debito.h"

#include "framework/consultas.h"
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
QString yesOrNo(const QVariant &value) { return value.toInt() ? u"Sim"_s : u"Não"_s; }
QString periodicity(const QVariant &value)
{
    return RetornaCampo(u"CB_PERIODICIDADE1"_s, u"No_Periodicidade"_s, u"In_Periodicidade = ?"_s, {value});
}

} // namespace

QString CelulaValor(const QVariant &valor) { return Money::fromDouble(valor.toDouble()).toString(); }

QList<GridColumn> ColunasDebito(const QByteArrayList &colunas)
{
    static const QList<GridColumn> all = {
        {"Nu_CNPJ", u"CNPJ/CPF"_s, number, 18},
        {"Co_Grupo_Tributo", u"Grupo de Tributo"_s},
        {"Co_Receita", u"Código da Receita"_s, masked<"@@@@-@@">},
        {"No_Pa", u"Período de Apuração"_s, {}, 24},
        {"In_Periodicidade", u"Periodicidade"_s, periodicity, 14},
        {"Da_Vencimento", u"Data de Vencimento"_s, formatted<FormataData>},
        {"Da_Vencimento_Imposto", u"Data de Vencimento"_s, formatted<FormataData>},
        {"Nu_Imovel", u"Número do Imóvel"_s, masked<"@@@@@@@-@">},
        {"Co_Unidade", u"Código da Unidade"_s, masked<"@@.@.@@.@@-@">},
        {"Co_Reg_Exportacao", u"Registro de Exportação"_s, masked<"@@/@@@@@@@-@@@">},
        {"Nu_Matricula_CEI", u"Matrícula CEI"_s, masked<"@@.@@@.@@@@@/@@">, 16},
        {"Nu_AI_NL", u"Número do AI/NL"_s, {}, 20},
        {"Da_Ciencia_AI_NL", u"Ciência AI/NL"_s, formatted<FormataData>},
        {"Da_Vencimento_AI_NL", u"Vencimento AI/NL"_s, formatted<FormataData>},
        {"Nu_Processo", u"Número do Processo"_s, formatted<FormataProcesso>, 21},
        {"In_Controle_Processo", u"Controlado em Processo"_s, yesOrNo},
        {"Va_Receita_Acumulada", u"Receita Bruta Acumulada"_s, CelulaValor, 18, true},
        {"Va_Total_Debito", u"Total"_s, CelulaValor, 18, true},
        {"Va_Total_Compensado", u"Total Compensado"_s, CelulaValor, 18, true},
    };
    QList<GridColumn> columns;
    for (const QByteArray &name : colunas) {
        const auto column = std::find_if(all.begin(), all.end(), [&](const GridColumn &c) { return c.column == name; });
        if (column == all.end())
            throw std::logic_error("no column " + name.toStdString());
        columns.append(*column);
    }
    return columns;
}

QList<GridColumn> ColunasDebitosCompensados(const QList<GridColumn> &valores)
{
    QByteArrayList origin = {"Nu_Imovel", "Co_Unidade", "Co_Reg_Exportacao", "Nu_Matricula_CEI", "Nu_AI_NL",
                             "Nu_Processo", "In_Controle_Processo"};
    origin.removeIf([](const QByteArray &column) {
        const QString filled = u"Id_Declaracao = ? AND %1 NOT IN ('', 0)"_s.arg(QString::fromLatin1(column));
        return !ExisteRegistro(u"DEBITO_COMPENSADO"_s, filled, {gDeclaracao.Id_Declaracao});
    });
    return ColunasDebito({"Nu_CNPJ", "Co_Grupo_Tributo", "Co_Receita", "No_Pa", "Da_Vencimento"}) + valores
        + ColunasDebito(origin);
}
