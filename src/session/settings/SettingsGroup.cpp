/*
 * Values lie in one map by key, while the rows only say which defaults a reset writes and what
 * goes into the journal. Typed setters and change() for QML both end in store(), which puts the
 * value in place, writes the journal and then emits the signals. toggle() takes a shorter way of
 * its own. A group may be loaded before it has rows; setRows() then decides whether the loaded
 * values stay.
 */
#include "session/settings/SettingsGroup.h"

#include "core/JsonText.h"

#include <nlohmann/json.hpp>

namespace vardel {

namespace {

constexpr int kVersion = 1;

QString text(const QVariant &value)
{
    return value.typeId() == QMetaType::Bool ? (value.toBool() ? "True" : "False") : value.toString();
}

} // namespace

SettingsGroup::SettingsGroup(QString name, std::span<const SettingRow> rows)
    : _name(std::move(name))
    , _rows(rows)
{
}

void SettingsGroup::change(const QString &key, QVariant value)
{
    // Such a value is unpacked into a plain map or list before it is stored. An object without
    // keys ends as an empty list.
    if (value.typeId() >= QMetaType::User) { // lists and objects of QML
        const QVariantMap map = value.toMap();
        value = map.isEmpty() ? QVariant(value.toList()) : map;
    }
    // Where an int is stored, 2.0 becomes the int 2, while 2.5 differs from its whole part and
    // stays a double.
    const int whole = value.typeId() == QMetaType::Double ? int(value.toDouble()) : 0;
    if (_values.value(key).typeId() == QMetaType::Int && value == QVariant(double(whole)))
        value = whole; // QML does not tell 1.0 from 1, the stored file does
    if (!value.isNull())
        store(key, value, _values.value(key) != value, true, {});
}

// The order matters: journal() reads the value back from _values, and listeners of changed() may
// do so, too. A value that is not new still reaches journal(), but emits nothing.
void SettingsGroup::store(
    const QString &key, const QVariant &value, bool isNew, bool save, const QString &name)
{
    // Rows are found by this name: for a key such as "stagingLocation_" and a company's id, the
    // name "stagingLocation" finds the row, and listeners get it as well.
    const QString notice = name.isEmpty() ? key : name;
    const auto row
        = std::find_if(_rows.begin(), _rows.end(), [&](const SettingRow &r) { return notice == r.key; });
    if (isNew)
        _values[key]
            = value.typeId() == QMetaType::QUuid ? value.toUuid().toString(QUuid::WithoutBraces) : value;
    if (row != _rows.end()) {
        if (isNew && row->journalsChange)
            logEvent("App.Settings", {{key, text(_values.value(key))}});
        journal(*row);
    }
    if (!isNew)
        return;
    emit changed(notice);
    if (save)
        emit saveWanted();
}

void SettingsGroup::journal(const SettingRow &row) const
{
    if (row.writeJournal) {
        row.writeJournal(*this);
    } else if (row.journal) {
        const QStringList texts = QString(row.journal).split('|');
        const QVariant value = _values.value(row.key);
        // With "Hide|Show", 0 gives Hide, 1 gives Show, and 5 is clamped to the last text, Show. A
        // value that is no number counts as 0.
        const int index = std::clamp(value.toInt(), 0, int(texts.size()) - 1);
        logEvent("App.Settings." + _name, {{row.key, *row.journal ? texts[index] : text(value)}});
    }
}

void SettingsGroup::toggle(const QString &key)
{
    // A key that is not stored reads as false, so its first toggle stores true.
    const bool on = !get<bool>(key);
    if (!_name.isEmpty())
        logEvent("App.Settings", {{key, text(on)}});
    _values[key] = on;
    emit changed(key);
    emit saveWanted();
}

void SettingsGroup::removeByPrefix(const QString &prefix)
{
    // keys() returns a list of its own, so removing from the map does not disturb the loop. No
    // signal is emitted; the caller has to ask for saving.
    for (const QString &key : _values.keys())
        if (key.startsWith(prefix))
            _values.remove(key);
}

void SettingsGroup::setRows(std::span<const SettingRow> rows)
{
    _rows = rows;
    // Stored values of another version are dropped as a whole, not converted.
    if (_version != kVersion || isEmpty())
        reset();
}

void SettingsGroup::reset()
{
    _values.clear();
    _version = kVersion;
    for (const SettingRow &row : _rows)
        if (row.byDefault.isValid())
            _values[row.key] = row.byDefault;
}

void SettingsGroup::applyDefaults()
{
    if (_values.isEmpty())
        reset();
}

LogProperties SettingsGroup::properties() const
{
    LogProperties properties;
    for (auto it = _values.begin(); it != _values.end(); ++it)
        if (it->typeId() != QMetaType::QVariantList)
            properties << std::pair(it.key(), text(*it));
    return properties;
}

Json SettingsGroup::parseFile(const QByteArray &text)
{
    // A blank file counts as an object without keys; a list or a bare number is refused.
    Json json = text.trimmed().isEmpty() ? Json::object() : parseJson(text);
    if (!json.is_object())
        throw std::invalid_argument("no settings");
    return json;
}

Json SettingsGroup::toJson() const
{
    return {{"Values", jsonOf(_values)}, {"Version", _version}};
}

void SettingsGroup::load(const Json &storage)
{
    const Json *values = findKey(storage, "Values"), *version = findKey(storage, "Version");
    _values = values ? variantOf(*values).toMap() : QVariantMap();
    // Without a numeric version the values count as current, so setRows() keeps them.
    _version = version && version->is_number() ? version->get<int>() : kVersion;
}

} // namespace vardel
