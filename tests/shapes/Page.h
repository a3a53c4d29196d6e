/*
 * Draws small pages of lines and arcs and runs the shape builder on them, for tests to share.
 * Corner points go through closed and chain, which turn neighbouring points into lines; styled
 * then gives the whole list one edge style. Lists hold shared pointers, so copying a list doesn't
 * copy its elements, whereas redrawn clones them before it changes anything. build hands a page to
 * buildShapes with the built-in styles.
 */
#pragma once

#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Make.h"
#include "model/elements/SeamLineElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/OutlineEdges.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/MaterialArea.h"
#include "shapes/ShapeBuilder.h"

#include <random>

namespace vardel {

// Built-in edge styles
inline constexpr int kSplashEdge = 1, kWall = 2, kEased = 4, kSeamEdge = 13;

inline void add(ElementList &page, const ElementList &more)
{
    page.insert(page.end(), more.begin(), more.end());
}

inline ElementList styled(ElementList elements, int edgeStyle)
{
    for (const ElementPtr &element : elements)
        element->setEdgeStyle(edgeStyle);
    // The list is a copy but its elements are shared, so the caller's own elements have the new
    // style too.
    return elements;
}

inline ElementList chain(const Points &points, int edgeStyle = kEased)
{
    ElementList lines;
    for (size_t i = 1; i < points.size(); ++i)
        lines.push_back(line(points[i - 1].x, points[i - 1].y, points[i].x, points[i].y));
    return styled(lines, edgeStyle);
}

inline ElementList closed(Points corners, int edgeStyle = kEased)
{
    // Needs at least one corner, as front() of an empty list is undefined.
    corners.push_back(corners.front());
    return chain(corners, edgeStyle);
}

inline ElementList rectangle(float left, float bottom, float right, float top, int edgeStyle = kEased)
{
    // Tests pick sides by index: 0 is left, 1 top, 2 right, 3 bottom.
    return closed({{left, bottom}, {left, top}, {right, top}, {right, bottom}}, edgeStyle);
}

inline ElementList circle(Point center, float radius)
{
    ElementList arcs;
    for (int i = 0; i < 4; ++i)
        arcs.push_back(arc(center.x, center.y, radius, i * 90, i * 90 + 90));
    return styled(arcs, kEased);
}

inline ElementList roundedRectangle(
    float left, float bottom, float right, float top, float radius, int edgeStyle = kEased)
{
    const float l = left + radius, b = bottom + radius, r = right - radius, t = top - radius;
    return styled(
        {line(l, bottom, r, bottom), arc(r, b, radius, 270, 360), line(right, b, right, t),
         arc(r, t, radius, 0, 90), line(r, top, l, top), arc(l, t, radius, 90, 180), line(left, t, left, b),
         arc(l, b, radius, 180, 270)},
        edgeStyle);
}

inline ElementList lShape()
{
    return closed({{0, 0}, {0, 240}, {65, 240}, {65, 65}, {200, 65}, {200, 0}});
}

// The same page drawn in another order, some lines from their other end.
inline ElementList redrawn(const ElementList &page, unsigned seed)
{
    std::mt19937 random(seed);
    ElementList copies;
    for (const ElementPtr &element : page) {
        copies.push_back(element->clone());
        copies.back()->setEdgeStyle(element->edgeStyle);
        // Arcs keep their direction and draw no random number, so a seed gives the same page
        // again.
        if (element->type() == ElementType::Line && random() % 2) {
            copies.back()->setStart(element->end());
            copies.back()->setEnd(element->start());
        }
    }
    std::shuffle(copies.begin(), copies.end(), random);
    return copies;
}

inline BuildResult build(const ElementList &page, const BuildOptions &options = {})
{
    return buildShapes(page, options, {EdgeStyleSetEntity::builtIn()});
}

} // namespace vardel
