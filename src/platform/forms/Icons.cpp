/*
 * Turns short drawing texts into icons that are painted afresh at the size asked for. drawnIcon
 * looks a text up by its name and gives it to an Engine, which the QIcon then owns. At each
 * painting the engine splits the text at the bars, builds a path from each part and strokes it in
 * a colour of the application's palette, so it has to keep nothing but the text.
 */
#include "Icons.h"

#include <QIconEngine>
#include <QPainterPath>

namespace {

// Lines on a field of 24 by 24: M moves, L draws on, C draws a curve with two points that pull it, Z closes the shape,
// O draws a circle by its centre and radius. What follows "|" is drawn in the accent colour.
const QHash<QString, QString> drawings = {
    {u"novo"_s,
     u"M 6 3 L 14 3 L 19 8 L 19 21 L 6 21 Z M 14 3 L 14 8 L 19 8 | M 12.5 11.5 L 12.5 17.5 M 9.5 14.5 L 15.5 14.5"_s},
    {u"abrir"_s, u"M 3 19 L 3 5 L 9 5 L 11 8 L 19 8 L 19 11 | M 3 19 L 6.5 11 L 22 11 L 18.5 19 Z"_s},
    {u"fechar"_s, u"M 6 3 L 14 3 L 19 8 L 19 21 L 6 21 Z M 14 3 L 14 8 L 19 8 | M 10 12 L 15 17 M 15 12 L 10 17"_s},
    {u"excluir"_s,
     u"M 6 7 L 7 21 L 17 21 L 18 7 M 10 11 L 10 17 M 14 11 L 14 17 | M 4 7 L 20 7 M 9 7 L 9 4 L 15 4 L 15 7"_s},
    {u"gravar"_s, u"M 4 4 L 17 4 L 20 7 L 20 20 L 4 20 Z M 8 4 L 8 9 L 15 9 L 15 4 | M 8 20 L 8 14 L 16 14 L 16 20"_s},
    {u"imprimir"_s,
     u"M 7 16 L 4 16 L 4 9 L 20 9 L 20 16 L 17 16 M 7 9 L 7 3 L 17 3 L 17 9 | M 7 14 L 17 14 L 17 21 L 7 21 Z"_s},
    {u"pendencias"_s,
     u"M 8 5 L 5 5 L 5 21 L 19 21 L 19 5 L 16 5 M 8 3 L 16 3 L 16 7 L 8 7 Z | M 8.5 14 L 11 16.5 L 15.5 11.5"_s},
    {u"ajuda"_s, u"O 12 12 9 | M 9.5 9.5 C 9.5 6 14.5 6 14.5 9.5 C 14.5 11.5 12 11.5 12 14 M 12 17 L 12 17.1"_s},
    {u"sair"_s, u"M 13 4 L 5 4 L 5 20 L 13 20 | M 10 12 L 20 12 M 16.5 8.5 L 20 12 L 16.5 15.5"_s},
    {u"copia"_s,
     u"M 4 5 L 20 5 L 20 9 L 4 9 Z M 5 9 L 5 20 L 19 20 L 19 9 | M 12 11.5 L 12 17 M 9.5 14.5 L 12 17 L 14.5 14.5"_s},
    {u"restaurar"_s,
     u"M 4 5 L 20 5 L 20 9 L 4 9 Z M 5 9 L 5 20 L 19 20 L 19 9 | M 12 17 L 12 11.5 M 9.5 14 L 12 11.5 L 14.5 14"_s},
    {u"transmitir"_s, u"M 4 14 L 4 20 L 20 20 L 20 14 | M 12 16 L 12 4 M 7.5 8.5 L 12 4 L 16.5 8.5"_s},
    {u"recibo"_s,
     u"M 5 3 L 19 3 L 19 21 L 16.7 19 L 14.3 21 L 12 19 L 9.7 21 L 7.3 19 L 5 21 Z | "
     "M 8.5 8 L 15.5 8 M 8.5 12 L 15.5 12"_s},
    {u"tabelas"_s, u"M 4 5 L 20 5 L 20 19 L 4 19 Z | M 4 10 L 20 10 M 4 14.5 L 20 14.5 M 10 5 L 10 19"_s},
    {u"espera"_s,
     u"M 6 3 L 14 3 L 19 8 L 19 21 L 6 21 Z M 14 3 L 14 8 L 19 8 | M 9 12 L 16 12 M 9 15 L 16 15 M 9 18 L 13 18"_s},
};

class Engine : public QIconEngine {
public:
    explicit Engine(const QString &drawing) : m_drawing(drawing) {}
    QIconEngine *clone() const override { return new Engine(*this); }

    void paint(QPainter *painter, const QRect &rect, QIcon::Mode mode, QIcon::State) override
    {
        const QPalette palette = QApplication::palette();
        const bool closed = mode == QIcon::Disabled;
        painter->save();
        painter->setRenderHint(QPainter::Antialiasing);
        painter->translate(rect.topLeft());
        // A rect of 48 by 48 doubles everything, the pen's 1.6 to 3.2 as well, so the lines keep
        // their proportion.
        painter->scale(rect.width() / 24.0, rect.height() / 24.0);
        const QStringList layers = m_drawing.split(u'|');
        for (const QString &layer : layers) {
            // The first layer is told by its address in the list. It differs from the rest only in
            // normal and active mode: selected and disabled icons are drawn in one colour.
            const QColor colour = mode == QIcon::Selected ? palette.color(QPalette::HighlightedText)
                : closed ? palette.color(QPalette::Disabled, QPalette::ButtonText)
                : &layer == &layers.first() ? palette.color(QPalette::Disabled, QPalette::Text)
                                            : palette.color(QPalette::Highlight);
            painter->setPen(QPen(colour, 1.6, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
            painter->drawPath(path(layer));
        }
        painter->restore();
    }

    QPixmap pixmap(const QSize &size, QIcon::Mode mode, QIcon::State state) override
    {
        QPixmap pixmap(size);
        // A new pixmap holds undefined content, so it is cleared before the lines go on top.
        pixmap.fill(Qt::transparent);
        QPainter painter(&pixmap);
        paint(&painter, pixmap.rect(), mode, state);
        return pixmap;
    }

private:
    static QPainterPath path(const QString &layer)
    {
        QPainterPath path;
        const QStringList words = layer.split(u' ', Qt::SkipEmptyParts);
        // The reads move i on, not the loop. A letter needs its full count of numbers after it:
        // two for M and L, six for C, three for O, none for Z.
        for (int i = 0; i < words.size();) {
            const QChar what = words[i++].front();
            // In M 6 3, i is 1 after the letter and 3 after the call, which reads words 1 and 2.
            const auto point = [&] { i += 2; return QPointF(words[i - 2].toDouble(), words[i - 1].toDouble()); };
            if (what == u'M') {
                path.moveTo(point());
            } else if (what == u'L') {
                path.lineTo(point());
            } else if (what == u'C') {
                // Three calls as arguments of cubicTo could run in any order; reading the first
                // two beforehand fixes the order of the points.
                const QPointF first = point(), second = point();
                path.cubicTo(first, second, point());
            } else if (what == u'O') {
                const QPointF centre = point();
                const double radius = words[i++].toDouble();
                // O 12 12 9 gives a circle that reaches from 3 to 21 both ways.
                path.addEllipse(centre, radius, radius);
            } else {
                path.closeSubpath();
            }
        }
        return path;
    }

    QString m_drawing;
};

} // namespace

QIcon drawnIcon(const QString &name)
{
    const QString drawing = drawings.value(name);
    return drawing.isEmpty() ? QIcon() : QIcon(new Engine(drawing));
}
