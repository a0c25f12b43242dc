#include "dicionario.h"

#include "registros.h"

#include "platform/data/Database.h"

static QHash<QString, TipoFichaDicionario> gDicionarioFichas;

void CarregaDicionarioFichas()
{
    gDicionarioFichas.clear();
    for (Query row(u"SELECT * FROM DIC_FICHAS JOIN DIC_PASTAS USING (Nu_Pasta)"_s); row.next();) {
        TipoFichaDicionario f;
#define TEXTO(name) f.name = row.text(#name)
#define NUMERO(name) f.name = int(row.integer(#name))
        TEXTO(Nu_Ficha); TEXTO(No_Descricao); TEXTO(No_Descricao_Impressao); TEXTO(No_Pasta); TEXTO(No_Tabela);
        TEXTO(Nome_Form_No); TEXTO(Nu_Pri_Cpo_Layout); TEXTO(Nu_Ult_Cpo_Layout); TEXTO(In_Mensal_Trimestral_Anual);
        NUMERO(Nu_Pasta); NUMERO(Nu_Help_Context_ID); NUMERO(Nu_Max_Linhas); NUMERO(Nu_Tamanho_Registro);
        NUMERO(Nu_Pri_Cpo_Tabela); NUMERO(Nu_Ult_Cpo_Tabela); NUMERO(Nu_Max_Colunas); NUMERO(Nu_Qtd_Colunas);
        NUMERO(Nu_Seq_Apresentacao);
#undef TEXTO
#undef NUMERO
        gDicionarioFichas.insert(f.Nu_Ficha, f);
    }
}

const TipoFichaDicionario &DicionarioFicha(const QString &ficha)
{
    const auto found = gDicionarioFichas.constFind(ficha.trimmed());
    if (found == gDicionarioFichas.cend())
        throw DatabaseError(u"A ficha \"%1\" não existe."_s.arg(ficha));
    return *found;
}

QString RetornaTituloFicha()
{
    return DicionarioFicha(gFicha.endsWith(u'C') && gFicha != u"026C" ? gFicha.left(3) : gFicha).No_Descricao;
}
