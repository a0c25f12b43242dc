#include "cabecalho.h"

#include "arquivo.h"
#include "credito.h"

#include "app/programa.h"
#include "framework/identificadores.h"
#include "framework/mensagens.h"

namespace {

// ---- What depends on the credit type ----

// Columns of the credit row that tell its period.
struct Periodo {
    const char *tipos, *inicio = "", *fim = "", *ano = "", *trimestre = "", *mes = "";
};
constexpr Periodo periodos[] = {
    {.tipos = "01", .ano = "In_Ano_Apuracao", .trimestre = "In_Trimestre_Apuracao", .mes = "In_Mes_Apuracao_IPI"},
    {.tipos = "02 03", .inicio = "Da_Inicial", .fim = "Da_Final"},
    {.tipos = "04", .ano = "In_Exercicio"},
    {.tipos = "05", .ano = "In_Ano_Apuracao"},
    {.tipos = "06", .ano = "In_Ano_Apuracao", .trimestre = "In_Trimestre_Apuracao"},
    {.tipos = "08 09 10 11 12 13 18 19 22 23", .ano = "In_Ano", .trimestre = "In_Trimestre", .mes = "In_Mes"},
    {.tipos = "14 15 16", .ano = "In_Ano_Competencia", .mes = "In_Mes_Competencia"},
    {.tipos = "17", .ano = "In_Ano", .trimestre = "In_Trimestre"},
};
constexpr Periodo periodoAcaoJudicial = {.tipos = "", .inicio = "Da_Periodo_Inicial", .fim = "Da_Periodo_Final"};

// Column of the credit value: in which kinds of document it is asked for, and what a compensation has used of it.
struct Valor {
    const char *tipos, *documentos, *pedido, *utilizado;
};
constexpr Valor valores[] = {
    {"01 06", "01 02 04", "Va_Pedido_ou_Utilizado", "Va_Pedido_ou_Utilizado"},
    {"02 03 04 05 14 15 20", "01 02 04", "Va_Pedido_ou_Utilizado", "Va_Total_Credito_Orig_Utilizado"},
    {"16", "02", "Va_Pedido_ou_Utilizado_PJ", "Va_Total_Credito_Orig_Utilizado"},
    {"08 09 10 11 12 13 17 18 19 22 23", "01", "Va_Pedido_Ressarcimento", "Va_Utilizado"},
};

// ---- The line ----

// The fields that no value is given keep what the dictionary says for them: blanks or zeros.
class Campos {
public:
    Campos()
    {
        for (Query row(u"SELECT Nu_Tamanho, Co_FormatoCol1 FROM DIC_LINHAS WHERE Nu_Ficha = 'H0' "
                       "ORDER BY Nu_Ordem_Layout"_s); row.next();) {
            m_larguras[int(m_texto.size()) + 1] = int(row.integer("Nu_Tamanho"));
            m_texto += QString(row.integer("Nu_Tamanho"), row.text("Co_FormatoCol1") == u"20" ? u'0' : u' ');
        }
    }
    void poe(int posicao, const QString &valor)
    {
        const int largura = m_larguras.value(posicao);
        Q_ASSERT(largura > 0);
        m_texto.replace(posicao - 1, largura, valor.left(largura).leftJustified(largura));
    }
    void poeNumero(int posicao, const QString &valor)
    {
        poe(posicao, valor.trimmed().rightJustified(m_larguras.value(posicao), u'0'));
    }
    void poe(int posicao, Money valor)
    {
        const qint64 centavos = valor.rounded().units() / 100;
        poeNumero(posicao, QString::number(std::abs(centavos)));
        if (centavos < 0)
            m_texto[posicao - 1] = u'-';
    }
    const QString &texto() const { return m_texto; }

private:
    QHash<int, int> m_larguras;
    QString m_texto;
};

// YYYYMMDD five years before the reference date
QString cincoAnosAntes()
{
    const QString data = gDeclaracao.dataReferencia();
    return QString::number(data.mid(4).toInt() - 5) + data.mid(2, 2) + data.left(2);
}

QString codigoPrograma()
{
    const QString &tipo = gDeclaracao.Co_Tipo_Documento, &credito = gDeclaracao.Co_Tipo_Credito;
    if (tipo == u"01")
        return credito == u"17" ? u"1628"_s : u"1617"_s;
    if (tipo == u"02")
        return credito == u"15" || credito == u"16" ? u"1626"_s : u"1618"_s;
    if (tipo == u"03")
        return credito == u"17" ? u"1629"_s : Eh_Kelta_Previdenciaria() ? u"1623"_s : u"1619"_s;
    return tipo == u"04" ? u"1625"_s : tipo == u"08" ? u"1624"_s : u"0000"_s;
}

void Monta_Periodo_Credito(Campos &campos, const LinhaCredito &credito)
{
    if (gDeclaracao.cancelamento())
        return;
    const QString &tipo = gDeclaracao.Co_Tipo_Credito;
    const bool judicial = gDeclaracao.acaoJudicial();
    if (!judicial && Contem("04 14 15 16", tipo) && credito.texto("In_ProcAdm_Anterior") == u"1")
        return;
    // Only IRPF has an exercise year.
    if (!judicial && tipo == u"04" && credito.texto("In_Grupo_Tributo") != u"01")
        return;
    const auto doTipo = std::ranges::find_if(periodos, [&](const Periodo &p) { return Contem(p.tipos, tipo); });
    if (!judicial && doTipo == std::end(periodos))
        return;
    const Periodo &periodo = judicial ? periodoAcaoJudicial : *doTipo;
    campos.poeNumero(616, credito.texto(periodo.inicio));
    campos.poeNumero(624, credito.texto(periodo.fim));
    campos.poeNumero(632, credito.texto(periodo.ano));
    campos.poeNumero(636, credito.texto(periodo.trimestre));
    campos.poeNumero(638, credito.texto(periodo.mes));
}

// Year and quarter or month of a company's credit, as one character: months from October on are letters.
void montaAnoPessoaJuridica(Campos &campos, const LinhaCredito &credito, const QString &programa)
{
    const QString &tipo = gDeclaracao.Co_Tipo_Credito;
    const bool ipi = tipo == u"01", mensal = Contem("08 09 10 11 12 13", tipo);
    if (!ipi && !mensal && !Contem("17 18 19 22 23", tipo))
        return;
    campos.poeNumero(353, credito.texto(ipi ? "In_Ano_Apuracao" : "In_Ano"));
    QString codigo = credito.texto(ipi ? "In_Trimestre_Apuracao" : "In_Trimestre");
    if (mensal && programa == u"1619") {
        if (const int mes = credito.texto("In_Mes").toInt(); mes > 0)
            codigo = QString::number(mes, 16).toUpper();
    } else if (mensal && programa != u"1617") {
        return;
    }
    campos.poeNumero(357, codigo);
}

void Monta_Valor_Credito(Campos &campos, const LinhaCredito &credito)
{
    const QString &tipo = gDeclaracao.Co_Tipo_Credito, &documento = gDeclaracao.Co_Tipo_Documento;
    if (documento == u"08")
        return;
    QByteArray coluna;
    if (gDeclaracao.acaoJudicial())
        coluna = "Va_Pedido_ou_Utilizado";
    else if (tipo == u"01" && gDeclaracao.In_IPI_Residual != "0")
        coluna = "Va_Resid_Pedido_Ressarcimento_Residual";
    else if (tipo == u"16" && documento == u"02" && gDeclaracao.Co_Tipo_Contribuinte == "02")
        coluna = "Va_Pedido_Restituicao_PF";
    else
        for (const Valor &valor : valores)
            if (Contem(valor.tipos, tipo))
                coluna = documento == u"03" ? valor.utilizado : Contem(valor.documentos, documento) ? valor.pedido : "";
    campos.poe(376, credito.valor(coluna));
}

// The payment that the credit comes from: of a person's DARFs the largest of the last five years, else the only one.
void Monta_DARF_Maior_Total(Campos &campos, const LinhaCredito &credito)
{
    const QString tipo = credito.texto("Co_Tipo_Darf");
    if (tipo == u"04" && !gDeclaracao.cancelamento())
        campos.poe(590, credito.texto("Nu_Darf_Numerado"));
    const bool pessoa = tipo == u"03";
    const QString tabela = u"PAGAMENTO_INDEVIDO_DARF"_s
        + (tipo == u"02" ? u"_SIMPLES"_s : pessoa ? u"_IRPF"_s : tipo == u"04" ? u"_NUMERADO"_s : QString());
    const qint64 id = gDeclaracao.Id_Declaracao;
    if (!pessoa && ExisteRegistro(tabela, u"Id_Declaracao = ?"_s, {id}, true))
        return;
    Query darf(u"SELECT * FROM %1 WHERE Id_Declaracao = ? AND Da_Arrecadacao_Inv >= ? "
               "ORDER BY Va_Total DESC, Da_Arrecadacao_Inv, %2Va_Principal DESC, Va_Multa DESC"_s
                   .arg(tabela, pessoa ? u"Da_Vencimento_Inv, "_s : QString()),
               {id, pessoa ? cincoAnosAntes() : u""_s});
    if (!darf.next())
        return;
    campos.poe(362, darf.text("Nu_CPF_CNPJ_Pagamento"));
    campos.poe(303, darf.text("Co_Receita"));
    campos.poe(307, darf.text("Da_Arrecadacao"));
    campos.poe(315, darf.text("Da_Periodo_Apuracao"));
    if (darf.has("Da_Vencimento"))
        campos.poe(323, darf.text("Da_Vencimento"));
    campos.poe(331, darf.money("Va_Total"));
}

void Monta_GPS_Maior_Total(Campos &campos)
{
    Query gps(u"SELECT * FROM CONTRIB_PREV_GPS "
              "WHERE Id_Declaracao = ? AND substr(In_Competencia, 3) || substr(In_Competencia, 1, 2) >= ? "
              "ORDER BY Va_Total_GPS DESC, Da_Arrecadacao_Inv, Va_INSS DESC, Va_ATM_Multa_Juros DESC"_s,
              {gDeclaracao.Id_Declaracao, cincoAnosAntes().left(6)});
    if (!gps.next())
        return;
    campos.poe(457, gps.text("Co_Pagamento"));
    campos.poe(461, gps.text("Da_Arrecadacao"));
    campos.poe(469, gps.text("In_Competencia"));
    campos.poe(475, gps.text("Nu_CNPJ_Identificador"));
    campos.poe(489, gps.money("Va_Total_GPS"));
}

void montaCreditoPrevidenciario(Campos &campos, const LinhaCredito &credito)
{
    campos.poe(410, credito.texto("Nu_CNPJ_CEI_Det_Cred"));
    if (gDeclaracao.Co_Tipo_Credito != "16" || !credito.existe())
        return;
    campos.poe(424, credito.texto("Nu_Matricula_CEI"));
    campos.poe(436, credito.texto("Nu_CPF_Empregado"));
    // Who has passed "Empregado Doméstico" on the way to his category leaves the question's column empty.
    const QString domestico = credito.texto("In_Empregador_Domestico");
    campos.poe(581, domestico.isEmpty() ? u"2"_s : domestico);
    if (const QString beneficio = credito.texto("Nu_Beneficio_Segurado"); !beneficio.isEmpty())
        campos.poe(447, beneficio);
    Monta_GPS_Maior_Total(campos);
}

const QString principal = u"iif(In_Grupo_Tributo IN ('13', '14'), Va_Principal_Compensado, Va_Principal_Debito)"_s;
const QString ordemDebitos =
    u"In_Grupo_Tributo, Nu_Imovel, Nu_CNPJ, Co_Receita, In_Ano_Apuracao, In_Trimestre_Apuracao, "
    "In_Mes_Apuracao, In_Dia_Apuracao, rowid"_s;

void Monta_Debitos_Compensacao(Campos &campos)
{
    const QVariant menor = gBancoDados.value(u"SELECT min(%1) FROM DEBITO WHERE Id_Declaracao = ?"_s.arg(principal),
                                             {gDeclaracao.Id_Declaracao});
    const qint64 centavos = Money::fromDouble(menor.toDouble()).rounded().units() / 100;
    if (!menor.isNull() && centavos < 1000'00)
        campos.poeNumero(358, QString::number(std::max<qint64>(centavos / 100, 1)));
    // The last debit with one of these revenue codes decides.
    const QString inversa = QString(ordemDebitos).replace(u","_s, u" DESC,"_s) + u" DESC"_s;
    const QString indicador = gBancoDados.value(
        u"SELECT CASE WHEN Co_Receita IN ('211002', '260502') "
         "OR substr(Co_Receita, 1, 4) IN ('2362', '2319', '5993', '2469', '2484') THEN '1' "
         "WHEN substr(Co_Receita, 1, 4) IN ('0190', '0246') THEN '2' END AS indicador FROM DEBITO "
         "WHERE Id_Declaracao = ? AND indicador IS NOT NULL ORDER BY %1 LIMIT 1"_s.arg(inversa),
        {gDeclaracao.Id_Declaracao}).toString();
    if (!indicador.isEmpty())
        campos.poe(361, indicador);
}

// The succeeded company with the largest debits. Another takes its place with a single debit above the sum so far.
QString Monta_CNPJ_Sucedida()
{
    QString cnpj;
    Money soma, maior;
    bool primeiro = true;
    for (Query row(u"SELECT Nu_CNPJ, %1 AS principal FROM DEBITO WHERE Id_Declaracao = ? AND In_Debito_Sucedida "
                   "ORDER BY %2"_s.arg(principal, ordemDebitos), {gDeclaracao.Id_Declaracao}); row.next();) {
        const QString atual = row.text("Nu_CNPJ");
        if (std::exchange(primeiro, false))
            cnpj = atual;
        soma = atual == cnpj ? soma + row.money("principal") : row.money("principal");
        if (soma > maior) {
            cnpj = atual;
            maior = soma;
        }
    }
    return cnpj;
}

void montaEventosEspeciais(Campos &campos)
{
    QString sucedida = u""_s;       // not Null, which equals nothing
    if (gDeclaracao.declaracaoCompensacao() && gDeclaracao.retificadora()) {
        sucedida = Monta_CNPJ_Sucedida();
        campos.poe(527, sucedida);
    }
    Query evento(u"SELECT * FROM DADOS_EVENTOS_ESPECIAIS WHERE Id_Declaracao = ? AND Co_Condicao_Declarante = '01' "
                 "AND ? IN ('', substr(Nu_CNPJ_Sucedida, 1, 8)) ORDER BY rowid DESC"_s,
                 {gDeclaracao.Id_Declaracao, sucedida.left(8)});
    if (!evento.next())
        return;
    campos.poe(503, evento.text("Co_Tipo_Evento"));
    campos.poe(505, evento.text("Da_Evento"));
    campos.poe(513, evento.text("Nu_CNPJ_Sucessora"));
    campos.poe(527, evento.text("Nu_CNPJ_Sucedida"));
}

// Days from the end of the five years in which the credit could be used to the date of the first document that uses it.
void Monta_Dias_Prescricao(Campos &campos, const LinhaCredito &credito)
{
    QString inicio = RetornaCampo(u"DECLARACAO"_s, u"TI_DATA_PRESCRICAO"_s, u"Id_Declaracao = ?"_s,
                                  {gDeclaracao.Id_Declaracao});
    if (inicio.startsWith(u"2902"))
        inicio.replace(0, 2, u"28"_s);
    const QString inicial = credito.texto("Nu_KElta_Inicial");
    const bool primeiro = credito.texto("In_ProcAdm_Anterior") != u"1" && credito.texto("In_Outra_KElta") == u"1"
        && Contem("1 2 4", inicial.mid(17, 1));
    const QDate limite = QDate::fromString(inicio, u"ddMMyyyy"_s).addYears(5);
    const QDate referencia = QDate::fromString(primeiro ? DataNumeroDocumento(inicial) : gDeclaracao.dataReferencia(),
                                               u"ddMMyyyy"_s);
    if (limite.isValid() && referencia > limite)
        campos.poeNumero(640, QString::number(limite.daysTo(referencia)));
}

} // namespace

bool Eh_Kelta_Previdenciaria()
{
    const QString &tipo = gDeclaracao.Co_Tipo_Credito;
    if (tipo == u"04")
        return ExisteRegistro(u"DEBITO"_s, u"Id_Declaracao = ? AND In_Grupo_Tributo = '22'"_s,
                              {gDeclaracao.Id_Declaracao});
    return Contem("14 15 16", tipo);
}

QString TipoDocumentoDoPrograma(const QString &codigoPrograma)
{
    static const QHash<QString, QString> tipos = {
        {u"1617"_s, u"01"_s}, {u"1628"_s, u"01"_s}, {u"1618"_s, u"02"_s}, {u"1626"_s, u"02"_s}, {u"1619"_s, u"03"_s},
        {u"1623"_s, u"03"_s}, {u"1629"_s, u"03"_s}, {u"1625"_s, u"04"_s}, {u"1624"_s, u"08"_s}};
    return tipos.value(codigoPrograma);
}

void GravarHeader(ArquivoEntrega &arquivo)
{
    const LinhaCredito credito;
    const QString &tipo = gDeclaracao.Co_Tipo_Credito;
    const bool judicial = gDeclaracao.acaoJudicial(), juridica = gDeclaracao.pessoaJuridica();
    const bool cancelamento = gDeclaracao.cancelamento();
    const QString programa = codigoPrograma();
    Query declaracao(u"SELECT * FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
    if (!declaracao.next())
        throw FalhaGravacao(u"O documento não existe mais."_s);

    Campos campos;
    campos.poe(1, u"ZUNKELTA"_s);
    campos.poe(13, gDeclaracao.Da_Transmissao_Declaracao.texto().right(4));
    campos.poe(17, programa);
    campos.poe(21, gDeclaracao.In_Retificadora);
    campos.poe(22, gDeclaracao.Nu_CPF_CNPJ);
    if (juridica || Contem("02 03", gDeclaracao.Co_Tipo_Contribuinte))
        campos.poe(36, juridica ? u"2"_s : u"1"_s);
    campos.poe(37, gVersaoPrograma);
    campos.poe(40, gDeclaracao.No_Nome_Empresarial);
    campos.poe(102, QString::fromLatin1(arquivo.hashAcumulado()));
    campos.poe(112, u"1"_s);
    if (juridica)
        if (Query responsavel(u"SELECT Nu_CPF_Representante FROM RESPONSAVEL_PJ WHERE Id_Declaracao = ?"_s,
                              {gDeclaracao.Id_Declaracao}); responsavel.next())
            campos.poeNumero(113, responsavel.text("Nu_CPF_Representante"));
    campos.poe(124, gDeclaracao.Da_Transmissao_Declaracao);
    campos.poe(132, tipo);
    campos.poe(134, gDeclaracao.Co_Oriundo_Acao_Judicial);
    campos.poe(136, gDeclaracao.Da_Criacao_Declaracao);
    campos.poe(144, gDeclaracao.Nu_Sequencial);
    campos.poe(147, credito.texto("Nu_CNPJ_Sucedida"));
    campos.poe(155, gDeclaracao.Nu_KELTA_Retificado);
    campos.poe(221, RetornaCpfCnpjBeneficiarios());
    campos.poe(230, credito.texto("Nu_KElta_Inicial"));

    // The lawsuit
    campos.poe(179, credito.texto("Nu_Processo_Habilitacao"));
    campos.poe(211, credito.texto("Co_Tipo_Acao"));
    campos.poe(213, credito.texto("Da_Transito_Julgado"));
    campos.poe(390, credito.texto("Nu_Processo"));
    const QString desistencia = credito.texto("In_Desistencia_Execucao");
    const QString homologacao = credito.texto("Da_Homologacao_Pedido");
    campos.poe(607, cancelamento || desistencia.isEmpty() ? u"0"_s : desistencia);
    if (!cancelamento && !homologacao.isEmpty())
        campos.poe(608, homologacao);

    // The credit's other holder and an earlier process
    const QString terceiro = credito.texto("Nu_CNPJ_Terceiros");
    campos.poe(271, terceiro);
    campos.poe(285, terceiro.size() == 11 ? u"1"_s : terceiro.size() == 14 ? u"2"_s : u"0"_s);
    campos.poe(286, credito.texto("Nu_ProcAdm_Anterior"));

    campos.poe(346, declaracao.text("Nu_Banco_Titular"));
    campos.poe(349, declaracao.text("Nu_Agencia_Titular"));
    if (juridica) {
        campos.poe(257, RetornaCnpjDeclarante(false));
        montaAnoPessoaJuridica(campos, credito, programa);
    }
    if (!judicial) {
        if (tipo == u"01") {
            campos.poe(345, gDeclaracao.In_IPI_Residual);
            const bool outros = ExisteRegistro(u"IPI_RESSARCIMENTO_TRANSMITIDOS_PA_CORRENTE"_s, u"Id_Declaracao = ?"_s,
                                               {gDeclaracao.Id_Declaracao});
            campos.poe(580, credito.texto("In_Matriz_IPI") != u"1" ? u"0"_s : outros ? u"2"_s : u"1"_s);
        } else if (tipo == u"04") {
            Monta_DARF_Maior_Total(campos, credito);
        } else if (Contem("08 09 10 11 12 13", tipo) && credito.existe()) {
            campos.poe(579, credito.texto("In_Obrigada_Trimestre_EFD"));
            campos.poe(254, credito.texto("In_Obrigada_EFD"));
        } else if (Contem("14 15 16", tipo)) {
            montaCreditoPrevidenciario(campos, credito);
        }
    }
    if (gDeclaracao.declaracaoCompensacao())
        Monta_Debitos_Compensacao(campos);
    if (gDeclaracao.declaracaoCompensacao() || cancelamento)
        montaEventosEspeciais(campos);
    Monta_Periodo_Credito(campos, credito);
    if (gDeclaracao.acaoJudicial() && !cancelamento)
        Monta_Dias_Prescricao(campos, credito);
    Monta_Valor_Credito(campos, credito);
    campos.poe(582, gDeclaracao.Nu_Perfil);
    campos.poeNumero(587, RetornaCampo(u"HEADER"_s, u"VersaoTabelasZunkElta"_s));

    QByteArray linha(campos.texto().size(), ' ');
    for (qsizetype i = 0; i < linha.size(); ++i)
        if ((linha[i] = CaracterEntrega(campos.texto()[i])) == 0)
            throw FalhaGravacao(TextoMensagem(u"0991017"_s));
    arquivo.gravaCabecalho(linha);
}
