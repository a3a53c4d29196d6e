/*
 * Turns a job and its details into labelled values and plain text for an export. The constructor
 * pairs each property with its printed label and its category template, and the find methods then
 * pick the materials and cutouts that belong to one page. propertyToString() and
 * enteredInOneLine() write the values out, the first in full and the second condensed. Both
 * descend into nested properties with the template of the outer value, which supplies the labels
 * there too.
 */
#include "session/JobDetailsExportHelper.h"

#include "core/Logger.h"
#include "model/entities/JobDetailsEntity.h"
#include "model/entities/JobEntity.h"
#include "model/templates/CategoryTemplate.h"
#include "storage/UserState.h"

#include <QLocale>

namespace vardel {

namespace {

// Null when the template cannot be read. Labels then fall back to the property names.
std::shared_ptr<const CategoryTemplate> loadTemplate(const QString &category)
{
    auto read = CategoryTemplate::load(category);
    return read ? std::make_shared<const CategoryTemplate>(std::move(*read)) : nullptr;
}

// A missing property, or one that holds something other than a list of ids, counts as not on the
// page.
bool isOnPage(const Property *pages, QUuid drawingId)
{
    const auto *ids = pages ? std::get_if<QList<QUuid>>(&pages->value) : nullptr;
    return ids && ids->contains(drawingId);
}

// The answer points into the given values and is valid only as long as they are.
const PropertyValue *firstOfType(const JobDetailsExportHelper::Values &values, PropertyValueType type)
{
    const auto found
        = std::ranges::find(values, type, [](const PropertyValue &value) { return value.property.type; });
    return found == values.end() ? nullptr : &*found;
}

// Gives for example "1 Main St Unit 2", a line break and "Austin, TX 78701". A second street line
// is used only together with a first one.
QString addressText(const AddressUSValue &address)
{
    const auto isBlank = [](const QString &text) { return text.trimmed().isEmpty(); };
    QString text;
    if (!isBlank(address.streetLine1)) {
        text = address.streetLine1;
        if (!isBlank(address.streetLine2))
            text += ' ' + address.streetLine2;
    }
    if (!isBlank(address.city))
        text += '\n' + address.city;
    // A form with nothing but the state TX gives an empty text, so it does not look like an
    // address that was entered.
    const bool isPreset = text.isEmpty() && isBlank(address.postalCode); // the state stands in empty forms
    if (!isBlank(address.state) && !isPreset)
        text += ", " + address.state;
    if (!isBlank(address.postalCode))
        text += ' ' + address.postalCode;
    return text;
}

} // namespace

JobDetailsExportHelper::JobDetailsExportHelper(
    const JobEntity &job, const JobDetailsEntity *details, std::shared_ptr<const UserState> user,
    const Units &units)
    : _user(std::move(user))
    , _units(units)
    , _texts(TemplateTexts::load())
{
    // These three come first, even when empty, and have no template because they belong to the job
    // itself. Without details they are all there is.
    const std::pair<const char *, QString> own[]
        = {{"Job Name", job.name}, {"Job Reference", job.reference}, {"Job Description", job.description}};
    for (const auto &[label, text] : own)
        jobInfo.push_back({_texts.getPrintLabel(label), {PropertyValueType::Text, text}, nullptr});
    if (!details)
        return;

    std::ranges::move(labelled(details->jobInfo, CategoryTemplate::kJobInfo), std::back_inserter(jobInfo));
    accountInfo = labelled(details->account, CategoryTemplate::kAccount);
    customerInfo = labelled(details->customer, CategoryTemplate::kCustomer);
    checklistInfo = labelled(details->checklist, CategoryTemplate::kChecklist);

    for (const auto &[category, forms] : details->categories.value_or(JobDetailsEntity::Categories())) {
        const bool isKnown = category == CategoryTemplate::kMaterial || category == CategoryTemplate::kCutout
            || category == CategoryTemplate::kTearout;
        // An unknown category and an unreadable template are treated alike: the category is logged
        // and left out, and the others still follow.
        const auto form = isKnown ? loadTemplate(category) : nullptr;
        if (!form) {
            logError("JobDetails", "Category Template cannot be loaded " + category);
            continue;
        }
        // The reference holds only until the next category is appended, which is why it is fetched
        // anew in each round.
        std::vector<Values> &entries = additionalDetails.emplace_back(category, std::vector<Values>()).second;
        for (const Category &entry : forms)
            entries.push_back(labelled(entry.properties, form));
    }
}

JobDetailsExportHelper::Values JobDetailsExportHelper::labelled(
    const std::optional<Category> &form, const char *category) const
{
    return form ? labelled(form->properties, loadTemplate(category)) : Values();
}

// The chosen option is marked here, because its value is the name of a field and must be printed
// through that field's label.
PropertyValue JobDetailsExportHelper::labelled(
    const QString &name, const Property &property,
    const std::shared_ptr<const CategoryTemplate> &categoryTemplate) const
{
    return {
        fieldLabel(name, categoryTemplate.get()), property, categoryTemplate,
        name == propertyNames::kRadioOption};
}

JobDetailsExportHelper::Values JobDetailsExportHelper::labelled(
    const PropertyMap &properties, const std::shared_ptr<const CategoryTemplate> &categoryTemplate) const
{
    Values values;
    for (const auto &[name, property] : properties)
        values.push_back(labelled(name, property, categoryTemplate));
    return values;
}

// Without a template, or without such a field in it, the name itself serves as the label.
QString JobDetailsExportHelper::fieldLabel(const QString &name, const CategoryTemplate *form) const
{
    const TemplateField *field = form ? form->find(name) : nullptr;
    return field ? _texts.getPrintLabel(field->label) : name;
}

// The empty list is static so that a reference can be returned for a category that the job does
// not have.
const std::vector<JobDetailsExportHelper::Values> &JobDetailsExportHelper::entries(const char *category) const
{
    static const std::vector<Values> none;
    for (const auto &[name, entries] : additionalDetails)
        if (name == category)
            return entries;
    return none;
}

// Only the first list of pages in a material decides. Materials without one belong to no page.
std::vector<JobDetailsExportHelper::Values> JobDetailsExportHelper::findMaterialsForDrawing(
    QUuid drawingId) const
{
    std::vector<Values> found;
    for (const Values &material : entries(CategoryTemplate::kMaterial)) {
        const PropertyValue *pages = firstOfType(material, PropertyValueType::DrawingIds);
        if (pages && isOnPage(&pages->property, drawingId))
            found.push_back(material);
    }
    return found;
}

// A cutout keeps its fields in a nested map. It is skipped unless that map lists the page as a
// location and names the chosen option as text.
std::vector<std::pair<QString, JobDetailsExportHelper::Values>> JobDetailsExportHelper::findCutoutsForDrawing(
    QUuid drawingId) const
{
    std::vector<std::pair<QString, Values>> found;
    for (const Values &cutout : entries(CategoryTemplate::kCutout)) {
        const PropertyValue *choice = firstOfType(cutout, PropertyValueType::Properties);
        const auto *fields = choice ? std::get_if<PropertyMap>(&choice->property.value) : nullptr;
        if (!fields || !isOnPage(findProperty(*fields, propertyNames::kLocation), drawingId))
            continue;
        const Property *option = findProperty(*fields, propertyNames::kRadioOption);
        const auto *kind = option ? std::get_if<QString>(&option->value) : nullptr;
        if (!kind)
            continue;
        const auto &form = choice->categoryTemplate;
        // The heading is the label of the chosen option, and the option's own entry takes the
        // label of the field in which it was chosen. The search cannot fail, since the option was
        // found in the same fields above.
        Values &values = found.emplace_back(fieldLabel(*kind, form.get()), labelled(*fields, form)).second;
        std::ranges::find(values, true, &PropertyValue::isOption)->label = choice->label;
    }
    return found;
}

// The type that the value holds decides how it is written. The declared property type matters only
// for single ids.
QString JobDetailsExportHelper::propertyToString(const PropertyValue &shown) const
{
    const PropertyValueType type = shown.property.type;
    const auto &value = shown.property.value;
    if (const auto *size = std::get_if<SizeValue>(&value))
        return sizeText(*size, _units);
    if (const auto *length = std::get_if<UomValue>(&value))
        return lengthText(*length, _units);
    if (const auto *isOn = std::get_if<bool>(&value))
        return *isOn ? "True" : "False";
    if (const auto *number = std::get_if<qint64>(&value))
        return QString::number(*number);
    if (const auto *number = std::get_if<double>(&value))
        return QString::number(*number);
    if (const auto *text = std::get_if<QString>(&value))
        return shown.isOption ? fieldLabel(*text, shown.categoryTemplate.get()) : *text;
    if (const auto *texts = std::get_if<QStringList>(&value))
        return texts->join(", ");
    // Converted to local time before the date is taken: 23:30 UTC is already the next day two
    // hours further east.
    if (const auto *time = std::get_if<QDateTime>(&value))
        return QLocale().toString(time->toLocalTime().date(), QLocale::ShortFormat);
    if (const auto *address = std::get_if<AddressUSValue>(&value))
        return addressText(*address);
    if (const auto *nested = std::get_if<PropertyMap>(&value))
        return propertiesToString(*nested, shown.categoryTemplate);
    // Page ids are left out, single ones by their type and lists because they are not a single id.
    const auto *id = std::get_if<QUuid>(&value);
    if (!id || type == PropertyValueType::DrawingId)
        return {};
    // Users appear by full name and staging addresses by city. An id that the company does not
    // know gives an empty text, while ids of other types are written as they are.
    if (type == PropertyValueType::UserId || type == PropertyValueType::StagingAddressId) {
        if (!_user->company)
            return {};
        for (const CompanyUser &user : _user->company->users)
            if (type == PropertyValueType::UserId && user.id == *id)
                return user.fullName();
        for (const Address &place : _user->company->addresses)
            if (type == PropertyValueType::StagingAddressId && place.addressType == AddressType::Staging
                && place.id == *id)
                return place.city;
        return {};
    }
    return id->toString(QUuid::WithoutBraces);
}

// The switch and the chosen option are collected apart, so that they lead the text wherever they
// stand in the map. A switch that is on and a field Depth with the text 2 give "True", four
// spaces, "Depth: 2" and a line break.
QString JobDetailsExportHelper::propertiesToString(
    const PropertyMap &properties, const std::shared_ptr<const CategoryTemplate> &categoryTemplate) const
{
    QString state, lines;
    for (const auto &[name, property] : properties) {
        const PropertyValue value = labelled(name, property, categoryTemplate);
        if (name == propertyNames::kIsOn || value.isOption)
            state += propertyToString(value);
        else
            lines += "    " + value.label + ": " + propertyToString(value) + '\n';
    }
    return state + lines;
}

// Leaves out what was not entered: switches that are off, lengths of zero, sizes with both sides
// zero and empty texts. A size with one side at zero is still written.
QString JobDetailsExportHelper::enteredInOneLine(const Values &values) const
{
    QStringList texts;
    for (const PropertyValue &shown : values) {
        const auto &value = shown.property.value;
        const auto *length = std::get_if<UomValue>(&value);
        const auto *size = std::get_if<SizeValue>(&value);
        const auto *fields = std::get_if<PropertyMap>(&value);
        // A nested map is on or off by its own switch. Any other property is checked itself, so a
        // plain bool is its own switch.
        const Property *state = fields ? findProperty(*fields, propertyNames::kIsOn) : &shown.property;
        const auto *isOn = state ? std::get_if<bool>(&state->value) : nullptr;
        if (isOn && *isOn)
            texts << shown.label;
        // The switch is taken out before descending, or its label would be added a second time
        // beside that of the group.
        if (isOn && *isOn && fields) {
            PropertyMap others = *fields;
            std::erase_if(others, [](const auto &field) { return field.first == propertyNames::kIsOn; });
            texts << enteredInOneLine(labelled(others, shown.categoryTemplate));
        }
        // Simplifying turns line breaks and runs of spaces into single spaces, so that addresses
        // and nested values also fit on the line.
        if (!isOn && !(length && length->value == 0) && !(size && size->width == 0 && size->height == 0))
            texts << propertyToString(shown).simplified();
    }
    texts.removeAll(QString());
    return texts.join(' ');
}

} // namespace vardel
