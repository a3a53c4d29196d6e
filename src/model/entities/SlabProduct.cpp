/*
 * Stores a slab product, builds its full display name and compares products by what the stone is
 * and measures.
 */
#include "model/entities/SlabProduct.h"

#include "model/FieldArchive.h"

#include <nlohmann/json.hpp>

namespace vardel {

QString SlabProduct::fullDisplayName() const
{
    // The three texts are filled in by one call, so a "%2" within the description is not replaced.
    return QString("%1 - (%2, %3)").arg(description, material, thickness);
}

bool SlabProduct::operator==(const SlabProduct &other) const
{
    // Brand, retailer, uuid and colour do not count, and sizes must match exactly. LayoutEntity
    // looks products up by uuid instead.
    return name == other.name && description == other.description && height == other.height
        && width == other.width && material == other.material && thickness == other.thickness;
}

void SlabProduct::fields(FieldArchive &ar)
{
    ar("productUuid", productUuid);
    ar("brandId", brandId);
    ar("brandName", brandName);
    ar("retailerId", retailerId);
    ar("retailerName", retailerName);
    ar("name", name);
    ar("description", description);
    ar("material", material);
    ar("color", color);
    ar("thickness", thickness);
    ar("height", height);
    ar("width", width);
    ar("workMargin", workMargin);
    ar("isCustom", isCustom);
    ar("dimensions", dimensions);
    // These are computed from the fields above and passed as temporaries, so no member takes them
    // back.
    ar.derived("displayName", displayName().toStdString());
    ar.derived("fullDisplayName", fullDisplayName().toStdString());
    ar.derived("slabInfoBasicDescription", slabInfoBasicDescription().toStdString());
    ar.derived("slabInfoEnhancedDescription", slabInfoEnhancedDescription().toStdString());
}

} // namespace vardel
