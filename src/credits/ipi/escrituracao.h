#pragma once
#include "framework/periodos.h"
#include "framework/registros.h"
#include "ipi.h"

// What the lists have in common whose rows were entered in a book: in one of the credit's quarter (014 to 016), or in
// the book after it (021 to 023, 102).

// ---- Columns ----

// The columns of a period share the end of their names: In_Ano_Escrituracao_CP, In_Mes_Escrituracao_CP ...
template <size_t a, size_t b> consteval Coluna<a + b - 1> operator+(const Coluna<a> &nome, const Coluna<b> &fim)
{
    char text[a + b - 1]{};
    std::copy_n(fim.nome, b, std::copy_n(nome.nome, a - 1, text));
    return text;
}
template <Coluna texto> inline constexpr const char *NomeFixo = texto.nome;

template <Coluna fim> inline constexpr auto colunaAno = Coluna("In_Ano") + fim;
template <Coluna fim> inline constexpr auto colunaMes = Coluna("In_Mes") + fim;
template <Coluna fim> inline constexpr auto colunaParte = Coluna("In_Decendio") + fim;

// The period code of the columns
template <Coluna fim> QString PeriodoDaLinha(const Row &row)
{
    return PeriodoLivroIPI(row.text(colunaAno<fim>.nome), row.text(colunaMes<fim>.nome),
                           row.text(colunaParte<fim>.nome));
}
template <Coluna fim> inline constexpr auto SemPeriodo = Alguma<SemCodigo<colunaAno<fim>>, SemCodigo<colunaMes<fim>>>;

// ---- Rules ----

inline bool Matriz() { return gCredito.IPI.In_EhMatriz == "1"; }

// Conditions on a period code
template <Coluna fim, bool (*falha)(const QString &periodo)> bool NoPeriodo(const Row &row)
{
    return falha(PeriodoDaLinha<fim>(row));
}
bool QuinzenaForaDe2004(const QString &periodo);
bool DecendioDeCreditoAntigo(const QString &periodo);
bool ParteDesdeMaio2009(const QString &periodo);
// Whether it ends before the first term of the ressarcimento begins, or after the last has ended
bool ForaDosTermos(const QString &periodo);

// Which parts of a month the books after the quarter know
template <Coluna fim> inline constexpr auto PartesDoMes = std::to_array<Regra>({
    {"0210035|9021040|0220035|0230035|1020180", NoPeriodo<fim, QuinzenaForaDe2004>, colunaAno<fim>.nome},
    {"0210037|9021050|0220037|0230037|1020190", NoPeriodo<fim, DecendioDeCreditoAntigo>, colunaAno<fim>.nome},
    {"0210170|9021105|0220160|0230170|1020250", NoPeriodo<fim, ParteDesdeMaio2009>, colunaAno<fim>.nome},
});

// Whether the books of the quarter lack the period
bool ForaDoLivro(const QString &periodo);
template <Coluna fim> constexpr Regra EscritoNoLivro =
    AoDigitar({"0140100|0150170|0160090", NoPeriodo<fim, ForaDoLivro>, colunaParte<fim>.nome});

// ---- Fields ----

QList<Opcao> MesesDoTrimestre();            // of the credit
QList<Opcao> PartesNoTrimestre();           // of its books
QList<Opcao> PartesAposTrimestre();
QList<Opcao> AnosDosTermos();
QList<Opcao> AnosDoDocumento(int primeiro);             // up to the one after that in which it was made
template <int primeiro> QList<Opcao> AnosDesde() { return AnosDoDocumento(primeiro); }

// The period in a book of the credit's quarter; the year is that of the credit.
template <Coluna fim> Painel EscritoNoTrimestre(const char *titulo)
{
    return {"fraEscrituracao", titulo, {
        Campo{NomeFixo<Coluna("CboIn_Decendio") + fim>, Combo, colunaParte<fim>.nome, "Período"}
            .comOpcoes(PartesNoTrimestre),
        Campo{NomeFixo<Coluna("cboIn_Mes") + fim>, Combo, colunaMes<fim>.nome, "Mês"}.comOpcoes(MesesDoTrimestre),
        Campo{"LblIn_Ano_Escrituracao", Mascara, colunaAno<fim>.nome, "Ano", "9999"}.fechado()}};
}
template <Coluna fim> void PreparaNoTrimestre(GradeDetalhe &form)
{
    form.poe(colunaAno<fim>.nome, gCredito.IPI.In_Ano_Apuracao.texto());
}
// The same after it
template <Coluna fim> Painel EscritoAposTrimestre(const char *titulo, QList<Opcao> (*anos)())
{
    return {"fraEscrituracao", titulo, {
        Campo{NomeFixo<Coluna("CboIn_Decendio") + fim>, Combo, colunaParte<fim>.nome, "Período"}
            .comOpcoes(PartesAposTrimestre),
        Campo{NomeFixo<Coluna("cboIn_Mes") + fim>, Combo, colunaMes<fim>.nome, "Mês", "", "CB_PAMES"},
        Campo{NomeFixo<Coluna("cboIn_Ano") + fim>, Combo, colunaAno<fim>.nome, "Ano"}.comOpcoes(anos)}};
}

// ---- Checks ----

// The rows of a list that were entered in a period in which its book has nothing of the kind
void VerificaEscrituracaoIPI(const QString &ficha);
// Whether the fichas of the periods after the quarter (021 to 023) have to be right
bool ExigeAposPeriodoIPI();
// The check of the lists among them (022, 023)
void Verifica_Ficha_Apos_Periodo_IPI(const QString &ficha);
