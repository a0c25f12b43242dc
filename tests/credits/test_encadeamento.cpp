#include "document/NovoDocumentoValido.h"
#include "support/Uso.h"

#include "entry/credito_utilizado.h"
#include "framework/dicionario.h"
#include "verification/verificacao.h"

#include <QLabel>

// One credit that is asked for and then used up over three declarations, each of which goes on from the last.
class TestEncadeamento : public QObject {
    Q_OBJECT

    static bool avisa(const QString &codigo)
    {
        gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
        VerificaFicha(gFicha);
        return gBancoDados.value(u"SELECT count(*) FROM ERRO_PENDENCIA WHERE Nu_Mensagem = ?"_s, {codigo}).toInt() > 0;
    }

private slots:
    void untilNothingIsLeft_data()
    {
        QTest::addColumn<int>("tipo");
        QTest::addColumn<QString>("dados");         // of the credit's row
        QTest::addColumn<QString>("inicial");       // field of the whole credit
        QTest::addColumn<QString>("atual");         // and of what is left of it
        QTest::addColumn<QString>("saldo");         // column of the balance that the next document asks for
        QTest::addColumn<QString>("aviso");         // the whole credit was typed again
        const auto row = [](const char *ficha, int type, const char *data, const char *whole, const char *now,
                            const char *balance, const char *warning) {
            QTest::newRow(ficha) << type << QString::fromLatin1(data) << QString::fromLatin1(whole)
                                 << QString::fromLatin1(now) << QString::fromLatin1(balance)
                                 << QString::fromLatin1(warning);
        };
        constexpr auto original = "Va_Saldo_Credito_Original", plain = "Va_Saldo_Credito", now = "TDBNVa_Credito",
                       sent = "TDBNVa_Credito_Data_Transmissao";
        row("010", 1, "In_Ano_Apuracao=2020, In_Trimestre_Apuracao=1", "TDBNVa_Saldo(1)", now,
            "Va_Saldo_Ressarcido_Utilizado_Futuras_Compensacoes", "0100190");
        row("027", 2, "Da_Final=31122020", "TDBNVa_Saldo_Negativo", now, original, "0270040");
        row("034", 3, "Da_Final=31122020", "TDBNVa_Saldo_Negativo", now, original, "0340040");
        row("025", 4, "Da_Arrecadacao=15032019", "TDBNVa_Credito_Inicial", now, original, "0250040");
        row("041", 5, "In_Ano_Apuracao=2020", "TDBNVa_Credito_Inicial", now, original, "0410040");
        row("043", 6, "In_Ano_Apuracao=2020", "TDBNVa_Credito_Inicial", now, "", "0430040");
        for (const auto &[ficha, type, warning] : {std::tuple{"069", 8, "0690065"}, {"074", 9, "0740065"},
                                                   {"079", 10, "0790065"}, {"083", 11, "0830065"},
                                                   {"087", 12, "0870060"}, {"091", 13, "0910360"},
                                                   {"171", 18, "1710055"}, {"178", 19, "1710055"}})
            row(ficha, type, "Co_Periodo_Credito=01, In_Ano=2015, In_Trimestre=1", now, sent, plain, warning);
        row("127", 17, "In_Ano=2015, In_Trimestre=1", now, sent, plain, "1270055");
        row("105", 14, "", "TDBNVa_Credito_Passivel_Reembolso", now, original, "1050070");
        row("111", 15, "", "TDBNVa_Credito_Passivel_Restituicao", now, original, "1110090");
        row("115", 16, "", "TDBNVa_Orig_Cred_Inicial", now, original, "1150390");
        row("152", 20, "", "TDBNVa_Credito_Inicial", now, original, "1520070");
        // Lawsuits
        for (const auto &[ficha, type, warning] : {std::tuple{"046", 4, "0460038"}, {"047", 2, "0470040"},
                                                   {"049", 3, "0490040"}, {"051", 5, "0510040"}, {"052", 6, "0520040"},
                                                   {"053", 7, "0530040"}})
            row(ficha, type, "", "TDBNVa_Credito_Inicial", now, "", warning);
    }
    void untilNothingIsLeft()
    {
        QFETCH(int, tipo);
        QFETCH(QString, dados);
        QFETCH(QString, inicial);
        QFETCH(QString, atual);
        QFETCH(QString, saldo);
        QFETCH(QString, aviso);
        const Banco banco;
        const QString ficha = QString::fromLatin1(QTest::currentDataTag()), company = u"11222333000181"_s;
        const QString request = NumeroDocumentoEntregue(company, u"150121"_s, 1, tipo);
        QString last = request;
        Money left = Money::fromCents(100000);
        for (const char *month : {"02", "03", "04"}) {
            const QString day = u"15"_s + QLatin1String(month);
            QVariantMap credit = Valores(qPrintable(dados));
            credit.insert({{u"In_Outra_KElta"_s, 1}, {u"Nu_KElta_Inicial"_s, request}, {u"Nu_Ultima_KElta"_s, last}});
            const bool lawsuit = ficha > u"045" && ficha < u"054";
            const qint64 id = NovoDocumento({{u"Co_Tipo_Credito"_s, DoisDigitos(tipo)},
                                             {u"Co_Oriundo_Acao_Judicial"_s, lawsuit ? u"01"_s : u"02"_s},
                                             {u"Da_Criacao_Declaracao"_s, day + u"2021"_s},
                                             {u"Da_Transmissao_Declaracao"_s, day + u"2021"_s}}, credit);
            const bool goesOn = last != request;
            Uso form = Uso::abre(ficha);
            const auto *note = form.janela().findChild<QLabel *>(u"lblContinua"_s);
            QVERIFY(note && note->text().contains(u'"' + form.campo(atual).label() + u'"'));
            form.digita(inicial, u"1000"_s).digita(atual, u"1000"_s);
            QCOMPARE(avisa(aviso), goesOn);
            form.digita(atual, left.toEdit());
            QVERIFY(!avisa(aviso));

            const auto amount = [&](const QString &column) {
                return Recordset(LinhasDoDocumento(RetornaTabelaCredito())).money(column.toLatin1());
            };
            const bool updated = saldo == u"Va_Saldo_Credito_Original";
            const Money debit = qstrcmp(month, "04") != 0 ? Money::fromCents(30000)
                : updated ? amount(u"Va_Credito_Atualizado"_s) : left;
            Insere(u"DEBITO"_s, id, qPrintable(u"In_Grupo_Tributo=02, Va_Total_Debito=%1"_s.arg(debit.toDouble())));
            AtualizaCreditoUtilizado();
            left = saldo.isEmpty() ? left - amount(u"Va_Pedido_ou_Utilizado"_s) : amount(saldo);
            last = NumeroDocumentoEntregue(company, day + u"21"_s, 3, tipo);
        }
        QCOMPARE(left, Money());
    }

    // Retentions and reimbursements name no earlier document: what it used stands in the list of compensations.
    void listedCompensations_data()
    {
        QTest::addColumn<int>("tipo");
        QTest::addColumn<QString>("origem");        // table and row of what makes up the credit
        QTest::addColumn<QString>("usuario");       // column of who offset
        QTest::newRow("110") << 14 << u"REEMBOLSO_SALARIO_FAMILIA Nu_CNPJ_CEI=11222333000181, Va_Salario_Familia=1000"_s
                             << u"Nu_CNPJ_CEI_Utilizou_Credito_Comp"_s;
        QTest::newRow("114") << 15
                             << u"CRED_RETENCAO_CONTRIB_RET_FONTE Nu_CNPJ_CEI_Retencao=11222333000181, Va_Retido=1000"_s
                             << u"Nu_CNPJ_CEI_Utilizou_Cred_Comp"_s;
    }
    void listedCompensations()
    {
        QFETCH(int, tipo);
        QFETCH(QString, origem);
        QFETCH(QString, usuario);
        const Banco banco;
        const QString ficha = QString::fromLatin1(QTest::currentDataTag());
        const QString month = u"In_Ano_Competencia=2019, In_Mes_Competencia=05"_s;
        QList<QVariantMap> used;
        Money left = Money::fromCents(100000);
        for (const QString &sent : {u"02"_s, u"03"_s, u"04"_s}) {
            const QString day = u"15"_s + sent + u"2021"_s;
            const qint64 id = NovoDocumento({{u"Co_Tipo_Credito"_s, DoisDigitos(tipo)},
                                             {u"Da_Criacao_Declaracao"_s, day}, {u"Da_Transmissao_Declaracao"_s, day}},
                                            Valores(qPrintable(month + u", Nu_CNPJ_CEI_Det_Cred=11222333000181"_s)));
            Insere(origem.section(u' ', 0, 0), id, qPrintable(month + u", "_s + origem.section(u' ', 1)));
            for (QVariantMap row : used) {
                row[u"Id_Declaracao"_s] = id;
                Insere(RetornaTabelaFicha(ficha), row);
            }
            AtualizaCreditoUtilizado();
            const auto amount = [](const char *column) {
                return Recordset(LinhasDoDocumento(RetornaTabelaCredito())).money(column);
            };
            QCOMPARE(amount("Va_Credito"), left);
            const Money debit = sent == u"04" ? amount("Va_Credito_Atualizado") : Money::fromCents(30000);
            Insere(u"DEBITO"_s, id, qPrintable(u"In_Grupo_Tributo=22, Va_Total_Debito=%1"_s.arg(debit.toDouble())));
            AtualizaCreditoUtilizado();
            left = amount("Va_Saldo_Credito_Original");
            VerificaFicha(ficha);
            QCOMPARE(gBancoDados.value(u"SELECT group_concat(No_Mensagem) FROM ERRO_PENDENCIA "
                                       "WHERE In_Mensagem <> '1'"_s).toString(), QString());
            QVariantMap row = Valores("Nu_CNPJ_CEI_Detentor_Credito=11222333000181, In_Ano_Competencia_Credito=2019, "
                                  "In_Mes_Competencia_Credito=05, In_Ano_Competencia_Compensacao=2021");
            row.insert({{u"In_Mes_Competencia_Compensacao"_s, sent}, {usuario, u"11222333000181"_s},
                        {u"Va_Credito_Original_Compensado"_s, amount("Va_Total_Credito_Orig_Utilizado").toDouble()},
                        {u"Va_Credito_Atual_Informado_GFIP"_s, debit.toDouble()}});
            used.append(row);
        }
        QCOMPARE(left, Money());
    }

    // Where the credit stood before this document has another name, or another day, in each kind of it.
    void whatToEnter_data()
    {
        QTest::addColumn<QByteArray>("declaracao");
        QTest::addColumn<QByteArray>("credito");
        QTest::addColumn<QString>("nota");
        QTest::newRow("027 request") << "Co_Tipo_Credito=02, Co_Tipo_Documento=02"_ba << "In_Outra_KElta=1"_ba
            << u"Em \"Crédito Original na Data da Transmissão\", informe o que sobrou no último ZUN/KELTA não "
                "cancelado (se foi retificado, na retificação; a retificação de um anterior não conta), sem a Selic."_s;
        QTest::newRow("027 after a split") << "Co_Tipo_Credito=02"_ba
            << "In_Outra_KElta=1, In_Credito_Sucedida=1, Co_Evento_Sucedida=05"_ba
            << u"Em \"Crédito Original na Data da Transmissão\", informe o \"Saldo do Crédito Original\" da última "
                "declaração de compensação não cancelada (se foi retificada, da retificação; a retificação de uma "
                "anterior não conta), sem a Selic. Se ainda não houve nenhuma, informe o valor pedido. Se esse valor "
                "ainda era da sucedida, informe só a parte que coube à sucessora."_s;
        QTest::newRow("027 rectifying") << "Co_Tipo_Credito=02, In_Retificadora=1"_ba << QByteArray()
            << u"Em \"Crédito Original na Data da Transmissão\", informe o que havia do crédito antes do documento "
                "retificado, sem a Selic, e não o que sobrou depois dele. Se o saldo mudar e uma declaração posterior "
                "já o usou, retifique-a também."_s;
        QTest::newRow("047 lawsuit") << "Co_Tipo_Credito=02, Co_Oriundo_Acao_Judicial=01"_ba << "In_Outra_KElta=1"_ba
            << u"Em \"Crédito Atualizado na Data da Transmissão\", informe o mesmo valor da última declaração de "
                "compensação não cancelada (se foi retificada, da retificação; a retificação de uma anterior não "
                "conta), menos o \"Valor Utilizado nesta Declaração de Compensação\" dela. Se ainda não houve nenhuma, "
                "informe o valor pedido. Atualize os valores do crédito até a data de transmissão deste documento, com "
                "a Selic só sobre o valor original."_s;
        QTest::newRow("047 lawsuit, rectifying")
            << "Co_Tipo_Credito=02, Co_Oriundo_Acao_Judicial=01, In_Retificadora=1"_ba << QByteArray()
            << u"Em \"Crédito Atualizado na Data da Transmissão\", informe o que havia do crédito antes do documento "
                "retificado, e não o que sobrou depois dele. Atualize os valores do crédito até a data do documento "
                "retificado, com a Selic só sobre o valor original. Se o saldo mudar e uma declaração posterior já o "
                "usou, retifique-a também."_s;
    }
    void whatToEnter()
    {
        QFETCH(QByteArray, declaracao);
        QFETCH(QByteArray, credito);
        const Banco banco;
        NovoDocumento(Valores(declaracao), Valores(credito));
        const Uso form = Uso::abre(QString::fromLatin1(QTest::currentDataTag()).left(3));
        QTEST(form.janela().findChild<QLabel *>(u"lblContinua"_s)->text(), "nota");
    }
};

QTEST_MAIN(TestEncadeamento)
#include "test_encadeamento.moc"
