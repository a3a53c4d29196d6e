#pragma once

#include "core/Geometry.h"
#include "core/Polygon.h"
#include "model/outline/ShapeEdge.h"

namespace vardel {

enum class ShapePlacementType { Unknown, Auto, Manual };

// One piece of stone, ready to be laid on a slab. Whoever fills in its lists calls completeShapeSetup() then,
// after reading, too.
class SlabShapeElement final : public Element
{
public:
    SlabShapeElement() = default;
    // With copies of the live elements. The copy lies on no slab and is no part of a seamed shape.
    SlabShapeElement(const SlabShapeElement &other);

    static constexpr bool isKind(ElementType type) { return type == ElementType::SlabShape; }
    ElementType type() const override { return ElementType::SlabShape; }
    ElementPtr clone() const override { return std::make_shared<SlabShapeElement>(*this); }
    void completeCopy(SlabShapeElement &copy) const; // which then counts as the same piece
    bool isValid() const override { return !unfinishedOutline.empty(); }
    bool canOffsetWithAngle() const override { return true; }
    bool isSplitSeamedShape() const { return !splitSeamedShapeUuid.isNull(); }

    // Closes rounds, works out edges, polygon and origin. Throws ShapeBuilderException without an outline.
    void completeShapeSetup(const EdgeStyleSetEntity &styles);
    void finalizeGeometry() override;
    const Polygon &unfinishedPolygon() const { return _unfinishedPolygon; } // empty when there is none
    const std::vector<ShapeEdge> &unfinishedEdges() const { return _unfinishedEdges; }

    void rotate(Point origin, double radians) override; // the shape's own origin stays
    void rotate(double radians) { rotate(_origin, radians); }
    void rotateByLongestFinishedEdge( // lays it along the x axis, unless it is that close to it, in radians
        const EdgeStyleSetEntity &styles, double tolerance = geometry::kTwoDegrees);
    void offset(float deltaX, float deltaY) override;
    void exchangeGeometry(SlabShapeElement &copy); // exactly, without working anything out again
    void offset(Point directionPoint, float distance) override;
    void setTopLeftToZeroOrigin() { offset(-_boundingBox.left, -_boundingBox.top); }

    bool doesPolygonIntersect(const Polygon &polygon) const; // one inside the other is no overlap
    bool isIntersectedOrContained(const SlabShapeElement &other) const;
    bool doesRectIntersect(const Rect &rect) const;
    bool isInsideRectangle(const Rect &rect) const;
    static bool isCloseToHorizontal(Point start, Point end, double tolerance); // in radians

    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    bool isEquivalentTo(const Element &other) const override;
    void fields(FieldArchive &ar) override;
    QString toString() const override;

    QUuid jobDrawingUuid; // the page that it was built from
    ShapePlacementType placementType = ShapePlacementType::Auto;
    bool isBacksplashShape = false;
    // Outlines run clockwise: finished as drawn, unfinished as sawn.
    ElementList finishedOutline, finishedCutouts, unfinishedOutline, unfinishedCutouts;
    ElementList labels; // all that belongs to no outline or cutout
    QString splitSeamedShapeUuid; // shared by the pieces that seams have made of one shape; else null
    QUuid slabUuid; // null while it lies on no slab
    bool isSeparatedSeamShape = false;
    int seamedSplitSequence = 0; // among the pieces of a seamed shape
    int partSequence = 0, totalParts = 0;

protected:
    void updateBoundingBox() override;

private:
    std::array<ElementList *, 5> lists();
    void setOriginToCenter();

    Polygon _unfinishedPolygon;
    std::vector<ShapeEdge> _unfinishedEdges;
};

} // namespace vardel
