#pragma once

class QApplication;
class QFontMetrics;
class QScrollArea;
class QString;
class QWidget;

// The look of the whole program: colours, font, spacing and how each kind of control is drawn.
void applyStyle(QApplication &application);

// The text in lines that are no wider than so many pixels, each with a word at least.
QString inLines(const QString &text, const QFontMetrics &metrics, int width);

// The content, which scrolls where the window has no room for all of it, and to the control that gets the focus.
QScrollArea *scrolling(QWidget *content, QWidget *parent = nullptr);
