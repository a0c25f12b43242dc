#include "Help.h"

#include "platform/forms/MessageBox.h"

void showHelp(const QString &subject, const QStringList &keys)
{
    QString tip;
    for (const QWidget *widget = QApplication::focusWidget(); widget && tip.isEmpty(); widget = widget->parentWidget())
        tip = widget->toolTip();
    QStringList lines = {subject, QString()};
    if (!tip.isEmpty())
        lines += {tip, QString()};
    lines += {u"Enter ou Tab: próximo campo"_s, u"Shift+Tab: campo anterior"_s};
    MessageBox::show((lines + keys).join(u'\n'), MessageBox::Information);
}
