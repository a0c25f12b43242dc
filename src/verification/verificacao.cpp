#include "verificacao.h"

#include "app/navegacao.h"
#include "debitos.h"
#include "debits/credito_utilizado.h"
#include "fichas.h"
#include "framework/consultas.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/data/Database.h"
#include "pendencias.h"

namespace {

struct Verificacao {
    const char *fichas;
    void (*verifica)(const QString &ficha);     // null: not built yet
};

// The checks in the order in which they run. Fichas that are not listed have none of their own: those of the debits,
// the order and the summary, and the lists below an assessed credit.
constexpr Verificacao verificacoes[] = {
    {"001", Verifica_Ficha_Identificacao},
    {"002A", Verifica_Ficha_Beneficiarios_Liquidacao},
    {"002B", Verifica_Ficha_Outros_Beneficiarios},
    {"003A", Verifica_Ficha_Representante},
    {"003B", Verifica_Ficha_Representante_PF},
    {"125", Verifica_Ficha_Eventos_Especiais},
    // Credits from a lawsuit
    {"004 005 006 007 008 009", nullptr},
    {"045", nullptr},
    {"046", nullptr},
    {"047 049", nullptr},
    {"048 050", nullptr},
    {"051 052", nullptr},
    {"053", nullptr},
    {"135 167 168 169 170", nullptr},
    // Undue payment
    {"025", Verifica_Ficha_Credito_Pagamento_Indevido},
    {"026A", Verifica_Ficha_DARF_Pagamento_Indevido},
    {"026B", Verifica_Ficha_DARF_Simples_Pagamento_Indevido},
    {"026C", Verifica_Ficha_DARF_IRPF_Pagamento_Indevido},
    {"026D", Verifica_Ficha_DARF_Numerado_Pagamento_Indevido},
    // Negative balance of IRPJ and CSLL
    {"027 034", nullptr},
    {"028 035", nullptr},
    {"029 036", nullptr},
    {"030 037", nullptr},
    {"031 038", nullptr},
    {"032 033 039 040 161", nullptr},
    // IRRF
    {"041 043", nullptr},
    {"042 044", nullptr},
    // PIS/PASEP and Cofins until 2013
    {"069 074 079 083", nullptr},
    {"070 075", nullptr},
    {"071 076", nullptr},
    {"072 077 081 085", nullptr},
    {"073 078", nullptr},
    {"080 084 088 096", nullptr},
    {"082 086 090 098", nullptr},
    {"087 091", nullptr},
    {"089 097", nullptr},
    {"119 120 121 122 123 124", nullptr},
    // PIS/PASEP and Cofins since 2014
    {"171 178 185 192", nullptr},
    {"172 179 186 193", nullptr},
    {"173 180 187 194", nullptr},
    // Family allowance and maternity pay, retention, social security
    {"105 111", nullptr},
    {"106 112", nullptr},
    {"107", nullptr},
    {"108", nullptr},
    {"109", nullptr},
    {"110 114 118", nullptr},
    {"113", nullptr},
    {"115", nullptr},
    {"116", nullptr},
    {"117", nullptr},
    // Reintegra
    {"127", nullptr},
    {"128", nullptr},
    {"129 132", nullptr},
    {"130 131 133 134 139 140", nullptr},
    // Import declaration
    {"152", nullptr},
    // IPI; the credit itself is checked when the issues of its books are known
    {"011", nullptr},
    {"012", nullptr},
    {"013", nullptr},
    {"014 022", nullptr},
    {"015", nullptr},
    {"016 023", nullptr},
    {"017 018 019 020", nullptr},
    {"021", nullptr},
    {"024", nullptr},
    {"102", nullptr},
    {"103", nullptr},
    {"010 101", nullptr},
};

int count(const QString &tipos)
{
    return gBancoDados.value(u"SELECT count(*) FROM ERRO_PENDENCIA WHERE In_Mensagem IN (%1)"_s.arg(tipos)).toInt();
}

} // namespace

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
    QString unchecked;
    for (const Verificacao &v : verificacoes)
        for (const QString &ficha : fichas)
            if (Contem(v.fichas, ficha)) {
                if (v.verifica)
                    v.verifica(ficha);
                else if (unchecked.isEmpty())
                    unchecked = ficha;
                progress(int((&v - verificacoes) * 40 / std::size(verificacoes)));
            }
    if (!unchecked.isEmpty())
        GravaPendencia({.ficha = unchecked,
            .codigo = u"0801155"_s,
            .valores = {RetornaDescricaoTipoCredito(gDeclaracao.Co_Tipo_Credito)}});
    progress(40);
    Verifica_Debitos([&](int percent) { progress(40 + percent * 30 / 100); });
    progress(70);
    Verifica_Eventos_Especiais_Debitos();
    Verifica_Quantidades(fichas);
    const ResultadoVerificacao result{count(u"'2', '3'"_s), count(u"'1', '4', '5'"_s)};
    gDeclaracao.Da_Verificacao_Declaracao = QDate::currentDate().toString(u"ddMMyyyy"_s);
    gBancoDados.execute(u"UPDATE DECLARACAO SET Da_Verificacao_Declaracao = ? WHERE Id_Declaracao = ?"_s,
                        {gDeclaracao.Da_Verificacao_Declaracao.texto(), gDeclaracao.Id_Declaracao});
    transaction.commit();
    progress(100);
    return result;
}
