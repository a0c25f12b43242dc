#include "support/Banco.h"
#include "support/LeitorEntrega.h"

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
        QString texto = QString::number(linha) + (formato == 6 && !coluna.name.startsWith("Nu_") ? u"ção & José "_s : QString::number(semente + 1000));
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
    for (Query campo(u"SELECT No_Campo, Co_FormatoCol1 FROM DIC_LINHAS WHERE Nu_Ficha = ?"_s, {tabela == u"DEBITO" ? u"099"_s : ficha}); campo.next();)
        formatos[campo.text("No_Campo")] = int(campo.integer("Co_FormatoCol1"));
    const bool unica = gBancoDados.value(u"SELECT count(*) FROM pragma_index_list(?) i WHERE i.\"unique\" AND "
        "(SELECT count(*) FROM pragma_index_info(i.name)) = 1"_s, {tabela}).toInt() > 0;
    const QString mae = gBancoDados.value(u"SELECT \"table\" FROM pragma_foreign_key_list(?) WHERE \"from\" = 'Id_Sequencia_PAI'"_s, {tabela}).toString();
    for (int linha = 1; linha <= (unica ? 1 : 2); ++linha) {
        QVariantMap colunas = {{u"Id_Declaracao"_s, id}};
        for (const Column &coluna : gBancoDados.columns(tabela)) {
            const QString nome = QString::fromLatin1(coluna.name);
            if (nome == u"Id_Sequencia_PAI")
                colunas[nome] = gBancoDados.value(u"SELECT rowid FROM %1 WHERE Id_Declaracao = ? ORDER BY rowid LIMIT 1 OFFSET ?"_s.arg(mae), {id, linha - 1});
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
            for (const char *coluna : {"Co_Tipo_Contribuinte", "Co_Tipo_Documento", "Co_Tipo_Credito", "Co_Oriundo_Acao_Judicial"})
                declaracao[QString::fromLatin1(coluna)] = tipo.text(coluna);
            NovoDocumento(declaracao);
            const qint64 id = gDeclaracao.Id_Declaracao;
            if (const QString tabela = RetornaTabelaCredito(tipo.text("Co_Tipo_Credito"), tipo.text("Co_Oriundo_Acao_Judicial")); !tabela.isEmpty())
                gBancoDados.execute(u"DELETE FROM "_s + tabela + u" WHERE Id_Declaracao = ?"_s, {id});
            QSet<QString> feitas;
            for (const QString &ficha : fichas) {
                if (ficha == u"011" || ficha == u"012")
                    preenche(ficha + u"A"_s, id, feitas);
                preenche(ficha, id, feitas);
            }
            CarregaDocumento(id);

            const ArquivoLido lido = LeArquivoEntrega(grava());
            QVERIFY2(lido.faltas.isEmpty(), qPrintable(perfil + u": "_s + lido.faltas.join(u", ")));
            int conferidos = 0;
            QStringList codigos = {u"011A"_s, u"012A"_s, u"099"_s};
            for (const QString &ficha : codigos + fichas) {
                const bool resumo = ficha.endsWith(u'A') && codigos.contains(ficha);
                if (!ExisteRegistro(u"DIC_LINHAS"_s, u"Nu_Ficha = ?"_s, {ficha}))
                    continue;
                const QByteArray registroId = ficha == u"099" ? "R54"_ba : ((ficha[0] == u'1' ? u"S"_s : u"R"_s) + ficha.mid(1, 2)).toLatin1();
                QByteArrayList gravados = lido.comId(registroId);
                if (registroId == "R11" || registroId == "R12")
                    gravados.removeIf([&](const QByteArray &r) { return (r.mid(3, 5) == "00000") != resumo; });
                int n = 0;
                for (Query linha(u"SELECT * FROM %1 WHERE Id_Declaracao = ? ORDER BY rowid"_s.arg(RetornaTabelaFicha(ficha)), {id}); linha.next(); ++n) {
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
        NovoDocumento({{u"No_Nome_Empresarial"_s, u"Açúcar & Cia Ltda"_s}, {u"Nu_Banco_Titular"_s, u"001"_s}, {u"Nu_Agencia_Titular"_s, u"1234"_s},
                       {u"Va_Percentual_Cabivel"_s, 12.5}, {u"Da_Verificacao_Declaracao"_s, u"16032021"_s}},
                      {{u"Va_Credito_Inicial"_s, 1234.5}, {u"Va_Credito"_s, -1}, {u"Va_Total_Credito_Orig_Utilizado"_s, 1500.25},
                       {u"Va_Percentual_Sucedida"_s, 12.5}});
        const qint64 id = gDeclaracao.Id_Declaracao;
        Insere(u"RESPONSAVEL_PJ"_s, {{u"Id_Declaracao"_s, id}, {u"No_Representante"_s, u"João"_s}, {u"Nu_CPF_Representante"_s, u"11144477735"_s},
                                     {u"No_Email_Responsavel"_s, u"Joao@VNC"_s}});
        Insere(u"PAGAMENTO_INDEVIDO_DARF"_s, {{u"Id_Declaracao"_s, id}, {u"Nu_CPF_CNPJ_Pagamento"_s, u"11222333000181"_s},
            {u"Co_Receita"_s, u"2089"_s}, {u"Da_Arrecadacao"_s, u"15032019"_s}, {u"Da_Periodo_Apuracao"_s, u"28022019"_s},
            {u"Da_Vencimento"_s, u"20032019"_s}, {u"Va_Total"_s, 2000.1}});
        const struct { const char *grupo, *receita; double principal, total, compensado, ordem; } debitos[] = {
            {"02", "236201", 250.75, 300, 0, 3}, {"13", "019001", 0, 7, 999.99, 1}, {"08", "248401", 5000, 5000.5, 0, 2}};
        for (const auto &d : debitos)
            Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, id}, {u"In_Grupo_Tributo"_s, QString::fromLatin1(d.grupo)}, {u"Co_Receita"_s, QString::fromLatin1(d.receita)},
                {u"Va_Principal_Debito"_s, d.principal}, {u"Va_Total_Debito"_s, d.total}, {u"Va_Principal_Compensado"_s, d.compensado},
                {u"Va_Total_Compensado"_s, d.compensado}, {u"Nu_Ordenacao_Debito"_s, d.ordem}});

        const QString caminho = grava();
        QCOMPARE(QFileInfo(caminho).fileName(), u"11222333000181-ZUNKELTA69-COMPENSACAO-ORIGI-15032021-001.dec"_s);
        const ArquivoLido lido = LeArquivoEntrega(caminho);
        QCOMPARE(lido.faltas, QStringList());

        QByteArrayList ids;
        for (const QByteArray &registro : lido.registros)
            ids.append(registro.left(8) + registro.mid(24, 11));
        QCOMPARE(ids, (QByteArrayList{"R010000003015032021", "R030000003016032021", "R250000003016032021", "R260000103016032021",
                                      "R540000103016032021", "R540000203016032021", "R540000303016032021"}));
        const QByteArrayList debitosLidos = lido.comId("R54");
        QCOMPARE(debitosLidos[0].mid(39, 8) + debitosLidos[1].mid(39, 8) + debitosLidos[2].mid(39, 8), "130190010824840102236201");
        QCOMPARE(lido.trailer.trimmed(), "T911222333000181150320210000009");

        const struct { const QByteArray &linha; int posicao; const char *texto; } campos[] = {
            {lido.registros[0], 48, "060000000000000000000000000"}, {lido.registros[0], 95, "ACUCAR & CIA LTDA  "}, {lido.registros[0], 210, "0011234 "},
            {lido.registros[0], 238, "0125001  "},
            {lido.cabecalho, 13, "20211619011222333000181" "2690ACUCAR & CIA LTDA "}, {lido.cabecalho, 112, "111144477735150320210402150320210" "01"},
            {lido.cabecalho, 147, "        "}, {lido.cabecalho, 303, "208915032019280220192003201900000000200010" "0001123400000250211222333000181" "00000000150025"},
            {lido.cabecalho, 579, " 0" "013041" "001" "00000000000000000" "0" "00000000"}, {lido.cabecalho, 616, "000000000000000000000000" "0000000000"},
            {lido.recibo[0], 13, "1122233300018101060403020 "}, {lido.recibo[0], 62, "001503202115032021A\xE7\xFA" "car & Cia Ltda "},
            {lido.recibo[1], 7, "Jo\xE3o "}, {lido.recibo[1], 264, "joao@vnc "},
            {lido.recibo[2], 7, "04020 "}, {lido.recibo[2], 105, "01250" "0000        " "02IRPJ "}, {lido.recibo[2], 195, "1234,50        0,00           000000000000000" "0,00  "},
            {lido.recibo[3], 24, "02300,00         030,00"}, {lido.recibo[3], 211, "13999,99         "}, {lido.recibo[3], 330, "220,00           23"},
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
        QTest::addColumn<QVariantMap>("declaracao");
        QTest::addColumn<QVariantMap>("credito");
        QTest::addColumn<Textos>("cabecalho");
        QTest::addColumn<Textos>("recibo");

        const auto tipo = [](const char *documento, const char *credito, const char *contribuinte = "01", const char *origem = "02") {
            return QVariantMap{{u"Co_Tipo_Documento"_s, QString::fromLatin1(documento)}, {u"Co_Tipo_Credito"_s, QString::fromLatin1(credito)},
                {u"Co_Tipo_Contribuinte"_s, QString::fromLatin1(contribuinte)}, {u"Co_Oriundo_Acao_Judicial"_s, QString::fromLatin1(origem)}};
        };
        const auto com = [](QVariantMap a, const QVariantMap &b) { a.insert(b); return a; };
        const QVariantMap cofins = {{u"In_Ano"_s, u"2020"_s}, {u"In_Trimestre"_s, u"4"_s}, {u"In_Mes"_s, u"10"_s}, {u"In_Obrigada_EFD"_s, 1},
            {u"In_Obrigada_Trimestre_EFD"_s, u"1"_s}, {u"Va_Pedido_Ressarcimento"_s, 12.34}, {u"Va_Utilizado"_s, 56.78}, {u"Va_Credito"_s, 99}};
        QTest::newRow("Cofins, compensation") << tipo("03", "09") << cofins
            << Textos{{17, "1619"}, {254, "1"}, {353, "2020A"}, {376, "00000000005678"}, {579, "10"}, {632, "20200410"}}
            << Textos{{110, "004102020"}, {145, "99,00 "}, {190, "56,78 "}};
        QTest::newRow("Cofins, request") << tipo("01", "09") << cofins
            << Textos{{17, "1617"}, {353, "20204"}, {376, "00000000001234"}} << Textos{{190, "12,34 "}};
        QTest::newRow("negative balance") << tipo("02", "02")
            << QVariantMap{{u"Da_Inicial"_s, u"01012019"_s}, {u"Da_Final"_s, u"31122019"_s}, {u"Va_Pedido_ou_Utilizado"_s, 1}, {u"Va_Saldo_Negativo"_s, 2}}
            << Textos{{17, "1618"}, {353, "00000"}, {376, "00000000000100"}, {616, "0101201931122019"}}
            << Textos{{121, "0101201931122019"}, {155, "2,00 "}};
        QTest::newRow("IPI of 2004") << tipo("01", "01")
            << QVariantMap{{u"In_Ano_Apuracao"_s, u"2004"_s}, {u"In_Trimestre_Apuracao"_s, u"2"_s}, {u"In_IPI_Dec_Quinz"_s, u"2"_s}, {u"In_IPI_Dec_Mensal"_s, u"1"_s},
                {u"In_Mes_Apuracao_IPI"_s, u"06"_s}, {u"In_Matriz_IPI"_s, 1}, {u"Nu_CNPJ_Estabelecimento"_s, u"11222333000262"_s}}
            << Textos{{257, "11222333000262"}, {353, "20042"}, {580, "1"}, {632, "20040206"}} << Textos{{124, "220041002006"}, {163, "               0,00 "}};
        QTest::newRow("residual IPI") << com(tipo("01", "01"), {{u"In_IPI_Residual"_s, 1}})
            << QVariantMap{{u"In_Ano_Apuracao"_s, u"2005"_s}, {u"Va_Resid_Pedido_Ressarcimento_Residual"_s, 3}, {u"Va_Pedido_ou_Utilizado"_s, 4}}
            << Textos{{345, "1"}, {376, "00000000000300"}} << Textos{{144, "1"}, {208, "3,00 "}};
        QTest::newRow("numbered DARF") << tipo("03", "04") << QVariantMap{{u"Co_Tipo_Darf"_s, u"04"_s}, {u"Nu_Darf_Numerado"_s, u"07011111111111111"_s}}
            << Textos{{303, "0000"}, {590, "07011111111111111"}} << Textos{};
        QTest::newRow("income tax of a person") << tipo("02", "04", "02") << QVariantMap{{u"In_Grupo_Tributo"_s, u"01"_s}, {u"In_Exercicio"_s, u"2020"_s}}
            << Textos{{36, "1"}, {113, "           "}, {257, "              "}, {353, "00000"}, {632, "2020"}} << Textos{{122, "01IRPF "}};
        QTest::newRow("social security of a person") << tipo("02", "16", "02")
            << QVariantMap{{u"Va_Pedido_Restituicao_PF"_s, 7}, {u"Va_Pedido_ou_Utilizado_PJ"_s, 8}, {u"Nu_CPF_Empregado"_s, u"11144477735"_s},
                {u"In_Ano_Competencia"_s, u"2019"_s}, {u"In_Mes_Competencia"_s, u"13"_s}}
            << Textos{{17, "1626"}, {376, "00000000000700"}, {436, "111444777350000000000"}, {581, "2"}, {632, "20190013"}} << Textos{{206, "7,00 "}};
        const QVariantMap acao = {{u"Da_Periodo_Inicial"_s, u"01012001"_s}, {u"Da_Periodo_Final"_s, u"31122002"_s}, {u"Nu_Processo"_s, u"123"_s},
            {u"Co_Tipo_Acao"_s, u"01"_s}, {u"Da_Transito_Julgado"_s, u"05052012"_s}, {u"Va_Pedido_ou_Utilizado"_s, 9}, {u"Ds_Descricao"_s, u"Finsocial"_s}};
        QTest::newRow("lawsuit, a day late") << com(tipo("03", "07", "01", "01"), {{u"TI_DATA_PRESCRICAO"_s, u"29022012"_s}, {u"Da_Transmissao_Declaracao"_s, u"01032017"_s}})
            << acao << Textos{{211, "0105052012"}, {390, "123 "}, {607, "000000000"}, {616, "0101200131122002"}, {640, "0000000001"}}
            << Textos{{109, "01        05052012"}, {220, "0101200131122002"}, {281, "9,00 "}, {296, "Finsocial "}};
        QTest::newRow("lawsuit, in time") << com(tipo("03", "07", "01", "01"), {{u"TI_DATA_PRESCRICAO"_s, u"29022012"_s}, {u"Da_Transmissao_Declaracao"_s, u"28022017"_s}})
            << acao << Textos{{640, "0000000000"}} << Textos{};
        QTest::newRow("cancellation") << com(tipo("08", "04"), {{u"Nu_KELTA_Retificado"_s, u"123456789025032113045605"_s}, {u"Co_Motivo_Cancelamento"_s, u"02"_s}})
            << QVariantMap{} << Textos{{17, "1624"}, {155, "123456789025032113045605"}, {376, "00000000000000"}, {607, "000000000"}} << Textos{};
    }
    void credits()
    {
        QFETCH(QVariantMap, declaracao);
        QFETCH(QVariantMap, credito);
        QFETCH(Textos, cabecalho);
        QFETCH(Textos, recibo);
        NovoDocumento(declaracao, credito);
        const ArquivoLido lido = LeArquivoEntrega(grava());
        QCOMPARE(lido.faltas, QStringList());
        for (const auto &[linha, textos] : {std::pair(lido.cabecalho, cabecalho), std::pair(lido.recibo[2], recibo)})
            for (const auto &[posicao, texto] : textos)
                QCOMPARE(QByteArray::number(posicao) + ": " + ArquivoLido::campo(linha, posicao, texto.size()), QByteArray::number(posicao) + ": " + texto);
    }

    // Of many payments the header shows the largest of the five years before the document, or before the one it rectifies.
    void largestPayment()
    {
        const QVariantMap retificadora = {{u"In_Retificadora"_s, 1}, {u"Nu_KELTA_Retificado"_s, u"123456789010032013045605"_s}};
        const auto campo = [&](int posicao, int largura) { return ArquivoLido::campo(LeArquivoEntrega(grava()).cabecalho, posicao, largura); };
        NovoDocumento(retificadora, {{u"Co_Tipo_Darf"_s, u"03"_s}});
        for (const auto &[data, total] : {std::pair(u"20150309"_s, 900), std::pair(u"20150310"_s, 700), std::pair(u"20180101"_s, 800), std::pair(u"20190101"_s, 800)})
            Insere(u"PAGAMENTO_INDEVIDO_DARF_IRPF"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"Da_Arrecadacao_Inv"_s, data},
                {u"Da_Arrecadacao"_s, data.mid(6) + data.mid(4, 2) + data.left(4)}, {u"Va_Total"_s, total}});
        QCOMPARE(campo(307, 8) + campo(331, 14), "0101201800000000080000");
        QVariantMap previdencia = retificadora;
        previdencia.insert({{u"Co_Tipo_Credito"_s, u"16"_s}, {u"Co_Tipo_Documento"_s, u"02"_s}});
        NovoDocumento(previdencia);
        for (const auto &[competencia, total] : {std::pair(u"022015"_s, 900), std::pair(u"032015"_s, 700), std::pair(u"122014"_s, 800)})
            Insere(u"CONTRIB_PREV_GPS"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"In_Competencia"_s, competencia}, {u"Va_Total_GPS"_s, total}});
        QCOMPARE(campo(469, 6) + campo(489, 14), "03201500000000070000");
    }

    // A rectifying declaration shows the event of a succeeded company that it has debits of.
    void specialEvent()
    {
        NovoDocumento({{u"In_Retificadora"_s, 1}, {u"Nu_KELTA_Retificado"_s, u"123456789010032013045605"_s}});
        const auto debito = [](const QString &cnpj, double principal) {
            Insere(u"DEBITO"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"In_Debito_Sucedida"_s, 1}, {u"Nu_CNPJ"_s, cnpj}, {u"Va_Principal_Debito"_s, principal}});
        };
        const QString menor = u"11222333000181"_s, maior = u"33444555000181"_s;
        debito(menor, 10);
        debito(maior, 11);
        for (const QString &cnpj : {maior, menor})
            Insere(u"DADOS_EVENTOS_ESPECIAIS"_s, {{u"Id_Declaracao"_s, gDeclaracao.Id_Declaracao}, {u"Co_Condicao_Declarante"_s, u"01"_s},
                {u"Co_Tipo_Evento"_s, cnpj == maior ? u"03"_s : u"02"_s}, {u"Da_Evento"_s, u"05012020"_s}, {u"Nu_CNPJ_Sucedida"_s, cnpj}});
        QCOMPARE(ArquivoLido::campo(LeArquivoEntrega(grava()).cabecalho, 503, 38), "0305012020              33444555000181");
    }

    // Rows below a row of another list follow it and bear its key.
    void families()
    {
        NovoDocumento({{u"Nu_Perfil"_s, u"11170"_s}, {u"Co_Tipo_Documento"_s, u"01"_s}, {u"Co_Tipo_Credito"_s, u"17"_s}});
        const qint64 id = gDeclaracao.Id_Declaracao;
        const auto nota = [&](int n, const QString &serie) {
            return Insere(u"REINTEGRA_EXP_DIRETA_NF"_s, {{u"Id_Declaracao"_s, id}, {u"Nu_CNPJ_Emitente"_s, u"11222333000181"_s},
                {u"Nu_Serie"_s, serie}, {u"Nu_NotaFiscal"_s, u"000000012"_s}, {u"Da_Emissao"_s, u"0320"_s}, {u"N"_s, n}});
        };
        const qint64 segunda = nota(2, u"A"_s), primeira = nota(1, u"12"_s);
        for (int n : {2, 1})
            Insere(u"REINTEGRA_EXP_DIRETA_DE"_s, {{u"Id_Declaracao"_s, id}, {u"Id_Sequencia_PAI"_s, primeira}, {u"Nu_Reg_Exp"_s, n}, {u"N"_s, n}});
        Insere(u"REINTEGRA_EXP_DIRETA_DUE"_s, {{u"Id_Declaracao"_s, id}, {u"Id_Sequencia_PAI"_s, primeira}, {u"N"_s, 1}});
        Insere(u"REINTEGRA_EXP_DIRETA_DE"_s, {{u"Id_Declaracao"_s, id}, {u"Id_Sequencia_PAI"_s, segunda}, {u"Nu_Reg_Exp"_s, 3}, {u"N"_s, 1}});

        const ArquivoLido lido = LeArquivoEntrega(grava());
        QCOMPARE(lido.faltas, QStringList());
        QByteArrayList ids;
        for (const QByteArray &registro : lido.registros)
            ids.append(registro.left(9) + (registro.startsWith("S30") ? registro.mid(123, 1) : QByteArray()));
        QCOMPARE(ids.mid(2), (QByteArrayList{"S29000001", "S300000011", "S300000022", "S39000001", "S29000002", "S300000013"}));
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
        QTest::newRow("character") << u"Nu_Referencia"_s << QVariant(u"12º"_s) << u"inválido"_s;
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
            for (const QString &parte : {motivo, DicionarioFicha(u"026A"_s).No_Descricao, u"Linha: 2"_s, coluna.section(u'_', 1)})
                QVERIFY2(texto.contains(parte), qPrintable(texto));
        }
        QVERIFY(arquivo.seek(0));
        QCOMPARE(arquivo.readAll(), antes);
        QCOMPARE(QDir(m_banco.pasta()).entryList({u"*.dec*"_s}).filter(u"-001.dec."_s), QStringList());
    }
};

QTEST_MAIN(TestEntrega)
#include "test_entrega.moc"
