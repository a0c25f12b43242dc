#include "saldo_negativo.h"

#include "credits/condicoes_credito.h"
#include "framework/consultas.h"
#include "framework/dicionario.h"

namespace {

constexpr int Pergunta = MessageBox::InformationYesNo;

bool irpj() { return gDeclaracao.Co_Tipo_Credito == "02"; }
bool anual() { return gCredito.SaldoNegativo.Co_Forma_Apuracao == "01"; }
bool trimestral() { return gCredito.SaldoNegativo.Co_Forma_Apuracao == "02"; }
QString primeiroDia() { return gCredito.SaldoNegativo.Da_Inicial; }
QString ultimoDia() { return gCredito.SaldoNegativo.Da_Final; }
QString mesDe(const QString &data) { return data.mid(2, 2); }
QString anoDe(const QString &data) { return data.right(4); }
// Months are texts of two digits.
bool foraDosMeses(const QString &mes) { return mes < mesDe(primeiroDia()) || mes > mesDe(ultimoDia()); }

// ---- Withholdings (029, 036) ----

constexpr const char *fonte = "Nu_CNPJ_FontePagadora";

bool fonteInvalida(const Row &row) { return !ValidaCPF_CNPJ(row.text(fonte)); }
// Withheld by the credit's own company, which only some revenues of IRPJ allow
template <bool sucedida> bool fontePropria(const Row &row)
{
    return gCredito.deSucedida() == sucedida && row.text(fonte).left(8) == RaizCnpjCredito()
        && !(irpj() && Um<"Co_Receita", "3426 8045">(row));
}
bool retencaoRepetida(const Row &row)
{
    return ExisteOutraLinha(u"SALDO_NEGATIVO_IRRF"_s, row, {fonte, "Co_Receita"});
}

constexpr auto retencaoFonte = std::to_array<Regra>({
    {"0290020|0360030", SemCodigo<"Co_Receita">, "Co_Recvar"},
    {"0290030|0360040", Vazio<"Nu_CNPJ_FontePagadora">, fonte},
    {"0290040|0360050", fonteInvalida, fonte},
    {"0290045|0360055", fontePropria<false>, fonte},
    {"0290043|0360053", fontePropria<true>, fonte},
});
constexpr auto retencaoValor = std::to_array<Regra>({
    {"0290050|0360060", Zerado<"Va_Imposto">, "Va_Imposto"},
    {"0290070|0360070", retencaoRepetida, fonte},
});
constexpr auto retencaoCSLL = Junta(retencaoFonte, retencaoValor);

// An import tells whether the table has the revenue and, for IRPJ, one variation of it from another.
bool negativa(const Row &row) { return row.money("Va_Imposto") < Money(); }
bool linhaRepetida(const Row &row)
{
    return !negativa(row) && ExisteRegistro(u"SALDO_NEGATIVO_IRRF"_s,
        u"Id_Declaracao = ? AND Nu_CNPJ_FontePagadora = ? AND Co_Receita = ? AND (? OR Co_Variacao = ?) "
        "AND In_Orgao_Publico = ?"_s,
        {gDeclaracao.Id_Declaracao, row.text(fonte), row.text("Co_Receita"), !irpj(), row.text("Co_Variacao"),
         row.flag("In_Orgao_Publico")});
}
template <bool sucedida> bool linhaPropria(const Row &row) { return !negativa(row) && fontePropria<sucedida>(row); }
template <bool publico> bool receitaDesconhecida(const Row &row)
{
    return row.flag("In_Orgao_Publico") == publico
        && !ExisteRegistro(u"CB_RECEITA_IRRF_SALDO_NEGATIVO"_s,
            u"Co_Receita = ? AND In_Retencao_Orgao_Publico = ? AND In_Tipo_Tributo <> ?"_s,
            {row.text("Co_Receita"), publico ? u"1"_s : u"0"_s, irpj() ? u"2"_s : u"1"_s});
}
constexpr Regra retencaoImportada[] = {
    AoImportar({"9029040|9036040", Zerado<"Va_Imposto">, "Va_Imposto"}),
    AoImportar({"9000080", linhaRepetida, fonte, Prossegue}),
    AoImportar({"9029020|9036020", linhaPropria<false>, fonte, Prossegue}),
    AoImportar({"9029030|9036030", linhaPropria<true>, fonte, Prossegue}),
};
constexpr Regra receitaImportada[] = {
    {"9029050|9036050", receitaDesconhecida<true>, "Co_Receita"},
    {"9029060|9036060", receitaDesconhecida<false>, "Co_Receita"},
};
const Importacao importacoes[] = {{.fichas = "029 036", .regras = {receitaImportada}}};

// ---- Payments (030, 037) ----

constexpr auto dispensaPeriodo = Um<"Co_Tipo_Pagamento", "00 04">;
constexpr auto deEstimativa = Um<"Co_Tipo_Pagamento", "04">;
QString periodo(const Row &row) { return row.text("Da_Periodo_Apuracao"); }

// Year and month must each lie in the credit's period. What offset an estimate was paid for another one.
bool foraDoCredito(const Row &row)
{
    const QString year = anoDe(periodo(row));
    return !deEstimativa(row)
        && (year < anoDe(primeiroDia()) || year > anoDe(ultimoDia()) || foraDosMeses(mesDe(periodo(row))));
}
bool outroAno(const Row &row)
{
    const QString year = anoDe(periodo(row));
    return anual() ? !dispensaPeriodo(row) && year != anoDe(ultimoDia())
                   : trimestral() && Um<"Co_Tipo_Pagamento", "03">(row)
            && year != gCredito.SaldoNegativo.In_Ano_Apuracao.texto();
}
bool outroMes(const Row &row)
{
    return anual() && Um<"Co_Tipo_Pagamento", "01 02">(row) && foraDosMeses(mesDe(periodo(row)));
}

bool receitaErrada(const Row &row) { return !ValidaDVCodigoReceita(row.text("Co_Receita")); }
// No list has the codes that the user has added, nor those that pay IRPJ and CSLL together.
bool receitaSemLista(const Row &row)
{
    return ExisteRegistro(u"TRIBUTO"_s, u"substr(Co_Receita, 1, 4) = ? "
        "AND (In_VSC = '1' AND In_Grupo_Tributo = ? OR No_Receita LIKE '%IRPJ/CSLL%')"_s,
        {row.text("Co_Receita"), irpj() ? u"02"_s : u"08"_s});
}
// Whether a payment of these kinds, of IRPJ or of CSLL, has none of the revenue codes that they may have
template <bool deIrpj, Coluna tipos, Coluna receitas> bool outraReceita(const Row &row)
{
    return irpj() == deIrpj && Contem(tipos.nome, row.text("Co_Tipo_Pagamento"))
        && !Contem(receitas.nome, row.text("Co_Receita")) && !receitaSemLista(row);
}
// The other payments of CSLL have no list, but are none of another tax.
bool demaisDeOutroTributo(const Row &row)
{
    const QString code = row.text("Co_Receita");
    return !irpj() && Um<"Co_Tipo_Pagamento", "03">(row) && ExisteReceitaTributo(code)
        && !ExisteRegistro(u"TRIBUTO"_s, u"substr(Co_Receita, 1, 4) = ? "
               "AND (In_Grupo_Tributo = '08' OR No_Receita LIKE '%CSLL%')"_s, {code});
}
constexpr auto receitas = std::to_array<Regra>({
    {"0300060", outraReceita<true, "01 03",
        "2089 2319 2362 2917 3317 3548 3551 5993 6677 6692 6704 7429 7581 9017 9032 9058 9210 0231">, "Co_Receita"},
    {"0300070", outraReceita<true, "04",
        "0220 0561 0588 0924 1599 1708 2319 2362 2089 2390 2430 2456 2917 3317 3373 3548 3551 3208 5204 5993 5625 8045 "
        "9210 9385">, "Co_Receita"},
    {"0300080", outraReceita<true, "02", "3551">, "Co_Receita"},
    AoDigitar({"0370060", outraReceita<false, "01",
        "1804 2030 2372 2469 2484 2973 3657 6012 7485 7647 9235">, "Co_Receita"}),
    AoDigitar({"0370070", outraReceita<false, "04",
        "1804 2030 2372 2469 2484 2973 3657 6012 6758 6773 9235">, "Co_Receita"}),
    AoVerificar({"0370060", outraReceita<false, "01",
        "1804 2030 2372 2469 2484 2973 3657 6012 9235 7485 7647 6758 6773">, "Co_Receita"}),
    AoVerificar({"0370070", outraReceita<false, "04",
        "1804 2030 2372 2469 2484 2973 3657 6012 9235 7485 7647 6758 6773">, "Co_Receita"}),
    {"0370060", demaisDeOutroTributo, "Co_Receita"},
    {"0370080", outraReceita<false, "02", "1804">, "Co_Receita"},
});

constexpr const char *mesEstimativa = "In_Mes_PA_Estimativa_Compensada";
bool semEstimativa(const Row &row)
{
    return deEstimativa(row) && !trimestral() && SemCodigo<"In_Mes_PA_Estimativa_Compensada">(row);
}
// Since October 2002 estimates are offset by a declaration.
bool estimativaDe2002(const Row &row)
{
    return deEstimativa(row) && !trimestral() && Um<"In_Mes_PA_Estimativa_Compensada", "10 11 12">(row)
        && row.text("In_Ano_PA_Estimativa_Compensada") == u"2002";
}
bool estimativaFora(const Row &row)
{
    return deEstimativa(row) && !trimestral() && !estimativaDe2002(row) && foraDosMeses(row.text(mesEstimativa));
}
bool utilizaMaisQue(const Row &row, const char *valor) { return row.money("Va_Utilizado_Periodo") > row.money(valor); }
bool acimaDoPrincipal(const Row &row) { return !dispensaPeriodo(row) && utilizaMaisQue(row, "Va_Principal"); }
bool acimaDoTotal(const Row &row) { return deEstimativa(row) && utilizaMaisQue(row, "Va_Total_Darf"); }
// A tax may have been paid twice on one day.
bool pagamentoIgual(const Row &row)
{
    return ExisteOutraLinha(u"SALDO_NEGATIVO_PAGAMENTOS"_s, row,
        {"Da_Arrecadacao", "Co_Receita", "Da_Periodo_Apuracao", "Nu_Referencia", "Da_Vencimento", "Va_Total_Darf"});
}
bool pagaDepois(const Row &row) { return deEstimativa(row) && Posterior(row.text("Da_Arrecadacao"), ultimoDia()); }

constexpr auto pagamento = Junta(std::to_array<Regra>({
    {"0300010|0370010", SemCodigo<"Co_Tipo_Pagamento">, "Co_Tipo_Pagamento"},
    AoDigitar({"0300036|0370036", Vazio<"Nu_CNPJ_Pagamento">, "Nu_CNPJ_Pagamento"}),
    {"0300020|0370020", Vazio<"Da_Periodo_Apuracao">, "Da_Periodo_Apuracao"},
    AoVerificar({"0300030|0370030", DataInvalida<"Da_Periodo_Apuracao">, "Da_Periodo_Apuracao"}),
    AoVerificar({"0300038|0370038", foraDoCredito, "Da_Periodo_Apuracao", Prossegue}),
    {"0300035|0370035", outroAno, "Da_Periodo_Apuracao"},
    {"0300037|0370037", outroMes, "Da_Periodo_Apuracao"},
    {"0300040|0370040", Vazio<"Co_Receita">, "Co_Receita"},
    {"0300050|0370050", receitaErrada, "Co_Receita"},
}), receitas, std::to_array<Regra>({
    {"0300090|0370090", Vazio<"Da_Vencimento">, "Da_Vencimento"},
    AoVerificar({"0300100|0370100", DataInvalida<"Da_Vencimento">, "Da_Vencimento"}),
    {"0300120|0370120", Zerado<"Va_Total_Darf">, "Va_Total_Darf"},
    {"0300130|0370130", Zerado<"Va_Utilizado_Periodo">, "Va_Utilizado_Periodo"},
    {"0300127|0370127", semEstimativa, mesEstimativa},
    {"0300128|0370128", estimativaDe2002, mesEstimativa, Prossegue},
    {"0300129|0370129", estimativaFora, mesEstimativa, Prossegue},
    {"0300150|0370150", acimaDoPrincipal, "Va_Utilizado_Periodo"},
    {"0300160|0370160", Vazio<"Da_Arrecadacao">, "Da_Arrecadacao"},
    {"0300170|0370170", DataInvalida<"Da_Arrecadacao">, "Da_Arrecadacao"},
    {"0300180|0370180", pagamentoIgual, "Da_Arrecadacao", Pergunta},
    AoDigitar({"0300175|0370175", pagaDepois, "Da_Arrecadacao", Pergunta}),
    AoVerificar({"0300175|0370175", pagaDepois, "Da_Arrecadacao"}),
    AoDigitar({"0300110|0370110", Antes<"Da_Vencimento", "Da_Periodo_Apuracao">, "Da_Vencimento", Pergunta}),
    AoDigitar({"0300115|0370115", Antes<"Da_Arrecadacao", "Da_Periodo_Apuracao">, "Da_Arrecadacao", Pergunta}),
    AoDigitar({"0300117|0370117", Antes<"Da_Arrecadacao", "Da_Vencimento">, "Da_Arrecadacao", Pergunta}),
    AoDigitar({"0300125|0370125", MenosDeDezReais<"Va_Total_Darf">, "Va_Total_Darf", Pergunta}),
    AoDigitar({"0300140|0370140", acimaDoTotal, "Va_Utilizado_Periodo", Pergunta}),
}));

// ---- Estimates (031 to 033, 038 to 040) and variable income (161) ----

// Each is of one month of the credit.
bool mesFora(const Row &row)
{
    return row.text("In_Ano_Apuracao") != anoDe(ultimoDia()) || foraDosMeses(row.text("In_Mes_Apuracao"));
}
QString mesEstimado(const Row &row) { return row.text("In_Ano_Apuracao") + row.text("In_Mes_Apuracao"); }
bool venceAntes(const Row &row) { return InverteData(row.text("Da_Vencimento")).left(6) < mesEstimado(row); }
bool keltaInvalida(const Row &row)
{
    return !Vazio<"Nu_Kelta">(row) && NumeroDocumentoInvalido(row.text("Nu_Kelta")) != NumeroAceito;
}
bool outroDocumento(const Row &row)
{
    return !Vazio<"Nu_Kelta">(row) && EspecieNumeroDocumento(row.text("Nu_Kelta")) % 4 != 3;
}
// Either a process or a declaration settled it.
bool naoUmNumero(const Row &row) { return Vazio<"Nu_Processo">(row) == Vazio<"Nu_Kelta">(row); }
// Until 2002 an estimate was offset without either.
bool naoUmNumeroDesde2003(const Row &row)
{
    return naoUmNumero(row) && !(Vazio<"Nu_Processo">(row) && row.integer("In_Ano_Apuracao") < 2003);
}

// Several amounts of one month that were settled together belong into one row.
template <Coluna tabela, Coluna... outras> bool estimativaRepetida(const Row &row)
{
    return ExisteOutraLinha(QLatin1String(tabela.nome), row,
                            {"In_Mes_Apuracao", "In_Ano_Apuracao", "Nu_Processo", outras.nome...});
}

// A declaration and its correction settled the month once.
template <Coluna tabela, Coluna valor> bool corrigidaRepetida(const Row &row)
{
    return EspecieNumeroDocumento(row.text("Nu_Kelta")) > 4
        && ExisteOutraLinha(QLatin1String(tabela.nome), row, {"In_Mes_Apuracao", "In_Ano_Apuracao", valor.nome});
}

// Whether another of these lists has a row of the same number: one estimate would count twice.
bool emOutraLista(const Row &row, std::initializer_list<const char *> fichas, const QString &colunas)
{
    QVariantList values = {gDeclaracao.Id_Declaracao};
    for (const QString &column : colunas.split(u", "_s))
        values.append(row.value(column.toLatin1()));
    return std::ranges::any_of(fichas, [&](const char *ficha) {
        const QString table = RetornaTabelaFicha(QLatin1String(ficha));
        return table != RetornaTabelaFicha(gFicha) && ExisteRegistro(table,
            u"Id_Declaracao = ? AND (%1) = (?%2)"_s.arg(colunas, u", ?"_s.repeated(values.size() - 2)), values);
    });
}
// A declaration uses one credit: it offset its debits with an earlier balance or with another tax. Its rows have no
// process, with which the index begins.
bool keltaEmOutraLista(const Row &row)
{
    return !Vazio<"Nu_Kelta">(row) && emOutraLista(row, {"031", "033"}, u"Nu_Processo, Nu_Kelta"_s);
}
// A process may hold several debts of one month.
bool processoEmOutraLista(const Row &row)
{
    return !Vazio<"Nu_Processo">(row)
        && emOutraLista(row, {"031", "032", "033"}, u"Nu_Processo, In_Ano_Apuracao, In_Mes_Apuracao"_s);
}
constexpr Regra keltaUnica[] = {{"0310185", keltaEmOutraLista, "Nu_Kelta"}};
constexpr Regra processoUnico[] = {{"0310187", processoEmOutraLista, "Nu_Processo", MessageBox::Information}};

// What all of them begin with
constexpr auto mes = std::to_array<Regra>({
    {"0310010|0380010|0320010|0390010|0330010|0400010|1610010", SemCodigo<"In_Mes_Apuracao">, "In_Mes_Apuracao"},
    {"0310020|0380020|0320020|0390020|0330020|0400020|1610020", mesFora, "In_Mes_Apuracao"},
});
constexpr auto vencimento = std::to_array<Regra>({
    {"0310030|0380030|0320030|0390030|0330030|0400030|1610030", Vazio<"Da_Vencimento">, "Da_Vencimento"},
    AoVerificar({"0310040|0380040|0320040|0390040|0330040|0400040|1610040", DataInvalida<"Da_Vencimento">,
                 "Da_Vencimento"}),
    {"0310045|0380045|0320045|0390045|0330045|0400045|1610045", venceAntes, "Da_Vencimento"},
});

constexpr auto parcelada = Junta(mes, vencimento, std::to_array<Regra>({
    {"0320050|0390050", Vazio<"Nu_Processo">, "Nu_Processo"},
    {"0320060|0390060", ProcessoInvalido<"Nu_Processo">, "Nu_Processo"},
    {"0320070|0390070", Zerado<"Va_Estimativa_Parcelada">, "Va_Estimativa_Parcelada"},
    {"0320080|0390080", estimativaRepetida<"SALDO_NEGATIVO_ESTIMATIVAS_PARCELADAS">, "Nu_Processo"},
}));
template <Coluna tabela, Coluna valor> constexpr auto compensada = Junta(mes, vencimento, std::to_array<Regra>({
    AoDigitar({"0230075", naoUmNumero, "Nu_Processo"}),
    AoVerificar({"0330050|0400050|1610050", naoUmNumero, "Nu_Processo"}),
    {"0330060|0400060|1610060", ProcessoInvalido<"Nu_Processo">, "Nu_Processo"},
    AoDigitar({"0330060|0400060|1610065", keltaInvalida, "Nu_Kelta"}),
    AoVerificar({"0330065|0400065|1610065", keltaInvalida, "Nu_Kelta"}),
    {"0330068|0400068|1610068", outroDocumento, "Nu_Kelta"},
    {"0330070|0400070|1610070", Zerado<valor>, valor.nome},
    {"0330080|0400080|1610080", estimativaRepetida<tabela, "Nu_Kelta">, "Nu_Processo"},
    {"0330090|0400090|1610090", corrigidaRepetida<tabela, valor>, "Nu_Kelta", MessageBox::Information},
}));

// The earlier period whose balance was used
constexpr auto deAno = Um<"Co_Forma_Apuracao_Anterior", "01">, deTrimestre = Um<"Co_Forma_Apuracao_Anterior", "02">;
QString inicio(const Row &row) { return row.text("Da_Inicial_Anterior"); }
QString fim(const Row &row) { return row.text("Da_Final_Anterior"); }
bool antesDe1997(const Row &row) { return row.integer("In_Ano_Apuracao_Anterior") < 1997; }
bool inicioAposFim(const Row &row) { return Posterior(inicio(row), fim(row)); }
bool doisAnos(const Row &row) { return anoDe(inicio(row)) != anoDe(fim(row)); }
bool outroTrimestre(const Row &row)
{
    const QString quarter = row.text("In_Trimestre_Apuracao_Anterior").right(1) + row.text("In_Ano_Apuracao_Anterior");
    const auto of = [](const QString &date) { return TrimestreDoPeriodo(date) + anoDe(date); };
    return quarter != of(inicio(row)) || quarter != of(fim(row));
}
// The balance of a year is declared in the exercise after it, that of a company that ends in the same year.
int exercicio(const Row &row) { return int(row.integer("In_Exercicio_Anterior")); }
bool noExercicio(const QString &data, const Row &row) { return anoDe(data).toInt() == exercicio(row); }
bool outroExercicio(const Row &row)
{
    const int year = anoDe(fim(row)).toInt();
    return year > exercicio(row) || year < exercicio(row) - 1;
}
bool anoInteiro(const Row &row) { return fim(row).startsWith(u"3112"); }
bool parteDeOutroAno(const Row &row)
{
    return !anoInteiro(row) && !(noExercicio(inicio(row), row) && noExercicio(fim(row), row));
}
bool anoDoExercicio(const Row &row)
{
    return anoInteiro(row) && (noExercicio(inicio(row), row) || noExercicio(fim(row), row));
}
bool naoAnterior(const Row &row) { return InverteData(fim(row)).left(6) >= mesEstimado(row); }
// A declaration uses one balance, while a process, or the books until 2002, may have used several for a month, also of
// companies that were taken over.
constexpr Coluna anteriores = "SALDO_NEGATIVO_ESTIMATIVAS_PERIODOS_ANTERIORES";
bool anteriorRepetida(const Row &row)
{
    return Vazio<"Nu_Kelta">(row)
        ? estimativaRepetida<anteriores, "Nu_Kelta", "Nu_CNPJ_Estabelecimento", "Da_Inicial_Anterior",
                             "Da_Final_Anterior">(row)
        : estimativaRepetida<anteriores, "Nu_Kelta">(row);
}
bool maisDeCincoAnos(const Row &row)
{
    const QString year = QString::number(row.integer("In_Ano_Apuracao") - 5), month = row.text("In_Mes_Apuracao");
    return Anterior(fim(row), DiasDoMes(year, month) + month + year);
}

constexpr auto numeros = std::to_array<Regra>({
    {"0310055|0380055", naoUmNumeroDesde2003, "Nu_Processo"},
    {"0310063|0380063", ProcessoInvalido<"Nu_Processo">, "Nu_Processo"},
    {"0310065|0380065", keltaInvalida, "Nu_Kelta"},
});
// The verification asks only a quarter for its days; a year without them has the wrong exercise.
template <auto quando> constexpr auto dias = std::to_array<Regra>({
    {"0310120|0380120", Todas<quando, Vazio<"Da_Inicial_Anterior">>, "Da_Inicial_Anterior"},
    {"0310130|0380130", Todas<quando, DataInvalida<"Da_Inicial_Anterior">>, "Da_Inicial_Anterior"},
    {"0310140|0380140", Todas<quando, Vazio<"Da_Final_Anterior">>, "Da_Final_Anterior"},
    {"0310150|0380150", Todas<quando, DataInvalida<"Da_Final_Anterior">>, "Da_Final_Anterior"},
    {"0310160|0380160", Todas<quando, inicioAposFim>, "Da_Final_Anterior"},
    {"0310165|0380165", Todas<quando, doisAnos>, "Da_Inicial_Anterior"},
});
constexpr auto anterior = Junta(mes, AoDigitar(numeros), vencimento, std::to_array<Regra>({
    {"0310050|0380050", Zerado<"Va_Estimativa_Compensada">, "Va_Estimativa_Compensada"},
}), AoVerificar(numeros), std::to_array<Regra>({
    {"0310057|0380057", Vazio<"Nu_CNPJ_Estabelecimento">, "Nu_CNPJ_Estabelecimento"},
    {"0310058|0380058", CnpjInvalido<"Nu_CNPJ_Estabelecimento">, "Nu_CNPJ_Estabelecimento"},
    {"0310060|0380060", SemCodigo<"Co_Forma_Apuracao_Anterior">, "Co_Forma_Apuracao_Anterior"},
    {"0310070|0380070", Todas<deAno, SemCodigo<"In_Exercicio_Anterior">>, "In_Exercicio_Anterior"},
    {"0310080|0380080", Todas<deTrimestre, SemCodigo<"In_Trimestre_Apuracao_Anterior">>,
     "In_Trimestre_Apuracao_Anterior"},
    {"0310090|0380090", Todas<deTrimestre, SemCodigo<"In_Ano_Apuracao_Anterior">>, "In_Ano_Apuracao_Anterior"},
    {"0310095|0380095", Todas<deTrimestre, antesDe1997>, "In_Ano_Apuracao_Anterior"},
}), AoDigitar(dias<Sempre>), AoVerificar(dias<deTrimestre>), std::to_array<Regra>({
    {"0310167|0380167", Todas<deTrimestre, outroTrimestre>, "Da_Inicial_Anterior"},
    {"0310166|0380166", Todas<deAno, outroExercicio>, "Da_Inicial_Anterior"},
    {"0310169|0380169", Todas<deAno, parteDeOutroAno>, "Da_Inicial_Anterior"},
    AoDigitar({"0310168|0380168", Todas<deAno, anoDoExercicio>, "Da_Inicial_Anterior", Confirma}),
    AoVerificar(Encerra(Nao<Um<"Co_Forma_Apuracao_Anterior", "01 02">>)),
    {"0310170|0380170", naoAnterior, "Da_Final_Anterior"},
    {"0310177|0380177", anteriorRepetida, "Nu_Processo"},
    {"0310178|0380178", corrigidaRepetida<anteriores, "Va_Estimativa_Compensada">, "Nu_Kelta", MessageBox::Information},
    AoDigitar({"0310175|0380175", maisDeCincoAnos, "Da_Final_Anterior", MessageBox::Information}),
    AoVerificar({"0310175|0380175", maisDeCincoAnos, "Da_Final_Anterior"}),
}));

constexpr auto outrosTributos =
    compensada<"SALDO_NEGATIVO_ESTIMATIVAS_OUTROS_TRIBUTOS", "Va_Estimativa_Compensada">;
constexpr auto rendaVariavel = compensada<"SALDO_NEGATIVO_COMPENSACAO_RENDA_VARIAVEL", "Va_Debito_Compensado">;

constexpr int NaoImportando = Digitando | Verificando;
// Of a row of IRPJ the amount is judged whatever is wrong with its source.
constexpr auto fonteIRPJ = Quando(NaoImportando, retencaoFonte);
constexpr auto valorIRPJ = Quando(NaoImportando, retencaoValor);
constexpr auto daCSLL = Quando(NaoImportando, retencaoCSLL);
constexpr RegrasFicha regras[] = {
    {"029", fonteIRPJ}, {"029", valorIRPJ}, {"036", daCSLL}, {"029 036", retencaoImportada},
    {"030 037", pagamento},
    {"031 038", anterior}, {"032 039", parcelada}, {"033 040", outrosTributos}, {"161", rendaVariavel},
    {"031 033 038 040", keltaUnica}, {"031 032 033 038 039 040", processoUnico},
};

} // namespace

extern const std::span<const RegrasFicha> RegrasSaldoNegativo = regras;
const std::span<const Importacao> ImportacaoSaldoNegativo = importacoes;
