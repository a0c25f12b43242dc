#include "regras.h"

#include "mensagens.h"
#include "registros.h"

QString CodigoDaFalha(const Regra &regra, const Row &row, const QString &ficha)
{
    if (regra.codigoAchado)
        return regra.codigoAchado(row);
    const QString codes = QString::fromUtf8(regra.codigo), number = ficha.left(3);
    if (codes.size() == 4)
        return number + codes;
    QString found;
    for (const QString &code : codes.split(u'|')) {
        const QString own = code.section(u':', -1);
        if (code.startsWith(number))
            return own;
        if (found.isEmpty())
            found = own;
    }
    return found;
}

std::vector<Regras> RegrasDaFicha(const QString &ficha)
{
    std::vector<Regras> lists;
    for (const RegrasFicha *rules : gTabela<RegrasFicha>)
        if (Contem(rules->fichas, ficha))
            lists.push_back(rules->regras);
    return lists;
}

const Regra *RegraQueRecusa(Regras regras, const Row &row)
{
    for (size_t next = 0;;) {
        const Regra *failure = PrimeiraFalha(regras, row, next);
        if (!failure)
            return nullptr;
        const bool refused = failure->estilo == MessageBox::Error || failure->estilo == Prossegue;
        const int answer = MostraMensagem(CodigoDaFalha(*failure, row, gFicha),
                                          refused ? MessageBox::Error : failure->estilo,
                                          failure->valores ? failure->valores(row) : QStringList());
        if (refused || answer == MessageBox::Cancel || answer == MessageBox::No)
            return failure;
        next = size_t(failure - regras.data()) + 1;
    }
}
