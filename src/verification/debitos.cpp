#include "debitos.h"

#include "debits/debitos.h"
#include "debits/regras_debito.h"
#include "framework/consultas.h"
#include "framework/registros.h"
#include "pendencias.h"

namespace {

// Which columns tell the place of a debit, by its tax group
QString placeFormat(const QString &grupo)
{
    struct Formato {
        const char *grupos, *codigo;
    };
    static constexpr Formato formats[] = {
        {"07", "04"}, {"04 12", "06"}, {"06 18", "13"}, {"13 14", "14"}, {"15", "70"}};
    for (const Formato &f : formats)
        if (QLatin1String(f.grupos).contains(grupo))
            return QLatin1String(f.codigo);
    return u"07"_s;
}

// An issue of all debits together
void record(const QString &codigo, const QString &ficha = u"094"_s)
{
    GravaPendencia({.botao = u"04"_s, .ficha = ficha, .codigo = codigo, .formato = ficha.mid(1)});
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
        if (numero.isEmpty()) {
            numero = number;
            processo = process;
        }
        if (gravado || process != processo || number == numero
            || (gDeclaracao.retificadora() && ComparaDatas(gDeclaracao.dataRetificado(), desde) == PrimeiraAnterior))
            return;
        record(grupo == u"14" ? u"0930300"_s : process ? u"0920730"_s : u"0920740"_s, ficha);
        gravado = true;
    }
};

} // namespace

void Verifica_Debitos()
{
    Lancamento assessments[] = {{u"13"_s, u"092"_s, u"01012014"_s}, {u"14"_s, u"093"_s, u"01022014"_s}};
    int count = 0;
    for (Query debit = DebitosParaVerificar(); debit.next(); ++count) {
        const QString group = debit.text("In_Grupo_Tributo");
        Pendencia place = {.botao = u"03"_s, .grupo = group, .receita = debit.text("Co_Receita"),
                           .local = debit.text("No_Pa"),
                           .imovel = debit.text(group == u"18" ? "Co_Unidade" : "Nu_Imovel"), .cnpj = debit.text("Nu_CNPJ"), .formato = placeFormat(group)};
        if (!SemCodigo<"Co_Receita">(debit) && !debit.flag("In_Receita_Valida")) {
            place.codigo = u"0950150"_s;
            GravaPendencia(place);
            continue;
        }
        GravaFalhas(RegrasVerificacaoDebito(group), debit, place);
        for (Lancamento &assessment : assessments)
            if (assessment.grupo == group)
                assessment.compara(debit);
    }
    if (count == 0) {
        if (gDeclaracao.declaracaoCompensacao())
            record(u"0940005"_s);
        return;
    }
    if (count > 1 && ExisteRegistro(u"DECLARACAO"_s, u"Id_Declaracao = ? AND In_Compensacao = '0'"_s,
                                    {gDeclaracao.Id_Declaracao}))
        record(u"0940010"_s);
    if (!SomaDebitosDeclaracao({}))
        GravaPendencia({.botao = u"03"_s, .codigo = u"0005500"_s});
}
