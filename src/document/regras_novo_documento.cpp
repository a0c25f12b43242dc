#include "condicoes.h"
#include "novo_documento.h"

#include "app/programa.h"
#include "entry/condicoes.h"
#include "framework/consultas.h"
#include "framework/periodos.h"

using namespace condicoes;

namespace {

template <Coluna c> constexpr auto Qualificacao = Um<"Co_Qualificacao", c>;
template <Coluna c> constexpr auto Natureza = Um<"Co_Natureza_Processo", c>;

QString criacao(const Row &row) { return row.text("Da_Criacao_Declaracao"); }
template <Coluna c, Coluna outra> bool DepoisDe(const Row &row)
{
    return Posterior(row.text(c.nome), row.text(outra.nome));
}
template <Coluna c> constexpr auto PosteriorACriacao = DepoisDe<c, "Da_Criacao_Declaracao">;
template <Coluna c, Coluna data> bool AnteriorA(const Row &row)
{
    return Anterior(row.text(c.nome), QLatin1String(data.nome));
}
template <Coluna c> int ano(const Row &row) { return row.text(c.nome).right(4).toInt(); }

template <Coluna c> bool Zeros(const Row &row) { return SoZeros(row.text(c.nome)); }
template <Coluna c> bool CpfCnpjInvalido(const Row &row) { return !ValidaCPF_CNPJ(row.text(c.nome)); }
// Whether a number has the root of the taxpayer's CNPJ.
template <Coluna c> bool MesmaRaiz(const Row &row)
{
    const QString numero = row.text(c.nome);
    return numero.size() == 14 && numero.left(8) == row.text("Nu_CPF_CNPJ").left(8);
}

template <Coluna... valores> QStringList Valores(const Row &) { return {QString::fromLatin1(valores.nome)...}; }
constexpr auto abril2007 = Valores<"01/04/2007">;       // when the rules of IPI credits changed

// The digit of a document number that tells its kind.
template <Coluna c, Coluna especies> bool Especie(const Row &row)
{
    return QLatin1String(especies.nome).contains(row.text(c.nome).mid(17, 1));
}
template <Coluna especies> constexpr auto EspecieInicial = Especie<"Nu_KElta_Inicial", especies>;

template <Coluna c> QString dataDoNumero(const Row &row) { return DataNumeroDocumento(row.text(c.nome)); }
QString dataInicial(const Row &row) { return dataDoNumero<"Nu_KElta_Inicial">(row); }

template <Coluna c, NumeroDocumento resultado> bool NumeroInvalido(const Row &row)
{
    return NumeroDocumentoInvalido(row.text(c.nome), row.text("Co_Tipo_Contribuinte"), row.text("Nu_CPF_CNPJ"),
                                   row.text("In_Credito_Sucedida"), row.text("Nu_CNPJ_Sucedida")) == resultado;
}
template <Coluna c> bool NumeroDepoisDaCriacao(const Row &row) { return Posterior(dataDoNumero<c>(row), criacao(row)); }
template <Coluna c, Coluna data> bool NumeroDesde(const Row &row)
{
    return !Anterior(dataDoNumero<c>(row), QLatin1String(data.nome));
}

// The number tells the type of its credit, plus 50 when that comes from a lawsuit.
template <Coluna c> bool OutroCredito(const Row &row)
{
    const int tipo = Credito<"99">(row) ? 1 : int(row.integer("Co_Tipo_Credito"));
    return row.text(c.nome).mid(18, 2).toInt() != (acaoJudicial(row) ? tipo + 50 : tipo);
}
// A credit may have been informed before the lawsuit gave it.
template <Coluna c> bool OutroTipoCredito(const Row &row)
{
    const int tipo = Credito<"99">(row) ? 1 : int(row.integer("Co_Tipo_Credito"));
    return row.text(c.nome).mid(18, 2).toInt() != tipo && OutroCredito<c>(row);
}

// Periods compare as numbers: a quarter as 20172, a month as 201705.
int trimestreDaData(const QString &data) { return data.right(4).toInt() * 10 + TrimestreDoPeriodo(data).toInt(); }
int mesDaData(const QString &data) { return data.right(4).toInt() * 100 + data.mid(2, 2).toInt(); }

bool mensal(const Row &row) { return row.has("In_Mes") && row.integer("In_Mes") > 0; }
int mes(const Row &row) { return int(row.integer("In_Ano") * 100 + row.integer("In_Mes")); }

bool mesForaDoTrimestre(const Row &row) { return (row.integer("In_Mes") + 2) / 3 != row.integer("In_Trimestre"); }

bool naoEncerrado(const Row &row)
{
    return mensal(row) ? mes(row) >= mesDaData(criacao(row)) : trimestre(row) >= trimestreDaData(criacao(row));
}
bool aposSucessao(const Row &row)
{
    const QString evento = row.text("Da_Evento_Sucedida");
    return sucedida(row) && (mensal(row) ? mes(row) > mesDaData(evento) : trimestre(row) > trimestreDaData(evento));
}
bool deTrimestreAnterior(const Row &row) { return trimestre(row) < trimestreDaData(criacao(row)); }

QString fimDoPeriodo(const Row &row)
{
    if (mensal(row)) {
        const QString month = row.text("In_Mes"), year = row.text("In_Ano");
        return DiasDoMes(year, month) + month + year;
    }
    const QString quarter = QString::number(trimestre(row) % 10);
    return UltimoDiaTrimestre(quarter) + UltimoMesTrimestre(quarter) + QString::number(trimestre(row) / 10);
}
// A credit is first informed when its period is over.
bool inicialNoPeriodo(const Row &row) { return outroDocumento(row) && !Posterior(dataInicial(row), fimDoPeriodo(row)); }

// For the refusal of a quarter that belongs to another credit type.
template <Coluna tipo> QStringList TrimestreETipo(const Row &row)
{
    return {u"%1º Trimestre/ %2"_s.arg(row.text("In_Trimestre"), row.text("In_Ano")),
            RetornaDescricaoTipoCredito(QString::fromLatin1(tipo.nome))};
}

bool antesDoMinimo(const Row &row) { return Anterior(criacao(row), gDataMinima); }
bool depoisDoMaximo(const Row &row) { return Posterior(criacao(row), gDataMaxima); }
bool cpfCnpjInvalido(const Row &row)
{
    const QString numero = row.text("Nu_CPF_CNPJ");
    return pessoa(row) ? !ValidaCPF(numero) : !ValidaCNPJ(numero);
}

// The qualifications with which a credit is accepted, by name.
template <Coluna codigos> QStringList Aceitas(const Row &)
{
    QStringList nomes;
    for (const Opcao &opcao : OpcoesCombo(u"CB_QUALIFICACAO"_s))
        if (QLatin1String(codigos.nome).contains(opcao.codigo))
            nomes.append(u'"' + opcao.texto + u'"');
    return {nomes.join(u" ou "_s)};
}
template <Coluna codigos, bool (*quando)(const Row &) = Sempre> constexpr Regra soQualificacao = {
    "0000060", Todas<quando, Nao<Qualificacao<codigos>>>, "Co_Qualificacao", MessageBox::Error, Aceitas<codigos>};

constexpr Regra cabecalho[] = {
    {"0000020", DataInvalida<"Da_Criacao_Declaracao">, "Da_Criacao_Declaracao"},
    {"0000030", antesDoMinimo, "Da_Criacao_Declaracao"},
    {"0000040", depoisDoMaximo, "Da_Criacao_Declaracao"},
    {"0000040", Vazio<"Nu_CPF_CNPJ">, "Nu_CPF_CNPJ"},
    {"0000380", cpfCnpjInvalido, "Nu_CPF_CNPJ"},
    {"0000065", Nao<Contribuinte<"01 02 03">>, "Co_Tipo_Contribuinte"},
    {"0000060", Todas<empresa, SemCodigo<"Co_Qualificacao">>, "Co_Qualificacao",
        MessageBox::Error, Valores<"uma das que a lista oferece">},
    soQualificacao<"06 10", Todas<semAcaoJudicial, Credito<"08 09 10 11">>>,
    soQualificacao<"10", Todas<semAcaoJudicial, Credito<"12 13">>>,
    soQualificacao<"05 09", Todas<semAcaoJudicial, Credito<"05">>>,
    {"0000070", SemCodigo<"Co_Tipo_Documento">, "Co_Tipo_Documento"},
    {"0000080", SemCodigo<"Co_Tipo_Credito">, "Co_Tipo_Credito"},
    {"0000090", SemCodigo<"Co_Oriundo_Acao_Judicial">, "Co_Oriundo_Acao_Judicial"},
};

bool sextoAlgarismoNove(const Row &row) { return row.text("Nu_ProcAdm_Anterior").mid(5, 1) == u"9"; }

constexpr Regra processoAnterior[] = {
    {"0999999", Todas<Nao<processo>, Alguma<Preenchido<"Co_Natureza_Processo">, Nao<Vazio<"Nu_ProcAdm_Anterior">>>>,
        "In_ProcAdm_Anterior"},
    Encerra(Nao<processo>),
    {"0000100", Vazio<"Nu_ProcAdm_Anterior">, "Nu_ProcAdm_Anterior"},
    {"0000110", ProcessoInvalido<"Nu_ProcAdm_Anterior">, "Nu_ProcAdm_Anterior"},
    {"0000120", Todas<pessoa, SemCodigo<"Co_Natureza_Processo">>, "Co_Natureza_Processo"},
    {"0000115", sextoAlgarismoNove, "Nu_ProcAdm_Anterior"},
    {"0000120", SemCodigo<"Co_Natureza_Processo">, "Co_Natureza_Processo"},
    {"0000135", Todas<compensacao, semAcaoJudicial, Credito<"10 11">, Nao<Natureza<"01">>>, "Co_Natureza_Processo"},
    {"0000130", Todas<pedidoRessarcimento, Nao<Credito<"99">>, Natureza<"01">>, "Co_Natureza_Processo"},
    {"0000130", Todas<Documento<"02 04">, Natureza<"02 03">>, "Co_Natureza_Processo"},
    {"0000130", Todas<empresa, Documento<"02 04">, Natureza<"05">>, "Co_Natureza_Processo"},
};

constexpr auto ipi = Credito<"01 99">;
constexpr auto ipiResidual = Todas<pedidoRessarcimento, Credito<"99">>;

bool inicialAposUltimo(const Row &row) { return Posterior(dataInicial(row), dataDoNumero<"Nu_Ultima_KElta">(row)); }
bool inicialNoTrimestreIPI(const Row &row)
{
    return row.has("In_Ano_Apuracao") && trimestre(row) % 10 > 0 && trimestre(row) > 10 && inicialNoPeriodo(row);
}

constexpr Regra documentoAnterior[] = {
    {"0999999", Todas<Nao<outroDocumento>, Nao<Todas<Vazio<"Nu_KElta_Inicial">, Vazio<"Nu_Ultima_KElta">>>>,
        "In_Outra_KElta"},
    Encerra(Nao<outroDocumento>),
    {"0000140", Vazio<"Nu_KElta_Inicial">, "Nu_KElta_Inicial"},
    {"0000163", NumeroInvalido<"Nu_KElta_Inicial", NumeroDeOutro>, "Nu_KElta_Inicial"},
    {"0000150", NumeroInvalido<"Nu_KElta_Inicial", NumeroErrado>, "Nu_KElta_Inicial"},
    {"0005100", Todas<pessoa, EspecieInicial<"1">>, "Nu_KElta_Inicial"},
    {"0000155", Todas<pessoa, Nao<EspecieInicial<"123">>>, "Nu_KElta_Inicial"},
    {"0000155", Nao<EspecieInicial<"1234">>, "Nu_KElta_Inicial"},
    {"0000160", NumeroDepoisDaCriacao<"Nu_KElta_Inicial">, "Nu_KElta_Inicial"},
    {"0000162", Todas<pessoa, OutroTipoCredito<"Nu_KElta_Inicial">>, "Nu_KElta_Inicial"},
    {"0000162", Todas<empresa, OutroCredito<"Nu_KElta_Inicial">>, "Nu_KElta_Inicial"},
    {"0000197", Todas<ipiResidual, NumeroDesde<"Nu_KElta_Inicial", "01042007">>, "Nu_KElta_Inicial", MessageBox::Error,
        abril2007},
    {"0999999", Todas<pessoa, Nao<Vazio<"Nu_Ultima_KElta">>>, "Nu_Ultima_KElta"},
    {"0000190", Todas<Documento<"02 04">, Nao<ipi>, EspecieInicial<"24">>, "Nu_KElta_Inicial"},
    {"0000195", Todas<pedidoRessarcimento, acaoJudicial, Nao<ipi>, EspecieInicial<"2">>, "Nu_KElta_Inicial"},
    {"0000200", Todas<compensacao, Credito<"10 11">, Nao<EspecieInicial<"15">>>, "Nu_KElta_Inicial"},
    {"0000210", Todas<compensacao, Credito<"12 13 22 23">, Nao<EspecieInicial<"37">>>, "Nu_KElta_Inicial"},
    {"0000195", Todas<ipi, EspecieInicial<"2">>, "Nu_KElta_Inicial"},
    {"0000265", Todas<ipi, inicialNoTrimestreIPI>, "Nu_KElta_Inicial"},
    // Only an IPI credit must tell the last document, too.
    {"0000267", Todas<ipi, semAcaoJudicial, Vazio<"Nu_Ultima_KElta">>, "Nu_Ultima_KElta"},
    Encerra(Vazio<"Nu_Ultima_KElta">),
    {"0000170", NumeroInvalido<"Nu_Ultima_KElta", NumeroErrado>, "Nu_Ultima_KElta"},
    {"0000275", Nao<Especie<"Nu_Ultima_KElta", "1234">>, "Nu_Ultima_KElta"},
    {"0000275", Todas<ipi, Especie<"Nu_Ultima_KElta", "4">>, "Nu_Ultima_KElta"},
    {"0000280", inicialAposUltimo, "Nu_KElta_Inicial"},
    {"0000273", NumeroInvalido<"Nu_Ultima_KElta", NumeroDeOutro>, "Nu_Ultima_KElta"},
    {"0000285", NumeroDepoisDaCriacao<"Nu_Ultima_KElta">, "Nu_Ultima_KElta"},
    {"0000272", OutroTipoCredito<"Nu_Ultima_KElta">, "Nu_Ultima_KElta"},
    {"0000196", Todas<ipiResidual, NumeroDesde<"Nu_Ultima_KElta", "01042007">>, "Nu_Ultima_KElta", MessageBox::Error,
        abril2007},
};

bool acimaDe100(const Row &row) { return row.number("Va_Percentual_Sucedida") > 100; }

constexpr Regra sucessao[] = {
    {"0999999", Todas<Nao<sucedida>, Nao<Todas<Vazio<"Nu_CNPJ_Sucedida">, SemCodigo<"Co_Evento_Sucedida">,
        Vazio<"Da_Evento_Sucedida">, Zerado<"Va_Percentual_Sucedida">>>>, "In_Credito_Sucedida"},
    Encerra(Nao<sucedida>),
    {"0000300", Vazio<"Nu_CNPJ_Sucedida">, "Nu_CNPJ_Sucedida"},
    {"0000310", CnpjInvalido<"Nu_CNPJ_Sucedida">, "Nu_CNPJ_Sucedida"},
    {"0000320", MesmaRaiz<"Nu_CNPJ_Sucedida">, "Nu_CNPJ_Sucedida"},
    {"0000330", SemCodigo<"Co_Evento_Sucedida">, "Co_Evento_Sucedida"},
    {"0000340", Vazio<"Da_Evento_Sucedida">, "Da_Evento_Sucedida"},
    {"0000350", DataInvalida<"Da_Evento_Sucedida">, "Da_Evento_Sucedida"},
    {"0000360", PosteriorACriacao<"Da_Evento_Sucedida">, "Da_Evento_Sucedida"},
    {"0000370", Todas<cisao, Zerado<"Va_Percentual_Sucedida">>, "Va_Percentual_Sucedida"},
    {"0005055", Todas<cisao, acimaDe100>, "Va_Percentual_Sucedida"},
};

bool proprioCpf(const Row &row) { return row.text("Nu_CNPJ_Terceiros") == row.text("Nu_CPF_CNPJ"); }

constexpr Regra terceiros[] = {
    {"0999999", Todas<semAcaoJudicial, Marcado<"In_Credito_Terceiros">>, "In_Credito_Terceiros"},
    {"0999999", Todas<Nao<Marcado<"In_Credito_Terceiros">>, Nao<Vazio<"Nu_CNPJ_Terceiros">>>, "In_Credito_Terceiros"},
    Encerra(Nao<Marcado<"In_Credito_Terceiros">>),
    {"0000380", Vazio<"Nu_CNPJ_Terceiros">, "Nu_CNPJ_Terceiros"},
    {"0000380", Todas<pessoa, CpfCnpjInvalido<"Nu_CNPJ_Terceiros">>, "Nu_CNPJ_Terceiros"},
    {"0000895", Todas<pessoa, proprioCpf>, "Nu_CNPJ_Terceiros"},
    {"0000390", CpfCnpjInvalido<"Nu_CNPJ_Terceiros">, "Nu_CNPJ_Terceiros"},
    {"0000400", Todas<empresa, MesmaRaiz<"Nu_CNPJ_Terceiros">>, "Nu_CNPJ_Terceiros"},
};

constexpr auto situacaoEspecial = Marcado<"In_Situacao_Especial_Titular">;
constexpr auto beneficiarios = Marcado<"In_Outros_Beneficiarios">;

constexpr Regra titular[] = {
    {"0001300", Todas<situacaoEspecial, SemCodigo<"Co_Evento_Titular_Credito">>, "Co_Evento_Titular_Credito"},
    Encerra(situacaoEspecial),
    {"0999999", Preenchido<"Co_Evento_Titular_Credito">, "In_Situacao_Especial_Titular"},
    {"0999999", Todas<Nao<Documento<"02">>, beneficiarios>, "In_Outros_Beneficiarios"},
    {"0999999", Todas<Nao<beneficiarios>, Nao<Vazio<"Da_Alvara_Judicial">>>, "In_Outros_Beneficiarios"},
    Encerra(Nao<beneficiarios>),
    {"0001310", Vazio<"Da_Alvara_Judicial">, "Da_Alvara_Judicial"},
    {"0001320", DataInvalida<"Da_Alvara_Judicial">, "Da_Alvara_Judicial"},
    {"0001325", PosteriorACriacao<"Da_Alvara_Judicial">, "Da_Alvara_Judicial"},
};

bool processoJudicialInvalido(const Row &row)
{
    const QString numero = row.text("Nu_Processo");
    return SoZeros(numero) || (numero.size() != 10 && numero.size() != 15 && numero.size() != 20);
}
bool digitosProcessoJudicial(const Row &row)
{
    const QString numero = row.text("Nu_Processo");
    return numero.size() == 20 && !numero.startsWith(u"00000") && ConfereProcessoJudicial(numero) != ProcessoValido;
}
template <int tamanho> bool ProcessoDeTamanho(const Row &row) { return row.text("Nu_Processo").size() == tamanho; }

// Year of the process of 17 digits that enabled the credit; 0 for a shorter number. The year takes four digits or two.
int anoHabilitacao(const Row &row)
{
    const QString numero = row.text("Nu_Processo_Habilitacao");
    if (numero.size() != 17)
        return 0;
    return numero.mid(11, 2).toInt() > 12 ? numero.mid(11, 4).toInt() : 2000 + numero.mid(13, 2).toInt();
}
// The courts changed to numbers of 20 digits in 2011.
bool habilitadoAntesDe2011(const Row &row) { return anoHabilitacao(row) > 0 && anoHabilitacao(row) < 2011; }
bool habilitadoDesde2011(const Row &row) { return anoHabilitacao(row) >= 2011; }

// The credit is enabled after the judgement became final, in a process that asks for nothing yet.
bool transitoAposHabilitacao(const Row &row)
{
    return anoHabilitacao(row) > 0 && ano<"Da_Transito_Julgado">(row) > anoHabilitacao(row);
}
bool habilitacaoComoAnterior(const Row &row)
{
    return processo(row) && row.text("Nu_ProcAdm_Anterior").right(15) == row.text("Nu_Processo_Habilitacao").right(15);
}

constexpr auto homologacaoAntesDoTransito = DepoisDe<"Da_Transito_Julgado", "Da_Homologacao_Pedido">;

constexpr Regra acao[] = {
    {"0999999", Todas<Nao<Marcado<"In_Julgado">>, Nao<Vazio<"Da_Transito_Julgado">>>, "In_Julgado"},
    {"0000900", Nao<Marcado<"In_Julgado">>, "In_Julgado"},
    {"0000910", Vazio<"Da_Transito_Julgado">, "Da_Transito_Julgado"},
    {"0000920", DataInvalida<"Da_Transito_Julgado">, "Da_Transito_Julgado"},
    {"0000930", PosteriorACriacao<"Da_Transito_Julgado">, "Da_Transito_Julgado"},
    {"0000940", SemCodigo<"Co_Tipo_Acao">, "Co_Tipo_Acao"},
    {"0001037", Vazio<"Nu_Processo_Habilitacao">, "Nu_Processo_Habilitacao"},
    {"0001038", ProcessoInvalido<"Nu_Processo_Habilitacao">, "Nu_Processo_Habilitacao"},
    {"0001039", habilitacaoComoAnterior, "In_ProcAdm_Anterior"},
    {"0001010", Vazio<"Nu_Processo">, "Nu_Processo"},
    {"0001015", processoJudicialInvalido, "Nu_Processo"},
    {"0001050", Todas<habilitadoAntesDe2011, ProcessoDeTamanho<20>>, "Nu_Processo"},
    {"0001060", Todas<habilitadoDesde2011, Nao<ProcessoDeTamanho<20>>>, "Nu_Processo"},
    {"0001015", digitosProcessoJudicial, "Nu_Processo"},
    {"0001020", Vazio<"Nu_Secao">, "Nu_Secao"},
    {"0001025", Zeros<"Nu_Secao">, "Nu_Secao"},
    {"0001030", Vazio<"Nu_Vara">, "Nu_Vara"},
    {"0001035", Zeros<"Nu_Vara">, "Nu_Vara"},
    {"0001000", Todas<Um<"Co_Tipo_Acao", "01">, SemCodigo<"Co_Forma_Compensacao">>, "Co_Forma_Compensacao"},
    {"0000950", Todas<repeticaoIndebito, SemCodigo<"In_Desistencia_Execucao">>, "In_Desistencia_Execucao"},
    {"0000970", Todas<desistencia, Vazio<"Da_Homologacao_Pedido">>, "Da_Homologacao_Pedido"},
    {"0000972", Todas<renuncia, Vazio<"Da_Homologacao_Pedido">>, "Da_Homologacao_Pedido"},
    {"0000960", Todas<repeticaoIndebito, DataInvalida<"Da_Homologacao_Pedido">>, "Da_Homologacao_Pedido"},
    {"0000975", Todas<desistencia, PosteriorACriacao<"Da_Homologacao_Pedido">>, "Da_Homologacao_Pedido"},
    {"0000978", Todas<renuncia, PosteriorACriacao<"Da_Homologacao_Pedido">>, "Da_Homologacao_Pedido"},
    {"0000980", Todas<desistencia, homologacaoAntesDoTransito>, "Da_Homologacao_Pedido"},
    {"0000982", Todas<renuncia, homologacaoAntesDoTransito>, "Da_Homologacao_Pedido"},
    {"0000935", transitoAposHabilitacao, "Da_Transito_Julgado", MessageBox::QuestionYesNo},
};

QString estabelecimento(const Row &row) { return row.text("Nu_CNPJ_Estabelecimento"); }
bool estabelecimentoAlheio(const Row &row)
{
    return sucedida(row) && estabelecimento(row).left(8) != row.text("Nu_CPF_CNPJ").left(8)
        && estabelecimento(row) != row.text("Nu_CNPJ_Sucedida");
}
bool filialDaSucedida(const Row &row)
{
    return estabelecimentoAlheio(row) && estabelecimento(row).left(8) == row.text("Nu_CNPJ_Sucedida").left(8);
}
// The last month with monthly assessment, or that in which the company ceased to be small, lies in the quarter.
template <Coluna c> bool SemMesDoTrimestre(const Row &row)
{
    const int month = int(row.integer(c.nome));
    return month == 0 || (month + 2) / 3 != trimestre(row) % 10;
}

constexpr Regra creditoIPI[] = {
    {"0000410", Vazio<"Nu_CNPJ_Estabelecimento">, "Nu_CNPJ_Estabelecimento"},
    {"0000420", CnpjInvalido<"Nu_CNPJ_Estabelecimento">, "Nu_CNPJ_Estabelecimento"},
    {"0000426", filialDaSucedida, "Nu_CNPJ_Sucedida"},
    {"0000425", estabelecimentoAlheio, "Nu_CNPJ_Estabelecimento"},
    {"0000430", SemCodigo<"In_Trimestre_Apuracao">, "In_Trimestre_Apuracao"},
    {"0000440", SemCodigo<"In_Ano_Apuracao">, "In_Ano_Apuracao"},
    {"0000450", naoEncerrado, "In_Trimestre_Apuracao"},
    {"0000455", aposSucessao, "In_Trimestre_Apuracao"},
    {"0999999", TrimestreAntesDe<19991>, "In_Ano_Apuracao"},
    {"0000460", Nao<Marcado<"In_Optante_Simples">>, "In_Optante_Simples"},
    {"0000470", Nao<Marcado<"In_Litigando">>, "In_Litigando"},
    {"0999999", Todas<Nao<comApuracao>, Nao<Todas<matriz, matrizContribuinte>>,
        Alguma<microempresa, Preenchido<"In_Mes_Apuracao_IPI">>>, "In_Mes_Apuracao_IPI"},
    {"0000480", Todas<comApuracao, microempresa, antesDe20044, SemMesDoTrimestre<"In_Mes_Apuracao_IPI">>,
        "In_Mes_Apuracao_IPI"},
    {"0000485", Todas<comApuracao, microempresa, TrimestreEntre<20044, 20072>,
        SemMesDoTrimestre<"In_Mes_Desenquadramento">>, "In_Mes_Desenquadramento"},
    {"0000482", Todas<comApuracao, microempresa, TrimestreAposDe<20072>>, "In_IPI_MeEPP"},
    {"0999999", Todas<comApuracao, Nao<microempresa>, antesDe20044, Preenchido<"In_Mes_Apuracao_IPI">>,
        "In_Mes_Apuracao_IPI"},
    {"0999999", Todas<comApuracao, Nao<microempresa>, Nao<antesDe20044>, Preenchido<"In_Mes_Desenquadramento">>,
        "In_Mes_Desenquadramento"},
    {"0999999", Todas<comApuracao, Nao<matriz>, matrizContribuinte>, "In_EhMatriz"},
    {"0000488", Todas<comApuracao, Nao<antesDe20044>, SemCodigo<"In_IPI_Dec_Mensal">>, "In_IPI_Dec_Mensal"},
    {"0000491", Todas<comApuracao, TrimestreAposDe<20092>, Um<"In_IPI_Dec_Mensal", "1">>, "In_IPI_Dec_Mensal"},
    {"0000489", Todas<comApuracao, TrimestreEntre<20041, 20043>, Preenchido<"In_IPI_Dec_Quinz">, mensalAteOFim>,
        "In_IPI_Dec_Quinz"},
    {"0000487", Todas<comApuracao, TrimestreEntre<20041, 20043>, SemCodigo<"In_IPI_Dec_Quinz">, Nao<mensalAteOFim>>,
        "In_IPI_Dec_Quinz"},
    {"0000495", Todas<Credito<"99">, matriz, Nao<matrizContribuinte>>, "In_Matriz_IPI"},
    {"0000500", Todas<Credito<"99">, primeiraInformacao>, "In_Outra_KElta", MessageBox::Error, abril2007},
};

// Since 01/04/2007 an IPI credit is first asked for in a ressarcimento request, and only then used.
constexpr auto inicialDesdeAbril = NumeroDesde<"Nu_KElta_Inicial", "01042007">;

constexpr Regra regimeIPI2007[] = {
    {"0000506", Todas<pedidoRessarcimento, Nao<outroDocumento>, processo, TrimestreAposDe<20064>>,
        "In_ProcAdm_Anterior", MessageBox::Error, abril2007},
    {"0000505", Todas<pedidoRessarcimento, outroDocumento, inicialDesdeAbril>, "Nu_KElta_Inicial", MessageBox::Error,
        Valores<"31/03/2007">},
    {"0000508", Todas<compensacao, TrimestreAposDe<20064>, primeiraInformacao>, "In_Outra_KElta", MessageBox::Error,
        abril2007},
    {"0000509", Todas<compensacao, TrimestreAposDe<20064>, processo>, "In_ProcAdm_Anterior", MessageBox::Error,
        abril2007},
    {"0000507", Todas<compensacao, outroDocumento, EspecieInicial<"3">, inicialDesdeAbril>, "Nu_KElta_Inicial",
        MessageBox::Error, Valores<"01/04/2007", "31/03/2007">},
    {"0000510", Todas<compensacao, processo>, SemCampo, MessageBox::Information, abril2007},
    {"0000515", Todas<pedidoRessarcimento, processo>, SemCampo, MessageBox::Information, abril2007},
    {"0000520", Todas<compensacao, primeiraInformacao>, SemCampo, MessageBox::Information, abril2007},
    {"0000525", Todas<pedidoRessarcimento, outroDocumento>, SemCampo, MessageBox::Information, abril2007},
    {"0000530", Todas<compensacao, outroDocumento, Nao<EspecieInicial<"1">>>, SemCampo, MessageBox::Information,
        abril2007},
    {"0000535", Todas<compensacao, outroDocumento, EspecieInicial<"1">, Nao<inicialDesdeAbril>>, SemCampo,
        MessageBox::Information, abril2007},
};

constexpr auto anoInicial = ano<"Da_Inicial">;
constexpr auto anoFinal = ano<"Da_Final">;
constexpr auto exercicio = ano<"In_Exercicio">;
// Both dates in the year so many years before the exercise.
template <int antes> bool PeriodoNoAno(const Row &row)
{
    return anoInicial(row) == exercicio(row) - antes && anoFinal(row) == exercicio(row) - antes;
}
bool terminaEmDezembro(const Row &row) { return row.text("Da_Final").startsWith(u"3112"); }
bool anosDiferentes(const Row &row) { return anoInicial(row) != anoFinal(row); }
bool antesDe1992(const Row &row) { return anoInicial(row) < 1992; }
bool exercicioAposSucessao(const Row &row) { return sucedida(row) && exercicio(row) > ano<"Da_Evento_Sucedida">(row); }
bool foraDoExercicio(const Row &row) { return anoFinal(row) > exercicio(row) || anoFinal(row) < exercicio(row) - 1; }
template <Coluna c> bool ForaDoTrimestre(const Row &row) { return trimestreDaData(row.text(c.nome)) != trimestre(row); }

bool inicialAntesDoFim(const Row &row) { return Posterior(row.text("Da_Final"), dataInicial(row)); }

constexpr Regra formaSaldoNegativo[] = {
    {"0000590", SemCodigo<"Co_Forma_Tributacao">, "Co_Forma_Tributacao"},
    {"0000600", SemCodigo<"Co_Forma_Apuracao">, "Co_Forma_Apuracao"},
};

constexpr Regra periodoSaldoNegativo[] = {
    {"0000610", Todas<anual, Vazio<"In_Exercicio">>, "In_Exercicio"},
    {"0999999", Todas<anual, Preenchido<"In_Trimestre_Apuracao">>, "In_Trimestre_Apuracao"},
    {"0999999", Todas<anual, Nao<Vazio<"In_Ano_Apuracao">>>, "In_Ano_Apuracao"},
    {"0000620", Todas<trimestral, SemCodigo<"In_Trimestre_Apuracao">>, "In_Trimestre_Apuracao"},
    {"0000630", Todas<trimestral, Vazio<"In_Ano_Apuracao">>, "In_Ano_Apuracao"},
    {"0999999", Todas<trimestral, Nao<Vazio<"In_Exercicio">>>, "In_Exercicio"},
    {"0000640", Vazio<"Da_Inicial">, "Da_Inicial"},
    {"0000650", DataInvalida<"Da_Inicial">, "Da_Inicial"},
    {"0000660", Vazio<"Da_Final">, "Da_Final"},
    {"0000670", DataInvalida<"Da_Final">, "Da_Final"},
    {"0000680", PosteriorACriacao<"Da_Final">, "Da_Final"},
    {"0000685", Todas<outroDocumento, inicialAntesDoFim>, "Da_Final"},
    {"0000690", DepoisDe<"Da_Inicial", "Da_Final">, "Da_Final"},
    {"0000695", anosDiferentes, "Da_Inicial"},
    {"0000697", antesDe1992, "Da_Final"},
    {"0000698", Todas<trimestral, ForaDoTrimestre<"Da_Inicial">>, "Da_Inicial"},
    {"0000698", Todas<trimestral, ForaDoTrimestre<"Da_Final">>, "Da_Final"},
    {"0000615", Todas<sucedida, DepoisDe<"Da_Final", "Da_Evento_Sucedida">>, "Da_Final"},
    {"0000701", Todas<anual, exercicioAposSucessao>, "In_Exercicio"},
    {"0000699", Todas<anual, PeriodoNoAno<1>, Nao<terminaEmDezembro>>, "Da_Final"},
    {"0000703", Todas<anual, foraDoExercicio>, "Da_Final"},
};

constexpr Regra confirmacaoSaldoNegativo[] = {
    {"0000702", Todas<anual, Nao<sucedida>, PeriodoNoAno<0>, terminaEmDezembro>, "Da_Inicial",
        MessageBox::QuestionYesNo},
};

QString receita(const Row &row) { return row.text("Co_Receita"); }
bool receitaCompleta(const Row &row) { return receita(row).size() == 4; }
QString mensagemReceita(const Row &row)
{
    return RetornaCampo(u"CB_RECEITA_NAO_COMPENSAVEL"_s, u"Cod_Mensagem"_s, u"Co_Receita = ?"_s, {receita(row)});
}
bool receitaNaoCompensavel(const Row &row) { return mensagemReceita(row).size() == 7; }
bool receitaDesconhecida(const Row &row)
{
    return !ExisteRegistro(u"TRIBUTO"_s, u"substr(Co_Receita, 1, 4) = ?"_s, {receita(row)});
}
bool receitaDeOutroCredito(const Row &row) { return !ExisteReceitaTributo(receita(row)); }
bool receitaSemCompensacao(const Row &row)
{
    return ExisteRegistro(u"TRIBUTO"_s, u"Co_Receita = ? AND In_VSC = '3' AND In_Grupo_Tributo = ?"_s,
                          {receita(row) + u"99"_s, row.text("In_Grupo_Tributo")});
}

// While the payment date is missing, its window is not judged.
QString mensagemDarf(const Row &row)
{
    const QString code = MensagemErroDarfNumerado(row.text("Nu_Darf_Numerado"), row.text("Da_Arrecadacao"));
    return code == u"0000837" && DataInvalida<"Da_Arrecadacao">(row) ? QString() : code;
}
bool darfInvalido(const Row &row) { return !mensagemDarf(row).isEmpty(); }

template <Coluna c> bool EmitidoDepois(const Row &row)
{
    return DarfNumeradoDepoisDe(row.text("Nu_Darf_Numerado"), row.text(c.nome));
}

constexpr int prazoAnos = 5;
bool maisQueOPrazo(const QString &data, const QString &desde)
{
    return ComparaPrazoAnos(data, desde, prazoAnos) == MaisQueOPrazo;
}
bool pagoHaMaisTempo(const Row &row) { return maisQueOPrazo(criacao(row), row.text("Da_Arrecadacao")); }
bool pagoAposInicial(const Row &row) { return Posterior(row.text("Da_Arrecadacao"), dataInicial(row)); }
bool pagoAntesDoPrazoInicial(const Row &row) { return maisQueOPrazo(dataInicial(row), row.text("Da_Arrecadacao")); }
bool inicialApos2010(const Row &row) { return Posterior(dataInicial(row), u"31122010"_s); }

constexpr Regra pagamento[] = {
    {"0000810", SemCodigo<"Co_Tipo_Darf">, "Co_Tipo_Darf"},
    {"0000811", Todas<Nao<darfNumerado>, Vazio<"Co_Receita">>, "Co_Receita"},
    {"0000820", Todas<Nao<darfNumerado>, receitaCompleta, SemCodigo<"In_Grupo_Tributo">>, "In_Grupo_Tributo"},
    {"0000835", Todas<Um<"Co_Tipo_Darf", "03">, Vazio<"In_Exercicio">>, "In_Exercicio"},
    {"0000812", Todas<Nao<darfNumerado>, Um<"Co_Receita", "0190 0246">>, "Co_Receita"},
    {"0000814", Todas<Um<"Co_Tipo_Darf", "03">, Nao<Um<"Co_Receita", "0211">>>, "Co_Receita"},
    Encerra(Nao<darfComData>),
    {"0000823", Todas<darfComReceita, receitaNaoCompensavel>, "Co_Receita", MessageBox::Error, nullptr,
        mensagemReceita},
    {"0000813", Todas<darfComReceita, receitaDesconhecida>, "Co_Receita"},
    {"0000823", Todas<darfComReceita, receitaDeOutroCredito>, "Co_Receita"},
    {"0000817", Todas<darfNumerado, darfInvalido>, "Nu_Darf_Numerado", MessageBox::Error, nullptr, mensagemDarf},
    {"0000821", Todas<darfNumerado, EmitidoDepois<"Da_Criacao_Declaracao">>, "Nu_Darf_Numerado"},
    {"0000822", Vazio<"Da_Arrecadacao">, "Da_Arrecadacao"},
    {"0000824", DataInvalida<"Da_Arrecadacao">, "Da_Arrecadacao"},
    {"0000826", PosteriorACriacao<"Da_Arrecadacao">, "Da_Arrecadacao"},
    {"0261158", Todas<darfNumerado, EmitidoDepois<"Da_Arrecadacao">>, "Da_Arrecadacao"},
    {"0000815", Todas<Um<"Co_Tipo_Darf", "01">, Um<"In_Grupo_Tributo", "07">>, "In_Grupo_Tributo"},
    {"0000816", Todas<Um<"Co_Tipo_Darf", "02">, Nao<Um<"In_Grupo_Tributo", "07">>>, "In_Grupo_Tributo"},
    {"0000834", Todas<compensacao, darfComReceita, receitaSemCompensacao>, "Co_Receita"},
    {"0000827", Todas<pagoHaMaisTempo, Alguma<Documento<"02">, Todas<compensacao, Nao<outroDocumento>>>>,
        "Da_Arrecadacao", MessageBox::QuestionYesNo},
    // The rest is about a payment that another declaration or request claimed in time.
    Encerra(Nao<Todas<compensacao, outroDocumento>>),
    {"0000828", Nao<pagoHaMaisTempo>, "In_Outra_KElta"},
    Encerra(Nao<EspecieInicial<"23">>),
    {"0000831", pagoAposInicial, "Da_Arrecadacao"},
    {"0000832", pagoAntesDoPrazoInicial, "Da_Arrecadacao"},
    {"0000833", Todas<EspecieInicial<"3">, inicialApos2010>, "Da_Arrecadacao"},
    {"0000829", EspecieInicial<"3">, "Da_Arrecadacao", MessageBox::QuestionYesNo},
};

constexpr auto anoApuracao = ano<"In_Ano_Apuracao">;
bool anoAposSucessao(const Row &row) { return sucedida(row) && anoApuracao(row) > ano<"Da_Evento_Sucedida">(row); }
bool inicialAntesDoAno(const Row &row)
{
    return outroDocumento(row) && dataInicial(row).right(4).toInt() < anoApuracao(row);
}

constexpr Regra irrfCooperativas[] = {
    {"0000850", Vazio<"In_Ano_Apuracao">, "In_Ano_Apuracao"},
    {"0000857", anoAposSucessao, "In_Ano_Apuracao"},
    {"0000858", inicialAntesDoAno, "In_Ano_Apuracao"},
};

template <Coluna c> bool TrimestreComecaApos(const Row &row)
{
    return Posterior(u"01"_s + PrimeiroMesTrimestre(row.text("In_Trimestre_Apuracao")) + row.text("In_Ano_Apuracao"),
        row.text(c.nome));
}

constexpr Regra irrfJuros[] = {
    {"0000865", SemCodigo<"Co_Forma_Apuracao">, "Co_Forma_Apuracao"},
    {"0000867", Todas<trimestral, SemCodigo<"In_Trimestre_Apuracao">>, "In_Trimestre_Apuracao"},
    {"0000870", Vazio<"In_Ano_Apuracao">, "In_Ano_Apuracao"},
    {"0000875", Todas<trimestral, TrimestreComecaApos<"Da_Criacao_Declaracao">>, "In_Trimestre_Apuracao"},
    {"0000880", SemCodigo<"Co_Receita">, "Co_Receita"},
    {"0000885", Todas<sucedida, trimestral, TrimestreComecaApos<"Da_Evento_Sucedida">>, "In_Trimestre_Apuracao"},
    {"0000887", Todas<anual, anoAposSucessao>, "In_Ano_Apuracao"},
};

constexpr auto litigando = Nao<Marcado<"In_Nao_Litigando">>;
constexpr auto de2014 = TrimestreAposDe<20134>;     // a quarter of the credit types of the digital bookkeeping

constexpr Regra exportacao[] = {
    soQualificacao<"06 10">,
    {"0006925", SemCodigo<"Co_Forma_Tributacao">, "Co_Forma_Tributacao"},
    {"0006930", Nao<Um<"Co_Forma_Tributacao", "01">>, "Co_Forma_Tributacao"},
    {"0006937", Todas<Nao<pedidoRessarcimento>, SemCodigo<"Co_Periodo_Credito">>, "Co_Periodo_Credito"},
    {"0006938", Todas<porTrimestre, primeiraInformacao>, "In_ProcAdm_Anterior"},
    {"0006942", Todas<porTrimestre, processo, Nao<Natureza<"01">>>, "Co_Natureza_Processo"},
    {"0006915", Todas<porTrimestre, outroDocumento, Nao<EspecieInicial<"1">>>, "Nu_KElta_Inicial"},
    {"0006943", Todas<porMes, processo, Nao<Natureza<"04">>>, "Co_Natureza_Processo"},
    {"0006944", Todas<porMes, Nao<efd>, outroDocumento, Nao<EspecieInicial<"3">>>, "Nu_KElta_Inicial"},
    {"0006940", Vazio<"In_Ano">, "In_Ano"},
    {"0006935", SemCodigo<"In_Trimestre">, "In_Trimestre"},
    {"0006952", Todas<efd, porMes, litigando>, "In_Nao_Litigando"},
    {"0006953", Todas<efd, litigando>, "In_Nao_Litigando"},
    {"0006970", Todas<porMes, Alguma<SemCodigo<"In_Mes">, mesForaDoTrimestre>>, "In_Mes"},
    {"0006936", Todas<Credito<"08">, de2014>, "In_Ano", MessageBox::Error, TrimestreETipo<"18">},
    {"0006939", Todas<Credito<"09">, de2014>, "In_Ano", MessageBox::Error, TrimestreETipo<"19">},
    {"0006975", Todas<porMes, naoEncerrado>, "In_Mes"},
    {"0006945", naoEncerrado, "In_Ano"},
    {"0006950", aposSucessao, "In_Ano"},
    {"0006957", Todas<porTrimestre, inicialNoPeriodo>, "In_Trimestre"},
    {"0006973", Todas<efd, porMes, outroDocumento>, "In_Outra_KElta"},
    {"0006958", Todas<porMes, inicialNoPeriodo>, "In_Trimestre"},
    {"0006972", Todas<porMes, Alguma<Nao<efd>, primeiraInformacao>, deTrimestreAnterior>, SemCampo,
     MessageBox::Information},
};

constexpr Regra condicoesExportacao[] = {
    {"0006955", Nao<Marcado<"In_Exportacao_Periodo">>, "In_Exportacao_Periodo"},
    {"0006956", Todas<Credito<"08">, litigando>, "In_Nao_Litigando"},
    {"0006954", litigando, "In_Nao_Litigando"},
};

constexpr Regra mercadoInterno[] = {
    {"0007910", Todas<compensacao, primeiraInformacao>, "In_Outra_KElta"},
    {"0007925", SemCodigo<"Co_Forma_Tributacao">, "Co_Forma_Tributacao"},
    {"0007930", Nao<Um<"Co_Forma_Tributacao", "01">>, "Co_Forma_Tributacao"},
    {"0007940", Vazio<"In_Ano">, "In_Ano"},
    {"0007935", SemCodigo<"In_Trimestre">, "In_Trimestre"},
    {"0007942", Todas<Nao<mensal>, TrimestreAntesDe<20043>>, "In_Ano"},
    {"0006936", Todas<Credito<"10">, Nao<mensal>, de2014>, "In_Ano", MessageBox::Error, TrimestreETipo<"18">},
    {"0006939", Todas<Credito<"11">, Nao<mensal>, de2014>, "In_Ano", MessageBox::Error, TrimestreETipo<"19">},
    {"0006975", Todas<mensal, naoEncerrado>, "In_Mes"},
    {"0007945", naoEncerrado, "In_Ano"},
    {"0007950", aposSucessao, "In_Ano"},
    {"0007957", inicialNoPeriodo, "In_Trimestre"},
    {"0006956", Todas<Credito<"10">, litigando>, "In_Nao_Litigando"},
    {"0006954", litigando, "In_Nao_Litigando"},
};

constexpr Regra embalagens[] = {
    soQualificacao<"10">,
    {"0008725", SemCodigo<"Co_Forma_Tributacao">, "Co_Forma_Tributacao"},
    {"0008730", Nao<Um<"Co_Forma_Tributacao", "01 02 03">>, "Co_Forma_Tributacao"},
    {"0008740", Vazio<"In_Ano">, "In_Ano"},
    {"0008735", SemCodigo<"In_Trimestre">, "In_Trimestre"},
    {"0008770", Todas<Nao<efd>, Nao<mensal>, TrimestreAntesDe<20052>>, "In_Ano"},
    {"0008771", Todas<Credito<"12">, Nao<mensal>, de2014>, "In_Ano", MessageBox::Error, TrimestreETipo<"22">},
    {"0008772", Todas<Credito<"13">, Nao<mensal>, de2014>, "In_Ano", MessageBox::Error, TrimestreETipo<"23">},
    {"0008745", Todas<mensal, naoEncerrado>, "In_Mes"},
    {"0008745", naoEncerrado, "In_Ano"},
    {"0008750", aposSucessao, "In_Ano"},
    {"0006974", Todas<efd, compensacao, outroDocumento>, "In_Outra_KElta"},
    {"0008755", Todas<Nao<efd>, Nao<Marcado<"In_Pessoa_Juridica_Comercial">>>, "In_Pessoa_Juridica_Comercial"},
    {"0006959", Todas<Credito<"12">, litigando>, "In_Nao_Litigando"},
    {"0006961", Todas<Credito<"13">, litigando>, "In_Nao_Litigando"},
    {"0008757", inicialNoPeriodo, "In_Trimestre"},
    {"0006952", litigando, "In_Nao_Litigando"},
};

constexpr Regra reintegra[] = {
    {"0009200", Vazio<"In_Ano">, "In_Ano"},
    {"0009210", SemCodigo<"In_Trimestre">, "In_Trimestre"},
    {"0009260", litigando, "In_Nao_Litigando"},
    {"0009220", TrimestreAntesDe<20114>, "In_Ano"},
    {"0009230", naoEncerrado, "In_Ano"},
    {"0009240", aposSucessao, "In_Ano"},
    {"0009255", Todas<sucedida, AnteriorA<"Da_Evento_Sucedida", "01122011">>, "Da_Evento_Sucedida"},
    {"0009250", inicialNoPeriodo, "In_Trimestre"},
};

constexpr Regra usoReintegra[] = {
    {"0009280", Todas<compensacao, primeiraInformacao>, "In_Outra_KElta"},
    {"0009285", Todas<compensacao, outroDocumento, Nao<EspecieInicial<"1">>>, "Nu_KElta_Inicial"},
};

constexpr Regra importacaoCancelada[] = {
    {"0009286", Nao<processo>, "In_ProcAdm_Anterior"},
};

constexpr auto decimoTerceiro = Um<"In_Mes_Competencia", "13">;

QString detentor(const Row &row) { return row.text("Nu_CNPJ_CEI_Det_Cred"); }
int competencia(const Row &row)
{
    return int(row.integer("In_Ano_Competencia") * 100 + row.integer("In_Mes_Competencia"));
}
// The thirteenth salary is month 13, which comes after December.
bool competenciaNaoEncerrada(const Row &row) { return competencia(row) >= mesDaData(criacao(row)); }
bool competenciaNoInicial(const Row &row) { return competencia(row) >= mesDaData(dataInicial(row)); }
bool competenciaAposSucessao(const Row &row)
{
    const int evento = mesDaData(row.text("Da_Evento_Sucedida"));
    return sucedida(row) && (decimoTerceiro(row) ? competencia(row) / 100 > evento / 100 : competencia(row) > evento);
}
bool inicialAntesDe(const Row &row) { return Anterior(dataInicial(row), u"05012015"_s); }
bool inicialDepoisDe(const Row &row) { return Posterior(dataInicial(row), u"31032015"_s); }

template <Coluna c> bool CeiInvalido(const Row &row) { return !ValidaCEI(row.text(c.nome)); }
template <Coluna c> bool CeiRepetido(const Row &row)
{
    return !Mensagem_NIT_Repetido(row.text(c.nome), u"NOVA"_s, u"MC"_s).isEmpty();
}
// One CPF in twelve would pass as such a number.
bool nitInvalido(const Row &row) { return !ValidaNIT(detentor(row)) || detentor(row) == row.text("Nu_CPF_CNPJ"); }
bool nitRepetido(const Row &row) { return !Mensagem_NIT_Repetido(detentor(row), u"NOVA"_s, u"DC"_s).isEmpty(); }
bool nitNaoAceito(const Row &row)
{
    return detentor(row).startsWith(u"1092") || ExisteFaixaNIT(detentor(row).left(10));
}

constexpr auto comMatriculaCEI = Todas<Credito<"16">, Nao<cei>, Marcado<"In_Rec_Efetuado_Matricula_CEI">>;

// Reimbursement, retention and social-security contribution belong to a month of payroll.
constexpr Regra creditoDeCompetencia[] = {
    {"0009010", Todas<empresa, Vazio<"Nu_CNPJ_CEI_Det_Cred">>, "Nu_CNPJ_CEI_Det_Cred"},
    {"0009070", Todas<cei, Vazio<"Nu_CNPJ_CEI_Det_Cred">>, "Nu_CNPJ_CEI_Det_Cred"},
    {"0009100", Todas<nit, Vazio<"Nu_CNPJ_CEI_Det_Cred">>, "Nu_CNPJ_CEI_Det_Cred"},
    {"0009020", Todas<empresa, sucedida, CnpjInvalido<"Nu_CNPJ_CEI_Det_Cred">>, "Nu_CNPJ_Sucedida"},
    {"0009020", Todas<empresa, CnpjInvalido<"Nu_CNPJ_CEI_Det_Cred">>, "Nu_CNPJ_CEI_Det_Cred"},
    {"0009080", Todas<cei, CeiInvalido<"Nu_CNPJ_CEI_Det_Cred">>, "Nu_CNPJ_CEI_Det_Cred"},
    {"0009095", Todas<cei, CeiRepetido<"Nu_CNPJ_CEI_Det_Cred">>, "Nu_CNPJ_CEI_Det_Cred"},
    {"0009110", Todas<nit, nitInvalido>, "Nu_CNPJ_CEI_Det_Cred"},
    {"0009116", Todas<nit, nitRepetido>, "Nu_CNPJ_CEI_Det_Cred"},
    {"0009115", Todas<nit, nitNaoAceito>, "Nu_CNPJ_CEI_Det_Cred"},
    {"0009030", SemCodigo<"In_Mes_Competencia">, "In_Mes_Competencia"},
    {"0009030", SemCodigo<"In_Ano_Competencia">, "In_Ano_Competencia"},
    {"0009040", competenciaNaoEncerrada, "In_Mes_Competencia"},
    {"0009050", competenciaAposSucessao, "In_Mes_Competencia"},
    {"0009090", Todas<comMatriculaCEI, Vazio<"Nu_Matricula_CEI">>, "Nu_Matricula_CEI"},
    {"0009080", Todas<comMatriculaCEI, CeiInvalido<"Nu_Matricula_CEI">>, "Nu_Matricula_CEI"},
    {"0009095", Todas<comMatriculaCEI, CeiRepetido<"Nu_Matricula_CEI">>, "Nu_Matricula_CEI"},
};

// A competence that an earlier document informed.
constexpr Regra Critica_Periodo_Previdenciario[] = {
    {"0009051", competenciaNoInicial, "Nu_KElta_Inicial"},
    {"0009052", Todas<EspecieInicial<"3">, inicialAntesDe>, "Nu_KElta_Inicial"},
    {"0009053", Todas<EspecieInicial<"3">, inicialDepoisDe>, "In_Outra_KElta"},
};

constexpr auto grupoEmbalagens = Todas<semAcaoJudicial, Credito<"12 13 22 23">>;
// A request in time keeps the credit; packaging credits are first informed in a declaration.
constexpr auto pedidoInicial = Todas<outroDocumento, Alguma<grupoEmbalagens, EspecieInicial<"124">>>;

bool prescrito(const Row &row) { return maisQueOPrazo(criacao(row), Calcula_Data_Referencia_Credito(row)); }
bool prescritoNoInicial(const Row &row)
{
    return maisQueOPrazo(dataInicial(row), Calcula_Data_Referencia_Credito(row));
}

bool limitaPrazo(const Row &row)
{
    if (!prescrito(row) || primeiraInformacao(row))
        return prescrito(row);
    if (!compensacao(row))
        return !acaoJudicial(row);
    return outroDocumento(row) && (grupoEmbalagens(row) || !pedidoInicial(row));
}
QString mensagemPrazo(const Row &row)
{
    if (acaoJudicial(row))
        return desistencia(row) ? u"0000995"_s : u"0000994"_s;
    return compensacao(row) && outroDocumento(row) && !grupoEmbalagens(row) ? u"0000992"_s : u"0000991"_s;
}

constexpr Regra Critica_Prescricao_Novo_Documento[] = {
    {"0000990", Todas<prescrito, compensacao, pedidoInicial, prescritoNoInicial>, "Da_Criacao_Declaracao"},
    {"0000991", limitaPrazo, "Da_Criacao_Declaracao", MessageBox::InformationYesNo, nullptr, mensagemPrazo},
};

// The lists in the order in which a document meets them.
struct Secao {
    bool (*quando)(const Row &);
    Regras regras;
};

constexpr Regra acaoObrigatoria[] = {{"0000900", Sempre, "Co_Oriundo_Acao_Judicial"}};

constexpr Secao secoes[] = {
    {Sempre, processoAnterior},
    {Sempre, documentoAnterior},
    {empresa, sucessao},
    {Sempre, terceiros},
    {pessoa, titular},
    {SemAcao<"07">, acaoObrigatoria},
    {acaoJudicial, acao},
    {SemAcao<"01 99">, creditoIPI},
    {Todas<SemAcao<"01">, contribuinteIPI>, regimeIPI2007},
    {SemAcao<"02 03">, formaSaldoNegativo},
    {Todas<SemAcao<"02 03">, Alguma<anual, trimestral>>, periodoSaldoNegativo},
    {Todas<SemAcao<"04">, Nao<processo>>, pagamento},
    {SemAcao<"05">, irrfCooperativas},
    {SemAcao<"06">, irrfJuros},
    {SemAcao<"08 09 18 19">, exportacao},
    {SemAcao<"10 11">, mercadoInterno},
    {SemAcao<"12 13 22 23">, embalagens},
    {Todas<SemAcao<"14 15 16">, Nao<processo>>, creditoDeCompetencia},
    {Todas<SemAcao<"14 15 16">, Nao<processo>, outroDocumento>, Critica_Periodo_Previdenciario},
    {SemAcao<"17">, reintegra},
    {SemAcao<"20">, importacaoCancelada},
    {Nao<Todas<SemAcao<"18 19">, Nao<pedidoRessarcimento>>>, Critica_Prescricao_Novo_Documento},
    {SemAcao<"02 03">, confirmacaoSaldoNegativo},
    {SemAcao<"08 09">, condicoesExportacao},
    {SemAcao<"17">, usoReintegra},
};

} // namespace

std::optional<Recusa> Critica_Novo_Documento(const TipoNovoDocumento &documento)
{
    const Regra *refused = RegraQueRecusa(cabecalho, documento);
    if (!documento.cancelamento())
        for (const Secao &secao : secoes)
            if (!refused && secao.quando(documento))
                refused = RegraQueRecusa(secao.regras, documento);
    if (!refused)
        return std::nullopt;
    return Recusa{CodigoDaFalha(*refused, documento, {}), QString::fromLatin1(refused->campo.nome)};
}

QString Calcula_Data_Referencia_Credito(const Row &documento)
{
    if (documento.text("Co_Tipo_Documento") == u"08")
        return {};
    if (acaoJudicial(documento))
        return documento.text(desistencia(documento) ? "Da_Homologacao_Pedido" : "Da_Transito_Julgado");
    if (Credito<"02 03">(documento))
        return documento.text("Da_Final");
    if (Credito<"05">(documento))
        return anoApuracao(documento) == 0 ? QString() : u"3112"_s + documento.text("In_Ano_Apuracao");
    if (Credito<"14 15">(documento))
        return Calcula_Vencimento_Contribuicao(documento.text("In_Mes_Competencia"),
            documento.text("In_Ano_Competencia"));
    if (Credito<"04 06 16 20">(documento) || trimestre(documento) < 10)
        return {};
    return fimDoPeriodo(documento);
}
