#pragma once

#include "model/entities/SlabProduct.h"

namespace vardel {

// A product as the catalogue lists it. What is particular to slabs lies in its metadata.
struct ProductModel {
    SlabProduct createSlabProduct() const; // metadata that cannot be read is logged

    QString uuid;
    int categoryId = 0;
    QString categoryName;
    int brandId = 0;
    QString brandName;
    int retailerId = 0;
    QString retailerName;
    QString name, description;
    QByteArray meta; // JSON
    bool isActive = false;
    qint64 availableFrom = 0, availableTo = 0; // times count 100 ns since the year 1, UTC
    qint64 createdAt = 0, updatedAt = 0;
    int createdBy = 0, updatedBy = 0;
    QString createdByName, updatedByName;
};

} // namespace vardel
