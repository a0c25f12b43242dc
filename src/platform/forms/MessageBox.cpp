#include "MessageBox.h"

#include <QApplication>
#include <QFileDialog>
#include <QMessageBox>
#include <QPushButton>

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

} // namespace

int MessageBox::show(const QString &text, int style)
{
    if (testing) {
        shown.append(text);
        if (answers.isEmpty())
            qFatal("Unexpected message box: %s", qPrintable(text));
        return answers.takeFirst();
    }
    static constexpr QMessageBox::Icon icons[] = {QMessageBox::NoIcon, QMessageBox::Critical, QMessageBox::Question,
                                                  QMessageBox::Warning, QMessageBox::Information};
    QMessageBox box(icons[std::min((style & 0x70) / 16, 4)], qApp->applicationDisplayName(), text,
                    QMessageBox::NoButton, qApp->activeWindow());
    box.setTextFormat(Qt::PlainText);
    if (auto *label = box.findChild<QLabel *>(u"qt_msgbox_label"_s))
        label->setMinimumWidth(std::clamp(label->sizeHint().width(), 280, 480));
    const QList<Button> wanted = buttons(style);
    QHash<QAbstractButton *, int> answerOf;
    for (const Button &button : wanted) {
        const bool cancels = &button == &wanted.last();
        QPushButton *added = box.addButton(QString::fromUtf8(button.text),
                                           cancels ? QMessageBox::RejectRole : QMessageBox::AcceptRole);
        answerOf[added] = button.answer;
        if (cancels)
            box.setEscapeButton(added);
        if (style & SecondDefault && &button == &wanted[1])
            box.setDefaultButton(added);
    }
    box.exec();
    return answerOf.value(box.clickedButton(), wanted.last().answer);
}

QString MessageBox::saveFile(const QString &title, const QString &name, const QString &filter)
{
    if (testing) {
        if (files.isEmpty())
            qFatal("Unexpected question for a file: %s", qPrintable(title));
        return files.takeFirst();
    }
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QFileDialog::getSaveFileName(qApp->activeWindow(), title, QDir(folder).filePath(name), filter);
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
