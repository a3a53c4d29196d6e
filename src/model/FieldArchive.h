#pragma once

#include "core/Json.h"
#include "core/Point.h"

#include <QString>
#include <QUuid>
#include <concepts>
#include <memory>
#include <span>
#include <stdexcept>
#include <vector>

namespace vardel {

class Element;
enum class ElementType;
struct Point3D;
struct Point3DSet;
struct Rect;

// Carries the fields of a record to JSON or back. A record lists its fields once, for both directions:
// void fields(FieldArchive &ar) { ar("radius", _radius); }
// Reading: a missing key leaves the field as it is, null empties it, what cannot be read throws.
class FieldArchive
{
public:
    static FieldArchive writer(Json &object) { return {object, false}; }
    static FieldArchive reader(const Json &object) { return {const_cast<Json &>(object), true}; }
    bool isReading() const { return _isReading; }
    bool has(const char *key) const; // while reading: whether there is something to read, which null is not
    bool isObject(const char *key) const;

    void operator()(const char *key, bool &value);
    void operator()(const char *key, int &value);
    void operator()(const char *key, qint64 &value);
    void operator()(const char *key, quint32 &value);
    void operator()(const char *key, quint64 &value);
    void operator()(const char *key, float &value);
    void operator()(const char *key, double &value);
    void operator()(const char *key, QString &value);
    void operator()(const char *key, QUuid &value);
    void operator()(const char *key, Point &value);
    void operator()(const char *key, Points &value);
    void operator()(const char *key, Point3D &value);
    void operator()(const char *key, Point3DSet &value);
    void operator()(const char *key, Rect &value);
    void operator()(const char *key, QList<float> &value);
    void operator()(const char *key, QList<int> &value);
    void operator()(const char *key, QStringList &value);
    void operator()(const char *key, QList<QUuid> &value);
    // Children keep their identity where position and kind stay the same.
    void operator()(const char *key, std::vector<std::shared_ptr<Element>> &value);

    // The same for elements of one kind, which need not be named; another one cannot be read. Measured points
    // are known by their list, whatever they are called.
    template <class Kind, class Base = Element>
    requires std::derived_from<Kind, Base>
    void operator()(const char *key, std::vector<std::shared_ptr<Kind>> &value)
    {
        std::vector<std::shared_ptr<Base>> elements(value.begin(), value.end());
        int kind = 1;
        while (!Kind::isKind(ElementType(kind)))
            ++kind;
        carry(key, elements, ElementType(kind));
        if (!_isReading)
            return;
        value.clear();
        for (const auto &element : elements) {
            if (!Kind::isKind(element->type()))
                throw std::invalid_argument(std::string(key) + " holds an element of another kind");
            value.push_back(std::static_pointer_cast<Kind>(element));
        }
    }

    template <class Record>
    requires requires(Record record, FieldArchive ar) { record.fields(ar); }
    void operator()(const char *key, Record &record)
    {
        if (Json *child = object(key)) {
            FieldArchive ar(*child, _isReading);
            record.fields(ar);
        }
    }
    template <class Record>
    requires requires(Record record, FieldArchive ar) { record.fields(ar); }
    void operator()(const char *key, std::vector<Record> &records)
    {
        const int count = list(key, int(records.size()));
        if (count < 0)
            return;
        if (_isReading)
            records.assign(std::size_t(count), Record());
        for (int i = 0; i < count; ++i) {
            FieldArchive ar(item(key, i), _isReading);
            records[std::size_t(i)].fields(ar);
        }
    }

    // An object whose keys are data, in stored order.
    template <class T> void operator()(const char *key, std::vector<std::pair<QString, T>> &map)
    {
        Json *child = object(key);
        if (!child)
            return;
        FieldArchive ar(*child, _isReading);
        if (_isReading) {
            map.clear();
            for (const QString &name : ar.keys())
                map.emplace_back(name, T());
        }
        for (auto &[name, value] : map)
            ar(name.toUtf8().constData(), value);
    }

    void time(const char *key, qint64 &ticks); // as ISO text
    // An enumeration by the names of its members; a name that is none of them is the first member.
    template <class Enum> void named(const char *key, Enum &value, std::span<const char *const> names)
    {
        int index = int(value);
        name(key, index, names);
        value = Enum(index);
    }
    void derived(const char *key, const Json &value); // written for other readers, never read
    void omit(const char *key); // an entity's attributes then lack the key, also when it was stored before

private:
    void carry(const char *key, std::vector<std::shared_ptr<Element>> &value, ElementType ofList);
    FieldArchive(Json &object, bool isReading)
        : _json(object)
        , _isReading(isReading)
    {
    }
    const Json *find(const char *key) const; // while reading
    QStringList keys() const;
    Json *object(const char *key);
    int list(const char *key, int count);
    Json &item(const char *key, int index);
    void name(const char *key, int &index, std::span<const char *const> names);

    Json &_json;
    bool _isReading;
};

template <class Record> void writeFields(const Record &record, Json &json)
{
    FieldArchive ar = FieldArchive::writer(json);
    const_cast<Record &>(record).fields(ar); // a writer only looks
}

template <class Record> void readFields(Record &record, const Json &json)
{
    FieldArchive ar = FieldArchive::reader(json);
    record.fields(ar);
}

} // namespace vardel
