/*
 * Pairs the members of a form entry with their stored keys and finds entries by name in the tree
 * that they form. Entries nest through the on, off, option and section lists, so find() and
 * findIn() call each other down to the leaves.
 */
#include "model/templates/TemplateField.h"

#include "model/FieldArchive.h"

namespace vardel {

namespace {

// Must keep the order of FieldType. The assertion below notices a missing name, but not two that
// changed places.
constexpr const char *kTypeNames[]
    = {"Unknown",
       "Text",
       "MultilineText",
       "FloatNumberUom",
       "IntegerNumber",
       "FloatNumberArea",
       "Size",
       "Checkbox",
       "ToggleSwitch",
       "RadioOptions",
       "DropdownSelection",
       "ListView",
       "CheckboxListview",
       "Email",
       "AddressUS",
       "PhoneUS",
       "Currency",
       "Date",
       "Image",
       "Guid",
       "Section",
       "DrawingSelection",
       "StagingLocation",
       "JobStatus",
       "EdgeStyleSetSelection",
       "EdgeStyleSelection",
       "StagingAddress",
       "UserId",
       "Layout",
       "Slab",
       "SlabProduct"};
static_assert(std::size(kTypeNames) == int(FieldType::SlabProduct) + 1);

// Depth first: with A holding an X and a second X beside A, the one inside A is found.
const TemplateField *findIn(const std::vector<TemplateField> &fields, const QString &fieldNameId)
{
    for (const TemplateField &field : fields)
        if (const TemplateField *found = field.find(fieldNameId))
            return found;
    return nullptr;
}

} // namespace

void TemplateField::fields(FieldArchive &ar)
{
    ar.named("type", type, kTypeNames); // one of a later version is shown by none, the others stay
    // Needs the type from above and must come before maxLength is read, so that a length given in
    // the file replaces 1024.
    if (type == FieldType::MultilineText)
        maxLength = 1024;
    ar("fieldNameId", fieldNameId);
    ar("label", label);
    ar("showFavorites", showFavorites);
    ar("required", required);
    ar("requiredMessage", requiredMessage);
    ar("defaultValue", defaultValue);
    ar("placeholder", placeholder);
    ar("minLength", minLength);
    ar("maxLength", maxLength);
    ar("validation", validation);
    ar("allowNegative", allowNegative);
    ar("showUom", showUom);
    ar("defaultUom", defaultUom);
    ar("onProperties", onProperties);
    ar("offProperties", offProperties);
    ar("onContent", onContent);
    ar("offContent", offContent);
    ar("options", options);
    ar("optionProperties", optionProperties);
    if (ar.isReading() && ar.has("primaryEdgeName")) {
        // Filled while still mutable, then kept behind the pointer to const; without the key the
        // pointer stays null.
        const auto field = std::make_shared<TemplateField>();
        ar("primaryEdgeName", *field);
        primaryEdgeName = field;
    }
    ar("isSubSection", isSubSection);
    ar("properties", properties);
}

const TemplateField *TemplateField::find(const QString &name) const
{
    // Tests itself first, so an outer field wins over one of the same name inside it.
    if (fieldNameId == name)
        return this;
    for (const auto *nested : {&onProperties, &offProperties, &options})
        if (const TemplateField *found = findIn(*nested, name))
            return found;
    for (const auto &[option, nested] : optionProperties)
        if (const TemplateField *found = findIn(nested, name))
            return found;
    return findIn(properties, name);
}

} // namespace vardel
