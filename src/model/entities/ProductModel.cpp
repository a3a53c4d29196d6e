/*
 * Turns a catalogue product into a slab product: identity and names come from its members,
 * material and measures from its JSON metadata. The text in dimensions is not set here.
 */
#include "model/entities/ProductModel.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/FieldArchive.h"

#include <nlohmann/json.hpp>

namespace vardel {

SlabProduct ProductModel::createSlabProduct() const
{
    SlabProduct product;
    product.productUuid = uuid;
    product.brandId = brandId, product.brandName = brandName;
    product.retailerId = retailerId, product.retailerName = retailerName;
    product.name = name, product.description = description;
    product.material = product.color = product.thickness = QStringLiteral("");
    try {
        const Json json = parseJson(meta);
        FieldArchive ar = FieldArchive::reader(json);
        ar("material", product.material);
        ar("color", product.color);
        ar("thickness", product.thickness);
        ar("width", product.width);
        ar("height", product.height);
        // The metadata says "custom" where SlabProduct::fields uses "isCustom".
        ar("custom", product.isCustom);
        QList<float> margin;
        ar("workMargin", margin);
        // A list of another length, such as one value for all sides, leaves the default margin.
        if (margin.size() == 4)
            product.workMargin = Rect(margin[0], margin[1], margin[2], margin[3]);
    } catch (const std::exception &error) {
        // Nothing is thrown on: the product is still returned, with whatever was read before the
        // error.
        logException("Service.Database", QStringLiteral("parsing slab product metadata"), error);
    }
    return product;
}

} // namespace vardel
