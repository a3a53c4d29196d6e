/*
 * Groups reference geometry in a container whose origin is the centre of its box, and tells
 * whether an element lies within a polygon.
 */
#pragma once

#include "core/Geometry.h"
#include "model/elements/ContainerElement.h"

namespace vardel {

// Geometry that stays on the page for reference only.
class ReferenceNoteElement final : public ContainerElement
{
public:
    ReferenceNoteElement() = default;
    ReferenceNoteElement(const ReferenceNoteElement &other) // without its edge style
        : ContainerElement(other)
    {
        finalizeGeometry();
    }

    static constexpr bool isKind(ElementType type) { return type == ElementType::ReferenceNote; }
    ElementType type() const override { return ElementType::ReferenceNote; }
    ElementPtr clone() const override { return std::make_shared<ReferenceNoteElement>(*this); }
    // Tests only the two ends, so an arc that bulges out of the polygon between them still counts
    // as inside.
    static bool isElementInRectangle(std::span<const Point> corners, const Element &element)
    {
        return geometry::isPointInPolygon(corners, element.start())
            && geometry::isPointInPolygon(corners, element.end());
    }
    void finalizeGeometry() override
    {
        _origin = {0, 0};
        ContainerElement::finalizeGeometry();
        // Read after the base step, which runs with the origin at zero.
        _origin = _boundingBox.center();
    }
};

} // namespace vardel
