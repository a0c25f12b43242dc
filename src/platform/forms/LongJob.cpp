#include "LongJob.h"

#include "platform/data/Database.h"

#include <QWindow>

namespace {

constexpr int whole = 1000, interval = 40;     // steps of the bar; milliseconds, often enough for the eye

} // namespace

LongJob::LongJob(const QString &title, const QString &text, Ending ending)
    : m_window(new QDialog(QApplication::activeWindow())), m_bar(new QProgressBar(m_window.get())), m_cancel(nullptr)
{
    m_window->setWindowTitle(title);
    m_window->setWindowModality(Qt::ApplicationModal);
    m_window->setMinimumWidth(380);
    auto *layout = new QVBoxLayout(m_window.get());
    layout->addWidget(new QLabel(text, m_window.get()));
    layout->addWidget(m_bar);
    if (ending == CanBeGivenUp) {
        m_cancel = new QPushButton(u"&Cancelar"_s, m_window.get());
        layout->addWidget(m_cancel, 0, Qt::AlignRight);
    }
    m_window->show();
    begin();
}

LongJob::LongJob(QProgressBar *bar, QAbstractButton *cancel) : m_bar(bar), m_cancel(cancel)
{
    begin();
}

void LongJob::begin()
{
    m_front = QApplication::activeModalWidget();
    m_bar->setRange(0, whole);
    m_bar->setValue(0);
    qApp->installEventFilter(this);
    m_outer = std::exchange(Database::working, [this](bool inStatement) {
        if (inStatement)
            move();
        else
            letWindowsLive();
    });
    m_moved.start();
    // A new window is on the screen only when it has been placed there.
    QElapsedTimer shown;
    shown.start();
    do
        letWindowsLive();
    while (m_window && !m_window->windowHandle()->isExposed() && shown.elapsed() < 300);
}

LongJob::~LongJob()
{
    // What was pressed meanwhile is not for the window that comes next.
    m_lived.invalidate();
    letWindowsLive();
    Database::working = std::move(m_outer);
    if (m_cancel)
        m_cancel->setEnabled(true);
}

bool LongJob::reach(double percent)
{
    m_done = std::max(m_done, percent * whole / 100);
    if (percent >= 100)         // shown at once: a message may follow
        m_bar->setValue(whole);
    letWindowsLive();
    return !m_givenUp;
}

void LongJob::letWindowsLive()
{
    if (m_living || (m_lived.isValid() && m_lived.elapsed() < interval))
        return;
    const QScopedValueRollback living(m_living, true);
    move();
    QCoreApplication::processEvents();
    m_lived.start();
}

// Between the steps that the job tells, the bar goes on by a part of what is left.
void LongJob::move()
{
    if (m_moved.elapsed() < interval)
        return;
    constexpr double perSecond = 0.03;
    m_done += (whole - m_done) * std::min(1.0, perSecond * double(m_moved.restart()) / 1000);
    if (const int value = int(m_done); value != m_bar->value()) {
        m_bar->setValue(value);
        m_bar->repaint();
    }
}

bool LongJob::eventFilter(QObject *watched, QEvent *event)
{
    if (QApplication::activeModalWidget() != m_front)
        return false;
    const auto giveUp = [this] {
        m_givenUp = true;
        m_cancel->setEnabled(false);
    };
    switch (event->type()) {
    case QEvent::Close:
        if (!event->spontaneous())
            return false;
        event->ignore();
        if (m_cancel)
            giveUp();
        return true;
    case QEvent::KeyPress:
        // Enter and blanks may still belong to what was typed before.
        if (m_cancel && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape)
            giveUp();
        return true;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseButtonRelease:
        // The window finds out which of its controls is meant.
        if (m_cancel && watched == m_cancel->window()->windowHandle())
            return false;
        [[fallthrough]];
    case QEvent::Shortcut:
        if (m_cancel && watched == m_cancel && event->type() != QEvent::MouseButtonPress)
            giveUp();
        return true;
    case QEvent::KeyRelease:
    case QEvent::ShortcutOverride:
    case QEvent::Wheel:
    case QEvent::ContextMenu:
    case QEvent::TouchBegin:
    case QEvent::DragEnter:
        return true;
    default:
        return false;
    }
}
