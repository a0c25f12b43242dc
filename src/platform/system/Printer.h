#pragma once
#include <QStringList>
#include <functional>
#include <memory>
#include <stdexcept>

class QFileDevice;
class QPainter;
class QPdfWriter;

// The printer refuses the job, or the file cannot be written.
class PrinterError : public std::runtime_error {
    using runtime_error::runtime_error;
};

// One print job, drawn text by text onto the pages of a printer or of a PDF file.
//
// Positions count from the top left of the printable area, in columns of 1/12 inch and lines of 1/6 inch, whatever the
// font; fractions are usual. A text is written with its top left at the current position, which anybody may change.
class Printer {
public:
    // The printers of the system, the usual one first
    static QStringList names();

    // Goes into a PDF file or, without one, to the printer with this name or the usual one.
    explicit Printer(const QString &title, const QString &pdf = {}, const QString &name = {});
    // A job that was not finished comes to nothing, after an error for instance.
    ~Printer();
    Printer(const Printer &) = delete;

    double x = 0, y = 0;
    double width() const { return m_width; }
    double height() const { return m_height; }

    // "Courier New" until another family is chosen.
    void setFamily(const QString &family);
    void setFont(double points, bool bold = false);
    void setBold(bool bold);
    double textWidth(const QString &text) const;

    // Leaves the position behind the text.
    void write(const QString &text);
    // Ends the line: the position goes to column 0, one line of the font lower.
    void print(const QString &text = {});
    // Writes at a place and leaves the position alone.
    void writeAt(double x, double y, const QString &text);
    void line(double x1, double y1, double x2, double y2);
    void rectangle(double left, double top, double width, double height);

    // A page on which nothing stands yet stays the current one.
    void newPage();
    // Called before each new page. It may let the windows live, and throw to give the job up.
    std::function<void()> beforePage;
    // How much of the job is behind, from 0 to 1, for those who wait
    double done = 0;

    // Whether nothing was ever drawn.
    bool blank() const { return m_blank; }
    // Hands the job over.
    void finish();

    // For tests: gets each text that any job writes, and an empty one for each further page.
    static inline QStringList *transcript = nullptr;

private:
    double toX(double columns) const;
    double toY(double lines) const;
    QPainter &draw() { m_blank = m_pageBlank = false; return *m_painter; }

    QString m_title, m_name;
    std::unique_ptr<QFileDevice> m_file;
    std::unique_ptr<QPdfWriter> m_device;
    std::unique_ptr<QPainter> m_painter;
    double m_width, m_height;
    bool m_blank = true, m_pageBlank = true;
};
