#include "Printer.h"

#include <QLibrary>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>
#include <QSaveFile>
#include <QTemporaryFile>
#include <malloc.h>

QStringList Printer::names()
{
    QStringList names = QPrinterInfo::availablePrinterNames();
    if (const qsizetype usual = names.indexOf(QPrinterInfo::defaultPrinterName()); usual > 0)
        names.move(usual, 0);
    return names;
}

namespace {

QPageLayout pageOf(const QString &printer)
{
    QPageLayout page(QPageSize(QPageSize::A4), QPageLayout::Portrait, {}, QPageLayout::Millimeter);
    if (!printer.isEmpty()) {
        page = QPrinter(QPrinterInfo::printerInfo(printer)).pageLayout();
        page.setUnits(QPageLayout::Millimeter);
        page.setOrientation(QPageLayout::Portrait);
    }
    constexpr double least = 3;
    const QMarginsF edge = page.minimumMargins();
    page.setMargins({std::max(least, edge.left()), std::max(least, edge.top()), std::max(least, edge.right()),
                     std::max(least, edge.bottom())});
    return page;
}

// A job that Qt has begun cannot be taken back: it comes out as far as it got. So the printer gets whole files.
bool submit(const QString &printer, const QString &file, const QString &title)
{
    const auto print = reinterpret_cast<int (*)(const char *, const char *, const char *, int, void *)>(
        QLibrary::resolve(u"cups"_s, 2, "cupsPrintFile"));
    return print && print(printer.toUtf8(), QFile::encodeName(file), title.toUtf8(), 0, nullptr) > 0;
}

} // namespace

Printer::Printer(const QString &title, const QString &pdf, const QString &name)
    : m_title(title), m_name(pdf.isEmpty() && name.isEmpty() ? names().value(0) : name)
{
    // Qt takes and returns a large buffer for each text that it writes into a PDF. Kept by the program instead of going
    // back to the system each time, long jobs take a quarter of the time.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_TOP_PAD, 64 << 20);
    mallopt(M_MMAP_THRESHOLD, 256 << 20);
    if (pdf.isEmpty())
        m_file = std::make_unique<QTemporaryFile>();
    else
        m_file = std::make_unique<QSaveFile>(pdf);
    if (!m_file->open(pdf.isEmpty() ? QIODevice::ReadWrite : QIODevice::WriteOnly))
        throw PrinterError(m_file->errorString().toStdString());
    m_device = std::make_unique<QPdfWriter>(m_file.get());
    m_device->setTitle(title);
    m_device->setPageLayout(pageOf(m_name));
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

Printer::~Printer() = default;

double Printer::toX(double columns) const { return columns * m_device->logicalDpiX() / 12; }
double Printer::toY(double lines) const { return lines * m_device->logicalDpiY() / 6; }

void Printer::setFamily(const QString &family)
{
    QFont font = m_painter->font();
    font.setFamily(family);
    // Letters that stand for themselves need no shaping, which takes a quarter of a long job.
    font.setStyleHint(family == u"Courier New" ? QFont::TypeWriter : QFont::AnyStyle, QFont::PreferNoShaping);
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
    // A file that cannot grow, on a full disk for instance, says so with each page.
    if (!m_device->newPage() || m_file->error() != QFileDevice::NoError)
        throw PrinterError("A impressora não aceitou a página.");
    if (transcript)
        transcript->append(QString());
}

void Printer::finish()
{
    bool done = m_painter->end();
    if (auto *file = dynamic_cast<QSaveFile *>(m_file.get()))
        done = done && file->commit();
    else
        done = done && m_file->flush() && m_file->error() == QFileDevice::NoError
            && submit(m_name, m_file->fileName(), m_title);
    if (!done)
        throw PrinterError("A impressora não aceitou o documento.");
}
