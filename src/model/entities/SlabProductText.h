#pragma once

#include "core/Units.h"

#include <optional>

namespace vardel {

struct SlabProduct;

// The size of a slab, height first, in the user's unit; empty for no product.
QString dimensionsOf(const SlabProduct *product, const Units &units);
QString descriptionOf(const SlabProduct *product, const Units &units); // name and size
void updateDimensions(SlabProduct &product, const Units &units); // what it stores of its size as text

std::optional<SlabProduct> parseSlabProduct(
    const QByteArray &json); // none if it can't be read, which is logged

} // namespace vardel
