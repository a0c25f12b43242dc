// documento_grande FILE DEBITS
//
// Makes a new database with one valid declaration of so many debits, verifies it and tells how much computing that
// took, and how much the mere reading of the debits. For measuring, and for trying the windows with a long document.

#include "support/Banco.h"

#include "debits/regras_debito.h"
#include "framework/identificadores.h"
#include "program/program.h"
#include "verification/verificacao.h"

#include <ctime>

namespace {

QString establishment(int number)
{
    // Four digits of branch number after the fixed root, then two check digits, the second
    // calculated with the first in place: 1 gives "112223330001" and then "11222333000181".
    QString cnpj = u"11222333%1"_s.arg(number, 4, 10, QChar(u'0'));
    cnpj += QString::number(CalculaDVModulo11(cnpj, 13, 9));
    return cnpj + QString::number(CalculaDVModulo11(cnpj, 14, 9));
}

} // namespace

int main(int argc, char **argv)
{
    if (argc != 3)
        qFatal("documento_grande FILE DEBITS");
    // A text that is no number counts as 0, and the document then gets no debits.
    const int debits = QByteArrayView(argv[2]).toInt();
    LigaFamilias();
    NovoBanco(QString::fromLocal8Bit(argv[1]));

    // The debits are 10 each, so the credit exceeds their sum: 100 debits of 1000 in all stand
    // against 1050.00.
    const QString amount = QString::number(10.5 * debits, 'f', 2);
    Transaction transaction;
    const auto valores = [](const QString &texto) { return Valores(texto.toUtf8()); };
    // The loop below numbers its debits from 1 to "debits", so the next free number is one more.
    const qint64 id = NovoDocumento(valores(u"In_Compensacao=1, Nu_Ordem_Entrada_Debito=%1"_s.arg(debits + 1)),
                                    valores(u"Va_Credito_Inicial=%1, Va_Credito=%1"_s.arg(amount)));
    Insere(u"RESPONSAVEL_PJ"_s, id, "No_Representante=Ana Lima, Nu_CPF_Representante=11144477735, "
                                    "No_Responsavel=Rui Costa, Nu_CPF_Responsavel=11144477735");
    Insere(u"PAGAMENTO_INDEVIDO_DARF"_s, id,
           u"N=1, Nu_CPF_CNPJ_Pagamento=11222333000181, Da_Arrecadacao=15032019, Da_Periodo_Apuracao=28022019, "
           "Da_Vencimento=15032019, Co_Receita=2089, Va_Principal=%1, Va_Total=%1"_s.arg(amount).toUtf8());
    // The month goes round every twelve debits and the establishment then changes, so no pair of
    // the two repeats: i = 13 is 05/2020 of establishment 2.
    for (int i = 0; i < debits; ++i) {
        // Each establishment owes Cofins for a whole year.
        const QString month = QDate(2020, 4, 1).addMonths(i % 12).toString(u"MM/yyyy"_s);
        Insere(u"DEBITO"_s, id,
               u"In_Grupo_Tributo=10, Co_Receita=217201, In_Periodicidade=M, No_Pa=%1, In_Mes_Apuracao=%2, "
               "In_Ano_Apuracao=%3, Da_Vencimento_Imposto=23042021, Nu_CNPJ=%4, Va_Principal_Debito=10, "
               "Va_Total_Debito=10, Nu_Ordenacao_Debito=%5"_s
                   .arg(month, month.left(2), month.right(4), establishment(i / 12 + 1), QString::number(i + 1))
                   .toUtf8());
    }
    transaction.commit();

    // std::clock counts the processor time of this process, not the time on the wall. Each call of
    // elapsed returns what has passed since the previous one and starts anew.
    std::clock_t start = std::clock();
    const auto elapsed = [&] {
        const std::clock_t from = std::exchange(start, std::clock());
        return int((start - from) * 1000 / CLOCKS_PER_SEC);
    };
    for (Query debit = DebitosParaVerificar(); debit.next();)
        ;
    const int read = elapsed();
    // Must stay a statement of its own: elapsed() among the arguments below then measures exactly
    // this call.
    const ResultadoVerificacao result = VerificaPendencias();
    qInfo("%d debits read in %d ms and verified in %d ms: %d errors, %d warnings", debits, read, elapsed(),
          result.erros, result.avisos);
    // The exit code tells a script whether the document came out valid.
    return result.podeGravar() ? 0 : 1;
}
