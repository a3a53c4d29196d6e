#pragma once

#include "core/JsonText.h"
#include "model/entities/Entity.h"

#include <QList>
#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

// For the .cpp files of records that the cloud writes and this program only reads (others have a field list,
// see FieldArchive): readMembers(json, "id", id, "name", name, ...). A key that is missing or null leaves its
// member as it is; a value that cannot be read throws. A record type takes part with a function
// readValue(const Json &, Record &) in namespace vardel.
namespace vardel {

inline void readValue(const Json &json, QString &value)
{
    value = stringOf(json);
}
inline void readValue(const Json &json, bool &value)
{
    value = json.is_number() ? json.get<double>() != 0 : json.get<bool>();
}
template <class Number> Number wholeNumber(const Json &json)
{
    bool isNumber = json.is_number() || json.is_boolean();
    if (json.is_number_float()) { // 1e52 is none
        const auto number = json.get<double>();
        using Limits = std::numeric_limits<Number>;
        isNumber = number >= double(Limits::min()) && number < std::ldexp(1., Limits::digits);
    }
    if (isNumber)
        return json.get<Number>();
    const qint64 number = stringOf(json).toLongLong(&isNumber);
    if (!isNumber || !std::in_range<Number>(number))
        throw std::invalid_argument(json.dump() + " is no whole number");
    return Number(number);
}
inline void readValue(const Json &json, int &value)
{
    value = wholeNumber<int>(json);
}
inline void readValue(const Json &json, qint64 &time) // only times are that long
{
    time = ticksFromIso(QString::fromStdString(json.get_ref<const std::string &>()));
}
inline QUuid idOf(const Json &json) // null is no id; text that is none must not be lost
{
    const QString text = stringOf(json);
    const QUuid id = parseCanonical(text);
    if (id.isNull()
        && std::any_of(text.begin(), text.end(), [](QChar c) { return c.isLetterOrNumber() && c != '0'; }))
        throw std::invalid_argument(json.dump() + " is no id");
    return id;
}
inline void readValue(const Json &json, QUuid &value)
{
    value = idOf(json);
}
template <class Enum, std::enable_if_t<std::is_enum_v<Enum>, int> = 0>
void readValue(const Json &json, Enum &value)
{
    int number = 0;
    readValue(json, number);
    value = Enum(number);
}
template <class T> void readValue(const Json &json, QList<T> &values)
{
    // Catalogues are read in parts: lists of records grow, plain lists are replaced.
    if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, QUuid>)
        values.clear();
    for (const Json &item : json)
        readValue(item, values.emplaceBack());
}

inline void readMembers(const Json &) { }

template <class T, class... Rest>
void readMembers(const Json &json, const char *key, T &member, Rest &&...rest)
{
    const Json *value = findKey(json, key);
    if (value && !value->is_null())
        readValue(*value, member);
    readMembers(json, std::forward<Rest>(rest)...);
}

// What a piece of an answer holds; an empty record when it cannot be read.
template <class T> T deserialize(const Json &token)
try {
    T value{};
    readValue(token, value);
    return value;
} catch (const std::exception &) {
    return T{};
}

} // namespace vardel
