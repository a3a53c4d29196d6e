#pragma once

#include "core/Id.h"
#include "core/Json.h"
#include "core/Rect.h"
#include "model/elements/HitRequest.h"

#include <QByteArray>
#include <QString>
#include <array>
#include <optional>

namespace vardel {

class EdgeStyleSetEntity;
class FieldArchive;
class LineElement;
using ElementPtr = std::shared_ptr<Element>;
using ElementList = std::vector<ElementPtr>;

// One side of an outline that was cut along a seam, from crossing to crossing.
struct BisectCollection {
    ElementList items;
    Point start, end, center;
    Rect boundingBox;

    void finalizeGeometry();
};
using BisectResult = std::optional<std::array<BisectCollection, 2>>; // none is not "two empty sides"

// Any piece of geometry on a page or a slab. Held by shared_ptr, because undo, selections and shapes find it
// by identity; marked deleted, never removed. After a change of its points call finalizeGeometry() before
// reading what derives from them.
class Element : public std::enable_shared_from_this<Element>
{
public:
    virtual ~Element() = default;
    Element &operator=(const Element &) = delete;

    virtual ElementType type() const = 0;
    virtual ElementPtr clone() const = 0; // with a new identity
    virtual bool isValid() const { return false; }
    virtual bool canOffsetWithAngle() const { return false; }
    virtual ElementList *elements() { return nullptr; } // of a container
    const ElementList *elements() const { return const_cast<Element *>(this)->elements(); }

    // What takes part in operations on two elements
    virtual bool isIntersectable() const { return false; }
    virtual bool isLinear() const { return false; } // has a length along itself
    bool isResizeable() const
    {
        return type() == ElementType::Arc || type() == ElementType::Ellipse || type() == ElementType::DropIn;
    }

    Point start() const { return _start; }
    Point end() const { return _end; }
    Point origin() const { return _origin; }
    Point mid() const { return _mid; }
    void setStart(Point point) { _start = point, _dirty = true; }
    void setEnd(Point point) { _end = point, _dirty = true; }
    void setOrigin(Point point) { _origin = point, _dirty = true; }
    const Rect &boundingBox() const { return _boundingBox; }
    const Points &snapPoints() const { return _snapPoints; }
    virtual Points boundingBoxCornerPoints() const; // empty for an invalid element
    Point mathStart() const; // the left end; of a vertical element the upper one
    Point mathEnd() const;
    bool isDirtyGeometry() const { return _dirty; }
    virtual void finalizeGeometry();

    virtual void rotate(Point origin, double radians);
    virtual void mirror();
    virtual void flipVertical();
    virtual void offset(float deltaX, float deltaY) = 0;
    virtual void offset(Point, float) { } // parallel, toward the side of the point
    virtual void offsetAndResize(float) { }
    void offsetFromPoint(Point point, float deltaX, float deltaY)
    {
        offset(point.x - deltaX, point.y - deltaY);
    }
    virtual void setEdgeStyle(int style) { edgeStyle = style; }

    virtual float length() const { return 0; } // from end to end
    virtual float linearLength() const { return 0; } // along the element
    virtual bool containsPoint(Point) const { return false; }
    virtual double shortestDistanceToPoint(Point) const; // endless beyond the ends of an arc
    bool isCloseToEndpoint(Point point) const; // 1/16 inch
    bool isConnectedToEndpoint(Point point) const; // 0.005
    virtual bool isEquivalentTo(const Element &other) const;

    float angleBetween(const Element &other) const;
    float minimumAngleBetween(const Element &other) const;
    bool isPerpendicularTo(const Element &other, float degreesAllowance) const;

    Point findClosestLineSegmentPoint(Point point) const; // the start or the end
    Point findFarthestLineSegmentPoint(Point point) const;
    Point findFarthestLineSegmentPoint(Point point, const LineElement &neighbour) const;
    Point getOppositePoint(Point point) const;
    virtual void adjustNearestEndToPoint(Point point);
    virtual void adjustNearestEndToOffsetFromPoint(Point point, float offset);
    // Moves the end that lies on the other side of the dividing element than the side point.
    void adjustNearestEndToSide(const Element &dividing, Point sidePoint, Point newEndpoint);

    static constexpr double kReach = 1000; // within which elements are made to meet
    static constexpr double kMeasuredApart = 0.5; // within which measuring leaves what meets in the room
    // mustAlreadyIntersect: only where the elements meet as they are, not where they would if they were
    // longer.
    virtual Points getIntersections(const Element &, bool) const { return {}; }
    Point findPointOfIntersectionWith(const Element &other, Point hitPoint, bool mustAlreadyIntersect) const;
    virtual Points findIntersectionsByLine(const LineElement &) const { return {}; }
    virtual bool canFilletTo(const Element &) const { return false; }
    virtual BisectResult bisect(const Element &, const EdgeStyleSetEntity &) { return {}; }
    // Keeps the part before the point and answers the other; null when the point does not divide it.
    virtual ElementPtr splitByPoint(Point, const EdgeStyleSetEntity &) { return {}; }

    virtual std::vector<HitResult> pointToElementInfo(const HitRequest &) { return {}; }

    QByteArray backup();
    void restore(const QByteArray &text); // throws and changes nothing when the text cannot be read
    void read(const Json &json);
    virtual void fields(FieldArchive &ar); // the stored fields, for both directions

    virtual QString toString() const;
    QString toShortString() const; // for the journal

    QUuid uuid = newId(); // of one loaded page; not stored
    QUuid drawnAs; // of a side that was built: the identity of the page's line on which it lies
    int edgeStyle = 0;
    bool isDeleted = false;
    ElementState state = ElementState::Normal;

protected:
    Element() = default;
    Element(const Element &other) // a new identity; each kind copies its own geometry
        : std::enable_shared_from_this<Element>()
        , drawnAs(other.drawnAs)
        , isDeleted(other.isDeleted)
    {
    }
    virtual void updateBoundingBox() = 0;
    virtual void updateSnapPoints() { }

    bool hasEnds() const { return isLinear() || type() == ElementType::SeamLine; }
    bool filletsTo(const Element &other) const;
    std::pair<Point, float> findSnapPoint(Point pagePoint) const; // the nearest of start, middle and end
    ElementPointType pointTypeOf(Point snapPoint) const;

    Point _start, _end, _origin, _mid;
    Rect _boundingBox;
    Points _snapPoints;
    bool _dirty = true;
};

// The element as its kind, or null. A captured point is also a reference point.
template <class Kind> Kind *as(Element *element)
{
    return element && Kind::isKind(element->type()) ? static_cast<Kind *>(element) : nullptr;
}
template <class Kind> const Kind *as(const Element *element)
{
    return as<Kind>(const_cast<Element *>(element));
}
template <class Kind> Kind *as(const ElementPtr &element)
{
    return as<Kind>(element.get());
}

} // namespace vardel
