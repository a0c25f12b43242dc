#include "regras.h"

#include "mensagens.h"
#include "registros.h"

const Regra *RegraQueRecusa(Regras regras, const Row &row)
{
    for (size_t next = 0;;) {
        const Regra *failure = PrimeiraFalha(regras, row, next);
        if (!failure)
            return nullptr;
        const bool refused = failure->estilo == MessageBox::Error || failure->estilo == Prossegue;
        const QString code = CodigoDaFalha(*failure, row);
        const int answer = MostraMensagem(code.size() == 4 ? gFicha.left(3) + code : code,
                                          refused ? MessageBox::Error : failure->estilo,
                                          failure->valores ? failure->valores(row) : QStringList());
        if (refused || answer == MessageBox::Cancel || answer == MessageBox::No)
            return failure;
        next = size_t(failure - regras.data()) + 1;
    }
}
