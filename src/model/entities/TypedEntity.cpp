/*
 * Turns the JSON text of an entity into members and back without losing what the program does not
 * know. setAttributes parses the text, fills the base members, lets the kind read its own and
 * keeps the parsed document. attributes goes the other way: it writes the members into fresh JSON
 * and lays that over the kept document. If the kind keeps forms, a second snapshot taken right
 * after reading shows which values are unchanged. A text that cannot be read is held as it is and
 * handed back unchanged.
 */
#include "model/entities/TypedEntity.h"

#include "core/Logger.h"
#include "model/FieldArchive.h"
#include "model/JsonMembers.h"

namespace vardel {

namespace {

// SQL finds these keys in their exact spelling only; all others keep the stored one.
bool isReadBySql(const std::string &key)
{
    return key == "reference" || key == "jobStatusId" || key == "favorite";
}

// Maps from names to records: what was taken out of one must not come back.
bool isMap(const std::string &key)
{
    return key == "categories" || key == "properties";
}

// Their records tell their kind. One without a kind cannot be shown and is in no list of the program.
bool isListOfKinds(const std::string &key)
{
    return key == "elements" || key == "serializableMarkUps";
}

// Puts each stored record without a type back at its old index, or at the end if the fresh list is
// now shorter. With A, x, B stored and A, B fresh, x returns to index 1; with only B fresh, x
// follows it.
Json withRecordsOfNoKind(const Json &stored, Json fresh)
{
    for (size_t i = 0; i < stored.size(); ++i) {
        if (stored[i].is_object() && !findKey(stored[i], "type"))
            fresh.insert(fresh.begin() + std::ptrdiff_t(std::min(i, fresh.size())), stored[i]);
    }
    return fresh;
}

// Declared ahead because it and mergedMember call each other, one level of nesting at a time.
Json merged(const Json &stored, Json fresh);

Json mergedMember(const std::string &key, const Json &stored, Json fresh)
{
    // A map skips the merge and is replaced whole, since merging would bring back entries that
    // were removed.
    if (stored.is_object() && fresh.is_object() && !isMap(key))
        return merged(stored, std::move(fresh));
    if (stored.is_array() && fresh.is_array() && isListOfKinds(key))
        return withRecordsOfNoKind(stored, std::move(fresh));
    return fresh;
}

// The stored object with the members of the fresh one. What only the stored one has stays, also in nested
// objects; lists are replaced.
Json merged(const Json &stored, Json fresh)
{
    Json result = Json::object();
    auto &members = fresh.get_ref<Json::object_t &>();
    for (const auto &[key, value] : stored.get_ref<const Json::object_t &>()) {
        // The comparison ignores case, so a fresh "name" replaces a stored "Name" instead of
        // standing beside it.
        const auto member = std::find_if(members.begin(), members.end(), [&key = key](const auto &m) {
            return qstricmp(m.first.c_str(), key.c_str()) == 0;
        });
        if (member == members.end()) {
            result[key] = value;
            continue;
        }
        // The emptied member stays in place as a marker. A second stored key that differs only in
        // case finds the marker and is dropped, and the last loop adds only members that were
        // never taken.
        Json taken = std::exchange(member->second, Json(Json::value_t::discarded));
        if (taken.is_discarded())
            continue;
        result[isReadBySql(member->first) ? member->first : key]
            = mergedMember(member->first, value, std::move(taken));
    }
    for (auto &[key, value] : members) {
        if (!value.is_discarded())
            result[key] = std::move(value);
    }
    return result;
}

// The fresh value, with what is as it was when it was read in its stored form.
Json withStoredForms(const Json &stored, const Json &read, Json fresh)
{
    // An unchanged value returns in its stored form at once; otherwise the search goes deeper, so
    // one changed member does not cost its neighbours their form.
    if (fresh == read)
        return stored;
    if (fresh.is_object() && read.is_object() && stored.is_object()) {
        for (auto &[key, value] : fresh.get_ref<Json::object_t &>()) {
            const Json *before = findKey(read, key.c_str()), *form = findKey(stored, key.c_str());
            if (before && form)
                value = withStoredForms(*form, *before, std::move(value));
        }
    } else if (fresh.is_array() && read.is_array() && stored.is_array()) {
        // Entries before it may have been taken out.
        const size_t count = std::min(read.size(), stored.size());
        // Pairs each fresh entry with the one it came from. With a, b, c read and b, c fresh, b is
        // found at 1 and takes stored form 1, then c takes form 2. An entry found nowhere is
        // compared with the one at the current position.
        for (size_t i = 0, at = 0; i < fresh.size() && at < count; ++i, ++at) {
            const auto end = read.begin() + std::ptrdiff_t(count);
            const auto same = std::find(read.begin() + std::ptrdiff_t(at), end, fresh[i]);
            if (same != end)
                at = size_t(same - read.begin());
            fresh[i] = withStoredForms(stored[at], read[at], std::move(fresh[i]));
        }
    }
    return fresh;
}

} // namespace

TypedEntity::TypedEntity(EntityType type, BaseKeys keys)
    : Entity(type)
    , _baseKeys(keys)
{
}

void TypedEntity::read(const Json &json)
{
    FieldArchive ar = FieldArchive::reader(json);
    fields(ar);
}

Json TypedEntity::ownFields() const
{
    Json json = Json::object();
    FieldArchive ar = FieldArchive::writer(json);
    const_cast<TypedEntity *>(this)->fields(ar); // a writer only looks
    return json;
}

QByteArray TypedEntity::attributes() const
{
    // Writing the members here would replace a text that was never understood.
    if (!_isReadable)
        return _attributes;
    Json json = ownFields();
    if (_read)
        json = withStoredForms(*_document, *_read, std::move(json));
    const auto add = [&](std::string key, Json value) {
        if (_baseKeys == BaseKeys::Capital)
            key[0] = char(std::toupper(key[0]));
        // Set after the kind's own fields, so the base value wins where both use the same key.
        json[key] = std::move(value);
    };
    add("name", jsonOf(name));
    add("description", jsonOf(description));
    add("createdAt", isoFromTicks(createdAt).toStdString());
    add("createdBy", jsonOf(createdBy));
    add("createdByName", jsonOf(createdByName));
    add("updatedAt", isoFromTicks(updatedAt).toStdString());
    add("updatedBy", jsonOf(updatedBy));
    add("updatedByName", jsonOf(updatedByName));
    return dumpJson(merged(_document ? *_document : Json::object(), std::move(json)));
}

bool TypedEntity::setAttributes(const QByteArray &text)
{
    _isReadable = true;
    _attributes.clear();
    _document.reset();
    _read.reset();
    // No text is no error: the members keep their present values and no document is kept.
    if (text.isEmpty())
        return true;
    try {
        auto json = std::make_shared<const Json>(parseJson(text));
        if (!json->is_object())
            throw std::invalid_argument("no JSON object");
        readMembers( // in any spelling
            *json, "name", name, "description", description, "createdAt", createdAt, "createdBy", createdBy,
            "createdByName", createdByName, "updatedAt", updatedAt, "updatedBy", updatedBy, "updatedByName",
            updatedByName);
        read(*json);
        // The document is constant and gets replaced, not edited, so copies of the entity can
        // share it.
        _document = std::move(json);
        // Has to follow read and come before any change to the members, as attributes takes a
        // difference from this snapshot for an edit.
        if (keepsForms())
            _read = std::make_shared<const Json>(ownFields());
        return true;
    } catch (const std::exception &error) {
        logCritical(
            "Service.Database",
            QStringLiteral("attributes of %1 %2 cannot be read: %3")
                .arg(int(typeId))
                .arg(id.toString(QUuid::WithoutBraces), QString::fromUtf8(error.what())));
        _attributes = text;
        _isReadable = false;
        return false;
    }
}

bool TypedEntity::assign(const Entity &row)
{
    const QByteArray text = row.attributes();
    Entity::operator=(row);
    // Comes after the base assignment, so that values found in the text have the last word.
    return setAttributes(text);
}

} // namespace vardel
