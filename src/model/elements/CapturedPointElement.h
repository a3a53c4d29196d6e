/*
 * Gives a reference point a type of its own, so that it can be told apart by type() and stays so
 * when cloned, while the constructors are inherited.
 */
#pragma once

#include "model/elements/ReferencePointElement.h"

namespace vardel {

// The mark of a measured point.
class CapturedPointElement final : public ReferencePointElement
{
public:
    using ReferencePointElement::ReferencePointElement;

    static constexpr bool isKind(ElementType type) { return type == ElementType::CapturedPoint; }
    ElementType type() const override { return ElementType::CapturedPoint; }
    ElementPtr clone() const override { return std::make_shared<CapturedPointElement>(*this); }
};

} // namespace vardel
