// documento_grande FILE DEBITS
//
// Makes a new database with one valid declaration of so many debits, verifies it and tells how long that took. For
// measuring, and for trying the windows with a long document.

#include "support/Banco.h"

#include "framework/identificadores.h"
#include "verification/verificacao.h"

namespace {

QString establishment(int number)
{
    QString cnpj = u"11222333%1"_s.arg(number, 4, 10, QChar(u'0'));
    cnpj += QString::number(CalculaDVModulo11(cnpj, 13, 9));
    return cnpj + QString::number(CalculaDVModulo11(cnpj, 14, 9));
}

} // namespace

int main(int argc, char **argv)
{
    if (argc != 3)
        qFatal("documento_grande FILE DEBITS");
    const int debits = QByteArrayView(argv[2]).toInt();
    NovoBanco(QString::fromLocal8Bit(argv[1]));

    const double amount = 10.5 * debits;
    Transaction transaction;
    const qint64 id = NovoDocumento({{u"In_Compensacao"_s, u"1"_s}, {u"Nu_Ordem_Entrada_Debito"_s, debits + 1}},
        {{u"Va_Credito_Inicial"_s, amount}, {u"Va_Credito"_s, amount}});
    Insere(u"RESPONSAVEL_PJ"_s, {{u"Id_Declaracao"_s, id}, {u"No_Representante"_s, u"Ana Lima"_s}, {u"Nu_CPF_Representante"_s, u"11144477735"_s},
        {u"No_Responsavel"_s, u"Rui Costa"_s}, {u"Nu_CPF_Responsavel"_s, u"11144477735"_s}});
    Insere(u"PAGAMENTO_INDEVIDO_DARF"_s, {{u"Id_Declaracao"_s, id}, {u"N"_s, 1}, {u"Nu_CPF_CNPJ_Pagamento"_s, u"11222333000181"_s},
        {u"Da_Arrecadacao"_s, u"15032019"_s}, {u"Da_Periodo_Apuracao"_s, u"28022019"_s}, {u"Da_Vencimento"_s, u"15032019"_s},
        {u"Co_Receita"_s, u"2089"_s}, {u"Va_Principal"_s, amount}, {u"Va_Total"_s, amount}});
    for (int i = 0; i < debits; ++i) {
        // Each establishment owes Cofins for every month of 2020.
        const QString month = u"%1"_s.arg(i % 12 + 1, 2, 10, QChar(u'0'));
        Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, id}, {u"In_Grupo_Tributo"_s, u"10"_s}, {u"Co_Receita"_s, u"217201"_s},
            {u"In_Periodicidade"_s, u"M"_s}, {u"No_Pa"_s, month + u"/2020"_s}, {u"In_Mes_Apuracao"_s, month}, {u"In_Ano_Apuracao"_s, u"2020"_s},
            {u"Da_Vencimento_Imposto"_s, u"25032021"_s}, {u"Nu_CNPJ"_s, establishment(i / 12 + 1)}, {u"Va_Principal_Debito"_s, 10},
            {u"Va_Total_Debito"_s, 10}, {u"Nu_Ordenacao_Debito"_s, i + 1}});
    }
    transaction.commit();

    QElapsedTimer timer;
    timer.start();
    const ResultadoVerificacao result = VerificaPendencias();
    qInfo("%d debits verified in %lld ms: %d errors, %d warnings", debits, timer.elapsed(), result.erros, result.avisos);
    return result.podeGravar() ? 0 : 1;
}
