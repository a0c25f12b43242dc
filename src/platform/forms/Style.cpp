#include "Style.h"

#include "Field.h"
#include "FocusGuard.h"

#include <QDialogButtonBox>
#include <QProxyStyle>

namespace {

constexpr QRgb Ink = 0xff1e2733, Slate = 0xff33475b, Paper = 0xfff4f6f9, Closed = 0xffe6eaef, Line = 0xffb4bfcb,
               SoftLine = 0xffd3dae2, Outline = 0xff8190a0, Accent = 0xff1f62a8, AccentDark = 0xff174c84,
               Faded = 0xff97a2af;

void drawBox(QPainter *painter, const QRect &rect, QColor fill, QColor border, qreal width = 1, qreal radius = 3)
{
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(QPen(border, width));
    painter->setBrush(fill);
    painter->drawRoundedRect(QRectF(rect).adjusted(width / 2, width / 2, -width / 2, -width / 2), radius, radius);
    painter->restore();
}

// An arrow that points down, turned by so many degrees.
void drawArrow(QPainter *painter, const QRect &rect, QColor colour, int turn = 0)
{
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(QPen(colour, 1.6, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter->translate(QRectF(rect).center());
    painter->rotate(turn);
    painter->drawPolyline(QPolygonF{{-3.5, -1.75}, {0, 1.75}, {3.5, -1.75}});
    painter->restore();
}

// The signs of message boxes and the arrows, sharp at every size. False for any other.
bool drawSign(QPainter &painter, QStyle::StandardPixmap sign)
{
    struct Sign { QStyle::StandardPixmap which; QRgb colour; const char *text; };
    static constexpr Sign signs[] = {{QStyle::SP_MessageBoxCritical, 0xffc0392f, "\u00d7"},
                                     {QStyle::SP_MessageBoxWarning, 0xffe09b1b, "!"},
                                     {QStyle::SP_MessageBoxInformation, Accent, "i"},
                                     {QStyle::SP_MessageBoxQuestion, Accent, "?"}};
    painter.setRenderHint(QPainter::Antialiasing);
    for (const Sign &one : signs)
        if (one.which == sign) {
            painter.setPen(Qt::NoPen);
            painter.setBrush(QColor(one.colour));
            painter.drawEllipse(QRectF(4, 4, 92, 92));
            QFont font(u"Liberation Sans"_s);
            font.setBold(true);
            font.setPixelSize(sign == QStyle::SP_MessageBoxCritical ? 88 : 68);
            painter.setFont(font);
            painter.setPen(Qt::white);
            painter.drawText(QRectF(0, 0, 100, 98), Qt::AlignCenter, QString::fromUtf8(one.text));
            return true;
        }
    const int turn = sign == QStyle::SP_ArrowUp ? 180 : sign == QStyle::SP_ArrowLeft ? 90
        : sign == QStyle::SP_ArrowRight ? -90 : 0;
    if (turn == 0 && sign != QStyle::SP_ArrowDown)
        return false;
    painter.setPen(QPen(QColor(Slate), 11, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.translate(50, 50);
    painter.rotate(turn);
    painter.drawLine(0, -32, 0, 32);
    painter.drawPolyline(QPolygon{{-26, 6}, {0, 32}, {26, 6}});
    return true;
}

class Style : public QProxyStyle {
public:
    Style() : QProxyStyle(u"Fusion"_s) {}

    void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget) const override
    {
        switch (element) {
        case PE_PanelLineEdit:
            if (const auto *frame = qstyleoption_cast<const QStyleOptionFrame *>(option); frame && frame->lineWidth > 0)
                return drawField(option, painter);
            break;
        case PE_FrameLineEdit:
            return;
        case PE_IndicatorCheckBox:
        case PE_IndicatorRadioButton:
            QProxyStyle::drawPrimitive(element, option, painter, widget);
            return drawOutlined(painter, option, Qt::transparent,
                                element == PE_IndicatorCheckBox ? 1 : option->rect.width() / 2.);
        case PE_PanelButtonCommand:
            return drawButton(option, painter);
        case PE_FrameGroupBox:
            return drawBox(painter, option->rect, Qt::transparent, QColor(SoftLine), 1, 4);
        case PE_Frame:
            return drawBox(painter, option->rect, Qt::transparent,
                           QColor(option->state & State_HasFocus ? Accent : Line),
                           option->state & State_HasFocus ? 2 : 1, 0);
        case PE_FrameFocusRect:
            if (const auto *list = qobject_cast<const QAbstractItemView *>(widget)) {
                // Where one row is selected, that tells enough.
                const bool selected = option->state & State_Selected;
                if (!selected || list->selectionMode() != QAbstractItemView::SingleSelection)
                    drawBox(painter, option->rect, Qt::transparent, selected ? QColor(Qt::white) : QColor(Accent), 1.5);
                return;
            }
            if (qobject_cast<const QCheckBox *>(widget) || qobject_cast<const QRadioButton *>(widget))
                return drawBox(painter, option->rect, Qt::transparent, QColor(Accent), 1.5);
            // Fields and buttons show the focus by their frame.
            if (qobject_cast<const QPushButton *>(widget) || qobject_cast<const QComboBox *>(widget))
                return;
            break;
        default:
            break;
        }
        QProxyStyle::drawPrimitive(element, option, painter, widget);
    }

    void drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                     const QWidget *widget) const override
    {
        if (element == CE_PushButtonLabel && isPrimary(option)) {
            QStyleOptionButton button = *static_cast<const QStyleOptionButton *>(option);
            button.palette.setColor(QPalette::ButtonText, Qt::white);
            return QProxyStyle::drawControl(element, &button, painter, widget);
        }
        if (element == CE_ComboBoxLabel && !(option->state & State_Enabled)) {
            QStyleOptionComboBox combo = *static_cast<const QStyleOptionComboBox *>(option);
            combo.palette.setColor(QPalette::ButtonText, combo.palette.color(QPalette::Disabled, QPalette::Text));
            return QProxyStyle::drawControl(element, &combo, painter, widget);
        }
        if (const auto *button = qstyleoption_cast<const QStyleOptionButton *>(option);
            element == CE_PushButton && button && button->features & QStyleOptionButton::CommandLinkButton
            && button->state & State_HasFocus)
            drawBox(painter, option->rect, Qt::transparent, QColor(Accent), 2);    // has no other frame
        if ((element == CE_MenuItem || element == CE_MenuBarItem) && !(option->state & State_Enabled)) {
            QStyleOptionMenuItem item = *static_cast<const QStyleOptionMenuItem *>(option);
            for (QPalette::ColorRole role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText})
                item.palette.setColor(role, QColor(Faded));
            return QProxyStyle::drawControl(element, &item, painter, widget);
        }
        if (const auto *entry = qstyleoption_cast<const QStyleOptionMenuItem *>(option);
            element == CE_MenuItem && entry && entry->state & State_Selected && !entry->icon.isNull()) {
            QStyleOptionMenuItem item = *entry;
            const int size = pixelMetric(PM_SmallIconSize, option, widget);
            item.icon = item.icon.pixmap({size, size}, painter->device()->devicePixelRatio(), QIcon::Selected);
            return QProxyStyle::drawControl(element, &item, painter, widget);
        }
        if (element == CE_HeaderSection || element == CE_HeaderEmptyArea) {
            painter->fillRect(option->rect, QColor(Closed));
            painter->setPen(QColor(Line));
            painter->drawLine(option->rect.bottomLeft(), option->rect.bottomRight());
            if (element == CE_HeaderSection)
                painter->drawLine(option->rect.topRight() + QPoint(0, 4), option->rect.bottomRight() - QPoint(0, 4));
            return;
        }
        QProxyStyle::drawControl(element, option, painter, widget);
    }

    void drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                            const QWidget *widget) const override
    {
        if (const auto *combo = qstyleoption_cast<const QStyleOptionComboBox *>(option);
            control == CC_ComboBox && combo) {
            drawField(option, painter);
            drawArrow(painter, subControlRect(control, option, SC_ComboBoxArrow, widget),
                      QColor(option->state & State_Enabled ? Slate : Faded));
        } else if (const auto *bar = qstyleoption_cast<const QStyleOptionSlider *>(option);
                   control == CC_ScrollBar && bar) {
            drawScrollBar(bar, painter, widget);
        } else if (const auto *box = qstyleoption_cast<const QStyleOptionGroupBox *>(option);
                   control == CC_GroupBox && box && !(box->subControls & SC_GroupBoxCheckBox)) {
            drawGroupBox(box, painter, widget);
        } else {
            QProxyStyle::drawComplexControl(control, option, painter, widget);
        }
    }

    QRect subControlRect(ComplexControl control, const QStyleOptionComplex *option, SubControl part,
                         const QWidget *widget) const override
    {
        const auto *box = qstyleoption_cast<const QStyleOptionGroupBox *>(option);
        if (control != CC_GroupBox || !box || box->subControls & SC_GroupBoxCheckBox)
            return QProxyStyle::subControlRect(control, option, part, widget);
        // The title interrupts the frame.
        const QFontMetrics metrics(boldFont(widget));
        const int title = box->text.isEmpty() ? 0 : metrics.height();
        switch (part) {
        case SC_GroupBoxLabel:
            return {option->rect.left() + 10, option->rect.top(), metrics.horizontalAdvance(box->text) + 8, title};
        case SC_GroupBoxFrame:
            return option->rect.adjusted(0, title / 2, 0, 0);
        default:
            return option->rect.adjusted(1, title + 1, -1, -1);
        }
    }

    int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override
    {
        switch (metric) {
        case PM_FocusFrameHMargin:      // beside the texts of lists and tables
            return 5;
        case PM_DefaultFrameWidth:      // room for the frame of a list with the focus
            return qobject_cast<const QAbstractScrollArea *>(widget) ? 2
                : QProxyStyle::pixelMetric(metric, option, widget);
        case PM_HeaderMargin:
            return 6;
        case PM_ScrollBarExtent:
            return 14;
        case PM_MessageBoxIconSize:
            return 36;
        default:
            return QProxyStyle::pixelMetric(metric, option, widget);
        }
    }

    QSize sizeFromContents(ContentsType type, const QStyleOption *option, const QSize &size,
                           const QWidget *widget) const override
    {
        QSize fitting = QProxyStyle::sizeFromContents(type, option, size, widget);
        const int line = option ? option->fontMetrics.height() + 12 : 0;
        switch (type) {
        case CT_LineEdit:
        case CT_ComboBox:
            fitting.setHeight(std::max(fitting.height(), line));
            break;
        case CT_PushButton:
            fitting = fitting.expandedTo({std::max(84, size.width() + 20), line + 2});
            break;
        case CT_ItemViewItem:
            fitting.rheight() += 6;
            break;
        case CT_MenuItem:
            if (const auto *item = qstyleoption_cast<const QStyleOptionMenuItem *>(option);
                item && item->menuItemType != QStyleOptionMenuItem::Separator)
                fitting.rheight() += 4;
            break;
        default:
            break;
        }
        return fitting;
    }

    QIcon standardIcon(StandardPixmap which, const QStyleOption *option, const QWidget *widget) const override
    {
        QIcon icon;
        for (int size : {16, 24, 32, 48, 64, 96}) {
            QPixmap pixmap(size, size);
            pixmap.fill(Qt::transparent);
            QPainter painter(&pixmap);
            painter.scale(size / 100., size / 100.);
            if (!drawSign(painter, which))
                return QProxyStyle::standardIcon(which, option, widget);
            icon.addPixmap(pixmap);
        }
        return icon;
    }

    int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                  QStyleHintReturn *answer) const override
    {
        // The same on every desktop, as people go by rhythm
        switch (hint) {
        case SH_ComboBox_Popup:                         // a list that scrolls, below the field
        case SH_MenuBar_AltKeyNavigation:               // Alt alone would take the focus away from a field
        case SH_ItemView_ActivateItemOnSingleClick:
            return 0;
        case SH_DialogButtonLayout:                     // "Sim" before "Não"
            return QDialogButtonBox::WinLayout;
        default:
            return QProxyStyle::styleHint(hint, option, widget, answer);
        }
    }

private:
    static QFont boldFont(const QWidget *widget)
    {
        QFont font = widget ? widget->font() : QApplication::font();
        font.setBold(true);
        return font;
    }
    void drawGroupBox(const QStyleOptionGroupBox *box, QPainter *painter, const QWidget *widget) const
    {
        const QRect label = subControlRect(CC_GroupBox, box, SC_GroupBoxLabel, widget);
        painter->save();
        if (!box->text.isEmpty())
            painter->setClipRegion(QRegion(box->rect) - label);
        drawBox(painter, subControlRect(CC_GroupBox, box, SC_GroupBoxFrame, widget), Qt::transparent, QColor(SoftLine),
                1, 4);
        painter->setClipping(false);
        painter->setFont(boldFont(widget));
        painter->setPen(QColor(Slate));
        painter->drawText(label, Qt::AlignCenter | Qt::TextShowMnemonic, box->text);
        painter->restore();
    }
    void drawScrollBar(const QStyleOptionSlider *bar, QPainter *painter, const QWidget *widget) const
    {
        const bool upright = bar->orientation == Qt::Vertical;
        painter->fillRect(bar->rect, QColor(Paper));
        drawArrow(painter, subControlRect(CC_ScrollBar, bar, SC_ScrollBarSubLine, widget), QColor(Slate),
                  upright ? 180 : 90);
        drawArrow(painter, subControlRect(CC_ScrollBar, bar, SC_ScrollBarAddLine, widget), QColor(Slate),
                  upright ? 0 : -90);
        const bool held = bar->activeSubControls & SC_ScrollBarSlider && bar->state & (State_Sunken | State_MouseOver);
        const QRect slider = subControlRect(CC_ScrollBar, bar, SC_ScrollBarSlider, widget);
        drawBox(painter, upright ? slider.adjusted(3, 1, -3, -1) : slider.adjusted(1, 3, -1, -3),
                QColor(held ? Faded : Line), Qt::transparent, 0, 4);
    }
    static void drawField(const QStyleOption *option, QPainter *painter)
    {
        drawOutlined(painter, option, option->palette.color(
            option->state & State_Enabled ? QPalette::Normal : QPalette::Disabled, QPalette::Base));
    }
    // What takes the focus shows it by its outline.
    static void drawOutlined(QPainter *painter, const QStyleOption *option, QColor fill, qreal radius = 3)
    {
        const bool enabled = option->state & State_Enabled, focus = enabled && option->state & State_HasFocus;
        drawBox(painter, option->rect, fill, QColor(focus ? Accent : enabled ? Outline : SoftLine), focus ? 2 : 1,
                radius);
    }
    static bool isPrimary(const QStyleOption *option)
    {
        const auto *button = qstyleoption_cast<const QStyleOptionButton *>(option);
        return button && button->features & QStyleOptionButton::DefaultButton && option->state & State_Enabled
            && button->text != u"&Cancelar";       // default only while no other button can be
    }
    static void drawButton(const QStyleOption *option, QPainter *painter)
    {
        const bool enabled = option->state & State_Enabled, hover = enabled && option->state & State_MouseOver;
        const bool down = option->state & (State_Sunken | State_On), focus = option->state & State_HasFocus;
        if (isPrimary(option))
            drawBox(painter, option->rect, QColor(hover || down ? AccentDark : Accent),
                    QColor(focus ? Ink : AccentDark), focus ? 2 : 1);
        else
            drawOutlined(painter, option,
                         !enabled ? QColor(Paper) : down ? QColor(SoftLine) : QColor(hover ? 0xffeaf1f9 : 0xffffffff));
    }
};

QPalette palette()
{
    QPalette colours{QColor(Paper), QColor(Paper)};
    const auto set = [&](QPalette::ColorRole role, QRgb open, QRgb closed) {
        colours.setColor(role, QColor(open));
        colours.setColor(QPalette::Disabled, role, QColor(closed));
    };
    set(QPalette::WindowText, Ink, 0xff4b5866);
    set(QPalette::Text, Ink, Slate);
    set(QPalette::ButtonText, Ink, Faded);
    set(QPalette::Base, 0xffffffff, Closed);
    set(QPalette::AlternateBase, 0xfff7f9fb, 0xffe0e5ea);
    set(QPalette::Highlight, Accent, 0xffb9c7d6);
    set(QPalette::HighlightedText, 0xffffffff, Ink);
    set(QPalette::PlaceholderText, Faded, Faded);
    set(QPalette::Link, Accent, Accent);
    set(QPalette::ToolTipBase, 0xfffffbe8, 0xfffffbe8);
    set(QPalette::ToolTipText, Ink, Ink);
    return colours;
}

} // namespace

void applyStyle(QApplication &application)
{
    application.setStyle(new Style);
    application.setPalette(palette());
    // Larger where the user wants it
    QFont font(u"Liberation Sans"_s, std::max(10, QApplication::font().pointSize()));
    font.setStyleHint(QFont::SansSerif);
    application.setFont(font);
    // Time for the next letter when a list is searched by typing.
    application.setKeyboardInputInterval(1000);
}

QString inLines(const QString &text, const QFontMetrics &metrics, int width)
{
    QString lines;
    for (const QString &word : text.split(u' ')) {
        const qsizetype line = lines.lastIndexOf(u'\n') + 1;
        if (!lines.isEmpty())
            lines += metrics.horizontalAdvance(lines.mid(line) + u' ' + word) > width ? u'\n' : u' ';
        lines += word;
    }
    return lines;
}

QScrollArea *scrolling(QWidget *content, QWidget *parent)
{
    auto *area = new QScrollArea(parent);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidget(content);
    QObject::connect(qApp, &QApplication::focusChanged, area, [area](QWidget *before, QWidget *now) {
        // A field is shown with its label, a list with its rows; nothing moves away below the mouse, or behind the last
        // field. Only a field is also shown when the window becomes active.
        Field *field = FocusGuard::focusedField();
        if (now && now->focusPolicy() && area->isAncestorOf(now) && QApplication::mouseButtons() == Qt::NoButton
            && (field || before))
            area->ensureWidgetVisible(field ? field
                                      : qobject_cast<QAbstractItemView *>(now) ? now->parentWidget() : now, 50, 100);
    });
    return area;
}
