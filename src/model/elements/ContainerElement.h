#pragma once

#include "model/elements/Element.h"

namespace vardel {

// An element that is made of others and takes them along. They lie in page coordinates; deleted ones stay
// among them and follow, so that undo finds them in place.
class ContainerElement : public Element
{
public:
    using Element::elements;
    ElementList *elements() override { return &_elements; }
    bool isValid() const override { return _origin.isValid() && !_elements.empty(); }
    void finalizeGeometry() override;

    void rotate(Point origin, double radians) override;
    void mirror() override;
    void flipVertical() override;
    void offset(float deltaX, float deltaY) override;
    void offset(Point directionPoint, float distance) override;

    Points getIntersections(const Element &other, bool mustAlreadyIntersect) const override;
    // Hit as a whole, or its elements one by one, as the request says.
    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    bool isEquivalentTo(const Element &other) const override;

    void fields(FieldArchive &ar) override;
    QString toString() const override;

protected:
    ContainerElement() = default;
    ContainerElement(const ContainerElement &other); // copies what is live
    void updateBoundingBox() override;
    bool isOnAnyElement(Point point) const;

    ElementList _elements;
};

} // namespace vardel
