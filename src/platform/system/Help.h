#pragma once
#include <QStringList>

// Tells what helps where the user is: the tip of the field that has the focus, and the keys, beside those that lead
// from field to field.
void showHelp(const QString &subject, const QStringList &keys);
