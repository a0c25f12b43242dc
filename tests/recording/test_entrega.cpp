#include "support/Banco.h"
#include "support/LeitorEntrega.h"

#include "debits/periodos_debito.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "recording/arquivo.h"
#include "recording/gravacao.h"

namespace {

// A value that differs from column to column and grows from row to row.
QVariant valor(const Column &coluna, int formato, int linha)
{
    const int semente = int(qHash(QByteArray(coluna.name).toUpper(), 7) % 1000);
    if (coluna.kind == Column::Boolean)
        return (semente + linha) % 2;
    if (coluna.name == "Co_Movimento_Periodo")
        return u"0%1"_s.arg(linha);
    if (coluna.kind == Column::Text) {
        const bool letras = formato == 6 && !coluna.name.startsWith("Nu_");
        QString texto = QString::number(linha) + (letras ? u"ção & José "_s : QString::number(semente + 1000));
        while (texto.size() < coluna.size)
            texto += texto;
        return texto.left(coluna.size);
    }
    if (formato == 15 || formato == 16 || coluna.kind == Column::Integer)
        return linha + (coluna.kind == Column::Integer ? 0 : (semente % 100) / 100.0);
    return (linha % 2 ? 1 : -1) * (1000 + semente * linha + 0.07);
}

// Two rows in the table of a ficha, or one where it takes no more.
void preenche(const QString &ficha, qint64 id, QSet<QString> &feitas)
{
    const QString tabela = RetornaTabelaFicha(ficha);
    if (tabela.isEmpty() || tabela == u"DECLARACAO" || feitas.contains(tabela))
        return;
    feitas.insert(tabela);
    QHash<QString, int> formatos;
    for (Query campo(u"SELECT No_Campo, Co_FormatoCol1 FROM DIC_LINHAS WHERE Nu_Ficha = ?"_s,
                     {tabela == u"DEBITO" ? u"099"_s : ficha}); campo.next();)
        formatos[campo.text("No_Campo")] = int(campo.integer("Co_FormatoCol1"));
    const bool unica = gBancoDados.value(u"SELECT count(*) FROM pragma_index_list(?) i WHERE i.\"unique\" AND "
        "(SELECT count(*) FROM pragma_index_info(i.name)) = 1"_s, {tabela}).toInt() > 0;
    const QString mae = RetornaCampo(u"pragma_foreign_key_list(?)"_s, u"\"table\""_s,
                                     u"\"from\" = 'Id_Sequencia_PAI'"_s, {tabela});
    for (int linha = 1; linha <= (unica ? 1 : 2); ++linha) {
        QVariantMap colunas = {{u"Id_Declaracao"_s, id}};
        for (const Column &coluna : gBancoDados.columns(tabela)) {
            const QString nome = QString::fromLatin1(coluna.name);
            if (nome == u"Id_Sequencia_PAI")
                colunas[nome] = gBancoDados.value(u"SELECT rowid FROM %1 WHERE Id_Declaracao = ? ORDER BY rowid "
                                                  "LIMIT 1 OFFSET ?"_s.arg(mae), {id, linha - 1});
            else if (formatos.contains(nome) || nome.startsWith(u"In_") || nome == u"N")
                colunas[nome] = valor(coluna, formatos.value(nome), linha);
        }
        Insere(tabela, colunas);
    }
}

} // namespace

using Textos = QList<std::pair<int, QByteArray>>;       // by position

class TestEntrega : public QObject {
    Q_OBJECT
    Banco m_banco;

    QString grava()
    {
        const QString caminho = m_banco.pasta() + u"/"_s + NomeArquivoEntrega();
        GravaArquivoEntrega(caminho);
        return caminho;
    }
    QByteArray cabecalho(int posicao, int largura)
    {
        return ArquivoLido::campo(LeArquivoEntrega(grava()).cabecalho, posicao, largura);
    }

private slots:
    // Every ficha that any document has, with rows in its table.
    void everyFicha()
    {
        QMap<QString, QStringList> perfis;
        QSet<QString> faltam;
        for (Query row(u"SELECT * FROM CB_PERFIL_FICHAS ORDER BY Nu_Perfil, Nu_Ordem"_s); row.next();) {
            perfis[row.text("Nu_Perfil")].append(row.text("Nu_Ficha"));
            faltam.insert(row.text("Nu_Ficha"));
        }
        int registros = 0;
        for (const QString &perfil : perfis.keys()) {
            const QStringList &fichas = perfis[perfil];
            if (!faltam.intersects(QSet<QString>(fichas.begin(), fichas.end())))
                continue;
            faltam.subtract(QSet<QString>(fichas.begin(), fichas.end()));
            Query tipo(u"SELECT * FROM PERFIS WHERE Nu_Perfil = ?"_s, {perfil});
            QVERIFY(tipo.next());
            QVariantMap declaracao = {{u"Nu_Perfil"_s, perfil}, {u"Da_Verificacao_Declaracao"_s, u"16032021"_s}};
            for (const char *coluna : {"Co_Tipo_Contribuinte", "Co_Tipo_Documento", "Co_Tipo_Credito",
                                       "Co_Oriundo_Acao_Judicial"})
                declaracao[QString::fromLatin1(coluna)] = tipo.text(coluna);
            const qint64 id = NovoDocumento(declaracao);
            const QString tabela = RetornaTabelaCredito(tipo.text("Co_Tipo_Credito"),
                                                        tipo.text("Co_Oriundo_Acao_Judicial"));
            if (!tabela.isEmpty())
                gBancoDados.execute(u"DELETE FROM "_s + tabela + u" WHERE Id_Declaracao = ?"_s, {id});
            QSet<QString> feitas;
            for (const QString &ficha : fichas) {
                if (ficha == u"011" || ficha == u"012")
                    preenche(ficha + u"A"_s, id, feitas);
                preenche(ficha, id, feitas);
            }
            // Some fichas of the IPI are there only when periods lie between its quarter and the transmission.
            gBancoDados.execute(u"UPDATE INF_CRED_IPI_RESSARCIMENTO SET In_Ano_Apuracao = '2020', "
                                "In_Trimestre_Apuracao = '3', In_Outra_KElta = 0 WHERE Id_Declaracao = ?"_s, {id});
            CarregaDocumento(id);

            const ArquivoLido lido = LeArquivoEntrega(grava());
            QVERIFY2(lido.faltas.isEmpty(), qPrintable(perfil + u": "_s + lido.faltas.join(u", ")));
            int conferidos = 0;
            QStringList codigos = {u"011A"_s, u"012A"_s, u"099"_s};
            for (const QString &ficha : codigos + fichas) {
                const bool resumo = ficha.endsWith(u'A') && codigos.contains(ficha);
                if (!ExisteRegistro(u"DIC_LINHAS"_s, u"Nu_Ficha = ?"_s, {ficha}))
                    continue;
                const QByteArray registroId = ficha == u"099" ? "R54"_ba
                    : (ficha[0] == u'1' ? "S" : "R") + ficha.mid(1, 2).toLatin1();
                QByteArrayList gravados = lido.comId(registroId);
                if (registroId == "R11" || registroId == "R12")
                    gravados.removeIf([&](const QByteArray &r) { return (r.mid(3, 5) == "00000") != resumo; });
                int n = 0;
                for (Query linha(u"SELECT * FROM %1 WHERE Id_Declaracao = ? ORDER BY rowid"_s
                                     .arg(RetornaTabelaFicha(ficha)), {id}); linha.next(); ++n) {
                    if (gravados.isEmpty() && (resumo || ficha == u"099"))
                        break;      // not of this profile
                    QVERIFY2(n < gravados.size(), qPrintable(perfil + u" "_s + ficha));
                    QCOMPARE(ComparaRegistro(gravados[n], ficha, linha), QString());
                }
                QCOMPARE(n, gravados.size());
                conferidos += n;
            }
            QCOMPARE(conferidos, lido.registros.size());
            registros += conferidos;
        }
        QVERIFY(registros > 300);
    }

    // Positions of the lines that are no rows of a list, for a company that offsets an undue payment.
    void undueCompensation()
    {
        const qint64 id = NovoDocumento(
            Valores("No_Nome_Empresarial=Açúcar & Cia Ltda, Nu_Banco_Titular=001, Nu_Agencia_Titular=1234, "
                    "Va_Percentual_Cabivel=12.5, Da_Verificacao_Declaracao=16032021"),
            Valores("Va_Credito_Inicial=1234.5, Va_Credito=-1, Va_Total_Credito_Orig_Utilizado=1500.25, "
                    "Va_Percentual_Sucedida=12.5"));
        Insere(u"RESPONSAVEL_PJ"_s, id,
               "No_Representante=João, Nu_CPF_Representante=11144477735, No_Email_Responsavel=Joao@VNC");
        Insere(u"PAGAMENTO_INDEVIDO_DARF"_s, id,
               "Nu_CPF_CNPJ_Pagamento=11222333000181, Co_Receita=2089, Da_Arrecadacao=15032019, "
               "Da_Periodo_Apuracao=28022019, Da_Vencimento=20032019, Va_Total=2000.1");
        Insere(u"DADOS_BANCARIOS"_s, id, "N=2, Nu_CPFCNPJ_Beneficiario=11144477735");
        Insere(u"DADOS_BANCARIOS"_s, id, "N=1, Nu_CPFCNPJ_Beneficiario=33444555000181");
        for (const char *debito : {
                 "In_Grupo_Tributo=02, Co_Receita=236201, Va_Principal_Debito=250.75, Va_Total_Debito=300, "
                 "Nu_Ordenacao_Debito=3",
                 "In_Grupo_Tributo=13, Co_Receita=019001, Va_Total_Debito=7, Va_Principal_Compensado=999.99, "
                 "Va_Total_Compensado=999.99, Nu_Ordenacao_Debito=1",
                 "In_Grupo_Tributo=08, Co_Receita=248401, Va_Principal_Debito=5000, Va_Total_Debito=5000.5, "
                 "Nu_Ordenacao_Debito=2"})
            Insere(u"DEBITO"_s, id, debito);
        gBancoDados.execute(u"UPDATE HEADER SET VersaoTabelasZunkElta = 7"_s);

        const QString caminho = grava();
        QCOMPARE(QFileInfo(caminho).fileName(),
                 u"11222333000181-ZUNKELTA69-COMPENSACAO-ORIGI-15032021-001.dec"_s);
        const ArquivoLido lido = LeArquivoEntrega(caminho);
        QCOMPARE(lido.faltas, QStringList());

        QByteArrayList ids;
        for (const QByteArray &registro : lido.registros)
            ids.append(registro.left(8) + registro.mid(27, 8));
        QCOMPARE(ids, (QByteArrayList{"R010000015032021", "R030000016032021", "R250000016032021", "R260000116032021",
                                      "R540000116032021", "R540000216032021", "R540000316032021"}));
        QByteArray debitos;
        for (const QByteArray &registro : lido.comId("R54"))
            debitos += registro.mid(39, 8) + ' ';
        QCOMPARE(debitos, "13019001 08248401 02236201 ");

        const struct { const QByteArray &linha; int posicao; const char *texto; } campos[] = {
            {lido.registros[0], 48, "060000000000000000000000000"}, {lido.registros[0], 95, "ACUCAR & CIA LTDA  "},
            {lido.registros[0], 210, "0011234 "}, {lido.registros[0], 238, "0125001  "},
            {lido.cabecalho, 13, "2021" "1619" "0" "11222333000181" "2" "690" "ACUCAR & CIA LTDA "},
            {lido.cabecalho, 112, "1" "11144477735" "15032021" "04" "02" "15032021" "001" "        "},
            {lido.cabecalho, 221, "33444555 "},
            {lido.cabecalho, 303, "2089" "15032019" "28022019" "20032019" "00000000200010" "0" "001" "1234" "0000" "0"},
            {lido.cabecalho, 358, "250" "2" "11222333000181" "00000000150025"},
            {lido.cabecalho, 579, " " "0" "0" "13041" "007" "00000000000000000" "0" "00000000"},
            {lido.cabecalho, 616, "00000000" "00000000" "0000" "00" "00" "0000000000"},
            {lido.recibo[0], 13, "11222333000181" "01" "06" "04" "03" "02" "0" " "},
            {lido.recibo[0], 62, "00" "15032021" "15032021" "A\xE7\xFA" "car & Cia Ltda "},
            {lido.recibo[1], 7, "Jo\xE3o "}, {lido.recibo[1], 264, "joao@vnc "},
            {lido.recibo[2], 7, "04020 "}, {lido.recibo[2], 105, "01250" "0000        " "02IRPJ "},
            {lido.recibo[2], 195, "1234,50        " "0,00           " "000000000000000" "0,00  "},
            {lido.recibo[3], 24, "02300,00         " "030,00"}, {lido.recibo[3], 211, "13999,99         "},
            {lido.recibo[3], 330, "220,00           23"},
        };
        for (const auto &campo : campos)
            QCOMPARE(ArquivoLido::campo(campo.linha, campo.posicao, int(strlen(campo.texto))), campo.texto);
        QCOMPARE(lido.recibo[0].size(), 194);
        QCOMPARE(lido.recibo[1].size(), 303);
        QCOMPARE(lido.recibo[2].size(), 176 + 333);
        QCOMPARE(lido.recibo[3].size(), 363);
    }

    // What the header and the credit line of the receipt take from other credits. Positions count from 1.
    void credits_data()
    {
        QTest::addColumn<QString>("tipo");              // kind of document, credit, taxpayer ("01"), lawsuit ("02")
        QTest::addColumn<QVariantMap>("declaracao");
        QTest::addColumn<QVariantMap>("credito");
        QTest::addColumn<Textos>("cabecalho");
        QTest::addColumn<Textos>("recibo");
        const auto credito = [](const char *nome, const char *tipo, const char *declaracao, const char *credito,
                                const Textos &cabecalho, const Textos &recibo = {}) {
            QTest::newRow(nome) << QString::fromLatin1(tipo) << Valores(declaracao) << Valores(credito) << cabecalho
                                << recibo;
        };

        const char *cofins = "In_Ano=2020, In_Trimestre=4, In_Mes=10, In_Obrigada_EFD=1, In_Obrigada_Trimestre_EFD=1, "
                             "Va_Pedido_Ressarcimento=12.34, Va_Utilizado=56.78, Va_Credito=99";
        credito("Cofins, compensation", "03 09", "", cofins,
                {{17, "1619"}, {254, "1"}, {353, "2020A"}, {376, "00000000005678"}, {579, "10"}, {632, "20200410"}},
                {{110, "004102020"}, {145, "99,00 "}, {190, "56,78 "}});
        credito("Cofins, request", "01 09", "", cofins, {{17, "1617"}, {353, "20204"}, {376, "00000000001234"}},
                {{190, "12,34 "}});
        credito("packaging", "03 12", "", "In_Ano=2012, In_Trimestre=2, Va_Utilizado=7",
                {{254, "0"}, {353, "20122"}, {376, "00000000000700"}, {632, "20120200"}}, {{182, "7,00 "}});
        credito("from 2014 on", "03 18", "", "In_Ano=2015, In_Trimestre=1, In_Mes=02",
                {{254, "0"}, {353, "20151"}, {579, " "}, {632, "20150102"}}, {{114, "1022015"}});
        credito("negative balance", "02 02", "",
                "Da_Inicial=01012019, Da_Final=31122019, Va_Pedido_ou_Utilizado=1, Va_Saldo_Negativo=2",
                {{17, "1618"}, {353, "00000"}, {376, "00000000000100"}, {616, "0101201931122019"}},
                {{121, "0101201931122019"}, {155, "2,00 "}});
        const char *irrf = "In_Ano_Apuracao=2019, In_Trimestre_Apuracao=3, Va_Pedido_ou_Utilizado=6, "
                           "Va_Total_Credito_Orig_Utilizado=5";
        credito("cooperatives", "03 05", "", irrf, {{353, "00000"}, {376, "00000000000500"}, {632, "20190000"}});
        credito("interest on equity", "03 06", "", irrf, {{353, "00000"}, {376, "00000000000600"}, {632, "20190300"}});
        credito("IPI of 2004", "01 01", "",
                "In_Ano_Apuracao=2004, In_Trimestre_Apuracao=2, In_IPI_Dec_Quinz=2, In_IPI_Dec_Mensal=1, "
                "In_Mes_Apuracao_IPI=06, In_Matriz_IPI=1, Nu_CNPJ_Estabelecimento=11222333000262",
                {{257, "11222333000262"}, {353, "20042"}, {580, "1"}, {632, "20040206"}},
                {{124, "220041002006"}, {163, "               0,00 "}});
        credito("residual IPI", "01 01", "In_IPI_Residual=1",
                "In_Ano_Apuracao=2005, Va_Resid_Pedido_Ressarcimento_Residual=3, Va_Pedido_ou_Utilizado=4",
                {{345, "1"}, {376, "00000000000300"}}, {{144, "1"}, {208, "3,00 "}});
        credito("numbered DARF", "03 04", "", "Co_Tipo_Darf=04, Nu_Darf_Numerado=07011111111111111",
                {{303, "0000"}, {590, "07011111111111111"}});
        credito("income tax of a person", "02 04 02", "", "In_Grupo_Tributo=01, In_Exercicio=2020",
                {{36, "1"}, {113, "           "}, {257, "              "}, {353, "00000"}, {632, "2020"}},
                {{122, "01IRPF "}});
        const char *previdencia = "Nu_CNPJ_CEI_Det_Cred=11222333000181, In_Ano_Competencia=2019, "
                                  "In_Mes_Competencia=13, Va_Pedido_ou_Utilizado=8, Va_Total_Credito_Orig_Utilizado=9";
        credito("family allowance", "04 14", "", previdencia,
                {{17, "1625"}, {376, "00000000000800"}, {410, "11222333000181"}, {632, "20190013"}}, {{193, "8,00 "}});
        credito("retention", "03 15", "", previdencia, {{17, "1623"}, {376, "00000000000900"}, {632, "20190013"}});
        credito("social security of a person", "02 16 02", "",
                "Va_Pedido_Restituicao_PF=7, Va_Pedido_ou_Utilizado_PJ=8, Nu_CPF_Empregado=11144477735, "
                "In_ProcAdm_Anterior=1, In_Ano_Competencia=2019, In_Mes_Competencia=13, In_Empregador_Domestico=",
                {{17, "1626"}, {376, "00000000000700"}, {436, "111444777350000000000"}, {581, "2"}, {632, "00000000"}},
                {{206, "7,00 "}});
        const char *reintegra = "In_Ano=2013, In_Trimestre=3, Va_Pedido_Ressarcimento=1, Va_Utilizado=2";
        credito("Reintegra, request", "01 17", "", reintegra,
                {{17, "1628"}, {353, "20133"}, {376, "00000000000100"}, {632, "20130300"}});
        credito("Reintegra, compensation", "03 17", "", reintegra, {{17, "1629"}, {376, "00000000000200"}});
        credito("import declaration", "03 20", "", "Va_Total_Credito_Orig_Utilizado=3, Va_Pedido_ou_Utilizado=4",
                {{17, "1619"}, {376, "00000000000300"}}, {{173, "3,00 "}});
        const char *acao = "Da_Periodo_Inicial=01012001, Da_Periodo_Final=31122002, Nu_Processo=123, Co_Tipo_Acao=01, "
                           "Da_Transito_Julgado=05052012, Va_Pedido_ou_Utilizado=9, Ds_Descricao=Finsocial";
        credito("lawsuit, a day late", "03 07 01 01", "TI_DATA_PRESCRICAO=29022012, Da_Transmissao_Declaracao=01032017",
                acao,
                {{211, "0105052012"}, {376, "00000000000900"}, {390, "123 "}, {607, "000000000"},
                 {616, "0101200131122002"}, {640, "0000000001"}},
                {{109, "01        05052012"}, {220, "0101200131122002"}, {281, "9,00 "}, {296, "Finsocial "}});
        credito("lawsuit, in time", "03 07 01 01", "TI_DATA_PRESCRICAO=29022012, Da_Transmissao_Declaracao=28022017",
                acao, {{640, "0000000000"}});
        credito("lawsuit, execution renounced", "03 07 01 01", "", "Co_Tipo_Acao=02, In_Desistencia_Execucao=2",
                {{607, "2"}}, {{127, "1"}});
        credito("cancellation", "08 04", "Nu_KELTA_Retificado=123456789025032113045605, Co_Motivo_Cancelamento=02", "",
                {{17, "1624"}, {155, "123456789025032113045605"}, {376, "00000000000000"}, {607, "000000000"}});
        credito("cancellation, Cofins", "08 09", "", "", {}, {{175, "               0,00 "}});
    }
    void credits()
    {
        QFETCH(QString, tipo);
        QFETCH(QVariantMap, declaracao);
        QFETCH(QVariantMap, credito);
        QFETCH(Textos, cabecalho);
        QFETCH(Textos, recibo);
        const QStringList tipos = tipo.split(u' ');
        declaracao.insert({{u"Co_Tipo_Documento"_s, tipos[0]}, {u"Co_Tipo_Credito"_s, tipos[1]},
                           {u"Co_Tipo_Contribuinte"_s, tipos.value(2, u"01"_s)},
                           {u"Co_Oriundo_Acao_Judicial"_s, tipos.value(3, u"02"_s)}});
        NovoDocumento(declaracao, credito);
        if (gDeclaracao.Co_Tipo_Documento == "08")      // it may have no credit
            gBancoDados.execute(u"DELETE FROM "_s + RetornaTabelaCredito());
        const ArquivoLido lido = LeArquivoEntrega(grava());
        QCOMPARE(lido.faltas, QStringList());
        for (const auto &[linha, textos] : {std::pair(lido.cabecalho, cabecalho), std::pair(lido.recibo[2], recibo)})
            for (const auto &[posicao, texto] : textos) {
                const QByteArray lugar = QByteArray::number(posicao) + ": ";
                QCOMPARE(lugar + ArquivoLido::campo(linha, posicao, texto.size()), lugar + texto);
            }
    }

    void periodsOfDebits()
    {
        const qint64 id = NovoDocumento();
        const std::pair<const char *, const char *> periods[] = {
            {"A", "2018"}, {"T", "1O TRIM. / 2018"}, {"B", "1O BIM. / 2018"}, {"U", "1O QUAD. / 2018"},
            {"E", "1O SEM. / 2018"}, {"M", "FEV. / 2018"}, {"D", "1O DIA / FEVEREIRO / 2018"},
            {"F", "1O DIA / FEVEREIRO / 2018"}, {"S", "1A SEM. / FEVEREIRO / 2018"},
            {"X", "1O DEC. / FEVEREIRO / 2018"}, {"Q", "1A QUIN. / FEVEREIRO / 2018"}};
        QByteArrayList expected;
        for (const auto &[kind, text] : periods) {
            const qint64 debit = Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, id},
                {u"In_Periodicidade"_s, QString::fromLatin1(kind)}, {u"In_Ano_Apuracao"_s, u"2018"_s},
                {u"In_Trimestre_Apuracao"_s, u"1"_s}, {u"In_Mes_Apuracao"_s, u"02"_s},
                {u"In_Dia_Apuracao"_s, u"01"_s}, {u"Nu_Ordenacao_Debito"_s, expected.size()}});
            Query row(u"SELECT * FROM DEBITO WHERE Id_Debito = ?"_s, {debit});
            QVERIFY(row.next());
            const QString period = MontaDescricaoPeriodo(row);
            gBancoDados.execute(u"UPDATE DEBITO SET No_Pa = ? WHERE Id_Debito = ?"_s, {period, debit});
            expected.append(text);
        }
        QByteArrayList written;
        for (const QByteArray &record : LeArquivoEntrega(grava()).comId("R54"))
            written.append(record.mid(48, 27).trimmed());
        QCOMPARE(written, expected);
    }

    // A damaged index hides rows. The file would lack them, and the next start must find the damage.
    void hiddenRows()
    {
        const qint64 id = NovoDocumento();
        EscondeLinhas(u"DEBITO_1"_s, [&] { Insere(u"DEBITO"_s, id, "In_Grupo_Tributo=02"); });
        QVERIFY_THROWS_EXCEPTION(DatabaseError, grava());
        QVERIFY(gBancoDados.foundDamage());
        gBancoDados.execute(u"REINDEX"_s);
        QVERIFY(!grava().isEmpty());
    }

    void smallestDebit()
    {
        for (const auto &[principal, texto] : {std::pair(0.4, "001"), {999.99, "999"}, {1000, "000"}}) {
            const qint64 id = NovoDocumento();
            for (double valor : {principal, 5000.0})
                Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, id}, {u"Va_Principal_Debito"_s, valor}});
            QCOMPARE(cabecalho(358, 3), texto);
        }
    }

    // Of many payments the header shows the largest of the five years before the document, or before the one that it
    // rectifies.
    void largestPayment()
    {
        const QVariantMap retificadora = Valores("In_Retificadora=1, Nu_KELTA_Retificado=123456789010032013045605");
        qint64 id = NovoDocumento(retificadora, Valores("Co_Tipo_Darf=03"));
        for (const auto &[data, total] : {std::pair(u"20150309"_s, 900), {u"20150310"_s, 700}, {u"20180101"_s, 800},
                                          {u"20190101"_s, 800}})
            Insere(u"PAGAMENTO_INDEVIDO_DARF_IRPF"_s, {{u"Id_Declaracao"_s, id}, {u"Da_Arrecadacao_Inv"_s, data},
                {u"Da_Arrecadacao"_s, data.mid(6) + data.mid(4, 2) + data.left(4)}, {u"Va_Total"_s, total}});
        QCOMPARE(cabecalho(307, 8) + cabecalho(331, 14), "0101201800000000080000");
        QVariantMap previdencia = retificadora;
        previdencia.insert(Valores("Co_Tipo_Credito=16, Co_Tipo_Documento=02"));
        id = NovoDocumento(previdencia);
        for (const auto &[competencia, total] : {std::pair(u"022015"_s, 900), {u"032015"_s, 700}, {u"122014"_s, 800}})
            Insere(u"CONTRIB_PREV_GPS"_s,
                   {{u"Id_Declaracao"_s, id}, {u"In_Competencia"_s, competencia}, {u"Va_Total_GPS"_s, total}});
        QCOMPARE(cabecalho(469, 6) + cabecalho(489, 14), "03201500000000070000");
    }

    // A rectifying declaration shows the event of a succeeded company that it has debits of, be they of a branch.
    void specialEvent()
    {
        const qint64 id = NovoDocumento(Valores("In_Retificadora=1, Nu_KELTA_Retificado=123456789010032013045605"));
        const QString menor = u"11222333000181"_s, maior = u"33444555000181"_s;
        for (const auto &[cnpj, principal] : {std::pair(menor, 10), {u"33444555000262"_s, 11}})
            Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, id}, {u"In_Debito_Sucedida"_s, 1}, {u"Nu_CNPJ"_s, cnpj},
                                 {u"Va_Principal_Debito"_s, principal}});
        for (const auto &[cnpj, tipo] : {std::pair(maior, u"03"_s), {menor, u"02"_s}})
            Insere(u"DADOS_EVENTOS_ESPECIAIS"_s, {{u"Id_Declaracao"_s, id}, {u"Co_Condicao_Declarante"_s, u"01"_s},
                {u"Co_Tipo_Evento"_s, tipo}, {u"Da_Evento"_s, u"05012020"_s}, {u"Nu_CNPJ_Sucedida"_s, cnpj}});
        QCOMPARE(cabecalho(503, 38), "0305012020              33444555000181");
    }

    // Rows below a row of another list follow it and bear its key.
    void families()
    {
        const qint64 id = NovoDocumento(Valores("Nu_Perfil=11170, Co_Tipo_Documento=01, Co_Tipo_Credito=17"));
        const auto nota = [&](int n, const QString &serie) {
            QVariantMap linha = Valores("Nu_CNPJ_Emitente=11222333000181, Nu_NotaFiscal=000000012, Da_Emissao=0320");
            linha.insert({{u"Id_Declaracao"_s, id}, {u"Nu_Serie"_s, serie}, {u"N"_s, n}});
            return Insere(u"REINTEGRA_EXP_DIRETA_NF"_s, linha);
        };
        const auto despacho = [&](const QString &tabela, qint64 pai, int n, const QVariantMap &colunas = {}) {
            QVariantMap linha = colunas;
            linha.insert({{u"Id_Declaracao"_s, id}, {u"Id_Sequencia_PAI"_s, pai}, {u"N"_s, n}});
            Insere(tabela, linha);
        };
        const qint64 segunda = nota(2, u"A"_s), primeira = nota(1, u"12"_s);
        despacho(u"REINTEGRA_EXP_DIRETA_DE"_s, primeira, 2, Valores("Nu_Reg_Exp=2"));
        despacho(u"REINTEGRA_EXP_DIRETA_DE"_s, primeira, 1, Valores("Nu_Reg_Exp=1"));
        despacho(u"REINTEGRA_EXP_DIRETA_DUE"_s, primeira, 1);
        despacho(u"REINTEGRA_EXP_DIRETA_DE"_s, segunda, 1, Valores("Nu_Reg_Exp=3"));

        const ArquivoLido lido = LeArquivoEntrega(grava());
        QCOMPARE(lido.faltas, QStringList());
        QByteArrayList ids;
        for (const QByteArray &registro : lido.registros)
            ids.append(registro.left(9) + (registro.startsWith("S30") ? registro.mid(123, 1) : QByteArray()));
        QCOMPARE(ids.mid(2), (QByteArrayList{"S29000001", "S300000011", "S300000022", "S39000001", "S29000002",
                                             "S300000013"}));
        const QByteArray chave = "0" + QByteArray(44, '0') + "11222333000181" " 12" "000000012" "0320" "00000000";
        QCOMPARE(lido.comId("S30")[0].mid(40, 83), chave);
        QCOMPARE(lido.comId("S39")[0].mid(40, 83), chave);
    }

    // What the file cannot hold stops the document, says where, and leaves the earlier file.
    void refused_data()
    {
        QTest::addColumn<QString>("coluna");
        QTest::addColumn<QVariant>("valor");
        QTest::addColumn<QString>("motivo");
        QTest::newRow("character") << u"Nu_Referencia"_s << QVariant(u"12%"_s) << u"inválido"_s;
        QTest::newRow("not Latin-1") << u"Nu_Referencia"_s << QVariant(u"1–2"_s) << u"inválido"_s;
        QTest::newRow("length") << u"Nu_Referencia"_s << QVariant(QString(18, u'1')) << u"tamanho"_s;
        QTest::newRow("no number") << u"Co_Receita"_s << QVariant(u"20A9"_s) << u"algarismos"_s;
        QTest::newRow("amount") << u"Va_Multa"_s << QVariant(1e12) << u"tamanho"_s;
    }
    void refused()
    {
        QFETCH(QString, coluna);
        QFETCH(QVariant, valor);
        QFETCH(QString, motivo);
        NovoDocumento();
        const QString caminho = grava();
        QFile arquivo(caminho);
        QVERIFY(arquivo.open(QIODevice::ReadOnly));
        const QByteArray antes = arquivo.readAll();
        for (const QVariant &v : {QVariant(0), valor})
            Insere(u"PAGAMENTO_INDEVIDO_DARF"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {coluna, v}});
        try {
            grava();
            QFAIL("recorded");
        } catch (const FalhaGravacao &falha) {
            const QString texto = falha.texto();
            for (const QString &parte : {motivo, DicionarioFicha(u"026A"_s).No_Descricao, u"Linha: 2"_s,
                                         coluna.section(u'_', 1)})
                QVERIFY2(texto.contains(parte), qPrintable(texto));
        }
        QVERIFY(arquivo.seek(0));
        QCOMPARE(arquivo.readAll(), antes);
        QCOMPARE(QDir(m_banco.pasta()).entryList({u"*.dec*"_s}).filter(u"-001.dec."_s), QStringList());
    }
};

QTEST_MAIN(TestEntrega)
#include "test_entrega.moc"
