#pragma once

#include "core/Units.h"
#include "model/entities/JobDetailValues.h"
#include "model/templates/TemplateTexts.h"

#include <memory>
#include <vector>

namespace vardel {

struct CategoryTemplate;
class JobDetailsEntity;
class JobEntity;
struct UserState;

// A value with its label in print and the form that it was entered in.
struct PropertyValue {
    QString label;
    Property property;
    std::shared_ptr<const CategoryTemplate> categoryTemplate;
    bool isOption = false; // its text names an option of the form
};

// The details of a job as labelled values ready for print. It reads the forms and takes what it needs of the
// rest, and may be made and used on any thread.
class JobDetailsExportHelper
{
public:
    using Values = std::vector<PropertyValue>;

    // details: null when the job has none
    JobDetailsExportHelper(
        const JobEntity &job, const JobDetailsEntity *details, std::shared_ptr<const UserState> user,
        const Units &units);

    Values jobInfo, accountInfo, customerInfo, checklistInfo;
    // By category ("Material", "Cutout", "Tearout") one list for each entry
    std::vector<std::pair<QString, std::vector<Values>>> additionalDetails;

    std::vector<Values> findMaterialsForDrawing(QUuid drawingId) const;
    // Each with what is cut out, such as "Sink"
    std::vector<std::pair<QString, Values>> findCutoutsForDrawing(QUuid drawingId) const;

    QString propertyToString(const PropertyValue &value) const;
    // A line for each value, after the state of the switch or the option that they belong to
    QString propertiesToString(
        const PropertyMap &properties, const std::shared_ptr<const CategoryTemplate> &categoryTemplate) const;
    // Without labels, but for switches that are on; what was not entered is left out.
    QString enteredInOneLine(const Values &values) const;

private:
    QString fieldLabel(const QString &fieldName, const CategoryTemplate *categoryTemplate) const;
    PropertyValue labelled(
        const QString &name, const Property &property,
        const std::shared_ptr<const CategoryTemplate> &categoryTemplate) const;
    Values labelled(
        const PropertyMap &properties, const std::shared_ptr<const CategoryTemplate> &categoryTemplate) const;
    Values labelled(const std::optional<Category> &form, const char *category) const;
    const std::vector<Values> &entries(const char *category) const;

    const std::shared_ptr<const UserState> _user;
    const Units _units;
    const TemplateTexts _texts;
};

} // namespace vardel
