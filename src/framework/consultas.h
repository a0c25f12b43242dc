#pragma once
#include "platform/data/Database.h"

// Look-ups in the database. A condition is SQL written in the program, with "?" for each value.

// Rows of DECLARACAO that the user sees: the others are being restored or replaced.
inline const QString DocumentosEmUso = QStringLiteral("In_Operacao = 0 AND Id_Decla_Excluida = 0");
// The newest first, although dates are stored as DDMMYYYY.
inline const QString DocumentosMaisNovos = QStringLiteral(
    "substr(Da_Criacao_Declaracao, 5) || substr(Da_Criacao_Declaracao, 3, 2) || Da_Criacao_Declaracao DESC, "
    "Nu_Sequencial DESC");
// Deletes the documents whose row of DECLARACAO meets the condition.
void ApagaDocumentos(const QString &condicao, const QVariantList &valores = {});

// The column of the first row that meets the condition, trimmed; an empty text when there is none.
QString RetornaCampo(const QString &tabela, const QString &coluna, const QString &condicao = {},
                     const QVariantList &valores = {}, const QString &ordem = {});
// Whether a row meets the condition, or, to find one that is repeated, more than one does.
bool ExisteRegistro(const QString &tabela, const QString &condicao, const QVariantList &valores = {},
                    bool maisDeUm = false);
// Whether another row of the same document has the same values in these columns.
bool ExisteOutraLinha(const QString &tabela, const Row &linha, std::initializer_list<const char *> colunas);
// Sum of an expression over the rows, exact and rounded to cents.
Money SomaCampoTabela(const QString &tabela, const QString &expressao, const QString &condicao = {},
                      const QVariantList &valores = {});
// Several such sums, for which the rows are read once.
QList<Money> SomaCamposTabela(const QString &tabela, const QStringList &expressoes, const QString &condicao = {},
                              const QVariantList &valores = {});

// Table of the one credit row of a document: by credit type, or that of the lawsuits. The residual IPI credit ("99",
// or "01" of an open residual document) shares the table of "01". Empty for a document without credit.
QString RetornaTabelaCredito(const QString &tipoCredito, const QString &oriundoAcaoJudicial);
QString RetornaTabelaCredito();                             // of the open document
// "01": "IRPF". The indicator itself, or nothing, when there is no such group.
QString RetornaGrupoTributo(const QString &grupo);
QString RetornaGrupoTributoOuVazio(const QString &grupo);
QString RetornaDescricaoTipoCredito(const QString &tipoCredito, bool ipiResidual = false);
QString RetornaDescricaoTipoDocumento(const QString &tipoDocumento);
QString RetornaTipoDocumentoArquivo(const QString &tipoDocumento);      // "COMPENSACAO", for the names of files
QString RetornaEspecieCredito(const QString &codigo);
QString RetornaNomeBotao(const QString &botao);
QString RetornaCnpjDeclarante(bool formatado);              // establishment of the open IPI credit
QString RetornaCpfCnpjBeneficiarios();                      // four of 9 characters each, of the open document
// Caption of the amount that a document of this type asks for or uses
QString RotuloValorDocumento(const QString &tipoDocumento);
// "Padaria Modelo Ltda - Declaração de Compensação nº 001 de 15/03/2021", from a row of DECLARACAO or a receipt
QString NomeDocumento(const Row &documento);
QString NomeDocumento(qint64 idDeclaracao);
// What tells the user which document is meant, in lines
struct TipoDeclaracao;
QString MontaResumoDocumento(const TipoDeclaracao &documento);
// For the question whether one of two takes the place of the other: the document, and when each was last changed
struct VersaoDocumento {
    QString data;       // what its date is called
    const TipoDeclaracao &documento;
    bool gravacao = false;      // the date is that of a file, which may be later than what it holds
};
QString MontaResumoVersoes(const VersaoDocumento &atual, const VersaoDocumento &nova);
bool ExisteUF(const QString &uf);
bool ExisteFaixaNIT(const QString &dezPrimeirosDigitos);
bool ExisteReceitaTributo(const QString &receita);          // 4 digits
// kind "1" entries, "2" exits; a code of the wrong length for the table is refused unread
bool ExisteCFOP(const QString &cfop, const QString &tabela, const QString &tipo);

// The choices of a combo: the code that is stored and the text that is shown.
struct Opcao {
    QString codigo, texto;
};
// The choices that a code table offers, in its order; for most tables every row that meets the condition.
QList<Opcao> OpcoesCombo(const QString &tabela, const QString &condicao = {}, const QVariantList &valores = {});
// Revenue codes of a tax group as "0190-01 - Name"
QList<Opcao> OpcoesReceitasTributo(const QString &grupo, const QString &condicao = {});
// Credit codes of PIS/Pasep and Cofins, and the legal bases of one, that the open document may name for a period
QList<Opcao> OpcoesCreditoPisCofins(const QString &inicio, const QString &fim);
QList<Opcao> OpcoesBaseLegalPisCofins(const QString &credito, const QString &inicio, const QString &fim);
// Whether a legal basis of a credit code was in force at some time of the period; one that the table lacks always was.
bool VerificaVigenciaBaseLegal(const QString &credito, const QString &baseLegal, const QString &inicio,
                               const QString &fim);
// Credit types that a document of this kind may have
QList<Opcao> OpcoesTipoCredito(const QString &tipoDocumento, const QString &tipoContribuinte);
