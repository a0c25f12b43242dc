#include "credits/condicoes_credito.h"
#include "framework/colunas.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "reintegra.h"
#include "verification/pendencias.h"

namespace {

constexpr int NaoVerificando = Digitando | Importando;

template <Coluna... colunas> QStringList Legivel(const Row &row) { return {FormataColuna(colunas.nome, row)...}; }
// Whether another row of the document has the same values, or one in the table of another ficha.
template <Coluna tabela, Coluna... colunas> bool Repetida(const Row &row)
{
    return ExisteOutraLinha(QLatin1String(tabela.nome), row, {colunas.nome...});
}
template <Coluna tabela, Coluna... colunas> bool TambemEm(const Row &row)
{
    return !(Vazio<colunas>(row) || ...)
        && ExisteRegistro(QLatin1String(tabela.nome),
                          (u"Id_Declaracao = ?"_s + ... + (u" AND "_s + QLatin1String(colunas.nome) + u" = ?"_s)),
                          {gDeclaracao.Id_Declaracao, row.text(colunas.nome)...});
}

// ---- Header ----

constexpr Regra credito[] = {
    {"1270060", Todas<Nao<DeclaracaoCompensacao>, Zerado<"Va_Pedido_Ressarcimento">>, "Va_Pedido_Ressarcimento"},
    Encerra(Nao<DeclaracaoCompensacao>),
    {"1270010", Zerado<"Va_Credito">, "Va_Credito"},
    {"1270020", Zerado<"Va_Credito_Data_Transmissao">, "Va_Credito_Data_Transmissao"},
    {"1270030", AcimaDaParte<"Va_Credito", "Va_Credito_Data_Transmissao">, "Va_Credito_Data_Transmissao"},
    {"1270050", AcimaDoInicial<"Va_Credito", "Va_Credito_Data_Transmissao">, "Va_Credito_Data_Transmissao"},
    {"1270055", InteiroMasUsado<"Va_Credito", "Va_Credito_Data_Transmissao">, "Va_Credito_Data_Transmissao", Prossegue},
    {"1270040", Maior<"Va_Utilizado", "Va_Credito_Data_Transmissao">, "Va_Credito_Data_Transmissao"},
};

// ---- Exported goods ----

QString trimestreDoCredito() { return gCredito.Reintegra.In_Ano.texto() + gCredito.Reintegra.In_Trimestre; }

// The rates that are valid in the quarter of the credit, in millionths; 0 when there is none.
constexpr int Milionesimos = 1'000'000;
struct Aliquotas {
    qint64 menor = 0, maior = 0;
};
Aliquotas aliquotas(const Row &bem)
{
    // Dates of the table are written DD/MM/YYYY, and count for the whole quarter.
    const auto quarter = [](const QString &date) { return date.mid(6) + TrimestreDoMes(date.mid(3, 2)); };
    const QString ofCredit = trimestreDoCredito();
    Aliquotas valid;
    for (Query rate(u"SELECT * FROM CB_NCM_REINTEGRA WHERE Co_NCM = ?"_s, {bem.text("Co_NCM")}); rate.next();)
        if (quarter(rate.text("Da_VigInicial")) <= ofCredit && ofCredit <= quarter(rate.text("Da_VigFinal"))) {
            const qint64 value = qRound64(rate.number("Va_Aliquota") * Milionesimos);
            valid = {valid.menor == 0 ? value : std::min(valid.menor, value), std::max(valid.maior, value)};
        }
    return valid;
}
Money CalculaValorReintegra(const Row &bem)
{
    return bem.money("Va_BC_Reintegra").timesRatio(aliquotas(bem).maior, Milionesimos);
}

bool outroTamanho(const Row &bem) { return bem.text("Co_NCM").size() != 8; }
bool ncmDesconhecida(const Row &bem)
{
    return !ExisteRegistro(u"CB_NCM_REINTEGRA"_s, u"Co_NCM = ?"_s, {bem.text("Co_NCM")});
}
bool semAliquota(const Row &bem) { return aliquotas(bem).maior == 0; }
// A hundredfold, as amounts are rounded: 9.99 at 0.1% would give a cent.
bool semCentavos(const Row &bem)
{
    return bem.money("Va_BC_Reintegra").timesRatio(100 * aliquotas(bem).maior, Milionesimos) < Money::fromCents(100);
}
bool acimaDoMaximo(const Row &bem) { return bem.money("Va_Reintegra") > CalculaValorReintegra(bem); }
// In whole cents, so that what the message tells is accepted
QStringList maximo(const Row &bem)
{
    return {Money::fromCents(CalculaValorReintegra(bem).units() / 100).toString()};
}
constexpr Regra bens[] = {
    AoDigitar({"1280010", Vazio<"Co_NCM">, "Co_NCM"}),
    AoDigitar({"1280020", outroTamanho, "Co_NCM"}),
    AoImportar({"9000070", ncmDesconhecida, "Co_NCM"}),
    {"1280030|9128020", semAliquota, "Co_NCM"},
    Quando(NaoVerificando, {"1280060|9000080", Repetida<"REINTEGRA_BENS_EXP", "Co_NCM">, "Co_NCM"}),
    Quando(NaoVerificando, {"1280040|9128040", Zerado<"Va_BC_Reintegra">, "Va_BC_Reintegra"}),
    Quando(NaoVerificando, {"1280050|9128045", Todas<Zerado<"Va_Reintegra">, Nao<semCentavos>>, "Va_Reintegra"}),
    {"1280070|9128046", acimaDoMaximo, "Va_Reintegra", MessageBox::Error, maximo},
};

// The highest rate of a quarter is not for all. Told once, for whoever has a right to it has it for many goods.
void verificaMenorAliquota(const QString &ficha)
{
    Money claimed, least;
    qint64 first = 0;
    for (Query row = LinhasDaFicha(ficha); row.next();) {
        const Money value = row.money("Va_Reintegra"),
            atLowest = row.money("Va_BC_Reintegra").timesRatio(aliquotas(row).menor, Milionesimos);
        if (value > atLowest) {
            first = first ? first : row.integer("Id_Sequencia");
            claimed += value;
            least += atLowest;
        }
    }
    // Since August 2025 small companies have a rate of their own. Before that it fell within some quarters.
    const char *code = trimestreDoCredito() >= u"20253" ? "1280130" : "1280140";
    if (claimed > least)
        GravaPendencia({.ficha = ficha, .codigo = QLatin1String(code),
                        .valores = {claimed.toString(), least.rounded().toString()}, .linha = first}, "Va_Reintegra");
}

// What the verification asks of all the goods together
bool semNotas(const Row &) { return ContaNotas() == 0; }
bool outraSoma(const Row &)
{
    const Money goods = SomaCampoTabela(u"REINTEGRA_BENS_EXP"_s, u"Va_BC_Reintegra"_s, u"Id_Declaracao = ?"_s,
                                        {gDeclaracao.Id_Declaracao});
    const Money difference = goods - SomaNotas(BaseDaNota), one = Money::fromCents(100);
    return difference > one || difference < -one;
}
constexpr Regra notasDosBens[] = {{"1280080", semNotas, "Nu_Chave_Acesso_NF"}};
constexpr Regra somaDosBens[] = {{"1280090", outraSoma, SemCampo}};
constexpr Regra declaracoes[] = {
    {"1280100", Todas<Nao<Se<DuasDeclaracoes>>, Nao<Marcado<"In_Perc_Nacional">>>, "In_Perc_Nacional"},
    Encerra(Nao<Se<DuasDeclaracoes>>),
    {"1280110", Nao<Marcado<"In_Perc_Nacional_Custo">>, "In_Perc_Nacional_Custo"},
    {"1280120", Nao<Marcado<"In_Perc_Nacional_Industrializacao">>, "In_Perc_Nacional_Industrializacao"},
};

// ---- Invoices ----

bool chaveInvalida(const Row &nota) { return ChaveAcessoNFeInvalida(nota.text("Nu_Chave_Acesso_NF")); }
QString mesDeEmissao(const Row &nota) { return u"20"_s + nota.text("Da_Emissao"); }        // YYYYMM
bool mesInvalido(const Row &nota)
{
    const int month = mesDeEmissao(nota).mid(4).toInt();
    return month < 1 || month > 12;
}
bool antesDoReintegra(const Row &nota) { return mesDeEmissao(nota) < u"201112"; }
// The invoice may be of the month before the quarter, as the goods leave the country later.
bool outroPeriodo(const Row &nota)
{
    const QString month = mesDeEmissao(nota), quarter = trimestreDoCredito();
    return month.left(4) + TrimestreDoMes(month.mid(4)) != quarter && month != UltimoMesTrimestreAnterior(quarter);
}
constexpr auto daSucedida = Se<&TipoCredito::deSucedida>, proprio = Nao<daSucedida>;
bool aposEvento(const Row &nota)
{
    const QString event = gCredito.Da_Evento_Sucedida;
    return gCredito.deSucedida() && mesDeEmissao(nota) > event.mid(4) + event.mid(2, 2);
}
bool outroEmitente(const Row &nota) { return nota.text("Nu_CNPJ_Emitente").left(8) != RaizCnpjCredito(); }
bool vendaASiMesmo(const Row &nota) { return nota.text("Nu_CNPJ_ECE").left(8) == RaizCnpjCredito(); }

// All but the amounts comes from the access key.
constexpr const char *chave = "Nu_Chave_Acesso_NF";
constexpr auto identificacao = std::to_array<Regra>({
    {"1290005|1320005", Vazio<"Nu_Chave_Acesso_NF">, chave},
    {"1290007|1320007", chaveInvalida, chave},
    {"1290010|1320010", Vazio<"Nu_CNPJ_Emitente">, chave},
    {"1290020|1320020", CnpjInvalido<"Nu_CNPJ_Emitente">, chave},
    {"1290030|1320030", Vazio<"Nu_NotaFiscal">, chave},
    {"1290040|1320040", Vazio<"Da_Emissao">, chave},
    {"1290050|1320050", mesInvalido, chave},
    {"1290060|1320060", antesDoReintegra, chave},
    {"1290070|1320070", outroPeriodo, chave},
});
// An invoice that was refused at first, or sent in contingency, has more than one access key.
template <Coluna tabela>
constexpr auto mesmaNota = Repetida<tabela, "Nu_CNPJ_Emitente", "Da_Emissao", "Nu_Serie", "Nu_NotaFiscal">;
template <Coluna tabela, Coluna total, Coluna base> constexpr auto valores = std::to_array<Regra>({
    {"1290080|1320080", Zerado<total>, total.nome},
    {"1290090|1320090", Zerado<base>, base.nome},
    {"1290100|1320100", Maior<base, total>, base.nome},
    {"1290110|1320110", mesmaNota<tabela>, chave},
});
constexpr auto direta = Quando(Digitando | Verificando, Junta(
    identificacao, valores<"REINTEGRA_EXP_DIRETA_NF", "Va_Total_NF", "Va_BC_Reintegra">, std::to_array<Regra>({
    {"1290150", Todas<proprio, outroEmitente>, chave},
    {"1290120", aposEvento, chave},
    {"1290125", Todas<daSucedida, outroEmitente>, chave},
})));
constexpr auto venda = Quando(Digitando | Verificando, Junta(identificacao, std::to_array<Regra>({
    {"1320075", Vazio<"Nu_CNPJ_ECE">, "Nu_CNPJ_ECE"},
    {"1320076", CnpjInvalido<"Nu_CNPJ_ECE">, "Nu_CNPJ_ECE"},
}), valores<"REINTEGRA_VENDA_EXP_NF", "Va_Total_NF_ECE", "Va_BC_ECE">, std::to_array<Regra>({
    {"1320126", Todas<proprio, outroEmitente>, chave},
    {"1320140", Todas<proprio, vendaASiMesmo>, "Nu_CNPJ_ECE"},
    {"1320120", aposEvento, chave},
    {"1320125", Todas<daSucedida, outroEmitente>, chave},
    {"1320130", Todas<daSucedida, vendaASiMesmo>, "Nu_CNPJ_ECE"},
})));

// An invoice without any document of export proves nothing. Such a document is entered in a ficha of its own.
constexpr const char *prova = "Nu_Decl_Unica_Exp";
template <Coluna... tabelas> bool SemDocumento(const Row &nota)
{
    const QVariantList key = {nota.integer("Id_Sequencia")};
    return !(ExisteRegistro(QLatin1String(tabelas.nome), u"Id_Sequencia_PAI = ?"_s, key) || ...);
}
bool outroModelo(const Row &nota) { return nota.text("Nu_Chave_Acesso_NF").mid(20, 2) != u"55"; }
constexpr auto numeroDaNota = Legivel<"Nu_CNPJ_Emitente", "Nu_Serie", "Nu_NotaFiscal">;
constexpr auto provaDireta = AoVerificar(std::to_array<Regra>({
    {"1290130", SemDocumento<"REINTEGRA_EXP_DIRETA_DE", "REINTEGRA_EXP_DIRETA_DSE", "REINTEGRA_EXP_DIRETA_DUE">, prova,
     Prossegue, numeroDaNota},
    {"1290135", TambemEm<"REINTEGRA_VENDA_EXP_NF", "Nu_CNPJ_Emitente", "Da_Emissao", "Nu_Serie", "Nu_NotaFiscal">,
     chave, Prossegue, numeroDaNota},
    {"1290140", outroModelo, chave, Prossegue, numeroDaNota},
}));
constexpr auto provaVenda = AoVerificar(std::to_array<Regra>({
    {"1320150", SemDocumento<"REINTEGRA_VENDA_EXP_ECE", "REINTEGRA_VENDA_EXP_DSECE", "REINTEGRA_VENDA_EXP_DUECE">,
     prova, Prossegue, numeroDaNota},
    {"1320135", outroModelo, chave, Prossegue, numeroDaNota},
}));

// A line of a file tells the parts of the access key once more; each wrong one is named.
constexpr auto emitenteImportado = Quando(Importando, std::to_array<Regra>({
    {"9000070", CnpjInvalido<"Nu_CNPJ_Emitente">, "Nu_CNPJ_Emitente"},
    {"9129020|9132020", Todas<proprio, outroEmitente>, "Nu_CNPJ_Emitente"},
    {"9129030|9132040", Todas<daSucedida, outroEmitente>, "Nu_CNPJ_Emitente"},
}));
constexpr auto compradorImportado = Quando(Importando, std::to_array<Regra>({
    {"9000070", CnpjInvalido<"Nu_CNPJ_ECE">, "Nu_CNPJ_ECE"},
    {"9132030", Todas<proprio, vendaASiMesmo>, "Nu_CNPJ_ECE"},
    {"9132050", Todas<daSucedida, vendaASiMesmo>, "Nu_CNPJ_ECE"},
}));
constexpr Regra mesImportado[] = {AoImportar({"9129035|9132035", aposEvento, "Da_Emissao"})};
bool chaveDeZeros(const Row &nota) { return SoZeros(nota.text("Nu_Chave_Acesso_NF")); }
template <Coluna c, int primeiro, int tamanho> bool ForaDaChave(const Row &nota)
{
    return nota.text("Nu_Chave_Acesso_NF").mid(primeiro - 1, tamanho) != nota.text(c.nome);
}
template <Coluna tabela, Coluna total, Coluna base>
constexpr auto chaveImportada = Quando(Importando, std::to_array<Regra>({
    {"9000220", chaveDeZeros, chave},
    {"9000230", ForaDaChave<"Da_Emissao", 3, 4>, "Da_Emissao"},
    {"9000240", ForaDaChave<"Nu_CNPJ_Emitente", 7, 14>, "Nu_CNPJ_Emitente"},
    {"9000250", ForaDaChave<"Nu_Serie", 23, 3>, "Nu_Serie"},
    {"9000260", ForaDaChave<"Nu_NotaFiscal", 26, 9>, "Nu_NotaFiscal"},
    {"9000110", antesDoReintegra, "Da_Emissao"},
    {"9000120", outroPeriodo, "Da_Emissao"},
    {"9000130", Zerado<total>, total.nome},
    {"9000140", Zerado<base>, base.nome},
    {"9000150", Maior<base, total>, base.nome},
    {"9000160", mesmaNota<tabela>, SemCampo},
}));
constexpr auto diretaImportada = chaveImportada<"REINTEGRA_EXP_DIRETA_NF", "Va_Total_NF", "Va_BC_Reintegra">;
constexpr auto vendaImportada = chaveImportada<"REINTEGRA_VENDA_EXP_NF", "Va_Total_NF_ECE", "Va_BC_ECE">;

// ---- Export documents ----

template <Coluna c, auto valida> bool Invalido(const Row &row) { return !valida(row.text(c.nome)); }
bool semNota(const Row &row) { return row.integer("Id_Sequencia_PAI") == 0; }

// A register of export belongs to one declaration, whatever the number of its invoices.
template <Coluna tabela> bool OutraDeclaracao(const Row &row)
{
    // Two ranges of the index, for thousands of invoices may name the same declaration.
    const auto exists = [&](const QString &condition) {
        return ExisteRegistro(QLatin1String(tabela.nome), u"Id_Declaracao = ? AND Nu_Reg_Exp = ? AND "_s + condition,
                              {gDeclaracao.Id_Declaracao, row.text("Nu_Reg_Exp"), row.text("Nu_Decl_Exp")});
    };
    return exists(u"Nu_Decl_Exp < ?"_s) || exists(u"Nu_Decl_Exp > ?"_s);
}
constexpr auto registroInvalido = Invalido<"Nu_Reg_Exp", ValidaRegistroExportacao>;
constexpr auto declaracaoInvalida = Invalido<"Nu_Decl_Exp", ValidaDeclaracaoExportacao>;
constexpr Regra registro[] = {
    Quando(Digitando | Verificando, {"1300010|1330010", Vazio<"Nu_Reg_Exp">, "Nu_Reg_Exp"}),
    AoDigitar({"1300020|1330020", registroInvalido, "Nu_Reg_Exp"}),
    AoVerificar({"1300100|1330100", registroInvalido, "Nu_Reg_Exp", MessageBox::Error, Legivel<"Nu_Reg_Exp">}),
};
constexpr auto declaracao = std::to_array<Regra>({
    Quando(Digitando | Verificando, {"1300030|1330030", Vazio<"Nu_Decl_Exp">, "Nu_Decl_Exp"}),
    Quando(NaoVerificando, {"1300040|1330040|9000200", declaracaoInvalida, "Nu_Decl_Exp"}),
    AoVerificar({"1300110|1330110", declaracaoInvalida, "Nu_Decl_Exp", MessageBox::Error, Legivel<"Nu_Decl_Exp">}),
    AoImportar({"9130020|9133020", semNota, SemCampo}),
});
template <Coluna tabela> constexpr auto registroRepetido = std::to_array<Regra>({
    {"1300050|1330050|9000080", Repetida<tabela, "Id_Sequencia_PAI", "Nu_Reg_Exp", "Nu_Decl_Exp">, "Nu_Reg_Exp"},
    {"1300055|1330055|9000180", OutraDeclaracao<tabela>, "Nu_Reg_Exp"},
});
constexpr auto de = Junta(declaracao, registroRepetido<"REINTEGRA_EXP_DIRETA_DE">);
constexpr auto deComercial = Junta(declaracao, Quando(NaoVerificando, registroRepetido<"REINTEGRA_VENDA_EXP_ECE">));
constexpr auto deNasDuas = AoVerificar(std::to_array<Regra>({
    {"1300060", TambemEm<"REINTEGRA_VENDA_EXP_ECE", "Nu_Reg_Exp">, "Nu_Reg_Exp", Prossegue, Legivel<"Nu_Reg_Exp">},
    {"1300065", TambemEm<"REINTEGRA_VENDA_EXP_ECE", "Nu_Decl_Exp">, "Nu_Decl_Exp", Prossegue, Legivel<"Nu_Decl_Exp">},
}));

template <Coluna tabela> constexpr auto simplificada = std::to_array<Regra>({
    {"1310010|1340010|9000210", Vazio<"Nu_Decl_Exp">, "Nu_Decl_Exp"},
    {"1310020|1340020|9000210", Invalido<"Nu_Decl_Exp", ValidaDeclaracaoSimplificada>, "Nu_Decl_Exp"},
    AoImportar({"9131020|9134020", semNota, SemCampo}),
    {"1310030|1340030|9000080", Repetida<tabela, "Id_Sequencia_PAI", "Nu_Decl_Exp">, "Nu_Decl_Exp"},
});
constexpr auto dse = simplificada<"REINTEGRA_EXP_DIRETA_DSE">;
constexpr auto dseNasDuas = AoVerificar(std::to_array<Regra>({
    {"1310065", TambemEm<"REINTEGRA_VENDA_EXP_DSECE", "Nu_Decl_Exp">, "Nu_Decl_Exp", Prossegue, Legivel<"Nu_Decl_Exp">},
}));
constexpr auto dseComercial = Quando(NaoVerificando, simplificada<"REINTEGRA_VENDA_EXP_DSECE">);
constexpr Regra dseComercialGravada[] = {AoVerificar(
    {"1340100", Invalido<"Nu_Decl_Exp", SoDigitos>, "Nu_Decl_Exp", MessageBox::Error, Legivel<"Nu_Decl_Exp">})};

// "20BR0000000010": year, country, number and check digit
QString due(const Row &row) { return row.text("Nu_Decl_Unica_Exp"); }
constexpr auto numeroDUE = Legivel<"Nu_Decl_Unica_Exp">;
bool foraDoFormato(const Row &row)
{
    const QString country = due(row).mid(2, 2);
    return !SoDigitos(due(row).left(2)) || !SoDigitos(due(row).mid(4)) || country.contains(u' ')
        || ClassificaTexto(country) == OutroTexto;
}
bool outroPais(const Row &row) { return due(row).mid(2, 2) != u"BR"; }
int ano(const QString &texto) { return texto.left(2).toInt(); }
// Goods that were sold at the beginning of a year may have left the country with a declaration of the year before.
template <Coluna notas> bool AntesDaNota(const Row &row)
{
    const QString month = RetornaCampo(QLatin1String(notas.nome), u"Da_Emissao"_s, u"Id_Sequencia = ?"_s,
                                       {row.integer("Id_Sequencia_PAI")});
    return ano(month) > ano(due(row)) && !(gCredito.Reintegra.In_Trimestre == "1" && TrimestreDoPeriodo(month) == u"1");
}
bool aposTransmissao(const Row &row) { return ano(due(row)) > ano(gDeclaracao.Da_Transmissao_Declaracao.mid(6)); }
template <Coluna tabela> constexpr auto unica = std::to_array<Regra>({
    {"1390010|1400010|9000210", Vazio<"Nu_Decl_Unica_Exp">, "Nu_Decl_Unica_Exp"},
    AoVerificar({"1390100|1400100", foraDoFormato, "Nu_Decl_Unica_Exp", MessageBox::Error, numeroDUE}),
    AoVerificar({"1390220|1400220", outroPais, "Nu_Decl_Unica_Exp", MessageBox::Error, numeroDUE}),
    {"1390020|1400020|9000210", Invalido<"Nu_Decl_Unica_Exp", ValidaNumeroDUE>, "Nu_Decl_Unica_Exp"},
    AoImportar({"9139020|9140020", semNota, SemCampo}),
    {"1390030|1400030|9000080", Repetida<tabela, "Id_Sequencia_PAI", "Nu_Decl_Unica_Exp">, "Nu_Decl_Unica_Exp"},
});
template <Coluna notas> constexpr auto anoDaUnica = AoVerificar(std::to_array<Regra>({
    Encerra(Vazio<"Nu_Decl_Unica_Exp">),
    {"1390200|1400200", AntesDaNota<notas>, "Nu_Decl_Unica_Exp", Prossegue, numeroDUE},
    {"1390210|1400210", aposTransmissao, "Nu_Decl_Unica_Exp", Prossegue, numeroDUE},
}));
constexpr auto dueDireta = unica<"REINTEGRA_EXP_DIRETA_DUE">, dueComercial = unica<"REINTEGRA_VENDA_EXP_DUECE">;
constexpr auto anoDireta = Junta(anoDaUnica<"REINTEGRA_EXP_DIRETA_NF">, AoVerificar(std::to_array<Regra>({
    {"1390065", TambemEm<"REINTEGRA_VENDA_EXP_DUECE", "Nu_Decl_Unica_Exp">, "Nu_Decl_Unica_Exp", Prossegue, numeroDUE},
})));
constexpr auto anoComercial = anoDaUnica<"REINTEGRA_VENDA_EXP_NF">;

constexpr RegrasFicha regras[] = {
    {"127", credito}, {"128", bens},
    {"129", direta}, {"129", provaDireta}, {"132", venda}, {"132", provaVenda},
    {"129 132", emitenteImportado}, {"132", compradorImportado}, {"129 132", mesImportado},
    {"129", diretaImportada}, {"132", vendaImportada},
    {"130 133", registro}, {"130", de}, {"130", deNasDuas}, {"133", deComercial},
    {"131", dse}, {"131", dseNasDuas}, {"134", dseComercial}, {"134", dseComercialGravada},
    {"139", dueDireta}, {"139", anoDireta}, {"140", dueComercial}, {"140", anoComercial},
};

} // namespace

extern const std::span<const RegrasFicha> RegrasReintegra = regras;

bool DuasDeclaracoes() { return trimestreDoCredito() >= u"20144"; }

void Verifica_Ficha_Bens_Exportados_Reintegra(const QString &ficha)
{
    Query row = LinhasDaFicha(u"127"_s);
    if (!row.next())
        return;
    const bool any = LinhasDaFicha(ficha).next();
    if (any)
        GravaFalhas(notasDosBens, row, {.ficha = ficha});
    VerificaLinhas(ficha, u"1280000"_s);
    if (any) {
        GravaFalhas(somaDosBens, row, {.ficha = ficha});
        verificaMenorAliquota(ficha);
    }
    GravaFalhas(declaracoes, row, {.ficha = ficha});
}

void Verifica_Ficha_Notas_Reintegra(const QString &ficha)
{
    VerificaLinhas(ficha);
    // An invoice of the last month of a quarter counts in that one or in the next.
    const TipoCreditoReintegra &credit = gCredito.Reintegra;
    const QString quarter = trimestreDoCredito(), before = UltimoMesTrimestreAnterior(quarter),
        last = credit.In_Ano + UltimoMesTrimestre(credit.In_Trimestre);
    for (Query row(u"SELECT c.In_Trimestre, c.In_Ano, count(*) AS Notas, min(n.Id_Sequencia) AS Id_Sequencia, n.N "
                   "FROM INF_CRED_REINTEGRA c JOIN DECLARACAO d USING (Id_Declaracao) CROSS JOIN %1 n CROSS JOIN %1 o "
                   "ON o.Id_Declaracao = c.Id_Declaracao AND o.Nu_CNPJ_Emitente = n.Nu_CNPJ_Emitente "
                   "AND o.Da_Emissao = n.Da_Emissao AND o.Nu_Serie = n.Nu_Serie AND o.Nu_NotaFiscal = n.Nu_NotaFiscal "
                   "WHERE n.Id_Declaracao = ? AND n.Da_Emissao IN (?, ?) AND c.In_Ano || c.In_Trimestre <> ? AND %2 "
                   "GROUP BY c.Id_Declaracao"_s.arg(RetornaTabelaFicha(ficha), DocumentosEmUso),
                   {gDeclaracao.Id_Declaracao, before.mid(2), last.mid(2), quarter}); row.next();) {
        Pendencia place = LugarDaLinha(u"02"_s, ficha, row);
        place.codigo = CodigoDaFicha("1290160|1320160", ficha);
        place.valores = {row.text("Notas"), row.text("In_Trimestre"), row.text("In_Ano")};
        GravaPendencia(place, chave);
    }
}
