#include "novo_documento.h"

#include "condicoes.h"

#include "framework/datas.h"
#include "framework/dicionario.h"
#include "framework/identificadores.h"
#include "framework/mensagens.h"
#include "framework/periodos.h"
#include "framework/texto.h"

template <class Visitor> void TipoNovoDocumento::visitaTudo(Visitor &&visit)
{
    visita(visit);
    TipoCredito::visita(visit);
    visitaMembro(Co_Tipo_Credito, Co_Oriundo_Acao_Judicial == "01", [&](auto &member) { member.visita(visit); });
}

using namespace condicoes;

namespace {

bool is(const char *name, QByteArrayView column) { return column.compare(name, Qt::CaseInsensitive) == 0; }

const char percentual[] = "Va_Percentual_Sucedida";

qint64 insere(const QString &tabela, const QVariantMap &colunas)
{
    gBancoDados.execute(u"INSERT INTO %1 (%2) VALUES (%3)"_s.arg(tabela, colunas.keys().join(u", "),
        QStringList(colunas.size(), u"?"_s).join(u", ")), colunas.values());
    return gBancoDados.lastInsertId();
}

// The columns of a table that the row has too, with others given.
QVariantMap colunas(const QString &tabela, const Row &row, const QVariantMap &outras)
{
    QVariantMap result = outras;
    for (const Column &column : gBancoDados.columns(tabela)) {
        const QString name = QString::fromLatin1(column.name);
        if (row.has(column.name) && !result.contains(name))
            result[name] = column.kind == Column::Boolean ? int(row.flag(column.name)) : row.value(column.name);
    }
    return result;
}

// Copies the rows of one document to another, with some columns given anew. Returns how many there were.
int copiaLinhas(const QString &tabela, qint64 de, const QVariantMap &novas)
{
    QStringList names, expressions;
    QVariantList values;
    for (const Column &column : gBancoDados.columns(tabela)) {
        const QString name = QString::fromLatin1(column.name);
        if (name == u"Id_Sequencia")
            continue;
        names.append(name);
        expressions.append(novas.contains(name) ? u"?"_s : name);
        if (novas.contains(name))
            values.append(novas[name]);
    }
    return gBancoDados.execute(u"INSERT INTO %1 (%2) SELECT %3 FROM %1 WHERE Id_Declaracao = ?"_s
        .arg(tabela, names.join(u", "), expressions.join(u", ")), values + QVariantList{de});
}

// Derives what the credit row holds besides the inputs.
void completa(TipoNovoDocumento &documento)
{
    const bool informado = documento.In_ProcAdm_Anterior == "1", empresa = documento.Co_Tipo_Contribuinte == "01";
    // Numbers of 15 digits are kept without the zeros that make them 17.
    if (const QString processo = documento.Nu_ProcAdm_Anterior; processo.size() == 17 && processo.startsWith(u"00"))
        documento.Nu_ProcAdm_Anterior = processo.sliced(2);

    TipoCreditoPISPASEPCofins &pis = documento.PISPASEPCofins;
    const int tipo = documento.Co_Tipo_Credito.numero();
    if (pis.In_Mes.numero() == 0 && pis.Co_Periodo_Credito == "00" && (tipo < 10 || tipo > 13))
        pis.Co_Periodo_Credito = "01";
    if (pis.In_Mes.vazio())
        pis.In_Mes = "00";
    // What the credit's header asks has no answer yet.
    if (SemAcao<"18 19 22 23">(documento))
        pis.In_Suspensao_PISPASEPCOFINS = pis.In_Exportacao_Periodo = pis.In_Pessoa_Juridica_Comercial = "";
    else if (Todas<SemAcao<"08 09 10 11">, primeiraInformacao, TrimestreAposDe<20111>>(documento))
        pis.In_Obrigada_Trimestre_EFD = "";

    if (informado && documento.has("In_Ano_Competencia")) {
        if (empresa)
            documento.atribui("Nu_CNPJ_CEI_Det_Cred", QString(14, u'0'));
        documento.atribui("In_Ano_Competencia", u"0000"_s);
        documento.atribui("In_Mes_Competencia", u"00"_s);
        documento.Previdenciario.In_Rec_Efetuado_Matricula_CEI = "0";
        documento.Previdenciario.Nu_Matricula_CEI = QString(12, u'0');
    }

    if (!documento.has("Nu_CNPJ_Estabelecimento"))
        return;
    TipoCreditoIPI &ipi = documento.IPI;
    const int trimestre = ipi.In_Ano_Apuracao.numero() * 10 + ipi.In_Trimestre_Apuracao.numero();
    if (trimestre < 20041 || trimestre >= 20044)
        ipi.In_IPI_Dec_Quinz = "0";
    if (trimestre < 20044) {
        ipi.In_IPI_Dec_Mensal = "0";
        ipi.In_Mes_Desenquadramento = "00";
    } else {
        if (ipi.In_IPI_MeEPP != "1" || ipi.In_IPI_Dec_Mensal == "0") {
            ipi.In_IPI_MeEPP = "0";
            ipi.In_Mes_Desenquadramento = "00";
        }
        ipi.In_Mes_Apuracao_IPI = ipi.In_IPI_Dec_Mensal == "2" ? UltimoMesTrimestre(ipi.In_Trimestre_Apuracao)
                                                               : ipi.In_Mes_Desenquadramento.texto();
    }
    // The book begins with the months that were assessed as a whole.
    const QString primeiro = PrimeiroMesTrimestre(ipi.In_Trimestre_Apuracao);
    const bool porMes = ipi.In_IPI_Dec_Mensal == "2" || ipi.In_IPI_MeEPP == "1";
    ipi.Nu_Primeiro_Ano_Livro = ipi.In_Ano_Apuracao;
    ipi.Nu_Primeiro_Mes_Livro = primeiro;
    ipi.Nu_Primeiro_Dec_Livro = porMes ? "0" : "1";
    ipi.Nu_Meses_Livro = porMes ? QString::number(ipi.In_Mes_Apuracao_IPI.numero() - primeiro.toInt() + 1) : u"0"_s;
}

// One summary of credits and one of debits for each period of the assessment book.
void insereDecendios(qint64 id, const TipoCreditoIPI &ipi)
{
    for (int month = ipi.Nu_Primeiro_Mes_Livro.numero(), left = 3; left > 0; ++month, --left) {
        const bool whole = ipi.In_IPI_Dec_Mensal == "2"
            || (ipi.In_IPI_MeEPP == "1" && ipi.In_Mes_Apuracao_IPI.numero() >= month)
            || ipi.In_Ano_Apuracao.numero() * 100 + month >= 200905;       // there are no decêndios any more
        const int last = whole ? 0 : ipi.In_IPI_Dec_Quinz == "2" ? 2 : 3;
        for (int part = whole ? 0 : 1; part <= last; ++part) {
            const QVariantMap periodo = {
                {u"Id_Declaracao"_s, id}, {u"In_Ano"_s, ipi.In_Ano_Apuracao.texto()},
                {u"In_Mes"_s, DoisDigitos(month)}, {u"In_Decendio"_s, QString::number(part)}};
            insere(u"IPI_QUADRO_DEMONSTRATIVO_ENTRADAS"_s, periodo);
            insere(u"IPI_QUADRO_DEMONSTRATIVO_SAIDAS"_s, periodo);
        }
    }
}

// The first profile whose conditions all hold; empty when there is no such document.
QString escolhePerfil(const Row &documento, const QVariantMap &derivados)
{
    const QVariantMap valores = colunas(u"PERFIS"_s, documento, derivados);
    QString sql = u"SELECT Nu_Perfil FROM PERFIS WHERE 1"_s;
    QVariantList values;
    for (const Column &column : gBancoDados.columns(u"PERFIS"_s).sliced(3)) {
        const QString name = QString::fromLatin1(column.name);
        sql += u" AND %1 IN ('', ?)"_s.arg(name);
        values.append(valores.value(name).toString());
    }
    return gBancoDados.value(sql + u" ORDER BY Nu_Ordem LIMIT 1"_s, values).toString();
}

// Documents in use of the same taxpayer: a company is known by the root of its CNPJ.
Query documentosDoContribuinte(const Row &documento, const QString &condicao = {})
{
    const QString numero = documento.text("Nu_CPF_CNPJ");
    const int raiz = numero.size() == 14 ? 8 : 11;
    return Query(u"SELECT * FROM DECLARACAO WHERE %1 AND length(trim(Nu_CPF_CNPJ)) = ? "
                 "AND substr(Nu_CPF_CNPJ, 1, ?) = ?%2 ORDER BY %3"_s
                     .arg(DocumentosEmUso, condicao, DocumentosMaisNovos),
                 {numero.size(), raiz, numero.left(raiz)});
}

// The first document whose credit row has the value in a column.
qint64 comNoCredito(Query documentos, QByteArrayView coluna, const QString &valor)
{
    while (documentos.next()) {
        const qint64 id = documentos.integer("Id_Declaracao");
        Query credito(u"SELECT * FROM %1 WHERE Id_Declaracao = ?"_s.arg(RetornaTabelaCredito(
            documentos.text("Co_Tipo_Credito"), documentos.text("Co_Oriundo_Acao_Judicial"))), {id});
        if (credito.has(coluna) && credito.next() && credito.text(coluna) == valor)
            return id;
    }
    return 0;
}

// Whether the document asks for the account into which the credit is paid.
bool pedeConta(const Row &documento)
{
    const QString tipo = documento.text("Co_Tipo_Documento");
    return documento.text("Co_Tipo_Contribuinte") == u"01"
        ? tipo != u"03" && tipo != u"08" && !documento.flag("In_PJ_Liquidacao_Voluntaria")
        : (tipo == u"02" || tipo == u"04") && !documento.flag("In_Situacao_Especial_Titular");
}

// What an earlier document of the taxpayer has for a new one.
struct DadosAnteriores {
    QStringList colunas, nomes;     // columns of DECLARACAO; what the questions call the data
    bool responsavel;               // who acts for the taxpayer
    qint64 conta = 0;               // the newest document with an account that the new one can have
};

const QString colunasConta = u"In_Tipo_Conta, Nu_Banco_Titular, Nu_Agencia_Titular, Nu_CC_Titular, NU_DV_CC_TITULAR"_s;

DadosAnteriores dadosAnteriores(const TipoNovoDocumento &documento, qint64 anterior)
{
    Query antes(u"SELECT * FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {anterior});
    antes.next();
    const bool company = empresa(documento);
    DadosAnteriores dados{{u"No_Nome_Empresarial"_s}, {company ? u"o nome empresarial"_s : u"o nome"_s}, company};
    if (!company) {
        dados.colunas.append(u"Da_Nascimento"_s);
        dados.nomes.append(u"a data de nascimento"_s);
        // A person is represented in a special situation, and in another one by others.
        const QString credito = RetornaTabelaCredito(antes.text("Co_Tipo_Credito"),
                                                     antes.text("Co_Oriundo_Acao_Judicial"));
        dados.responsavel = documento.In_Situacao_Especial_Titular == "1"
            && documento.Co_Evento_Titular_Credito == RetornaCampo(credito, u"Co_Evento_Titular_Credito"_s,
                                                                   u"Id_Declaracao = ?"_s, {anterior});
    }
    // Not every document has an account, and only a public body may have none at a bank.
    const QString comConta = documento.Co_Qualificacao == "08" ? u" AND (In_Tipo_Conta = '3' OR Nu_CC_Titular <> '')"_s
                                                               : u" AND In_Tipo_Conta <> '3' AND Nu_CC_Titular <> ''"_s;
    if (Query conta = documentosDoContribuinte(documento, comConta); pedeConta(documento) && conta.next()) {
        dados.conta = conta.integer("Id_Declaracao");
        const QString data = FormataData(conta.text("Da_Criacao_Declaracao"));
        dados.nomes.append(conta.text("In_Tipo_Conta") == u"3"
            ? u"a conta SIAFI (informada em %1)"_s.arg(data)
            : u"a conta bancária %1-%2 (banco %3, agência %4, informada em %5)"_s.arg(
                  conta.text("Nu_CC_Titular"), conta.text("NU_DV_CC_TITULAR"), conta.text("Nu_Banco_Titular"),
                  conta.text("Nu_Agencia_Titular"), data));
    }
    if (dados.responsavel)
        dados.nomes.append(company ? u"os responsáveis"_s : u"o representante"_s);
    return dados;
}

// The credit row, and the rows that the profile's fichas edit in place.
void Grava_Credito_Novo_Documento(qint64 id, TipoNovoDocumento documento, const QString &perfil)
{
    completa(documento);
    const QVariantMap chave = {{u"Id_Declaracao"_s, id}};
    const QString tabela = RetornaTabelaCredito(documento.Co_Tipo_Credito, documento.Co_Oriundo_Acao_Judicial);
    insere(tabela, colunas(tabela, documento, chave));

    for (Query ficha(u"SELECT Nu_Ficha FROM CB_PERFIL_FICHAS WHERE Nu_Perfil = ?"_s, {perfil}); ficha.next();) {
        const TipoFichaDicionario &parte = DicionarioFicha(ficha.text("Nu_Ficha"));
        if (parte.Nu_Pasta == 2 && !parte.In_Numerada && parte.No_Tabela != tabela)       // no list: one row
            insere(parte.No_Tabela, colunas(parte.No_Tabela, documento, chave));
        else if (parte.Nu_Ficha == u"011")
            insereDecendios(id, documento.IPI);
    }
}

} // namespace

QVariant TipoNovoDocumento::value(QByteArrayView column) const
{
    if (is(percentual, column))
        return Va_Percentual_Sucedida;
    const QString *found = nullptr;
    const_cast<TipoNovoDocumento *>(this)->visitaTudo([&](const char *name, auto &field) {
        if (is(name, column))
            found = &field.texto();
    });
    if (!found)
        throw std::logic_error("a new document has no " + std::string(column.data(), size_t(column.size())));
    return *found;
}

bool TipoNovoDocumento::has(QByteArrayView column) const
{
    bool found = is(percentual, column);
    const_cast<TipoNovoDocumento *>(this)->visitaTudo([&](const char *name, auto &) { found |= is(name, column); });
    return found;
}

void TipoNovoDocumento::atribui(QByteArrayView column, const QVariant &value)
{
    if (is(percentual, column))
        Va_Percentual_Sucedida = value.toDouble();
    visitaTudo([&](const char *name, auto &field) {
        if (is(name, column))
            field = value.toString();
    });
}

QList<Opcao> OpcoesOrigem(const Row &documento)
{
    const QString credito = documento.text("Co_Tipo_Credito"), guardado = credito == u"99" ? u"01"_s : credito;
    // Cancelled is a document of any other kind.
    return OpcoesCombo(u"CB_ORIUNDO_ACAO_JUDICIAL"_s,
        u"EXISTS (SELECT 1 FROM PERFIS WHERE Co_Tipo_Contribuinte = ? AND ? IN (Co_Tipo_Documento, '08') "
        "AND Co_Tipo_Credito = ? AND Co_Oriundo_Acao_Judicial = CB_ORIUNDO_ACAO_JUDICIAL.Co_Oriundo_Acao_Judicial)"_s,
        {documento.text("Co_Tipo_Contribuinte"), documento.text("Co_Tipo_Documento"), guardado});
}

qint64 Procura_Documento_Anterior(const Row &documento)
{
    Query newest = documentosDoContribuinte(documento);
    return newest.next() ? newest.integer("Id_Declaracao") : 0;
}

qint64 Procura_Documento_Anterior_CEI(const Row &documento)
{
    const char coluna[] = "Nu_CNPJ_CEI_Det_Cred";
    return comNoCredito(documentosDoContribuinte(documento, u" AND Co_Tipo_Contribuinte = '02'"_s), coluna,
                        documento.text(coluna));
}

qint64 Grava_Novo_Documento(const TipoNovoDocumento &entrada, qint64 anterior, qint64 contribuicoes)
{
    const bool residual = entrada.Co_Tipo_Credito == "99";
    QVariantMap declaracao = {{u"Co_Tipo_Credito"_s, residual ? u"01"_s : entrada.Co_Tipo_Credito.texto()},
                              {u"In_IPI_Residual"_s, int(residual)}};
    const QString perfil = escolhePerfil(entrada, declaracao), criacao = entrada.Da_Criacao_Declaracao;
    if (perfil.isEmpty()) {
        MostraMensagem(u"0001041"_s);
        return 0;
    }

    Transaction transaction;
    const int sequencial = 1 + gBancoDados.value(u"SELECT max(CAST(Nu_Sequencial AS INTEGER)) FROM ("
        "SELECT Nu_CPF_CNPJ, Da_Criacao_Declaracao, Nu_Sequencial FROM DECLARACAO "
        "UNION ALL SELECT * FROM SEQUENCIAL_EXCLUIDO) "
        "WHERE Nu_CPF_CNPJ = ? AND Da_Criacao_Declaracao = ?"_s, {entrada.Nu_CPF_CNPJ.texto(), criacao}).toInt();
    declaracao.insert({{u"Nu_Perfil"_s, perfil}, {u"Nu_Sequencial"_s, u"%1"_s.arg(sequencial, 3, 10, QLatin1Char('0'))},
                       {u"Da_Transmissao_Declaracao"_s, criacao}, {u"Da_Alteracao"_s, MomentoAlteracao()},
                       {u"TI_DATA_PRESCRICAO"_s, Calcula_Data_Referencia_Credito(entrada)}});
    const qint64 id = insere(u"DECLARACAO"_s, colunas(u"DECLARACAO"_s, entrada, declaracao));
    Grava_Credito_Novo_Documento(id, entrada, perfil);

    const QVariantMap chave = {{u"Id_Declaracao"_s, id}};
    const QString responsavel = empresa(entrada) ? u"RESPONSAVEL_PJ"_s : u"REPRESENTANTE_PF"_s;
    const DadosAnteriores dados = anterior ? dadosAnteriores(entrada, anterior) : DadosAnteriores();
    if (!dados.responsavel || copiaLinhas(responsavel, anterior, chave) == 0)
        insere(responsavel, chave);
    for (const auto &[origem, copiadas] : {std::pair(anterior, dados.colunas.join(u", ")), {dados.conta, colunasConta}})
        if (origem)
            gBancoDados.execute(u"UPDATE DECLARACAO SET (%1) = (SELECT %1 FROM DECLARACAO WHERE Id_Declaracao = ?) "
                                "WHERE Id_Declaracao = ?"_s.arg(copiadas), {origem, id});
    if (contribuicoes) {
        const QString ano = entrada.Previdenciario.In_Ano_Competencia, mes = entrada.Previdenciario.In_Mes_Competencia;
        copiaLinhas(u"CONTRIB_PREV_CONTRIBUICOES_DESCONTADAS"_s, contribuicoes,
                    {{u"Id_Declaracao"_s, id}, {u"In_Ano_Competencia"_s, ano}, {u"In_Mes_Competencia"_s, mes},
                     {u"In_Ano_Mes_Competencia"_s, ano + mes},
                     {u"Da_Vencimento_Competencia"_s, Calcula_Vencimento_Contribuicao(mes, ano)}});
    }
    transaction.commit();
    return id;
}

Confirmacao Confirma_Novo_Documento(const TipoNovoDocumento &documento)
{
    if (const std::optional<Recusa> recusa = Critica_Novo_Documento(documento))
        return {0, *recusa};

    qint64 contribuicoes = 0;
    if (documento.Co_Tipo_Contribuinte == "02" && documento.Co_Tipo_Credito == "16"
        && !documento.Previdenciario.Nu_CNPJ_CEI_Det_Cred.vazio())
        contribuicoes = Procura_Documento_Anterior_CEI(documento);
    if (contribuicoes && (MostraMensagem(u"0001043"_s, MessageBox::InformationYesNoCancel) != MessageBox::Yes
                          || MostraMensagem(u"0001044"_s, MessageBox::InformationOkCancel) != MessageBox::Ok))
        contribuicoes = 0;

    qint64 anterior = Procura_Documento_Anterior(documento);
    QStringList dados;
    if (anterior) {
        dados = {QLocale(u"pt_BR"_s).createSeparatedList(dadosAnteriores(documento, anterior).nomes)};
        const int answer = MostraMensagem(u"0001042"_s, MessageBox::QuestionYesNoCancel, dados);
        if (answer == MessageBox::Cancel)
            return {};
        if (answer != MessageBox::Yes)
            anterior = 0;
    }
    const QString pergunta = anterior ? u"0001045"_s : u"0001040"_s,
        uso = documento.In_Outra_KElta == "1" ? u' ' + TextoMensagem(u"0001046"_s) : QString();
    const bool confirmada =
        MostraMensagem(pergunta, MessageBox::InformationOkCancel, {dados.value(0), uso}) == MessageBox::Ok;
    const qint64 id = confirmada ? Grava_Novo_Documento(documento, anterior, contribuicoes) : 0;
    return {id, {{}, id ? QString() : u"Da_Criacao_Declaracao"_s}};
}
