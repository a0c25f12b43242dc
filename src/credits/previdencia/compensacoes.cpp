/*
 * Supplies the list form for earlier compensations and the rules that check each of its rows. The
 * column of the establishment that used the credit has another name on form 114, so the rules are
 * templates over that column and are instantiated twice. Competences are turned into plain numbers
 * such as 202112, which lets origin, use, document date and succession be compared directly. When
 * a row is prepared, the form fills in what follows from the credit, and the rules later compare
 * the row with the same global credit and declaration.
 */
#include "framework/forms/criticas.h"
#include "previdencia.h"
#include "regras_comuns.h"

// What was offset with the credit before, as declared in the GFIP of the competence in which it was done.

namespace {

// ---- Rules ----

constexpr Coluna detentor = "Nu_CNPJ_CEI_Detentor_Credito";

// Month of a competence, the thirteenth salary with December: 202112
template <Coluna ano, Coluna mes> int Competencia(const Row &row)
{
    // Month 13 is cut to 12, so 13/2021 and 12/2021 both give 202112 and neither counts as earlier
    // than the other.
    return row.text(ano.nome).toInt() * 100 + std::min(row.text(mes.nome).toInt(), 12);
}
constexpr auto origem = Competencia<"In_Ano_Competencia_Credito", "In_Mes_Competencia_Credito">;
constexpr auto uso = Competencia<"In_Ano_Competencia_Compensacao", "In_Mes_Competencia_Compensacao">;
constexpr auto semOrigem = SemCompetencia<"In_Ano_Competencia_Credito", "In_Mes_Competencia_Credito">;
constexpr auto semUso = SemCompetencia<"In_Ano_Competencia_Compensacao", "In_Mes_Competencia_Compensacao">;

// A retention of 13/2021 offset in 11/2022 passes the plain comparison, 202211 against 202112, and
// is caught only by the month test. Uses in 12/2022 or 13/2021 pass both.
bool antesDoCredito(const Row &row)
{
    // A retention of the thirteenth salary is offset in December, or with that salary.
    const bool early = row.text("In_Mes_Competencia_Credito") == u"13" && &CreditoAberto() == &Retencao
        && row.text("In_Mes_Competencia_Compensacao").toInt() < 12;
    return uso(row) < origem(row) || early;
}
bool depoisDoDocumento(const Row &row)
{
    // The date is turned round and cut to year and month: 15032022 gives 202203. A use in 03/2022
    // is still accepted, one in 04/2022 is not.
    return uso(row) > InverteData(gDeclaracao.dataReferencia()).left(6).toInt();
}
// Splits one condition between two codes: a late use is reported under one for a rectifying
// document and under the other for the rest, never under both.
template <bool retificadora> bool Retifica(const Row &) { return gDeclaracao.retificadora() == retificadora; }

template <Coluna usuario> bool NaCompetenciaDoCredito(const Row &row)
{
    // Compares texts, not Competencia(), so the thirteenth salary and December of the same year
    // stay different competences here.
    return row.text(usuario.nome) == row.text(detentor.nome)
        && row.text("In_Ano_Competencia_Credito") == row.text("In_Ano_Competencia_Compensacao")
        && row.text("In_Mes_Competencia_Credito") == row.text("In_Mes_Competencia_Compensacao");
}
template <Coluna usuario> bool OutroCEI(const Row &row)
{
    // Twelve digits mark a CEI number; a CNPJ has fourteen and is left to DeOutraEmpresa.
    return row.text(usuario.nome).size() == 12 && row.text(usuario.nome) != row.text(detentor.nome);
}
// The user is an establishment of the successor, which declares, or of the credit's holder.
template <Coluna usuario, bool naSucessora> bool DeOutraEmpresa(const Row &row)
{
    const QString user = row.text(usuario.nome);
    const QString owner = naSucessora ? gDeclaracao.Nu_CPF_CNPJ : CompetenciaDoCredito().Nu_CNPJ_CEI_Det_Cred;
    // Establishments of one company share the first eight digits of the CNPJ, so branches may
    // differ in the rest. The flag must equal naSucessora, so each row is measured against just
    // one owner: the declarer if the successor offset it, otherwise the holder of the credit.
    return user.size() == 14 && row.flag("In_Compensacao_Sucessora") == naSucessora && user.left(8) != owner.left(8);
}
bool menosQueOriginal(const Row &row)
{
    // The amount in the GFIP is the updated one and so cannot lie below the original; equal
    // amounts are accepted.
    return row.money("Va_Credito_Atual_Informado_GFIP") < row.money("Va_Credito_Original_Compensado");
}

// One GFIP tells all that an establishment has offset in a competence.
template <Coluna usuario> bool repetida(const Row &row)
{
    // Holder, year, month and user form the key. The month is compared as entered, without the cut
    // to 12 made by Competencia().
    return ExisteOutraLinha(QString::fromLatin1(CreditoAberto().compensacoes), row,
                            {detentor.nome, "In_Ano_Competencia_Compensacao", "In_Mes_Competencia_Compensacao",
                             usuario.nome});
}

// The day of the succession still belongs to the succeeded company, so that a month can have compensations of both.
template <bool naSucessora> bool ForaDaSucessao(const Row &row)
{
    const QString event = gCredito.Da_Evento_Sucedida;
    if (!gCredito.deSucedida() || row.flag("In_Compensacao_Sucessora") != naSucessora)
        return false;
    const int month = InverteData(event).left(6).toInt();
    // After an event on 31/03/2021 lastDay adds one: the successor may start in 202104, while the
    // succeeded company may go up to 202103. After 15/03/2021 both may use 202103. An event on
    // 31/12/2021 gives the limit 202113, which still lies between 202112 and 202201, so no carry
    // into the next year is needed.
    const bool lastDay = event.left(2) == DiasDoMes(event.mid(4), event.mid(2, 2));
    return naSucessora ? uso(row) < month + lastDay : uso(row) > month;
}

// The groups follow the row from the holder and origin of the credit to its use, its user and the
// amount in the GFIP. Rules that compare several fields stand after those that ask for the fields
// themselves, and the duplicate check, which needs the whole key, comes last.
template <Coluna usuario> constexpr auto regras = Junta(
    RegrasEstabelecimento<detentor>("1100050|1140050|1180050", "1100010|1140010|1180010", "1100020|1140020|1180020",
                                    "1100030|1140030|1180030"),
    std::to_array<Regra>({
        {"1100140|1140140|1180140", DeOutroDetentor<detentor>, detentor.nome},
        {"0009030", semOrigem, "In_Mes_Competencia_Credito"},
        {"1100060|1140060|1180060", Zerado<"Va_Credito_Original_Compensado">, "Va_Credito_Original_Compensado"},
        {"1100070|1140070|1180070", semUso, "In_Mes_Competencia_Compensacao"},
        {"1100080|1140080|1180080", antesDoCredito, "In_Mes_Competencia_Compensacao"},
        {"1100150|1140150|1180150", Todas<Retifica<false>, depoisDoDocumento>, "In_Mes_Competencia_Compensacao"},
        {"1100160|1140160|1180160", Todas<Retifica<true>, depoisDoDocumento>, "In_Mes_Competencia_Compensacao"},
    }),
    RegrasEstabelecimento<usuario, DeEmpresa>("1100090|1140090|1180090", "1100040|1140040|1180040",
                                              "1100020|1140020|1180020", "1100030|1140030|1180030"),
    std::to_array<Regra>({
        {"1100170|1140170|1180170", Todas<DeEmpresa, OutroCEI<usuario>>, usuario.nome},
        {"1100200|1140200|1180200", NaCompetenciaDoCredito<usuario>, "In_Mes_Competencia_Compensacao"},
        {"1100120|1140120|1180120", DeOutraEmpresa<usuario, true>, usuario.nome},
        {"1100130|1140130|1180130", DeOutraEmpresa<usuario, false>, usuario.nome},
        {"1100100|1140100|1180100", Zerado<"Va_Credito_Atual_Informado_GFIP">, "Va_Credito_Atual_Informado_GFIP"},
        {"1100110|1140110|1180110", menosQueOriginal, "Va_Credito_Atual_Informado_GFIP"},
        {"1100180|1140180|1180180", ForaDaSucessao<true>, "In_Mes_Competencia_Compensacao"},
        {"1100190|1140190|1180190", ForaDaSucessao<false>, "In_Mes_Competencia_Compensacao"},
        {"1100210|1140210|1180210", repetida<usuario>, "In_Mes_Competencia_Compensacao", Confirma},
    }));

// ---- Form ----

Falha usuarioErrado(const Field &campo, const FichaForm &) { return Critica_CNPJ_CEI(campo.value().toString(), true); }

// From the year of the credit to that of the document
QList<Opcao> anosDaCompensacao()
{
    // The last four digits of the transmission date are its year: a credit of 2019 in a document
    // sent on 05032022 offers 2019 to 2022.
    return OpcoesCombo(u"CB_ANO"_s, u"Co_Ano BETWEEN ? AND ?"_s,
                       {CompetenciaDoCredito().In_Ano_Competencia.texto(),
                        gDeclaracao.Da_Transmissao_Declaracao.texto().right(4)});
}

// The mark can be set only where a succession gives it a meaning; ForaDaSucessao depends on the
// same deSucedida() condition.
Campo marcaSucessora()
{
    const Campo field{.tipo = Marca, .coluna = "In_Compensacao_Sucessora", .rotulo = "Compensação na sucessora"};
    return gDeclaracao.pessoaJuridica() && gCredito.deSucedida() ? field : field.fechado();
}

// The competence is that of the credit, and where only one can be its holder, so is he.
void prepara(GradeDetalhe &form)
{
    // The two competence fields of the origin are closed in the list, so the user cannot supply
    // these values and they must be filled in here.
    const TipoCreditoCompetencia credit = CompetenciaDoCredito();
    form.poe("In_Ano_Competencia_Credito", credit.In_Ano_Competencia.texto());
    form.poe("In_Mes_Competencia_Credito", credit.In_Mes_Competencia.texto());
    // Whether the holder is fixed was decided in ListaCompensacoesAnteriores, which closes the
    // field for persons and on form 118. Testing the field keeps that condition in one place.
    if (!form.campo(u"Nu_CNPJ_CEI_Detentor_Credito"_s).isEditable())
        form.poe("Nu_CNPJ_CEI_Detentor_Credito", IdentificadorDoCredito());
}

} // namespace

// Each set must go with the user column that ListaCompensacoesAnteriores picks: the retention set
// reads the column of form 114, this one the column of the other forms. With the wrong set the
// rules would read a column that the form does not fill.
const Regras RegrasCompensacoes = regras<"Nu_CNPJ_CEI_Utilizou_Credito_Comp">;
const Regras RegrasCompensacoesRetencao = regras<"Nu_CNPJ_CEI_Utilizou_Cred_Comp">;

ListaDetalhe ListaCompensacoesAnteriores()
{
    const bool company = gDeclaracao.pessoaJuridica();
    const char *user = gFicha == u"114" ? "Nu_CNPJ_CEI_Utilizou_Cred_Comp" : "Nu_CNPJ_CEI_Utilizou_Credito_Comp";
    Campo holder = Campo{.coluna = detentor.nome, .rotulo = "CNPJ/CEI do Detentor do Crédito",
                         .formato = MascaraCnpjCei}.conferido(CnpjCeiErrado);
    // Closing the field also makes prepara fill it with IdentificadorDoCredito(), so a change of
    // this condition changes who supplies the number.
    if (!company || gFicha == u"118")
        holder = holder.fechado();
    const Campo usedBy = Campo{.coluna = user, .rotulo = "CNPJ/CEI que utilizou o crédito em compensação",
                               .formato = MascaraCnpjCei}.conferido(usuarioErrado);
    ListaDetalhe list = {
        .paineis = {
            {"fraOrigem", "Dados da Origem do Crédito", {
                MesCompetencia("In_Mes_Competencia_Credito").fechado(),
                AnoCompetencia("In_Ano_Competencia_Credito").fechado(), holder,
                {.tipo = Valor, .coluna = "Va_Credito_Original_Compensado",
                 .rotulo = "Valor do Crédito Original Compensado"}}},
            {"fraUtilizacao", "Dados da Utilização do Crédito", {
                marcaSucessora(), MesCompetencia("In_Mes_Competencia_Compensacao"),
                AnoCompetencia("In_Ano_Competencia_Compensacao").comOpcoes(anosDaCompensacao),
                company ? usedBy : usedBy.fechado(),
                {.tipo = Valor, .coluna = "Va_Credito_Atual_Informado_GFIP",
                 .rotulo = "Valor do Crédito Atualizado Informado em GFIP"}}}},
        .totais = {"Va_Credito_Original_Compensado"},
        .colunas = {{"In_Ano_Mes_Competencia_Credito", u"Competência do Crédito"_s}, {detentor.nome},
                    {"In_Ano_Mes_Competencia_Compensacao", u"Competência da Compensação"_s},
                    {"In_Compensacao_Sucessora"}, {user}, {"Va_Credito_Original_Compensado"},
                    {"Va_Credito_Atual_Informado_GFIP"}},
        .ordem = "Nu_CNPJ_CEI_Detentor_Credito, In_Ano_Competencia_Compensacao, In_Mes_Competencia_Compensacao, "
                 "Va_Credito_Original_Compensado",
        .limite = 99999, .primeiro = detentor.nome,
        .avisos = {"Inclua também o que outra declaração de compensação já utilizou do crédito. O total dos débitos "
                   "dela vai em \"Valor do Crédito Atualizado Informado em GFIP\"."},
        .prepara = prepara};
    if (gDeclaracao.retificadora())
        list.avisos.push_back("Informe só o que foi utilizado antes do documento retificado.");
    // Both totals belong to the credit row, not to the list, and are written by
    // Calculo::daEmpresa(); hence the separate table and the closed fields.
    if (gCredito.deCisao())
        list.quadro = {.tabela = RetornaTabelaCredito(), .paineis = {{"Picture5", "", {
            Campo{.tipo = Valor, .coluna = "Va_Total_Cred_Orig_Comp_Sucedida",
                  .rotulo = "Total do Crédito Original Compensado na Sucedida"}.fechado(),
            Campo{.tipo = Valor, .coluna = "Va_Total_Cred_Orig_Comp_Sucessora",
                  .rotulo = "Total do Crédito Original Compensado na Sucessora"}.fechado()}}}};
    return list;
}
