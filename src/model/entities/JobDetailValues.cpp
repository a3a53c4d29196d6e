/*
 * Moves the values entered in job forms between their members and the archive, and turns lengths
 * into text. Property is the centre: its type is carried first and then decides which alternative
 * of the variant is read or written, down through nested properties. Lengths are held in
 * centimetres and converted only for display.
 */
#include "model/entities/JobDetailValues.h"

#include "core/Geometry.h"
#include "core/JsonText.h"
#include "core/Units.h"
#include "model/FieldArchive.h"

#include <nlohmann/json.hpp>

namespace vardel {

void UomValue::fields(FieldArchive &ar)
{
    ar("value", value);
    // Reading asks the archive whether there is a unit, writing asks the member. A value without a
    // unit thus stays without one and doesn't turn into unit 0.
    if (ar.isReading() ? ar.has("uom") : unitOfMeasurement.has_value()) {
        int unit = unitOfMeasurement.value_or(0);
        ar("uom", unit);
        unitOfMeasurement = unit;
    }
}

void SizeValue::fields(FieldArchive &ar)
{
    ar("width", width);
    ar("height", height);
}

void AddressUSValue::fields(FieldArchive &ar)
{
    ar("streetLine1", streetLine1);
    ar("streetLine2", streetLine2);
    ar("city", city);
    ar("state", state);
    ar("postalCode", postalCode);
}

void EdgeStylesValue::fields(FieldArchive &ar)
{
    ar("edgeStyleSet", edgeStyleSet);
    ar("edgeStyles", edgeStyles);
    // A property of its own in the file; in some files the bare text.
    Property name{PropertyValueType::Text, primaryEdgeName};
    // Writing takes this branch in all cases, so a name that was read as bare text is stored as a
    // property from then on.
    if (!ar.isReading() || ar.isObject("primaryEdgeName")) {
        ar("primaryEdgeName", name);
        const QString *text = std::get_if<QString>(&name.value);
        // A property that holds no text, for example an empty one, gives an empty name.
        primaryEdgeName = text ? *text : QString();
    } else {
        ar("primaryEdgeName", primaryEdgeName);
    }
}

namespace {

constexpr const char *kTypeNames[] = {"Unknown",        "Text",
                                      "Bool",           "Float",
                                      "Integer",        "Uom",
                                      "Size",           "DateTimeUtc",
                                      "JobId",          "DrawingId",
                                      "AddressId",      "UserId",
                                      "EdgeStyleSetId", "StagingAddressId",
                                      "JobStatusId",    "LayoutId",
                                      "SlabId",         "SlabProductId",
                                      "Strings",        "DrawingIds",
                                      "Intsgers",       "Properties",
                                      "EdgeStyles",     "AddressUS",
                                      "PhoneUS",        "Email"}; // as stored, "Intsgers" too
// The type serves as the index into the names. This checks their number only; their order must
// follow PropertyValueType by hand.
static_assert(std::size(kTypeNames) == int(PropertyValueType::Email) + 1);

} // namespace

void Property::fields(FieldArchive &ar)
{
    // Starts from a default value of T and replaces it with the current one if the variant already
    // holds a T. Afterwards the variant holds a T in either direction, so a value of another kind
    // gives way to the default, also when writing.
    const auto carry = [&]<class T>(T own) {
        if (const T *known = std::get_if<T>(&value))
            own = *known;
        ar("value", own);
        value = std::move(own);
    };
    // Must come before the value, since the switch below needs the type that was read.
    ar.named("type", type, kTypeNames);
    // A missing value is settled before the switch, so even a property of type Unknown passes as
    // long as it has none.
    if (ar.isReading() ? !ar.has("value") : std::holds_alternative<std::monostate>(value)) {
        ar.derived("value", Json());
        value = {};
        return;
    }
    switch (type) {
    case PropertyValueType::Unknown:
        throw std::invalid_argument("a property of unknown type");
    case PropertyValueType::Text:
    case PropertyValueType::PhoneUS:
    case PropertyValueType::Email:
        return carry(QString());
    case PropertyValueType::Bool:
        return carry(false);
    case PropertyValueType::Float:
        return carry(0.0);
    // A number despite its name, unlike the ids further down, which are QUuid.
    case PropertyValueType::Integer:
    case PropertyValueType::JobStatusId:
        return carry(qint64(0));
    case PropertyValueType::Uom:
        return carry(UomValue());
    case PropertyValueType::Size:
        return carry(SizeValue());
    case PropertyValueType::DateTimeUtc: {
        // A time that was kept as text when read is written back as that same text.
        if (!ar.isReading() && std::holds_alternative<QString>(value))
            return carry(QString());
        const QDateTime *known = std::get_if<QDateTime>(&value);
        // The ticks are recomputed only if the value was changed since. Otherwise the finer ones
        // that were read are written again and no precision is lost.
        if (known && *known != timeOf(ticks))
            ticks = ticksOf(*known);
        ar.time("value", ticks);
        value = timeOf(ticks);
        // Zero ticks can mean the first day of year 1 or a text that was not understood. The text
        // is read again to tell them apart, and only the second kind is kept as a string.
        if (ar.isReading() && !ticks)
            if (QString text; ar("value", text), !text.startsWith("0001-01-01")) // in a form unknown here
                value = text;
        return;
    }
    case PropertyValueType::JobId:
    case PropertyValueType::DrawingId:
    case PropertyValueType::AddressId:
    case PropertyValueType::UserId:
    case PropertyValueType::EdgeStyleSetId:
    case PropertyValueType::StagingAddressId:
    case PropertyValueType::LayoutId:
    case PropertyValueType::SlabId:
    case PropertyValueType::SlabProductId:
        return carry(QUuid());
    case PropertyValueType::Strings:
        return carry(QStringList());
    case PropertyValueType::DrawingIds:
        return carry(QList<QUuid>());
    case PropertyValueType::Integers:
        return carry(QList<int>());
    case PropertyValueType::Properties:
        return carry(PropertyMap());
    case PropertyValueType::EdgeStyles:
        return carry(EdgeStylesValue());
    case PropertyValueType::AddressUS:
        return carry(AddressUSValue());
    }
}

// Returns the first match in stored order. The pointer refers into the map, a vector, and ends
// with the next change that moves its elements.
const Property *findProperty(const PropertyMap &properties, const QString &name)
{
    for (const auto &[field, property] : properties)
        if (field == name)
            return &property;
    return nullptr;
}

static int decimalsOfMillimeters(float centimeters) // as few as tell all
{
    // Centimetres times 1000 are hundredths of a millimetre: 2.5 gives 2500 and no decimals, 2.54
    // gives 2540 and one, 2.545 gives 2545 and two.
    const qint64 hundredths = std::llround(centimeters * 1000);
    return hundredths % 100 == 0 ? 0 : hundredths % 10 == 0 ? 1 : 2;
}

QString lengthText(const UomValue &length, const Units &units)
{
    constexpr int kMost = 4;
    // The length's own unit wins over the user's; the denominator for fractions is the user's in
    // both cases.
    const Units own = Units::fromId(
        length.unitOfMeasurement.value_or(int(units.type())), decimalsOfMillimeters(length.value),
        units.fractionalDenominator());
    const auto rounded
        = [&](int decimals) { return geometry::roundToEven(own.toDisplay(length.value), decimals); };
    int decimals = 0;
    // Takes the fewest decimals that round to the same number as four do: a displayed 2.25 differs
    // with none and with one, so it gets two. At four both sides are equal, which bounds the loop.
    while (decimals < kMost && rounded(decimals) != rounded(kMost))
        ++decimals;
    return own.formatWithUnit(length.value, decimals, own.shortSuffix());
}

QString sizeText(const SizeValue &size, const Units &units)
{
    // A size carries no unit, so the empty one makes both lengths use the user's.
    return lengthText({size.height, {}}, units) + " x " + lengthText({size.width, {}}, units);
}

void Category::fields(FieldArchive &ar)
{
    ar("name", name);
    ar("properties", properties);
}

} // namespace vardel
