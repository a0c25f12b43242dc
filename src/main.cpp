#include "app/MDIZUNKELTA.h"
#include "app/inicio.h"
#include "app/paginas.h"
#include "framework/mensagens.h"
#include "platform/forms/FocusGuard.h"
#include "platform/forms/LongJob.h"
#include "platform/forms/Style.h"
#include "program/program.h"

#include <QLibraryInfo>
#include <QSplashScreen>
#include <QTranslator>

namespace {

// Shows what an event handler throws, so that no error ends the program.
class Application : public QApplication {
public:
    using QApplication::QApplication;
    bool notify(QObject *receiver, QEvent *event) override
    {
        try {
            return QApplication::notify(receiver, event);
        } catch (...) {
            Executa([] { throw; });
            return false;
        }
    }
};

// Makes way for the questions that a start may ask.
class Splash : public QSplashScreen {
public:
    // One that takes the focus leaves none to the main window, under some window managers.
    Splash() : QSplashScreen(TelaAbertura(), Qt::WindowDoesNotAcceptFocus), bar(new QProgressBar(this))
    {
        qApp->installEventFilter(this);
        // Only a start that takes long needs it: the first one of a new build, or a repair.
        bar->setTextVisible(false);
        QPalette colours = palette();
        colours.setColor(QPalette::Base, colours.color(QPalette::Highlight).darker());
        colours.setColor(QPalette::Highlight, Qt::white);
        bar->setPalette(colours);
        bar->setGeometry(36, height() - 16, width() - 72, 6);
        bar->hide();
        connect(bar, &QProgressBar::valueChanged, bar,
                [this](int value) { bar->setVisible(value > bar->maximum() / 40); });
    }
    QProgressBar *const bar;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() == QEvent::Show && qobject_cast<QDialog *>(watched))
            hide();
        return false;
    }
};

int run()
{
    Splash splash;
    splash.show();
    QApplication::processEvents();
    PastaTomada lock;
    std::unique_ptr<MDIZUNKELTA> window;
    try {
        const LongJob job(splash.bar);
        lock = Inicia(QApplication::applicationDirPath());
        window = std::make_unique<MDIZUNKELTA>(Programa{Formas(), Comandos(), AoAbrirDocumento});
    } catch (const std::exception &error) {
        if (*error.what())
            MessageBox::show(QString::fromUtf8(error.what()), MessageBox::Error);
        return 1;
    }
    const QRect room = window->screen()->availableGeometry();
    const QSize size(1440, 820);
    window->setGeometry(QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, size.boundedTo(room.size()), room));
    // On a small screen every line counts.
    if (room.width() < size.width() * 5 / 4 || room.height() < size.height() * 5 / 4)
        window->showMaximized();
    else
        window->show();
    splash.close();
    window->activateWindow();
    // At once: an Enter that was pressed before the window closed would open a dialog, and the program, still running
    // after that one, could not be opened again.
    QObject::connect(qApp, &QApplication::lastWindowClosed, qApp, [] { QApplication::exit(); });
    return QApplication::exec();
}

} // namespace

int main(int argc, char **argv)
{
    Application application(argc, argv);
    application.setApplicationName(u"zunkelta"_s);
    application.setApplicationDisplayName(u"ZUN/KELTA 6.9b"_s);
    QTranslator texts;      // of Qt's own dialogs
    if (texts.load(u"qtbase_pt_BR"_s, QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        application.installTranslator(&texts);
    applyStyle(application);
    application.setWindowIcon(IconePrograma());
    FocusGuard guard;
    LigaFamilias();
    return run();
}
