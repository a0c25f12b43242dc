#pragma once
#include "support/Banco.h"

// What a database holds, for comparing it before and after.
namespace Retrato {

inline QStringList linhas(const QString &sql, const QVariantList &valores, Database &banco)
{
    QStringList linhas;
    for (Query row(sql, valores, banco); row.next();) {
        QStringList campos;
        for (int i = 0; i < row.columnCount(); ++i)
            campos.append(row.value(i).isNull() ? u"NULL"_s : row.value(i).toString());
        linhas.append(campos.join(u'|'));
    }
    return linhas;
}

// Every row of every table, with its keys.
inline QString banco(Database &banco = gBancoDados)
{
    QStringList tudo;
    for (const QString &tabela : linhas(u"SELECT name FROM main.sqlite_master WHERE type = 'table' "
                                        "AND name <> 'sqlite_sequence' ORDER BY name"_s, {}, banco))
        tudo.append(tabela + u'\n' + linhas(u"SELECT rowid, * FROM main."_s + tabela, {}, banco).join(u'\n'));
    return tudo.join(u'\n');
}

// Every row of a document, without the keys. A child row bears the place of the row that it belongs to.
QMap<QString, QStringList> documento(qint64 idDeclaracao);

} // namespace Retrato
