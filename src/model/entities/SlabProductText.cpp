/*
 * Writes the size of a slab product as text in the user's unit, and reads a product from JSON. The
 * texts for display are made on request, whereas updateDimensions puts one into the product, to be
 * called again when size or unit changes.
 */
#include "model/entities/SlabProductText.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/FieldArchive.h"
#include "model/entities/SlabProduct.h"

#include <nlohmann/json.hpp>

namespace vardel {

static QString sizeOf(const SlabProduct &product, const Units &units, const char *between)
{
    const auto text = [&](float length) { return units.formatWithUnit(length, 0, units.shortSuffix()); };
    return text(product.height) + between + text(product.width);
}

QString dimensionsOf(const SlabProduct *product, const Units &units)
{
    return product ? sizeOf(*product, units, " x ") : QString();
}

QString descriptionOf(const SlabProduct *product, const Units &units)
{
    return product ? QString("%1 (%2)").arg(product->name, dimensionsOf(product, units)) : QString();
}

void updateDimensions(SlabProduct &product, const Units &units)
{
    // Without spaces around the x, unlike the text of dimensionsOf.
    product.dimensions = sizeOf(product, units, "x");
}

std::optional<SlabProduct> parseSlabProduct(const QByteArray &text)
{
    try {
        const Json json = parseJson(text);
        // Text such as [1] is valid JSON too, so it has to be turned down here.
        if (!json.is_object())
            throw std::invalid_argument("A slab product is an object");
        FieldArchive archive = FieldArchive::reader(json);
        SlabProduct product;
        product.fields(archive);
        return product;
    } catch (const std::exception &error) {
        logException("InternalError", {}, error);
        // A product read halfway is dropped, unlike in ProductModel::createSlabProduct.
        return {};
    }
}

} // namespace vardel
