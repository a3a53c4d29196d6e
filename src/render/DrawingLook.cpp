/*
 * Settles the colours of one theme and the pens for edge styles before any painting starts. The
 * constructor copies what it needs from the style set into a table by style id, so pen() never
 * goes back to the entity. pen() then starts from the table entry and lets the drawing style
 * override colour, width or dashes. The only state shared between looks is the list of messages
 * already logged and the fixed dash table.
 */
#include "render/DrawingLook.h"

#include "core/Colors.h"
#include "core/Logger.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <QMutex>
#include <QSet>

namespace vardel {

namespace {

// A look is made for every picture: what is wrong with a style is said once.
void logOnce(const QString &message)
{
    // The lock guards the set when looks are made on several threads. Messages are compared by
    // their full text and remembered until the program ends, so a style whose faulty colour
    // changes to another faulty one is reported again.
    static QMutex mutex;
    static QSet<QString> said;
    const QMutexLocker lock(&mutex);
    if (said.contains(message))
        return;
    said.insert(message);
    logCritical("Template.Drawing", message);
}

// Dash and gap lengths for the names that edge styles use, in widths of the line.
QList<qreal> dashesOf(const EdgeStroke &stroke)
{
    // Names must match exactly, including case. On an edge 3 pixels wide, {4, 2} gives dashes of
    // 12 pixels with gaps of 6, and 0.4 gives a dot of 1.2.
    static const QHash<QString, QList<qreal>> patterns
        = {{"continuous", {}},
           {"solid", {}},
           {"dashed", {4, 2}},
           {"dashed2", {2, 2}},
           {"dashedx2", {8, 4}},
           {"dot", {0.4, 4}},
           {"dot2", {0.4, 2}},
           {"dotx2", {0.4, 8}},
           {"dashdot", {4, 2, 0.4, 2}},
           {"dashdot2", {2, 2, 0.4, 2}},
           {"dashdotx2", {8, 4, 0.4, 4}},
           {"center", {8, 2, 2, 2}},
           {"center2", {8, 2, 2, 2}},
           {"centerx2", {16, 4, 4, 4}},
           {"divide", {4, 2, 0.4, 2, 0.4, 2}},
           {"divide2", {2, 2, 0.4, 2}},
           {"dividex2", {8, 4, 0.4, 2, 0.4, 4}},
           {"phantom", {12, 4, 4, 4, 4, 4}},
           {"phantom2", {6, 2, 2, 2, 2, 2}},
           {"phantomx2", {24, 8, 8, 8, 8, 8}}};
    // Qt wants dashes and gaps in pairs, so an odd pattern is doubled: {4, 2, 1} becomes {4, 2, 1,
    // 4, 2, 1}, where the 1 is first a dash and then a gap. An empty pattern stays empty and means
    // solid.
    if (stroke.style == "pattern" || stroke.style == "custom") {
        QList<qreal> dashes(stroke.pattern.begin(), stroke.pattern.end());
        return dashes.size() % 2 ? dashes + dashes : dashes;
    }
    if (!patterns.contains(stroke.style))
        logOnce("Unknown edge style stroke style: " + stroke.style);
    // An unknown name still gives a visible line, with a pattern that no known name has.
    return patterns.value(stroke.style, {1, 2});
}

} // namespace

DrawingLook::DrawingLook(const EdgeStyleSetEntity &styles, bool dark)
{
    // The roles that the theme of the interface gives these colours.
    ground = dark ? "#11151A" : "#EBEEF1";
    stone = dark ? "#1E262D" : "#FFFFFF";
    slab = dark ? "#2B343B" : "#D3DADF";
    ink = dark ? "#EEF2F5" : "#1A2229";
    ink2 = dark ? "#AAB6C1" : "#4A5763";
    accent = dark ? "#5FA8F5" : "#3D85DC";
    fill = dark ? "#5FA8F5" : "#1F6BC2";
    inkFill = dark ? "#08131F" : "#FFFFFF";
    soft = dark ? "#1F3D5E" : "#D2E4FA";
    warn = dark ? "#F0B04A" : "#8F5200";
    err = dark ? "#FF8A8A" : "#BF2830";
    reference = dark ? "#E08CF0" : "#A736C2";
    // The order matters: a seamed top finds its colour by its number, so moving an entry recolours
    // existing drawings.
    for (const char *color :
         {"#158FAD", "#884DFF", "#AFB83B", "#B8255F", "#14AAF5", "#AF38EB", "#7ECC49", "#DB4035", "#96C3EB",
          "#EB96EB", "#299438", "#FF9933", "#4073FF", "#E05194", "#6ACCBC", "#FAD000", "#FF8D85", "#CCAC93",
          "#808080"})
        seamedTops << QColor(color);
    for (const EdgeStyle &style : styles.styles()) {
        const QColor color = storedColor(style.color);
        // A style without a readable colour gets no entry: knows() denies it and pen() uses its
        // fallback. If two styles share an id, the later one wins.
        if (color.isValid())
            _edges[style.styleId] = {
                shownEdgeColor(color, dark), dashesOf(style.rendering.stroke), style.is(kSeam) ? 2.f : 3.f};
        else
            logOnce(QString("Edge style %1 has no readable color: %2").arg(style.name, style.color));
    }
}

QPen DrawingLook::pen(int edgeStyle, DrawingStyle style) const
{
    // An id that is not in the table gets a dashed pen in the secondary ink, so its edges do not
    // vanish.
    const Edge edge = _edges.value(edgeStyle, {ink2, {4, 2}, 3});
    // The pen starts out solid. Only Normal and Ghosted bring in the dashes of the edge; the other
    // styles hide them.
    QPen pen(edge.color, edge.width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin);
    switch (style) {
    case DrawingStyle::Normal:
    case DrawingStyle::Ghosted:
        if (!edge.dashes.isEmpty()) {
            // Round caps would lengthen every dash by half a width at each end, shrinking a gap of
            // 2 widths to 1.
            pen.setDashPattern(edge.dashes);
            pen.setCapStyle(Qt::FlatCap);
        }
        // Alpha 0x30 is 48 of 255, about a fifth, so the edge keeps its hue but recedes.
        if (style == DrawingStyle::Ghosted)
            pen.setColor(QColor(edge.color.red(), edge.color.green(), edge.color.blue(), 0x30));
        break;
    case DrawingStyle::Selected:
        pen.setColor(accent);
        break;
    case DrawingStyle::Running:
        pen.setColor(accent);
        pen.setWidthF(5);
        break;
    case DrawingStyle::Differing:
        pen.setColor(reference);
        pen.setWidthF(5);
        break;
    // These keep the colour of the edge and differ from Normal only by being solid and wider.
    case DrawingStyle::Changed:
    case DrawingStyle::Added:
    case DrawingStyle::Emphasized:
        pen.setWidthF(5);
        break;
    case DrawingStyle::Highlighted:
        pen.setWidthF(9);
        break;
    case DrawingStyle::Issue:
        pen.setColor(warn);
        pen.setWidthF(8);
        break;
    case DrawingStyle::Error:
        pen.setColor(err);
        break;
    case DrawingStyle::Guide:
    case DrawingStyle::GuideAhead:
        pen.setColor(reference);
        pen.setWidthF(style == DrawingStyle::Guide ? 4 : 2);
        if (style == DrawingStyle::GuideAhead) {
            pen.setDashPattern({6, 4});
            pen.setCapStyle(Qt::FlatCap);
        }
        break;
    case DrawingStyle::Plain:
        pen.setColor(ink);
        pen.setWidthF(1.5);
        break;
    case DrawingStyle::Rollover:
    case DrawingStyle::SelectedFromHighlights:
        // Half transparent and wider than the other pens, so it looks like a band along the edge.
        pen.setColor(QColor(accent.red(), accent.green(), accent.blue(), 0x80));
        pen.setWidthF(11);
        break;
    }
    return pen;
}

} // namespace vardel
