#pragma once

class QApplication;

// The look of the whole program: colours, font, spacing and how each kind of control is drawn.
void applyStyle(QApplication &application);
