/*
 * Turns what was noted about a job into labelled lines of text for print. The constructor first
 * takes the job's name, reference and description, then loads the details from the store and sends
 * each form through a FormReader, which finds labels in the form's template and words each value
 * by its type. Materials and cutouts become entries of their own with the pages they are on. When
 * the details cannot be read it throws, so no half-filled texts come out.
 */
#include "exchange/JobDetailTexts.h"

#include "exchange/ExportJob.h"
#include "model/entities/JobDetailsEntity.h"
#include "model/templates/CategoryTemplate.h"
#include "model/templates/TemplateTexts.h"
#include "storage/JobDetails.h"

#include <QLocale>

namespace vardel {

namespace {

// The filled-in fields of one form, each with its label.
class FormReader
{
public:
    FormReader(const ExportJob &job, const QString &form)
        : _job(job)
        , _form(CategoryTemplate::load(form))
    {
    }

    // Every property gives a line, even one whose text is empty; only inside nested values are
    // empty texts dropped.
    JobDetailTexts::Lines read(const PropertyMap &properties) const
    {
        JobDetailTexts::Lines lines;
        for (const auto &[field, property] : properties)
            lines.push_back({labelOf(field), textOf(property)});
        return lines;
    }

    // Serves names of fields and of options alike. A name that the template does not know comes
    // back unchanged, and so does free text.
    QString labelOf(const QString &field) const
    {
        static const TemplateTexts texts = TemplateTexts::load();
        const TemplateField *known = _form ? _form->find(field) : nullptr;
        return known ? texts.getPrintLabel(known->label) : field;
    }

private:
    // A value holds one type at a time, so the order of the checks does not matter. A type without
    // a check, such as a list of pages, gives an empty text.
    QString textOf(const Property &property) const
    {
        const auto &value = property.value;
        const Units &units = _job.options.units;
        if (const auto *text = std::get_if<QString>(&value))
            return labelOf(*text); // it may name an option
        if (const auto *isOn = std::get_if<bool>(&value))
            return *isOn ? "Yes" : "No";
        if (const auto *number = std::get_if<double>(&value))
            return QString::number(*number);
        if (const auto *number = std::get_if<int>(&value))
            return QString::number(*number);
        // The date is taken after the change to local time: 23:30 UTC prints as the next day where
        // clocks are two hours ahead.
        if (const auto *time = std::get_if<QDateTime>(&value))
            return QLocale().toString(time->toLocalTime().date(), QLocale::ShortFormat);
        // A length with a unit of its own keeps it and takes just the fineness of fractions from
        // the export's units.
        if (const auto *length = std::get_if<UomValue>(&value))
            return (length->unitOfMeasurement
                        ? Units::fromId(*length->unitOfMeasurement, 4, units.fractionalDenominator())
                        : units)
                .formatWithUnit(length->value, 4);
        if (const auto *size = std::get_if<SizeValue>(&value))
            return units.formatWithUnit(size->height, 4) + " x " + units.formatWithUnit(size->width, 4);
        if (const auto *address = std::get_if<AddressUSValue>(&value))
            return textOf(*address);
        if (const auto *texts = std::get_if<QStringList>(&value))
            return texts->join(", ");
        if (const auto *id = std::get_if<QUuid>(&value))
            return nameOf(*id);
        if (const auto *nested = std::get_if<PropertyMap>(&value))
            return textOf(*nested);
        return {};
    }

    static QString textOf(const AddressUSValue &address)
    {
        QStringList lines{(address.streetLine1 + ' ' + address.streetLine2).trimmed()};
        const QString state = (address.state + ' ' + address.postalCode).trimmed();
        // The comma stands only between two texts: "Springfield, IL 62701", but "IL 62701" without
        // a city.
        lines
            << (address.city.isEmpty() || state.isEmpty() ? address.city + state
                                                          : address.city + ", " + state);
        lines.removeAll(QString());
        return lines.join('\n');
    }

    QString textOf(const PropertyMap &nested) const
    {
        QStringList lines;
        for (const auto &[field, property] : nested) {
            const QString text = textOf(property);
            // The switch leads wherever it stands in the map: on, with a depth of 2, gives "Yes"
            // and below it the indented "Depth: 2".
            if (field == propertyNames::kIsOn)
                lines.prepend(text);
            else if (!text.isEmpty())
                lines << "    " + labelOf(field) + ": " + text;
        }
        return lines.join('\n');
    }

    QString nameOf(QUuid id) const // of a person or a place
    {
        // Users are searched before addresses. An id found in neither, or a user without a
        // company, gives an empty text.
        if (const auto &company = _job.store.user->company) {
            for (const CompanyUser &user : company->users)
                if (user.id == id)
                    return user.fullName();
            for (const Address &address : company->addresses)
                if (address.id == id)
                    return address.city;
        }
        return {};
    }

    const ExportJob &_job;
    const std::optional<CategoryTemplate> _form;
};

// The list is known by its type, not by the name of its field; the first one found counts.
QList<QUuid> pagesIn(const PropertyMap &properties)
{
    for (const auto &[field, property] : properties)
        if (const auto *pages = std::get_if<QList<QUuid>>(&property.value))
            return *pages;
    return {};
}

} // namespace

JobDetailTexts::JobDetailTexts(const ExportJob &exported)
{
    const JobEntity &entity = exported.job;
    job = {{"Job Name", entity.name}, {"Job Ref", entity.reference}, {"Job Description", entity.description}};
    // A job without details is no error: the three lines above are all it gets.
    if (entity.jobDetailsId.isNull())
        return;
    const auto details = jobDetails::get(exported.store, entity.jobDetailsId);
    if (!details)
        throw std::runtime_error("The job details cannot be read: " + details.message.toStdString());

    const auto add = [&exported](Lines &lines, const std::optional<Category> &form, const char *name) {
        if (!form)
            return;
        const Lines read = FormReader(exported, name).read(form->properties);
        lines.insert(lines.end(), read.begin(), read.end());
    };
    add(job, details->jobInfo, CategoryTemplate::kJobInfo);
    add(account, details->account, CategoryTemplate::kAccount);
    add(customer, details->customer, CategoryTemplate::kCustomer);

    const FormReader material(exported, CategoryTemplate::kMaterial);
    for (const Category &entry : details->entries(CategoryTemplate::kMaterial))
        materials.push_back({pagesIn(entry.properties), "Material", material.read(entry.properties)});
    const FormReader cutout(exported, CategoryTemplate::kCutout);
    // A cutout keeps its options in a nested map, in which kRadioOption names the kind. The first
    // field with such a map gives title, pages and lines; a cutout without one gives no entry.
    for (const Category &entry : details->entries(CategoryTemplate::kCutout))
        for (const auto &[field, property] : entry.properties) {
            const auto *options = std::get_if<PropertyMap>(&property.value);
            const Property *kind = options ? findProperty(*options, propertyNames::kRadioOption) : nullptr;
            const auto *name = kind ? std::get_if<QString>(&kind->value) : nullptr;
            if (!name)
                continue;
            cutouts.push_back({pagesIn(*options), cutout.labelOf(*name) + " Info:", cutout.read(*options)});
            break;
        }
}

} // namespace vardel
