#include "Acaso.h"

#include "../document/NovoDocumentoValido.h"
#include "framework/dicionario.h"
#include "framework/registros.h"
#include "platform/data/Database.h"
#include "platform/forms/Fields.h"

#include <QComboBox>

// Adds check digits as most numbers have them.
static QString comDV(QString numero, int quantos)
{
    for (; quantos > 0; --quantos)
        numero += QString::number(CalculaDVModulo11(numero, int(numero.size()) + 1, 9));
    return numero;
}

Acaso::Acaso(const QString &texto)
{
    std::seed_seq seed(texto.utf16(), texto.utf16() + texto.size());
    m_chances.seed(seed);
}

QString Acaso::um(const char *valores)
{
    const QStringList all = QString::fromLatin1(valores).split(u' ');
    return all[menorQue(int(all.size()))];
}

QString Acaso::digitos(qsizetype quantos)
{
    QString text;
    while (text.size() < quantos)
        text += QString::number(m_chances.bounded(1, 10));
    return text;
}

QVariant Acaso::valor(const Field &campo)
{
    static const QRegularExpression literal(u"\\\\."_s);
    const auto *masked = qobject_cast<const MaskField *>(&campo);
    qsizetype places = masked ? masked->mask().section(u';', 0, 0).remove(literal).size() : 0;
    if (places == 0)
        for (const Column &column : gBancoDados.columns(RetornaTabelaFicha(gFicha)))
            if (column.name == campo.column())
                places = column.size;
    if (menorQue(8) == 0)
        return {};
    const QString column = QString::fromLatin1(campo.column());
    if (column.startsWith(u"Va_"))
        return um("0 0.01 100 100 1234.56 99999.99").toDouble();
    if (column.startsWith(u"Da_")) {
        // One after another, for the order within an expression is up to the compiler
        const QString year = um("2014 2017 2018 2018 2018 2019 2021");
        const QString month = um("01 03 06 09 12"), day = um("01 15 28");
        return day + month + year;
    }
    if (column.startsWith(u"No_"))
        return u"Maria %1"_s.arg(um("Silva Souza Costa"));
    if (column.startsWith(u"Nu_Recibo"))
        return um("11111111111111115011118111 22222222222222220222227222 33333333333333331333336333 "
                  "44444444444444442444445444 55555555555555553555554555 66666666666666664666663666");
    if (column.contains(u"Processo"))
        return um("10166123456201926 10166123456200954");
    if (column.contains(u"Kelta", Qt::CaseInsensitive))
        return NumeroDocumentoEntregue(gDeclaracao.Nu_CPF_CNPJ, um("150519 150819"), 3,
                                       gDeclaracao.Co_Tipo_Credito.numero());
    if (column.contains(u"CNPJ") && places != 11) {
        const QString root = um("11222333 11222333 33000167 45997418");
        return comDV(root + u"000"_s + digitos(1), 2).right(places == 6 ? 6 : 14);
    }
    if (column.contains(u"CPF"))
        return um("52998224725 11144477735");
    if (column.startsWith(u"In_Ano") || column.startsWith(u"In_Exercicio"))
        return um("2014 2017 2018 2018 2019");
    if (column == u"Co_Receita")
        return um("2362 2089 2484 3551 1804");
    if (column == u"Co_CFOP")
        return um("1101 1102 2101 3101 5101 5102 6101 7101").left(places);
    return places > 4 ? comDV(digitos(std::min<qsizetype>(places, 20) - 1), 1) : digitos(places ? places : 4);
}

void Acaso::preenche(Field &campo)
{
    if (!campo.isEditable() || !campo.isVisible())
        return;
    if (auto *combo = qobject_cast<QComboBox *>(campo.editor())) {
        if (combo->count() == 0)
            return;
        combo->setCurrentIndex(menorQue(combo->count()));
        emit combo->activated(combo->currentIndex());
    } else {
        campo.enterValue(qobject_cast<CheckField *>(&campo) ? menorQue(2) : valor(campo));
    }
}
