#pragma once

#include <QDateTime>
#include <QStringList>
#include <QUuid>
#include <optional>
#include <variant>
#include <vector>

namespace vardel {

class FieldArchive;
class Units;
struct Property;

enum class PropertyValueType : int {
    Unknown,
    Text,
    Bool,
    Float,
    Integer,
    Uom,
    Size,
    DateTimeUtc,
    JobId,
    DrawingId,
    AddressId,
    UserId,
    EdgeStyleSetId,
    StagingAddressId,
    JobStatusId,
    LayoutId,
    SlabId,
    SlabProductId,
    Strings,
    DrawingIds,
    Integers,
    Properties,
    EdgeStyles,
    AddressUS,
    PhoneUS,
    Email,
};

struct UomValue {
    void fields(FieldArchive &ar);
    float value = 0; // lengths are centimetres
    std::optional<int> unitOfMeasurement; // in which it is shown; none: in the user's
};

struct SizeValue {
    void fields(FieldArchive &ar);
    float width = 0, height = 0;
};

struct AddressUSValue {
    void fields(FieldArchive &ar);
    QString streetLine1, streetLine2, city, state, postalCode;
};

struct EdgeStylesValue {
    void fields(FieldArchive &ar);
    QUuid edgeStyleSet;
    QList<int> edgeStyles; // ids of styles in this set
    QString primaryEdgeName;
};

using PropertyMap = std::vector<std::pair<QString, Property>>; // by field, in stored order

// What was entered for one field of a template.
struct Property {
    void fields(FieldArchive &ar);

    PropertyValueType type = PropertyValueType::Unknown;
    // As the type says; nothing when nothing was entered.
    std::variant<
        std::monostate, QString, bool, double, qint64, QDateTime, QUuid, UomValue, SizeValue, QStringList,
        QList<QUuid>, QList<int>, PropertyMap, EdgeStylesValue, AddressUSValue>
        value;
    qint64 ticks = 0; // of a time as it was read, which is finer than the value
};

const Property *findProperty(const PropertyMap &properties, const QString &name); // null: none

// Names in a property of type Properties, beside those of the nested fields.
namespace propertyNames {
inline constexpr const char *kIsOn = "isOn"; // of a checkbox or switch
inline constexpr const char *kRadioOption = "radioOption"; // the one chosen
inline constexpr const char *kLocation = "location"; // pages
} // namespace propertyNames

// As it was entered: up to four decimals, without those that tell nothing.
QString lengthText(const UomValue &length, const Units &units); // in its own unit, if it has one
QString sizeText(const SizeValue &size, const Units &units); // height first

// A filled-in form: see CategoryTemplate.
struct Category {
    void fields(FieldArchive &ar);
    QString name;
    PropertyMap properties;
};

} // namespace vardel
