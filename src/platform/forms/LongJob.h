#pragma once
#include <QElapsedTimer>
#include <QObject>
#include <functional>
#include <memory>

class QAbstractButton;
class QDialog;
class QProgressBar;

// A job that may take long, from its beginning to its end, with the bar that shows how far it is.
//
// Meanwhile the windows are painted, but what the user presses has no effect, whatever window is in front: nothing can
// change what the job works on, close its window or start another one. Where there is a button for it, that button, Esc
// and closing the window give the job up. A message that the job itself shows is answered as always.
//
// The bar never stands still while the job uses a database, be it for a single statement.
class LongJob : public QObject {
public:
    enum Ending { RunsToItsEnd, CanBeGivenUp };
    // In a window of its own
    LongJob(const QString &title, const QString &text, Ending ending = RunsToItsEnd);
    // In a window that has the bar
    explicit LongJob(QProgressBar *bar, QAbstractButton *cancel = nullptr);
    ~LongJob() override;

    // How much is done, in percent. False when the user has given the job up.
    bool reach(double percent);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void begin();
    void letWindowsLive();
    void move();

    std::unique_ptr<QDialog> m_window;
    QProgressBar *m_bar;
    QAbstractButton *m_cancel;
    QWidget *m_front;           // the window that would take what is pressed
    QElapsedTimer m_lived, m_moved;
    double m_done = 0;
    bool m_givenUp = false, m_living = false;
    std::function<void(bool)> m_outer;
};
