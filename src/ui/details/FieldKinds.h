#pragma once

#include "model/entities/JobDetailValues.h"
#include "model/templates/TemplateField.h"

#include <QVariant>

namespace vardel {

class DetailsField;
class Units;

// In what one kind of field differs from the others. A function that is missing does nothing.
struct FieldKind {
    FieldType type;
    const char *look; // a file of QML
    int width; // that it needs, in pixels
    QVariant (*start)(const DetailsField &, bool isReset); // what it begins with
    QVariant (*read)(
        const DetailsField &, const Property &stored); // an invalid value: that is another kind's
    Property (*write)(const DetailsField &);
    QString (*check)(const DetailsField &)
        = nullptr; // why the value cannot stay. Only required ones are asked
    QString (*summary)(const DetailsField &) = nullptr; // else the label
    QVariantList (*choices)(const DetailsField &) = nullptr;
    bool (*isOutdated)(const DetailsField &, const Property &stored) = nullptr; // it names what is gone
};

const FieldKind *findFieldKind(FieldType type); // null: such fields are not shown

QString areaText(float stored, const Units &units); // a stored area, as a line that sums it up names it

} // namespace vardel
