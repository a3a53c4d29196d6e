/*
 * Puts two versions of an entity side by side as lines of text, collected in one list. The
 * overloads for each kind of entity add the usual lines whether or not they differ, and further
 * lines only where the two texts differ. Ids are turned into names by looking through pages,
 * company data, edge style sets and finally the store. Job details have no fixed set of fields, so
 * they are first flattened into keyed lines, which are then matched between the versions by key.
 */
#include "ui/home/conflicts/ConflictFacts.h"

#include "core/JsonText.h"
#include "core/TextOf.h"
#include "model/elements/CapturedPointElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobDetailsEntity.h"
#include "model/entities/JobEntity.h"
#include "model/entities/LayoutEntity.h"
#include "model/entities/PhotoEntity.h"
#include "model/templates/CategoryTemplate.h"
#include "model/templates/TemplateTexts.h"
#include "storage/Entities.h"
#include "storage/Store.h"
#include "storage/UserState.h"
#include "ui/details/FieldKinds.h"

#include <QLocale>

namespace vardel {

namespace {

QString yesOrNo(bool value)
{
    return textOf(value ? "Conflicts_Yes" : "Conflicts_No");
}

QString statusText(const Entity &row)
{
    return textOf(
        row.isDeleted()                          ? "Conflicts_Deleted"
            : row.status == EntityStatus::Active ? "Conflicts_Active"
                                                 : "Conflicts_Inactive");
}

// The locale is fixed to English, so month names and AM or PM do not depend on the system, while
// the time itself is converted to the local zone.
QString timeText(qint64 ticks, const char *format)
{
    return QLocale(QLocale::English).toString(timeOf(ticks).toLocalTime(), format);
}

// Empty parts are dropped first, so no doubled separators appear: a street, an empty second line
// and a city give "street, city".
QString joined(QStringList parts, const QString &separator = QStringLiteral(", "))
{
    parts.removeAll(QString());
    return parts.join(separator);
}

} // namespace

// The line is added even when both texts are empty, but it is then not marked as different, since
// the user would see no difference.
void ConflictFacts::add(const QString &name, const QString &local, const QString &cloud, bool differs)
{
    const bool isTold = !local.isEmpty() || !cloud.isEmpty();
    list << QVariantMap{{"name", name}, {"local", local}, {"cloud", cloud}, {"differs", differs && isTold}};
}

// Compares the texts as shown, not the values behind them, so values that read the same add no
// line.
void ConflictFacts::addDifferent(const char *key, const QString &local, const QString &cloud)
{
    if (local != cloud)
        add(textOf(key), local, cloud, true);
}

void ConflictFacts::addDifferent(const char *key, bool local, bool cloud)
{
    addDifferent(key, yesOrNo(local), yesOrNo(cloud));
}

// Looks in memory first and asks the store only for ids found nowhere else. A null id gives an
// empty text, which lets a missing reference show as a blank side.
QString ConflictFacts::nameOf(QUuid id) const
{
    if (id.isNull())
        return {};
    if (const auto page = _pages.constFind(id); page != _pages.cend())
        return *page;
    if (const auto &company = _store.user->company) {
        for (const CompanyUser &user : company->users)
            if (user.id == id)
                return user.fullName();
        for (const Address &place : company->addresses)
            if (place.id == id)
                return place.name();
    }
    for (const auto &set : _store.user->edgeStyleSets)
        if (set->id == id)
            return set->name;
    const Response<QString> name = entities::nameOf(_store, id);
    return name->isEmpty() ? textOf("Conflicts_Unnamed") : *name;
}

// The primary edge comes first, then the styles in their stored order. A style that is not in the
// set, or whose set is unknown, appears as its number: an unknown style 7 is listed as "7".
QString ConflictFacts::namesOf(const EdgeStylesValue &styles) const
{
    QStringList names{styles.primaryEdgeName};
    const auto &sets = _store.user->edgeStyleSets;
    const auto set = std::ranges::find(sets, styles.edgeStyleSet, [](const auto &each) { return each->id; });
    for (const int id : styles.edgeStyles) {
        const EdgeStyle *style = set == sets.end() ? nullptr : (*set)->getEdgeStyle(id);
        names << (style ? style->name : QString::number(id));
    }
    return joined(names);
}

void ConflictFacts::addChange(const Entity &local, const Entity &cloud)
{
    // Starts with the shortest format and adds only what tells the times apart. Different years
    // add the year. Times within one minute, such as 3:04:10 and 3:04:50, would both read 3:04, so
    // they get seconds; equal times get them too.
    const char *format = "MMM d, h:mm AP";
    if (timeOf(local.updatedAt).date().year() != timeOf(cloud.updatedAt).date().year())
        format = "MMM d, yyyy, h:mm AP";
    else if (timeText(local.updatedAt, format) == timeText(cloud.updatedAt, format))
        format = "MMM d, h:mm:ss AP";
    // The mark follows the stored times, so it can be set although both texts read the same.
    add(textOf("Conflicts_Updated"), timeText(local.updatedAt, format), timeText(cloud.updatedAt, format),
        local.updatedAt != cloud.updatedAt);
    add(textOf("Conflicts_UpdatedBy"), local.updatedByName, cloud.updatedByName,
        local.updatedByName != cloud.updatedByName);
}

void ConflictFacts::add(const Entity &local, const Entity &cloud)
{
    add(textOf("Conflicts_Name"), local.name, cloud.name, local.name != cloud.name);
    add(textOf("Conflicts_Status"), statusText(local), statusText(cloud), local.status != cloud.status);
    addChange(local, cloud);
}

void ConflictFacts::add(const JobEntity &local, const JobEntity &cloud)
{
    // A deleted job shows its deletion instead of the company's job status, which would hide it.
    const auto statusOf = [this](const JobEntity &job) {
        return job.isDeleted() ? statusText(job) : _store.user->company->getJobStatus(job.jobStatusId).name;
    };
    add(textOf("Conflicts_Name"), local.name, cloud.name, local.name != cloud.name);
    add(textOf("Conflicts_Reference"), local.reference, cloud.reference, local.reference != cloud.reference);
    // Either status can differ on its own, so both are compared, and by value instead of by the
    // names shown.
    add(textOf("Conflicts_Status"), statusOf(local), statusOf(cloud),
        local.status != cloud.status || local.jobStatusId != cloud.jobStatusId);
    addChange(local, cloud);
    add(textOf("Conflicts_EdgeStyles"), nameOf(local.edgeStyleSetId), nameOf(cloud.edgeStyleSetId),
        local.edgeStyleSetId != cloud.edgeStyleSetId);
    add(textOf("Conflicts_Location"), nameOf(local.stagingAddressId), nameOf(cloud.stagingAddressId),
        local.stagingAddressId != cloud.stagingAddressId);
    addDifferent("Conflicts_Description", local.description, cloud.description);
    addDifferent("Conflicts_Notes", local.notes, cloud.notes);
    // Only their order counts: a page that one list lacks is in the job all the same.
    const auto pagesOf = [this](const JobEntity &job, const JobEntity &other) {
        // Keeps the order of the first job, but only the pages that the other one lists too.
        QStringList names;
        for (const QUuid id : job.drawingSequence)
            if (other.drawingSequence.contains(id))
                names << _pages.value(id); // none for those that were deleted
        return joined(names);
    };
    // With pages A, B, C here and A, C, B, D in the cloud, the line reads "A, B, C" against "A, C,
    // B". With A, B, C, D in the cloud both sides read "A, B, C" and no line is added.
    addDifferent("Conflicts_PageOrder", pagesOf(local, cloud), pagesOf(cloud, local));
}

void ConflictFacts::add(const DrawingEntity &local, const DrawingEntity &cloud)
{
    // Display names are shown, but the mark depends on the stored names.
    add(textOf("Conflicts_Name"), local.displayName(), cloud.displayName(), local.name != cloud.name);
    add(textOf("Conflicts_Status"), statusText(local), statusText(cloud), local.status != cloud.status);
    addChange(local, cloud);
    addDifferent("Conflicts_Notes", local.notes, cloud.notes);
    addDifferent("Conflicts_IsReference", local.isReferenceOnly, cloud.isReferenceOnly);
    addDifferent("Conflicts_IsSawPage", local.isCNCSawPage, cloud.isCNCSawPage);
    // Only the numbers of points are compared, so equal counts add no line.
    addDifferent(
        "Conflicts_MeasuredPoints", QString::number(local.capturedPoints.size()),
        QString::number(cloud.capturedPoints.size()));
}

void ConflictFacts::add(const LayoutEntity &local, const LayoutEntity &cloud)
{
    // The casts choose the overload for the common lines. Without them this method would call
    // itself without end.
    add(static_cast<const Entity &>(local), static_cast<const Entity &>(cloud));
    addDifferent("Conflicts_IsManufactured", local.willManufacturer, cloud.willManufacturer);
}

void ConflictFacts::add(const PhotoEntity &local, const PhotoEntity &cloud)
{
    // Cast for the same reason as for layouts: to reach the common lines instead of this overload.
    add(static_cast<const Entity &>(local), static_cast<const Entity &>(cloud));
    addDifferent("Conflicts_Notes", local.description, cloud.description);
    // A photo without a page has an empty text here, so assigning it in one version shows as a
    // name against a blank.
    addDifferent("Conflicts_Page", nameOf(local.assignedDrawing), nameOf(cloud.assignedDrawing));
    addDifferent(
        "Conflicts_MarkUps", QString::number(local.markUps.size()), QString::number(cloud.markUps.size()));
}

namespace {

// The filled-in fields of job details as lines of text, each with a key that is the same in both versions.
class DetailLines
{
public:
    struct Line {
        QString key, name, text;
    };

    // Flattens everything at construction. The facts and units are kept by reference and must
    // outlive this object.
    DetailLines(const JobDetailsEntity &details, const ConflictFacts &facts, const Units &units)
        : _facts(facts)
        , _units(units)
    {
        // Forms that were never filled in are null and add no lines.
        for (const auto &form : {details.account, details.customer, details.jobInfo, details.checklist})
            if (form)
                add(*form, {});
        // Entries of a category are numbered only if there are several: two get " 1" and " 2"
        // after the title, a single one gets nothing. The number becomes part of the key and so
        // keeps the entries apart.
        if (details.categories)
            for (const auto &[category, entries] : *details.categories)
                for (std::size_t i = 0; i < entries.size(); ++i)
                    add(entries[i], entries.size() > 1 ? QString(" %1").arg(i + 1) : QString());
    }

    // The pointer leads into the vector of lines and is valid only while that is unchanged.
    const Line *find(const QString &key) const
    {
        const auto found = std::ranges::find(lines, key, &Line::key);
        return found == lines.end() ? nullptr : &*found;
    }

    std::vector<Line> lines;

private:
    void add(const Category &form, const QString &number)
    {
        // The template must be loaded before the properties are walked, because labels and choices
        // at every depth are looked up in it.
        _form = CategoryTemplate::load(form.name);
        const bool isInfo = form.name == CategoryTemplate::kJobInfo;
        const QString title = (isInfo ? textOf("Details_JobInfo") : textIn(form.name)) + number;
        add(form.properties, title, title, title + ": ");
    }

    // Fields of a switch or section are named with it: they may be called like others.
    void add(const PropertyMap &properties, const QString &key, const QString &name, const QString &group)
    {
        // Keys are paths: field F in a form titled T gets "T/F". The on state inside a nested F
        // takes the key "T/F" of F itself, so it matches a version in which F is stored as a plain
        // state. Fields without a template entry take the name passed in from the level above.
        for (const auto &[field, property] : properties) {
            const TemplateField *known = _form ? _form->find(field) : nullptr;
            const QString label = known ? group + textIn(known->label) : name;
            // A switch without fields in use is stored as its state alone.
            const QString own = field == propertyNames::kIsOn ? key : key + "/" + field;
            // The label of a nested field becomes the prefix of the fields inside it, except for
            // radio options, whose fields keep the outer prefix.
            if (const auto *nested = std::get_if<PropertyMap>(&property.value))
                add(*nested, own, label,
                    known && known->type != FieldType::RadioOptions ? label + ": " : group);
            else
                lines.push_back({own, label, textOfValue(property, known)});
        }
    }

    QString textIn(const QString &key) const
    {
        // Loaded on first use and then shared by all instances; the language makes this
        // initialization safe between threads.
        static const TemplateTexts texts = TemplateTexts::load();
        return texts.getStringResource(key);
    }
    QString choiceText(const QString &choice) const // a text may name an option of its field
    {
        // A text that is no field of the template is shown as it was stored.
        const TemplateField *option = _form ? _form->find(choice) : nullptr;
        return option ? textIn(option->label) : choice;
    }

    // Single values return at once, while lists are collected in parts and joined at the end. A
    // value of a type not handled here ends up as an empty text.
    QString textOfValue(const Property &property, const TemplateField *field) const
    {
        const auto &value = property.value;
        QStringList parts;
        if (const auto *text = std::get_if<QString>(&value))
            return choiceText(*text);
        if (const auto *isOn = std::get_if<bool>(&value))
            return yesOrNo(*isOn);
        if (const auto *number = std::get_if<double>(&value))
            return QString::number(*number);
        if (const auto *number = std::get_if<qint64>(&value))
            return QString::number(*number);
        if (const auto *time = std::get_if<QDateTime>(&value))
            return timeText(ticksOf(*time), "MMM d, yyyy");
        if (const auto *id = std::get_if<QUuid>(&value))
            return _facts.nameOf(*id);
        // The value alone does not tell an area from a length; the field's template does. Without
        // a template field it is shown as a length.
        if (const auto *length = std::get_if<UomValue>(&value))
            return field && field->type == FieldType::FloatNumberArea ? areaText(length->value, _units)
                                                                      : lengthText(*length, _units);
        if (const auto *size = std::get_if<SizeValue>(&value))
            return sizeText(*size, _units);
        if (const auto *place = std::get_if<AddressUSValue>(&value))
            return joined(
                {place->streetLine1, place->streetLine2, place->city, place->state, place->postalCode});
        // The else branches below belong to this test. An if placed directly in the loop without
        // braces would capture them.
        if (const auto *texts = std::get_if<QStringList>(&value))
            for (const QString &text : *texts)
                parts << choiceText(text);
        else if (const auto *ids = std::get_if<QList<QUuid>>(&value))
            for (const QUuid id : *ids)
                parts << _facts.nameOf(id);
        else if (const auto *numbers = std::get_if<QList<int>>(&value))
            for (const int number : *numbers)
                parts << QString::number(number);
        else if (const auto *edges = std::get_if<EdgeStylesValue>(&value))
            return _facts.namesOf(*edges);
        return joined(parts);
    }

    const ConflictFacts &_facts;
    const Units &_units;
    std::optional<CategoryTemplate> _form;
};

} // namespace

void ConflictFacts::add(const JobDetailsEntity &local, const JobDetailsEntity &cloud)
{
    addChange(local, cloud);
    // Can also be called alone, for the differing fields without the lines on when and by whom.
    addDifferent(local, cloud);
}

void ConflictFacts::addDifferent(const JobDetailsEntity &local, const JobDetailsEntity &cloud)
{
    const DetailLines ours(local, *this, _units), theirs(cloud, *this, _units);
    // Goes through the local lines first. A field missing in the cloud counts as empty there, so
    // "10" against nothing is a difference, while an empty local text against nothing is not.
    for (const auto &line : ours.lines) {
        const auto *other = theirs.find(line.key);
        const QString text = other ? other->text : QString();
        if (text != line.text)
            add(line.name, line.text, text, true);
    }
    // Adds what only the cloud has, after all local lines. Keys present on both sides were handled
    // above and are skipped, or they would appear twice.
    for (const auto &line : theirs.lines)
        if (!ours.find(line.key) && !line.text.isEmpty())
            add(line.name, QString(), line.text, true);
}

} // namespace vardel
