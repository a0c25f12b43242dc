#include "Retrato.h"

#include "app/ListaDocumentos.h"
#include "framework/dicionario.h"
#include "maintenance/copia_seguranca.h"
#include "maintenance/forms/frmUtil_Backup.h"
#include "maintenance/forms/frmUtil_Restaurar.h"
#include "maintenance/restauracao.h"
#include "platform/system/Crc32.h"

// The tables of all fichas, parents first.
static QStringList tabelasDasFichas()
{
    QStringList lista;
    for (Query row(u"SELECT No_Tabela FROM DIC_FICHAS WHERE No_Tabela <> '' GROUP BY No_Tabela "
                   "ORDER BY No_Tabela <> 'DECLARACAO', max(Nu_Ficha_Pai), No_Tabela"_s); row.next();)
        lista.append(row.text("No_Tabela"));
    return lista;
}

QMap<QString, QStringList> Retrato::documento(qint64 idDeclaracao)
{
    QMap<QString, QStringList> tabelas;
    for (const QString &tabela : tabelasDasFichas()) {
        QStringList colunas;
        for (Query row(u"SELECT name, pk FROM pragma_table_info(?)"_s, {tabela}); row.next();) {
            const QString nome = row.text("name");
            if (nome == u"Id_Sequencia_PAI")
                colunas.append(u"(SELECT count(*) FROM %1 P WHERE P.Id_Declaracao = ?1 "
                               "AND P.rowid <= Id_Sequencia_PAI)"_s.arg(RetornaTabelaPai(tabela)));
            else if (nome != u"Id_Declaracao" && !row.flag("pk"))
                colunas.append(nome);
        }
        tabelas[tabela] = linhas(u"SELECT %1 FROM %2 WHERE Id_Declaracao = ?1 ORDER BY rowid"_s
                                 .arg(colunas.join(u", "), tabela), {idDeclaracao}, gBancoDados);
    }
    return tabelas;
}

namespace {

// A document with rows in every table that a backup has, and something in every column or in most.
qint64 documentoCheio(bool comVazios = true)
{
    Transaction transaction;
    QHash<QString, QList<qint64>> chaves;
    qint64 id = 0;
    int numero = 0;
    for (const QString &tabela : tabelasDasFichas()) {
        const bool unica = gBancoDados.value(u"SELECT 1 FROM pragma_index_list(?) WHERE origin = 'u'"_s, {tabela})
            .isValid() || tabela == u"DECLARACAO";
        const QString pai = RetornaTabelaPai(tabela),
            propria = gBancoDados.value(u"SELECT name FROM pragma_table_info(?) WHERE pk"_s, {tabela}).toString();
        for (int linha = 0; linha < (unica ? 1 : 4); ++linha) {
            QVariantMap valores;
            for (const Column &coluna : gBancoDados.columns(tabela)) {
                ++numero;
                const QString nome = QString::fromLatin1(coluna.name);
                if (nome == propria || nome == u"In_Operacao" || nome == u"Id_Decla_Excluida")
                    continue;
                switch (coluna.kind) {
                // In the file "no" looks like Null, and an empty text too.
                case Column::Boolean: valores[nome] = coluna.initial.isValid() ? numero % 2 : 1; break;
                case Column::Integer: valores[nome] = numero % 3 * numero - numero; break;
                case Column::Currency: valores[nome] = (numero % 3 - 1) * (numero + 999'999'999'000.37); break;
                case Column::Double: valores[nome] = (numero % 3 - 1) * (numero + 0.1234); break;
                case Column::Text:
                    if (numero % 5 == 0 && comVazios && coluna.initial.isValid())
                        valores[nome] = u""_s;
                    else
                        valores[nome] = (QString::number(numero) + u"Ç €“ã–'"_s.repeated(40)).left(coluna.size)
                            .trimmed();
                    break;
                }
            }
            if (id != 0)
                valores[u"Id_Declaracao"_s] = id;
            // Rows three and four belong to the first parent again: the order of the keys is not that of the file.
            if (!pai.isEmpty())
                valores[u"Id_Sequencia_PAI"_s] = chaves[pai][linha % 2];
            chaves[tabela].append(Insere(tabela, valores));
            if (id == 0)
                id = chaves[tabela].first();
        }
    }
    gBancoDados.execute(u"UPDATE DECLARACAO SET Nu_CPF_CNPJ = '11222333000181', Nu_Sequencial = '007', "
                        "Da_Criacao_Declaracao = '15032021', Da_Transmissao_Declaracao = '16032021', "
                        "Co_Tipo_Documento = '03', In_Retificadora = 0, Nu_Perfil = '13041' "
                        "WHERE Id_Declaracao = ?"_s, {id});
    transaction.commit();
    return id;
}

QStringList ordena(QStringList linhas)
{
    linhas.sort();
    return linhas;
}

QByteArrayList linhasDoArquivo(const QString &arquivo)
{
    QFile file(arquivo);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    QByteArrayList linhas = file.readAll().split('\n');
    for (QByteArray &linha : linhas)
        linha.replace("\r", "");
    linhas.removeLast();
    return linhas;
}

// A file of these lines with a right CRC.
void escreveArquivo(const QString &arquivo, const QByteArray &versao, const QByteArrayList &linhas)
{
    QByteArray texto = "000ZUNKELTA69COPSEG01" + versao + "00000000000\r\n" + linhas.join("\r\n")
        + "\r\n999ZUNKELTA69COPSEG01\x1a";
    const qint32 crc = qint32(Crc32(texto));
    texto.replace(34, 11, ((crc < 0 ? "" : " ") + QByteArray::number(crc)).leftJustified(11));
    QFile file(arquivo);
    QVERIFY(file.open(QIODevice::WriteOnly) && file.write(texto + "\r\n") > 0);
}

} // namespace

class TestCopias : public QObject {
    Q_OBJECT
    std::unique_ptr<Banco> m_banco;
    QString arquivo(const char *nome = "a.DBK") const { return m_banco->pasta() + u'/' + QLatin1String(nome); }

private slots:
    void init()
    {
        m_banco.reset();
        m_banco = std::make_unique<Banco>();
    }
    void cleanup()
    {
        QCOMPARE(MessageBox::waitingAnswers(), 0);
        QCOMPARE(gBancoDados.faults(), QString());
    }

    void everyColumn()
    {
        for (const QString &tabela : tabelasDasFichas())
            QVERIFY2(ListaTabelasCopia().contains(tabela),
                     qPrintable(tabela + u": give it the last place in the list of formato_copia.cpp"_s));
        const qint64 id = documentoCheio();
        const auto antes = Retrato::documento(id);
        QVERIFY(Grava_Copia_Seguranca(id, arquivo()));
        QVERIFY(Restaura_Copia_Seguranca(arquivo(), id));
        const qint64 novo = gBancoDados.value(u"SELECT Id_Declaracao FROM DECLARACAO"_s).toLongLong();
        QVERIFY(novo != id);
        const auto depois = Retrato::documento(novo);
        for (const QString &tabela : antes.keys()) {
            QVERIFY(!antes[tabela].isEmpty());
            // Children come in the order of their parents.
            const bool filhas = !RetornaTabelaPai(tabela).isEmpty();
            QCOMPARE(filhas ? ordena(depois[tabela]) : depois[tabela], filhas ? ordena(antes[tabela]) : antes[tabela]);
        }
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM DEBITO"_s).toInt(), 4);
    }

    // Lines count columns: one of a later build that doesn't come last in its table shifts what users have in their
    // files. This one was written in December 2026; a line for each table tells its values by the names of the columns.
    void columnsKeepTheirPlaces()
    {
        QVERIFY(Restaura_Copia_Seguranca(QFINDTESTDATA("maintenance/copia_690.DBK"), 0));
        QFile values(QFINDTESTDATA("maintenance/copia_690.tsv"));
        QVERIFY(values.open(QIODevice::ReadOnly));
        for (QByteArray line = values.readLine(); !line.isEmpty(); line = values.readLine()) {
            const QStringList columns = QString::fromUtf8(line.chopped(1)).split(u'\t');
            Query row(u"SELECT * FROM "_s + columns[0]);
            QVERIFY2(row.next(), qPrintable(columns[0]));
            for (const QString &column : columns.sliced(1))
                QVERIFY2(row.text(column.section(u'=', 0, 0).toLatin1()) == column.section(u'=', 1),
                         qPrintable(columns[0] + u' ' + column + u": new columns come last"_s));
        }
    }

    void layout()
    {
        const qint64 id = NovoDocumento(Valores("Nu_Sequencial=003"), Valores("Va_Credito=12.5"));
        gBancoDados.execute(u"DELETE FROM INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR"_s);
        Insere(u"SALDO_NEGATIVO_PAGAMENTOS"_s, id, "Co_Receita=9995");
        Insere(u"TRIBUTO"_s, Valores("Co_Receita=999501, In_Grupo_Tributo=02, In_VSC=1, No_Receita=Minha"));
        Insere(u"TRIBUTO"_s, Valores("Co_Receita=999401, In_Grupo_Tributo=02, In_VSC=1, No_Receita=Sem uso"));
        QVERIFY(Grava_Copia_Seguranca(id, arquivo()));
        const QByteArrayList linhas = linhasDoArquivo(arquivo());
        QCOMPARE(linhas.size(), 5);
        QCOMPARE(linhas[0].size(), 45);
        QVERIFY(linhas[0].startsWith("000ZUNKELTA69COPSEG01ZUNKELTA69690"));
        QCOMPARE(linhas[1].left(3 + 30 + 17),
                 "001" + QByteArray::number(id).rightJustified(10, '0') + QByteArray(20, '0') + "00311222333000181");
        QVERIFY(linhas[2].startsWith("031"));
        QVERIFY(linhas[3].startsWith("09699950102"));
        QCOMPARE(linhas[4], "999ZUNKELTA69COPSEG01\x1a");

        // The code comes back with the document, once. A table that has it in another group stays as it is.
        gBancoDados.execute(u"DELETE FROM TRIBUTO WHERE In_VSC = '1'"_s);
        QVERIFY(Restaura_Copia_Seguranca(arquivo(), id) && Restaura_Copia_Seguranca(arquivo(), id + 1));
        QCOMPARE(gBancoDados.value(u"SELECT count(*) FROM TRIBUTO WHERE No_Receita = 'Minha'"_s).toInt(), 1);
        gBancoDados.execute(u"UPDATE TRIBUTO SET In_Grupo_Tributo = '10' WHERE No_Receita = 'Minha'"_s);
        QVERIFY(Restaura_Copia_Seguranca(arquivo(), id + 2));
        QCOMPARE(Retrato::linhas(u"SELECT In_Grupo_Tributo FROM TRIBUTO WHERE In_VSC = '1'"_s, {}, gBancoDados),
                 QStringList(u"10"_s));
    }

    void numbers()
    {
        struct { Column::Kind tipo; double valor; const char *texto; } casos[] = {
            {Column::Currency, 12.5, "00000000000001250"}, {Column::Currency, -0.01, "-0000000000000001"},
            {Column::Currency, MaxMoney.toDouble(), "00099999999999999"},
            {Column::Double, 12.5, "000000000000125000"}, {Column::Double, -12.5, "-00000000000125000"},
            {Column::Integer, -7, "-000000007"}};
        for (const auto &caso : casos) {
            const Column coluna{"", caso.tipo, 0, {}};
            Query linha(u"SELECT ?"_s, {caso.valor});
            QVERIFY(linha.next());
            QByteArray texto;
            EscreveLinhaCopia(texto, 1, {coluna}, linha);
            QCOMPARE(texto, "001" + QByteArray(caso.texto) + "\r\n");
            QCOMPARE(LeColunaCopia(caso.texto, coluna).toDouble(), caso.valor);
        }
        for (const char *texto : {"99999999999999999", "-9999999999999999"})
            QVERIFY_THROWS_EXCEPTION(FalhaCopia, LeColunaCopia(texto, {"", Column::Currency, 0, {}}));
        QVERIFY_THROWS_EXCEPTION(FalhaCopia, LeColunaCopia("999999999999999999", {"", Column::Double, 0, {}}));
    }

    // Files of all earlier versions, made from one of today: their tables bear other numbers, and columns are missing.
    void versions()
    {
        struct Falta { int ate; const char *tabela; int primeira, ultima; };
        const Falta faltas[] = {
            {630, "DEBITO", 28, 28}, {630, "INF_CRED_REINTEGRA", 22, 23},
            {600, "INF_CRED_REEMBOLSO_SALARIO_FAMILIA_MATERNIDADE", 18, 20},
            {600, "INF_CRED_REEMBOLSO_SALARIO_FAMILIA_MATERNIDADE", 22, 23}, {600, "INF_CRED_RETENCAO", 18, 20},
            {600, "INF_CRED_RETENCAO", 22, 23}, {600, "INF_CRED_CONTRIBUICAO_PREVIDENCIARIA", 27, 31}};
        const qint64 id = documentoCheio(false);
        gBancoDados.execute(u"UPDATE INF_CRED_REINTEGRA SET In_Ano = '2014', In_Trimestre = '4', "
                            "In_Perc_Nacional = 1"_s);
        gBancoDados.execute(u"UPDATE INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR SET Co_Receita = '2985'"_s);
        gBancoDados.execute(u"UPDATE DEBITO SET Co_Receita = '480501', In_Grupo_Tributo = '17'"_s);
        gBancoDados.execute(u"UPDATE INF_CRED_RETENCAO SET Va_Credito_Passivel_Restituicao = 5"_s);
        QVERIFY(Grava_Copia_Seguranca(id, arquivo()));
        const QByteArrayList linhas = linhasDoArquivo(arquivo());
        const auto antes = Retrato::documento(id);
        const QStringList tabelas = ListaTabelasCopia();
        QCOMPARE(ordena(tabelas), ordena(tabelasDasFichas() + QStringList(u"TRIBUTO"_s)));
        for (int versao = 600; versao <= 690; versao += 10) {
            const QStringList antigas = ListaTabelasCopia(versao);
            QCOMPARE(antigas.indexOf(u"TRIBUTO"_s), versao < 670 ? 93 : 95);
            QByteArrayList texto;
            for (QByteArray linha : linhas.mid(1, linhas.size() - 2)) {
                const QString tabela = tabelas.value(linha.left(3).toInt() - 1);
                const int codigo = int(antigas.indexOf(tabela)) + 1;
                if (codigo == 0)
                    continue;
                QList<std::pair<int, int>> cortes;
                for (const Falta &falta : faltas) {
                    int posicao = 3, i = 0;
                    for (const Column &coluna : gBancoDados.columns(tabela)) {
                        if (versao <= falta.ate && tabela == QLatin1String(falta.tabela) && i >= falta.primeira
                            && i <= falta.ultima)
                            cortes.prepend({posicao, LarguraCopia(coluna)});
                        posicao += LarguraCopia(coluna);
                        ++i;
                    }
                }
                for (const auto &[posicao, largura] : cortes)
                    linha.remove(posicao, largura);
                texto.append(QByteArray::number(codigo).rightJustified(3, '0') + linha.mid(3));
            }
            const QByteArray nome = "ZUNKELTA" + QByteArray::number(versao / 10) + QByteArray::number(versao);
            escreveArquivo(arquivo("antigo.DBK"), nome, texto);
            QVERIFY(Restaura_Copia_Seguranca(arquivo("antigo.DBK"), 0));
            const qint64 novo = gBancoDados.value(u"SELECT max(Id_Declaracao) FROM DECLARACAO"_s).toLongLong();
            const auto depois = Retrato::documento(novo);
            for (const QString &tabela : antigas) {
                QCOMPARE(depois[tabela].size(), antes[tabela].size());
                const bool convertida = std::any_of(std::begin(faltas), std::end(faltas), [&](const Falta &falta) {
                    return tabela == QLatin1String(falta.tabela);
                }) || tabela == u"INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR";
                if (!convertida && versao > 600)
                    QCOMPARE(ordena(depois[tabela]), ordena(antes[tabela]));
            }
            const auto valor = [&](const char *tabela, const char *coluna) {
                return gBancoDados.value(u"SELECT %1 FROM %2 WHERE Id_Declaracao = ?"_s
                    .arg(QLatin1String(coluna), QLatin1String(tabela)), {novo}).toString();
            };
            QCOMPARE(valor("INF_CRED_REINTEGRA", "In_Perc_Nacional"), versao < 640 ? u"0"_s : u"1"_s);
            QCOMPARE(valor("INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR", "In_Grupo_Tributo") == u"22", versao == 600);
            QCOMPARE(valor("DEBITO", "In_Grupo_Tributo"), versao == 600 ? u"23"_s : u"17"_s);
            QCOMPARE(valor("INF_CRED_RETENCAO", "Va_Credito_Passivel_Restituicao"), versao == 600 ? u"0"_s : u"5"_s);
        }
        escreveArquivo(arquivo("novo.DBK"), "ZUNKELTA70700", linhas.mid(1, linhas.size() - 2));
        QVERIFY_THROWS_EXCEPTION(FalhaCopia, Restaura_Copia_Seguranca(arquivo("novo.DBK"), 0));
    }

    void damaged()
    {
        const qint64 id = documentoCheio();
        QVERIFY(QDir().mkpath(m_banco->pasta() + u"/11222333"_s));
        const QString copia = arquivo("11222333/a.DBK");
        QVERIFY(Grava_Copia_Seguranca(id, copia));
        QFile file(copia);
        QVERIFY(file.open(QIODevice::ReadOnly));
        const QByteArray inteiro = file.readAll();
        file.close();
        const QString antes = Retrato::banco();
        QByteArrayList danos = {{}, "000", inteiro.left(inteiro.size() / 2), inteiro.chopped(30),
                                inteiro.left(inteiro.indexOf("\r\n0"))};
        for (qsizetype posicao = 1; posicao < inteiro.size() - 3; posicao += inteiro.size() / 50) {
            danos.append(inteiro);
            danos.last()[posicao] = danos.last()[posicao] == '1' ? '2' : '1';
        }
        for (const QByteArray &dano : danos) {
            QVERIFY(file.open(QIODevice::WriteOnly) && file.write(dano) == dano.size());
            file.close();
            QList<CopiaRecusada> recusadas;
            QCOMPARE(ListaCopiasSeguranca(m_banco->pasta(), recusadas).size(), 0);
            QCOMPARE(recusadas.size(), 1);
            QVERIFY_THROWS_EXCEPTION(FalhaCopia, Restaura_Copia_Seguranca(copia, id));
        }
        QCOMPARE(Retrato::banco(), antes);
    }

    // A copy of the files at any moment is what is left when the program is killed then.
    void interrupted()
    {
        qint64 id = documentoCheio();
        Transaction muitas;
        for (int i = 0; i < 4000; ++i)
            Insere(u"DEBITO"_s, id, "Co_Receita=217201");
        muitas.commit();
        QVERIFY(Grava_Copia_Seguranca(id, arquivo()));
        gBancoDados.execute(u"PRAGMA cache_size = 50"_s);       // changes reach the file early
        const QString antes = Retrato::banco(), morto = arquivo("morto.db");
        int momentos = 0;
        const auto confere = [&](int) {
            for (const char *sufixo : {"", "-journal"}) {
                QFile::remove(morto + QLatin1String(sufixo));
                QFile::copy(gBancoDados.path() + QLatin1String(sufixo), morto + QLatin1String(sufixo));
            }
            Database banco;
            banco.open(morto);
            momentos += Retrato::banco(banco) == antes;
            return momentos < 6;
        };
        QVERIFY(!Restaura_Copia_Seguranca(arquivo(), id, {.progresso = confere}));      // given up at the sixth
        QCOMPARE(momentos, 6);
        QCOMPARE(Retrato::banco(), antes);

        const int paginas = gBancoDados.value(u"PRAGMA page_count"_s).toInt();
        gBancoDados.execute(u"PRAGMA max_page_count = %1"_s.arg(paginas + 20));
        QVERIFY_THROWS_EXCEPTION(DatabaseError, Restaura_Copia_Seguranca(arquivo(), id));
        QCOMPARE(Retrato::banco(), antes);
    }

    // Files and folders bear the numbers of a document: a file made up by others must not choose their place.
    void madeUp()
    {
        const qint64 id = documentoCheio();
        const QString antes = Retrato::banco();
        for (const char *mudanca : {"Nu_CPF_CNPJ = '../../x'", "Da_Criacao_Declaracao = '/../../x'",
                                    "Nu_Sequencial = '../'", "Da_Transmissao_Declaracao = '/../../x'",
                                    "Nu_Perfil = '99999'"}) {
            {
                Transaction desfeita;
                gBancoDados.execute(u"UPDATE DECLARACAO SET "_s + QLatin1String(mudanca));
                QVERIFY(Grava_Copia_Seguranca(id, arquivo()));
            }
            QVERIFY_THROWS_EXCEPTION(FalhaCopia, Restaura_Copia_Seguranca(arquivo(), id));
            QCOMPARE(Retrato::banco(), antes);
        }
    }

    // Files of one taxpayer are numbered; a document keeps its file, which a failed backup leaves alone.
    void files()
    {
        const qint64 a = NovoDocumento(Valores("Nu_Sequencial=001")), b = NovoDocumento(Valores("Nu_Sequencial=002"));
        const QString destino = m_banco->pasta() + u"/Minhas Cópias"_s, pasta = destino + u"/11222333"_s;
        const Andamento nada;
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(GravaCopias({a, b}, destino, nada));
        const QString nome = u"11222333000181-ZUNKELTA69-COMPENSACAO-ORIGI-15032021-%1.DBK"_s;
        QCOMPARE(QDir(pasta).entryList(QDir::Files), QStringList({nome.arg(u"001"_s), nome.arg(u"002"_s)}));
        for (const int numero : {999, 1000}) {
            QVERIFY(QFile::copy(pasta + u'/' + nome.arg(u"001"_s), pasta + u'/' + nome.arg(numero)));
            QCOMPARE(PastaCopias(pasta).novoArquivo(gDeclaracao), pasta + u'/' + nome.arg(numero + 1));
        }

        // Yes, No, and Cancel, which ends the run
        const auto conteudo = [&] { return linhasDoArquivo(pasta + u'/' + nome.arg(u"002"_s)); };
        const QByteArrayList antes = conteudo();
        gBancoDados.execute(u"UPDATE DECLARACAO SET No_Nome_Empresarial = 'Outra'"_s);
        MessageBox::takeShown();
        MessageBox::setNextAnswer(MessageBox::No);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(GravaCopias({b}, destino, nada));
        const QStringList textos = MessageBox::takeShown();
        QVERIFY2(textos[0].contains(u"Última alteração na cópia: desconhecida\n"), qPrintable(textos[0]));
        QVERIFY(textos.last().contains(u"Ficaram como estavam: 1"));
        MessageBox::setNextAnswer(MessageBox::Cancel);
        QVERIFY(!GravaCopias({b, a}, destino, nada));
        QVERIFY(!Grava_Copia_Seguranca(b, pasta + u'/' + nome.arg(u"002"_s), {.progresso = [](int) { return false; }}));
        gBancoDados.execute(u"UPDATE DECLARACAO SET No_Nome_Empresarial = 'Łódź'"_s);
        QVERIFY_THROWS_EXCEPTION(FalhaCopia, Grava_Copia_Seguranca(b, pasta + u'/' + nome.arg(u"002"_s)));
        QCOMPARE(conteudo(), antes);
        QCOMPARE(QDir(pasta).entryList(QDir::Files).size(), 4);
        gBancoDados.execute(u"UPDATE DECLARACAO SET No_Nome_Empresarial = 'Outra'"_s);
        for (const auto resposta : {MessageBox::Yes, MessageBox::Cancel, MessageBox::Ok})
            MessageBox::setNextAnswer(resposta);
        QVERIFY(!GravaCopias({b, a}, destino, nada));
        QVERIFY(MessageBox::takeShown().last().contains(u"Ficaram de fora: 1"));
        QVERIFY(conteudo() != antes);
        QCOMPARE(QDir(pasta).entryList(QDir::Files).size(), 4);

        // A place that takes nothing is not asked for again with every document.
        MessageBox::setNextAnswer(MessageBox::Cancel);
        MessageBox::setNextAnswer(MessageBox::No);
        QVERIFY(!GravaCopias({a, b}, pasta + u'/' + nome.arg(u"001"_s), nada));
    }

    // Two computers have given the same number of the day to different documents: all are kept, with their numbers.
    void sameNumber()
    {
        const qint64 id = NovoDocumento(Valores("Nu_Sequencial=001"));
        const QString destino = m_banco->pasta() + u"/cópias"_s;
        for (const char *outro : {"Da_Alteracao = '20210315100000'", "Co_Tipo_Documento = '02'",
                                  "Co_Tipo_Credito = '02'"}) {
            gBancoDados.execute(u"UPDATE DECLARACAO SET "_s + QLatin1String(outro));
            MessageBox::setNextAnswer(MessageBox::Ok);
            QVERIFY(GravaCopias({id}, destino, {}));
        }
        const qint64 retifica = NovoDocumento(Valores("Co_Tipo_Documento=02, Co_Tipo_Credito=02, In_Retificadora=1, "
                                                      "Nu_KELTA_Retificado=123456789010032013045605"));
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(GravaCopias({retifica}, destino, {}));
        MessageBox::takeShown();

        // What it rectifies was wrong: it is the same document.
        gBancoDados.execute(u"UPDATE DECLARACAO SET Nu_KELTA_Retificado = '223456789010032013045605' "
                            "WHERE Id_Declaracao = ?"_s, {retifica});
        MessageBox::setNextAnswer(MessageBox::Yes);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(GravaCopias({retifica}, destino, {}));
        QVERIFY(MessageBox::takeShown().value(0).contains(u", retifica o nº 12345.67890.100320.1.3.04-5605\n"_s));
        gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Alteracao = '20210316090000'"_s);
        QList<CopiaRecusada> recusadas;
        const QList<CopiaSeguranca> copias = ListaCopiasSeguranca(destino, recusadas);
        QCOMPARE(copias.size(), 4);
        MessageBox::takeShown();
        for (const auto resposta : {MessageBox::No, MessageBox::No, MessageBox::Ok})
            MessageBox::setNextAnswer(resposta);
        QVERIFY(RestauraCopias(copias, {}));
        const QStringList textos = MessageBox::takeShown();
        const auto hora = [](const char *momento) {
            return LeMomentoAlteracao(QLatin1String(momento)).toString(u"dd/MM/yyyy, hh:mm"_s);
        };
        QVERIFY2(textos[0].contains(u"Última alteração no programa: %1 (mais recente)\n"
                                    "Última alteração na cópia: %2\n"_s
                                        .arg(hora("20210316090000"), hora("20210315100000"))),
                 qPrintable(textos[0]));
        QVERIFY(textos[2].startsWith(u"Declarações recuperadas com sucesso.\n\nFicaram como estavam: 2\n"));
        QCOMPARE(Retrato::linhas(u"SELECT count(*), min(Nu_Sequencial), max(Nu_Sequencial) FROM DECLARACAO"_s, {},
                                 gBancoDados), Retrato::linhas(u"SELECT 4, '001', '001'"_s, {}, gBancoDados));
    }

    // Nobody is asked about documents that are the same on both sides. Of one that lost rows in a repair, the backup
    // stays and brings them back; a damaged backup is written anew.
    void unchanged()
    {
        const qint64 id = NovoDocumento(Valores("Da_Alteracao=20210315100000"));
        Insere(u"DEBITO"_s, id, "Co_Receita=217201");
        const QString destino = m_banco->pasta() + u"/cópias"_s;
        const auto grava = [&] {
            MessageBox::takeShown();
            MessageBox::setNextAnswer(MessageBox::Ok);
            return GravaCopias({id}, destino, {}) ? MessageBox::takeShown().value(0) : QString();
        };
        QVERIFY(grava().startsWith(u"A cópia de segurança foi gravada"));
        gBancoDados.execute(u"DELETE FROM DEBITO"_s);
        QVERIFY(grava().startsWith(u"Nada mudou desde a última cópia"));
        QList<CopiaRecusada> recusadas;
        const QList<CopiaSeguranca> copias = ListaCopiasSeguranca(destino, recusadas);
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(RestauraCopias(copias, {}));
        QVERIFY(ExisteRegistro(u"DEBITO"_s, {}) && !ExisteRegistro(u"DECLARACAO"_s, u"Id_Declaracao = ?"_s, {id}));

        QVERIFY(QFile::resize(copias[0].arquivo, 1000));
        const qint64 novo = gBancoDados.value(u"SELECT Id_Declaracao FROM DECLARACAO"_s).toLongLong();
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(GravaCopias({novo}, destino, {}) && Confere_Copia_Seguranca(copias[0].arquivo));
    }

    // Enter renews an older backup, and never takes a document away.
    void newerVersion()
    {
        const qint64 id = NovoDocumento(Valores("Da_Alteracao=20210315100000"));
        const QString destino = m_banco->pasta() + u"/cópias"_s;
        const auto altera = [&](const char *momento) {
            gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Alteracao = ?"_s, {QLatin1String(momento)});
            MessageBox::takeShown();
            for (int box = 0; box < 2; ++box)
                MessageBox::setNextAnswer(MessageBox::OnEnter);
        };
        const auto copia = [&] {
            QList<CopiaRecusada> recusadas;
            return ListaCopiasSeguranca(destino, recusadas).value(0);
        };
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(GravaCopias({id}, destino, {}));
        altera("20210316100000");
        QVERIFY(GravaCopias({id}, destino, {}));
        QCOMPARE(copia().documento.Da_Alteracao.texto(), u"20210316100000"_s);
        altera("20210317100000");
        QVERIFY(RestauraCopias({copia()}, {}));
        QVERIFY(ExisteRegistro(u"DECLARACAO"_s, u"Da_Alteracao = '20210317100000'"_s));
        altera("20210315100000");
        QVERIFY(RestauraCopias({copia()}, {}));
        QVERIFY(ExisteRegistro(u"DECLARACAO"_s, u"Da_Alteracao = '20210315100000'"_s));
    }

    // The same where both rectify something: the user tells whether they are one document, and with Enter none is lost.
    void sameNumberOfCorrections()
    {
        const qint64 id = NovoDocumento(Valores("In_Retificadora=1, Nu_KELTA_Retificado=123456789010032013045605"));
        const QString destino = m_banco->pasta() + u"/cópias"_s;
        const auto responde = [](std::initializer_list<int> respostas) {
            MessageBox::takeShown();
            for (const int resposta : respostas)
                MessageBox::setNextAnswer(resposta);
        };
        const auto copias = [&] {
            QList<CopiaRecusada> recusadas;
            return ListaCopiasSeguranca(destino, recusadas);
        };
        responde({MessageBox::OnEnter});
        QVERIFY(GravaCopias({id}, destino, {}));
        gBancoDados.execute(u"UPDATE DECLARACAO SET Nu_KELTA_Retificado = '223456789010032013045605'"_s);
        responde({MessageBox::OnEnter, MessageBox::OnEnter});
        QVERIFY(GravaCopias({id}, destino, {}));
        QCOMPARE(copias().size(), 2);

        // The second copy is of the document that is there.
        responde({MessageBox::OnEnter, MessageBox::OnEnter, MessageBox::OnEnter});
        QVERIFY(RestauraCopias(copias(), {}));
        QList<qint64> documentos;
        for (Query row(u"SELECT * FROM DECLARACAO"_s); row.next();)
            documentos.append(row.integer("Id_Declaracao"));
        QCOMPARE(documentos.size(), 2);
        responde({MessageBox::Yes, MessageBox::Yes, MessageBox::OnEnter});
        QVERIFY(GravaCopias(documentos, destino, {}));
        QCOMPARE(copias().size(), 2);
        QVERIFY(copias()[0].documento.Nu_KELTA_Retificado != copias()[1].documento.Nu_KELTA_Retificado);
    }

    // While a backup is written, another computer takes its name, and has a file of its own under way.
    void twoComputers()
    {
        const qint64 id = NovoDocumento();
        const QString comum = m_banco->pasta() + u"/comum"_s, destino = comum + u"/cópias"_s,
                      pasta = destino + u"/11222333"_s;
        QVERIFY(QDir().mkpath(comum));
        const auto todos = QFile::Permissions(0x7777);
        QFile::setPermissions(comum, todos);
        const auto escreve = [&](const QString &nome) {
            QFile outro(pasta + u'/' + nome);
            QVERIFY(outro.open(QIODevice::WriteOnly) && outro.write("outro") == 5);
        };
        const QString nome = u"11222333000181-ZUNKELTA69-COMPENSACAO-ORIGI-15032021-%1.DBK"_s;
        MessageBox::setNextAnswer(MessageBox::Ok);
        QVERIFY(GravaCopias({id}, destino, {.progresso = [&](int) {
            escreve(nome.arg(u"001"_s));
            escreve(nome.arg(u"001"_s) + u".incompleto"_s);
            return true;
        }}));
        QCOMPARE(QDir(pasta).entryList(QDir::Files, QDir::Name),
                 QStringList({nome.arg(u"001"_s), nome.arg(u"001"_s) + u".incompleto"_s, nome.arg(u"002"_s)}));
        QCOMPARE(QFileInfo(pasta + u'/' + nome.arg(u"001"_s)).size(), 5);
        QVERIFY(Confere_Copia_Seguranca(pasta + u'/' + nome.arg(u"002"_s)));
        QCOMPARE(QFile::permissions(destino), todos);
        QCOMPARE(QFile::permissions(pasta), todos);
    }

    // The windows, by keyboard: all documents are backed up, and one comes back as it was.
    void windows()
    {
        const QString destino = m_banco->pasta() + u"/cópias"_s;
        NovoDocumento(Valores("Nu_Sequencial=001, No_Nome_Empresarial=Antes"));
        NovoDocumento(Valores("Nu_Sequencial=002, No_Nome_Empresarial=Outra"));
        const auto usa = [&](SelecionaDocumentos &janela, int documentos) {
            janela.show();
            QVERIFY(QTest::qWaitForWindowActive(&janela));
            auto *pasta = janela.findChild<QLineEdit *>(u"Dir1"_s);
            pasta->setFocus();
            pasta->setText(destino);
            QTest::keyClick(pasta, Qt::Key_Alt);        // of Alt+T
            auto *lista = janela.findChild<ListaDocumentos *>();
            QCOMPARE(lista->count(), 2);
            lista->setFocus();
            if (documentos == 2)
                janela.findChild<QPushButton *>(u"cmdTodas"_s)->click();
            else
                QTest::keyClicks(lista->view(), u"outra"_s);
            QCOMPARE(lista->selecionados().size(), documentos);
            QTest::keyClick(&janela, Qt::Key_Return);       // returns when the run is over
            QVERIFY(janela.isVisible());
        };
        MessageBox::setNextAnswer(MessageBox::Ok);
        frmUtil_Backup backup(nullptr);
        usa(backup, 2);
        gBancoDados.execute(u"UPDATE DECLARACAO SET No_Nome_Empresarial = 'Depois'"_s);
        MessageBox::setNextAnswer(MessageBox::Yes);
        MessageBox::setNextAnswer(MessageBox::Ok);
        frmUtil_Restaurar restaura(nullptr);
        usa(restaura, 1);
        QCOMPARE(Retrato::linhas(u"SELECT No_Nome_Empresarial FROM DECLARACAO ORDER BY Nu_Sequencial"_s, {},
                                 gBancoDados), QStringList({u"Depois"_s, u"Outra"_s}));
    }
};

QTEST_MAIN(TestCopias)
#include "test_copias.moc"
