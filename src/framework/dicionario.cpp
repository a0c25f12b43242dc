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
        TEXTO(Nu_Ficha); TEXTO(Nu_Ficha_Pai); TEXTO(No_Descricao); TEXTO(No_Descricao_Impressao); TEXTO(No_Pasta);
        TEXTO(No_Tabela); TEXTO(Nome_Form_No); TEXTO(No_Ordem);
        NUMERO(Nu_Pasta); NUMERO(Nu_Pri_Cpo_Layout); NUMERO(Nu_Tamanho_Registro);
        NUMERO(In_Numerada);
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

QStringList FichasAbaixo(const QString &ficha)
{
    QStringList found;
    for (const TipoFichaDicionario &f : std::as_const(gDicionarioFichas))
        if (f.Nu_Ficha_Pai == ficha)
            found.append(f.Nu_Ficha);
    found.sort();
    return found;
}

QString FichaDoRegistro(const QString &ficha)
{
    // A dialog has no ficha.
    return gDicionarioFichas.value(ficha).No_Tabela == u"DEBITO" ? u"099"_s : ficha;
}

Money MaiorValor(const QString &ficha, const char *coluna)
{
    Query field(u"SELECT Nu_Tamanho, Co_FormatoCol1 FROM DIC_LINHAS WHERE Nu_Ficha = ? AND No_Campo = ?"_s,
                {FichaDoRegistro(ficha), QString::fromLatin1(coluna)});
    if (!field.next())
        return MaxMoney;
    const int digits = int(field.integer("Nu_Tamanho")), format = int(field.integer("Co_FormatoCol1"));
    const int decimals = format == 16 ? 4 : format >= 10 ? 2 : 0;
    qint64 greatest = 1;
    for (int i = 0; i < digits + 4 - decimals && greatest <= MaxMoney.units(); ++i)
        greatest *= 10;
    return std::min(MaxMoney, Money::fromUnits(greatest - (decimals == 4 ? 1 : decimals ? 100 : 10000)));
}

QString RetornaTabelaPai(const QString &tabela)
{
    return gBancoDados.value(u"SELECT \"table\" FROM pragma_foreign_key_list(?) "
                             "WHERE \"from\" = 'Id_Sequencia_PAI' COLLATE NOCASE"_s, {tabela}).toString();
}

QString RetornaTituloFicha()
{
    return DicionarioFicha(gFicha.endsWith(u'C') && gFicha != u"026C" ? gFicha.left(3) : gFicha).No_Descricao;
}

QString RetornaTituloImportacao()
{
    static const QString notas = u"Importar Arquivo de Notas Fiscais"_s;
    static const QString irrf =
        u"Importar Arquivo de Informações sobre Demonstrativo da Constituição do Crédito - IRRF"_s;
    static const QHash<QString, QString> titulos = {
        {u"011"_s, u"Importar Livro RAIPI no Período do Ressarcimento - Entradas"_s},
        {u"012"_s, u"Importar Livro RAIPI no Período do Ressarcimento - Saídas"_s},
        {u"013"_s, notas + u" de Entrada/Aquisição"_s},
        {u"015"_s, notas + u" de Créditos Extemporâneos e Demais Créditos"_s},
        {u"017"_s, notas}, {u"018"_s, notas}, {u"019"_s, notas}, {u"020"_s, notas},
        {u"021"_s, u"Importar Livro RAIPI Após o Período do Ressarcimento"_s},
        {u"029"_s, u"Importar Arquivo de Informações de Imposto de Renda Retido na Fonte"_s},
        {u"036"_s, u"Importar Arquivo de Informações de Contribuição Social Sobre o Lucro Líquido Retido na Fonte"_s},
        {u"042"_s, irrf + u" Cooperativas"_s},
        {u"044"_s, irrf + u" Juros sobre o Capital Próprio"_s},
        {u"107"_s, u"Importar Segurados do Salário-Família"_s},
        {u"108"_s, u"Importar Filhos ou Equiparados"_s},
        {u"109"_s, u"Importar Seguradas do Salário-Maternidade"_s},
        {u"113"_s, u"Importar Arquivo de Informações de Contribuição Previdenciária Retida na Fonte"_s}};
    return titulos.value(gFicha, u"Importar "_s + RetornaTituloFicha());
}
