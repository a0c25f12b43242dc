/*
 * Builds the five fixed-width lines that carry the receipt data of a delivery file, out of the
 * current declaration in gDeclaracao, its representative, its credit and its debits. The fields
 * are described by strings of names and widths, which campos turns into lists; the reader gets the
 * same lists, so both sides cut the lines at the same positions. GravarRecibo builds and writes
 * the lines in a fixed order, and the last one carries the hash reached before it. A changed width
 * or order changes the format for both sides at once, and files written earlier no longer fit.
 */
#include "recibo.h"

#include "arquivo.h"
#include "credito.h"

namespace {

// Fields by the column that they come from, with their widths.
constexpr const char *documento =
    "Nu_CPF_CNPJ:14 Co_Tipo_Contribuinte:2 Co_Qualificacao:2 Co_Tipo_Credito:2 Co_Tipo_Documento:2 "
    "Co_Oriundo_Acao_Judicial:2 In_Retificadora:1 Nu_KELTA_Retificado:24 Co_Motivo_Cancelamento:2 "
    "Da_Criacao_Declaracao:8 Da_Transmissao_Declaracao:8 No_Nome_Empresarial:115";
// Used for the taxpayer types 02 and 03. The widths add up to 88, so the line has 94 characters
// with its name.
constexpr const char *representantePF =
    "No_Representante:60 Nu_CPF_Responsavel:11 In_Certidao_Emitida:1 Da_Data2:8 Da_Data1:8";
constexpr const char *responsavelPJ =
    "No_Representante:60 Nu_CPF_Representante:11 Nu_DDD_Telefone_Representante:3 Nu_Telefone_Representante:9 "
    "Nu_Ramal_Representante:5 Nu_DDD_Fax_Representante:3 Nu_Fax_Representante:9 No_Email_Representante:40 "
    "No_Responsavel:60 Nu_CPF_Responsavel:11 Nu_CRC_Responsavel:15 Co_UF_CRC_Responsavel:2 "
    "Nu_DDD_Telefone_Responsavel:3 Nu_Telefone_Responsavel:9 Nu_Ramal_Responsavel:5 Nu_DDD_Fax_Responsavel:3 "
    "Nu_Fax_Responsavel:9 No_Email_Responsavel:40";

// These come first for every credit, lawsuit or not. The first two are filled from gDeclaracao,
// not from the row of the credit.
constexpr const char *usoAnterior =
    "Co_Tipo_Credito:2 Co_Oriundo_Acao_Judicial:2 In_ProcAdm_Anterior:1 Nu_ProcAdm_Anterior:17 "
    "Co_Natureza_Processo:2 In_Outra_KElta:1 Nu_KElta_Inicial:24 Nu_Ultima_KElta:24";
// Takes the place of both the succession fields and the type's own fields when the credit counts
// as one from a lawsuit.
constexpr const char *acaoJudicial =
    "In_Credito_Terceiros:1 Nu_CNPJ_Terceiros:14 In_Situacao_Especial_Titular:1 Co_Evento_Titular_Credito:2 "
    "In_Outros_Beneficiarios:1 Da_Alvara_Judicial:8 Co_Forma_Compensacao:2 Co_Tipo_Acao:2 Da_Homologacao_Pedido:8 "
    "Da_Transito_Julgado:8 In_Desistencia_Execucao:1 In_Julgado:1 Nu_Processo:20 Nu_Secao:50 Nu_Vara:2 "
    "Nu_Processo_Habilitacao:17";
// The percentage travels as five digits in hundredths, without a comma: "01250" is read back as
// 12.5.
constexpr const char *sucessao =
    "In_Credito_Sucedida:1 Nu_CNPJ_Sucedida:14 Co_Evento_Sucedida:2 Da_Evento_Sucedida:8 Va_Percentual_Sucedida:5";
// The four amounts get their columns from colunasDasQuantias, in this order. The other four fields
// are filled for a lawsuit credit and stay blank otherwise.
constexpr const char *valores =
    "In_Grupo_Tributo:2 Da_Periodo_Inicial:8 Da_Periodo_Final:8 Va_Credito_Inicial:15 Va_Credito_Sucedida:15 "
    "Va_Credito:15 Va_Pedido_ou_Utilizado:15 Ds_Descricao:255";

// What follows for each credit type, and the columns of its four amounts, where "-" stays blank. Where the fourth
// differs in a compensation declaration, only a ressarcimento request has the one of the list.
struct Credito {
    // tipos lists the codes that share an entry, separated by spaces. valores must name exactly
    // four columns, because the fourth is replaced by index and one is used up for each amount. A
    // null compensacao means that the document type does not change the fourth.
    const char *tipos, *campos, *valores, *compensacao = nullptr;
};
constexpr const char *quantias = "Va_Credito_Inicial Va_Credito_Sucedida Va_Credito Va_Pedido_ou_Utilizado";
constexpr const char *ressarcimento =
    "Va_Credito Va_Credito_Sucessora Va_Credito_Data_Transmissao Va_Pedido_Ressarcimento";
constexpr const char *embalagens = "Va_Credito Va_Credito_Sucessora Va_Credito_Data_Transmissao Va_Utilizado";
// Replaces the amounts of type 01 when the declaration is marked as residual IPI.
constexpr const char *ipiResidual =
    "- Va_Resid_Credito_Apurado_Apos_Cisao Va_Resid_Credito_Apurado Va_Resid_Pedido_Ressarcimento_Residual";
// Type 07 has no entry because it is handled as a lawsuit credit, which uses neither the fields
// nor the amounts of this table.
constexpr Credito creditos[] = {
    {"01",
     "Nu_CNPJ_Estabelecimento:14 In_Trimestre_Apuracao:1 In_Ano_Apuracao:4 In_Matriz_IPI:1 In_Optante_Simples:1 "
     "In_Litigando:1 In_IPI_Dec_Mensal:1 In_IPI_MeEPP:1 In_Mes_Desenquadramento:2 Nu_Primeiro_Dec_Livro:1 "
     "Nu_Primeiro_Mes_Livro:2 Nu_Primeiro_Ano_Livro:4 Nu_Meses_Livro:1 In_IPI_Residual:1",
     "- Va_Saldo Va_Credito Va_Pedido_ou_Utilizado"},
    {"02 03",
     "Co_Forma_Apuracao:2 In_Trimestre_Apuracao:1 In_Ano_Apuracao:4 In_Exercicio:4 Da_Inicial:8 Da_Final:8",
     "Va_Saldo_Negativo Va_Credito_Sucedida Va_Credito Va_Pedido_ou_Utilizado"},
    {"04",
     "In_Situacao_Especial_Titular:1 Co_Evento_Titular_Credito:2 In_Outros_Beneficiarios:1 Da_Alvara_Judicial:8 "
     "In_Grupo_Tributo:2 Co_Grupo_Tributo:35 Da_Arrecadacao:8 In_Exercicio:4 Co_Tipo_Darf:2 Co_Receita:4",
     quantias},
    {"05 06", "In_Ano_Apuracao:4 Co_Receita:4", quantias},
    {"08 09",
     "Co_Forma_Tributacao:2 In_Trimestre:1 In_Mes:2 In_Ano:4 In_Exportacao_Periodo:1 In_Suspensao_PISPASEPCOFINS:1 "
     "In_Nao_Litigando:1 In_Houve_Entrega_EFD:1 In_Obrigada_Trimestre_EFD:1 In_Obrigada_EFD:1 In_SPED_EFD:1 "
     "In_PJ_Cientificada_EFD:1",
     ressarcimento, "Va_Utilizado"},
    {"10 11",
     "Co_Forma_Tributacao:2 In_Trimestre:1 In_Ano:4 In_Suspensao_PISPASEPCOFINS:1 In_Nao_Litigando:1 "
     "In_Houve_Entrega_EFD:1 In_Obrigada_Trimestre_EFD:1 In_Obrigada_EFD:1 In_SPED_EFD:1 In_PJ_Cientificada_EFD:1",
     ressarcimento, "Va_Utilizado"},
    {"12 13",
     "Co_Forma_Tributacao:2 In_Trimestre:1 In_Ano:4 In_Pessoa_Juridica_Comercial:1 In_Nao_Litigando:1", embalagens},
    {"14", "Nu_CNPJ_CEI_Det_Cred:14 In_Ano_Competencia:4 In_Mes_Competencia:2",
     "Va_Credito_Passivel_Reembolso Va_Credito_Passivel_Reembolso_Sucessora "
     "Va_Compensacao_Competencia_Posterior_Sucessora Va_Pedido_ou_Utilizado"},
    {"15", "Nu_CNPJ_CEI_Det_Cred:14 In_Ano_Competencia:4 In_Mes_Competencia:2",
     "Va_Credito_Passivel_Restituicao Va_Credito_Passivel_Restituicao_Sucessora Va_Credito Va_Pedido_ou_Utilizado"},
    {"16",
     "Nu_CNPJ_CEI_Det_Cred:14 In_Ano_Competencia:4 In_Mes_Competencia:2 In_Rec_Efetuado_Matricula_CEI:1 "
     "Nu_Matricula_CEI:12",
     "Va_Orig_Cred_Inicial Va_Orig_Cred_Sucessora Va_Orig_Cred_Disp_Restituicao Va_Pedido_ou_Utilizado_PJ"},
    {"17", "In_Trimestre:1 In_Ano:4 In_Perc_Nacional:1 In_Nao_Litigando:1", ressarcimento, "Va_Utilizado"},
    {"18 19",
     "Co_Forma_Tributacao:2 Co_Periodo_Credito:2 In_Trimestre:1 In_Mes:2 In_Ano:4 In_Nao_Litigando:1 "
     "In_Suspensao_PISPASEPCOFINS:1 In_Exportacao_Periodo:1",
     ressarcimento, "Va_Utilizado"},
    {"20", "", "Va_Credito_Inicial Va_Credito_Sucedida Va_Credito Va_Total_Credito_Orig_Utilizado"},
    {"22 23",
     "Co_Forma_Tributacao:2 In_Trimestre:1 In_Ano:4 In_Nao_Litigando:1 In_Suspensao_PISPASEPCOFINS:1 "
     "In_Pessoa_Juridica_Comercial:1",
     embalagens},
};

// Cuts "name:width" entries apart: "Co_Receita:4" becomes the name Co_Receita with width 4.
// Entries without a colon are dropped, so an empty string gives an empty list.
QList<CampoRecibo> campos(const char *lista)
{
    QList<CampoRecibo> result;
    for (const QByteArray &campo : QByteArray(lista).split(' '))
        if (const qsizetype fim = campo.indexOf(':'); fim > 0)
            result.append({campo.first(fim), campo.sliced(fim + 1).toInt()});
    return result;
}

// Gives null for a type without an entry, which callers must handle. The pointer leads into the
// constant table and stays valid.
const Credito *doTipo(const QString &tipo)
{
    const auto credito = std::find_if(std::begin(creditos), std::end(creditos),
                                      [&](const Credito &c) { return Contem(c.tipos, tipo); });
    return credito == std::end(creditos) ? nullptr : credito;
}

// A negative amount is written as fifteen zeros. The reader takes digits with a comma and two
// decimals, or zeros, so a minus sign would make it refuse the file.
QString Formata_Double_Rec(Money valor) { return valor < Money() ? QString(15, u'0') : valor.toEdit(); }

QByteArray identificacao()
{
    // The fields are collected by column name first, because the line needs them in the order of
    // the list and not in that of the visit.
    QHash<QByteArray, QString> valores;
    gDeclaracao.visita([&](const char *nome, const auto &valor) { valores[nome] = valor; });
    // An empty cancellation reason is written as "00" rather than as blanks.
    if (gDeclaracao.Co_Motivo_Cancelamento.vazio())
        valores["Co_Motivo_Cancelamento"] = u"00"_s;
    // The name fills twelve characters, and the reader takes the first field from position 12.
    QByteArray linha = TextoFixo(u"ZUNKELTA"_s, 12);
    for (const CampoRecibo &campo : CamposIdentificacao())
        linha += TextoFixo(valores[campo.nome], campo.largura);
    return linha;
}

QByteArray representante()
{
    QByteArray linha = "REC001";
    // Both tables are read by the same code; the list of fields below decides which columns are
    // asked for.
    const QString tabela = gDeclaracao.pessoaJuridica() ? u"RESPONSAVEL_PJ"_s : u"REPRESENTANTE_PF"_s;
    Query row(u"SELECT * FROM %1 WHERE Id_Declaracao = ?"_s.arg(tabela), {gDeclaracao.Id_Declaracao});
    // Without a row the fields are still written, so that the line keeps its length: blank, except
    // for In_Certidao_Emitida, which becomes "0".
    const bool existe = row.next();
    for (const CampoRecibo &campo : CamposRepresentante(gDeclaracao.Co_Tipo_Contribuinte)) {
        QString valor = existe ? row.text(campo.nome) : campo.nome == "In_Certidao_Emitida" ? u"0"_s : QString();
        if (campo.nome.startsWith("No_Email"))
            valor = valor.toLower();
        linha += TextoFixo(valor, campo.largura);
    }
    return linha;
}

// The period of an IPI credit was assessed by other rules until 2004.
QByteArray colunaIPI(const QByteArray &nome, int ano)
{
    // 2004 has a column of its own, and earlier years have none; the empty name ends up as "0" in
    // the line. A missing year converts to 0 and so counts as an earlier one.
    if (nome == "In_IPI_Dec_Mensal" && ano <= 2004)
        return ano == 2004 ? "In_IPI_Dec_Quinz" : "";
    // Only the source column changes. The field keeps its place and width, and the reader still
    // stores it as In_Mes_Desenquadramento.
    if (nome == "In_Mes_Desenquadramento" && ano <= 2004)
        return "In_Mes_Apuracao_IPI";
    return nome;
}

// The columns of the four amounts; the amount of an empty name is zero.
QByteArrayList colunasDasQuantias(bool judicial)
{
    const TipoDeclaracao &d = gDeclaracao;
    const Credito *credito = judicial ? nullptr : doTipo(d.Co_Tipo_Credito);
    // Lawsuit credits and types without an entry share the general four columns.
    if (!credito)
        return QByteArray(quantias).split(' ');
    const bool residual = d.Co_Tipo_Credito == "01" && d.In_IPI_Residual == "1";
    QByteArrayList colunas = QByteArray(residual ? ipiResidual : credito->valores).split(' ');
    // Index 3 is the fourth amount. For type 08, document type 01 keeps Va_Pedido_Ressarcimento, a
    // compensation declaration takes Va_Utilizado, and other documents get the empty name, thus
    // zero. Type 16 has no compensacao and so reaches the second branch, where taxpayer type 02
    // has a column of its own.
    if (credito->compensacao && d.Co_Tipo_Documento != "01")
        colunas[3] = d.declaracaoCompensacao() ? credito->compensacao : "";
    else if (d.Co_Tipo_Credito == "16" && d.Co_Tipo_Contribuinte == "02")
        colunas[3] = "Va_Pedido_Restituicao_PF";
    return colunas;
}

// Writes the credit line in two passes: first the fields that depend on the credit type, then the
// block of period, amounts and description that has the same layout for each type.
QByteArray Calcula_Creditos_Recibo()
{
    const QString &tipo = gDeclaracao.Co_Tipo_Credito;
    // readDocument repeats this rule, with type 07 counting as a lawsuit even without the flag. If
    // the two differed, the reader would cut the line by the wrong list.
    const bool judicial = gDeclaracao.acaoJudicial() || tipo == u"07";
    const LinhaCredito row;
    const int ano = row.texto("In_Ano_Apuracao").toInt();
    // The column kinds tell which empty values are booleans, since these are written as "0" and
    // other empty values as blanks. Without a table the map stays empty.
    QHash<QByteArray, Column::Kind> tipos;
    if (!row.tabela().isEmpty())
        for (const Column &coluna : gBancoDados.columns(row.tabela()))
            tipos[coluna.name] = coluna.kind;

    QByteArray linha = "REC002";
    for (const CampoRecibo &campo : CamposCredito(tipo, judicial)) {
        // The name may be swapped for reading, while the width below is still that of the listed
        // field.
        const QByteArray nome = tipo == u"01" ? colunaIPI(campo.nome, ano) : campo.nome;
        QString valor = row.texto(nome);
        // Values that the credit row does not hold in the form needed are replaced here. The
        // empty-value rule comes last, so it does not touch the fields named before it.
        if (nome == "Co_Tipo_Credito")
            valor = tipo;
        else if (nome == "Co_Oriundo_Acao_Judicial")
            valor = gDeclaracao.Co_Oriundo_Acao_Judicial;
        else if (nome == "In_IPI_Residual")
            valor = gDeclaracao.In_IPI_Residual;
        else if (nome == "Co_Grupo_Tributo")
            valor = RetornaGrupoTributoOuVazio(row.texto("In_Grupo_Tributo"));
        else if (nome == "Va_Percentual_Sucedida")
            valor = QString::number(row.valor(nome).rounded().units() / 100).rightJustified(5, u'0');
        else if (nome == "In_Desistencia_Execucao")     // given up or renounced
            valor = valor.toInt() == 0 ? u"0"_s : u"1"_s;
        else if (valor.isEmpty() && (nome.isEmpty() || tipos.value(nome) == Column::Boolean))
            valor = u"0"_s;
        linha += TextoFixo(valor, campo.largura);
    }

    // Not const, since each amount below takes its column off the front. This pairs the four names
    // with the four Va_ fields in order.
    QByteArrayList colunas = colunasDasQuantias(judicial);
    for (const CampoRecibo &campo : CamposValores()) {
        // Stays blank for the column "-" and for a credit without a row, which the reader accepts
        // as an amount. An empty column name is written as zeros even without a row.
        QString valor;
        if (!campo.nome.startsWith("Va_"))
            valor = judicial ? row.texto(campo.nome) : QString();
        else if (const QByteArray coluna = colunas.takeFirst(); coluna.isEmpty() || (coluna != "-" && row.existe()))
            valor = Formata_Double_Rec(row.valor(coluna));
        linha += TextoFixo(valor, campo.largura);
    }
    return linha;
}

// Each group takes 17 characters, two for its code and 15 for the total. With 21 groups and the
// name the line has 363 characters.
QByteArray debitos()
{
    QByteArray linha = "REC003";
    for (int n = 1; n <= 23; ++n) {
        // debitFields leaves out the same two groups; both loops must change together.
        if (n == 19 || n == 20)
            continue;
        const QString grupo = DoisDigitos(n);
        // A group missing from the table still takes up its 17 characters as blanks, or all later
        // groups would move.
        if (!ExisteRegistro(u"TRIBUTO_GRUPO"_s, u"In_Grupo_Tributo = ?"_s, {grupo})) {
            linha += QByteArray(17, ' ');
            continue;
        }
        // Groups 13 and 14 are summed over the compensated amount, the others over the debit.
        const QString coluna = n == 13 || n == 14 ? u"Va_Total_Compensado"_s : u"Va_Total_Debito"_s;
        const Money total = SomaCampoTabela(u"DEBITO"_s, coluna, u"Id_Declaracao = ? AND In_Grupo_Tributo = ?"_s,
                                            {gDeclaracao.Id_Declaracao, grupo});
        linha += TextoFixo(grupo, 2) + TextoFixo(Formata_Double_Rec(total), 15);
    }
    return linha;
}

} // namespace

QList<CampoRecibo> CamposIdentificacao() { return campos(documento); }

QList<CampoRecibo> CamposRepresentante(const QString &tipoContribuinte)
{
    // Any other taxpayer type has no fields, which leaves the line with its name alone.
    return campos(tipoContribuinte == u"01" ? responsavelPJ : Contem("02 03", tipoContribuinte) ? representantePF : "");
}

QList<CampoRecibo> CamposCredito(const QString &tipoCredito, bool judicial)
{
    // An unknown type is no error: only the fields of earlier use and succession remain.
    const Credito *credito = doTipo(tipoCredito);
    return campos(usoAnterior)
        + (judicial ? campos(acaoJudicial) : campos(sucessao) + campos(credito ? credito->campos : ""));
}

QList<CampoRecibo> CamposValores() { return campos(valores); }

// The order is part of the format, as readDocument accepts exactly these five lines in this
// sequence.
void GravarRecibo(ArquivoEntrega &arquivo)
{
    arquivo.Grava_Registro_VNC(identificacao());
    arquivo.Grava_Registro_VNC(representante());
    arquivo.Grava_Registro_VNC(Calcula_Creditos_Recibo());
    arquivo.Grava_Registro_VNC(debitos());
    // The hash is fetched before this line is written, so it covers the lines up to "REC003". It
    // starts at position 2 + 115 + 5 = 122, where the reader looks for it.
    arquivo.Grava_Registro_VNC("R9" + TextoFixo(gDeclaracao.No_Nome_Empresarial, 115) + "00004"
                               + arquivo.hashAcumulado());
}
