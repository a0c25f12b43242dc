#pragma once
#include "platform/data/Row.h"

#include <tuple>

// The records that the whole program shares: the open document and its credit, each a copy of its row in the database.
//
// A record lists its fields once, as X(width, name, value when cleared). The list declares the fields and lets one
// routine load, clear or write any record by column name.

// Text of at most N characters, blanks at the end not counted. Yes/no columns become "1" and "0".
template <int N> class Texto {
public:
    Texto(const char *value = "") : m_text(QString::fromLatin1(value)) {}
    Texto(const QString &value) { *this = value; }
    Texto &operator=(const QString &value)
    {
        m_text = value.left(N);
        while (m_text.endsWith(u' '))
            m_text.chop(1);
        return *this;
    }
    Texto &operator=(const char *value) { return *this = QString::fromUtf8(value); }
    operator const QString &() const { return m_text; }
    const QString &texto() const { return m_text; }
    // Filled with blanks to its width, as files of fixed layout need it.
    QString fixo() const { return m_text.leftJustified(N); }
    bool vazio() const { return m_text.isEmpty(); }
    int numero() const { return m_text.toInt(); }
    QString mid(int from, int count = -1) const { return m_text.mid(from, count); }
    QString left(int count) const { return m_text.left(count); }
    friend bool operator==(const Texto &a, const char *b) { return a.m_text == QLatin1String(b); }
    friend bool operator==(const Texto &a, const QString &b) { return a.m_text == b; }
    friend bool operator==(const Texto &a, const Texto &b) { return a.m_text == b.m_text; }

private:
    QString m_text;
};

#define CAMPO(width, name, initial) Texto<width> name = initial;
#define VISITA(width, name, initial) visit(#name, name);
#define REGISTRO(fields)                                                                                               \
    fields(CAMPO) template <class Visitor> void visita(Visitor &&visit) { fields(VISITA) }

#define CAMPOS_DECLARACAO(X)                                                                                           \
    X(2, Co_Tipo_Contribuinte, "") X(14, Nu_CPF_CNPJ, "") X(1, In_Retificadora, "0") X(24, Nu_KELTA_Retificado, "")    \
    X(8, Da_Criacao_Declaracao, "") X(8, Da_Transmissao_Declaracao, "") X(8, Da_Verificacao_Declaracao, "")            \
    X(2, Co_Tipo_Documento, "") X(2, Co_Tipo_Credito, "") X(2, Co_Oriundo_Acao_Judicial, "")                           \
    X(18, Nu_Sequencial, "") X(115, No_Nome_Empresarial, "") X(5, Nu_Perfil, "") X(1, In_IPI_Residual, "0")            \
    X(2, Co_Qualificacao, "") X(1, In_PJ_Liquidacao_Voluntaria, "0") X(2, Co_Motivo_Cancelamento, "")                  \
    X(1, In_Refis, "0") X(1, In_Paes, "0") X(14, Da_Alteracao, "")

struct TipoDeclaracao {
    qint64 Id_Declaracao = 0;       // not 0 while a document is open
    REGISTRO(CAMPOS_DECLARACAO)

    bool pessoaJuridica() const { return Co_Tipo_Contribuinte == "01"; }
    bool pedidoRessarcimento() const { return Co_Tipo_Documento == "01"; }
    bool pedidoRestituicao() const { return Co_Tipo_Documento == "02"; }
    bool declaracaoCompensacao() const { return Co_Tipo_Documento == "03"; }
    bool cancelamento() const { return Co_Tipo_Documento == "08"; }
    bool acaoJudicial() const { return Co_Oriundo_Acao_Judicial == "01"; }
    bool retificadora() const { return In_Retificadora != "0"; }
    // By what a document is known all its life. Two made on different computers may have the same number of the day. A
    // delivery file does not tell whether an IPI credit from a lawsuit is residual.
    QStringList identidade() const
    {
        return {Nu_CPF_CNPJ, Da_Criacao_Declaracao, Nu_Sequencial, Co_Tipo_Documento, Co_Tipo_Credito,
                Co_Oriundo_Acao_Judicial, !acaoJudicial() && In_IPI_Residual == "1" ? u"1"_s : u"0"_s};
    }
    // Whether nobody has changed it since the other one was the same. Earlier builds did not note changes.
    bool mesmaVersao(const TipoDeclaracao &outra) const
    {
        return !Da_Alteracao.vazio() && Da_Alteracao == outra.Da_Alteracao;
    }
    // DDMMYYYY of the document that this one rectifies, which its number tells
    QString dataRetificado() const { return Nu_KELTA_Retificado.mid(10, 4) + u"20"_s + Nu_KELTA_Retificado.mid(14, 2); }
    // The day by whose rules the document is judged. What must lie in the past, and the age of IPI credits, go by its
    // own transmission.
    QString dataReferencia() const { return retificadora() ? dataRetificado() : Da_Transmissao_Declaracao.texto(); }
};

#define CAMPOS_IPI(X)                                                                                                  \
    X(14, Nu_CNPJ_Estabelecimento, "") X(1, In_Trimestre_Apuracao, "0") X(4, In_Ano_Apuracao, "")                      \
    X(1, In_Optante_Simples, "0") X(1, In_Litigando, "0") X(1, In_Matriz_IPI, "0") X(1, In_IPI_Dec_Quinz, "0")         \
    X(1, In_IPI_Dec_Mensal, "0") X(1, In_IPI_MeEPP, "0") X(2, In_Mes_Apuracao_IPI, "00")                               \
    X(2, In_Mes_Desenquadramento, "00") X(1, Nu_Primeiro_Dec_Livro, "") X(2, Nu_Primeiro_Mes_Livro, "00")              \
    X(4, Nu_Primeiro_Ano_Livro, "") X(1, Nu_Meses_Livro, "") X(1, In_IPI_Residual, "0") X(1, In_EhMatriz, "0")
#define CAMPOS_SALDO_NEGATIVO(X)                                                                                       \
    X(2, Co_Forma_Tributacao, "00") X(2, Co_Forma_Apuracao, "00") X(1, In_Trimestre_Apuracao, "0")                     \
    X(4, In_Ano_Apuracao, "") X(4, In_Exercicio, "") X(8, Da_Inicial, "") X(8, Da_Final, "")
#define CAMPOS_PAGAMENTO(X)                                                                                            \
    X(2, Co_Tipo_Darf, "00") X(2, In_Grupo_Tributo, "00") X(35, Co_Grupo_Tributo, "") X(4, Co_Receita, "")             \
    X(8, Da_Arrecadacao, "") X(4, In_Exercicio, "") X(17, Nu_Darf_Numerado, "")
#define CAMPOS_IRRF(X)                                                                                                 \
    X(2, Co_Forma_Tributacao, "00") X(2, Co_Forma_Apuracao, "00") X(1, In_Trimestre_Apuracao, "0")                     \
    X(4, In_Ano_Apuracao, "") X(4, Co_Receita, "0000") X(8, Da_Inicial, "") X(8, Da_Final, "")
#define CAMPOS_ACAO_JUDICIAL(X)                                                                                        \
    X(1, In_Julgado, "0") X(8, Da_Transito_Julgado, "") X(2, Co_Tipo_Acao, "00") X(2, Co_Forma_Compensacao, "00")      \
    X(1, In_Desistencia_Execucao, "0") X(8, Da_Homologacao_Pedido, "") X(20, Nu_Processo, "") X(50, Nu_Secao, "")      \
    X(2, Nu_Vara, "") X(17, Nu_Processo_Habilitacao, "")
#define CAMPOS_PISPASEP_COFINS(X)                                                                                      \
    X(2, Co_Forma_Tributacao, "00") X(2, Co_Periodo_Credito, "00") X(1, In_Trimestre, "0") X(2, In_Mes, "")            \
    X(4, In_Ano, "") X(1, In_Exportacao_Periodo, "0") X(1, In_Suspensao_PISPASEPCOFINS, "0")                           \
    X(1, In_Pessoa_Juridica_Comercial, "0") X(1, In_Nao_Litigando, "0") X(1, In_Obrigada_EFD, "0")                     \
    X(1, In_Obrigada_Trimestre_EFD, "0") X(1, In_Houve_Entrega_EFD, "0") X(1, In_SPED_EFD, "0")                        \
    X(1, In_PJ_Cientificada_EFD, "0")
#define CAMPOS_COMPETENCIA(X)                                                                                          \
    X(14, Nu_CNPJ_CEI_Det_Cred, "") X(2, In_Mes_Competencia, "") X(4, In_Ano_Competencia, "")
#define CAMPOS_PREVIDENCIARIO(X)                                                                                       \
    CAMPOS_COMPETENCIA(X) X(1, In_Rec_Efetuado_Matricula_CEI, "0") X(12, Nu_Matricula_CEI, "")
#define CAMPOS_REINTEGRA(X)                                                                                            \
    X(1, In_Trimestre, "") X(4, In_Ano, "") X(1, In_Nao_Litigando, "0") X(1, In_Perc_Nacional, "0")                    \
    X(1, In_Perc_Nacional_Custo, "0") X(1, In_Perc_Nacional_Industrializacao, "0")
// What every credit has: its earlier use, and the succession or person that it comes from.
#define CAMPOS_CREDITO(X)                                                                                              \
    X(1, In_ProcAdm_Anterior, "0") X(17, Nu_ProcAdm_Anterior, "") X(2, Co_Natureza_Processo, "00")                     \
    X(1, In_Outra_KElta, "0") X(24, Nu_KElta_Inicial, "") X(24, Nu_Ultima_KElta, "")                                   \
    X(1, In_Credito_Sucedida, "0") X(14, Nu_CNPJ_Sucedida, "") X(2, Co_Evento_Sucedida, "00")                          \
    X(8, Da_Evento_Sucedida, "") X(1, In_Credito_Terceiros, "0") X(14, Nu_CNPJ_Terceiros, "")                          \
    X(1, In_Situacao_Especial_Titular, "0") X(2, Co_Evento_Titular_Credito, "00")                                      \
    X(1, In_Outros_Beneficiarios, "0") X(8, Da_Alvara_Judicial, "")

struct TipoCreditoIPI { REGISTRO(CAMPOS_IPI) };
struct TipoCreditoSaldoNegativo { REGISTRO(CAMPOS_SALDO_NEGATIVO) };
struct TipoCreditoPagamento { REGISTRO(CAMPOS_PAGAMENTO) };
struct TipoCreditoIRRF { REGISTRO(CAMPOS_IRRF) };
struct TipoCreditoAcaoJudicial { REGISTRO(CAMPOS_ACAO_JUDICIAL) };
struct TipoCreditoPISPASEPCofins { REGISTRO(CAMPOS_PISPASEP_COFINS) };
struct TipoCreditoCompetencia { REGISTRO(CAMPOS_COMPETENCIA) };
struct TipoCreditoPrevidenciario { REGISTRO(CAMPOS_PREVIDENCIARIO) };
struct TipoCreditoReintegra { REGISTRO(CAMPOS_REINTEGRA) };

struct TipoCredito {
    double Va_Percentual_Sucedida = 0;
    REGISTRO(CAMPOS_CREDITO)

    // Where the credit was told before this document
    bool emProcesso() const { return In_ProcAdm_Anterior == "1"; }
    bool emOutroDocumento() const { return In_Outra_KElta == "1"; }
    bool usadoAntes() const { return emProcesso() || emOutroDocumento(); }
    // Whether debits were offset against it there. A process or document that does not tell its kind counts as such.
    bool compensadoAntes() const;
    // Whose it was: of a company that the taxpayer has succeeded (after a split, a share of it), or of a third party
    bool deSucedida() const { return In_Credito_Sucedida == "1"; }
    bool deCisao() const { return deSucedida() && (Co_Evento_Sucedida == "01" || Co_Evento_Sucedida == "05"); }
    bool deTerceiros() const { return In_Credito_Terceiros == "1"; }

    // The member of the credit's family holds its row; the others hold their cleared values.
    TipoCreditoIPI IPI;
    TipoCreditoSaldoNegativo SaldoNegativo;
    TipoCreditoPagamento Pagamento;
    TipoCreditoIRRF IRRF;
    TipoCreditoAcaoJudicial AcaoJudicial;
    TipoCreditoPISPASEPCofins PISPASEPCofins;
    TipoCreditoCompetencia Reembolso, Retencao;
    TipoCreditoPrevidenciario Previdenciario;
    TipoCreditoReintegra Reintegra;

    // Calls visit(member) with the member record of a credit type; false when the type has none.
    template <class Visitor> bool visitaMembro(const QString &tipoCredito, bool acaoJudicial, Visitor &&visit);
};

extern TipoDeclaracao gDeclaracao;
extern TipoCredito gCredito;
extern QString gFicha;                  // code of the open ficha: "025", "026A"
extern QString gGrupoTributo;           // tax group of the open debits: "02"
// Key of the row chosen last in the list of each ficha. The lists below it show the rows that belong to that one.
extern QHash<QString, qint64> gLinhasEscolhidas;
// Period of the IPI book that is open (fichas 011 and 012): "2004", "03" and "0" the month or its decêndio or quinzena.
extern QString gAnoLivroIPI, gMesLivroIPI, gDecendioLivroIPI;

// A moment as Da_Alteracao holds it, and back. Documents go from one time zone to another: all bear that of Brasília.
QString MomentoAlteracao(const QDateTime &momento = QDateTime::currentDateTime());
QDateTime LeMomentoAlteracao(const QString &texto);

// Fills the fields of a record that the row has; the others keep their value.
template <class Registro> void CarregaRegistro(Registro &registro, const Row &row)
{
    registro.visita([&](const char *name, auto &field) {
        if (row.has(name))
            field = row.value(name).toString();
    });
}

void CarregaRegistroDeclaracao(const Row &row);
// gDeclaracao must hold the document: it decides the member that the row fills.
void CarregaRegistroCredito(const Row &row);
void LimpaRegistrosGlobais();
// Loads the document with its credit into gDeclaracao and gCredito; false when it does not exist.
bool CarregaDocumento(qint64 idDeclaracao);
// The document of the database that a recorded file or a backup is of; without a key when it is not there. What it
// rectifies may have been corrected since, unless another one of the database rectifies just that.
TipoDeclaracao Procura_Declaracao_Existente(const TipoDeclaracao &gravado);
// Whether the file is of this document of the database.
bool MesmoDocumento(const TipoDeclaracao &gravado, const TipoDeclaracao &documento);
// The open document is not any more as it was last verified.
void AnotaAlteracao();

// Root of the CNPJ to which the open document's credit belongs: of the succeeded company, or the taxpayer's own.
QString RaizCnpjCredito();

// Keeps the records and the keys while a menu command uses them for other documents, and puts them back at its end.
class SalvaRegistrosGlobais {
public:
    SalvaRegistrosGlobais()
        : m_declaracao(gDeclaracao), m_credito(gCredito), m_grupo(gGrupoTributo), m_linhas(gLinhasEscolhidas) {}
    ~SalvaRegistrosGlobais()
    {
        gDeclaracao = m_declaracao;
        gCredito = m_credito;
        gGrupoTributo = m_grupo;
        gLinhasEscolhidas = m_linhas;
    }
    SalvaRegistrosGlobais(const SalvaRegistrosGlobais &) = delete;

private:
    TipoDeclaracao m_declaracao;
    TipoCredito m_credito;
    QString m_grupo;
    QHash<QString, qint64> m_linhas;
};

template <class Visitor> bool TipoCredito::visitaMembro(const QString &tipoCredito, bool acaoJudicial, Visitor &&visit)
{
    const int tipo = tipoCredito.toInt();
    if (acaoJudicial || tipo == 7)
        visit(AcaoJudicial);
    else if (tipo == 1 || tipo == 99)
        visit(IPI);
    else if (tipo == 2 || tipo == 3)
        visit(SaldoNegativo);
    else if (tipo == 4)
        visit(Pagamento);
    else if (tipo == 5 || tipo == 6)
        visit(IRRF);
    else if (tipo == 14)
        visit(Reembolso);
    else if (tipo == 15)
        visit(Retencao);
    else if (tipo == 16)
        visit(Previdenciario);
    else if (tipo == 17)
        visit(Reintegra);
    else if ((tipo >= 8 && tipo <= 13) || tipo == 18 || tipo == 19 || tipo == 22 || tipo == 23)
        visit(PISPASEPCofins);
    else
        return false;
    return true;
}
