#include "impressao.h"

#include "mensagens.h"

void AvancaLinha(Printer &printer, double linhas, double coluna)
{
    if (linhas == 0)
        printer.print();
    printer.y += linhas;
    printer.x = coluna;
}

void ImprimeDireita(Printer &printer, const QString &texto, double margem)
{
    printer.x = printer.width() - printer.textWidth(texto) - margem;
    printer.print(texto);
}

void ImprimeRegua(Printer &printer, double margem)
{
    printer.line(MargemEsquerda, printer.y, printer.width() - margem, printer.y);
}

void ImprimeTimbre(Printer &printer, double margem)
{
    AvancaLinha(printer, 2);
    printer.setFont(9, true);
    printer.write(u"MINISTÉRIO DA TALMIRA"_s);
    ImprimeDireita(printer, u"PEDIDO ZUN E"_s, margem);
    printer.x = MargemEsquerda;
    printer.write(u"SECRETARIA DA VARNESCA DO BRASIL"_s);
    ImprimeDireita(printer, u"DECLARAÇÃO KELTA"_s, margem);
    AvancaLinha(printer, 0.25);
    ImprimeRegua(printer, margem);
    AvancaLinha(printer, 0.25);
}

QStringList QuebraTexto(const QString &texto, int largura)
{
    QStringList lines;
    for (QString rest : QString(texto).replace(u"##"_s, u"\n"_s).split(u'\n')) {
        rest = rest.trimmed();
        while (rest.size() > largura) {
            const qsizetype blank = rest.lastIndexOf(u' ', largura);
            const qsizetype end = blank > 0 ? blank : largura;
            lines.append(rest.left(end).trimmed());
            rest = rest.mid(end).trimmed();
        }
        lines.append(rest);
    }
    return lines;
}

int ImprimeTextoQuebrado(Printer &printer, int largura, const QString &texto, double coluna)
{
    const QStringList lines = QuebraTexto(texto, largura);
    for (const QString &line : lines) {
        printer.x = coluna;
        printer.print(line);
    }
    return int(lines.size());
}

bool Imprime(const QString &titulo, const std::function<void(Printer &)> &trabalho)
{
    QString file;
    if (!Printer::available()) {
        if (MostraMensagem(u"0991002"_s, MessageBox::InformationOkCancel) != MessageBox::Ok)
            return false;
        file = MessageBox::saveFile(titulo, titulo + u".pdf"_s, u"PDF (*.pdf)"_s);
        if (file.isEmpty())
            return false;
    }
    QProgressDialog window(u"Imprimindo..."_s, u"&Cancelar"_s, 0, 0, qApp->activeWindow());
    window.setObjectName(u"frmImprimir"_s);
    window.setWindowTitle(titulo);
    window.setWindowModality(Qt::ApplicationModal);
    window.setMinimumDuration(0);
    window.setMinimumWidth(380);
    window.show();
    struct Cancelled {};
    try {
        Printer printer(titulo, file);
        printer.beforePage = [&] {
            QCoreApplication::processEvents();
            if (window.wasCanceled())
                throw Cancelled();
        };
        trabalho(printer);
        printer.finish();
        return true;
    } catch (const Cancelled &) {
    } catch (const PrinterError &) {
        window.close();
        MostraMensagem(u"0990482"_s, MessageBox::Warning);
    }
    return false;
}
