/*
 * Builds a tree of form fields from a template, fills it from stored properties and turns it back
 * into properties. The constructor makes the nested fields for each option and sets a start value;
 * read then takes over what was stored, setValue and setPart record edits, and property or
 * properties give the result. The chosen option decides through fields() which nested fields
 * count, so reading, measuring, checking and writing go through it. What depends on the kind of
 * field is asked of _kind, some of whose functions are optional.
 */
#include "ui/details/DetailsField.h"

#include "ui/details/DetailsSources.h"
#include "ui/details/FieldKinds.h"

#include <QFontMetrics>
#include <QJSValue>

namespace vardel {

// The form is held by reference and must outlive the field. Its type must have a known kind, as
// the result of the lookup is dereferenced.
DetailsField::DetailsField(const TemplateField &form, const DetailsHost &host, DetailsField *parent)
    : QObject(parent)
    , form(form)
    , host(host)
    , _kind(*findFieldKind(form.type))
{
    setObjectName(parent ? parent->objectName() + '.' + form.fieldNameId : form.fieldNameId);
    const auto add = [this](const QString &option, const std::vector<TemplateField> &forms) {
        QList<DetailsField *> fields;
        // Nested forms of an unknown kind are skipped, and an option left without fields gets no
        // entry, so fields() returns the empty list for it.
        for (const TemplateField &nested : forms)
            if (findFieldKind(nested.type))
                fields << new DetailsField(nested, this->host, this);
        if (!fields.isEmpty())
            _fields.emplace_back(option, fields);
    };
    add({}, form.type == FieldType::Section ? form.properties : form.onProperties);
    for (const auto &[option, forms] : form.optionProperties)
        add(option, forms);
    _value = _kind.start(*this, false);
}

QString DetailsField::look() const
{
    return _kind.look;
}

// Labels are never cut, nor the words that a choice is no longer offered, and what belongs to a switch fits
// below it in a row.
int DetailsField::leastWidth() const
{
    constexpr int kGap = 16, kMark = 68, kBesideChoice = 72;
    QFont font("Open Sans");
    font.setPixelSize(16);
    const QFontMetrics letters(font);
    const QVariantList offered = look() == "DetailsChoice" ? choices() : QVariantList();
    const QVariantMap last = offered.isEmpty() ? QVariantMap() : offered.last().toMap();
    // Only the last choice is looked at for the mark isGone, so one that is no longer offered has
    // to stand last to be measured.
    const int gone
        = last.contains("isGone") ? letters.horizontalAdvance(last["name"].toString()) + kBesideChoice : 0;
    const int text = std::max(gone, letters.horizontalAdvance(label() + stateText(false))) + 4;
    if (isBeside())
        return kMark + text;
    int below = form.type == FieldType::ToggleSwitch ? kGap : 0;
    for (const DetailsField *field : fields())
        below += field->leastWidth() + kGap;
    const int beside = (hasSign() ? 158 : 0) + (hasUnit() ? 118 : 0);
    // The widest of the input with its sign and unit, the text, and the row below. A kind of width
    // 200 with both sign and unit needs 200 + 158 + 118 = 476; a switch over two fields of 100
    // needs 16 + 116 + 116 = 248.
    return std::max({_kind.width + beside, text, below});
}

int DetailsField::width()
{
    if (!_width)
        _width = leastWidth();
    return _width;
}

bool DetailsField::isBeside() const
{
    return (form.type == FieldType::Checkbox || form.type == FieldType::ToggleSwitch) && fields().isEmpty();
}

QString DetailsField::label() const
{
    return host.sources->textOf(form.label);
}

bool DetailsField::isPanel() const
{
    return form.isSubSection || (form.type == FieldType::ToggleSwitch && !fields().isEmpty());
}

const TemplateField &DetailsField::textForm() const
{
    return form.primaryEdgeName ? *form.primaryEdgeName : form;
}

QString DetailsField::placeholder() const
{
    return host.sources->textOf(textForm().placeholder);
}

int DetailsField::inputHints() const
{
    return form.type == FieldType::Email  ? Qt::ImhEmailCharactersOnly
        : form.type == FieldType::PhoneUS ? Qt::ImhDialableCharactersOnly
                                          : Qt::ImhNone;
}

int DetailsField::maxLength() const // a text that is longer already is not cut
{
    const bool hasLimit = form.type != FieldType::Email && form.type != FieldType::PhoneUS;
    const int most = hasLimit ? textForm().maxLength : 0;
    // A limit of 20 with a text of 35 characters gives 35; without a limit it is 32767.
    return most > 0 ? std::max(most, int(_value.toString().size())) : 32767;
}

QString DetailsField::favoritesKey() const
{
    const bool hasFavorites = form.showFavorites || form.type == FieldType::Size;
    return hasFavorites ? "JobDetails_" + form.fieldNameId + (hasUnit() ? "_Uom" : "") : QString();
}

bool DetailsField::hasSign() const
{
    return form.allowNegative;
}

bool DetailsField::hasUnit() const
{
    return form.showUom;
}

QString DetailsField::nameLabel() const
{
    return host.sources->textOf(textForm().label);
}

QString DetailsField::stateText(bool isOn) const
{
    const QString own = isOn ? form.onContent : form.offContent;
    return own.isEmpty() ? QString() : ": " + host.sources->textOf(own);
}

QVariantList DetailsField::choices() const
{
    return _kind.choices ? _kind.choices(*this) : QVariantList();
}

QString DetailsField::summary() const
{
    return _kind.summary ? _kind.summary(*this) : form.label;
}

void DetailsField::setValue(const QVariant &value)
{
    const bool isScript = value.userType() == qMetaTypeId<QJSValue>();
    // QML may hand over a JavaScript value wrapped in a QJSValue; unwrapped, it can be compared
    // with _value and stored like any other.
    const QVariant own = isScript ? value.value<QJSValue>().toVariant() : value;
    if (own == _value)
        return;
    _value = own;
    _isChanged = true;
    emit changed();
}

void DetailsField::setPart(const QString &name, const QVariant &value)
{
    const bool isScript = value.userType() == qMetaTypeId<QJSValue>();
    QVariantMap parts = _value.toMap();
    parts[name] = isScript ? value.value<QJSValue>().toVariant() : value;
    setValue(parts);
}

QList<QObject *> DetailsField::fieldsOf(const QString &option) const
{
    for (const auto &[name, fields] : _fields)
        if (name == option)
            return {fields.begin(), fields.end()};
    return {};
}

const QList<DetailsField *> &DetailsField::fields() const
{
    // Static, as the function returns a reference and needs an empty list that outlives the call.
    static const QList<DetailsField *> none;
    // Only radio options are chosen by value; for other types the nested fields are looked up
    // under the empty name.
    const QString option = form.type == FieldType::RadioOptions ? _value.toString() : QString();
    for (const auto &[name, fields] : _fields)
        if (name == option)
            return fields;
    return none;
}

const DetailsField *DetailsField::find(const QString &name) const
{
    for (const DetailsField *field : fields())
        if (field->form.fieldNameId == name)
            return field;
    return nullptr;
}

void DetailsField::read(const Property &stored)
{
    _stored = stored;
    if (const QVariant value = _kind.read ? _kind.read(*this, stored) : QVariant(); value.isValid())
        _value = value;
    _isChanged = _kind.isOutdated && _kind.isOutdated(*this, stored);
    // _value must be set before this, as fields() picks the option by it. Fields of other options
    // are not read and keep their start values.
    if (const auto *nested = std::get_if<PropertyMap>(&stored.value))
        for (DetailsField *field : fields())
            if (const Property *own = findProperty(*nested, field->form.fieldNameId))
                field->read(*own);
}

bool DetailsField::isChanged() const
{
    return _isChanged || std::ranges::any_of(fields(), &DetailsField::isChanged);
}

Property DetailsField::property() const
{
    // An edit in a nested field makes isChanged true here too, so the parent is written anew along
    // with it.
    return _stored && !isChanged() ? *_stored : _kind.write(*this);
}

// True only if the current value is a listed option, its fields lack the name and another entry of
// _fields has it. With a value that is no listed option, nothing stored is dropped.
bool DetailsField::belongsToAnotherOption(const QString &name) const
{
    const bool isKnown = std::ranges::any_of(
        form.options, [&](const TemplateField &option) { return option.fieldNameId == _value.toString(); });
    const auto hasIt = [&](const auto &option) {
        return std::ranges::any_of(
            option.second, [&](const DetailsField *field) { return field->form.fieldNameId == name; });
    };
    return isKnown && !find(name) && std::ranges::any_of(_fields, hasIt);
}

// What was stored keeps its place, also values for which there is no field.
PropertyMap DetailsField::properties(PropertyMap own) const
{
    const auto *stored = _stored ? std::get_if<PropertyMap>(&_stored->value) : nullptr;
    PropertyMap all = stored ? *stored : PropertyMap();
    std::erase_if(all, [this](const auto &entry) { return belongsToAnotherOption(entry.first); });
    for (const DetailsField *field : fields())
        own.emplace_back(field->form.fieldNameId, field->property());
    // Stored entries a, x, b with fields b and c give a, x, b, c: b is replaced in place, x has no
    // field and stays, c is appended.
    for (auto &[name, property] : own) {
        const auto known = std::ranges::find(all, name, [](const auto &entry) { return entry.first; });
        if (known != all.end())
            known->second = std::move(property);
        else
            all.emplace_back(name, std::move(property));
    }
    return all;
}

void DetailsField::reset()
{
    for (const auto &[option, fields] : _fields)
        for (DetailsField *field : fields)
            field->reset();
    _value = _kind.start(*this, true);
    // Marked as changed so that property() writes the start value instead of what was stored.
    _isChanged = true;
    _error.clear();
    emit changed();
    emit checked();
}

bool DetailsField::check(bool isInUse)
{
    _error = isInUse && form.required && _kind.check ? _kind.check(*this) : QString();
    emit checked();
    bool isFine = _error.isEmpty();
    const bool isOff = _value.userType() == QMetaType::Bool && !_value.toBool();
    // Fields below a value of false are checked as not in use, which clears their errors. The &=
    // does not stop at the first failure, so each field gets its message.
    for (DetailsField *field : fields())
        isFine &= field->check(isInUse && !isOff);
    return isFine;
}

} // namespace vardel
