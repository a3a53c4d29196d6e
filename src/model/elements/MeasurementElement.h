#pragma once

#include "model/elements/Element.h"

namespace vardel {

// A measure pinned onto the page. Its label is made where it is drawn.
class MeasurementElement : public Element
{
public:
    bool isValid() const override { return allValid(_start, _end); }
    Points boundingBoxCornerPoints() const override; // the band of the label along start and end
    void offset(float deltaX, float deltaY) override;
    void offset(Point directionPoint, float distance) override;

protected:
    using Element::Element;
};

} // namespace vardel
