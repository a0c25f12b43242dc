#include "exportacoes.h"

#include "framework/identificadores.h"
#include "framework/registros.h"

// These lists come from files with semicolons. The rules see the fields as the file has them, dates and amounts too.

namespace {

// ---- Companies ----

// The columns for the same in the different fichas
constexpr const char *estabelecimento = "Nu_CNPJ_Emitente Nu_CNPJ Nu_CNPJ_Beneficiado",
                     *valores = "Va_Total Va_Despacho Va_Exportadora Va_Transferencia";
QString doRegistro(const Row &row, const char *columns)
{
    for (const QByteArray &column : QByteArray(columns).split(' '))
        if (row.has(column))
            return row.text(column);
    return {};
}

QString establishment(const Row &row) { return doRegistro(row, estabelecimento); }
// Whether a number begins like that of the declarant or of the company that he succeeded.
bool own(const QString &cnpj, int digits)
{
    return cnpj.left(digits) == gDeclaracao.Nu_CPF_CNPJ.left(digits)
        || (!gCredito.Nu_CNPJ_Sucedida.vazio() && cnpj.left(digits) == gCredito.Nu_CNPJ_Sucedida.left(digits));
}
bool invalid(const QString &cnpj) { return cnpj.size() != 14 || !SoDigitos(cnpj) || !ValidaCNPJ(cnpj); }

bool cnpjInvalido(const Row &row) { return invalid(establishment(row)); }
bool outraEmpresa(const Row &row) { return !own(establishment(row), 8); }
bool proprioEstabelecimento(const Row &row) { return own(establishment(row), 12); }
bool exportadoraInvalida(const Row &row) { return invalid(row.text("Nu_CNPJ_Exportadora")); }
bool exportadoraPropria(const Row &row)
{
    return row.text("Nu_CNPJ_Exportadora").left(8) == gDeclaracao.Nu_CPF_CNPJ.left(8);
}

// ---- Days and months ----

// What is told must lie in a quarter that had ended when the document was verified, or today before the first time. A
// clock that is behind does not count: the document was created on another day.
QDate verified()
{
    const auto day = [](const QString &date) { return QDate::fromString(date, u"ddMMyyyy"_s); };
    const QDate date = day(gDeclaracao.Da_Verificacao_Declaracao);
    return std::max(date.isValid() ? date : QDate::currentDate(), day(gDeclaracao.Da_Criacao_Declaracao));
}
QDate firstOfQuarter(QDate day) { return {day.year(), (day.month() - 1) / 3 * 3 + 1, 1}; }
int year(const Row &row) { return row.text("Ano_Mes_Trimestre").left(4).toInt(); }
int month(const Row &row) { return row.text("Ano_Mes_Trimestre").right(2).toInt(); }

bool anoForaDoPrazo(const Row &row) { return year(row) < 1999 || year(row) > verified().year(); }
bool mesInvalido(const Row &row) { return month(row) < 1 || month(row) > 12; }
bool depoisDeMarcoDe1999(const Row &row) { return year(row) == 1999 && month(row) > 3; }
bool trimestreAberto(const Row &row)
{
    const QDate quarter = firstOfQuarter(verified());
    return year(row) == quarter.year() && month(row) >= quarter.month();
}

template <Coluna c> QDate Dia(const Row &row)
{
    const QString text = row.text(c.nome);
    return text.size() == 10 ? QDate::fromString(text, u"dd/MM/yyyy"_s) : QDate();
}
template <Coluna c> bool DiaInvalido(const Row &row) { return !Dia<c>(row).isValid(); }
bool emissaoForaDoPrazo(const Row &row)
{
    const QDate day = Dia<"Da_Emissao">(row);
    return day.year() < 1999 || day >= firstOfQuarter(verified());
}
bool emissaoDepoisDeMarcoDe1999(const Row &row)
{
    const QDate day = Dia<"Da_Emissao">(row);
    return day.year() == 1999 && day.month() > 3;
}
bool embarqueForaDoPrazo(const Row &row)
{
    const QDate day = Dia<"Da_Embarque">(row);
    return day.year() < 1999 || day > verified();
}

// ---- Texts and amounts ----

template <Coluna c, int tamanho> bool OutroTamanho(const Row &row) { return row.text(c.nome).size() != tamanho; }
template <Coluna c, int tamanho> bool Longo(const Row &row) { return row.text(c.nome).size() > tamanho; }
template <Coluna c> bool ComOutrosSinais(const Row &row) { return !SoDigitos(row.text(c.nome)); }
bool notaLonga(const Row &row)
{
    return row.text("Nu_NotaFiscal").size() > (row.has("Nu_CNPJ_Beneficiado") ? 6 : 9);
}
bool serieInvalida(const Row &row)
{
    static const QRegularExpression plain(u"^[ 0-9A-Za-z]*$"_s);
    return !plain.match(row.text("Nu_Serie")).hasMatch();
}

QString amount(const Row &row) { return doRegistro(row, valores); }
template <int tamanho> bool ValorLongo(const Row &row) { return amount(row).size() > tamanho; }
bool valorInvalido(const Row &row)
{
    QString text = amount(row);
    return !ValidaNumeroTexto(text, 2, true);
}
// More whole digits than a column keeps to the cent
bool despachoGrande(const Row &row)
{
    return Money::fromText(amount(row).replace(u'.', u',')) >= Money::fromCents(1'000'000'000'000'000);
}

// ---- The lists; each begins with what all have ----

template <size_t n> constexpr auto DoArquivo(std::array<Regra, n> rules)
{
    for (Regra &rule : rules)
        rule.momentos = Importando;
    return rules;
}

constexpr auto todas = DoArquivo(std::to_array<Regra>({
    {"0170050|0180050|0190050|0200050", cnpjInvalido, estabelecimento},
    {"0170060|0180060|0190060|0200060", outraEmpresa, estabelecimento},
    {"0170070|0180090|0190090|0200070", OutroTamanho<"Ano_Mes_Trimestre", 6>, "Ano_Mes_Trimestre"},
    {"0170080|0180100|0190100|0200080", ComOutrosSinais<"Ano_Mes_Trimestre">, "Ano_Mes_Trimestre"},
    {"0170090|0180110|0190110|0200090", anoForaDoPrazo, "Ano_Mes_Trimestre"},
    {"0170100|0180120|0190120|0200100", mesInvalido, "Ano_Mes_Trimestre"},
    {"0170110|0180130|0190130|0200110", depoisDeMarcoDe1999, "Ano_Mes_Trimestre"},
    {"0170120|0180140|0190140|0200120", trimestreAberto, "Ano_Mes_Trimestre"},
}));
constexpr auto notas = DoArquivo(std::to_array<Regra>({
    {"0170130|0190150|0200130", notaLonga, "Nu_NotaFiscal"},
    {"0170140|0190160|0200140", ComOutrosSinais<"Nu_NotaFiscal">, "Nu_NotaFiscal"},
    {"0170150|0190170|0200150", Longo<"Nu_Serie", 3>, "Nu_Serie"},
    {"0170155|0190175|0200155", serieInvalida, "Nu_Serie"},
    {"0170160|0190180|0200160", DiaInvalido<"Da_Emissao">, "Da_Emissao"},
    {"0170170|0190190|0200170", emissaoForaDoPrazo, "Da_Emissao"},
    {"0170175|0190195|0200175", emissaoDepoisDeMarcoDe1999, "Da_Emissao"},
    {"0170180|0190200|0200180", ValorLongo<15>, valores},
    {"0170190|0190210|0200190", valorInvalido, valores},
}));
constexpr auto registros = DoArquivo(std::to_array<Regra>({
    {"0170200|0180070", OutroTamanho<"Nu_Registro", 12>, "Nu_Registro"},
    {"0170210|0180080", ComOutrosSinais<"Nu_Registro">, "Nu_Registro"},
}));
constexpr auto despachos = DoArquivo(std::to_array<Regra>({
    {"0180150", Longo<"No_Destinatario", 115>, "No_Destinatario"},
    {"0180160", OutroTamanho<"Co_Pais", 3>, "Co_Pais"},
    {"0180165", ComOutrosSinais<"Co_Pais">, "Co_Pais"},
    {"0180170", OutroTamanho<"Nu_Despacho", 11>, "Nu_Despacho"},
    {"0180180", ComOutrosSinais<"Nu_Despacho">, "Nu_Despacho"},
    {"0180190", DiaInvalido<"Da_Embarque">, "Da_Embarque"},
    {"0180200", embarqueForaDoPrazo, "Da_Embarque"},
    {"0180210", ValorLongo<18>, valores},
    {"0180220", valorInvalido, valores},
    {"0180210", despachoGrande, valores},
    {"0180230", OutroTamanho<"Co_Moeda", 3>, "Co_Moeda"},
    {"0180235", ComOutrosSinais<"Co_Moeda">, "Co_Moeda"},
}));
constexpr auto exportadoras = DoArquivo(std::to_array<Regra>({
    {"0190070", exportadoraInvalida, "Nu_CNPJ_Exportadora"},
    {"0190080", exportadoraPropria, "Nu_CNPJ_Exportadora"},
}));
constexpr auto beneficiados = DoArquivo(std::to_array<Regra>({{"0200065", proprioEstabelecimento, estabelecimento}}));

constexpr auto diretas = Junta(todas, notas, registros);
constexpr auto exportacoes = Junta(todas, registros, despachos);
constexpr auto vendas = Junta(todas, exportadoras, notas);
constexpr auto transferencias = Junta(todas, beneficiados, notas);
constexpr RegrasFicha regras[] = {
    {"017", diretas}, {"018", exportacoes}, {"019", vendas}, {"020", transferencias}};

} // namespace

extern const std::span<const RegrasFicha> RegrasExportacoesIPI = regras;
