#include "entry/condicoes.h"
#include "framework/colunas.h"
#include "framework/forms/criticas.h"
#include "framework/mensagens.h"
#include "previdencia.h"
#include "regras_comuns.h"
#include "verification/pendencias.h"

// What an employer paid to insured persons and asks back: family allowance (107) with the children for whom it was paid
// (108), and maternity pay (109).

namespace {

// ---- Insured persons ----

constexpr Coluna estabelecimento = "Nu_CNPJ_CEI";
constexpr Coluna nit = "Nu_PIS_PASEP";

// Whoever has no CNPJ employs under the registration that holds the credit.
bool outraMatricula(const Row &row)
{
    return !gDeclaracao.pessoaJuridica()
        && row.text(estabelecimento.nome) != CompetenciaDoCredito().Nu_CNPJ_CEI_Det_Cred;
}
bool nitInvalido(const Row &row) { return !ValidaNIT(row.text(nit.nome)); }
bool nitDeFaixaRecusada(const Row &row)
{
    return row.text(nit.nome).startsWith(u"1092") || ExisteFaixaNIT(row.text(nit.nome).left(10));
}
bool nitRepetido(const Row &row) { return !Mensagem_NIT_Repetido(row.text(nit.nome), {}, u"PP"_s).isEmpty(); }
template <Coluna nome> QStringList NomeENIT(const Row &row)
{
    return {row.text(nome.nome), FormataColuna(nit.nome, row)};
}

constexpr auto segurado = Junta(
    RegrasCompetencia,
    RegrasEstabelecimento<estabelecimento>("1070050|1090070|9107070", "1070010|1090010|9107220",
                                           "1070020|1090020|9107160", "1070030|1090030|9107220"),
    std::to_array<Regra>({
        {"1070130|1090080|9107140", DeOutroDetentor<estabelecimento>, estabelecimento.nome},
        AoImportar({"9107150", outraMatricula, estabelecimento.nome}),
        {"1070060|1090090|9107080", SemCodigo<nit>, nit.nome},
        {"1070040|1090040|9107180", nitInvalido, nit.nome},
        {"1070045|1090045|9107190", nitDeFaixaRecusada, nit.nome},
        {"1070048|9107210", nitRepetido, nit.nome},
    }));

void prepara(GradeDetalhe &form)
{
    PoeCompetencia(form);
    if (!gDeclaracao.pessoaJuridica())
        form.poe(estabelecimento.nome, CompetenciaDoCredito().Nu_CNPJ_CEI_Det_Cred.texto());
}

std::vector<Campo> camposDoSegurado(const char *nome, const char *rotulo)
{
    const Campo holder = Campo{.coluna = estabelecimento.nome, .rotulo = "CNPJ/CEI", .formato = MascaraCnpjCei}
        .conferido(CnpjCeiErrado);
    return {MesCompetencia().fechado(), AnoCompetencia().fechado(),
            gDeclaracao.pessoaJuridica() ? holder : holder.fechado(),
            Campo{.coluna = nit.nome, .rotulo = "PIS/Pasep", .formato = MascaraNIT}
                .conferido(DoValor<Critica_Campo_NIT>),
            {.tipo = Livre, .coluna = nome, .rotulo = rotulo}};
}

const char *primeiro() { return gDeclaracao.pessoaJuridica() ? estabelecimento.nome : nit.nome; }

// ---- Family allowance ----

int mesDaLinha(const Row &row) { return (row.text("In_Ano_Competencia") + row.text("In_Mes_Competencia")).toInt(); }
bool semTabela(const Row &row)
{
    return !ExisteRegistro(u"CB_SALARIO_FAMILIA"_s, u"? BETWEEN VI_COMPETENCIA AND VF_COMPETENCIA"_s,
                           {mesDaLinha(row)});
}
// What a row may hold at most, by the remuneration and the number of shares
Money RetornaCotaSalarioFamilia(const Row &row)
{
    const double share = gBancoDados.value(
        u"SELECT VR_COTA FROM CB_SALARIO_FAMILIA WHERE ? BETWEEN VI_COMPETENCIA AND VF_COMPETENCIA "
         "AND ? BETWEEN LI_REMUNERACAO AND LS_REMUNERACAO"_s,
        {mesDaLinha(row), row.number("Va_Remuneracao")}).toDouble();
    return Money::fromDouble(share * row.integer("Nu_Quantidade_Quotas"));
}

bool acimaDaCota(const Row &row) { return RetornaCotaSalarioFamilia(row) < row.money("Va_Salario_Familia"); }
QStringList cota(const Row &row) { return {RetornaCotaSalarioFamilia(row).toString()}; }
bool jaTemSalarioFamilia(const Row &row) { return ExisteOutraLinha(u"REEMBOLSO_SALARIO_FAMILIA"_s, row, {nit.nome}); }
// Maternity pay tells the remuneration, too. Above a limit no allowance is due.
bool ganhaMaisQueOLimite(const Row &row)
{
    return ExisteRegistro(u"REEMBOLSO_SALARIO_MATERNIDADE"_s,
        u"Id_Declaracao = ? AND Nu_PIS_PASEP = ? AND Va_Remuneracao > "
         "(SELECT max(LS_REMUNERACAO) FROM CB_SALARIO_FAMILIA WHERE ? BETWEEN VI_COMPETENCIA AND VF_COMPETENCIA)"_s,
        {gDeclaracao.Id_Declaracao, row.text(nit.nome), mesDaLinha(row)});
}
bool outroNumeroDeFilhos(const Row &row)
{
    return gBancoDados.value(u"SELECT count(*) FROM REEMBOLSO_FILHOS_EQUIPARADOS WHERE Id_Sequencia_PAI = ?"_s,
                             {row.integer("Id_Sequencia")}).toLongLong() != row.integer("Nu_Quantidade_Quotas");
}

constexpr auto salarioFamilia = Junta(
    std::to_array<Regra>({
        AoImportar({"9107050", Um<"In_Mes_Competencia", "13">, "In_Mes_Competencia"}),
        AoVerificar({"1070140", outroNumeroDeFilhos, "Nu_Quantidade_Quotas", Prossegue, NomeENIT<"No_Segurado">}),
    }),
    segurado,
    RegrasNome<"No_Segurado">("1070070|9107090", "1070080|9107105", "1070090|9107110"),
    std::to_array<Regra>({
        {"1070095|9107120", Zerado<"Va_Remuneracao">, "Va_Remuneracao"},
        {"1070110|9107130", Zerado<"Nu_Quantidade_Quotas">, "Nu_Quantidade_Quotas"},
        {"1070150|9107131", Zerado<"Va_Salario_Familia">, "Va_Salario_Familia"},
        {"1070155|9107133", semTabela, "Va_Salario_Familia"},
        {"1070160|9107132", acimaDaCota, "Va_Salario_Familia", MessageBox::Error, cota},
        {"1070120|9000080", jaTemSalarioFamilia, nit.nome},
        AoVerificar({"1070170", ganhaMaisQueOLimite, "Va_Remuneracao", Prossegue, NomeENIT<"No_Segurado">}),
    }));

void exigeMes()
{
    if (CompetenciaDoCredito().In_Mes_Competencia == "13")
        throw MensagemDeRecusa(u"1070000"_s);
}

// ---- Children ----

bool semFilho(const Row &row) { return Vazio<"No_Filho_Equiparado">(row) || Vazio<"Da_Nascimento">(row); }
bool nomeCurto(const Row &row) { return row.text("No_Filho_Equiparado").size() < 4; }
int nascimento(const Row &row) { return InverteData(row.text("Da_Nascimento")).left(6).toInt(); }
int competencia()
{
    const TipoCreditoCompetencia credit = CompetenciaDoCredito();
    return credit.In_Ano_Competencia.numero() * 100 + credit.In_Mes_Competencia.numero();
}
bool nascidoDepois(const Row &row) { return nascimento(row) > competencia(); }
// An import brings names in capitals.
bool repetido(const Row &row)
{
    return ExisteRegistro(u"REEMBOLSO_FILHOS_EQUIPARADOS"_s,
                          u"Id_Sequencia_PAI = ? AND Da_Nascimento = ? AND searchkey(No_Filho_Equiparado) = ? "
                          "AND Id_Sequencia <> ?"_s,
                          {row.integer("Id_Sequencia_PAI"), row.text("Da_Nascimento"),
                           searchKey(row.text("No_Filho_Equiparado")), row.integer("Id_Sequencia")});
}
// Allowance is due until the month of the fourteenth birthday, for an invalid longer.
template <bool invalido> bool ComCatorzeAnos(const Row &row)
{
    return nascimento(row) < competencia() - 1400 && (row.text("In_Depend_Valido") != u"0") == invalido;
}
QStringList filhoESegurado(const Row &row)
{
    Query parent(u"SELECT No_Segurado, Nu_PIS_PASEP FROM REEMBOLSO_SALARIO_FAMILIA WHERE Id_Sequencia = ?"_s,
                 {row.integer("Id_Sequencia_PAI")});
    return QStringList{row.text("No_Filho_Equiparado"), FormataData(row.text("Da_Nascimento"))}
        + (parent.next() ? NomeENIT<"No_Segurado">(parent) : QStringList());
}

constexpr Regra filhos[] = {
    AoImportar({"9108020", [](const Row &row) { return row.integer("Id_Sequencia_PAI") == 0; }, SemCampo}),
    Quando(Digitando | Verificando, {"1080020", semFilho, "No_Filho_Equiparado"}),
    AoImportar({"9108030", Vazio<"No_Filho_Equiparado">, "No_Filho_Equiparado"}),
    {"1080010", DataInvalida<"Da_Nascimento">, "Da_Nascimento"},
    Quando(Digitando | Verificando, {"1080030", nomeCurto, "No_Filho_Equiparado"}),
    AoImportar({"9108040", NomeCurto<"No_Filho_Equiparado", ComBrancos>, "No_Filho_Equiparado"}),
    {"1080040|9108050", NomeSoNumeros<"No_Filho_Equiparado", SemBrancos>, "No_Filho_Equiparado"},
    {"1080050", nascidoDepois, "Da_Nascimento"},
    AoVerificar({"1080060", ComCatorzeAnos<true>, "Da_Nascimento", Prossegue, filhoESegurado}),
    AoVerificar({"1080070", ComCatorzeAnos<false>, "Da_Nascimento", Prossegue}),
    AoVerificar({"1080080", repetido, "No_Filho_Equiparado", Prossegue, filhoESegurado}),
};

// A child bears what identifies the insured person, too.
void preparaFilho(GradeDetalhe &form)
{
    Query parent(u"SELECT * FROM REEMBOLSO_SALARIO_FAMILIA WHERE Id_Sequencia = ?"_s, {gLinhasEscolhidas[u"107"_s]});
    if (parent.next())
        for (const char *column : {"In_Ano_Competencia", "In_Mes_Competencia", "Nu_CNPJ_CEI", "Nu_PIS_PASEP"})
            form.poe(column, parent.text(column));
}

// Each insured person's children are numbered for themselves. An import brings those of many.
void numeraFilhos()
{
    gBancoDados.execute(
        u"UPDATE REEMBOLSO_FILHOS_EQUIPARADOS AS f SET N = o.N FROM (SELECT Id_Sequencia, row_number() OVER "
         "(PARTITION BY Id_Sequencia_PAI ORDER BY No_Filho_Equiparado, Id_Sequencia) AS N "
         "FROM REEMBOLSO_FILHOS_EQUIPARADOS WHERE Id_Declaracao = ?) AS o "
         "WHERE f.Id_Sequencia = o.Id_Sequencia AND f.N <> o.N"_s, {gDeclaracao.Id_Declaracao});
}

// ---- Maternity pay ----

constexpr auto parto = Um<"Co_Motivo_Afastamento", "01">, aborto = Um<"Co_Motivo_Afastamento", "05">;

template <int dias> bool MaisDias(const Row &row)
{
    const auto date = [&](const char *column) { return QDate::fromString(row.text(column), u"ddMMyyyy"_s); };
    return date("Da_Afastamento").daysTo(date("Da_Retorno")) + 1 > dias;
}
bool retornoAntes(const Row &row) { return !Posterior(row.text("Da_Retorno"), row.text("Da_Afastamento")); }
bool partoForaDoAfastamento(const Row &row)
{
    return Anterior(row.text("Da_Parto"), row.text("Da_Afastamento"))
        || Posterior(row.text("Da_Parto"), row.text("Da_Retorno"));
}
bool jaTemSalarioMaternidade(const Row &row)
{
    return ExisteOutraLinha(u"REEMBOLSO_SALARIO_MATERNIDADE"_s, row,
                            {nit.nome, "Co_Motivo_Afastamento", estabelecimento.nome});
}
bool maisQueRemuneracao(const Row &row) { return row.money("Va_Salario_Maternidade") > row.money("Va_Remuneracao"); }
// What the days of the leave in the competence give, and a cent a day for who rounds them; a month counts 30 days. The
// thirteenth salary is that of the year, or of half of it for who began in it.
bool maisQueOsDias(const Row &row)
{
    const auto date = [](const QString &text) { return QDate::fromString(text, u"ddMMyyyy"_s); };
    const bool thirteenth = competencia() % 100 == 13;
    const QDate first(competencia() / 100, thirteenth ? 1 : competencia() % 100, 1);
    const QDate begin = std::max(first, date(row.text("Da_Afastamento"))),
        end = std::min(first.addMonths(thirteenth ? 12 : 1).addDays(-1), date(row.text("Da_Retorno")));
    const int days = int(begin.daysTo(end)) + 1, whole = thirteenth ? 180 : std::min(30, first.daysInMonth());
    return first.isValid() && days > 0 && days < whole && !maisQueRemuneracao(row)
        && row.money("Va_Salario_Maternidade")
            > row.money("Va_Remuneracao").timesRatio(days, whole) + Money::fromCents(days);
}
bool outroAfastamento(const Row &row)
{
    Query other(u"SELECT Da_Afastamento, Da_Retorno FROM REEMBOLSO_SALARIO_MATERNIDADE "
                 "WHERE Id_Declaracao = ? AND Nu_PIS_PASEP = ? AND Id_Sequencia <> ?"_s,
                {gDeclaracao.Id_Declaracao, row.text(nit.nome), row.integer("Id_Sequencia")});
    while (other.next())
        if (!Posterior(row.text("Da_Afastamento"), other.text("Da_Retorno"))
            && !Anterior(row.text("Da_Retorno"), other.text("Da_Afastamento")))
            return true;
    return false;
}
int mesDe(const Row &row, const char *data) { return InverteData(row.text(data)).left(6).toInt(); }
bool afastadaDepois(const Row &row) { return mesDe(row, "Da_Afastamento") > competencia(); }
bool foraDoAfastamento(const Row &row)
{
    if (competencia() % 100 != 13)
        return mesDe(row, "Da_Retorno") < competencia();
    const int year = competencia() / 100;
    return mesDe(row, "Da_Afastamento") / 100 != year && mesDe(row, "Da_Retorno") / 100 != year;
}
// Since that day the days that mother or child spend in hospital prolong the leave.
bool semProrrogacao(const Row &row) { return Anterior(row.text("Da_Afastamento"), u"12032020"_s); }
constexpr auto afastada = NomeENIT<"No_Segurada">;

constexpr auto salarioMaternidade = Junta(
    segurado, RegrasNome<"No_Segurada">("1090100|9109090", "1090110|9109105", "1090120|9109110"),
    std::to_array<Regra>({
        {"1090125|9109130", SemCodigo<"Co_Motivo_Afastamento">, "Co_Motivo_Afastamento"},
        {"1090130", Vazio<"Da_Afastamento">, "Da_Afastamento"},
        {"1090050", DataInvalida<"Da_Afastamento">, "Da_Afastamento"},
        {"1090140", Vazio<"Da_Retorno">, "Da_Retorno"},
        {"1090060", DataInvalida<"Da_Retorno">, "Da_Retorno"},
        {"1090150|9109150", retornoAntes, "Da_Retorno"},
        {"1090160|9109120", Zerado<"Va_Remuneracao">, "Va_Remuneracao"},
        {"1090170|9109140", Zerado<"Va_Salario_Maternidade">, "Va_Salario_Maternidade"},
        {"1090280|9109160", Todas<parto, Vazio<"Da_Parto">>, "Da_Parto"},
        {"1090290", Todas<parto, DataInvalida<"Da_Parto">>, "Da_Parto"},
        {"1090300|9109170", Todas<parto, partoForaDoAfastamento>, "Da_Parto"},
        AoImportar({"9109180", Todas<aborto, Nao<Vazio<"Da_Parto">>>, "Da_Parto"}),
        {"1090180|9000080", jaTemSalarioMaternidade, "Co_Motivo_Afastamento"},
        Quando(Digitando | Verificando,
               {"1090270", maisQueRemuneracao, "Va_Salario_Maternidade", Confirma}),
        AoVerificar({"1090260", foraDoAfastamento, "Da_Retorno", Prossegue}),
        AoVerificar({"1090190", afastadaDepois, "Da_Afastamento"}),
        AoVerificar({"1090200", Todas<parto, semProrrogacao, MaisDias<148>>, "Da_Retorno", MessageBox::Error,
                     afastada}),
        AoVerificar({"1090210", Todas<parto, MaisDias<120>>, "Da_Retorno", Prossegue, afastada}),
        AoVerificar({"1090250", Todas<aborto, MaisDias<14>>, "Da_Retorno", MessageBox::Error, afastada}),
        AoVerificar({"1090275", maisQueOsDias, "Va_Salario_Maternidade", Prossegue, afastada}),
        AoVerificar({"1090185", outroAfastamento, "Da_Afastamento", Prossegue, afastada}),
    }));

} // namespace

const Regras RegrasSalarioFamilia = salarioFamilia, RegrasFilhos = filhos,
    RegrasSalarioMaternidade = salarioMaternidade;

void Verifica_Ficha_Salario_Familia(const QString &ficha)
{
    VerificaLinhas(ficha, CompetenciaDoCredito().In_Mes_Competencia == "13" ? QString() : u"1070005"_s);
}

ListaDetalhe ListaSalarioFamilia()
{
    return {
        .paineis = {
            {"Frame1", "", camposDoSegurado("No_Segurado", "Nome do Segurado")},
            {"Frame2", "", {
                {.tipo = Valor, .coluna = "Va_Remuneracao", .rotulo = "Valor da Remuneração"},
                {.tipo = Valor, .coluna = "Nu_Quantidade_Quotas", .rotulo = "Quantidade de Quotas", .formato = "0"},
                {.tipo = Valor, .coluna = "Va_Salario_Familia", .rotulo = "Valor do Salário-Família"}}}},
        .totais = {"Va_Remuneracao", "Nu_Quantidade_Quotas", "Va_Salario_Familia"},
        .colunas = {{"In_Ano_Mes_Competencia", u"Competência"_s}, {estabelecimento.nome}, {nit.nome}, {"No_Segurado"},
                    {"Va_Remuneracao"}, {"Nu_Quantidade_Quotas"}, {"Va_Salario_Familia"}},
        .ordem = "Nu_CNPJ_CEI, No_Segurado, Nu_PIS_PASEP", .limite = 99999, .primeiro = primeiro(),
        .antesDeIncluir = exigeMes, .prepara = prepara};
}

ListaDetalhe ListaFilhosEquiparados()
{
    return {
        .paineis = {{"Grid_Picture", "", {
            {.tipo = Livre, .coluna = "No_Filho_Equiparado", .rotulo = "Nome do Filho ou Equiparado"},
            Campo{.tipo = Data, .coluna = "Da_Nascimento", .rotulo = "Data de Nascimento"}
                .conferido(DaData<Critica_Data>, DaData<Critica_Data_Referencia>),
            Campo{.tipo = Combo, .coluna = "In_Depend_Valido", .rotulo = "Dependente Inválido",
                  .fonte = "CB_SIM_NAO_PERFIL"}.comecaCom(Fixo<"0">)}}},
        .ordem = "No_Filho_Equiparado",
        .pai = {{"ID_Picture", "Segurado", {
            {.tipo = Valor, .coluna = "N", .rotulo = "Número de Ordem", .formato = "0", .largura = 8},
            {.coluna = nit.nome, .rotulo = "PIS/Pasep", .formato = MascaraNIT},
            {.tipo = Livre, .coluna = "No_Segurado", .rotulo = "Segurado"},
            {.tipo = Valor, .coluna = "Nu_Quantidade_Quotas", .rotulo = "Quotas", .formato = "0", .largura = 8}}}},
        .limite = 99999, .altera = true, .primeiro = "No_Filho_Equiparado", .alteravel = "No_Filho_Equiparado",
        .prepara = preparaFilho, .recalcula = numeraFilhos};
}

ListaDetalhe ListaSalarioMaternidade()
{
    const auto date = [](const char *column, const char *label) {
        return Campo{.tipo = Data, .coluna = column, .rotulo = label}
            .conferido(DaData<Critica_Data>, DaData<Critica_Data_Referencia>);
    };
    return {
        .paineis = {
            {"Frame1", "", camposDoSegurado("No_Segurada", "Nome da Segurada")},
            {"Frame2", "", {
                {.tipo = Combo, .coluna = "Co_Motivo_Afastamento", .rotulo = "Motivo Afastamento",
                 .fonte = "CB_MOTIVO_AFASTAMENTO"},
                date("Da_Parto", "Data do Parto").quando(parto), date("Da_Afastamento", "Início Afastamento"),
                date("Da_Retorno", "Término Afastamento"),
                {.tipo = Valor, .coluna = "Va_Remuneracao", .rotulo = "Valor da Remuneração"},
                {.tipo = Valor, .coluna = "Va_Salario_Maternidade", .rotulo = "Valor do Salário-Maternidade"}}}},
        .totais = {"Va_Salario_Maternidade"},
        .colunas = {{"In_Ano_Mes_Competencia", u"Competência"_s}, {estabelecimento.nome}, {nit.nome}, {"No_Segurada"},
                    {"Co_Motivo_Afastamento"}, {"Da_Parto"}, {"Da_Afastamento"}, {"Da_Retorno"}, {"Va_Remuneracao"},
                    {"Va_Salario_Maternidade"}},
        .ordem = "Nu_CNPJ_CEI, No_Segurada, Nu_PIS_PASEP", .limite = 99999, .primeiro = primeiro(),
        .prepara = prepara};
}
