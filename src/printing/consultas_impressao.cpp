/*
 * Turns codes stored in a document into the words that print for them. The functions made by NOME
 * differ only in table, key column and name column, and share one lookup, name().
 * RetornaSituacaoImpressao() and MesesDoCredito() also read the open document or its credit from
 * the global records, so those must be loaded before a line is printed.
 */
#include "consultas_impressao.h"

#include "framework/consultas.h"
#include "framework/datas.h"
#include "framework/registros.h"
#include "framework/texto.h"

namespace {

// The names of the table and columns become part of the query text, while the code is bound to the
// ?: for the key In_Mes the condition is "In_Mes = ?".
QString name(const char *tabela, const char *chave, const char *nome, const QString &codigo)
{
    return RetornaCampo(QString::fromLatin1(tabela), QString::fromLatin1(nome), QString::fromLatin1(chave) + u" = ?"_s,
                        {codigo});
}

} // namespace

#define NOME(funcao, tabela, chave, nome)                                                                              \
    QString funcao(const QString &codigo) { return name(tabela, chave, nome, codigo); }

NOME(RetornaMotivoAfastamentoImpressao, "CB_MOTIVO_AFASTAMENTO", "Co_Motivo_Afastamento", "No_Motivo_Afastamento")
NOME(RetornaJustificativaPedidoImpressao, "CB_JUSTIFICATIVA_PEDIDO", "Co_Justificativa_Pedido",
     "No_Justificativa_Pedido")
NOME(RetornaFormaTributacaoImpressao, "CB_FORMA_TRIBUTACAO", "Co_Forma_Tributacao", "No_Tributacao")
NOME(RetornaFormaApuracaoImpressao, "CB_FORMA_APURACAO", "Co_Forma_Apuracao", "No_Forma_Apuracao")
NOME(RetornaCategoriaSeguradoImpressao, "CB_CATEGORIA_SEGURADO", "Co_Categoria_Segurado", "No_Categoria_Segurado")
NOME(RetornaReceitaRetidaImpressao, "CB_RECEITA_CONT_RETIDA", "Co_Receita", "No_Receita")
NOME(RetornaTipoEventoImpressao, "CB_TIPO_EVENTO", "Co_Tipo_Evento", "No_Tipo_Evento")
NOME(RetornaNomeMesImpressao, "CB_PAMES", "In_Mes", "No_NoMes")
NOME(RetornaPeriodicidadeImpressao, "CB_PERIODICIDADE1", "In_Periodicidade", "No_Periodicidade")
NOME(RetornaCreditoPisCofinsImpressao, "CB_CREDITOS_PISPASEP_COFINS", "Co_Credito", "No_Credito")
NOME(RetornaNaturezaProcessoImpressao, "CB_NATUREZA_PROCESSO", "Co_Natureza_Processo", "No_Natureza_Processo")
NOME(RetornaTipoContaImpressao, "CB_TIPO_CONTA", "Co_Conta", "No_Conta")
NOME(RetornaTipoDarfImpressao, "CB_TIPO_DARF", "Co_Tipo_Darf", "No_Tipo_Darf")
NOME(RetornaGrupoTributoImpressao, "TRIBUTO_GRUPO", "In_Grupo_Tributo", "Co_Grupo_Tributo")
NOME(RetornaNomeGrupoTributoImpressao, "TRIBUTO_GRUPO", "In_Grupo_Tributo", "No_Grupo_Tributo")
NOME(RetornaNomeReceitaImpressao, "TRIBUTO", "Co_Receita", "No_Receita")

QString RetornaSituacaoImpressao(const QString &codigo)
{
    // The code alone does not pick the row here; the same code is looked up separately for each
    // kind of taxpayer.
    return RetornaCampo(u"CB_SITUACAO"_s, u"No_Situacao"_s, u"Co_Situacao = ? AND Co_Tipo_Contribuinte = ?"_s,
                        {codigo, gDeclaracao.Co_Tipo_Contribuinte.texto()});
}

QString SimNao(const QString &codigo) { return codigo == u"1" ? u"SIM"_s : codigo == u"0" ? u"NÃO"_s : QString(); }

QStringList MesesDoCredito(const Row &)
{
    const TipoCreditoPISPASEPCofins &credito = gCredito.PISPASEPCofins;
    if (gDeclaracao.declaracaoCompensacao() && Contem("08 09 18 19", gDeclaracao.Co_Tipo_Credito))
        return {RetornaNomeMesImpressao(credito.In_Mes)};
    // toInt() gives 0 for a text that is no number, which becomes 1, and the limit of 10 keeps
    // first + 2 within 12. A quarter that begins with month 4 takes entries 4, 5 and 6.
    const int first = std::clamp(PrimeiroMesTrimestre(credito.In_Trimestre).toInt(), 1, 10);
    return {gMeses[first].trimmed(), gMeses[first + 1].trimmed(), gMeses[first + 2].trimmed(), u"Total"_s};
}
