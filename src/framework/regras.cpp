/*
 * Picks the rule lists of a ficha, runs a typed row through them and shows the messages.
 * RegraQueRecusa takes each broken rule from PrimeiraFalha, finds its code and goes on until one
 * refuses the row or none is left.
 */
#include "regras.h"

#include "mensagens.h"
#include "registros.h"

QString CodigoDaFicha(const char *codigos, const QString &ficha)
{
    const QString number = ficha.left(3);
    QString found;
    for (const QString &code : QString::fromUtf8(codigos).split(u'|')) {
        // Without a colon this is the whole entry; "055:0009090" gives "0009090".
        const QString own = code.section(u':', -1);
        if (code.startsWith(number))
            return own;
        if (found.isEmpty())
            found = own;
    }
    return found;
}

QString CodigoDaFalha(const Regra &regra, const Row &row, const QString &ficha)
{
    return regra.codigoAchado ? regra.codigoAchado(row) : CodigoDaFicha(regra.codigo, ficha);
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
        // While typing, Prossegue refuses just as an error does and is shown as one.
        const bool refused = failure->estilo == MessageBox::Error || failure->estilo == Prossegue;
        const int answer = MostraMensagem(CodigoDaFalha(*failure, row, gFicha),
                                          refused ? MessageBox::Error : failure->estilo,
                                          failure->valores ? failure->valores(row) : QStringList());
        if (refused || answer == MessageBox::Cancel || answer == MessageBox::No)
            return failure;
        // Resumes behind the rule just answered, index 2 giving 3; otherwise the same question
        // would return forever.
        next = size_t(failure - regras.data()) + 1;
    }
}
