#pragma once
#include "platform/data/Database.h"

// What an import file holds in its lines, as DIC_LINHAS_IMPORTACAO tells it: where each field stands, how it is
// written (Co_FormatoImportacao), which values it may take (Co_Dominio) and the column that it fills.

// Type of a ficha's lines, with which they begin: "R11", "S07"
inline QString TipoRegistroImportacao(const QString &ficha)
{
    return (ficha.startsWith(u'0') ? u'R' : u'S') + ficha.mid(1);
}

// A line of an import file as the row that it becomes, with the columns of its key after those of the table.
class LinhaImportada : public Row {
public:
    LinhaImportada() = default;
    LinhaImportada(const QString &tabela, const QByteArrayList &chave);

    QVariant value(QByteArrayView column) const override { return valor(lugar(column)); }
    bool has(QByteArrayView column) const override { return m_nomes.find(column) >= 0; }
    int lugar(QByteArrayView column) const;
    void poe(int lugar, const QVariant &valor)
    {
        (lugar < m_valores.size() ? m_valores[lugar] : m_chave[lugar - m_valores.size()]) = valor;
    }
    void poe(QByteArrayView column, const QVariant &valor) { poe(lugar(column), valor); }
    // A new row, which holds what every row of the list does.
    void limpa() { m_valores = m_iniciais; }
    void fixa(QByteArrayView column, const QVariant &valor) { m_iniciais[lugar(column)] = valor; }
    // Values of the table's columns in their order
    const QVariantList &valores() const { return m_valores; }

private:
    const QVariant &valor(int lugar) const
    {
        return lugar < m_valores.size() ? m_valores[lugar] : m_chave[lugar - m_valores.size()];
    }
    ColumnNames m_nomes;
    QVariantList m_iniciais, m_valores, m_chave;
};

struct Formato;
struct Dominio;

struct CampoImportado {
    int numero = 0, posicao = 0, largura = 0;
    QString nome = {};
    QByteArray coluna = {};
    int lugar = -1;                     // in the row; -1: read, but not kept
    bool chave = false;                 // tells the document or the parent row, and is not stored
    bool encerra = true;                // refused, it ends the reading of the line
    const Formato *formato = nullptr;
    const Dominio *dominio = nullptr;   // null: any value
    QString argumento = {};             // of the domain
    QString codigo = {};                // message for a refused value
    QString codigoAusente = {};         // for a value that is missing, or stands where none may
    std::optional<QString> esperado = {};       // what the open document says, which a key field must repeat
};

// The fields of a ficha in their order, for the open document. "linha" gets their columns.
std::vector<CampoImportado> CamposImportados(const QString &ficha, const QString &tabela, LinhaImportada &linha);

// Tells those who make an import file for the ficha how to write it, as a page of text.
QString DescreveLayoutImportacao(const QString &ficha);
// The field of a refused line: its name, what the file has there, and how it is written
QString DescreveCampo(const CampoImportado &campo, const QString &conteudo);

// Puts the value of a field into the row. Returns the code of a message when it is refused, else nothing.
QString LeCampo(const CampoImportado &campo, QString texto, LinhaImportada &linha);
