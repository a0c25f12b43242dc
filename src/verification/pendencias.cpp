/*
 * Turns failed rules into rows of ERRO_PENDENCIA, the table from which the list of issues is
 * shown. The Verifica functions read the rows of a ficha and hand each chain of rules to
 * GravaFalhas, which completes a place with code, values and location. GravaPendencia then looks
 * up the names and texts and inserts the row. All of it works on the document in gDeclaracao.
 */
#include "pendencias.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/mensagens.h"
#include "framework/registros.h"

QString FichaDoGrupo(const QString &grupo)
{
    // The dictionary keeps these groups with a D in front, so group 01 is sought as D01.
    return RetornaCampo(u"DIC_TREEVIEW_ITEM"_s, u"Nu_Ficha"_s, u"Co_Grupo = ?"_s, {u'D' + grupo});
}

void GravaPendencia(const Pendencia &p, Destino campo)
{
    // A ficha given by the caller wins; the group is a fallback for debits.
    const QString ficha = p.ficha.isEmpty() && !p.grupo.isEmpty() ? FichaDoGrupo(p.grupo) : p.ficha;
    const QString tipo = RetornaCampo(u"CB_MENSAGENS"_s, u"In_Mensagem"_s, u"Co_Mensagem = ?"_s, {p.codigo});
    // Values are bound by position, so a new column needs its mark and its value at the same
    // place. The establishment is the last six digits of the CNPJ: 12345678000195 gives 000195. A
    // message without a type is stored as type 2.
    gBancoDados.execute(
        u"INSERT INTO ERRO_PENDENCIA (Id_Declaracao, Nu_Botao, No_Pasta, Nu_Ficha, No_Ficha, Nu_Mensagem, No_Mensagem, "
        "In_Mensagem, In_Grupo_Tributo, Co_Grupo_Tributo, Co_Receita, No_Pa, Nu_Imovel, nu_cnpj, "
        "Nu_CNPJ_Estabelecimento, No_Credito, In_Tipo_Formato_Mensagem, Id_Linha, Id_Linha_Pai, Co_Periodo, No_Campo, "
        "Nu_Ficha_Campo) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"_s,
        {gDeclaracao.Id_Declaracao, p.botao, RetornaNomeBotao(p.botao), ficha,
            ficha.isEmpty() ? QString() : DicionarioFicha(ficha).No_Descricao_Impressao, p.codigo,
            TextoMensagem(p.codigo, p.valores), tipo.isEmpty() ? u"2"_s : tipo, p.grupo,
            RetornaGrupoTributoOuVazio(p.grupo), p.receita, p.local, p.imovel, p.cnpj, p.cnpj.right(6),
            p.complemento.isEmpty() ? QString() : RetornaDescricaoTipoCredito(p.complemento), p.formato,
            p.linha, p.linhaPai, p.periodo, QString::fromLatin1(campo.nome), p.fichaDoCampo});
}

bool GravaFalhas(Regras regras, const Row &row, const Pendencia &lugar)
{
    return CadaFalha(regras, row, Verificando, [&](const Regra &failure) {
        // Each failure starts from a fresh copy, so the values or the location of one do not pass
        // to the next.
        Pendencia pendencia = lugar;
        pendencia.codigo = CodigoDaFalha(failure, row, lugar.ficha);
        if (failure.valores)
            pendencia.valores = failure.valores(row);
        if (failure.lugar)
            pendencia.local = failure.lugar(row);
        GravaPendencia(pendencia, failure.campo);
    });
}

Query LinhasDaFicha(const QString &ficha, const QString &ordem)
{
    // Table and order are put into the text because SQL cannot bind names as parameters; they must
    // not come from user input. The default order 1 means the first column.
    return Query(u"SELECT * FROM %1 WHERE Id_Declaracao = ? ORDER BY %2"_s.arg(RetornaTabelaFicha(ficha), ordem),
        {gDeclaracao.Id_Declaracao});
}

Pendencia LugarDaLinha(const QString &botao, const QString &ficha, const Row &row)
{
    // The tables of the fichas differ in their key columns; one that is absent gives 0 instead of
    // a failed read.
    const auto key = [&](const char *column) { return row.has(column) ? row.integer(column) : 0; };
    return {.botao = botao,
        .ficha = ficha,
        .local = u"Linha: "_s + DoisDigitos(int(row.integer("N"))),
        .formato = u"01"_s,
        .linha = key("Id_Sequencia"),
        .linhaPai = key("Id_Sequencia_PAI"),
        .periodo = row.has("In_Decendio") ? row.text("In_Ano") + row.text("In_Mes") + row.text("In_Decendio")
                                          : QString()};
}

void VerificaLinhas(const QString &ficha, const QString &semLinhas)
{
    VerificaLinhas(ficha, RegrasDaFicha(ficha), semLinhas);
}

void VerificaLinhas(const QString &ficha, const std::vector<Regras> &regras, const QString &semLinhas)
{
    // The order by N makes the issues follow the line numbers that the user sees.
    Query row = LinhasDaFicha(ficha, u"N"_s);
    bool any = false;
    // The flag is set in the loop's step, thus after the first row, whether or not it failed.
    // Chains are independent: a refusal by one does not keep the others from the same row.
    for (; row.next(); any = true)
        for (Regras rules : regras)
            if (PrimeiraFalha(rules, row, 0, Verificando))      // most rows need no place
                GravaFalhas(rules, row, LugarDaLinha(u"02"_s, ficha, row));
    // An empty list is reported only if the caller gave a code, and it leads to a new line, as
    // there is no row to point at.
    if (!any && !semLinhas.isEmpty())
        GravaPendencia({.ficha = ficha, .codigo = semLinhas}, NovaLinha);
}

void VerificaCabecalho(const QString &ficha)
{
    // Without a row there is nothing to check, and no issue is stored.
    if (Query row = LinhasDaFicha(ficha); row.next())
        for (Regras rules : RegrasDaFicha(ficha))
            GravaFalhas(rules, row, {.ficha = ficha});
}
