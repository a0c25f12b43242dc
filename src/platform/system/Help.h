#pragma once
#include <QString>

// Shows the help topic of a context number. No help file comes with the program: the note names the subject and tells
// the keys that work everywhere.
void showHelp(int topic, const QString &subject);
