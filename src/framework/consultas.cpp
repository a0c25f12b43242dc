#include "consultas.h"

#include "datas.h"
#include "registros.h"
#include "texto.h"

namespace {

// "SELECT what FROM table WHERE condition", joined quickly, for this is done for each row of long lists.
QString select(QStringView what, const QString &tabela, const QString &condicao)
{
    QString sql;
    sql.reserve(what.size() + tabela.size() + condicao.size() + 60);
    sql.append(u"SELECT ").append(what).append(u" FROM ").append(tabela);
    if (!condicao.isEmpty())
        sql.append(u" WHERE ").append(condicao);
    return sql;
}

// How a code table is offered in a combo, where that is not by its first column, its first name and its own order.
struct Lista {
    const char *tabela, *codigo, *texto, *ordem, *condicao;
};
constexpr Lista listas[] = {
    {"CB_ANO", "Co_Ano", "Co_Ano", "Co_Ano DESC", ""},
    {"CB_CREDITOS_PISPASEP_COFINS", "Co_Credito", "substr(Co_Credito, 1, 3) || '-' || No_Credito", "Co_Credito", ""},
    {"CB_PAMES", "In_Mes", "No_NoMes", "In_Mes", ""},
    {"CB_MESCOMPETENCIA", "In_Mes", "Co_Mes", "In_Mes", "In_Mes <> '00'"},
    {"CB_SITUACAO", "Co_Situacao", "No_Situacao", "Nu_Ordem", ""},
    {"CB_TIPO_DOCUMENTO", "Co_Tipo_Documento", "No_Tipo_Documento", "Nu_Ordem", ""},
    {"CB_TIPO_CREDITO", "Co_Tipo_Credito", "No_Tipo_Credito", "Nu_Ordem", ""},
    {"CB_UF", "co_uf", "co_uf", "co_uf", ""},
    {"CB_PERIODO", "In_Periodo", "No_Periodo", "", ""},
    {"CB_PADIA", "Co_PADia", "No_PADia", "", ""},
    {"CB_RECEITA_IRRF", "Co_Receita", "Co_Receita || ' - ' || No_Receita", "Co_Receita", ""},
    {"CB_RECEITA_CONT_RETIDA", "Co_Receita", "Co_Receita || ' - ' || No_Receita", "Co_Receita", ""},
    {"CB_RECEITA_IRRF_SALDO_NEGATIVO", "Co_Recvar", "No_Receita", "Co_Receita, Co_Variacao", ""},
    {"CB_TIPO_PAGAMENTO_EFETUADO", "Co_Tipo_Pagamento", "No_Tipo_Pagamento", "Co_Tipo_Pagamento", ""},
    {"CB_TIPO_DEBITO", "Co_Tipo_Debito", "No_Tipo_Debito", "Co_Tipo_Debito", ""},
    {"WCB_CFOP", "Co_CFOP", "No_CFOP", "Co_CFOP", ""},
    {"TRIBUTO_GRUPO", "In_Grupo_Tributo", "Co_Grupo_Tributo", "In_Ordem", ""},
};

QList<Opcao> opcoes(const QString &sql, const QVariantList &valores = {})
{
    QList<Opcao> result;
    for (Query row(sql, valores); row.next();)
        result.append({row.value(0).toString(), row.value(1).toString()});
    return result;
}

// Legal bases of PIS/Pasep and Cofins credits that were in force at some time of a period
const QString emVigor =
    u"(substr(Da_Inicio, 7) || substr(Da_Inicio, 4, 2) || substr(Da_Inicio, 1, 2) <= ?4 "
    "AND (Da_Fim = '' OR substr(Da_Fim, 7) || substr(Da_Fim, 4, 2) || substr(Da_Fim, 1, 2) >= ?3))"_s;
// The same for documents like the open one
const QString baseLegalVigente =
    u"iif(?1 = '01', In_Ressarcimento, iif(?2 IN ('18', '19'), In_KELTA_Mensal, In_KELTA_Trimestral)) AND "_s + emVigor;

QVariantList daBaseLegal(const QString &inicio, const QString &fim)
{
    return {gDeclaracao.Co_Tipo_Documento.texto(), gDeclaracao.Co_Tipo_Credito.texto(), InverteData(inicio),
            InverteData(fim)};
}

} // namespace

void ApagaDocumentos(const QString &condicao, const QVariantList &valores)
{
    // The rows of a document would go with it by themselves. Table by table, children before their parents, it takes
    // half the time.
    Transaction transaction;
    QStringList tables;
    for (Query row(u"SELECT m.name FROM sqlite_master m, pragma_foreign_key_list(m.name) WHERE m.type = 'table' "
                   "AND \"table\" = 'DECLARACAO' ORDER BY m.rowid DESC"_s); row.next();)
        tables.append(row.text("name"));
    for (const QString &table : tables)
        gBancoDados.execute(u"DELETE FROM %1 WHERE Id_Declaracao IN (SELECT Id_Declaracao FROM DECLARACAO WHERE %2)"_s
                                .arg(table, condicao), valores);
    gBancoDados.execute(u"DELETE FROM DECLARACAO WHERE "_s + condicao, valores);
    transaction.commit();
}

QString RetornaCampo(const QString &tabela, const QString &coluna, const QString &condicao, const QVariantList &valores,
                     const QString &ordem)
{
    QString sql = select(coluna, tabela, condicao);
    if (!ordem.isEmpty())
        sql.append(u" ORDER BY ").append(ordem);
    return gBancoDados.value(sql.append(u" LIMIT 1"), valores).toString().trimmed();
}

bool ExisteRegistro(const QString &tabela, const QString &condicao, const QVariantList &valores, bool maisDeUm)
{
    Query row(select(u"1", tabela, condicao), valores);
    return row.next() && (!maisDeUm || row.next());
}

bool ExisteOutraLinha(const QString &tabela, const Row &linha, std::initializer_list<const char *> colunas)
{
    // Rows below another one are found by it: "+" keeps the database from looking through all of the document.
    const bool below = std::ranges::any_of(colunas, [](const char *c) { return !qstricmp(c, "Id_Sequencia_PAI"); });
    QString condition = (below ? u"+"_s : QString()) + u"Id_Declaracao = ? AND Id_Sequencia <> ?"_s;
    QVariantList values = {gDeclaracao.Id_Declaracao, linha.integer("Id_Sequencia")};
    for (const char *column : colunas) {
        condition.append(u" AND ").append(QLatin1String(column)).append(u" = ?");
        values.append(linha.value(column));
    }
    return ExisteRegistro(tabela, condition, values);
}

QList<Money> SomaCamposTabela(const QString &tabela, const QStringList &expressoes, const QString &condicao,
                              const QVariantList &valores)
{
    QStringList sums;
    // Whole ten-thousandths add up without the drift of binary fractions.
    for (const QString &expression : expressoes)
        sums.append(u"sum(CAST(round(("_s + expression + u") * 10000) AS INTEGER))"_s);
    Query row(select(sums.join(u", "), tabela, condicao), valores);
    row.next();
    QList<Money> result;
    for (int i = 0; i < sums.size(); ++i)
        result.append(Money::fromUnits(row.value(i).toLongLong()).rounded());
    return result;
}

Money SomaCampoTabela(const QString &tabela, const QString &expressao, const QString &condicao,
                      const QVariantList &valores)
{
    return SomaCamposTabela(tabela, {expressao}, condicao, valores).first();
}

QString RetornaTabelaCredito(const QString &tipoCredito, const QString &oriundoAcaoJudicial)
{
    if (oriundoAcaoJudicial == u"01")
        return u"INF_CRED_ACAO_JUDICIAL"_s;
    return RetornaCampo(u"CB_TIPO_CREDITO"_s, u"No_Tabela_Credito"_s, u"Co_Tipo_Credito = ?"_s, {tipoCredito});
}

QString RetornaTabelaCredito()
{
    return RetornaTabelaCredito(gDeclaracao.Co_Tipo_Credito, gDeclaracao.Co_Oriundo_Acao_Judicial);
}

QString RetornaGrupoTributoOuVazio(const QString &grupo)
{
    return RetornaCampo(u"TRIBUTO_GRUPO"_s, u"Co_Grupo_Tributo"_s, u"In_Grupo_Tributo = ?"_s, {grupo});
}

QString RetornaGrupoTributo(const QString &grupo)
{
    const QString name = RetornaGrupoTributoOuVazio(grupo);
    return name.isEmpty() ? grupo : name;
}

QString RetornaDescricaoTipoCredito(const QString &tipoCredito, bool ipiResidual)
{
    const QString name = RetornaCampo(u"CB_TIPO_CREDITO"_s, u"No_Tipo_Credito"_s,
        u"Co_Tipo_Credito = ? AND Co_Apresentacao = ?"_s, {ipiResidual ? u"99"_s : tipoCredito, tipoCredito});
    return name.isEmpty() ? tipoCredito : name;
}

QString RetornaDescricaoTipoDocumento(const QString &tipoDocumento)
{
    const QString name = RetornaCampo(u"CB_TIPO_DOCUMENTO"_s, u"No_Tipo_Documento"_s, u"Co_Tipo_Documento = ?"_s,
                                      {tipoDocumento});
    return name.isEmpty() ? tipoDocumento : name;
}

QString RetornaTipoDocumentoArquivo(const QString &tipoDocumento)
{
    static const QHash<QString, QString> tipos = {{u"01"_s, u"RESSARCIMENTO"_s}, {u"02"_s, u"RESTITUICAO"_s},
        {u"03"_s, u"COMPENSACAO"_s}, {u"04"_s, u"REEMBOLSO"_s}, {u"08"_s, u"CANCELAMENTO"_s}};
    return tipos.value(tipoDocumento);
}

QString RetornaEspecieCredito(const QString &codigo)
{
    const QString code = codigo.rightJustified(2, u'0');
    const QString name = RetornaCampo(u"CB_ESPECIE_CREDITO"_s, u"No_Especie_Credito"_s, u"Co_Especie_Credito = ?"_s,
                                      {code});
    return name.isEmpty() ? codigo : name;
}

QString RetornaNomeBotao(const QString &botao)
{
    return RetornaCampo(u"DIC_TREEVIEW_BOTAO"_s, u"No_Botao"_s, u"Nu_Botao = ?"_s, {botao.trimmed()});
}

QString RetornaCnpjDeclarante(bool formatado)
{
    const QString &cnpj = gCredito.IPI.Nu_CNPJ_Estabelecimento;
    return formatado ? FormataCpfCnpj(cnpj) : cnpj;
}

QString RetornaCpfCnpjBeneficiarios()
{
    QString result;
    for (Query row(u"SELECT Nu_CPFCNPJ_Beneficiario FROM DADOS_BANCARIOS WHERE Id_Declaracao = ? ORDER BY N LIMIT 4"_s,
                   {gDeclaracao.Id_Declaracao}); row.next();) {
        const QString number = row.value(0).toString().trimmed();
        result += number.left(number.size() == 14 ? 8 : 9).leftJustified(9);
    }
    return result.leftJustified(36);
}

bool ExisteUF(const QString &uf) { return ExisteRegistro(u"CB_UF"_s, u"co_uf = ?"_s, {uf}); }

bool ExisteFaixaNIT(const QString &dezPrimeirosDigitos)
{
    return ExisteRegistro(u"CB_FAIXA_CRITICA_NIT"_s, u"Co_Faixa_NIT = ?"_s, {dezPrimeirosDigitos});
}

bool ExisteReceitaTributo(const QString &receita)
{
    // The codes of group 20 are paid with another slip.
    return ExisteRegistro(u"TRIBUTO"_s, u"substr(Co_Receita, 1, 4) = ? AND In_Grupo_Tributo <> '20'"_s, {receita});
}

bool ExisteCFOP(const QString &cfop, const QString &tabela, const QString &tipo)
{
    const QString code = cfop.trimmed();
    return code.size() == (tabela == u"CB_CFOP_3" ? 3 : 4)
        && ExisteRegistro(tabela, u"Co_CFOP = ? AND In_Entrada_Saida = ?"_s, {code, tipo});
}

QString RotuloValorDocumento(const QString &tipoDocumento)
{
    return tipoDocumento == u"01" ? u"Valor do Pedido de Ressarcimento"_s
        : tipoDocumento == u"02" ? u"Valor do Pedido de Restituição"_s
        : tipoDocumento == u"03" ? u"Valor Utilizado nesta Declaração de Compensação"_s : QString();
}

QString NomeDocumento(const Row &documento)
{
    const QString name = documento.text("No_Nome_Empresarial"), number = documento.text("Nu_Sequencial");
    return (name.isEmpty() ? FormataCpfCnpj(documento.text("Nu_CPF_CNPJ")) : name) + u" - "_s
        + RetornaDescricaoTipoDocumento(documento.text("Co_Tipo_Documento"))
        + (documento.flag("In_Retificadora") ? u" (retificação)"_s : QString())
        + (number.isEmpty() ? QString() : u" nº "_s + number) + u" de "_s
        + FormataData(documento.text("Da_Criacao_Declaracao"));
}

QString NomeDocumento(qint64 idDeclaracao)
{
    Query row(u"SELECT * FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {idDeclaracao});
    return row.next() ? NomeDocumento(row) : QString();
}

QString MontaResumoDocumento(const TipoDeclaracao &documento)
{
    const bool residual = documento.In_IPI_Residual == "1";
    return QStringList{
        u"Nome/Nome Empresarial: "_s, documento.No_Nome_Empresarial,
        u"CNPJ/CPF: "_s + FormataCpfCnpj(documento.Nu_CPF_CNPJ),
        u"Tipo de Documento: "_s + RetornaDescricaoTipoDocumento(documento.Co_Tipo_Documento),
        u"Tipo de Crédito: "_s + RetornaDescricaoTipoCredito(documento.Co_Tipo_Credito, residual),
        u"Retificador: "_s + (documento.retificadora() ? u"SIM"_s : u"NÃO"_s),
        u"Data de Criação: "_s + FormataData(documento.Da_Criacao_Declaracao),
        u"Data de Transmissão: "_s + FormataData(documento.Da_Transmissao_Declaracao)}.join(u'\n');
}

QString MontaResumoVersoes(const VersaoDocumento &atual, const VersaoDocumento &nova)
{
    const auto linha = [](const VersaoDocumento &versao, const TipoDeclaracao &outro) {
        const TipoDeclaracao &d = versao.documento;
        const QString &data = d.Da_Alteracao, &outra = outro.Da_Alteracao;
        QString texto = versao.data + (data.isEmpty() ? u": desconhecida"_s
            : LeMomentoAlteracao(data).toString(u": dd/MM/yyyy, hh:mm"_s));
        if (!versao.gravacao && !outra.isEmpty() && data > outra)
            texto += u" (mais recente)"_s;
        if (!d.Nu_KELTA_Retificado.vazio() && d.Nu_KELTA_Retificado != outro.Nu_KELTA_Retificado)
            texto += u", %1 o nº %2"_s.arg(d.cancelamento() ? u"cancela"_s : u"retifica"_s,
                                           FormataNumeroDocumento(d.Nu_KELTA_Retificado));
        return texto;
    };
    return u"%1\n\n%2\n%3"_s.arg(MontaResumoDocumento(nova.documento), linha(atual, nova.documento),
                                 linha(nova, atual.documento));
}

QList<Opcao> OpcoesCombo(const QString &tabela, const QString &condicao, const QVariantList &valores)
{
    if (tabela == u"CB_TIPO_CONTA" && condicao.isEmpty()) {
        // Only public bodies have an account with the Treasury.
        const bool publicBody = gDeclaracao.Co_Qualificacao == "08" && gDeclaracao.Co_Tipo_Contribuinte != "02";
        return OpcoesCombo(tabela, publicBody ? u"Co_Conta <> ''"_s : u"Co_Conta <> '3'"_s);
    }
    const auto lista = std::find_if(std::begin(listas), std::end(listas), [&](const Lista &l) {
        return tabela.compare(QLatin1String(l.tabela), Qt::CaseInsensitive) == 0;
    });
    if (lista != std::end(listas))
        return opcoes(select(u"%1, %2"_s.arg(QLatin1String(lista->codigo), QLatin1String(lista->texto)), tabela,
                             condicao.isEmpty() ? QString::fromLatin1(lista->condicao) : condicao)
                          + (*lista->ordem ? u" ORDER BY "_s + QLatin1String(lista->ordem) : QString()), valores);
    const QList<Column> &columns = gBancoDados.columns(tabela);
    const auto name = std::find_if(columns.begin(), columns.end(), [](const Column &c) {
        return c.name.startsWith("No_");
    });
    const QByteArray code = columns.first().name, text = name == columns.end() ? code : name->name;
    return opcoes(select(QString::fromLatin1(code + ", " + text), tabela, condicao), valores);
}

QList<Opcao> OpcoesReceitasTributo(const QString &grupo, const QString &condicao)
{
    // Who types a code of four digits gets the first of its variants: not one that has ended, or is still to come.
    return opcoes(u"SELECT Co_Receita, substr(Co_Receita, 1, 4) || '-' || substr(Co_Receita, 5) || ' - ' || No_Receita "
                  "FROM TRIBUTO T WHERE In_Grupo_Tributo = ?1 AND In_VSC <> '3'%1 ORDER BY substr(Co_Receita, 1, 4), "
                  "EXISTS (SELECT 1 FROM VALIDA_DEBITO_VIGENCIA_CR_PPA V WHERE V.co_receita = T.Co_Receita "
                  "AND (substr(VIPPA, 7) > ?2 OR VFPPA <> '' AND substr(VFPPA, 7) < ?2)), Co_Receita"_s
                  .arg(condicao.isEmpty() ? QString() : u" AND "_s + condicao),
                  {grupo, gDeclaracao.Da_Transmissao_Declaracao.mid(4)});
}

QList<Opcao> OpcoesCreditoPisCofins(const QString &inicio, const QString &fim)
{
    return opcoes(u"SELECT Co_Credito, substr(Co_Credito, 1, 3) || '-' || No_Credito FROM CB_CREDITOS_PISPASEP_COFINS "
                  "WHERE Co_Credito IN (SELECT Co_Credito FROM CB_BASE_LEGAL_PISPASEP_COFINS WHERE "_s
                  + baseLegalVigente + u") ORDER BY Co_Credito"_s, daBaseLegal(inicio, fim));
}

QList<Opcao> OpcoesBaseLegalPisCofins(const QString &credito, const QString &inicio, const QString &fim)
{
    return opcoes(u"SELECT Co_Base_Legal, No_Base_Legal FROM CB_BASE_LEGAL_PISPASEP_COFINS WHERE "_s + baseLegalVigente
                  + u" AND Co_Credito = ?5 ORDER BY Co_Base_Legal"_s, daBaseLegal(inicio, fim) + QVariantList{credito});
}

bool VerificaVigenciaBaseLegal(const QString &credito, const QString &baseLegal, const QString &inicio,
                               const QString &fim)
{
    return !ExisteRegistro(u"CB_BASE_LEGAL_PISPASEP_COFINS"_s,
                           u"Co_Credito = ?1 AND Co_Base_Legal = ?2 AND NOT "_s + emVigor,
                           {credito, baseLegal, InverteData(inicio), InverteData(fim)});
}

QList<Opcao> OpcoesTipoCredito(const QString &tipoDocumento, const QString &tipoContribuinte)
{
    struct Tipos { const char *contribuintes, *documento, *creditos; };
    static constexpr Tipos tipos[] = {
        {"01 04", "08", ""},
        {"01 04", "03", "-99"},
        {"01 04", "02", "02 03 04 05 07 15 16"},
        {"01", "01", "01 99 08 09 10 11 17 18 19"},
        {"04", "01", "01 99 08 09 10 11 17"},
        {"01 04", "04", "14"},
        {"02", "08", "04 07 16 20"}, {"02", "03", "04 07 20"}, {"02", "02", "04 07 16"},
        {"03", "08", "14 16"}, {"03", "04", "14"}, {"03", "02", "16"},
    };
    for (const Tipos &t : tipos) {
        if (!Contem(t.contribuintes, tipoContribuinte) || tipoDocumento != QLatin1String(t.documento)) continue;
        if (!*t.creditos)
            return OpcoesCombo(u"CB_TIPO_CREDITO"_s);
        return *t.creditos == '-' ? OpcoesCombo(u"CB_TIPO_CREDITO"_s, u"Co_Tipo_Credito <> '99'"_s)
            : OpcoesCombo(u"CB_TIPO_CREDITO"_s, u"instr(?, Co_Tipo_Credito)"_s, {QString::fromLatin1(t.creditos)});
    }
    return {};
}
