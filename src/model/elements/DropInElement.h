#pragma once

#include "core/Polygon.h"
#include "model/elements/ContainerElement.h"

namespace vardel {

// Elements that are placed, moved and cut as one: the outline of a sink, for one. They lie in page
// coordinates.
class DropInElement final : public ContainerElement
{
public:
    DropInElement() = default;
    DropInElement(const DropInElement &other); // without its edge style

    static constexpr bool isKind(ElementType type) { return type == ElementType::DropIn; }
    ElementType type() const override { return ElementType::DropIn; }
    ElementPtr clone() const override { return std::make_shared<DropInElement>(*this); }
    bool isIntersectable() const override { return true; }
    Point center() const { return _center; } // of the bounding box
    void finalizeGeometry() override;

    // After the elements were filled in: drawn around the page's origin, or else moved there.
    void addElementCompleted();
    void finalizeDropInCreation(); // drawn where they belong
    bool hasZeroZeroElement() const; // something lies on an axis
    void positionBottomCenterAtZeroZero();
    void alignTopLeft();
    void centerDropOriginOnPoint(Point point); // from the page's origin

    void offsetAndResize(float distance) override; // grows the outline around the centre

    Points findIntersectionsByLine(const LineElement &line) const override;
    bool isBisectedBySeam(const Element &line) const;
    // Of each side what joins the two crossings.
    BisectResult bisect(const Element &line, const EdgeStyleSetEntity &styles) override;
    void fields(FieldArchive &ar) override;

    Point initialOriginSnapPoint; // on which it was placed first
    std::optional<Polygon> boundingPolygon; // kept for whoever works it out
    float tolerance = 0.15875f; // at which its elements meet

protected:
    void updateSnapPoints() override { _snapPoints = {_origin}; }

private:
    void moveElements(float deltaX, float deltaY);

    Point _center;
};

// Those that were placed on the snap point.
std::vector<std::shared_ptr<DropInElement>> getDropInsAtSnapPoint(
    Point snapPoint, const std::vector<std::shared_ptr<DropInElement>> &dropIns);

} // namespace vardel
