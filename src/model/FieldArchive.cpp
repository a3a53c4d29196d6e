#include "model/FieldArchive.h"

#include "core/Point3D.h"
#include "core/Rect.h"
#include "model/JsonMembers.h"
#include "model/elements/Element.h"
#include "model/elements/ElementJson.h"

#include <nlohmann/json.hpp>

namespace vardel {

const Json *FieldArchive::find(const char *key) const
{
    return findKey(std::as_const(_json), key);
}

bool FieldArchive::has(const char *key) const
{
    const Json *json = find(key);
    return json && !json->is_null();
}

bool FieldArchive::isObject(const char *key) const
{
    const Json *json = find(key);
    return json && json->is_object();
}

QStringList FieldArchive::keys() const
{
    QStringList keys;
    for (auto it = _json.begin(); it != _json.end(); ++it)
        keys << QString::fromStdString(it.key());
    return keys;
}

void FieldArchive::operator()(const char *key, bool &value)
{
    if (!_isReading)
        _json[key] = value;
    else if (const Json *json = find(key); json && !json->is_null())
        value = json->is_number() ? json->get<double>() != 0 : json->get<bool>();
}

void FieldArchive::operator()(const char *key, int &value)
{
    if (!_isReading)
        _json[key] = value;
    else if (const Json *json = find(key); json && !json->is_null())
        value = wholeNumber<int>(*json);
}

void FieldArchive::operator()(const char *key, qint64 &value)
{
    if (!_isReading)
        _json[key] = value;
    else if (const Json *json = find(key); json && !json->is_null())
        value = wholeNumber<qint64>(*json);
}

void FieldArchive::operator()(const char *key, quint32 &value)
{
    if (!_isReading)
        _json[key] = value;
    else if (const Json *json = find(key); json && !json->is_null())
        value = wholeNumber<quint32>(*json);
}

void FieldArchive::operator()(const char *key, quint64 &value)
{
    if (!_isReading)
        _json[key] = value;
    else if (const Json *json = find(key); json && !json->is_null())
        value = wholeNumber<quint64>(*json);
}

void FieldArchive::operator()(const char *key, float &value)
{
    if (!_isReading)
        _json[key] = jsonOf(value);
    else if (const Json *json = find(key))
        value = floatOf(*json);
}

void FieldArchive::operator()(const char *key, double &value)
{
    if (!_isReading)
        _json[key] = value;
    else if (const Json *json = find(key))
        value = json->is_number() ? json->get<double>() : floatOf(*json);
}

void FieldArchive::operator()(const char *key, QString &value)
{
    if (!_isReading)
        _json[key] = jsonOf(value);
    else if (const Json *json = find(key))
        value = stringOf(*json);
}

void FieldArchive::operator()(const char *key, QUuid &value)
{
    if (!_isReading)
        _json[key] = jsonOf(value);
    else if (const Json *json = find(key))
        value = idOf(*json);
}

namespace {

Json pointJson(Point point)
{
    return point.isValid() ? Json{{"x", jsonOf(point.x)}, {"y", jsonOf(point.y)}} : Json();
}

Point pointOf(const Json &json)
{
    if (json.is_null())
        return {};
    if (!json.is_object())
        throw std::invalid_argument("no point: " + json.dump());
    Point point{0, 0}; // some writers leave out what is zero
    FieldArchive ar = FieldArchive::reader(json);
    ar("x", point.x), ar("y", point.y);
    return point;
}

} // namespace

void FieldArchive::operator()(const char *key, Point &value)
{
    if (!_isReading)
        _json[key] = pointJson(value);
    else if (const Json *json = find(key))
        value = pointOf(*json);
}

void FieldArchive::operator()(const char *key, Points &value)
{
    if (!_isReading) {
        Json &list = _json[key] = Json::array();
        for (Point point : value)
            list.push_back(pointJson(point));
    } else if (const Json *json = find(key)) {
        value.clear();
        for (const Json &point : *json)
            value.push_back(pointOf(point));
    }
}

void FieldArchive::operator()(const char *key, Point3D &value)
{
    if (Json *point = object(key)) {
        FieldArchive ar(*point, _isReading);
        ar("x", value.x), ar("y", value.y), ar("z", value.z);
    }
}

void FieldArchive::operator()(const char *key, Point3DSet &value)
{
    Json *set = object(key);
    if (!set)
        return;
    if (!_isReading) {
        Json &points = (*set)["points"] = Json::array();
        for (const Point3D &p : value.points)
            points.push_back({{"x", p.x}, {"y", p.y}, {"z", p.z}});
    } else if (const Json *points = findKey(*set, "points")) {
        value.points.clear();
        for (const Json &json : *points) {
            FieldArchive ar = reader(json);
            Point3D &p = value.points.emplace_back();
            ar("x", p.x), ar("y", p.y), ar("z", p.z);
        }
    }
}

void FieldArchive::operator()(const char *key, Rect &value)
{
    if (Json *rect = object(key)) {
        FieldArchive ar(*rect, _isReading);
        ar("top", value.top), ar("bottom", value.bottom), ar("left", value.left), ar("right", value.right);
    }
}

void FieldArchive::operator()(const char *key, QList<float> &value)
{
    if (!_isReading) {
        Json &list = _json[key] = Json::array();
        for (float number : value)
            list.push_back(jsonOf(number));
    } else if (const Json *json = find(key)) {
        value.clear();
        for (const Json &number : *json)
            value << floatOf(number);
    }
}

void FieldArchive::operator()(const char *key, QList<int> &value)
{
    if (!_isReading) {
        _json[key] = Json(Json::array_t(value.begin(), value.end()));
    } else if (const Json *json = find(key)) {
        value.clear();
        for (const Json &number : *json)
            value << wholeNumber<int>(number);
    }
}

void FieldArchive::operator()(const char *key, QStringList &value)
{
    if (!_isReading) {
        Json &list = _json[key] = Json::array();
        for (const QString &text : value)
            list.push_back(jsonOf(text));
    } else if (const Json *json = find(key)) {
        value.clear();
        for (const Json &text : *json)
            value << stringOf(text);
    }
}

void FieldArchive::operator()(const char *key, QList<QUuid> &value)
{
    if (!_isReading) {
        Json &list = _json[key] = Json::array();
        for (QUuid id : value)
            list.push_back(jsonOf(id));
    } else if (const Json *json = find(key)) {
        value.clear();
        for (const Json &id : *json)
            value << idOf(id);
    }
}

void FieldArchive::operator()(const char *key, ElementList &value)
{
    carry(key, value, ElementType::Unknown);
}

void FieldArchive::carry(const char *key, ElementList &value, ElementType ofList)
{
    if (!_isReading) {
        _json[key] = writeElements(value);
    } else if (const Json *json = find(key)) {
        readElements(*json, value, ofList);
    }
}

void FieldArchive::time(const char *key, qint64 &ticks)
{
    if (!_isReading)
        _json[key] = jsonOf(isoFromTicks(ticks));
    else if (const Json *json = find(key); json && !json->is_null())
        ticks = ticksFromIso(stringOf(*json));
}

void FieldArchive::derived(const char *key, const Json &value)
{
    if (!_isReading)
        _json[key] = value;
}

void FieldArchive::omit(const char *key)
{
    if (!_isReading)
        _json[key] = Json(Json::value_t::discarded);
}

void FieldArchive::name(const char *key, int &index, std::span<const char *const> names)
{
    if (!_isReading) {
        _json[key] = names[std::size_t(index)];
    } else if (const Json *json = find(key)) {
        const QString text = stringOf(*json);
        bool isNumber = false;
        index = text.toInt(&isNumber);
        if (!isNumber)
            index = int(std::find(names.begin(), names.end(), text.toStdString()) - names.begin());
        if (index < 0 || index >= int(names.size()))
            index = 0;
    }
}

Json *FieldArchive::object(const char *key)
{
    if (!_isReading)
        return &(_json[key] = Json::object());
    Json *json = findKey(_json, key);
    if (!json || json->is_null())
        return nullptr;
    if (!json->is_object())
        throw std::invalid_argument(key + (" is no object: " + json->dump()));
    return json;
}

int FieldArchive::list(const char *key, int count)
{
    if (!_isReading) {
        _json[key] = Json::array();
        return count;
    }
    const Json *json = find(key);
    return !json ? -1 : json->is_null() ? 0 : int(json->size());
}

Json &FieldArchive::item(const char *key, int index)
{
    Json &list = _isReading ? *findKey(_json, key) : _json[key];
    return _isReading ? list.at(std::size_t(index)) : list.emplace_back(Json::object());
}

} // namespace vardel
