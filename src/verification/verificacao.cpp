#include "verificacao.h"

#include "app/navegacao.h"
#include "debitos.h"
#include "entry/credito_utilizado.h"
#include "fichas.h"
#include "framework/consultas.h"
#include "framework/datas.h"
#include "framework/dicionario.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/data/Database.h"
#include "pendencias.h"

namespace {

// What every document has comes first, then what its credit consists of.
constexpr Verificacao cadastro[] = {
    {"001", Verifica_Ficha_Identificacao},
    {"002A", Verifica_Ficha_Beneficiarios_Liquidacao},
    {"002B", Verifica_Ficha_Outros_Beneficiarios},
    {"003A", Verifica_Ficha_Representante},
    {"003B", Verifica_Ficha_Representante_PF},
    {"125", Verifica_Ficha_Eventos_Especiais},
};

std::vector<const Verificacao *> checks()
{
    std::vector<const Verificacao *> all;
    for (const Verificacao &check : cadastro)
        all.push_back(&check);
    all.insert(all.end(), gTabela<Verificacao>.begin(), gTabela<Verificacao>.end());
    return all;
}

bool run(const Verificacao &check, const QString &ficha)
{
    if (!Contem(check.fichas, ficha))
        return false;
    // Rules may ask which ficha they judge, whatever the user has open.
    const QScopedValueRollback judged(gFicha, ficha);
    if (check.verifica)
        check.verifica(ficha);
    else
        VerificaLinhas(ficha, QString::fromLatin1(check.semLinhas));
    return true;
}

int count(const QString &tipos)
{
    return gBancoDados.value(u"SELECT count(*) FROM ERRO_PENDENCIA WHERE In_Mensagem IN (%1)"_s.arg(tipos)).toInt();
}

} // namespace

bool VerificaFicha(const QString &ficha)
{
    bool any = false;
    for (const Verificacao *check : checks())
        any |= run(*check, ficha);
    return any;
}

ResultadoVerificacao VerificaPendencias(const std::function<void(int)> &progresso)
{
    auto progress = [&, last = -1](int percent) mutable {
        if (progresso && percent != last)
            progresso(last = percent);
    };
    progress(0);
    gBancoDados.execute(u"DELETE FROM ERRO_PENDENCIA"_s);
    // The issues of a run that breaks off are gone too, for the list would look complete.
    Transaction transaction;
    if (!CarregaDocumento(gDeclaracao.Id_Declaracao))
        throw DatabaseError(u"O documento a verificar não está mais no banco de dados."_s);
    AtualizaCreditoUtilizado();

    const QStringList fichas = FichasDocumento();
    if (fichas.isEmpty())
        throw DatabaseError(u"O perfil %1 do documento não existe."_s.arg(gDeclaracao.Nu_Perfil));
    QStringList unchecked;
    for (const QString &ficha : fichas)
        if (DicionarioFicha(ficha).Nu_Pasta == 2)
            unchecked.append(ficha);
    // Checks go from row to row: a document whose credit was lost in a damaged database would pass them all.
    const QString credito = RetornaTabelaCredito();
    const auto ficha = std::find_if(fichas.begin(), fichas.end(), [&](const QString &ficha) {
        return !credito.isEmpty() && DicionarioFicha(ficha).No_Tabela == credito;
    });
    if (ficha != fichas.end() && !ExisteRegistro(credito, u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao}))
        GravaPendencia({.ficha = *ficha, .codigo = u"0801158"_s}, SemCampo);
    const std::vector<const Verificacao *> all = checks();
    for (size_t i = 0; i < all.size(); ++i)
        for (const QString &ficha : fichas)
            if (run(*all[i], ficha)) {
                unchecked.removeOne(ficha);
                progress(int(i * 40 / all.size()));
            }
    if (!unchecked.isEmpty())
        GravaPendencia({.ficha = unchecked.first(),
            .codigo = u"0801155"_s,
            .valores = {RetornaDescricaoTipoCredito(gDeclaracao.Co_Tipo_Credito)}}, SemCampo);
    progress(40);
    Verifica_Debitos([&](int percent) { progress(40 + percent * 30 / 100); });
    progress(70);
    Verifica_Eventos_Especiais_Debitos();
    Verifica_Quantidades(fichas);
    Verifica_Valores(fichas);
    const ResultadoVerificacao result{count(u"'2', '3'"_s), count(u"'1', '4', '5'"_s)};
    gDeclaracao.Da_Verificacao_Declaracao = Hoje();
    gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Verificacao_Declaracao = ? WHERE Id_Declaracao = ?"_s,
                        {gDeclaracao.Da_Verificacao_Declaracao.texto(), gDeclaracao.Id_Declaracao});
    gBancoDados.execute(u"INSERT OR REPLACE INTO VERIFICACAO (Id_Declaracao, Nu_Erros, Nu_Avisos) VALUES (?, ?, ?)"_s,
                        {gDeclaracao.Id_Declaracao, result.erros, result.avisos});
    transaction.commit();
    progress(100);
    return result;
}
