#include "relatorio_pendencias.h"

#include "framework/impressao.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/data/Database.h"
#include "verificacao.h"

namespace {

constexpr int Colunas = 70, ColunasLocal = 80;      // characters in a line of a message and of its place

void title(Printer &printer, const QString &left, const QString &right)
{
    printer.x = Margem;
    printer.write(left);
    ImprimeDireita(printer, right);
}

void rule(Printer &printer)
{
    AvancaLinha(printer, 0.25);
    ImprimeRegua(printer);
    AvancaLinha(printer, 0.25);
}

void header(Printer &printer, int page, OrigemPendencias origin)
{
    const TipoDeclaracao &d = gDeclaracao;
    ImprimeTimbre(printer);
    printer.setBold(false);
    title(printer, (d.pessoaJuridica() ? u"CNPJ: "_s : u"CPF: "_s) + FormataCpfCnpj(d.Nu_CPF_CNPJ),
          u"Data de Transmissão:  "_s + FormataData(d.Da_Transmissao_Declaracao));
    AvancaLinha(printer, 0.25);
    printer.print((d.pessoaJuridica() ? u"Nome Empresarial: "_s : u"Nome: "_s) + d.No_Nome_Empresarial.left(54));
    AvancaLinha(printer, 0.25);
    printer.print(u"Tipo: "_s + (d.retificadora() ? u"Retificadora"_s : u"Original"_s));
    rule(printer);
    printer.setFont(11, true);
    title(printer, (origin == PendenciasVerificacao ? u"RELATÓRIO DE VERIFICAÇÃO DE PENDÊNCIAS DO "_s
                    : u"RELATÓRIO DE PENDÊNCIAS DA IMPORTAÇÃO FICHA %1 - "_s.arg(gFicha)) + u"ZUN/KELTA 6.9b"_s,
          u"Página %1"_s.arg(page));
    rule(printer);
}

void legend(Printer &printer, const ResultadoVerificacao &result, OrigemPendencias origin)
{
    const bool verified = origin == PendenciasVerificacao;
    const QString what = verified ? u"a gravação do documento."_s : u"a importação do registro."_s;
    printer.setFont(9);
    AvancaLinha(printer, 0.25);
    printer.write(u"ERRO >>> "_s);
    printer.setBold(true);
    printer.print(u"IMPEDE "_s + what);
    printer.setBold(false);
    printer.x = Margem;
    printer.write(u"AVISO >>> "_s);
    printer.setBold(true);
    printer.write(u"NÃO IMPEDE "_s);
    printer.setBold(false);
    printer.print(what + u" Além disso, não  contempla todas "_s);
    ImprimeTextoQuebrado(printer, 90,
        u"as possibilidades de verificação e pode, inclusive, não se aplicar à situação "_s
            + (verified ? u"do\ncontribuinte."_s : u"da\npessoa jurídica declarante."_s),
        Margem);
    printer.setBold(true);
    AvancaLinha(printer, 0.25);
    const QString blanks(15, u' ');
    printer.print(blanks + u"TOTAL DE ERROS = "_s + QString::number(result.erros) + blanks
        + u"TOTAL DE AVISOS = "_s + QString::number(result.avisos));
    rule(printer);
}

} // namespace

QString TipoPendencia(const Row &pendencia)
{
    const QString type = pendencia.text("In_Mensagem");
    return type == u"2" || type == u"3" ? u"Erro"_s : u"Aviso"_s;
}

QString FichaPendencia(const Row &pendencia)
{
    const QString folder = pendencia.text("No_Pasta"), ficha = pendencia.text("No_Ficha");
    return ficha.isEmpty() ? folder : folder + u" - "_s + ficha;
}

QString ComplementoPendencia(const Row &pendencia)
{
    return pendencia.text("No_Credito").replace(u"Vr."_s, u"\nVr."_s).trimmed();
}

QString LocalPendencia(const Row &pendencia)
{
    struct Formato {
        const char *codigos, *colunas;
    };
    // "G" the tax, "R" its revenue code, "A" the row or period, "I" the property, "E" the establishment, "C" the works
    static constexpr Formato formats[] = {{"01", "A"}, {"02", "G"}, {"03", "GR"}, {"04 11 12", "GRA"}, {"05 08", "GRI"},
        {"06 09 10 15", "GRAE"}, {"07", "RA"}, {"13 14", "RAI"}, {"70", "RAC"}};
    const QString code = pendencia.text("In_Tipo_Formato_Mensagem"), revenue = pendencia.text("Co_Receita");
    const QString property = pendencia.text("Nu_Imovel"), cnpj = FormataCpfCnpj(pendencia.text("nu_cnpj"));
    const QHash<char, QString> texts = {
        {'G', pendencia.text("Co_Grupo_Tributo")},
        {'R', revenue.size() > 4 ? revenue.left(4) + u'-' + revenue.mid(4) : revenue},
        {'A', pendencia.text("No_Pa")},
        {'I', property.isEmpty() ? property : FormataMascara(property, u"@@@@@@@-@"_s)},
        {'E', cnpj.isEmpty() ? cnpj : u"Estabelecimento: "_s + cnpj},
        {'C', cnpj.isEmpty() ? cnpj : u"CNPJ da Incorporação: "_s + cnpj}};
    const auto format = std::find_if(std::begin(formats), std::end(formats),
                                     [&](const Formato &f) { return Contem(f.codigos, code); });
    QStringList parts;
    for (const char *column = format == std::end(formats) ? "" : format->colunas; *column; ++column)
        parts.append(texts[*column]);
    parts.removeAll(QString());
    return parts.join(u"  "_s);
}

void Imprime_Relatorio_Pendencias(Printer &printer, const ResultadoVerificacao &resultado, OrigemPendencias origem)
{
    const bool imported = origem == PendenciasImportacao;
    int page = 1;
    header(printer, page, origem);
    legend(printer, resultado, origem);
    for (Query row(imported
                 ? u"SELECT * FROM ERRO_IMPORTA ORDER BY Co_Sequencia, Nu_Ficha, Nu_Mensagem"_s
                 : u"SELECT * FROM ERRO_PENDENCIA ORDER BY Nu_Botao, In_Grupo_Tributo, Nu_Ficha, Co_Receita, In_Seq"_s);
         row.next();) {
        QStringList place = QuebraTexto(
            FichaPendencia(row) + u'\n' + LocalPendencia(row) + u'\n' + ComplementoPendencia(row), ColunasLocal);
        if (imported)
            place.prepend(u"Registro: "_s + row.text("Co_Sequencia"));
        place.removeAll(QString());
        printer.setFont(10);
        const QStringList message = QuebraTexto(row.text("No_Mensagem"), Colunas);
        if (printer.y + place.size() + message.size() + 1 > printer.height() - 1) {
            printer.newPage();
            header(printer, ++page, origem);
            printer.setFont(10);
        }
        printer.setBold(true);
        AvancaLinha(printer, 0.75);
        for (const QString &line : std::as_const(place)) {
            printer.x = Margem;
            printer.print(line);
        }
        printer.x = Margem;
        printer.write(TipoPendencia(row));
        printer.setBold(false);
        printer.write(u" - "_s);
        ImprimeTextoQuebrado(printer, Colunas, message.join(u'\n'), Margem + 8);
    }
}
