/*
 * Turns stored properties into values that QML can edit and back again, with one row of functions
 * for each field type in kKinds. findFieldKind() hands out the row: start gives a first value,
 * read takes over a stored one, write makes the property to store, and the others check the value,
 * sum it up, list its choices or tell that it is outdated. The functions work from the field, its
 * template and its host and keep nothing between calls. The read and write of a row must therefore
 * agree on the shape of the value, be it a text, a number, a list or a map of parts.
 */
#include "ui/details/FieldKinds.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "storage/UserState.h"
#include "ui/designer/EdgeStyleChoices.h"
#include "ui/details/DetailsField.h"
#include "ui/details/DetailsSources.h"

#include <QRegularExpression>

namespace vardel {

namespace {

using Field = DetailsField;
using enum PropertyValueType;

// Null when the property holds another type, which the readers below turn into an invalid value.
// The pointer leads into the property and lasts no longer than it.
template <class T> const T *as(const Property &stored)
{
    return std::get_if<T>(&stored.value);
}

// A null id becomes an empty text, which is also the id of the choice for no location. Ids have no
// braces here, so both sides of a comparison must be made this way.
QString text(QUuid id) // QML compares texts
{
    return id.isNull() ? QString("") : id.toString(QUuid::WithoutBraces);
}

QVariant choice(const QString &id, const QString &name)
{
    return QVariantMap{{"id", id}, {"name", name}};
}

// What was stored once and is not offered any more stays, and is shown as such.
QVariantList withCurrent(QVariantList choices, const QString &id, const QString &name)
{
    const auto isCurrent = [&](const QVariant &choice) { return choice.toMap()["id"] == id; };
    // An empty id means that nothing is chosen, so nothing is added. Otherwise an id that is not
    // among the choices goes to the end, marked with isGone. The name may be empty, hence the
    // trimming of the finished text.
    if (!id.isEmpty() && std::ranges::none_of(choices, isCurrent))
        choices << QVariantMap{
            {"id", id}, {"name", textOf("Details_NotListed").arg(name).trimmed()}, {"isGone", true}};
    return choices;
}

bool offers(const QVariantList &choices, const QString &id)
{
    return std::ranges::any_of(choices, [&](const QVariant &choice) { return choice.toMap()["id"] == id; });
}

// Texts

QVariant emptyText(const Field &, bool)
{
    return QString("");
}

// Also reads the dropdown, whose value is a plain text as well.
QVariant readText(const Field &, const Property &stored)
{
    const auto *text = as<QString>(stored);
    return text ? *text : QVariant();
}

template <PropertyValueType type> Property writeText(const Field &field)
{
    return {type, field.value().toString() + QLatin1String("")}; // an empty one is no missing one
}

QString ownText(const Field &field)
{
    return field.value().toString();
}

// The template may name a message of its own, as a key into the template texts. A blank key gives
// the general message.
QString requiredMessage(const Field &field)
{
    const QString own = field.form.requiredMessage;
    return own.trimmed().isEmpty() ? textOf("Details_Required") : field.host.sources->textOf(own);
}

// An empty text fails even when minLength is 0. With a minLength of 3, "ab" fails and "abc"
// passes; blanks count, as nothing is trimmed.
QString checkText(const Field &field)
{
    const auto length = ownText(field).size();
    return !length || length < field.form.minLength ? requiredMessage(field) : QString();
}

// Here the limit is at the top: with a maxLength of 500, a text of 501 characters gets the same
// message as an empty one.
QString checkNotes(const Field &field)
{
    const auto length = ownText(field).size();
    return !length || length > field.form.maxLength ? requiredMessage(field) : QString();
}

// An empty text passes, so these checks judge only the form of what was entered. A pattern that is
// no valid expression is logged and lets every text pass, so that a broken template does not block
// the user. A match anywhere in the text is enough unless the pattern has anchors.
QString checkPattern(const Field &field, const char *message)
{
    const QRegularExpression pattern(field.form.validation);
    if (!pattern.isValid())
        logError("JobDetails", "Invalid validation pattern: " + field.form.validation);
    const QString text = ownText(field);
    const bool isFine = text.isEmpty() || !pattern.isValid() || pattern.match(text).hasMatch();
    return isFine ? QString() : textOf(message);
}

QString checkPhone(const Field &field)
{
    return checkPattern(field, "Details_PhoneInvalid");
}

QString checkEmail(const Field &field)
{
    return checkPattern(field, "Details_EmailInvalid");
}

// Numbers

QVariant zero(const Field &, bool)
{
    return 0;
}

// Whole numbers are taken as they are. A stored double loses its fraction towards zero: 2.9 gives
// 2 and -2.9 gives -2.
QVariant readNumber(const Field &, const Property &stored)
{
    if (const auto *number = as<qint64>(stored))
        return *number;
    const auto *number = as<double>(stored);
    return number ? std::trunc(*number) : QVariant();
}

// Goes through a double because the value may be a number of either type or a text. What cannot be
// read as a number becomes 0.
Property writeNumber(const Field &field)
{
    return {Integer, qint64(field.value().toDouble())};
}

QString checkNumber(const Field &field)
{
    return field.value().toDouble() > 0 ? QString() : requiredMessage(field);
}

// A length is a map of "length" and, where it has them, "sign" (0: flush) and "unit".

QVariant startLength(const Field &field, bool)
{
    return QVariantMap{{"length", 0}, {"sign", field.hasSign() ? 0 : 1}, {"unit", field.form.defaultUom}};
}

QVariant readLength(const Field &field, const Property &stored)
{
    const auto *own = as<UomValue>(stored);
    // A stored value that is not a number counts as not stored.
    if (!own || std::isnan(own->value))
        return {};
    // For a field with a sign, -2.5 is split into length 2.5 and sign -1, and 0 gives sign 0.
    // Without a sign the factor is 1 and the value is kept as it is.
    const int sign = !field.hasSign() ? 1 : own->value > 0 ? 1 : own->value < 0 ? -1 : 0;
    return QVariantMap{
        {"length", sign < 0 ? -own->value : own->value},
        {"sign", sign},
        {"unit", own->unitOfMeasurement.value_or(field.form.defaultUom)}};
}

// Puts together what readLength() split: length 2.5 with sign -1 gives -2.5, and sign 0 gives 0
// whatever the length is. The unit stays unset for a field that has none, and readLength() then
// falls back to the default one.
Property writeLength(const Field &field)
{
    UomValue own{float(field.part("length").toDouble() * field.part("sign").toInt()), {}};
    if (field.hasUnit())
        own.unitOfMeasurement = field.part("unit").toInt();
    return {Uom, own};
}

// A field with a sign passes with any length, as 0 means flush there. Others need a length above
// 0.
QString checkLength(const Field &field)
{
    return field.hasSign() || field.part("length").toDouble() > 0 ? QString() : requiredMessage(field);
}

// Sums up the property that would be stored, so sign and unit are applied in one place only.
QString lengthSummary(const Field &field)
{
    return lengthText(std::get<UomValue>(writeLength(field).value), field.host.job.session.units());
}

// An area is stored as the number shown, times the length of the user's unit.

QVariant readArea(const Field &field, const Property &stored)
{
    const auto *own = as<UomValue>(stored);
    return own && !std::isnan(own->value) ? field.host.job.session.units().toDisplay(own->value) : QVariant();
}

// The reverse of readArea(), with the same units of the session. Both must change together, or an
// area would shift each time it is read and written.
Property writeArea(const Field &field)
{
    return {Uom, UomValue{field.host.job.session.units().toInternal(field.value().toFloat()), {}}};
}

QString areaUnit(const Units &units)
{
    return textOf(units.isImperial() ? "Details_SquareFeet" : "Details_SquareMetres");
}

// A single entry with an empty id: it names the unit beside the number and offers nothing to
// choose.
QVariantList areaUnits(const Field &field)
{
    return {choice("", areaUnit(field.host.job.session.units()))};
}

QString checkArea(const Field &field)
{
    return field.value().toDouble() > 0 ? QString() : textOf("Details_AreaRequired");
}

// areaText() expects a stored area, so the number shown is converted by writeArea() first and
// turned back there.
QString areaSummary(const Field &field)
{
    return areaText(std::get<UomValue>(writeArea(field).value).value, field.host.job.session.units());
}

QVariant noSize(const Field &, bool)
{
    return QVariantMap{{"height", 0}, {"width", 0}};
}

QVariant readSize(const Field &, const Property &stored)
{
    const auto *size = as<SizeValue>(stored);
    return size ? QVariantMap{{"height", size->height}, {"width", size->width}} : QVariant();
}

Property writeSize(const Field &field)
{
    // SizeValue is filled by position, so the order of the two counts, while the map of the field
    // goes by names.
    return {Size, SizeValue{field.part("width").toFloat(), field.part("height").toFloat()}};
}

// Both sides must be above 0: 40 by 0 is refused.
QString checkSize(const Field &field)
{
    const bool isWhole = field.part("width").toFloat() > 0 && field.part("height").toFloat() > 0;
    return isWhole ? QString() : textOf("Details_SizeRequired");
}

QString sizeSummary(const Field &field)
{
    return sizeText(std::get<SizeValue>(writeSize(field).value), field.host.job.session.units());
}

// Places, people and dates

QVariantList states(const Field &field)
{
    QVariantList choices;
    for (const SystemBootstrap::State &state : field.host.sources->states)
        choices << choice(state.code, state.code);
    const QString current = field.part("state").toString();
    return withCurrent(choices, current, current);
}

// The first state of the list is preselected; with no states loaded the part is an empty text.
QVariant emptyAddress(const Field &field, bool)
{
    const auto &states = field.host.sources->states;
    return QVariantMap{
        {"streetLine1", ""},
        {"streetLine2", ""},
        {"city", ""},
        {"state", states.isEmpty() ? QString("") : states.front().code},
        {"postalCode", ""}};
}

QVariant readAddress(const Field &, const Property &stored)
{
    const auto *own = as<AddressUSValue>(stored);
    if (!own)
        return {};
    return QVariantMap{
        {"streetLine1", own->streetLine1},
        {"streetLine2", own->streetLine2},
        {"city", own->city},
        {"state", own->state},
        {"postalCode", own->postalCode}};
}

Property writeAddress(const Field &field)
{
    const auto part = [&](const char *name) { return field.part(name).toString(); };
    return {
        AddressUS,
        AddressUSValue{
            part("streetLine1"), part("streetLine2"), part("city"), part("state"), part("postalCode")}};
}

// A user without a company gets a shared empty one, so the callers can loop over addresses and
// users without asking first. It is static because a reference is returned.
const CompanyBootstrap &company(const Field &field)
{
    static const CompanyBootstrap none;
    const auto &own = field.host.job.session.store.user->company;
    return own ? *own : none;
}

// Only staging addresses are offered. The choice of no location comes in front of the first of
// them, so a company with none has no such choice either. The name of a place that is gone is not
// known here, so it is passed empty.
QVariantList places(const Field &field)
{
    QVariantList choices;
    for (const Address &place : company(field).addresses) {
        if (place.addressType != AddressType::Staging)
            continue;
        if (choices.isEmpty())
            choices << choice("", textOf("JobDialog_NoLocation"));
        choices << choice(text(place.id), place.name());
    }
    return withCurrent(choices, field.value().toString(), {});
}

// A new field takes the staging address of the job if it is offered; a reset chooses none. A job
// without such an address ends with an empty text either way.
QVariant usualPlace(const Field &field, bool isReset)
{
    const QString ofJob = text(field.host.job.entity.stagingAddressId);
    return !isReset && offers(places(field), ofJob) ? ofJob : QString("");
}

QVariantList people(const Field &field)
{
    QVariantList choices;
    for (const CompanyUser &user : company(field).users)
        choices << choice(text(user.id), user.fullName());
    return withCurrent(choices, field.value().toString(), {});
}

// The current user comes first, at the start as on a reset. If that user is not listed, a new
// field takes the first person and a reset takes none.
QVariant oneself(const Field &field, bool isReset)
{
    const QVariantList all = people(field);
    const QString own = text(field.host.job.session.store.user->user.id);
    if (offers(all, own))
        return own;
    return isReset || all.isEmpty() ? QString("") : all.front().toMap()["id"];
}

QVariant readId(const Field &, const Property &stored)
{
    const auto *id = as<QUuid>(stored);
    return id ? text(*id) : QVariant();
}

// An empty choice is written as a null id, which readId() turns back into an empty text. The type
// is a parameter because places and people differ only in that.
template <PropertyValueType type> Property writeId(const Field &field)
{
    return {type, field.value().toUuid()};
}

QVariant now(const Field &, bool)
{
    return QDateTime::currentDateTimeUtc();
}

QVariant readTime(const Field &, const Property &stored)
{
    const auto *time = as<QDateTime>(stored);
    return time ? *time : QVariant();
}

// The value can come back in another time zone, so it is converted before it is stored as UTC.
Property writeTime(const Field &field)
{
    return {DateTimeUtc, field.value().toDateTime().toUTC()};
}

// Choices, and the fields that belong to them

QVariant off(const Field &, bool)
{
    return false;
}

// Reads both forms that writeSwitch() makes: a plain bool, or a map that holds the bool beside the
// fields that belong to the switch. A map without the bool gives an invalid value.
QVariant readSwitch(const Field &, const Property &stored)
{
    const auto *nested = as<PropertyMap>(stored);
    const Property *state = nested ? findProperty(*nested, propertyNames::kIsOn) : &stored;
    const auto *isOn = state ? as<bool>(*state) : nullptr;
    return isOn ? *isOn : QVariant();
}

Property writeSwitch(const Field &field)
{
    const bool isOn = field.value().toBool();
    // The fields below matter only while the switch is on. When it is off, or has no fields, the
    // bool alone is stored, and what was entered below is not.
    if (!isOn || field.fields().isEmpty())
        return {Bool, isOn};
    return {Properties, field.properties({{propertyNames::kIsOn, {Bool, true}}})};
}

// The id is the name of the option in the template, and the name shown is its translated label.
// Changed labels thus leave stored choices valid, unlike in listed().
QVariantList options(const Field &field)
{
    QVariantList choices;
    for (const TemplateField &option : field.form.options)
        choices << choice(option.fieldNameId, field.host.sources->textOf(option.label));
    const QString current = field.value().toString();
    return withCurrent(choices, current, current);
}

QVariant firstOption(const Field &field, bool)
{
    return field.form.options.empty() ? QString("") : field.form.options.front().fieldNameId;
}

// An option is stored inside a map, even when no fields belong to it, so a plain text is not
// accepted.
QVariant readOption(const Field &, const Property &stored)
{
    const auto *nested = as<PropertyMap>(stored);
    const Property *option = nested ? findProperty(*nested, propertyNames::kRadioOption) : nullptr;
    const auto *name = option ? as<QString>(*option) : nullptr;
    return name ? *name : QVariant();
}

Property writeOption(const Field &field)
{
    return {Properties, field.properties({{propertyNames::kRadioOption, {Text, field.value().toString()}}})};
}

// Searches options() rather than the template, so an option that is no longer offered is named
// too, as not listed.
QString optionSummary(const Field &field)
{
    for (const QVariant &option : options(field))
        if (option.toMap()["id"] == field.value())
            return option.toMap()["name"].toString();
    return {};
}

// A list stores the text that it shows.
QVariantList listed(const Field &field)
{
    // The shown text is id and name at once. If the label of an option changes, a text stored
    // before no longer matches and appears as not listed.
    QVariantList choices;
    for (const TemplateField &option : field.form.options) {
        const QString name = field.host.sources->textOf(option.label);
        choices << choice(name, name);
    }
    const QString current = field.value().toString();
    return withCurrent(choices, current, current);
}

// A new field stays empty, while a reset picks the first option, if there is one.
QVariant nothingListed(const Field &field, bool isReset)
{
    return isReset && !field.form.options.empty()
        ? field.host.sources->textOf(field.form.options.front().label)
        : QString("");
}

Property writeListed(const Field &field)
{
    const QString text = field.value().toString();
    // Nothing chosen is stored as a property without a text, where writeText() would store an
    // empty one.
    return text.isEmpty() ? Property{Text, {}} : Property{Text, text};
}

// A section has no value of its own, only its fields; its row in the table has no read function
// for that reason.
Property writeSection(const Field &field)
{
    return {Properties, field.properties()};
}

// What is chosen of the open job

QVariant nothingChosen(const Field &, bool)
{
    return QStringList();
}

QVariantList pages(const Field &field)
{
    QVariantList choices;
    for (const auto &page : field.host.job.drawings())
        choices << choice(text(page->entity.id), page->entity.displayName());
    return choices;
}

// Drops the ids that the job no longer has in its sequence. The test is not made against the
// choices, because pages() lists only loaded drawings and would lose the others.
QVariant readPages(const Field &field, const Property &stored)
{
    const auto *ids = as<QList<QUuid>>(stored);
    if (!ids)
        return {};
    QStringList known;
    for (const QUuid id : *ids)
        if (field.host.job.entity.drawingSequence.contains(id)) // also those that cannot be read
            known << text(id);
    return known;
}

// Compares numbers only: three stored ids of which readPages() kept two mean that one is gone.
// This holds for a value as it was read, since a new pick changes the number as well.
bool hasLostPages(const Field &field, const Property &stored)
{
    const auto *ids = as<QList<QUuid>>(stored);
    return ids && field.value().toStringList().size() != ids->size();
}

Property writePages(const Field &field)
{
    QList<QUuid> ids;
    for (const QString &id : field.value().toStringList())
        ids << QUuid(id);
    return {DrawingIds, ids};
}

// Needs a loaded set: the pointer is followed without a test, as in the other functions for
// styles.
QVariantList finishedStyles(const Field &field)
{
    return edgeStyleChoices(*field.host.job.edgeStyleSet, kFinished);
}

QVariant noStyles(const Field &field, bool) // the name stays
{
    return QVariantMap{{"styles", QVariantList()}, {"primary", field.part("primary").toString()}};
}

QVariant readStyles(const Field &field, const Property &stored)
{
    const auto *own = as<EdgeStylesValue>(stored);
    if (!own)
        return {};
    const QVariantList offered = finishedStyles(field);
    QVariantList known;
    // A style id counts only within its own set. If the stored value belongs to another set, no
    // style is taken over, even if the numbers match; the primary name is kept in any case.
    for (const int id : own->edgeStyles)
        if (own->edgeStyleSet == field.host.job.edgeStyleSet->id
            && std::ranges::any_of(
                offered, [id](const QVariant &style) { return style.toMap()["id"].toInt() == id; }))
            known << id;
    return QVariantMap{{"styles", known}, {"primary", own->primaryEdgeName}};
}

// Loss can be told only when the loaded set is the one that the job names; with another one loaded
// the answer is false. Otherwise a value of another set is outdated, and so is one with three
// stored styles of which only two are still offered.
bool hasLostStyles(const Field &field, const Property &stored)
{
    const JobContext &job = field.host.job;
    const auto *own = as<EdgeStylesValue>(stored);
    const bool isSetRead = job.edgeStyleSet->id == job.entity.edgeStyleSetId;
    return own && isSetRead
        && (own->edgeStyleSet != job.edgeStyleSet->id
            || field.part("styles").toList().size() != own->edgeStyles.size());
}

// The chosen ids are stored with the id of the loaded set, which readStyles() compares later.
Property writeStyles(const Field &field)
{
    EdgeStylesValue own{field.host.job.edgeStyleSet->id, {}, field.part("primary").toString()};
    for (const QVariant &id : field.part("styles").toList())
        own.edgeStyles << id.toInt();
    return {EdgeStyles, own};
}

using T = FieldType;

// The columns follow the members of FieldKind, and those left out at the end are null. A null in
// the middle is needed to reach a later column, as for an address, which has choices but neither
// check nor summary. Each type has one row; a type without a row is not shown. Rows may share a
// look, as the three with DetailsText do, and still differ in type, width and check.
const FieldKind kKinds[] = {
    {T::Text, "DetailsText", 200, emptyText, readText, writeText<Text>, checkText, ownText},
    {T::MultilineText, "DetailsNotes", 300, emptyText, readText, writeText<Text>, checkNotes},
    {T::Email, "DetailsText", 240, emptyText, readText, writeText<Email>, checkEmail},
    {T::PhoneUS, "DetailsText", 180, emptyText, readText, writeText<PhoneUS>, checkPhone},
    {T::IntegerNumber, "DetailsNumber", 120, zero, readNumber, writeNumber, checkNumber},
    {T::FloatNumberUom, "DetailsLength", 140, startLength, readLength, writeLength, checkLength,
     lengthSummary},
    {T::FloatNumberArea, "DetailsArea", 200, zero, readArea, writeArea, checkArea, areaSummary, areaUnits},
    {T::Size, "DetailsSize", 320, noSize, readSize, writeSize, checkSize, sizeSummary},
    {T::AddressUS, "DetailsAddress", 480, emptyAddress, readAddress, writeAddress, nullptr, nullptr, states},
    {T::StagingAddress, "DetailsChoice", 150, usualPlace, readId, writeId<StagingAddressId>, nullptr, nullptr,
     places},
    {T::UserId, "DetailsChoice", 180, oneself, readId, writeId<UserId>, nullptr, nullptr, people},
    {T::Date, "DetailsDate", 150, now, readTime, writeTime},
    {T::Checkbox, "DetailsTick", 0, off, readSwitch, writeSwitch},
    {T::ToggleSwitch, "DetailsSwitch", 0, off, readSwitch, writeSwitch},
    {T::RadioOptions, "DetailsOptions", 2000, firstOption, readOption, writeOption, nullptr, optionSummary,
     options},
    {T::DropdownSelection, "DetailsChoice", 200, nothingListed, readText, writeListed, nullptr, ownText,
     listed},
    {T::Section, "DetailsSection", 2000, emptyText, nullptr, writeSection},
    {T::DrawingSelection, "DetailsPages", 300, nothingChosen, readPages, writePages, nullptr, nullptr, pages,
     hasLostPages},
    {T::EdgeStyleSelection, "DetailsStyles", 560, noStyles, readStyles, writeStyles, nullptr, nullptr,
     finishedStyles, hasLostStyles},
};

} // namespace

QString areaText(float stored, const Units &units)
{
    return QString::number(units.toDisplay(stored)) + ' ' + areaUnit(units);
}

// The row belongs to a constant table, so the pointer stays valid while the program runs and must
// not be freed.
const FieldKind *findFieldKind(FieldType type)
{
    const auto *found = std::ranges::find(kKinds, type, &FieldKind::type);
    return found == std::end(kKinds) ? nullptr : found;
}

} // namespace vardel
