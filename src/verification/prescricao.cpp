#include "identificacao.h"

#include "entry/condicoes.h"
#include "framework/identificadores.h"

namespace {

// Codes for a credit whose years run from the final judgement, and from the day when its execution was given up.
struct Codigos {
    const char *julgado, *desistencia;
};

QString outcome(Codigos codigos)
{
    const TipoCreditoAcaoJudicial &action = gCredito.AcaoJudicial;
    if (action.Co_Tipo_Acao != "01" && action.Co_Tipo_Acao != "02")
        return {};
    return QLatin1String(
        action.Co_Tipo_Acao == "02" && action.In_Desistencia_Execucao == "1" ? codigos.desistencia : codigos.julgado);
}

// The message that the age of the credit deserves; none when it was claimed in time. "limit" is the last day.
QString prescription(const QString &limit)
{
    const bool declaration = gDeclaracao.declaracaoCompensacao(), rectifying = gDeclaracao.retificadora();
    const bool inOther = gCredito.emOutroDocumento(), inProcess = gCredito.emProcesso();
    const int firstKind = EspecieNumeroDocumento(gCredito.Nu_KElta_Inicial);
    const bool firstIsRequest = firstKind == 1 || firstKind == 2 || firstKind == 4;
    const bool late = Anterior(limit, gDeclaracao.dataReferencia());
    const bool lateAtFirst = Anterior(limit, DataNumeroDocumento(gCredito.Nu_KElta_Inicial));
    // Until this day the declarations that rectified others were not held to the rule.
    const bool judged = Posterior(gDeclaracao.dataRetificado(), u"31012014"_s);

    if (gDeclaracao.acaoJudicial()) {
        if (!declaration && !rectifying)
            return u"0009522"_s;
        if (!late || (declaration && inProcess && !inOther))
            return {};
        if (!declaration)
            return inOther || inProcess ? (judged ? u"0009532"_s : QString()) : outcome({"0009531", "0009525"});
        if (!inOther)
            return outcome(rectifying ? Codigos{"0009531", "0009525"} : Codigos{"0010320", "0010326"});
        if (firstIsRequest)
            return !lateAtFirst ? QString()
                                : outcome(rectifying ? Codigos{"0009531", "0009525"} : Codigos{"0009517", "0009518"});
        if (!rectifying)
            return outcome({"0009523", "0009519"});
        return judged ? outcome({"0009533", "0009526"}) : QString();
    }

    const QString &type = gDeclaracao.Co_Tipo_Credito;
    const bool alwaysByFirst = Contem("12 13 22 23", type);
    if (!late || Contem("04 06 16 20", type) || (declaration && inProcess && !inOther))
        return {};
    if (!declaration)
        return rectifying ? u"0009521"_s : u"0009527"_s;
    if (inOther && lateAtFirst && (firstIsRequest || alwaysByFirst))
        return u"0009524"_s;
    if (!inOther || alwaysByFirst)
        return rectifying ? u"0009529"_s : u"0009527"_s;
    return firstIsRequest ? QString() : rectifying ? u"0090530"_s : u"0009528"_s;
}

} // namespace

void Verifica_Prescricao(const Row &declaracao, const Pendencia &lugar)
{
    const QString start = declaracao.text("TI_DATA_PRESCRICAO");
    if (gDeclaracao.cancelamento() || (start.isEmpty() && !gDeclaracao.acaoJudicial()))
        return;
    Pendencia issue = lugar;
    issue.codigo = prescription(u"%1"_s.arg(start.toInt() + 5, 8, 10, QChar(u'0')));
    issue.local = u"Início do prazo de cinco anos: "_s + FormataData(start);
    issue.formato = u"01"_s;
    if (!issue.codigo.isEmpty())
        GravaPendencia(issue, SemCampo);
}
