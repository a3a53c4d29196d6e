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

void SettingsGroup::store(const QString &key, QVariant value, bool save)
{
    if (value.typeId() == QMetaType::QUuid) // stored as text, and so equal to what was loaded
        value = value.toUuid().toString(QUuid::WithoutBraces);
    const auto row
        = std::find_if(_rows.begin(), _rows.end(), [&](const SettingRow &r) { return key == r.key; });
    const bool isNew = _values.value(key) != value;
    if (isNew)
        _values[key] = value;
    if (row != _rows.end()) {
        if (isNew && row->journalsChange)
            logEvent("App.Settings", {{key, text(value)}});
        journal(*row);
    }
    if (!isNew)
        return;
    emit changed(key);
    if (save)
        emit saveWanted();
}

void SettingsGroup::journal(const SettingRow &row) const
{
    if (row.describe) {
        logEvent("App.Settings." + _name, row.describe(*this));
    } else if (row.journal) {
        const QStringList texts = QString(row.journal).split('|');
        const QVariant value = _values.value(row.key);
        const int index = std::clamp(value.toInt(), 0, int(texts.size()) - 1);
        logEvent("App.Settings." + _name, {{row.key, *row.journal ? texts[index] : text(value)}});
    }
}

void SettingsGroup::toggle(const QString &key)
{
    const bool on = !get<bool>(key);
    if (!_name.isEmpty())
        logEvent("App.Settings", {{key, text(on)}});
    _values[key] = on;
    emit changed(key);
    emit saveWanted();
}

void SettingsGroup::removeByPrefix(const QString &prefix)
{
    for (const QString &key : _values.keys())
        if (key.startsWith(prefix))
            _values.remove(key);
}

void SettingsGroup::setRows(std::span<const SettingRow> rows)
{
    _rows = rows;
    applyDefaults();
}

void SettingsGroup::reset()
{
    _values.clear();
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

Json SettingsGroup::toJson() const
{
    return {{"Values", jsonOf(_values)}, {"Version", kVersion}};
}

void SettingsGroup::load(const Json &storage)
{
    const Json *values = findKey(storage, "Values"), *version = findKey(storage, "Version");
    _values.clear();
    if (values && (!version || *version == kVersion))
        _values = variantOf(*values).toMap();
}

} // namespace vardel
