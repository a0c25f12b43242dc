/*
 * Keeps the new order of the debits in the work table WCOMPENSACAO until it is written to the
 * document. The sign of Nu_Ordem_Compensacao carries the state: a positive number is a place,
 * while a negative one or a missing row means that the debit waits. Two sources list the two
 * sides, the editing functions move debits between them, and GravaOrdemDebitos() copies the result
 * and empties the table.
 */
#include "ordem_compensacao.h"

#include "framework/registros.h"

// A debit that has been taken back keeps a row in WCOMPENSACAO, with a negative number. The order that is being built
// there is no change of the document.

namespace {

// A debit without a row counts as 0 and so waits. Negating the number sorts those first, by their
// former order, then -1, -2 and so on, as they were taken back.
const QString waiting = u"Id_Declaracao = ? AND ifnull(Nu_Ordem_Compensacao, 0) <= 0"_s,
    waitingOrder = u"-ifnull(Nu_Ordem_Compensacao, 0), Nu_Ordenacao_Debito"_s;

qint64 number(const QString &expression)
{
    // On an empty table the aggregate is NULL, and so is the outer max() or min(); the conversion
    // makes it 0.
    return gBancoDados.value(u"SELECT %1 FROM WCOMPENSACAO"_s.arg(expression)).toLongLong();
}
qint64 lastPlace() { return number(u"max(0, max(Nu_Ordem_Compensacao))"_s); }

void put(qint64 debito, qint64 ordem)
{
    // A debit taken back already has a row, which REPLACE overwrites. This relies on Id_Debito
    // being unique.
    gBancoDados.execute(u"REPLACE INTO WCOMPENSACAO (Id_Debito, Nu_Ordem_Compensacao) VALUES (?, ?)"_s,
                        {debito, ordem});
}

// Closes the gaps that debits taken back have left.
void RenumeraOrdemCompensacao()
{
    // Places 1, 3, 4 become 1, 2, 3; negative numbers stay as they are.
    gBancoDados.execute(u"UPDATE WCOMPENSACAO SET Nu_Ordem_Compensacao = place FROM (SELECT Id_Debito AS id, "
        "row_number() OVER (ORDER BY Nu_Ordem_Compensacao) AS place FROM WCOMPENSACAO WHERE Nu_Ordem_Compensacao > 0) "
        "WHERE id = Id_Debito"_s);
}

} // namespace

Recordset::Source DebitosSemOrdem()
{
    return {u"DEBITO_COMPENSADO"_s, waiting, {gDeclaracao.Id_Declaracao}, waitingOrder};
}

Recordset::Source DebitosNaOrdem()
{
    return {u"DEBITO_COMPENSADO"_s, u"Id_Declaracao = ? AND Nu_Ordem_Compensacao > 0"_s, {gDeclaracao.Id_Declaracao},
            u"Nu_Ordem_Compensacao"_s};
}

void IncluiNaOrdemCompensacao(const QList<qint64> &debitos)
{
    const Notes notes;
    Transaction transaction;
    // After three placed debits the new ones get 4, 5 and so on, in the order of the list.
    qint64 place = lastPlace();
    for (qint64 debito : debitos)
        put(debito, ++place);
    transaction.commit();
}

void IncluiTodosNaOrdemCompensacao()
{
    const Notes notes;
    // The place is the first parameter, the declaration the second, inside the inserted condition.
    gBancoDados.execute(u"REPLACE INTO WCOMPENSACAO (Id_Debito, Nu_Ordem_Compensacao) "
        "SELECT rowid, ? + row_number() OVER (ORDER BY %1) FROM DEBITO_COMPENSADO WHERE %2"_s
        .arg(waitingOrder, waiting), {lastPlace(), gDeclaracao.Id_Declaracao});
}

void DevolveParaDebitos(const QList<qint64> &debitos)
{
    const Notes notes;
    Transaction transaction;
    // Counts down from the lowest number: after -2 comes -3.
    qint64 place = number(u"min(0, min(Nu_Ordem_Compensacao))"_s);
    for (qint64 debito : debitos)
        put(debito, --place);
    RenumeraOrdemCompensacao();
    transaction.commit();
}

void DevolveTodosParaDebitos()
{
    const Notes notes;
    gBancoDados.execute(u"DELETE FROM WCOMPENSACAO"_s);
}

void TrocaNaOrdem(qint64 debito, int passo)
{
    const Notes notes;
    const qint64 place = gBancoDados.value(u"SELECT Nu_Ordem_Compensacao FROM WCOMPENSACAO WHERE Id_Debito = ?"_s,
                                           {debito}).toLongLong();
    // The debit must have a place. A step past either end does nothing. Otherwise one statement
    // swaps both: for 3 and 4, 7 - 3 gives 4 and 7 - 4 gives 3.
    const qint64 other = place + passo;
    if (other > 0 && other <= lastPlace())
        gBancoDados.execute(u"UPDATE WCOMPENSACAO SET Nu_Ordem_Compensacao = ? - Nu_Ordem_Compensacao "
                            "WHERE Nu_Ordem_Compensacao IN (?, ?)"_s, {place + other, place, other});
}

void GravaOrdemDebitos()
{
    Transaction transaction;
    gBancoDados.execute(u"UPDATE DEBITO SET Nu_Ordenacao_Debito = Nu_Ordem_Compensacao FROM WCOMPENSACAO w "
        "WHERE w.Id_Debito = DEBITO.Id_Debito AND Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    // lastPlace() must be read before the table is emptied: with five debits the next entry gets
    // 6, afterwards it would get 1.
    gBancoDados.execute(u"UPDATE DECLARACAO SET Nu_Ordem_Entrada_Debito = ?, In_Compensacao = '1' "
                        "WHERE Id_Declaracao = ?"_s, {lastPlace() + 1, gDeclaracao.Id_Declaracao});
    DevolveTodosParaDebitos();
    transaction.commit();
}
