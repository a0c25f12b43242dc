/*
 * Goes once through the debits of the open document, applies the rules of each one's tax group and
 * stores the issues with the place of the debit. Along the way it compares assessed debits with
 * the first of their group, and after the loop it judges the number of debits and their sum. A
 * document without debits leaves early, with an issue only if it is a compensation declaration.
 */
#include "debitos.h"

#include "debits/debitos.h"
#include "debits/regras_debito.h"
#include "entry/condicoes.h"
#include "framework/consultas.h"
#include "pendencias.h"

namespace {

// Which columns tell the place of a debit, by its tax group. That of another establishment or company is named.
QString placeFormat(const Row &debito)
{
    struct Formato {
        const char *grupos, *codigo;
    };
    static constexpr Formato formats[] = {
        {"07", "04"}, {"04 12", "06"}, {"06 18", "13"}, {"13 14", "14"}, {"15", "70"}};
    for (const Formato &f : formats)
        if (Contem(f.grupos, debito.text("In_Grupo_Tributo")))
            return QLatin1String(f.codigo);
    // Reached by groups that the table does not list: "07" for the declarant's own CNPJ, "06" for
    // another.
    return debito.text("Nu_CNPJ") == gDeclaracao.Nu_CPF_CNPJ.texto() ? u"07"_s : u"06"_s;
}

Pendencia placeOf(const Row &debito)
{
    const QString group = debito.text("In_Grupo_Tributo");
    return {.botao = u"03"_s,
        .grupo = group,
        .receita = debito.text("Co_Receita"),
        .local = debito.text("No_Pa"),
        .imovel = debito.text(group == u"18" ? "Co_Unidade" : "Nu_Imovel"),
        .cnpj = debito.text("Nu_CNPJ"),
        .formato = placeFormat(debito),
        .linha = debito.integer("Id_Debito")};
}

// An issue of all debits together
void record(const QString &codigo)
{
    GravaPendencia({.botao = u"04"_s, .ficha = u"094"_s, .codigo = codigo, .formato = u"94"_s}, SemCampo);
}

// The assessed debits of a group must all come from one notice or, where a process controls them, from one process. A
// document that rectifies an older one may keep several.
struct Lancamento {
    QString grupo, ficha, desde;
    QString numero = {};            // of the first debit
    bool processo = false, gravado = false;

    void compara(const Row &debito)
    {
        const bool process = grupo == u"13" && debito.flag("In_Controle_Processo");
        const QString number = debito.text(process ? "Nu_Processo" : "Nu_AI_NL");
        // The first debit that has a number sets the measure for its group; those before it
        // without one are passed over.
        if (numero.isEmpty()) {
            numero = number;
            processo = process;
        }
        // One issue per group is enough. A debit under a process is not compared with one under a
        // notice, since their numbers are of different kinds.
        if (gravado || process != processo || number == numero || !VigenteDesde(desde))
            return;
        // The format is the ficha without its first digit, so "092" becomes "92".
        GravaPendencia({.botao = u"04"_s, .ficha = ficha,
                        .codigo = grupo == u"14" ? u"0930300"_s : process ? u"0920730"_s : u"0920740"_s,
                        .formato = ficha.mid(1), .linha = debito.integer("Id_Debito")},
                       process ? "TDBMNu_Processo" : "Nu_AI_NL");
        gravado = true;
    }
};

} // namespace

void Verifica_Debitos(const std::function<void(int)> &progresso)
{
    const int count = gBancoDados.value(
        u"SELECT count(*) FROM DEBITO WHERE Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}).toInt();
    if (count == 0) {
        if (gDeclaracao.declaracaoCompensacao())
            record(u"0940005"_s);
        return;
    }
    // Declared outside the loop because each entry remembers the first number of its group from
    // one debit to the next.
    Lancamento assessments[] = {{u"13"_s, u"092"_s, u"01012014"_s}, {u"14"_s, u"093"_s, u"01022014"_s}};
    qint64 done = 0;
    for (Query debit = DebitosParaVerificar(); debit.next(); ++done) {
        // Told before the debit is checked: three debits give 0, 33 and 66, and 100 is not
        // reported.
        if (progresso)
            progresso(int(done * 100 / count));
        Pendencia place = placeOf(debit);
        // A code that is filled in but not valid ends the checks of this debit, so neither the
        // rules of its group nor the comparison of assessments see it.
        if (!SemCodigo<"Co_Receita">(debit) && !debit.flag("In_Receita_Valida")) {
            place.codigo = u"0950150"_s;
            GravaPendencia(place, "Co_Receita");
            continue;
        }
        GravaFalhas(RegrasVerificacaoDebito(place.grupo), debit, place);
        for (Lancamento &assessment : assessments)
            if (assessment.grupo == place.grupo)
                assessment.compara(debit);
    }
    // Only a document that is not a compensation is held to a single debit.
    if (count > 1 && ExisteRegistro(u"DECLARACAO"_s, u"Id_Declaracao = ? AND In_Compensacao = '0'"_s,
                                    {gDeclaracao.Id_Declaracao}))
        record(u"0940010"_s);
    if (!SomaDebitosDeclaracao({}))
        GravaPendencia({.botao = u"03"_s, .codigo = u"0005500"_s}, SemCampo);
}
