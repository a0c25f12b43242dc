#include "Printer.h"

#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>
#include <QSaveFile>
#include <malloc.h>

QStringList Printer::names()
{
    QStringList names = QPrinterInfo::availablePrinterNames();
    if (const qsizetype usual = names.indexOf(QPrinterInfo::defaultPrinterName()); usual > 0)
        names.move(usual, 0);
    return names;
}

Printer::Printer(const QString &title, const QString &pdf, const QString &name)
{
    // Qt takes and returns a large buffer for each text that it writes into a PDF. Kept by the program instead of going
    // back to the system each time, long jobs take a quarter of the time.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_TOP_PAD, 64 << 20);
    mallopt(M_MMAP_THRESHOLD, 256 << 20);
    constexpr QMarginsF margins(3, 3, 3, 3);
    if (pdf.isEmpty()) {
        auto printer = std::make_unique<QPrinter>(QPrinter::HighResolution);
        if (!name.isEmpty())
            printer->setPrinterName(name);
        printer->setDocName(title);
        if (!printer->setPageMargins(margins, QPageLayout::Millimeter))
            printer->setPageMargins(printer->pageLayout().minimumMargins(), printer->pageLayout().units());
        m_device = std::move(printer);
    } else {
        m_file = std::make_unique<QSaveFile>(pdf);
        if (!m_file->open(QIODevice::WriteOnly))
            throw PrinterError(m_file->errorString().toStdString());
        auto writer = std::make_unique<QPdfWriter>(m_file.get());
        writer->setTitle(title);
        writer->setPageSize(QPageSize(QPageSize::A4));
        writer->setPageMargins(margins, QPageLayout::Millimeter);
        m_device = std::move(writer);
    }
    m_painter = std::make_unique<QPainter>();
    if (!m_painter->begin(m_device.get()))
        throw PrinterError("A impressora não aceitou o documento.");
    const QSizeF area = m_device->pageLayout().paintRect(QPageLayout::Inch).size();
    m_width = area.width() * 12;
    m_height = area.height() * 6;
    m_painter->setPen(QPen(Qt::black, toX(0.1)));
    setFamily(u"Courier New"_s);
    setFont(12);
}

Printer::~Printer()
{
    if (!m_painter->isActive())
        return;
    if (auto *printer = dynamic_cast<QPrinter *>(m_device.get()))
        printer->abort();
    if (m_file)
        m_file->cancelWriting();
}

double Printer::toX(double columns) const { return columns * m_device->logicalDpiX() / 12; }
double Printer::toY(double lines) const { return lines * m_device->logicalDpiY() / 6; }

void Printer::setFamily(const QString &family)
{
    QFont font = m_painter->font();
    font.setFamily(family);
    font.setStyleHint(family == u"Courier New" ? QFont::TypeWriter : QFont::AnyStyle);
    m_painter->setFont(font);
}

void Printer::setFont(double points, bool bold)
{
    QFont font = m_painter->font();
    font.setPointSizeF(points);
    font.setBold(bold);
    m_painter->setFont(font);
}

void Printer::setBold(bool bold) { setFont(m_painter->font().pointSizeF(), bold); }

double Printer::textWidth(const QString &text) const
{
    return m_painter->fontMetrics().horizontalAdvance(text) / toX(1);
}

void Printer::writeAt(double x, double y, const QString &text)
{
    if (transcript && !text.isEmpty())
        transcript->append(text);
    draw().drawText(QPointF(toX(x), toY(y) + m_painter->fontMetrics().ascent()), text);
}

void Printer::write(const QString &text)
{
    writeAt(x, y, text);
    x += textWidth(text);
}

void Printer::print(const QString &text)
{
    writeAt(x, y, text);
    x = 0;
    y += m_painter->fontMetrics().height() / toY(1);
}

void Printer::line(double x1, double y1, double x2, double y2)
{
    draw().drawLine(QLineF(toX(x1), toY(y1), toX(x2), toY(y2)));
}

void Printer::rectangle(double left, double top, double width, double height)
{
    draw().drawRect(QRectF(toX(left), toY(top), toX(width), toY(height)));
}

void Printer::newPage()
{
    if (beforePage)
        beforePage();
    x = y = 0;
    if (std::exchange(m_pageBlank, true))
        return;
    if (!m_device->newPage())
        throw PrinterError("A impressora não aceitou a página.");
    if (transcript)
        transcript->append(QString());
}

void Printer::finish()
{
    if (!m_painter->end() || (m_file && !m_file->commit()))
        throw PrinterError("A impressora não aceitou o documento.");
}
