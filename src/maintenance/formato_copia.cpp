#include "formato_copia.h"

#include "framework/mensagens.h"
#include "platform/system/Crc32.h"
#include "platform/system/Windows1252.h"

#include <charconv>

namespace {

// The tables as versions 6.8 and 6.9 number them. By these numbers the files that users have are read: a new table goes
// last, wherever its ficha stands.
constexpr const char *tabelas[] = {
    "DECLARACAO", "DADOS_BANCARIOS", "RESPONSAVEL_PJ", "REPRESENTANTE_PF", "INF_CRED_IPI_RESSARCIMENTO",
    "IPI_QUADRO_DEMONSTRATIVO_ENTRADAS", "IPI_LIVRO_ENTRADAS", "IPI_QUADRO_DEMONSTRATIVO_SAIDAS", "IPI_LIVRO_SAIDAS",
    "IPI_NF_ENTRADA_AQUISICAO", "IPI_RESSARCIMENTO_CP_PERIODO", "IPI_NF_EXTEMPORANEOS", "IPI_RESSARCIMENTO_CREDITOS",
    "IPI_NF_SAIDA_EXP_DIRETA", "IPI_RESSARCIMENTO_TRANSMITIDOS_PA_CORRENTE", "IPI_EXPORTACOES_DIRETAS",
    "IPI_NF_VENDA_EXPORTADORA", "IPI_NF_SAIDA_TRANSF_CREDITO", "IPI_LIVRO_APOS_RESSARCIMENTO",
    "IPI_QUADRO_DEMONSTRATIVO_AJUSTE_SALDOS_RAIPI", "IPI_RESSARCIMENTO_CP_APOS_PERIODO",
    "IPI_RESSARCIMENTO_APOS_PERIODO", "IPI_CP_MATRIZ", "INF_CRED_PAGAMENTO_INDEVIDO_OU_MAIOR",
    "PAGAMENTO_INDEVIDO_DARF", "PAGAMENTO_INDEVIDO_DARF_SIMPLES", "PAGAMENTO_INDEVIDO_DARF_IRPF",
    "PAGAMENTO_INDEVIDO_DARF_NUMERADO", "INF_CRED_SALDO_NEGATIVO_IRPJ_CSLL", "SALDO_NEGATIVO_IRRF",
    "SALDO_NEGATIVO_PAGAMENTOS", "SALDO_NEGATIVO_ESTIMATIVAS_PERIODOS_ANTERIORES",
    "SALDO_NEGATIVO_ESTIMATIVAS_PARCELADAS", "SALDO_NEGATIVO_ESTIMATIVAS_OUTROS_TRIBUTOS",
    "INF_CRED_IRRF_JUROS_COOPERATIVAS", "IRRF_DEMONSTRATIVO_JUROS_COOPERATIVAS", "INF_CRED_ACAO_JUDICIAL",
    "ACAO_JUDICIAL_SALDO_NEGATIVO", "DEBITO", "INF_CRED_PISPASEP_COFINS_NAOCUMULATIVO_EXPORTACAO",
    "PISPASEP_COFINS_DET_NAOCUMULATIVO_EXPORTACAO", "PISPASEP_COFINS_DEDUCOES_NAOCUMULATIVO_EXPORTACAO",
    "PISPASEP_COFINS_COMPENSA_NAOCUMULATIVO_EXPORTACAO", "INF_CRED_PISPASEP_COFINS_NAOCUMULATIVOMERC_INTERNO",
    "PISPASEP_COFINS_DET_NAOCUMULATIVO_MERC_INTERNO", "PISPASEPCOFINS_DEDUCOES_NAOCUMULATIVO_MERC_INTERNO",
    "PISPASEPCOFINS_COMPENSA_NAOCUMULATIVO_MERC_INTERNO", "INF_CRED_PISPASEP_COFINS_EMBALAGENS",
    "PISPASEP_COFINS_DET_EMBALAGENS", "PISPASEP_COFINS_AQUISICOES_EMBALAGENS_DIREITO_CRED",
    "PISPASEP_COFINS_COMPENSACOES_EMBALAGENS", "INF_CRED_REEMBOLSO_SALARIO_FAMILIA_MATERNIDADE",
    "REEMBOLSO_DET_SALARIO_FAMILIA_MATERNIDADE", "REEMBOLSO_SALARIO_FAMILIA", "REEMBOLSO_FILHOS_EQUIPARADOS",
    "REEMBOLSO_SALARIO_MATERNIDADE", "REEMBOLSO_COMPENSACOES", "INF_CRED_RETENCAO", "CRED_RETENCAO_DET",
    "CRED_RETENCAO_CONTRIB_RET_FONTE", "CRED_RETENCAO_COMPENSACOES", "INF_CRED_CONTRIBUICAO_PREVIDENCIARIA",
    "CONTRIB_PREV_GPS", "CONTRIB_PREV_CONTRIBUICOES_DESCONTADAS", "CONTRIB_PREV_COMPENSACOES",
    "PISPASEP_COFINS_EFD_ZUN_EXPORTACAO", "PISPASEP_COFINS_EFD_KELTA_EXPORTACAO",
    "PISPASEP_COFINS_EFD_ZUN_MERC_INTERNO", "DADOS_EVENTOS_ESPECIAIS", "INF_CRED_REINTEGRA", "REINTEGRA_BENS_EXP",
    "REINTEGRA_EXP_DIRETA_NF", "REINTEGRA_EXP_DIRETA_DE", "REINTEGRA_EXP_DIRETA_DSE", "REINTEGRA_EXP_DIRETA_DUE",
    "REINTEGRA_VENDA_EXP_NF", "REINTEGRA_VENDA_EXP_ECE", "REINTEGRA_VENDA_EXP_DSECE", "REINTEGRA_VENDA_EXP_DUECE",
    "INF_CRED_DI_CANCEL_RETIF", "SALDO_NEGATIVO_COMPENSACAO_RENDA_VARIAVEL",
    "INF_CRED_PISPASEP_COFINS_EXPORTACAO_EXCETO_EMBALAGENS", "PISPASEP_COFINS_CONSOLIDACAO_CREDITOS_EXCETO_EMBALAGENS",
    "PISPASEP_COFINS_CREDITO_APURADO_EXCETO_EMBALAGENS", "PISPASEP_COFINS_DET_BASE_LEGAL_CREDITOS_EXCETO_EMBALAGENS",
    "PISPASEP_COFINS_DEDUCOES_CREDITOS_EXCETO_EMBALAGENS", "PISPASEP_COFINS_COMPENSACOES_CREDITOS_EXCETO_EMBALAGENS",
    "PISPASEP_COFINS_DEMONS_SALDO_CREDITO_EXCETO_EMBALAGENS", "INF_CRED_PISPASEP_COFINS_NAOCUMULATIVO_EMBALAGENS",
    "PISPASEP_COFINS_CONSOLIDACAO_CREDITOS_EMBALAGENS", "PISPASEP_COFINS_CREDITO_APURADO_EMBALAGENS",
    "PISPASEP_COFINS_DET_BASE_LEGAL_CREDITOS_EMBALAGENS", "PISPASEP_COFINS_DEDUCOES_CREDITOS_EMBALAGENS",
    "PISPASEP_COFINS_COMPENSACOES_CREDITOS_EMBALAGENS", "PISPASEP_COFINS_DEMONS_SALDO_CREDITO_EMBALAGENS",
    "TRIBUTO"};

// A whole number in so many places, filled with zeros. A minus sign takes the first of them.
void escreveNumero(QByteArray &texto, qint64 numero, int largura)
{
    texto.append(largura, '0');
    char *const end = texto.data() + texto.size(), *const first = end - largura, *digit = end;
    for (quint64 rest = numero < 0 ? -quint64(numero) : numero; rest > 0; rest /= 10) {
        if (digit == first)
            throw FalhaCopia(u"O número %1 é grande demais para a cópia de segurança."_s.arg(numero));
        *--digit = char('0' + rest % 10);
    }
    if (numero < 0)
        *first = '-';
}

qint64 leNumero(QByteArrayView texto)
{
    qint64 number = 0;
    const auto [end, error] = std::from_chars(texto.begin(), texto.end(), number);
    if (error != std::errc() || end != texto.end())
        throw FalhaCopia(u"\"%1\" não é um número."_s.arg(QString::fromLatin1(texto)));
    return number;
}

// An amount, written in hundredths or ten-thousandths. One far beyond all fields would come back as another.
double leValor(QByteArrayView texto, int partes)
{
    constexpr qint64 demais = 90'000'000'000'000;
    const qint64 numero = leNumero(texto);
    if (std::abs(numero / partes) >= demais)
        throw FalhaCopia(u"O valor \"%1\" é grande demais."_s.arg(QString::fromLatin1(texto)));
    return Money::fromUnits(numero * (10000 / partes)).toDouble();
}

void escreveTexto(QByteArray &linha, const QString &texto, const Column &coluna)
{
    bool accepted;
    const QByteArray bytes = ToWindows1252(texto, &accepted);
    accepted = accepted && std::none_of(bytes.begin(), bytes.end(), [](char c) { return uchar(c) < 32; });
    if (!accepted || bytes.size() > coluna.size)
        throw FalhaCopia(u"O texto \"%1\" (%2) %3. Corrija-o no documento e grave a cópia de novo."_s
            .arg(texto.simplified(), QString::fromLatin1(coluna.name),
                 accepted ? u"é longo demais"_s : u"contém um caracter que a cópia de segurança não aceita"_s));
    linha.append(bytes).append(coluna.size - bytes.size(), ' ');
}

} // namespace

FalhaCopia FalhaDeArquivo(int erro, const QString &descricao)
{
    switch (erro) {
    case DiscoCheio: return FalhaCopia(TextoMensagem(u"0801230"_s), erro);
    case SemAcesso: return FalhaCopia(TextoMensagem(u"0801110"_s), erro);
    default: return FalhaCopia(descricao, erro);
    }
}

int VersaoCopia(const QString &versao)
{
    const int numero = versao.right(3).toInt();
    const bool aceita = numero >= 600 && numero <= 690 && numero % 10 == 0
        && versao == u"ZUNKELTA%1%2"_s.arg(numero / 10).arg(numero);
    return aceita ? numero : 0;
}

QStringList ListaTabelasCopia(int versao)
{
    QStringList lista;
    for (const char *tabela : tabelas)
        lista.append(QString::fromLatin1(tabela));
    if (versao == 670) {
        lista.move(82, 80);
        lista.move(83, 82);
    } else if (versao < 670) {      // the single export declaration came with 6.7
        lista.removeIf([](const QString &tabela) { return tabela.endsWith(u"_DUE") || tabela.endsWith(u"_DUECE"); });
    }
    return lista;
}

int LarguraCopia(const Column &coluna)
{
    switch (coluna.kind) {
    case Column::Boolean: return 1;
    case Column::Integer: return 10;
    case Column::Currency: return 17;
    case Column::Double: return 18;
    case Column::Text: break;
    }
    return coluna.size;
}

void EscreveLinhaCopia(QByteArray &texto, int codigo, const QList<Column> &colunas, const Query &linha)
{
    escreveNumero(texto, codigo, 3);
    for (int i = 0; i < colunas.size(); ++i) {
        const Column &coluna = colunas[i];
        const QVariant valor = linha.value(i);
        if (coluna.kind == Column::Text) {
            escreveTexto(texto, valor.toString(), coluna);
            continue;
        }
        const Money dinheiro = Money::fromDouble(valor.toDouble());
        const qint64 numero = coluna.kind == Column::Currency ? dinheiro.rounded().units() / 100
            : coluna.kind == Column::Double ? dinheiro.units() : valor.toLongLong();
        escreveNumero(texto, numero, LarguraCopia(coluna));
        // Zeros alone stand for Null where a column may be that.
        if (numero == 0 && !valor.isNull() && !coluna.initial.isValid() && coluna.kind != Column::Boolean)
            texto[texto.size() - LarguraCopia(coluna)] = '-';
    }
    texto.append("\r\n");
}

QVariant LeColunaCopia(QByteArrayView texto, const Column &coluna)
{
    switch (coluna.kind) {
    case Column::Boolean: return texto == "1" ? 1 : 0;
    case Column::Integer: return leNumero(texto);
    case Column::Currency: return leValor(texto, 100);
    case Column::Double: return leValor(texto, 10000);
    case Column::Text: break;
    }
    while (texto.endsWith(' '))
        texto.chop(1);
    return FromWindows1252(texto);
}

LeitorCopia::LeitorCopia(const QString &arquivo) : m_arquivo(arquivo), m_espaco(0x10000, '\0')
{
    if (!m_arquivo.open(QIODevice::ReadOnly))
        throw FalhaDeArquivo(SemAcesso, m_arquivo.errorString());
}

bool LeitorCopia::proxima()
{
    if (m_fim || m_arquivo.atEnd())
        return false;
    const qint64 size = m_arquivo.readLine(m_espaco.data(), m_espaco.size());
    if (size <= 0)      // the drive does not give it
        return m_bom = false;
    m_linha = m_espaco.left(size);
    while (m_linha.endsWith('\n') || m_linha.endsWith('\r'))
        m_linha.chop(1);
    if (const qsizetype end = m_linha.indexOf('\x1a'); end >= 0) {
        m_linha.truncate(end);
        m_fim = true;
    }
    m_bom = m_bom && m_linha.size() >= 2;
    if (m_linha.startsWith("000")) {
        bool number = false;
        m_gravado = m_linha.mid(PosicaoCrcCopia).trimmed().toInt(&number);
        m_bom = m_bom && number && m_linha.size() == PosicaoCrcCopia + LarguraCrcCopia;
        m_linha.replace(PosicaoCrcCopia, LarguraCrcCopia, QByteArray(LarguraCrcCopia, '0'));
    }
    m_crc = Crc32(m_linha.startsWith("999") ? "\x1a" : "\r\n", Crc32(m_linha, m_crc));
    return true;
}

bool Confere_Copia_Seguranca(const QString &arquivo)
{
    LeitorCopia leitor(arquivo);
    while (leitor.proxima()) {}
    return leitor.confere();
}

std::optional<CopiaSeguranca> LeIdentificacaoCopia(const QString &arquivo)
{
    LeitorCopia leitor(arquivo);
    if (!leitor.proxima() || leitor.codigo() != 0)
        return {};
    CopiaSeguranca copia{arquivo, QString::fromLatin1(leitor.linha().mid(21, 13)), {}};
    if (!leitor.proxima() || leitor.codigo() != 1)
        return {};
    const auto tabela = gBancoDados.table(u"DECLARACAO"_s);
    copia.documento.visita([&](const char *nome, auto &campo) {
        const int lugar = tabela->names.find(nome);
        int posicao = 3;
        for (int i = 0; i < lugar; ++i)
            posicao += LarguraCopia(tabela->columns[i]);
        const QByteArray texto = leitor.linha().mid(posicao, LarguraCopia(tabela->columns[lugar]));
        campo = FromWindows1252(texto).trimmed();
    });
    return copia;
}
