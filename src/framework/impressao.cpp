#include "impressao.h"

#include "forms/Dialogo.h"
#include "mensagens.h"
#include "platform/forms/LongJob.h"

void AvancaLinha(Printer &printer, double linhas, double coluna)
{
    if (linhas == 0)
        printer.print();
    printer.y += linhas;
    printer.x = coluna;
}

void ImprimeDireita(Printer &printer, const QString &texto)
{
    printer.x = printer.width() - printer.textWidth(texto) - Margem;
    printer.print(texto);
}

void ImprimeRegua(Printer &printer)
{
    printer.line(Margem, printer.y, printer.width() - Margem, printer.y);
}

void ImprimeCentro(Printer &printer, const QString &texto)
{
    printer.x = (printer.width() - printer.textWidth(texto)) / 2;
    printer.print(texto);
}

void ImprimeTimbre(Printer &printer, const QString &titulo, const QString &documento)
{
    AvancaLinha(printer, 2);
    printer.setFont(9, true);
    printer.write(u"MINISTÉRIO DA TALMIRA"_s);
    ImprimeDireita(printer, titulo);
    printer.x = Margem;
    printer.write(u"SECRETARIA DA VARNESCA DO BRASIL"_s);
    ImprimeDireita(printer, documento);
    AvancaLinha(printer, 0.25);
    ImprimeRegua(printer);
    AvancaLinha(printer, 0.25);
}

QStringList QuebraTexto(const QString &texto, int largura)
{
    largura = std::max(largura, 1);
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

namespace {

struct Destino {
    QString arquivo, impressora;
};

class EscolheImpressora : public Dialogo {
public:
    EscolheImpressora(const QString &titulo, const QStringList &impressoras)
        : Dialogo(titulo, qApp->activeWindow()), cboImpressora(new QComboBox(this))
    {
        setObjectName(u"frmEscolheImpressora"_s);
        auto *label = new QLabel(u"&Imprimir em:"_s, this);
        label->setBuddy(cboImpressora);
        cboImpressora->addItems(impressoras);
        cboImpressora->addItem(u"Arquivo PDF"_s);
        cboImpressora->setMinimumWidth(300);
        m_conteudo->addWidget(label);
        m_conteudo->addWidget(cboImpressora);
        m_conteudo->addStretch();
        botao("cmdOk", u"&Ok"_s, [this] { accept(); })->setDefault(true);
        botao("cmdCancelar", u"&Cancelar"_s, [this] { reject(); });
    }
    bool emArquivo() const { return cboImpressora->currentIndex() == cboImpressora->count() - 1; }
    QString impressora() const { return cboImpressora->currentText(); }

private:
    QComboBox *cboImpressora;
};

std::optional<Destino> choose(const QString &title, const QString &name)
{
    if (const QStringList printers = Printer::names(); !printers.isEmpty()) {
        EscolheImpressora dialog(title, printers);
        if (dialog.exec() != QDialog::Accepted)
            return {};
        if (!dialog.emArquivo())
            return Destino{{}, dialog.impressora()};
    } else if (MostraMensagem(u"0991002"_s, MessageBox::InformationOkCancel) != MessageBox::Ok) {
        return {};
    }
    const QString file = MessageBox::saveFile(title, name, u"pdf"_s);
    return file.isEmpty() ? std::nullopt : std::optional(Destino{file, {}});
}

// What an error cut short must not look whole.
void marcaIncompleta(Printer &printer)
{
    if (printer.y + 4 > printer.height())
        printer.newPage();
    AvancaLinha(printer, 2);
    printer.setFont(10, true);
    ImprimeCentro(printer, u" *****  IMPRESSÃO  INCOMPLETA  *****"_s);
}

} // namespace

void Imprime(const QString &titulo, const std::vector<TrabalhoImpresso> &trabalhos)
{
    if (trabalhos.empty())
        return;
    const QString others = trabalhos.size() > 1 ? u" e mais %1"_s.arg(trabalhos.size() - 1) : QString();
    const std::optional<Destino> target = choose(titulo, trabalhos.front().nome + others);
    if (!target)
        return;
    const bool file = !target->arquivo.isEmpty();
    struct Cancelled {};
    bool printed = false;
    QStringList failures;
    try {
        LongJob job(titulo, u"Imprimindo..."_s, LongJob::CanBeGivenUp);
        std::unique_ptr<Printer> printer;
        for (size_t i = 0; i < trabalhos.size(); ++i) {
            const auto &[name, print] = trabalhos[i];
            if (!printer || !file)
                printer = std::make_unique<Printer>(name, target->arquivo, target->impressora);
            printer->beforePage = [&] {
                if (!job.reach((double(i) + std::clamp(printer->done, 0.0, 1.0)) * 100 / double(trabalhos.size())))
                    throw Cancelled();
            };
            printer->newPage();
            try {
                print(*printer);
            } catch (const PrinterError &) {
                throw;
            } catch (const std::runtime_error &error) {
                failures.append(name + u":\n"_s + QString::fromUtf8(error.what()));
                if (!printer->blank())
                    marcaIncompleta(*printer);
            }
            if (!printer->blank() && (!file || i + 1 == trabalhos.size())) {
                printer->finish();
                printed = true;
            }
        }
    } catch (const Cancelled &) {
        return;
    } catch (const PrinterError &) {
        if (file)
            MostraMensagem(u"0991021"_s, MessageBox::Warning, {QDir::toNativeSeparators(target->arquivo)});
        else
            MostraMensagem(u"0990482"_s, MessageBox::Warning);
        return;
    }
    if (!failures.isEmpty())
        MostraMensagem(u"0991025"_s, MessageBox::Error, {failures.join(u"\n\n"_s)});
    else if (!printed)
        MostraMensagem(u"0991020"_s, MessageBox::Information);
    else if (file)
        MostraMensagem(u"0991026"_s, MessageBox::Information, {QDir::toNativeSeparators(target->arquivo)});
}
