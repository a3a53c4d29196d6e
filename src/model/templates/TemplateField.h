#pragma once

#include <QString>
#include <memory>
#include <vector>

namespace vardel {

class FieldArchive;

enum class FieldType : int {
    Unknown,
    Text,
    MultilineText,
    FloatNumberUom,
    IntegerNumber,
    FloatNumberArea,
    Size,
    Checkbox,
    ToggleSwitch,
    RadioOptions,
    DropdownSelection,
    ListView,
    CheckboxListview,
    Email,
    AddressUS,
    PhoneUS,
    Currency,
    Date,
    Image,
    Guid,
    Section,
    DrawingSelection,
    StagingLocation,
    JobStatus,
    EdgeStyleSetSelection,
    EdgeStyleSelection,
    StagingAddress,
    UserId,
    Layout,
    Slab,
    SlabProduct,
};

// An entry of a form: how one value is asked for. What is shown are keys of the TemplateTexts.
struct TemplateField {
    void fields(FieldArchive &ar);
    // This field or one nested in it, the first in reading order; null when there is none.
    const TemplateField *find(const QString &fieldNameId) const;

    FieldType type = FieldType::Unknown;
    QString fieldNameId; // the value is stored under this name
    QString label;
    bool showFavorites = false; // offers the values used before
    bool required = false;
    QString requiredMessage;

    // Texts
    QString defaultValue = QStringLiteral(""), placeholder;
    int minLength = 0, maxLength = 100;
    QString validation; // a regular expression

    // Numbers
    bool allowNegative = false, showUom = false;
    int defaultUom = 0; // of the unit

    // Choices, and the fields that belong to them
    std::vector<TemplateField> onProperties, offProperties;
    QString onContent, offContent;
    std::vector<TemplateField> options;
    std::vector<std::pair<QString, std::vector<TemplateField>>> optionProperties; // by option
    std::shared_ptr<const TemplateField> primaryEdgeName;

    // Sections
    bool isSubSection = false;
    std::vector<TemplateField> properties;
};

} // namespace vardel
