#pragma once
#include <QString>
#include <QStringList>

// Every message box of the program passes here, so that tests can answer it.
namespace MessageBox {

// The icon and buttons of a box, numbered as the message calls have always been.
enum Style {
    Plain = 0,
    Error = 16, ErrorRetryCancel = 21,
    QuestionYesNoCancel = 35, QuestionYesNo = 36, QuestionRetryCancel = 37,
    Warning = 48, WarningOkCancel = 49,
    Information = 64, InformationOkCancel = 65, InformationYesNoCancel = 67, InformationYesNo = 68,
    SecondDefault = 256         // added to a style: Enter takes the second button, where the first cannot be undone
};
enum Answer { Ok = 1, Cancel = 2, Retry = 4, Yes = 6, No = 7 };

int show(const QString &text, int style);
// Asks where to save a file, which gets the type ("pdf") in any case; an empty text when the user gives up. The name is
// offered without it, and may hold what no file may be called.
QString saveFile(const QString &title, const QString &name, const QString &type);

// For tests: boxes are not shown but answered in this order. A box without an answer waiting ends the test.
void setNextAnswer(int answer);
inline constexpr int OnEnter = 0;       // the answer that Enter gives
// For tests: the file that the next question for one gets.
void setNextFile(const QString &path);
// For tests: the texts of the boxes answered since the last call.
QStringList takeShown();
// Answers that no box has asked for yet.
int waitingAnswers();

} // namespace MessageBox
