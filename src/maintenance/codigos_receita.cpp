#include "codigos_receita.h"

#include "framework/consultas.h"
#include "framework/identificadores.h"
#include "framework/texto.h"

bool ReceitaEmUso(const QString &receita)
{
    for (const UsoReceita &uso : UsosReceita)
        if (ExisteRegistro(QLatin1String(uso.tabela), QLatin1String(uso.coluna) + u" = ?"_s,
                           {receita.left(uso.digitos)}))
            return true;
    return false;
}

QString EfeitoNovaPeriodicidade(const QString &receita, const QString &grupo, const QString &anterior)
{
    Query debitos(u"SELECT count(*), count(DISTINCT Id_Declaracao) FROM DEBITO JOIN DECLARACAO USING (Id_Declaracao) "
                  "WHERE Co_Receita = ? AND In_Grupo_Tributo = ? AND In_Periodicidade = ? AND "_s + DocumentosEmUso,
                  {receita, grupo, anterior});
    return !debitos.next() || debitos.value(0).toInt() == 0 ? QString()
        : u"Débitos já informados com a periodicidade de antes, que ficarão com erro: %L1 (documentos: %L2).\n\n"_s
              .arg(debitos.value(0).toInt()).arg(debitos.value(1).toInt());
}

QString ErroCodigoReceita(const QString &codigo, const QString &variacao, const QString &grupo)
{
    // Social-security codes (group 20) are a list of their own and have no check digit.
    if (codigo.size() != 4 || codigo == u"0000" || (grupo != u"20" && !ValidaDVCodigoReceita(codigo)))
        return u"0850120"_s;
    Query row(u"SELECT In_VSC, In_Grupo_Tributo FROM TRIBUTO WHERE Co_Receita LIKE ?1 || '%' "
              "AND (In_Grupo_Tributo = '20') = (?2 = '20') ORDER BY Co_Receita"_s, {codigo, grupo});
    if (row.next()) {
        if (row.text("In_VSC") == u"3")
            return u"0991007"_s;
        if (row.text("In_Grupo_Tributo") != grupo)
            return u"0991008"_s;
    }
    if (variacao.size() == 1)
        return u"0991009"_s;
    const bool repetido = !variacao.isEmpty() && ExisteRegistro(u"TRIBUTO"_s, u"Co_Receita = ?"_s, {codigo + variacao});
    return repetido ? u"0850130"_s : QString();
}

QString ErroNaoCompensavel(const QString &codigo, const QString &grupo)
{
    if (grupo != u"20")
        return RetornaCampo(u"CB_RECEITA_NAO_COMPENSAVEL"_s, u"Cod_Mensagem"_s, u"Co_Receita = ?"_s, {codigo});
    return ExisteRegistro(u"CB_RECEITA_PREVIDENCIARIA_NAO_COMPENSAVEL"_s, u"Co_Receita = ?"_s, {codigo})
        ? u"0991010"_s : QString();
}

QString ErroDenominacao(const QString &denominacao)
{
    const QString letras = RetiraCaracter(denominacao, u' ');
    return letras.size() <= 2 ? u"0850150"_s : ClassificaTexto(letras) == SoNumeros ? u"0850160"_s : QString();
}
