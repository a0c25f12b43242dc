/*
 * Keeps the open document and its credit in shared globals and fills them from the database.
 * CarregaDocumento clears them, then loads the declaration before the credit, because the
 * declaration's type and lawsuit code choose the member record that the credit row fills. The rest
 * matches recorded documents to stored ones, marks the open one as altered and converts moments to
 * Brasília time and back.
 */
#include "registros.h"

#include "consultas.h"
#include "identificadores.h"
#include "texto.h"

TipoDeclaracao gDeclaracao;
TipoCredito gCredito;
QString gFicha, gGrupoTributo;
QHash<QString, qint64> gLinhasEscolhidas;
QString gAnoLivroIPI, gMesLivroIPI, gDecendioLivroIPI;

bool TipoCredito::compensadoAntes() const
{
    const auto declaration = [](const QString &number) { return EspecieNumeroDocumento(number) % 4 == 3; };
    return (emOutroDocumento()
            && (Nu_KElta_Inicial.texto().size() < 18 || declaration(Nu_KElta_Inicial) || declaration(Nu_Ultima_KElta)))
        || (emProcesso() && (Co_Natureza_Processo.vazio() || Contem("03 04", Co_Natureza_Processo)));
}

static constexpr int brasilia = -3 * 3600;      // from UTC, in seconds
static const QString formatoAlteracao = QStringLiteral("yyyyMMddhhmmss");

QString MomentoAlteracao(const QDateTime &momento)
{
    // 01:30 UTC on 1 March 2024 becomes "20240229223000", so the day may differ from the UTC one.
    return momento.toOffsetFromUtc(brasilia).toString(formatoAlteracao);
}

QDateTime LeMomentoAlteracao(const QString &texto)
{
    QDateTime momento = QDateTime::fromString(texto, formatoAlteracao);
    // Keeps the clock reading and only changes its offset; without this the digits would count as
    // local time.
    momento.setOffsetFromUtc(brasilia);
    return momento.toLocalTime();
}

void CarregaRegistroDeclaracao(const Row &row)
{
    // Columns missing from the row keep their value, so an earlier document would show through
    // without this reset.
    gDeclaracao = {};
    CarregaRegistro(gDeclaracao, row);
    gDeclaracao.Id_Declaracao = row.integer("Id_Declaracao");
}

void CarregaRegistroCredito(const Row &row)
{
    gCredito = {};
    CarregaRegistro(gCredito, row);
    gCredito.Va_Percentual_Sucedida = row.number("Va_Percentual_Sucedida");
    gCredito.visitaMembro(gDeclaracao.Co_Tipo_Credito, gDeclaracao.acaoJudicial(),
                          [&](auto &member) { CarregaRegistro(member, row); });
    // The cleared value is "00", not empty, so the lookup also runs for credits of other families.
    if (!gCredito.Pagamento.In_Grupo_Tributo.vazio())
        gCredito.Pagamento.Co_Grupo_Tributo = RetornaGrupoTributoOuVazio(gCredito.Pagamento.In_Grupo_Tributo);
}

void LimpaRegistrosGlobais()
{
    gDeclaracao = {};
    gCredito = {};
    gGrupoTributo.clear();
    gLinhasEscolhidas.clear();
}

bool CarregaDocumento(qint64 idDeclaracao)
{
    // Clearing first means that a failed load leaves no document open, with key 0.
    LimpaRegistrosGlobais();
    Query documento(u"SELECT * FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {idDeclaracao});
    if (!documento.next())
        return false;
    CarregaRegistroDeclaracao(documento);
    const QString tabela = RetornaTabelaCredito();
    if (tabela.isEmpty())       // a cancellation request has no credit
        return true;
    Query credito(u"SELECT * FROM %1 WHERE Id_Declaracao = ?"_s.arg(tabela), {idDeclaracao});
    // A document without a credit row still loads, with gCredito cleared.
    if (credito.next())
        CarregaRegistroCredito(credito);
    return true;
}

// Inserts or updates the document's one row; on conflict only In_Alterado changes, so the other
// verification columns survive.
void AnotaAlteracao()
{
    // A restored document knows when it was verified, not with what result.
    gBancoDados.execute(u"INSERT INTO VERIFICACAO (Id_Declaracao, In_Alterado) VALUES (?, 1) "
                        "ON CONFLICT (Id_Declaracao) DO UPDATE SET In_Alterado = 1"_s, {gDeclaracao.Id_Declaracao});
}

TipoDeclaracao Procura_Declaracao_Existente(const TipoDeclaracao &gravado)
{
    // The comparison sorts 0 before 1: among documents of equal identity, one that rectifies the
    // same number as the recorded one is found first. MesmoDocumento relies on this.
    for (Query row(u"SELECT * FROM DECLARACAO WHERE Nu_CPF_CNPJ = ? AND Da_Criacao_Declaracao = ? "
                   "AND Nu_Sequencial = ? ORDER BY Nu_KELTA_Retificado <> ?"_s,
                   {gravado.Nu_CPF_CNPJ.texto(), gravado.Da_Criacao_Declaracao.texto(), gravado.Nu_Sequencial.texto(),
                    gravado.Nu_KELTA_Retificado.texto()}); row.next();) {
        TipoDeclaracao existente;
        CarregaRegistro(existente, row);
        existente.Id_Declaracao = row.integer("Id_Declaracao");
        if (existente.identidade() == gravado.identidade())
            return existente;
    }
    return {};
}

bool MesmoDocumento(const TipoDeclaracao &gravado, const TipoDeclaracao &documento)
{
    const QString &numero = gravado.Nu_KELTA_Retificado;
    return gravado.identidade() == documento.identidade()
        && (documento.Nu_KELTA_Retificado == numero
            || Procura_Declaracao_Existente(gravado).Nu_KELTA_Retificado != numero);
}

QString RaizCnpjCredito()
{
    return (gCredito.deSucedida() ? gCredito.Nu_CNPJ_Sucedida : gDeclaracao.Nu_CPF_CNPJ).left(8);
}
