#pragma once
#include <QList>
#include <QString>

class ArquivoEntrega;

// The receipt part of a delivery file: five lines that restate what the delivery receipt shows. The reader of receipts
// takes the fields from the same lists.
struct CampoRecibo {
    QByteArray nome;        // column of the table that it comes from
    int largura;
};

// Fields of the first line behind "ZUNKELTA", of DECLARACAO.
QList<CampoRecibo> CamposIdentificacao();
// Fields of the line "REC001" after its name; they fill the row of RESPONSAVEL_PJ or REPRESENTANTE_PF.
QList<CampoRecibo> CamposRepresentante(const QString &tipoContribuinte);
// Fields of the line "REC002" between its name and the values; of the credit's table but for the first two.
QList<CampoRecibo> CamposCredito(const QString &tipoCredito, bool acaoJudicial);
// The tail of "REC002": In_Grupo_Tributo, the period, four amounts, the description.
QList<CampoRecibo> CamposValores();

void GravarRecibo(ArquivoEntrega &arquivo);
