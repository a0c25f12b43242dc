#pragma once
#include <QByteArray>
#include <QString>

// Text in Windows-1252, the code page of the files that other programs write and read.
QString FromWindows1252(QByteArrayView bytes);
// A character that the code page lacks becomes "?", and accepted tells that there was one.
QByteArray ToWindows1252(QStringView text, bool *accepted = nullptr);
