#include "navegacao.h"

#include "framework/consultas.h"
#include "framework/dicionario.h"
#include "framework/periodos.h"
#include "framework/registros.h"
#include "framework/texto.h"

std::function<void(const QString &, const QString &)> gAoMudarTextoItem;

namespace {

// What a list needs before the lists below it can take rows; the others say it all alike
constexpr std::pair<const char *, const char *> semLinhas[] = {
    {"107", "Nenhum Segurado Incluído"},
    {"129 132", "Nenhuma Nota Fiscal Incluída"},
    {"173 180 187 194", "Nenhum Crédito Apurado Incluído"},
};

// One item for each period of a book, below a title with the name of the book.
void incluiPeriodos(QList<ItemNavegacao> &itens, ItemNavegacao livro)
{
    ItemNavegacao titulo = livro;
    titulo.ficha = u'T' + livro.ficha;
    titulo.forma.clear();
    itens.append(titulo);
    livro.pai = titulo.ficha;
    for (Query row(u"SELECT In_Ano, In_Mes, In_Decendio FROM IPI_QUADRO_DEMONSTRATIVO_ENTRADAS WHERE Id_Declaracao = ? "
                   "ORDER BY In_Ano, In_Mes, In_Decendio"_s, {gDeclaracao.Id_Declaracao}); row.next();) {
        livro.ano = row.text("In_Ano");
        livro.mes = row.text("In_Mes");
        livro.decendio = row.text("In_Decendio");
        livro.texto = DescrevePeriodo(PeriodoLivroIPI(livro.ano, livro.mes, livro.decendio));
        itens.append(livro);
    }
}

void mudaTexto(const QString &titulo, const QString &texto)
{
    if (gAoMudarTextoItem)
        gAoMudarTextoItem(titulo, texto);
}

} // namespace

QList<BotaoNavegacao> CarregaDadosTreeView()
{
    QList<BotaoNavegacao> botoes;
    for (Query item(u"SELECT I.*, No_Botao, ifnull(Nome_Form_No, '') AS Forma, "
                    "iif(I.Nu_Ficha_Pai = '', ifnull(F.Nu_Ficha_Pai, ''), I.Nu_Ficha_Pai) AS Pai "
                    "FROM DIC_TREEVIEW_ITEM I "
                    "JOIN DIC_TREEVIEW_BOTAO USING (Nu_Botao) LEFT JOIN DIC_FICHAS F ON F.Nu_Ficha = I.Nu_Ficha "
                    "WHERE instr(Co_Perfil, '|' || ? || '|') ORDER BY Nu_Item"_s, {gDeclaracao.Nu_Perfil.texto()});
         item.next();) {
        if (botoes.isEmpty() || botoes.last().codigo != item.text("Nu_Botao"))
            botoes.append({item.text("Nu_Botao"), item.text("No_Botao"), {}});
        const QString regra = item.text("Co_Regra");
        if (regra == u"TERMO" && !TermosRessarcimentoIPI().abertos())
            continue;
        const ItemNavegacao novo = {item.text("Nu_Ficha"), item.text("No_Item"), item.text("Forma"),
                                    item.text("Co_Grupo"), item.text("Pai"), {}, {}, {}};
        if (regra == u"PERIODO")
            incluiPeriodos(botoes.last().itens, novo);
        else
            botoes.last().itens.append(novo);
    }
    return botoes;
}

QStringList FichasDocumento()
{
    QStringList fichas;
    for (const BotaoNavegacao &botao : CarregaDadosTreeView())
        for (const ItemNavegacao &item : botao.itens)
            if (!item.ficha.startsWith(u'T') && !fichas.contains(item.ficha))
                fichas.append(item.ficha);
    return fichas;
}

qint64 RetornaPrimeiraSequenciaFicha(const QString &ficha)
{
    return gBancoDados.value(u"SELECT Id_Sequencia FROM %1 WHERE Id_Declaracao = ? ORDER BY N LIMIT 1"_s
        .arg(RetornaTabelaFicha(ficha)), {gDeclaracao.Id_Declaracao}).toLongLong();
}

QString PreparaFicha(const ItemNavegacao &item)
{
    gFicha = item.ficha;
    gAnoLivroIPI = item.ano;
    gMesLivroIPI = item.mes;
    gDecendioLivroIPI = item.decendio;
    if (item.grupo.startsWith(u'D') && item.grupo != u"D99")
        gGrupoTributo = item.grupo.sliced(1);
    if (item.forma == u"frmReintegra_DSECE")
        return u"Para fins de apuração de crédito de Ressarcimento do Reintegra, quando a exportação se realizar por "
               "meio de ECE, o REINTEGRA fica condicionado à informação da empresa produtora no Registro de "
               "Exportação (RE), documento vinculado exclusivamente à Declaração de Exportação."_s;
    const QString &pai = FichaAcima(item.ficha);
    if (pai.isEmpty())
        return {};
    // The row chosen last may have been deleted since.
    qint64 &linha = gLinhasEscolhidas[pai];
    if (!ExisteRegistro(RetornaTabelaFicha(pai), u"Id_Sequencia = ? AND Id_Declaracao = ?"_s,
                        {linha, gDeclaracao.Id_Declaracao}))
        linha = RetornaPrimeiraSequenciaFicha(pai);
    if (linha != 0)
        return {};
    const auto sem = std::ranges::find_if(semLinhas, [&](const auto &lista) { return Contem(lista.first, pai); });
    return sem != std::end(semLinhas) ? QString::fromUtf8(sem->second)
                                      : u"Nenhuma Linha Incluída em \"%1\""_s.arg(DicionarioFicha(pai).No_Descricao);
}

void AtualizaTextoNodoCredito(const QString &tipo, const QString &texto) { mudaTexto(u"TC"_s + tipo, texto); }
void RenomeiaNoArvoreFicha(const QString &grupo, const QString &texto) { mudaTexto(u"TD"_s + grupo, texto); }
