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

} // namespace

QList<GridColumn> ColunasDebitosCompensados(const QList<GridColumn> &valores)
{
    const QList<GridColumn> debit = {
        {"Nu_CNPJ", u"CNPJ/CPF"_s, [](const QVariant &v) { return FormataCpfCnpj(v.toString()); }},
        {"Co_Grupo_Tributo", u"Grupo de Tributo"_s},
        {"Co_Receita", u"Código da Receita"_s, masked<"@@@@-@@">},
        {"No_Pa", u"Período de Apuração"_s},
        {"Da_Vencimento", u"Data de Vencimento"_s, [](const QVariant &v) { return FormataData(v.toString()); }},
    };
    QList<GridColumn> origin = {
        {"Nu_Imovel", u"Número do Imóvel"_s, masked<"@@@@@@@-@">},
        {"Co_Unidade", u"Código da Unidade"_s, masked<"@@.@.@@.@@-@">},
        {"Co_Reg_Exportacao", u"Registro de Exportação"_s, masked<"@@/@@@@@@@-@@@">},
        {"Nu_Matricula_CEI", u"Matrícula CEI"_s, masked<"@@.@@@.@@@@@/@@">},
        {"Nu_AI_NL", u"Número do AI/NL"_s},
        {"Nu_Processo", u"Número do Processo"_s, [](const QVariant &v) { return FormataProcesso(v.toString()); }},
        {"In_Controle_Processo", u"Controlado em Processo"_s,
         [](const QVariant &v) { return v.toInt() ? u"Sim"_s : u"Não"_s; }},
    };
    origin.removeIf([](const GridColumn &column) {
        const QString filled = u"Id_Declaracao = ? AND %1 NOT IN ('', 0)"_s.arg(QString::fromLatin1(column.column));
        return !ExisteRegistro(u"DEBITO_COMPENSADO"_s, filled, {gDeclaracao.Id_Declaracao});
    });
    return debit + valores + origin;
}

QString CelulaValor(const QVariant &valor) { return Money::fromDouble(valor.toDouble()).toString(); }
