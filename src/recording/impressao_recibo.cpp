#include "impressao_recibo.h"

#include "recibo_entrega.h"

#include "app/programa.h"
#include "framework/consultas.h"
#include "framework/identificadores.h"
#include "framework/impressao.h"
#include "framework/mensagens.h"
#include "framework/texto.h"
#include "printing/Pagina.h"
#include "printing/consultas_impressao.h"

namespace {

using Recibo = const Row &;

bool kind(Recibo r, const char *tipos) { return Contem(tipos, r.text("Co_Tipo_Documento")); }
bool credit(Recibo r, const char *tipos) { return Contem(tipos, r.text("Co_Tipo_Credito")); }
bool marked(Recibo r, const char *campo) { return r.text(campo) == u"1"; }
bool company(Recibo r) { return r.text("Co_Tipo_Contribuinte") == u"01"; }
bool ofCei(Recibo r) { return r.text("Co_Tipo_Contribuinte") == u"03"; }
bool rectifying(Recibo r) { return marked(r, "In_Retificadora"); }
bool cancelling(Recibo r) { return kind(r, "08"); }
QString yesOrNo(const QString &codigo) { return codigo == u"0" || codigo.isEmpty() ? u"Não"_s : u"Sim"_s; }

QString title(Recibo r)
{
    return EhPedidoCompensacao(r) ? u"PEDIDO DE COMPENSAÇÃO"_s
                                  : RetornaDescricaoTipoDocumento(r.text("Co_Tipo_Documento")).toUpper();
}

// ---- Who, and which document ----

constexpr LinhaImpressa declarante[] = {
    {"CNPJ: ", "Nu_CPF_CNPJ", company},
    {"CPF: ", "Nu_CPF_CNPJ", [](Recibo r) { return !company(r); }},
    {"Nome Empresarial: ", "No_Nome_Empresarial", company},
    {"Nome: ", "No_Nome_Empresarial", [](Recibo r) { return !company(r); }},
};

QString earlierLabel(Recibo r)
{
    const int earlier = EspecieNumeroDocumento(r.text("Nu_KELTA_Retificado"));
    if (cancelling(r))
        return earlier == 3 || earlier == 7 ? u"Número da KELTA a Cancelar: "_s : u"Número do ZUN a Cancelar: "_s;
    return kind(r, "03") ? u"Número da KELTA Retificada: "_s : u"Número do ZUN Retificado: "_s;
}

struct Rotulos {
    const char *tipos;
    bool retificador;
    const char *data, *controle, *numero;
};
constexpr Rotulos rotulos[] = {
    {"08", false, "Data de Transmissão do Pedido de Cancelamento: ", "Número de Controle do Pedido de Cancelamento: ",
     "Número do Pedido de Cancelamento: "},
    {"03", true, "Data de Transmissão da Declaração Retificadora: ",
     "Número de Controle da Declaração Retificadora: ", "Número da Declaração Retificadora: "},
    {"03", false, "Data de Transmissão: ", "Número de Controle: ", "Número da Declaração: "},
    {"01 02 04", true, "Data de Transmissão do Pedido Retificador: ", "Número de Controle do Pedido Retificador: ",
     "Número do Pedido Retificador: "},
    {"01 02 04", false, "Data de Transmissão: ", "Número de Controle: ", "Número do Documento: "},
};
template <const char *Rotulos::*rotulo> QString labelOf(Recibo r)
{
    const bool rectifies = rectifying(r) && !cancelling(r);
    for (const Rotulos &labels : rotulos)
        if (kind(r, labels.tipos) && labels.retificador == rectifies)
            return QString::fromUtf8(labels.*rotulo);
    return {};
}

constexpr LinhaImpressa documento[] = {
    {"Tipo de Documento: ", [](Recibo r) { return rectifying(r) ? u"Retificador"_s : u"Original"_s; }},
    {earlierLabel, "Nu_KELTA_Retificado", [](Recibo r) { return rectifying(r) || cancelling(r); }},
    {labelOf<&Rotulos::data>, "Da_Transmissao_Declaracao"},
    {labelOf<&Rotulos::controle>, {"Nu_Controle", "@@.@@.@@.@@.@@"}},
    {labelOf<&Rotulos::numero>, [](Recibo r) { return FormataNumeroDocumento(MontaNumeroDocumento(r)); }},
};

// ---- Its credit ----

bool lawsuit(Recibo r) { return r.text("Co_Oriundo_Acao_Judicial") != u"02"; }
bool inProcess(Recibo r) { return marked(r, "In_ProcAdm_Anterior"); }
bool monthly(Recibo r) { return r.text("Co_Periodo_Credito") == u"02"; }
bool byPeriod(Recibo r) { return !lawsuit(r) && credit(r, "18 19 22 23"); }
// Whether the receipt tells where the credit was stated first, and of whom it is
bool withOrigin(Recibo r)
{
    if (kind(r, "01 02"))
        return credit(r, "15") || (credit(r, "16") && company(r));
    return EhPedidoCompensacao(r) || (kind(r, "04") && company(r));
}
bool withHolder(Recibo r) { return withOrigin(r) && !inProcess(r) && credit(r, "14 15 16"); }
bool withCei(Recibo r) { return withHolder(r) && credit(r, "16"); }
bool ceiHolder(Recibo r) { return ofCei(r) && ((kind(r, "01 02") && credit(r, "16")) || kind(r, "04")); }
bool withCompetence(Recibo r)
{
    const bool person = kind(r, "01 02") && credit(r, "16") && !company(r);
    return person || withHolder(r) || (kind(r, "04") && !inProcess(r));
}
bool payment(Recibo r) { return EhPedidoCompensacao(r) && credit(r, "04") && !inProcess(r); }

// Whether the taxpayer had to say if he keeps digital books
bool asksBooks(Recibo r)
{
    return !lawsuit(r) && !inProcess(r) && !marked(r, "In_Outra_KElta")
        && (r.text("In_Ano") + r.text("In_Trimestre")).toInt() > 20111
        && ((kind(r, "03") && r.text("In_Mes") != u"00" && credit(r, "08 09"))
            || (kind(r, "01") && credit(r, "08 09 10 11")));
}

constexpr LinhaImpressa credito[] = {
    {"Tipo de Crédito: ",
     [](Recibo r) {
         return RetornaDescricaoTipoCredito(r.text("Co_Tipo_Credito"), marked(r, "In_IPI_Residual"));
     }},
    {"Oriundo de Ação Judicial: ", [](Recibo r) { return lawsuit(r) ? u"Sim"_s : u"Não"_s; }},
    {"Tipo do Período do Crédito: ", [](Recibo r) { return monthly(r) ? u"Mensal"_s : u"Trimestral"_s; },
     [](Recibo r) { return byPeriod(r) && !r.text("Co_Periodo_Credito").isEmpty(); }},
    {"Ano: ", "In_Ano", byPeriod},
    {"Trimestre: ", [](Recibo r) { return r.text("In_Trimestre") + u"° Trimestre"_s; }, byPeriod},
    {"Mês: ", "In_Mes", [](Recibo r) { return byPeriod(r) && monthly(r); }},
    {"Número do Processo Administrativo com Demonstrativo do Crédito: ", "Nu_ProcAdm_Anterior",
     [](Recibo r) {
         return (withOrigin(r) && inProcess(r))
             || (!lawsuit(r) && credit(r, "20") && !r.text("Nu_ProcAdm_Anterior").isEmpty());
     }},
    {"Número do ZUN/KELTA com Demonstrativo do Crédito: ", "Nu_KElta_Inicial",
     [](Recibo r) { return withOrigin(r) && !inProcess(r) && marked(r, "In_Outra_KElta"); }},
    {"Crédito de Sucedida: ", {"In_Credito_Sucedida", yesOrNo}, withOrigin},
    ADireita("CNPJ da Sucedida: ", "Nu_CNPJ_Sucedida", [](Recibo r) { return marked(r, "In_Credito_Sucedida"); }),
    {"Modelo Documento de Arrecadação: ", {"Co_Tipo_Darf", RetornaTipoDarfImpressao}, payment},
    {"Código da Receita: ", "Co_Receita", payment},
    {"Grupo de Tributo: ", "Co_Grupo_Tributo", payment},
    {"Data de Arrecadação: ", "Da_Arrecadacao", payment},
    {"Matrícula CEI do Detentor do Crédito: ", "Nu_CNPJ_CEI_Det_Cred", ceiHolder},
    {"CNPJ do Estabelecimento Detentor do Crédito: ", "Nu_CNPJ_CEI_Det_Cred", withHolder},
    {"Recolhimento Efetuado em Matrícula CEI (PJ): ", {"In_Rec_Efetuado_Matricula_CEI", yesOrNo}, withCei},
    ADireita("Matrícula CEI: ", {"Nu_Matricula_CEI", FormataCpfCnpjCei},
             [](Recibo r) { return marked(r, "In_Rec_Efetuado_Matricula_CEI"); }),
    {"Competência: ", [](Recibo r) { return r.text("In_Mes_Competencia") + u'/' + r.text("In_Ano_Competencia"); },
     withCompetence},
    {[](Recibo r) {
         return kind(r, "01 02 04") ? u"Valor do Pedido: "_s
             : EhPedidoCompensacao(r) ? u"Valor Utilizado neste Pedido de Compensação: "_s
             : kind(r, "03") ? u"Valor Utilizado nesta Declaração de Compensação: "_s
                             : u"Valor Utilizado neste ZUN/KELTA: "_s;
     },
     "Va_Pedido_ou_Utilizado"},
    {"PJ obrigada ou optante pela entrega da EFD - PIS/PASEP e Cofins no trimestre de apuração do crédito? ",
     {"In_Obrigada_Trimestre_EFD", [](const QString &codigo) { return codigo == u"1" ? u"SIM"_s : u"NÃO"_s; }},
     asksBooks},
};

// ---- Its debits ----

// A company sees its tax groups in two columns, anybody else in one. What a file holds beyond them is shown, too.
void debits(Pagina &pagina, Recibo r)
{
    QList<int> groups = EhPedidoCompensacao(r) ? QList{22}
        : company(r) ? QList{2, 9, 3, 10, 4, 11, 5, 12, 6, 15, 18, 16, 7, 17, 8, 21, 23, 13, 14}
        : r.text("Co_Tipo_Contribuinte") == u"02" ? QList{1, 3, 6, 13, 14, 21} : QList{1, 2, 3, 4, 5, 6, 13, 14};
    const auto total = [&](int group) { return r.money("Va_Debito_" + DoisDigitos(group).toLatin1()); };
    for (int group = 1; group <= 23; ++group)
        if (!groups.contains(group) && !total(group).isZero())
            groups.append(group);
    constexpr int name = 25, value = 18, gap = 6;
    const int columns = groups.size() > 8 ? 2 : 1;
    const QString heading = QString(name, u' ') + u"VALOR"_s.rightJustified(value);
    pagina.texto(columns == 1 ? heading : heading + QString(gap, u' ') + heading);
    QString line;
    for (qsizetype i = 0; i < groups.size(); ++i) {
        line += RetornaGrupoTributo(DoisDigitos(groups[i])).leftJustified(name)
            + total(groups[i]).toString().rightJustified(value);
        if ((i + 1) % columns == 0 || i + 1 == groups.size())
            pagina.texto(std::exchange(line, QString()));
        else
            line += QString(gap, u' ');
    }
    pagina.texto(u"* inclusive multa de mora e juros, quando informados."_s);
    pagina.imprime();
}

// ---- Who signs, and what the authority confirms ----

QString telephone(const QString &code, const QString &number)
{
    return code.isEmpty() ? number : u"(%1) %2"_s.arg(code, number);
}

constexpr LinhaImpressa representante[] = {
    {"Nome: ", "No_Representante"},
    {"CPF: ", "Nu_CPF_Representante"},
    {"Telefone: ",
     [](Recibo r) {
         return u"%1     Ramal: %2     FAX: %3"_s
             .arg(telephone(r.text("Nu_DDD_Telefone_Representante"), r.text("Nu_Telefone_Representante")),
                  r.text("Nu_Ramal_Representante"),
                  telephone(r.text("Nu_DDD_Fax_Representante"), r.text("Nu_Fax_Representante")));
     }},
    {"Correio Eletrônico: ", "No_Email_Representante"},
};

QString statement(Recibo r)
{
    if (kind(r, "03"))
        return TextoMensagem(EhPedidoCompensacao(r) ? u"0801241"_s : u"0801240"_s);
    return kind(r, "02") && !company(r) ? TextoMensagem(u"0801260"_s)
        : kind(r, "01 02 04") ? TextoMensagem(u"0801250"_s) : QString();
}

void paragraph(Printer &printer, const QString &text, double points)
{
    AvancaLinha(printer, 0.25);
    printer.setFamily(u"Times New Roman"_s);
    printer.setFont(points);
    const double room = (printer.width() - 2 * Margem) / printer.textWidth(text) * double(text.size());
    ImprimeTextoQuebrado(printer, int(room * 0.97), text, Margem);
    printer.setFamily(u"Courier New"_s);
    AvancaLinha(printer, 0.25);
}

void authentication(Printer &printer, Recibo r)
{
    constexpr double width = 36, height = 7.5;
    const double left = printer.width() - Margem - width, top = printer.y + 0.5;
    const auto centred = [&](double line, const QString &text) {
        printer.writeAt(left + (width - printer.textWidth(text)) / 2, top + line, text);
    };
    printer.setFont(9, true);
    printer.rectangle(left, top, width, height);
    const QString agent = r.text("No_Agente"), batch = r.value("Nu_Lote").toString();
    if (agent.isEmpty()) {
        centred(0.9, u"Documento recebido via"_s);
        centred(1.9, u"Internet pelo Agente"_s);
        centred(2.9, u"Receptor ORVADE"_s);
    } else {
        centred(0.9, u"Documento recebido pelo Agente"_s);
        centred(1.9, u"Receptor %1 no lote"_s.arg(agent));
        centred(2.9, FormataMascara(batch.left(8), u"@@@@/@@/@@"_s) + u' '
                         + FormataMascara(batch.mid(8, 6), u"@@:@@:@@"_s));
        centred(3.7, u"%1 %2 %3"_s.arg(batch.mid(14, 7), batch.mid(21, 3), batch.mid(24, 4)));
    }
    centred(4.7, u"em %1 às %2"_s.arg(FormataData(r.text("Da_Recibo")),
                                      FormataMascara(r.text("Hr_Recibo"), u"@@:@@:@@"_s)));
    centred(5.7, r.text("Nu_Recibo"));
    centred(height + 0.2, FormataMascara(r.text("Nu_Controle"), u"@@.@@.@@.@@.@@"_s));

    if (const QString signer = r.text("Nu_Assinante"); !signer.isEmpty()) {
        AvancaLinha(printer, 1.5);
        printer.print(kind(r, "03") ? u"Essa declaração foi assinada com o certificado"_s
                                    : u"Esse pedido foi assinado com o certificado"_s);
        printer.x = Margem;
        printer.print(u"digital do NI "_s + FormataCpfCnpj(signer));
    }
    printer.setFont(9);
    printer.y = top + height - 0.8;
    printer.x = Margem;
    printer.write(u"Versão: %1.%2"_s.arg(gVersaoPrograma.left(1), gVersaoPrograma.mid(1)));
    printer.y = top + height + 1.4;
    printer.x = Margem;
    if (!r.flag("In_Autenticado"))
        printer.print(u"A autenticidade deste recibo não foi conferida."_s);
}

} // namespace

void Impressao_Recibo(Printer &printer, const ReciboEntrega &recibo)
{
    const bool declaration = kind(recibo, "03") && !EhPedidoCompensacao(recibo);
    Pagina page(printer, [&] {
        ImprimeTimbre(printer, declaration ? u"RECIBO DE ENTREGA DA"_s : u"RECIBO DE ENTREGA DO"_s, title(recibo));
        ImprimeCentro(printer, u"ZUN/KELTA 6.9b"_s);
    });
    const auto section = [&](const QString &name, std::span<const LinhaImpressa> lines) {
        page.secao(name);
        page.linhas(lines, recibo);
        page.imprime();
    };
    page.abre({});
    section(kind(recibo, "03") ? u"DADOS DO DECLARANTE"_s : u"DADOS DO SOLICITANTE"_s, declarante);
    section((declaration ? u"DADOS DA "_s : u"DADOS DO "_s) + title(recibo), documento);
    if (!cancelling(recibo))
        section(u"DADOS DO CRÉDITO"_s, credito);
    if (kind(recibo, "03")) {
        page.secao(u"DADOS DOS DÉBITOS COMPENSADOS *"_s);
        debits(page, recibo);
    }
    if (const QString text = statement(recibo); !text.isEmpty()) {
        AvancaLinha(printer, 0.25);
        ImprimeRegua(printer);
        paragraph(printer, text, 9);
    }
    if (company(recibo))
        section(u"DADOS DO REPRESENTANTE DA PESSOA JURÍDICA"_s, representante);
    AvancaLinha(printer, 0.25);
    ImprimeRegua(printer);
    authentication(printer, recibo);
    ImprimeRegua(printer);
    paragraph(printer, TextoMensagem(u"0000999"_s), 8);
}
