#pragma once

#include "core/Rect.h"

#include <QString>

namespace vardel {

class FieldArchive;

// A kind of stone slab that layouts use: from a catalogue, or of a size that the user entered.
struct SlabProduct {
    void fields(FieldArchive &ar);

    QString displayName() const { return brandName + ' ' + name; }
    QString fullDisplayName() const;
    QString slabInfoBasicDescription() const { return thickness + ' ' + name + ' '; }
    QString slabInfoEnhancedDescription() const { return slabInfoBasicDescription() + dimensions; }

    // The same stone in the same size, whoever sells it.
    bool operator==(const SlabProduct &other) const;

    QString productUuid;
    int brandId = 0;
    QString brandName;
    int retailerId = 0;
    QString retailerName;
    QString name, description, material, color;
    QString thickness; // as shown
    float height = 0, width = 0; // centimetres
    Rect workMargin; // that cannot be used, on each side
    bool isCustom = false; // entered by the user
    QString dimensions; // as shown
};

} // namespace vardel
