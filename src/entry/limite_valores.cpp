#include "limite_valores.h"

#include "framework/consultas.h"
#include "framework/mensagens.h"
#include "framework/registros.h"

LimiteValores::LimiteValores(const QList<Recordset::Source> &outras) : m_linhas(outras)
{
    if (const QString credit = RetornaTabelaCredito(); !credit.isEmpty())
        m_linhas.append({credit, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}, {}});
    m_antes = maior();
}

void LimiteValores::exige() const
{
    if (const Money greatest = maior(); greatest > MaxMoney && greatest > m_antes)
        throw MensagemDeRecusa(u"0005500"_s);
}

Money LimiteValores::maior() const
{
    Money greatest;
    for (const Recordset::Source &source : m_linhas)
        for (Query row(u"SELECT * FROM %1 WHERE %2"_s.arg(source.table, source.where), source.values); row.next();)
            for (const Column &column : gBancoDados.columns(source.table))
                if (column.name.startsWith("Va_"))
                    greatest = std::max(greatest, row.money(column.name));
    return greatest;
}
