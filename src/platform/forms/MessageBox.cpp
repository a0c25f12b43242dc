#include "MessageBox.h"

#include "platform/system/Drives.h"

#include <QApplication>
#include <QFileDialog>
#include <QMessageBox>
#include <QPushButton>
#include <QWindow>

namespace {

bool testing = false;
QList<int> answers;
QStringList shown, files;

struct Button { int answer; const char *text; };

QList<Button> buttons(int style)
{
    switch (style & 7) {
    case 1: return {{MessageBox::Ok, "&OK"}, {MessageBox::Cancel, "&Cancelar"}};
    case 3: return {{MessageBox::Yes, "&Sim"}, {MessageBox::No, "&Não"}, {MessageBox::Cancel, "&Cancelar"}};
    case 4: return {{MessageBox::Yes, "&Sim"}, {MessageBox::No, "&Não"}};
    case 5: return {{MessageBox::Retry, "&Repetir"}, {MessageBox::Cancel, "&Cancelar"}};
    default: return {{MessageBox::Ok, "&OK"}};
    }
}

// Whoever types from paper does not see a box open. What he types on must not answer it: keys that come before it can
// be read, and an Enter that ends a run of typing, are dropped with a beep. Where an answer cannot be undone, no letter
// alone gives it, however slowly he types: Alt and the letter do.
class TypedAhead : public QObject {
public:
    TypedAhead(const QMessageBox &box, bool lettersAnswer) : m_box(box), m_lettersAnswer(lettersAnswer)
    {
        m_quiet.start();
        qApp->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (watched == &m_box && event->type() == QEvent::WindowActivate)
            m_quiet.start();
        // What is pressed behind the box before its answer has had effect comes too early, but not a press on the next
        // box, which may have opened by then.
        if (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick)
            return !m_box.isVisible() && watched->isWindowType()
                && !qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
        if (event->type() != QEvent::KeyPress || watched != m_box.windowHandle())
            return false;
        if (!m_box.isVisible())     // answered already: Enter would give the other answer
            return true;
        const auto *press = static_cast<QKeyEvent *>(event);
        const bool enter = press->key() == Qt::Key_Return || press->key() == Qt::Key_Enter;
        const bool typing = !enter && press->key() != Qt::Key_Escape && !press->text().isEmpty()
            && !(press->modifiers() & (Qt::AltModifier | Qt::ControlModifier));
        const bool letter = typing && press->text()[0] > u' ';
        const bool astray = ((enter || typing) && m_quiet.elapsed() < 500) || (letter && !m_lettersAnswer);
        if (typing)
            m_quiet.start();
        if (astray)
            QApplication::beep();
        return astray;
    }

private:
    const QMessageBox &m_box;
    const bool m_lettersAnswer;
    QElapsedTimer m_quiet;
};

} // namespace

int MessageBox::show(const QString &text, int style)
{
    const QList<Button> wanted = buttons(style);
    const Button &onEnter = wanted[style & SecondDefault ? 1 : 0];
    if (testing) {
        shown.append(text);
        if (answers.isEmpty())
            qFatal("Unexpected message box: %s", qPrintable(text));
        const int answer = answers.takeFirst();
        return answer != OnEnter ? answer : onEnter.answer;
    }
    static constexpr QMessageBox::Icon icons[] = {QMessageBox::NoIcon, QMessageBox::Critical, QMessageBox::Question,
                                                  QMessageBox::Warning, QMessageBox::Information};
    QMessageBox box(icons[std::min((style & 0x70) / 16, 4)], qApp->applicationDisplayName(), text,
                    QMessageBox::NoButton, qApp->activeWindow());
    box.setTextFormat(Qt::PlainText);
    if (auto *label = box.findChild<QLabel *>(u"qt_msgbox_label"_s))
        label->setMinimumWidth(std::clamp(label->sizeHint().width(), 280, 480));
    QHash<QAbstractButton *, int> answerOf;
    for (const Button &button : wanted) {
        const bool cancels = &button == &wanted.last();
        QPushButton *added = box.addButton(QString::fromUtf8(button.text),
                                           cancels ? QMessageBox::RejectRole : QMessageBox::AcceptRole);
        answerOf[added] = button.answer;
        if (cancels)
            box.setEscapeButton(added);
        if (&button == &onEnter)
            box.setDefaultButton(added);
    }
    const TypedAhead typedAhead(box, !(style & SecondDefault));
    box.exec();
    return answerOf.value(box.clickedButton(), wanted.last().answer);
}

QString MessageBox::saveFile(const QString &title, const QString &name, const QString &type)
{
    if (testing) {
        if (files.isEmpty())
            qFatal("Unexpected question for a file: %s", qPrintable(title));
        return files.takeFirst();
    }
    static const QRegularExpression refused(u"[\\x00-\\x1f/\\\\:*?\"<>|]"_s);
    const QString ending = u'.' + type;
    QString offered = QString(name).replace(refused, u"-"_s);
    while (offered.toUtf8().size() + ending.size() > 200)       // file systems take up to 255 bytes
        offered.chop(1);
    QFileDialog dialog(qApp->activeWindow(), title, DocumentsFolder(), u"%1 (*%2)"_s.arg(type.toUpper(), ending));
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setOption(QFileDialog::DontConfirmOverwrite);        // asked below, for the name with its type
    dialog.selectFile(offered + ending);
    while (dialog.exec() == QDialog::Accepted) {
        QString file = dialog.selectedFiles().value(0);
        if (!file.endsWith(ending, Qt::CaseInsensitive))
            file += ending;
        if (!QFileInfo::exists(file)
            || show(u"O arquivo %1 já existe. Deseja substituí-lo?"_s.arg(QFileInfo(file).fileName()),
                    QuestionYesNo | SecondDefault) == Yes)
            return file;
    }
    return {};
}

void MessageBox::setNextFile(const QString &path)
{
    testing = true;
    files.append(path);
}

void MessageBox::setNextAnswer(int answer)
{
    testing = true;
    answers.append(answer);
}

QStringList MessageBox::takeShown()
{
    testing = true;
    return std::exchange(shown, {});
}

int MessageBox::waitingAnswers()
{
    return int(answers.size());
}
