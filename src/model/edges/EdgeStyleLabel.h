#pragma once

#include "core/Polygon.h"
#include "model/elements/TextBox.h"

namespace vardel {

// The name of an edge's style, placed beside the edge.
struct EdgeStyleLabel : TextBox {
    bool isValid() const { return start.isValid() && !text.isEmpty(); }
    void setWidthHeight(float newWidth, float newHeight);
    void updateBoundingBox(); // after a move or turn
    void offset(float deltaX, float deltaY) { start = start.moved(deltaX, deltaY); }
    void offset(Point directionPoint, float distance);
    void rotate(Point origin, double radians);
    bool isOverlapped(const EdgeStyleLabel &other) const; // never without polygons

    QString text;
    float textFontSize = 0;
    int edgeStyle = 0; // that it names
    Point origin;
    Point end; // of the upper side
    Point baseLineStart, baseLineEnd;
    Rect boundingBox;
    Polygon polygon;
    bool isBacksplashShape = false;
    std::shared_ptr<const EdgeStyleLabel> otherwise; // stands there on paper if this one finds no room
};

} // namespace vardel
