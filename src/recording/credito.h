#pragma once
#include "framework/consultas.h"
#include "framework/registros.h"
#include "framework/texto.h"

// The credit row of the open document. Its tables differ, and a cancellation request may have none: a column that is
// not there reads as empty.
class LinhaCredito {
public:
    LinhaCredito() : m_tabela(RetornaTabelaCredito())
    {
        if (m_tabela.isEmpty())
            return;
        m_linha.emplace(u"SELECT * FROM %1 WHERE Id_Declaracao = ?"_s.arg(m_tabela),
                        QVariantList{gDeclaracao.Id_Declaracao});
        if (!m_linha->next())
            m_linha.reset();
    }
    bool existe() const { return m_linha.has_value(); }
    const QString &tabela() const { return m_tabela; }
    bool tem(QByteArrayView coluna) const { return m_linha && m_linha->has(coluna); }
    QString texto(QByteArrayView coluna) const { return tem(coluna) ? m_linha->text(coluna) : QString(); }
    Money valor(QByteArrayView coluna) const { return tem(coluna) ? m_linha->money(coluna) : Money(); }

private:
    QString m_tabela;
    std::optional<Query> m_linha;
};
