/*
 * Keeps a sorted list of favorite lengths or sizes under one key of the designer settings and
 * makes rows of text and value from it. Nothing is held here: rows() reads the settings each time,
 * and additions and removals go through store(), which writes the list back. The form decides
 * whether an entry is a bare number, a value with its unit or a width and height.
 */
#include "ui/kit/Favorites.h"

#include "core/Units.h"
#include "session/Services.h"
#include "session/settings/AppSettings.h"
#include "ui/Shell.h"

#include <algorithm>

namespace vardel {

static constexpr float kSame = 0.0001f; // centimetres

static AppSettings &appSettings()
{
    return Shell::instance()->services.settings;
}

QList<float> withFavorite(QList<float> lengths, float length)
{
    // With 1 and 2.5 known, 2.50005 is within the tolerance and adds nothing, while 2 gives 1, 2,
    // 2.5.
    if (std::ranges::none_of(lengths, [&](float known) { return std::abs(known - length) <= kSame; }))
        lengths << length;
    std::ranges::sort(lengths);
    return lengths;
}

QVariantMap favoriteRow(float length, const Units &units)
{
    return {{"text", units.formatWithUnit(length)}, {"value", length}};
}

Favorites::Favorites(QObject *parent)
    : QObject(parent)
    , _settings(appSettings().designer)
{
    connect(&_settings, &SettingsGroup::changed, this, [this](const QString &key) {
        if (key == _key)
            emit changed();
    });
    // The rows contain formatted text, so they change with the units even if the values stay.
    connect(&appSettings().general, &SettingsGroup::changed, this, [this](const QString &key) {
        if (AppSettings::isUnitKey(key))
            emit changed();
    });
}

QVariantList Favorites::sorted(QVariantList values) const
{
    const auto order = [this](const QVariant &value) {
        return _form == Lengths ? value.toFloat()
                                : value.toMap()[_form == Sizes ? "Height" : "Value"].toFloat();
    };
    // Sizes are compared by height alone; those of equal height keep their stored order.
    std::ranges::stable_sort(values, {}, order);
    return values;
}

QVariantList Favorites::rows() const
{
    const Units units = appSettings().units();
    QVariantList rows;
    for (const QVariant &value : sorted(_settings.get<QVariantList>(_key))) {
        const QVariantMap parts = value.toMap();
        if (_form == Lengths) {
            if (value.toFloat() >= 0 || _hasNegative)
                rows << favoriteRow(value.toFloat(), units);
        } else if (_form == OwnUnits) {
            const int unitType = parts["UomType"].toInt();
            QVariantMap row = favoriteRow(parts["Value"].toFloat(), units.withType(unitType));
            row["unitType"] = unitType;
            rows << row;
        } else {
            const float width = parts["Width"].toFloat(), height = parts["Height"].toFloat();
            const QString text = units.formatWithUnit(height) + " × " + units.formatWithUnit(width);
            rows << QVariantMap{{"text", text}, {"width", width}, {"height", height}};
        }
    }
    return rows;
}

void Favorites::addLength(double value, int unitType)
{
    // Negative lengths are refused where rows() would hide them.
    if (value == 0 || (value < 0 && !_hasNegative))
        return;
    if (_form == Lengths) {
        const QList<float> lengths = withFavorite(_settings.getArray<float>(_key), float(value));
        return store(QVariantList(lengths.begin(), lengths.end()));
    }
    // A negative type stands for the unit that is set at present.
    if (unitType < 0)
        unitType = int(appSettings().units().type());
    add({{"Value", float(value)}, {"UomType", unitType}});
}

void Favorites::addSize(double width, double height)
{
    if (width > 0 && height > 0)
        add({{"Width", float(width)}, {"Height", float(height)}});
}

void Favorites::add(const QVariantMap &favorite)
{
    const auto isSame = [&favorite](const QVariant &known) {
        const QVariantMap parts = known.toMap();
        // Every part has to agree, so the same value with another unit type is a favorite of its
        // own.
        return std::ranges::all_of(favorite.keys(), [&](const QString &key) {
            return std::abs(parts[key].toFloat() - favorite[key].toFloat()) <= kSame;
        });
    };
    const QVariantList values = _settings.get<QVariantList>(_key);
    if (std::ranges::none_of(values, isSame))
        store(values + QVariantList{favorite});
}

void Favorites::remove(int index)
{
    QVariantList values = sorted(_settings.get<QVariantList>(_key));
    // With -2, -1, 3 and 5 stored and negative ones hidden, there are two rows. Index 0 becomes 0
    // + 4 - 2 = 2, which is the 3. This needs the same order as in rows().
    values.removeAt(index + values.size() - rows().size()); // what is not shown comes first
    store(values);
}

void Favorites::store(const QVariantList &values)
{
    _settings.set(_key, sorted(values));
}

} // namespace vardel
